#include "reffluid/saturation/density.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {
namespace {

constexpr double relative_tolerance = 9.99999974737875e-05;  // 1e-4 in single precision
constexpr double pressure_noise = 1.0e-11;  // at the critical point the density can't be told any closer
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
    if (pass == 10 || pass == 15) tolerance *= 10;
  }
  double ideal_gas() const { return std::log(fluid_state.gas_constant * t / p); }
  /// Density of the saturated liquid below its critical point, by the Rackett equation; above it the critical density.
  double estimated_liquid() const {
    if (t >= critical.t) return critical.d;
    const double ideal_volume = fluid_state.gas_constant * critical.t / critical.p;
    const double z_critical = 1 / (critical.d * ideal_volume);
    return 1 / (ideal_volume * std::pow(z_critical, 1 + std::pow(1 - t / critical.t, 2.0 / 7)));
  }
  double twice_critical() const { return -std::log(2 * critical.d); }
};

/// Newton's step with the curvature taken in, where that is the smaller part. Close to the critical point, where the
/// isotherm is flat, it would make the search crawl, and stop it at the critical density itself.
double second_order_step(double gap, double slope, double bend) {
  if (gap == 0) return 0;
  return gap / (std::abs(bend) < slope ? slope + bend : slope);
}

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
    // The departure functions of some blends bend the isotherm down again where the liquid is dense: turn back.
    if (at.dpdd < 0 && d > search.estimated_liquid()) return Outcome::exhausted;
    if (at.dpdd < 0) {  // between the phases, where the isotherm has roots of no meaning: approach from the liquid
      lambda = std::min(lambda - 0.1, search.twice_critical());
      continue;
    }
    const double gap = p - at.p;
    const double step = second_order_step(gap, d * at.dpdd, d * gap * (at.d2pdd2 + at.dpdd / d) / (2 * at.dpdd));
    search.loosen(pass);
    if (std::abs(gap) < pressure_noise * p) return Outcome::found;
    if (std::abs(d - previous_d) < 1.0e-11 || std::abs(step / p) < search.tolerance * relative_tolerance) {
      d = std::exp(step - lambda);
      return Outcome::found;
    }
    lambda -= step;
    if (std::abs(lambda - old_lambda) > 0.1 && t < 1.5 * critical.t) {
      lambda = old_lambda + std::copysign(0.1, lambda - old_lambda);
    }
    if (lambda > lambda_critical && t < critical.t) lambda = (old_lambda + lambda_critical) / 2;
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
    if (at.dpdd < 0 || at.p <= 0) {  // between the phases: approach from the thin vapour
      lambda = std::max(lambda + 0.1, search.ideal_gas());
      continue;
    }
    const double gap = log_p - std::log(at.p);
    const double a = at.dpdd / at.p;
    const double b = at.p * (at.d2pdd2 / at.p - a * a + at.dpdd / (d * at.p));
    const double step = std::clamp(second_order_step(gap, d * a, d * gap * b / (2 * at.dpdd)), -1.0, 1.0);
    search.loosen(pass);
    if (std::abs(gap) < pressure_noise || std::abs(step) < search.tolerance * relative_tolerance) return Outcome::found;
    lambda -= step;
  }
  return Outcome::exhausted;
}

/// Where the isotherm rises last on the way to `lambda`: there itself, but for the blends that bend it down before.
double top_of_liquid(const DensitySearch& search, double lambda) {
  constexpr double stride = 0.05;
  const auto falls = [&](double at) { return pressure_slope(search.t, std::exp(-at), search.x).dpdd < 0; };
  if (!falls(lambda)) return lambda;
  const double thinnest = -std::log(search.critical.d);
  while (lambda < thinnest && falls(lambda)) lambda += stride;
  double falling = lambda - stride;
  for (int i = 0; i < 30; ++i) {
    const double middle = (falling + lambda) / 2;
    (falls(middle) ? falling : lambda) = middle;
  }
  return lambda;
}

/// Newton's steps crawl or circle where the isotherm is nearly flat. This way always arrives: from the far end of the
/// branch, the densest liquid or the thinnest vapour, to where the pressure is reached or the branch ends. False when
/// it ends first.
bool follow_branch(const DensitySearch& search, bool liquid, double& d) {
  constexpr int stride_limit = 100, halving_limit = 55;
  const auto slope = [&](double lambda) { return pressure_slope(search.t, std::exp(-lambda), search.x); };
  const auto passed = [&](double lambda) {
    const PressureSlope at = slope(lambda);
    return at.dpdd < 0 || (liquid ? at.p <= search.p : at.p >= search.p);
  };
  ErrorReport ignored;
  const double densest = 1.2 * check_range("EOS", search.t, 0, search.p, search.x, ignored).d_max;
  double before = liquid ? top_of_liquid(search, -std::log(densest)) : search.ideal_gas() + 0.5, behind = before;
  for (int i = 0; i < stride_limit && !passed(behind); ++i) {
    before = behind;
    behind += liquid ? 0.05 : -0.05;
  }
  for (int i = 0; i < halving_limit; ++i) {
    const double middle = (before + behind) / 2;
    (passed(middle) ? behind : before) = middle;
  }
  const PressureSlope end = slope(before);
  const double found = std::exp(-before);
  if (!(std::abs(search.p - end.p) < std::max(1.0e-8 * found * end.dpdd, pressure_noise * search.p))) return false;
  d = found;
  return true;
}

