/*
 * Rates one screw compressor stage under many conditions and checks the results against
 * hand-calculated figures, heat balances and expected refusals. A test names the machine with
 * choose(), changes inputs in `stage`, calls rate() and reads the results from `stage`, `cycle`
 * and the message slot. These are references to global records, and the stage record carries input
 * and output alike, so a second rating starts from what the first one left. Loops therefore call
 * SetUp() again where cases must not touch each other, and leave it out where carrying over is the
 * point.
 */
#include "screw/rating/stage_rating.h"

#include <cmath>
#include <cstring>
#include <limits>
#include <tuple>

#include "records/medium_codes.h"
#include "records/screw_package_options.h"
#include "records/unit_results.h"
#include "screw/oil/oil_viscosity.h"
#include "screw/rating/second_brand.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

using records::MessageKind;
using records::Stage;

namespace {

namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;

class StageRating : public ScrewStage {
 protected:
  struct Figure {
    const char* about;
    Real value;
    double expected;
  };
  /// Figures of a hand calculation, within 0.5 %.
  static void expect(std::initializer_list<Figure> figures) {
    // The tolerance scales with the expected figure: 407.9 kW passes within 2.04 kW. Expected
    // values must be positive, since zero would demand an exact match and a negative one gives a
    // tolerance that nothing meets.
    for (const auto& f : figures) EXPECT_NEAR(f.value, f.expected, 0.005 * f.expected) << f.about;
  }
};

}  // namespace

// The figures hang together: 407.9 kW of cooling and 109.6 kW at the shaft make the 517.5 kW for
// the condenser, because oil cooled by refrigerant gives its heat back to the plant. At the
// minimum load of 15 %, capacity is 0.15 × 407.9 = 61.2 kW and flow 0.15 × 0.3679 = 0.0552 kg/s.
TEST_F(StageRating, gives_the_known_figures_of_an_ammonia_compressor) {
  choose("NRV", "163H");
  ASSERT_EQ(rate(), 0) << errors();
  expect({{"capacity", stage.cooling_capacity, 407.9},
          {"power", stage.shaft_power, 109.6},
          {"COP", stage.cop, 3.721},
          {"oil cooler", stage.oil_cooler_capacity, 61.7},
          {"oil cooler at minimum load", stage.oil_cooler_capacity_min_load, 41.5},
          {"heat to the condenser", stage.condenser_duty, 517.5},
          {"flow to the condenser", cycle.total_flow, 0.3679},
          {"flow at minimum load", cycle.mass_flow_min_load, 0.0552},
          {"capacity at minimum load", stage.cooling_capacity_min_load, 61.2},
          {"power at minimum load", stage.shaft_power_min_load, 47.7},
          {"swept volume flow", cycle.swept_volume_flow, 0.17795},
          {"volumetric efficiency", cycle.volumetric_efficiency, 0.8841},
          {"isentropic efficiency", cycle.isentropic_efficiency, 0.7661},
          {"oil flow", stage.oil_flow, 1.736e-3}});
  EXPECT_NEAR(cycle.discharge_temperature, 70.0, 0.5);
  EXPECT_EQ(stage.oil_inlet_temperature, 50);
  EXPECT_EQ(stage.minimum_load, 15);
}

