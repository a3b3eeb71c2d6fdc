#pragma once
#include "hxcore/common/workspace.h"
#include "hxcore/march/zones.h"

namespace hxcore {

/// How much a run tells of itself: the card's `E11`.
namespace trace {
enum { iterations = 1, nodes = 2, sub_steps = 3, sub_steps_of_side1 = 4 };
}

/// Writes all rows of node `number`, counted from 1.
void StoreProfile(int number, const ZoneData& zone, const Node& node, Profile& profile);

/// The mean of a row over the plate, each element counting with its length or its area.
double NodeAverages(const float* row, const Zones& zones, double ZoneData::*weight);

/// Shows the header that belongs in front of every twentieth node, and the node's line. Sub-steps have negative
/// numbers.
void PrintNodeRow(int trace_level, int number, const Node& node, const DutyRelay& relay);

}  // namespace hxcore
