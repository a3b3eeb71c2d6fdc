/*
 * Finds the phases, densities and quality of a fluid at given temperature and pressure. After the
 * range check and the critical point, the pressure is compared with the dew and then the bubble
 * pressure, which leaves vapour, liquid or two phases. A single phase needs one density search.
 * Two phases start from estimates between the saturation points and are refined by repeated
 * density, fugacity and phase-split calculations, after which both densities are solved once more
 * for the final compositions. The shared state carries the estimates in and the results out.
 */
#include "reffluid/flash/flash_temperature_pressure.h"

#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/flash/flash_steps.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/saturation/search_start.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 100;                   // azeotropes take up to 50
constexpr double equilibrium_tolerance = 1.0e-7;  // of the compositions

/// The search for one phase did not converge: `state` keeps its last density.
void report_lost_phase(Int number, std::string_view phase, const ErrorReport& reason, double d, FlashState& state,
                       ErrorReport& report) {
  state.d = state.d_liquid = state.d_vapour = d;
  state.q = failed_quality;
  report_step("TPFLSH", number, join({phase, " density iteration"}), reason, report);
}

void solve_above_critical_temperature(const CriticalPoint& critical, const Composition& z, FlashState& state,
                                      ErrorReport& report) {
  double d = 0;
  ErrorReport reason;
  // No saturated density is at hand above the critical temperature, so the search gets 0 as its
  // start.
  find_phase_density(state.t, state.p, z, vapour_phase, 0, d, reason);
  take_single_phase(d, z, state);
  state.q = state.p > critical.p ? 999 : 998;
  if (reason.number != 0) report_step("TPFLSH", 215, "supercritical density iteration", reason, report);
}

void solve_vapour(const SaturationState& dew, const Composition& z, FlashState& state, ErrorReport& report) {
  ErrorReport reason;
  // Scales the saturated density in proportion to pressure, as for an ideal gas: 0.04 at a dew
  // pressure of 100 gives a start of 0.02 at 50.
  double d = dew.d_vapour * state.p / dew.p;
  find_phase_density(state.t, state.p, z, vapour_phase, 1, d, reason);
  if (reason.number != 0) return report_lost_phase(214, "vapor", reason, d, state, report);
  take_single_phase(d, z, state);
  // The quality of a vapour is interpolated by enthalpy, that of a liquid by volume. Both
  // reference values are taken at dew.t, which is below state.t when find_dome had to step to a
  // colder point.
  const double h_liquid = phase_enthalpy(dew.t, dew.d_liquid, dew.x_liquid),
               h_vapour = phase_enthalpy(dew.t, dew.d_vapour, z);
  state.q = (state.h - h_liquid) / (h_vapour - h_liquid);
}

void solve_liquid(double bubble_density, double dew_density, const Composition& z, FlashState& state,
                  ErrorReport& report) {
  ErrorReport reason;
  double d = bubble_density;
  find_phase_density(state.t, state.p, z, liquid_phase, 1, d, reason);
  if (reason.number != 0) return report_lost_phase(213, "liquid", reason, d, state, report);
  take_single_phase(d, z, state);
  // A liquid denser than the bubble point gets a negative quality; at exactly that density it is
  // 0.
  state.q = quality_by_volume(d, bubble_density, dew_density);
}

void solve_two_phases(const SaturationState& bubble, const SaturationState& dew, const Composition& z,
                      FlashState& state, ErrorReport& report) {
  const bool no_glide = std::abs(1 - bubble.p / dew.p) < 1.0e-6;
  // Linear in pressure: with a bubble point at 200 and a dew point at 100, p = 175 gives 1 - 75 /
  // 100 = 0.25. Without a glide the division would be by nearly 0, so the middle is taken.
  state.q = no_glide ? 0.5 : 1 - (state.p - dew.p) / (bubble.p - dew.p);
  estimate_phases(state.q, z, dew.x_liquid, bubble.x_vapour, state);
  state.d_liquid = bubble.d_liquid;
  state.d_vapour = dew.d_vapour;
  flash_two_phases_tp(state.t, state.p, z, state, report);
  if (report.number != 0) {
    state.q = failed_quality;
    return;
  }
  ErrorReport reason;
  // The search replaces the compositions after it has solved the densities, so the densities in
  // `state` still belong to the pass before. They are brought into line here, before the
  // properties are mixed.
  find_phase_density(state.t, state.p, state.x_liquid, liquid_phase, 1, state.d_liquid, reason);
  if (reason.number != 0) return report_lost_phase(213, "liquid", reason, state.d_liquid, state, report);
  find_phase_density(state.t, state.p, state.x_vapour, vapour_phase, 1, state.d_vapour, reason);
  if (reason.number != 0) return report_lost_phase(214, "vapor", reason, state.d_vapour, state, report);
  take_two_phases(state);
}

