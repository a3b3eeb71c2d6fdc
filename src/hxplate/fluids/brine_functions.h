#pragma once
#include "hxplate/fluids/property_function.h"

namespace hxplate {

// Secondary fluids by model code and concentration in %: water, the two salt brines, the two glycols, and density and
// viscosity of the heat transfer oil. Empty for any other code, and for a solution without its concentration.

PropertyFunction BrineDensity(int code, float concentration);
PropertyFunction BrineSpecificHeat(int code, float concentration);
PropertyFunction BrineConductivity(int code, float concentration);
/// mPa s; that of pure water alone is in poise.
PropertyFunction BrineViscosity(int code, float concentration);

/// The brines of the codes `brine_by_concentration` and `brine_by_freezing_point`.
struct SpecialBrine {
  PropertyFunction density, specificHeat, conductivity, viscosity;
  float freezingTemperature = not_given;
};

/// `value` is the concentration in %, or the freezing point in K below 0 °C. All empty for other codes.
SpecialBrine MakeSpecialBrine(int code, float value);

}  // namespace hxplate
