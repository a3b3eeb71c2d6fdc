/*
 * Finds the pressure and the phase densities at which liquid and vapour balance at a given
 * temperature. `SATT` checks the range, finds the critical point and answers at or above it
 * directly; below it a pure fluid goes to `PureSaturation` and a mixture to `MixtureSaturation`.
 * `PureSaturation` holds the temperature fixed and changes pressure and densities in the caller's
 * state until the Gibbs energies agree. When its Newton passes fail, interval halving is tried,
 * and as a last resort the critical point.
 */
#include "reffluid/saturation_at_temperature.h"

#include <cmath>

#include "reffluid/density.h"
#include "reffluid/message_text.h"
#include "reffluid/mixture_saturation.h"
#include "reffluid/phase_balance.h"
#include "reffluid/range_check.h"
#include "reffluid/search_start.h"
#include "reffluid/state_properties.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 20;

/// Densities close to the critical point, where a search from far away finds only one of them.
void estimate_near_critical(double t, const CriticalPoint& critical, SaturationState& state) {
  // At 0.99 of the critical temperature and an acentric factor of 0, `a` is about 0.323, which
  // puts the liquid at 1.37 and the vapour at 0.66 times the critical density.
  const double a = (fluid_state.fluid[1].acentric + 1.5) * std::cbrt(1 - t / critical.t);
  state.d_liquid = critical.d * (1 + 1.113614 * a + 0.0804 * a * a);
  state.d_vapour = critical.d * (1 - 1.078683 * a + 0.05014057 * a * a);
}

/// Newton iteration on the pressure at which both phases have the same Gibbs energy.
class PureSaturation {
 public:
  PureSaturation(double t, const Composition& x, const CriticalPoint& critical, SaturationState& state,
                 ErrorReport& report)
      : t_(t), x_(x), critical_(critical), state_(state), report_(report) {}

  // The order matters: each stage overwrites `state_`, so the Newton result is saved before the
  // halving and put back if that fails. The report then keeps the Newton error, even if the
  // critical point becomes the answer.
  void solve() {
    state_.p = estimated_vapour_pressure(1, t_);
    if (t_ > 0.99 * critical_.t) start_near_critical();
    if (iterate()) return;
    const SaturationState last = state_;
    if (halve_saturation_pressure(x_, critical_, state_)) return report_.clear();
    state_ = last;
    settle_at_critical_point();
  }

 private:
  bool find_density(Int kph, double& d) {
    // `d` is both guess and result: with `start_` at 1 the solve begins from the density it holds.
    TPRHO(t_, state_.p, x_, kph, start_, d, density_report_);
    return density_report_.number <= 0;
  }

  void start_near_critical() {
    estimate_near_critical(t_, critical_, state_);
    state_.p = (PRESS(t_, state_.d_liquid, x_) + PRESS(t_, state_.d_vapour, x_)) / 2;
    start_ = 1;
    // The results are not tested here, since `iterate` solves both again and reacts to a lost
    // phase. What counts is whether two distinct densities came out.
    find_density(liquid_phase, state_.d_liquid);
    find_density(vapour_phase, state_.d_vapour);
    // Both phases fell onto one root. Going back to the estimates keeps `iterate` from starting
    // with equal densities, which would end it with error 124.
    if (std::abs(state_.d_liquid - state_.d_vapour) < 1.0e-6) {
      state_.p = estimated_vapour_pressure(1, t_);
      estimate_near_critical(t_, critical_, state_);
    }
  }

