/*
 * Fits a stage's compressor with a drive motor: it tidies the motor's input, derives the power the
 * shaft needs, takes or checks a listed size, fetches the electrical data and adds the stage's
 * line power to the plant's. All of it works in place on the global records, so input that was
 * corrected stays corrected there. The compressor has to be computed first, since its power and
 * speed are read from the stage record.
 */
#include "unit/equipment/drive_motor.h"

#include <algorithm>
#include <cmath>

#include "drives/motors.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/messages.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/stored_compressors.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/compressors/parallel_compressors.h"

namespace unit {

namespace {

using records::DriveClass;
using records::Stage;
namespace message = records::message;

constexpr Real not_available = -999;

// The test is negated so that a NaN, for which both comparisons are false, is replaced too.
template <class Number>
void replace_outside(Number& value, Number lowest, Number highest, Number replacement) {
  if (!(value >= lowest && value <= highest)) value = replacement;
}

// Holds references into the records of one stage and lives for one call. Status 0 means done or
// nothing to do, 1 that no motor was found, 2 that there is none to keep.
class DriveMotor {
 public:
  explicit DriveMotor(Stage stage)
      : stage_(stage),
        record_(records::stage_data.stage[stage]),
        compressor_(records::component_definitions.compressor[stage]),
        motor_(records::exchanger_data.motor[stage]),
        supply_(records::unit_results.electrical[stage]),
        result_(records::unit_results.motor_result[stage]),
        messages_{records::stage_slot(stage)} {}

  Status choose() {
    // Comes before the early returns, so that a stage which no longer runs doesn't go on showing
    // messages about its motor.
    clear_messages();
    const bool runs = record_.load > 1;
    if (!runs) return 0;
    if (compressor_.family_code.blank()) supply_.keep_motor = false;
    if (compressor_.family_code.blank() || compressor_.is_multiple()) return 0;

    result_ = {};
    settle_input();
    // Leaves before the line power is added, so the plant's sum stays as it was.
    if (supply_.keep_motor && (!record_.motor_defined || motor_.designation.blank())) {
      messages_.raise(message::stage::no_motor_to_keep);
      return 2;
    }
    messages_.raise_if(!record_.motor_defined, message::stage::no_motor_defined);
    // An undefined motor skips the search for a size but still goes through complete(), which
    // marks its efficiency as unknown.
    const bool found = !record_.motor_defined || find_rated_power();
    if (found) complete();
    add_line_power();
    return found ? 0 : 1;
  }

 private:
  void clear_messages() const {
    messages_.clear(
        {message::stage::no_motor_found, message::stage::kept_motor_too_small, message::stage::no_motor_to_keep});
    messages_.clear({message::stage::motor_enlarged, message::stage::no_motor_defined,
                     message::stage::motor_larger_than_needed, message::stage::motor_enlarged_for_torque,
                     message::stage::motor_efficiency_approximate, message::stage::motor_needs_adapter});
  }

  bool has_converter() const { return compressor_.has_converter(); }
  bool is_screw() const { return compressor_.is_screw(); }
  bool has_own_motor() const { return has_converter() && compressor_.drive_class == DriveClass::own_motor; }

  void settle_input() {
    std::ranges::replace(motor_.designation.bytes, '\0', ' ');
    std::ranges::replace(motor_.frame_code.bytes, '\0', ' ');
    // Makers list open (IP23) and closed motors (IP55).
    replace_outside(motor_.protection_class, 23, 55, 23);
    // Leaves just the two classes: 44 becomes 55, while 60 was already out of range and became 23.
    if (motor_.protection_class > 23) motor_.protection_class = 55;
    replace_outside(motor_.line_frequency, 50, 60, 50);
    // Has to precede the range check below, which would turn the 0 into 4 poles before the shaft
    // speed had been asked.
    if (motor_.pole_number == 0 && motor_.drive_letter != records::transmission::belt && !has_converter()) {
      motor_.pole_number = drives::direct_poles(motor_.line_frequency, record_.shaft_speed);
    }
    replace_outside(motor_.pole_number, 2, 8, 4);
    // A rated power of 0 lets find_rated_power() pick a size from the list, unless the motor is to
    // be kept.
    replace_outside(motor_.rated_power, 0.01f, 1e6f, 0.0f);
    replace_outside(motor_.speed_value, 0.01f, 1e5f, 0.0f);
    if (!has_converter()) return;
    const bool own_motor = is_screw() && has_own_motor();
    const bool follows_speed = is_screw() && compressor_.drive_class == DriveClass::converter_only;
    supply_.voltage = own_motor ? 460 : 400;
    // Set after the range check on the frequency, which would turn 100 or a shaft speed back into
    // 50.
    motor_.line_frequency = own_motor ? 60 : follows_speed ? Int(std::lround(record_.shaft_speed)) : 100;
  }

  /// The motor must drive the machine while it runs, however seldom that is.
  Real power_of_one() const { return running_power(record_, cycle_); }

  /// Settles the rated power. False when there is none.
  bool find_rated_power() {
    if (!(record_.number_of_compressors > 0)) return false;
    double power = power_of_one();
    if (has_converter() && is_screw()) {
      if (!(record_.shaft_speed > 0) || !(record_.maximum_speed > 0)) return false;
      // With 100 kW at a speed of 3000 and a maximum of 4500, the motor is sized for 150 kW.
      power *=
          double(record_.maximum_speed) / record_.shaft_speed;  // torque counts, and the motor gives it at any speed
    }
    // The margin is in percent of the power. At 100 kW and a margin of 10, a motor of 105 kW
    // leaves 5 kW where 10 are asked for, so one of at least 110 kW is sought.
    const double reserve = power * motor_.margin / 100;
    if (motor_.rated_power - power < reserve) {
      if (!supply_.keep_motor) return enlarge(power + reserve);
      messages_.raise(message::stage::kept_motor_too_small);
      return true;
    }
    // At part load the motor of the full load is right.
    return records::is_part_load(record_.load) || check_size(power + reserve);
  }

