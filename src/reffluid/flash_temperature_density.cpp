/*
 * Finds pressure, phases and quality from temperature and density. TDFLSH checks the range and
 * treats very thin or supercritical states as one phase; below the critical temperature it
 * compares the density with the saturated ones. A mixture between them goes to TDFL2, which varies
 * the pressure until the phases from TPFL2 together fill the volume that the density asks for.
 * Saturation points already known are handed on in `bounds` to spare a second search, and callers
 * test the number in `report` after each stage before they use the state.
 */
#include "reffluid/flash_temperature_density.h"

#include <algorithm>
#include <cmath>

#include "reffluid/flash_steps.h"
#include "reffluid/flash_temperature_pressure.h"
#include "reffluid/message_text.h"
#include "reffluid/range_check.h"
#include "reffluid/saturation_at_temperature.h"
#include "reffluid/search_bracket.h"
#include "reffluid/search_start.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 60;

/// Both phases, their densities and the pressure at quality `state.q`, between the bubble point of the liquid and the
/// dew point of the vapour. The incipient compositions found on the way replace those in `bounds`.
bool estimate_state(const Composition& z, TemperatureBounds& bounds, FlashState& state, ErrorReport& report) {
  estimate_phases(state.q, z, bounds.dew_liquid, bounds.bubble_vapour, state);
  SaturationState bubble, dew;
  ErrorReport reason;
  SATT(state.t, state.x_liquid, liquid_phase, bubble, reason);
  if (reason.number != 0) {
    report.set(223, join({"[TDFLSH error 223] bubble point calculation did not converge within 2-phase iteration:  ",
                          quoted(reason, 164)}));
    return false;
  }
  SATT(state.t, state.x_vapour, vapour_phase, dew, reason);
  if (reason.number != 0) {
    report.set(224, join({"[TDFLSH error 224] dew point calculation did not converge within 2-phase iteration:  ",
                          quoted(reason, 167)}));
    return false;
  }
  bounds.bubble_vapour = bubble.x_vapour;
  bounds.dew_liquid = dew.x_liquid;
  const double q = state.q;
  state.d_liquid = 1 / ((1 - q) / bubble.d_liquid + q / dew.d_liquid);
  state.d_vapour = 1 / ((1 - q) / bubble.d_vapour + q / dew.d_vapour);
  // The pressure is weighted linearly: 1000 at the bubble and 800 at the dew point give 950 at
  // quality 0.25.
  state.p = (1 - q) * bubble.p + q * dew.p;
  return true;
}

bool find_bounds(double t, const Composition& z, TemperatureBounds& bounds, ErrorReport& report) {
  SaturationState bubble, dew;
  ErrorReport reason;
  SATT(t, z, liquid_phase, bubble, reason);
  if (reason.number != 0) {
    report.set(223, join({"[TDFLSH error 223] bubble point calculation did not converge (2-phase initial guess):  ",
                          quoted(reason, 164)}));
    return false;
  }
  SATT(t, z, vapour_phase, dew, reason);
  if (reason.number != 0) {
    report.set(224, join({"[TDFLSH error 224] dew point calculation did not converge (2-phase initial guess):  ",
                          quoted(reason, 167)}));
    return false;
  }
  // Written only after both searches succeeded, so `given` stays false after a failure.
  bounds = {true, bubble.p, dew.p, bubble.d_liquid, dew.d_vapour, bubble.x_vapour, dew.x_liquid};
  return true;
}

/// How much smaller than asked the volume of the two phases is, relative to it.
double volume_gap(double d, const FlashState& state) {
  // With d = 4, quality 0.5 and densities of 10 and 2 the phases fill 0.05 + 0.25 = 0.3 instead of
  // 0.25, and the gap is -0.2: they need a higher pressure.
  return 1 - d * ((1 - state.q) / state.d_liquid + state.q / state.d_vapour);
}

