#pragma once
#include "base/types.h"

namespace unit {

/// What ended the cycle of a unit without a result.
namespace cycle_status {
constexpr Status iteration = 1;  // too many passes, or input that can't be converted
constexpr Status compressor = 2;
constexpr Status evaporator = 3;
constexpr Status condenser = 4;
constexpr Status subcooler = 5;
constexpr Status ice_machine = 6;
constexpr Status high_superheater = 8;
constexpr Status low_superheater = 9;
constexpr Status desuperheater = 10;
}  // namespace cycle_status

/// Computes the refrigeration cycle of the unit: the operating point at which compressors, lines and exchangers agree.
/// In a resumable run each call does one step: call again while `unit_run_flags.pending` is set and `.cycle_done` is
/// not, and set `.resume_point` to -1 before a new computation. `full_load` lets a too big evaporator be adjusted.
/// On failure `status` is one of `cycle_status`, the unit's message slot names the component and its own slot the
/// reason.
void balance_plant(bool full_load, Status& status);
constexpr auto QH0285 = balance_plant;

/// Drops a cycle that a resumable run has left unfinished.
void forget_plant_cycle();

}  // namespace unit
