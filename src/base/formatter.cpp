/*
 * Interprets a format string and writes values into text columns. `Writer` walks the format with
 * one position and the values with another; groups call themselves recursively, and repeats and
 * leftover values set the format position back. Numbers are first turned into rounded digits by
 * `fixed_digits` or `scientific_digits`, and `put` then aligns them, adds the sign and replaces
 * what does not fit by asterisks. A fault or a lack of values sets `done_`, which ends the loops
 * and keeps the text written so far.
 */
#include "base/formatter.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace base {
namespace {

// Digit buffers are sized by this limit, and `write_element` rejects formats that ask for more.
// `Digits` needs up to 309 + 1 + 60 = 370 characters, so raising the limit means checking its 400
// too.
constexpr int most_decimals = 60;

/// Digits of a number as text; the longest has 309 in front of the point.
struct Digits {
  char text[400];
  int length = 0;
  std::string_view view() const { return {text, std::size_t(length)}; }
};

// Stops at 10^22, the last power of ten that a double holds exactly; the test for a tie in
// `rounding_up` depends on exact powers.
constexpr auto powers_of_ten = [] {
  std::array<double, 23> powers{1};
  for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
  return powers;
}();

/// `magnitude` itself, or the next larger number when it lies exactly between two texts with `decimals` decimals: such
/// values are rounded up (0.125 to 0.13), while the library rounds them to the even digit.
double rounding_up(double magnitude, int decimals) {
  if (std::abs(decimals) >= int(powers_of_ten.size())) return magnitude;
  const double power = powers_of_ten[std::size_t(std::abs(decimals))];
  bool between;
  if (decimals >= 0) {
    const double scaled = magnitude * power;
    // The product itself may have been rounded to a half, which `fma` reveals by a remainder.
    // 0.125 * 100 is exactly 12.5 and is a tie; 2.675 * 100 also shows 267.5, but the stored
    // number is slightly smaller, so it stays 2.67.
    between = scaled - std::floor(scaled) == 0.5 && std::fma(magnitude, power, -scaled) == 0;
  } else {
    // Negative `decimals` come from `scientific_digits` when the last digit kept stands in front
    // of the units. 1250 with two digits has -2: the remainder by 100 is 50, a tie, so it becomes
    // 1300.
    between = std::fmod(magnitude, power) == power / 2;
  }
  return between ? std::nextafter(magnitude, INFINITY) : magnitude;
}

/// "ddd.ddd" with the point even when there are no decimals.
Digits fixed_digits(double magnitude, int decimals) {
  Digits digits;
  const auto end = std::to_chars(digits.text, digits.text + sizeof digits.text, rounding_up(magnitude, decimals),
                                 std::chars_format::fixed, decimals);
  digits.length = int(end.ptr - digits.text);
  // The library writes no point when there are no decimals.
  if (decimals == 0) digits.text[digits.length++] = '.';
  return digits;
}

/// 0.ddd times ten to the exponent, rounded to `count` digits.
struct Scientific {
  char digits[most_decimals + 1];
  int exponent = 0;
};

Scientific scientific_digits(double magnitude, int count) {
  Scientific result;
  // Zero has no logarithm, so it is answered before the exponent is estimated.
  if (magnitude == 0) {
    std::fill_n(result.digits, count, '0');
    return result;
  }
  // The decimal place of the last digit kept, needed only to recognise a tie. The exponent in the
  // result is read from the library's text, which includes a carry: 9.96 with two digits becomes
  // "1.0e+01", hence digits "10" and exponent 2.
  const int decimals = count - 1 - int(std::floor(std::log10(magnitude)));
  char text[most_decimals + 16];
  const auto end = std::to_chars(text, text + sizeof text, rounding_up(magnitude, decimals),
                                 std::chars_format::scientific, count - 1);
  int found = 0;
  const char* at = text;
  for (; *at != 'e'; ++at) {
    if (*at != '.') result.digits[found++] = *at;
  }
  ++at;
  // `from_chars` accepts a minus but no plus, so a plus is skipped.
  std::from_chars(*at == '+' ? at + 1 : at, end.ptr, result.exponent);
  // The library puts one digit in front of the point, while `Scientific` has none there.
  ++result.exponent;
  return result;
}

/// Walks a format and writes the values into its columns.
class Writer {
 public:
  Writer(std::string_view format, std::span<const FormatItem> items) : format_(format), items_(items) {}

