/*
 * Rates desuperheaters in which a part of the surface may already condense the gas.
 * rate_with_part_condensation finds the water quantity that is 0, divides the surface into a gas
 * zone and a condensing zone and leaves the division in a SurfaceSplit, from which the next rating
 * starts. Tests therefore empty the split where a rating must stand on its own. Sweeps over flows
 * and temperatures look for steps and failed searches, and the last test calls the search for the
 * condensing zone directly.
 */
#include "exchanger/two_phase/part_condensation.h"

#include "exchanger/common/positions.h"
#include "tests/exchanger/refrigerant_routes.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

constexpr int refrigerant_side = 0, coolant_side = 1;
constexpr Int propylene_glycol = 204;

namespace flow_kind = records::flow_kind;

// Keeps split, verdict and status between the calls of rate() within a test; GoogleTest makes a
// new object for each test.
class Desuperheater : public RefrigerantRoutes {
 protected:
  /// Hot gas to 35 °C against water of 20 °C. `unknown`: 1 inlet, 2 outlet, 3 flow of the water.
  static records::SinglePhaseDuty duty(Int refrigerant, Int unknown) {
    records::SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 1;
    // A refrigerant appears as a medium under its code plus 100: 6 becomes 106.
    duty.medium[refrigerant_side] = refrigerant + 100;
    duty.medium[coolant_side] = water;
    duty.reference_temperature[refrigerant_side] = 35;
    duty.fouling[coolant_side] = 1e-4f;
    duty.flow_kind[refrigerant_side] = flow_kind::mass;
    duty.flow_kind[coolant_side] = flow_kind::volume;
    duty.flow[refrigerant_side] = refrigerant == r717 ? 0.3f : 1.5f;
    duty.inlet_temperature[refrigerant_side] = refrigerant == r717 ? 110 : 75;
    // A 0 marks what the rating has to find. With `unknown` 0 all three quantities are given,
    // which SaysWhatItCannotDo uses as invalid input.
    duty.inlet_temperature[coolant_side] = unknown == 1 ? 0 : 20;
    duty.outlet_temperature[coolant_side] = unknown == 2 ? 0 : 33;
    duty.flow[coolant_side] = unknown == 3 ? 0 : 0.004f;
    return duty;
  }
  void rate(records::SinglePhaseDuty& duty) { rate_with_part_condensation(duty, split, false, verdict, status); }
  // Heat taken up by the water in kW; the density turns the volume flow into a mass flow. It
  // matches the capacity if the quantity that was found fits the others.
  static double heat_of_water(const records::SinglePhaseDuty& duty) {
    return duty.flow[coolant_side] * duty.density[coolant_side] * duty.heat_capacity[coolant_side] *
           (duty.outlet_temperature[coolant_side] - duty.inlet_temperature[coolant_side]);
  }
  SurfaceSplit split;
  SideVerdict verdict[2] = {};
};

TEST_F(Desuperheater, SplitsItsSurfaceWhereTheGasCondenses) {
  for (const Int refrigerant : {r717, r404a, r134a}) {
    for (const Int unknown : {1, 2, 3}) {
      use_refrigerant(refrigerant);
      load(Position::desuperheater, "XDSH", "322440");
      const Real whole = area(Position::desuperheater);
      // A copy, not a reference: it is compared with the global settings after the ratings, which
      // must not leave them changed.
      const auto settings = records::exchanger_engine_settings;
      auto result = duty(refrigerant, unknown);
      split = {};
      rate(result);
      ASSERT_EQ(status, 0) << refrigerant << " " << unknown;
      EXPECT_EQ(result.outlet_temperature[refrigerant_side], 35);
      EXPECT_GT(split.gas_share, 0.3) << refrigerant << " " << unknown;
      EXPECT_LT(split.gas_share, 0.9) << refrigerant << " " << unknown;
      // The water passes from one zone to the other at this temperature, so it lies between inlet
      // and outlet.
      EXPECT_GT(split.zone_temperature, result.inlet_temperature[coolant_side]);
      EXPECT_LT(split.zone_temperature, result.outlet_temperature[coolant_side]);
      EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity) << refrigerant << " " << unknown;
      EXPECT_TRUE(gas_zone_messages.has(message::subcooler::part_condensation));
      EXPECT_FALSE(gas_zone_messages.has(message::subcooler::iteration));

      // The next rating starts from here and finds the same.
      auto again = duty(refrigerant, unknown);
      // The split still holds the result above; the other start may move the capacity by no more
      // than 1 %.
      rate(again);
      EXPECT_NEAR(again.capacity, result.capacity, 0.01 * result.capacity) << refrigerant << " " << unknown;

      EXPECT_EQ(area(Position::desuperheater), whole) << "the records are as before";
      // The condensing zone has another construction code, 9 in the last test of this fixture, so
      // a record left changed would show here.
      EXPECT_EQ(records::exchanger_results.definition[result_index(Position::desuperheater)].construction_code, 3);
      EXPECT_EQ(records::exchanger_engine_settings.iteration_limit, settings.iteration_limit);
      EXPECT_EQ(records::exchanger_engine_settings.refresh_mode, settings.refresh_mode);
    }
  }
}

