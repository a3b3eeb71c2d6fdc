#pragma once
#include "records/medium_slots.h"

// A medium slot holds the fluid that property calls answer for. Callers choose the slot with
// `records::medium_slots.current_slot` and put the old number back.

namespace refrig {

/// The slot that property calls answer for. When its number is none of 1 to 9, an empty one that fails every call.
records::MediumSlot& current_slot();

/// Fills the current slot with the fluid of `medium` and makes its model ready. For the mixtures of the user's own
/// (codes 30 and 60) the caller has filled `component_count`, `component`, `composition` and `composition_kind`.
/// Status 1: code outside 1 to 99, 2: no slot, no such fluid or its model could not be set up.
void set_up_fluid(Int medium, Status& status);
constexpr auto QH1485 = set_up_fluid;

/// Whether the current slot has been set up for the fluid of `medium` (or its twin: R404A is 15 and 61).
bool slot_holds(Int medium);

}  // namespace refrig