// The changes against the plain compressor can be traced: 461.0 − 407.9 = 53.1 kW is the
// subcooling, the flash gas raises the condenser flow to 0.3679 + 0.0477 = 0.4156 kg/s, and the
// gain is the ratio of the COPs, 3.940 / 3.721 = 1.059.
TEST_F(StageRating, adds_an_economizer) {
  choose("NRV", "163H");
  stage.economizer_mode = economizer::open;
  ASSERT_EQ(rate(), 0) << errors();
  expect({{"capacity", stage.cooling_capacity, 461.0},
          {"power", stage.shaft_power, 117.0},
          {"COP", stage.cop, 3.940},
          {"oil cooler", stage.oil_cooler_capacity, 62.7},
          {"oil cooler at minimum load", stage.oil_cooler_capacity_min_load, 41.1},
          {"heat to the condenser", stage.condenser_duty, 580.1},
          {"flow to the condenser", cycle.total_flow, 0.4156},
          {"power at minimum load", stage.shaft_power_min_load, 48.2},
          {"vessel pressure", cycle.economizer_pressure, 461165},
          {"flash gas", stage.economizer_port_flow, 0.0477},
          {"subcooling", stage.economizer_capacity, 53.1},
          {"gain", stage.economizer_cop_factor, 1.059},
          {"oil density", stage.oil_density, 853.6},
          {"oil heat capacity", stage.oil_heat_capacity, 2.084},
          {"discharge enthalpy", cycle.discharge_enthalpy, 1894.3},
          {"discharge volume", cycle.discharge_volume, 0.1138}});
  EXPECT_NEAR(stage.economizer_temperature, 1.92, 0.1);
  EXPECT_NEAR(cycle.discharge_temperature, 70.3, 0.5);
  EXPECT_NEAR(cycle.discharge_temperature_min_load, 63.3, 0.5);
}

TEST_F(StageRating, balances_however_the_oil_is_cooled) {
  struct Case {
    const char* about;
    Int oil_cooling_mode;
    Real line_superheat;
  };
  for (const Case& c :
       {Case{"liquid injection", 1, 0}, {"water", 2, 0}, {"refrigerant", 3, 0}, {"warm suction line", 2, 3}}) {
    SCOPED_TRACE(c.about);
    // The framework runs SetUp() once for a test, so the loop calls it again; otherwise records
    // and messages of one cooling mode would reach the next.
    SetUp();
    choose("NRV", "163H");
    stage.oil_cooling_mode = c.oil_cooling_mode;
    stage.suction_line_superheat = c.line_superheat;
    ASSERT_EQ(rate(), 0) << errors();
    // Cooling water carries the oil's heat out of the plant. Injected liquid takes it into the
    // discharge gas and boiling refrigerant brings it to the condenser, so nothing is deducted for
    // them.
    const double leaves = c.oil_cooling_mode == oil_cooling::water ? stage.oil_cooler_capacity : 0;
    const double line_heat = c.line_superheat > 0 ? 2.4 * c.line_superheat * cycle.mass_flow : 0;  // cp of cold ammonia
    EXPECT_NEAR(stage.condenser_duty, stage.cooling_capacity + stage.shaft_power + line_heat - leaves,
                0.005 * stage.condenser_duty);
    // Whatever leaves through the discharge flange goes to the condenser; a thermosyphon brings the oil's heat there
    // too.
    const double gas = (cycle.discharge_enthalpy - cycle.liquid_enthalpy) * cycle.total_flow;
    const double thermosyphon = c.oil_cooling_mode == oil_cooling::refrigerant ? stage.oil_cooler_capacity : 0;
    EXPECT_NEAR(gas + thermosyphon, stage.condenser_duty, 0.005 * stage.condenser_duty);
    // Injected liquid joins the gas on its way through the compressor, so more leaves than was
    // drawn in. Comparing two truth values also checks that the other modes show no such surplus.
    EXPECT_EQ(cycle.total_flow > cycle.mass_flow, c.oil_cooling_mode == oil_cooling::injection);
    EXPECT_EQ(cycle.injection_port_pressure > cycle.suction_pressure, c.oil_cooling_mode == oil_cooling::injection);
  }
}

