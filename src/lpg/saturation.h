#pragma once
#include "lpg/phase_state.h"
#include "lpg/saturation_point.h"

// Bubble and dew points of the slot's mixture.

namespace lpg {

/// Bubble-point and dew-point pressure in Pa at °C, temperature in °C at Pa.
/// Status 1: bad input or mixture, above 200: no saturation point. The value is then 0.
Real bubble_pressure(Real celsius, Status& status);
constexpr auto QH0775 = bubble_pressure;
Real dew_pressure(Real celsius, Status& status);
constexpr auto QH1003 = dew_pressure;
Real bubble_temperature(Real pressure, Status& status);
constexpr auto QH0776 = bubble_temperature;
Real dew_temperature(Real pressure, Status& status);
constexpr auto QH1002 = dew_temperature;

/// Both phases of a saturated or two-phase state.
struct LpgPhases {
  Fractions vapour_mole{}, liquid_mole{}, vapour_mass{}, liquid_mass{};  // fractions of the components
  LpgState vapour, liquid;
};

enum class SaturationMode : Int {
  dew_pressure = 1,
  bubble_pressure = 2,
  both_pressures = 3,
  dew_temperature = 4,
  bubble_temperature = 5,
  both_temperatures = 6,
};

/// Pressures in Pa, temperatures in K.
struct SaturationPoints {
  double pressure = 0, dew_pressure = 0, bubble_pressure = 0;
  double temperature = 0, dew_temperature = 0, bubble_temperature = 0;
};

/// Finds what `mode` names from `points.temperature` or `points.pressure`; the single points also replace the other one
/// of these two. Status 1 bad input, 2 no saturation point.
Status find_saturation(const Feed& feed, SaturationMode mode, SaturationPoints& points, LpgPhases& phases);
constexpr auto QH0916 = find_saturation;

/// Bubble point (`vapour_fraction` 0) or dew point (1) of the mole fractions `x` at the value that is not sought, in K
/// and atm. False: there is none. The mixture must be loaded.
bool find_phase_boundary(Sought sought, const Fractions& x, double vapour_fraction, TwoPhases& point);

}  // namespace lpg
