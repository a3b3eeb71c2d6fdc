/*
 * Puts the reference equations behind the function table `reference_model`, in mass-based units
 * and °C. Vapour members go through `vapour_state`; liquid members go through `saturated_liquid`,
 * which solves the bubble point anew on each call. Trouble is reported in `reason`, and a result
 * counts only when that is 0, so members that chain steps test it in between. The other output,
 * `status`, is set by `temperature_from_entropy` alone.
 */
#include "base/temperature.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/property_models.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/reference_fluid_bridge.h"

// The reference equations for the fluid of the current medium slot under the argument lists of `PropertyModel`. Each
// member loads the fluid first, which costs nothing while the slot stays the same.

namespace refrig {
namespace {

using base::zero_celsius;

bool fluid_is_ready(Status& reason) {
  // Overwrites whatever `reason` held, so a successful load also clears it for the steps that
  // follow.
  reason = load_reference_fluid();
  return reason == 0;
}

// At one temperature a blend has a higher bubble than dew pressure; the slot decides which of them
// stands for the saturation line.
SaturationSide side_of_slot() {
  return current_slot().bubble_side ? SaturationSide::bubble : SaturationSide::dew;
}

Real saturation_pressure(Int, Real celsius, Status&, Status& reason) {
  return fluid_is_ready(reason) ? reference_saturation_pressure(side_of_slot(), celsius, reason) : 0;
}
Real saturation_temperature(Int, Real pressure, Status&, Status& reason) {
  return fluid_is_ready(reason) ? reference_saturation_temperature(side_of_slot(), pressure, reason) : 0;
}

// When the fluid can't be loaded the state keeps its zeros, so a volume from here must not be
// divided by before `reason` is tested.
ReferenceState vapour_state(Real pressure, Real celsius, Status& reason) {
  ReferenceState state;
  if (fluid_is_ready(reason)) reason = find_reference_state(SinglePhase::vapour, celsius, pressure, state);
  return state;
}
Real vapour_volume(Int, Real pressure, Real celsius, Status&, Status& reason) {
  return vapour_state(pressure, celsius, reason).volume;
}
Real vapour_enthalpy(Int, Real pressure, Real celsius, Status&, Status& reason) {
  return vapour_state(pressure, celsius, reason).enthalpy;
}
Real enthalpy_at_volume(Int, Real pressure, Real& volume, Real celsius, Status&, Status& reason) {
  const ReferenceState state = vapour_state(pressure, celsius, reason);
  // `volume` is purely an output: pressure and temperature fix the state, and on failure the
  // caller's value stays.
  if (!reason) volume = state.volume;
  return state.enthalpy;
}

/// Viscosity and conductivity of one phase; the saturation line itself belongs to both.
ReferenceTransport transport_at(double kelvin, double density, Status& reason) {
  double viscosity = 0, conductivity = 0;
  // Success leaves `reason` as it was, so it must be 0 on entry.
  if (!find_phase_transport(kelvin, density, reference_composition(), "transport", viscosity, conductivity)) reason = 2;
  return {Real(viscosity), Real(conductivity), 0};
}

// `saturation` is a temperature in °C that only serves to find the pressure; the vapour itself is
// taken at `celsius` under that pressure.
Real vapour_viscosity(Int medium, Real saturation, Real celsius, Status& status, Status& reason) {
  const Real pressure = saturation_pressure(medium, saturation, status, reason);
  if (reason) return 0;
  const Real volume = vapour_state(pressure, celsius, reason).volume;
  // The transport equations take mol/L: 0.05 m³/kg at 100 g/mol gives 1 / (0.05 * 100) = 0.2.
  return reason ? 0 : transport_at(celsius + zero_celsius, 1 / (volume * current_slot().molar_mass), reason).viscosity;
}

/// The liquid at its bubble point.
struct SaturatedLiquid {
  double kelvin = 0, density = 0;  // mol/L
  reffluid::Composition x{};
  double molar_mass = 1;
};
// Composition and molar mass are read only after the load, since they belong to the loaded slot.
// On failure the density has no meaning, and the members below return 0 without using it.
SaturatedLiquid saturated_liquid(Real celsius, Status& reason) {
  SaturatedLiquid liquid;
  if (!fluid_is_ready(reason)) return liquid;
  reffluid::SaturationState state;
  reffluid::ErrorReport report;
  liquid = {celsius + zero_celsius, 0, reference_composition(), current_slot().molar_mass};
  reffluid::find_saturation_at_temperature(liquid.kelvin, liquid.x, reffluid::liquid_phase, state, report);
  liquid.density = state.d_liquid;
  if (reference_failed("saturated liquid", report)) reason = 2;
  return liquid;
}

Real liquid_enthalpy(Int, Real celsius, Status&, Status& reason) {
  const SaturatedLiquid at = saturated_liquid(celsius, reason);
  return reason ? 0 : Real(reffluid::phase_enthalpy(at.kelvin, at.density, at.x) / at.molar_mass);
}
Real liquid_volume(Int, Real celsius, Status&, Status& reason) {
  const SaturatedLiquid at = saturated_liquid(celsius, reason);
  return reason ? 0 : Real(1 / (at.density * at.molar_mass));
}
Real liquid_heat_capacity(Int, Real celsius, Status&, Status& reason) {
  const SaturatedLiquid at = saturated_liquid(celsius, reason);
  return reason ? 0 : Real(reffluid::heat_capacities(at.kelvin, at.density, at.x).cp / at.molar_mass);
}
// The volume argument plays no part, because the density comes from the bubble point at `celsius`.
Real liquid_conductivity(Int, Real /*volume*/, Real celsius, Status&, Status& reason) {
  const SaturatedLiquid at = saturated_liquid(celsius, reason);
  return reason ? 0 : transport_at(at.kelvin, at.density, reason).conductivity;
}
Real liquid_viscosity(Int, Real celsius, Status&, Status& reason) {
  const SaturatedLiquid at = saturated_liquid(celsius, reason);
  return reason ? 0 : transport_at(at.kelvin, at.density, reason).viscosity;
}

Real temperature_from_enthalpy(Int, Real pressure, Real enthalpy, Status&, Status& reason) {
  return fluid_is_ready(reason) ? reference_temperature_from_enthalpy(pressure, enthalpy, reason) : 0;
}
// Flashes at the given pressure and entropy and converts the temperature from K to °C. An input
// without an answer also sets `status` to `no_model`.
Real temperature_from_entropy(Int, Real pressure, Real entropy, Status& status, Status& reason) {
  if (!fluid_is_ready(reason)) return 0;
  ReferenceFlash state = {.pressure = pressure, .entropy = entropy};
  reason = flash_reference_fluid(FlashGiven::entropy, state);
  if (reason == 1) status = no_model;
  // A liquid, or a mixture with less vapour than `least_vapour_fraction`, still returns its
  // temperature, but `status` becomes 3.
  const bool is_vapour = state.phase != liquid_phase && state.vapour_fraction >= least_vapour_fraction;
  if (!reason && !is_vapour) status = 3;
  return Real(state.temperature - zero_celsius);
}

}  // namespace

// The null entries have no function here, so code that uses the table must test them before a
// call. Designated initializers have to follow the order of the members in `PropertyModel`.
const PropertyModel reference_model = {
    .saturation_pressure = saturation_pressure,
    .saturation_temperature = saturation_temperature,
    .vapour_volume = vapour_volume,
    .vapour_enthalpy = vapour_enthalpy,
    .enthalpy_at_volume = enthalpy_at_volume,
    .vapour_entropy = nullptr,
    .vapour_heat_capacity = nullptr,
    .vapour_conductivity = nullptr,
    .vapour_viscosity = vapour_viscosity,
    .latent_heat = nullptr,
    .liquid_enthalpy = liquid_enthalpy,
    .liquid_volume = liquid_volume,
    .liquid_heat_capacity = liquid_heat_capacity,
    .liquid_conductivity = liquid_conductivity,
    .liquid_viscosity = liquid_viscosity,
    .temperature_from_enthalpy = temperature_from_enthalpy,
    .temperature_from_entropy = temperature_from_entropy,
};

}  // namespace refrig
