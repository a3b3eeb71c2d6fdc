#pragma once
#include "base/types.h"

// The plant that a request starts from.

namespace project {

/// What the default project does to the logo of the main window.
enum class LogoSettings : Int { reset = 0, keep = 1 };

/// Loads the default plant and the default reciprocating compressor from "SYSINIT2.DAT" of the data folder and
/// remembers them. Project file and title stay as they are. Otherwise the answer is that of the project file service,
/// and requests would be computed on nothing.
Status load_default_project(LogoSettings logo);
constexpr auto QH1623 = load_default_project;

/// Whether the last load succeeded.
bool default_project_is_loaded();

/// Puts every record that a request or its computation changes back to what it was after the load, so that no request
/// finds anything of the one before.
void restore_default_project();

}  // namespace project
