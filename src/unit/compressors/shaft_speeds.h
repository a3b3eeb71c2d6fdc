#pragma once
#include "base/types.h"
#include "records/component_definitions.h"

namespace unit {

/// Shaft speeds that a drive can give a compressor, in whole revolutions per minute. The first one is the stage's.
struct ShaftSpeeds {
  Real rpm[10] = {};
  Int count = 0;
};

/// Lists the speeds of a compressor on this drive ("D" direct, "B" belt; mains frequency in Hz, motor power in kW). On
/// a direct drive the one that fits the motor stands alone, and `pole_number` is raised to 4 for a slow compressor;
/// else the fastest comes first. Without a pole number (0) any motor fits. Status 1: no such compressor on this drive,
/// 2: no speed; `speeds` is empty then and the stage keeps its own.
Status choose_shaft_speed(const records::CompressorDefinition& definition, Int frequency, Text<1> drive_letter,
                          Real motor_power, Int& pole_number, ShaftSpeeds& speeds);
constexpr auto QH1579 = choose_shaft_speed;

}  // namespace unit
