#include "piston/limits/limits_common.h"

#include "models/model_code.h"
#include "piston/limits/limits_by_family.h"
#include "piston/rating/machines.h"

namespace piston {

LimitFindings check_limits(const OperatingPoint& point) {
  const Int type = point.type_code, medium = point.medium;
  const bool two_stage = models::model_marks(point.model_code).is_compound();
  if (type < 1) return check_dwu_limits(point);
  if (type == 13 || type == 14) return check_heat_pump_limits(point);
  if (type == 31) return check_bitz_limits(point);
  if (medium >= 30 && medium <= 49 && medium != medium::r290l && medium != medium::r600al)
    return check_lpg_limits(point);
  if (!two_stage) return check_single_stage_limits(point);
  if (medium == medium::r12 || medium == medium::r502) return check_older_two_stage_limits(point);
  return check_two_stage_limits(point);
}

}  // namespace piston
