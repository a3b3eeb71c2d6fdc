#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "hxplate/types/values.h"

// The input file and the users' property files hold one value a line, then a blank and a comment.

namespace hxplate {

/// Ends the reading of the input; its text is for the user. It does not leave `ReadHxrateInput`.
struct InputFault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// The files' units in those of the library.
inline constexpr float bar = 1e5f, kilo = 1e3f, milli = 1e-3f, percent = 0.01f;

/// Reads the values in turn. A line without a comment takes the next line for its comment.
/// The end of the file, or a value of the wrong kind, throws an `InputFault` that names file and line.
class ValueLines {
 public:
  /// Throws `InputFault` with `missing_text` when the file cannot be read.
  ValueLines(std::string file_name, const char* missing_text);

  /// 16 bits.
  ShortValue integer();
  /// Times `factor`, unless it is not given.
  FloatValue real(float factor = 1);
  /// Not below absolute zero.
  FloatValue celsius();
  /// At most `width` characters without blanks.
  std::string word(std::size_t width);
  /// The first `width` columns of a line, blanks included.
  std::string columns(std::size_t width);

 private:
  std::string_view take(std::size_t width, const char* ends);
  template <class Number>
  Number number();
  [[noreturn]] void fail() const;

  std::string name_, text_;
  std::size_t place_ = 0, value_start_ = 0;
};

/// What stands between the first character and the next double quote.
std::string unquoted(std::string_view text);

}  // namespace hxplate
