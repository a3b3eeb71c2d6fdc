/*
 * Builds the shell's pressure drop from compartments, windows and nozzle zones, without shared
 * state. Friction factor, effective rows and Reynolds correction feed the compartment drop, while
 * turning and tube friction make up the window drop. bundle_pressure_drop multiplies both by their
 * numbers, and shell_pressure_drop adds the two nozzle zones.
 */
#include "exchanger/convection/bell_delaware_pressure.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace exchanger {

double ideal_friction_factor(double pitch, double tube_diameter, double reynolds) {
  constexpr struct {
    double above, factor, exponent;  // Reynolds number; f = factor · Re^exponent at a pitch of 1.33 diameters
  } bands[] = {
      {1e5, 0.197, -0.068}, {1e4, 0.372, -0.123}, {1e3, 0.486, -0.152}, {100, 4.57, -0.476}, {0, 45.1, -0.973}};
  if (!(pitch > 0 && tube_diameter > 0 && reynolds > 0)) return 0;
  // The strict comparison puts exactly 100 in the last band; the fits nearly meet there, at about
  // 0.51 for a pitch of 1.33 diameters.
  const auto band = std::ranges::find_if(bands, [=](const auto& b) { return reynolds > b.above; });
  const double pitch_effect = 7 / (1 + 0.14 * std::sqrt(reynolds));
  return band->factor * std::pow(1.33 * tube_diameter / pitch, pitch_effect) * std::pow(reynolds, band->exponent);
}

double effective_rows(Int rows, double cut, double spacing, double shell_diameter) {
  // With 10 rows, a cut of 25 and a spacing of half the diameter, 10 · (0.997 - 0.25 + 0.1365)
  // gives 8.8 rows.
  return shell_diameter > 0 ? rows * (0.997 - 0.01 * cut + 0.273 * spacing / shell_diameter) : 0;
}

double friction_reynolds_factor(double reynolds) {
  // The constants continue the power law at its ends: it yields about 1.18 at 5000 and 1.70 at
  // 150, so the factor doesn't jump.
  if (reynolds > 5000) return 1.1798;
  return reynolds > 150 ? 2.8662 * std::pow(reynolds, -0.1042) : 1.7;
}

double compartment_pressure_drop(const Compartment& c) {
  if (!(c.viscosity > 0 && c.wall_viscosity > 0 && c.density > 0)) return 0;
  // The viscosity ratio is the inverse of the one in corrected_coefficient: a more viscous layer
  // at the wall raises friction but lowers heat transfer.
  return 2 * c.friction_factor * std::pow(c.wall_viscosity / c.viscosity, 0.14) * c.mass_velocity * c.mass_velocity /
         c.density * c.rows * c.reynolds_factor;
}

double end_compartment_factor(double reynolds, double central_spacing, double end_spacing) {
  if (!(end_spacing > 0)) return 0;
  const double x = central_spacing / end_spacing;
  const double laminar = 2.66 * x, turbulent = 2.66 * x * x;
  if (reynolds < 400) return laminar;
  // From 400 to 600, both included, the mean applies. With end spaces twice as long as the central
  // ones x is 0.5, so laminar gives 1.33, turbulent 0.665 and the mean about 1.0.
  return reynolds > 600 ? turbulent : (laminar + turbulent) / 2;
}

double window_mean_area(double window_area, double width, double spacing) {
  const double product = window_area * width * spacing;
  return product > 0 ? std::sqrt(product) : 0;
}

double window_spacing_factor(double spacing, double shell_diameter, double cut) {
  if (!(cut < 100 && spacing > 0 && shell_diameter > 0)) return 0;
  // A cut of 100 % would divide by zero, hence the check above. Spacing 0.5, diameter 1 and cut 25
  // give about 0.94.
  return std::exp(-0.15 * std::pow(spacing / (shell_diameter * (1 - cut / 100)), 2.2));
}

double squared_ratio(double a, double b) {
  return b > 0 ? a / b * (a / b) : 0;
}

double window_pressure_drop(const Window& window) {
  if (!(window.density > 0)) return 0;
  const double turn = window.turn_velocity * window.turn_factor;
  double drop = turn * turn / window.density;
  // Without a friction velocity the drop from the turn still counts.
  if (window.friction_velocity > 0) {
    // This law was found in lb/(h ft²), lb/ft³ and lbf/in².
    const double velocity = window.friction_velocity * 2.204622 * 3600 / 10.763911;
    const double density = window.density * 0.06242797;
    // The last divisor turns lbf/in² back into Pa, so both parts add up in the same unit.
    drop += 2.3881e-11 * std::pow(velocity, 1.751) * window.friction_factor / density / 0.0001450377;
  }
  return drop;
}

double bundle_pressure_drop(double compartment_drop, Int baffles, double end_factor, double window_drop) {
  // Five baffles make four inner compartments, the end factor for both ends, and five windows.
  return (baffles - 1 + end_factor) * compartment_drop + baffles * window_drop;
}

double nozzle_escape_area(double nozzle_diameter, double distance) {
  return std::numbers::pi * nozzle_diameter * distance;
}

double bundle_entrance_area(double nozzle_diameter, double pitch, double tube_diameter) {
  if (!(nozzle_diameter > 0 && pitch > tube_diameter && pitch > 0)) return 0;
  return std::numbers::pi / 4 * nozzle_diameter * nozzle_diameter * (pitch - tube_diameter) / pitch;
}

double entrance_loss_number(double pitch, double distance, double mass_flow, const NozzleZone& zone, double viscosity) {
  if (!(pitch > 0 && distance > 0 && zone.around() > 0 && viscosity > 0)) return 0;
  const double reynolds = distance * mass_flow / (zone.around() * viscosity);
  if (!(reynolds > 0)) return 0;
  const double laminar = 1000 / (1 + 0.75 * std::pow(distance / pitch, 2.67)) / reynolds;
  return laminar + std::pow(4 * pitch / (std::numbers::pi * distance), 0.6) + 1;
}

double enlargement_loss(const NozzleZone& zone, NozzleFlow flow) {
  if (!(zone.nozzle_area > 0 && zone.around() > 0)) return 0;
  const double narrowing = zone.nozzle_area / zone.around();
  // Into a shell whose ways around are four times the nozzle area, narrowing is 0.25 and the loss
  // 0.5625. Out of it, 1 - 4 is cut to 0 and contraction_loss gives 0.375 instead, so at most one
  // of the two counts.
  const double rest = std::max(0.0, 1 - (flow == NozzleFlow::into_shell ? narrowing : 1 / narrowing));
  return rest * rest;
}

double contraction_loss(const NozzleZone& zone, NozzleFlow flow) {
  if (!(zone.nozzle_area > 0 && zone.around() > 0)) return 0;
  const double narrowing = zone.nozzle_area / zone.around();
  return 0.5 * std::max(0.0, 1 - (flow == NozzleFlow::into_shell ? 1 / narrowing : narrowing));
}

double nozzle_zone_pressure_drop(const NozzleZone& zone, double loss_numbers, double density, double velocity) {
  if (!(zone.around() > 0)) return 0;
  // The loss numbers refer to the velocity in the area around the nozzle, but are scaled only by
  // the first power of the area ratio; the 0.5 applies to the nozzle's velocity head unscaled.
  return (0.5 + loss_numbers * zone.nozzle_area / zone.around()) * density * velocity * velocity / 2;
}

double shell_pressure_drop(double bundle, double inlet, double outlet) {
  return bundle + inlet + outlet;
}

}  // namespace exchanger
