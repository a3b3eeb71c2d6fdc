/*
 * Builds job texts for plants with one or several compressors, computes them and checks that the
 * way a plant is written does not change its answer. A UnitJob starts from a named sample; set()
 * edits it in place, add() appends a section, and compressor() gives a compressor section as text
 * that can be inserted again. answer_to() computes the job and returns the answer, while high(),
 * low(), plant() and the records show the job computed last, so they must be read before the next
 * computation.
 */
#include <cmath>
#include <cstdlib>
#include <tuple>
#include <vector>

#include "records/stored_compressors.h"
#include "tests/unit/unit_answer.h"

// However the compressors of a plant are arranged, they are rated, checked and equipped as a single one is.

namespace {

using records::Stage;

enum class Plant { one_stage, two_stages, cascade };
// `equal` is one section with a number of 2; `unlike` is two sections, which job_of() and
// balanced_screws() fill with copies of the same screw. The sums of both should therefore agree.
enum class Set { single, equal, unlike };

struct Arrangement {
  Plant plant;
  Set set;  // of the screws in the stage that the evaporator feeds
  int load, oil_cooling;
};

// Gives 3 plants × 3 sets × 2 loads × 3 ways of oil cooling = 54 arrangements.
std::vector<Arrangement> all_arrangements() {
  using namespace records::oil_cooling;
  std::vector<Arrangement> all;
  for (const Plant plant : {Plant::one_stage, Plant::two_stages, Plant::cascade}) {
    for (const Set set : {Set::single, Set::equal, Set::unlike}) {
      for (const int load : {100, 80}) {
        for (const int oil_cooling : {injection, water, refrigerant}) all.push_back({plant, set, load, oil_cooling});
      }
    }
  }
  return all;
}

std::string name_of(const Arrangement& a) {
  // The enumerators index these arrays, so both must keep the same order.
  constexpr const char* plants[] = {"one stage", "two stages", "cascade"};
  constexpr const char* sets[] = {"single", "equal", "unlike"};
  return std::string(plants[int(a.plant)]) + ", " + sets[int(a.set)] + ", load " + std::to_string(a.load) +
         ", oil cooling " + std::to_string(a.oil_cooling);
}

/// A screw with an economizer and a water-cooled oil cooler, at -30 and 35 °C.
UnitJob screw() {
  return UnitJob("ammonia_screw_unit");
}

UnitJob compound(const char* type) {
  UnitJob job("piston");
  job.set("H", "name", "TKRD").set("H", "type", type).set("H", "length", "L");
  return job.set("H", "evaporating_temperature", -40).set("H", "interstage_cooling_system", "C");
}

// The screw fed by the evaporator is edited as section "H" until a plant with two stages turns it
// into "L"; the high stage comes from a copy made earlier. With `outside_limits` the evaporator's
// screw gets a speed of 7000, too fast for it.
UnitJob job_of(const Arrangement& a, bool outside_limits = false) {
  UnitJob job = screw();
  job.set("H", "suction_line_superheat", 0).set("H", "economizer_mode", "0");
  job.set("H", "oil_cooling_mode", std::to_string(a.oil_cooling));
  // Copied before load and number are set, so the high stage keeps those of the sample and takes
  // no part in their variation.
  UnitJob high = job;
  job.set("H", "load", a.load).set("H", "number", a.set == Set::equal ? 2 : 1);
  if (a.plant != Plant::one_stage) job.set("H", "evaporating_temperature", -40).set("H", "condensing_temperature", -10);
  // One of the few models that take injection as a low stage.
  if (a.plant != Plant::one_stage) job.set("H", "type", "110").set("H", "length", "L");
  if (outside_limits) job.set("H", "motor_defined", "0").set("H", "speed", 7000);
  // Must follow the settings above, which address the section as "H", and precede add(), so that
  // the second screw becomes a low stage too.
  if (a.plant != Plant::one_stage) job.set("H", "stage", "L");
  if (a.set == Set::unlike) job.add(job.compressor());
  if (a.plant == Plant::one_stage) return job;

  high.set("H", "evaporating_temperature", -10);
  if (a.plant == Plant::cascade) {
    high.set("H", "interstage_cooling_system", "A").set("H", "interstage_cooler_approach", 5);
    high.set("H", "cascade-condside-refrig", "61").set("H", "cascade-comp-model", "2");
  }
  // The high stage goes in front of the low one. The job must hold a compressor section, as
  // insert() throws for a position that find() did not find.
  job.text.insert(job.text.find("<compressor>"), high.compressor());
  return job;
}

/// Two stages that both run at full load.
UnitJob balanced_screws(Set set) {
  // Starts with a single low stage whatever the set is, since the number and the second section
  // have to come after the change of model.
  UnitJob job = job_of({Plant::two_stages, Set::single, 100, records::oil_cooling::water});
  job.set("H", "type", "128")
      .set("L", "type", "202")
      .set("L", "length", "S")
      .set("L", "number", set == Set::equal ? 2 : 1);
  return set == Set::unlike ? job.add(job.compressor("L")) : job;
}

class Arrangements : public UnitAnswerTest {
 protected:
  /// kW that the oil coolers of the stage take, as the answer's compressor blocks show it.
  static Real oil_heat(Stage stage) {
    // Without repeated sections the stage record holds the stage's cooler capacity. Otherwise the
    // two stored compressors are added, which limits this helper to two sections in a stage.
    if (!records::component_definitions.repeat_switch[stage])
      return records::stage_data.stage[stage].oil_cooler_capacity;
    const auto& stored = records::stored_compressors[stage];
    return stored[0].stage.oil_cooler_capacity + stored[1].stage.oil_cooler_capacity;
  }

