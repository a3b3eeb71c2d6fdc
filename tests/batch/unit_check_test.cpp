/*
 * Takes a chiller with evaporator and condenser through the unit check and the computation. It
 * goes through the steps of a batch call by hand: after the keyword file is read, the exchangers
 * are put into the records, and computing and writing follow. The tests look at the balance that
 * both exchangers reach, at limits for the pressure loss that are put right, and at exchangers
 * that are refused.
 */
#include "batch/unit_check.h"

#include "batch/input_file.h"
#include "batch/result_file.h"
#include "records/data_folder.h"
#include "records/medium_codes.h"
#include "tests/batch/batch_call.h"

namespace {

/// No keyword names an exchanger, so they are put into the records behind the keyword file.
class Chiller : public BatchCall {
 protected:
  records::ExchangerEntries& entries = records::component_definitions.exchanger;
  records::TwoPhaseDuty& evaporator = records::unit_equipment.evaporator;
  records::TwoPhaseDuty& condenser = records::unit_equipment.condenser;

  // Can be called again within a test, as it begins with SetUp. A failing ASSERT leaves only this
  // method, and the test itself goes on.
  void define() {
    SetUp();
    records::settle_data_folder();
    write_input(piston + Keywords{{"0", "compressor suction line loss"}, {"5", "evaporator superheat"}});
    batch::InputError error;
    ASSERT_EQ(batch::find_batch_folders(folders_), 0);
    // The defaults come before the keyword file, or they would overwrite what it says.
    ASSERT_EQ(batch::set_batch_defaults(), 0);
    ASSERT_EQ(batch::read_batch_input(folders_.input, error), 0);
    entries.evaporator.type_code = "EFLA";
    entries.evaporator.model = "513040";
    entries.condenser.type_code = "CSHA";
    entries.condenser.model = "513640";
    give_water(evaporator, 12, 7);
    give_water(condenser, 25, 30);
    condenser.subcooling = 2;
  }

  std::string compute() const {
    batch::compute_batch_unit();
    EXPECT_EQ(batch::write_batch_results(folders_.output, {}), 0);
    return result();
  }

 private:
  static void give_water(records::TwoPhaseDuty& duty, Real inlet, Real outlet) {
    duty.number = 1;
    duty.medium = records::medium::water;
    duty.inlet_temperature = inlet;
    duty.outlet_temperature = outlet;
    duty.fouling = 0.0001f;
    // Both temperatures are given and the flow is left to be found, so a test can check it against
    // the capacity.
    duty.rating_unknown = records::unknown::flow;
    duty.flow_kind = 1;
  }

  batch::BatchFolders folders_;
};

TEST_F(Chiller, FindsItsBalanceWithBothExchangers) {
  define();
  const auto result = compute();
  EXPECT_EQ(count(result, "ERROR"), 0) << result;
  EXPECT_EQ(count(result, "flooded evaporator"), 1) << result;
  const std::pair<const char*, double> lines[] = {{"cooling capacity", 468.6},
                                                  {"power consumption", 73.0},
                                                  {"heating capacity", 539.3},
                                                  {"evaporating temperature", 2.9},
                                                  {"condensing  temperature", 31.1}};
  // Allows 0.1 for the printed decimal and 0.1 percent of the value: about 0.57 for 468.6, but
  // 0.10 for 2.9.
  for (const auto& [label, wanted] : lines)
    EXPECT_NEAR(numbers(result, label).at(0), wanted, 0.1 + 0.001 * wanted) << label;
  EXPECT_NEAR(evaporator.overall_k, 1481.5, 3);
  EXPECT_NEAR(condenser.overall_k, 2239, 5);
  // The water carries what the compressor moves: 5 K at about 4190 kJ/(m³ K).
  EXPECT_NEAR(evaporator.flow * 5 * 4190 / records::stage_data.stage.high.cooling_capacity, 1, 0.01);
  // The water warms from 25 to 30, again by 5 K, but takes up the condenser's duty.
  EXPECT_NEAR(condenser.flow * 5 * 4190 / records::stage_data.stage.high.condenser_duty, 1, 0.01);
}

TEST_F(Chiller, AnAllowedPressureLossThatCannotBeMeantAllowsAny) {
  define();
  auto& positions = records::exchanger_data.position;
  const struct {
    Real& head;
    Real given, used;
  } cases[] = {{positions.evaporator.max_pressure_loss[0], 8, 8},
               {positions.condenser.max_pressure_loss[1], -3, 0},
               {positions.oil_cooler.low.max_pressure_loss[1], 1000, 0},
               {positions.economizer.max_pressure_loss[0], 0.0005f, 0}};
  // The row is const but its reference is not, so this writes into the records.
  for (const auto& c : cases) c.head = c.given;
  ASSERT_EQ(batch::check_unit(unit::SetupStep::begin), 0);
  // The 8 is kept, while -3, 1000 and 0.0005 become 0, which stands for no limit.
  for (const auto& c : cases) EXPECT_EQ(c.head, c.used) << c.given;
}

TEST_F(Chiller, IsNotComputedWithAnExchangerThatWillNotDo) {
  // The second row names the model that define gives the condenser, so it is refused as an
  // evaporator, not as unknown.
  const struct {
    records::ExchangerEntry& entry;
    const char *type, *model, *message;
  } cases[] = {
      {entries.evaporator, "EFLA", "999999", "Evaporator definition error"},
      {entries.evaporator, "CSHA", "513640", "Evaporator definition error"},
      {entries.condenser, "XXXX", "513640", "Condenser definition error"},
  };
  for (const auto& c : cases) {
    // Brings back good exchangers on each pass, so that one wrong entry alone explains the
    // refusal.
    define();
    c.entry.type_code = c.type;
    c.entry.model = c.model;
    const auto result = compute();
    EXPECT_EQ(count(result, c.message), 1) << result;
    EXPECT_EQ(numbers(result, "cooling capacity").at(0), 0) << result;
  }
}

}  // namespace
