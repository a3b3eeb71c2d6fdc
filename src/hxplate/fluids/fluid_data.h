#pragma once
#include <algorithm>
#include <array>
#include <string>

#include "hxplate/types/values.h"

// What is known of a fluid: a record of the fluid database, or the content of a user's property file.
// Units: °C, Pa, kg/m³, J/(kg K), W/(m K), mPa s, J/kg, kg/kmol.

namespace hxplate {

/// The values of one property at the three reference temperatures, or those temperatures themselves.
using ThreePoints = std::array<float, 3>;
constexpr ThreePoints no_values{not_given, not_given, not_given};

inline int CountGiven(const ThreePoints& points) {
  return int(std::ranges::count_if(points, [](float value) { return given(value); }));
}
inline bool AnyGiven(const ThreePoints& points) {
  return CountGiven(points) > 0;
}

/// The temperatures between which a fluid's properties may be used.
struct TemperatureLimits {
  float lower = not_given, upper = not_given;
};

/// The model codes that the set-up of a fluid tells apart. A code chooses the built-in correlations that stand in for
/// the tables which a record lacks.
namespace model_code {
constexpr int steam = 0, water = 1, acid = 2, sodium_chloride = 3, calcium_chloride = 4, sugar = 5, graded_oil = 9,
              alcohol = 13, ethylene_glycol = 14, propylene_glycol = 15, air = 24, last_gas = 32, first_oil = 33,
              plain_oil = 35, last_oil = 45, heat_transfer_oil = 50, brine_by_concentration = 99,
              brine_by_freezing_point = 100;
}

/// Whether some properties of a fluid with this model code come from the reference equations of state.
constexpr bool IsReferenceFluidCode(int code) {
  return (code >= 53 && code <= 98) || (code >= 101 && code <= 104);
}

/// What a user's property file describes. Records of the database have none.
enum class PhaseMode { none = 0, liquid = 1, two_phase = 2, gas = 3, own_constants = 4 };

/// The part of a record that only fluids have which evaporate or condense.
struct VapourData {
  ThreePoints temperatures = no_values;
  TemperatureLimits limits;
  ThreePoints specificHeat = no_values, conductivity = no_values, viscosity = no_values;
  ThreePoints saturationPressure = no_values, latentHeat = no_values;
};

struct FluidData {
  int id = 0;
  std::string name;
  int modelCode = no_count;
  PhaseMode phaseMode = PhaseMode::none;

  // The liquid, or the gas of a record that is nothing else.
  ThreePoints temperatures = no_values;
  TemperatureLimits limits;
  ThreePoints density = no_values, specificHeat = no_values, conductivity = no_values, viscosity = no_values;
  ThreePoints consistencyIndex = no_values, flowIndex = no_values;  // of a liquid that is not Newtonian
  bool newtonian = true, gasFlag = false;

  float defaultConcentration = not_given, concentration = not_given;  // fractions
  float criticalTemperature = not_given, criticalPressure = not_given, molecularWeight = not_given;
  float diffusionVolume = not_given;
  VapourData vapour;

  std::string dataFolder;  // where the record came from: the files of the reference equations lie there too
};

/// The first thing that is wrong with a user's data.
Finding CheckLiquidData(const FluidData& data);
/// Checks the liquid part first. A record of phase mode gas gets its gas flag.
Finding CheckVapourData(FluidData& data);

/// Fills the record's temperature limits from its points: as far beyond them as the fits stay plausible.
void DeriveValues(FluidData& data);

/// All that a user's property file needs after reading: the check of its phase mode and, when it passes, the limits.
Finding CheckAndDerive(FluidData& data);

}  // namespace hxplate
