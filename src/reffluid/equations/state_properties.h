#pragma once
#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Properties of one homogeneous phase at given temperature, density and composition. Nobody checks the range here.

namespace reffluid {

double PRESS(double t, double d, const Composition& x);
double DPDD(double t, double d, const Composition& x);   // ∂p/∂D at constant T
double DPDDK(int slot, double t, double d);              // the same of one slot alone; 0 for a slot out of range
double DPDD2(double t, double d, const Composition& x);  // ∂²p/∂D²
double DPDT6(double t, double d, const Composition& x);  // ∂p/∂T at constant D
double DDDP(double t, double d, const Composition& x);   // ∂D/∂p at constant T
double DDDT(double t, double d, const Composition& x);   // ∂D/∂T at constant p
double ENTHAL(double t, double d, const Composition& x);
double ENTRO(double t, double d, const Composition& x);

/// Pressure with its first two derivatives by density, from one evaluation: what density solvers iterate on.
struct PressureSlope {
  double p = 0, dpdd = 0, d2pdd2 = 0;
};
PressureSlope pressure_slope(double t, double d, const Composition& x);

struct HeatCapacities {
  double cv = 0, cp = 0;
};
HeatCapacities CVCP(double t, double d, const Composition& x);
HeatCapacities CVCPK(int slot, double t, double d);

/// Helmholtz and Gibbs energy: GIBBS the residual ones (its Gibbs energy keeps the term RT ln D), AG the whole ones.
struct FreeEnergies {
  double a = 0, g = 0;
};
FreeEnergies GIBBS(double t, double d, const Composition& x);
FreeEnergies AG(double t, double d, const Composition& x);

/// Pressure, internal energy, enthalpy, entropy, heat capacities, speed of sound (m/s, 0 where the state is unstable),
/// Joule-Thomson coefficient (K/kPa).
struct ThermalState {
  double p = 0, e = 0, h = 0, s = 0, cv = 0, cp = 0, w = 0, hjt = 0;
};
ThermalState THERM(double t, double d, const Composition& x);

struct FullThermalState : ThermalState {
  double z = 0, a = 0, g = 0;
  double xkappa = 0, beta = 0;  // isothermal compressibility (1/kPa), volume expansivity (1/K)
  double dpdd = 0, d2pdd2 = 0, dpdt = 0, dddt = 0, dddp = 0;
  std::array<double, 4> reserved{};  // always not_calculated
};
FullThermalState THERM2(double t, double d, const Composition& x);

/// Critical point; an estimate for a mixture. `critical` keeps its values when the system has no known model (error 1).
void CRITP(const Composition& x, CriticalPoint& critical, ErrorReport& report);

}  // namespace reffluid
