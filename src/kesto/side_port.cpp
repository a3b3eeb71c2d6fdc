/*
 * Finds how much gas a side port can take by matching two pressures: what the side line leaves of
 * the flange pressure, and what the mixture in the thread reaches. `CalcSideFlow` first rules out
 * a port that is unused or cannot take gas, then lets `SideFlowSearch` vary the flow between two
 * bounds. The search writes each trial into the compressor record, so the record has to be set to
 * the real flow afterwards.
 */
#include "kesto/side_port.h"

#include <algorithm>
#include <cmath>

#include "kesto/crossing_estimate.h"
#include "kesto/diagnostics.h"
#include "kesto/pipe_flow.h"
#include "kesto/rating_states.h"
#include "kesto/thread_states.h"

namespace kesto {
namespace {

/// The search for the most side flow.
class SideFlowSearch {
 public:
  SideFlowSearch(CompressorRatingRecord& compressor, double viscosity)
      : c_(compressor),
        viscosity_(viscosity),
        // The thread full of gas as dense as at the flange.
        high_(thread_flow(c_, c_.geometry.ports.side()) / c_.side_flange.v - c_.suction_flow),
        trial_(0.75 * high_) {}

  /// 0 when the port takes nothing; none, after a box, when the search does not end.
  std::optional<double> most_flow() {
    for (int pass = 1; pass <= 50; ++pass) {
      if (trial_ < least_side_flow) return 0;
      // The order matters: the line has to be passed first, because it sets the internal state and
      // the velocity that the mixture is computed from.
      const bool enters = pass_side_line() && MixtureState(c_, trial_, velocity_) != Mixing::too_dense;
      if (enters && pressures_agree()) return trial_;
      if (enters)
        narrow_by_pressures();
      else
        back_off();
      // The mixture's own tolerance is coarser than that of the pressures.
      if (high_ - low_ <= 0.001 * high_) return low_;
    }
    report_failure();
    return std::nullopt;
  }

  /// ft/s in the side line at the last trial.
  double velocity() const { return velocity_; }

 private:
  /// False when the line leaves too little pressure to enter the thread.
  bool pass_side_line() {
    const State& flange = c_.side_flange;
    const Pipe line{.diameter = c_.geometry.side_line_diameter,
                    .length = c_.geometry.side_line_length / 12,
                    .material = PipeMaterial::cast_iron};
    c_.side_line_drop = pipe_pressure_drop(line, trial_, 1 / flange.v, viscosity_);
    velocity_ = pipe_velocity(line.diameter, trial_, 1 / flange.v);
    const double pressure = flange.p - c_.side_line_drop;
    // At least 0.1 psi has to remain above the thread's pressure without side flow. The internal
    // state is not updated when this fails, so the pressures must not be compared then.
    if (pressure <= c_.side_no_flow.p + 0.1) return false;
    c_.side_internal = flange;
    // The enthalpy of the flange is kept and only the pressure falls, as in throttling. The
    // temperature follows from the two.
    c_.side_internal.p = pressure;
    find_state(c_.refrigerant, Given::gas_ph, c_.side_internal,
               {"CalcSideFlow Error", "FluidDynProp (SHgivenPH) returned error #"});
    return true;
  }

  // Relative to the internal pressure: at 100 psia the two may differ by less than 0.02 psi.
  bool pressures_agree() const { return std::abs(c_.side_internal.p - c_.side_mix.p) / c_.side_internal.p < 0.0002; }

  void narrow_by_pressures() {
    // Pressure left over at the port means that more gas would enter, so the trial becomes the
    // lower bound.
    if (c_.side_internal.p > c_.side_mix.p) {
      low_ = trial_;
      // The first upper bound is only an estimate. When a trial reaches it and pressure is still
      // left, the bound moves up by half.
      if (trial_ >= high_) high_ = 1.5 * trial_;
    } else {
      high_ = trial_;
    }
    // Both curves get a point at the same flow, and the next trial is where they are expected to
    // cross.
    history_.add({trial_, c_.side_mix.p}, {trial_, c_.side_internal.p});
    trial_ = history_.CrossingEstimate(low_, high_);
  }

  // There is no usable pair of pressures after such a trial, so the history stays as it is and the
  // interval is halved. With bounds of 0 and 100 a failed trial of 75 leads to 37.5.
  void back_off() {
    high_ = trial_;
    trial_ = (low_ + high_) / 2;
  }

  void report_failure() const {
    show_values("Problem encountered in CalcSideFlow", "Side load iterations exceed 50!",
                {{"SideFlow_Low = ", low_},
                 {"SideFlow_High = ", high_},
                 {"Suctmassflow = ", c_.suction_flow},
                 {"MaxSideMassFlow_Test = ", trial_},
                 {"Comp.SideMassFlow = ", c_.side_flow},
                 {"Side flange press = ", c_.side_flange.p},
                 {"Side int. press = ", c_.side_internal.p},
                 {"No flow thread press = ", c_.side_no_flow.p},
                 {"Side mix press = ", c_.side_mix.p}});
  }

  CompressorRatingRecord& c_;
  double viscosity_;
  // `high_` is initialized from `c_`, and `trial_` from `high_`. Members are initialized in the
  // order of declaration, so this order has to stay.
  double low_ = 0, high_, trial_;
  double velocity_ = 0;
  CrossingHistory history_;
};

// A port that takes nothing is a valid result and not a failure. The thread keeps its state
// without side flow.
Status take_nothing(CompressorRatingRecord& c) {
  c.side_flow = c.most_side_flow = c.side_line_drop = 0;
  c.side_share = 100;
  c.side_mix = c.side_no_flow;
  return 0;
}

}  // namespace

Status CalcSideFlow(CompressorRatingRecord& c) {
  if (c.side_flow <= least_side_flow) return 0;
  const std::optional<State> no_flow = NoFlowPortState(c, c.geometry.ports.side(), /*with_main_oil=*/true);
  c.side_no_flow = no_flow.value_or(State{});
  // Gas enters only from a flange pressure above that of the thread.
  if (!no_flow || c.side_flange.p <= no_flow->p) return take_nothing(c);

  kestofluids::VapourProperties gas;
  if (find_gas_properties(c.refrigerant, c.side_flange, gas) != 0) return rating_status::failed;
  SideFlowSearch search(c, gas.viscosity);
  const std::optional<double> most = search.most_flow();
  if (!most) return rating_status::failed;
  if (*most == 0) return take_nothing(c);

  c.most_side_flow = *most;
  c.side_flow = std::min(c.side_flow, *most);
  // The share follows the cut: with a most of 80, a wish of 60 gives 75 percent and a wish of 100
  // is cut to 80 and gives 100 percent.
  c.side_share = c.side_flow / *most * 100;
  // The search left the mixture at its last trial. This computes it again for the flow that is
  // really taken.
  MixtureState(c, c.side_flow, search.velocity());
  return 0;
}

}  // namespace kesto
