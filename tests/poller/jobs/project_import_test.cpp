/*
 * Sends jobs through a project and back, and holds the result against the job it came from. Some
 * tests read and export a job within the test's own process and let a real server compute both
 * texts. Others start a server with a job file as its argument, so that it imports the job into
 * the data folder, and then search the stored project file. Where a dialog takes part, key presses
 * and clicks in a virtual display stand for the user. All of them work in the test's current
 * folder, with a fresh copy of the data.
 */
#include "poller/jobs/project_import.h"

#include <fcntl.h>

#include <regex>

#include "platform/events.h"
#include "poller/jobs/job_intake.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/unit_definition.h"
#include "records/xml_queue_state.h"
#include "tests/file_texts.h"
#include "tests/poller/server_process.h"
#include "tests/unit/unit_job.h"
#include "tests/virtual_display.h"
#include "xmlio/export/project_export.h"

// Jobs in and out of projects.

namespace {

class Projects : public ServerTest {
 protected:
  const fs::path data = fs::current_path() / "data";
  const fs::path project_file = data / "CMP3AB__.DAT";

  void SetUp() override {
    ServerTest::SetUp();
    // Imports write into this folder, so each test gets a new copy; a project left by an earlier
    // test would count as already existing.
    fs::remove_all(data);
    fs::copy(DATA_FOLDER, data);
    // The export within this process works on global records, which would otherwise still hold
    // what an earlier test read.
    records::reset_records();
    records::settle_data_folder();
  }

  // Reads the job into the global records and writes them out again as the document `file`. The
  // status is that of the export alone; a job that cannot be read fails the test through the
  // expectation.
  static Status export_job(const std::string& job, const std::string& file) {
    write_file("READ_INP.XML", job);
    EXPECT_EQ(poller::take_job("READ_INP.XML"), 0);
    // A working file left here would show up as a new name in the test that compares the folder
    // before and after a failed export.
    fs::remove("READ_WRK.XML");
    const Int kind = records::program_paths.run_kind;
    // The title has two sources: a unit computation keeps it with the project data, a selection
    // with the unit definition.
    const bool is_unit = records::job_request.computation_mode == records::job_mode::unit_computation;
    records::xml_queue_state.document_file = file;
    return xmlio::export_project(
        kind, is_unit ? records::project_data.project_title.str() : records::unit_definition.selection_title.str());
  }

  /// What the server computes for a job. A job without order data is exported with empty ones.
  std::string result_of(const std::string& job, bool with_order) {
    // Both jobs of a comparison are called JOB, so the first answer has to go before the second
    // job comes; otherwise the wait below would end at once with the old text.
    fs::remove(work / "JOB_OUT.XML");
    add_job("JOB", job);
    // The answer alone is not enough: while the working file is there, the server has not finished
    // with this name, and the next JOB could meet it.
    EXPECT_TRUE(wait_until([&] { return is_answered("JOB") && !fs::exists(work / "JOB_WRK.XML"); })) << logs();
    const std::string text = answer("JOB");
    // The result starts at the last opening tag, which leaves out whatever precedes it in the
    // answer.
    const auto begin = text.rfind("<DRAV1_OUTPUT>");
    if (begin == std::string::npos) return "not computed: " + text;
    // With order data the result reaches to its closing tag. Without, it stops before <VURORUVI>
    // if that comes earlier; if that tag is missing, `find` gives npos and the closing tag is
    // again the smaller value. The cut is then moved back to the last line break, so only whole
    // lines are compared.
    const auto end = std::min(with_order ? text.npos : text.find("<VURORUVI>", begin), text.rfind("</DRAV1_OUTPUT>"));
    // Time and date differ between two runs of the same job. The dot does not match a line break,
    // so each match ends with its line.
    return std::regex_replace(text.substr(begin, text.rfind('\n', end) - begin), std::regex("<order_(time|date)>.*"),
                              "");
  }

