#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"

namespace exchanger {

enum class FlowPlace : Int { tubes = 1, shell = 2 };

/// Volume flow in m³/s at the design velocity of the tube record, for a duty that leaves the flow to the exchanger.
/// Only tube-side and shell-side model 3 have one, others answer 0. Status 1: no such place, 2: no design velocity,
/// 3: no free section in the shell.
Real find_design_flow(FlowPlace place, const Apparatus& apparatus, Status& status);
constexpr auto QH1154 = find_design_flow;

}  // namespace exchanger
