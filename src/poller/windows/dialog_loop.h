#pragma once
#include "platform/events.h"

// The wait of a dialog that holds up the server until it is answered.

namespace poller {

/// The next message while a dialog is open; the logo is redrawn meanwhile. What ends the program (Stop, a closed main
/// window) stays in the queue for the main program and arrives here as `close`.
platform::Message wait_in_dialog();

}  // namespace poller
