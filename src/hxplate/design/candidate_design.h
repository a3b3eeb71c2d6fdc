#pragma once
#include <string_view>

#include "hxplate/zones/thermal_design.h"

// Rating one pack, and judging it.

namespace hxplate {

/// Rates the pack that the result block's arrangements and unit count describe. Answers a `design_status`.
int DesignCandidate(V7Runner& runner);

/// A block's pressure drops are stated without its ports. Other plates are left alone.
void RemovePortLosses(V7Runner& runner);

enum class Verdict { valid, hot_drop_too_big, cold_drop_too_big, both_drops_too_big, area_too_small, no_solution };

/// Of the pack that was just rated with this status. A pressure limit that is not given counts as broken.
Verdict ClassifyDesign(const V7Runner& runner, int status);

/// Shows the host one line on that pack.
void ReportCandidate(const V7Runner& runner, Verdict verdict);

}  // namespace hxplate
