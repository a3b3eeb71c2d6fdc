#pragma once
#include "base/temperature.h"

// RurodUru speaks US units and computes in SI. Its Btu is the thermochemical one. Factors that differ in their last
// digits are meant so: published ratings rest on them.

namespace kestofluids {

constexpr double kelvin(double fahrenheit) {
  return (fahrenheit - 32) / 1.8 + base::zero_celsius;
}
constexpr double fahrenheit(double kelvin) {
  return (kelvin - base::zero_celsius) * 1.8 + 32;
}
constexpr double zero_fahrenheit = 459.67;  // °R
constexpr double rankine(double fahrenheit) {
  return fahrenheit + zero_fahrenheit;
}

// From US units: to m³/kg, Pa, J/kg, J/(kg K).
constexpr double volume_to_si = 0.06242796;
constexpr double pressure_to_si = 6894.8;
constexpr double energy_to_si = 2324.4;
constexpr double entropy_to_si = 4184;

// From SI: to ft³/lbm, psia, Btu/lbm, Btu/(lbm °R).
constexpr double volume_to_us = 16.018463;
constexpr double pressure_to_us = 1.4503684e-4;
constexpr double energy_to_us = 0.43021855 / 1000;
constexpr double entropy_to_us = 0.23900573 / 1000;
constexpr double heat_capacity_to_us = 0.239 / 1000;

constexpr double btu_per_psia_ft3 = 0.18517327;
constexpr double square_inches_per_foot = 144;
constexpr double gravity = 32.2;  // ft/s²

}  // namespace kestofluids