  static void expect_heat_balance(const Arrangement& a) {
    const bool two_stages = a.plant != Plant::one_stage;
    const Real low_oil = two_stages ? oil_heat(Stage::low) : 0;
    // Water carries the oil's heat out of the plant, so it is missing at the condenser. In the
    // other modes it arrives there and nothing is added.
    const Real to_water = a.oil_cooling == records::oil_cooling::water ? oil_heat(Stage::high) + low_oil : 0;
    const Real heat_in = plant().cooling_capacity + plant().shaft_power;
    EXPECT_NEAR(plant().heating_capacity + to_water, heat_in, 0.01 * heat_in);
    if (!two_stages) return;
    const Real low_in = plant().stage.low.cooling_capacity + plant().stage.low.shaft_power;
    // Injected refrigerant keeps the oil's heat in the low stage's gas, which the high stage then
    // has to lift. Otherwise the heat bypasses the high stage: with 100 kW into the low stage and
    // 10 kW to its oil cooler, 90 kW are left for the high one.
    const Real past_high_stage = a.oil_cooling == records::oil_cooling::injection ? 0 : low_oil;
    EXPECT_NEAR(high().cooling_capacity + past_high_stage, low_in, 0.01 * low_in);
  }
};

}  // namespace

TEST_F(Arrangements, balance_and_warn_as_a_single_compressor_does) {
  for (const Arrangement& a : all_arrangements()) {
    SCOPED_TRACE(name_of(a));
    const Answer answer = answer_to(job_of(a));
    EXPECT_EQ(answer.joined("COMPUTATION_ERROR"), "");
    expect_complete(answer);
    // Comes before the second answer_to(), because it reads the records of the job computed last.
    expect_heat_balance(a);
    EXPECT_FALSE(answer.says("RPM is too high"));
    EXPECT_TRUE(answer_to(job_of(a, true)).says("RPM is too high"));
  }
}

TEST_F(Arrangements, two_compressors_give_twice_the_flows_of_one_and_its_warnings) {
  struct Result {
    std::vector<Real> flows;
    std::string warnings;
  };
  const auto result_of = [](const UnitJob& job) {
    // Computed before the braces below read plant() and oil_heat(), which show the last job.
    const Answer answer = answer_to(job);
    return Result{{plant().cooling_capacity, plant().heating_capacity, plant().shaft_power, oil_heat(Stage::high),
                   Real(answer.sum("suction", "flow")), Real(answer.sum("discharge", "flow"))},
                  answer.joined("COMPUTATION_COMMENT", "too high")};
  };
  UnitJob piston("piston");
  for (UnitJob one : {screw(), piston}) {
    one.set("H", "condensing_temperature", 60).set("H", "load", 100).set("H", "number", 1);
    const Result single = result_of(one);
    // Condensing at 60 °C has to raise a warning; without one the comparisons below would be
    // between empty texts.
    ASSERT_NE(single.warnings, "");
    const Result equal = result_of(UnitJob(one).set("H", "number", 2));
    const Result unlike = result_of(UnitJob(one).add(one.compressor()));
    const Result half = result_of(UnitJob(one).set("H", "number", 0.5));
    for (std::size_t i = 0; i < single.flows.size(); ++i) {
      EXPECT_NEAR(equal.flows[i], 2 * single.flows[i], 0.002 * single.flows[i]) << i;
      EXPECT_NEAR(unlike.flows[i], 2 * single.flows[i], 0.002 * single.flows[i]) << i;
      EXPECT_NEAR(half.flows[i], 0.5 * single.flows[i], 0.002 * single.flows[i]) << i;
    }
    EXPECT_EQ(equal.warnings, single.warnings);
    // Equal compressors share one set of warnings, while two sections tell theirs twice.
    EXPECT_EQ(unlike.warnings, single.warnings + single.warnings);
    for (const int load : {90, 40})
      EXPECT_EQ(result_of(UnitJob(one).set("H", "number", 2).set("H", "load", load)).warnings, single.warnings) << load;
  }
}

TEST_F(Arrangements, a_doubled_plant_of_two_stages_has_twice_the_flows) {
  const auto flows_of = [](const UnitJob& job) {
    const Answer answer = answer_to(job);
    return std::vector{answer.sum("evaporating", "capacity"),
                       answer.sum("condensing", "capacity"),
                       answer.sum("computed_compressor", "power_consumption"),
                       answer.sum("suction", "flow"),
                       answer.sum("discharge", "flow"),
                       answer.sum("oil_cooling", "capacity")};
  };
  const UnitJob screws = balanced_screws(Set::single);
  for (UnitJob job :
       {UnitJob("two_stages"), screws, UnitJob(screws).set("L", "oil_cooling_mode", "3"), UnitJob("cascade")}) {
    const auto single = flows_of(job);
    // A doubled plant needs two vessels as well, but the number is set just where the job has such
    // a section.
    if (job.text.find("<interstage_cooler>") != std::string::npos) job.set("interstage_cooler", "number", 2);
    const auto doubled = flows_of(job.set("H", "number", 2).set("L", "number", 2));

    for (std::size_t i = 0; i < single.size(); ++i)
      EXPECT_NEAR(doubled[i], 2 * single[i], 0.005 * single[i]) << i << job.text;
  }
}

