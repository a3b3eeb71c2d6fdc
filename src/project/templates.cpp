#include "project/templates.h"

#include <string>

#include "platform/files.h"
#include "project/project_file.h"
#include "records/exchanger_results.h"
#include "records/poller_state.h"
#include "records/project_data.h"

namespace project {

namespace {

/// The full name of the template, or blank.
std::string find_template(std::string_view name) {
  const auto& state = records::poller_state;
  const std::string current = state.user_data_file.str();
  const auto separator = current.find_last_of("\\/");
  const std::string folder = separator == std::string::npos ? state.data_path.str() : current.substr(0, separator + 1);
  const std::string file = std::string(without_padding(name)) + ".TPL";
  if (platform::file_exists(folder + file)) return folder + file;
  platform::FoundFile found;
  return platform::search_files(1, folder + "????" + file, found) == 0 ? found.name : "";
}

void clear_titles() {
  auto& data = records::project_data;
  for (auto* titles : {&data.directory, &data.sorted_titles, &data.title_list}) {
    for (auto& title : *titles) title = "";
  }
}

}  // namespace

void open_template(std::string_view name) {
  auto& data = records::project_data;
  const std::string file = find_template(name);
  records::poller_state.user_data_file = file;
  data.user_code = "UNIT";
  data.project_title = "?";
  // A project file that is missing would be created.
  const Status status = file.empty() ? project_status::not_opened : load_project();
  records::exchanger_results.message_line = "";
  // Only the titles are wanted: that none of them is "?" is no failure.
  if (status == project_status::not_found) data.message = "";
  if (status != project_status::done && status != project_status::not_found) clear_titles();
}

}  // namespace project
