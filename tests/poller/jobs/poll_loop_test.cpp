/*
 * Drives the poll step inside the test process. A job is written to the work folder as an _INP.XML
 * file, one call of take_poll_step() handles it, and the answer is read from the _OUT.XML file
 * with the same stem. Records, settings and dialog fields are global, so the fixture sets them up
 * anew for each test and releases the log channel, alive file and server number afterwards.
 */
#include "poller/jobs/poll_loop.h"

#include <chrono>
#include <filesystem>
#include <fstream>

#include "platform/channels.h"
#include "platform/dialogs.h"
#include "platform/paths.h"
#include "platform/process.h"
#include "poller/jobs/command_line.h"
#include "poller/server/alive_file.h"
#include "poller/server/log.h"
#include "poller/server/server_settings.h"
#include "poller/windows/status_window.h"
#include "project/default_project.h"
#include "project/project_file.h"
#include "requests/chiller_selection.h"
#include "tests/file_texts.h"
#include "tests/poller/window_test.h"
#include "unit/run_state.h"

using namespace poller;
using records::poller_state;

namespace {

/// A server inside the test, which decides when it polls.
class PollLoop : public WindowTest {
 protected:
  void SetUp() override {
    // Cleared before the arguments are read, because reading them writes into these records.
    records::reset_records();
    unit::forget_run_state();
    poller_state.program_name = "Kivanta";
    read_arguments({});
    project::load_default_project(project::LogoSettings::keep);
    open_status_window(true);
    open_log(LogStart::program);
    start_running_time();
    // A job left in the folder by an earlier test would otherwise be there for the first poll
    // step.
    platform::delete_files("C:\\WORK\\POLLER\\*.*");
  }
  void TearDown() override {
    platform::close_channel(poller_state.log_channel);
    delete_alive_file();
    manage_server_settings(SettingsOperation::free_number);
    WindowTest::TearDown();
  }

  // Puts a program name ahead of the arguments, as in argv, so that tests list only the real ones.
  static void read_arguments(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), "qhpoll");
    platform::set_command_line(arguments);
    read_command_line("");
  }
  static std::string host(const std::string& file) { return platform::host_path("C:\\WORK\\POLLER\\" + file); }
  /// The answer to an example, in which `replaced` may give way to `by`.
  static std::string answer_to(const std::string& example, const std::string& replaced = "",
                               const std::string& by = "") {
    std::string job = text_of(SOURCE_FOLDER "/examples/" + example + ".xml");
    // Replaces the first occurrence only. If the text is not in the example, find() gives npos and
    // replace() throws std::out_of_range, so a changed example ends the test instead of letting it
    // run on an unaltered job.
    if (!replaced.empty()) job.replace(job.find(replaced), replaced.size(), by);
    // The stream is a temporary, closed at the end of this statement, so the job is completely on
    // disk before the poll step looks for it.
    std::ofstream(host("A_INP.XML")) << job;
    take_poll_step();
    return text_of(host("A_OUT.XML"));
  }
};

}  // namespace

TEST_F(PollLoop, that_is_stopped_answers_nothing_half_done) {
  struct Case {
    const char* example;
    const char* answer;
  };
  const Case cases[] = {
      {"compressor_selection", "<compute_error>selection stopped</compute_error>"},
      {"evaporator_selection", "<compute_error>selection stopped</compute_error>"},
      {"chiller_selection", "<compute_error>selection stopped</compute_error>"},
      {"reciprocating_chiller_unit", "<COMPUTATION_ERROR>ERROR - computation break detected"},
  };
  for (const auto& c : cases) {
    // Pressed before the job is there, so the stop is already waiting when the computation begins.
    // It has to be pressed again for each case.
    platform::press_button(status_field::stop_button);
    EXPECT_NE(answer_to(c.example).find(c.answer), std::string::npos) << c.example << text_of(host("A_OUT.XML"));
    // The first call takes the close message and the second finds nothing, so exactly one was sent
    // and the next case starts with an empty queue.
    EXPECT_EQ(platform::peek_message().kind, platform::MessageKind::close) << "the server leaves too";
    EXPECT_EQ(platform::peek_message().kind, platform::MessageKind::none);
  }
}

TEST_F(PollLoop, without_a_default_project_says_so) {
  const auto folder = poller_state.data_path;
  poller_state.data_path = "C:\\NOWHERE\\";
  project::load_default_project(project::LogoSettings::keep);
  EXPECT_NE(answer_to("compressor_selection").find("<compute_error>default project not loaded"), std::string::npos);
  // Only the path is put back. The test does not load the project again, so the poll step has to
  // do that itself.
  poller_state.data_path = folder;
  EXPECT_NE(answer_to("compressor_selection").find("<selected_compressor>"), std::string::npos) << "it is there again";
}

TEST_F(PollLoop, gives_the_whole_reason_why_nothing_is_selected) {
  const std::string answer = answer_to("compressor_selection", "R717", "R9999");
  const auto reason = answer.find("cannot be used with chosen refrigerant");
  ASSERT_NE(reason, std::string::npos) << answer;
  // Looks only at the text up to the next tag, so a reason cut short before its closing bracket
  // and exclamation mark fails.
  EXPECT_NE(answer.substr(reason, answer.find('<', reason) - reason).find(") !"), std::string::npos) << answer;
}

