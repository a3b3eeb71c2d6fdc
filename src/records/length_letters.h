#pragma once
#include <string>
#include <string_view>

namespace records {

/// The letter behind a compressor's size: how long its stroke or its rotors are.
namespace length {
constexpr std::string_view short_build = "S", long_build = "L", extra_long = "E";
constexpr std::string_view longest = "X";  // of the second brand's largest screws only
}  // namespace length

/// "193S", or "24" for a size that is built in one length: what the tables know a compressor by.
template <class Compressor>
std::string size_and_length(const Compressor& compressor) {
  return compressor.model_number.str() + compressor.length_letter.str();
}

}  // namespace records
