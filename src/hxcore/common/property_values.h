#pragma once
#include "hxcore/common/property_tables.h"

// The properties of a side's fluid at one place of the channel.

namespace hxcore {

/// The saturation temperature of a fluid that has none.
inline constexpr double no_saturation = 1000;
constexpr bool has_saturation(double saturation_temperature) {
  return saturation_temperature < 900;
}

struct NodeState {
  double quality = 0;          // 0 to 1
  double working_quality = 0;  // the same, but below 0 when subcooled and above 1 when superheated
  double temperature = 0;      // the one that drives the heat
  double saturation_temperature = 0;
  double gas_temperature = 0;  // of the vapour above a condensing film; of a boiling blend its bubble point
  double pressure = 0;
  double liquid_temperature = 0;  // of the condensate
};

/// One phase. A phase that the fluid does not have keeps these values, which only keep the formulas finite.
struct PhaseProps {
  double density = 100, heat_capacity = 100, conductivity = 100, viscosity = 100, prandtl = 100;
};

struct LiquidProps : PhaseProps {
  bool exists = false;
  double flow_index = 0;     // of a power-law liquid; 0 for an ordinary one
  double consistency = 100;  // the viscosity of the table, where `viscosity` is the apparent one
  double glide = 0;          // K
  double first_share = 1;    // by volume, of the first of two liquids that do not mix
  PhaseProps parts[2];       // these two liquids
};

struct VapourProps : PhaseProps {
  double surface_tension = 100;
  double saturation_temperature = no_saturation;
  double latent_heat = 100;
  double critical_pressure = 100;  // bar; negative: that multiple of the pressure
  // of a mixture only
  double gas_resistance = 0, heat_ratio = 0, temperature_per_bar = 0;

  /// A gas that travels with a liquid and never condenses.
  bool is_inert() const { return latent_heat > 1e10; }
  double critical_pressure_at(double pressure) const {
    return critical_pressure > 0 ? critical_pressure : -critical_pressure * pressure;
  }
};

/// Of a blend these hold at the given quality. A mixture has one pressure and one curve.
double saturation_pressure(const PropertyTable& table, double temperature, double quality);
double saturation_temperature(const PropertyTable& table, double pressure, double quality);

/// How far the saturation temperature at this quality lies above the bubble point.
double glide_so_far(const PropertyTable& table, double temperature, double quality);

/// J/kg that a vapour takes up from its dew point to `temperature`.
double superheat_enthalpy(const PropertyTable& table, double dew_point, double temperature, double pressure);

/// The liquid at any temperature, inside the table's range or not.
LiquidProps liquid_at(const PropertyTable& table, double temperature, double quality);
double liquid_viscosity(const PropertyTable& table, double temperature, double quality);

/// Fills the phases that the fluid has, and the state's saturation temperature. Answers how many of them lie outside
/// the table's ranges; their values are then those of the range's end.
int EvaluateProps(const PropertyTable& table, NodeState& state, LiquidProps& liquid, VapourProps& vapour);

/// Compressibility factor of a vapour, 0.3 to 1. Temperatures in °C, both pressures in one unit.
double RedlichKwongZ(double critical_temperature, double critical_pressure, double temperature, double pressure);

/// kg/m³ at °C and Pa.
double IdealGasDensity(double temperature, double pressure, double molar_mass);

/// Density and viscosity of both phases at the same speed.
struct Homogeneous {
  double density, viscosity;
};
Homogeneous homogeneous(double quality, const PhaseProps& liquid, const PhaseProps& vapour);

}  // namespace hxcore
