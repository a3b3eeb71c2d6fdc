/*
 * Answers both directions of the saturation line through the model of the medium code.
 */
#include "refrig/properties/saturation.h"

#include "refrig/common/family_patterns.h"
#include "refrig/common/property_models.h"

namespace refrig {

Real saturation_pressure(Int medium, Real celsius, Status& status, Status& member_status) {
  return ask_model(&PropertyModel::saturation_pressure, medium, 1, status, member_status, celsius);
}

Real saturation_temperature(Int medium, Real pressure, Status& status, Status& member_status) {
  // Cleared here, because a pressure that is refused below reaches no model that could set a
  // reason.
  member_status = 0;
  if (not_positive(pressure)) return refuse(8, status);
  return ask_model(&PropertyModel::saturation_temperature, medium, 10, status, member_status, pressure);
}

}  // namespace refrig
