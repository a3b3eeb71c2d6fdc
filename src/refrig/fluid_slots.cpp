/*
 * Hands out the selected medium slot, or a freshly cleared spare when the number is outside 1 to
 * 9.
 */
#include "refrig/fluid_slots.h"

namespace refrig {

records::MediumSlot& current_slot() {
  records::MediumSlots& slots = records::medium_slots;
  if (slots.current_slot >= 1 && slots.current_slot <= 9) return slots.slot[slots.current_slot - 1];
  static records::MediumSlot none;
  return none = {};
}

}  // namespace refrig
