#pragma once
#include "refrig/common/cycle_input.h"

namespace refrig {

/// Where later searches of a transfer computation start: mol/L and K.
struct CycleStart {
  Real density = 0, temperature = 0;
};
extern CycleStart cycle_start;

/// Cycle properties of the fluid in the current medium slot, medium codes 60 to 99; loads the fluid. In a transfer
/// computation `te` and `tc` are the suction and condensing pressures in Pa.
/// Status 1: `limit` was overstepped, or no slope; 2: the fluid can't be loaded or has no latent heat; 10: the
/// equations failed or there is no refrigerating effect.
Status compute_reference_cycle(const CycleInput& cycle, Real& limit);
constexpr auto QH1482 = compute_reference_cycle;

}  // namespace refrig
