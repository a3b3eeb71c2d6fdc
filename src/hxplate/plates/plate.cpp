/*
 * Looks up a plate's channel types by name and answers questions that depend on how the plate is
 * built. Kinds are compared as letters, so those without a name in PlateKind work too.
 */
#include "hxplate/plates/plate.h"

#include <algorithm>

#include "base/types.h"

namespace hxplate {
namespace {

bool is_one_of(PlateKind kind, std::string_view letters) {
  return letters.find(static_cast<char>(kind)) != std::string_view::npos;
}

}  // namespace

std::optional<int> Plate::ResolveSet(std::string_view channel_type) const {
  channel_type = without_padding(channel_type);
  // An entry that matches any name ends the search, yet its index is returned only when its own
  // name fits as well.
  const auto found = std::ranges::find_if(
      channelTypes, [&](const ChannelData& type) { return type.matchesAnyName || type.name == channel_type; });
  if (found == channelTypes.end() || found->name != channel_type) return std::nullopt;
  return found - channelTypes.begin();
}

// The pointer leads into `channelTypes` and is good only until that vector changes.
const ChannelData* Plate::ReadChannelData(std::string_view channel_type) const {
  const auto index = ResolveSet(channel_type);
  return index ? &channelTypes[*index] : nullptr;
}

int Plate::SetCountForKind() const {
  constexpr std::string_view kinds_with_a_choice = "37BCEHMTWZbcehmtwzs";
  return is_one_of(kind, kinds_with_a_choice) ? channelTypes.size() : 1;
}

bool Plate::IsSpecialKind() const {
  constexpr std::string_view kinds_with_distributors = "CcBs7SZ";
  if (geometry != Geometry::distributor && geometry != Geometry::distributor_variant) return false;
  if (channelTypes.empty() || !is_one_of(kind, kinds_with_distributors)) return false;
  // The first channel type speaks for the whole plate. A factor of 0 means no distributor, so it
  // falls outside the range.
  const float gain = channelTypes.front().restrictionFactor;
  return gain > 0.5f && gain < 20;
}

}  // namespace hxplate
