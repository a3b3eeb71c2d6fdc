#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/types.h"

// The running process: environment, arguments, waiting.

namespace platform {

/// The environment variable `name`. 0 it holds more than blanks; 1 it is missing or blank, and `value` is blank.
Status read_environment(std::string_view name, std::string& value);
constexpr auto GETSET = read_environment;

/// At most `most` command-line arguments behind the program's name, each cut at `width` characters; an empty one ends
/// the list. The first word is the program's name whatever it holds.
std::vector<std::string> command_arguments(Int most, Int width = 256);
constexpr auto COMAND = command_arguments;

/// Replaces the process's own command line, the program's name first (a host program, a test).
void set_command_line(std::vector<std::string> words);

/// Full name of the file that holds the running program.
std::string program_file();

/// What `system_kind` answers. The calculation library sets "WIN32-CONSOLE" when it is loaded.
extern const char* system_name;

/// Name of the platform; it begins with "WIN32-GUI" in a program with windows.
std::string_view system_kind();
constexpr auto SYSDEF = system_kind;

/// Waits `seconds`, or less when a key is pressed on the console. No window message is handled meanwhile.
void wait_seconds(Real seconds);
constexpr auto DELAY = wait_seconds;

/// 255 when a key press waits on the console, else 0. The key stays there.
Int key_waits();
constexpr auto KEYREADY = key_waits;

/// Does nothing.
void clear_keyboard();
constexpr auto KBCLEAR = clear_keyboard;

}  // namespace platform
