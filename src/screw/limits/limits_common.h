#pragma once
#include "models/limit_check.h"

namespace screw {

/// Judges the point of a screw compressor by the check that its type, model and refrigerant need: a message in the
/// current slot for each limit that it breaks, and for most of them the envelope in `records::operating_limits.work`.
/// A type without limits gets the warning `limits_not_checked`.
models::LimitFindings check_limits(const models::OperatingPoint& point);

}  // namespace screw
