#pragma once
#include "hxcore/march/node_march.h"

namespace hxcore {

/// The runs of one call. It keeps the fluids' tables; all else is taken from the cards at every run, since the modes
/// change them between the runs.
class ChannelCalculation {
 public:
  /// The cards and the workspace must outlive it.
  ChannelCalculation(Cards& cards, Workspace& work);

  /// One run; false when it has failed, with its error noted. It writes the end states that a mixture's table dictates
  /// and side 1's flow back to the cards. `saturation_correction` is added to the saturation temperatures of a
  /// solution that boils above its solvent.
  bool RunCalculation(const BySide<double>& saturation_correction = {});

  /// Whether the side flowed the way of the last run's march.
  bool runs_along(int side) const { return runs_along_[side]; }
  double required_margin() const { return march_.required_margin; }

 private:
  /// Of a mixture: how far its ends lie from saturation, K. Of a solution: the boiling points of its solvent, °C.
  struct EndOffsets {
    double inlet = 0, outlet = 0;
  };

  void SetPortOffsets(int side);
  void SetEndTemperatures(int side, double saturation_correction);

  Cards& cards_;
  Workspace& work_;
  BySide<PropertyTable> tables_;
  BySide<EndOffsets> offsets_;
  BySide<bool> runs_along_ = {};
  NodeMarch march_;
};

}  // namespace hxcore
