#pragma once
#include <string>

#include "hxplate/entry/zone_details.h"
#include "hxplate/plates/calculation_object.h"

// The result files of the current candidate, which must have a valid result.

namespace hxplate {

/// HXRATE.OUT. With `notes_in_head` a pressure limit in a note is shown as a head of the liquid.
std::string report_text(const CalculationObject& calculation, bool notes_in_head);

/// PROFILE.OUT: heat load, temperature, quality and film coefficient at the eleven points of each side.
std::string profile_text(const CalculationObject& calculation, const AlphaCorrections& corrections);

}  // namespace hxplate
