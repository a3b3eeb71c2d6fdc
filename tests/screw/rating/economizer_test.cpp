/*
 * Checks how a screw compressor gains from an economizer port. Some tests rate a whole stage
 * through the records, once without and once with the port, and compare the two results. Others
 * fill an EconomizerRating by hand and pass it straight to one of three rating functions, which
 * write their results into the same object. Expected values are mostly ratios, balances or a
 * second way of rating, not stored figures. Since a rating overwrites its inputs, the tests copy a
 * stage or request before they rate it.
 */
#include <utility>

#include "models/type_codes.h"
#include "screw/rating/economizer_correlations.h"
#include "screw/rating/economizer_port.h"
#include "screw/rating/second_brand.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

using records::MessageKind;
using screw::EconomizerRating;

namespace {

/// An ammonia compressor 163H at -10/35 °C, as its rating without economizer leaves it.
class Economizer : public ScrewStage {
 protected:
  // Gives a fresh, unrated request whose figures belong together: 0.3679 kg/s · (1761.9 - 653.1)
  // kJ/kg is about 408 kW without economizer. A test that changes a temperature should change the
  // matching pressure or enthalpy as well, unless it expects a refusal.
  EconomizerRating request(Int type_code, std::string_view model, std::string_view length) {
    EconomizerRating r;
    r.type_code = type_code;
    r.family_code = "NRV";
    r.model_number = model;
    r.length_letter = length;
    r.volume_ratio = 2.6f;
    r.medium = 21;
    r.te = -10;
    r.tc = 35;
    r.suction_temperature = -5;
    r.suction_pressure = 290752;
    r.discharge_pressure = 1350384;
    r.evaporator_enthalpy = 1761.9f;
    r.liquid_temperature = 33;
    r.liquid_enthalpy = 653.1f;
    r.mass_flow = 0.3679f;
    // 15 % of the full flow, while the power at this load is still 44 % of the full one.
    r.mass_flow_min_load = 0.0552f;
    r.shaft_power = 109.6f;
    r.shaft_power_min_load = 47.7f;
    r.lowest_temperature = -10;
    r.mode = 1;
    r.port_loss = 1;
    return r;
  }
};

}  // namespace

// Goes through the model table, so a new row is tested without a change here. Each model is rated
// without economizer first, and that result is the measure for both economizer modes.
TEST_F(Economizer, gains_capacity_and_some_efficiency_on_every_machine_with_a_port) {
  int rated = 0;
  for (const auto& row : models::model_rows()) {
    if (models::compressor_kind(row.type_code) != records::CompressorKind::screw ||
        screw::is_second_brand(row.type_code))
      continue;
    models::for_each_word(row.models, [&](std::string_view model) {
      // The smallest LK have no port that anybody has measured, the boosters none at all.
      if (model == "13" || model == "15" || model.ends_with('B')) return;
      for (const Int mode : {1, 2}) {
        SetUp();
        // A row that lists 717 among its refrigerants is rated with ammonia, any other with R22.
        const bool ammonia = models::holds_word(row.high_stage_refrigerants, "717");
        records::refrigerant_selection = {.code = ammonia ? 21 : 6, .designation = ammonia ? "717" : "22"};
        const bool converter = models::type::is_converter_screw(row.type_code);
        choose(row.family_code, model, converter ? "R" : "M");
        stage.evaporating_temperature = -25;
        // Taken after the temperature is set and before the first rating, which writes its results
        // into the stage. The second rating then starts from the same inputs and differs in the
        // economizer mode alone.
        const auto given = stage;
        if (rate() != 0) continue;  // not built yet
        SCOPED_TRACE(std::string(row.family_code) + " " + std::string(model) + " mode " + std::to_string(mode));
        const Real capacity = stage.cooling_capacity, cop = stage.cop;
        stage = given;
        stage.economizer_mode = mode;
        // A failure here leaves just the lambda: the second mode of this model is dropped, but the
        // remaining models are still tested.
        ASSERT_EQ(rate(), 0) << errors();
        ++rated;
        EXPECT_GT(stage.cooling_capacity, 1.05 * capacity);
        // The port costs power too, so the efficiency may fall by up to 2 %, and a gain above 10 %
        // counts as an error.
        EXPECT_GT(stage.cop, 0.98 * cop);
        EXPECT_LT(stage.cop, 1.10 * cop);
        // In mode 1 the liquid leaves at the economizer temperature, in mode 2 it stays 5 K above
        // it.
        EXPECT_NEAR(stage.economizer_liquid_temperature - stage.economizer_temperature, mode == 1 ? 0 : 5, 0.1);
      }
    });
  }
  // Models whose plain rating fails are passed over, so without this count the test could pass
  // with nothing rated. A model counts once for each mode.
  EXPECT_GT(rated, 50);
}

