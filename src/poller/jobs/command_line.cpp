/*
 * Turns the program's arguments into settings in the shared records and, where one names an XML
 * file, imports that file as the project. Everything is first set back to its default, then each
 * argument is either kept as the file to import or searched for the keywords of a table. The data
 * folder is settled after that, and the import comes last, because it depends on the folder and on
 * whether windows are hidden.
 */
#include "poller/jobs/command_line.h"

#include <string>

#include "base/field_reader.h"
#include "base/text.h"
#include "platform/dialogs.h"
#include "platform/process.h"
#include "platform/windows.h"
#include "poller/dialogs/project_dialog.h"
#include "poller/jobs/project_import.h"
#include "records/data_folder.h"
#include "records/poller_state.h"
#include "records/program_paths.h"
#include "records/project_data.h"

namespace poller {

namespace {

using records::poller_state;
using records::program_paths;
using records::project_data;

// Text that can't be read as a number counts as 0.
Int number_in(std::string_view value) {
  return base::read_fixed_field<Int>(value).value_or(0);
}

// `data_path` keeps the value as given, while `data_folder` gets a last separator if it has none:
// "D:\DATA" becomes "D:\DATA\", and "D:/DATA/" stays.
void take_data_folder(std::string_view value) {
  poller_state.data_path = value;
  std::string folder(without_padding(value));
  if (!folder.ends_with('\\') && !folder.ends_with('/')) folder += '\\';
  program_paths.data_folder = folder;
  program_paths.data_path_given = true;
}

/// A keyword and what becomes of the text behind it. Paths keep their spelling, all else is upper case.
struct Keyword {
  std::string_view name;
  bool is_path;
  void (*take)(std::string_view value);
};
// The two POLLER texts switch their mode on only for the exact word; another value switches it
// off. The server's number is read from the first 10 characters.
constexpr Keyword keywords[] = {
    {"DPATH=", true, take_data_folder},
    {"PROJECT=", false, [](std::string_view value) { project_data.project_title = value; }},
    {"USER=", false, [](std::string_view value) { project_data.user_code = value; }},
    {"MODE=", false, [](std::string_view value) { program_paths.run_kind = number_in(value); }},
    {"POLLER_VISIBILITY=", false,
     [](std::string_view value) { poller_state.hidden_mode = Text<10>(value) == "HIDDEN"; }},
    {"POLLER_RUNMODE=", false,
     [](std::string_view value) { poller_state.transient_mode = Text<10>(value) == "TRANSIENT"; }},
    {"POLLER_NUMBER=", false,
     [](std::string_view value) { poller_state.poller_number = number_in(value.substr(0, 10)); }},
};

/// Every keyword that the argument holds acts on what follows it.
void take_argument(const std::string& argument) {
  const std::string upper = base::upper_case(argument);
  for (const Keyword& keyword : keywords) {
    const auto at = upper.find(keyword.name);
    if (at == std::string::npos) continue;
    // The position comes from the upper-case copy but may cut the original, so both must have
    // their characters in the same places. "dpath=D:\Data" gives "D:\Data", while "user=ab" gives
    // "AB".
    keyword.take((keyword.is_path ? argument : upper).substr(at + keyword.name.size()));
  }
}

// An empty path does not count as relative, so no folder is put before it; testing that first also
// keeps `front` off an empty text. A drive letter, as in "C:", makes a path absolute here.
bool is_relative(std::string_view path) {
  return !path.empty() && path.front() != '/' && path.front() != '\\' && path.substr(1, 1) != ":";
}

void import_file(const std::string& file) {
  const auto start = file.find_last_of("\\/") + 1;
  const std::string upper = base::upper_case(file);
  project_data.project_title = upper.substr(start, upper.find(".XML", start) - start);
  project_data.import_path = file;
  platform::initialise_windows(poller_state.hidden_mode);
  const Status status = import_project();
  if (status == 0) return;
  const bool is_taken = status == import_given_up;
  // Who has pressed Cancel knows it. Without a window nobody was asked.
  if (!is_taken || !platform::windows_are_visible()) {
    const auto reason = is_taken ? title_is_taken : "Could not use this XML file! !Default file loadet!";
    platform::WMessageBox(reason, "File import failure");
  }
  // A failed import leaves an empty title, not the dots that `read_command_line` began with.
  project_data.project_title = "";
}

}  // namespace

void read_command_line(const std::string& callers_folder) {
  constexpr Int most_arguments = 10;
  project_data.project_title = "........";
  project_data.user_code = "";
  program_paths = {};
  poller_state.data_path = "";
  poller_state.hidden_mode = poller_state.transient_mode = false;
  poller_state.poller_number = 0;

  std::string job;
  for (const std::string& argument : platform::command_arguments(most_arguments)) {
    // The first argument with ".XML" is the file; later ones are searched for keywords like the
    // rest.
    if (job.empty() && base::upper_case(argument).find(".XML") != std::string::npos) {
      job = argument;
    } else {
      take_argument(argument);
    }
  }
  const std::string data = program_paths.data_path_given ? poller_state.data_path.str() : records::find_data_folder();
  // Calling `take_data_folder` again replaces both stored paths and marks the folder as given,
  // even if it was found by the search.
  if (is_relative(data) && !callers_folder.empty()) take_data_folder(callers_folder + data);
  records::settle_data_folder();
  if (!job.empty()) import_file(is_relative(job) ? callers_folder + job : job);
}

}  // namespace poller
