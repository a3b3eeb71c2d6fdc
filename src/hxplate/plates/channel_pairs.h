#pragma once
#include <array>
#include <optional>
#include <string_view>

#include "hxplate/plates/plate.h"

// The two sides of a pack have channel types that belong together. Trailing blanks of a type's name don't count.

namespace hxplate {

/// Whether this is none of the usual channel types.
bool ChannelTypeUnknown(std::string_view type);

/// The type that faces `type` in a pack of this plate; empty when the plate has none.
std::string_view ChannelTypePartner(const Plate& plate, std::string_view type);

/// Indices into the plate's channel types: hot side, cold side.
using ChannelPair = std::array<int, 2>;

struct HotSideWishes {
  bool biggestConnections = false, biggestGap = false, welded = false;
};

/// The channel type `index` and its partner, turned about once for every wish that they do not meet as they come.
/// Nothing when it has no partner.
std::optional<ChannelPair> order_channel_pair(const Plate& plate, int index, HotSideWishes wishes);

}  // namespace hxplate
