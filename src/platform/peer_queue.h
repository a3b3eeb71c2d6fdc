#pragma once

// What the event loop needs of the data from other programs. Used inside this folder only.

namespace platform {

/// The socket on which data arrives, or -1.
int peer_socket();

/// Posts a message for everything that has arrived.
void take_in_peer_data();

}  // namespace platform
