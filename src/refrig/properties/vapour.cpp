/*
 * Computes vapour properties by refusing bad input first and then passing the values to the
 * matching `PropertyModel` member through `ask_model`, whose number after the code is the status
 * for a failing model. Volume, enthalpy and entropy start from pressure or volume, while heat
 * capacity, conductivity and viscosity take the saturation temperature in place of the pressure.
 * The isentropic exponent goes its own way: a table first, then a calculation on the current
 * medium slot, which must already hold the fluid.
 */
#include "refrig/properties/vapour.h"

#include "lpg/phase_state.h"
#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/property_models.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/constants.h"
#include "refrig/mixtures/reference_fluid_bridge.h"

namespace refrig {

namespace medium = records::medium;

Real vapour_volume(Int medium, Real pressure, Real celsius, Status& status, Status& member_status) {
  member_status = 0;
  // The negated comparison also refuses NaN, since a comparison with NaN is false; `celsius <=
  // absolute_zero` would let it through.
  if (!(celsius > absolute_zero)) return refuse(1, status);
  if (not_positive(pressure)) return refuse(3, status);
  return ask_model(&PropertyModel::vapour_volume, medium, 10, status, member_status, pressure, celsius);
}

Real vapour_enthalpy(Int medium, Real pressure, Real celsius, Status& status) {
  if (!medium::is_plant_refrigerant(medium)) return refuse(no_model, status);
  if (!(celsius > -273.16f && celsius <= 500)) return refuse(1, status);
  // 5e7 is the 500 bar limit in Pa; the limit itself is still accepted.
  if (!(pressure > 0 && pressure <= 5e7f)) return refuse(3, status);
  Status reason = 0;
  return ask_model(&PropertyModel::vapour_enthalpy, medium, 10, status, reason, pressure, celsius);
}

Real vapour_enthalpy_at_volume(Int medium, Real pressure, Real& volume, Real celsius, Status& status,
                               Status& member_status) {
  member_status = 0;
  if (!(celsius >= absolute_zero) || not_positive(pressure) || not_positive(volume)) return refuse(2, status);
  const Real enthalpy =
      ask_model(&PropertyModel::enthalpy_at_volume, medium, 3, status, member_status, pressure, volume, celsius);
  // This function numbers its statuses differently: 3 is already the failing model here, and a
  // missing model becomes 1 instead of the usual 4.
  if (status == no_model) status = 1;
  return enthalpy;
}

Real vapour_entropy(Int medium, Real volume, Real celsius, Status& status, Status& member_status) {
  member_status = 0;
  if (!has_formula_family(medium)) return refuse(no_model, status);
  if (!(celsius >= absolute_zero)) return refuse(1, status);
  if (not_positive(volume)) return refuse(2, status);
  return ask_model(&PropertyModel::vapour_entropy, medium, 10, status, member_status, volume, celsius);
}

Real vapour_heat_capacity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  if (medium < 1 || medium::uses_slot(medium)) return refuse(no_model, status);
  if (!(saturation >= -110)) return refuse(8, status);
  // Equality passes, so saturated vapour is accepted; only a temperature below saturation, where
  // there would be liquid, is refused.
  if (saturation > celsius) return refuse(9, status);
  return ask_model(&PropertyModel::vapour_heat_capacity, medium, 10, status, member_status, saturation, celsius);
}

Real vapour_conductivity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status) {
  if (medium < 1 || medium::uses_slot(medium)) return refuse(no_model, status);
  if (!(celsius > absolute_zero)) return refuse(1, status);
  if (!(saturation > absolute_zero)) return refuse(8, status);
  if (saturation > celsius) return refuse(9, status);
  return ask_model(&PropertyModel::vapour_conductivity, medium, 10, status, member_status, saturation, celsius);
}

Real vapour_viscosity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status) {
  if (!(celsius >= absolute_zero)) return refuse(1, status);
  if (!(saturation >= -200)) return refuse(8, status);
  if (celsius < saturation) return refuse(9, status);
  return ask_model(&PropertyModel::vapour_viscosity, medium, 10, status, member_status, saturation, celsius);
}

void find_isentropic_exponent(Int medium, Real pressure, Real celsius, Real& exponent, Status& status) {
  enum : Status { no_exponent = 1, no_heat_capacities = 2 };
  exponent = tabulated_isentropic_exponent(medium);
  status = 0;
  // A table value above 2 marks a fluid without a tabulated exponent, such as the 10.0 entry; an
  // entry of 1.3 would be returned here with status 0.
  if (exponent <= 2) return;
  if (!medium::uses_slot(medium) || medium >= medium::last_refrigerant) return void(status = no_exponent);
  if (medium < medium::reference_mixture) {
    double of_mixture = exponent;
    // The mixture routine wants kelvin, so 20 °C goes in as about 293 K.
    lpg::find_isentropic_exponent(lpg::slot_feed(), lpg::Side::vapour, celsius - double(absolute_zero), pressure,
                                  of_mixture);
    exponent = Real(of_mixture);
    if (!std::isfinite(exponent)) status = no_heat_capacities;
    return;
  }
  // Changes the shared slot before the fluid is loaded, and this function doesn't put the old
  // selector back.
  current_slot().phase_selector = vapour_phase;
  ReferenceState state;
  // The order matters: `state` is read only after both calls have returned 0, and the divisor is
  // known to be positive before the division. With cp 1.0 and cv 0.8 the exponent is 1.25.
  if (load_reference_fluid() != 0 || find_reference_state(SinglePhase::vapour, celsius, pressure, state) != 0 ||
      not_positive(state.heat_capacity) || not_positive(state.isochoric_heat_capacity))
    return void(status = no_heat_capacities);
  exponent = state.heat_capacity / state.isochoric_heat_capacity;
  if (!std::isfinite(exponent)) status = no_heat_capacities;
}

}  // namespace refrig
