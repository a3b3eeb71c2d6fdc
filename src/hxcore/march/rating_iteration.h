#pragma once
#include "hxcore/march/channel_pass.h"
#include "hxcore/march/ratio_search.h"

// What is changed from pass to pass: in a rating the area that works, in the other modes the flows and end states that
// the card leaves free.

namespace hxcore {

/// +1 when the card has side 1 give heat to side 2, -1 the other way round, 0 when both give or both take.
int heat_sign(const BySide<SideDuty>& duties);

/// The state of a side at one of its own ends after a pass. A condensate counts with its subcooling mixed in.
NodeState inlet_state(const SideDuty& duty, const SidePass& pass);
NodeState outlet_state(const SideDuty& duty, const SidePass& pass);

class RatingIteration {
 public:
  /// It changes `duties` and `area_factor`, which must outlive it.
  RatingIteration(BySide<SideDuty>& duties, double& area_factor, bool varies_area, double limit);

  /// Compares the pass with the duty. Mismatches are % of heat, 5 per K, and 10 per unit of quality; more
  /// for a side that changes by less than one of these. After the last pass a small jump need not be closed in on.
  void measure(const Pass& pass, double required_heat, bool is_last);
  const BySide<double>& mismatch() const { return mismatch_; }
  double largest_mismatch() const { return std::max(std::abs(mismatch_[side1]), std::abs(mismatch_[side2])); }

  /// Forgets all passes, but keeps the present guesses, which are nearly right.
  void begin_anew() {
    open(side1);
    search_ = RatioSearch(1.01);
  }

  /// Corrects the guesses for the next pass. False when no area can do the duty.
  bool UpdateIteration();

 private:
  /// The search for the end state with which a side starts, so that it arrives at the given one.
  struct Secant {
    double miss = 0, step = 0;
  };

  void open(int side);
  bool has_unknown(int side) const;
  bool is_found_by_heat(int side) const;
  double measure_side(int side, const Pass& pass, bool is_last);
  bool is_at_jump(bool is_last) const { return search_.is_at_jump() || (is_last && search_.ends_at_jump()); }
  void SecantStep(int side);
  void UpdateOutletStates();

  BySide<SideDuty>& duties_;
  double& area_factor_;
  bool varies_area_;
  double limit_;
  int open_side_ = side1;  // side 2 waits until side 1 has settled
  BySide<double> mismatch_ = {};
  BySide<double> miss_ = {};  // of the given end: K, or working quality
  RatioSearch search_;        // of the area, or of what decides the heat of the open side
  Secant secant_;
};

}  // namespace hxcore
