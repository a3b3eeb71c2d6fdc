#pragma once
#include "base/types.h"
#include "records/component_definitions.h"

namespace models {

namespace speed_status {
constexpr Status unknown_request = 1;  // or model
constexpr Status wrong_supply = 2;     // not with this frequency, or with a converter
constexpr Status too_much_power = 3;   // the motor has more than `permitted_power`
constexpr Status no_belt_drive = 4, no_belt_data = 5;
}  // namespace speed_status

enum class SpeedOperation : Int { list_speeds = 1, check_belt_drive = 2 };

struct SpeedQuery {
  SpeedOperation operation = SpeedOperation::list_speeds;
  Text<4> family_code;
  Text<3> model_number;
  Text<1> size_letter;
  records::CompressorKind kind = records::CompressorKind::piston;
  Int mains_frequency = 50;  // Hz
  Text<1> drive_letter;      // see `records::transmission`
  Text<20> model_code;
  Real motor_power = 0;      // kW; 0 = not known
  Real speed = 0;            // 1/s, for the belt drive check
  Real speeds[10] = {};      // out: rpm
  Int count = 0;             // out
  Int pulley_code = -1;      // out
  Real permitted_power = 0;  // out: kW
};

/// The shaft speeds that a drive can give the compressor, or whether a belt drive can carry the motor power.
/// The status is 0 or one of `speed_status`. A screw with a converter lists its synchronous speed.
Status find_drive_speeds(SpeedQuery& query);
constexpr auto QH1145 = find_drive_speeds;

}  // namespace models
