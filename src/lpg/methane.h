#pragma once

// Methane, whose viscosity and conductivity those of all other mixtures are derived from. Pressures in atm,
// temperatures in K; densities in mol/L, but in g/cm³ for the transport properties.

namespace lpg {

inline constexpr double methane_critical_temperature = 190.555;  // K
inline constexpr double methane_critical_pressure = 45.38687;    // atm
inline constexpr double methane_molar_mass = 16.042;             // g/mol
inline constexpr double methane_gas_constant = 0.08205616;       // L atm/(mol K)

/// Pressure at a density and its slope over the density.
void LPG011(double density, double kelvin, double& pressure, double& slope);
constexpr auto find_methane_pressure = LPG011;

double LPG023(double kelvin);
constexpr auto methane_vapour_pressure = LPG023;

/// Which side of the saturation line a density is wanted for.
enum class Side { any = 0, vapour = 1, liquid = 2 };

/// `atmospheres`, moved just across the vapour pressure when it lies on the wrong side of it.
double pressure_on_side(double atmospheres, double vapour_pressure, Side side);

/// Density at a temperature and pressure; the pressure is moved to the wanted side of saturation first.
double LPG034(double kelvin, double atmospheres, Side side);
constexpr auto methane_phase_density = LPG034;

/// Density at a pressure and temperature, 0 when the iteration does not settle.
double LPG039(double atmospheres, double kelvin);
constexpr auto methane_density = LPG039;

/// Heat capacity of the ideal gas, J/(mol K).
double LPG029(double kelvin);
constexpr auto find_methane_heat_capacity = LPG029;

/// Viscosity in µP, and its three parts: dilute gas, slope over a small density, the rest.
double LPG022(double density, double kelvin);
constexpr auto methane_viscosity = LPG022;
double LPG019(double kelvin);
constexpr auto methane_dilute_viscosity = LPG019;
double LPG020(double kelvin);
constexpr auto methane_viscosity_slope = LPG020;
double LPG033(double density, double kelvin);
constexpr auto methane_dense_viscosity = LPG033;

/// Conductivity in mW/(m K), and its three parts.
double LPG026(double density, double kelvin);
constexpr auto methane_conductivity = LPG026;
double LPG036(double kelvin);
constexpr auto methane_dilute_conductivity = LPG036;
double LPG038(double density, double kelvin);
constexpr auto methane_conductivity_slope = LPG038;
double LPG037(double density, double kelvin);
constexpr auto methane_dense_conductivity = LPG037;

}  // namespace lpg
