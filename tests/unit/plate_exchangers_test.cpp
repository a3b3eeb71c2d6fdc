/*
 * Runs whole units with plate exchangers and checks the balance between plant and plates, the
 * choice of plates, and the messages for what cannot work. The tests start from an example job,
 * edit its XML as text, compute it and read the results from global records. A job that names its
 * channels has its pack rated, and the temperatures follow from that; a job without them has its
 * plates designed for temperatures that are given. Some tests feed the result of one run into the
 * next, so values to be compared have to be copied before the records are filled again.
 */
#include <cmath>
#include <filesystem>
#include <functional>

#include "exchanger/common/positions.h"
#include "exchanger/outside/plate_library.h"
#include "records/selection_files.h"
#include "requests/exchanger_selection.h"
#include "tests/file_texts.h"
#include "tests/unit/unit_job.h"

// Units with plate exchangers, through the real plate program.

namespace {

// Only the text of the example counts afterwards: it replaces all that the constructor wrote for
// "piston".
UnitJob example(const std::string& name) {
  UnitJob job("piston");
  job.text = text_of(SOURCE_FOLDER "/examples/" + name + ".xml");
  return job;
}

// Removes the element wherever it stands, so channel_number goes from both sides of both
// exchangers at once. The closing tag must end its line. An element that is not there is no
// failure, unlike in replace.
UnitJob& drop(UnitJob& job, const std::string& element) {
  const std::string closing = "</" + element + ">\n";
  for (std::size_t at; (at = job.text.find("<" + element + ">")) != std::string::npos;)
    job.text.erase(at, job.text.find(closing, at) + closing.size() - at);
  return job;
}

UnitJob& replace(UnitJob& job, const std::string& text, const std::string& by) {
  EXPECT_NE(job.text.find(text), std::string::npos) << text;
  // The search goes on behind the inserted text. Without that, a replacement that contains the
  // text it replaces, as the one for <fouling> does, would be found again for ever.
  for (std::size_t at = 0; (at = job.text.find(text, at)) != std::string::npos; at += by.size())
    job.text.replace(at, text.size(), by);
  return job;
}

/// Glycol from -1 to -5 °C and water from 25 to 30 °C, on 40 + 41 and 30 + 31 channels of SW315.
UnitJob given_packs() {
  return example("plate_chiller_unit");
}

/// The same to be designed for -9 and 34 °C, with at most 6 m on the liquids' sides.
UnitJob designed_packs() {
  UnitJob job = given_packs().set("H", "evaporating_temperature", -9).set("H", "condensing_temperature", 34);
  for (const char* element : {"channel_number", "channel_type"}) drop(job, element);
  // The limit is put in front of each <fouling>, which gives it to all the sides that have one.
  return replace(job, "<fouling>", "<max_pressure_loss>6.0</max_pressure_loss>\n<fouling>");
}

class PlateExchangers : public UnitTest {
 protected:
  // Puts the real program back even when a test that replaced it has failed, so that later tests
  // do not run with the substitute.
  void TearDown() override {
    exchanger::run_plate_program = real_program;
    UnitTest::TearDown();
  }

  // A failed ASSERT ends only this helper, and the test that called it goes on.
  static void expect_computed(const UnitJob& job) {
    ASSERT_EQ(compute(job), 0);
    ASSERT_EQ(messages("ERROR"), "");
  }

  /// Capacity, secondary flow, coefficient, area and temperatures tell the same story.
  static void expect_consistent(const records::TwoPhaseDuty& duty, const records::ExchangerRecord& pack) {
    // The absolute values let one check serve the evaporator, whose liquid cools down, and the
    // condenser, whose water warms up.
    const double range = std::abs(duty.inlet_temperature - duty.outlet_temperature);
    const double approach = std::abs(duty.outlet_temperature - duty.saturation_temperature);
    EXPECT_NEAR(duty.flow * duty.density * duty.heat_capacity * range / duty.capacity, 1, 0.002);
    // Logarithmic mean for a refrigerant that stays at its saturation temperature. Glycol from -1
    // to -5 °C above -8 °C has a range of 4 K and an approach of 3 K, which gives 4 / ln(1 + 4/3)
    // = 4.7 K.
    const double mean_difference = range / std::log(1 + range / approach);
    // The area is that of one unit, so it is multiplied by their number; the 1000 turns W into kW.
    EXPECT_NEAR(pack.service_k * pack.effective_plate_area * duty.number * mean_difference / 1000 / duty.capacity, 1,
                0.12);
  }