/// Whether a given density can lead to the wanted phase. From a liquid too thin or a vapour too dense the search would
/// end between the phases, from a liquid too dense beyond them, where equations of state have roots of no meaning.
bool leads_to_phase(const DensitySearch& search, bool liquid_like, double d) {
  if (search.t >= search.critical.t) return d < 3 * search.critical.d;
  if (!liquid_like) return d * fluid_state.gas_constant * search.t < 4 * search.p;
  const double saturated = search.estimated_liquid();
  return d > 0.9 * saturated && d < 1.15 * saturated;
}

double estimate_lambda(const DensitySearch& search, bool liquid_like, ErrorReport& report) {
  if (!liquid_like) return search.ideal_gas();
  if (search.t >= search.critical.t) return search.twice_critical();
  double d = search.estimated_liquid();
  d = std::min(d, check_range("EOS", search.t, 0, search.p, search.x, report).d_max);
  for (int i = 0; i < 8 && dp_dd(search.t, d, search.x) <= 0; ++i) d *= 1.1;
  return std::min(-std::log(d), search.twice_critical());
}

void report_exhausted(Int number, std::string_view phase, const DensitySearch& search, double d, ErrorReport& report) {
  std::string message = join({"[TPRHO error ", std::to_string(number), "] ", phase, " iteration has not ",
                              "converged for T =", scientific(search.t), " K, P =", scientific(search.p),
                              " kPa, rho (last guess) = ", scientific(d), " mol/L"});
  if (number == 202) {
    message += ", compositions = ";
    for (int i = 0; i < fluid_state.ncomp; ++i) message += decimal(search.x[std::size_t(i)], 9, 5);
    message.resize(193, ' ');
  }
  report.set(number, message);
}

void find_root(double t, double p, const Composition& x, Int kph, Int start, double& d, ErrorReport& report) {
  report.clear();
  if (p < 1.0e-14 && t > 0) {
    d = p / (fluid_state.gas_constant * t);
    return;
  }
  DensitySearch search{t, p, x, {}};
  CriticalPoint& critical = search.critical;
  ErrorReport critical_report;
  find_critical_point(x, critical, critical_report);
  if (critical_report.number != 0) {
    return report.set(200, join({"[TPRHO error 200] ", critical_report.message()}));
  }

  const bool gas_like = t > critical.t && p < critical.p * (1 + 7 * (t / critical.t - 1));
  const bool beyond_critical = p >= critical.p || t > critical.t;
  if (!gas_like && !beyond_critical && kph <= 0) {
    return report.set(201, "[TPRHO error 201] illegal input to TPRHO (kph <= 0); use TPFLSH instead");
  }
  const bool liquid_like = !gas_like && (beyond_critical || kph == liquid_phase);

  ErrorReport range;
  const bool given = start == 1 && d > 0;
  const bool usable = given && leads_to_phase(search, liquid_like, d);
  search.lambda = usable ? -std::log(d) : estimate_lambda(search, liquid_like, given ? range : report);

  Outcome outcome = Outcome::beyond_liquid;
  if (liquid_like) {
    outcome = search_liquid(search, d);
    if (outcome == Outcome::beyond_liquid) search.lambda = search.ideal_gas();
  }
  const bool as_liquid = outcome != Outcome::beyond_liquid;
  constexpr double densest_liquid = 4;  // in critical densities; what is found above it is no liquid
  if (as_liquid && d > densest_liquid * critical.d) outcome = Outcome::exhausted;
  if (!as_liquid) outcome = search_vapour(search, d);
  // Where the vapour has just ceased to exist its search slips into the liquid.
  if (!as_liquid && t < critical.t && d > critical.d) outcome = Outcome::exhausted;
  if (outcome == Outcome::found || follow_branch(search, as_liquid, d)) return;
  // At the critical temperature itself an equation may still have a trace of two phases.
  if (t >= critical.t && follow_branch(search, !as_liquid, d)) return;
  if (as_liquid) {
    report_exhausted(202, "liquid", search, d, report);
  } else {
    report_exhausted(203, "vapor", search, d, report);
  }
}

}  // namespace

void find_phase_density(double t, double p, const Composition& x, Int kph, Int start, double& d, ErrorReport& report) {
  find_root(t, p, x, kph, start, d, report);
  if (report.number >= 200 || std::isfinite(d)) return;
  const bool liquid = kph == liquid_phase;
  report_exhausted(liquid ? 202 : 203, liquid ? "liquid" : "vapor", {t, p, x, {}}, d, report);
}

}  // namespace reffluid