  /// Starts a server in the test's folder, with relative names for the job and for the data folder.
  pid_t start_importing(const std::string& job, const std::string& display = "") {
    write_file("PLANT_INP.XML", job);
    // The redirection runs in the new process only, so the test keeps its own standard error. The
    // file is emptied at each start and thus holds the messages of the latest server.
    return start({"PLANT_INP.XML", "DPATH=data", "USER=AB"}, display,
                 [] { dup2(open("messages.txt", O_WRONLY | O_CREAT | O_TRUNC, 0666), STDERR_FILENO); });
  }
  void import(const std::string& job) {
    // The job that ends the server is waiting before the server starts, so the server ends by
    // itself and its exit code can be checked.
    add_job("END", example("kill"));
    ASSERT_EQ(exit_code(start_importing(job)), 0);
  }
  bool is_stored(const std::string& title) const { return text_of(project_file).find(title) != std::string::npos; }
};

/// Runs a script when the window is there; `$w` is that window, with its WIDTH and HEIGHT.
bool act(const std::string& window, const std::string& script) {
  // `-e` stops the script at the first command that fails. The search waits for a visible window,
  // and `tail` takes the last one found. The geometry is printed as shell assignments, which
  // `eval` turns into WIDTH and HEIGHT. Keys go to the window with the focus, hence the wait for
  // it before the script.
  return use_display("sh", {"-ec", "w=$(xdotool search --sync --onlyvisible --name '" + window +
                                       "' | tail -1); eval $(xdotool getwindowgeometry --shell $w); "
                                       "xdotool windowfocus --sync $w; " +
                                       script});
}
// Opens the menu at the upper left of the window and goes down by keys, so it depends on the order
// of the menu's entries.
constexpr auto save_from_menu = "xdotool mousemove --window $w 20 12 click 1 key Down Down Return";

// Two compressors in one unit that differ in their type: the added one has 104, the first keeps
// that of the piston job.
std::string unlike_compressors() {
  UnitJob job("piston");
  return job.add(UnitJob("piston").set("H", "type", "104").compressor()).text;
}

}  // namespace

