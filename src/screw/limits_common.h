#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage_data.h"

// Operating limits of screw compressors. All checks share one contract: they judge an operating point, raise a message
// in the current slot for each limit that it breaks, and most of them draw the envelope into
// `records::operating_limits.work`.

namespace screw {

/// How the compressor stands in its unit. Only oil that is cooled by injected liquid narrows the limits.
enum class Arrangement : Int { single_stage_injection = 1, two_stage_injection = 2, cooled_outside = 3 };

/// What a limit check has to know of a rated stage.
struct OperatingPoint {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter, drive_letter;
  Text<20> model_code;
  Int type_code = 0;
  Int medium = 0;
  bool low_stage = false;
  Arrangement arrangement = Arrangement::cooled_outside;
  Int economizer_mode = 0;
  Int port_number = 0;
  Real volume_ratio = 0;
  Int oil_cooling_mode = 0;       // 2 water, 3 refrigerant
  Int oil_cooler_selection = 0;   // 0 none
  Int reference_refrigerant = 0;  // medium code of the refrigerant whose curves rate the compressor; 0 its own
  Real maximum_speed = 0;         // 1/s, of a variable-speed drive
  Real te = 0, tc = 0;            // °C, saturation temperatures at the flanges
  Real suction_temperature = 0;   // °C, gas
  Real suction_pressure = 0, discharge_pressure = 0;  // Pa
  Real discharge_temperature = 0;                     // °C
  Real shaft_power = 0;                               // kW per compressor
  Real speed = 0;                                     // 1/s
  Real load = 100;                                    // %
};

/// The operating point of a rated stage, for the refrigerant of `records::refrigerant_selection`.
OperatingPoint operating_point(const records::CompressorDefinition& compressor, const records::StageRecord& stage,
                               const records::StageCycleRecord& cycle, Arrangement arrangement, bool low_stage);

/// The first limits that the point breaks; codes 0 when it lies inside.
struct LimitFindings {
  Int envelope_code = 0;
  Int speed_code = 0;
  Real limit_value = 0;        // behind the envelope code
  Real limit_tc = 0;           // °C, behind envelope code 15
  Real speed_limit_value = 0;  // behind the speed code
};

/// Judges the point by the check that its type, model and refrigerant need. A type without limits gets warning 18.
LimitFindings check_limits(const OperatingPoint& point);

}  // namespace screw
