/*
 * Passes questions about saturated liquid on to the model that belongs to the medium code. A
 * temperature that is not above absolute zero, NaN included, is refused with status 1 before any
 * model is asked. `member_status` is left untouched then, so it tells something only once a model
 * has been asked.
 */
#include "refrig/properties/liquid.h"

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/property_models.h"

namespace refrig {

namespace medium = records::medium;

Real liquid_enthalpy(Int medium, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  return ask_model(&PropertyModel::liquid_enthalpy, medium, 10, status, member_status, celsius);
}

Real liquid_volume(Int medium, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  return ask_model(&PropertyModel::liquid_volume, medium, 10, status, member_status, celsius);
}

Real liquid_heat_capacity(Int medium, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  return ask_model(&PropertyModel::liquid_heat_capacity, medium, 10, status, member_status, celsius);
}

Real liquid_conductivity(Int medium, Real volume, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  // Codes below `r134a` and `r717` are refused with status 2 without a usable volume. For other
  // codes the volume goes to the model unchecked, so 0 is no error here.
  const bool needs_volume = medium < medium::r134a || medium == medium::r717;
  if (needs_volume && not_positive(volume)) return refuse(2, status);
  return ask_model(&PropertyModel::liquid_conductivity, medium, 10, status, member_status, volume, celsius);
}

Real liquid_viscosity(Int medium, Real celsius, Status& status, Status& member_status) {
  if (!(celsius > absolute_zero)) return refuse(1, status);
  return ask_model(&PropertyModel::liquid_viscosity, medium, 10, status, member_status, celsius);
}

}  // namespace refrig