void solve_below_critical_temperature(const CriticalPoint& critical, const Composition& z, FlashState& state,
                                      ErrorReport& report) {
  ErrorReport reason;
  SaturationState dew, bubble;
  // A substitute dome point settles pressures below it and from the critical pressure up. With a
  // substitute at 90 and a critical pressure of 100, p = 85 and p = 120 can go on, while p = 95
  // could lie on either side of the true dome.
  const auto is_undecided = [&](const SaturationState& dome) {
    return reason.number != 0 && (dome.p == 0 || (state.p >= dome.p && state.p < critical.p));
  };
  find_dome(find_saturation_at_temperature, state.t, critical.t, 0.985, z, vapour_phase, dew, reason);
  if (is_undecided(dew)) {
    state.q = failed_quality;
    return report_step("TPFLSH", 212, "dew point calculation", reason, report);
  }
  // Vapour is settled first because it needs no bubble point.
  if (state.p < dew.p) return solve_vapour(dew, z, state, report);
  // At given temperature and pressure a pure fluid is not split here: from the saturation pressure
  // up it counts as liquid. Its dew point holds both saturated densities.
  if (fluid_state.ncomp == 1) return solve_liquid(dew.d_liquid, dew.d_vapour, z, state, report);

  find_dome(find_saturation_at_temperature, state.t, critical.t, 0.985, z, liquid_phase, bubble, reason);
  if (is_undecided(bubble)) {
    state.q = failed_quality;
    return report_step("TPFLSH", 211, "bubble point calculation", reason, report);
  }
  if (state.p >= bubble.p) return solve_liquid(bubble.d_liquid, dew.d_vapour, z, state, report);
  solve_two_phases(bubble, dew, z, state, report);
}

/// The liquid fraction at which phases with the ratios `k` of vapour to liquid make up `z`; next to 0 or 1 when only
/// one phase can. The balance rises steadily with it, so the search never leaves the interval around the root.
double liquid_fraction(const Composition& z, const Composition& k) {
  const auto n = std::size_t(fluid_state.ncomp);
  double lowest = 0, highest = 1, l = 0.5;
  // Newton steps with bisection as the fallback. For z = 0.5, 0.5 and k = 3, 0.5 the first pass
  // has balance 0.167 and slope 0.722, so l goes from 0.5 to 0.269, near the root 0.25.
  for (int i = 0; i < 60; ++i) {
    double balance = 0, slope = 0;  // Σ(y - x) and its derivative by the liquid fraction
    for (std::size_t c = 0; c < n; ++c) {
      // This is (y - x) / z of the component. Its derivative by l is its own square, so the slope
      // is a sum of terms that are not negative.
      const double share = (k[c] - 1) / ((1 - l) * k[c] + l);
      balance += z[c] * share;
      slope += z[c] * share * share;
    }
    (balance < 0 ? lowest : highest) = l;
    double next = l - balance / slope;
    // The negated test also catches NaN, which 0 / 0 gives when the ratios are all 1.
    if (!(next > lowest && next < highest)) next = (lowest + highest) / 2;
    if (std::abs(next - l) < 1.0e-12) return next;
    l = next;
  }
  return l;
}

}  // namespace

