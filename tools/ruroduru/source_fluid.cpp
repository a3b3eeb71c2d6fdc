/*
 * Turns reference equations of state into per-mass SI values for one refrigerant. Construction
 * loads the equations first, then for an estimate overwrites the constants with handbook values,
 * and last searches for the lowest fit temperature with the finished scaling. Each query maps its
 * temperature to the donor's at equal T/Tc, asks the library in K, kPa and mol/L, and converts the
 * answer back through the critical constants. For a refrigerant with its own equations the same
 * path applies with ratios of 1.
 */
#include "ruroduru/source_fluid.h"

#include <cmath>
#include <stdexcept>

#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/setup/fluid_setup.h"
#include "reffluid/transport/surface_tension.h"
#include "reffluid/transport/transport.h"

namespace {

constexpr double molar_gas_constant = 8314.472;  // J/(kmol K)
constexpr double atmosphere = 101325;            // Pa
constexpr double thin_gas = 1e-9;                // mol/L

/// Numbers below 0 are warnings beside a good value.
void check(const reffluid::ErrorReport& report, double T) {
  // Zero passes as well. Loading has no temperature and hands over 0, so its messages name 0 K.
  if (report.number > 0) throw std::runtime_error(report.text.str() + " at " + std::to_string(T) + " K");
}

}  // namespace

// The first match wins. The pointer leads into table.rows and holds only as long as that row stays
// in place.
const base::TableRow* find_row(const base::Table& table, std::string_view kind, std::string_view name) {
  for (const base::TableRow& row : table.rows)
    if (row.kind() == kind && row.text(1) == name) return &row;
  return nullptr;
}

SourceFluid::SourceFluid(const base::Table& table, std::string_view name, const std::string& fluid_folder) {
  const base::TableRow* estimate = find_row(table, "estimate", name);
  // An estimate row takes precedence: the reference row is then sought under the donor's name,
  // even if the refrigerant has one of its own.
  const base::TableRow* reference = find_row(table, "reference", estimate ? estimate->text(2) : name);
  if (!reference) throw std::runtime_error("neither reference equations nor a donor that has them");
  load(*reference, fluid_folder);
  if (estimate) scale_to(*estimate);

  // Steps down by 1 K while the next step still meets both limits. The triple point is tested
  // first, so no saturation is asked for at or below it.
  lowest = 0.9 * Tc;
  while (donor_temperature(lowest - 1) > triple_ && dew_pressure(lowest - 1) > 5000) lowest -= 1;
}

void SourceFluid::load(const base::TableRow& reference, const std::string& fluid_folder) {
  std::vector<std::string> files;
  reffluid::Composition by_mass{};
  for (int column = 2; column < reference.columns(); column += 2) {
    // Columns come in pairs, file name then mass percent. The number of files so far is the index
    // of this component, so the share must be stored before the push.
    by_mass.at(files.size()) = reference.real(column + 1) / 100;
    files.push_back(fluid_folder + std::string(reference.text(column)) + ".fld");
  }
  reffluid::ModelCode reference_state = "DEF";
  reffluid::ErrorReport report;
  reffluid::load_fluid_system(files, fluid_folder + "HMX.BNC", reference_state, report);
  check(report, 0);
  // The molar mass doubles as density factor, since mol/L times kg/kmol gives kg/m³: 10 mol/L at
  // 100 kg/kmol is 1000 kg/m³.
  M = density_factor_ = reffluid::convert_to_mole_fractions(by_mass, x_);
  reffluid::find_critical_point(x_, critical_, report);
  check(report, 0);
  for (int slot = 1; slot <= int(files.size()); ++slot)
    triple_ = std::max(triple_, reffluid::fluid_constants(slot).t_triple);
  // An equation may end above the triple point.
  triple_ = std::max(triple_, reffluid::check_range("EOS", critical_.t, thin_gas, 1, x_, report).t_min);
  R = molar_gas_constant / M;
  Tc = critical_.t;
  Pc = critical_.p * 1000;
  vc = 1 / (critical_.d * M);
  origin = "fitted to the reference equations";
}

// Must run after load, as it starts from the donor's constants. The critical compressibility is
// taken before they are overwritten and then carried over into vc.
void SourceFluid::scale_to(const base::TableRow& estimate) {
  const double critical_z = Pc * vc / (R * Tc), boiling = estimate.real(6);
  M = estimate.real(3);
  R = molar_gas_constant / M;
  Tc = estimate.real(4);
  Pc = estimate.real(5) * 1e6;
  vc = critical_z * R * Tc / Pc;
  // The exponent is still 1 here, so dew_pressure gives the donor's reduced curve times the new
  // Pc; Tc and Pc must already be set. Afterwards the dew pressure at the boiling point is exactly
  // one atmosphere. With Pc of 4 MPa and a donor ratio of 0.03, it is ln 0.0253 / ln 0.03, about
  // 1.05.
  pressure_exponent_ = std::log(atmosphere / Pc) / std::log(dew_pressure(boiling) / Pc);
  density_factor_ *= estimate.real(7) / liquid_density(boiling);
  ideal_cp_ = {estimate.real(8), estimate.real(9), estimate.real(10)};
  is_estimate = true;
  origin = "an estimate: " + std::string(estimate.text(2)) + " scaled to handbook values";
}

