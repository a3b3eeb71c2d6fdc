#pragma once
#include "kestofluids/ruroduru_coefficients.h"

// The equation of state of the loaded refrigerant at a volume `v` in ft³/lbm and a temperature `t` in °F. Results in
// psia, Btu/lbm and Btu/(lbm °R). Nothing is checked: a volume below the co-volume gives values without meaning.

namespace kestofluids {

double pressure_of_vt(double v, double t);
constexpr auto PFTV = pressure_of_vt;
double enthalpy_of_vt(double v, double t);
constexpr auto HFTV = enthalpy_of_vt;
double entropy_of_vt(double v, double t);
constexpr auto SFTV = entropy_of_vt;
double cv_of_vt(double v, double t);
constexpr auto CVTV = cv_of_vt;

/// A state with its partial derivatives: by `t` at constant volume, by `v` at constant temperature.
struct GasPoint {
  double v, t, p, h, s, cv;
  double dp_dt, dp_dv, dh_dt, dh_dv, ds_dt, ds_dv;

  double cp() const;
  double dv_dt_isobaric() const { return -dp_dt / dp_dv; }
  double ds_dt_isobaric() const;
  double dh_dp_isothermal() const;
  double ds_dp_isothermal() const;
  double dt_dv_isentropic() const { return -ds_dv / ds_dt; }
  double dt_dp_isentropic() const;
};
GasPoint gas_point(double v, double t);

/// What the equation of a group gives in SI, at `v` in m³/kg and `T` in K, beyond the ideal gas's functions of
/// temperature: all but the pressure and the entropy vanish in a thin gas.
struct EquationTerms {
  double p = 0, dp_dT = 0, dp_dv = 0;
  double u = 0, du_dv = 0, cv = 0;
  double s = 0;  // without R ln(free_volume)
  double free_volume = 0;
};
EquationTerms equation_terms(const RurodUruCoefficients& c, Group group, double v, double T);

}  // namespace kestofluids
