#pragma once

namespace poller {

/// Lets the operator change folders, number, poll time and what is kept, until the dialog is closed. Every change is
/// saved when its field is left. The caller restarts its timers afterwards.
void show_settings();
constexpr auto QH1708 = show_settings;

}  // namespace poller
