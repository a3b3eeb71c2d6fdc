#pragma once
#include "base/types.h"

// The US customary units in which the second brand rates.

namespace screw::us {

/// US value = SI value · factor + offset.
struct Unit {
  double factor, offset = 0;

  constexpr Real from_si(double value) const { return Real(value * factor + offset); }
  constexpr Real to_si(double value) const { return Real((value - offset) / factor); }
};

constexpr Unit plain{1};
constexpr Unit fahrenheit{1.8, 32};                  // °C
constexpr Unit fahrenheit_difference{1.8};           // K
constexpr Unit psi{0.0001450377};                    // Pa
constexpr Unit tons{0.284345};                       // kW of refrigeration
constexpr Unit kbtu_per_hour{3.412128};              // kW of heat
constexpr Unit horsepower{1.340483};                 // kW at the shaft
constexpr Unit btu_per_pound{0.429923};              // kJ/kg
constexpr Unit cubic_feet_per_pound{16.01846};       // m³/kg
constexpr Unit pounds_per_minute{60 * 2.204622};     // kg/s
constexpr Unit pounds_per_cubic_foot{1 / 16.01846};  // kg/m³
constexpr Unit gallons_per_minute{15850.32};         // m³/s
constexpr Unit rpm{60};                              // 1/s

}  // namespace screw::us
