#pragma once

namespace poller {

/// Takes the settings of the command line into `poller_state`, `program_paths` and `project_data`, and settles the data
/// folder. An argument that names an XML file is imported as a project. Arguments that mean nothing are passed over.
void QH0853();
constexpr auto read_command_line = QH0853;

}  // namespace poller