void solve_below_critical_temperature(double d, const CriticalPoint& critical, const Composition& z, FlashState& state,
                                      ErrorReport& report) {
  const bool pure = fluid_state.ncomp == 1;
  SaturationState dew, bubble;
  ErrorReport dew_reason, bubble_reason;
  find_dome(SATT, state.t, critical.t, 0.985, z, vapour_phase, dew, dew_reason);
  if (!pure) find_dome(SATT, state.t, critical.t, 0.985, z, liquid_phase, bubble, bubble_reason);
  if (pure) bubble = dew;
  // A pressure of 0 stands for a point that was not found. A density at or beyond one saturated
  // density settles the phase, so a failure at the other point counts as an error only when
  // neither test holds.
  const bool liquid = bubble.p > 0 && d >= bubble.d_liquid, vapour = dew.p > 0 && d <= dew.d_vapour;
  if (!liquid && !vapour && dew_reason.number != 0) {
    state.q = failed_quality;
    return report_step("TDFLSH", 222, "dew point calculation", dew_reason, 193, report);
  }
  if (!liquid && !vapour && bubble_reason.number != 0) {
    state.q = failed_quality;
    return report_step("TDFLSH", 221, "bubble point calculation", bubble_reason, 190, report);
  }
  // For the quality of a single phase one of both points is enough.
  const double d_liquid = bubble.p > 0 ? bubble.d_liquid : dew.d_liquid;
  const double volume_quality = quality_by_volume(d, d_liquid, dew.p > 0 ? dew.d_vapour : bubble.d_vapour);
  if (liquid || vapour) {
    state.p = take_single_phase(d, z, state).p;
    state.q = volume_quality;
    return;
  }
  // For a pure fluid `bubble` is a copy of `dew`, so both pressures are equal. With no pressure
  // range to search, the saturated densities and the quality by volume are already the result.
  if (boils_like_pure_fluid(bubble.p, dew.p)) {
    state.p = dew.p;
    state.d_liquid = bubble.d_liquid;
    state.d_vapour = dew.d_vapour;
    state.q = volume_quality;
    take_two_phases(state);
    return;
  }
  TemperatureBounds bounds{true, bubble.p, dew.p, bubble.d_liquid, dew.d_vapour, bubble.x_vapour, dew.x_liquid};
  TDFL2(state.t, d, z, bounds, state, report);
  // Error 225 comes with estimates, but here their quality is overwritten as for any other error;
  // only a direct caller of TDFL2 gets to see it.
  if (report.number != 0) {
    state.q = failed_quality;
    return;
  }
  state.p = take_two_phases(state).p;
}

}  // namespace