TEST_F(Projects, that_are_exported_are_answered_as_the_first_job_was) {
  const std::string selection = UnitJob("compressor_selection").text;
  const std::string water =
      "<cold_side>\n<inlet_temperature>15.0</inlet_temperature>\n<outlet_temperature>20.0</outlet_temperature>\n"
      "<degree_of_freedom>1</degree_of_freedom>\n<refrigerant_number>200</refrigerant_number>\n</cold_side>\n";
  // Each text is paired with a label, which SCOPED_TRACE shows when a comparison fails.
  std::vector<std::pair<std::string, std::string>> jobs = {
      {"unlike compressors", unlike_compressors()},
      {"unlike compressors with a separator and a superheat in common",
       UnitJob("dry_expansion")
           .set("H", "common_oilseparator", "TRUE")
           .set("evaporator", "evaporator_superheat", 8)
           .add(UnitJob("dry_expansion").set("H", "type", "104").compressor())
           .text},
      {"selection with liquid injection and a side load",
       replaced(replaced(selection, "SINGLE_RECIP", "SCREW"), "<line_cycle>",
                "<oil_cooling_mode>1</oil_cooling_mode>\n<economizer_approach>8</economizer_approach>\n"
                "<side_load_capacity>20</side_load_capacity>\n<side_load_temperature>2</side_load_temperature>\n"
                "<line_cycle>")},
      {"heating selection", replaced(selection, "type>1<", "type>2<")},
      {"low-stage selection",
       replaced(replaced(replaced(selection, ">H<", ">L<"), ">-10.0<", ">-40.0<"), ">35.0<", ">-10.0<")},
      {"superheater", UnitJob("dry_expansion")
                          .set("H", "suction_line_superheat", 2)
                          .add("<suction_superheater>\n<stage>H</stage>\n<name>XSUP</name>\n<type>212410</type>\n</"
                               "suction_superheater>\n")
                          .text},
      {"subcooler",
       UnitJob("chiller_unit")
           .add("<liquid_subcooler>\n<name>XSUB</name>\n<type>212440</type>\n" + water + "</liquid_subcooler>\n")
           .text},
      {"belt without motor",
       UnitJob("piston").set("H", "motor_defined", "0").set("H", "drive_mode", "B").set("H", "speed", 1200).text},
      {"two oil coolers and a side load",
       UnitJob("screw").set("H", "oil_cooler_number", 2).set("H", "side_load_capacity", 20).text},
      {"evaporative condenser", UnitJob("piston")
                                    .add("<condenser>\n<name>CEVA</name>\n<type>EV0500</"
                                         "type>\n<wet_bulb_temperature>17</wet_bulb_temperature>\n</condenser>\n")
                                    .text},
      {"liquid of stated properties", UnitJob("chiller_unit")
                                          .set("evaporator", "refrigerant_number", "999")
                                          .set("evaporator", "density", 1100)
                                          .set("evaporator", "dynamic_viscosity", 0.005)
                                          .set("evaporator", "heat_capacity", 3.3)
                                          .set("evaporator", "heat_conductivity", 0.45)
                                          .text},
      {"booster alone", UnitJob("screw")
                            .set("H", "oil_cooling_mode", "3")
                            .set("H", "oil_c_sec_side_cond_temp", 28)
                            .set("H", "evaporating_temperature", -40)
                            .set("H", "condensing_temperature", -10)
                            .set("H", "stage", "L")
                            .text},
      {"booster with liquid injection", UnitJob("screw")
                                            .set("H", "oil_cooling_mode", "1")
                                            .set("H", "oil_c_sec_side_inlet_temperature", 15)
                                            .set("H", "evaporating_temperature", -40)
                                            .set("H", "condensing_temperature", -10)
                                            .set("H", "stage", "L")
                                            .text},
      {"liquid injection below a high stage", UnitJob("two_stage_ammonia_plant")
                                                  .set("", "refrigerant_designation", "R22")
                                                  .set("H", "type", "110")
                                                  .set("H", "name", "NRV")
                                                  .set("H", "length", "L")
                                                  .set("L", "name", "NRV")
                                                  .set("L", "type", "193")
                                                  .set("L", "evaporating_temperature", -50)
                                                  .set("L", "oil_cooling_mode", "1")
                                                  .set("L", "oil_c_sec_side_inlet_temperature", 45)
                                                  .text},
      {"plates of another material",
       UnitJob("plate_chiller_unit").set("evaporator", "plate_material", "1").set("evaporator", "margin", 10).text},
      {"order at part load with the default motor, which is too small",
       replaced(
           UnitJob("piston").set("H", "length", "E").set("H", "load", 60).add("<order_data>\n</order_data>\n").text,
           "<motor_capacity>75.0</motor_capacity>\n", "")},
      {"unknown evaporator", UnitJob("chiller_unit").set("evaporator", "name", "EXYZ").text},
  };
  for (const auto folder : {"/examples", "/tests/unit/jobs", "/tests/xmlio/jobs"}) {
    for (const auto& file : fs::directory_iterator(SOURCE_FOLDER + std::string(folder))) {
      const auto& path = file.path();
      // The kill job would end the one server that has to answer the whole list.
      if (path.extension() == ".xml" && path.stem() != "kill") jobs.emplace_back(path.stem(), text_of(path));
    }
  }
  start();
  for (const auto& [about, job] : jobs) {
    SCOPED_TRACE(about);
    // The exported document lies in the test's folder and not in the work folder, so the server
    // does not see it until its text is handed in as a job.
    ASSERT_EQ(export_job(job, "EXPORT_INP.XML"), 0);
    // Decided by the first job for both results: the export adds empty order data, so asking the
    // exported text would cut the two at different places.
    const bool with_order = job.find("<order_data>") != std::string::npos;
    const std::string first = result_of(job, with_order);
    // Without this check two jobs that both fail with the same text would pass as equal.
    EXPECT_TRUE(first.starts_with("<DRAV1_OUTPUT>")) << first;
    EXPECT_EQ(result_of(text_of("EXPORT_INP.XML"), with_order), first);
  }
}

TEST_F(Projects, that_cannot_be_written_say_so_and_leave_nothing) {
  // Every name ends with the empty string, so this lists the whole folder.
  const auto before = files(".", "");
  // Two refusals with different statuses: 1 for a folder that does not exist, 2 for a run kind
  // that has nothing to export.
  EXPECT_EQ(export_job(example("ammonia_screw_unit"), "no_such_folder\\A_INP.XML"), 1);
  EXPECT_EQ(xmlio::export_project(records::run::none, "A"), 2);
  // This file comes from export_job itself and not from the failed export. The loop then looks for
  // new names only.
  fs::remove("READ_INP.XML");
  for (const auto& name : files(".", "")) EXPECT_TRUE(before.contains(name)) << name;
}