  static inline const auto real_program = exchanger::run_plate_program;
  // These are references into the global records and show the latest run. A value that is needed
  // after another compute has to be copied.
  const records::TwoPhaseDuty &evaporator = records::unit_equipment.evaporator,
                              &condenser = records::unit_equipment.condenser;
  const records::ExchangerRecords& packs = records::exchanger_data.position;
};

TEST_F(PlateExchangers, given_packs_set_the_temperatures_of_the_plant) {
  expect_computed(given_packs());
  // By hand, with film coefficients between 0.5 and 1.3 times the usual ones.
  EXPECT_NEAR(high().evaporating_temperature, -8.15, 0.75);
  EXPECT_NEAR(high().condensing_temperature, 33, 1.1);
  EXPECT_NEAR(evaporator.capacity, plant().cooling_capacity, 0.1);
  EXPECT_NEAR(condenser.capacity, high().condenser_duty, 0.1);
  // The 40 + 41 channels lie between 82 plates, one more than there are channels.
  EXPECT_EQ(packs.evaporator.number_of_plates, 82);
  // The balance is found where the given plates are just large enough, with next to no area to
  // spare.
  EXPECT_NEAR(packs.evaporator.excessive_area, 0, 0.5);
  // Turns metres of liquid into kPa: 5.7 m at 1040 kg/m³ are about 58 kPa.
  EXPECT_NEAR(evaporator.pressure_drop * evaporator.density * 9.81e-3, 58, 10);
  EXPECT_NEAR(evaporator.refrigerant_flow / records::stage_data.cycle.high.total_flow, 1, 0.02);
  EXPECT_NEAR(condenser.refrigerant_flow / records::stage_data.cycle.high.total_flow, 1, 0.02);
  constexpr double port_area = 0.00785;  // m², of 100 mm
  for (const auto* duty : {&evaporator, &condenser})
    EXPECT_NEAR(duty->nozzle_velocity[0], duty->flow / port_area, 0.02);
  expect_consistent(evaporator, packs.evaporator);
  expect_consistent(condenser, packs.condenser);
}

// Designs the plates first, then writes them into the job with given packs and rates that. Whole
// plates may leave some area to spare, so the rated capacity may exceed the designed one by up to
// 6 %, but may hardly fall below it.
TEST_F(PlateExchangers, a_design_keeps_temperatures_and_limits_and_does_its_duty_when_rated) {
  expect_computed(designed_packs());
  EXPECT_FLOAT_EQ(high().evaporating_temperature, -9);
  EXPECT_FLOAT_EQ(high().condensing_temperature, 34);
  EXPECT_LE(evaporator.pressure_drop, 6);
  EXPECT_LE(condenser.pressure_drop, 6);
  EXPECT_GE(packs.evaporator.excessive_area, -0.2);
  expect_consistent(evaporator, packs.evaporator);

  UnitJob rated = given_packs();
  drop(drop(rated, "channel_number"), "channel_type");
  for (const auto& [section, pack] : {std::pair{"<evaporator>", packs.evaporator}, {"<condenser>", packs.condenser}}) {
    for (const int side : {0, 1}) {
      // From "1*28 MW" the count is what stands between the first two characters and the last
      // three, "28", and the type is the last two, "MW". This needs a single digit in front of the
      // star and a type of two letters.
      const std::string grouping = pack.grouping[side].str();  // "1*28 MW"
      // Searching from the section's own tag keeps the condenser's channels out of the evaporator,
      // which has sides of the same names. The place is looked up anew each time because the
      // insertions move the text.
      const auto place = rated.text.find(side ? "</cold_side>" : "</hot_side>", rated.text.find(section));
      rated.text.insert(place, "<channel_number>" + grouping.substr(2, grouping.size() - 5) +
                                   "</channel_number>\n<channel_type>" + grouping.substr(grouping.size() - 2) +
                                   "</channel_type>\n");
    }
  }
  // Copied now, because the rating below overwrites the record.
  const Real designed_for = evaporator.capacity;
  expect_computed(rated);
  EXPECT_GT(evaporator.capacity, 0.995 * designed_for);
  EXPECT_LT(evaporator.capacity, 1.06 * designed_for);
}

// Condensing at 34 °C, the 9 K asked for would bring the liquid down to 25 °C, the temperature at
// which the water enters. The plant has to go on with the subcooling that the condenser reaches,
// not with the one asked for.
TEST_F(PlateExchangers, a_designed_condenser_subcools_no_further_than_its_water_lets_it) {
  expect_computed(designed_packs().set("condenser", "condenser_subcooling", 9));
  EXPECT_LT(condenser.subcooling, 5) << "9 K above the water";
  EXPECT_NEAR(high().liquid_subcooling, condenser.subcooling, 0.01);
}

TEST_F(PlateExchangers, a_brine_that_is_made_strong_enough_is_noted_with_given_and_with_chosen_plates) {
  for (const char* plates : {"SW315", "SW####"}) {
    UnitJob job = designed_packs().set("evaporator", "name", "EGLP").set("evaporator", "type", plates);
    // Without a concentration the run has to find a strength itself, and the note tells the user
    // that it did.
    expect_computed(drop(job, "concentration_percentage"));
    EXPECT_NE(messages("NB").find("brine concentration adjusted"), std::string::npos) << plates;
  }
}

TEST_F(PlateExchangers, a_liquid_head_that_is_too_small_lowers_the_capacity) {
  // A reference, so it shows the head of the latest run; the copy in head keeps that of the
  // unlimited one.
  const Real& head_needed = exchanger::result_of(exchanger::Position::evaporator).pressure_head[0];
  expect_computed(given_packs());
  const Real unlimited = evaporator.capacity, head = head_needed;
  // A limit just above the need must change nothing at all, hence the exact comparison. The one
  // just below it must cost more than 2 % of the capacity and bring the need down to the limit,
  // with 0.001 to spare for the iteration.
  expect_computed(given_packs().set("evaporator", "max_liquid_head", head + 0.01));
  EXPECT_EQ(evaporator.capacity, unlimited);
  expect_computed(given_packs().set("evaporator", "max_liquid_head", head - 0.02));
  EXPECT_LT(evaporator.capacity, 0.98 * unlimited);
  EXPECT_LE(head_needed, head - 0.019);
}

TEST_F(PlateExchangers, two_units_in_parallel_share_the_duty) {
  expect_computed(given_packs());
  const Real one = high().evaporating_temperature, drop_of_one = evaporator.pressure_drop;
  expect_computed(given_packs().set("evaporator", "number", 2.0));
  EXPECT_GT(high().evaporating_temperature, one + 0.5);
  EXPECT_LT(evaporator.pressure_drop, drop_of_one / 2.5);
  EXPECT_NEAR(evaporator.capacity, plant().cooling_capacity, 0.1);
  expect_consistent(evaporator, packs.evaporator);
}

// At twice the speed a square law gives four times the loss, and twice the way makes that eight.
// Friction in plates grows a little slower than the square, hence 7 with a margin of 2.
TEST_F(PlateExchangers, two_sections_behind_each_other_boil_at_one_temperature) {
  expect_computed(given_packs());
  const Real one_section = high().evaporating_temperature, drop_of_one = evaporator.pressure_drop;
  // Reading and computing are separate steps here, so that the number of cassettes can be set in
  // the records between them.
  read(given_packs());
  records::exchanger_data.position.evaporator.cassette_number[0] = 2;
  ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0);
  EXPECT_EQ(messages("ERROR"), "");
  // Twice the speed on twice the way.
  EXPECT_NEAR(evaporator.pressure_drop / drop_of_one, 7, 2);
  EXPECT_GT(high().evaporating_temperature, one_section);
  EXPECT_EQ(packs.evaporator.number_of_plates, 82);
}

