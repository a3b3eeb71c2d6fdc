#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/stage_data.h"

// Operating limits of reciprocating compressors. All checks share one contract: they judge an operating point, raise a
// warning or note in the current message slot for each limit that it breaks, and draw the envelope into
// `records::operating_limits.work`.

namespace piston {

/// What a limit check has to know of a rated stage.
struct OperatingPoint {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter, drive_letter;
  Text<20> model_code;
  Int type_code = 0;
  Int medium = 0;
  bool low_stage = false;
  Real te = 0, tc = 0;                                // °C, saturation temperatures at the compressor
  Real condensing_temperature = 0;                    // °C, in front of the discharge line loss
  Real suction_pressure = 0, discharge_pressure = 0;  // Pa
  Real suction_temperature = 0;                       // °C, gas
  Real suction_superheat = 0;                         // K
  Real discharge_temperature = 0, discharge_temperature_min_load = 0;
  Real load = 100;             // %
  Real speed = 0;              // 1/s
  Real shaft_power = 0;        // kW per compressor
  Text<1> transmission = "D";  // "B" belt
  Int mains_frequency = 50;    // Hz
};

/// The operating point of a rated stage, for the refrigerant of `records::refrigerant_selection`.
OperatingPoint operating_point(const records::CompressorDefinition& compressor, const records::StageRecord& stage,
                               const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor,
                               bool low_stage);

/// Limit statuses. The last violation counts; the messages name all of them.
namespace limit {
constexpr Int none = 0;
constexpr Int unknown_compressor = 1;
constexpr Int unknown_refrigerant = 4;  // or a limit that can't be computed
constexpr Int not_offered = 5;          // no such compressor for this refrigerant
constexpr Int te_above = 6, te_below = 7;
constexpr Int suction_too_cold = 8;
constexpr Int discharge_too_hot = 9;
constexpr Int ratio_below = 10, ratio_above = 13;
constexpr Int outside_line = 15;
constexpr Int tc_above = 16, tc_below = 17;
constexpr Int difference_above = 18;
constexpr Int second_region = 75, extra_cooling = 76, hot_at_minimum_load = 77;  // notes
}  // namespace limit

/// Speed statuses.
namespace speed_limit {
constexpr Int none = 0;
constexpr Int above_conditional = 11, below = 12, above = 14;
constexpr Int resonance = 25;
constexpr Int belt_power = 54, belt_not_checked = 55, belt_not_allowed = 56;
constexpr Int restricted_region = 75;
constexpr Int low_load = 85;
}  // namespace speed_limit

struct LimitFindings {
  Int limit_status = limit::none;
  Int speed_status = speed_limit::none;
  Real pressure_ratio = 0;  // of some checks only
  Int head_cooling = 0;     // 0 not defined, 1 air, 2 water, 3 thermo pump or water
  Int oil_cooling = 0;      // 0 not defined, 1 none, 2 included, 3 refrigerant or water, 4 water, 5 below 50 % load
  Real limit_value_1 = 0;   // the limits behind the last message: °C, or bar
  Real limit_value_2 = 0;
  Real speed_limit_value = 0;  // rpm; kW or °C behind some notes
  Int region = 0;              // of the envelope
  Int belt_number = -1;        // pulley code of a belt drive
  Text<10> designation;        // BITZ: the name that goes with the motor
  bool failed = false;         // the check itself
};

/// Judges the point by the check that its compressor and refrigerant need.
LimitFindings check_limits(const OperatingPoint& point);

/// Writes what the answer shows of the findings into the stage record.
void store_findings(const LimitFindings& findings, records::StageRecord& stage);

/// The DWU family.
LimitFindings QH0864(const OperatingPoint& point);
constexpr auto check_dwu_limits = QH0864;

/// Hydrocarbon mixtures (media 30 to 59 and 72) in VLN, TVLN, KRD and TKRD.
LimitFindings QH0479(const OperatingPoint& point);
constexpr auto check_lpg_limits = QH0479;

}  // namespace piston
