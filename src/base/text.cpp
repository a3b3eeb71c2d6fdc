/*
 * Works on texts as plain bytes: copies, changes case, drops blanks and searches. What is written
 * through a TextSpan keeps its width, and the room left over is filled with blanks. remove_blanks
 * and shorten_blanks pack in place: their write index can't overtake the read index, so no
 * character is lost before it is read.
 */
#include "base/text.h"

#include <algorithm>
#include <cstring>

namespace base {
namespace {

// The text services look at this many characters of a text and leave blanks behind them.
constexpr int longest_text = 1024;

}  // namespace

void TextSpan::assign(std::string_view text) const {
  const auto used = std::min(text.size(), std::size_t(width_));
  // The move comes before the padding, which could otherwise blank a source lying further right in
  // the same bytes.
  std::memmove(bytes_, text.data(), used);
  std::memset(bytes_ + used, ' ', std::size_t(width_) - used);
}

int text_length(std::string_view text) {
  // The length of 2 is needed because a bare literal would end at its NUL.
  const auto last = text.find_last_not_of(std::string_view(" \0", 2));
  // An empty text gives 1 as well, more than its size, so shorten_blanks and last_occurrence cap
  // the result.
  return last == std::string_view::npos ? 1 : int(last) + 1;
}

char upper_case_letter(char character) {
  if (character >= 'a' && character <= 'z') return char(character - 'a' + 'A');
  // Where char is signed these codes are negative, and without the cast no label would match.
  switch (static_cast<unsigned char>(character)) {
    case 0x91:
      return char(0x92);
    case 0x9B:
      return char(0x9D);
    case 0x86:
      return char(0x8F);
    default:
      return character;
  }
}

void turn_into_upper_case(TextSpan text) {
  for (int i = 0; i < text.width(); ++i) text[i] = upper_case_letter(text[i]);
}

std::string upper_case(std::string_view text) {
  std::string result(text);
  turn_into_upper_case(result);
  return result;
}

bool is_numeric(std::string_view text) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    // A lone sign passes, and so does "1 2": a numeric text need not be one readable number.
    const bool sign = i == 0 && (c == '+' || c == '-');
    if (!sign && c != ' ' && (c < '0' || c > '9')) return false;
  }
  return true;
}

int remove_blanks(TextSpan text) {
  int kept = 0;
  for (int i = 0; i < std::min(text.width(), longest_text); ++i) {
    if (text[i] != ' ') text[kept++] = text[i];
  }
  // `kept` is also the position, from 1, of the last character kept. "a b c" becomes "abc" with
  // two blanks behind it, and the answer is 3.
  text.put_characters(kept + 1, text.width(), "");
  return kept;
}

void copy_printable(std::string_view source, TextSpan target) {
  target.assign(source);
  for (int i = 0; i < target.width(); ++i) {
    if (static_cast<unsigned char>(target[i]) < 32) target[i] = ' ';
  }
}

std::string without_nuls(std::string_view source, int width) {
  std::string result(source.substr(0, std::size_t(width)));
  std::replace(result.begin(), result.end(), '\0', ' ');
  result.resize(std::size_t(width), ' ');
  return result;
}

void shorten_blanks(TextSpan text, int keep) {
  const int width = std::min(text.width(), longest_text);
  // This runs before the blanks are counted, so that the new ones join the runs.
  for (int i = 0; i < width; ++i) {
    if (static_cast<unsigned char>(text[i]) > 128) text[i] = ' ';
  }
  const int used = text_length({&text[0], std::size_t(width)});
  int kept = 0;
  int blanks = 0;
  for (int i = 0; i < std::min(used, width); ++i) {
    // Counts the current run: with `keep` 1, the second and third blank of "a   b" are dropped and
    // "a b" remains.
    blanks = text[i] == ' ' ? blanks + 1 : 0;
    if (blanks <= keep) text[kept++] = text[i];
  }
  text.put_characters(kept + 1, text.width(), "");
}

int last_occurrence(PaddedText text, std::string_view pattern) {
  if (pattern.size() > text.size()) return -1;
  const auto searched = pattern.ends_with(' ') ? text.size() : std::min(text.size(), std::size_t(text_length(text)));
  const auto found = text.substr(0, searched).rfind(pattern);
  return found == std::string_view::npos ? 0 : int(found) + 1;
}

int leading_blanks(PaddedText text) {
  const auto first = text.find_first_not_of(' ');
  return first == std::string_view::npos ? int(text.size()) : int(first);
}

}  // namespace base
