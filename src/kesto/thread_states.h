#pragma once
#include <optional>

#include "kesto/compressor_record.h"

// The gas in a closed thread of the rotors while it passes a port, together with the oil in it.

namespace kesto {

/// At part load the slide opens the thread longer, so the gas is less compressed when it reaches a port.
double SidePortVolumeRatio(double port_ratio, double load);

/// ft³/min of the threads at a port.
double thread_flow(const CompressorRatingRecord& compressor, double port_ratio);

/// The state at a port through which nothing flows. `with_main_oil` is false at the port where that oil comes in.
/// None, after a box, when the oil leaves the gas less than its critical volume.
std::optional<State> NoFlowPortState(const CompressorRatingRecord& compressor, double port_ratio, bool with_main_oil);

enum class Mixing { found, not_settled, too_dense };

/// The state at the side port once `side_flow` has entered at `velocity` in ft/s: `side_mix` from `side_no_flow` and
/// `side_internal`. `too_dense`: the thread cannot hold so much as gas.
Mixing MixtureState(CompressorRatingRecord& compressor, double side_flow, double velocity);

}  // namespace kesto
