/*
 * Rates exchangers of several kinds and checks the results against heat balances, correlations
 * worked by hand and one another. A fixture resets the global records, sets up the refrigerant and
 * loads a catalogue model into a position; the test then fills a duty, calls a rating function and
 * reads the results from the duty, the records and the messages. Cascade duties live in the
 * records themselves, while the others are handed over as arguments. A change of refrigerant
 * resets the records, so the model has to be loaded again after it.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <string>

#include "exchanger/cascade_exchanger.h"
#include "exchanger/finned_evaporator.h"
#include "exchanger/model_loading.h"
#include "exchanger/part_condensation.h"
#include "exchanger/separator_vessel.h"
#include "records/instances.h"
#include "refrig/fluid_slots.h"

// Routes of their own beside the two engines: cascade exchangers, desuperheaters in which the gas condenses, finned
// evaporators and liquid separators.

using namespace exchanger;
using records::MessageKind;

namespace {

constexpr Int r22 = 14, r717 = 21, r404a = 61, r744 = 71, water = 200;
constexpr Real not_a_number = std::numeric_limits<Real>::quiet_NaN();

class RefrigerantRoutes : public testing::Test {
 protected:
  void SetUp() override { use(r717); }

  // Wipes the records, so it must come before `load` and before a test writes anything into them.
  // A failed assertion returns from this helper alone, not from the test that called it.
  static void use(Int refrigerant) {
    records::reset_records();
    records::poller_state.data_path = DATA_FOLDER "/";
    records::refrigerant_selection.code = refrigerant;
    Status status = -1;
    refrig::set_up_fluid(refrigerant, status);
    ASSERT_EQ(status, 0);
  }
  static void load(Position position, std::string_view type, std::string_view model) {
    Text<20> class_code;
    LoadFailure detail;
    Status status = -1;
    load_model(position, type, model, class_code, detail, status);
    ASSERT_EQ(status, 0) << type << " " << model;
    auto& entry = *find_position(position)->entry;
    entry.type_code = type;
    put_class_code(class_code, entry);
  }
  static Real area(Position position) {
    return records::exchanger_results.geometry[result_index(position)].transfer_area;
  }
  static bool is_set(Int slot, MessageKind kind, Int number) { return records::message_is_set(slot, kind, number); }

  Status status = -1;
};

// --- Desuperheaters ---

class Desuperheater : public RefrigerantRoutes {
 protected:
  /// Hot gas to 35 °C against water of 20 °C. `unknown`: 1 inlet, 2 outlet, 3 flow of the water.
  static records::SinglePhaseDuty duty(Int refrigerant, Int unknown) {
    records::SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 1;
    // The medium code of a refrigerant is its own code plus 100, such as 121 for r717. Index 0 is
    // the gas, index 1 the water.
    duty.medium[0] = refrigerant + 100;
    duty.medium[1] = water;
    duty.reference_temperature[0] = 35;
    duty.fouling[1] = 1e-4f;
    duty.flow_kind[0] = 2;
    duty.flow_kind[1] = 1;
    duty.flow[0] = refrigerant == r717 ? 0.3f : 1.5f;
    duty.inlet_temperature[0] = refrigerant == r717 ? 110 : 75;
    // Zero marks the quantity to be found. With `unknown` 0 all three keep their values, 20 °C, 33
    // °C and 0.004 m³/s, and nothing is left to find.
    duty.inlet_temperature[1] = unknown == 1 ? 0 : 20;
    duty.outlet_temperature[1] = unknown == 2 ? 0 : 33;
    duty.flow[1] = unknown == 3 ? 0 : 0.004f;
    return duty;
  }
  // `split` belongs to the fixture and outlives the call, so the next rating begins with the last
  // result unless the test clears it.
  void rate(records::SinglePhaseDuty& duty) { rate_with_part_condensation(duty, split, false, verdict, status); }
  // The result is in kW: 0.004 m³/s warmed from 20 to 33 °C give about 217. `duty` leaves density
  // and heat capacity unset, so the rating has to fill them in.
  static double heat_of_water(const records::SinglePhaseDuty& duty) {
    return duty.flow[1] * duty.density[1] * duty.heat_capacity[1] *
           (duty.outlet_temperature[1] - duty.inlet_temperature[1]);
  }
  SurfaceSplit split;
  SideVerdict verdict[2] = {};
};

TEST_F(Desuperheater, SplitsItsSurfaceWhereTheGasCondenses) {
  for (const Int refrigerant : {r717, r404a, r22}) {
    for (const Int unknown : {1, 2, 3}) {
      use(refrigerant);
      // `use` has wiped the records, so the model is loaded anew in each round. Area and settings
      // are noted before the rating because they are compared after it.
      load(Position::desuperheater, "XDSH", "322440");
      const Real whole = area(Position::desuperheater);
      const auto settings = records::exchanger_engine_settings;
      auto result = duty(refrigerant, unknown);
      split = {};
      rate(result);
      ASSERT_EQ(status, 0) << refrigerant << " " << unknown;
      EXPECT_EQ(result.outlet_temperature[0], 35);
      EXPECT_GT(split.gas_share, 0.3) << refrigerant << " " << unknown;
      EXPECT_LT(split.gas_share, 0.9) << refrigerant << " " << unknown;
      EXPECT_GT(split.zone_temperature, result.inlet_temperature[1]);
      EXPECT_LT(split.zone_temperature, result.outlet_temperature[1]);
      EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity) << refrigerant << " " << unknown;
      // Note 4 in slot 21 goes with a split surface; the test of gas that stays hot checks that it
      // is absent.
      EXPECT_TRUE(is_set(21, MessageKind::note, 4));
      EXPECT_FALSE(is_set(21, MessageKind::error, 20));

      // The next rating starts from here and finds the same.
      auto again = duty(refrigerant, unknown);
      rate(again);
      EXPECT_NEAR(again.capacity, result.capacity, 0.01 * result.capacity) << refrigerant << " " << unknown;

      EXPECT_EQ(area(Position::desuperheater), whole) << "the records are as before";
      EXPECT_EQ(records::exchanger_results.definition[5].construction_code, 3);
      EXPECT_EQ(records::exchanger_engine_settings.iteration_limit, settings.iteration_limit);
      EXPECT_EQ(records::exchanger_engine_settings.refresh_mode, settings.refresh_mode);
    }
  }
}

// With a fifth of the usual water, 0.0008 instead of 0.004 m³/s, the gas does not get down to 35
// °C. The whole surface then counts as gas surface, a share of exactly 1.
TEST_F(Desuperheater, StaysWholeWhileTheGasStaysHot) {
  load(Position::desuperheater, "XDSH", "211840");
  auto result = duty(r717, 2);
  result.flow[1] = 0.0008f;
  rate(result);
  ASSERT_EQ(status, 0);
  EXPECT_GT(result.outlet_temperature[0], 35);
  EXPECT_EQ(split.gas_share, 1);
  EXPECT_FALSE(is_set(21, MessageKind::note, 4));
  EXPECT_NEAR(heat_of_water(result), result.capacity, 0.005 * result.capacity);
}

/// More water takes up more heat, without a step where the condensation begins.
TEST_F(Desuperheater, GrowsSmoothlyIntoCondensation) {
  load(Position::desuperheater, "XDSH", "211840");
  Real last = 0;
  // Steps of 5 % from 0.0006 to below 0.006 m³/s make 48 ratings. As the flow grows by 5 %, the
  // heat may not grow by more; the factor 0.995 leaves room for the tolerance of the iteration.
  for (Real flow = 0.0006f; flow < 0.006f; flow *= 1.05f) {
    auto result = duty(r717, 2);
    result.flow[1] = flow;
    // Cleared so that each rating stands on its own and does not lean on the split of its
    // neighbour.
    split = {};
    rate(result);
    ASSERT_EQ(status, 0) << flow;
    EXPECT_GT(result.capacity, 0.995f * last) << flow;
    if (last > 0) {
      EXPECT_LT(result.capacity, 1.05f * last) << flow;
    }
    last = result.capacity;
  }
}

TEST_F(Desuperheater, SaysWhatItCannotDo) {
  load(Position::desuperheater, "XDSH", "413040");
  auto other = duty(r22, 2);
  rate(other);
  EXPECT_EQ(status, 1) << "another refrigerant than the unit's";
  auto complete = duty(r717, 0);
  rate(complete);
  EXPECT_EQ(status, 1) << "nothing to be found";
  EXPECT_TRUE(is_set(21, MessageKind::error, 15));
  // Warmed from 0 to 33 °C, 0.0008 m³/s of water take up only about 110 kW. The inlet that would
  // balance this duty lies lower still.
  auto frozen = duty(r717, 1);
  frozen.flow[1] = 0.0008f;
  rate(frozen);
  EXPECT_NE(status, 0) << "so little water would have to come below 0 °C";
  EXPECT_TRUE(is_set(21, MessageKind::error, 20));
  auto odd = duty(r717, 2);
  // Comparisons with NaN are false, so a plain range check can miss it; the rating still has to
  // end with a status other than 0.
  odd.inlet_temperature[0] = not_a_number;
  rate(odd);
  EXPECT_NE(status, 0);
}

TEST_F(Desuperheater, CondensingZoneFindsEachQuantity) {
  load(Position::desuperheater, "XDSH", "322440");
  // The zone solver is called here without the rating around it, so the test itself puts the kind
  // and construction code into the definition at index 5.
  auto& definition = records::exchanger_results.definition[5];
  definition.kind = 3;
  definition.construction_code = 9;
  records::TwoPhaseDuty asked;
  asked.number = 1;
  asked.medium = water;
  asked.liquid_temperature = 30;
  asked.fouling = 1e-4f;
  asked.flow_kind = 1;
  asked.flow = 0.004f;
  asked.inlet_temperature = 20;
  asked.saturation_temperature = 35;
  asked.refrigerant_flow = 0.3f;
  Real lowest = 0;
  auto outlet = asked;
  solve_condensing_zone(ZoneUnknown::outlet, outlet, lowest, status);
  ASSERT_EQ(status, 0);
  EXPECT_GT(outlet.outlet_temperature, 25);
  EXPECT_LT(outlet.outlet_temperature, 35);
  EXPECT_NEAR(outlet.saturation_temperature, 35, 0.051);

  // The other two questions about the same state have the same answer.
  auto inlet = asked;
  // Again zero stands for the quantity asked for, and the outlet found above is now given. 0.004
  // m³/s of water take up about 16.7 kW per kelvin, so the 0.3 K allowed for the inlet are about 5
  // kW.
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

// --- Cascade exchangers ---

class Cascade : public RefrigerantRoutes {
 protected:
  // Returns a reference to the record itself, because `rate_cascade_exchanger` is given a place
  // and no duty. The record is cleared first, so that no result of the previous capacity stays in
  // it. The evaporating temperature is left open as the quantity to be found.
  static records::CascadeDuty& evaporator(Int other, Real capacity) {
    auto& duty = records::unit_definition.cascade[0];
    duty = {};
    duty.number = 1;
    duty.hot_medium = other;
    duty.capacity = capacity;
    duty.condensing_temperature = -5;
    duty.liquid_temperature = 25;
    duty.subcooling = 2;
    duty.hot_gas_temperature = 40;
    duty.oil_content_after_separator = 5;
    duty.oil_content_in_evaporator = 0.5f;
    return duty;
  }
};

TEST_F(Cascade, PassesItsCapacityFromOneRefrigerantToTheOther) {
  struct Case {
    Int cold, hot;
    const char* model;
  };
  // The first element names `Case` so that the list has a type; the others can then be bare
  // braces.
  for (const Case& c : {Case{r717, r744, "412420"}, {r744, r717, "322420"}, {r404a, r717, "412420"}}) {
    use(c.cold);
    load(Position::evaporator, "ECAS", c.model);
    Real last = 0;
    for (const Real capacity : {5.0f, 20.0f, 50.0f, 100.0f, 200.0f, 400.0f}) {
      auto& duty = evaporator(c.hot, capacity);
      rate_cascade_exchanger(CascadePlace::evaporator, status);
      ASSERT_EQ(status, 0) << c.cold << " " << capacity;
      const Real difference = duty.mean_temperature_difference;
      // The condensing side is fixed at -5 °C, so the whole difference lies below it: 4 K would
      // mean boiling at -9 °C.
      EXPECT_NEAR(duty.evaporating_temperature, -5 - difference, 0.002) << c.cold << " " << capacity;
      EXPECT_NEAR(duty.overall_k * area(Position::evaporator) * difference / 1000, capacity, 0.005 * capacity);
      EXPECT_GT(difference, last) << c.cold << " " << capacity;
      last = difference;
      // The two films lie one behind the other and their resistances add up, so the overall
      // coefficient is below the smaller of the two.
      EXPECT_LT(duty.overall_k, std::min(duty.film_coefficient[0], duty.film_coefficient[1]));
      EXPECT_GT(duty.cold_flow, 0);
      EXPECT_GT(duty.hot_flow, 0);
      // Compares two truth values: below 2 K the warning must be set, from 2 K on it must not be.
      EXPECT_EQ(is_set(4, MessageKind::warning, 6), difference < 2) << capacity;
      EXPECT_EQ(duty.rectifier_present, c.cold != r717);
    }
  }
}

// The mirror image of the evaporator: boiling is fixed at -10 °C and the condensing temperature is
// found above it. `hot_medium` is not given; the rating has to enter the unit's own refrigerant.
TEST_F(Cascade, CondenserRaisesTheOtherTemperature) {
  load(Position::condenser, "ECAS", "412420");
  auto& duty = records::unit_definition.cascade[1];
  duty.number = 1;
  duty.cold_medium = r744;
  duty.capacity = 200;
  duty.evaporating_temperature = -10;
  duty.liquid_temperature = 5;
  duty.hot_gas_temperature = 60;
  rate_cascade_exchanger(CascadePlace::condenser, status);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(duty.hot_medium, r717);
  EXPECT_NEAR(duty.condensing_temperature, -10 + duty.mean_temperature_difference, 0.002);
  EXPECT_GT(duty.mean_temperature_difference, 1);
  EXPECT_LT(duty.mean_temperature_difference, 12);
}

// Capacity and evaporating temperature come from the stage data, not from the duty. The 200 kW are
// for both units together, about 100 kW each; a single unit has to pass them all.
TEST_F(Cascade, InterstageCoolerWorksForAllItsUnits) {
  load(Position::interstage_cooler, "ECAS", "322420");
  auto& high = records::stage_data.stage[0];
  high.cooling_capacity = 200;
  high.evaporating_temperature = -10;
  high.condensing_temperature = 35;
  records::component_definitions.compressor[0].family_code = "KRD";
  records::component_definitions.compressor[1].family_code = "KRD";
  auto& duty = records::unit_definition.cascade[2];
  duty.number = 2;
  duty.hot_medium = r744;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  EXPECT_NEAR(duty.capacity, 200, 0.01);
  EXPECT_EQ(duty.evaporating_temperature, -10);
  const Real shared = duty.condensing_temperature;
  EXPECT_GT(shared, -8);
  EXPECT_LT(shared, 0);

  duty.number = 1;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  EXPECT_GT(duty.condensing_temperature, shared + 1) << "one unit alone needs more temperature difference";

  // A fixed level on the condensing side, and so little load that 2 K are left.
  high.balance_by_load = true;
  high.fixed_temperature_side = true;
  high.fixed_intermediate_temperature = 10;
  high.cooling_capacity = 5;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  // With the condensing side held at 10 °C the evaporating temperature has to give way. The 5 kW
  // could do with less than 2 K, but the difference stops there: 10 - 2 = 8 °C.
  EXPECT_EQ(duty.condensing_temperature, 10);
  EXPECT_EQ(duty.evaporating_temperature, 8);
  EXPECT_TRUE(is_set(3, MessageKind::note, 66));
  EXPECT_TRUE(is_set(15, MessageKind::note, 42));
}

TEST_F(Cascade, SaysWhatItCannotDo) {
  struct Case {
    const char* about;
    const char *type, *model;
    Real capacity;
  };
  // Each case has to fail with a status and leave error 15 or 34 in slot 4; the test does not fix
  // which of the two.
  for (const Case& c : {Case{"another construction", "EFLA", "412440", 100},
                        {"much too small", "ECAS", "272020", 5000},
                        {"no capacity", "ECAS", "272020", 0},
                        {"no number", "ECAS", "272020", not_a_number}}) {
    use(r717);
    load(Position::evaporator, c.type, c.model);
    evaporator(r744, c.capacity);
    rate_cascade_exchanger(CascadePlace::evaporator, status);
    EXPECT_NE(status, 0) << c.about;
    EXPECT_TRUE(is_set(4, MessageKind::error, 15) || is_set(4, MessageKind::error, 34)) << c.about;
  }
  rate_cascade_exchanger(CascadePlace(4), status);
  EXPECT_EQ(status, 1);
}

TEST(CascadePressure, CondensingHeadByHand) {
  // 0.4 kg/s through 2 passes of 50 tubes: G = 79.6 kg/(m² s). Turns weigh the stations 1/4, 1/2, 1/4.
  const CondensingTubes tubes = {0.4f, 3, 0.016f, 2, 100, 10, 600, 1e-5f, 1.5e-4f};
  Real velocity = 0;
  // 100 tubes in 2 passes leave 50 side by side, so each carries 0.4 / 50 = 0.008 kg/s through
  // 2.011e-4 m², about 39.8 kg/(m² s). Divided by the gas density of 10 kg/m³ this is an inlet
  // velocity of about 4 m/s.
  const double flux = 2 * 0.4 / 100 / (M_PI / 4 * 0.016 * 0.016);
  const double turns = flux * flux * (0.25 / 10 + 0.5 * 0.5 * (1.0 / 10 + 1.0 / 600) + 0.25 / 600);
  // Negative, because condensing slows the flow and gives pressure back: about -156 Pa against 80
  // Pa for the turns. The sum of -75 Pa is a head of about -0.013 m of liquid.
  const double acceleration = flux * flux * (1.0 / 600 - 1.0 / 10);
  const double without_friction = (turns + acceleration) / (600 * 9.80665);
  const Real head = cascade_condensing_head(tubes, velocity);
  EXPECT_NEAR(velocity, flux / 10, 0.01);
  // With head = a + b · length, twice the head at 3 m less the head at 6 m leaves a, the part
  // without friction.
  auto long_tubes = tubes;
  long_tubes.length = 6;
  // Friction alone grows with the length.
  EXPECT_NEAR(2 * head - cascade_condensing_head(long_tubes, velocity), without_friction, 1e-5);
  EXPECT_GT(head, without_friction);
}

// --- Finned evaporators ---

class FinnedEvaporator : public RefrigerantRoutes {
 protected:
  // The flow is left out and follows from the capacity and the 5 K between 12 and 7 °C: 60 kW need
  // about 0.0029 m³/s of water.
  static records::TwoPhaseDuty duty(Real capacity) {
    records::TwoPhaseDuty duty;
    duty.number = 1;
    duty.medium = water;
    duty.liquid_temperature = 30;
    duty.superheat = 5;
    duty.capacity = capacity;
    duty.flow_kind = 1;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    duty.fouling = 1e-4f;
    return duty;
  }
};

TEST_F(FinnedEvaporator, TheSurfaceBoilsAndSuperheats) {
  for (const Int refrigerant : {r404a, r22}) {
    use(refrigerant);
    load(Position::evaporator, "ESPF", "413040");
    // Starts at the water's outlet temperature, since the refrigerant has to boil below it even at
    // the smallest load, and colder with each larger one.
    Real last = 7;
    for (const Real capacity : {60.0f, 150.0f, 300.0f}) {
      auto result = duty(capacity);
      rate_finned_evaporator(result, status);
      ASSERT_EQ(status, 0) << refrigerant << " " << capacity;
      EXPECT_LT(result.saturation_temperature, last) << refrigerant << " " << capacity;
      last = result.saturation_temperature;
      const double heat = result.flow * result.density * result.heat_capacity * 5;
      EXPECT_NEAR(heat, capacity, 0.005 * capacity);
      // The boiling part alone passes most of the heat.
      const double passed = result.overall_k * area(Position::evaporator) * result.mean_temperature_difference / 1000;
      EXPECT_GT(passed, 0.95 * capacity);
      EXPECT_LT(passed, 1.25 * capacity);

      auto dry = duty(capacity);
      dry.superheat = 0;
      rate_finned_evaporator(dry, status);
      ASSERT_EQ(status, 0);
      EXPECT_GT(dry.saturation_temperature, result.saturation_temperature) << "superheating costs surface";
    }
  }
}

TEST_F(FinnedEvaporator, CompletesTheSecondarySide) {
  use(r404a);
  load(Position::evaporator, "ESPF", "413040");
  // Rated once with the flow unknown. That flow is then given in the later duties, so that
  // capacity, inlet and outlet can be blanked in turn and have to come back.
  auto flow = duty(200);
  rate_finned_evaporator(flow, status);
  ASSERT_EQ(status, 0);
  struct Case {
    const char* about;
    Real records::TwoPhaseDuty::*unknown;
  };
  for (const Case& c : {Case{"capacity", &records::TwoPhaseDuty::capacity},
                        {"inlet", &records::TwoPhaseDuty::inlet_temperature},
                        {"outlet", &records::TwoPhaseDuty::outlet_temperature}}) {
    auto asked = duty(200);
    asked.flow = flow.flow;
    // `.*` binds more loosely than `.`, so this clears `asked.*(c.unknown)`, the member named by
    // the case. The 0.5 % below are relative: 1 kW of 200 kW, 0.06 K of 12 °C.
    asked.*c.unknown = 0;
    rate_finned_evaporator(asked, status);
    ASSERT_EQ(status, 0) << c.about;
    EXPECT_NEAR(asked.*c.unknown, flow.*c.unknown, 0.005 * flow.*c.unknown) << c.about;
    EXPECT_NEAR(asked.saturation_temperature, flow.saturation_temperature, 0.1) << c.about;
  }
  auto pair = duty(200);
  // The capacity goes in for one unit, 200 kW, and comes out for both.
  pair.number = 2;
  rate_finned_evaporator(pair, status);
  EXPECT_FLOAT_EQ(pair.capacity, 400) << "answers for all units";

  auto backwards = duty(200);
  backwards.flow = -1;
  rate_finned_evaporator(backwards, status);
  EXPECT_EQ(status, 1);
  auto odd = duty(not_a_number);
  rate_finned_evaporator(odd, status);
  EXPECT_EQ(status, 1);
  records::refrigerant_selection.code = 0;
  auto unknown = duty(200);
  rate_finned_evaporator(unknown, status);
  EXPECT_EQ(status, 1) << "no refrigerant, no result of the one before";
}

TEST(FinnedTubes, CorrelationsByHand) {
  const RefrigerantPath path = {100, 3, 2e-4, 0.016, 1.5e-6};
  // The heat capacity is in kJ/(kg K), so the Prandtl number is 1000 · 0.9 · 1.15e-5 / 0.0105 =
  // 0.9857.
  const FluidProperties gas = {20, 0.9f, 1.15e-5f, 0.0105f};
  double drop = 0;
  // 100 tubes of 2e-4 m² offer 0.02 m². 1e-4 kg/s give a Reynolds number of about 7, well within
  // laminar flow; the 1 kg/s further down gives about 69600.
  superheating_coefficient(path, 1e-4, gas, drop);
  // Laminar flow: Hagen and Poiseuille, 32 μ L w / d²
  const double slow = 1e-4 / (20 * 100 * 2e-4);
  EXPECT_NEAR(drop, 32 * 1.15e-5 * 3 * slow / (0.016 * 0.016), 0.02 * drop);
  // Turbulent flow: Dittus and Boelter
  const double reynolds = 1.0 / (100 * 2e-4) * 0.016 / 1.15e-5, prandtl = 0.9857;
  const double expected = 0.023 * std::pow(reynolds, 0.8) * std::pow(prandtl, 0.4) * 0.0105 / 0.016;
  EXPECT_NEAR(superheating_coefficient(path, 1, gas, drop), expected, 0.1 * expected);

  // Without fins, thickness and conductivity are zero too and the fin formula would divide by
  // zero, yet bare surface has to count in full.
  EXPECT_EQ(surface_efficiency(1000, 0, {0, 0, 0, 0}), 1);
  // tanh(1) / 1 on half the surface: m L = √(2 · 1000 / (200 · 0.001)) · 0.01
  EXPECT_NEAR(surface_efficiency(1000, 0, {0.5f, 0.01f, 0.001f, 200}), 0.5 + 0.5 * std::tanh(1.0), 1e-6);
}

// --- Separators ---

TEST_F(RefrigerantRoutes, SeparatorVesselIsCheckedForDropsAndGas) {
  // The check gets no slot as an argument, so the test names the evaporator's here and looks for
  // the warnings in slot 4.
  records::message_register.current_message_slot = records::message_slot::evaporator;
  load(Position::evaporator, "ESEP", "411200");
  const auto& vessel = records::exchanger_results.definition[0];
  records::TwoPhaseDuty duty;
  // Question 1 gives the capacity and asks for the flows: 50 / 187 = 0.267 kg/s of liquid and 50 /
  // 1297 = 0.0386 kg/s of vapour.
  duty.rating_unknown = 1;
  duty.capacity = 50;
  duty.outlet_temperature = -10;
  duty.liquid_temperature = 30;
  check_separator_vessel("ESEP", duty, vessel, status);
  ASSERT_EQ(status, 0);
  // Ammonia, 30 °C to -10 °C: 187 kJ/kg of liquid, 1297 kJ/kg of vapour at 2.39 kg/m³ (IIR tables)
  EXPECT_NEAR(duty.flow, 50 / 187.0, 0.02 * duty.flow);
  EXPECT_NEAR(duty.refrigerant_flow, 50 / 1297.0, 0.01 * duty.refrigerant_flow);
  const double inlet = duty.refrigerant_flow / 2.39 / (M_PI / 4 * std::pow(vessel.inlet_nozzle_diameter, 2));
  EXPECT_NEAR(duty.nozzle_velocity[0], inlet, 0.02 * inlet);
  EXPECT_FALSE(is_set(4, MessageKind::warning, 13));
  EXPECT_FALSE(is_set(4, MessageKind::warning, 17));

  // The reverse question.
  auto reverse = duty;
  reverse.rating_unknown = 4;
  // The copy still holds the flows found above, from which question 4 has to recover the blanked
  // capacity.
  reverse.capacity = 0;
  check_separator_vessel("ESEP", reverse, vessel, status);
  EXPECT_NEAR(reverse.capacity, 50, 0.01);

  // Souders and Brown: 0.04 √((652 - 2.39) / 2.39) = 0.66 m/s in 0.132 m² carry 270 kW.
  for (const auto& [capacity, carries_drops] : {std::pair{260.0f, false}, {280.0f, true}}) {
    // 0.66 m/s through 0.132 m² are 0.087 m³/s; times 2.39 kg/m³ and 1297 kJ/kg this makes about
    // 270 kW, so the two capacities lie on either side of the limit.
    duty.capacity = capacity;
    check_separator_vessel("ESEP", duty, vessel, status);
    EXPECT_EQ(is_set(4, MessageKind::warning, 13), carries_drops) << capacity;
  }

  check_separator_vessel("EFLA", duty, vessel, status);
  EXPECT_EQ(status, 1);
  duty.rating_unknown = 2;
  check_separator_vessel("ESEP", duty, vessel, status);
  EXPECT_EQ(status, 2);
  // `rating_unknown` is still 2 here and below. The expected 3 and 4 therefore also fix an order:
  // an empty vessel and a missing refrigerant are reported ahead of the unknown question.
  check_separator_vessel("ESEP", duty, {}, status);
  EXPECT_EQ(status, 3);
  records::refrigerant_selection.code = 0;
  check_separator_vessel("ESEP", duty, vessel, status);
  EXPECT_EQ(status, 4);
}

}  // namespace
