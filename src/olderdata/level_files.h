#pragma once
#include <algorithm>
#include <cstddef>
#include <span>
#include <string>
#include <string_view>

#include "base/types.h"
#include "exchanger/catalogue/geometry_files.h"

// What the files of the exchanger data base have in common. Each set of files has a level from 0 to 9, which is the
// last character of its names. Level 1 is the oldest set and has layouts of its own.

namespace olderdata {

constexpr Int oldest_level = 1, last_level = 9;
/// The levels with an index and a data file, in the order in which they are searched.
constexpr Int indexed_levels[] = {0, 2, 3, 4, 5, 6, 7, 8, 9};

constexpr bool is_indexed_level(Int level) {
  return level >= 0 && level <= last_level && level != oldest_level;
}

/// A file of the data folder with records of a fixed length, counted from 1.
struct RecordFile {
  std::string name;
  std::size_t record_bytes;

  RecordFile(std::string_view stem, Int level, std::size_t bytes)
      : name(std::string(stem) + char('0' + level)), record_bytes(bytes) {}

  bool exists() const { return exchanger::has_data_file(name); }

  /// Reads the first `size` bytes of a record; false when the file does not hold them.
  template <class Record>
  bool read(Int number, Record& record, std::size_t size = sizeof(Record)) const {
    return exchanger::read_record_start(name, record_bytes, number, &record, size);
  }

  /// A data file's first record names its last one, and holds no data itself.
  bool holds_data(Int number) const {
    Int last = 0;
    return read(1, last) && number > 1 && number <= last;
  }
};

/// "?" and blank in a key stand for any character.
template <int N>
bool key_selects(const Text<N>& key, const Text<N>& entry) {
  for (int i = 0; i < N; ++i)
    if (key[i] != '?' && key[i] != ' ' && key[i] != entry[i]) return false;
  return true;
}

/// The entries of an index up to the first one with a blank key.
template <class Entry, std::size_t Count, class KeyOf>
std::span<const Entry> used_entries(const Entry (&index)[Count], KeyOf key_of) {
  return {index, std::ranges::find_if(
                     index, [](const auto& key) { return key.blank(); }, key_of)};
}

/// The entry that has exactly this key; null when there is none, or when the key is a pattern.
template <class Entry, int N, class KeyOf>
const Entry* find_entry(std::span<const Entry> entries, const Text<N>& key, KeyOf key_of) {
  if (key.view().find('?') != std::string_view::npos) return nullptr;
  const auto found = std::ranges::find(entries, key, key_of);
  return found == entries.end() ? nullptr : &*found;
}

/// The pattern for the list that is offered when `key` has found nothing: a name that is unknown lists everything.
template <int N>
Text<N> list_pattern(const Text<N>& key) {
  return key.view().find('?') == std::string_view::npos ? Text<N>() : key;
}

}  // namespace olderdata
