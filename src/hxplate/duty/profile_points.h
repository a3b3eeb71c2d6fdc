// Builds a side's profile: where its eleven points lie, and what the fluid is like there.
#pragma once

#include "hxplate/duty/duty_side.h"
#include "hxplate/duty/stream_course.h"

namespace hxplate {

/// Starts the profile anew: no zones, and pressures that run straight from the inlet's to the outlet's.
void SetupProfile(DutySide& side);

/// Gives the single-phase inlet zone as many points as it has tenths of the heat.
void CountZonePoints(DutySide& side, const StreamCourse& course);

/// Temperature, quality and heat load of all points, equal steps of heat apart within each zone. A superheated or
/// subcooled outlet is the last step. False when a point has no equilibrium.
bool DistributeProfile(DutySide& side, const StreamCourse& course);

/// The fluid's properties at the points. False when the quality runs the wrong way for the side.
bool FillPointProperties(DutySide& side);

/// The parabola through three points at `at`; a line or a constant where abscissae coincide.
double QuadraticInterpolate(const std::array<double, 3>& abscissae, const std::array<double, 3>& values, double at);

}  // namespace hxplate
