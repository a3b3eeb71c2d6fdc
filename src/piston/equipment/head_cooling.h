#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace piston {

/// Cooling water of the cylinder heads of a stage: its flow in m³/s and its pressure loss, into the
/// stage's cycle record. Both are -999 when the heads need none or the model is not known. The loss comes as the
/// maker's curves state it, which is not in Pa.
void find_cooling_water(records::Stage stage);
constexpr auto QH0563 = find_cooling_water;

}  // namespace piston
