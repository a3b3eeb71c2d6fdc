#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// The process's current folder, where many work files with fixed names lie, and new folders.

namespace platform {

/// Creates every missing level of a folder; the current folder stays. 0 the folder exists and can be entered, 3 it
/// cannot, 5 no current folder, and nothing is created.
Status make_folder(std::string_view folder);
constexpr auto MDFOR = make_folder;

/// Changes the current folder. 0 done, 1 failed.
Status change_folder(std::string_view folder);
constexpr auto CDFOR = change_folder;

/// The current folder with a closing `\`, and its drive letter (C for a folder outside the drives). 0 done, 1 no
/// current folder, and both are blank.
Status find_current_folder(char& drive, std::string& folder);
constexpr auto CURDIR = find_current_folder;

/// Number of the current drive: 0 for A, 2 for C. -1 without a current folder.
Int current_drive();
constexpr auto GETDRIVE = current_drive;

/// Whether this process can make files there.
bool folder_is_writable(std::string_view name);

/// A new folder for this process alone, among the machine's temporary files. Blank when there can be none.
std::string make_temporary_folder();

/// Whether a folder of this name exists.
bool folder_exists(std::string_view name);

}  // namespace platform
