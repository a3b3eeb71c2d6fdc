/*
 * Supplies refrigerant states at an exchanger's own temperatures and lowers film coefficients for
 * mixtures. The states are computed in the plant's global cycle record, which is borrowed for the
 * purpose and put back afterwards. The mixture correction reads only the composition in the
 * current medium slot.
 */
#include "exchanger/common/refrigerant_values.h"

#include <algorithm>

#include "records/medium_slots.h"
#include "records/unit_results.h"
#include "refrig/properties/cycle_properties.h"

namespace exchanger {

Status copy_cycle_values(Int refrigerant, const RefrigerantTemperatures& at, records::CycleValues& values) {
  auto& live = records::cycle_state.value;
  // A full copy, because the computations below overwrite the live record.
  const records::CycleValues plant = live;
  // A transfer computation would read the temperatures as pressures.
  Logical& transfer = records::unit_results.switches.cycle_transfer;
  const Logical plant_transfer = transfer;
  transfer = false;
  Status status = 0;
  // Both passes write into the same live record, which then holds the suction and the evaporating
  // values together.
  for (const auto mode : {refrig::CycleMode::suction, refrig::CycleMode::evaporating}) {
    Real limit;
    refrig::compute_cycle_properties(refrigerant,
                                     {.mode = mode,
                                      .te = at.saturation,
                                      .tc = std::max(at.saturation, at.liquid),
                                      .liquid = at.liquid,
                                      .suction = at.vapour},
                                     limit, status);
    if (status != 0) break;
  }
  // After a failure `values` stays as the caller had it, while switch and record are restored
  // either way.
  if (status == 0) values = live;
  transfer = plant_transfer;
  live = plant;
  return status;
}

Real correct_coefficient_for_mixture(Real coefficient) {
  const auto& slot = records::medium_slots.slot[records::medium_slots.current_slot - 1];
  const int count = std::clamp(slot.component_count, 0, 15);
  // The range holds at least one element, so the search has something to point at even for a count
  // of 0.
  const double largest = std::max(0.0, *std::max_element(slot.composition, slot.composition + std::max(count, 1)));
  if (largest == 0 || count == 0) return coefficient;
  if (largest <= 0.4) return 0.4f * coefficient;
  const double above = 5 * (largest - 0.4);
  // Rises from 0.4 at a share of 0.4 to 1 for a pure fluid: a share of 0.7 gives 1.5² / 15 + 0.4 =
  // 0.55.
  return Real((above * above / 15 + 0.4) * coefficient);
}

}  // namespace exchanger
