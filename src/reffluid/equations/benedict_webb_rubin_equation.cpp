#include "reffluid/equations/benedict_webb_rubin_equation.h"

#include <cmath>

#include "reffluid/equations/equation_section.h"

namespace reffluid {
namespace {

// p = Σ a_n ρ^n (n = 1..9) + exp(-(ρ/ρ_γ)²) Σ a_n ρ^(2n-17) (n = 10..15), in bar. Each a_n but the first, R T, is a sum
// of coefficients times powers of the temperature.
constexpr std::size_t coefficients = 32, functions = 16;  // a_0 is not used

enum Power : std::size_t { t_1, sqrt_t, t_0, t_m1, t_m2, t_m3, t_m4 };
constexpr double exponent[] = {1, 0.5, 0, -1, -2, -3, -4};

struct Place {
  std::size_t function;
  Power power;
};
constexpr Place place[coefficients] = {
    {2, t_1},   {2, sqrt_t}, {2, t_0},   {2, t_m1},  {2, t_m2},  {3, t_1},   {3, t_0},   {3, t_m1},
    {3, t_m2},  {4, t_1},    {4, t_0},   {4, t_m1},  {5, t_0},   {6, t_m1},  {6, t_m2},  {7, t_m1},
    {8, t_m1},  {8, t_m2},   {9, t_m2},  {10, t_m2}, {10, t_m3}, {11, t_m2}, {11, t_m4}, {12, t_m2},
    {12, t_m3}, {13, t_m2},  {13, t_m4}, {14, t_m2}, {14, t_m3}, {15, t_m2}, {15, t_m3}, {15, t_m4},
};

constexpr double kpa_per_bar = 100;  // also J per L bar

/// The residual part of pressure (kPa) and Helmholtz energy (J/mol) at one state with their derivatives.
struct BwrState {
  double p = 0, dpdt = 0, dpdd = 0, d2pdd2 = 0;  // PBWR, DPTBWR, DPDBWR, D2PBWR
  double a = 0, dadt = 0, d2adt2 = 0;            // ABWR, DABWR, D2ABWR
};

/// The temperature functions with their derivatives by T.
struct TemperatureFunctions {
  std::array<double, functions> a{}, slope{}, curvature{};
};

struct BwrEquation {
  double gas_constant = 0;     // L bar/(mol K)
  double damping_density = 1;  // ρ_γ
  std::array<double, coefficients> b{};
  CriticalPoint critical;

  // The last state; a call at exactly this one, or at this temperature, is spared what is known.
  double t = no_state, d = no_state;
  TemperatureFunctions at_t;
  BwrState residual;

