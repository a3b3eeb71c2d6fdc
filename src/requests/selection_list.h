#pragma once
#include <string_view>

#include "base/types.h"

// What the lists of the selections have in common.

namespace requests {

/// Begins a list anew. False when it can't be written.
bool open_list(Int channel, const Text<256>& file, std::string_view heading);

/// What the messages of a rating come to, as the lists show it.
struct Remark {
  Int code = 0;
  std::string_view text = "";
};

/// `warned`: there are warnings besides those of the message slot.
Remark find_remark(Int slot, bool warned = false);

}  // namespace requests
