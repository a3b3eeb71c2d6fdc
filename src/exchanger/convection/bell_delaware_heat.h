#pragma once
#include "base/types.h"

// Members of the method of Bell and Delaware (bell_delaware.h): how much of the flow crosses the bundle, and what it
// transfers. Areas in m², lengths in m. They answer 0 for inputs that can't be.

namespace exchanger {

/// What the stream around the bundle draws off.
double QH1664(double bypass_area, double cross_area);
constexpr auto bypass_group = QH1664;

/// Leakage between tubes and baffles, and between shell and baffles, beside the cross-flow area.
double QH1660(double leakage_area, double cross_area);
constexpr auto tube_leakage_ratio = QH1660;
double QH1661(double leakage_area, double cross_area);
constexpr auto shell_leakage_ratio = QH1661;

/// What all three streams together draw off, at least 0.1.
double QH1662(double bypass, double shell_leakage, double tube_leakage, double reynolds);
constexpr auto stream_group = QH1662;

/// Share of the flow that crosses the bundle; 1 when nothing is drawn off.
double QH1663(double streams, double reynolds);
constexpr auto crossflow_fraction = QH1663;

/// Cross-flow area without the gap around the bundle.
double QH1646(double bypass_area, double cross_area);
constexpr auto bundle_crossflow_area = QH1646;

/// How much more flow counts for the heat transfer than crosses the bundle.
double QH1647(double crossflow_fraction);
constexpr auto effective_flow_factor = QH1647;

/// Mass velocity between the tubes, kg/(m² s).
double QH1648(double crossflow_fraction, double mass_flow, double bundle_area);
constexpr auto crossflow_mass_velocity = QH1648;

/// Colburn's factor of an ideal bank of tubes in triangles (Taborek's fit).
double QH1649(double pitch, double tube_diameter, double reynolds);
constexpr auto ideal_colburn_factor = QH1649;

/// Few rows transfer less than many. Counts rows crossed between two baffles, and baffles.
double QH1656(Int rows, Int baffles);
constexpr auto row_factor = QH1656;

/// Viscosity in Pa s, heat capacity in kJ/(kg K), conductivity in W/(m K).
double QH1657(double viscosity, double heat_capacity, double conductivity);
constexpr auto prandtl_number = QH1657;

/// The higher the baffle cut, the less the window takes away.
double QH1658(double cut_height, double shell_diameter);
constexpr auto baffle_cut_factor = QH1658;

/// Correction of the coefficient for the flow's Reynolds number; at most 1.2, 0 without a flow.
double QH1659(double reynolds);
constexpr auto heat_reynolds_factor = QH1659;

/// Coefficient in W/(m² K) from all of these.
struct CorrectedCoefficient {
  double heat_capacity;              // kJ/(kg K)
  double viscosity, wall_viscosity;  // Pa s
  double mass_velocity;              // kg/(m² s)
  double colburn_factor, prandtl, cut_factor, reynolds_factor;
};
double QH1666(const CorrectedCoefficient& of);
constexpr auto corrected_coefficient = QH1666;

}  // namespace exchanger
