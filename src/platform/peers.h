#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Short data between programs of one machine that know each other by the titles of their windows.
//
// A title is a datagram socket of that name in the folder `windows` of the root folder. A datagram is the kind, four
// bytes with the lowest first, and the data. Any program can take part.

namespace platform {

struct PeerData {
  Int kind = 0;
  std::string bytes;
};

/// Takes data under this title from now on, and no longer under an earlier one; it arrives as messages of kind
/// `peer_data`. A blank title takes none. 0 ready; 1 not possible, for example because another program has the title.
Status receive_as(std::string_view title);

/// The data of the oldest `peer_data` message that was not fetched yet.
PeerData fetch_peer_data();

/// Whether a program takes data under this title.
bool peer_exists(std::string_view title);

/// Hands data over. 0 the program has it in its queue; 1 nobody there, or the queue is full.
Status send_to_peer(std::string_view title, const PeerData& data);

}  // namespace platform