TEST_F(PlateExchangers, refrigerants_and_brines_with_and_without_a_record_of_the_library) {
  struct Case {
    const char *refrigerant, *type, *model, *brine, *strength;
  };
  constexpr Case cases[] = {
      {"R717", "EDXE", "SW315", "204", "35.0"},  {"R404A", "EDXE", "SW315", "202", "30.0"},
      {"R407C", "EDXE", "SW315", "201", "22.0"}, {"R134a", "EPHE", "SW315", "203", "20.0"},
      {"R502", "EPHE", "SW315", "202", "30.0"},  {"R1270", "EDXE", "SW315", "205", "30.0"},
  };
  for (const Case& c : cases) {
    // The jobs are taken by value, since those in the braces are constant and each is changed
    // below.
    for (UnitJob job : {given_packs(), designed_packs()}) {
      SCOPED_TRACE(std::string(c.refrigerant) + " " + c.type);
      // The std::string makes this compare the letters and not the two pointers.
      const bool dry = c.type == std::string("EDXE");
      job.set("", "refrigerant_designation", c.refrigerant).set("H", "evaporator_superheat", dry ? 4.0 : 0.0);
      job.set("evaporator", "name", c.type).set("evaporator", "type", c.model);
      job.set("evaporator", "refrigerant_number", c.brine).set("evaporator", "concentration_percentage", c.strength);
      ASSERT_EQ(compute(job), 0);
      EXPECT_EQ(messages("ERROR"), "");
      // One range serves both jobs: the designed one is given -9 °C, the other finds its own
      // temperature.
      EXPECT_NEAR(high().evaporating_temperature, -9.5, 3.5);
      EXPECT_NEAR(evaporator.capacity, plant().cooling_capacity, 0.1);
      EXPECT_GT(packs.evaporator.service_k, 300);
    }
  }
}

