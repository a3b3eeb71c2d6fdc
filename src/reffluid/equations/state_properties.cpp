/*
 * Derives the properties of one phase from the derivatives of the Helmholtz energy. `residual` and
 * `slot_residual` reduce temperature and density, call the equation of state and form the
 * combinations kept in `Residual`. `full_thermal_state` joins these with the ideal-gas part and
 * the reference offsets; the smaller functions either pick from its result or stop at the residual
 * part. The gas constant, offsets and models come from the shared `fluid_state`, so a fluid system
 * has to be loaded first.
 */
#include "reffluid/equations/state_properties.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/benedict_webb_rubin_equation.h"
#include "reffluid/equations/corresponding_states_equation.h"
#include "reffluid/equations/helmholtz_equation.h"
#include "reffluid/equations/mixture_equation.h"
#include "reffluid/equations/model_dispatch.h"

namespace reffluid {
namespace {

constexpr double thinnest = 1e-20;  // mol/L, stands for zero where the logarithm of the density is taken
constexpr double undefined_when_thin = -9999960.0;

/// The residual part of a state in the combinations that all properties are made of.
struct Residual {
  double rt, tau, delta, d_red;
  HelmholtzDerivatives ar;
  double z;        // p/(D R T)
  double slope;    // ∂p/∂D at constant T, by R T
  double heating;  // ∂p/∂T at constant D, by R D

  Residual(const ReducingPoint& reducing, double t, double d)
      : rt(fluid_state.gas_constant * t), tau(reducing.t / t), delta(d / reducing.d), d_red(reducing.d) {}

  // Has to run before `z`, `slope` or `heating` is read: the constructor sets just what the
  // equation needs as input. At zero density all three become 1, the ideal gas.
  void take(const HelmholtzDerivatives& derivatives) {
    ar = derivatives;
    z = 1 + delta * ar.d01;
    slope = 1 + delta * (2 * ar.d01 + delta * ar.d02);
    heating = z - delta * tau * ar.d11;
  }
  // The derivative of `slope` by the reduced density; dividing by `d_red` turns it into one by
  // density.
  double curvature() const { return rt / d_red * (2 * ar.d01 + delta * (4 * ar.d02 + delta * ar.d03)); }  // ∂²p/∂D²
};

Residual residual(double t, double d, const Composition& x) {
  Residual state(reducing_point(x), t, d);
  state.take(residual_energy(state.tau, state.delta, x));
  return state;
}

Residual slot_residual(int slot, double t, double d) {
  Residual state(slot_reducing_point(slot), t, d);
  state.take(slot_residual_energy(slot, state.tau, state.delta));
  return state;
}

HeatCapacities heat_capacities(const Residual& state, const IdealGasDerivatives& ideal) {
  const double r = fluid_state.gas_constant;
  // The ideal part already contains tau², the residual `d20` doesn't, hence the factor on one of
  // them.
  const double cv = -r * (ideal.d2 + state.tau * state.tau * state.ar.d20);
  // For an ideal gas `heating` and `slope` are 1 and cp is cv + R. Where `slope` approaches 0, at
  // the limit of stability, cp grows without bound.
  return {cv, cv + r * state.heating * state.heating / state.slope};
}

/// What the reference state takes off enthalpy and entropy.
struct ReferenceOffsets {
  double h = 0, s = 0;
};
ReferenceOffsets reference_offsets(const Composition& x) {
  // A single component takes its offsets whole, without looking at `x`.
  if (fluid_state.ncomp == 1) return {fluid_state.fluid[1].h_ref, fluid_state.fluid[1].s_ref};
  ReferenceOffsets sum;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    sum.h += x[std::size_t(i - 1)] * fluid_state.fluid[i].h_ref;
    sum.s += x[std::size_t(i - 1)] * fluid_state.fluid[i].s_ref;
  }
  return sum;
}

}  // namespace

double phase_pressure(double t, double d, const Composition& x) {
  const Residual state = residual(t, d, x);
  return state.rt * d * state.z;
}

PressureSlope pressure_slope(double t, double d, const Composition& x) {
  const Residual state = residual(t, d, x);
  return {state.rt * d * state.z, state.rt * state.slope, state.curvature()};
}

double dp_dd(double t, double d, const Composition& x) {
  return pressure_slope(t, d, x).dpdd;
}
double d2p_dd2(double t, double d, const Composition& x) {
  return pressure_slope(t, d, x).d2pdd2;
}
double dd_dp(double t, double d, const Composition& x) {
  // Infinite where the pressure curve is flat, since nothing guards the division.
  return 1 / dp_dd(t, d, x);
}

double slot_dp_dd(int slot, double t, double d) {
  if (!Slots<Fluid>::valid(slot)) return 0;
  const Residual state = slot_residual(slot, t, d);
  return state.rt * state.slope;
}

double dp_dt(double t, double d, const Composition& x) {
  return fluid_state.gas_constant * d * residual(t, d, x).heating;
}

double dd_dt(double t, double d, const Composition& x) {
  const Residual state = residual(t, d, x);
  // The quotient of ∂p/∂T and ∂p/∂D with the sign turned; R cancels and T remains. An ideal gas
  // gives -D/T.
  return -d * state.heating / (t * state.slope);
}

