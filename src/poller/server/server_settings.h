#pragma once
#include "base/types.h"

// The settings that the servers of one machine share in the registry, and the list of the numbers in use.

namespace poller {

enum class SettingsOperation : Int {
  read_and_take_number = 1,
  save = 2,
  register_number = 3,  // the number of `poller_state`
  free_number = 4,
  rebuild_numbers = 5,  // keeps the numbers of servers that gave a sign of life in the last two minutes
  read = 6,
};

/// Moves the settings between `poller_state` and the registry. Status 0 success; 1 the list of numbers was missing and
/// is new; 2 the list cannot be read; 3 no number is free; 4 not written, or the number is outside 1 to 9; 5 all
/// settings were missing and are new.
Status QH1709(SettingsOperation operation);
constexpr auto manage_server_settings = QH1709;

/// Name of the file by which a server with this number shows that it lives.
Text<256> alive_file_name(Int poller_number);

}  // namespace poller
