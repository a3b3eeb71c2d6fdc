#pragma once
#include "base/types.h"
#include "records/cycle_state.h"

// The plant's refrigerant in an exchanger. Its fluid must be in the current medium slot.

namespace exchanger {

/// The temperatures in °C that fix the refrigerant's states in an exchanger.
struct RefrigerantTemperatures {
  Real saturation;  // boiling or condensing
  Real liquid;      // ahead of the expansion valve, or leaving a condenser
  Real vapour;      // leaving an evaporator, or saturated
};

/// The refrigerant's states at these temperatures: suction gas, liquid and the `evaporating_…` group of the cycle
/// record are filled. The plant's own cycle record keeps its values. Status as `refrig::compute_cycle_properties`.
Status copy_cycle_values(Int refrigerant, const RefrigerantTemperatures& at, records::CycleValues& values);
constexpr auto QH0396 = copy_cycle_values;

/// A film coefficient of a pure refrigerant, lowered to what a mixture reaches whose main component has the current
/// slot's largest share.
Real correct_coefficient_for_mixture(Real coefficient);
constexpr auto QH0925 = correct_coefficient_for_mixture;

}  // namespace exchanger
