#pragma once
#include "base/types.h"
#include "exchanger/phase_change/flow_boiling.h"

// The film of oil that dry expansion leaves on the walls of the tubes. Resistances in m² K/W.

namespace exchanger {

/// Resistance of the film in ammonia evaporators on the inner surface. `velocity` of the vapour that leaves the tubes
/// in m/s: the slower, the more oil stays, until it runs off. `celsius` is the evaporating temperature.
Real r717_oil_film_resistance(double velocity, double celsius);
constexpr auto QH1694 = r717_oil_film_resistance;

/// Resistance of the film with any other refrigerant on the outer surface. `mass_flux` in kg/(m² s).
Real oil_film_resistance(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant, double mass_flux);
constexpr auto QH1696 = oil_film_resistance;

/// Conductivity of the film, W/(m K).
double oil_film_conductivity(Int medium, double celsius);
constexpr auto QH1692 = oil_film_conductivity;

/// Viscosity of the film, mPa s, in which a fifth is refrigerant of the specific volume `liquid_volume`.
double oil_film_viscosity(Int medium, double celsius, double liquid_volume);
constexpr auto QH1693 = oil_film_viscosity;

/// What the flow above a film of this viscosity (mPa s) and conductivity transfers, W/(m² K). `liquid` is the
/// refrigerant's.
double oil_film_transfer_group(double mass_flux, double diameter, const FluidProperties& liquid, double film_viscosity,
                               double film_conductivity);
constexpr auto QH1695 = oil_film_transfer_group;

}  // namespace exchanger
