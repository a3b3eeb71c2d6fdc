#pragma once
#include <algorithm>
#include <cstring>
#include <string_view>

#include "base/types.h"

// Texts at the border of the library: an address and a length, padded with blanks.

namespace exports {

inline std::string_view text(const char* bytes, Int length) {
  return {bytes, std::size_t(std::max(length, 0))};
}

/// Element `place` of an array of texts of one length.
inline std::string_view text(const char* bytes, Int length, int place) {
  return text(bytes + std::size_t(place) * std::size_t(std::max(length, 0)), length);
}

/// Cuts or pads; never writes more than the host has given room for.
inline void put(std::string_view source, char* target, Int length) {
  if (length <= 0) return;
  const std::size_t room = std::size_t(length), used = std::min(source.size(), room);
  std::memcpy(target, source.data(), used);
  std::memset(target + used, ' ', room - used);
}

}  // namespace exports