TEST_F(StageRating, pays_a_few_per_cent_for_injected_r22) {
  for (const auto& [family, model] : {std::pair{"KRA", "347H"}, {"NRV", "85"}}) {
    SCOPED_TRACE(model);
    // SetUp() comes first, as it resets the records; then the refrigerant, since choose() passes
    // its designation to the decoder. The lambda returns a value, which rules out ASSERT_EQ with
    // its bare return, so a failed rating is reported and the test goes on.
    const auto cop_with = [&](Int oil_cooling_mode) {
      SetUp();
      records::refrigerant_selection = {.code = records::medium::r22, .designation = "22"};
      choose(family, model);
      stage.evaporating_temperature = -25;
      stage.condensing_temperature = 40;
      stage.oil_cooling_mode = oil_cooling_mode;
      EXPECT_EQ(rate(), 0) << errors();
      return stage.cop;
    };
    const Real share = cop_with(oil_cooling::injection) / cop_with(oil_cooling::water);
    EXPECT_LT(share, 0.995);
    EXPECT_GT(share, 0.8);
  }
}

TEST_F(StageRating, cools_the_oil_at_minimum_load_as_the_port_that_is_best_there) {
  choose("NRV", "85");
  // The two calls within one check may run in either order, so the lambda sets each input that
  // varies. The oil flow is cleared because a rating leaves its own in the record.
  const auto duty_at = [&](Real condensing, Int port) {
    stage.condensing_temperature = condensing;
    stage.port_number = port;
    stage.oil_flow = 0;
    EXPECT_EQ(rate(), 0) << errors();
    return stage.oil_cooler_capacity_min_load;
  };
  constexpr Int best_port = 0;
  // Port 1 suits condensing at 25 °C and port 2 at 45 °C; `3 - port` names the other one. Asking
  // for port 0 must give the duty of the fitting port, more than 1 kW below that of the other.
  for (const auto& [condensing, port] : {std::pair{25.0f, 1}, {45.0f, 2}}) {
    EXPECT_NEAR(duty_at(condensing, best_port), duty_at(condensing, port), 0.01) << condensing;
    EXPECT_LT(duty_at(condensing, best_port), duty_at(condensing, 3 - port) - 1) << condensing;
  }
}

TEST_F(StageRating, follows_the_load_with_slide_valve_or_speed) {
  struct Case {
    const char *about, *drive;
    Real load, expected_load, share_of_power_from, share_of_power_to;
    bool raised;
  };
  // After the drive letter come the load asked for, the load expected, the bounds for the share of
  // full-load power, and whether the load is raised. Asked for 5 %, the slide valve ends at 15 %
  // and the converter at about 13 %.
  constexpr Case cases[] = {
      {"slide valve at half load", "M", 50, 50, 0.55, 0.75, false},
      {"slide valve below its end", "M", 5, 15, 0.35, 0.50, true},
      {"converter at half load", "R", 50, 50, 0.40, 0.56, false},
      {"converter below its slowest speed", "R", 5, 13, 0.10, 0.25, true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    SetUp();
    choose("NRV", "163H", c.drive);
    ASSERT_EQ(rate(), 0) << errors();
    const Real capacity = stage.cooling_capacity, power = stage.shaft_power;
    stage.load = c.load;
    stage.oil_flow = 0;
    ASSERT_EQ(rate(), 0) << errors();
    EXPECT_NEAR(stage.load, c.expected_load, 1);
    // Compares with the load that the rating left in the record, not the one asked for: in the
    // second case 15 % of the capacity is right although 5 % was requested.
    EXPECT_NEAR(100 * stage.cooling_capacity / capacity, stage.load, 0.3);
    EXPECT_GT(stage.shaft_power / power, c.share_of_power_from);
    EXPECT_LT(stage.shaft_power / power, c.share_of_power_to);
    EXPECT_EQ(high_stage_messages.has(message::stage::load_raised), c.raised);
  }
  // The record still holds the last case, the converter at its slowest speed: 16.667 revolutions
  // per second are 1000 rpm.
  EXPECT_NEAR(stage.shaft_speed, 16.667, 0.001);
}

TEST_F(StageRating, rates_the_port_that_is_asked_for_or_the_best) {
  choose("NRV", "85");
  stage.condensing_temperature = 45;
  Real cop[3];
  // Port 0 goes last, so that both fixed ports are known for the comparison and `port_number` then
  // shows which port the rating put in place of the 0.
  for (Int port : {1, 2, 0}) {
    stage.port_number = port;
    ASSERT_EQ(rate(), 0) << errors();
    cop[port] = stage.cop;
    EXPECT_EQ(stage.port_fixed, port != 0);
  }
  EXPECT_EQ(cop[0], std::max(cop[1], cop[2]));
  EXPECT_EQ(stage.port_number, cop[1] > cop[2] ? 1 : 2);
  stage.port_number = 3;
  EXPECT_EQ(rate(), 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::compressor_unknown));

  choose("NRV", "163H");
  ASSERT_EQ(rate(), 0);
  const Real best = stage.cop;
  stage.port_fixed = true;
  stage.fixed_volume_ratio = 1;  // less than the slide allows
  ASSERT_EQ(rate(), 0);
  // A volume ratio of 1 is lifted to 2, and the record shows 999 instead of a numbered port. The
  // poor fit must cost more than 3 % of the best COP.
  EXPECT_EQ(stage.fixed_volume_ratio, 2);
  EXPECT_EQ(stage.port_number, 999);
  EXPECT_LT(stage.cop, 0.97 * best);
}