TEST_F(PollLoop, titles_a_selection_by_its_file_in_the_spelling_of_xml) {
  // What stands before _INP.XML becomes the title. The ampersand is escaped there, since XML text
  // cannot hold a bare one, but stays plain in the name of the answer file.
  std::ofstream(host("A & B_INP.XML")) << text_of(SOURCE_FOLDER "/examples/compressor_selection.xml");
  take_poll_step();
  EXPECT_NE(text_of(host("A & B_OUT.XML")).find("<project_title>A &amp; B</"), std::string::npos);
}

TEST_F(PollLoop, selects_chillers) {
  struct Case {
    const char *about, *replaced, *by, *found, *not_found;
  };
  // An empty replaced text leaves the example as it is. The others must match its layout exactly,
  // including line breaks and indentation.
  const Case cases[] = {
      {"one unit or two", "", "", "<name>GLA KRD 108S</name>", "<ERROR>"},
      {"one unit only", "<chiller>\n", "<chiller>\n<max_number>1</max_number>\n", "<number>1</number>",
       "<number>2</number>"},
      {"another refrigerant", "R717", "R134a", "<name>GLA KRD 116S</name>", "<ERROR>"},
      {"a blend that glides", "R717", "R407C", "cannot be used for this refrigerant", "<selected_chiller>"},
      {"an unknown refrigerant", "R717", "R771", "Compressor/refrigerant combination invalid !", "<selected_chiller>"},
      {"too large", ">450<", ">4500<", "<error_none_found>", "<selected_chiller>"},
      {"none can be computed, and the answer says why", ">25</inlet_temperature>\n        <outlet_temperature>30<",
       ">125</inlet_temperature>\n<outlet_temperature>135<", "refrigerant validity limits violated",
       "<selected_chiller>"},
      {"of plates", "GLACORIN", "GLC", "<name>GLC KRD 108S</name>", "<ERROR>"},
  };
  for (const auto& c : cases) {
    const std::string text = answer_to("chiller_selection", c.replaced, c.by);
    EXPECT_NE(text.find(c.found), std::string::npos) << c.about << text;
    EXPECT_EQ(text.find(c.not_found), std::string::npos) << c.about << text;
  }
}

TEST_F(PollLoop, lists_chillers_whose_water_carries_their_capacity) {
  const std::string text = answer_to("chiller_selection");
  int several = 0;
  for (auto at = text.find("<selected_chiller>"); at != std::string::npos; at = text.find("<selected_chiller>", at)) {
    // Moves `at` just behind the opening tag, the 2 standing for its angle brackets, and std::stod
    // stops at the closing tag. Each search goes on from the last, so elements must be asked for
    // in the order in which they stand in the answer.
    const auto value = [&](const std::string& element) {
      at = text.find("<" + element + ">", at) + element.size() + 2;
      return std::stod(text.substr(at));
    };
    several += value("number") > 1;
    const double capacity = value("capacity_kW");
    const double cooled = value("inlet_temperature") - value("outlet_temperature");
    constexpr double water = 4194;  // kJ/m³K at 9 °C
    // Flow in m³/s times 4194 kJ/m³K times the cooling in K gives kW. For example, 450 kW at 5 K
    // needs 450 / (4194 * 5) = 0.0215 m³/s. The ratio may be off by one percent.
    EXPECT_NEAR(value("volume_flow") * water * cooled / capacity, 1, 0.01);
  }
  // Makes sure that the check also covered a selection of more than one unit. It fails too if no
  // chiller was listed, when the loop would have checked nothing.
  EXPECT_GT(several, 0);
}

TEST_F(PollLoop, ends_a_chiller_selection_whose_log_cannot_be_written) {
  answer_to("chiller_selection");
  const auto shown = [] { return std::string(without_padding(platform::WDialogGetString(status_field::action))); };
  const auto lose_log = [] {
    constexpr Int log_channel = 82;
    platform::close_channel(log_channel);
  };
  // The direct call is given no job and works from what the poll step above left behind. The
  // callback closes the log channel during the selection, so that writing to it fails.
  EXPECT_EQ(requests::select_chillers({status_dialog, status_field::action}, lose_log), 2);
  EXPECT_EQ(shown(), "log file write error !");
}

TEST_F(PollLoop, gives_each_answer_one_root) {
  const std::string title = "<project_title>";
  // In the title the name is mere text, so the input still gets a root around it. A job that has
  // the element itself, even in lower case and with an attribute, keeps its own.
  const auto in_title = answer_to("ammonia_screw_unit", title, title + "For DRAV1_POLLER ");
  EXPECT_NE(in_title.find("<DRAV1_POLLER>\n  <DRAV1_INPUT>"), in_title.npos) << in_title;
  const auto own = answer_to("ammonia_screw_unit", "<DRAV1_INPUT>", "<drav1_poller version=\"2\">\n<DRAV1_INPUT>");
  EXPECT_NE(own.find("<drav1_poller version=\"2\">\n  <DRAV1_INPUT>"), own.npos) << own;
}

