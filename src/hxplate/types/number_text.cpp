/*
 * Turns numbers into text of limited width and reads numbers from text. FormatSignificant splits a
 * value into sign, digits and the place of the decimal point, lays it out without an exponent and
 * retries with fewer digits while it is too wide. FormatDecimals gives up decimals in the same
 * way. The conversions rest on to_chars and from_chars, which ignore the locale.
 */
#include "hxplate/types/number_text.h"

#include <algorithm>
#include <charconv>

#include "base/trim.h"

namespace hxplate {

namespace {

std::string converted(double value, std::chars_format format, int precision) {
  char text[400];  // the largest double has 309 digits
  const auto [end, error] = std::to_chars(text, std::end(text), value, format, precision);
  return error == std::errc() ? std::string(text, end) : std::string();
}

std::string repeated(int count, char letter) {
  return std::string(std::size_t(std::max(count, 0)), letter);
}

/// A value rounded to some significant digits: 0.`digits` × 10^`point`.
struct Digits {
  std::string sign, digits;
  int point;
};

Digits significant_digits(double value, int count) {
  std::string text = converted(std::abs(value), std::chars_format::scientific, count - 1);
  const std::size_t mark = text.find('e');
  // Scientific form has one digit before the mark, hence the + 1: 1234.5 to 3 digits is 1.23e+03,
  // which gives the digits 123 and the point 4, later laid out as 1230.
  const int point = std::stoi(text.substr(mark + 1)) + 1;
  text.erase(mark);
  std::erase(text, '.');
  return {value < 0 ? "-" : "", text, point};
}

std::string plain_text(const Digits& number) {
  const auto& [sign, digits, point] = number;
  const int count = int(digits.size());
  if (point <= 0) return sign + "0." + repeated(-point, '0') + digits;
  if (point >= count) return sign + digits + repeated(point - count, '0');
  return sign + digits.substr(0, point) + "." + digits.substr(point);
}

/// A value whose first digit lies behind the last place that fits.
std::string vanishing_text(const Digits& number, int width) {
  const int places = width - int(number.sign.size()) - 2;
  const char first = number.digits.front();
  // In a width of 5, 0.0007 has three places and its digit falls just behind them, so it is shown
  // as 0.001.
  if (places > 0 && -number.point == places && first >= '6')
    return number.sign + "0." + repeated(places - 1, '0') + "1";
  const std::string decimals = repeated(places, '0') + (first == '1' ? "1" : "");
  return number.sign + (decimals.empty() ? "0" : "0." + decimals);
}

}  // namespace

std::string FormatSignificant(FloatValue value, int width, int digits) {
  // Infinity has no exponent in its text, so significant_digits could not split it.
  if (!given(value) || !std::isfinite(value)) return repeated(width, '*');
  // Each try rounds the original value afresh, so rounding errors don't add up: 12345.678 in 6
  // characters ends as 12346.
  for (int count = std::max(digits, 1);; --count) {
    const Digits number = significant_digits(value, count);
    if (std::string text = plain_text(number); int(text.size()) <= width) return text;
    if (count == 1) return number.point > 0 ? repeated(width, '*') : vanishing_text(number, width);
  }
}

std::string FormatTextSignificant(std::string_view text, int width, int digits) {
  return FormatSignificant(text.empty() ? not_given : float(leading_number(text)), width, digits);
}

std::string FormatDecimals(FloatValue value, int width, int decimals) {
  for (int count = std::max(decimals, 0); count >= 0 && given(value); --count) {
    std::string text = fixed_text(value, count);
    const std::size_t first_digit = text.starts_with('-') ? 1 : 0;
    // The zero goes before a decimal is given up, so 0.25 in 3 characters becomes .25 and keeps
    // both decimals.
    if (int(text.size()) > width && text.compare(first_digit, 2, "0.") == 0) text.erase(first_digit, 1);
    if (int(text.size()) <= width) return text;
  }
  return repeated(width, '*');
}

std::string general_text(double value, int digits) {
  return converted(value, std::chars_format::general, digits);
}

std::string fixed_text(double value, int decimals) {
  return converted(value, std::chars_format::fixed, decimals);
}

double leading_number(std::string_view text) {
  text = base::without_leading(text, " \t");
  if (text.starts_with('+')) text.remove_prefix(1);
  double value = 0;
  // from_chars takes neither leading blanks nor a plus sign, hence the steps above. When it finds
  // no number, value stays 0.
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

std::string TrimRight(std::string_view text) {
  // For a text of blanks only, npos + 1 wraps to 0 and the result is empty.
  return std::string(text.substr(0, text.find_last_not_of(' ') + 1));
}

}  // namespace hxplate
