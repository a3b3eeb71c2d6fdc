// The heat that a stream gives off or takes up on its way from inlet to outlet.
#pragma once

#include <optional>
#include <vector>

#include "hxplate/duty/duty_side.h"

namespace hxplate {

/// A stretch of the way on which one quantity says how far the stream has come: the temperature of a single phase,
/// the quality of two.
struct CourseZone {
  std::vector<double> progress;  ///< that quantity, in equal steps; empty for a zone that the stream does not have
  std::vector<double> heat;      ///< W since the zone's start

  explicit operator bool() const { return !progress.empty(); }
  double total() const { return heat.empty() ? 0 : heat.back(); }
  /// The temperature or quality at which this much of the zone's heat has passed.
  float FindPointByHeat(double passed) const;
};

/// A stream without a change of phase has only `entry`.
struct StreamCourse {
  CourseZone entry;   ///< one phase, up to saturation
  CourseZone change;  ///< boiling or condensation
  CourseZone exit;    ///< one phase again

  double total() const { return entry.total() + change.total() + exit.total(); }
};

/// Integrates sensible and latent heat between the side's two ends as they stand, at the pressures of its profile and
/// with its mass flow. Nothing when an end is incomplete, or the fluid lacks a property or an equilibrium.
std::optional<StreamCourse> IntegrateHeatLoad(DutySide& side);

/// The pressure at which the side saturates at a place of its profile, 0 to 10. Where the pressure along a pure
/// fluid's side is not followed, it is that of the first point.
float saturation_pressure_at(const DutySide& side, double place);

/// The specific heat of a stream that does not change its phase; of a fluid that could, by the mark `x`.
float stream_specific_heat(const DutySide& side, float T, float pressure, float x);

}  // namespace hxplate
