#pragma once

// Methane, whose viscosity and conductivity those of all other mixtures are derived from. Pressures in atm,
// temperatures in K; densities in mol/L, but in g/cm³ for the transport properties.

namespace lpg {

inline constexpr double methane_critical_temperature = 190.555;  // K
inline constexpr double methane_critical_pressure = 45.38687;    // atm
inline constexpr double methane_molar_mass = 16.042;             // g/mol
inline constexpr double methane_gas_constant = 0.08205616;       // L atm/(mol K)

/// Pressure at a density and its slope over the density.
void find_methane_pressure(double density, double kelvin, double& pressure, double& slope);
constexpr auto LPG011 = find_methane_pressure;

double methane_vapour_pressure(double kelvin);
constexpr auto LPG023 = methane_vapour_pressure;

/// Which side of the saturation line a density is wanted for.
enum class Side { any = 0, vapour = 1, liquid = 2 };

/// `atmospheres`, moved just across the vapour pressure when it lies on the wrong side of it.
double pressure_on_side(double atmospheres, double vapour_pressure, Side side);

/// Density at a temperature and pressure; the pressure is moved to the wanted side of saturation first.
double methane_phase_density(double kelvin, double atmospheres, Side side);
constexpr auto LPG034 = methane_phase_density;

/// Density at a pressure and temperature, 0 when the iteration does not settle.
double methane_density(double atmospheres, double kelvin);
constexpr auto LPG039 = methane_density;

/// Heat capacity of the ideal gas, J/(mol K).
double find_methane_heat_capacity(double kelvin);
constexpr auto LPG029 = find_methane_heat_capacity;

/// Viscosity in µP, and its three parts: dilute gas, slope over a small density, the rest.
double methane_viscosity(double density, double kelvin);
constexpr auto LPG022 = methane_viscosity;
double methane_dilute_viscosity(double kelvin);
constexpr auto LPG019 = methane_dilute_viscosity;
double methane_viscosity_slope(double kelvin);
constexpr auto LPG020 = methane_viscosity_slope;
double methane_dense_viscosity(double density, double kelvin);
constexpr auto LPG033 = methane_dense_viscosity;

/// Conductivity in mW/(m K), and its three parts.
double methane_conductivity(double density, double kelvin);
constexpr auto LPG026 = methane_conductivity;
double methane_dilute_conductivity(double kelvin);
constexpr auto LPG036 = methane_dilute_conductivity;
double methane_conductivity_slope(double density, double kelvin);
constexpr auto LPG038 = methane_conductivity_slope;
double methane_dense_conductivity(double density, double kelvin);
constexpr auto LPG037 = methane_dense_conductivity;

}  // namespace lpg
