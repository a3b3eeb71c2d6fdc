#pragma once
#include "exchanger/common/position_driver.h"

namespace exchanger {

/// What the plant asks of its liquid subcooler, and what it keeps of it from pass to pass.
struct SubcoolerCall {
  // asked
  bool trace = false;
  Int unit_pass = 0;
  Real refrigerant_flow = 0;                            // kg/s
  Real condenser_inlet = 0;                             // °C, cooling water as the job gives it
  Real reference_temperature = 0, companion_value = 0;  // of the secondary medium
  // kept
  Int calls = 0;
  Real subcooling = 0;  // K by which the liquid was cooled
};

/// Whether the subcooler is rated by its selection, after the cycle.
bool is_rated_by_selection();

DriverAnswer rate_subcooler(SubcoolerCall& call);
constexpr auto QH1121 = rate_subcooler;

}  // namespace exchanger
