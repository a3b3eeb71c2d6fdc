/*
 * Tests the link to an outside rating program that is fed and read through files in the current
 * folder. The tests follow the path of a rating: the input text, the start and end of the program,
 * the reading of its answer or error, and the results in the stage and cycle records. Failures are
 * played by shell scripts put in the program's place, while other tests run the built program
 * itself. The program may run once per rating or be kept for the next one, so many tests also
 * check that no child process is left.
 */
#include "screw/rating/kesto_link.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>

#include "records/medium_codes.h"
#include "screw/rating/kesto_answer.h"
#include "screw/rating/kesto_input.h"
#include "screw/rating/kesto_oils.h"
#include "screw/rating/kesto_rating.h"
#include "tests/file_texts.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

namespace {

namespace fs = std::filesystem;
using records::Stage;

// With the first mode no program remains after a rating; with the second it goes on running until
// it is stopped.
constexpr Int per_rating = 0, kept_running = screw::kesto_link_mode::kept_running;

/// Works in a folder with a blank in its name, on the built program or on a script in its place.
class KestoLink : public ScrewStage {
 protected:
  // The link's file names are relative, so the current folder decides where they are written. Each
  // test gets its own folder, and the blank in its name shows up paths that are passed on without
  // care.
  void SetUp() override {
    ScrewStage::SetUp();
    fs::create_directories(home_ / "link folder");
    fs::current_path(home_ / "link folder");
    records::poller_state.data_path = DATA_FOLDER "/";
    choose("NRV", "193L");
  }
  // The order matters: a kept program is ended before its folder goes, and the current folder is
  // left before it is removed, since the name to remove is relative to the old one.
  void TearDown() override {
    stop();
    screw::kesto_time_limit = time_limit_;
    fs::current_path(home_);
    fs::remove_all("link folder");
  }

  static void stop() {
    Status status = 0;
    screw::control_kesto_program(screw::KestoControl::stop, status);
  }
  // waitpid gives -1 when this process has no child at all, and 0 while one is still running. A
  // child that has ended but was not collected also counts as left, and this call then collects
  // it.
  static bool no_program_is_left() { return waitpid(-1, nullptr, WNOHANG) == -1; }
  // Points the link at a folder inside the test folder and writes a shell script under the
  // program's name. An empty text leaves no program there at all.
  static void use_script(const std::string& commands) {
    records::poller_state.data_path = (fs::current_path() / "DATA/").string();
    // Removes what an earlier call wrote, so that the empty case really finds nothing.
    fs::remove(screw::kesto_file::program);
    if (commands.empty()) return;
    // The stream is a temporary and closes at the end of the statement; the script is therefore
    // complete, and no longer open for writing, when it is started.
    std::ofstream(screw::kesto_file::program) << "#!/bin/sh\n" << commands << "\n";
    fs::permissions(screw::kesto_file::program, fs::perms::owner_all);
  }
  // Feeds the reader with a text written by the test, without starting a program. Results go into
  // the fixture's stage and cycle, and values from an earlier read stay there unless the reader
  // replaces them.
  screw::KestoAnswer read(const std::string& answer) {
    std::ofstream(screw::kesto_file::answer) << answer;
    return screw::read_kesto_answer(Stage::high, compressor, stage, cycle);
  }

 private:
  // Both values are taken when the fixture is constructed, which is before SetUp changes the
  // folder and before a test changes the limit.
  const fs::path home_ = fs::current_path();
  const Int time_limit_ = screw::kesto_time_limit;
};

// The smallest answer that counts as a rating in these tests; they append further elements to it.
// 10 tons of refrigeration are 35.17 kW.
const std::string ten_tons = "<Evap>\n<HeatLoad>10</HeatLoad>\n</Evap>\n<Power>13.40483</Power>\n";

}  // namespace

