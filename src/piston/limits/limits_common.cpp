/*
 * Hands an operating point to the one check that fits its type, refrigerant and number of stages.
 */
#include "piston/limits/limits_common.h"

#include "models/model_code.h"
#include "models/type_codes.h"
#include "piston/limits/limits_by_family.h"
#include "piston/rating/machines.h"
#include "records/medium_codes.h"

namespace piston {

namespace type = models::type;

bool every_refrigerant_has_pressure_limits = false;

LimitFindings check_limits(const OperatingPoint& point) {
  const Int type = point.type_code, medium = point.medium;
  const bool two_stage = models::model_marks(point.model_code).is_compound();
  if (type <= type::dwu_3) return check_dwu_limits(point);
  if (type == type::gza_24 || type == type::gze_104) return check_heat_pump_limits(point);
  if (type == type::bitz_4) return check_bitz_limits(point);
  // Must come before the question of stages: a natural LPG is judged here on two-stage machines
  // too, while R290L and R600AL pass on to the checks by stage.
  if (records::medium::is_natural_lpg(medium) && medium != medium::r290l && medium != medium::r600al)
    return check_lpg_limits(point);
  if (!two_stage) return check_single_stage_limits(point);
  if (medium == medium::r12 || medium == medium::r502) return check_older_two_stage_limits(point);
  return check_two_stage_limits(point);
}

}  // namespace piston
