/*
 * Computes jobs with wrong, forbidden or incomplete inputs and checks the messages, corrected
 * values and refusals that result. The table tests put their cases through `expect_message`, which
 * applies the inputs to a named job and searches what the computation reports; others compute one
 * job repeatedly and compare the records. A job keeps its inputs, so its second computation
 * differs only by what is set in between. Results and messages are shared and belong to the job
 * computed last.
 */
#include "unit/setup/unit_setup.h"

#include <vector>

#include "records/exchanger_results.h"
#include "tests/unit/unit_job.h"
#include "unit/setup/exchanger_check.h"

// What the set-up makes of inputs that are wrong, forbidden or missing, and what it tells the user.

class UnitSetup : public UnitTest {
 protected:
  struct Input {
    const char *section, *element, *value;
  };
  struct Case {
    const char* job;
    std::vector<Input> inputs;
    const char* message;  // "" = nothing was corrected
  };

  static void expect_message(const Case& c) {
    UnitJob job(c.job);
    std::string about = c.job;
    for (const auto& input : c.inputs) {
      job.set(input.section, input.element, input.value);
      about += std::string(" ") + input.element + "=" + input.value;
    }
    SCOPED_TRACE(about);
    compute(job);
    const std::string found = messages("ERROR") + messages("NB");
    if (*c.message) {
      EXPECT_NE(found.find(c.message), std::string::npos) << found;
    } else {
      // Other notes may stand, as long as none of them contains one of these words.
      for (const char* correction : {"ERROR", "reset", "modified"}) {
        EXPECT_EQ(found.find(correction), std::string::npos) << found;
      }
    }
  }
};

TEST_F(UnitSetup, refuses_no_exchanger_without_a_reason) {
  using exchanger::Position;
  struct Refusal {
    Position position;
    const char *type, *model, *reason;
  };
  const Refusal refusals[] = {
      {Position::evaporator, "EFLA", "123456", "not fully defined"},
      {Position::evaporator, "EFLA", "SW####", "unknown exchanger type"},
      {Position::evaporator, "EFLH", "513040", "cannot be used for this refrigerant"},
      {Position::high_oil_cooler, "XOCS", "212440", "not fully defined"},  // no place that a user defines
  };
  // The exchangers are checked without a computation, but whether one is suitable also depends on
  // the refrigerant, which comes from the job read here.
  read(UnitJob("piston"));
  for (const Refusal& r : refusals) {
    records::ExchangerEntry entry;
    entry.type_code = r.type;
    entry.model = r.model;
    // The status tells only that the exchanger is refused; the reason is left in the shared
    // message line and is read before the next check.
    EXPECT_NE(unit::check_exchanger(r.position, entry), 0) << r.type << r.model;
    EXPECT_TRUE(records::exchanger_results.message_line.str().find(r.reason) != std::string::npos) << r.type << r.model;
  }
}

TEST_F(UnitSetup, tells_what_it_corrects_of_a_compressor) {
  const auto small_screw = [](Input input) -> std::vector<Input> {
    return {{"", "refrigerant_designation", "R22"},
            {"H", "name", "KRB"},
            {"H", "type", "090"},
            {"H", "length", "L"},
            input};
  };
  // The same input is judged by the machine it is given to: an empty drive is reset with a message
  // on the first screw and accepted on the small one. A lower-case m passes as a valid drive.
  const Case cases[] = {
      {"screw", {{"H", "drive", "R"}, {"H", "oil_cooling_mode", "1"}}, "oil cooling type reset - input not valid"},
      {"screw", {{"H", "oil_inlet_temperature", "45"}}, "user defined oil data !"},
      {"screw", {{"H", "oil_inlet_temperature", "-45"}}, "special oil data out of range - check input !"},
      {"screw", {{"H", "side_load_capacity", "30"}, {"H", "load", "50"}}, "no partload computation with sideload !"},
      {"screw", {{"H", "drive", ""}}, "drive form reset - input not valid"},
      {"screw", {{"H", "drive", "X"}}, "drive form reset - input not valid"},
      {"screw", {{"H", "drive", "m"}}, ""},
      {"piston", {{"H", "load", "0"}}, "load reset to 100%"},
      {"two_stages", {{"H", "load", "50"}}, "load reset to 100%"},
      {"screw", small_screw({"H", "drive", "R"}), "drive form reset - input not valid"},
      {"screw", small_screw({"H", "load", "50"}), "load reset to 100% - part load not allowed"},
      {"screw", small_screw({"H", "economizer_mode", "2"}), "economizer type reset - input not valid"},
      {"screw", small_screw({"H", "drive", ""}), ""},
  };
  for (const auto& c : cases) expect_message(c);
}

TEST_F(UnitSetup, superheat_is_never_negative_but_a_moved_gas_may_be_cold) {
  UnitJob job("screw");
  job.set("H", "evaporator_superheat", -20)
      .set("H", "suction_line_superheat", 0)
      .set("H", "evaporating_temperature", -40);
  ASSERT_EQ(compute(job), 0);
  // The two superheats add up to -20, which is cut to 0. With the cycle transfer switched on, the
  // same sum is kept.
  EXPECT_EQ(high().suction_superheat, 0);
  ASSERT_EQ(compute(job.set("", "refrig_cycle_transfer", "TRUE")), 0);
  EXPECT_EQ(high().suction_superheat, -20);
}

