#pragma once
#include "hxplate/zones/runner.h"

// What follows from the channel counts of the two sides, `V7SideData::passes` and `channels`.

namespace hxplate {

/// The plates with a stream on both faces.
float ThermalPlateCount(const V7Runner& runner);

float TotalPlateCount(const V7Runner& runner);

/// m² of one unit.
float heat_transfer_area(const V7Runner& runner);

/// A measure of the price of all units, to compare candidates by.
float ApproximateRankingValue(const V7Runner& runner);

/// The refrigerant's correction for this channel type in a pack of `plates` plates.
RefCorrFile::Correction refrigerant_correction(const V7Runner& runner, std::string_view channel_type, int plates);

}  // namespace hxplate
