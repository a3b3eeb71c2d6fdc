#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

namespace exchanger {

namespace media {
constexpr Real lightest_liquid = 300;    // kg/m³; what is lighter counts as a gas
constexpr Real usual_pressure = 100000;  // Pa, where nobody names one
constexpr Real stated_zero = 1e-10f;     // °C, in place of an exact 0, which stands for "to be found"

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