TEST_F(PlateExchangers, an_oil_is_rated_as_the_librarys_nearest_grade) {
  UnitJob job = designed_packs();
  job.set("evaporator", "inlet_temperature", 40.0).set("evaporator", "outlet_temperature", 20.0);
  expect_computed(
      job.set("evaporator", "refrigerant_number", "351").set("evaporator", "concentration_percentage", 100.0));
  EXPECT_GT(evaporator.viscosity, 0.02);
  EXPECT_NEAR(packs.evaporator.service_k, 350, 200) << "a quarter or less of what glycol reaches";
}

// With empty sides the subcooler is designed, and its liquid leaves at 18 °C, 3 K above the
// entering water. With channels given it is rated, and more channels have to bring the liquid
// closer to the water's 15 °C, but never down to it.
TEST_F(PlateExchangers, a_subcooler_is_designed_for_its_approach_or_rated_for_its_margin) {
  const auto with_subcooler = [](const std::string& hot, const std::string& cold) {
    return given_packs().add(
        "<liquid_subcooler>\n<name>XPHE</name>\n<type>PG155</type>\n<margin>10.0</margin>\n<hot_side>\n" + hot +
        "</hot_side>\n<cold_side>\n<inlet_temperature>15.0</inlet_temperature>\n"
        "<outlet_temperature>20.0</outlet_temperature>\n<degree_of_freedom>1</degree_of_freedom>\n"
        "<refrigerant_number>200</refrigerant_number>\n" +
        cold + "</cold_side>\n</liquid_subcooler>\n");
  };
  const auto& duty = records::stage_data.duty.subcooler;
  expect_computed(with_subcooler("", ""));
  EXPECT_NEAR(duty.outlet_temperature[0], 18, 0.05);
  // The plant's condenser duty includes the heat that the subcooler takes from the liquid.
  EXPECT_NEAR(high().condenser_duty, condenser.capacity + duty.capacity, 0.2);

  Real last_outlet = 99;
  for (const char* channels : {"2", "6", "100"}) {
    const std::string side =
        "<channel_number>" + std::string(channels) + "</channel_number>\n<channel_type>H</channel_type>\n";
    expect_computed(with_subcooler(side, side));
    EXPECT_LT(duty.outlet_temperature[0], last_outlet - 0.3) << channels;
    EXPECT_GT(duty.outlet_temperature[0], 15);
    // Within 0.15 K of the water a large pack can hardly cool the liquid further, so its spare
    // area need not vanish as it does for the smaller ones.
    const bool as_close_as_they_come = duty.outlet_temperature[0] < 15.15f;
    EXPECT_TRUE(as_close_as_they_come || std::abs(packs.subcooler.excessive_area) < 0.5) << channels;
    EXPECT_LT(duty.pressure_drop[0], 0.5) << "in K";
    last_outlet = duty.outlet_temperature[0];
  }
}

