/*
 * Rates packages whose valves, pump and oil circuit come from table rows made up in the tests,
 * then checks the lookups in the tables. The fixture first rates the chiller through
 * rate_package(), keeps that output for comparison and its record as the start. A test then
 * changes the row or the package and calls rate(), which works on the record in place, so a second
 * call starts from what the first left.
 */
#include <gtest/gtest.h>

#include "kesto/oil_streams.h"
#include "kesto/single_stage_system.h"
#include "kesto/valve_flow.h"
#include "tests/kesto/sample_ratings.h"

namespace kesto::test {
namespace {

constexpr ValveRecord valves[] = {{"stop", {900, 10, 0}},
                                  {"check", {700, 10, 0.3}},
                                  {"outlet", {250, 8, 0}},
                                  {"oil", {4, 10, 0}},
                                  {"relief", {8, 10, 0}}};

/// The chiller's compressor in a package of the test's own.
class StandardPackage : public testing::Test {
 protected:
  StandardPackage() {
    rate_package(chiller(), bare);
    system = last_rating();
    package.series = package.index = 1;
    package.model = 0;  // the row knows it
  }

  // Points the tables at the fixture's one row and at the valves above, so changes to the row
  // count from the next call on.
  Status rate() {
    tables.packages = {&row, 1};
    tables.valves = valves;
    return rate_single_stage(tables, system);
  }