// A load of 99.8 % takes equal compressors out of the full-load case. Figures may change by 1 %,
// texts not at all, and the answer must keep the same entries.
TEST_F(Arrangements, a_load_just_below_the_full_one_changes_little_in_the_answer_of_equal_compressors) {
  std::vector<std::pair<std::string, UnitJob>> cases = {{"reciprocating", UnitJob("piston")},
                                                        {"both stages in one", compound("116")},
                                                        {"low stage", UnitJob("two_stage_ammonia_plant")},
                                                        {"low stage of screws", balanced_screws(Set::equal)}};
  for (const char* oil_cooling : {"1", "2", "3"}) {
    UnitJob job = screw().set("H", "oil_cooling_mode", oil_cooling).set("H", "oil_c_sec_side_flow", 0.03);
    if (oil_cooling == std::string("1")) job.set("H", "economizer_mode", "0").set("H", "evaporating_temperature", -20);
    // A copy goes into the list before the same job gets common equipment, so both variants are
    // tested.
    cases.push_back({std::string("oil cooling ") + oil_cooling, job});
    job.set("H", "common_oilcooler", "TRUE").set("H", "common_economizer", "TRUE");
    cases.push_back({std::string("common oil cooling ") + oil_cooling, job});
  }
  for (auto& [about, job] : cases) {
    SCOPED_TRACE(about);
    const char* stage = job.text.find("<stage>L") == std::string::npos ? "H" : "L";
    // set() changes the job in place, so the second answer still has three compressors and differs
    // in the load alone.
    const auto full = answer_to(job.set(stage, "number", 3)).by_path();
    const auto below = answer_to(job.set(stage, "load", 99.8)).by_path();
    EXPECT_EQ(messages("ERROR"), "");
    for (const auto& [path, text] : full) {
      const auto found = below.find(path);
      ASSERT_NE(found, below.end()) << path;
      char* end = nullptr;
      const double value = std::strtod(text.c_str(), &end);
      // A text counts as a number if it is not empty and strtod() consumes it fully: "12.5" is
      // compared within 1 %, "12.5 m" letter by letter. A zero must stay exactly zero, as its
      // tolerance is zero too.
      if (*end == '\0' && end != text.c_str()) {
        EXPECT_NEAR(std::stod(found->second), value, 0.01 * std::abs(value)) << path;
      } else {
        EXPECT_EQ(found->second, text) << path;
      }
    }
    // With each path of the full answer found, an equal count means that no entry has been added.
    EXPECT_EQ(below.size(), full.size());
  }
}

TEST_F(Arrangements, the_capacity_follows_the_load) {
  UnitJob small("piston"), large("piston");
  small.set("H", "name", "VLN").set("H", "type", "24").set("H", "length", " ");
  large.set("H", "type", "112").set("H", "length", "L");
  const std::pair<const char*, UnitJob> cases[] = {
      {"one, between its capacity steps", UnitJob("piston").set("H", "type", "104")},
      {"the larger one last", UnitJob(small).add(large.compressor())},
      {"the larger one first", UnitJob(large).add(small.compressor())},
      {"equal screws", screw().set("H", "number", 3).set("H", "load", 100)}};
  for (const auto& [about, job] : cases) {
    // The binding is captured through an initializer, as C++17 does not let a lambda capture a
    // structured binding directly.
    const auto capacity_at = [&job = job](const std::string& load) {
      UnitJob at = job;  // the stage has the load of its last section
      // 6 is the length of the opening tag, so `last` is the first character of the value, and the
      // text up to the closing tag is replaced.
      const auto last = at.text.rfind("<load>") + 6;
      at.text.replace(last, at.text.find('<', last) - last, load);
      return answer_to(at).sum("evaporating", "capacity");
    };
    const double full = capacity_at("100");
    // Loads such as 75 and 74 or 25 and 24 lie on a quarter of the capacity and just below it. The
    // tolerance is 1 % of the full capacity, so at a load of 5 % anything from 4 to 6 % passes.
    for (const int load : {90, 75, 74, 50, 49, 45, 36, 25, 24, 12, 5})
      EXPECT_NEAR(capacity_at(std::to_string(load)), full * load / 100, 0.01 * full) << about << " at " << load;
  }
}

TEST_F(Arrangements, a_fraction_of_a_compressor_counts_at_part_load) {
  const auto capacity = [](double load) {
    return answer_to(screw().set("H", "number", 2.5).set("H", "load", load)).sum("evaporating", "capacity");
  };
  // The half compressor must count at both loads. If it were dropped at 90 % alone, the ratio
  // would be 2 × 0.9 / 2.5 = 0.72.
  EXPECT_NEAR(capacity(90) / capacity(100), 0.9, 0.02);
}

