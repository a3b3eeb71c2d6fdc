#pragma once
#include "base/types.h"

// Members of the method of Bell and Delaware (bell_delaware.h): the pressure drop of compartments, windows and nozzles.
// Areas in m², lengths in m, pressures in Pa, mass velocities in kg/(m² s). They answer 0 for inputs that can't be.

namespace exchanger {

/// Friction factor of an ideal bank of tubes in triangles (Taborek's fit).
double ideal_friction_factor(double pitch, double tube_diameter, double reynolds);
constexpr auto QH1675 = ideal_friction_factor;

/// Rows that the flow really crosses between two baffles; `cut` in % of the shell diameter.
double effective_rows(Int rows, double cut, double spacing, double shell_diameter);
constexpr auto QH1676 = effective_rows;

/// Correction of the friction between two baffles for the flow's Reynolds number.
double friction_reynolds_factor(double reynolds);
constexpr auto QH1665 = friction_reynolds_factor;

/// Pressure drop between two baffles.
struct Compartment {
  double density, mass_velocity, friction_factor;
  double viscosity, wall_viscosity;
  double rows, reynolds_factor;
};
double compartment_pressure_drop(const Compartment& compartment);
constexpr auto QH1677 = compartment_pressure_drop;

/// Both end compartments together, in compartments.
double end_compartment_factor(double reynolds, double central_spacing, double end_spacing);
constexpr auto QH1678 = end_compartment_factor;

/// Mean of the areas through which the flow turns around a baffle.
double window_mean_area(double window_area, double width, double spacing);
constexpr auto QH1679 = window_mean_area;

/// Correction for the distance of the baffles: 1 when they stand close, less when they don't; 0 for impossible sizes.
double window_spacing_factor(double spacing, double shell_diameter, double cut);
constexpr auto QH1680 = window_spacing_factor;

/// (a/b)², 0 when b is not positive.
double squared_ratio(double a, double b);
constexpr auto QH1682 = squared_ratio;

/// Pressure drop of one window: the turn (mean mass velocity) and the friction along the tubes.
struct Window {
  double density;
  double turn_velocity, turn_factor;
  double friction_velocity, friction_factor;
};
double window_pressure_drop(const Window& window);
constexpr auto QH1681 = window_pressure_drop;

/// All compartments, their ends and the windows.
double bundle_pressure_drop(double compartment_drop, Int baffles, double end_factor, double window_drop);
constexpr auto QH1683 = bundle_pressure_drop;

/// Where the flow leaves the nozzle sideways, between its edge and the bundle.
double nozzle_escape_area(double nozzle_diameter, double distance);
constexpr auto QH1684 = nozzle_escape_area;

/// Where it goes straight on between the tubes.
double bundle_entrance_area(double nozzle_diameter, double pitch, double tube_diameter);
constexpr auto QH1685 = bundle_entrance_area;

/// A shell nozzle and the ways from it into the bundle.
struct NozzleZone {
  double nozzle_area, escape_area, entrance_area;
  double around() const { return escape_area + entrance_area; }
};
enum class NozzleFlow { into_shell, out_of_shell };

/// Loss number of the first tubes.
double entrance_loss_number(double pitch, double distance, double mass_flow, const NozzleZone& zone, double viscosity);
constexpr auto QH1686 = entrance_loss_number;

/// Loss numbers of sections that widen and narrow.
double enlargement_loss(const NozzleZone& zone, NozzleFlow flow);
constexpr auto QH1687 = enlargement_loss;
double contraction_loss(const NozzleZone& zone, NozzleFlow flow);
constexpr auto QH1688 = contraction_loss;

/// `loss_numbers`: sum of the three. `velocity` in the nozzle, m/s.
double nozzle_zone_pressure_drop(const NozzleZone& zone, double loss_numbers, double density, double velocity);
constexpr auto QH1689 = nozzle_zone_pressure_drop;

double shell_pressure_drop(double bundle, double inlet, double outlet);
constexpr auto QH1690 = shell_pressure_drop;

}  // namespace exchanger
