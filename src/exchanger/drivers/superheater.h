#pragma once
#include "exchanger/common/position_driver.h"
#include "records/stage.h"
#include "records/stage_data.h"

// Suction superheaters: the liquid on its way to the evaporator warms the suction gas.

namespace exchanger {

/// What the plant asks of the suction superheater of a stage, and what it keeps of it from pass to pass.
struct SuperheaterCall {
  // asked
  records::Stage stage = records::Stage::high;
  bool trace = false;
  Real liquid_saturation_drop = 0;  // K, losses of the liquid between condenser and superheater
  Real liquid_cooling = 0;          // K, by subcooler and economizer
  Real gas_saturation_drop = 0;     // K, losses of the gas between evaporator and superheater
  Real gas_superheat = 0;           // K, of the gas that enters
  // kept
  Real gas_rise = 0;     // K by which the gas is warmed
  Real gas_drop = 0;     // K, pressure loss of the gas
  Real liquid_drop = 0;  // K by which the liquid is cooled
};

DriverAnswer rate_superheater(SuperheaterCall& call);
constexpr auto QH0684 = rate_superheater;

/// The superheater that is only stated ("SIMU"): the gas is warmed from inlet to outlet of side 2, side 1 pays for it.
/// Media, references, flows, side 2 and the inlet of side 1 are given. Status 1: no flow or no heat, 3 and 4:
/// properties of side 1 and 2.
void rate_simple_superheater(records::SinglePhaseDuty& duty, Status& status);
constexpr auto QH0855 = rate_simple_superheater;

}  // namespace exchanger