TEST_F(Arrangements, compressors_without_part_load_follow_the_load_by_stopping) {
  UnitJob job("reciprocating_unit_order");
  job.set("H", "name", "DWU").set("H", "type", "5").set("H", "length", "").set("H", "load", 34).set("H", "number", 3);
  // 34 % of three machines is 1.02 machines, more than one can give, so two run: 2 / 3 = 66.7 %. A
  // single machine has no other to stop and is set to 100 %.
  EXPECT_NEAR(answer_to(job).sum("common_plant_data", "plant_load_percentage"), 66.7, 0.1) << "two of three run";
  const Answer single = answer_to(job.set("H", "number", 1));
  EXPECT_EQ(high().load, 100);
  EXPECT_TRUE(single.says("load reset to 100%"));
}

TEST_F(Arrangements, screws_without_part_load_run_fully_however_they_are_written) {
  const UnitJob one =
      screw().set("H", "name", "LK").set("H", "type", "24").set("H", "length", " ").set("H", "load", 50);
  const double capacity = answer_to(one).sum("evaporating", "capacity");
  // The single screw was already reset to 100 %, so `capacity` is its full one. Two of them both
  // run fully: neither is stopped to meet the 50 % asked for.
  for (const UnitJob& two : {UnitJob(one).set("H", "number", 2), UnitJob(one).add(one.compressor())}) {
    const Answer answer = answer_to(two);
    EXPECT_NEAR(answer.sum("evaporating", "capacity"), 2 * capacity, 0.01 * capacity);
    EXPECT_TRUE(answer.says("load reset to 100%"));
  }
}

TEST_F(Arrangements, an_evaporator_that_is_too_big_lowers_the_suction_however_they_are_written) {
  UnitJob one("dry_expansion");
  one.set("", "refrigerant_designation", "R404A").set("H", "name", "BITZ").set("H", "type", "4H");
  one.set("H", "length", " ").set("H", "load", 45).set("evaporator", "type", "815420");
  const Answer equal = answer_to(UnitJob(one).set("H", "number", 2));
  const Answer unlike = answer_to(UnitJob(one).add(one.compressor()));
  EXPECT_TRUE(equal.says("evaporator not fully utilized"));
  const double capacity = equal.sum("evaporating", "capacity");
  EXPECT_NEAR(unlike.sum("evaporating", "capacity"), capacity, 0.001 * capacity);
  const double temperature = equal.sum("evaporating", "temperature");
  // Both sections must show the one suction temperature that the shared evaporator brings about.
  EXPECT_EQ(unlike.values("evaporating", "temperature"), std::vector(2, temperature));
}

TEST_F(Arrangements, unlike_compressors_are_answered_as_each_alone) {
  UnitJob large = screw().set("H", "type", "202").set("H", "length", "L").set("H", "side_load_capacity", 30);
  const std::pair<UnitJob, UnitJob> pairs[] = {{screw(), large.set("H", "side_load_temperature", -10)},
                                               {compound("116"), compound("108")}};
  for (const auto& [first, second] : pairs) {
    const Answer a = answer_to(first), b = answer_to(second), both = answer_to(UnitJob(first).add(second.compressor()));
    // Compares the printed texts without a tolerance: the joint answer must hold the entries of
    // the first compressor and then those of the second.
    for (const char* name : {"power_consumption", "coefficient_of_performance", "subcooling"})
      EXPECT_EQ(both.joined(name), a.joined(name) + b.joined(name)) << name;
    EXPECT_EQ(both.joined("designation", "XOC"), a.joined("designation", "XOC") + b.joined("designation", "XOC"));
  }
}

TEST_F(Arrangements, common_equipment_serves_all_compressors_of_its_stage) {
  for (const Plant plant : {Plant::one_stage, Plant::two_stages}) {
    const char* stage = plant == Plant::one_stage ? "H" : "L";
    const auto answer_with = [&](Set set) {
      UnitJob job =
          plant == Plant::one_stage ? job_of({plant, set, 100, records::oil_cooling::water}) : balanced_screws(set);
      return answer_to(job.set(stage, "common_oilcooler", "TRUE").set(stage, "common_oilseparator", "TRUE"));
    };
    const Answer equal = answer_with(Set::equal), unlike = answer_with(Set::unlike);

    for (const auto& [section, name] :
         {std::pair{"computed_oil_cooler", "capacity"}, {"oil_separator", "load_percentage"}}) {
      // One common cooler or separator has to serve both screws, whether they are written as a
      // number or as two sections.
      const double expected = equal.sum(section, name);
      EXPECT_NEAR(unlike.sum(section, name), expected, 0.01 * expected) << stage << " " << section;
    }
  }
}

TEST_F(Arrangements, a_balance_that_holds_at_once_has_one_intermediate_temperature) {
  constexpr double load = 95.24;  // kW, with which the start value fits
  const Answer answer = answer_to(UnitJob("two_stage_ammonia_plant")
                                      .set("H", "external_interstage_load", load)
                                      .set("L", "external_interstage_load", 0));
  EXPECT_EQ(answer.joined("COMPUTATION_ERROR"), "");
  EXPECT_NEAR(high().evaporating_temperature, low().condensing_temperature, 0.05);
  // The high stage has to lift the low stage's heat and the external load together.
  EXPECT_NEAR(high().cooling_capacity, low().condenser_duty + load, 0.01 * high().cooling_capacity);
}

