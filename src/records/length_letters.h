#pragma once
#include <string_view>

/// The letter behind a compressor's size: how long its stroke or its rotors are.
namespace records::length {
constexpr std::string_view short_build = "S", long_build = "L", extra_long = "E";
constexpr std::string_view longest = "X";  // of the second brand's largest screws only
}  // namespace records::length
