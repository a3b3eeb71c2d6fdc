#pragma once
#include "base/root_finder.h"
#include "base/types.h"

namespace exchanger {

/// Answers of an exchanger step within the unit's cycle.
enum class CycleAnswer : Int {
  done = 0,
  failed = 1,     // errors are in message slot 5
  new_pass = 2,   // an evaporating temperature was changed: compute the unit again
  suspended = 9,  // resumable run: call the unit's cycle again, it goes on at `resume_point`
};

/// Rates the unit's ice machines (drums that freeze water on evaporating refrigerant) from `unit_order_link` and
/// writes capacity, ice production and drum speed there. The temperatures in °C are those of the two stages' records;
/// the one of the stage that feeds the machines moves towards the balance of compressor and machine, which `balance`
/// keeps from pass to pass.
CycleAnswer rate_ice_machine(Real& high_stage_evaporating, Real& low_stage_evaporating, base::Agreement& balance);
constexpr auto QH0229 = rate_ice_machine;

}  // namespace exchanger
