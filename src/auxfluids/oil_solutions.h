#pragma once
#include "base/types.h"

// Refrigerant dissolved in compressor oil.

namespace auxfluids {

enum class SolutionOperation : Int {
  properties = 1,   // density to viscosity; an oil share of 0 is found first
  equilibrium = 2,  // oil share from the saturation temperature, or the reverse; no properties
};

/// Question and answer of `find_solution_properties`. Share and saturation temperature come back.
struct OilSolution {
  Int refrigerant = 0;              // medium code 1 to 99
  Int oil = 0;                      // medium code 300 to 399
  Real temperature = 0;             // °C
  Real saturation_temperature = 0;  // °C of the refrigerant at the pressure over the solution
  Real oil_share = 0;               // % by mass, 0 = to be found, 100 = pure oil
  Real density = 0;                 // kg/m³
  Real heat_capacity = 0;           // kJ/(kg K)
  Real conductivity = 0;            // W/(m K)
  Real viscosity = 0;               // Pa s
};

/// Status 1: saturation temperature above the temperature, 2: no data for this oil or refrigerant code, 3: saturation
/// data of the refrigerant failed, 4: no share fits, 5: this pair was never measured, 6: refrigerant properties failed.
/// `properties` takes pure oil where no share can be found. The refrigerant is that of the current medium slot, or the
/// plant's in slot 1 when the current one holds another fluid.
Status find_solution_properties(SolutionOperation operation, OilSolution& solution);
constexpr auto QH1513 = find_solution_properties;

/// The same; `detail` repeats the status.
Status find_detailed_solution_properties(SolutionOperation operation, OilSolution& solution, Status& detail);
constexpr auto QH0257 = find_detailed_solution_properties;

/// Oil share in % of the solution in the exchanger at `position` (1 to 9) at `celsius`. Mode 1 finds the share from the
/// equilibrium temperature, mode 2 the reverse; both come back. `oil` 999 is pure oil. A pair without an answer counts
/// as pure oil, and the exchanger's note `pure_oil_used` says so. Status 1: wrong refrigerant or oil code, with an
/// error.
Status find_oil_share(Int mode, Int position, Int refrigerant, Int oil, Real celsius, Real& oil_share,
                      Real& equilibrium_temperature);
constexpr auto QH0258 = find_oil_share;

}  // namespace auxfluids
