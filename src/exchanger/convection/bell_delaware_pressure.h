#pragma once
#include "base/types.h"

// Members of the method of Bell and Delaware (bell_delaware.h): the pressure drop of compartments, windows and nozzles.
// Areas in m², lengths in m, pressures in Pa, mass velocities in kg/(m² s). They answer 0 for inputs that can't be.

namespace exchanger {

/// Friction factor of an ideal bank of tubes in triangles (Taborek's fit).
double QH1675(double pitch, double tube_diameter, double reynolds);
constexpr auto ideal_friction_factor = QH1675;

/// Rows that the flow really crosses between two baffles; `cut` in % of the shell diameter.
double QH1676(Int rows, double cut, double spacing, double shell_diameter);
constexpr auto effective_rows = QH1676;

/// Correction of the friction between two baffles for the flow's Reynolds number.
double QH1665(double reynolds);
constexpr auto friction_reynolds_factor = QH1665;

/// Pressure drop between two baffles.
struct Compartment {
  double density, mass_velocity, friction_factor;
  double viscosity, wall_viscosity;
  double rows, reynolds_factor;
};
double QH1677(const Compartment& compartment);
constexpr auto compartment_pressure_drop = QH1677;

/// Both end compartments together, in compartments.
double QH1678(double reynolds, double central_spacing, double end_spacing);
constexpr auto end_compartment_factor = QH1678;

/// Mean of the areas through which the flow turns around a baffle.
double QH1679(double window_area, double width, double spacing);
constexpr auto window_mean_area = QH1679;

/// Correction for the distance of the baffles: 1 when they stand close, less when they don't; 0 for impossible sizes.
double QH1680(double spacing, double shell_diameter, double cut);
constexpr auto window_spacing_factor = QH1680;

/// (a/b)², 0 when b is not positive.
double QH1682(double a, double b);
constexpr auto squared_ratio = QH1682;

/// Pressure drop of one window: the turn (mean mass velocity) and the friction along the tubes.
struct Window {
  double density;
  double turn_velocity, turn_factor;
  double friction_velocity, friction_factor;
};
double QH1681(const Window& window);
constexpr auto window_pressure_drop = QH1681;

/// All compartments, their ends and the windows.
double QH1683(double compartment_drop, Int baffles, double end_factor, double window_drop);
constexpr auto bundle_pressure_drop = QH1683;

/// Where the flow leaves the nozzle sideways, between its edge and the bundle.
double QH1684(double nozzle_diameter, double distance);
constexpr auto nozzle_escape_area = QH1684;

/// Where it goes straight on between the tubes.
double QH1685(double nozzle_diameter, double pitch, double tube_diameter);
constexpr auto bundle_entrance_area = QH1685;

/// A shell nozzle and the ways from it into the bundle.
struct NozzleZone {
  double nozzle_area, escape_area, entrance_area;
  double around() const { return escape_area + entrance_area; }
};
enum class NozzleFlow { into_shell, out_of_shell };

/// Loss number of the first tubes.
double QH1686(double pitch, double distance, double mass_flow, const NozzleZone& zone, double viscosity);
constexpr auto entrance_loss_number = QH1686;

/// Loss numbers of sections that widen and narrow.
double QH1687(const NozzleZone& zone, NozzleFlow flow);
constexpr auto enlargement_loss = QH1687;
double QH1688(const NozzleZone& zone, NozzleFlow flow);
constexpr auto contraction_loss = QH1688;

/// `loss_numbers`: sum of the three. `velocity` in the nozzle, m/s.
double QH1689(const NozzleZone& zone, double loss_numbers, double density, double velocity);
constexpr auto nozzle_zone_pressure_drop = QH1689;

double QH1690(double bundle, double inlet, double outlet);
constexpr auto shell_pressure_drop = QH1690;

}  // namespace exchanger
