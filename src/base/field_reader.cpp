#include "base/field_reader.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <type_traits>

namespace base {
namespace {

constexpr std::size_t longest_number = 100;

std::size_t count_digits(std::string_view text) {
  const auto end = text.find_first_not_of("0123456789");
  return end == std::string_view::npos ? text.size() : end;
}

/// Takes a sign off the front of `text`; true for a minus.
bool take_sign(std::string_view& text) {
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  return negative;
}

/// An exponent "E-3", "D-3" or "-3", or none; false when `text` is something else.
bool read_exponent(std::string_view text, int& exponent) {
  exponent = 0;
  if (text.empty()) return true;
  if (std::string_view("EeDd").find(text.front()) != std::string_view::npos) {
    text.remove_prefix(1);
  } else if (text.front() != '+' && text.front() != '-') {
    return false;
  }
  const bool negative = take_sign(text);
  if (text.empty() || count_digits(text) != text.size()) return false;
  for (const char c : text) exponent = std::min(exponent * 10 + (c - '0'), 9999);
  if (negative) exponent = -exponent;
  return true;
}

template <class Number>
std::optional<Number> read_real(std::string_view text, int implied_decimals) {
  const bool negative = take_sign(text);
  const auto whole = count_digits(text);
  const bool point = whole < text.size() && text[whole] == '.';
  const auto behind = point ? count_digits(text.substr(whole + 1)) : 0;
  const auto length = whole + std::size_t(point) + behind;
  int exponent = 0;
  if (whole + behind == 0 || !read_exponent(text.substr(length), exponent)) return std::nullopt;
  if (!point) exponent -= implied_decimals;

  // The library's reader rounds correctly, so the shift of the point goes into the exponent.
  char spelling[longest_number + 16];
  char* end = std::copy_n(text.data(), length, spelling);
  *end++ = 'e';
  end = std::to_chars(end, spelling + sizeof spelling, exponent).ptr;
  Double value = 0;
  // Only an exponent takes a text of this length out of the range. Too small is zero, too large is no number.
  if (std::from_chars(spelling, end, value).ec != std::errc() && exponent > 0) return std::nullopt;
  if (value > std::numeric_limits<Number>::max()) return std::nullopt;
  Number result = Number(value);
  // Rounding twice could miss the nearest 32-bit number.
  if constexpr (std::is_same_v<Number, Real>) std::from_chars(spelling, end, result);
  return negative ? -result : result;
}

template <class Number>
std::optional<Number> read_number(std::string_view text, int implied_decimals) {
  if (text.size() > longest_number) return std::nullopt;
  if constexpr (std::is_integral_v<Number>) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number value = 0;
    const auto end = std::from_chars(text.data(), text.data() + text.size(), value);
    if (end.ec != std::errc() || end.ptr != text.data() + text.size()) return std::nullopt;
    return value;
  } else {
    return read_real<Number>(text, implied_decimals);
  }
}

/// Where the next value of a free list begins and ends. A "/" ends numbers, but it may stand in texts.
struct Extent {
  std::size_t begin, end;
};

Extent next_value(std::string_view list, std::string_view ends) {
  const auto begin = std::min(list.find_first_not_of(" \t"), list.size());
  return {begin, std::min(list.find_first_of(ends, begin), list.size())};
}

/// Removes everything up to `end` and the separator behind it: blanks with one comma at most.
void remove_value(std::string& rest, std::size_t end) {
  auto next = std::min(rest.find_first_not_of(" \t", end), rest.size());
  if (next < rest.size() && rest[next] == ',') ++next;
  rest.erase(0, next);
}

/// "3*0.5" is three times 0.5. Answers 1 and leaves `value` when there is no count.
int take_repeat_count(std::string_view& value) {
  const auto star = value.find('*');
  if (star == std::string_view::npos) return 1;
  const auto count = read_number<Int>(value.substr(0, star), 0);
  if (!count || *count < 1) return 1;
  value.remove_prefix(star + 1);
  return *count;
}

}  // namespace

template <class Number>
std::optional<Number> read_fixed_field(std::string_view field, int implied_decimals) {
  char text[longest_number];
  std::size_t length = 0;
  for (const char c : field) {
    if (c == ' ') continue;
    if (length == longest_number) return std::nullopt;
    text[length++] = c;
  }
  if (length == 0) return Number(0);
  return read_number<Number>({text, length}, implied_decimals);
}

template <class Number>
std::optional<Number> read_free_value(std::string_view text) {
  const auto [begin, end] = next_value(text, " \t,/");
  auto value = text.substr(begin, end - begin);
  take_repeat_count(value);
  return read_number<Number>(value, 0);
}

template <class Number>
std::optional<Number> take_free_value(std::string& rest) {
  const auto [begin, end] = next_value(rest, " \t,/");
  auto value = std::string_view(rest).substr(begin, end - begin);
  const int count = take_repeat_count(value);
  const auto number = read_number<Number>(value, 0);
  if (!number) return number;
  if (count > 1) {
    rest.replace(begin, end - begin - value.size(), std::to_string(count - 1) + "*");
  } else {
    remove_value(rest, end);
  }
  return number;
}

template std::optional<Int> read_fixed_field<Int>(std::string_view, int);
template std::optional<Real> read_fixed_field<Real>(std::string_view, int);
template std::optional<Double> read_fixed_field<Double>(std::string_view, int);
template std::optional<Int> read_free_value<Int>(std::string_view);
template std::optional<Real> read_free_value<Real>(std::string_view);
template std::optional<Double> read_free_value<Double>(std::string_view);
template std::optional<Int> take_free_value<Int>(std::string&);
template std::optional<Real> take_free_value<Real>(std::string&);
template std::optional<Double> take_free_value<Double>(std::string&);

}  // namespace base