TEST_F(Desuperheater, StaysWholeWhileTheGasStaysHot) {
  load(Position::desuperheater, "XDSH", "211840");
  auto result = duty(r717, 2);
  // A fifth of the usual water flow: the gas leaves above 35 °C without condensing, so its share
  // of the surface is exactly 1.
  result.flow[coolant_side] = 0.0008f;
  rate(result);
  ASSERT_EQ(status, 0);
  EXPECT_GT(result.outlet_temperature[refrigerant_side], 35);
  EXPECT_EQ(split.gas_share, 1);
  EXPECT_FALSE(gas_zone_messages.has(message::subcooler::part_condensation));
  EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity);
}

/// A condensing zone would need water below 0 °C here, and the gas comes to within 1 K of saturation without one.
TEST_F(Desuperheater, StaysWholeWhereHardlyAnythingCondenses) {
  load(Position::desuperheater, "XDSH", "513640");
  auto result = duty(r717, 1);
  result.flow[coolant_side] = 0.0011f;
  // Warmer than the 35 °C of condensation, which is possible because the gas enters at 110 °C.
  result.outlet_temperature[coolant_side] = 40;
  rate(result);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(split.gas_share, 1);
  EXPECT_FALSE(split.inlet_at_limit);
  EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity);
}

/// More water takes up more heat, without a step where the condensation begins.
TEST_F(Desuperheater, GrowsSmoothlyIntoCondensation) {
  struct Case {
    Int refrigerant;
    const char* model;
  };
  for (const auto& [refrigerant, model] : {Case{r717, "211840"}, {r404a, "513640"}}) {
    use_refrigerant(refrigerant);
    load(Position::desuperheater, "XDSH", model);
    Real last = 0;
    // 48 flows from 0.6 to almost 6 l/s, each 5 % above the last. The heat may then grow by less
    // than 5 % as well, and fall by 0.5 %, which leaves room for the tolerance of the search.
    for (Real flow = 0.0006f; flow < 0.006f; flow *= 1.05f) {
      auto result = duty(refrigerant, 2);
      result.flow[coolant_side] = flow;
      // Emptied, so that each flow is solved from the start; a split from the neighbour could hide
      // a jump.
      split = {};
      rate(result);
      ASSERT_EQ(status, 0) << model << " " << flow;
      EXPECT_GT(result.capacity, 0.995f * last) << model << " " << flow;
      if (last > 0) {
        EXPECT_LT(result.capacity, 1.05f * last) << model << " " << flow;
      }
      last = result.capacity;
    }
  }
}

/// Warmer water leaves with less heat. Each temperature has its flow, also where the gas hardly cools any more.
TEST_F(Desuperheater, FindsTheFlowForEachOutlet) {
  for (const char* model : {"211840", "322440", "413040"}) {
    load(Position::desuperheater, "XDSH", model);
    Real last = 1e6f;
    // Passes through 35 °C, so outlets below and above the condensing temperature both occur. With
    // water entering at 8 °C, the first outlet still leaves 12 K of warming.
    for (Real outlet = 20; outlet < 45; outlet += 0.5f) {
      auto result = duty(r717, 3);
      result.inlet_temperature[coolant_side] = 8;
      result.outlet_temperature[coolant_side] = outlet;
      split = {};
      rate(result);
      ASSERT_EQ(status, 0) << model << " " << outlet;
      EXPECT_LT(result.capacity, 1.005f * last) << model << " " << outlet;
      EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity) << model << " " << outlet;
      last = result.capacity;
    }
  }
}

/// Where the gas hardly cools any more, it leaves almost the same however warm a brine comes from the condensing zone.
TEST_F(Desuperheater, SettlesWhereTheGasHardlyCools) {
  use_refrigerant(r404a);
  load(Position::desuperheater, "XDSH", "211840");
  Real last = 100;
  // Seven inlets from 2 to 8 °C. The heat must fall from one to the next, however little: no
  // tolerance is given.
  for (Real inlet = 2; inlet < 9; ++inlet) {
    auto result = duty(r404a, 2);
    result.tube_side = 2;
    result.medium[coolant_side] = propylene_glycol;
    result.companion_value[coolant_side] = 35;
    result.reference_temperature[refrigerant_side] = 36.98f;
    result.flow[refrigerant_side] = 4.73f;
    result.inlet_temperature[refrigerant_side] = 48.17f;
    result.inlet_temperature[coolant_side] = inlet;
    result.flow[coolant_side] = 0.0024f;
    split = {};
    rate(result);
    ASSERT_EQ(status, 0) << inlet;
    EXPECT_LT(result.capacity, last) << inlet;
    last = result.capacity;
  }
}

