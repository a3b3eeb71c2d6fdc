/*
 * Rates a whole unit twice, first with the exchangers that the server loads and then with those of
 * the older-data library, and expects the same capacities and heat transfer within a thousandth.
 * The second run repeats the unit's set-up, empties the exchanger results, lets the library fill
 * them and takes one cycle step.
 */
#include <filesystem>

#include "exchanger/checks/tube_rows.h"
#include "exchanger/checks/tube_vibration.h"
#include "olderdata/exchanger_check.h"
#include "olderdata/tube_rows.h"
#include "records/exchanger_results.h"
#include "requests/cycle_step.h"
#include "tests/unit/unit_job.h"
#include "unit/setup/unit_setup.h"

namespace {

class UnitOnOlderData : public UnitTest {
 protected:
  void TearDown() override {
    // The hook is global and outlasts the test, so the server's function has to be put back before
    // other tests run.
    exchanger::vibration_tube_rows = exchanger::derive_tube_rows;
    UnitTest::TearDown();
  }

  /// Nothing that the server's set-up has loaded is left when the cycle begins.
  static void compute_from_older_data(const UnitJob& job) {
    read(job);
    ASSERT_EQ(unit::set_up_unit(unit::SetupStep::begin), 0);
    records::exchanger_results = {};
    olderdata::set_up_exchangers();
    // The vibration check calls through this hook; without the change it would still get its tube
    // rows from the server's function.
    exchanger::vibration_tube_rows = olderdata::find_vibration_rows;
    records::unit_run_flags = {};
    Real elapsed = 0;
    Status status = 0;
    requests::take_cycle_step(elapsed, status);
    ASSERT_EQ(status, 0);
  }

  static void expect_as_on_the_server(const UnitJob& job) {
    ASSERT_EQ(compute(job), 0);
    // Has to be a copy, because the second run writes its results into the same records.
    const auto server = records::unit_equipment;
    compute_from_older_data(job);
    const auto& [evaporator, condenser] =
        std::tie(records::unit_equipment.evaporator, records::unit_equipment.condenser);
    EXPECT_NEAR(evaporator.capacity / server.evaporator.capacity, 1, 1e-3);
    EXPECT_NEAR(condenser.capacity / server.condenser.capacity, 1, 1e-3);
    EXPECT_NEAR(evaporator.overall_k / server.evaporator.overall_k, 1, 1e-3);
    EXPECT_NEAR(condenser.overall_k / server.condenser.overall_k, 1, 1e-3);
  }
};

TEST_F(UnitOnOlderData, ADryExpansionChillerIsRatedAsOnTheServer) {
  expect_as_on_the_server(UnitJob("dry_expansion"));
  EXPECT_TRUE(std::filesystem::exists("coord.tmp")) << "its tubes were checked for vibration";
}

TEST_F(UnitOnOlderData, AFloodedChillerIsRatedAsOnTheServer) {
  // Starts from the dry expansion job and turns it into an ammonia unit with a flooded evaporator
  // and another condenser.
  UnitJob job("dry_expansion");
  job.set("", "refrigerant_designation", "R717").set("H", "motor_defined", "0").set("H", "speed", 1460);
  job.set("evaporator", "name", "EFLA").set("evaporator", "type", "513040");
  job.set("condenser", "name", "CSHA").set("condenser", "type", "513640");
  job.set("condenser", "inlet_temperature", 25).set("condenser", "outlet_temperature", 30);
  expect_as_on_the_server(job);
}

}  // namespace
