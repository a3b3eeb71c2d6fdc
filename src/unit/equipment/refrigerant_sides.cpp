#include "unit/equipment/refrigerant_sides.h"

#include "records/unit_definition.h"
#include "refrig/common/fluid_slots.h"

namespace unit {

using records::Stage;

RefrigerantOnBothSides::RefrigerantOnBothSides(Stage stage) {
  auto& media = records::medium_slots;
  media.current_slot = 1;
  if (stage == Stage::low && records::unit_definition.head.is_cascade()) {
    records::refrigerant_selection.code = records::unit_definition.head.low_stage_refrigerant_code;
    Status status = 0;  // a fluid that can't be set up fails the rating
    refrig::set_up_fluid(records::refrigerant_selection.code, status);
  }
  media.slot[2] = media.slot[0];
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
