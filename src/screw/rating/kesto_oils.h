#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Our oils as the second brand's ratings know them.

namespace screw {

/// The number of the second brand's oil that stands for one of our codes; -1 when there is none.
Int find_kesto_oil(Int oil);
constexpr auto QH0044 = find_kesto_oil;

/// The program's name for an oil, whatever the case, blanks and signs of ours; for one whose name it does not know, by
/// the code. "Kesto #3" when it has no data of either.
std::string convert_kesto_oil_name(std::string_view oil_name, Int oil);
constexpr auto QH0063 = convert_kesto_oil_name;

}  // namespace screw
