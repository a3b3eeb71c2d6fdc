#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/types.h"

// What an import asks and tells. Where no person can answer, nothing waits.

namespace poller {

constexpr const char* title_is_taken = "Project already exists in current project file !";

/// Says that a project of this title is stored already. Answers the title to save under, the same one to overwrite, or
/// nothing when the import is cancelled.
std::optional<std::string> ask_for_project_title(std::string_view title, Int stored_projects);

/// Shows why an import failed until a person has read it.
void show_import_failure(std::string_view message, std::string_view detail = "");

}  // namespace poller
