#pragma once
#include <span>

#include "base/types.h"
#include "records/stage.h"

// Torque that a stage's motor delivers while it runs up.

namespace drives {

enum class TorqueMode : Int {
  given_speed = 1,   // at speeds[0]
  breakdown = 2,     // at the breakdown speed, which comes back in speeds[0]
  whole_curve = 3,   // at evenly spread speeds from 0 to 100 %, which come back
  given_speeds = 4,  // at all speeds given
};

/// Torques in Nm of the stage's motor at `speeds` in % of synchronous speed, and its moment
/// of inertia in kg m². Settles the maker's name in the stage's motor record; a supply above 1000 V changes the maker
/// number there to 5. Status 1: mode, number of points or motor data out of range; 2: no curve for this motor or maker;
/// 3: this maker publishes no curves.
Status find_motor_torque(TorqueMode mode, records::Stage stage, std::span<Real> speeds, std::span<Real> torques,
                         Real& inertia);
constexpr auto QH1592 = find_motor_torque;

/// The same for one maker each; `position` is the motor's place in the list of standard motors.
Status find_maker_1_torque(TorqueMode mode, Int position, records::Stage stage, std::span<Real> speeds,
                           std::span<Real> torques, Real& inertia);
constexpr auto QH0133 = find_maker_1_torque;
Status find_maker_2_torque(TorqueMode mode, Int position, records::Stage stage, std::span<Real> speeds,
                           std::span<Real> torques, Real& inertia);
constexpr auto QH0134 = find_maker_2_torque;
Status find_maker_3_torque(TorqueMode mode, Int position, records::Stage stage, std::span<Real> speeds,
                           std::span<Real> torques, Real& inertia);
constexpr auto QH1064 = find_maker_3_torque;

}  // namespace drives
