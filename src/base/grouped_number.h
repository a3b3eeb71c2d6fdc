#pragma once
#include <string>

#include "base/types.h"

namespace base {

/// `value` with commas between groups of three digits, left-adjusted and padded (or cut) to `width` characters.
/// A leading group of one digit gets a blank in front, so that 1,234 and 12,345 are equally wide.
std::string grouped_number(Int value, int width);
constexpr auto STRPRINT = grouped_number;
constexpr auto STPRINT = grouped_number;

}  // namespace base
