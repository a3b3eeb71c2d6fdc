/*
 * Works out the shell-side heat transfer from plain numbers, with no shared state. Leakage and
 * bypass ratios are joined by stream_group, crossflow_fraction turns that sum into a share of the
 * flow, and the share sets the mass velocity. corrected_coefficient then multiplies this with the
 * Colburn factor and the corrections, so a factor of 0 makes the coefficient 0.
 */
#include "exchanger/convection/bell_delaware_heat.h"

#include <algorithm>
#include <cmath>

namespace exchanger {
namespace {

// The test also fails for a NaN divisor, which then gives 0 as well.
double ratio(double a, double b) {
  return b > 0 ? a / b : 0;
}

}  // namespace

double bypass_group(double bypass_area, double cross_area) {
  return 1.9 * std::pow(ratio(bypass_area, cross_area), 1.25);
}

double tube_leakage_ratio(double leakage_area, double cross_area) {
  return ratio(leakage_area, cross_area);
}

double shell_leakage_ratio(double leakage_area, double cross_area) {
  return ratio(leakage_area, cross_area);
}

double stream_group(double bypass, double shell_leakage, double tube_leakage, double reynolds) {
  if (!(reynolds > 0)) return 0;
  const double weight = std::clamp(0.286 * std::pow(reynolds, 0.15), 0.4, 0.8);
  return std::max(0.1, bypass + shell_leakage + weight * tube_leakage);
}

double crossflow_fraction(double streams, double reynolds) {
  // Takes away the floor that stream_group sets, so a sum of 0.1 gives exactly 1. A sum of 0.5 at
  // Reynolds 1000 gives exp(-0.695), about 0.50.
  const double drawn_off = std::max(0.0, streams - 0.1);
  return std::exp(-5.5 * std::pow(drawn_off, 0.75) / std::pow(std::clamp(reynolds, 10.0, 1000.0), 0.2));
}

double bundle_crossflow_area(double bypass_area, double cross_area) {
  return std::max(0.0, cross_area - bypass_area);
}

double effective_flow_factor(double crossflow_fraction) {
  return ratio(std::min(1.0, crossflow_fraction + 0.06), crossflow_fraction);
}

double crossflow_mass_velocity(double crossflow_fraction, double mass_flow, double bundle_area) {
  return ratio(crossflow_fraction * mass_flow, bundle_area);
}

double ideal_colburn_factor(double pitch, double tube_diameter, double reynolds) {
  constexpr struct {
    double above, factor, exponent;  // Reynolds number; j = factor · Re^exponent at a pitch of 1.33 diameters
  } bands[] = {{1000, 0.321, -0.388}, {100, 0.593, -0.477}, {10, 1.36, -0.657}, {0, 1.4, -0.667}};
  if (!(pitch > 0 && tube_diameter > 0 && reynolds > 0)) return 0;
  // Needs the bands in falling order: the first bound below the Reynolds number wins, and exactly
  // 1000 falls to the band above 100. The guard for positive numbers ensures a match.
  const auto band = std::ranges::find_if(bands, [=](const auto& b) { return reynolds > b.above; });
  const double pitch_effect = 1.45 / (1 + 0.14 * std::pow(reynolds, 0.519));
  return band->factor * std::pow(1.33 * tube_diameter / pitch, pitch_effect) * std::pow(reynolds, band->exponent);
}

double row_factor(Int rows, Int baffles) {
  const double n = double(rows) * (baffles + 1);
  return n >= 1 ? 1.073 - 0.744 / n + 0.351 / (n * n * n) : 0;
}

double prandtl_number(double viscosity, double heat_capacity, double conductivity) {
  return ratio(1000 * viscosity * heat_capacity, conductivity);
}

double baffle_cut_factor(double cut_height, double shell_diameter) {
  const double cut = 100 * ratio(cut_height, shell_diameter);  // %
  // The cap takes over at a cut of about 24 %.
  return cut > 0 ? std::min(0.93, 0.5394 * std::pow(cut, 0.1709)) : 0;
}

double heat_reynolds_factor(double reynolds) {
  return reynolds > 0 ? std::min(1.2, 0.5543 * std::pow(reynolds, 0.0781)) : 0;
}

double corrected_coefficient(const CorrectedCoefficient& of) {
  if (!(of.viscosity > 0 && of.wall_viscosity > 0 && of.prandtl > 0)) return 0;
  // The factor 1000 turns kJ into J.
  return 1000 * of.heat_capacity * of.mass_velocity * of.colburn_factor * 0.675 * std::pow(of.prandtl, -2.0 / 3) *
         of.cut_factor * of.reynolds_factor * std::pow(of.viscosity / of.wall_viscosity, 0.14);
}

}  // namespace exchanger
