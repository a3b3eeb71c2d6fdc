#include "drives/motor_torque.h"

#include <algorithm>
#include <cmath>

#include "drives/motors.h"

namespace drives {
namespace {

using records::Stage;

/// `StageMotorRecord::motor_number`
enum Maker : Int { schorch = 1, leroy_somer, abb, siemens, schorch_high_voltage };
constexpr Int star_delta = 1;  // `start_mode`

/// Torque over the rated torque at 3000 rpm; x is the speed as a fraction of synchronous speed.
struct Curve {
  double breakdown_speed;  // %
  double breakdown_torque;
  double boundary;  // of the two polynomials, x
  double low[5];    // a0 to a4 up to the boundary
  double high[5];   // above it
};

// clang-format off
// One measured motor stands for all sizes and makers.
constexpr Curve reduced_start = {92.5, 0.73, 0.1394, {0.56, -2.2384, 12.5639, -28.2731, 22.6599},
                                                     {0.4204, 0.0258, 0, 0, 0.4033}};
constexpr Curve direct_start  = {92.0, 2.4,  0.1359, {2.0015, -8.7703, 46.2835, -99.0899, 76.0883},
                                                     {1.4413, 0, 0, 0, 1.3363}};
// clang-format on

double relative_torque(const Curve& curve, double x) {
  const auto& a = x > curve.boundary ? curve.high : curve.low;
  return a[0] + x * (a[1] + x * (a[2] + x * (a[3] + x * a[4])));
}

records::StageMotorRecord& stage_motor(Stage stage) {
  return records::exchanger_data.motor[stage];
}

/// What the makers' routines have in common. `curve` and `factor` belong to the motor's start mode.
struct Request {
  TorqueMode mode;
  std::span<Real> speeds, torques;
  bool motor_offered;  // maker and place in the list fit
  const Curve& curve;
  double factor;
};

Status evaluate(const Request& request, const records::StageMotorRecord& motor, Real& inertia) {
  const auto mode = request.mode;
  const auto speeds = request.speeds, torques = request.torques;
  std::ranges::fill(torques, 0.0f);
  if (mode == TorqueMode::whole_curve) std::ranges::fill(speeds, 0.0f);

  const bool one_point = mode == TorqueMode::given_speed || mode == TorqueMode::breakdown;
  const bool many_points = mode == TorqueMode::whole_curve || mode == TorqueMode::given_speeds;
  const auto points = one_point ? 1 : speeds.size();
  if ((!one_point && !many_points) || points < (one_point ? 1u : 2u) || speeds.size() < points ||
      torques.size() < points)
    return 1;
  const bool motor_valid = motor.pole_number == 2 && (motor.protection_class == 23 || motor.protection_class == 55) &&
                           (motor.line_frequency == 50 || motor.line_frequency == 60) &&
                           (motor.start_mode == star_delta || motor.start_mode == 2);
  if (!request.motor_offered || !motor_valid) return 1;

  const Curve& curve = request.curve;
  const double power = motor.rated_power;
  inertia = Real(std::max(0.12, 0.12 * std::pow(std::max(0.0, power) / 30, 1.39)));
  if (mode == TorqueMode::breakdown) speeds[0] = Real(curve.breakdown_speed);
  for (std::size_t i = 0; i < points; ++i) {
    if (mode == TorqueMode::whole_curve) speeds[i] = Real(100.0 * double(i) / double(points - 1));
    double torque = relative_torque(curve, speeds[i] / 100.0);
    // From the breakdown point the torque falls to nothing at synchronous speed.
    if (many_points && speeds[i] > curve.breakdown_speed)
      torque = curve.breakdown_torque * (100 - speeds[i]) / (100 - curve.breakdown_speed);
    torques[i] = Real(torque * request.factor * power * 9549.3 / 3000);
  }
  return 0;
}

}  // namespace

Status find_maker_1_torque(TorqueMode mode, Int position, Stage stage, std::span<Real> speeds, std::span<Real> torques,
                           Real& inertia) {
  const auto& motor = stage_motor(stage);
  // The high-voltage motors stand behind the 25 others in this maker's list.
  const bool offered = motor.motor_number == schorch_high_voltage
                           ? position >= 1 && position <= 7
                           : motor.motor_number == schorch && position >= 1 && position <= 32;
  const Curve& curve = motor.start_mode == star_delta ? reduced_start : direct_start;
  return evaluate({mode, speeds, torques, offered, curve, motor.line_frequency == 60 ? 0.9 : 1.0}, motor, inertia);
}

Status find_maker_2_torque(TorqueMode mode, Int position, Stage stage, std::span<Real> speeds, std::span<Real> torques,
                           Real& inertia) {
  const auto& motor = stage_motor(stage);
  const bool offered = motor.motor_number == leroy_somer && position >= 1 && position <= 24;
  return evaluate({mode, speeds, torques, offered, reduced_start, motor.start_mode == star_delta ? 1.0 : 3.0}, motor,
                  inertia);
}

Status find_maker_3_torque(TorqueMode mode, Int position, Stage stage, std::span<Real> speeds, std::span<Real> torques,
                           Real& inertia) {
  const auto& motor = stage_motor(stage);
  const Int last = motor.protection_class == 23 ? 15 : 18;  // this maker's open motors begin at a larger size
  const bool offered = motor.motor_number == abb && position >= 1 && position <= last;
  return evaluate({mode, speeds, torques, offered, direct_start, motor.start_mode == star_delta ? 0.3 : 1.0}, motor,
                  inertia);
}

Status find_motor_torque(TorqueMode mode, Stage stage, std::span<Real> speeds, std::span<Real> torques, Real& inertia) {
  auto& motor = stage_motor(stage);
  Int position = 0;
  locate_motor(stage, motor, position);  // place 0 when the motor is no standard one: refused below
  if (MOTOR_NOISE_WORK.electrical.voltage > 1000) motor.motor_number = schorch_high_voltage;
  switch (motor.motor_number) {
    case schorch:
    case schorch_high_voltage:
      motor.designation = "Schorch";
      return find_maker_1_torque(mode, position, stage, speeds, torques, inertia);
    case leroy_somer:
      motor.designation = "Leroy Somer";
      return find_maker_2_torque(mode, position, stage, speeds, torques, inertia);
    case abb:
      motor.designation = "ABB";
      return find_maker_3_torque(mode, position, stage, speeds, torques, inertia);
    case siemens:
      motor.designation = "Siemens";
      return 3;
    default:
      return 2;
  }
}

}  // namespace drives
