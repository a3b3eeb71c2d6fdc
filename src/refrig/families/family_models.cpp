/*
 * Builds one table of function pointers per formula family, so that cycle code can call any family
 * with the same arguments. Each adapter receives the medium code, the inputs in the model's order,
 * the family's own status and the reason, and forwards what the wrapped function takes. The
 * wrapped function is a template argument, so each table entry is a plain function without state.
 * None of the adapters writes the own status itself; failures travel through the reason.
 */
#include "refrig/common/property_models.h"
#include "refrig/families/cfc_states.h"
#include "refrig/families/cfc_transport.h"
#include "refrig/families/r134a_family.h"
#include "refrig/families/r13b1_family.h"
#include "refrig/families/r23_family.h"
#include "refrig/families/r717_family.h"

// The members of the formula families take their inputs in different orders, and only the CFC family takes the code.
// These adapters bring them under the argument lists of `PropertyModel`.

namespace refrig {
namespace {

// For functions of one input. The code is dropped because the function already belongs to a single
// refrigerant.
template <auto member>
Real one(Int, Real x, Status&, Status& reason) {
  return member(x, reason);
}
template <auto member>
Real two(Int, Real x, Real y, Status&, Status& reason) {
  return member(x, y, reason);
}
// For functions that want the model's second input first: the model asks entropy at (volume,
// celsius), while the wrapped function takes (celsius, volume).
template <auto member>
Real swapped(Int, Real x, Real y, Status&, Status& reason) {
  return member(y, x, reason);
}
// Drops the second input. It serves the liquid conductivity of R717, which is thus computed from
// the volume alone.
template <auto member>
Real first_of_two(Int, Real x, Real, Status&, Status& reason) {
  return member(x, reason);
}
// Drops the first input. It serves the liquid conductivity of R134a, which depends on the
// temperature alone; the volume handed in has no effect.
template <auto member>
Real second_of_two(Int, Real, Real y, Status&, Status& reason) {
  return member(y, reason);
}

/// Enthalpy from a member that takes pressure, temperature and volume in this order.
template <auto enthalpy>
Real at_volume(Int, Real pressure, Real& volume, Real celsius, Status&, Status& reason) {
  return enthalpy(pressure, celsius, volume, reason);
}
/// The same at pressure and temperature alone.
template <auto volume_member, auto enthalpy>
Real by_volume(Int medium, Real pressure, Real celsius, Status& status, Status& reason) {
  // The volume needs a named variable because the enthalpy adapter takes it by reference. If it
  // fails, its reason stands and the enthalpy is not asked, as that call would overwrite the
  // reason.
  Real volume = volume_member(pressure, celsius, reason);
  return reason ? 0 : enthalpy(medium, pressure, volume, celsius, status, reason);
}

// Written out because this function takes volume, temperature and pressure in an order that
// `at_volume` does not produce. Its signature matches that of `at_volume`, so it can serve as an
// argument of `by_volume`.
Real r13b1_at_volume(Int, Real pressure, Real& volume, Real celsius, Status&, Status& reason) {
  return r13b1_vapour_enthalpy(volume, celsius, pressure, reason);
}

// The CFC family takes the code behind the inputs.
template <auto member>
Real cfc_one(Int medium, Real x, Status&, Status& reason) {
  return member(x, medium, reason);
}
template <auto member>
Real cfc_two(Int medium, Real x, Real y, Status&, Status& reason) {
  return member(x, y, medium, reason);
}
// Turns (saturation, celsius) into (celsius, saturation) for viscosity and conductivity of the
// vapour, and (volume, celsius) into (celsius, volume) for the entropy.
template <auto member>
Real cfc_swapped(Int medium, Real x, Real y, Status&, Status& reason) {
  return member(y, x, medium, reason);
}
Real cfc_at_volume(Int medium, Real pressure, Real& volume, Real celsius, Status&, Status& reason) {
  return cfc_vapour_enthalpy(celsius, pressure, volume, medium, reason);
}
// `by_volume` cannot do this, since it calls the volume function without a medium code. The steps
// are the same: a failed volume returns 0 and keeps its reason.
Real cfc_enthalpy(Int medium, Real pressure, Real celsius, Status&, Status& reason) {
  const Real volume = cfc_vapour_volume(pressure, celsius, medium, reason);
  return reason ? 0 : cfc_vapour_enthalpy(celsius, pressure, volume, medium, reason);
}
// The model states the vapour by its saturation temperature, the CFC function by its pressure, so
// the one is converted first. A saturation temperature out of range shows up as the reason of the
// pressure call.
Real cfc_heat_capacity(Int medium, Real saturation, Real celsius, Status&, Status& reason) {
  const Real pressure = cfc_saturation_pressure(saturation, medium, reason);
  return reason ? 0 : cfc_vapour_heat_capacity(celsius, pressure, medium, reason);
}
// The model hands over a volume, the fit wants a density: 0.0008 m³/kg becomes 1250 kg/m³. The
// volume must not be zero; the cycle code tests that before it asks.
Real cfc_conductivity(Int medium, Real volume, Real celsius, Status&, Status& reason) {
  return cfc_liquid_conductivity(1 / volume, celsius, medium, reason);
}

}  // namespace

// The one table here that serves several refrigerants, which is why its adapters pass the code on.
// The cycle code recognises the family by the address of this object, so a copy of the table would
// lose the special cases tied to it.
const PropertyModel cfc_model = {
    .saturation_pressure = cfc_one<cfc_saturation_pressure>,
    .saturation_temperature = cfc_one<cfc_saturation_temperature>,
    .vapour_volume = cfc_two<cfc_vapour_volume>,
    .vapour_enthalpy = cfc_enthalpy,
    .enthalpy_at_volume = cfc_at_volume,
    .vapour_entropy = cfc_swapped<cfc_vapour_entropy>,
    .vapour_heat_capacity = cfc_heat_capacity,
    .vapour_conductivity = cfc_swapped<cfc_vapour_conductivity>,
    .vapour_viscosity = cfc_swapped<cfc_vapour_viscosity>,
    .latent_heat = cfc_one<cfc_latent_heat>,
    .liquid_enthalpy = cfc_one<cfc_liquid_enthalpy>,
    .liquid_volume = cfc_one<cfc_liquid_volume>,
    .liquid_heat_capacity = cfc_one<cfc_liquid_heat_capacity>,
    .liquid_conductivity = cfc_conductivity,
    .liquid_viscosity = cfc_one<cfc_liquid_viscosity>,
    .temperature_from_enthalpy = cfc_two<cfc_temperature_from_enthalpy>,
    .temperature_from_entropy = cfc_two<cfc_temperature_from_entropy>,
};

// The enthalpy entry nests two adapters: `by_volume` finds the volume, then `at_volume` puts the
// arguments into the function's order. The liquid conductivity is swapped, as this function takes
// the temperature before the volume.
const PropertyModel r23_model = {
    .saturation_pressure = one<r23_saturation_pressure>,
    .saturation_temperature = one<r23_saturation_temperature>,
    .vapour_volume = two<r23_vapour_volume>,
    .vapour_enthalpy = by_volume<r23_vapour_volume, at_volume<r23_vapour_enthalpy>>,
    .enthalpy_at_volume = at_volume<r23_vapour_enthalpy>,
    .vapour_entropy = swapped<r23_vapour_entropy>,
    .vapour_heat_capacity = two<r23_vapour_heat_capacity>,
    .vapour_conductivity = two<r23_vapour_conductivity>,
    .vapour_viscosity = two<r23_vapour_viscosity>,
    .latent_heat = one<r23_latent_heat>,
    .liquid_enthalpy = one<r23_liquid_enthalpy>,
    .liquid_volume = one<r23_liquid_volume>,
    .liquid_heat_capacity = one<r23_liquid_heat_capacity>,
    .liquid_conductivity = swapped<r23_liquid_conductivity>,
    .liquid_viscosity = one<r23_liquid_viscosity>,
    .temperature_from_enthalpy = two<r23_temperature_from_enthalpy>,
    .temperature_from_entropy = two<r23_temperature_from_entropy>,
};

// Here the liquid conductivity already takes volume and temperature in the model's order; the
// enthalpy needs the adapter written for this family.
const PropertyModel r13b1_model = {
    .saturation_pressure = one<r13b1_saturation_pressure>,
    .saturation_temperature = one<r13b1_saturation_temperature>,
    .vapour_volume = two<r13b1_vapour_volume>,
    .vapour_enthalpy = by_volume<r13b1_vapour_volume, r13b1_at_volume>,
    .enthalpy_at_volume = r13b1_at_volume,
    .vapour_entropy = swapped<r13b1_vapour_entropy>,
    .vapour_heat_capacity = two<r13b1_vapour_heat_capacity>,
    .vapour_conductivity = two<r13b1_vapour_conductivity>,
    .vapour_viscosity = two<r13b1_vapour_viscosity>,
    .latent_heat = one<r13b1_latent_heat>,
    .liquid_enthalpy = one<r13b1_liquid_enthalpy>,
    .liquid_volume = one<r13b1_liquid_volume>,
    .liquid_heat_capacity = one<r13b1_liquid_heat_capacity>,
    .liquid_conductivity = two<r13b1_liquid_conductivity>,
    .liquid_viscosity = one<r13b1_liquid_viscosity>,
    .temperature_from_enthalpy = two<r13b1_temperature_from_enthalpy>,
    .temperature_from_entropy = two<r13b1_temperature_from_entropy>,
};

// Differs from the R23 table in the liquid conductivity, which takes the temperature and ignores
// the volume.
const PropertyModel r134a_model = {
    .saturation_pressure = one<r134a_saturation_pressure>,
    .saturation_temperature = one<r134a_saturation_temperature>,
    .vapour_volume = two<r134a_vapour_volume>,
    .vapour_enthalpy = by_volume<r134a_vapour_volume, at_volume<r134a_vapour_enthalpy>>,
    .enthalpy_at_volume = at_volume<r134a_vapour_enthalpy>,
    .vapour_entropy = swapped<r134a_vapour_entropy>,
    .vapour_heat_capacity = two<r134a_vapour_heat_capacity>,
    .vapour_conductivity = two<r134a_vapour_conductivity>,
    .vapour_viscosity = two<r134a_vapour_viscosity>,
    .latent_heat = one<r134a_latent_heat>,
    .liquid_enthalpy = one<r134a_liquid_enthalpy>,
    .liquid_volume = one<r134a_liquid_volume>,
    .liquid_heat_capacity = one<r134a_liquid_heat_capacity>,
    .liquid_conductivity = second_of_two<r134a_liquid_conductivity>,
    .liquid_viscosity = one<r134a_liquid_viscosity>,
    .temperature_from_enthalpy = two<r134a_temperature_from_enthalpy>,
    .temperature_from_entropy = two<r134a_temperature_from_entropy>,
};

// Same layout as the R134a table, except that the liquid conductivity keeps the first input, the
// volume, instead of the second. Swapping the two adapters would still compile, since both inputs
// are `Real`.
const PropertyModel r717_model = {
    .saturation_pressure = one<r717_saturation_pressure>,
    .saturation_temperature = one<r717_saturation_temperature>,
    .vapour_volume = two<r717_vapour_volume>,
    .vapour_enthalpy = by_volume<r717_vapour_volume, at_volume<r717_vapour_enthalpy>>,
    .enthalpy_at_volume = at_volume<r717_vapour_enthalpy>,
    .vapour_entropy = swapped<r717_vapour_entropy>,
    .vapour_heat_capacity = two<r717_vapour_heat_capacity>,
    .vapour_conductivity = two<r717_vapour_conductivity>,
    .vapour_viscosity = two<r717_vapour_viscosity>,
    .latent_heat = one<r717_latent_heat>,
    .liquid_enthalpy = one<r717_liquid_enthalpy>,
    .liquid_volume = one<r717_liquid_volume>,
    .liquid_heat_capacity = one<r717_liquid_heat_capacity>,
    .liquid_conductivity = first_of_two<r717_liquid_conductivity>,
    .liquid_viscosity = one<r717_liquid_viscosity>,
    .temperature_from_enthalpy = two<r717_temperature_from_enthalpy>,
    .temperature_from_entropy = two<r717_temperature_from_entropy>,
};

}  // namespace refrig
