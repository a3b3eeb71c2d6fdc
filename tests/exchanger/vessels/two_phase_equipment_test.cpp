/*
 * Checks four vessel calculations against numbers worked out by hand: the liquid separator in an
 * evaporator shell, the oil rectifier, the receiver and the feed of dry-expansion evaporators.
 * Much of the data passes through global records rather than arguments: a test fills definitions,
 * duties and stage data, calls the function, then reads results and message flags from the records
 * again. Where refrigerant properties are needed, the refrigerant is selected first. Because the
 * records outlive a call, several tests run good and bad input in turn to see that old results and
 * messages are withdrawn.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/common/positions.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "exchanger/vessels/built_in_separator.h"
#include "exchanger/vessels/expansion_feed.h"
#include "exchanger/vessels/oil_rectifier.h"
#include "exchanger/vessels/receiver.h"
#include "records/exchanger_data.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "records/unit_run_flags.h"
#include "tests/exchanger/refrigerant_routes.h"
#include "tests/file_texts.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

using records::Service;

// --- Liquid separator in the shell of an evaporator ---

/// 500 kW of ammonia at 0 °C above 0.4 m of liquid in a shell of 1 m x 4 m.
struct SeparatorFixture : testing::Test {
  SeparatorFixture() {
    use_refrigerant(r717);
    EXPECT_EQ(copy_cycle_values(r717, {0, 33, 0}, states), 0);
    auto& d = apparatus.definition;
    d.designation = "0111102001";
    d.shell_diameter = 1;
    d.separator_count = 2;
    d.liquid_level = 0.4f;
    d.minimum_level = 0.3f;
    // The slot is 0.1 m by 1.5 m, so 0.131 m³/s of vapour crosses its 0.15 m² at the 0.87 m/s used
    // in the hand computation of the temperature loss.
    d.separator_dimension[0] = 0.1f;
    d.separator_dimension[1] = 1.5f;
    d.length_limit = 0.5f;
    apparatus.geometry.pass_length = 4;
    // The two outlets of 0.05 m² share the vapour: 0.131 / (2 · 0.05) = 1.31 m/s.
    apparatus.geometry.nozzle_area[3] = 0.05f;
    check.message_slot = slot;
    check.refrigerant = r717;
    check.capacity = 500;
  }
  Status rate() {
    // Starts at a value that none of the tests expects, so a rating that returns without setting
    // its status is noticed.
    Status status = -1;
    rate_built_in_separator(check, states, apparatus, result, status);
    return status;
  }

  static constexpr Int slot = records::message_slot::evaporator;
  records::CycleValues states;
  Apparatus apparatus;
  SeparatorCheck check;
  SeparatorResult result;
};

TEST_F(SeparatorFixture, MeetsItsHandComputation) {
  // The width of the surface is the chord of the shell at the liquid level: 2 · sqrt(0.4 · (1 -
  // 0.4)) = 0.98 m. With the pass length of 4 m that gives 0.131 / 3.92 = 0.0334 m/s.
  ASSERT_EQ(rate(), 0);
  // Vapour 500 / (1443.9 - 338.3) = 0.452 kg/s · 0.2893 m³/kg = 0.131 m³/s over a surface of 0.98 m x 4 m.
  EXPECT_NEAR(result.vapour_velocity, 0.0334, 0.001);
  // Drops of 1 mm: 1.77 · 0.1 · (0.0330 · 9.81 · 635 / 3.457²)^0.25 = 0.361 m/s.
  EXPECT_NEAR(result.velocity_ratio, 0.361 / 0.0334, 0.1);
  // Equals the liquid level of 0.4 m less the minimum level of 0.3 m, both from the fixture.
  EXPECT_NEAR(result.height_margin, 0.1, 0.001);
  // Velocity heads of 0.87 m/s through the slot and 1.31 m/s in the outlets, with 6.2e-5 K/Pa.
  EXPECT_NEAR(result.temperature_loss, 3.457 / 2 * (0.87 * 0.87 + 1.31 * 1.31) * 6.2e-5, 3e-5);
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::separator_too_small) ||
               evaporator_messages.has(message::evaporator::separator_multiplier));
}

TEST_F(SeparatorFixture, SaysWhatIsTooSmall) {
  // Sixteen times the capacity gives sixteen times the vapour velocity, 0.534 m/s. That is above
  // the 0.361 m/s at which the drops still fall, so the ratio sinks to about 0.68. Outside a
  // choice this is a warning only and the status stays 0.
  check.capacity = 8000;
  EXPECT_EQ(rate(), 0);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::separator_too_small));
  check.mode = SeparatorMode::choice;  // a choice takes the next model and says nothing
  EXPECT_EQ(rate(), 3);
  // The call before left this message set, so the rating must withdraw it and not merely refrain
  // from setting it.
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::separator_too_small));
  check.mode = SeparatorMode::evaporator;
  check.capacity = 500;
  // A factor of 1.4 is outside what the rating accepts without a warning, but it still rates and
  // returns 0. The capacity goes back to 500 first, so that the size is not in question here.
  check.units = 1.4f;
  EXPECT_EQ(rate(), 0);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::separator_multiplier));
  check.units = 1;
  // The level of 0.2 m is now below the minimum of 0.3 m. The velocity ratio must come out as 0,
  // not as a negative number, and the status remains 0.
  apparatus.definition.liquid_level = 0.2f;  // no room for the drops to fall out of
  EXPECT_EQ(rate(), 0);
  EXPECT_NEAR(result.velocity_ratio, 0, 1e-5);
  apparatus.definition.separator_count = 0;
  EXPECT_EQ(rate(), 1);
  // Restored before the next input is spoiled, so that status 2 can come from the missing diameter
  // alone; a count of 0 gives status 1.
  apparatus.definition.separator_count = 2;
  apparatus.definition.shell_diameter = 0;
  EXPECT_EQ(rate(), 2);
}

// Compares directions only, with the margin at a factor of 1 as the reference: 1.15 must leave
// less height and 0.85 more. No values are fixed here, so the formula may change as long as it
// stays monotonic in this way.
TEST_F(SeparatorFixture, BiggerShellHasMoreRoomAboveItsLiquid) {
  ASSERT_EQ(rate(), 0);
  const Real normal = result.height_margin;
  check.units = 1.15f;
  ASSERT_EQ(rate(), 0);
  EXPECT_LT(result.height_margin, normal);
  check.units = 0.85f;
  ASSERT_EQ(rate(), 0);
  EXPECT_GT(result.height_margin, normal);
}

// --- Oil rectifier ---

/// An R134a plant of 200 kW at 0/35 °C.
struct RectifierFixture : testing::Test {
  RectifierFixture() {
    use_refrigerant(r134a);
    auto& high = records::stage_data.stage.high;
    high.condensing_temperature = 35;
    high.liquid_subcooling = 2;
    records::component_definitions.compressor.high.family_code = "KRD";
    records::unit_equipment.evaporator.saturation_temperature = 0;
    // Without this the selection ends at once and leaves the record as it was.
    record.present = 1;
    records::CycleValues states;
    EXPECT_EQ(copy_cycle_values(r134a, {0, 33, 0}, states), 0);
    // In this order: refrigerant, capacity of 200 kW, 20 parts per million of oil in the
    // refrigerant, an oil concentration of 0.02 as a fraction, and liquid at 33 °C. The
    // initialisation is positional, so a new member of the duty must not be put between these.
    duty = {r134a, 200, 20, 0.02f, 33};
    // Runs for each test of the fixture, so the selection tests find a record that already holds
    // the heat load and the refrigerant flow.
    load = find_oil_rectifier_load(duty, states, status);
  }

  // A reference to the global record: what a test writes here is what the selection reads, and
  // what the selection chooses shows up here.
  records::PlantOilRectifier& record = records::exchanger_data.rectifier;
  RectifierDuty duty;
  Real load = 0;
  Status status = -1;
};

TEST_F(RectifierFixture, LoadIsTheLiquidThatCarriesTheOil) {
  ASSERT_EQ(status, 0);
  // 20e-6 · 1.66 / 0.02 of 200 kW, by 197.1 kJ/kg latent heat over an effect of 152.2 kJ/kg.
  EXPECT_NEAR(load, 0.4298, 0.001);
  // The load is returned and also kept in the record, where the selection takes it from.
  EXPECT_EQ(record.heat_load, load);
  EXPECT_NEAR(record.refrigerant_flow, 200 / 152.2, 0.001);
  // The whole load is taken from the liquid: 0.4298 / (1.46 · 1.314) = 0.224 K, with 1.46 kJ/(kg
  // K) as the heat capacity of the liquid.
  EXPECT_NEAR(record.liquid_temperature_drop, load / (1.46 * record.refrigerant_flow), 0.01);
  EXPECT_EQ(record.subcooling_gain, 0);

  records::CycleValues states;
  copy_cycle_values(r134a, {0, 33, 0}, states);
  // The kind decides where the heat is booked: with this one it counts as a gain in subcooling and
  // the liquid temperature drop becomes 0, the reverse of the result above.
  record.kind = 1;
  find_oil_rectifier_load(duty, states, status);
  EXPECT_EQ(record.liquid_temperature_drop, 0);
  EXPECT_GT(record.subcooling_gain, 0);
  // Spoils one input at a time through a pointer to member, on a copy, so the other stays good.
  // The load divides by the concentration, so a zero there has to be caught before the division.
  for (const auto field : {&RectifierDuty::oil_content, &RectifierDuty::oil_concentration}) {
    RectifierDuty wrong = duty;
    wrong.*field = 0;
    EXPECT_EQ(find_oil_rectifier_load(wrong, states, status), 0);
    EXPECT_EQ(status, 2);
  }
  // Changes the duty of the fixture itself, which is why it comes last.
  duty.capacity = 0;
  EXPECT_EQ(find_oil_rectifier_load(duty, states, status), 0);
  EXPECT_EQ(status, 1);
}

TEST_F(RectifierFixture, TakesTheFirstModelThatDoes) {
  constexpr Int slot = records::message_slot::evaporator_oil_rectifier;
  // A copy taken before the selection, which works with the global medium slots for its own
  // ratings. Afterwards the slots and the selected refrigerant must be as they were, or the
  // calculation that follows would run with the wrong medium.
  const auto slots = records::medium_slots;
  select_oil_rectifier(RectifierCase::evaporator, status);
  EXPECT_EQ(record.designation, "EORF161280");
  EXPECT_TRUE(records::unit_run_flags.exchanger_route_done);
  // So little gas does not carry the oil well: the user hears of it.
  EXPECT_EQ(status, 6);
  EXPECT_TRUE(records::Messages{slot}.has(message::evaporator::rectifier_gas_slow));
  EXPECT_EQ(records::refrigerant_selection.code, r134a);
  EXPECT_EQ(std::memcmp(&slots.slot, &records::medium_slots.slot, sizeof slots.slot), 0);
  const std::string log = text_of("OIL-R.log");
  EXPECT_NE(log.find("EORF 161280 : Selected,check tube speed"), std::string::npos) << log;

  // A large load needs a larger model; a resumable run rates one a call.
  record.heat_load = 15;
  // The flow is raised along with the load, since the selection reads both from the record and
  // does not derive one from the other.
  record.refrigerant_flow = 9;
  select_oil_rectifier(RectifierCase::evaporator, status);
  const auto chosen = record.designation;
  EXPECT_NE(chosen, "EORF161280");
  records::unit_run_flags.resumable_run = true;
  // The caller must clear this flag before a resumable run: it is still set from the selection
  // above, and the loop would not be entered.
  records::unit_run_flags.exchanger_route_done = false;
  int calls = 0;
  // The limit of 100 calls turns a route that never reports its end into a failed test instead of
  // an endless one.
  while (!records::unit_run_flags.exchanger_route_done && calls < 100) {
    select_oil_rectifier(RectifierCase::evaporator, status);
    ++calls;
  }
  // More than one call shows that the work was really divided, and the same designation shows that
  // dividing it does not change the choice.
  EXPECT_GT(calls, 1);
  EXPECT_EQ(record.designation, chosen);

  // Beyond the largest model. The designation must not keep the model chosen before, so it is
  // overwritten with a text that stands for no choice.
  record.heat_load = 5000;
  record.refrigerant_flow = 100;
  records::unit_run_flags.resumable_run = false;
  select_oil_rectifier(RectifierCase::evaporator, status);
  EXPECT_EQ(status, 4);
  EXPECT_EQ(record.designation, "Nonechosen");
  EXPECT_TRUE(records::Messages{slot}.has(message::evaporator::no_rectifier_for_capacity));
}

// With no rectifier present the finished flag is set all the same, because a caller that loops
// until the route is done would otherwise wait for ever.
TEST_F(RectifierFixture, NothingToDoEndsAtOnce) {
  record.present = 0;
  record.designation = "as before";
  select_oil_rectifier(RectifierCase::evaporator, status);
  EXPECT_EQ(status, 0);
  EXPECT_TRUE(records::unit_run_flags.exchanger_route_done);
  EXPECT_EQ(record.designation, "as before");
}

// --- Receiver ---

TEST(Receiver, HoldsWhatLiesBelowItsLevel) {
  use_refrigerant(r717);
  auto& entry = *find_position(Position::condenser)->entry;
  auto& definition = records::exchanger_results.definition[result_index(Position::condenser)];
  auto& duty = records::unit_equipment.condenser;
  auto& cycle = records::stage_data.cycle.high;
  entry.type_code = "CREC";
  entry.condensing_form = Service::receiver;
  definition.shell_diameter = 0.6f;
  definition.tube_length = 4.06f;
  // Two tube sheets of 0.03 m leave 4.06 - 0.06 = 4 m of length inside, the 4 in the expected
  // volume.
  definition.tube_sheet_thickness = 0.03f;
  definition.inlet_nozzle_diameter = 0.05f;
  duty.number = 2;
  records::component_definitions.compressor.high.family_code = "KRD";
  cycle.total_flow = 0.5f;
  cycle.liquid_volume = 0.0017f;
  // The share is that of a circle filled to the given height. For 0.15 m in a shell of 0.6 m the
  // half angle is acos(0.5), so the angle is 2.0944 and the share (2.0944 - 0.8660) / 2π = 0.1955.
  // The empty and the full shell guard the ends of that formula.
  const struct {
    const char* about;
    Real height;
    double share;  // of the shell
  } cases[] = {{"empty", 0, 0}, {"half", 0.3f, 0.5}, {"a quarter of the height", 0.15f, 0.19550}, {"full", 0.6f, 1}};
  Status status = -1;
  for (const auto& c : cases) {
    definition.liquid_height = c.height;
    find_receiver_volume(status);
    EXPECT_EQ(status, 0);
    const double expected = 2 * c.share * M_PI / 4 * 0.36 * 4;
    EXPECT_NEAR(records::exchanger_results.geometry[result_index(Position::condenser)].receiver_volume, expected, 1e-4)
        << c.about;
    // A tenth and eight tenths of the volume of both vessels together: half full they hold 1.131
    // m³, which gives 0.113 and 0.905.
    EXPECT_NEAR(duty.receiver_volume[0], 0.1 * expected, 1e-4);
    EXPECT_NEAR(duty.receiver_volume[1], 0.8 * expected, 1e-4);
  }
  // The volume flow is 0.5 · 0.0017 = 0.00085 m³/s, and in the nozzle of 0.05 m it moves at 0.433
  // m/s.
  EXPECT_NEAR(duty.nozzle_velocity[0], 0.00085 / (M_PI / 4 * 0.0025), 0.001);
  records::component_definitions.compressor.high.family_code = "";
  find_receiver_volume(status);
  EXPECT_EQ(status, 1);
  // The velocity of the earlier runs must not remain beside a status that reports an error.
  EXPECT_EQ(duty.nozzle_velocity[0], 0);
  // Not a receiver is no error: the status returns to 0 although the compressor record has not
  // been restored, and the volume found before is cleared.
  entry.condensing_form = Service::condensing;  // a plain condenser
  find_receiver_volume(status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(duty.receiver_volume[0], 0);
}

// --- Feed of dry-expansion evaporators ---

/// An evaporator gets a distributor and a feed line that share the pressure in the usual way, or a warning and no
/// sizes.
TEST(ExpansionFeed, EvaporatorsOfTheCatalogueAreFedOrWarnedOf) {
  // Places of warned_with that are not filled hold 0, and the count below relies on no refrigerant
  // having that code.
  const struct {
    std::string_view model;
    Real capacity;
    Int warned_with[2];  // these refrigerants have flashed so little that they fill the narrowest line as froth
  } evaporators[] = {
      {"212440", 40, {}}, {"322440", 100, {r134a}}, {"513620", 400, {r134a}}, {"714820", 900, {r134a, r404a}}};
  for (const Int refrigerant : {r134a, r404a}) {
    use_refrigerant(refrigerant);
    for (const auto& e : evaporators) {
      SCOPED_TRACE(std::string(e.model) + " " + std::to_string(refrigerant));
      Text<20> class_code;
      LoadFailure detail;
      Status status = -1;
      load_model(Position::evaporator, "EDRH", e.model, class_code, detail, status);
      ASSERT_EQ(status, 0);
      // Empties the record and binds to it in one step, so nothing that the rating of the
      // preceding model wrote into it can reach this one.
      auto& duty = records::unit_equipment.evaporator = {};
      duty.number = 1;
      duty.medium = 200;
      duty.capacity = e.capacity;
      duty.flow_kind = records::flow_kind::volume;
      duty.inlet_temperature = 12;
      duty.outlet_temperature = 7;
      duty.superheat = 5;
      duty.liquid_temperature = 33;
      MediumLimits limits;
      rate_two_phase_exchanger(Position::evaporator, duty, 0, limits, status);
      ASSERT_EQ(status, 0);

      // Takes no arguments: it works from what the loading and the rating above have left in the
      // records, so it must come after both.
      check_expansion_feed();
      const auto& geometry = records::exchanger_results.geometry[result_index(Position::evaporator)];
      if (std::ranges::count(e.warned_with, refrigerant) > 0) {
        EXPECT_TRUE(evaporator_messages.has(message::evaporator::feed_outside_limits));
        EXPECT_EQ(geometry.feed_nozzle_diameter, 0);
        continue;
      }
      // Orifices from 1.1 to 3 mm and a feed line of at least 12 mm are the sizes accepted here.
      EXPECT_GE(geometry.orifice_diameter, 0.0011f);
      EXPECT_LE(geometry.orifice_diameter, 0.003f);
      EXPECT_GE(geometry.feed_nozzle_diameter, 0.012f);
      records::CycleValues states;
      copy_cycle_values(refrigerant, {duty.saturation_temperature, 33, duty.saturation_temperature}, states);
      // Adding the drop of the valve to the pressure behind it gives the pressure before it. Of
      // the fall from there to the evaporating pressure the valve must take at least 66 %.
      const double before_valve = geometry.nozzle_inlet_pressure + geometry.valve_pressure_drop;
      EXPECT_GE(geometry.valve_pressure_drop, 0.66 * (before_valve - states.evaporating_pressure));
      // For R404A the first model follows directly on a warned R134a one, so this also shows that
      // the message is withdrawn.
      EXPECT_FALSE(evaporator_messages.has(message::evaporator::feed_outside_limits));
    }
  }
}

TEST(ExpansionFeed, TellsWhatDoesNotFit) {
  use_refrigerant(r134a);
  records::CycleValues states;
  ASSERT_EQ(copy_cycle_values(r134a, {0, 33, 5}, states), 0);
  const ExpansionFeed good{.refrigerant = r134a,
                           .pressure = states.evaporating_pressure,
                           .liquid_enthalpy = states.liquid_enthalpy,
                           .liquid_temperature = 33,
                           .mass_flow = 0.6f,
                           .tubes = 103,
                           .passes = 4};
  // Changes a single field of the good feed, so that the finding can be put down to that field.
  const auto with = [&](auto field, auto value) {
    ExpansionFeed feed = good;
    feed.*field = value;
    return feed;
  };
  const struct {
    const char* about;
    ExpansionFeed feed;
    FeedFinding finding;
  } cases[] = {
      {"good", good, FeedFinding::good},
      {"little flow for so many tubes", with(&ExpansionFeed::mass_flow, 0.15f), FeedFinding::weak_distributor},
      {"more than the largest orifices take", with(&ExpansionFeed::mass_flow, 3.5f), FeedFinding::outside_limits},
      {"much more", with(&ExpansionFeed::mass_flow, 30.0f), FeedFinding::outside_limits},
      {"cold liquid leaves no pressure", with(&ExpansionFeed::liquid_temperature, 12.0f), FeedFinding::low_valve_share},
      {"no tubes", with(&ExpansionFeed::tubes, 0), FeedFinding::outside_limits},
      {"no flow", with(&ExpansionFeed::mass_flow, std::nanf("")), FeedFinding::outside_limits},
  };
  // NaN is among the cases because it compares false with any limit, so a plain test for a flow
  // below or equal to 0 would let it through.
  for (const auto& c : cases) {
    FeedSizes sizes;
    EXPECT_EQ(size_expansion_feed(c.feed, sizes), c.finding) << c.about;
    // A weak distributor and a low valve share are remarks on sizes that are still given; only a
    // feed outside the limits leaves the nozzle at 0.
    EXPECT_EQ(sizes.nozzle_diameter > 0, c.finding != FeedFinding::outside_limits) << c.about;
  }
}

/// O. Baker, Oil and Gas J. 53 (1954) 185.
TEST(ExpansionFeed, FlowRegimesOfBakersMap) {
  // At a first coordinate of 10 the falling second one passes through dispersed, annular, slug and
  // stratified flow, so the regime numbers 4, 0, 1, 2 are not in the order of the map. Bubbles
  // need the larger first coordinate: 5e4 at 10 would lie near the annular case.
  const struct {
    const char* about;
    FlowPattern pattern;
    Int regime;
  } cases[] = {{"dispersed", {10, 2e5f}, 4},
               {"annular", {10, 6e4f}, 0},
               {"slugs", {10, 1e4f}, 1},
               {"stratified", {10, 1e3f}, 2},
               {"bubbles", {1000, 5e4f}, 3}};
  for (const auto& c : cases) EXPECT_EQ(find_flow_regime(c.pattern), c.regime) << c.about;
}

/// J. C. Leung, AIChE J. 32 (1986) 1743, by hand for R134a at 0 °C: with 20 % vapour the specific volume is
/// 0.0145 m³/kg, omega 1.83 and the critical velocity 33.9 m/s.
TEST(ExpansionFeed, CriticalVelocityByTheOmegaMethod) {
  use_refrigerant(r134a);
  // Begins at 0, so the first velocity has to be positive and each later one higher: more vapour
  // makes the mixture lighter and its critical velocity larger.
  double last = 0;
  for (const Real quality : {0.05f, 0.2f, 0.8f}) {
    CriticalFlow flow;
    Status status = -1;
    find_critical_velocity(r134a, 0, 0.5f, quality, 0.02f, flow, status);
    // Only this quality has a value worked out by hand; the tolerance of 0.7 m/s is about 2 %.
    if (quality == 0.2f) {
      EXPECT_NEAR(flow.velocity, 33.9, 0.7);
    }
    EXPECT_GT(flow.velocity, last);
    EXPECT_LT(flow.velocity, 148);  // velocity of sound in the vapour
    last = flow.velocity;
  }
}

}  // namespace