void TDFL2(double t, double d, const Composition& z, TemperatureBounds& bounds, FlashState& state,
           ErrorReport& report) {
  report.clear();
  state.t = t;
  state.q = failed_quality;
  if (!bounds.given && !find_bounds(t, z, bounds, report)) return;

  const double glide = bounds.bubble_pressure / bounds.dew_pressure - 1;
  // A glide of 0.1 gives 1e-4; one of 0.001 would give 0.01 and is cut to 0.001. With next to no
  // glide the division is avoided and 1e-5 taken.
  const double tolerance = std::abs(glide) > 1.0e-12 ? std::max(1.0e-7, std::min(0.001, 1.0e-5 / glide)) : 1.0e-5;
  SearchBracket bracket;
  // For a density between the saturated ones the gap is positive at the bubble and negative at the
  // dew point, so the root lies between: 5 between 10 and 1 gives 0.5 and -4.
  bracket.above = {true, bounds.bubble_pressure, 1 - d / bounds.bubble_liquid_density};
  bracket.below = {true, bounds.dew_pressure, 1 - d / bounds.dew_vapour_density};
  SearchBracket::Trial previous = bracket.below;

  state.q = quality_by_volume(d, bounds.bubble_liquid_density, bounds.dew_vapour_density);
  if (!estimate_state(z, bounds, state, report)) {
    state.q = failed_quality;
    return;
  }
  const FlashState start = state;
  bool failed_before = false;
  ErrorReport reason;
  double gap = 0;
  for (int pass = 0; pass < pass_limit; ++pass) {
    const double p = state.p;
    TPFL2(t, p, z, state, reason);
    if (reason.number != 0) {
      // The second failure ends the search, even if good passes lay between. Next to the bubble or
      // dew point the estimates pass as the result without an error.
      if (failed_before) {
        state = start;
        if (start.q >= 0.005 && start.q <= 0.995) {
          report.set(225,
                     "[TDFLSH error 225] TPFL2 did not converge in two-phase iteration; returning initial guesses "
                     "based on dew and bubble points");
        }
        return;
      }
      failed_before = true;
      state.q += state.q <= 0.5 ? 0.01 : -0.01;
      if (!estimate_state(z, bounds, state, report)) {
        state.q = failed_quality;
        return;
      }
      // The estimate's interpolated pressure gives way to the one that belongs to the vapour's
      // density and composition. The failed pass enters neither the bracket nor `previous`.
      state.p = PRESS(t, state.d_vapour, state.x_vapour);
      continue;
    }
    gap = volume_gap(d, state);
    if (std::abs(gap) < tolerance) return;
    bracket.record(p, gap);
    const double change = gap - previous.residual;
    // Secant step: from 1000 with gap -0.2 to 1050 with gap 0.05 it is -50 * 0.05 / 0.25 = -10, so
    // 1040 comes next.
    const double step = std::abs(change) > 1.0e-12 ? -(p - previous.at) * gap / change : 0.5 * (p - previous.at);
    previous = {true, p, gap};
    const double next = std::clamp(bracket.keep_inside(p + step), 0.75 * p, 1.25 * p);
    // The looser limit of 1e-6 matters only for tolerances below it, since smaller gaps than the
    // tolerance have returned already. At rest with a larger gap, the passes simply run on.
    const bool at_rest = std::abs(next - p) < 1.0e-10 * p;
    if (at_rest && std::abs(gap) < 1.0e-6) return;  // the phases are not known any better
    state.p = next;
  }
  report.set(226, join({"[TDFLSH error 226] 2-phase iteration did not converge, P, deltaP =", scientific(state.p),
                        scientific(gap), " kPa."}));
}

void TDFLSH(double t, double d, const Composition& z, FlashState& state, ErrorReport& report) {
  report.clear();
  state = {.t = t, .x_liquid = loaded_part(z), .x_vapour = loaded_part(z)};

  ErrorReport check, reason;
  const Limits limits = LIMITX("EOS", t, d, 0, z, check);
  if (check.number > 0) {
    state.q = failed_quality;
    return report.set(check.number, join({"[TDFLSH error", whole(check.number, 3), "] ", quoted(check, 236)}));
  }
  CriticalPoint critical;
  CRITP(z, critical, reason);
  if (reason.number != 0) {
    state.q = failed_quality;
    return report.set(220, join({"[TDFLSH error 220] ", quoted(reason, 235)}));
  }
  if (d < 1.0e-10 || t >= critical.t) {
    state.p = take_single_phase(d, z, state).p;
    // These are markers, not shares of vapour. 998 also goes to a very thin gas below the critical
    // temperature.
    state.q = state.p > critical.p ? 999 : 998;
  } else {
    solve_below_critical_temperature(d, critical, z, state, report);
  }
  if (report.number != 0) return;
  // A range warning has a negative number and waits until here, so that the report stays empty for
  // the flash and an error of the flash takes precedence.
  if (check.number < 0) {
    report.set(check.number, join({"[TDFLSH warning", whole(check.number, 3), "] ", quoted(check, 234)}));
  }
  if (state.p > limits.p_max) {
    report.set(4, "[TDFLSH error  4]; input T,rho correspond to a pressure above the limit of the EOS.");
  }
}

}  // namespace reffluid
