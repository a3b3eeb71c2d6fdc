#pragma once
#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Properties of one homogeneous phase at given temperature, density and composition. Nobody checks the range here.

namespace reffluid {

double phase_pressure(double t, double d, const Composition& x);
constexpr auto PRESS = phase_pressure;
double dp_dd(double t, double d, const Composition& x);  // ∂p/∂D at constant T
constexpr auto DPDD = dp_dd;
double slot_dp_dd(int slot, double t, double d);  // the same of one slot alone; 0 for a slot out of range
constexpr auto DPDDK = slot_dp_dd;
double d2p_dd2(double t, double d, const Composition& x);  // ∂²p/∂D²
constexpr auto DPDD2 = d2p_dd2;
double dp_dt(double t, double d, const Composition& x);  // ∂p/∂T at constant D
constexpr auto DPDT6 = dp_dt;
double dd_dp(double t, double d, const Composition& x);  // ∂D/∂p at constant T
constexpr auto DDDP = dd_dp;
double dd_dt(double t, double d, const Composition& x);  // ∂D/∂T at constant p
constexpr auto DDDT = dd_dt;
double phase_enthalpy(double t, double d, const Composition& x);
constexpr auto ENTHAL = phase_enthalpy;
double phase_entropy(double t, double d, const Composition& x);
constexpr auto ENTRO = phase_entropy;

/// Pressure with its first two derivatives by density, from one evaluation: what density solvers iterate on.
struct PressureSlope {
  double p = 0, dpdd = 0, d2pdd2 = 0;
};
PressureSlope pressure_slope(double t, double d, const Composition& x);

struct HeatCapacities {
  double cv = 0, cp = 0;
};
HeatCapacities heat_capacities(double t, double d, const Composition& x);
constexpr auto CVCP = heat_capacities;
HeatCapacities slot_heat_capacities(int slot, double t, double d);
constexpr auto CVCPK = slot_heat_capacities;

/// Helmholtz and Gibbs energy: `residual_free_energies` the residual ones (its Gibbs energy keeps the term RT ln D),
/// `free_energies` the whole ones.
struct FreeEnergies {
  double a = 0, g = 0;
};
FreeEnergies residual_free_energies(double t, double d, const Composition& x);
constexpr auto GIBBS = residual_free_energies;
FreeEnergies free_energies(double t, double d, const Composition& x);
constexpr auto AG = free_energies;

/// Pressure, internal energy, enthalpy, entropy, heat capacities, speed of sound (m/s, 0 where the state is unstable),
/// Joule-Thomson coefficient (K/kPa).
struct ThermalState {
  double p = 0, e = 0, h = 0, s = 0, cv = 0, cp = 0, w = 0, hjt = 0;
};
ThermalState thermal_state(double t, double d, const Composition& x);
constexpr auto THERM = thermal_state;

struct FullThermalState : ThermalState {
  double z = 0, a = 0, g = 0;
  double xkappa = 0, beta = 0;  // isothermal compressibility (1/kPa), volume expansivity (1/K)
  double dpdd = 0, d2pdd2 = 0, dpdt = 0, dddt = 0, dddp = 0;
  std::array<double, 4> reserved{};  // always not_calculated
};
FullThermalState full_thermal_state(double t, double d, const Composition& x);
constexpr auto THERM2 = full_thermal_state;

/// Critical point; an estimate for a mixture. `critical` keeps its values when the system has no known model (error 1).
void find_critical_point(const Composition& x, CriticalPoint& critical, ErrorReport& report);
constexpr auto CRITP = find_critical_point;

}  // namespace reffluid