TEST_F(UnitSetup, a_drive_that_is_reset_leaves_nothing_of_itself) {
  for (const char* model : {"87", "89"}) {
    UnitJob job("screw");
    job.set("H", "type", model).set("H", "length", "").set("H", "load", 50).set("H", "oil_cooling_mode", "1");
    ASSERT_EQ(compute(job), 0);
    // Copied, as the next computation overwrites both. Exact equality is asked for, because a job
    // whose drive is reset must be computed just like the one that never named it.
    const Real capacity = plant().cooling_capacity, speed = high().shaft_speed;
    ASSERT_EQ(compute(job.set("H", "drive", "R")), 0);
    EXPECT_EQ(plant().cooling_capacity, capacity) << model;
    EXPECT_EQ(high().shaft_speed, speed) << model;
    // The first case of the table above has injection reset under drive R. Here the drive itself
    // is reset, so injection has to survive.
    EXPECT_EQ(high().oil_cooling_mode, records::oil_cooling::injection) << model;
  }
}

TEST_F(UnitSetup, an_ice_machine_makes_ice_with_the_refrigerant_of_its_stage) {
  UnitJob job("two_stages");
  job.set("", "refrigerant_designation", "R134A").set("H", "length", "S").set("L", "type", "106");
  job.set("L", "interstage_cooling_system", "A").set("L", "cascade-comp-model", "2");
  job.set("L", "evaporating_temperature", -25);
  const UnitJob ice("ice_machine");
  const auto begin = ice.text.find("<ice_machine>");
  // Takes the section from its opening tag up to the end of the input, without the closing tag of
  // the whole.
  job.add(ice.text.substr(begin, ice.text.find("</DRAV1_INPUT>") - begin));
  compute(job.set("L", "cascade-condside-refrig", "6"));
  EXPECT_EQ(messages("ERROR"), "");
  // The designation stays R134A; only the refrigerant on the condensing side of the cascade
  // changes, and that alone makes the ice machine invalid.
  compute(job.set("L", "cascade-condside-refrig", "14"));
  EXPECT_NE(messages("ERROR").find("Ice machine/refrigerant combination invalid"), std::string::npos);
}

TEST_F(UnitSetup, completes_the_water_of_an_oil_cooler) {
  // Returns a reference to the shared duty, so `duty` below shows each later cooler without being
  // assigned again.
  const auto compute_cooler = [](std::vector<Input> inputs) -> const records::SinglePhaseDuty& {
    UnitJob job("screw");
    job.set("H", "oil_cooling_mode", "2").set("H", "oil_cooler_select", "2");
    for (const auto& input : inputs) job.set(input.section, input.element, input.value);
    EXPECT_EQ(compute(job), 0);
    return records::stage_data.duty.oil_cooler.high;
  };
  constexpr int water = 1;
  const std::string corrected = "oil cooler option(s) modified";

  const auto& duty = compute_cooler({{"H", "oil_c_sec_side_inlet_temperature", "20"}});
  EXPECT_GT(duty.flow[water], 0);
  EXPECT_EQ(messages("NB").find(corrected), std::string::npos) << "nothing was given wrong";

  compute_cooler({{"H", "oil_c_sec_side_flow", "0.006"}});
  EXPECT_FLOAT_EQ(duty.flow[water], 0.006f);
  // 0.006 m³/s are about 6 kg/s of water, which take 4.18 * 6 = 25 kW for each kelvin: 100 kW from
  // the oil would warm it from 25 to about 29 °C.
  EXPECT_NEAR(duty.outlet_temperature[water], 25 + duty.capacity / (4.18 * 6), 0.2);

  compute_cooler({{"H", "oil_c_sec_side_outlet_temperature", "20"}});
  // The given outlet of 20 lies below the inlet of 25, so it gives way to one 5 K above the inlet.
  EXPECT_NEAR(duty.outlet_temperature[water], 30, 0.01) << "water does not leave colder than it comes";
  EXPECT_NE(messages("NB").find(corrected), std::string::npos);
}

TEST_F(UnitSetup, refuses_exchangers_with_a_reason) {
  // The last case is the job as it stands: it shows that the corrections above come from the
  // inputs and not from the job.
  const Case cases[] = {
      {"chiller_unit", {{"evaporator", "type", "999999"}}, "heat exchanger not fully defined"},
      {"chiller_unit", {{"evaporator", "name", "XXXX"}}, "heat exchanger not fully defined"},
      {"chiller_unit", {{"condenser", "type", ""}}, "heat exchanger not fully defined"},
      {"dry_expansion", {{"", "refrigerant_designation", "R717"}}, "cannot be used for this refrigerant"},
      {"ice_machine", {{"ice_machine", "type", "XX"}}, "Ice machine unknown"},
      {"chiller_unit", {{"H", "evaporator_superheat", "5"}}, "useful superheat set to zero for flooded evaporator"},
      {"chiller_unit", {{"evaporator", "outlet_temperature", "5"}}, "in capacity,flow or temperature input"},
      {"chiller_unit", {}, ""},
  };
  for (const auto& c : cases) expect_message(c);
}
