#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Small services for texts of fixed width. Positions count from 1; a blank is character 32; comparisons are by byte.

namespace base {

/// A text in its full width, trailing blanks included: a `Text<N>`, or any other text as it stands.
class PaddedText : public std::string_view {
 public:
  template <int N>
  constexpr PaddedText(const Text<N>& text) : std::string_view(text.padded()) {}
  constexpr PaddedText(std::string_view text) : std::string_view(text) {}
  constexpr PaddedText(const char* text) : std::string_view(text) {}
  PaddedText(const std::string& text) : std::string_view(text) {}
};

/// Somebody else's text of fixed width that a routine writes: a `Text<N>`, a `std::string` (which keeps its length),
/// or an address with a width. What is put into it is cut or padded with blanks.
class TextSpan {
 public:
  template <int N>
  constexpr TextSpan(Text<N>& text) : bytes_(text.bytes), width_(N) {}
  TextSpan(std::string& text) : bytes_(text.data()), width_(int(text.size())) {}
  constexpr TextSpan(char* bytes, int width) : bytes_(bytes), width_(width) {}

  constexpr int width() const { return width_; }
  constexpr char& operator[](int index) const { return bytes_[index]; }
  constexpr std::string_view padded() const { return {bytes_, std::size_t(width_)}; }
  constexpr std::string_view view() const { return without_padding(padded()); }
  constexpr operator PaddedText() const { return padded(); }
  constexpr bool blank() const { return view().empty(); }

  /// Cuts or pads; `text` may lie in the same bytes.
  void assign(std::string_view text) const;
  /// Writes `text`, cut or padded, over the characters `first` to `last`; what lies outside the text is left out.
  constexpr void put_characters(int first, int last, std::string_view text) const {
    ::put_characters(bytes_, width_, first, last, text);
  }

 private:
  char* bytes_;
  int width_;
};

/// Position of the last character that is neither blank nor NUL; 1 when there is none.
int text_length(std::string_view text);
constexpr auto LENSTR = text_length;

/// `character` in upper case: a to z and the code-page letters æ, ø, å; all others unchanged.
char upper_case_letter(char character);
constexpr auto UPPERC = upper_case_letter;

/// Turns the text into upper case, character by character as `upper_case_letter`.
void turn_into_upper_case(TextSpan text);
constexpr auto UPCASE = turn_into_upper_case;

/// `text` in upper case.
std::string upper_case(std::string_view text);

/// True when the text holds digits and blanks only, with a sign allowed in position 1. A blank text is numeric.
bool is_numeric(std::string_view text);
constexpr auto NUMERIC = is_numeric;

/// Removes every blank, closing up to the left, and answers how many characters are kept. Only the first 1024
/// characters count; those behind come back blank.
int remove_blanks(TextSpan text);
constexpr auto SKIPBL = remove_blanks;

/// Copies `source` into `target` with every control character (below 32) as a blank.
void copy_printable(std::string_view source, TextSpan target);
constexpr auto CLEAR_ZERO = copy_printable;

/// `source` cut or padded to `width` characters, with every NUL as a blank.
std::string without_nuls(std::string_view source, int width);
constexpr auto NOASCIIZ = without_nuls;

/// Characters above code 128 become blanks, and runs of blanks in front of the last character are shortened to `keep`.
/// Only the first 1024 characters count; those behind come back blank.
void shorten_blanks(TextSpan text, int keep);
constexpr auto BLANKELIM = shorten_blanks;

/// Start of the last occurrence of `pattern` (not empty); 0 when there is none, -1 when it is wider than the text.
/// Trailing blanks of the text are searched only for a pattern that ends in a blank.
int last_occurrence(PaddedText text, std::string_view pattern);
constexpr auto RINDEX = last_occurrence;

/// Number of blanks in front of the first other character; the width when the text is blank.
int leading_blanks(PaddedText text);
constexpr auto LEADING = leading_blanks;

}  // namespace base