// The input file uses Fahrenheit, psi and the program's own model, oil and economizer names. For
// example, -10 °C becomes 14 °F, a superheat of 5 K becomes 9 °F, and 60 °C oil becomes 140 °F.
TEST_F(KestoLink, asks_in_the_programs_names_and_units) {
  choose("NR1", "355X");
  compressor.oil_name = "poe 68";
  stage.suction_line_loss = 0.5f;
  stage.economizer_mode = records::economizer::closed;
  // With the link off the input file is still written but the rating fails, so the text can be
  // read without the program.
  records::poller_state.options.kesto_link_mode = screw::kesto_link_mode::off;
  EXPECT_NE(rate(), 0);
  const std::string input = text_of(screw::kesto_file::input);
  for (const char* part : {"    <Model>NRV 355XB</Model>\n", "<Refrig>R717<", "<Oil>Kesto #13<", "<DriverSpeed>2970.0<",
                           "<EvapTemp>  14.00<", "<EvapSuperheat>   9.00<", "<SuctLinePresDrop>0.86PSIa<",
                           "<EconType>DX Shell &amp; Tube<", "<EconPresDrop>   1.71<", "<OilSupplyTemp> 140.00<"})
    EXPECT_NE(input.find(part), input.npos) << part << " in\n" << input;
  // The loss was turned into a pressure drop for the file; the stage must hold it as a temperature
  // difference afterwards.
  EXPECT_EQ(stage.economizer_port_loss, 1) << "K again";
}

// A number in our name is not simply carried over: Kesto_7 becomes #7, but Kesto_NG2 becomes #20
// and Kesto_10 becomes #3.
TEST_F(KestoLink, knows_an_oil_by_its_name_or_by_its_code) {
  const struct {
    const char* name;
    Int code;
    std::string_view theirs;
  } cases[] = {{"M 68", 351, "Kesto #3"},          {"E11 (E370)", 363, "Kesto #13"}, {"PAG 1507-100", 366, "Kesto #12"},
               {"Kesto_7", 376, "Kesto #7"},       {"Kesto_NG2", 383, "Kesto #20"},  {"Kesto_10", 378, "Kesto #3"},
               {"old_oil_system", 369, "Kesto #3"}};
  for (const auto& c : cases) EXPECT_EQ(screw::convert_kesto_oil_name(c.name, c.code), c.theirs) << c.name;
}

// The reason goes into text lines of limited length, after a heading that names the stage. The
// first line ends after 63 characters, because the next word would bring it to 72.
TEST_F(KestoLink, breaks_the_programs_reason_between_words) {
  std::ofstream(screw::kesto_file::error) << "<?xml?>\n<XML_FILE_ERROR>\n<Error>Iterations exceeded 50! Calculation of "
                                             "discharge temperature is invalid! Tlow,Thigh = 129.38 129.38</Error>\n";
  ASSERT_TRUE(screw::read_kesto_error(records::Stage::low));
  const auto& texts = records::unit_results.outside_texts;
  EXPECT_EQ(texts[0], "L-compressor:");
  EXPECT_EQ(texts[1], "Iterations exceeded 50! Calculation of discharge temperature is");
  EXPECT_EQ(texts[2], "invalid! Tlow,Thigh = 129.38 129.38");
  EXPECT_TRUE(texts[3].blank());
}

