#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The text form of all cards: a title, then for each record a header line and a line of numbers.

namespace hxcore {

/// The numbers of one line. Number 0 is the record's own number; those that the line lacks are 0.
struct CardRecord {
  static constexpr int capacity = 12;

  std::array<double, capacity> values = {};
  int count = 0;  // numbers on the line

  double operator[](int index) const { return values[index]; }
};

/// Numbers after the twelfth are dropped. No record when the line holds anything but finite numbers.
std::optional<CardRecord> ParseCardLine(std::string_view line);

/// The text of a file of the current folder; empty when there is none.
std::string read_card_text(const char* name);

/// A card file, read record by record. A missing file has no records.
class CardFile {
 public:
  /// From the current folder.
  explicit CardFile(const char* name) : CardFile(read_card_text(name)) {}
  explicit CardFile(std::string text);

  /// The next record; none when it is missing, damaged, or has fewer than `values` values behind its number.
  std::optional<CardRecord> next(int values);
  /// The last record read is whole: a line without its end may have lost digits.
  bool ends_well() const { return line_was_ended_ && last_count_ <= CardRecord::capacity + 1; }

  /// The numbers of line `index`, counted from 0 without the empty lines; title and headers count.
  std::optional<CardRecord> ReadCardLine(int index) const;

 private:
  std::string text_;
  std::size_t position_ = 0;
  bool line_was_ended_ = false;
  int last_count_ = 0;
};

}  // namespace hxcore
