#pragma once
#include <algorithm>

#include "hxplate/zones/correlations.h"
#include "hxplate/zones/runner.h"

// What the zone model reads from the profiles at one point of a side.

namespace hxplate {

/// K. Streams that come closer are rated as if they were so far apart.
inline constexpr double least_difference = 0.09;

/// The liquid, or the stream of a single-phase side.
inline Phase liquid_at(const V7SideData& side, int point) {
  const SideProfile& p = side.stream.profile;
  return {p.liquidDensity[point], p.liquidViscosity[point], p.liquidSpecificHeat[point], p.liquidConductivity[point]};
}

inline Phase vapour_at(const V7SideData& side, int point) {
  const SideProfile& p = side.stream.profile;
  return {p.vapourDensity[point], p.vapourViscosity[point], p.vapourSpecificHeat[point], p.vapourConductivity[point]};
}

/// By mass, within 0 to 1 also where the profile marks a single phase.
inline double quality_at(const V7SideData& side, int point) {
  return std::clamp(side.stream.profile.weightQuality[point], 0.0f, 1.0f);
}

/// The stream's temperature at a plate position.
inline double temperature_at(const V7Runner& runner, int side, int position) {
  return runner.duty.sides[side].profile.temperature[runner.position(side, position)];
}

/// kg/(m² s) in the channels.
inline double mass_velocity(const V7SideData& side) {
  return side.flowPerChannel / side.channel.cross_section();
}

/// The vapour of this point, flowing alone in the channel.
inline Film vapour_film(const V7Runner& runner, const V7SideData& side, int point) {
  return HeatTransferCorrelation(runner.plate.geometry, side.channel, vapour_at(side, point),
                                 quality_at(side, point) * side.flowPerChannel);
}

}  // namespace hxplate