  /// False when the iteration failed; `report_` then says how.
  bool iterate() {
    double previous_step = 0, step = 0, gap = 0;
    for (int pass = 1; pass <= pass_limit; ++pass) {
      // More pressure favours the liquid and less the vapour. The small rise and the larger cut
      // differ in size, so they do not cancel when they alternate.
      if (!find_density(liquid_phase, state_.d_liquid)) {
        state_.p *= 1.005;
        continue;
      }
      if (!find_density(vapour_phase, state_.d_vapour)) {
        state_.p *= 0.95;
        continue;
      }
      // From here on, each solve starts from the last densities, which helps it stay on its own
      // branch as the pressure shifts.
      start_ = 1;
      // The ideal-gas part is the same in both phases.
      gap = GIBBS(t_, state_.d_liquid, x_).g - GIBBS(t_, state_.d_vapour, x_).g;
      if (std::abs(state_.d_liquid - state_.d_vapour) < 1.0e-8) {
        report_.set(124, "[SATT error 124] density roots equal");
        return false;
      }
      // The molar volumes are the pressure slopes of the Gibbs energies. Densities of 20 and 0.5
      // mol/L and a gap of 39 J/mol give 39 / (0.05 - 2) = -20 kPa, so the pressure goes up by 20
      // kPa.
      step = gap / (1 / state_.d_liquid - 1 / state_.d_vapour);
      // Either test suffices: the step has stopped changing, or it is below a millionth of the
      // pressure, such as 0.001 kPa at 1000 kPa.
      if (std::abs(step - previous_step) < 1.0e-11 || std::abs(step / state_.p) < 1.0e-6) {
        state_.p -= step;
        return finish(pass);
      }
      // Stored before the halving, so the next pass compares full Newton steps and not shortened
      // ones.
      previous_step = step;
      for (int i = 0; i < 10 && std::abs(step) > 0.4 * state_.p; ++i) step /= 2;
      state_.p -= step;
    }
    // The loop needs only the difference of the energies, while the message quotes each one in
    // full, hence `AG` here and `GIBBS` above.
    report_.set(124, join({"[SATT error 124] iteration for saturation state did not converge; T =", scientific(t_),
                           " K; Gibbs-liq & vap =", scientific(AG(t_, state_.d_liquid, x_).g),
                           scientific(AG(t_, state_.d_vapour, x_).g), " J/mol; deltaG =", scientific(gap),
                           " J/mol; deltaP =", scientific(step), " kPa."}));
    return false;
  }

  /// Both densities at the final pressure, which must still lie on either side of the critical one.
  bool finish(int pass) {
    // The loop takes roots on either side of the critical density, so this is where a result with
    // swapped or merged phases is turned down. The temperature was already checked in `SATT`.
    const bool below_critical = state_.p <= critical_.p;
    if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d || !below_critical) {
      return report_lost_phase(122, "liquid", pass);
    }
    if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
      return report_lost_phase(123, "vapor", pass);
    }
    return true;
  }

  bool report_lost_phase(Int number, std::string_view phase, int pass) {
    report_.set(number, join({"[SATT error ", std::to_string(number), "] ", phase, " density iteration in ",
                              "saturation routine did not converge for pressure iteration", whole(pass, 3), "; ",
                              density_report_.message()}));
    return false;
  }

  /// Within a hair of the critical point that point is the best answer.
  void settle_at_critical_point() {
    // At a critical temperature of 300 K this covers only the last 0.0075 K or so.
    if (t_ <= 0.9999750256538391 * critical_.t) return;
    state_.p = critical_.p;
    state_.d_liquid = state_.d_vapour = critical_.d;
  }

  const double t_;
  // Borrowed from the `SATT` call that creates the object, and valid only while it runs.
  const Composition& x_;
  const CriticalPoint& critical_;
  SaturationState& state_;
  ErrorReport& report_;
  ErrorReport density_report_;
  Int start_ = 0;
};

}  // namespace

void SATT(double t, const Composition& x, Int kph, SaturationState& state, ErrorReport& report) {
  report.clear();
  // Pressure and densities start at 0, and the caller gets them so if the range check or `CRITP`
  // fails.
  state = {.t = t, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  LIMITX("EOS", t, 0, 0, x, check);
  if (check.number > 0) {
    return report.set(check.number, join({"[SATT error", whole(check.number, 3), "] ", check.message()}));
  }
  CriticalPoint critical;
  CRITP(x, critical, check);
  if (check.number != 0) return report.set(120, join({"[SATT error 120] ", check.message()}));

  // Applies to mixtures as well. Only temperatures more than 1e-8 K above the critical one are
  // reported as error 121.
  if (t > critical.t - 1.0e-8) {
    state.p = critical.p;
    state.d_liquid = state.d_vapour = critical.d;
    if (t > critical.t + 1.0e-8) {
      report.set(121, join({"[SATT error 121] temperature input to saturation routine is greater than critical ",
                            "temperature; T =", scientific(t), " K, Tcrit =", scientific(critical.t), " K."}));
    }
    return;
  }
  if (fluid_state.ncomp == 1) {
    PureSaturation(t, x, critical, state, report).solve();
  } else {
    MixtureSaturation mixture(x, kph == liquid_phase, critical);
    const bool found = mixture.find_pressure(t);
    // Comes before the test of `found`, so that a failed search still returns its last phases
    // along with error 128.
    mixture.give_phases(state);
    if (found) return;
    report.set(128, join({"[SATT error 128] iteration for saturation state did not converge; T =", scientific(t),
                          " K; deltaX (inner & outer loops) =", scientific(mixture.change), scientific(1 - mixture.sum),
                          " mol frac; "}));
  }
}

}  // namespace reffluid
