#pragma once
#include "hxcore/runs/calculation.h"

// The modes that compute a series of cases from a file of their own, and show and write a line for each. They change
// the cards, and answer false when their file cannot be read or a run has failed; lines already written stay.

namespace hxcore {

/// A grid over channels, flow and temperature of the secondary side and the saturation temperature: MAP.DAT to MAP.RES.
bool run_mapping(Cards& cards, ChannelCalculation& calculation, Workspace& work);

/// Plates of several geometries within the limits of the pressure drops: SIMUL.DAT to SIMUL.RES.
bool run_simulation(Cards& cards, ChannelCalculation& calculation, Workspace& work);

/// Measured points against the correlations, with one parameter fitted to each: TEST1.DAT and TEST2.DAT to TEST.RES.
bool run_correlation_test(Cards& cards, ChannelCalculation& calculation, Workspace& work);

/// Lines of a file of points, counted from 0 without the empty ones: the line with their number, and the first point.
inline constexpr int count_line = 2, first_point_line = 4;

}  // namespace hxcore
