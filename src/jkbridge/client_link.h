#pragma once

// What a client and the bridge say to each other, as data between window titles (platform/peers.h).

namespace jkbridge {

/// The first byte of a request.
enum class Command : char {
  none = 0,   // no request, or one that asks for nothing
  query = 1,  // reply, then close
  close = 2,
  run_job = 3,
};

/// The last byte of a reply.
enum class HandOver : char {
  done = 0,  // also when the wait for the answer ran out: the client looks for the answer file
  no_server = 1,
};

/// Takes requests from now on. False when another bridge does.
bool open_client_link();

/// The command of the oldest request that has arrived.
Command OnCopyData();

/// Has no effect when no client listens.
void reply(Command command, HandOver status = HandOver::done);

}  // namespace jkbridge
