#pragma once
#include "models/limit_check.h"

namespace piston {

/// Judges the point of a reciprocating compressor by the check that its type, model and refrigerant need: a message in
/// the current slot for each limit that it breaks, and the envelope in `records::operating_limits.work`. The findings
/// name the last of several broken limits.
models::LimitFindings check_limits(const models::OperatingPoint& point);

/// Whether VLN and KRD are held to their highest pressure difference and ratio on every refrigerant; else it is R1270
/// only. The library hands in that they are.
extern bool every_refrigerant_has_pressure_limits;

}  // namespace piston
