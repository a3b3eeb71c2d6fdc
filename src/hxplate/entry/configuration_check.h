#pragma once
#include <string>
#include <string_view>

#include "hxplate/plates/calculation_object.h"

namespace hxplate {

/// 0 when the item may be rated for the duty, else the code of the first rule that it breaks; the sink gets that
/// rule's message and every warning on the way. Missing counts are filled in, and a welded side that contradicts the
/// channel types is turned about.
int ThermalConfigCheck(CalculationObject& calculation);

/// Why these two channel types cannot face each other; empty when they can, or when nothing is known of them.
std::string ChannelPairCheck(std::string_view hot_type, std::string_view cold_type);

/// Gives each side that has no fixed design temperature its highest temperature, rounded up to 5 K.
void derive_design_temperatures(CalculationObject& calculation);

}  // namespace hxplate
