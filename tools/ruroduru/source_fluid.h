#pragma once
#include <array>
#include <string>

#include "base/table_file.h"
#include "kestofluids/transport_correlation.h"
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/saturation/saturation_state.h"

/// The row of that kind for a refrigerant, or null.
const base::TableRow* find_row(const base::Table& table, std::string_view kind, std::string_view name);

/// The values that a refrigerant's coefficients are fitted to, in SI by mass: those of the reference equations, or for
/// an estimate those of its donor, scaled. Making one loads the reference equations, so only the newest answers.
/// Whatever fails throws a std::runtime_error.
class SourceFluid {
 public:
  SourceFluid(const base::Table& table, std::string_view name, const std::string& fluid_folder);

  std::string origin;  // in words
  bool is_estimate = false;
  double M = 0, R = 0, Tc = 0, Pc = 0, vc = 0;
  double lowest = 0;  // the lowest temperature of the fits: above the triple point and a dew pressure of 5 kPa

  double bubble_pressure(double T) const;
  double dew_pressure(double T) const;
  double liquid_density(double T) const;
  double surface_tension(double T) const;
  double ideal_cv(double T) const;

  struct Gas {
    double T, p, v;
    double departure;  // internal energy less that of the ideal gas
  };
  Gas gas_at_pressure(double T, double p) const;
  Gas gas_at_volume(double T, double v) const;

  /// In the units of the correlations.
  double transport(kestofluids::transport::Property property, double T) const;

 private:
  void load(const base::TableRow& reference, const std::string& fluid_folder);
  void scale_to(const base::TableRow& estimate);
  double donor_temperature(double T) const { return T / Tc * critical_.t; }
  reffluid::SaturationState saturation(double T, Int phase) const;
  double saturation_pressure(double T, Int phase) const;

  // Of the reference equations, in their units: K, kPa, mol/L, J/mol.
  reffluid::Composition x_{};
  reffluid::CriticalPoint critical_;
  double triple_ = 0;

  double pressure_exponent_ = 1;      // on the reduced saturation pressure
  double density_factor_ = 0;         // kg/m³ of liquid for each mol/L
  std::array<double, 3> ideal_cp_{};  // of an estimate: J/(mol K) at 200, 300 and 400 K
};
