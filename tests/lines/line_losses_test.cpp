/*
 * Tests the pressure and temperature losses of refrigerant lines, first with values that can be
 * worked out by hand and then with single fittings, boiling in a liquid line and invalid input.
 * The fixture describes one ammonia suction line; each test changes a few fields and calls run,
 * which passes line and flow to find_line_losses and receives result and status. Messages, fluid
 * data and the chosen refrigerant live in shared records, so SetUp resets these before it fills in
 * anything.
 */
#include "lines/line_losses.h"

#include <gtest/gtest.h>

#include <cmath>

#include "records/instances.h"
#include "records/message_register.h"
#include "refrig/common/fluid_slots.h"
#include "tests/slot_messages.h"

using namespace lines;

namespace {

struct LineLosses : testing::Test {
  records::LineDefinition line;
  records::LineResult result;
  LineFlow flow;
  // Starts at a value that no test expects, so a status that was never written shows up.
  Status status = 9;

  void SetUp() override {
    records::reset_records();
    // error() looks into the high-stage messages, so the slot for new messages is chosen before a
    // run can raise one.
    records::message_register.current_message_slot = 2;
    refrig::set_up_fluid(21, status);
    // Suction line of an ammonia compressor: 100 kW at -10 °C in a pipe of 80 mm, 20 m long
    line = {};
    line.material = "S";
    line.length_mode = "E";
    line.diameter = 0.08f;
    line.equivalent_length = 20;
    line.circulation_ratio = 1;
    flow = {.medium = 21,
            .cooling_capacity = 100,
            .evaporating_temperature = -10,
            .condensing_temperature = 35,
            .suction_superheat = 5,
            .liquid_subcooling = 2,
            .inlet_temperature = -5,
            .saturation_temperature = -10};
  }
  void run() { find_line_losses(line, flow, result, status); }
  bool error(Int number) const {
    return records::message_is_set(records::message_slot::high_stage, records::MessageKind::error, number);
  }
};

}  // namespace

TEST_F(LineLosses, StraightPipeAgreesWithDarcy) {
  run();
  ASSERT_EQ(status, 0);
  // 0.0925 kg/s with 2.32 kg/m³: 7.9 m/s; friction factor 0.020 at Re 160 000 with a little roughness
  EXPECT_NEAR(result.total_pressure_drop, 0.020 * 20 / 0.08 * 2.32 * 7.9 * 7.9 / 2, 45);
  // With an equivalent length the whole loss is pipe friction, which stands in element 6.
  EXPECT_EQ(result.total_pressure_drop, result.pressure_drop[6]);
  EXPECT_NEAR(result.total_temperature_drop, result.total_pressure_drop / 11300,
              0.003);  // slope of the saturation line

  const Real once = result.total_pressure_drop;
  flow.cooling_capacity = 200;
  run();
  // Twice the flow would give four times the loss at a constant friction factor. The factor falls
  // as the Reynolds number rises, which brings the ratio down to about 3.8.
  EXPECT_NEAR(result.total_pressure_drop / once, 3.8, 0.2);
}

TEST_F(LineLosses, SmallDropOfABlendIsNoGain) {
  // The medium is set in the flow and in the shared selection, and its fluid data is loaded, so
  // that the three agree.
  flow.medium = records::refrigerant_selection.code = 16;  // R407C
  refrig::set_up_fluid(16, status);
  line.diameter = 0.15f;
  flow.evaporating_temperature = flow.saturation_temperature = 0;
  flow.inlet_temperature = 5;
  run();
  ASSERT_EQ(status, 0);
  // In a blend, dew and bubble temperatures differ at one pressure. Mixing them up could hide a
  // small drop or turn its sign, so the wide pipe is chosen to keep the loss small.
  EXPECT_NEAR(result.total_temperature_drop, result.total_pressure_drop / 15000,
              0.003);  // slope of the saturation line
}

