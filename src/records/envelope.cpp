#include "records/envelope.h"

#include <algorithm>

namespace records {

void clear_envelope(OperatingLimits& envelope) {
  envelope = {};
  std::ranges::fill(envelope.corner, unused_point);
  std::ranges::fill(envelope.reference_point, unused_point);
}

void draw_limits(OperatingLimits& envelope, const TemperatureLimits& limits, std::string_view designation) {
  const Real axes[] = {limits.te_max + 10, limits.te_min - 10, limits.tc_min - 10, limits.tc_max + 10};
  const Real rectangle[] = {limits.te_min, limits.te_max, limits.tc_min, limits.tc_max};
  std::ranges::copy(axes, envelope.axis_range);
  std::ranges::copy(rectangle, envelope.limit_temperature);
  envelope.designation = designation;
}

void draw_line(OperatingLimits& envelope, int number, int kind, const TemperaturePair& start,
               const TemperaturePair& end) {
  envelope.line_start_te[number - 1] = start.te;
  envelope.line_start_tc[number - 1] = start.tc;
  envelope.line_end_te[number - 1] = end.te;
  envelope.line_end_tc[number - 1] = end.tc;
  envelope.line_kind[number - 1] = kind;
}

}  // namespace records
