/*
 * Splits a mixture into liquid and vapour when either temperature or pressure is given, moving the
 * other until the caller's residual vanishes. A run starts from the bubble and dew point,
 * interpolates a first state between them, then alternates a flash at fixed temperature and
 * pressure with a secant step held inside a bracket. The sought value lives in the caller's
 * `state`: each pass reads it there, and writing it is what moves the search. The report must be
 * empty at the start, because solve() takes a number in it as a failure of iterate().
 */
#include "reffluid/flash/two_phase_search.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/search_bracket.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_steps.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"

namespace reffluid {
namespace {

/// One run of a search.
class Run {
 public:
  Run(const TwoPhaseSearch& search, const Composition& z, SaturationBounds& bounds, FlashState& state,
      ErrorReport& report)
      : search_(search), z_(z), bounds_(bounds), state_(state), report_(report) {}

  void solve() {
    iterate();
    // One test covers four values, because a NaN or an infinity in any of them makes the sum
    // non-finite.
    if (report_.number != 0 || std::isfinite(sought() + state_.q + state_.d_liquid + state_.d_vapour)) return;
    state_.q = failed_quality;
    fail(6, {"2-phase iteration did not converge, the result is not finite"});
  }

 private:
  void iterate() {
    constexpr int secant_passes = 20, pass_limit = 60;
    if (!bounds_.given && !find_bounds()) return;
    const double at_bubble = residual_of_single_phase(bounds_.bubble, bounds_.bubble_liquid_density);
    const double at_dew = residual_of_single_phase(bounds_.dew, bounds_.dew_vapour_density);
    const auto [low, high] = std::minmax(bounds_.bubble, bounds_.dew);
    // The closer the two points, the faster the residual changes between them, hence the looser
    // tolerance: with `glide` 1e-5 and bounds of 1000 and 1100 the distance is 0.1 and the
    // quotient 1e-4. The floor of 1e-8 prevents a division by zero when both bounds coincide.
    const double tolerance =
        std::clamp(search_.glide / std::max(high / low - 1, 1.0e-8), search_.finest, search_.widest);

    SearchBracket bracket;
    bracket.above = {true, bounds_.bubble, at_bubble};
    bracket.below = {true, bounds_.dew, at_dew};
    SearchBracket::Trial previous = bracket.below;
    // Zero of a straight line through both residuals, with quality 0 at the bubble and 1 at the
    // dew point: residuals of 0.5 and -1.5 give 0.25.
    state_.q = at_bubble / (at_bubble - at_dew);
    if (!estimate_state()) return;
    const FlashState start = state_;
    bool failed_before = false;
    double residual = 0;
    ErrorReport reason;
    for (int pass = 0; pass < pass_limit; ++pass) {
      const double at = sought();
      flash_two_phases_tp(state_.t, state_.p, z_, state_, reason);
      if (reason.number != 0) {
        if (failed_before) return settle_for(start);
        failed_before = true;
        // Steps away from the nearer end, so 0.3 becomes 0.31 and 0.7 becomes 0.69.
        // `failed_before` is never reset: a second failure ends the search even after good passes
        // in between.
        state_.q += state_.q <= 0.5 ? 0.01 : -0.01;
        if (!estimate_state()) return;
        if (seeks_pressure()) state_.p = phase_pressure(state_.t, state_.d_vapour, state_.x_vapour);
        continue;
      }
      residual = search_.residual(state_);
      if (std::abs(residual) < tolerance) return;
      bracket.record(at, residual);
      // The first pass pairs with the dew point. Going from 100 with residual -0.4 to 110 with 0.1
      // gives a step of -2. If the residual hardly changed, the quotient would blow up, so half
      // the last move is repeated.
      const double change = residual - previous.residual;
      const double step =
          std::abs(change) > 1.0e-12 ? -(at - previous.at) * residual / change : 0.5 * (at - previous.at);
      previous = {true, at, residual};
      const double widest_step = (seeks_pressure() ? 0.25 : 0.05) * at;
      const double next = pass < secant_passes ? bracket.keep_inside(at + step) : bracket.middle();
      // The limit is applied last, so it also slows the moves to the bracket's middle that replace
      // the secant from pass 20 on. At 300 K a pass moves by 15 K at most.
      sought() = std::clamp(next, at - widest_step, at + widest_step);
      if (std::abs(sought() - at) >= 1.0e-10 * at) continue;
      if (std::abs(residual) < search_.at_rest) return;
      if (is_nearly_saturated(start)) break;
    }
    // The bubble and the dew point are known less closely than a state next to them: between the last one with two
    // phases and the saturated phase lies a gap.
    if (is_nearly_saturated(start)) return settle_for(start);
    fail(6, {"2-phase iteration did not converge, ", seeks_pressure() ? "P, deltaP =" : "T, deltaT =",
             scientific(sought()), scientific(residual), seeks_pressure() ? " kPa." : " K."});
  }

