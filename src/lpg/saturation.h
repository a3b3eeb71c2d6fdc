#pragma once
#include "lpg/phase_state.h"
#include "lpg/saturation_point.h"

// Bubble and dew points of the slot's mixture.

namespace lpg {

/// Bubble-point and dew-point pressure in Pa at °C, temperature in °C at Pa.
/// Status 1: bad input or mixture, above 200: no saturation point. The value is then 0.
Real QH0775(Real celsius, Status& status);
constexpr auto bubble_pressure = QH0775;
Real QH1003(Real celsius, Status& status);
constexpr auto dew_pressure = QH1003;
Real QH0776(Real pressure, Status& status);
constexpr auto bubble_temperature = QH0776;
Real QH1002(Real pressure, Status& status);
constexpr auto dew_temperature = QH1002;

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
Status QH0916(const Feed& feed, SaturationMode mode, SaturationPoints& points, LpgPhases& phases);
constexpr auto find_saturation = QH0916;

/// Bubble point (`vapour_fraction` 0) or dew point (1) of the mole fractions `x` at the value that is not sought, in K
/// and atm. False: there is none. The mixture must be loaded.
bool find_phase_boundary(Sought sought, const Fractions& x, double vapour_fraction, TwoPhases& point);

}  // namespace lpg
