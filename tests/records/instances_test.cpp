#include "records/instances.h"

#include <gtest/gtest.h>

#include "base/quantity_units.h"

using namespace records;

TEST(Records, reset_brings_back_the_start_values) {
  stage_data.stage.low.evaporating_temperature = -40;
  stored_compressors.low[8].stage.load = 12;
  component_definitions.current_stage = Stage::low;
  medium_slots.current_slot = 7;
  order_input.text_lines[3] = "left over";
  base::active_unit_system = 2;
  reset_records();
  EXPECT_EQ(base::active_unit_system, 0);
  EXPECT_EQ(stage_data.stage.low.evaporating_temperature, -10.0f);
  EXPECT_EQ(stored_compressors.low[8].stage.load, 100.0f);
  EXPECT_EQ(component_definitions.current_stage, Stage::high);
  EXPECT_EQ(medium_slots.current_slot, 1);
  EXPECT_TRUE(order_input.text_lines[3].blank());
}
