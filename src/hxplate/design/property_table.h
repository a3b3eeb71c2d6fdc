#pragma once
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "hxplate/fluids/side_fluid.h"

// The few rows of properties from which the channel model fits all that it knows of a side's fluid.

namespace hxplate {

struct Span {
  float low = not_given, middle = not_given, high = not_given;
  std::array<float, 3> values() const { return {low, middle, high}; }
};

/// Where a side's rows are wanted: °C and Pa.
struct SideRanges {
  Span liquid, saturation, gas;
  float gasPressure = not_given;
  float mixturePressure = not_given;  ///< a mixture's table holds for this one pressure
};

struct PhysTable {
  enum class Kind { liquid = 1, two_phase = 2, gas = 3, mixture = 4 };

  struct VapourRow {
    float T = not_given, x = not_given, pressure = not_given, surfaceTension = not_given, latentHeat = not_given;
    float specificHeat = not_given, conductivity = not_given, viscosity = not_given, glide = not_given;
    // Of a mixture.
    float molarMass = not_given;
    float inertFactor = 1;           ///< R: how much faster the inert gases' share grows than the vapour shrinks
    float heatRatio = not_given;     ///< fid: all heat given off over the vapour's sensible heat
    float boilingSlope = not_given;  ///< dTdP, K/Pa
  };
  struct LiquidRow {
    float T = not_given, density = not_given, specificHeat = not_given, conductivity = not_given;
    float viscosity = not_given, flowIndex = not_given;
    // Of a mixture. The critical values are its vapour's.
    float pressure = not_given, massShare = 1, criticalTemperature = not_given, criticalPressure = not_given;
  };
  struct GasRow {
    float T, pressure, specificHeat, conductivity, viscosity;
  };

  Kind kind = Kind::liquid;
  std::string name;
  float criticalPressure = not_given, criticalTemperature = not_given, molarMass = not_given;
  std::array<float, 2> boilingRange{not_given, not_given};  ///< of a mixture's two groups, K
  std::vector<VapourRow> vapour;                            ///< a mixture's go from its dew point down
  std::vector<LiquidRow> liquid, secondLiquid;
  std::vector<GasRow> gas;
};

/// None for a stream that the channel model has no table for, or without an equilibrium.
std::optional<PhysTable> FillPhysTable(const SideFluid& fluid, const SideRanges& ranges);

}  // namespace hxplate
