/*
 * Adapts the blend fits to the function table through which property models are called. Small
 * templates wrap the fits that already have a matching argument list, and the remaining adapters
 * drop or convert an argument. Each passes the fit's own status on as the reason and raises the
 * model status only when the fit reports that it has none.
 */
#include "refrig/common/property_models.h"
#include "refrig/mixtures/blend_fits.h"

// The fits of the blends under the argument lists of `PropertyModel`. Codes 22 to 29 reach them too and have no fit,
// which is the same as no model.

namespace refrig {
namespace {

// The property functions and the saturation number a missing fit differently; for the saturation,
// 1 means a pressure that is too low.
constexpr Status no_fit = 1, no_saturation_fit = 2;

// The status is only ever raised, so the caller must have initialised it. An out-of-range input
// shows in the reason alone.
template <auto member>
Real one(Int medium, Real x, Status& status, Status& reason) {
  const Real value = member(medium, x, reason);
  if (reason == no_fit) status = no_model;
  return value;
}
// For vapour given by pressure, a failed saturation also arrives as no_fit. A pressure of 5 Pa is
// therefore reported as no_model even for R404A.
template <auto member>
Real two(Int medium, Real x, Real y, Status& status, Status& reason) {
  const Real value = member(medium, x, y, reason);
  if (reason == no_fit) status = no_model;
  return value;
}

// The side is whatever the current slot names at the time. A refusal leaves the initial 0 as the
// result.
Real saturation_pressure(Int medium, Real celsius, Status& status, Status& reason) {
  Real pressure = 0, enthalpy = 0;
  find_blend_saturation(BlendGiven::temperature, medium, pressure, celsius, enthalpy, reason);
  if (reason == no_saturation_fit) status = no_model;
  return pressure;
}
// On failure the result is 0 °C, which is also a valid temperature, so the reason has to be
// checked.
Real saturation_temperature(Int medium, Real pressure, Status& status, Status& reason) {
  Real celsius = 0, enthalpy = 0;
  find_blend_saturation(BlendGiven::pressure, medium, pressure, celsius, enthalpy, reason);
  if (reason == no_saturation_fit) status = no_model;
  return celsius;
}

Real enthalpy_at_volume(Int medium, Real pressure, Real& /*volume*/, Real celsius, Status& status, Status& reason) {
  return two<blend_vapour_enthalpy>(medium, pressure, celsius, status, reason);
}
Real vapour_viscosity(Int medium, Real saturation, Real celsius, Status& status, Status& reason) {
  // Uses the slot's side as it stands on entry; the viscosity call afterwards switches the slot to
  // the dew side.
  const Real pressure = saturation_pressure(medium, saturation, status, reason);
  return reason ? 0 : two<blend_vapour_viscosity>(medium, pressure, celsius, status, reason);
}
Real liquid_conductivity(Int medium, Real /*volume*/, Real celsius, Status& status, Status& reason) {
  return one<blend_liquid_conductivity>(medium, celsius, status, reason);
}

}  // namespace

// Entries set to nullptr have no function and must be tested before a call. Designated
// initialisers have to keep the order in which the fields are declared.
const PropertyModel blend_model = {
    .saturation_pressure = saturation_pressure,
    .saturation_temperature = saturation_temperature,
    .vapour_volume = two<blend_vapour_volume>,
    .vapour_enthalpy = two<blend_vapour_enthalpy>,
    .enthalpy_at_volume = enthalpy_at_volume,
    .vapour_entropy = nullptr,
    .vapour_heat_capacity = two<blend_vapour_heat_capacity>,
    .vapour_conductivity = two<blend_vapour_conductivity>,
    .vapour_viscosity = vapour_viscosity,
    .latent_heat = nullptr,
    .liquid_enthalpy = one<blend_liquid_enthalpy>,
    .liquid_volume = one<blend_liquid_volume>,
    .liquid_heat_capacity = one<blend_liquid_heat_capacity>,
    .liquid_conductivity = liquid_conductivity,
    .liquid_viscosity = one<blend_liquid_viscosity>,
    .temperature_from_enthalpy = two<blend_temperature_from_enthalpy>,
    .temperature_from_entropy = two<blend_temperature_from_entropy>,
};

}  // namespace refrig
