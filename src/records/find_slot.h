#pragma once
#include <iterator>

#include "records/medium_slots.h"

namespace records {

/// The medium slot with this number, counted from 1; null when there is none.
inline MediumSlot* find_slot(Int number) {
  return number >= 1 && number <= std::ssize(medium_slots.slot) ? &medium_slots.slot[number - 1] : nullptr;
}

}  // namespace records
