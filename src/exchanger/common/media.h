#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/medium_codes.h"

namespace exchanger {

/// The medium slots that hold the plant's refrigerant, that of a cascade's low stage, and the secondary media.
namespace medium_slot_of {
constexpr Int plant = 1, second_fluid = 2, evaporator = 3, condenser = 4, subcooler = 5, desuperheater = 6,
              low_stage = 8;
}

/// Copies a slot into the one in which the single-phase engine looks for its side 2.
void take_as_second_fluid(Int slot);

namespace media {
constexpr Real lightest_liquid = 300;    // kg/m³; what is lighter counts as a gas
constexpr Real usual_pressure = 100000;  // Pa, where nobody names one
constexpr Real stated_zero = 1e-10f;     // °C, in place of an exact 0, which stands for "to be found"

/// Water, brines and the like: their reference temperature is the one at which they freeze.
constexpr bool can_freeze(Int medium) {
  return medium >= records::medium::water && medium < records::medium::first_oil;
}

/// Whether water or a brine is ice at `celsius`. `reference` and `companion` are what the job gives of the brine: one
/// of open strength, with neither, is as strong as it has to be.
bool is_ice(Int medium, Real celsius, Real reference, Real companion);

/// The refrigerant that is dissolved in the oil on side `index` (0 or 1) of the exchanger at `position`: the one that
/// the entry names for this side, else that of the exchanger's stage.
Int refrigerant_in_oil(const records::ExchangerEntry& entry, int index, Position position);

/// K per Pa that the saturation temperature of a refrigerant rises between two temperatures in °C; 0 when it cannot be
/// found. Its medium slot must be the current one.
double saturation_slope(Int medium, Real coldest, Real warmest);
/// The same near `saturation`, on the side of the vapour or of the liquid.
double saturation_slope(Int medium, Real saturation, bool vapour);
}  // namespace media

}  // namespace exchanger