TEST_F(PollLoop, shows_its_times_before_the_first_job) {
  platform::WDialogSelect(status_dialog);
  for (const Int field : {status_field::running_time, status_field::work_time})
    EXPECT_EQ(without_padding(platform::WDialogGetString(field)), "00.00") << field;
}

TEST_F(PollLoop, gives_its_signs_of_life_between_jobs) {
  write_alive_file();
  const std::filesystem::path file = host("Poller_alive.001");
  const auto now = std::filesystem::file_time_type::clock::now();
  // Makes the file look 31 seconds old, which saves the wait. No job is in the folder, so the new
  // time comes from an idle step. The second of leeway below allows for file systems that store
  // coarser times.
  std::filesystem::last_write_time(file, now - std::chrono::seconds(31));
  take_poll_step();
  EXPECT_GE(std::filesystem::last_write_time(file), now - std::chrono::seconds(1));
}

TEST_F(PollLoop, keeps_the_details_of_a_selection_when_asked_to) {
  EXPECT_EQ(answer_to("chiller_selection").find("CHILLER_SELECTION>\n"), std::string::npos);
  poller_state.keep_selec = true;
  const std::string text = answer_to("chiller_selection");
  // Searches from the end of the output, because the details are expected after it but still
  // inside the root element.
  const auto details = text.find("  <CHILLER_SELECTION>\n", text.find("</DRAV1_OUTPUT>"));
  ASSERT_NE(details, std::string::npos);
  EXPECT_NE(text.find("<computed_compressor>", details), std::string::npos);
  EXPECT_TRUE(text.ends_with("  </CHILLER_SELECTION>\n</DRAV1_POLLER>\n"));

  // The chillers are stored with water.
  const std::string brine =
      answer_to("chiller_selection", "<refrigerant_number>200",
                "<concentration_percentage>30</concentration_percentage>\n<refrigerant_number>202");
  // Starts at the details, so the name does not count if it stands only ahead of them. Without
  // details both searches give npos and the check fails.
  EXPECT_NE(brine.find("ETHYLENE_GLYCOL", brine.find("<CHILLER_SELECTION>")), std::string::npos);
}

TEST_F(PollLoop, reads_its_command_line) {
  // Names and fixed values count in either case, the user code is stored in capitals, and an
  // argument that fits nothing is passed over.
  read_arguments({"poller_visibility=hidden", "Poller_Runmode=TRANSIENT", "POLLER_NUMBER=7", "USER=anne",
                  "dpath=" + std::string(DATA_FOLDER), "nonsense"});
  EXPECT_TRUE(poller_state.hidden_mode);
  EXPECT_TRUE(poller_state.transient_mode);
  EXPECT_EQ(poller_state.poller_number, 7);
  EXPECT_EQ(records::project_data.user_code, "ANNE");
  EXPECT_EQ(platform::host_path(poller_state.data_path), DATA_FOLDER);
  // A value must match as a whole, so HIDDENX does not hide, and a number that cannot be read
  // gives 0. The run mode is not named this time and falls back, so nothing carries over from the
  // reading before.
  read_arguments({"POLLER_VISIBILITY=HIDDENX", "POLLER_NUMBER=A", "PROJECT=Dairy"});
  EXPECT_FALSE(poller_state.hidden_mode);
  EXPECT_FALSE(poller_state.transient_mode);
  EXPECT_EQ(poller_state.poller_number, 0);
  EXPECT_EQ(records::project_data.project_title, "DAIRY");
}

TEST_F(PollLoop, imports_a_job_as_a_project) {
  platform::make_folder("C:\\DATA");
  std::ofstream(host("PLANT_INP.XML")) << text_of(SOURCE_FOLDER "/examples/ammonia_screw_unit.xml");
  read_arguments({"C:\\WORK\\POLLER\\PLANT_INP.XML", "DPATH=C:\\DATA", "poller_visibility=hidden"});
  EXPECT_EQ(records::project_data.project_title, "Cold store");
  EXPECT_TRUE(platform::file_exists("C:\\WORK\\POLLER\\PLANT_INP.XML"));
  // Empties the plant records, so that the model number below can only come from the project that
  // the import stored.
  records::reset_plant_records();
  ASSERT_EQ(project::load_project(), 0) << records::project_data.message.view();
  EXPECT_EQ(records::component_definitions.compressor.high.model_number, "163");

  std::ofstream(host("WRONG_INP.XML")) << "no job";
  // An answer file already beside the job belongs to the user, and an import that fails must leave
  // it untouched.
  std::ofstream(host("WRONG_OUT.XML")) << "the user's";
  read_arguments({"C:\\WORK\\POLLER\\WRONG_INP.XML", "DPATH=C:\\DATA", "poller_visibility=hidden"});
  EXPECT_TRUE(records::project_data.project_title.blank());
  EXPECT_EQ(text_of(host("WRONG_OUT.XML")), "the user's");
}
