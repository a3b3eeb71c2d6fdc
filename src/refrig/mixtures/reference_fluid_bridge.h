#pragma once
#include "reffluid/saturation/saturation_state.h"
#include "refrig/common/state_phase.h"

// The reference equations for the fluid of the current medium slot, in the units of the property routines. The slot's
// fluid must be loaded (`load_reference_fluid`). Status 1: an input that has no answer, 2: the equations failed; the
// reason then stands in `REFLIB_MESSAGE`.

namespace refrig {

/// What the reference equations said last when they failed, behind the name of the step.
extern Text<255> REFLIB_MESSAGE;

enum class SaturationSide : Int { dew = 1, bubble = 2 };

/// Saturation pressure in Pa at °C and temperature in °C at Pa.
Real reference_saturation_pressure(SaturationSide side, Real celsius, Status& status);
constexpr auto QH1489 = reference_saturation_pressure;
Real reference_saturation_temperature(SaturationSide side, Real pressure, Status& status);
constexpr auto QH1492 = reference_saturation_temperature;

/// Temperature in °C at Pa and kJ/kg.
Real reference_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status);
constexpr auto QH1490 = reference_temperature_from_enthalpy;

enum class SinglePhase : Int { vapour = 1, liquid = 2 };

struct ReferenceState {
  Real enthalpy = 0, volume = 0, heat_capacity = 0, isochoric_heat_capacity = 0;
};
Status find_reference_state(SinglePhase phase, Real celsius, Real pressure, ReferenceState& state);
constexpr auto QH1487 = find_reference_state;

struct ReferenceTransport {
  Real viscosity = 0, conductivity = 0, volume = 0;
};
/// Status 1 also when the fluid is in the other phase there.
Status find_reference_transport(SinglePhase phase, Real celsius, Real pressure, ReferenceTransport& state);
constexpr auto QH1488 = find_reference_transport;

/// One phase of a saturated or two-phase state.
struct ReferencePhase {
  double enthalpy = 0, entropy = 0, heat_capacity = 0, conductivity = 0, viscosity = 0, volume = 0;
};

/// Dew and bubble point, pressures in Pa, temperatures in K.
struct ReferenceSaturation {
  double dew_pressure = 0, bubble_pressure = 0, dew_temperature = 0, bubble_temperature = 0;
  ReferencePhase vapour, liquid;
};
enum class SaturationGiven : Int { dew_temperature = 1, dew_pressure = 2, bubble_temperature = 3, bubble_pressure = 4 };
/// Starts from what `given` names; the other point lies at the same pressure or at the same temperature.
Status find_reference_saturation(SaturationGiven given, bool same_pressure, double pressure, double kelvin,
                                 ReferenceSaturation& state);
constexpr auto QH1022 = find_reference_saturation;

/// A state at a pressure (Pa) and one of temperature (K), enthalpy or entropy; the others come back.
struct ReferenceFlash {
  double pressure = 0, temperature = 0, enthalpy = 0, entropy = 0;
  Int phase = 0;  // a `StatePhase`
  double vapour_fraction = 0, vapour_mass_fraction = 0;
  ReferencePhase vapour{}, liquid{};
  reffluid::Composition vapour_mole{}, liquid_mole{}, vapour_mass{}, liquid_mass{};
};
enum class FlashGiven : Int { temperature = 1, enthalpy = 2, entropy = 3 };
Status flash_reference_fluid(FlashGiven given, ReferenceFlash& state);
constexpr auto QH1021 = flash_reference_fluid;

/// Mole fractions of the current slot as the reference equations take them: their sum is 1.
reffluid::Composition reference_composition();

/// Whether the reference equations failed; then `step` and their message go into `REFLIB_MESSAGE`. Warnings stand
/// beside good states.
bool reference_failed(std::string_view step, const reffluid::ErrorReport& report);

/// Where the search for a vapour at `pressure` (Pa) starts: `kelvin` and `density` (mol/L), or the dew point when that
/// is warmer, below which there is no vapour to search among.
void start_above_dew_point(double pressure, const reffluid::Composition& x, double& kelvin, double& density);

/// Viscosity in Pa s and conductivity in W/(m K) of a phase with the composition `x` at its `density` in mol/L. False
/// when the equations failed, as above.
bool find_phase_transport(double kelvin, double density, const reffluid::Composition& x, std::string_view step,
                          double& viscosity, double& conductivity);

}  // namespace refrig
