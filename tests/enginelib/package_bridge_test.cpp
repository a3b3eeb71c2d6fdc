/*
 * Checks the rating of screw compressors through the library's package against the server's own
 * rating. Both go through the same call, because the bridge is put into the function pointer that
 * the rating uses and is taken out again afterwards. Inputs and results share the stage record, so
 * a comparison must keep a copy of the inputs and restore it before the second run. Other tests
 * cover valve losses, errors and the fields that the bridge has to leave alone.
 */
#include "enginelib/package_bridge.h"

#include "enginelib/package_names.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

namespace {

class PackageBridge : public ScrewStage {
 protected:
  void SetUp() override {
    ScrewStage::SetUp();
    records::poller_state.data_path = DATA_FOLDER "/";
  }
  Status rate_in_library() {
    // Puts the bridge in and keeps the former function in one step. The function must be put back
    // before returning, or later calls of rate() would compare the library with itself.
    const auto servers = std::exchange(screw::second_brand_rating, enginelib::rate_second_brand_as_package);
    const Status status = rate();
    screw::second_brand_rating = servers;
    return status;
  }
};

}  // namespace

TEST_F(PackageBridge, agrees_with_the_server) {
  const struct {
    const char *family, *size;
    Int medium;
    const char* refrigerant;
    Real te, line_loss, load;
    Int economizer;
    Real side_load;
  } cases[] = {
      {"KLM", "134", 21, "717", -10, 0, 100, records::economizer::none, 0},
      {"KLM", "177", 21, "717", -30, 0.5f, 100, records::economizer::closed, 0},
      {"KLM", "316", 21, "717", -30, 0, 100, records::economizer::open, 30},
      {"KLR", "85", 6, "22", -20, 1, 60, records::economizer::none, 0},
      {"KLR", "24", 14, "134A", 0, 0.5f, 100, records::economizer::none, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.size);
    // The framework runs the set-up once per test, not once per case, so it is repeated here to
    // keep one case from inheriting the fields of another.
    SetUp();
    records::refrigerant_selection = {c.medium, c.refrigerant};
    choose(c.family, c.size);
    stage.evaporating_temperature = c.te;
    stage.suction_line_loss = stage.discharge_line_loss = c.line_loss;
    stage.load = c.load;
    stage.economizer_mode = c.economizer;
    stage.economizer_approach = 5;
    stage.side_load_capacity = c.side_load;
    stage.side_load_temperature = -5;
    // Rating writes its results into the same record, and the second run must start from the same
    // inputs.
    const auto given = stage;
    ASSERT_EQ(rate(), 0) << errors();
    const auto server = stage;
    const auto server_cycle = cycle;
    stage = given;
    ASSERT_EQ(rate_in_library(), 0) << errors();
    // Members are compared within 0.5 % of the server's value. Where that value is 0, as for the
    // side load of most cases, the tolerance is 0 too and the library must give exactly 0.
    for (const auto value : {&records::StageRecord::cooling_capacity, &records::StageRecord::shaft_power,
                             &records::StageRecord::condenser_duty, &records::StageRecord::side_load_capacity,
                             &records::StageRecord::fixed_volume_ratio})
      EXPECT_NEAR(stage.*value, server.*value, 0.005 * server.*value);
    for (const auto value : {&records::StageCycleRecord::total_flow, &records::StageCycleRecord::swept_volume_flow})
      EXPECT_NEAR(cycle.*value, server_cycle.*value, 0.005 * server_cycle.*value);
    // The server's isentrope starts at a gas that a suction line loss has cooled, the library's does not.
    if (c.line_loss > 0) continue;
    EXPECT_NEAR(cycle.isentropic_efficiency, server_cycle.isentropic_efficiency,
                0.005 * server_cycle.isentropic_efficiency);
  }
}

TEST_F(PackageBridge, the_valves_of_our_own_models_cost_capacity) {
  choose("KLM", "316");
  stage.economizer_mode = records::economizer::open;
  const auto given = stage;
  ASSERT_EQ(rate_in_library(), 0) << errors();
  const Real bare = stage.cooling_capacity;
  stage = given;
  choose("NR1", "283S");
  ASSERT_EQ(rate_in_library(), 0) << errors();
  // The valves cost about 1.5 % of the capacity that the same inputs gave for KLM 316.
  EXPECT_NEAR(stage.cooling_capacity / bare, 0.985, 0.01);
  EXPECT_GT(stage.economizer_capacity, 0.05 * bare);
  EXPECT_GT(stage.economizer_cop_factor, 1);

  // 760 m³/h of water through Kv 760, and 280 through each of two of Kv 280.
  const auto drops = enginelib::find_valve_pressure_drops(21, compressor, {760 / 3.6f, 1000}, {560 / 3.6f, 1000});
  // Kv is the water flow in m³/h at a drop of 1 bar. 760 m³/h at 1000 kg/m³ is 760 / 3.6 = 211
  // kg/s, so a valve of Kv 760 loses just 1e5 Pa.
  EXPECT_NEAR(drops.suction, 1e5, 1);
  EXPECT_NEAR(drops.discharge, 2e5, 1);
}

TEST_F(PackageBridge, a_failure_gives_its_error_and_no_earlier_results) {
  const struct {
    const char *family, *size;
    Int oil;
    records::Message error;
  } cases[] = {
      {"KLM", "134", 390, message::stage::no_efficiencies},
      {"KLM", "134", 365, message::stage::no_oil},
      {"NRV", "355X", 351, message::stage::compressor_unknown},
  };
  for (const auto& c : cases) {
    SetUp();
    choose("KLM", "134");
    // A successful rating comes first so that there are results which a failure could leave
    // behind; the capacity must be 0 afterwards.
    ASSERT_EQ(rate_in_library(), 0);
    choose(c.family, c.size);
    stage.oil_number = c.oil;
    EXPECT_NE(rate_in_library(), 0);
    EXPECT_TRUE(high_stage_messages.has(c.error)) << errors();
    EXPECT_EQ(stage.cooling_capacity, 0);
  }
}

TEST_F(PackageBridge, leaves_the_side_port_of_a_reference_compressor_to_the_caller) {
  records::refrigerant_selection = {21, "717"};
  choose("KLM", "134");
  ASSERT_EQ(rate_in_library(), 0) << errors();
  const Real plain = stage.cooling_capacity;
  // From here on the compressor is rated as a reference. The capacity has to match the plain one
  // although an economizer and a side load are set, and those inputs must come back unchanged for
  // the caller to use.
  stage.efficiency_reference_level = 2;
  stage.economizer_mode = records::economizer::closed;
  stage.economizer_approach = 5;
  stage.side_load_capacity = 30;
  const auto& compressor = records::component_definitions.compressor.high;
  // Calls the bridge itself instead of rate(), so that the steps of the caller can't hide what the
  // bridge does to the record.
  ASSERT_EQ(enginelib::rate_second_brand_as_package(records::Stage::high, compressor, stage, cycle, {}), 0);
  EXPECT_NEAR(stage.cooling_capacity, plain, 0.001 * plain);
  EXPECT_EQ(stage.economizer_mode, records::economizer::closed);
  EXPECT_EQ(stage.economizer_approach, 5);
  EXPECT_EQ(stage.side_load_capacity, 30);
}