TEST_F(Arrangements, no_compressor_of_a_job_is_lost) {
  const UnitJob unnamed = screw(), named = screw().set("H", "stage", "H");
  const std::string between = "<condenser>\n<name>CREC</name>\n<type>413040</type>\n</condenser>\n";
  // Tries two sections without a stage, a stage named in one of them, and a condenser between two
  // compressors. The filter keeps the entries with the compressor's name, so the condenser's does
  // not count.
  for (const UnitJob& job : {UnitJob(unnamed).add(unnamed.compressor()), UnitJob(unnamed).add(named.compressor()),
                             UnitJob(named).add(between + named.compressor())})
    EXPECT_EQ(answer_to(job).joined("name", "NRV"), "NRV\nNRV\n") << job.text;
}

TEST_F(Arrangements, the_low_stage_of_a_cascade_cools_its_own_liquid_and_its_oil_with_that_of_the_condenser) {
  UnitJob job("cascade");
  job.set("H", "name", "KRD")
      .set("H", "type", "108")
      .set("H", "length", "S")
      .set("L", "name", "NRV")
      .set("L", "type", "202")
      .set("L", "length", "S");
  job.set("L", "drive", "M")
      .set("L", "motor_pole_number", "2")
      .set("L", "cascade-condside-refrig", "15")
      .set("L", "evaporating_temperature", -55)
      .set("L", "oil_cooling_mode", "3");
  const Answer answer = answer_to(
      job.set("L", "economizer_mode", "2").set("L", "economizer_approach", 5).set("L", "economizer_select", "1"));
  EXPECT_FALSE(answer.says("no economizer type selected"));
  const auto& economizer = records::unit_equipment.economizer.low;
  // The heat given off by the liquid, flow × heat capacity × temperature drop, must match the
  // stage's economizer capacity. The heat capacity tells the liquids apart: about 1.35 for the low
  // stage's own, 4.5 for ammonia.
  const Real heat =
      economizer.flow * economizer.heat_capacity * (economizer.inlet_temperature - economizer.outlet_temperature);
  EXPECT_NEAR(economizer.heat_capacity, 1.35, 0.15) << "liquid R404A; R717 has 4.5 kJ/(kg K)";
  EXPECT_NEAR(heat, low().economizer_capacity, 0.02 * heat);
  EXPECT_NEAR(economizer.outlet_temperature, low().economizer_liquid_temperature, 1.5);
  EXPECT_EQ(answer.joined("designation", "717"), "R717\nR717\n") << "in the cascade exchanger and in the oil cooler";
}

TEST_F(Arrangements, the_low_stage_of_a_cascade_need_not_take_the_refrigerant_of_the_high_one) {
  UnitJob job("cascade");  // a GZA with R744; it doesn't take R134a
  job.set("", "refrigerant_designation", "R134A").set("L", "cascade-comp-model", "2");
  job.set("H", "name", "KRD").set("H", "type", "116").set("H", "length", "S");
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_GT(low().cooling_capacity, 100);
  EXPECT_NEAR(high().cooling_capacity, low().condenser_duty, 0.01 * low().condenser_duty);
}

TEST_F(Arrangements, a_screw_of_the_second_brand_compresses_the_low_refrigerant_of_a_cascade) {
  UnitJob job("cascade");
  job.set("L", "name", "NRV").set("L", "type", "120").set("L", "length", "S").set("L", "drive", "M");
  const Answer answer = answer_to(job.set("L", "motor_pole_number", "2"));
  EXPECT_FALSE(answer.says("ERROR"));
  EXPECT_GT(low().cooling_capacity, 80) << "carbon dioxide; with the high stage's ammonia it would be a tenth";
}

TEST_F(Arrangements, a_screw_below_its_lowest_load_runs_for_a_part_of_the_time) {
  const auto at = [](double load) { return answer_to(screw().set("H", "number", 2).set("H", "load", load)); };
  // 7.5 % of two compressors is 15 % of one. Below that a screw runs for a part of the time, so
  // capacity and power shrink in proportion: 3 / 7.5 = 0.4 of the values at the lowest load.
  const Answer lowest = at(7.5), less = at(3);
  EXPECT_TRUE(less.says("intermittently"));
  for (const auto& [section, name] :
       {std::pair{"evaporating", "capacity"}, {"computed_compressor", "power_consumption"}})
    EXPECT_NEAR(less.sum(section, name) / lowest.sum(section, name), 3 / 7.5, 0.01) << name;
}

TEST_F(Arrangements, a_motor_drives_its_machine_however_seldom_it_runs) {
  const UnitJob screws = screw().set("H", "type", "330").set("H", "length", "E").set("H", "number", 2);
  // The two figures are the lowest load in running and a smaller one that is met by stopping now
  // and then. The motor has to be the same for both, since it faces the same machine whenever that
  // runs. A motor capacity of 0 leaves its size to the program.
  const std::tuple<UnitJob, int, int> cases[] = {{screws, 7, 2}, {UnitJob("piston"), 20, 5}};
  for (const auto& [plant, lowest, less] : cases) {
    UnitJob job = plant;
    job.set("H", "motor_capacity", 0).set("H", "economizer_mode", "0");
    const double motor = answer_to(job.set("H", "load", lowest)).sum("motor", "capacity");
    EXPECT_GT(motor, 20);
    EXPECT_EQ(answer_to(job.set("H", "load", less)).sum("motor", "capacity"), motor);
  }
}