/// Little gas in a large shell: on next to no surface it can't be rated.
TEST_F(Desuperheater, FindsTheOutletForEachFlow) {
  constexpr Int r22 = 6;
  use_refrigerant(r22);
  load(Position::desuperheater, "XDSH", "513640");
  // About 50 flows just 2e-6 m³/s apart, since a search can fail at single values that a coarse
  // step would miss.
  for (Real flow = 0.0035f; flow < 0.0036f; flow += 2e-6f) {
    auto result = duty(r22, 2);
    result.tube_side = 2;
    result.medium[coolant_side] = propylene_glycol;
    result.companion_value[coolant_side] = 40;
    result.reference_temperature[refrigerant_side] = 27.88f;
    result.flow[refrigerant_side] = 0.1225f;
    result.inlet_temperature[refrigerant_side] = 86.59f;
    result.inlet_temperature[coolant_side] = 10;
    result.flow[coolant_side] = flow;
    split = {};
    rate(result);
    ASSERT_EQ(status, 0) << flow;
  }
}

TEST_F(Desuperheater, SaysWhatItCannotDo) {
  load(Position::desuperheater, "XDSH", "413040");
  // The unit still has r717, the refrigerant the fixture starts with.
  auto other = duty(r134a, 2);
  rate(other);
  EXPECT_EQ(status, 1) << "another refrigerant than the unit's";
  auto complete = duty(r717, 0);
  rate(complete);
  EXPECT_EQ(status, 1) << "nothing to be found";
  EXPECT_TRUE(gas_zone_messages.has(message::subcooler::input));
  auto frozen = duty(r717, 1);
  frozen.flow[coolant_side] = 0.0008f;
  // Not an error: the inlet is held at 0 °C, the status stays 0 and the split reports the limit.
  rate(frozen);
  EXPECT_EQ(status, 0);
  EXPECT_TRUE(split.inlet_at_limit) << "so little water would have to come below 0 °C";
  EXPECT_NEAR(frozen.inlet_temperature[coolant_side], 0, 0.1);
  auto odd = duty(r717, 2);
  odd.inlet_temperature[refrigerant_side] = not_a_number;
  rate(odd);
  EXPECT_NE(status, 0);
}

TEST_F(Desuperheater, CondensingZoneFindsEachQuantity) {
  load(Position::desuperheater, "XDSH", "322440");
  auto& definition = records::exchanger_results.definition[result_index(Position::desuperheater)];
  // Written by hand into the global record, as solve_condensing_zone gets no exchanger as an
  // argument and is called here without the rating that surrounds it.
  definition.kind = 3;
  definition.construction_code = 9;
  records::TwoPhaseDuty asked;
  asked.number = 1;
  asked.medium = water;
  asked.liquid_temperature = 30;
  asked.fouling = 1e-4f;
  asked.flow_kind = flow_kind::volume;
  asked.flow = 0.004f;
  asked.inlet_temperature = 20;
  asked.saturation_temperature = 35;
  asked.refrigerant_flow = 0.3f;
  Real lowest = 0;
  // The questions start from copies of `asked`, since the solver completes the duty it gets.
  auto outlet = asked;
  solve_condensing_zone(ZoneUnknown::outlet, outlet, lowest, status);
  ASSERT_EQ(status, 0);
  EXPECT_GT(outlet.outlet_temperature, 25);
  EXPECT_LT(outlet.outlet_temperature, 35);
  // The saturation temperature comes back as the search left it, up to about 0.05 K from the 35 °C
  // asked for.
  EXPECT_NEAR(outlet.saturation_temperature, 35, 0.051);

  // The other two questions about the same state have the same answer.
  auto inlet = asked;
  inlet.inlet_temperature = 0;
  inlet.outlet_temperature = outlet.outlet_temperature;
  solve_condensing_zone(ZoneUnknown::inlet, inlet, lowest, status);
  ASSERT_EQ(status, 0);
  EXPECT_NEAR(inlet.inlet_temperature, 20, 0.3);
  auto flow = asked;
  flow.flow = 0;
  flow.outlet_temperature = outlet.outlet_temperature;
  solve_condensing_zone(ZoneUnknown::flow, flow, lowest, status);
  ASSERT_EQ(status, 0);
  EXPECT_NEAR(flow.flow, 0.004, 0.0002);

  solve_condensing_zone(ZoneUnknown(4), flow, lowest, status);
  EXPECT_EQ(status, 1);
  // A refrigerant without properties fails in every rating: the search ends all the same.
  records::refrigerant_selection.code = 0;
  solve_condensing_zone(ZoneUnknown::outlet, asked, lowest, status);
  EXPECT_NE(status, 0);
}

}  // namespace