// The flow is given and the outlet temperature is found. Cooling from 12 °C to 5 °C takes 7 K at a
// flow of 0.009; the same duty at 0.005 would take 12.6 K and end below zero, so that run must
// report the risk of freezing.
TEST_F(PlateExchangers, a_pack_that_can_not_take_the_first_trials_still_finds_its_balance) {
  UnitJob job = given_packs();
  job.set("evaporator", "refrigerant_number", "200").set("evaporator", "inlet_temperature", 12);
  job.set("evaporator", "degree_of_freedom", "3");
  expect_computed(job.set("evaporator", "flow", 0.009));
  EXPECT_GT(evaporator.outlet_temperature, 1);
  EXPECT_LT(evaporator.outlet_temperature, 5);
  compute(job.set("evaporator", "flow", 0.005));
  EXPECT_NE(messages("ERROR").find("freezing risk"), std::string::npos) << messages("ERROR");
}

// A design must put a channel type with a W on the hot side, where the ammonia flows. Types that
// are given are kept even when they are the other way round, and the capacity then stays within 5
// %.
TEST_F(PlateExchangers, a_subcooler_keeps_ammonia_from_its_gaskets) {
  const auto job = [](const std::string& hot, const std::string& cold) {
    return given_packs().add(
        "<liquid_subcooler>\n<name>XPHE</name>\n<type>SW155</type>\n<hot_side>\n" + hot +
        "</hot_side>\n<cold_side>\n<inlet_temperature>15.0</inlet_temperature>\n"
        "<outlet_temperature>20.0</outlet_temperature>\n<refrigerant_number>200</refrigerant_number>\n" +
        cold + "</cold_side>\n</liquid_subcooler>\n");
  };
  expect_computed(job("", ""));
  EXPECT_NE(packs.subcooler.grouping[0].str().find("W"), std::string::npos);
  const auto pack = [](const std::string& type, const std::string& number) {
    return "<channel_type>" + type + "</channel_type>\n<channel_number>" + number + "</channel_number>\n";
  };
  expect_computed(job(pack("HW", "5"), pack("HG", "6")));
  const Real welded = records::stage_data.duty.subcooler.capacity;
  expect_computed(job(pack("HG", "5"), pack("HW", "6")));  // a pack that exists is rated as it is
  EXPECT_NEAR(records::stage_data.duty.subcooler.capacity, welded, 0.05 * welded);
}

// Oil cooler and condenser warm the same water by the same range, so their flows must be in the
// ratio of their capacities. The oil has to leave the cooler at the temperature at which the
// compressor takes it in.
TEST_F(PlateExchangers, the_oil_cooler_takes_its_own_share_of_the_condensers_water) {
  UnitJob job = designed_packs();
  drop(job, "evaporator")
      .set("H", "name", "NRV")
      .set("H", "type", "163")
      .set("H", "length", "H")
      .set("H", "drive", "M");
  job.set("H", "motor_capacity", 160.0).set("H", "motor_pole_number", "2").set("H", "oil_cooling_mode", "2");
  expect_computed(job.set("H", "oil_number", "351").set("H", "oil_cooler_select", "3"));
  const auto& duty = records::stage_data.duty.oil_cooler.high;
  const auto& entry = records::component_definitions.oil_cooler.high;
  EXPECT_EQ(entry.type_code, "XPHE");
  EXPECT_TRUE(entry.model.view().starts_with("PG"));
  EXPECT_NEAR(duty.capacity, high().oil_cooler_capacity, 0.1);
  EXPECT_NEAR(duty.outlet_temperature[0], high().oil_inlet_temperature, 0.3);
  EXPECT_NEAR(duty.flow[1] / condenser.flow, duty.capacity / condenser.capacity, 0.002);
  EXPECT_NEAR(packs.oil_cooler.high.effective_plate_area, 3.4, 0.7);
}

