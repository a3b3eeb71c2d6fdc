#pragma once
#include "hxcore/runs/calculation.h"

namespace hxcore {

/// Sizes that are known to be too small and large enough.
struct SizeBounds {
  int lower = 0, upper = 1000;
};

/// The search for the smallest pack that does the duty within the limits of the pressure drops. The size is the number
/// of modules if there are several, else the number of side 1's channels, or the plate's scale if the card has one.
class Sizing {
 public:
  /// The cards hold the largest pack. They, the calculation and the workspace must outlive this object.
  Sizing(Cards& cards, ChannelCalculation& calculation, Workspace& work);

  /// Runs the search from the size on the cards. False when a run has failed; a search without an answer only notes
  /// its error. The result is that of the last run.
  bool search(SizeBounds bounds = {});

  /// Rates the pack of the last run once more. Where a pressure drop has decided the size, a single pass with area to
  /// spare ends far beyond the duty. The margin of the result is the area to spare beyond the required margin.
  bool rate_found_size();

  /// The bound of the size that the cards have given.
  int largest_size() const;

 private:
  /// True while another run is wanted.
  bool SizingStep();
  int size() const;
  bool set_size(int size);
  double drop_excess() const;
  int next_size(double excess);
  bool settle();
  bool EvaporatorStep(int side);
  bool CondensationStep(int side);
  void restart();

  Cards& cards_;
  ChannelCalculation& calculation_;
  Workspace& work_;
  const GlobalCard given_;
  const double given_scale_;
  GlobalCard last_run_;
  double last_scale_ = 0;
  SizeBounds bounds_;
  int steps_ = 0, settled_searches_ = 0;
  double condensing_temperature_ = 0;  // at the outlet, after the search before
};

}  // namespace hxcore