  void take_temperature(double new_t);
  const BwrState& residual_at(double new_t, double new_d);
};
Slots<BwrEquation> equation;

void BwrEquation::take_temperature(double new_t) {
  const double x = 1 / new_t;
  const double power[] = {new_t, std::sqrt(new_t), 1, x, x * x, x * x * x, x * x * x * x};
  at_t = {};
  for (std::size_t k = 0; k < coefficients; ++k) {
    const auto [n, p] = place[k];
    const double value = b[k] * power[p], slope = value * exponent[p] * x;
    at_t.a[n] += value;
    at_t.slope[n] += slope;
    at_t.curvature[n] += slope * (exponent[p] - 1) * x;
  }
  t = new_t;
  d = no_state;
}

/// Everything without its ideal-gas part a_1 ρ.
const BwrState& BwrEquation::residual_at(double new_t, double new_d) {
  if (new_t != t) take_temperature(new_t);
  if (new_d == d) return residual;
  const double rho = d = new_d;

  BwrState sum;
  double power = 1;  // ρ^(n-2)
  for (std::size_t n = 2; n <= 9; ++n) {
    const double order = double(n), a = at_t.a[n];
    sum.p += a * power * rho * rho;
    sum.dpdt += at_t.slope[n] * power * rho * rho;
    sum.dpdd += order * a * power * rho;
    sum.d2pdd2 += order * (order - 1) * a * power;
    const double integral = power * rho / (order - 1);
    sum.a += a * integral;
    sum.dadt += at_t.slope[n] * integral;
    sum.d2adt2 += at_t.curvature[n] * integral;
    power *= rho;
  }

  const double square = damping_density * damping_density, w = rho * rho / square;
  const double damping = std::exp(-w);
  power = rho;  // ρ^(2n-19)
  // Integral of the damped term, (n-10)! - exp(-w) Σ (n-10)!/j! w^j over 2 γ^(n-9), from one n to the next.
  double factorial = 1, series = 1, w_power = 1, scale = square / 2;
  for (std::size_t n = 10; n <= 15; ++n) {
    const double order = double(n), a = at_t.a[n] * damping;
    sum.p += a * power * rho * rho;
    sum.dpdt += at_t.slope[n] * damping * power * rho * rho;
    sum.dpdd += a * power * rho * (2 * order - 17 - 2 * w);
    sum.d2pdd2 += 2 * a * power * (2 * w * w + 33 * w - 4 * order * w + 2 * order * order - 35 * order + 153);
    if (n > 10) {
      const double m = order - 10;
      w_power *= w;
      series = m * series + w_power;
      factorial *= m;
      scale *= square;
    }
    const double integral = scale * (n == 10 ? -std::expm1(-w) : factorial - damping * series);
    sum.a += at_t.a[n] * integral;
    sum.dadt += at_t.slope[n] * integral;
    sum.d2adt2 += at_t.curvature[n] * integral;
    power *= rho * rho;
  }
  for (double* value : {&sum.p, &sum.dpdt, &sum.dpdd, &sum.d2pdd2, &sum.a, &sum.dadt, &sum.d2adt2}) {
    *value *= kpa_per_bar;
  }
  return residual = sum;
}

}  // namespace

void set_up_bwr_equation(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  report.clear();
  if (file.unit() < 1) return set_up_compiled_equation("BWR", set_up_bwr_equation, slot, cas_no, report);

  Fluid& fluid = fluid_state.fluid[slot];
  BwrEquation loaded;
  Int terms, columns;
  loaded.critical = read_equation_head(file, fluid).critical;  // by which this equation reduces, too
  file.read(loaded.damping_density);
  file.read(loaded.gas_constant);
  file.read(terms, columns);
  file.read_all(loaded.b);
  if (file.failed()) {
    fluid.eos_model = "NUL";
    return refuse_section("SETBWR", 1, report);
  }

  equation[slot] = loaded;
  const double gas_constant = kpa_per_bar * loaded.gas_constant;
  take_critical_point(loaded.critical, gas_constant, fluid);
  if (fluid_state.ncomp == 1 && slot == 1) fluid_state.gas_constant = gas_constant;
}

HelmholtzDerivatives bwr_residual_energy(int slot, double tau, double delta) {
  if (delta <= ideal_gas_delta) return {};
  const CriticalPoint& critical = equation[slot].critical;
  const double t = critical.t / tau, d = critical.d * delta;
  const BwrState& s = equation[slot].residual_at(t, d);
  // By the equation's own gas constant: the reduced energy must not depend on the system that the fluid is part of.
  const double r = kpa_per_bar * equation[slot].gas_constant, rt = r * t;
  HelmholtzDerivatives of;
  of.d00 = s.a / rt;
  of.d01 = s.p / (d * rt * delta);
  of.d02 = (s.dpdd - 2 * s.p / d) / (rt * delta * delta);
  of.d03 = (d * s.d2pdd2 - 4 * s.dpdd + 6 * s.p / d) / (rt * delta * delta * delta);
  of.d10 = (s.a / t - s.dadt) / (r * tau);
  of.d11 = (s.p / t - s.dpdt) / (r * delta * d * tau);
  of.d20 = t * s.d2adt2 / (r * tau * tau);
  return of;
}

CriticalPoint bwr_critical_point(int slot) {
  return equation[slot].critical;
}

}  // namespace reffluid
