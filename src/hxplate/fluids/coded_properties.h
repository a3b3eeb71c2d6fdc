#pragma once
#include "hxplate/fluids/property_function.h"

// Built-in correlations by model code and concentration in %. A code without one gives an empty function.

namespace hxplate {

PropertyFunction DensityByCode(int code, float concentration);
PropertyFunction SpecificHeatByCode(int code, float concentration);
PropertyFunction ConductivityByCode(int code, float concentration);
PropertyFunction GasViscosityByCode(int code);
/// For the oils the concentration is their grade.
PropertyFunction LiquidViscosityByCode(int code, float concentration);

/// °C; not given beyond the concentrations for which it is known.
float FreezingTemperatureByCode(int code, float concentration);

/// The temperature below which the correlations of this code are not to be used; not given when there is none.
float LowestTemperatureByCode(int code, float concentration);

/// Pa, at T in °C.
double WaterSaturationPressure(double T);

/// The vapour specific heat of ammonia from its Martin-Hou equation. Without a pressure it is taken at
/// `vapourPressure`, or at 1 bar when that is empty.
PropertyFunction MartinHouVapourCp(PropertyFunction vapourDensity, PropertyFunction vapourPressure);

}  // namespace hxplate
