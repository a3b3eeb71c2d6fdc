/*
 * Tries out single steps of the library without a keyword file: the motor check, the choice of
 * injection valves and the solubility of refrigerant in oil. Inputs go straight into the shared
 * records or a small structure, the step runs, and its status, results and messages are compared.
 * As the records are global, they are reset before a case fills in its values.
 */
#include <gtest/gtest.h>

#include "batch/batch_run.h"
#include "batch/motor_check.h"
#include "batch/oil_solubility.h"
#include "exchanger/selection/selection_files.h"
#include "models/type_codes.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "screw/equipment/injection_valves.h"
#include "screw/run_state.h"

namespace {

namespace message = records::message::stage;

TEST(MotorCheck, JudgesTheMotorByThePowerWithItsMargin) {
  const struct {
    const char* about;
    Real shaft_power, rated;
    bool keep, converter;
    Status status;
    Real rated_after;
    std::optional<records::Message> message;
    Real torque = 0;
  } cases[] = {
      {"just enough", 100, 110, false, false, 0, 110, {}},
      {"too small", 101, 110, false, false, 0, 132, message::motor_enlarged},
      {"too small, but fixed", 101, 110, true, false, 0, 110, message::kept_motor_too_small},
      {"too big", 60, 110, false, false, 0, 110, message::motor_larger_than_needed},
      {"torque at the highest speed", 90, 110, false, true, 0, 132, message::motor_enlarged},
      {"runs half of the time", 55, 110, false, false, 0, 132, message::motor_enlarged, 350},
      {"beyond the list", 9000, 110, false, false, batch::motor_status::no_motor, 110, message::no_motor_found},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    records::reset_records();
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = "NRV";
    compressor.compressor_kind = records::CompressorKind::screw;
    // With a converter the highest speed counts: at the same torque 90 kW grows by 60 / 50 to 108,
    // and with the margin to 118.8, too much for 110.
    compressor.drive_letter = c.converter ? records::drive::converter : records::drive::male;
    auto& stage = records::stage_data.stage.high;
    stage.motor_defined = true;
    stage.shaft_power = c.shaft_power;
    // At 50 turns a second, 350 Nm mean 2 * pi * 50 * 350 = 110 kW, twice the shaft power of 55 in
    // that row. With the margin this makes 121, hence the 132. The other rows leave the torque at
    // 0.
    records::stage_data.cycle.high.torque = c.torque;
    stage.shaft_speed = 50;
    stage.maximum_speed = 60;
    auto& motor = records::exchanger_data.motor.high;
    motor.designation = "Schorch";
    motor.rated_power = c.rated;
    records::unit_results.electrical.high.keep_motor = c.keep;
    EXPECT_EQ(batch::check_motors(), c.status);
    EXPECT_EQ(motor.rated_power, c.rated_after);
    Logical errors, warnings, notes;
    records::find_messages(records::message_slot::all, 0, errors, warnings, notes);
    EXPECT_EQ(warnings || notes, c.message.has_value());
    // The first half keeps an optional without a message from being read.
    EXPECT_TRUE(!c.message || records::Messages{records::message_slot::high_stage}.has(*c.message));
  }
}

TEST(MotorCheck, AMotorThatIsToBeKeptMustBeDefined) {
  for (const bool without_maker : {false, true}) {
    records::reset_records();
    for (const auto stage : records::both_stages) records::component_definitions.compressor[stage].family_code = "KRD";
    records::stage_data.stage.high.motor_defined = without_maker;
    records::stage_data.stage.low.motor_defined = false;
    records::exchanger_data.motor.high.designation = without_maker ? "" : "Schorch";
    records::unit_results.electrical.high.keep_motor = true;
    // The high stage ends the check with its error, so the low stage, which has no motor either,
    // gets no message.
    EXPECT_EQ(batch::check_motors(), batch::motor_status::nothing_to_keep);
    EXPECT_TRUE(records::Messages{records::message_slot::high_stage}.has(message::no_motor_to_keep));
    EXPECT_FALSE(records::Messages{records::message_slot::low_stage}.has(message::no_motor_defined)) << "not reached";
  }
}

TEST(InjectionValves, TheLibraryHasThemForFewerCompressors) {
  namespace type = models::type;
  batch::hand_in_library_steps();
  platform::open_channel(exchanger::selection_log, "log.txt", platform::Opening::any);
  platform::open_record_channel(exchanger::candidate_file, "candidates", platform::Opening::any, 14000);
  const auto valve_for = [](Int type_code, Real load) {
    // Both are cleared so that a valve from the selection before cannot be taken for the answer to
    // this one.
    records::reset_records();
    screw::forget_run_state();
    auto& stage = records::stage_data.stage.high;
    stage.compressor_type_code = type_code;
    stage.evaporating_temperature = -25;
    stage.oil_cooler_capacity = load;
    screw::select_high_stage_valve(records::medium::r717);
    const auto& valve = records::component_definitions.oil_cooler.high;
    return valve.type_code.str() + valve.model.str();
  };
  for (const Int small : {type::nrv_110, type::nrv_128, type::nr1_128, type::nr2_128, type::nr3_128}) {
    EXPECT_EQ(valve_for(small, 80), "TEAT 85-33") << small;
    EXPECT_EQ(valve_for(small, 120), "") << small;
  }
  // At 120 these types get the larger model, where 80 gives the small types the 85-33.
  for (const Int large : {type::nrv_163, type::nr1_110, type::nr2_163, type::nr3_163, type::nrv_202})
    EXPECT_EQ(valve_for(large, 120), "TEAT 85-55") << large;
  for (const Int other : {type::nr4_128, type::nr4_163, type::nrv_250})
    EXPECT_EQ(valve_for(other, 80), "(not def.)") << other;
  platform::close_channel(exchanger::selection_log, platform::Closing::discard);
  platform::close_channel(exchanger::candidate_file, platform::Closing::discard);
}

TEST(OilSolubility, ShareAndPressureLeadToEachOther) {
  records::reset_records();
  batch::Solubility there{.medium = records::medium::r134a, .oil = 359, .temperature = 40, .oil_share = 80};
  ASSERT_EQ(batch::solve_oil_solubility(batch::SolubilityTask::find_pressure, there), 0);
  // The copy keeps the pressure just found. With its share cleared, the way back must arrive at 80
  // again.
  auto back = there;
  back.oil_share = 0;
  ASSERT_EQ(batch::solve_oil_solubility(batch::SolubilityTask::find_share, back), 0);
  EXPECT_NEAR(back.oil_share, 80, 0.05);
  EXPECT_NEAR(back.refrigerant_share, 20, 0.05);

  there.temperature = 20;
  there.oil_share = 20;
  batch::solve_oil_solubility(batch::SolubilityTask::find_pressure, there);
  // The pressure is in Pa, so this is 6.15 bar, give or take 1 mbar.
  EXPECT_NEAR(there.pressure, 6.150e5, 100);
}

TEST(OilSolubility, RefusesWhatWasNotMeasured) {
  using namespace batch::solubility_status;
  const auto status_of = [](batch::Solubility s) {
    return batch::solve_oil_solubility(batch::SolubilityTask::find_share, s);
  };
  EXPECT_EQ(status_of({records::medium::r290d, 359, 40}), unknown_medium);
  // Oil 364 gives the same status as a medium that is unknown, whereas oil 351 with the same R22
  // gives not_measured.
  EXPECT_EQ(status_of({records::medium::r22, 364, 40}), unknown_medium);
  EXPECT_EQ(status_of({records::medium::r22, 351, 40}), not_measured);
  EXPECT_EQ(status_of({records::medium::r22, 353, 40, 41}), too_cold);
}

}  // namespace