  // Takes the first size that fits, which is the smallest as long as the list ascends;
  // check_size() counts on that order too. Nothing is changed in the rated power when even the
  // last size is too small.
  bool enlarge(double required) {
    const auto powers = drives::stage_motor_powers(stage_);
    const auto fitting = std::ranges::find_if(powers, [required](Real power) { return power >= required; });
    if (fitting == powers.end()) return refuse();
    motor_.rated_power = *fitting;
    messages_.raise(has_converter() ? message::stage::motor_enlarged_for_torque : message::stage::motor_enlarged);
    return true;
  }

  /// Only standard motors pass.
  bool check_size(double required) {
    const auto powers = drives::stage_motor_powers(stage_);
    if (powers.empty()) return refuse();
    // A rating above the list is cut to its largest size, which must then still cover the required
    // power.
    motor_.rated_power = std::min(motor_.rated_power, powers.back());
    const auto own =
        std::ranges::find_if(powers, [this](Real power) { return std::abs(power - motor_.rated_power) <= 0.1f; });
    if (own == powers.end() || *own < required) return refuse();
    // The next smaller size would do as well: 132 kW is reported when 105 are required and 110 is
    // listed below it. The first size has no neighbour to look at.
    messages_.raise_if(own != powers.begin() && own[-1] >= required, message::stage::motor_larger_than_needed);
    return true;
  }

  // Clears what would describe a motor, and answers false so that callers can return it directly.
  bool refuse() {
    messages_.raise(message::stage::no_motor_found);
    motor_.frame_code = "";
    motor_.protection_class = 0;
    return false;
  }

  /// Electrical data of the motor that was found.
  void complete() {
    motor_.set_for_converter(has_converter());
    const char start_letter = has_converter() ? records::drive::converter[0] : motor_.drive_letter[0];
    drives::find_motor_data(2,
                            {motor_.designation, motor_.rated_power, motor_.protection_class, motor_.line_frequency,
                             motor_.pole_number, start_letter, supply_.voltage},
                            motor_.frame_code, result_);
    // Follows the search for motor data, which is handed both the frame code and the result and
    // could fill them again.
    if (has_own_motor()) {
      motor_.frame_code = "";
      result_.weight = 0;
    }
    if (!record_.motor_defined) {
      motor_.flange_flag = "N";
      result_.efficiency = result_.power_factor = -1;
      return;
    }
    Int position;
    drives::locate_motor(stage_, motor_, position);  // the sound levels need its copy of the stage
    result_.efficiency = supply_.efficiency_value;
    const Status status = drives::find_line_power(power_of_one(), motor_, result_);
    // Replaces the line power just found for one running compressor by that of the whole stage.
    // The status above still tells whether the efficiency is approximate.
    result_.line_power = line_power_of_all();
    messages_.raise_if(status != 0, message::stage::motor_efficiency_approximate);
    drives::check_motor_flange(motor_.frame_code, motor_.flange_flag);
    messages_.raise_if(!motor_.has_flange(), message::stage::motor_needs_adapter);
  }

  /// kW from the mains. Equal compressors that share a load are equipped as the busiest, but each takes what it needs.
  Real line_power_of_all() const {
    if (!shares_load(stage_)) return line_power_of(record_, cycle_);
    Real sum = 0;
    for (int i = 0; i < int(record_.number_of_compressors); ++i) {
      const auto& one = records::stored_compressors[stage_][i];
      sum += line_power_of(one.stage, one.cycle);
    }
    return sum;
  }

  // The motor is rated at the power it gives while running, and the result is scaled to the
  // stage's shaft power. If it draws 106 kW at 100 kW running, a shaft power of 50 kW counts as 53
  // kW. A compressor without shaft power adds nothing.
  Real line_power_of(const records::StageRecord& stage, const records::StageCycleRecord& cycle) const {
    if (!(stage.shaft_power > 0)) return 0;
    const Real running = running_power(stage, cycle);
    records::MotorResult motor{.efficiency = supply_.efficiency_value};
    drives::find_line_power(running, motor_, motor);
    return motor.line_power * stage.shaft_power / running;
  }

  /// One motor without a line power leaves the unit's unknown.
  void add_line_power() const {
    auto& plant = records::unit_results.plant;
    if (!(result_.line_power > 1.01f)) {
      plant.line_power = not_available;
    } else if (plant.line_power >= 0) {
      // Once the sum is negative it stays so, whatever later stages add, and the ratio below
      // becomes 0. Otherwise 300 kW of cooling on 100 kW from the mains gives 3.
      plant.line_power += result_.line_power;
    }
    plant.line_power_ratio = plant.line_power > 1 ? plant.cooling_capacity / plant.line_power : 0.0f;
  }

  // Must be declared before cycle_, whose initializer reads it: members are initialized in the
  // order of their declaration.
  const Stage stage_;
  const records::StageRecord& record_;
  const records::StageCycleRecord& cycle_ = records::stage_data.cycle[stage_];
  const records::CompressorDefinition& compressor_;
  records::StageMotorRecord& motor_;
  records::ElectricalRecord& supply_;
  records::MotorResult& result_;
  const records::Messages messages_;
};

}  // namespace

void choose_drive_motor(Stage stage, Int, Status& status) {
  status = DriveMotor(stage).choose();
}

}  // namespace unit
