#pragma once
#include "hxcore/common/workspace.h"
#include "hxcore/march/side_duty.h"

namespace hxcore {

/// One run: passes along the plate until they agree with the duty.
struct NodeMarch {
  /// Fills the result record and the profile, and leaves in `duties` the flows and end states that it has found. False
  /// when it was aborted or found no answer. A last pass that left the tables only notes its error.
  bool RunNodeMarch(const Cards& cards, BySide<SideDuty>& duties, Workspace& work);

  /// Of the port losses; each run starts with those of the run before.
  BySide<double> end_correction = {};
  /// The margin in % with which the last run began: the card's, or that of its rule of thumb.
  double required_margin = 0;
};

}  // namespace hxcore
