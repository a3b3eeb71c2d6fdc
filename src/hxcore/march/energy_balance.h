#pragma once
#include "hxcore/correlations/node.h"

// How the state of one side moves over an element, and which kind of flow it then is.

namespace hxcore {

/// The region of the side at its present state and wall temperature. `heating` is positive when it takes up heat.
/// On a cold wall the region it had before decides too.
Region FlowRegion(const SideNode& side, double heating);

/// Takes the side into another region, with the temperature that drives the heat there.
void RegionChange(SideNode& side, Region region);

struct ElementLoad {
  double heat;    // W that one channel takes up
  double length;  // m
  bool subcools_condensate;
};

/// Advances the side's state in the direction of the march. False when its pressure is used up.
bool NodeEnergyBalance(const SideChannel& channel, const ElementLoad& load, SideNode& side);

}  // namespace hxcore