  Boxes boxes;
  PackageRatingOutput bare;
  PackageTables tables = catalogue_tables();
  StandardPackageRow row{.series = 1,
                         .index = 1,
                         .refrigerants = RefrigerantClass::ammonia,
                         .model = 3,
                         .suction_valves = {{{"stop", "check"}, {"NA", "NA"}}},
                         .discharge_valves = {{{"outlet", "None"}, {"NA", "NA"}}},
                         .oil_valve = "oil",
                         .relief_valve = "relief",
                         .relief_setting = 50};
  SystemRatingRecord system;
  // Refers into the record above. Assigning to system in the constructor fills it in place, so the
  // reference stays good.
  PackageRecord& package = system.package;
  const CompressorRatingRecord& compressor = package.compressor;
};

TEST_F(StandardPackage, ValveDropsAgreeWithTheFlowsTheyLeave) {
  package.suction_valves.option = package.discharge_valves.option = ValveOption::first;
  ASSERT_EQ(rate(), 0) << boxes.all();
  const ValveSet& suction = package.suction_valves;
  // Two valves in series: 900 * 700 / sqrt(900² + 700²) = 552.5.
  EXPECT_NEAR(suction.combined.cv, 552.5, 0.1);
  // Put back into the valve law, the drop must give the flow that caused it.
  EXPECT_NEAR(GasValveFlow(suction.combined, 1 / package.suction.v, package.suction.p, suction.drop),
              compressor.suction_volume_flow, 0.02 * compressor.suction_volume_flow);
  EXPECT_NEAR(compressor.suction.p, package.suction.p - suction.drop, 1e-3);
  EXPECT_GT(package.discharge_valves.drop, 0.1);
  EXPECT_NEAR(compressor.discharge.p, package.discharge.p + package.discharge_valves.drop + 2, 1e-3);
  EXPECT_LT(system.evaporator.capacity, 0.995 * bare.capacity);
  EXPECT_EQ(boxes.all(), "");
}

TEST_F(StandardPackage, TheOilValveHoldsTheTargetTemperature) {
  row.oil_circuit_iteration = true;
  row.oil_circuit_target = 180;
  ASSERT_EQ(rate(), 0) << boxes.all();
  EXPECT_NEAR(compressor.discharge.t, 180, 0.2);
  // The valve throttles below its full 4 to hold the temperature.
  EXPECT_LT(package.oil_valve.law.cv, 4);
  EXPECT_NEAR(package.oil_valve.mass_flow, compressor.main_oil.mass_flow, 0.1);
}

TEST_F(StandardPackage, AnOilValveThatIsWideOpenCanDoNoMore) {
  row.oil_circuit_iteration = true;
  // 130 °F is out of reach even with the valve fully open. That is no error: the rating ends with
  // the temperature it gets.
  row.oil_circuit_target = 130;
  ASSERT_EQ(rate(), 0) << boxes.all();
  EXPECT_GT(compressor.discharge.t, 140);
  EXPECT_EQ(package.oil_valve.law.cv, 4);
}

TEST_F(StandardPackage, ThePumpPressureRisesUntilItsOilIsUsedUp) {
  row.oil_circuit_iteration = true;
  row.regulated_oil_supply = false;
  package.pump.option = PumpOption::full_time;
  // At 30 the compressor uses all that the pump delivers and the relief valve stays shut; at 70
  // the valve opens, and its flow must make up the difference.
  for (const auto& [gpm, relieved] : {std::pair{30.0, false}, {70.0, true}}) {
    row.pump_rated_flow = gpm;
    ASSERT_EQ(rate(), 0) << boxes.all();
    EXPECT_EQ(package.relief_valve.open, relieved);
    EXPECT_NEAR(compressor.oil_mass_flow + (relieved ? package.relief_valve.mass_flow : 0), package.pump.mass_flow,
                0.002 * package.pump.mass_flow);
  }
}

TEST_F(StandardPackage, APumpThatIsTooSmallForTheBearingsEnds) {
  row.oil_circuit_iteration = true;
  row.regulated_oil_supply = false;
  row.pump_rated_flow = 1;
  package.pump.option = PumpOption::full_time;
  ASSERT_EQ(rate(), 0) << boxes.all();
  EXPECT_LE(compressor.main_oil.mass_flow, RequiredMainOilFlow(compressor) + 0.1);
}

TEST_F(StandardPackage, TheMainsGiveTheSpeed) {
  package.speed_given = false;
  package.frequency = Frequency::hz_50;
  row.poles = Poles::four;
  ASSERT_EQ(rate(), 0);
  // Four poles at 50 Hz turn the field at 120 * 50 / 4 = 1500 rpm; the motor runs 50 rpm behind
  // it.
  EXPECT_EQ(compressor.drive_speed, 1450);
}

TEST_F(StandardPackage, SaysWhatItCannotRate) {
  // The faults pile up, and each new one is reported ahead of those already there: a missing row
  // before a valve option, and that before the oil loop control.
  row.regulated_oil_supply = false;
  EXPECT_EQ(rate(), rating_status::loop_control_undefined);
  package.discharge_valves.option = ValveOption::second;
  EXPECT_EQ(rate(), rating_status::row_not_found);
  EXPECT_TRUE(boxes.say("Unsupported discharge valve option"));
  row.refrigerants = RefrigerantClass::others;
  EXPECT_EQ(rate(), rating_status::row_not_found);
  EXPECT_TRUE(boxes.say("Could not find a standard package"));
}

TEST(PackageTables, EveryCompressorIsCompleteAndFoundByItsName) {
  const Boxes boxes;
  double smaller = 0;
  for (const CompressorGeometry& geometry : catalogue_tables().compressors) {
    PackageRatingInput input = chiller();
    const CompressorIndex index = CompGeomByName(Text<16>(geometry.name).padded());
    input.family = index.family;
    input.model = index.model;
    PackageRatingOutput output;
    ASSERT_EQ(rate_package(input, output), 0) << geometry.name;
    const double per_swept_flow = output.capacity / last_rating().package.compressor.swept_flow();
    // Without leakage this gas gives 0.347 tons for each ft³/min. The small, slow rotors lose most.
    EXPECT_TRUE(per_swept_flow > 0.75 * 0.347 && per_swept_flow < 0.95 * 0.347) << geometry.name;
    // In family 4 the catalogue must run from small to large, so each machine has to beat the one
    // before it; in other families any capacity above 0 will do.
    EXPECT_GT(output.capacity, geometry.family == 4 ? smaller : 0) << geometry.name;
    smaller = output.capacity;
  }
  EXPECT_EQ(boxes.all(), "");
  EXPECT_EQ(CompGeomByName("NRV 355X").model, -1);
}

TEST(PackageTables, BearingDataComeInTheOrderOfTheSlot) {
  const Boxes boxes;
  // Each figure is its own position in the row, so the expected data show which column goes where:
  // the second value comes from column 6, and columns 5, 7, 8, 9 and 11 are not taken.
  const BearingRow rows[] = {{"NU 2314", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16}}};
  BearingSlot slot{.name = "NU 2314"};
  EXPECT_EQ(GetBearingInfo({.bearings = rows}, slot), 0);
  EXPECT_EQ(slot.data, (std::array<double, 11>{1, 6, 10, 12, 13, 14, 2, 3, 4, 15, 16}));
  EXPECT_EQ(GetBearingInfo({}, slot), rating_status::row_not_found);
  EXPECT_TRUE(boxes.say("Requested bearing: NU 2314"));
}

}  // namespace
}  // namespace kesto::test
