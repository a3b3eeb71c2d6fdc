/*
 * Loads the whole file at once and then walks through it with one moving place. Every typed reader
 * goes through `take`, which finds the next value, skips the comment after it and remembers where
 * the value began. A conversion that fails afterwards can therefore still name the right line.
 */
#include "hxplate/entry/value_lines.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "hxplate/types/packed_file.h"

namespace hxplate {

namespace {
constexpr const char* white_space = " \t\r\n";
}

ValueLines::ValueLines(std::string file_name, const char* missing_text) : name_(std::move(file_name)) {
  std::optional<std::string> content = read_file(name_);
  if (!content) throw InputFault(missing_text);
  text_ = std::move(*content);
}

void ValueLines::fail() const {
  const auto line = std::count(text_.begin(), text_.begin() + std::ptrdiff_t(value_start_), '\n') + 1;
  throw InputFault("Could not read " + name_ + ", line " + std::to_string(line));
}

std::string_view ValueLines::take(std::size_t width, const char* ends) {
  const auto inside = [&](std::size_t place) { return std::min(place, text_.size()); };
  value_start_ = inside(text_.find_first_not_of(white_space, place_));
  if (value_start_ == text_.size()) fail();
  // The value ends at the first of `ends`, at `width` or at the end of the text, whichever comes
  // first. The rest of a longer word is skipped with the comment.
  const std::size_t length = std::min(inside(text_.find_first_of(ends, value_start_)) - value_start_, width);
  const std::size_t comment = inside(text_.find_first_not_of(white_space, value_start_ + length));
  place_ = inside(text_.find('\n', comment));
  return std::string_view(text_).substr(value_start_, length);
}

template <class Number>
Number ValueLines::number() {
  std::string_view digits = take(std::string::npos, white_space);
  // `from_chars` takes a minus sign but no plus.
  if (digits.starts_with('+')) digits.remove_prefix(1);
  Number value{};
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  // The digits must be used up: 12.5 read as an integer stops at the point and fails, as does
  // 40000 in 16 bits.
  if (error != std::errc() || end != digits.data() + digits.size()) fail();
  return value;
}

ShortValue ValueLines::integer() {
  return number<std::int16_t>();
}

FloatValue ValueLines::real(float factor) {
  const float stated = number<float>();
  // The marker for a missing value must not be scaled, or `given` would no longer know it.
  const float value = given(stated) ? stated * factor : not_given;
  if (!std::isfinite(value)) fail();
  return value;
}

FloatValue ValueLines::celsius() {
  const float value = real();
  if (given(value) && value < -zero_celsius) fail();
  return value;
}

std::string ValueLines::word(std::size_t width) {
  return std::string(take(width, white_space));
}

std::string ValueLines::columns(std::size_t width) {
  return std::string(take(width, "\r\n"));
}

std::string unquoted(std::string_view text) {
  if (text.empty()) return {};
  text.remove_prefix(1);
  return std::string(text.substr(0, text.find('"')));
}

}  // namespace hxplate