// The same element name means different things by its place: HeatReject inside OilCooler is the
// oil cooler's duty, outside it the condenser's. HeatLoad likewise belongs to the evaporator or to
// the side load.
TEST_F(KestoLink, reads_an_element_by_its_section) {
  stage.load = 20;
  ASSERT_EQ(
      read(ten_tons + "<Side>\n<HeatLoad>2</HeatLoad>\n</Side>\n<SuctMassFlow>120</SuctMassFlow>\n"
                      "<OilCooler>\n<HeatReject>34.12</HeatReject>\n</OilCooler>\n<HeatReject>341.2</HeatReject>\n"
                      "<LiqInj>\n<MassFlow>60</MassFlow>\n</LiqInj>\n<SUPPL_OUTPUT>\n<min_load>35</min_load>\n"
                      "<Q_oil_minload>40</Q_oil_minload>\n<LIOC_flow_mload>120</LIOC_flow_mload>\n</SUPPL_OUTPUT>\n"
                      "<HighDiscPres>true</HighDiscPres>\n<HighRotorDefl>TRUE</HighRotorDefl>\n"
                      "<HighShaftAngle>FALSE</HighShaftAngle>\n"),
      screw::KestoAnswer::rated);
  EXPECT_NEAR(stage.cooling_capacity, 35.17, 0.01);
  EXPECT_NEAR(stage.side_load_capacity, 7.03, 0.01);
  EXPECT_NEAR(stage.oil_cooler_capacity, 10, 0.01);
  EXPECT_NEAR(stage.condenser_duty, 100, 0.01);
  // 120 lb/min · 0.4536 kg/lb / 60 s = 0.907 kg/s.
  EXPECT_NEAR(cycle.mass_flow, 0.907, 0.001);
  // The answer holds two injection flows. The one of 60 lb/min would give 0.454 kg/s, so 0.907
  // shows that the other was taken.
  EXPECT_NEAR(records::unit_results.rating_result.high.injection_flow, 0.907, 0.001) << "that of the minimum load";
  // The load asked for was 20, below the minimum of 35 in the answer; the stage takes the minimum,
  // and a message says so.
  EXPECT_EQ(stage.load, 35);
  for (const auto text : {message::stage::load_raised, message::stage::pc_too_high, message::stage::rotors_bend})
    EXPECT_TRUE(high_stage_messages.has(text)) << text.number;

  // A second answer on the same records: what the first one set has to be taken back, including
  // the side load, which this answer does not mention.
  ASSERT_EQ(read(ten_tons + "<HighDiscPres>FALSE</HighDiscPres>\n"), screw::KestoAnswer::rated);
  EXPECT_FALSE(high_stage_messages.has(message::stage::pc_too_high));
  EXPECT_FALSE(records::unit_results.high_discharge_pressure);
  EXPECT_EQ(stage.side_load_capacity, 0);
  // An error element outweighs the figures that stand beside it.
  EXPECT_EQ(read(ten_tons + "<error>no</error>\n"), screw::KestoAnswer::refused);
  EXPECT_EQ(read("<POLLER_ALIVE>ALIVE-OK</POLLER_ALIVE>\n"), screw::KestoAnswer::alive);
}

// Whether the error file was removed tells a program that started from one that did not. Scripts
// that leave it alone end in program_missing, those that remove it but give no usable answer in
// no_efficiencies. The half answer holds valid figures but never closes its outer element.
TEST_F(KestoLink, a_program_that_fails_gives_an_error_and_is_gone) {
  const std::string starts = "rm KESTO_ERROR_OUT.XML\n";
  const struct {
    const char* about;
    std::string script;
    records::Message error;
  } cases[] = {
      {"missing", "", message::stage::program_missing},
      {"dies", "kill -KILL $$", message::stage::program_missing},
      {"hangs", "sleep 60", message::stage::program_missing},
      {"no answer", starts, message::stage::no_efficiencies},
      {"half an answer", starts + "printf '<A>\n" + ten_tons + "' >KESTO_OUT.XML", message::stage::no_efficiencies},
      {"only alive", starts + "echo '<POLLER_ALIVE>ALIVE-OK</POLLER_ALIVE>' >KESTO_OUT.XML",
       message::stage::no_efficiencies},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    // The sleeping script gets a short limit so that the test need not wait for it. The others get
    // a long one, so that a slow machine is not taken for a hanging program.
    screw::kesto_time_limit = c.script == "sleep 60" ? 100 : 20000;
    high_stage_messages.clear_all();
    use_script(c.script);
    stage.side_load_capacity = 20;
    EXPECT_NE(rate(), 0);
    EXPECT_TRUE(high_stage_messages.has(c.error)) << errors();
    EXPECT_EQ(stage.cooling_capacity, 0);
    // A failed rating clears the capacity, but the side load is an input and must survive for the
    // next try.
    EXPECT_EQ(stage.side_load_capacity, 20);
    EXPECT_TRUE(no_program_is_left());
  }
}

// The script answers again and again but never with a rating. The time limit must cover the whole
// wait: if each sign of life started it anew, the call would not return.
TEST_F(KestoLink, a_kept_program_that_only_says_alive_is_ended) {
  records::poller_state.options.kesto_link_mode = kept_running;
  screw::kesto_time_limit = 200;
  use_script("while :; do echo '<POLLER_ALIVE>ALIVE-OK</POLLER_ALIVE>' >KESTO_OUT.XML; sleep 0.01; done");
  EXPECT_NE(rate(), 0);
  EXPECT_TRUE(high_stage_messages.has(message::stage::program_missing)) << errors();
  EXPECT_TRUE(no_program_is_left());
}

