#include "ruroduru/fits.h"

#include <cmath>
#include <stdexcept>

#include "blend_fit/least_squares.h"
#include "kestofluids/ruroduru_equation.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/units.h"

using namespace kestofluids;

namespace {

using Numbers = std::vector<double>;

/// Every fit here is linear in its unknowns.
class LinearFit {
 public:
  explicit LinearFit(std::size_t unknowns) : problem_(int(unknowns)) {}

  void add(const Numbers& factors, double value, double weight) {
    std::vector<LeastSquares::Entry> entries;
    for (const double factor : factors) entries.emplace_back(int(entries.size()), factor);
    problem_.add_row(entries, value, weight);
  }

  Numbers solve() {
    const Numbers solution = problem_.solve();
    for (const double value : solution)
      if (!std::isfinite(value)) throw std::runtime_error("a fit has no solution");
    return solution;
  }

  template <class Place>
  void solve_into(Place first) {
    std::ranges::copy(solve(), first);
  }

 private:
  LeastSquares problem_;
};

Numbers even_steps(double from, double to, int count) {
  Numbers steps;
  for (int i = 0; i < count; ++i) steps.push_back(from + (to - from) * i / (count - 1));
  return steps;
}

Numbers powers(double x, int degree) {
  Numbers all{1};
  while (int(all.size()) <= degree) all.push_back(all.back() * x);
  return all;
}

Numbers saturation_points(const SourceFluid& fluid, double highest_share_of_critical = 1) {
  Numbers points = even_steps(fluid.lowest, 0.98 * fluid.Tc, 40);
  std::erase_if(points, [&](double T) { return T > highest_share_of_critical * fluid.Tc; });
  return points;
}

/// The curve that lies this share of the way from the bubble to the dew pressure.
PressureCurve fit_pressure_curve(const SourceFluid& fluid, double dew_share) {
  LinearFit fit(5);
  for (const double T : saturation_points(fluid))
    fit.add({1, 1 / T, std::log(T), T, T * T},
            std::lerp(std::log(fluid.bubble_pressure(T)), std::log(fluid.dew_pressure(T)), dew_share), 1);
  PressureCurve curve{};
  fit.solve_into(curve.begin());
  return curve;
}

void fit_liquid(const SourceFluid& fluid, RurodUruCoefficients& c) {
  LinearFit density(5);
  for (const double T : saturation_points(fluid)) {
    const double value = fluid.liquid_density(T);
    density.add(powers(std::cbrt(1 - T / fluid.Tc), 4), value, 1 / value);
  }
  density.solve_into(c.DL.begin());

  c.sigma_n = 1.26f;  // the critical exponent of the surface tension
  LinearFit tension(2);
  for (const double T : saturation_points(fluid, 0.9)) {
    const double x = 1 - T / fluid.Tc, value = fluid.surface_tension(T);
    tension.add({std::pow(x, c.sigma_n), std::pow(x, c.sigma_n) * x}, value, 1 / value);
  }
  const Numbers found = tension.solve();
  c.sigma0 = Real(found[0]);
  c.sigma_c1 = Real(found[1] / found[0]);
}

double hottest_gas(const SourceFluid& fluid) {
  return fluid.Tc + 150;
}

double middle_of_gas(const SourceFluid& fluid) {
  return (fluid.lowest + hottest_gas(fluid)) / 2;
}

void fit_ideal_gas(const SourceFluid& fluid, RurodUruCoefficients& c) {
  const Numbers points = even_steps(fluid.lowest, hottest_gas(fluid), 30);
  LinearFit cubic(4), line(2);
  double mean = 0;
  for (const double T : points) {
    const double cv = fluid.ideal_cv(T);
    cubic.add(powers(T, 3), cv, 1 / cv);
    line.add(powers(T, 1), cv, 1);
    mean += cv / double(points.size());
  }
  cubic.solve_into(c.CV0.begin() + 1);
  c.cv_b = Real(std::max(line.solve()[1], 0.01));  // the start values divide by it
  c.cv_a = Real(mean - c.cv_b * middle_of_gas(fluid));
  c.cvs = Real(mean);
}

struct GasSample {
  SourceFluid::Gas gas;
  double weight;
};

/// The vapour that compressors meet, and with less weight the dense gas, which keeps the equation sound up there.
std::vector<GasSample> gas_samples(const SourceFluid& fluid) {
  std::vector<GasSample> samples;
  for (const double T : saturation_points(fluid, 0.96)) {
    const double p = fluid.dew_pressure(T);
    for (const double superheat : {0, 5, 10, 20, 40, 70, 100, 150})
      samples.push_back({fluid.gas_at_pressure(T + superheat, p), 1});
  }
  for (const double temperature : {1.05, 1.1, 1.2, 1.35, 1.5})
    for (const double density : {0.3, 0.5, 0.7, 0.9, 1.1})
      samples.push_back({fluid.gas_at_volume(temperature * fluid.Tc, fluid.vc / density), 0.1});
  return samples;
}

/// The coefficients that the equation is linear in. The last of Benedict-Webb-Rubin stands for a·alpha.
std::vector<Real*> unknowns_of(Group group, RurodUruCoefficients& c) {
  auto& w = c.BWR;
  if (group == Group::hydrocarbon) return {&w.B0, &w.A0, &w.C0, &w.b, &w.a, &w.c, &w.alpha};
  std::vector<Real*> unknowns;
  for (std::size_t i = 1; i <= 4; ++i) unknowns.insert(unknowns.end(), {&c.A[i], &c.B[i], &c.C[i]});
  return unknowns;
}

/// What one unit of an unknown adds to the pressure and the energy of the gas; all of them are 0 in `c`.
EquationTerms share_of(std::size_t unknown, Group group, RurodUruCoefficients c, const SourceFluid::Gas& gas) {
  Real* const value = unknowns_of(group, c)[unknown];
  if (value == &c.BWR.alpha) c.BWR.a = 1;
  const EquationTerms without = equation_terms(c, group, gas.v, gas.T);
  constexpr Real large = 1 << 20;  // so that the difference does not drown in the ideal gas's pressure
  *value = large;
  const EquationTerms with = equation_terms(c, group, gas.v, gas.T);
  return {.p = (with.p - without.p) / large, .u = (with.u - without.u) / large};
}

void fit_equation(const SourceFluid& fluid, Group group, RurodUruCoefficients& c) {
  c.b = Real(0.2 * fluid.vc);
  c.k = 5.475f;  // Martin and Hou's value for all fluids
  c.gamma = Real(0.5 * fluid.vc * fluid.vc);
  const std::vector<Real*> unknowns = unknowns_of(group, c);
  LinearFit fit(unknowns.size());
  for (const auto& [gas, weight] : gas_samples(fluid)) {
    Numbers pressure, energy;
    for (std::size_t i = 0; i < unknowns.size(); ++i) {
      const EquationTerms share = share_of(i, group, c, gas);
      pressure.push_back(share.p);
      energy.push_back(share.u);
    }
    fit.add(pressure, gas.p - equation_terms(c, group, gas.v, gas.T).p, weight / gas.p);
    fit.add(energy, gas.departure, 0.5 * weight / (fluid.R * gas.T));
  }
  const Numbers found = fit.solve();
  for (std::size_t i = 0; i < unknowns.size(); ++i) *unknowns[i] = Real(found[i]);
  if (group == Group::hydrocarbon) c.BWR.alpha /= c.BWR.a;
}

/// The saturated liquid has no enthalpy and no entropy at -40 °C, or where the fits don't reach that, at its normal
/// boiling point. The vapour's are then positive, which the library's test for superheat relies on.
void set_zero_point(const SourceFluid& fluid) {
  constexpr double minus_forty = -40, one_atmosphere = 14.696;  // °F, psia
  const bool reached = kelvin(minus_forty) >= fluid.lowest && kelvin(minus_forty) <= 0.93 * fluid.Tc;
  const Saturation phases = saturation_at(reached ? minus_forty : bubble_temperature(one_atmosphere));
  loaded.h0 = Real(-phases.hf / energy_to_us);
  loaded.s0 = Real(-phases.sf / entropy_to_us);
}

/// The models of the start values meet the equation in a thin gas of middle temperature.
void set_start_offsets(const SourceFluid& fluid) {
  const double T = middle_of_gas(fluid), R = loaded.R;
  const GasPoint gas = gas_point(1e4 * volume_to_us, fahrenheit(T));
  loaded.h1 = loaded.h2 = Real(gas.h * energy_to_si - (R + loaded.cv_a) * T - loaded.cv_b * T * T / 2);
  loaded.s1 = Real(gas.s * entropy_to_si - (R + loaded.cvs) * std::log(T) + R * std::log(gas.p * pressure_to_si));
}

}  // namespace

