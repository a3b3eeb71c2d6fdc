#pragma once
#include "base/types.h"
#include "platform/events.h"

namespace poller {

/// Section of the help text that the next help window shows: "2" shows 2.1, 2.2 …; set by its callers.
extern Text<10> help_section;

/// Shows the section in a window until it is closed. A message that belongs to another window closes it too and comes
/// back in `message` for the caller to handle.
void show_help(platform::Message& message);
constexpr auto QH1642 = show_help;

}  // namespace poller
