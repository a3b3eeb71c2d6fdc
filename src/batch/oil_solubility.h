#pragma once
#include "base/types.h"

// How much refrigerant an oil takes up, as the library finds it from the measured pairs.

namespace batch {

enum class SolubilityTask : Int { find_share = 1, find_pressure = 2 };

/// Question and answer of `solve_oil_solubility`.
struct Solubility {
  Int medium = 0;                   // of the refrigerant
  Int oil = 0;                      // 351 to 363
  Real temperature = 0;             // °C, of the solution
  Real saturation_temperature = 0;  // °C, of the pure refrigerant at `pressure`; given for `find_share`
  Real oil_share = 0;               // % by mass; given for `find_pressure`
  Real refrigerant_share = 0;       // %
  Real pressure = 0;                // Pa, over the solution
};

namespace solubility_status {
constexpr Status too_cold = 1;  // the solution is colder than the saturated refrigerant
constexpr Status unknown_medium = 2, no_saturation = 3, no_convergence = 4, not_measured = 5;
}  // namespace solubility_status

/// Completes `solution`. Leaves the current medium slot on its bubble side.
Status solve_oil_solubility(SolubilityTask task, Solubility& solution);
constexpr auto QH1510 = solve_oil_solubility;

}  // namespace batch
