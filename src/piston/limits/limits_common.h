#pragma once
#include "models/limit_check.h"

namespace piston {

/// Judges the point of a reciprocating compressor by the check that its type, model and refrigerant need: a message in
/// the current slot for each limit that it breaks, and the envelope in `records::operating_limits.work`. The findings
/// name the last of several broken limits.
models::LimitFindings check_limits(const models::OperatingPoint& point);

}  // namespace piston
