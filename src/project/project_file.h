#pragma once
#include <string_view>

#include "base/types.h"

// Project files: up to 100 plants, each under its title. The file is `poller_state.user_data_file`, the title
// `project_data.project_title`; what the file holds is listed in `project_data.directory` and `.title_list`.

namespace project {

enum class ProjectAction : Int { load = 1, save = 2 };

/// Answers of the project file service. `project_data.message` says the same in words.
namespace project_status {
constexpr Status done = 0;
constexpr Status unknown_action = 1;
constexpr Status not_opened = 2;
constexpr Status not_read = 3;
constexpr Status not_written = 4;
constexpr Status not_found = 5;  // no project has the title; the directory is that of the file
constexpr Status new_file = 6;   // there was no such file; it is created, without a project
constexpr Status too_new = 11;   // written by a later program; untouched
constexpr Status damaged = 12;   // loaded, with definition codes that make no sense
}  // namespace project_status

/// Loads the project of the current title into the shared records, or saves them under it. A file of an older revision
/// is converted first. A project that can't be read leaves the shared records as they were.
Status load_or_save_project(ProjectAction action);
constexpr auto QH0072 = load_or_save_project;

/// The two actions as functions to hand to others.
Status load_project();
Status save_project();

}  // namespace project