TEST_F(Arrangements, a_compressor_tells_each_of_its_errors_once) {
  const Answer answer = answer_to(screw().set("H", "evaporating_temperature", -70));
  // The filter leaves the lines on the discharge point, and the whole result must be one such
  // line, so a repeated error fails the check.
  EXPECT_EQ(answer.joined("COMPUTATION_ERROR", "discharge point"), "ERROR - discharge point computation (2)\n");
}

TEST_F(Arrangements, equal_compressors_keep_their_equipment_at_part_load) {
  for (const char* oil_cooling : {"2", "3"}) {
    const Answer answer = answer_to(screw()
                                        .set("H", "number", 2)
                                        .set("H", "load", 80)
                                        .set("H", "oil_separator_number", 2)
                                        .set("H", "oil_cooling_mode", oil_cooling));
    EXPECT_EQ(answer.sum("oil_separator", "number"), 2);
    EXPECT_FALSE(records::oil_equipment_results.separator.high.designation.blank());
    EXPECT_EQ(answer.sum("computed_oil_cooler", "number"), 2);
    EXPECT_EQ(answer.sum("computed_economizer", "number"), 2);
  }
  // A common economizer takes the liquid of the whole stage, so its flow must equal the stage's
  // mass flow with two compressors. The answer itself is dropped because the checks read the
  // records.
  answer_to(screw().set("H", "number", 2).set("H", "load", 90).set("H", "common_economizer", "TRUE"));
  EXPECT_NEAR(records::unit_equipment.economizer.high.flow, records::stage_data.cycle.high.mass_flow, 1e-3);
  EXPECT_FALSE(records::component_definitions.economizer.high.model.blank());
}

TEST_F(Arrangements, a_message_that_was_raised_reaches_the_answer) {
  const auto twice = [](UnitJob job) { return job.add(job.compressor()); };
  const auto model = [](const char* name, const char* type, const char* length) {
    return screw().set("H", "name", name).set("H", "type", type).set("H", "length", length);
  };
  UnitJob cascade("cascade");
  // Cuts out the section from its opening tag to the newline after the closing one. The cascade
  // then lacks its exchanger, and the first row below expects an error.
  const auto cooler = cascade.text.find("<interstage_cooler>"), end = cascade.text.find("</interstage_cooler>");
  cascade.text.erase(cooler, cascade.text.find('\n', end) + 1 - cooler);

  // Rows with `said` set to false demand that a message stays away. Some rows show both sides:
  // twelve compressors exceed the maximum capacity, while one of the same kind does not.
  const struct {
    UnitJob job;
    const char* text;
    bool said = true;
  } cases[] = {
      {cascade, "ERROR"},
      {twice(model("KRA", "236", "B")), "economizer type reset"},
      {screw()
           .set("H", "oil_cooling_mode", "1")
           .set("H", "economizer_mode", "0")
           .set("H", "evaporating_temperature", 0),
       "no oil cooler type selected"},
      {model("KRA", "336", "H").set("H", "side_load_capacity", 50), "side load adjusted"},
      {compound("116").set("H", "number", 12), "max. capacity exceeded"},
      {screw()
           .set("H", "evaporating_temperature", -20)
           .set("H", "condensing_temperature", 52)
           .set("H", "economizer_mode", "0")
           .set("H", "number", 2)
           .set("H", "oil_separator_number", 2),
       "oil flow"},
      {model("NRV", "151", "M"), "RPM is too high", false},
      {UnitJob("piston")
           .set("", "refrigerant_designation", "R127L")
           .set("H", "evaporating_temperature", -45)
           .set("H", "condensing_temperature", 45),
       "evaporating temperature too low"},
      {compound("116"), "max. capacity exceeded", false},
      {UnitJob("two_stages")
           .set("H", "name", "VLN")
           .set("H", "type", "14")
           .set("H", "length", "")
           .set("L", "number", 12),
       "max two stage iteration"},
      {screw().set("H", "condenser_subcooling", 70), "value negative", false},
      {screw().set("H", "oil_cooling_mode", "3").set("H", "condensing_temperature", 50), "tc>toil", false},
      {model("NRV", "110", "S")
           .set("H", "evaporating_temperature", -40)
           .set("H", "condensing_temperature", -10)
           .set("H", "oil_cooling_mode", "1")
           .set("H", "economizer_mode", "0")
           .set("H", "stage", "L"),
       "too low for ZPK", false},
      {model("NR1", "128", "H").set("H", "condensing_temperature", 56), "limits violated"},
      {model("NR1", "128", "H").set("H", "condensing_temperature", 56), "temperature too high", false},
  };
  for (const auto& [job, text, said] : cases) {
    const Answer answer = answer_to(job);
    EXPECT_EQ(answer.says(text), said) << text << "\n"
                                       << answer.joined("COMPUTATION_ERROR") << answer.joined("COMPUTATION_COMMENT");
    expect_complete(answer);
  }
}

