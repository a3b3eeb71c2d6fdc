/*
 * Compares the motors of both stages with the running power of their compressors and picks a
 * larger standard motor where that is allowed. The stages are checked one after the other by an
 * object that works directly on the shared plant records, so a new rated power or frame size lands
 * there at once. Within a stage the inputs are brought into range first, and the frame size is
 * found last because it depends on the rated power that the check may have changed.
 */
#include "batch/motor_check.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/text.h"
#include "batch/ranges.h"
#include "drives/motor_frames.h"
#include "drives/motors.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/messages.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_rating.h"

namespace batch {

namespace {

namespace message = records::message::stage;
using records::Stage;

class MotorCheck {
 public:
  explicit MotorCheck(Stage stage) : which_(stage) {}

  Status run() {
    // These are the messages that this check can raise; without clearing, findings of an earlier
    // run would stay.
    messages_.clear({message::no_motor_found, message::kept_motor_too_small, message::no_motor_to_keep,
                     message::motor_enlarged, message::no_motor_defined, message::motor_larger_than_needed});
    settle_input();
    // A stage without compressor, or with a multiple one, skips the power check but still gets its
    // frame size.
    if (records::has_compressor(which_) && !compressor_.is_multiple()) {
      if (const Status status = check(); status != 0) return status;
    }
    motor_.frame_code = drives::motor_frame_size(compressor_.drive_letter[0], motor_.designation, motor_.line_frequency,
                                                 motor_.pole_number, motor_.protection_class, motor_.rated_power);
    return 0;
  }

 private:
  void settle_input() {
    base::copy_printable(motor_.designation.padded(), motor_.designation);
    base::copy_printable(motor_.frame_code.padded(), motor_.frame_code);
    keep_within(motor_.protection_class, {23, 55, 23});
    keep_within(motor_.line_frequency, {50, 60, 50});
    keep_within(motor_.pole_number, {2, 8, 4});
    // A rated power out of range becomes 0, which then counts as too small for a positive demand.
    keep_within(motor_.rated_power, {0.01f, 1e6f, 0});
    keep_within(motor_.speed_value, {0.01f, 1e5f, 0});
  }

  Status check() {
    if (!stage_.motor_defined) {
      if (keep_motor_) return refuse_to_keep();
      messages_.raise(message::no_motor_defined);
      return 0;
    }
    // Written as a negation so that a value that is not a number is refused as well.
    if (!(stage_.number_of_compressors > 0)) return motor_status::no_motor;
    if (keep_motor_ && motor_.designation.blank()) return refuse_to_keep();
    double power = unit::running_power(stage_, records::stage_data.cycle[which_]);
    if (compressor_.is_screw() && compressor_.has_converter()) {
      if (!(stage_.maximum_speed > 0 && stage_.shaft_speed > 0)) return motor_status::no_motor;
      // The motor must hold the running torque up to the maximum speed: 200 kW at a speed of 40
      // with a maximum of 50 ask for 250 kW.
      power *= double(stage_.maximum_speed) / stage_.shaft_speed;  // the torque counts
    }
    // The margin is in percent: 100 kW with a margin of 10 require 110 kW.
    const Real required = Real(power + power * motor_.margin / 100);
    if (motor_.rated_power >= required) {
      messages_.raise_if(smaller_one_does(required), message::motor_larger_than_needed);
      return 0;
    }
    if (!keep_motor_) return enlarge(required);
    messages_.raise(message::kept_motor_too_small);
    return 0;
  }

  Status refuse_to_keep() const {
    messages_.raise(message::no_motor_to_keep);
    return motor_status::nothing_to_keep;
  }

  /// In kW, ascending. There are none for an enclosure or a frequency between the listed ones.
  std::vector<Real> standard_powers() const {
    if (motor_.line_frequency != 50 && motor_.line_frequency != 60) return {};
    std::vector<Real> powers(50);
    const auto table = compressor_.is_screw() ? drives::MotorTable::screw : drives::MotorTable::reciprocating;
    drives::list_motor_powers(table, motor_.protection_class, powers);
    // Unused places of the 50 hold 0. Left at the end, they would break the ascending order that
    // the search in enlarge() relies on.
    std::erase(powers, 0.0f);
    return powers;
  }

  bool smaller_one_does(Real required) const {
    const auto powers = standard_powers();
    // With standard powers of 90 and 110 and a motor of 110, a demand of 85 fits the 90, and one
    // of 95 doesn't. The smallest motor has none below it, so the loop starts at 1.
    for (std::size_t i = 1; i < powers.size(); ++i) {
      if (std::abs(powers[i] - motor_.rated_power) <= 0.1f) return required <= powers[i - 1];
    }
    return false;
  }

  Status enlarge(Real required) {
    const auto powers = standard_powers();
    // The first standard power not below the demand: 95 gives 110 from the list 90, 110. An empty
    // list ends as no motor found.
    const auto fitting = std::ranges::lower_bound(powers, required);
    if (fitting == powers.end()) {
      messages_.raise(message::no_motor_found);
      motor_.frame_code = "";
      motor_.protection_class = 0;
      return motor_status::no_motor;
    }
    motor_.rated_power = *fitting;
    messages_.raise(message::motor_enlarged);
    return 0;
  }

  // Must stay the first member, since the references below are initialized with it.
  const Stage which_;
  const records::StageRecord& stage_ = records::stage_data.stage[which_];
  const records::CompressorDefinition& compressor_ = records::component_definitions.compressor[which_];
  records::StageMotorRecord& motor_ = records::exchanger_data.motor[which_];
  const bool keep_motor_ = records::unit_results.electrical[which_].keep_motor;
  const records::Messages messages_{records::stage_slot(which_)};
};

}  // namespace

Status check_motors() {
  Status worst = 0;
  for (const Stage stage : records::both_stages) {
    worst = std::max(worst, MotorCheck(stage).run());
    // No motor for the high stage still lets the low stage be checked.
    if (worst == motor_status::nothing_to_keep) break;
  }
  return worst;
}

}  // namespace batch
