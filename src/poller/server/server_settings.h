#pragma once
#include <string>

#include "base/types.h"

// The settings that the servers of one machine share in the registry, and the numbers that they have.
//
// A number belongs to one server: log, temporary files and current folder are named after it. The registry lists the
// numbers in use, but a list can be lost or out of date, so a server also holds a lock on the folder of its number for
// as long as it lives.

namespace poller {

enum class SettingsOperation : Int {
  read_and_take_number = 1,
  save = 2,
  register_number = 3,  // the number of `poller_state`
  free_number = 4,      // and every other one that this server has registered
  rebuild_numbers = 5,  // lists the numbers of the servers that live
  read = 6,
};

/// Moves the settings between `poller_state` and the registry. Status 0 success; 1 the list of numbers was missing and
/// is new; 2 the list cannot be read; 3 no number is free; 4 not written, or the number is outside 1 to 9, or another
/// server has it; 5 all settings were missing and are new.
Status manage_server_settings(SettingsOperation operation);
constexpr auto QH1709 = manage_server_settings;

/// The time between two looks with all its decimals, as the registry has it while it is still the same.
std::string spelled_poll_time();

/// Makes `number` this server's own. False when another server has it.
bool hold_number(Int number);

/// The current folder of the server with this number: many work files have fixed names.
std::string own_folder(Int number);

/// Makes it the current folder. False when another server has the number, or the folder is closed to this one.
bool enter_own_folder(Int number);

}  // namespace poller