TEST_F(Arrangements, a_low_stage_shows_its_liquid_as_the_job_has_it) {
  UnitJob job =
      UnitJob("two_stages").set("H", "interstage_cooling_system", "C").set("L", "interstage_cooling_system", "C");
  const double of_one = answer_to(job).values("condensing", "subcooling").back();
  ASSERT_GT(of_one, 0);
  UnitJob booster = job;
  // Removes the first compressor section, the high stage, and leaves a low stage standing alone.
  // Adding this one to the whole job must not alter the subcooling shown in the last condensing
  // section.
  booster.text.erase(booster.text.find("<compressor>"), job.compressor().size());

  EXPECT_EQ(answer_to(job.add(booster.compressor())).values("condensing", "subcooling").back(), of_one);
  booster.set("L", "interstage_cooling_system", "C").set("L", "interstage_cooler_approach", 8);
  EXPECT_EQ(answer_to(booster).sum("condensing", "subcooling"), 8);
}

TEST_F(Arrangements, a_side_load_stands_at_the_temperature_of_its_port) {
  // The job asks for −10 °C, but the gas enters at the pressure of the economizer port, so the
  // answer must show the temperature there, within 3 K.
  const Answer answer = answer_to(screw().set("H", "side_load_capacity", 500).set("H", "side_load_temperature", -10));
  EXPECT_NEAR(answer.sum("sideload", "temperature"), high().economizer_temperature, 3);
}

TEST_F(Arrangements, screws_find_an_oil_cooler) {
  constexpr const char* models[][2] = {
      {"110", "S"}, {"110", "L"}, {"128", "H"}, {"163", "H"}, {"202", "S"}, {"202", "L"}, {"109", "S"}, {"109", "M"},
      {"109", "L"}, {"133", "S"}, {"133", "M"}, {"133", "L"}, {"159", "S"}, {"159", "M"}, {"159", "L"}, {"81", ""},
      {"83", ""},   {"85", ""},   {"87", ""},   {"89", ""},   {"330", "S"}, {"330", "E"}};
  for (const auto& [type, length] : models) {
    for (const char* oil_cooling : {"2", "3"}) {
      UnitJob job = screw().set("H", "type", type).set("H", "length", length);
      job.set("H", "oil_cooling_mode", oil_cooling).set("H", "economizer_mode", "0");
      // Collects the points without a cooler as evaporating and condensing temperature, such as
      // "-30/35", so that one failure shows the whole gap. For 22 models, two ways of cooling and
      // 12 points this makes 528 computations.
      std::string missing;
      for (const int te : {-30, -20, -10, 0}) {
        for (const int tc : {30, 35, 40}) {
          compute(job.set("H", "evaporating_temperature", te).set("H", "condensing_temperature", tc));
          if (records::component_definitions.oil_cooler.high.model.blank())
            missing += " " + std::to_string(te) + "/" + std::to_string(tc);
        }
      }
      EXPECT_EQ(missing, "") << type << length << ", oil cooling " << oil_cooling;
    }
  }
}

TEST_F(Arrangements, a_count_of_compressors_that_no_plant_has_is_refused) {
  const auto status_of = [](const char* number) {
    // read_job() gets the text between the first line and the closing tag. The default project is
    // restored before it, so that the second reading does not build on the first.
    const std::string text = screw().set("H", "number", number).text;
    const auto begin = text.find('\n') + 1;
    project::restore_default_project();
    return read_job(text.substr(begin, text.find("</DRAV1_INPUT>") - begin));
  };
  EXPECT_EQ(status_of("999"), 0);
  // 3e38 is below the largest 32-bit float, so an overflow in such a number cannot be what gets it
  // refused.
  EXPECT_NE(status_of("3e38"), 0);
}

TEST_F(Arrangements, sections_of_one_model_share_the_heat_that_its_number_gives_off) {
  const std::string superheater =
      "<suction_superheater>\n<stage>H</stage>\n<name>SIMU</name>\n</suction_superheater>\n";
  const struct {
    const char* about;
    UnitJob job;
  } cases[] = {
      {"superheater", screw().set("H", "suction_line_superheat", 20).add(superheater)},
      {"superheater of two stages in one", compound("116").set("H", "suction_line_superheat", 20).add(superheater)},
      {"oil of the low stage",
       balanced_screws(Set::equal).set("L", "oil_cooling_mode", "3").set("H", "type", "110").set("H", "length", "L")},
  };
  for (const auto& [about, job] : cases) {
    const double heat = answer_to(UnitJob(job).set("H", "number", 2)).sum("condensing", "capacity");
    UnitJob sections = job;
    // Writes the compressor a second time instead of setting its number to 2; the heat at the
    // condenser must agree within 0.1 %.
    sections.text.insert(job.text.find("<compressor>"), job.compressor());
    EXPECT_NEAR(answer_to(sections).sum("condensing", "capacity"), heat, 0.001 * heat) << about;
    EXPECT_EQ(messages("ERROR"), "") << about;
  }
}

