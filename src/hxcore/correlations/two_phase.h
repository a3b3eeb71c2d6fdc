#pragma once
#include "hxcore/correlations/node.h"

namespace hxcore {

/// Fills `side.flow` from the side's state and properties. It reads the void fraction, the slip and the wall
/// corrections there, and the convective factor of the node before.
void ComputeFlowState(const SideChannel& channel, const CorrelationParams& params, SideNode& side);

/// (viscosity ratio)^n * density ratio: the friction of the flow as liquid over that as vapour.
double property_index(const SideChannel& channel, const SideNode& side);

}  // namespace hxcore
