#pragma once
#include "exchanger/two_phase/two_phase_rating.h"

// What is checked once a two-phase rating has found its solution. Messages go to the exchanger's slot.

namespace exchanger {

/// Velocity limits and vibration of the tubes, by the flow of the secondary medium.
void report_tube_vibration(const TwoPhaseRating& rating, Position position);
constexpr auto QH0399 = report_tube_vibration;

/// Velocities in the nozzles, written into `rating.duty` and its geometry.
void report_nozzle_velocities(TwoPhaseRating& rating);
constexpr auto QH0398 = report_nozzle_velocities;

/// Everything else that a user should know: freezing, phase changes, tubes and refrigerants that don't go together,
/// temperature differences that an expansion valve can't work with.
void judge_solution(const TwoPhaseRating& rating);

}  // namespace exchanger