TEST_F(KestoLink, both_modes_give_the_same_rating_and_the_programs_reason) {
  Real capacity = 0;
  for (const Int mode : {per_rating, kept_running}) {
    records::poller_state.options.kesto_link_mode = mode;
    // Emptied so that the second mode has to write the reason itself and cannot pass with the text
    // of the first.
    records::unit_results.outside_texts[1] = "";
    choose("NRV", "355X");
    EXPECT_NE(rate(), 0);
    EXPECT_EQ(records::unit_results.outside_texts[1].view(), "No data for the compressor NRV 355X");
    // In kept mode this follows a refusal, so the link has to go on working after a model that the
    // program does not know.
    choose("NRV", "193L");
    ASSERT_EQ(rate(), 0) << errors();
    if (mode == per_rating) capacity = stage.cooling_capacity;
    // Exactly equal, since both modes hand the same inputs to the same program.
    EXPECT_EQ(stage.cooling_capacity, capacity);
    EXPECT_EQ(no_program_is_left(), mode == per_rating);
  }
  stop();
  EXPECT_TRUE(no_program_is_left());
}

// The forked process plays the server: it rates once, which starts a kept program, and exits. The
// program then has to notice the loss and end by itself.
TEST_F(KestoLink, a_kept_program_ends_when_its_server_dies) {
  records::poller_state.options.kesto_link_mode = kept_running;
  prctl(PR_SET_CHILD_SUBREAPER, 1);  // so that the orphan can be waited for
  const pid_t server = fork();
  // _exit skips the exit handlers and the fixture's TearDown, so nothing stops the kept program in
  // an orderly way. The exit code carries the status of the rating to the parent.
  if (server == 0) _exit(rate());
  int result = -1;
  waitpid(server, &result, 0);
  EXPECT_EQ(result, 0);
  pid_t orphan = 0;
  // Asks up to 1000 times at intervals of 10 ms, so about ten seconds. While the orphan runs the
  // answer is 0; its process number comes once it has ended, and -1 if there was nothing to wait
  // for, which also fails the test.
  for (int i = 0; i < 1000 && orphan == 0; ++i, usleep(10000)) orphan = waitpid(-1, nullptr, WNOHANG);
  prctl(PR_SET_CHILD_SUBREAPER, 0);
  EXPECT_GT(orphan, 0);
}

// At 50 % the speed is lowered until the capacity is half of the full one. At 10 % it stops at the
// lowest speed of 10, and the load is rewritten to what the machine then really gives.
TEST_F(KestoLink, a_converter_slows_down_to_the_load) {
  choose("NRV", "193L", "R");
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_EQ(stage.shaft_speed, 60);
  // Kept from the full-speed rating, because the next call overwrites both the stage and the
  // cycle.
  const Real full = stage.cooling_capacity, efficiency = cycle.volumetric_efficiency;
  stage.load = 50;
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_NEAR(stage.cooling_capacity, full / 2, 0.002 * full);
  // Accepts a loss of efficiency between 0 and 0.1.
  EXPECT_NEAR(cycle.volumetric_efficiency, efficiency - 0.05, 0.05) << "it leaks more when it is slow";
  EXPECT_FALSE(high_stage_messages.has(message::stage::lowest_converter_load));
  stage.load = 10;
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_EQ(stage.shaft_speed, 10);
  EXPECT_NEAR(stage.load, 100 * stage.cooling_capacity / full, 0.2);
  EXPECT_TRUE(high_stage_messages.has(message::stage::lowest_converter_load));
}

// Rates one model alone and then as part of a list; both must give the same capacity to the last
// digit. Of the five names in the list three lead to an entry.
TEST_F(KestoLink, a_list_gives_what_each_model_gives_alone) {
  choose("KLR", "30");
  stage.number_of_compressors = 2;
  ASSERT_EQ(rate(), 0) << errors();
  const Real capacity = stage.cooling_capacity;
  EXPECT_NEAR(cycle.volumetric_efficiency, 0.88, 0.05);
  compressor.compressor_kind = records::CompressorKind::screw;
  const std::vector<std::string> models = {"24", "30", "101", "77", "39"};
  ASSERT_EQ(screw::rate_kesto_models(Stage::high, compressor, stage, records::stage_aux_records.high, models), 3);
  const auto& entries = records::kesto_selections.entry;
  EXPECT_TRUE(entries[1].designation.view().starts_with("NRV 120MM"));
  EXPECT_TRUE(entries[1].converged);
  EXPECT_EQ(entries[1].stage.cooling_capacity, capacity);
  EXPECT_LT(entries[0].stage.cooling_capacity, capacity);
}

