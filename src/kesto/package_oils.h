#pragma once
#include "base/types.h"

// The second brand's lubricating oils, by their number.

namespace kesto {

struct OilProperties {
  double density = 0;              // lb/gal
  double cp = 0;                   // Btu/(lbm °F)
  double enthalpy = 0;             // Btu/lbm, 0 at absolute zero
  double viscosity = 0;            // cP
  double kinematic_viscosity = 0;  // cSt
  double conductivity = 0;         // Btu/(h ft °F)
};

constexpr Status oil_not_available = 1;
constexpr Status oil_without_conductivity = -32;  // all other values hold

/// At `t` in °F. An oil that is not available shows a box and sets all but the enthalpy to 0.
Status look_up_oil(Int oil, double t, OilProperties& properties);
constexpr auto GETOILPROPS_S = look_up_oil;

/// The same for a caller that has no use for the status.
OilProperties oil_properties(Int oil, double t);

/// The same without the viscosities, which cost ten times the rest: for the energy balances.
OilProperties caloric_oil_properties(Int oil, double t);

}  // namespace kesto