TEST_F(PlateExchangers, what_cannot_work_says_why) {
  struct Case {
    UnitJob job;
    const char* message;
  };
  // Jobs with names of their own, because drop and replace take a reference that a temporary
  // cannot bind to.
  UnitJob no_types = given_packs(), tiny = given_packs(), tight = designed_packs(), odd = given_packs();
  // A case breaks one condition of a job that otherwise works. Boiling at -4 °C, for example,
  // cannot cool glycol to -5 °C, and one channel on each side is too little for the condenser.
  const Case cases[] = {
      {drop(no_types, "channel_type"), "Channel type must be defined"},
      {designed_packs().set("H", "evaporating_temperature", -4.0), "impossible design"},
      {designed_packs().set("evaporator", "degree_of_freedom", "3").set("evaporator", "flow", 0.007),
       "Crossing temperatures!"},
      {given_packs().set("evaporator", "concentration_percentage", 5.0), "freezing risk"},
      {given_packs().set("evaporator", "concentration_percentage", 10.0), "freezing risk"},
      {replace(odd, ">HG<", ">XX<"), "Could not find thermal data for selected channel type"},
      {given_packs().set("evaporator", "max_liquid_head", 0.1), "not physically possible"},
      {replace(tight, ">6.0<", ">0.01<"), "No solution found!"},
      {given_packs().set("evaporator", "concentration_percentage", 14.5), "freezing risk"},
      {replace(replace(tiny, "number>30<", "number>1<"), "number>31<", "number>1<"), "ERROR"},
  };
  for (const Case& c : cases) {
    // The return value is left alone, since what is tested here is the message that the user gets.
    compute(c.job);
    EXPECT_NE(messages("ERROR").find(c.message), std::string::npos) << c.message << "\n" << messages("ERROR");
  }
}

TEST_F(PlateExchangers, a_report_that_is_not_whole_or_not_of_this_duty_is_an_error) {
  struct Case {
    const char* about;
    std::function<void(std::string&)> spoil;
    const char* message;
  };
  // The first two cuts are made at the end of a line, so what is left looks like a proper report
  // that merely stops early. For another duty, the first character of the line with "Heat Load" is
  // overwritten. A spoil of nullptr stands for a program that writes no report.
  const Case cases[] = {
      {"half", [](std::string& text) { text.resize(text.find('\n', text.size() / 2) + 1); }, "Output file read error"},
      {"without its last line",
       [](std::string& text) { text.resize(text.rfind('\n', text.find("Number Of Lines")) + 1); },
       "Output file read error"},
      {"empty", [](std::string& text) { text.clear(); }, "Output file read error"},
      {"of another duty", [](std::string& text) { text[text.rfind('\n', text.find("Heat Load")) + 1] = '9'; },
       "Output file read error"},
      {"an error in front", [](std::string& text) { text.insert(0, "ERROR : Out of range"); }, "Out of range"},
      {"none: that of the last question is gone", nullptr, "Output file open error"},
  };
  // Static, so that the lambda below can reach it without a capture.
  static const Case* current;
  exchanger::run_plate_program = [](const std::string& data_folder) {
    // Claims success without writing. The run must then miss the report, and not take the one that
    // the case before left behind.
    if (!current->spoil) return true;
    real_program(data_folder);
    std::string text = text_of("HXRATE.OUT");
    current->spoil(text);
    // The temporary stream is closed at the end of this statement, so the report is complete on
    // disk when the caller opens it.
    return bool(std::ofstream("HXRATE.OUT", std::ios::binary) << text);
  };
  for (const Case& c : cases) {
    current = &c;
    compute(given_packs());
    EXPECT_NE(messages("ERROR").find(c.message), std::string::npos) << c.about << "\n" << messages("ERROR");
    EXPECT_EQ(messages("ERROR").find("Program information"), std::string::npos) << c.about;
    // Neither the spoiled report nor an earlier run may leave plates in the record.
    EXPECT_EQ(packs.evaporator.number_of_plates, 0) << c.about;
  }
}

// The selection is called directly after reading, without computing the unit, and writes its list
// to the file named here. Both windows have to leave all six models in it.
TEST_F(PlateExchangers, a_selection_designs_each_model_within_its_pressure_window) {
  records::selection_files.exchanger_list = "exchangers.tmp";
  records::selection_files.exchanger_totals = "totals.tmp";
  for (const double window : {6.0, 4.0}) {
    read(example("plate_evaporator_selection").set("evaporator", "selection_max_pressure_loss", window));
    ASSERT_EQ(requests::select_exchangers(exchanger::Position::evaporator, {}), 0);
    const std::string list = text_of("exchangers.tmp");
    for (const char* model : {"PG315", "PG480", "PG800", "SW315", "SW480", "SW800"})
      EXPECT_NE(list.find(model), std::string::npos) << window << "\n" << list;
    EXPECT_EQ(list.find("GX"), std::string::npos) << "copper does not stand ammonia";
  }
}

}  // namespace
