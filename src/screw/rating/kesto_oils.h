#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Our oils as the second brand's ratings know them.

namespace screw {

/// The number of the second brand's oil that stands for one of our codes; -1 when there is none.
Int QH0044(Int oil);
constexpr auto find_kesto_oil = QH0044;

/// The program's name for an oil, whatever the case, blanks and signs of ours; for one whose name it does not know, by
/// the code. "Kesto #3" when it has no data of either.
std::string QH0063(std::string_view oil_name, Int oil);
constexpr auto convert_kesto_oil_name = QH0063;

}  // namespace screw
