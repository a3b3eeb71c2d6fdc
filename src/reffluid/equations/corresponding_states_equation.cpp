/*
 * Takes the residual Helmholtz energy of a component from its reference fluid, evaluated at a
 * shifted state. Setup reads the critical constants and two shape factors into the slot and hands
 * the caller the name and model of the reference fluid. An evaluation turns τ and δ into
 * temperature and density, computes both shape factors, gets the energy of slot -slot at the
 * conformal state and carries its derivatives back by the chain rule. The shape factors use the
 * critical constants of both slots, so the reference fluid has to be set up before the first
 * evaluation.
 */
#include "reffluid/equations/corresponding_states_equation.h"

#include <cmath>

#include "reffluid/equations/benedict_webb_rubin_equation.h"
#include "reffluid/equations/helmholtz_equation.h"

namespace reffluid {
namespace {

/// A shape factor with its derivatives by temperature and density.
struct ShapeFactor {
  double value = 1, dt = 0, dtt = 0, dd = 0, ddd = 0, dtd = 0;
};

/// One shape factor: first and second temperature row are the constant and the logarithmic part that the difference of
/// the acentric factors weighs; all other rows are power terms.
struct ShapeTerms {
  static constexpr Int max_rows = 4;
  struct Row {
    double factor = 0, exponent = 0;
  };
  Int by_temperature = 0, by_density = 0;
  std::array<Row, max_rows> temperature{}, density{};

  bool read(FluidFile& file) {
    for (const auto& [count, rows] : {std::pair(&by_temperature, &temperature), std::pair(&by_density, &density)}) {
      file.read(*count);
      // The count comes from the file and the arrays have a fixed size, so it is checked before a
      // row is stored. A count of 0 is accepted and leaves the rows at 0.
      if (*count < 0 || *count > max_rows) return false;
      for (Int i = 0; i < *count; ++i) file.read((*rows)[std::size_t(i)].factor, (*rows)[std::size_t(i)].exponent);
    }
    return !file.failed();
  }

  /// `weight`·(1 + Δω·(first + second·ln Tr)) and the power terms, with derivatives by the reduced variables.
  ShapeFactor at(double tr, double dr, double weight, double acentric_difference) const {
    ShapeFactor sum;
    const double logarithmic = weight * acentric_difference * temperature[1].factor;
    // Rows 0 and 1 enter whatever `by_temperature` says; if they were not read they are 0 and the
    // sum starts as plain `weight`.
    sum.value = weight * (1 + acentric_difference * temperature[0].factor) + logarithmic * std::log(tr);
    sum.dt = logarithmic / tr;
    sum.dtt = -logarithmic / (tr * tr);
    // The count includes the two rows used above: with 3 temperature rows, only row 2 is a power
    // term.
    for (Int i = 2; i < by_temperature; ++i) {
      add_power(temperature[std::size_t(i)], tr, sum.value, sum.dt, sum.dtt);
    }
    for (Int i = 0; i < by_density; ++i) add_power(density[std::size_t(i)], dr, sum.value, sum.dd, sum.ddd);
    // No term mixes temperature and density, so `dtd` keeps its 0.
    return sum;
  }

