#pragma once
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/types.h"
#include "platform/channels.h"

// The two files in which the selections of economizers, oil coolers and injection valves show what they tried. The
// caller opens and closes them: a log for people, and a record file with each candidate.

namespace exchanger {

constexpr Int selection_log = 99;
constexpr Int candidate_file = 100;

/// Adds a line to the log: `name`, padded to 14 characters, and what became of it.
inline void log_candidate(std::string_view name, std::string_view verdict) {
  std::string line(name);
  line.resize(14, ' ');
  platform::write_line(selection_log, line.append(verdict));
}

/// Writes `parts`, one behind the other without gaps, as record `number`. Status 1: not written.
template <class... Parts>
Status write_candidate(Int number, const Parts&... parts) {
  static_assert((std::is_trivially_copyable_v<Parts> && ...));
  std::string bytes;
  (bytes.append(reinterpret_cast<const char*>(&parts), sizeof parts), ...);
  return platform::write_record(candidate_file, number, bytes.data(), bytes.size()) == 0 ? 0 : 1;
}

/// The reverse. Status 1: not read, the parts keep their values.
template <class... Parts>
Status read_candidate(Int number, Parts&... parts) {
  static_assert((std::is_trivially_copyable_v<Parts> && ...));
  std::string bytes((sizeof parts + ...), '\0');
  if (platform::read_record(candidate_file, number, bytes.data(), bytes.size()) != 0) return 1;
  const char* from = bytes.data();
  ((std::memcpy(static_cast<void*>(&parts), from, sizeof parts), from += sizeof parts), ...);
  return 0;
}

/// The first record says which one is the last.
inline Status write_last_record(Int number) {
  return write_candidate(1, number);
}

}  // namespace exchanger
