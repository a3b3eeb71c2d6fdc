/*
 * Sets up a separate circuit's refrigerant with slot 1 current, copies slot 1 to slot 3 and, on
 * destruction, puts back what the members saved.
 */
#include "unit/equipment/refrigerant_sides.h"

#include "records/stage_view.h"
#include "refrig/common/fluid_slots.h"

namespace unit {

using records::Stage;

RefrigerantOnBothSides::RefrigerantOnBothSides(Stage stage) {
  auto& media = records::medium_slots;
  media.current_slot = 1;
  if (records::has_own_circuit(stage)) {
    records::refrigerant_selection.code = records::refrigerant_of(stage);
    Status status = 0;  // a fluid that can't be set up fails the rating
    refrig::set_up_fluid(records::refrigerant_selection.code, status);
  }
  media.slot[2] = media.slot[0];
  // No slot has the number -1, so data loaded for the former fluid can't pass for current.
  media.loaded_slot = -1;
}

RefrigerantOnBothSides::~RefrigerantOnBothSides() {
  auto& media = records::medium_slots;
  media.slot[0] = boiling_;
  media.slot[2] = cooled_;
  media.current_slot = current_slot_;
  media.loaded_slot = -1;
  records::refrigerant_selection = selection_;
}

}  // namespace unit
