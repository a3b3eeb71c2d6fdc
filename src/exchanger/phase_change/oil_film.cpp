#include "exchanger/phase_change/oil_film.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"
#include "exchanger/common/formulas.h"
#include "records/medium_codes.h"

namespace exchanger {
namespace {

/// The temperature scale of the fits.
double film_scale(double celsius) {
  return 1.8 * (celsius + base::zero_celsius) + 32;
}

}  // namespace

Real r717_oil_film_resistance(double velocity, double celsius) {
  constexpr double sweeping = 9;  // m/s that carry the oil along
  constexpr double coldest = -40;
  const auto swept_film = [](double t) { return std::max(0.0, 2.9018 - 0.85 * t + 0.06 * t * t) * 1e-5; };
  const double v = std::clamp(velocity, 0.1, 30.0);
  const double film = swept_film(std::clamp(celsius, coldest, 5.0));
  // More oil than the coldest film holds runs off along the bottom of the tubes. Without this end an evaporator with
  // too much surface would have no solution: the colder it gets, the less it transfers.
  return Real(std::min(v >= sweeping ? film * sweeping / v : film * std::pow(sweeping / v, 3), swept_film(coldest)));
}

Real oil_film_resistance(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant, double mass_flux) {
  const auto& states = refrigerant.states;
  const double celsius = refrigerant.saturation_temperature;
  const FluidProperties liquid = {1 / states.evaporating_liquid_volume, states.evaporating_liquid_heat_capacity,
                                  states.evaporating_liquid_viscosity, states.evaporating_liquid_conductivity};
  const double transfer =
      oil_film_transfer_group(mass_flux, apparatus.tube.inner_diameter, liquid,
                              oil_film_viscosity(refrigerant.medium, celsius, states.evaporating_liquid_volume),
                              oil_film_conductivity(refrigerant.medium, celsius));
  const double resistance = apparatus.tube.area_ratio / transfer;
  return resistance <= 0.9 ? Real(resistance) : 0.0f;  // more means that a property is missing
}

double oil_film_conductivity(Int medium, double celsius) {
  const double conductivity = medium == records::medium::r717 ? 0.158336 - 0.0665509 * film_scale(celsius) : 1.0;
  return std::max(conductivity, 0.08) / 0.17611;
}

double oil_film_viscosity(Int medium, double celsius, double liquid_volume) {
  const bool ammonia = medium == records::medium::r717;
  const double x = film_scale(celsius);
  const double kinematic = std::exp(std::exp(ammonia ? 1.323 - 0.0183 * x : 1.496 - 0.0103 * x)) * 1e-6;  // m²/s
  const double oil_volume = ammonia ? 0.0010116 : 0.0010977;                                              // m³/kg
  return kinematic / (0.8 * oil_volume + 0.2 * liquid_volume) * 1000;
}

double oil_film_transfer_group(double mass_flux, double diameter, const FluidProperties& liquid, double film_viscosity,
                               double film_conductivity) {
  const double reynolds = mass_flux * diameter / liquid.viscosity;
  const double prandtl = prandtl_of(liquid);
  const double thinness = 1000.0 * liquid.viscosity / (0.41337886 * 0.001 * film_viscosity);
  return std::pow(reynolds, 0.8) * std::pow(prandtl * thinness, 0.4) / film_conductivity;
}

}  // namespace exchanger
