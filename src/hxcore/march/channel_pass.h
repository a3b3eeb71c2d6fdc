#pragma once
#include "hxcore/common/workspace.h"
#include "hxcore/correlations/port_losses.h"
#include "hxcore/march/zones.h"

// One walk along the plate with the present guesses: through a port of each side, over all elements, and out through
// the other ports.

namespace hxcore {

struct PassInput {
  const Cards& cards;
  const BySide<SideDuty>& duties;
  BySide<double> end_correction;
  double area_factor;    // the share of the area that works
  double required_heat;  // W, positive from side 1 to side 2
  bool stops_at_failure;
};

/// What a pass has found of one side.
struct SidePass {
  SideNode start, far_end;  // outside the ports
  PortFlow ports;
  PortLoss inlet, outlet;
  double friction, gravity, acceleration;  // Pa over the channel

  double channel_drop() const { return friction + gravity + acceleration; }
};

struct Pass {
  enum class Ending {
    complete,
    heat_reached,  // the sides have met with more than the required heat: the rest of the plate has nothing to do
    off_limits,    // not computed beyond the element that failed
    crossed,       // before the required heat was reached
  };

  Ending ending = Ending::complete;
  Zones zones;
  BySide<SidePass> side = {};
  double heat = 0;  // W, positive from side 1 to side 2
  double fkorr = 1;
};

/// Also fills the profile rows.
Pass march_once(const PassInput& input, Workspace& work);

}  // namespace hxcore
