#pragma once
#include <span>

#include "base/types.h"
#include "exchanger/phase_change/flow_boiling.h"

// Dry expansion: the refrigerant enters the tubes behind the expansion valve and leaves as vapour.

namespace exchanger {

namespace expansion_status {
constexpr Status mass_flux_outside = 3;
}  // namespace expansion_status

/// Coefficient from measurements on evaporators (tube-side model 5), W/(m² K) on the inner surface. `mass_flux` in
/// kg/(m² s). Status 1: no data for this refrigerant, 3: mass flux outside 60 to 300, with a result.
Real tabulated_expansion_coefficient(Int medium, Real mass_flux, Real saturation_temperature, Status& status);
constexpr auto QH1636 = tabulated_expansion_coefficient;

/// Loss of these evaporators with their nozzles, as fall of the saturation temperature in K; never below 0.
/// Status 1: no data for this refrigerant.
Real tabulated_expansion_temperature_change(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                            Real mass_flow, Real mass_flux, Status& status);
constexpr auto QH1637 = tabulated_expansion_temperature_change;

/// Loss in the vapour nozzle and behind it, Pa. `tube_area` in m² of all tubes, `density` of the vapour.
double expansion_nozzle_loss(double mass_flow, double density, double nozzle_diameter, double tube_area);
constexpr auto QH1889 = expansion_nozzle_loss;

/// What lies around the tubes while the refrigerant boils from its inlet quality to dry vapour (tube-side model 7).
struct ExpansionSurroundings {
  Real rest_resistance = 0;                            // m² K/W, of all but the film in the tubes
  Real inlet_temperature = 0, outlet_temperature = 0;  // °C, secondary medium, which flows the other way
  Real last_temperature_change = 0;                    // K, refrigerant's loss in the pass before
};

/// Mean coefficient over the quality, W/(m² K) on the inner surface; 0 when a state or measure is missing.
/// `mass_flux` in kg/(m² s).
Real expansion_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                           const ExpansionSurroundings& around, Real inlet_quality, Real mass_flux);
constexpr auto QH1644 = expansion_coefficient;

/// Refrigerant on its way through passes whose tube numbers may grow with its volume.
struct ExpansionPath {
  std::span<const Real> pass_tubes;  // tubes of each pass
  double mass_flow = 0;              // kg/s
  double inlet_quality = 0;
  double length = 0, diameter = 0, section = 0;  // of one tube and pass
  double liquid_density = 0, vapour_density = 0;
};

/// Loss by turns, acceleration and friction as fall of the saturation temperature in K. `reynolds` is that of the
/// liquid at the whole `mass_flux`, `slope` that of the saturation line in K/Pa, `outlet_velocity` the vapour's in m/s.
Real expansion_temperature_change(const ExpansionPath& path, double mass_flux, double reynolds, double slope,
                                  double& outlet_velocity);
constexpr auto QH1667 = expansion_temperature_change;

// Members of the two above. They answer 0 for inputs that can't be.

/// ρ w² / 2 in Pa.
double velocity_head(double density, double velocity);
constexpr auto QH1668 = velocity_head;

/// Homogeneous density of liquid and vapour, kg/m³.
double two_phase_density(const ExpansionPath& path, double quality);
constexpr auto QH1672 = two_phase_density;

/// Its mean from the inlet quality to dry vapour.
double mean_two_phase_density(const ExpansionPath& path);
constexpr auto QH1673 = mean_two_phase_density;

/// Mean velocity over all passes at `density`, m/s.
double mean_tube_velocity(const ExpansionPath& path, double density);
constexpr auto QH1671 = mean_tube_velocity;

/// Pressure that the refrigerant spends on its acceleration, Pa.
double acceleration_loss(const ExpansionPath& path);
constexpr auto QH1670 = acceleration_loss;

/// Friction in all passes, Pa, at the mean `density` and `velocity`.
double expansion_friction_loss(const ExpansionPath& path, double mass_flux, double reynolds, double density,
                               double velocity);
constexpr auto QH1669 = expansion_friction_loss;

}  // namespace exchanger
