#pragma once
#include "exchanger/common/apparatus.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/unit_equipment.h"

namespace exchanger {

/// The secondary medium of a two-phase rating. The duty holds its mean temperature, its wall temperature and the two
/// values that fix it beside its code; these change from pass to pass.
struct SecondaryMedium {
  /// Freezing temperature in °C that a brine has at least; saturation temperature of a refrigerant.
  Real reference = 0;
  /// A refrigerant stays in the phase in which it enters.
  bool vapour = false;
  Int dissolved_refrigerant = 0;  // in an oil, medium code

  // Of the last property call
  MediumLimits limits;
  Int phase = 0;  // as `auxfluids::MediumProperties`
  bool gas = false;
  FluidProperties at_wall;

  Real wall_prandtl() const { return at_wall.viscosity * 1000 * at_wall.heat_capacity / at_wall.conductivity; }
};

/// The quantity that a rating has to find: the only one of capacity, flow and both end temperatures that is 0. An end
/// that is meant to be 0 °C becomes `stated_zero`. Null when too much or nothing is open.
using OpenQuantity = Real records::TwoPhaseDuty::*;
OpenQuantity find_open_quantity(records::TwoPhaseDuty& duty);

/// The medium of `duty` at its mean temperature.
inline FluidProperties fluid_of(const records::TwoPhaseDuty& duty) {
  return {duty.density, duty.heat_capacity, duty.viscosity, duty.conductivity};
}

namespace secondary_status {
constexpr Status outside_limits = 1;  // of the medium; `phase` 3: its concentration is too low
constexpr Status no_solution_data = 2;
constexpr Status property_missing = 3;
}  // namespace secondary_status

/// Finds the properties at mean and wall temperature. The medium's own slot must be the current one. `status` is 0 or a
/// `secondary_status`.
void update_secondary_medium(records::TwoPhaseDuty& duty, SecondaryMedium& medium, Status& status);
constexpr auto QH0424 = update_secondary_medium;

/// Keeps a refrigerant's mean temperature on the side of its saturation line on which it enters.
void keep_medium_phase(const SecondaryMedium& medium, records::TwoPhaseDuty& duty);

/// Drops the strength that a series of ratings with one brine would use again.
void forget_last_brine();

}  // namespace exchanger
