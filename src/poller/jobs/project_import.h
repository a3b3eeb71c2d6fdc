#pragma once
#include <string>

#include "base/types.h"

// Job files become stored projects, and are written anew. Both routines take the log's channel.

namespace poller {

/// Reads the job file `project_data.import_path` (blank: the user chooses one) and stores what it describes as a
/// project of the current project file, under the job's title. A stored project is replaced only when the user says so.
/// 1: it can't be read or stored; 2: its title is taken, and the user gave up. The project's titles are then as they
/// were.
Status import_project();
constexpr auto QH0122 = import_project;
constexpr Status import_given_up = 2;

/// Reads that file again, stores it, and exports it as a job file that the user names. Answers what to tell the user.
std::string save_project_as_xml();

}  // namespace poller
