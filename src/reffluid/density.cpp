/*
 * Finds the density that gives a pressure at a temperature and composition, by iteration on the
 * equation of state. `TPRHO` gets the critical point first, because it decides whether the liquid
 * or the vapour search runs and where it starts. Both searches move `lambda` and loosen
 * `tolerance` in one shared `DensitySearch`, and write each trial to the caller's `d`, which
 * therefore holds the last trial when the passes run out. A liquid search that runs off to extreme
 * densities is followed by the vapour search.
 */
#include "reffluid/density.h"

#include <algorithm>
#include <cmath>

#include "reffluid/message_text.h"
#include "reffluid/range_check.h"
#include "reffluid/saturation_state.h"
#include "reffluid/state_properties.h"

namespace reffluid {
namespace {

constexpr double relative_tolerance = 9.99999974737875e-05;  // 1e-4 in single precision
constexpr int pass_limit = 30;

enum class Outcome { found, exhausted, beyond_liquid };

/// Searches the logarithm of the molar volume, λ = ln(1/D), in which both phases are close to smooth.
struct DensitySearch {
  double t, p;
  const Composition& x;
  CriticalPoint critical;
  double tolerance = 1.0e-8;
  double lambda = 0;

  void loosen(int pass) {
    // Scaled by `relative_tolerance`, the limit goes from 1e-12 to 1e-11 and 1e-10, so that a
    // search held up by rounding can still end.
    if (pass == 10 || pass == 15) tolerance *= 10;
  }
  double ideal_gas() const { return std::log(fluid_state.gas_constant * t / p); }
};

Outcome search_liquid(DensitySearch& search, double& d) {
  const double t = search.t, p = search.p;
  const CriticalPoint& critical = search.critical;
  double& lambda = search.lambda;
  const double lambda_critical = -std::log(critical.d);
  double previous_d = 0;
  for (int pass = 1; pass <= pass_limit; ++pass) {
    const double old_lambda = lambda;
    d = std::exp(-lambda);
    const PressureSlope at = pressure_slope(t, d, search.x);
    if (at.dpdd < 0) {  // between the phases: go on to the liquid
      // A step of 0.1 in λ changes the density by a factor of e^0.1 = 1.105.
      lambda -= 0.1;
      continue;
    }
    const double gap = p - at.p;
    // Newton step in λ, where dp/dλ = -D ∂p/∂D, corrected by the second derivative (Halley). When
    // the correction nearly cancels the denominator the step explodes, and the plain Newton step
    // replaces it.
    double step = gap / (d * (at.dpdd + gap * (at.d2pdd2 + at.dpdd / d) / (2 * at.dpdd)));
    if (std::abs(step) > 100) step = gap / (at.dpdd * d);
    search.loosen(pass);
    if (std::abs(d - previous_d) < 1.0e-11 || std::abs(step / p) < search.tolerance * relative_tolerance) {
      // The step just computed is still applied: this is exp(-(λ - step)).
      d = std::exp(step - lambda);
      return Outcome::found;
    }
    lambda -= step;
    if (std::abs(lambda - old_lambda) > 0.1 && t < 1.5 * critical.t) {
      lambda = old_lambda + std::copysign(0.1, lambda - old_lambda);
    }
    // Below the critical temperature the liquid is denser than the critical point, so a trial
    // beyond it is pulled back: from -2.5 with the critical point at -2.3, the next λ is -2.4.
    if (lambda > lambda_critical && t < critical.t) lambda = (old_lambda + lambda_critical) / 2;
    // λ = -5 is about 148 mol/L.
    if (lambda < -5 && t > critical.t) return Outcome::beyond_liquid;
    previous_d = d;
  }
  return Outcome::exhausted;
}

Outcome search_vapour(DensitySearch& search, double& d) {
  double& lambda = search.lambda;
  const double log_p = std::log(search.p);
  for (int pass = 1; pass <= pass_limit; ++pass) {
    d = std::exp(-lambda);
    const PressureSlope at = pressure_slope(search.t, d, search.x);
    if (at.dpdd < 0 || at.p <= 0) {  // between the phases: go on to the vapour
      lambda += 0.1;
      continue;
    }
    // The logarithm of the pressure is linear in λ for an ideal gas, so the correction b vanishes
    // there and one step reaches the root.
    const double gap = log_p - std::log(at.p);
    const double a = at.dpdd / at.p;
    const double b = at.p * (at.d2pdd2 / at.p - a * a + at.dpdd / (d * at.p));
    double step = gap / (d * (gap * b / (2 * at.dpdd) + a));
    if (std::abs(step) > 1) step = gap * at.p / (at.dpdd * d);
    // A nudge to try again from nearby; it is far above the convergence limit and can't pass for a
    // result.
    if (std::abs(step) > 1) step = 1.0e-6;
    search.loosen(pass);
    if (std::abs(step) < search.tolerance * relative_tolerance) return Outcome::found;
    lambda -= step;
  }
  return Outcome::exhausted;
}

/// The Rackett estimate of a liquid below its critical point, moved to where the equation of state is stable.
double liquid_estimate(const DensitySearch& search, ErrorReport& report) {
  const double t = search.t;
  const CriticalPoint& critical = search.critical;
  const double ideal_volume = fluid_state.gas_constant * critical.t / critical.p;
  const double z_critical = 1 / (critical.d * ideal_volume);
  double d = 1 / (ideal_volume * std::pow(z_critical, 1 + std::pow(1 - t / critical.t, 2.0 / 7)));
  d = std::min(d, LIMITX("EOS", t, 0, search.p, search.x, report).d_max);
  // Eight raises of 10 % at most, a factor of 2.14 in all.
  for (int i = 0; i < 8 && DPDD(t, d, search.x) <= 0; ++i) d *= 1.1;
  // The smaller λ is the larger density: the search starts at no less than twice the critical one.
  return std::min(-std::log(d), -std::log(2 * critical.d));
}

void report_exhausted(Int number, std::string_view phase, const DensitySearch& search, double d, ErrorReport& report) {
  std::string message = join({"[TPRHO error ", std::to_string(number), "] ", phase, " iteration has not ",
                              "converged for T =", scientific(search.t), " K, P =", scientific(search.p),
                              " kPa, rho (last guess) = ", scientific(d), " mol/L"});
  if (number == 202) {
    message += ", compositions = ";
    for (int i = 0; i < fluid_state.ncomp; ++i) message += decimal(search.x[std::size_t(i)], 9, 5);
    // Pads with blanks or cuts, so that this text has exactly 193 characters.
    message.resize(193, ' ');
  }
  report.set(number, message);
}

}  // namespace

void TPRHO(double t, double p, const Composition& x, Int kph, Int start, double& d, ErrorReport& report) {
  report.clear();
  // Practically an ideal gas. Zero pressure ends here with density 0, before its logarithm is
  // needed.
  if (p < 1.0e-14) {
    d = p / (fluid_state.gas_constant * t);
    return;
  }
  DensitySearch search{t, p, x, {}};
  CriticalPoint& critical = search.critical;
  ErrorReport critical_report;
  CRITP(x, critical, critical_report);
  // Warnings count as well as errors; `d` stays as the caller gave it.
  if (critical_report.number != 0) {
    return report.set(200, join({"[TPRHO error 200] ", quoted(critical_report, 236)}));
  }

  // The pressure limit rises with temperature: at 1.1 times the critical temperature it is 1.7
  // times the critical pressure, and below that the vapour search is used.
  const bool gas_like = t > critical.t && p < critical.p * (1 + 7 * (t / critical.t - 1));
  const bool beyond_critical = p > critical.p || t > critical.t;
  if (!gas_like && !beyond_critical && kph <= 0) {
    return report.set(201, "[TPRHO error 201] illegal input to TPRHO (kph <= 0); use TPFLSH instead");
  }
  const bool liquid_like = !gas_like && (beyond_critical || kph == liquid_phase);

  // With `start` 1, a positive `d` is the caller's first guess; otherwise `d` is only output.
  if (start == 1 && d > 0) {
    search.lambda = -std::log(d);
  } else if (!liquid_like) {
    search.lambda = search.ideal_gas();
  } else if (p > critical.p && t > critical.t) {
    search.lambda = -std::log(2 * critical.d);
  } else {
    // Only temperatures up to the critical one get here, since a warmer state that isn't gas-like
    // has p above critical.p. The fractional power in the estimate needs this.
    search.lambda = liquid_estimate(search, report);
  }

  if (liquid_like) {
    const Outcome outcome = search_liquid(search, d);
    if (outcome == Outcome::found) return;
    if (outcome == Outcome::exhausted) return report_exhausted(202, "liquid", search, d, report);
    search.lambda = start == 1 ? -std::log(d) : search.ideal_gas();
  }
  if (search_vapour(search, d) != Outcome::found) report_exhausted(203, "vapor", search, d, report);
}

}  // namespace reffluid
