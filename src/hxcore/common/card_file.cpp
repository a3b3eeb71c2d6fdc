/*
 * Reads card files in two steps: the whole file becomes a string, and a position then moves
 * through it line by line. The constructor passes the title; each next() skips empty lines, drops
 * one header line and parses the line behind it. ReadCardLine() searches from the start and leaves
 * that position alone.
 */
#include "hxcore/common/card_file.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>
#include <utility>

namespace hxcore {
namespace {

constexpr int most_empty_lines = 59;           // between two records
constexpr std::size_t largest_file = 1 << 24;  // bytes; what is longer is no card

/// The line at `position` without its end, which may be that of either convention; `position` moves behind it.
std::string_view take_line(std::string_view text, std::size_t& position) {
  if (position >= text.size()) return {};
  const std::size_t end = std::min(text.find('\n', position), text.size());
  std::string_view line = text.substr(position, end - position);
  // Behind a last line without a line feed this is one more than the size, which next() uses to
  // tell that the line was not ended.
  position = end + 1;
  if (line.ends_with('\r')) line.remove_suffix(1);
  return line;
}

}  // namespace

std::string read_card_text(const char* name) {
  std::string text;
  std::FILE* file = std::fopen(name, "r");
  if (!file) return text;
  char piece[4096];
  std::size_t length = sizeof piece;
  while (length == sizeof piece && text.size() < largest_file) {
    length = std::fread(piece, 1, sizeof piece, file);
    text.append(piece, length);
  }
  std::fclose(file);
  return text;
}

std::optional<CardRecord> ParseCardLine(std::string_view line) {
  CardRecord record;
  const char* const end = line.data() + line.size();
  for (const char* at = line.data(); at != end;) {
    if (*at == ' ') {
      ++at;
      continue;
    }
    double value = 0;
    // from_chars() takes no leading plus sign, so it is stepped over.
    const auto [rest, error] = std::from_chars(at + (*at == '+'), end, value);
    if (error != std::errc() || (rest != end && *rest != ' ')) return std::nullopt;
    // Written so that NaN fails as well; from_chars() accepts "nan" and "inf".
    if (!(std::abs(value) <= std::numeric_limits<float>::max())) return std::nullopt;
    // The count goes on beyond the capacity, so callers can see that numbers were dropped.
    if (record.count < CardRecord::capacity) record.values[record.count] = value;
    ++record.count;
    at = rest;
  }
  return record;
}

CardFile::CardFile(std::string text) : text_(std::move(text)) {
  take_line(text_, position_);
}

std::optional<CardRecord> CardFile::next(int values) {
  // The end of the text also yields empty lines, so the limit ends this loop there too.
  for (int empty_lines = 0; take_line(text_, position_).empty(); ++empty_lines)
    if (empty_lines == most_empty_lines) return std::nullopt;
  const auto record = ParseCardLine(take_line(text_, position_));
  // The record's own number counts as well: 7 values need at least 8 numbers.
  if (!record || record->count <= values) return std::nullopt;
  line_was_ended_ = position_ <= text_.size();
  last_count_ = record->count;
  return record;
}

std::optional<CardRecord> CardFile::ReadCardLine(int index) const {
  for (std::size_t position = 0; position < text_.size();) {
    const std::string_view line = take_line(text_, position);
    // Empty lines don't use up the index, as the test ends before the decrement.
    if (line.empty() || index-- > 0) continue;
    const auto record = ParseCardLine(line);
    return record && record->count > 0 && record->count <= CardRecord::capacity + 1 ? record : std::nullopt;
  }
  return std::nullopt;
}

}  // namespace hxcore
