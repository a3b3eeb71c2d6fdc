#pragma once
#include "base/types.h"

namespace auxfluids {

/// Answers of the exchanger drivers within the unit's cycle.
enum class CycleAnswer : Int {
  done = 0,
  failed = 1,     // errors are in message slot 5
  new_pass = 2,   // an evaporating temperature was changed: compute the unit again
  stopped = 8,    // the user stopped the computation
  suspended = 9,  // a resumable run goes on later
};

/// Rates the unit's ice machines (drums in water that the evaporating refrigerant cools) from `unit_order_link` and
/// writes capacity, ice production and drum speed there. The temperatures in °C are those of the two stages' records;
/// the one of the stage that feeds the machine moves towards the balance of compressor and machine.
CycleAnswer QH0229(bool trace, Real& high_stage_evaporating, Real& low_stage_evaporating);
constexpr auto rate_ice_machine = QH0229;

}  // namespace auxfluids