TEST_F(Economizer, models_agree_on_one_machine) {
  // The copy for the second function is made here, before the first rating fills its request with
  // results.
  EconomizerRating by_port = request(35, "163", "H"), by_ratio = by_port, by_family = request(11, "163", "H");
  ASSERT_EQ(screw::rate_economizer(by_port), 0) << errors();
  ASSERT_EQ(screw::rate_economizer_by_pressure_ratio(by_ratio), 0) << errors();
  ASSERT_EQ(screw::rate_economizer_by_family(by_family), 0) << errors();
  for (const EconomizerRating* older : {&by_ratio, &by_family}) {
    EXPECT_NEAR(older->cooling_capacity, by_port.cooling_capacity, 0.04 * by_port.cooling_capacity);
    EXPECT_NEAR(older->shaft_power_with_port, by_port.shaft_power_with_port, 0.04 * by_port.shaft_power_with_port);
    // Heat balance of the economizer: the share of gas through the port equals the enthalpy that
    // the main liquid loses, divided by the enthalpy that the port flow takes up. The enthalpy of
    // the cooled liquid is not read directly but found from evaporator enthalpy minus capacity per
    // kilogram.
    EXPECT_NEAR(older->port_flow / older->mass_flow,
                (older->liquid_enthalpy - (older->evaporator_enthalpy - older->cooling_capacity / older->mass_flow)) /
                    (older->vapour_enthalpy - older->liquid_enthalpy),
                0.001);
  }
}

TEST_F(Economizer, settles_its_approach) {
  struct Case {
    Int mode;
    Real given, used;
  };
  // Mode 1 replaces a given approach of 3 K by 0. Mode 2 turns 0 into its default of 5 K and keeps
  // a given 8 K.
  for (const Case& c : {Case{1, 3, 0}, {2, 0, 5}, {2, 8, 8}}) {
    EconomizerRating r = request(35, "163", "H");
    r.mode = c.mode;
    r.approach = c.given;
    ASSERT_EQ(screw::rate_economizer(r), 0) << errors();
    EXPECT_EQ(r.approach, c.used);
    EXPECT_NEAR(r.leaving_temperature - r.temperature, c.used, 0.05);
  }
}

// Each row calls the function it names and expects both a status and an error number. R134A is
// refused with status 2, the other rows with 1.
TEST_F(Economizer, says_what_it_does_not_cover) {
  struct Case {
    const char* about;
    Status (*rate)(EconomizerRating&);
    Int type_code, medium;
    const char *model, *length;
    Status status;
    Int error;
  };
  const Case cases[] = {
      {"port of unknown size", screw::rate_economizer, 35, 21, "164", "H", 1, 3},
      {"refrigerant without fits", screw::rate_economizer_by_pressure_ratio, 9, 7, "347", "H", 1, 7},
      {"mixture of the user's own", screw::rate_economizer_by_pressure_ratio, 9, 30, "347", "H", 1, 7},
      {"booster", screw::rate_economizer_by_family, 7, 21, "163", "B", 1, 3},
      {"without economizer", screw::rate_economizer_by_family, 8, 6, "113", "S", 1, 3},
      {"R134A", screw::rate_economizer_by_family, 11, 14, "163", "H", 2, 7},
  };
  for (const Case& c : cases) {
    // The same error numbers recur in the rows, so an error left from the row before would hide a
    // missing one.
    SetUp();
    EconomizerRating r = request(c.type_code, c.model, c.length);
    r.medium = c.medium;
    EXPECT_EQ(c.rate(r), c.status) << c.about;
    EXPECT_TRUE(has(MessageKind::error, c.error)) << c.about << ": " << errors();
  }
}

