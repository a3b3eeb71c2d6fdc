#pragma once
#include "records/medium_slots.h"
#include "records/refrigerant_selection.h"
#include "records/stage.h"

namespace unit {

/// Prepares an exchanger in which refrigerant boils in medium slot 1 and cools refrigerant or oil in slot 3. In a
/// cascade the low stage has a refrigerant of its own. Slots and refrigerant are put back at the end.
class RefrigerantOnBothSides {
 public:
  explicit RefrigerantOnBothSides(records::Stage stage);
  ~RefrigerantOnBothSides();
  RefrigerantOnBothSides(const RefrigerantOnBothSides&) = delete;
  RefrigerantOnBothSides& operator=(const RefrigerantOnBothSides&) = delete;

 private:
  const records::RefrigerantSelection selection_ = records::refrigerant_selection;
  const Int current_slot_ = records::medium_slots.current_slot;
  const records::MediumSlot boiling_ = records::medium_slots.slot[0];
  const records::MediumSlot cooled_ = records::medium_slots.slot[2];
};

}  // namespace unit
