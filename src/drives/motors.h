#pragma once
#include <span>
#include <vector>

#include "base/types.h"
#include "records/exchanger_data.h"
#include "records/stage.h"
#include "records/stage_data.h"
#include "records/unit_results.h"

// Drive motors of the compressor stages: standard powers, electrical data.

namespace drives {

/// Standard power lists.
enum class MotorTable : Int { reciprocating = 1, screw = 2, small_screw = 3, high_voltage = 4 };

/// What the motor and sound routines work on: a copy of the stage's records, with its list of standard motors.
struct MotorNoiseWork {
  records::Stage which = records::Stage::high;
  records::StageRecord stage;
  records::StageMotorRecord motor;
  records::ElectricalRecord electrical;
  Text<1> voltage_class;  // "L" up to 1000 V, "H" above
  Real power[100] = {};   // kW, ascending, 0 = end
  Int position = 0;       // of the stage's motor in `power`, from 1; 0 = not in the list
};
extern MotorNoiseWork MOTOR_NOISE_WORK;

/// The list that the motor of stage 0 (high) or 1 (low) is chosen from, by its compressor and supply voltage.
MotorTable stage_motor_table(records::Stage stage);

/// The standard powers in kW, ascending, from which the stage's motor is chosen.
std::vector<Real> stage_motor_powers(records::Stage stage);

/// A motor with which a variant of the screws with their own converter is built.
struct SmallScrewMotor {
  std::string_view size, variant;
  Int power;  // kW
  bool odd_ports_only = false;
};
extern const std::span<const SmallScrewMotor> small_screw_motors;

/// The poles of the motor that turns a shaft directly at `speed`, 1/s; 0 when none does.
Int direct_poles(Int line_frequency, Real speed);

/// Fills `powers` with the standard powers in kW, then zeros. Status 1 and zeros only: no such table, or `enclosure`
/// is neither 23 nor 55.
Status list_motor_powers(MotorTable table, Int enclosure, std::span<Real> powers);
constexpr auto QH0449 = list_motor_powers;

/// Fills `MOTOR_NOISE_WORK` for the stage and finds the place of `motor` in the list, from 1.
/// Status 1 and place 0: no standard motor of this power.
Status locate_motor(records::Stage stage, const records::StageMotorRecord& motor, Int& position);
constexpr auto QH0729 = locate_motor;

/// A motor as `find_motor_data` asks for it.
struct MotorQuery {
  Text<20> designation;  // the maker's name
  Real rated_power = 0;  // kW
  Int enclosure = 0;     // 23 or 55
  Int frequency = 0;     // Hz, other than 60 counts as 50
  Int poles = 0;
  char start_letter = ' ';  // "R" driven by a frequency converter
  Int supply_voltage = 0;   // V, 0 counts as 400
};

/// Operation 2 finds the frame size (blank when the maker has none) and sets rated current and weight of `result`;
/// other operations do nothing.
Status find_motor_data(Int operation, const MotorQuery& query, Text<8>& frame_code, records::MotorResult& result);
constexpr auto QH0070 = find_motor_data;

/// Sets efficiency, power factor and line power of `result` for one motor that delivers `shaft_power` kW.
/// `result.efficiency` enters with the rated efficiency in %, 0 = not known. Status 1: approximate (converter drive or
/// load outside 25 to 125 %), or no power, then all three are 0.
Status find_line_power(Real shaft_power, const records::StageMotorRecord& motor, records::MotorResult& result);
constexpr auto QH1040 = find_line_power;

/// "Y" when the motor fits the compressor without an adapter, else "N".
void check_motor_flange(const Text<8>& frame_code, Text<1>& flange_flag);
constexpr auto QH0459 = check_motor_flange;

}  // namespace drives