double phase_enthalpy(double t, double d, const Composition& x) {
  return thermal_state(t, d, x).h;
}
double phase_entropy(double t, double d, const Composition& x) {
  return thermal_state(t, d, x).s;
}

HeatCapacities heat_capacities(double t, double d, const Composition& x) {
  // The ideal-gas part takes the logarithm of density. At zero density it gets `thinnest`, while
  // the residual part can work with the true zero.
  return heat_capacities(residual(t, d, x), ideal_gas_energy(t, std::max(d, thinnest), x));
}

HeatCapacities slot_heat_capacities(int slot, double t, double d) {
  if (!Slots<Fluid>::valid(slot)) return {};
  return heat_capacities(slot_residual(slot, t, d), slot_ideal_gas_energy(slot, t, std::max(d, thinnest)));
}

FreeEnergies residual_free_energies(double t, double d, const Composition& x) {
  const Residual state = residual(t, d, x);
  const double a = state.rt * state.ar.d00;
  // The residual Gibbs energy proper would add RT (z - 1); RT ln D comes on top. For zero density
  // the logarithm stays finite, about -46.
  return {a, a + state.rt * (state.z + std::log(std::max(d, thinnest)) - 1)};
}

FreeEnergies free_energies(double t, double d, const Composition& x) {
  const FullThermalState state = full_thermal_state(t, d, x);
  return {state.a, state.g};
}

ThermalState thermal_state(double t, double d, const Composition& x) {
  // The conversion copies the base part; the additional fields are calculated all the same.
  return full_thermal_state(t, d, x);
}

FullThermalState full_thermal_state(double t, double d, const Composition& x) {
  const Residual state = residual(t, d, x);
  const IdealGasDerivatives ideal = ideal_gas_energy(t, std::max(d, thinnest), x);
  const ReferenceOffsets offsets = reference_offsets(x);
  const double r = fluid_state.gas_constant, rt = state.rt;
  const auto [cv, cp] = heat_capacities(state, ideal);
  // Energy and Helmholtz energy by RT; their difference is the entropy by R. `ideal.d1` already
  // contains tau, `ar.d10` doesn't.
  const double energy = ideal.d1 + state.tau * state.ar.d10, helmholtz = ideal.d0 + state.ar.d00;

  FullThermalState of;
  of.p = rt * d * state.z;
  of.e = rt * energy - offsets.h;
  // RT z stands for p/D, which avoids a division by zero density.
  of.h = of.e + rt * state.z;
  of.s = r * (energy - helmholtz) - offsets.s;
  of.cv = cv;
  of.cp = cp;
  const double w2 = state.slope * rt * cp / cv;  // times the molar mass
  // The factor 1000 turns a molar mass in g/mol into kg/mol: 3000 J/mol at 30 g/mol gives the root
  // of 100000, about 316 m/s. A negative value or one that is no number yields 0.
  of.w = w2 > 0 ? std::sqrt(1000 * w2 / mixture_molar_mass(x)) : 0;

  of.z = state.z;
  // Equals e - T s with both offsets included, so the enthalpy offset is subtracted and T times
  // the entropy offset added.
  of.a = rt * helmholtz - offsets.h + t * offsets.s;
  of.g = of.a + rt * state.z;
  of.dpdd = rt * state.slope;
  of.d2pdd2 = state.curvature();
  of.dpdt = r * d * state.heating;
  of.dddp = 1 / of.dpdd;
  of.dddt = -d * state.heating / (t * state.slope);
  of.reserved.fill(not_calculated);
  if (std::abs(d) > 1e-10) {
    // The density has been cancelled from numerator and denominator. In the thin branch below this
    // coefficient keeps its initial 0.
    of.hjt = -(state.ar.d01 + state.delta * state.ar.d02 + state.tau * state.ar.d11) / (state.d_red * cp * state.slope);
    of.xkappa = of.dddp / d;
    of.beta = -of.dddt / d;
  } else {
    of.xkappa = undefined_when_thin;
    // The limit for an ideal gas, where D falls as 1/T.
    of.beta = 1 / t;
    if (is(fluid_state.eos_mix_model, "BWR")) of.g = undefined_when_thin;  // outside hosts know it so
  }
  return of;
}

void find_critical_point(const Composition& x, CriticalPoint& critical, ErrorReport& report) {
  report.clear();
  const ModelCode& model = fluid_state.eos_mix_model;
  // The models of single fluids read slot 1; the composition counts for "HMX" alone.
  if (is(model, "FEQ")) {
    critical = helmholtz_critical_point(1);
  } else if (is(model, "BWR")) {
    critical = bwr_critical_point(1);
  } else if (is(model, "ECS")) {
    critical = ecs_critical_point(1);
  } else if (is(model, "HMX")) {
    estimate_critical_point(x, critical, report);
  } else {
    report.set(1, " CRITP--ERROR--specified model not found");
  }
  // The sum is finite only if each term is, so one test covers all three. An earlier finding of
  // the estimate keeps its own number and text.
  if (report.number == 0 && !std::isfinite(critical.t + critical.p + critical.d)) {
    report.set(1, " CRITP--ERROR--no critical point for this composition");
  }
}

}  // namespace reffluid
