/*
 * Progress marks of one unit computation in a single global record; the economizer and oil cooler
 * marks exist per stage, the others once.
 */
#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Where the running unit computation stands.

namespace records {

/// unit_run_flags
struct UnitRunFlags {
  Logical resumable_run;
  Logical pending;
  Logical stage_pass_done;
  Int resume_point = 0;
  Logical cycle_done;
  PerStage<Logical> economizer_done;
  PerStage<Logical> oil_cooler_done;
  Logical oil_check_done;
  Logical motor_step_done;
  Logical separator_step_done;
  Logical interstage_step_done;
  Logical exchanger_route_done;
  Logical selection_pending;
  Logical load_display;
};
// Keeps the record copyable as plain bytes; a member that owns memory would break this.
static_assert(std::is_trivially_copyable_v<UnitRunFlags>);

extern UnitRunFlags unit_run_flags;

}  // namespace records
