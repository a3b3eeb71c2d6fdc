#pragma once
#include "hxcore/runs/calculation.h"

namespace hxcore {

/// The search for the smallest pack that does the duty with the card's margin, within the limits of the pressure drops.
/// The size is the number of modules if there are several, else the number of side 1's channels, or the plate's scale
/// if the card has one.
class Sizing {
 public:
  /// The cards hold the largest pack. They, the calculation and the workspace must outlive this object.
  Sizing(Cards& cards, ChannelCalculation& calculation, Workspace& work);

  /// False, with its error noted, when there is no such pack. The result is the rating of the one that was found; its
  /// margin is the area to spare beyond the required margin.
  bool search();

 private:
  bool find_smallest();
  bool keep_limits();
  template <class Test>
  int least_size(int least, int largest, Test is_enough);

  int largest_size() const;
  bool set_size(int size);
  bool run(Mode mode, int size);
  bool has_heat_to_spare(int size);
  bool is_hopeless(int size) const;
  bool rate(int size);
  double drop_over_limit() const;

  bool saturation_moves();
  bool EvaporatorStep(int side);
  bool CondensationStep(int side);

  Cards& cards_;
  ChannelCalculation& calculation_;
  Workspace& work_;
  const GlobalCard given_;
  const double given_scale_;
  int searches_ = 0;
  int steps_ = 0;                // of this search
  int least_ = 0, largest_ = 0;  // the sizes between which its pack must lie
  struct {
    int size = 0;
    double heat_margin = 0;            // %
  } last_short_;                       // the last single pass that ended without heat to spare
  double condensing_temperature_ = 0;  // at the outlet, after the search before
};

}  // namespace hxcore