TEST_F(StageRating, carries_a_side_load_through_its_port) {
  for (const Int economizer_mode : {0, 1}) {
    SetUp();
    choose("NRV", "163H");
    stage.economizer_mode = economizer_mode;
    stage.side_load_capacity = 40;
    ASSERT_EQ(rate(), 0) << errors();
    EXPECT_EQ(stage.side_load_capacity, 40);
    // 40 kW at about 1100 kJ/kg need 0.036 kg/s; the 2 kW leave room for the real enthalpy
    // difference.
    EXPECT_NEAR(stage.side_load_flow * 1100, 40, 2);  // kJ/kg of ammonia
    EXPECT_GT(stage.side_load_cop, stage.cop);
    const double gas = (cycle.discharge_enthalpy - cycle.liquid_enthalpy) * cycle.total_flow;
    const double in = stage.cooling_capacity + stage.side_load_capacity + stage.shaft_power;
    EXPECT_NEAR(gas + stage.oil_cooler_capacity, in, 0.005 * in);
  }
  // Follows the last pass without SetUp(), so the economizer is on as well when a hundred times
  // the side load is refused.
  stage.side_load_capacity = 4000;
  EXPECT_EQ(rate(), 3);
  EXPECT_TRUE(high_stage_messages.has(message::stage::too_much_gas)) << errors();
}

TEST_F(StageRating, says_why_it_refuses_and_leaves_no_old_numbers) {
  struct Case {
    const char *about, *model, *refrigerant, *drive;
    Real te, tc, speed;
    Status status;
    Int error;
  };
  // The last two columns are the returned status and the number of the error that explains it.
  // "Upside down" has the evaporating temperature above the condensing one, 10 against 0 °C.
  constexpr Case cases[] = {
      {"upside down", "163H", "717", "M", 10, 0, 50, 3, 5},
      {"too cold for the properties", "163H", "717", "M", -90, 0, 50, 3, 6},
      {"no such drive", "163H", "717", "B", -10, 35, 50, 1, 3},
      {"no curves for the refrigerant", "202S", "134A", "M", -10, 35, 50, 3, 39},
      {"standing still", "163H", "717", "M", -10, 35, 0, 3, 38},
      {"no rating of this model", "250S", "717", "M", -10, 35, 50, 1, 3},
      {"second brand", "120S", "717", "M", -10, 35, 50, 2, 55},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    SetUp();
    choose("NRV", "163H");
    // A successful rating fills the records first; without it the zeros expected at the end would
    // prove nothing.
    ASSERT_EQ(rate(), 0);
    // The refrigerant changes before the second choose(), which passes it to the decoder. The next
    // line compares through a string_view, since `==` on two C strings would compare addresses.
    records::refrigerant_selection.designation = c.refrigerant;
    records::refrigerant_selection.code = c.refrigerant == std::string_view("134A") ? 14 : 21;
    choose("NRV", c.model, c.drive);
    stage.evaporating_temperature = c.te;
    stage.condensing_temperature = c.tc;
    stage.shaft_speed = c.speed;
    EXPECT_EQ(rate(), c.status);
    EXPECT_TRUE(has(MessageKind::error, c.error)) << errors();
    EXPECT_EQ(stage.cooling_capacity + stage.shaft_power + cycle.mass_flow, 0);
  }
}

