#pragma once
#include <string>

namespace poller {

/// Takes the settings of the command line into `poller_state`, `program_paths` and `project_data`, and settles the data
/// folder. An argument that names an XML file is imported as a project. Arguments that mean nothing are passed over.
/// Relative names start in `callers_folder`, which has its last separator.
void read_command_line(const std::string& callers_folder);
constexpr auto QH0853 = read_command_line;

}  // namespace poller
