#pragma once
#include "exchanger/common/position_driver.h"
#include "exchanger/two_phase/part_condensation.h"

namespace exchanger {

/// What the plant asks of its discharge desuperheater, and what it keeps of it from pass to pass.
struct DesuperheaterCall {
  // asked
  bool trace = false;
  Int condenser_ratings = 0;
  Real reference_temperature = 0, companion_value = 0;  // of the secondary medium
  Real refrigerant_flow = 0;                            // kg/s
  // kept
  SurfaceSplit split;
  Real pressure_drop = 0;  // refrigerant side, K (Pa with the pressure-unit switch)
};

DriverAnswer rate_desuperheater(DesuperheaterCall& call);
constexpr auto QH0709 = rate_desuperheater;

}  // namespace exchanger