void flash_two_phases_tp(double t, double p, const Composition& z, FlashState& state, ErrorReport& report) {
  const auto n = std::size_t(fluid_state.ncomp);
  Composition& x = state.x_liquid;
  Composition& y = state.x_vapour;
  ErrorReport reason;
  report.clear();
  // Successive substitution: the compositions give densities and fugacities, these give new ratios
  // k, and k gives new compositions. The starting compositions must be above 0 wherever z is,
  // because k divides by them.
  for (int pass = 0; pass < pass_limit; ++pass) {
    find_phase_density(t, p, x, liquid_phase, 1, state.d_liquid, reason);
    if (reason.number != 0) {
      return report_step("TPFLSH", 216, "liquid density iteration for 2-phase state", reason, report);
    }
    find_phase_density(t, p, y, vapour_phase, 1, state.d_vapour, reason);
    if (reason.number != 0) {
      return report_step("TPFLSH", 217, "vapor density iteration for 2-phase state", reason, report);
    }
    const Composition liquid_fugacity = fugacities(t, state.d_liquid, x),
                      vapour_fugacity = fugacities(t, state.d_vapour, y);
    Composition k{};
    for (std::size_t i = 0; i < n; ++i) {
      // A component absent from z keeps k = 0, which avoids 0 / 0 and leaves it out of both
      // phases.
      if (z[i] > 0) k[i] = liquid_fugacity[i] * y[i] / (x[i] * vapour_fugacity[i]);
    }

    const double l = liquid_fraction(z, k);
    Composition liquid{}, vapour{};
    double liquid_sum = 0, vapour_sum = 0, change = 0;
    for (std::size_t i = 0; i < n; ++i) {
      // Follows from the material balance z = l * x + (1 - l) * y with y = k * x.
      if (z[i] > 0) liquid[i] = z[i] / ((1 - l) * k[i] + l);
      vapour[i] = liquid[i] * k[i];
      liquid_sum += liquid[i];
      vapour_sum += vapour[i];
    }
    // At a true root both sums are already 1. When l is pushed next to 0 or 1 because the ratios
    // allow one phase, they are not, and the next pass needs proper mole fractions.
    for (std::size_t i = 0; i < n; ++i) {
      liquid[i] /= liquid_sum;
      vapour[i] /= vapour_sum;
      change += std::abs(liquid[i] - x[i]) + std::abs(vapour[i] - y[i]);
    }
    // NaN would fail the tolerance test in pass after pass. Leaving before the assignment below
    // keeps the last finite compositions in `state`.
    if (!std::isfinite(change)) {
      return report.set(218,
                        "[TPFLSH error 218] inner iteration loop for liquid fraction in 2-phase state did not "
                        "converge:  ");
    }
    x = liquid;
    y = vapour;
    state.q = 1 - l;
    if (change < equilibrium_tolerance) return;
  }
  report.set(219, "[TPFLSH error 219] outer iteration loop for composition in 2-phase state did not converge:  ");
}

void flash_tp(double t, double p, const Composition& z, FlashState& state, ErrorReport& report) {
  report.clear();
  // Both phases start with the overall composition, so the single-phase paths need not set it.
  state = {.t = t, .p = p, .x_liquid = loaded_part(z), .x_vapour = loaded_part(z)};

  ErrorReport check, reason;
  const Limits limits = check_range("EOS", t, 0, p, z, check);
  if (check.number > 0) {
    // Fills densities and properties with their values at density 0, so the state is defined
    // although no flash was done.
    take_single_phase(0, z, state);
    state.q = failed_quality;
    return report.set(check.number, join({"[TPFLSH error", whole(check.number, 3), "] ", check.message()}));
  }
  CriticalPoint critical;
  find_critical_point(z, critical, reason);
  if (reason.number != 0) {
    state.q = failed_quality;
    return report.set(210, join({"[TPFLSH error 210] ", reason.message()}));
  }
  if (t < critical.t) {
    solve_below_critical_temperature(critical, z, state, report);
  } else {
    solve_above_critical_temperature(critical, z, state, report);
  }
  // An error from the solvers must not be replaced by the range warning below.
  if (report.number != 0) return;
  if (check.number < 0) {
    report.set(check.number, join({"[TPFLSH warning", whole(check.number, 3), "] ", check.message()}));
  }
  // Checked on the finished result, since density is not an input here; the state stays filled.
  if (state.d > limits.d_max) {
    report.set(2, "[TPFLSH error  2]; input T,P correspond to a density above the limit of the EOS.");
  }
}

}  // namespace reffluid
