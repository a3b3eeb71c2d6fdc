/*
 * Answers property requests for the slot's hydrocarbon mixture by running phase calculations and
 * flashes instead of fits. The medium code is ignored throughout, because the slot alone defines
 * the mixture. Saturation follows the side set in the slot, liquid properties start from the
 * bubble point in any case, and temperatures from enthalpy or entropy come from a flash. Failures
 * travel in the reason; the status is written only by the two flash adapters.
 */
#include "base/temperature.h"
#include "lpg/flash.h"
#include "lpg/saturation.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/property_models.h"
#include "refrig/common/state_phase.h"

// The hydrocarbon mixture of the current medium slot under the argument lists of `PropertyModel`. Its routines load the
// mixture themselves.

namespace refrig {
namespace {

using base::zero_celsius;

// The reason carries the result of the calculation, and the status is left as the caller set it.
Real saturation_pressure(Int, Real celsius, Status&, Status& reason) {
  return current_slot().bubble_side ? lpg::bubble_pressure(celsius, reason) : lpg::dew_pressure(celsius, reason);
}

Real saturation_temperature(Int, Real pressure, Status&, Status& reason) {
  return current_slot().bubble_side ? lpg::bubble_temperature(pressure, reason)
                                    : lpg::dew_temperature(pressure, reason);
}

// The template argument picks one field of the state, so each table entry gets its own function
// although the whole state is computed every time. The field is returned even after a failure and
// counts only with a reason of 0.
template <Real lpg::PhaseProperties::*property>
Real of_vapour(Int, Real pressure, Real celsius, Status&, Status& reason) {
  lpg::PhaseProperties state;
  reason = lpg::find_phase_state(lpg::Side::vapour, celsius, pressure, state);
  return state.*property;
}

Real enthalpy_at_volume(Int, Real pressure, Real& /*volume*/, Real celsius, Status&, Status& reason) {
  return lpg::vapour_enthalpy(pressure, celsius, reason);
}

Real vapour_viscosity(Int medium, Real saturation, Real celsius, Status& status, Status& reason) {
  // The saturation temperature serves only to find the pressure, on the side the slot names; the
  // viscosity is then taken at the vapour's own temperature.
  const Real pressure = saturation_pressure(medium, saturation, status, reason);
  return reason ? 0 : of_vapour<&lpg::PhaseProperties::viscosity>(medium, pressure, celsius, status, reason);
}

// For 20 °C the pressure is the bubble pressure at 20.1 °C, while the state itself is computed at
// 20 °C. The slot's side plays no part.
template <Real lpg::PhaseProperties::*property>
Real of_liquid(Int, Real celsius, Status&, Status& reason) {
  // A little above the saturation pressure there is a liquid for certain.
  const Real pressure = lpg::bubble_pressure(celsius + 0.1f, reason);
  lpg::PhaseProperties state;
  // Keeps the reason of a failed bubble point, which would otherwise be overwritten by a state
  // computed at an unusable pressure.
  if (!reason) reason = lpg::find_phase_state(lpg::Side::liquid, celsius, pressure, state);
  return state.*property;
}

Real liquid_conductivity(Int medium, Real /*volume*/, Real celsius, Status& status, Status& reason) {
  return of_liquid<&lpg::PhaseProperties::conductivity>(medium, celsius, status, reason);
}

Real temperature_from_enthalpy(Int, Real pressure, Real enthalpy, Status& status, Status& reason) {
  lpg::FlashState state = {.pressure = pressure, .enthalpy = enthalpy};
  lpg::LpgPhases phases;
  reason = lpg::flash_mixture(lpg::slot_feed(), lpg::FlashMode::pressure_enthalpy, state, phases);
  // Marks a result with too little vapour. A failed flash shows only in the reason here, unlike in
  // temperature_from_entropy.
  if (!reason && state.vapour_fraction < least_vapour_fraction) status = 1;
  return Real(state.temperature - zero_celsius);
}

Real temperature_from_entropy(Int, Real pressure, Real entropy, Status& status, Status& reason) {
  lpg::FlashState state = {.pressure = pressure, .entropy = entropy};
  lpg::LpgPhases phases;
  reason = lpg::flash_mixture(lpg::slot_feed(), lpg::FlashMode::pressure_entropy, state, phases);
  // Status 3 covers both a failed flash and too little vapour; the reason tells them apart. The
  // temperature is returned in either case.
  if (reason || state.vapour_fraction < least_vapour_fraction) status = 3;
  return Real(state.temperature - zero_celsius);
}

}  // namespace

// Entropy, heat capacity, conductivity of the vapour and latent heat have no function here, so a
// caller must test these entries for nullptr.
const PropertyModel hydrocarbon_model = {
    .saturation_pressure = saturation_pressure,
    .saturation_temperature = saturation_temperature,
    .vapour_volume = of_vapour<&lpg::PhaseProperties::volume>,
    .vapour_enthalpy = of_vapour<&lpg::PhaseProperties::enthalpy>,
    .enthalpy_at_volume = enthalpy_at_volume,
    .vapour_entropy = nullptr,
    .vapour_heat_capacity = nullptr,
    .vapour_conductivity = nullptr,
    .vapour_viscosity = vapour_viscosity,
    .latent_heat = nullptr,
    .liquid_enthalpy = of_liquid<&lpg::PhaseProperties::enthalpy>,
    .liquid_volume = of_liquid<&lpg::PhaseProperties::volume>,
    .liquid_heat_capacity = of_liquid<&lpg::PhaseProperties::heat_capacity>,
    .liquid_conductivity = liquid_conductivity,
    .liquid_viscosity = of_liquid<&lpg::PhaseProperties::viscosity>,
    .temperature_from_enthalpy = temperature_from_enthalpy,
    .temperature_from_entropy = temperature_from_entropy,
};

}  // namespace refrig
