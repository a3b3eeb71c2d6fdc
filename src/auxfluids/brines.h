#pragma once
#include "base/types.h"

// Properties of whatever flows on the secondary side of an exchanger: water, brines, oils, air, a second refrigerant.

namespace auxfluids {

/// Phase flags of `find_medium_properties`.
enum MediumPhase : Int { medium_liquid = 0, medium_gas = 1, medium_frozen = 3 };

/// Question and answer of `find_medium_properties`.
struct MediumProperties {
  Int medium = 200;      // medium code: refrigerants 1 to 199, water and brines 200 to 260, oils 300 to 399, air 400
  Int refrigerant = 0;   // refrigerant that is dissolved in an oil
  Real temperature = 0;  // °C
  Real pressure = 0;     // Pa, of gases
  // Each fixes the other one, which comes back. Brines: freezing temperature °C and concentration %, the concentration
  // wins when both are given. Refrigerants: saturation temperature °C and pressure Pa, a reference below -900 means
  // "from the pressure". Oils: saturation temperature °C of the refrigerant and oil share %.
  Real reference = 0;
  Real companion = 0;
  // Answer
  Real viscosity = 0;      // Pa s
  Real conductivity = 0;   // W/(m K)
  Real heat_capacity = 0;  // kJ/(kg K)
  Real density = 0;        // kg/m³
  Real lowest = 0;         // °C, lowest reference temperature
  Real span = 0;           // K, largest difference of temperature and reference temperature
  Real highest = 0;        // °C, highest reference temperature
  Int phase = medium_liquid;
};

namespace medium_status {
constexpr Status refrigerant_failed = 4;
constexpr Status no_oil_data = 5;
}  // namespace medium_status

/// Fills the answer of `state`. Status 1: medium unknown, brine below its freezing temperature (the properties are
/// there all the same) or oil data failed; 4: refrigerant properties failed; 5: no data for this oil.
/// Refrigerant codes from 30 on need their fluid in the current medium slot.
Status find_medium_properties(MediumProperties& state);
constexpr auto QH1460 = find_medium_properties;

/// Viscosity in Pa s of a liquid, known as `viscosity`, when it is warmer by `difference` K.
/// Status 1 and 1e30 when the viscosity is not positive.
Real shifted_viscosity(Real viscosity, Real difference, Status& status);
constexpr auto QH0934 = shifted_viscosity;

/// The four properties of a liquid, units as in `MediumProperties`.
struct LiquidProperties {
  Real density = 0;
  Real heat_capacity = 0;
  Real viscosity = 0;
  Real conductivity = 0;
};

/// Properties of a liquid, known as `known`, when it is warmer by `difference` K.
/// Status 1: viscosity is not positive; then only the viscosity of `shifted` is set, to 1e30.
Status shift_liquid_properties(Real difference, const LiquidProperties& known, LiquidProperties& shifted);
constexpr auto QH1115 = shift_liquid_properties;

}  // namespace auxfluids
