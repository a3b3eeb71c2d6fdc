/*
 * Rates an ice machine against known figures. The fixture clears the global records before each
 * test and describes one valid duty; a test then changes some values, calls rate_ice_machine and
 * reads the results from the same record. A repeated call therefore starts from what the one
 * before it left there.
 */
#include "exchanger/drivers/ice_machine.h"

#include <gtest/gtest.h>

#include "exchanger/run_state.h"
#include "records/instances.h"

using namespace exchanger;
using records::MessageKind;

namespace {

struct IceMachine : testing::Test {
  records::IceMachineRecord& machine = records::unit_order_link.ice_machine;
  Real high = -10, low = -10;
  base::Agreement balance;

  void SetUp() override {
    records::reset_records();
    forget_run_state();
    records::component_definitions.exchanger.ice_machine.model = "IM5000";
    machine.ice_thickness = 2;
    machine.water_inlet_temperature = 15;
    machine.evaporating_temperature = -25;
    machine.degree_of_freedom = 2;
  }
};

}  // namespace

TEST_F(IceMachine, EachGivenValueLeadsToTheSamePoint) {
  ASSERT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::done);
  EXPECT_NEAR(machine.capacity, 83.6, 0.1);
  EXPECT_NEAR(machine.ice_production, 711, 1);
  EXPECT_NEAR(machine.drum_speed, 1.29, 0.005);

  // The 83.6 left by the first call is now the given value, and -25 has to be found from it.
  machine.evaporating_temperature = 0;
  machine.degree_of_freedom = 1;
  ASSERT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::done);
  EXPECT_NEAR(machine.evaporating_temperature, -25, 0.01);

  // With capacity cleared too, the point has to be found from what the earlier calls left, such as
  // the 711 of ice production.
  machine.evaporating_temperature = machine.capacity = 0;
  machine.degree_of_freedom = 3;
  ASSERT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::done);
  EXPECT_NEAR(machine.evaporating_temperature, -25, 0.05);
  EXPECT_NEAR(machine.capacity, 83.6, 0.2);
}

TEST_F(IceMachine, SettlesWithTheCompressorThatFeedsIt) {
  records::component_definitions.compressor.low.family_code = "NRV";
  // About twice the 83.6 that one machine takes at -25, to suit the two machines.
  records::stage_data.stage.low.cooling_capacity = 167.3f;
  machine.number = 2;
  // The limit turns a balance that never settles into a failure instead of an endless loop.
  int passes = 0;
  while (rate_ice_machine(high, low, balance) == CycleAnswer::new_pass) ASSERT_LT(++passes, 20);
  EXPECT_NEAR(low, -25, 0.2);
  EXPECT_EQ(high, -10);
  EXPECT_NEAR(machine.ice_production, 2 * 711, 5);
}

TEST_F(IceMachine, ResumableRunLeavesOnceBeforeItComputes) {
  auto& flags = records::unit_run_flags;
  flags.resumable_run = true;
  EXPECT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::suspended);
  EXPECT_EQ(flags.resume_point, 10);
  EXPECT_EQ(machine.capacity, 0);
  // The flag is still set, yet the second call goes on from the resume point and computes.
  EXPECT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::done);
  EXPECT_GT(machine.capacity, 0);
}

TEST_F(IceMachine, RefusesWhatItCannotFreeze) {
  struct Case {
    const char* about;
    Int refrigerant;
    Real thickness, water, evaporating;
    Int error;
  };
  const Case cases[] = {
      {"refrigerant", 14, 2, 15, -25, 2},
      {"thick ice", 21, 4.5f, 15, -25, 4},
      {"hot water", 21, 2, 40, -25, 5},
      {"evaporating above 0", 21, 2, 15, 5, 3},
  };
  for (const auto& c : cases) {
    records::refrigerant_selection.code = c.refrigerant;
    machine.ice_thickness = c.thickness;
    machine.water_inlet_temperature = c.water;
    machine.evaporating_temperature = c.evaporating;
    EXPECT_EQ(rate_ice_machine(high, low, balance), CycleAnswer::failed) << c.about;
    // Records are not reset between cases, so this also proves that the previous case's error is
    // gone.
    for (Int error = 2; error <= 6; ++error)
      EXPECT_EQ(records::message_is_set(records::message_slot::ice_machine, MessageKind::error, error),
                error == c.error)
          << c.about << " " << error;
  }
}
