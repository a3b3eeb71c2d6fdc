/*
 * Finds temperature, phase densities and quality from pressure and either enthalpy or entropy.
 * `flash` first needs the critical point, both for the limit check and for choosing the route: at
 * or above the critical pressure, or at almost none, one phase is searched directly; otherwise the
 * bubble and dew states are found and the given property is compared with theirs. One `Family`
 * constant for each property supplies the function, tolerances and texts, so both flashes share
 * all the steps.
 */
#include "reffluid/flash/flash_pressure_caloric.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/search_bracket.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/flash/flash_steps.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/saturation/search_start.h"

namespace reffluid {
namespace {

/// What tells the flash from enthalpy and the flash from entropy apart.
struct Family {
  std::string_view routine;
  Int first_error;
  // `property` evaluates and `phase_value` reads from a finished state; the two have to mean the
  // same quantity.
  double (*property)(double t, double d, const Composition& x);
  double ThermalState::*phase_value;
  bool falls_with_pressure;               // in the coldest liquid: its lower limit is then that at the flash pressure
  double ideal_gas_density;               // at which the upper limit of the property is taken, mol/L
  // The tolerances are absolute, in the unit of the property, so the two families need values of
  // their own.
  double tolerance;                       // of the property in a single phase
  double critical_tolerance;              // where the temperature can't be told any closer
  double finest, widest, glide, at_rest;  // tolerances in two phases, see TwoPhaseSearch
  std::string_view limit_text, limit_names, density_text;
};
// clang-format off
constexpr Family enthalpy_family = {
    .routine = "PHFLSH", .first_error = 240, .property = phase_enthalpy, .phase_value = &ThermalState::h,
    .falls_with_pressure = false,
    .ideal_gas_density = 1.0e-10, .tolerance = 0.01, .critical_tolerance = 5,
    .finest = 1.0e-5, .widest = 0.1, .glide = 2.0e-5, .at_rest = 0.02,
    .limit_text = "enthalpy is outside limits; H =", .limit_names = " J/mol, Hmin,Hmax =", .density_text = "P,H"};
constexpr Family entropy_family = {
    .routine = "PSFLSH", .first_error = 260, .property = phase_entropy, .phase_value = &ThermalState::s,
    .falls_with_pressure = true,
    .ideal_gas_density = 1.0e-6, .tolerance = 1.0e-6, .critical_tolerance = 0.01,
    .finest = 4.0e-7, .widest = 0.004, .glide = 8.0e-7, .at_rest = 1.0e-4,
    .limit_text = "entropy is outside limits; S =", .limit_names = " J/mol-K, Smin,Smax =", .density_text = "P,S"};
// clang-format on

/// Number and text of error `index` (0 to 9) of the family.
void report_error(const Family& family, Int index, std::initializer_list<std::string_view> pieces,
                  ErrorReport& report) {
  // Index 7 becomes 247 for enthalpy and 267 for entropy.
  const Int number = family.first_error + index;
  report.set(number, join({"[", family.routine, " error ", std::to_string(number), "] ", join(pieces)}));
}

// Solves for the temperature at which the phase `kph` has the given property at pressure `p`. Each
// pass first finds the density, then evaluates the property. `t` has to hold a starting
// temperature; on return `t` and `d` are those of the last trial, also after a failure.
void search_single_phase(const Family& family, double p, double given, const Composition& z, Int kph, double& t,
                         double& d, ErrorReport& report) {
  constexpr int secant_passes = 12, pass_limit = 50;
  report.clear();
  ErrorReport reason;
  SearchBracket bracket;
  double trial[2] = {t, 0}, residual[2] = {0, 0};
  for (int pass = 0; pass < pass_limit; ++pass) {
    const int k = pass == 0 ? 0 : 1;
    t = trial[k];
    find_phase_density(t, p, z, kph, 1, d, reason);
    if (reason.number != 0) {
      // A failed density ends the search at once, because the property can't be evaluated without
      // it.
      return report_error(family, 7, {"density iteration for single-phase state did not converge:  ", reason.message()},
                          report);
    }
    residual[k] = given - family.property(t, d, z);
    if (std::abs(residual[k]) < family.tolerance) return;
    bracket.record(t, residual[k]);
    double next;
    if (k == 0) {
      // The first pass has no second point for a secant, so cp sets the step: 750 J/mol missing at
      // 75 J/mol-K gives 10 K. The least step, 0.15 K at 300 K, keeps the first two trials apart;
      // `copysign` preserves the direction.
      const double step = residual[0] / thermal_state(t, d, z).cp;
      next = t + std::copysign(std::max(std::abs(step), 0.0005 * t), step);
    } else {
      const double change = residual[1] - residual[0];
      // The secant through the last two trials. If their residuals hardly differ, the quotient is
      // useless and half of the last step is taken onward.
      next = t + (std::abs(change) > 1.0e-12 ? -(t - trial[0]) * residual[1] / change : 0.5 * (t - trial[0]));
      // Through pass 12 the secant result is held inside the bracket. From pass 13 on a complete
      // bracket supplies its middle instead, which still makes progress where secant steps stall.
      next = pass > secant_passes && bracket.complete() ? bracket.middle() : bracket.keep_inside(next);
      // The current trial becomes the older point; the next pass overwrites the entries with index
      // 1.
      trial[0] = t;
      residual[0] = residual[1];
    }
    // One step changes the temperature by a quarter at most: from 300 K to between 225 and 375 K.
    trial[1] = std::clamp(next, 0.75 * t, 1.25 * t);
    const bool at_rest = std::abs(trial[1] - t) < 1.0e-12 * t;
    // Once the temperature no longer moves, a closer match can't be had, so the coarser tolerance
    // decides. If that fails too, the loop runs on to its limit and error 8.
    if (at_rest && std::abs(residual[k]) < family.critical_tolerance) return;
  }
  report_error(
      family, 8,
      {"single-phase iteration did not converge, T, deltaT =", scientific(trial[1]), scientific(residual[1]), " K."},
      report);
}

void search_two_phases(const Family& family, double p, double given, const Composition& z, SaturationBounds& bounds,
                       FlashState& state, ErrorReport& report) {
  // What is missing between the given property and that of both phases weighted by quality. With q
  // = 0.25 the liquid counts three quarters and the vapour one.
  const auto residual = [&](const FlashState& at) {
    return given - (1 - at.q) * family.property(at.t, at.d_liquid, at.x_liquid) -
           at.q * family.property(at.t, at.d_vapour, at.x_vapour);
  };
  state.p = p;
  search_two_phases({Sought::temperature, family.routine, family.first_error, family.finest, family.widest,
                     family.glide, family.at_rest, residual},
                    z, bounds, state, report);
}

/// The answer to inputs that no state has: the critical point.
void answer_critical_point(const CriticalPoint& critical, const Composition& z, FlashState& state) {
  // The quality marks the failure; temperature and density still get definite values.
  state.t = critical.t;
  take_single_phase(critical.d, z, state);
  state.q = failed_quality;
}

/// Refuses pressures and properties far outside the equation of state. Warnings of the range check end nothing.
bool check_limits(const Family& family, double p, double given, const Composition& z, const CriticalPoint& critical,
                  Limits& limits, FlashState& state, ErrorReport& report) {
  ErrorReport check, ignored;
  // The temperature is just a value to satisfy the call and the density is 0, so the pressure and
  // composition are what is tested here. That is why number 1, temperature alone, doesn't end the
  // flash below, while 4 and 8 do.
  limits = check_range("EOS", 0.75 * critical.t, 0, p, z, check);
  if (check.number >= 2) {
    answer_critical_point(critical, z, state);
    report.set(check.number, join({"[", family.routine, " error", whole(check.number, 4), "] ", check.message()}));
    return false;
  }
  // A pressure warning, such as -4, lets the flash go on without the limits on the property.
  if (check.number < -1) return true;
  double d_cold = 0;
  // The coldest liquid gives the lower limit. Enthalpy takes it at 100 kPa; entropy, which falls
  // as pressure rises, at the flash pressure if that is higher. At 5000 kPa a floor taken at 100
  // kPa would refuse entropies that exist.
  find_phase_density(limits.t_min, std::max(100.0, family.falls_with_pressure ? p : 0), z, liquid_phase, 0, d_cold,
                     ignored);
  const double lowest = family.property(limits.t_min, d_cold, z);
  // The factor 1.5 is the margin up to which the range check treats high temperature as a warning.
  // The tiny density makes this the value of a nearly ideal gas.
  const double highest = family.property(1.5 * limits.t_max, family.ideal_gas_density, z);
  if (given >= lowest && given <= highest) return true;
  answer_critical_point(critical, z, state);
  const Int number = family.first_error + 9;
  report.set(number, join({"[", family.routine, " error", whole(number, 4), "] Input ", family.limit_text,
                           scientific(given), family.limit_names, scientific(lowest), scientific(highest), " J/mol."}));
  return false;
}

void solve_beyond_saturation(const Family& family, double given, const Composition& z, const CriticalPoint& critical,
                             FlashState& state, ErrorReport& report) {
  // This route also serves pressures of almost zero, for which the search starts at zero density
  // instead of the critical one.
  double d = state.p >= critical.p ? critical.d : 0;
  state.t = critical.t;
  search_single_phase(family, state.p, given, z, vapour_phase, state.t, d, report);
  if (report.number != 0) {
    state.q = failed_quality;
    return;
  }
  take_single_phase(d, z, state);
  // No saturation exists to measure a quality against, so a marker takes its place: 999 above the
  // critical temperature, -998 at or below it.
  state.q = state.t > critical.t ? 999 : -998;
}

/// Whether a pressure lies below all dew points within the range of the equation of state; `coldest` is the last one.
bool is_thinner_than_saturated(double p, const Composition& z, SaturationState& coldest) {
  ErrorReport report;
  SaturationState state;
  // Takes the dew pressure at the lowest temperature of the equation of state. The range check is
  // called for that temperature alone; its zeros are no state. `coldest` is written just when the
  // answer is true.
  find_saturation_at_temperature(check_range("EOS", 0, 0, 0, z, report).t_min, z, vapour_phase, state, report);
  if (report.number != 0 || p >= state.p) return false;
  coldest = state;
  return true;
}

void solve_below_critical_pressure(const Family& family, double& p, double& given, const CriticalPoint& critical,
                                   const Composition& z, FlashState& state, ErrorReport& report) {
  SaturationState bubble, dew;
  ErrorReport dew_reason, bubble_reason;
  // Finds the dew and bubble states at `p`, then decides by the given property: at or below that
  // of the bubble point is liquid, at or above that of the dew point vapour, in between two
  // phases. A pressure of 0 in a saturation state means that it wasn't found.
  find_dome(find_saturation_at_pressure, p, critical.p, 0.95, z, vapour_phase, dew, dew_reason);
  if (fluid_state.ncomp == 1) {
    // One component has the same saturation state on both sides, so a second search is spared.
    bubble = dew;
  } else {
    find_dome(find_saturation_at_pressure, p, critical.p, 0.95, z, liquid_phase, bubble, bubble_reason);
  }
  const bool has_dew = dew.p > 0 || is_thinner_than_saturated(p, z, dew), has_bubble = bubble.p > 0;
  // The other one is then good enough for the quality of a single phase.
  if (!has_dew) dew = bubble;
  if (!has_bubble) bubble = dew;
  const double at_dew = family.property(dew.t, dew.d_vapour, z);
  const double at_bubble = family.property(bubble.t, bubble.d_liquid, z);
  // The lever rule, also beyond the two phases. With 1000 at the bubble and 5000 at the dew point,
  // 2000 gives 0.25, 500 gives -0.125 and 6000 gives 1.25; liquid thus gets a negative quality and
  // vapour one above 1.
  const double q = (given - at_bubble) / (at_dew - at_bubble);
  const bool liquid = has_bubble && given <= at_bubble, vapour = has_dew && given >= at_dew;
  // A failed saturation search matters only if the other side hasn't settled the phase. A cold
  // liquid, for example, doesn't need the dew point.
  if (!liquid && !vapour && dew_reason.number != 0) {
    state.q = failed_quality;
    return report_error(family, 2, {"dew point calculation did not converge:  ", dew_reason.message()}, report);
  }
  if (!liquid && !vapour && bubble_reason.number != 0) {
    state.q = failed_quality;
    return report_error(family, 1, {"bubble point calculation did not converge:  ", bubble_reason.message()}, report);
  }

  if (liquid || vapour) {
    double d = liquid ? bubble.d_liquid : dew.d_vapour;
    state.t = liquid ? bubble.t : dew.t;
    if (!liquid && dew_reason.number != 0) {  // at the dew point of another pressure there may be no vapour
      state.t = 1.05 * critical.t;
      d = 0;
    }
    search_single_phase(family, p, given, z, liquid ? liquid_phase : vapour_phase, state.t, d, report);
    state.q = report.number == 0 ? q : failed_quality;
    if (report.number != 0) return;
    const ThermalState phase = take_single_phase(d, z, state);
    // The caller's pressure and property are replaced by those of the state found, so that all
    // results agree with each other to the last digit.
    state.p = p = phase.p;
    given = phase.*family.phase_value;
    return;
  }
  if (boils_like_pure_fluid(bubble.t, dew.t, least_temperature_glide)) {
    // Without a noticeable temperature glide the lever rule already gives the answer. Both phases
    // keep the overall composition that `flash` put in.
    state.t = dew.t;
    state.d_liquid = bubble.d_liquid;
    state.d_vapour = dew.d_vapour;
    state.q = q;
  } else {
    // The solution lies between the bubble and dew temperatures. The first vapour at the bubble
    // point and the last liquid at the dew point supply the compositions to start from.
    SaturationBounds bounds{true, bubble.t, dew.t, bubble.d_liquid, dew.d_vapour, bubble.x_vapour, dew.x_liquid};
    search_two_phases(family, p, given, z, bounds, state, report);
    if (report.number != 0) {
      state.q = failed_quality;
      return;
    }
  }
  take_two_phases(state);
}

void flash(const Family& family, double& p, double& given, const Composition& z, FlashState& state,
           ErrorReport& report) {
  report.clear();
  // Both phases start with the overall composition; the routes for a single phase and for a pure
  // fluid build on that.
  state = {.p = p, .x_liquid = loaded_part(z), .x_vapour = loaded_part(z)};
  CriticalPoint critical;
  ErrorReport reason;
  find_critical_point(z, critical, reason);
  if (reason.number != 0) {
    state.q = failed_quality;
    return report_error(family, 0, {reason.message()}, report);
  }
  Limits limits;
  if (!check_limits(family, p, given, z, critical, limits, state, report)) return;
  if (p < 1.0e-12 || p >= critical.p) {
    solve_beyond_saturation(family, given, z, critical, state, report);
  } else {
    solve_below_critical_pressure(family, p, given, critical, z, state, report);
  }
  // The density is known just now, so its upper limit is tested last. The state stays filled in,
  // and an earlier error isn't overwritten.
  if (report.number == 0 && state.d > limits.d_max) {
    report.set(2, join({"[", family.routine, " error  2]; input ", family.density_text,
                        " correspond to a density above the limit of the EOS."}));
  }
}

}  // namespace

// `p` and `h` are references because a single phase below the critical pressure writes back
// recalculated values.
void flash_ph(double& p, double& h, const Composition& z, FlashState& state, ErrorReport& report) {
  flash(enthalpy_family, p, h, z, state, report);
}
void flash_ps(double& p, double& s, const Composition& z, FlashState& state, ErrorReport& report) {
  flash(entropy_family, p, s, z, state, report);
}

// Goes straight to the search, without critical point or limit check. The caller chooses the phase
// and supplies the starting temperature.
void flash_single_phase_ph(double p, double h, const Composition& z, Int kph, double& t, double& d,
                           ErrorReport& report) {
  search_single_phase(enthalpy_family, p, h, z, kph, t, d, report);
}
void flash_single_phase_ps(double p, double s, const Composition& z, Int kph, double& t, double& d,
                           ErrorReport& report) {
  search_single_phase(entropy_family, p, s, z, kph, t, d, report);
}

// The caller supplies the bounds that `solve_below_critical_pressure` would otherwise take from
// the bubble and dew states.
void flash_two_phases_ph(double p, double h, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report) {
  search_two_phases(enthalpy_family, p, h, z, bounds, state, report);
}
void flash_two_phases_ps(double p, double s, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report) {
  search_two_phases(entropy_family, p, s, z, bounds, state, report);
}

}  // namespace reffluid
