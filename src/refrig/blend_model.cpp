/*
 * Adapts the blend fits to the shared table of model members and translates a single reason: a
 * code without a fit becomes `no_model`. Other reasons stay in `reason` with `status` untouched,
 * and `ask_model` turns them into the failure status of its caller.
 */
#include "refrig/blend_fits.h"
#include "refrig/property_models.h"

// The fits of the blends under the argument lists of `PropertyModel`. Codes 22 to 29 reach them too and have no fit,
// which is the same as no model.

namespace refrig {
namespace {

// The saturation call reports a missing fit as 2, the liquid fits as 1.
constexpr Status no_fit = 1, no_saturation_fit = 2;

template <auto member>
Real one(Int medium, Real x, Status& status, Status& reason) {
  const Real value = member(medium, x, reason);
  if (reason == no_fit) status = no_model;
  return value;
}
// `celsius` is a copy, so a change that the saturation call makes to it doesn't reach the caller.
Real saturation_pressure(Int medium, Real celsius, Status& status, Status& reason) {
  Real pressure = 0, enthalpy = 0;
  find_blend_saturation(BlendGiven::temperature, medium, pressure, celsius, enthalpy, reason);
  if (reason == no_saturation_fit) status = no_model;
  return pressure;
}
Real saturation_temperature(Int medium, Real pressure, Status& status, Status& reason) {
  Real celsius = 0, enthalpy = 0;
  find_blend_saturation(BlendGiven::pressure, medium, pressure, celsius, enthalpy, reason);
  if (reason == no_saturation_fit) status = no_model;
  return celsius;
}

// The volume is there to match the type `Two`; the fit takes the temperature alone.
Real liquid_conductivity(Int medium, Real /*volume*/, Real celsius, Status& status, Status& reason) {
  return one<blend_liquid_conductivity>(medium, celsius, status, reason);
}

}  // namespace

// For a null member `ask_model` answers 0 with `no_model` and calls nothing.
const PropertyModel blend_model = {
    .saturation_pressure = saturation_pressure,
    .saturation_temperature = saturation_temperature,
    .vapour_volume = nullptr,
    .vapour_enthalpy = nullptr,
    .enthalpy_at_volume = nullptr,
    .vapour_entropy = nullptr,
    .vapour_heat_capacity = nullptr,
    .vapour_conductivity = nullptr,
    .vapour_viscosity = nullptr,
    .latent_heat = nullptr,
    .liquid_enthalpy = one<blend_liquid_enthalpy>,
    .liquid_volume = one<blend_liquid_volume>,
    .liquid_heat_capacity = one<blend_liquid_heat_capacity>,
    .liquid_conductivity = liquid_conductivity,
    .liquid_viscosity = one<blend_liquid_viscosity>,
    .temperature_from_enthalpy = nullptr,
    .temperature_from_entropy = nullptr,
};

}  // namespace refrig