TEST_F(Projects, are_never_replaced_unasked) {
  import(example("ammonia_screw_unit"));
  ASSERT_TRUE(is_stored("Cold store"));
  // Taken before the second import, which has the same title but another compressor type; a silent
  // replacement would change these contents.
  const std::string stored = text_of(project_file);
  import(replaced(example("ammonia_screw_unit"), "<type>163<", "<type>128<"));
  // Has to be looked at before the next import, whose start empties the file.
  EXPECT_NE(text_of("messages.txt").find("Project already exists"), std::string::npos) << text_of("messages.txt");
  import(example("kill"));
  // Compared as a plain truth value, so a failure does not print two whole project files.
  EXPECT_TRUE(text_of(project_file) == stored);
}

TEST_F(Projects, keep_unlike_compressors_and_take_the_name_of_their_file_for_a_missing_title) {
  import(UnitJob("piston").set("", "project_title", "").add(UnitJob("piston").compressor()).text);
  // The job file is PLANT_INP.XML, and without its ending that gives PLANT. The blanks behind it
  // rule out a longer name that merely begins so.
  EXPECT_TRUE(is_stored("PLANT   "));
  EXPECT_TRUE(fs::exists(data / "PLANT.MUH"));
}

TEST_F(Projects, are_imported_under_another_title_and_exported_by_real_clicks) {
  import(example("ammonia_screw_unit"));
  ASSERT_TRUE(start_virtual_display());
  // Unlike in `import`, no kill job is waiting, so the server stays up for the dialogs until one
  // is added at the end.
  const pid_t server = start_importing(example("ammonia_screw_unit"), getenv("DISPLAY"));
  // The title is taken already, so the server asks. Ctrl+A marks the proposed title and the typed
  // one replaces it.
  ASSERT_TRUE(act("Import project", "xdotool key ctrl+a type 'Second store'"));
  keep_picture("import");
  // The middle of the OK button in the dialog of 300 x 102 units.
  ASSERT_TRUE(
      act("Import project", "xdotool mousemove --window $w $((WIDTH * 90 / 300)) $((HEIGHT * 87 / 102)) click 1"));
  ASSERT_TRUE(wait_until([&] { return is_stored("Second store"); }));
  // The first project must still be there: a new title adds a project beside it.
  EXPECT_TRUE(is_stored("Cold store"));

  // Return accepts the proposed path, which is made of the server's own folder, the title and a
  // job's ending.
  const fs::path saved = root / "C/WORK/POLLER_001/Second store_INP.XML";
  ASSERT_TRUE(act("Kivanta", save_from_menu));
  ASSERT_TRUE(act("Please choose save path", "xdotool key Return"));
  ASSERT_TRUE(wait_until([&] { return fs::exists(saved); }, 20));
  keep_picture("export");
  EXPECT_NE(text_of(saved).find("\n  <PROJECT_TITLE>Second store</PROJECT_TITLE>"), std::string::npos);
  add_job("END", example("kill"));
  // The kill job is only found by a server that still looks for jobs after both dialogs.
  EXPECT_EQ(exit_code(server), 0) << "it polls on";
}

TEST_F(Projects, are_asked_for_when_a_server_that_has_imported_none_is_to_save_one) {
  ASSERT_TRUE(start_virtual_display());
  const fs::path chosen = fs::current_path() / "Chosen.xml";
  // The name lacks the ending _INP.XML on purpose of the check at the end, which expects the same
  // text under a job's name.
  write_file(chosen, example("ammonia_screw_unit"));
  // No job file among the arguments: the server has no project when the menu is used, so it must
  // ask for one before it asks for a path.
  const pid_t server = start({"DPATH=data", "USER=AB"}, getenv("DISPLAY"));
  ASSERT_TRUE(act("Kivanta", save_from_menu));
  ASSERT_TRUE(
      act("Please choose project to open", "xdotool key ctrl+a type '" + chosen.string() + "'; xdotool key Return"));
  ASSERT_TRUE(act("Please choose save path", "xdotool key Return"));
  ASSERT_TRUE(wait_until([&] { return fs::exists(root / "C/WORK/POLLER_001/Cold store_INP.XML"); }, 20)) << logs();
  EXPECT_TRUE(is_stored("Cold store"));
  EXPECT_EQ(text_of(fs::current_path() / "Chosen_INP.XML"), example("ammonia_screw_unit")) << "it has a job's name now";
  add_job("END", example("kill"));
  EXPECT_EQ(exit_code(server), 0);
}
