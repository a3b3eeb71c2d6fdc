#pragma once
#include "base/types.h"

// Members of the method of Bell and Delaware (bell_delaware.h): how much of the flow crosses the bundle, and what it
// transfers. Areas in m², lengths in m. They answer 0 for inputs that can't be.

namespace exchanger {

/// What the stream around the bundle draws off.
double bypass_group(double bypass_area, double cross_area);
constexpr auto QH1664 = bypass_group;

/// Leakage between tubes and baffles, and between shell and baffles, beside the cross-flow area.
double tube_leakage_ratio(double leakage_area, double cross_area);
constexpr auto QH1660 = tube_leakage_ratio;
double shell_leakage_ratio(double leakage_area, double cross_area);
constexpr auto QH1661 = shell_leakage_ratio;

/// What all three streams together draw off, at least 0.1.
double stream_group(double bypass, double shell_leakage, double tube_leakage, double reynolds);
constexpr auto QH1662 = stream_group;

/// Share of the flow that crosses the bundle; 1 when nothing is drawn off.
double crossflow_fraction(double streams, double reynolds);
constexpr auto QH1663 = crossflow_fraction;

/// Cross-flow area without the gap around the bundle.
double bundle_crossflow_area(double bypass_area, double cross_area);
constexpr auto QH1646 = bundle_crossflow_area;

/// How much more flow counts for the heat transfer than crosses the bundle.
double effective_flow_factor(double crossflow_fraction);
constexpr auto QH1647 = effective_flow_factor;

/// Mass velocity between the tubes, kg/(m² s).
double crossflow_mass_velocity(double crossflow_fraction, double mass_flow, double bundle_area);
constexpr auto QH1648 = crossflow_mass_velocity;

/// Colburn's factor of an ideal bank of tubes in triangles (Taborek's fit).
double ideal_colburn_factor(double pitch, double tube_diameter, double reynolds);
constexpr auto QH1649 = ideal_colburn_factor;

/// Few rows transfer less than many. Counts rows crossed between two baffles, and baffles.
double row_factor(Int rows, Int baffles);
constexpr auto QH1656 = row_factor;

/// Viscosity in Pa s, heat capacity in kJ/(kg K), conductivity in W/(m K).
double prandtl_number(double viscosity, double heat_capacity, double conductivity);
constexpr auto QH1657 = prandtl_number;

/// The higher the baffle cut, the less the window takes away.
double baffle_cut_factor(double cut_height, double shell_diameter);
constexpr auto QH1658 = baffle_cut_factor;

/// Correction of the coefficient for the flow's Reynolds number; at most 1.2, 0 without a flow.
double heat_reynolds_factor(double reynolds);
constexpr auto QH1659 = heat_reynolds_factor;

/// Coefficient in W/(m² K) from all of these.
struct CorrectedCoefficient {
  double heat_capacity;              // kJ/(kg K)
  double viscosity, wall_viscosity;  // Pa s
  double mass_velocity;              // kg/(m² s)
  double colburn_factor, prandtl, cut_factor, reynolds_factor;
};
double corrected_coefficient(const CorrectedCoefficient& of);
constexpr auto QH1666 = corrected_coefficient;

}  // namespace exchanger