TEST_F(LineLosses, EveryFittingCountsOnce) {
  line.length_mode = "C";
  line.straight_length = 20;
  line.bends = 4;
  line.tees_straight = 1;
  line.tees_branch = 2;
  line.stop_valves = 2;
  // 200 m³/h is written in m³/s.
  line.valve_kv = 200 / 3600.0f;
  line.height = 3;
  for (const bool discharge : {false, true}) {
    SCOPED_TRACE(discharge);
    flow.discharge_line = discharge;
    run();
    ASSERT_EQ(status, 0);
    double sum = 0;
    for (const Real part : result.pressure_drop) {
      // Each share has been given a cause above, the height included, so none may be zero or
      // negative.
      EXPECT_GT(part, 0);
      sum += part;
    }
    EXPECT_NEAR(result.total_pressure_drop, sum, 0.01);
    // One tee passed straight costs 0.3 velocity heads; dividing by that gives the head, about
    // 72.4 Pa, which the checks below use as their measure.
    const double head = result.pressure_drop[4] / 0.3;  // of the velocity
    EXPECT_NEAR(head, 2.32 * 7.9 * 7.9 / 2, 5);
    // Two tees entered by the branch cost 1.15 heads each, 2.3 * 72.4 = 167 Pa.
    EXPECT_NEAR(result.pressure_drop[5], 2 * 1.15 * head, 0.02 * head);
    EXPECT_NEAR(result.pressure_drop[0], 9.8 * 3 * 2.32, 4);
    Real valve = 0, kv = 0;
    find_stop_valve_loss(line.diameter, valve, kv, status);
    EXPECT_NEAR(result.pressure_drop[1], 2 * valve * head, 0.02 * valve * head);
  }
}

TEST_F(LineLosses, LiquidLineEndsWhereItBoils) {
  flow.inlet_temperature = 30;
  flow.saturation_temperature = 35;
  line.diameter = 0.02f;
  run();
  ASSERT_EQ(status, 0);
  EXPECT_GT(result.total_pressure_drop, 1000);
  line.length_mode = "C";
  // The liquid enters 5 K below its boiling point. The pressure lost by this rise is more than
  // those 5 K allow for, so it would boil on the way and the run is refused.
  line.height = 40;  // 235 kPa of liquid
  run();
  EXPECT_EQ(status, 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::outside_validity));
}

TEST_F(LineLosses, InvalidInput) {
  struct Case {
    const char* about;
    // The lambdas capture nothing and so convert to plain function pointers; they reach the
    // fixture through their parameter.
    void (*change)(LineLosses&);
    Int error;
  };
  const Case cases[] = {
      {"material", [](LineLosses& t) { t.line.material = "X"; }, 43},
      {"no flow", [](LineLosses& t) { t.flow.cooling_capacity = 0; }, 43},
      {"no circulation", [](LineLosses& t) { t.line.circulation_ratio = 0; }, 43},
      {"no diameter", [](LineLosses& t) { t.line.diameter = 0; }, 43},
      {"endless", [](LineLosses& t) { t.line.bends = 2000000000, t.line.length_mode = "C"; }, 43},
      {"stop valve in a thin line",
       [](LineLosses& t) { t.line.diameter = 0.005f, t.line.stop_valves = 1, t.line.length_mode = "C"; }, 43},
      {"not a number", [](LineLosses& t) { t.flow.saturation_temperature = NAN; }, 8},
  };
  for (const auto& c : cases) {
    // Every case starts from the valid line again, with the messages cleared. Otherwise the error
    // of one case could pass for that of the next.
    SetUp();
    c.change(*this);
    run();
    EXPECT_EQ(status, 1) << c.about;
    EXPECT_EQ(result.status, 1) << c.about;
    EXPECT_TRUE(error(c.error)) << c.about;
  }
}

TEST_F(LineLosses, CoefficientsHaveNoGaps) {
  Real bend = 0;
  // The lowest value still accepted, two in between and one far up; 49, just under the first, is
  // refused below.
  for (const Real reynolds : {50.0f, 2300.0f, 10200.0f, 1e6f}) {
    find_bend_loss(reynolds, 0.08f, bend, status);
    EXPECT_EQ(status, 0);
    EXPECT_GT(bend, 0) << reynolds;
  }
  find_bend_loss(49, 0.08f, bend, status);
  EXPECT_EQ(status, 1);
  Real loss = 0, kv = 0, last = 0;
  // Steps of 5 % take some ninety diameters from 6 mm to half a metre. The kv has to grow at each
  // of them, so a join between two ranges may not step back.
  for (Real diameter = 0.006f; diameter < 0.5f; diameter *= 1.05f) {
    find_stop_valve_loss(diameter, loss, kv, status);
    EXPECT_EQ(status, 0);
    EXPECT_GT(kv, last) << diameter;
    last = kv;
  }
  // A passage that the enumeration does not name gives no loss and status 1, while a valve with a
  // zero second argument gives status 2.
  EXPECT_EQ(tee_loss_coefficient(TeePassage(3), 0, status), 0);
  EXPECT_EQ(status, 1);
  valve_loss_coefficient(0.05f, 0, status);
  EXPECT_EQ(status, 2);
}
