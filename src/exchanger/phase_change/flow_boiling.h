#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "records/cycle_state.h"

// Refrigerant that boils while it flows through tubes. Coefficients in W/(m² K) refer to the inner surface, 0 on
// failure; `temperature_change` is the pressure loss as fall of the saturation temperature in K.

namespace exchanger {

/// The refrigerant in the tubes and the heat that it takes up.
struct BoilingRefrigerant {
  Int medium = 0;
  Real capacity = 0;                // kW
  Real saturation_temperature = 0;  // °C
  records::CycleValues states;      // suction and evaporating group at that temperature, refrigerating effect
};

// B. Pierre's correlations for three kinds of tubes. Status 1: refrigerant data, 2: tube data missing or not fitting.

/// Finned tubes (type 1); also corrects for the glide of a blend.
Real finned_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                     Real& temperature_change, Status& status);
constexpr auto QH0018 = finned_tube_boiling_coefficient;

/// Tubes with fins inside (type 3).
Real inner_finned_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                           Real& temperature_change, Status& status);
constexpr auto QH0079 = inner_finned_tube_boiling_coefficient;

/// Plain tubes (type 7).
Real plain_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                    Real& temperature_change, Status& status);
constexpr auto QH0222 = plain_tube_boiling_coefficient;

namespace circulation_status {
constexpr Status boils_too_fast = 2;
}  // namespace circulation_status

/// Tubes through which more refrigerant flows than evaporates: `circulation` times as much, at least once.
/// Status 1: data missing, 2: boils too fast for the correlation; the coefficient is good, the loss is not computed.
Real circulation_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                     Real circulation, Real& temperature_change, Status& status);
constexpr auto QH0048 = circulation_boiling_coefficient;

/// Factor of `circulation_boiling_coefficient` for a refrigerant; those without one of their own go by their molar
/// mass.
Real circulation_boiling_factor(Int medium);
constexpr auto QH1035 = circulation_boiling_factor;

/// A blend that boils in one tube.
struct GlidingFlow {
  Real mass_flow = 0;  // kg/s
  Real quality = 0;    // share of vapour
  Real heat_flux = 0;  // kW/m²
  Real diameter = 0, section = 0;
  Real glide = 0;             // K, from bubble to dew point
  Real refrigerating_effect;  // kJ/kg, over which the glide spreads
  Real latent_heat = 0;       // kJ/kg
  Real liquid_density = 0, liquid_viscosity = 0;
  FluidProperties vapour;
};

/// The coefficient of a blend, from what a pure refrigerant of its properties would have (`coefficient`): the more
/// volatile component leaves the wall first, and the vapour has to be warmed. Never above `coefficient`.
/// Status 1: an input out of range.
Real correct_boiling_for_glide(Real coefficient, const GlidingFlow& flow, Status& status);
constexpr auto QH1096 = correct_boiling_for_glide;

}  // namespace exchanger