  bool seeks_pressure() const { return search_.sought == Sought::pressure; }
  double& sought() { return seeks_pressure() ? state_.p : state_.t; }
  double sought_of(const SaturationState& saturated) const { return seeks_pressure() ? saturated.p : saturated.t; }

  bool fail(Int index, std::initializer_list<std::string_view> pieces) {
    const Int number = search_.first_error + index;
    report_.set(number, join({"[", search_.routine, " error ", std::to_string(number), "] ", join(pieces)}));
    return false;
  }

  /// The bubble point of `liquid` and the dew point of `vapour`. `when` goes into the message of a failure.
  bool find_saturation(const Composition& liquid, const Composition& vapour, std::string_view when,
                       SaturationState& bubble, SaturationState& dew) {
    ErrorReport reason;
    const auto find = [&](const Composition& x, Int kph, SaturationState& saturated) {
      if (seeks_pressure()) {
        find_saturation_at_temperature(state_.t, x, kph, saturated, reason);
      } else {
        find_saturation_at_pressure(state_.p, x, kph, saturated, reason);
      }
      return reason.number == 0;
    };
    // The dew point is sought only after the bubble point was found, so `reason` still belongs to
    // whichever search failed.
    const bool has_bubble = find(liquid, liquid_phase, bubble);
    if (has_bubble && find(vapour, vapour_phase, dew)) return true;
    state_.q = failed_quality;
    if (!has_bubble) return fail(3, {"bubble point calculation did not converge ", when, ":  ", reason.message()});
    return fail(4, {"dew point calculation did not converge ", when, ":  ", reason.message()});
  }

  bool find_bounds() {
    SaturationState bubble, dew;
    if (!find_saturation(z_, z_, "(2-phase initial guess)", bubble, dew)) return false;
    bounds_ = {true, sought_of(bubble), sought_of(dew), bubble.d_liquid, dew.d_vapour, bubble.x_vapour, dew.x_liquid};
    return true;
  }

  /// The residual of the whole mixture as the saturated liquid or vapour.
  double residual_of_single_phase(double at, double d) {
    FlashState phase = state_;
    (seeks_pressure() ? phase.p : phase.t) = at;
    // Both phases are made identical, so their shares do not matter and 0 serves for the dew point
    // too.
    phase.q = 0;
    phase.d_liquid = phase.d_vapour = d;
    phase.x_liquid = phase.x_vapour = z_;
    return search_.residual(phase);
  }

  /// Both phases, their densities and the sought value at quality `state_.q`, between the bubble point of the liquid
  /// and the dew point of the vapour. The first bubble and drop found on the way replace those in `bounds_`.
  bool estimate_state() {
    estimate_phases(state_.q, z_, bounds_.dew_liquid, bounds_.bubble_vapour, state_);
    const double q = state_.q;
    SaturationState bubble, dew;
    if (!find_saturation(state_.x_liquid, state_.x_vapour, "within 2-phase iteration", bubble, dew)) return false;
    bounds_.bubble_vapour = bubble.x_vapour;
    bounds_.dew_liquid = dew.x_liquid;
    // Volumes are averaged, not densities: liquids of 10 and 8 at quality 0.5 give 1 / (0.05 +
    // 0.0625) = 8.89.
    state_.d_liquid = 1 / ((1 - q) / bubble.d_liquid + q / dew.d_liquid);
    state_.d_vapour = 1 / ((1 - q) / bubble.d_vapour + q / dew.d_vapour);
    sought() = (1 - q) * sought_of(bubble) + q * sought_of(dew);
    return true;
  }

  /// Next to the bubble or the dew point the estimates are as good as the result.
  static bool is_nearly_saturated(const FlashState& start) { return start.q < 0.005 || start.q > 0.995; }

  void settle_for(const FlashState& start) {
    // The failed flash may have left anything in the state, so all of it is replaced. A start at
    // quality 0.003 then counts as the result, one at 0.3 comes with error 5.
    state_ = start;
    if (is_nearly_saturated(start)) return;
    fail(5,
         {"TPFL2 did not converge in two-phase iteration; returning initial guesses based on dew and bubble points"});
  }

  const TwoPhaseSearch& search_;
  const Composition& z_;
  SaturationBounds& bounds_;
  FlashState& state_;
  ErrorReport& report_;
};

}  // namespace

void search_two_phases(const TwoPhaseSearch& search, const Composition& z, SaturationBounds& bounds, FlashState& state,
                       ErrorReport& report) {
  report.clear();
  Run(search, z, bounds, state, report).solve();
}

}  // namespace reffluid