  FormattedLine write() {
    line_.text.reserve(132);
    skip_blanks();
    const bool in_parentheses = at_ < format_.size() && format_[at_] == '(';
    if (in_parentheses) ++at_;
    // Without an inner group, leftover values start again at the beginning of the format. Each
    // group met at depth 0 moves this mark.
    last_group_ = at_;
    write_group(0);
    // Values left over go on in a new line with the last group; a group that takes none would never end.
    while (!done_ && next_ < items_.size()) {
      const auto before = next_;
      line_.text += '\n';
      at_ = last_group_;
      write_group(0);
      if (next_ == before) fail(2);
    }
    return std::move(line_);
  }

 private:
  /// Writes up to the closing parenthesis or the end of the format.
  void write_group(int depth) {
    while (!done_) {
      while (at_ < format_.size() && (format_[at_] == ' ' || format_[at_] == ',')) ++at_;
      if (at_ >= format_.size()) return;
      if (format_[at_] == ')') {
        ++at_;
        return;
      }
      write_element(depth);
    }
  }

  void write_element(int depth) {
    const auto start = at_;
    const int count = number(-1);
    const int repeats = count < 0 ? 1 : count;
    skip_blanks();
    if (at_ >= format_.size()) return fail(1);
    const char letter = format_[at_++];
    switch (letter) {
      case '(': {
        // `start` lies in front of the repeat count, so leftover values get the group with all its
        // repeats.
        if (depth == 0) last_group_ = start;
        const auto inside = at_;
        for (int i = 0; i < repeats && !done_; ++i) {
          at_ = inside;
          write_group(depth + 1);
        }
        return;
      }
      case '\'':
      case '"':
        return write_literal(letter);
      case 'X':
      case 'x':
        line_.text.append(std::size_t(repeats), ' ');
        return;
      case '/':
        line_.text.append(std::size_t(repeats), '\n');
        return;
      case '$':
        line_.unfinished = true;
        return;
      case ':':
        // Ends the output when no values are left, so that what follows, such as a separator in a
        // repeated group, is not written after the last one.
        if (next_ == items_.size()) done_ = true;
        return;
      default:
        break;
    }
    // Clearing this bit turns a lower-case letter into its capital.
    const char kind = char(letter & ~0x20);
    if (kind != 'I' && kind != 'F' && kind != 'E' && kind != 'G' && kind != 'A') return fail(1);
    const int width = number(-1);
    int decimals = -1;
    skip_blanks();
    if (at_ < format_.size() && format_[at_] == '.') {
      ++at_;
      decimals = number(-1);
    }
    if (decimals > most_decimals || (width < 0 && kind != 'A')) return fail(1);
    for (int i = 0; i < repeats && !done_; ++i) {
      // Output ends only at the first descriptor that lacks a value; literals in front of it are
      // still written.
      if (next_ == items_.size()) {
        done_ = true;
      } else {
        write_value(items_[next_++], kind, width, decimals);
      }
    }
  }

  void write_literal(char quote) {
    while (at_ < format_.size()) {
      const char c = format_[at_++];
      if (c == quote) {
        if (at_ >= format_.size() || format_[at_] != quote) return;
        ++at_;  // a doubled quote stands for one
      }
      line_.text += c;
    }
    fail(1);
  }

  void write_value(const FormatItem& item, char kind, int width, int decimals) {
    const bool text = item.kind == FormatItem::Kind::text;
    if (text && (kind == 'A' || kind == 'G')) return write_text(item.text, width);
    // A mismatch fills the field with asterisks and sets status 2, but the rest of the format is
    // still carried out.
    if (text || kind == 'A' || (kind == 'I' && item.kind == FormatItem::Kind::real)) {
      line_.text.append(std::size_t(std::max(width, 1)), '*');
      line_.status = std::max(line_.status, 2);
      return;
    }
    if (kind == 'I' || (kind == 'G' && item.kind == FormatItem::Kind::integer)) {
      return write_integer(item.integer, width, kind == 'I' ? decimals : -1);
    }
    // Comes after the whole numbers, because G needs decimals only for real values.
    if (decimals < 0) return fail(1);
    write_real(item.kind == FormatItem::Kind::integer ? double(item.integer) : item.real, kind, width, decimals);
  }

  void write_text(std::string_view text, int width) {
    if (width < 0) width = int(text.size());
    if (std::size_t(width) > text.size()) line_.text.append(std::size_t(width) - text.size(), ' ');
    line_.text.append(text.substr(0, std::size_t(width)));
  }

  void write_integer(long long value, int width, int least_digits) {
    char digits[24];
    // Negating as unsigned keeps the smallest `long long` from overflowing.
    const auto magnitude = value < 0 ? 0 - static_cast<unsigned long long>(value) : value;
    const auto end = std::to_chars(digits, digits + sizeof digits, magnitude);
    auto length = int(end.ptr - digits);
    // With ".0" a zero has no digits at all and leaves blanks; `write_duration` uses this to hide
    // parts that are zero.
    if (value == 0 && least_digits == 0) length = 0;
    put(value < 0, std::max(least_digits - length, 0), {digits, std::size_t(length)}, {}, width);
  }