TEST_F(StageRating, does_not_remember_earlier_ratings) {
  struct Machine {
    const char *family, *model;
    Int port;
    Real load;
    Int economizer_mode;
  };
  constexpr Machine machines[] = {{"NRV", "163H", 0, 100, 1}, {"NRV", "85", 2, 60, 0},   {"NRV", "202L", 0, 40, 0},
                                  {"LK", "24", 1, 100, 0},    {"NR1", "128H", 0, 70, 1}, {"NRV", "85", 1, 100, 1}};
  // Clears the stage record but leaves the other records and the run state as earlier ratings left
  // them, which is where a memory could hide. The speed is set again because clearing also removes
  // the value from SetUp().
  const auto rate_alone = [&](const Machine& m) {
    stage = {};
    stage.shaft_speed = 49.5f;
    choose(m.family, m.model);
    stage.port_number = m.port;
    stage.load = m.load;
    stage.economizer_mode = m.economizer_mode;
    EXPECT_EQ(rate(), 0) << m.model << errors();
    return std::tuple(stage.cooling_capacity, stage.shaft_power, stage.oil_cooler_capacity, cycle.discharge_temperature,
                      stage.cop_min_load, stage.oil_cooler_capacity_min_load);
  };
  for (const Machine& m : machines) {
    SetUp();
    const auto fresh = rate_alone(m);
    // Each machine is rated after each of the six, itself included, and must repeat its fresh
    // result exactly: 36 pairs.
    for (const Machine& other : machines) {
      rate_alone(other);
      EXPECT_EQ(rate_alone(m), fresh) << m.model << " after " << other.model;
    }
  }
}

TEST_F(StageRating, comes_to_the_same_when_it_is_rated_again) {
  for (const Int oil : {351, 999}) {
    SetUp();
    choose("NRV", "163H");
    stage.oil_number = oil;
    stage.oil_density = oil == 999 ? 900 : 0;
    stage.oil_heat_capacity = oil == 999 ? 2 : 0;
    stage.oil_viscosity = oil == 999 ? 0.04f : 0;  // Pa s
    ASSERT_EQ(rate(), 0) << errors();
    const Real capacity = stage.cooling_capacity, duty = stage.oil_cooler_capacity;
    const Real viscosity = records::stage_data.duty.oil_cooler.high.viscosity[1];
    // Nothing is reset here, so this rating starts from the record that the first one filled.
    // Capacity must repeat exactly, while the cooler duty may move by 0.2 % and the viscosity by 1
    // %.
    ASSERT_EQ(rate(), 0) << errors();
    EXPECT_EQ(stage.cooling_capacity, capacity);
    EXPECT_NEAR(stage.oil_cooler_capacity, duty, 0.002 * duty);
    EXPECT_NEAR(records::stage_data.duty.oil_cooler.high.viscosity[1], viscosity, 0.01 * viscosity);
  }
}