TEST_F(Arrangements, an_evaporator_gets_the_mixed_liquid_of_compressors_in_any_order) {
  const UnitJob plant("dry_expansion");
  const std::string economized = screw().set("H", "type", "110").set("H", "length", "L").compressor();
  UnitJob first = plant, last = plant;
  first.text.insert(plant.text.find("<compressor>"), economized);
  last.text.insert(plant.text.find("<evaporator>"), economized);
  for (const UnitJob& job : {first, last}) {
    const Answer answer = answer_to(job);
    ASSERT_EQ(answer.joined("COMPUTATION_ERROR"), "");
    const auto flows = answer.values("suction", "flow"), liquids = answer.values("subcooled_liquid", "temperature");
    // The mean is weighted by flow: 1 kg/s at 20 °C and 3 kg/s at 0 °C mix to 5 °C. The order of
    // the sections does not matter, as long as both lists have the same one.
    const double mixed = (flows[0] * liquids[0] + flows[1] * liquids[1]) / (flows[0] + flows[1]);
    EXPECT_NEAR(records::unit_equipment.evaporator.liquid_temperature, mixed, 0.1);
  }
}

TEST_F(Arrangements, a_screw_far_too_large_for_its_low_stage_runs_for_a_part_of_the_time) {
  UnitJob job = job_of({Plant::two_stages, Set::single, 30, records::oil_cooling::injection});
  const Answer answer = answer_to(job.set("H", "name", "KLM").set("H", "type", "316").set("H", "length", " "));
  EXPECT_EQ(answer.joined("COMPUTATION_ERROR"), "");
  EXPECT_NEAR(high().cooling_capacity, low().condenser_duty, 0.01 * low().condenser_duty);
  // The record shows a load below the minimum: the high stage matches the low one by running for a
  // part of the time, and the heat balance holds for the mean.
  EXPECT_LT(high().load, high().minimum_load);
}

TEST_F(Arrangements, the_low_stage_of_a_cascade_is_equipped_as_a_booster_of_its_refrigerant) {
  const auto equipment_of = [](const UnitJob& job) {
    compute(job);
    const auto& separator = records::oil_equipment_results.separator.low;
    std::string found = separator.designation.str() + separator.nozzle_text.str() +
                        records::component_definitions.oil_cooler.low.model.str();
    for (const auto& text : records::slot_record(records::message_slot::low_stage).free_text)
      found += text.view().substr(0, text.view().find('('));
    return std::pair{found, separator.load};
  };
  for (const int oil_cooling : {records::oil_cooling::injection, records::oil_cooling::water}) {
    UnitJob job = job_of({Plant::cascade, Set::single, 100, oil_cooling});
    job.set("L", "oil_number", "359").set("L", "condenser_subcooling", 0).set("L", "discharge_line_loss", 0);
    const auto [in_cascade, separator_load] = equipment_of(job);
    job.text.erase(job.text.find("<compressor>"), job.compressor().size());
    // low() still shows the cascade computed above, so the booster alone gets the same condensing
    // temperature. Another computation in between would change it.
    job.set("", "refrigerant_designation", "R404N").set("L", "condensing_temperature", low().condensing_temperature);
    const auto alone = equipment_of(job);
    EXPECT_EQ(in_cascade, alone.first);
    EXPECT_NEAR(separator_load, alone.second, 0.2);
  }
}

TEST_F(Arrangements, a_booster_alone_with_carbon_dioxide_gets_a_closed_economizer) {
  UnitJob job = screw();
  job.set("", "refrigerant_designation", "R744").set("H", "type", "151").set("H", "length", "S").set("H", "drive", "M");
  job.set("H", "evaporating_temperature", -40).set("H", "condensing_temperature", -5).set("H", "motor_capacity", 0);
  job.set("H", "economizer_mode", "2").set("H", "economizer_approach", 5).set("H", "economizer_select", "1");
  // Turned into a low stage last, because the settings above address the section as "H".
  EXPECT_FALSE(answer_to(job.set("H", "stage", "L")).says("no economizer type selected"));
  const auto& economizer = records::unit_equipment.economizer.low;
  EXPECT_NEAR(economizer.heat_capacity, 2.2, 0.2) << "liquid R744";
  EXPECT_NEAR(economizer.outlet_temperature, low().economizer_liquid_temperature, 3);
}

TEST_F(Arrangements, each_of_different_compressors_hears_of_a_flooded_evaporator) {
  UnitJob job("chiller_unit");
  job.set("H", "evaporator_superheat", 5);
  job.text.insert(job.text.find("<compressor>"), job.compressor());
  const std::string note = "NB: useful superheat set to zero for flooded evaporator\n";
  // The compressor was inserted a second time as a copy, so two sections give the note twice.
  EXPECT_EQ(answer_to(job).joined("COMPUTATION_COMMENT", "useful superheat"), note + note);
}

TEST_F(Arrangements, machines_with_both_stages_show_the_number_of_their_vessels) {
  UnitJob job = compound("108").set("H", "number", 2).set("H", "interstage_cooler_number", 2);
  // The vessels are counted for the whole stage: two compressors and two vessels give 2, not 2 ×
  // 2.
  EXPECT_EQ(answer_to(job).sum("computed_interstage_exchanger", "number"), 2);
}

TEST_F(Arrangements, a_stopped_screw_is_not_said_to_fail_its_start) {
  UnitJob job("screw");
  job.set("H", "type", "151").set("H", "length", "S").set("H", "drive", "R").set("H", "motor_capacity", 0);
  job.set("H", "load", 30);
  // 30 % of two screws is 60 % of one, so one of them can carry the load while the other stops.
  const Answer answer = answer_to(job.add(job.compressor()));
  EXPECT_TRUE(answer.says("COMPRESSOR STOPPED"));
  EXPECT_FALSE(answer.says("cannot start"));
}
