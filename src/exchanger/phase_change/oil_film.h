#pragma once
#include "base/types.h"
#include "exchanger/phase_change/flow_boiling.h"

// The film of oil that dry expansion leaves on the walls of the tubes. Resistances in m² K/W.

namespace exchanger {

/// Resistance of the film in ammonia evaporators on the inner surface. `velocity` of the vapour that leaves the tubes
/// in m/s: the slower, the more oil stays, until it runs off. `celsius` is the evaporating temperature.
Real QH1694(double velocity, double celsius);
constexpr auto r717_oil_film_resistance = QH1694;

/// Resistance of the film with any other refrigerant on the outer surface. `mass_flux` in kg/(m² s).
Real QH1696(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant, double mass_flux);
constexpr auto oil_film_resistance = QH1696;

/// Conductivity of the film, W/(m K).
double QH1692(Int medium, double celsius);
constexpr auto oil_film_conductivity = QH1692;

/// Viscosity of the film, mPa s, in which a fifth is refrigerant of the specific volume `liquid_volume`.
double QH1693(Int medium, double celsius, double liquid_volume);
constexpr auto oil_film_viscosity = QH1693;

/// What the flow above a film of this viscosity (mPa s) and conductivity transfers, W/(m² K). `liquid` is the
/// refrigerant's.
double QH1695(double mass_flux, double diameter, const FluidProperties& liquid, double film_viscosity,
              double film_conductivity);
constexpr auto oil_film_transfer_group = QH1695;

}  // namespace exchanger
