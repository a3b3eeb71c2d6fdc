#pragma once
#include "hxplate/types/calc_context.h"
#include "hxplate/zones/runner.h"

// One pass of the zone model over a pack. Callers repeat it until the duty and the pack agree.

namespace hxplate {

/// How the design of a pack ends. The channel model's statuses stand beside these.
namespace design_status {
enum : int {
  designed = 0,
  no_pack_found = 1,
  no_channel_data = 3,
  no_zone_model = 12,     // for this kind of stream
  pressure_used_up = 13,  // the loss exceeds the inlet pressure
  outlets_failed = 22,    // the profiles could not be rebuilt with the new pressures
  balance_failed = 23,
  crossing = 24,  // with its pressure drop the hot side comes within 0.1 K of the cold side
  pinched = 25,   // the driving difference is below 0.09 K
  hot_drop_too_big = 35,
  no_start = 100,          // the profiles could not be built before the first pack
  no_stored_result = 123,  // of the channel model
  aborted = 1000,          // by the host
};
}

/// Needs both sides' channel data, port data, passes and channels, and the runner's units, area and wall resistance.
/// Leaves pressure drops, area per watt and area margin, and the duty solved again with the new pressures.
/// In a design it stops early at a pack that is clearly over a pressure limit: the sooner, the more `good_passes` lie
/// behind it.
int ThermalDesign(V7Runner& runner, int good_passes);

/// The flow per channel, and the velocities in channel, neck and connection at both ends.
void FlowVelocities(const V7Runner& runner, V7SideData& side);

/// Gives all points the pressure of the end that holds it: the outlet of most evaporators, else the inlet.
void flatten_pressure_profile(V7SideData& side);

inline bool asks_to_abort(const V7Runner& runner) {
  return runner.context.sink->Aborted() != 0;
}

}  // namespace hxplate
