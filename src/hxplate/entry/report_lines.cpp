/*
 * Lays out each line with the value padded to its column first, then the key, the end and the
 * side; numbers pass through `words` too, so that both kinds line up.
 */
#include "hxplate/entry/report_lines.h"

#include <algorithm>

namespace hxplate {

namespace {

constexpr std::size_t number_width = 20, value_width = 35;

std::string padded(std::string text, std::size_t width) {
  // Only widens: a longer text is not cut but pushes the rest to the right.
  text.resize(std::max(text.size(), width), ' ');
  return text;
}

}  // namespace

void ReportLines::number(std::string_view key, FloatValue value, Quantity quantity, int side, int end) {
  words(key, padded(context_.ValueText(quantity, value), number_width) + context_.UnitText(quantity), side, end);
}

void ReportLines::words(std::string_view key, std::string value, int side, int end) {
  text += padded(std::move(value), value_width);
  text += key;
  if (end != none) text += end == inlet ? ", Inlet" : ", Outlet";
  if (side != none) text += side == hot ? ", Hot side" : ", Cold side";
  text += '\n';
}

}  // namespace hxplate
