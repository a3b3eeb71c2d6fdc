#pragma once
#include <algorithm>

#include "records/cycle_state.h"

namespace records {

/// The state points of a cycle whose failure the message report names: rows of `cycle_state.member_status`.
enum class CyclePoint { suction, discharge, liquid_line, saturated_liquid, saturated_vapour = 6 };

/// One status for each property call of a point.
using PointStatuses = Int (&)[8];
inline PointStatuses statuses_of(CyclePoint point) {
  return cycle_state.member_status[int(point)];
}

inline bool any_failed(PointStatuses row) {
  return std::ranges::any_of(row, [](Int status) { return status != 0; });
}

}  // namespace records
