#pragma once
#include <array>

#include "hxplate/plates/channel_pairs.h"
#include "hxplate/zones/runner.h"

// What differs between the families of plates.

namespace hxplate {

/// The values of `Item::optionD`: how the channel counts of the two sides compare.
namespace arrangement_mode {
enum : int { free = 0, equal = 1, hot_has_more = 2, cold_has_more = 3 };
}

/// Port and connection diameters, port losses, distributor and correction factors of a side that has its channel data.
/// A port whose diameter is unknown gets 0 and has no loss.
void SetPortData(const V7Runner& runner, V7SideData& side);

/// Gives both sides these channel types with their port data, and finds the wall resistance.
void use_channel_types(V7Runner& runner, ChannelPair types);

/// Whether the channels per pass must be an even number.
bool needs_even_channels(const Plate& plate);

/// By side, how many channels it has beyond the other when a pack is sized. `first_hot_type` is the first channel type
/// that the hot side will try.
std::array<int, 2> extra_channels(const V7Runner& runner, int passes, std::string_view first_hot_type);

}  // namespace hxplate
