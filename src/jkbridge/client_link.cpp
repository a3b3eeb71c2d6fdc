/*
 * Requests and replies pass between two windows that find each other by title, each message a kind
 * number with a few bytes.
 */
#include "jkbridge/client_link.h"

#include "platform/peers.h"

namespace jkbridge {

namespace {

constexpr std::string_view bridge_title = "jkbridge", client_title = "Compressor Message Receiver";
constexpr Int request_kind = 2, reply_kind = 4;
constexpr std::size_t longest_request = 255;  // bytes

}  // namespace

bool open_client_link() {
  return platform::receive_as(bridge_title) == 0;
}

Command OnCopyData() {
  const auto [kind, bytes] = platform::fetch_peer_data();
  // An empty request has no first byte to read; whatever follows that byte is ignored.
  const bool is_request = kind == request_kind && !bytes.empty() && bytes.size() <= longest_request;
  return is_request ? Command(bytes.front()) : Command::none;
}

void reply(Command command, HandOver status) {
  platform::send_to_peer(client_title, {reply_kind, {char(command), 0, 1, 0, char(status)}});
}

}  // namespace jkbridge