TEST_F(StageRating, rates_by_a_reference_refrigerant_where_it_has_no_curves) {
  choose("NRV", "202S");
  // Changes the refrigerant after choose(), so the type code stays that of the one decoding.
  // Reference 0 switches the reference off; another number is the code of the refrigerant to rate
  // by.
  const auto on = [&](std::string_view designation, Int code, Int reference) {
    records::refrigerant_selection = {.code = code, .designation = designation};
    stage.oil_flow = 0;
    stage.efficiency_reference_level = reference != 0;
    records::stage_aux_records.high.refrigerant_code = reference;
    return rate();
  };
  EXPECT_EQ(on("134A", 14, 0), 3);
  ASSERT_EQ(on("134A", 14, 6), 0) << errors();
  EXPECT_TRUE(high_stage_messages.has(message::stage::internal_reference));
  const Real swept = cycle.swept_volume_flow;
  // R134a has about 0.6 times the capacity of R22 for the same volume, at nearly its COP.
  const Real capacity = stage.cooling_capacity, cop = stage.cop;
  ASSERT_EQ(on("22", 6, 0), 0) << errors();
  EXPECT_EQ(cycle.swept_volume_flow, swept);
  EXPECT_NEAR(capacity / stage.cooling_capacity, 0.6, 0.05);
  EXPECT_NEAR(cop / stage.cop, 0.95, 0.1);
  const Real own = stage.cooling_capacity;
  ASSERT_EQ(on("22", 6, 6), 0) << errors();
  EXPECT_NEAR(stage.cooling_capacity, own, 0.001 * own);
  EXPECT_EQ(on("22", 6, 99), 3);
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_reference));
}

TEST_F(StageRating, compresses_a_gas_between_two_pressures) {
  choose("NRV", "163H");
  records::unit_results.switches.cycle_transfer = true;
  stage.suction_superheat = 10;  // the gas temperature here
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_EQ(cycle.suction_temperature, 10);
  EXPECT_EQ(cycle.liquid_enthalpy, 0);
  EXPECT_NEAR(stage.shaft_power,
              cycle.mass_flow * (cycle.isentropic_enthalpy - cycle.suction_enthalpy) / cycle.isentropic_efficiency,
              0.1);
}

TEST_F(StageRating, lets_a_transferred_gas_keep_its_heat_when_the_oil_cannot_be_balanced) {
  choose("NRV", "163H");
  records::unit_results.switches.cycle_transfer = true;
  stage.suction_superheat = 10;
  stage.oil_number = screw::user_defined_oil;
  stage.oil_density = 850;
  stage.oil_heat_capacity = -1;  // 0 would ask for the usual one
  ASSERT_EQ(rate(), 0) << errors();
  // Without an oil balance no heat goes to a cooler, so the gas must carry off the whole shaft
  // power. The rating still succeeds and says so in a message.
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_oil_cooler_in_transfer));
  EXPECT_EQ(stage.oil_cooler_capacity, 0);
  EXPECT_NEAR(cycle.mass_flow * (cycle.discharge_enthalpy - cycle.suction_enthalpy), stage.shaft_power,
              0.005 * stage.shaft_power);
}

TEST_F(StageRating, takes_the_answer_of_the_second_brands_program) {
  // The hook is global and is put back after the rating. The status is checked with EXPECT_EQ,
  // since a failed ASSERT_EQ would leave the test before that and later tests would meet the stub.
  const auto none = screw::second_brand_rating;
  screw::second_brand_rating = [](Stage, const records::CompressorDefinition&, records::StageRecord& stage,
                                  records::StageCycleRecord& cycle, const records::StageAuxRecord&) {
    stage.cooling_capacity = 400;
    stage.shaft_power = 100;
    stage.minimum_load = 10;
    stage.shaft_power_min_load = 40;
    stage.fixed_volume_ratio = 3.6f;
    stage.oil_cooler_capacity = 50;
    stage.oil_inlet_temperature = 50;
    cycle.mass_flow = cycle.total_flow = 0.36f;
    cycle.discharge_temperature = 75;
    cycle.discharge_pressure = 1350384;
    cycle.suction_pressure = 290752;
    cycle.discharge_enthalpy = 1906;
    return Status(0);
  };
  choose("NRV", "120M");
  stage.oil_cooling_mode = oil_cooling::water;
  EXPECT_EQ(rate(), 0) << errors();
  screw::second_brand_rating = none;
  EXPECT_EQ(stage.port_number, 2);
  EXPECT_EQ(stage.economizer_port_loss, 1);
  // 400 + 100 − 50 = 450 kW, as water takes the oil's heat away. The 0.144 kg/s below equal 0.36 ×
  // 40 / 100, the share of the shaft power at minimum load and not the minimum load of 10 %.
  EXPECT_EQ(stage.condenser_duty, 450);
  EXPECT_NEAR(cycle.mass_flow_min_load, 0.144, 0.0001);
  EXPECT_GT(stage.oil_density, 800);
}

