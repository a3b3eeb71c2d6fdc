#pragma once
#include <cmath>

#include "exchanger/common/apparatus.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/single_phase/single_phase_side.h"
#include "records/stage_data.h"

namespace exchanger {

constexpr int hot_side = 0, cold_side = 1;

/// The rating of one exchanger. Its one free variable is the unknown temperature of the side whose flow is known; the
/// heat balance then gives the other side's unknown, and the exchanger must be able to transfer that heat.
class SinglePhaseRating {
 public:
  SinglePhaseRating(Position position, const records::SinglePhaseDuty& duty);

  /// Statuses as `rate_single_phase_exchanger`.
  Status run();

  Apparatus apparatus;
  SinglePhaseSide side[2];
  FilmCoefficients films;
  double duty = 0;  // kW, by the heat balance
  double overall_k = 0;
  double mean_difference = 0;
  int passes = 0;

 private:
  Status take_design_flows();
  bool check_apparatus() const;
  bool check_input();
  bool check_side(SinglePhaseSide& s);
  Status search();
  Status rate(Real x);
  Status update_fluids(bool first);
  void balance_heat();
  Status transfer_heat();
  void find_wall_temperatures();
  /// Whether heat balance and transferred heat agree within this share of the duty.
  bool balances_within(double share) const { return duty >= 0.01 && std::abs(residual_) <= share * duty; }

  SinglePhaseSide& known() { return side[side[hot_side].unknown == Unknown::flow ? cold_side : hot_side]; }
  SinglePhaseSide& other() { return side[side[hot_side].unknown == Unknown::flow ? hot_side : cold_side]; }
  /// The free temperature, its start value and its bounds.
  Real& variable() { return known().unknown == Unknown::inlet ? known().inlet : known().outlet; }
  struct Range {
    Real start, near_end, far_end;  // no heat flows at the near end
  };
  Range range();

  Int tube_side_;
  double residual_ = 0;  // heat that the balance asks for and the exchanger cannot transfer, kW
};

}  // namespace exchanger
