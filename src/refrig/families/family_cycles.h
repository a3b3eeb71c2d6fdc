#pragma once
#include "refrig/common/cycle_input.h"

// Cycle properties of the refrigerants with a formula family: the part of `compute_cycle_properties` that their codes
// reach. They fill `records::cycle_state` with the status of every member. Status 1: `limit` is the temperature that
// was overstepped, 4: not a code of this family, 10: a member failed.

namespace refrig {

/// Medium codes 1 to 12 except 7.
Status compute_cfc_cycle(Int medium, const CycleInput& cycle, Real& limit);
constexpr auto QH1285 = compute_cfc_cycle;

Status compute_r23_cycle(const CycleInput& cycle, Real& limit);
constexpr auto QH1330 = compute_r23_cycle;
Status compute_r13b1_cycle(const CycleInput& cycle, Real& limit);
constexpr auto QH1284 = compute_r13b1_cycle;
Status compute_r134a_cycle(const CycleInput& cycle, Real& limit);
constexpr auto QH1282 = compute_r134a_cycle;
Status compute_r717_cycle(const CycleInput& cycle, Real& limit);
constexpr auto QH1283 = compute_r717_cycle;

}  // namespace refrig