// With a discharge pressure of just 1.2 times the suction pressure, the port passes no gas. For a
// machine alone that is a valid result with no gain; below a high stage or with a side load it is
// an error.
TEST_F(Economizer, gets_no_gas_into_lobes_above_the_discharge_pressure) {
  EconomizerRating small_lift = request(44, "133", "L");
  small_lift.discharge_pressure = 1.2f * small_lift.suction_pressure;
  // Copied after the pressure is lowered and before any rating, so that the three requests differ
  // only in what is set below.
  EconomizerRating alone = small_lift, with_side_load = small_lift, low_stage = small_lift;
  ASSERT_EQ(screw::rate_economizer(alone), 0) << errors();
  EXPECT_EQ(alone.port_flow, 0);
  EXPECT_FLOAT_EQ(alone.shaft_power_with_port, alone.shaft_power);
  EXPECT_FLOAT_EQ(alone.cop_gain, 1);

  low_stage.below_high_stage = true;
  EXPECT_EQ(screw::rate_economizer(low_stage), 1) << "a higher intermediate pressure is better";
  with_side_load.side_load = 5;
  EXPECT_EQ(screw::rate_economizer(with_side_load), 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::too_much_gas));
}

// The liquid enters at -2 °C instead of 33 °C, just 8 K above the evaporating temperature. The
// rating still succeeds and reports the poor gain by a message.
TEST_F(Economizer, notes_that_liquid_is_too_cold_to_gain) {
  EconomizerRating r = request(35, "163", "H");
  r.liquid_temperature = -2;
  r.liquid_enthalpy = 490;
  ASSERT_EQ(screw::rate_economizer(r), 0) << errors();
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_economizer_gain));
  // There is no SetUp in between, so the second rating itself has to take the message back.
  ASSERT_EQ(screw::rate_economizer(r = request(35, "163", "H")), 0);
  EXPECT_FALSE(high_stage_messages.has(message::stage::no_economizer_gain));
}

// The first rating finds the shaft speed that belongs to 50 % load. The second one is given this
// speed directly and must reach the same capacity and power within 0.1 %.
TEST_F(Economizer, depends_on_the_speed_and_not_on_what_asked_for_it) {
  struct Case {
    const char *by_load, *by_speed, *model, *drive;
  };
  for (const Case& c : {Case{"LM", "LK", "24", "F"}, {"NRV", "NRV", "163H", "R"}}) {
    SetUp();
    stage.economizer_mode = 1;
    const auto given = stage;
    choose(c.by_load, c.model, c.drive);
    stage.load = 50;
    ASSERT_EQ(rate(), 0) << errors();
    const auto by_load = stage;
    // Takes back the load of 50 along with the results; the speed must be set after this, or it
    // would be lost.
    stage = given;
    choose(c.by_speed, c.model);
    stage.shaft_speed = by_load.shaft_speed;
    ASSERT_EQ(rate(), 0) << errors();
    EXPECT_NEAR(stage.cooling_capacity, by_load.cooling_capacity, 0.001 * by_load.cooling_capacity) << c.model;
    EXPECT_NEAR(stage.shaft_power, by_load.shaft_power, 0.001 * by_load.shaft_power) << c.model;
  }
}

// Raises the evaporating temperature in steps of 0.5 K and compares each capacity with the
// straight line through the two before it. A jump between two branches of the calculation would
// show as a deviation of more than 1 %.
TEST_F(Economizer, follows_the_temperature_evenly_where_much_gas_goes_through_the_port) {
  for (const Real side_load : {0.0f, 30.0f}) {
    // Emptied for each side load, so that the two curves are not joined.
    Real last[2] = {};
    for (Real te = 2; te < 12; te += 0.5f) {
      SetUp();
      records::refrigerant_selection = {.code = 15, .designation = "404A"};
      choose("NRV", "85");
      stage.efficiency_reference_level = 1;
      records::stage_aux_records.high.refrigerant_code = 6;
      stage.evaporating_temperature = te;
      stage.condensing_temperature = 50;
      stage.economizer_mode = 1;
      stage.side_load_capacity = side_load;
      ASSERT_EQ(rate(), 0) << te << " °C: " << errors();
      // Two steps of equal width continue evenly: after 100 and 102 kW it expects 104. The first
      // two temperatures have no such pair yet and are left out by the condition below.
      const Real straight_on = 2 * last[1] - last[0];
      if (last[0] > 0) {
        EXPECT_NEAR(stage.cooling_capacity, straight_on, 0.01 * straight_on) << te << " °C";
      }
      last[0] = std::exchange(last[1], stage.cooling_capacity);
    }
  }
}
