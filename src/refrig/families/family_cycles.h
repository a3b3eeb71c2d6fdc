#pragma once
#include "refrig/common/cycle_input.h"

// Cycle properties of the refrigerants with a formula family: the part of `compute_cycle_properties` that their codes
// reach. They fill `records::cycle_state` with the status of every member. Status 1: `limit` is the temperature that
// was overstepped, 4: not a code of this family, 10: a member failed.

namespace refrig {

/// Medium codes 1 to 12 except 7.
Status QH1285(Int medium, const CycleInput& cycle, Real& limit);
constexpr auto compute_cfc_cycle = QH1285;

Status QH1330(const CycleInput& cycle, Real& limit);
constexpr auto compute_r23_cycle = QH1330;
Status QH1284(const CycleInput& cycle, Real& limit);
constexpr auto compute_r13b1_cycle = QH1284;
Status QH1282(const CycleInput& cycle, Real& limit);
constexpr auto compute_r134a_cycle = QH1282;
Status QH1283(const CycleInput& cycle, Real& limit);
constexpr auto compute_r717_cycle = QH1283;

}  // namespace refrig
