#include "poller/jobs/project_import.h"

#include <algorithm>
#include <utility>

#include "base/text.h"
#include "elements/tag_dictionary.h"
#include "platform/channels.h"
#include "platform/dialogs.h"
#include "platform/files.h"
#include "platform/registry.h"
#include "poller/dialogs/project_dialog.h"
#include "poller/jobs/job_intake.h"
#include "project/project_file.h"
#include "records/component_definitions.h"
#include "records/job_request.h"
#include "records/poller_state.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/unit_definition.h"
#include "records/unit_order_link.h"
#include "records/xml_queue_state.h"
#include "unit/compressors/compressor_store.h"
#include "xmlio/export/project_export.h"

namespace poller {

namespace {

using records::poller_state;
using records::project_data;

/// The job file that was imported last, and the title under which it is stored: saving it again asks nobody.
struct {
  std::string file, title;
} imported;

std::string name_in(std::string_view path) {
  return std::string(path.substr(path.find_last_of("\\/") + 1));
}

/// Only a file with a job's name can be read: another one is given such a name.
bool choose_job_file() {
  std::string file = platform::choose_file("Please choose project to open", "project files|*.XML|", "", false);
  const std::string name = base::upper_case(name_in(file));
  if (name.find("_INP.") == std::string::npos) {
    const auto dot = name.find('.');
    if (dot == std::string::npos || dot == 0) return false;
    const std::string job = file.substr(0, file.size() - name.size() + dot) + "_INP.XML";
    if (platform::rename_file(file, job) != 0) return false;
    file = job;
  }
  project_data.import_path = file;
  return true;
}

/// What the log says of an unknown element; blank when it knows none.
std::string find_unknown_tag() {
  platform::rewind_channel(poller_state.log_channel);
  for (std::string line; platform::read_line(poller_state.log_channel, line) == 0;) {
    if (const auto at = line.find("tag unknown"); at != std::string::npos) return line.substr(at, 64);
  }
  return "";
}

/// Reads the job into the records. False, and the user is told, when it is none.
bool decode_job() {
  const std::string file = project_data.import_path.str();
  platform::open_channel(poller_state.log_channel, "decode_log.tmp", platform::Opening::any);
  elements::build_tag_dictionary();
  const Status read = take_job(file);
  const std::string unknown_tag = find_unknown_tag();
  platform::close_channel(poller_state.log_channel, platform::Closing::discard);
  project_data.import_path = file;

  const bool is_request = records::job_request.computation_mode >= records::job_mode::compressor_selection;
  if (read == job_status::taken && is_request) {
    const std::string name = name_in(file);
    if (project_data.project_title.blank()) {
      project_data.project_title = name.substr(0, base::upper_case(name).find("_INP"));
    }
    return true;
  }
  if (read == job_status::taken || read == job_status::no_request) {
    show_import_failure("Not a valid Project file !");
  } else if (!unknown_tag.empty()) {
    show_import_failure("Unknown XML tag encountered !", unknown_tag);
  } else {
    show_import_failure("Project open/import failed !");
  }
  return false;
}

/// No project has a blank title: asking for it reads the directory and loads nothing.
void read_directory() {
  const platform::RegistryLock lock;  // without a project file it makes one
  const Text<24> title = std::exchange(project_data.project_title, "");
  project::load_project();
  project_data.project_title = title;
}

/// False when the title is that of a stored project, and the user gives up.
bool settle_title() {
  read_directory();
  const auto& titles = project_data.directory;
  const auto is_taken = [&] {
    const std::string wanted = base::upper_case(project_data.project_title);
    return std::ranges::any_of(titles, [&](const auto& title) { return base::upper_case(title) == wanted; });
  };
  // Another title may be taken too; only the one that the user was told of is overwritten.
  while (is_taken()) {
    const auto count = std::ranges::find_if(titles, [](const auto& title) { return title.blank(); }) - titles;
    const auto answer = ask_for_project_title(project_data.project_title, Int(count));
    if (!answer) return false;
    if (std::exchange(project_data.project_title, *answer).view() == *answer) break;
  }
  return true;
}

bool store_project() {
  // Other servers may be adding projects to the same file: each writes its whole directory back.
  const platform::RegistryLock lock;
  if (project::save_project() != 0) return false;
  for (const auto stage : records::both_stages) {
    if (!records::component_definitions.repeat_switch[stage]) continue;
    // The store checks the chosen compressor before it saves: one that every such stage has.
    records::unit_order_link.compressor_number = 1;
    if (unit::use_compressor_store(unit::StoreOperation::save, project_data.project_title, stage) != 0) return false;
  }
  imported = {project_data.import_path.str(), project_data.project_title.str()};
  return true;
}

/// A selection is stored under the name of its file, and keeps its own title beside.
std::string title_of_job() {
  const auto& selection_title = records::unit_definition.selection_title;
  const bool is_unit = records::job_request.computation_mode == records::job_mode::unit_computation;
  return (is_unit || selection_title.blank() ? project_data.project_title : selection_title).str();
}

}  // namespace

Status import_project() {
  const auto before = project_data;
  const bool has_file = !project_data.import_path.blank() || choose_job_file();
  const bool is_read = has_file && decode_job(), has_title = is_read && settle_title();
  if (has_title && store_project()) return 0;
  project_data = before;
  project::load_project();
  return is_read && !has_title ? import_given_up : 1;
}

std::string save_project_as_xml() {
  constexpr auto cancelled = "Project save cancelled !", failed = "Project save failed !";
  project_data.import_path = imported.file;
  if (project_data.import_path.blank() && !choose_job_file()) return cancelled;
  if (!decode_job()) return failed;
  const bool is_stored = project_data.import_path.view() == imported.file;
  if (is_stored) project_data.project_title = imported.title;
  const std::string file = platform::choose_file("Please choose save path", "XML project files|*.XML|",
                                                 project_data.project_title.str() + "_INP.XML", true);
  if (file.empty() || !(is_stored || settle_title())) return cancelled;
  records::xml_queue_state.document_file = file;
  if (!store_project() || xmlio::export_project(records::program_paths.run_kind, title_of_job()) != 0) return failed;
  return "Project saved as: " + file;
}

}  // namespace poller
