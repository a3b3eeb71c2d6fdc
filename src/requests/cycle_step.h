#pragma once
#include "base/types.h"

namespace requests {

/// Keeps how strong the brines of evaporator and condenser are given.
void remember_brine_strengths();
/// Gives them back, for a calculation that begins anew.
void put_back_brine_strengths();
/// The calculation raises the strength of a brine that would freeze, and lowers one behind its lowest freezing point.
/// A note at its exchanger says so.
void report_brine_strengths();

/// One step of the unit's cycle; the first one also sets up its media and starts the clock. While `status` is 0 and
/// `unit_run_flags.cycle_done` is not set, call again. `elapsed` is the time in s that the cycle took, once it is done.
/// On failure the components are marked as not available.
void take_cycle_step(Real& elapsed, Status& status);
constexpr auto QH0480 = take_cycle_step;

}  // namespace requests
