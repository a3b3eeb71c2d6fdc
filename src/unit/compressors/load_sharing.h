#pragma once
#include <span>
#include <vector>

#include "records/unit_results.h"

namespace unit {

constexpr Real off_load = 1.0f;  // %, loads below count as off

/// The loads in % at which the compressors of a stage give `wanted` kW together. `full_capacity` has what each of them
/// gives at full load; both go by the compressors' numbers, `settings` by their start order. The last ones stop first,
/// then the last ones regulate.
std::vector<Real> share_load(const records::PartLoadBlock& settings, std::span<const Real> full_capacity, Real wanted);

}  // namespace unit