RurodUruCoefficients fit_coefficients(const SourceFluid& fluid, Group group) {
  loaded = {};
  loaded.group = group;
  loaded.R = Real(fluid.R);
  loaded.M = Real(fluid.M);
  loaded.Tc = Real(fluid.Tc);
  loaded.Pc = Real(fluid.Pc);
  loaded.vc = Real(fluid.vc);
  if (group == Group::blend) {
    loaded.VPbub = fit_pressure_curve(fluid, 0);
    loaded.VPdew = fit_pressure_curve(fluid, 1);
  } else {
    loaded.VP = fit_pressure_curve(fluid, 0.5);
  }
  fit_liquid(fluid, loaded);
  fit_ideal_gas(fluid, loaded);
  fit_equation(fluid, group, loaded);
  set_zero_point(fluid);
  set_start_offsets(fluid);
  return loaded;
}

void fit_transport(const SourceFluid& fluid, transport::Property property, int degree,
                   TransportCorrelation& correlation) {
  using Form = TransportCorrelation::Form;
  const bool dilute = property == transport::gas_viscosity || property == transport::gas_conductivity;
  LinearFit fit(std::size_t(degree + 1));
  for (const double T :
       even_steps(std::max(fluid.lowest, 0.55 * fluid.Tc), dilute ? fluid.Tc + 100 : 0.9 * fluid.Tc, 25)) {
    const Numbers factors = powers(correlation.variable(T), degree);
    const double y = fluid.transport(property, T);
    if (correlation.form == Form::exponential)
      fit.add(factors, std::log(y), 1);
    else if (correlation.form == Form::root)
      fit.add(factors, std::sqrt(T) / y, y / std::sqrt(T));
    else
      fit.add(factors, y - correlation.q / T, 1 / y);
  }
  fit.solve_into(correlation.c.begin());
}
