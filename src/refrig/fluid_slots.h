#pragma once
#include "base/types.h"

// A medium slot holds the fluid that property calls answer for. Callers choose the slot with
// `records::medium_slots.current_slot` and put the old number back.

namespace refrig {

/// Fills the current slot with the fluid of `medium` and makes its model ready. For the mixtures of the user's own
/// (codes 30 and 60) the caller has filled `component_count`, `component`, `composition` and `composition_kind`.
/// Status 1: code outside 1 to 99, 2: no slot, no such fluid or its model could not be set up.
void QH1485(Int medium, Status& status);
constexpr auto set_up_fluid = QH1485;

}  // namespace refrig