TEST_F(KestoLink, a_refrigerant_rated_through_a_substitute_comes_out_near_its_own_rating) {
  // Sets all inputs anew on each call, since a rating writes into the same stage. Level 0 rates
  // R507 by itself, level 1 through R22 as the substitute named in the auxiliary record.
  const auto rate_r507 = [&](Int reference_level) {
    records::refrigerant_selection = {17, "507"};
    records::stage_aux_records.high = {
        .refrigerant_code = 6, .refrigerant_designation = "22", .reference_compressor = {}, .pad = {}};
    stage.efficiency_reference_level = reference_level;
    stage.economizer_mode = records::economizer::closed;
    stage.economizer_approach = stage.liquid_subcooling = 5;
    stage.oil_number = 358;
    stage.suction_line_loss = 1;
    return rate();
  };
  ASSERT_EQ(rate_r507(0), 0) << errors();
  const auto own = stage;
  ASSERT_EQ(rate_r507(1), 0) << errors();
  EXPECT_NEAR(stage.cooling_capacity, own.cooling_capacity, 0.1 * own.cooling_capacity);
  EXPECT_NEAR(stage.cop, own.cop, 0.1 * own.cop);

  // Without a program the rating through the substitute breaks off midway. Even then the selected
  // refrigerant and the suction line loss must be those that the caller set.
  use_script("");
  EXPECT_NE(rate_r507(1), 0);
  EXPECT_EQ(records::refrigerant_selection.code, 17);
  EXPECT_EQ(stage.suction_line_loss, 1);
}

// The side load has its own saturation temperature, here 25 K above the evaporating one. Both the
// load and that temperature must come back as they were given.
TEST_F(KestoLink, a_side_load_is_reported_at_the_temperature_that_it_was_rated_at) {
  stage.evaporating_temperature = -30;
  stage.side_load_capacity = 30;
  stage.side_load_temperature = -5;
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_NEAR(stage.side_load_capacity, 30, 0.01);
  EXPECT_EQ(records::unit_results.rating_result.high.side_load_saturation, -5);
}

// First rates a normal cycle, then gives its pressures back as inputs and expects the same power,
// flow and discharge temperature.
TEST_F(KestoLink, a_transfer_between_two_pressures_takes_the_power_of_the_cycle_between_them) {
  records::refrigerant_selection = {records::medium::r290, "290"};
  Status status = 0;
  refrig::set_up_fluid(records::medium::r290, status);
  ASSERT_EQ(status, 0);
  stage.suction_superheat = 20;
  stage.oil_cooling_mode = records::oil_cooling::water;
  const auto given = stage;
  ASSERT_EQ(rate(), 0) << errors();
  const Real power = stage.shaft_power;
  // A copy, because the second rating writes its own states into the cycle record.
  const auto states = cycle;

  records::unit_results.switches.cycle_transfer = true;
  stage = given;
  // With the transfer switch on, these fields hold other quantities: the two temperatures carry
  // the suction and discharge pressures, and the superheat carries the suction temperature itself.
  stage.evaporating_temperature = states.suction_pressure;
  stage.condensing_temperature = states.discharge_pressure;
  stage.suction_superheat = states.suction_temperature;
  ASSERT_EQ(rate(), 0) << errors();
  EXPECT_NEAR(stage.shaft_power, power, 0.003 * power);
  EXPECT_NEAR(cycle.mass_flow, states.mass_flow, 0.003 * states.mass_flow);
  EXPECT_NEAR(cycle.discharge_temperature, states.discharge_temperature, 0.3);
  // The field still has to hold the pressure afterwards, not a temperature worked out from it.
  EXPECT_EQ(stage.evaporating_temperature, states.suction_pressure);
}