  void write_real(double value, char kind, int width, int decimals) {
    const double magnitude = std::abs(value);
    if (!std::isfinite(value)) {
      return put(value < 0, 0, std::isnan(value) ? "NaN" : "Infinity", {}, width);
    }
    if (kind == 'F') return write_fixed(value < 0, fixed_digits(magnitude, decimals), width);
    const int count = std::max(decimals, 1);
    const Scientific number = scientific_digits(magnitude, count);
    // The exponent is that of the rounded number, so a carry can move a value from fixed point to
    // E.
    if (kind == 'G' && number.exponent >= 0 && number.exponent <= count) {
      const int behind_point = magnitude == 0 ? count - 1 : count - number.exponent;
      // The last four columns stay blank where E would have its exponent. 12.34 in G10.3 is "12.3"
      // right-aligned in six columns, then four blanks.
      write_fixed(value < 0, fixed_digits(magnitude, behind_point), width == 0 ? 0 : std::max(width - 4, 1));
      if (width > 0) line_.text.append(std::size_t(std::min(width - 1, 4)), ' ');
      return;
    }
    char exponent[8] = {'E', number.exponent < 0 ? '-' : '+', '0'};
    const int size = std::abs(number.exponent);
    // The exponent takes four characters in every case: 5 gives "E+05", 12 gives "E+12" and 100
    // gives "+100".
    char* const digits = exponent + (size < 10 ? 3 : 2);
    const auto end = std::to_chars(digits, exponent + sizeof exponent, size);
    // Three digits take the place of the letter.
    const std::string_view tail(size < 100 ? exponent : exponent + 1, end.ptr);
    char mantissa[most_decimals + 2] = {'0', '.'};
    std::copy_n(number.digits, count, mantissa + 2);
    put(value < 0, 0, {mantissa, std::size_t(count) + 2}, tail, width);
  }

  void write_fixed(bool negative, const Digits& digits, int width) {
    // A value that is shown as zero has no sign.
    const bool zero = digits.view().find_first_not_of("0.") == std::string_view::npos;
    put(negative && !zero, 0, digits.view(), {}, width);
  }

  /// Right-aligned in `width` columns (0: as many as needed). The zero in front of a point is left out for want of
  /// room.
  void put(bool negative, int zeros, std::string_view digits, std::string_view tail, int width) {
    int needed = int(negative) + zeros + int(digits.size() + tail.size());
    // Only helps when exactly one column is missing: 0.5 in F2.1 becomes ".5", and -0.5 in F3.1
    // becomes "-.5". A bare "0." keeps its zero.
    if (width > 0 && needed == width + 1 && digits.size() > 2 && digits.starts_with("0.")) {
      digits.remove_prefix(1);
      --needed;
    }
    if (width > 0 && needed > width) {
      line_.text.append(std::size_t(width), '*');
      return;
    }
    line_.text.append(std::size_t(std::max(width - needed, 0)), ' ');
    if (negative) line_.text += '-';
    line_.text.append(std::size_t(zeros), '0').append(digits).append(tail);
  }

  // Answers `otherwise` when there are no digits, so callers can tell a missing number from 0. The
  // cap at 9999 in each step keeps long digit strings from overflowing.
  int number(int otherwise) {
    skip_blanks();
    int value = otherwise;
    for (; at_ < format_.size() && format_[at_] >= '0' && format_[at_] <= '9'; ++at_) {
      value = std::min(std::max(value, 0) * 10 + (format_[at_] - '0'), 9999);
    }
    return value;
  }

  void skip_blanks() {
    while (at_ < format_.size() && format_[at_] == ' ') ++at_;
  }

  void fail(Status status) {
    line_.status = status;
    done_ = true;
  }

  // This and `items_` only refer to the caller's data, which has to outlive the writer.
  std::string_view format_;
  std::span<const FormatItem> items_;
  std::size_t at_ = 0;
  std::size_t next_ = 0;        // item
  std::size_t last_group_ = 0;  // where values that are left over go on
  bool done_ = false;
  FormattedLine line_;
};

}  // namespace

FormattedLine write_formatted(std::string_view format, std::span<const FormatItem> items) {
  return Writer(format, items).write();
}

// Passes on the text alone; the status and the mark for an unfinished line are dropped.
std::string format_line(std::string_view format, std::initializer_list<FormatItem> items) {
  return write_formatted(format, {items.begin(), items.size()}).text;
}

std::string format_value(const FormatItem& value, std::string_view descriptor) {
  return write_formatted(descriptor, {&value, 1}).text;
}

}  // namespace base
