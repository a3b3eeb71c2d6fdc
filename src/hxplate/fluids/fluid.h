#pragma once
#include <memory>
#include <string>

#include "hxplate/fluids/fluid_data.h"
#include "hxplate/fluids/property_function.h"

namespace hxplate {

/// The phase codes of a duty side: which part of a fluid's data it uses.
namespace phase_code {
constexpr int free = 0, all_vapour = 1, all_liquid = 2, not_read = 3;
}

class ReferenceFluid;

/// The properties of one fluid, in the units of `FluidData`. Ask `fluid.density(T, p)` or `fluid.molarMass()`.
struct Fluid {
  Fluid() = default;
  /// For each property the record's table, else a gas law or the correlation of the record's model code.
  Fluid(const FluidData& data, int phaseCode);

  int id = 0;
  std::string name;
  int modelCode = no_count;
  float concentration = not_given;  // %
  bool gasFlag = false;             // an inert gas
  bool twoPhaseFlag = false;        // it may evaporate and condense
  bool newtonian = true;
  bool codeZero = false;  // steam
  TemperatureLimits liquidLimits, vapourLimits;

  PropertyFunction molarMass;  // 1 when the record has none
  PropertyFunction criticalTemperature, criticalPressure, diffusionVolume, freezingTemperature, realGasFactor;

  // The liquid, or the gas of a fluid that is nothing else. Where it is not Newtonian, viscosity is its consistency.
  PropertyFunction density, specificHeat, conductivity, viscosity, flowIndex;

  // Empty unless the fluid is two-phase.
  PropertyFunction vapourDensity, vapourSpecificHeat, vapourConductivity, vapourViscosity, latentHeat;
  PropertyFunction vapourPressure;  // without x the bubble line; `Inverse` is the saturation temperature

  // Empty unless it is a reference fluid too.
  PropertyFunction glide;           // dew minus bubble temperature, K
  PropertyFunction surfaceTension;  // N/m
  std::shared_ptr<ReferenceFluid> reference;

  /// Whether there are density, specific heat, conductivity and viscosity. Not every model code has all four, and a
  /// solution needs its concentration.
  bool is_complete() const { return density && specificHeat && conductivity && viscosity; }

  /// Correction of the vapour pressure `ps` for the total pressure `p`; 1 with `skip`.
  double PoyntingFactor(double T, double p, double ps, bool skip) const;
  /// Vapour over liquid mole fraction at the pressure `q`, within 1e-25 and 1e25.
  double EquilibriumRatio(double T, double p, double q, double ps, bool skip) const;
};

}  // namespace hxplate
