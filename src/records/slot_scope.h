#pragma once
#include "records/medium_slots.h"

namespace records {

/// Makes a medium slot (1 to 9) the current one, on its bubble or its dew side, as long as the object lives.
class SlotScope {
 public:
  /// On the side that it has.
  explicit SlotScope(Int slot) : SlotScope(slot, medium_slots.slot[slot - 1].bubble_side) {}
  SlotScope(Int slot, bool bubble_side)
      : last_slot_(medium_slots.current_slot), side_(medium_slots.slot[slot - 1].bubble_side), last_side_(side_) {
    medium_slots.current_slot = slot;
    side_ = bubble_side;
  }
  ~SlotScope() {
    side_ = last_side_;
    medium_slots.current_slot = last_slot_;
  }
  SlotScope(const SlotScope&) = delete;
  SlotScope& operator=(const SlotScope&) = delete;

 private:
  const Int last_slot_;
  Logical& side_;
  const Logical last_side_;
};

}  // namespace records
