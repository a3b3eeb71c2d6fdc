#pragma once
#include "base/types.h"

namespace poller {

/// Reads the job file `project_data.import_path` and stores what it describes as a project of the current project file,
/// under the job's title. 1: it can't be read or stored; the project's titles are as they were.
Status QH0122();
constexpr auto import_project = QH0122;

}  // namespace poller