reffluid::SaturationState SourceFluid::saturation(double T, Int phase) const {
  reffluid::SaturationState state;
  reffluid::ErrorReport report;
  reffluid::find_saturation_at_temperature(donor_temperature(T), x_, phase, state, report);
  check(report, T);
  return state;
}

double SourceFluid::saturation_pressure(double T, Int phase) const {
  // At the critical point the ratio is 1, so the curve ends at Pc whatever the exponent.
  return Pc * std::pow(saturation(T, phase).p / critical_.p, pressure_exponent_);
}

double SourceFluid::bubble_pressure(double T) const {
  return saturation_pressure(T, reffluid::liquid_phase);
}

double SourceFluid::dew_pressure(double T) const {
  return saturation_pressure(T, reffluid::vapour_phase);
}

double SourceFluid::liquid_density(double T) const {
  return saturation(T, reffluid::liquid_phase).d_liquid * density_factor_;
}

double SourceFluid::surface_tension(double T) const {
  double density = 0;
  reffluid::ErrorReport report;
  const double tension = reffluid::find_surface_tension(donor_temperature(T), density, x_, report);
  check(report, T);
  return tension;
}

double SourceFluid::ideal_cv(double T) const {
  if (!is_estimate) return reffluid::heat_capacities(T, thin_gas, x_).cv * 1000 / M;
  const auto [cold, middle, warm] = ideal_cp_;
  const double x = (T - 300) / 100;
  // Parabola through the three cp values, less R for cv. With 60, 70 and 78 at 350 K, x is 0.5 and
  // cp is 70 + 4.5 - 0.25 = 74.25 J/(mol K).
  return (middle + x * (warm - cold) / 2 + x * x * (warm - 2 * middle + cold) / 2) * 1000 / M - R;
}

SourceFluid::Gas SourceFluid::gas_at_pressure(double T, double p) const {
  double density = 0;
  reffluid::ErrorReport report;
  reffluid::find_phase_density(donor_temperature(T), p / Pc * critical_.p, x_, reffluid::vapour_phase, 0, density,
                               report);
  constexpr Int first_failure = 200;  // below it: findings of the range check, beside a good density
  if (report.number >= first_failure) check(report, T);
  // Equal reduced density gives the volume. The pressure returned is recomputed from it, not
  // copied from p.
  return gas_at_volume(T, vc * critical_.d / density);
}

SourceFluid::Gas SourceFluid::gas_at_volume(double T, double v) const {
  const double t = donor_temperature(T);
  const reffluid::ThermalState state = reffluid::thermal_state(t, critical_.d * vc / v, x_);
  // The thin gas at the same temperature stands for the ideal gas. The factor Tc / critical_.t
  // keeps the departure over R Tc equal to the donor's.
  const double departure = (state.e - reffluid::thermal_state(t, thin_gas, x_).e) * 1000 / M * Tc / critical_.t;
  return {T, state.p / critical_.p * Pc, v, departure};
}

double SourceFluid::transport(kestofluids::transport::Property property, double T) const {
  using namespace kestofluids::transport;
  const double t = donor_temperature(T);
  // 0.001 kg/m³ in mol/L, for the properties that belong to neither saturated phase.
  double density = 0.001 / M;
  if (property == liquid_cp || property == liquid_viscosity || property == liquid_conductivity)
    density = saturation(T, reffluid::liquid_phase).d_liquid;
  else if (property == vapour_viscosity || property == vapour_conductivity)
    density = saturation(T, reffluid::vapour_phase).d_vapour;
  if (property == liquid_cp) return reffluid::heat_capacities(t, density, x_).cp / M;

  double viscosity = 0, conductivity = 0;
  reffluid::ErrorReport report;
  reffluid::find_transport_properties(t, density, x_, viscosity, conductivity, report);
  // Relies on the order of the enumerators: the viscosities must not come after vapour_viscosity.
  const double value = property <= vapour_viscosity ? viscosity / 1000 : conductivity;
  // Written as a negation so that NaN fails too. The report's number is not tested; its text only
  // explains a failure.
  if (!(value > 0)) throw std::runtime_error("no transport value at " + std::to_string(T) + " K: " + report.text.str());
  return value;
}
