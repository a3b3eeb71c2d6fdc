/*
 * Derives a vapour temperature from pressure and enthalpy or entropy by checking the input here
 * and leaving the inversion to the property model of the medium code.
 */
#include "refrig/properties/temperature_of_state.h"

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/property_models.h"

namespace refrig {

Real temperature_from_enthalpy(Int medium, Real pressure, Real enthalpy, Status& status, Status& member_status) {
  member_status = 0;
  if (not_positive(pressure)) return refuse(3, status);
  return ask_model(&PropertyModel::temperature_from_enthalpy, medium, 10, status, member_status, pressure, enthalpy);
}

Real temperature_from_entropy(Int medium, Real pressure, Real entropy, Status& status, Status& member_status) {
  // Tested ahead of the pressure, so an unsuitable code gives `no_model` even if the pressure is
  // bad too.
  if (!records::medium::is_plant_refrigerant(medium)) return refuse(no_model, status);
  if (not_positive(pressure)) return refuse(3, status);
  return ask_model(&PropertyModel::temperature_from_entropy, medium, 10, status, member_status, pressure, entropy);
}

}  // namespace refrig