TEST_F(StageRating, survives_any_number_in_the_stage_record) {
  constexpr Real none = std::numeric_limits<Real>::quiet_NaN(), endless = std::numeric_limits<Real>::infinity();
  for (const char* model : {"163H", "85", "128H"}) {
    // Overwrites the record four bytes at a time, whatever type the field has: the bytes of 1e30
    // land in an integer just as well. Six values are tried for each word.
    for (std::size_t word = 0; word < sizeof(stage) / 4; ++word) {
      for (const Real value : {none, endless, -endless, 1e30f, -1e30f, 0.0f}) {
        SetUp();
        choose(model == std::string_view("128H") ? "NR1" : "NRV", model);
        // If the overwritten word is the type code, the record describes another machine, so the
        // case is passed over unless the code stays the same.
        const Int type_code = stage.compressor_type_code;
        stage.economizer_mode = economizer::open;
        stage.side_load_capacity = 20;
        std::memcpy(reinterpret_cast<char*>(&stage) + 4 * word, &value, 4);
        if (stage.compressor_type_code != type_code) continue;
        // A refusal is a proper answer to nonsense; a rating that reports success must give finite
        // figures.
        if (rate() != 0) continue;
        EXPECT_TRUE(std::isfinite(stage.cooling_capacity) && std::isfinite(stage.shaft_power) &&
                    std::isfinite(cycle.discharge_temperature))
            << model << ", word " << word + 1 << " = " << value;
      }
    }
  }
}

TEST_F(StageRating, warns_of_an_economizer_close_to_the_suction_side) {
  choose("NRV", "163H");
  stage.economizer_mode = economizer::open;
  // The second pass keeps the messages and records of the first, so it also shows that the warning
  // given at −35 °C is withdrawn at −10 °C.
  for (const Real te : {-35.0f, -10.0f}) {
    stage.evaporating_temperature = te;
    ASSERT_EQ(rate(), 0) << errors();
    EXPECT_EQ(high_stage_messages.has(message::stage::low_economizer_pressure), te < -30) << te;
    EXPECT_NEAR(records::screw_package_options.port_state_points.high.economizer[0], stage.economizer_temperature,
                0.01);
    EXPECT_EQ(records::screw_package_options.port_state_points.high.side_load[0], -999.9f);
    // Gives the next pass the usual 2 K of subcooling, whatever the rating left there.
    stage.liquid_subcooling = 2;
  }
}

TEST_F(StageRating, rates_a_low_stage_with_its_own_records) {
  choose("NRV", "202S");
  const auto low_compressor = compressor;
  auto& low = records::stage_data.stage.low;
  low = stage;
  low.evaporating_temperature = -40;
  low.condensing_temperature = -8;
  Status status = 0;
  screw::rate_screw_stage(Stage::low, 1, low_compressor, low, records::stage_data.cycle.low,
                          records::stage_aux_records.low, status);
  ASSERT_EQ(status, 0) << errors();
  EXPECT_NEAR(low.evaporating_dew, -41, 0.01);
  // Its oil gives its heat to the condenser, not to the intermediate level.
  EXPECT_NEAR(low.condenser_duty, low.cooling_capacity + low.shaft_power - low.oil_cooler_capacity, 0.1);
  // The low stage's oil data must land in the low slot, while the high slot stays at zero because
  // no high stage was rated.
  EXPECT_GT(records::stage_data.duty.oil_cooler.low.density[1], 800);
  EXPECT_EQ(records::stage_data.duty.oil_cooler.high.density[1], 0);
}
