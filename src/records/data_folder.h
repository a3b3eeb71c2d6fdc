#pragma once
#include <string>

// Where the engineering tables lie.

namespace records {

constexpr const char* default_data_folder = "C:\\NRVQRC\\DATA\\";

/// The registry value "DataDir", else the environment variable QRCDATA, else C:\NRVQRC\DATA\. The text is as it stands.
std::string find_data_folder();

/// Settles the data folder and the names of the standard files in `poller_state`: the command line's path
/// (`program_paths`) first, then the registry value "DataDir", then the environment variable QRCDATA, then
/// C:\NRVQRC\DATA\. The keyword "DEFAULT" in `data_path` stands for that last one. May run more than once.
void settle_data_folder();
constexpr auto FILDEF = settle_data_folder;

}  // namespace records
