#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "reffluid/common/fluid_state.h"

// The pieces that error texts of this folder are made of.

namespace reffluid {

/// 1234.6 as "  1.235E+03": temperatures, pressures, densities and energies.
std::string scientific(double value);
/// Fixed decimals, right-aligned: decimal(0.5, 13, 10) is " 0.5000000000".
std::string decimal(double value, int width, int decimals);
/// Right-aligned in `width` characters.
std::string whole(Int value, int width);
std::string join(std::initializer_list<std::string_view> pieces);

}  // namespace reffluid