  // The derivatives reuse the term, so `pow` is called once: factor 2 and exponent 3 at x = 2 give
  // the term 16, the first derivative 16·3/2 = 24 and the second 16·3·2/4 = 24. x must not be 0.
  static void add_power(const Row& row, double x, double& value, double& first, double& second) {
    const double term = row.factor * std::pow(x, row.exponent);
    value += term;
    first += term * row.exponent / x;
    second += term * row.exponent * (row.exponent - 1) / (x * x);
  }
};

struct EcsEquation {
  double reference_acentric = 0, reference_z_crit = 0, acentric = 0;
  ShapeTerms f, h;
};
Slots<EcsEquation> equation;

/// From derivatives by reduced variables to those by temperature and density, all times `scale`.
ShapeFactor unreduced(ShapeFactor factor, const Fluid& fluid, double scale) {
  factor.value *= scale;
  // Tr is T/Tc, so every derivative by temperature brings in one more 1/Tc; density works alike.
  // `dtd` needs no scaling because it is 0.
  factor.dt *= scale / fluid.t_crit;
  factor.dtt *= scale / (fluid.t_crit * fluid.t_crit);
  factor.dd *= scale / fluid.d_crit;
  factor.ddd *= scale / (fluid.d_crit * fluid.d_crit);
  return factor;
}

/// For the temperature of the reference fluid: T0 = T/f.
ShapeFactor temperature_shape_factor(int slot, double t, double d) {  // FJ
  const EcsEquation& of = equation[slot];
  const Fluid& fluid = fluid_state.fluid[slot];
  const ShapeFactor theta = of.f.at(t / fluid.t_crit, d / fluid.d_crit, 1, of.acentric - of.reference_acentric);
  return unreduced(theta, fluid, fluid.t_crit / fluid_state.fluid[-slot].t_crit);
}

/// For its density: D0 = D·h.
ShapeFactor density_shape_factor(int slot, double t, double d) {  // HJ
  const EcsEquation& of = equation[slot];
  const Fluid& fluid = fluid_state.fluid[slot];
  const ShapeFactor phi = of.h.at(t / fluid.t_crit, d / fluid.d_crit, of.reference_z_crit / fluid.z_crit,
                                  of.acentric - of.reference_acentric);
  return unreduced(phi, fluid, fluid_state.fluid[-slot].d_crit / fluid.d_crit);
}

}  // namespace

void set_up_ecs_equation(FluidFile& file, int slot, const CasNumber& cas_no, ReferenceFluid& reference,
                         ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETECS", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  EcsEquation loaded;
  file.read_limits(fluid.eos_limits);
  fluid.cp0_model = file.read_text<3>();
  const Text<80> name = file.read_text<80>();
  reference.fluid_file = name.str();
  reference.eos_model = file.read_text<3>();
  file.read(loaded.reference_acentric);
  file.read(loaded.reference_z_crit);
  file.read(loaded.acentric);
  file.read(fluid.t_crit);
  file.read(fluid.p_crit);
  file.read(fluid.d_crit);
  // With kPa, mol/L and J/(mol K) no conversion factor is needed: 4000 / (8.314·400·5) is about
  // 0.24. The gas constant is the one that `fluid_state` holds at this moment.
  fluid.z_crit = fluid.p_crit / (fluid_state.gas_constant * fluid.t_crit * fluid.d_crit);
  if (!loaded.f.read(file) || !loaded.h.read(file)) {
    // The fluid's own fields are already overwritten at this point, hence the mark "NUL";
    // `equation[slot]` still has its former content.
    fluid.eos_model = "NUL";
    return refuse_section("SETECS", 101, report);
  }
  equation[slot] = loaded;
}

HelmholtzDerivatives ecs_residual_energy(int slot, double tau, double delta) {
  if (delta <= ideal_gas_delta) return {};
  const Fluid& fluid = fluid_state.fluid[slot];
  // τ and δ are reduced by the component's own critical point, not by that of the reference fluid.
  const double t = fluid.t_crit / tau, d = delta * fluid.d_crit;
  const ShapeFactor f = temperature_shape_factor(slot, t, d), h = density_shape_factor(slot, t, d);

  const bool bwr = is(fluid_state.fluid[-slot].eos_model, "BWR");
  if (!bwr && !is(fluid_state.fluid[-slot].eos_model, "FEQ")) return unknown_equation;
  const CriticalPoint critical = bwr ? bwr_critical_point(-slot) : CriticalPoint();
  const ReducingPoint reducing = bwr ? ReducingPoint{critical.t, critical.d} : helmholtz_reducing_point(-slot);
  const double t0 = reducing.t, d0 = reducing.d;
  // τ0 is t0/T0 with T0 = T/f: for T = 300, f = 1.2 and t0 = 375, T0 is 250 and τ0 is 1.5.
  const double tau0 = t0 * f.value / t, delta0 = d * h.value / d0;
  const HelmholtzDerivatives a =
      bwr ? bwr_residual_energy(-slot, tau0, delta0) : helmholtz_residual_energy(-slot, tau0, delta0);

  // The conformal variables u = τ0 and v = δ0 by temperature and density.
  const double slack = f.value - t * f.dt;
  const double ut = -t0 * slack / (t * t), ud = t0 * f.dd / t;
  const double utt = t0 * f.dtt / t + 2 * t0 * slack / (t * t * t), udd = t0 * f.ddd / t;
  const double utd = -t0 * (f.dd - t * f.dtd) / (t * t);
  const double vt = d * h.dt / d0, vd = (h.value + d * h.dd) / d0;
  const double vtt = d * h.dtt / d0, vdd = (2 * h.dd + d * h.ddd) / d0, vtd = (h.dt + d * h.dtd) / d0;

  // T = Tc/τ, hence dT/dτ = -Tc/τ² = -T²/Tc.
  const double t_by_tau = -t * t / fluid.t_crit;
  const double by_t = a.d10 * ut + a.d01 * vt;
  HelmholtzDerivatives of;
  of.d00 = a.d00;
  of.d01 = fluid.d_crit * (a.d10 * ud + a.d01 * vd);
  of.d02 = fluid.d_crit * fluid.d_crit *
           (a.d20 * ud * ud + 2 * a.d11 * ud * vd + a.d02 * vd * vd + a.d10 * udd + a.d01 * vdd);
  of.d10 = t_by_tau * by_t;
  of.d11 = t_by_tau * fluid.d_crit *
           ((a.d20 * ut + a.d11 * vt) * ud + a.d10 * utd + (a.d11 * ut + a.d02 * vt) * vd + a.d01 * vtd);
  // The last summand comes from the curvature of T(τ): d²T/dτ² = 2T³/Tc² multiplies the first
  // derivative by temperature.
  of.d20 = t_by_tau * t_by_tau * (a.d20 * ut * ut + 2 * a.d11 * ut * vt + a.d02 * vt * vt + a.d10 * utt + a.d01 * vtt) +
           2 * t * t * t / (fluid.t_crit * fluid.t_crit) * by_t;
  return of;
}

CriticalPoint ecs_critical_point(int slot) {
  const Fluid& fluid = fluid_state.fluid[slot];
  return {fluid.t_crit, fluid.p_crit, fluid.d_crit};
}

}  // namespace reffluid
