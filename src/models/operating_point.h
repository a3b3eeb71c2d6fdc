#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/stage.h"
#include "records/stage_data.h"

namespace models {

/// How a screw compressor stands in its unit. Only oil that is cooled by injected liquid narrows the limits.
enum class Arrangement : Int { single_stage_injection = 1, two_stage_injection = 2, cooled_outside = 3 };

/// What a limit check has to know of a rated stage.
struct OperatingPoint {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter, drive_letter;
  Text<20> model_code;
  Int type_code = 0;
  Int medium = 0;
  records::Stage which = records::Stage::high;

  Real te = 0, tc = 0;                                // °C, saturation temperatures at the flanges
  Real condensing_temperature = 0;                    // °C, behind the discharge line
  Real suction_temperature = 0;                       // °C, gas
  Real suction_superheat = 0;                         // K
  Real suction_pressure = 0, discharge_pressure = 0;  // Pa
  Real discharge_temperature = 0, discharge_temperature_min_load = 0;
  Real load = 100;       // %
  Real speed = 0;        // 1/s
  Real shaft_power = 0;  // kW per compressor

  // Screw compressors
  Arrangement arrangement = Arrangement::cooled_outside;
  Int economizer_mode = records::economizer::none;
  Int port_number = 0;
  Real volume_ratio = 0;
  Int oil_cooling_mode = 0;                             // see `records::oil_cooling`
  Int oil_cooler_selection = records::selection::none;  // see `records::selection`
  Int reference_refrigerant = 0;  // medium code of the refrigerant whose curves rate the compressor; 0 its own
  Real maximum_speed = 0;         // 1/s, of a variable-speed drive

  // Reciprocating compressors
  Text<1> transmission = records::transmission::direct;
  Int mains_frequency = 50;  // Hz
};

/// The operating point of a rated stage, for the refrigerant of `records::refrigerant_selection`.
OperatingPoint operating_point(const records::CompressorDefinition& compressor, const records::StageRecord& stage,
                               const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor,
                               Arrangement arrangement, records::Stage which);

}  // namespace models
