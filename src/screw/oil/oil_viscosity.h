#pragma once
#include "base/types.h"

namespace screw {

enum class OilCheck : Int { full = 1, solution = 2, solution_of_concentration = 3 };

/// Oil number: the user has given all properties, the viscosity in Pa s.
constexpr Int user_defined_oil = 999;

/// Question and answer of `check_oil_viscosity`.
struct OilState {
  Int type_code = 0;
  Real speed = 0;                   // 1/s
  Int oil_number = 351;             // 301 to 399, or `user_defined_oil`: nothing is computed
  Real solution_temperature = 0;    // °C, where the refrigerant is dissolved
  Real saturation_temperature = 0;  // °C, of the refrigerant there; an answer of `solution_of_concentration`
  Real oil_temperature = 0;         // °C, where the viscosity counts
  // Answer
  Real concentration = 100;  // %; given for `solution_of_concentration`
  Real density = 0;          // kg/m³
  Real heat_capacity = 0;    // kJ/(kg K)
  Real viscosity = 0;        // m²/s
  Real conductivity = 0;     // W/(m K)
  Real limit_value = 0;      // of the last message, 0 when none
};

/// Properties of the compressor's oil with the refrigerant that it holds, and the viscosity that the compressor needs.
/// Warnings, and the note `pure_oil_used`, go to the current message slot.
/// Status 1: refrigerant or oil unknown, or no solution.
void check_oil_viscosity(OilCheck check, OilState& oil, Status& status);
constexpr auto QH0967 = check_oil_viscosity;

/// Lowest viscosity in m²/s that type codes 37 to 41 allow at `speed` (1/s).
/// Status 1: another type code, 2: speed out of range; the value is 999.9 then.
Real find_minimum_oil_viscosity(Int type_code, Real speed, Status& status);
constexpr auto QH1743 = find_minimum_oil_viscosity;

}  // namespace screw
