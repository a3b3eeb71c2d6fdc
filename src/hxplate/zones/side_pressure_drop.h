#pragma once
#include "hxplate/zones/runner.h"

// The pressure drop of one side in the zone model: channels, ports and connections. All need the runner's zone values
// and leave the side's pressure drops and port velocities. `length_share` scales the channel's length.

namespace hxplate {

void LiquidPressureDrop(const V7Runner& runner, V7SideData& side, double length_share);

/// A gas, or the condensing side: of that only the part of the area that `margin` leaves is two-phase. Leaves the
/// friction gradients and, where the pressure is followed, the stream's pressure profile.
void VapourPressureDrop(const V7Runner& runner, V7SideData& side, double margin, double length_share);

/// The boiling side. Leaves friction, acceleration and gravity in the result, and the stream's pressure profile.
void BoilingPressureDrop(const V7Runner& runner, V7SideData& side, double length_share);

/// The friction factor of the pipe at a connection.
double PipeFrictionFactor(double relative_roughness, double reynolds);

inline float LiquidDensity(const V7SideData& side, float temperature, float pressure) {
  return side.fluid.density(temperature, pressure);
}

/// At one end of the side. A mixture's comes from the profile, since it depends on the composition there.
inline float VapourDensity(const V7SideData& side, int end, float temperature, float pressure) {
  if (side.fluid.flowType > FlowType::condensable && is_two_phase(side.fluid.flowType))
    return side.stream.profile.vapourDensity[end_point(end)];
  return side.fluid.vapourDensity(temperature, pressure);
}

}  // namespace hxplate
