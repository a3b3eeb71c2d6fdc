#include "xmlio/job/request_stages.h"

#include <algorithm>
#include <vector>

#include "models/definition_check.h"
#include "records/job_request.h"
#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"
#include "records/unit_order_link.h"
#include "unit/compressors/compressor_store.h"
#include "unit/compressors/shaft_speeds.h"
#include "xmlio/job/compressor_elements.h"

namespace xmlio {
namespace {

using records::component_definitions;
using records::job_request;
using records::Stage;
using records::stage_data;

constexpr Int default_oil = 351;
constexpr Real default_oil_inlet = 50;      // °C
constexpr Int volume_ratio_is_given = 999;  // in place of a port number
constexpr Real usual_speed = 25;            // 1/s
constexpr Real most_compressors = 9;        // of a stage whose compressors differ

struct GivenElement {
  Int tag;
  Text<48> value;
};
std::vector<GivenElement> given;  // of the open compressor, until its stage is named

/// The work records start from what the stage holds; a job gives the superheat of the evaporator alone.
void load_stage(Stage stage) {
  auto& job = job_request;
  job.stage = stage_data.stage[stage];
  job.stage.suction_superheat -= job.stage.suction_line_superheat;
  job.compressor = component_definitions.compressor[stage];
  job.motor = records::exchanger_data.motor[stage];
  job.sound = records::exchanger_data.sound[stage];
  job.exchanger_record = records::exchanger_data.position.oil_cooler[stage];
  job.electrical = records::unit_results.electrical[stage];
  job.part_load = records::unit_results.part_load[stage];
  job.oil_cooler_side = stage_data.duty.oil_cooler[stage];
  job.duty = records::unit_equipment.economizer[stage];
}

/// What one compressor does not take over from another.
void forget_former_compressor() {
  auto& job = job_request;
  job.compressor.length_letter = "";
  job.stage.shaft_speed = 0;
  job.stage.fixed_volume_ratio = 0;
  job.stage.port_fixed = false;
  job.stage.port_number = 0;
  job.stage.oil_number = default_oil;
  job.compressor.oil_name = records::medium_name(default_oil);
  job.stage.oil_inlet_temperature = default_oil_inlet;
  job.stage.oil_flow = 0;
  job.stage.special_oil_data = false;
  job.motor.pole_number = 0;
  job.evaporating_given = job.condensing_given = job.motor_given = false;
}

void store_stage(Stage stage) {
  auto& job = job_request;
  stage_data.stage[stage] = job.stage;
  component_definitions.compressor[stage] = job.compressor;
  records::exchanger_data.motor[stage] = job.motor;
  job.stage_motor_given[stage] = job.motor_given;
  records::exchanger_data.sound[stage] = job.sound;
  records::exchanger_data.position.oil_cooler[stage] = job.exchanger_record;
  records::unit_results.electrical[stage] = job.electrical;
  records::unit_results.part_load[stage] = job.part_load;
  stage_data.duty.oil_cooler[stage] = job.oil_cooler_side;
  records::unit_equipment.oil_cooler[stage].number = job.oil_cooler_side.number;
  records::unit_equipment.economizer[stage] = job.duty;
  // A unit whose only compressor stands in the low stage is handled as that stage.
  const bool low_stage_alone = stage == Stage::low && component_definitions.compressor.high.family_code.blank();
  component_definitions.current_stage = low_stage_alone ? Stage::low : Stage::high;
}

/// A belt has the speed that the job gives. Otherwise the speed that fits the motor, else the one that the job gives,
/// else the usual one.
Real shaft_speed() {
  auto& job = job_request;
  if (job.motor.drive_letter == records::transmission::belt && job.stage.shaft_speed > 0) return job.stage.shaft_speed;
  unit::ShaftSpeeds speeds;
  if (job.stage.motor_defined &&
      unit::choose_shaft_speed(job.compressor, job.motor.line_frequency, job.motor.drive_letter, job.motor.rated_power,
                               job.motor.pole_number, speeds) == 0 &&
      speeds.rpm[0] >= 1) {
    return speeds.rpm[0] / 60;
  }
  return job.stage.shaft_speed > 0 ? job.stage.shaft_speed : usual_speed;
}

/// The low stage of a cascade need not take the high stage's refrigerant. The set-up of the unit holds it to its own.
bool is_accepted(Stage stage, base::TextSpan message) {
  if (models::check_compressor_definition(records::refrigerant_selection.designation, stage, message) == 0) return true;
  const records::UnitDefinitionHead& head = records::unit_definition.head;
  return stage == Stage::low && head.is_cascade() && records::has_compressor(Stage::high) &&
         models::check_compressor_definition(records::medium_name(head.low_stage_refrigerant_code), stage, message) ==
             0;
}

/// One more compressor of a stage whose compressors differ.
void count_compressor(Stage stage) {
  Real& count = component_definitions.repeat_count[stage];
  count = std::min(count + 1, most_compressors);
  records::unit_order_link.compressor_number = Int(count);
  unit::use_compressor_store(unit::StoreOperation::capture, "", stage);
}

/// Both stages of a compound compressor run on one shaft.
void set_up_compound_low_stage() {
  if (!component_definitions.compressor.high.is_compound()) return;
  const records::StageRecord& high = stage_data.stage.high;
  records::StageRecord& low = stage_data.stage.low;
  low.evaporating_temperature = high.evaporating_temperature;
  low.suction_superheat = high.suction_superheat;
  low.suction_line_superheat = high.suction_line_superheat;
  low.suction_line_loss = high.suction_line_loss;
  low.shaft_speed = high.shaft_speed;
}

}  // namespace

void open_compressor() {
  load_stage(job_request.current_stage);
  forget_former_compressor();
  job_request.stage_named = false;
  given.clear();
}

bool take_compressor_element(Int tag, ElementValue& value) {
  if (!decode_compressor_element(tag, value)) return false;
  if (is_open("compressor"_tag) && !job_request.stage_named) given.push_back({tag, value.text()});
  return true;
}

void name_stage(char letter) {
  auto& job = job_request;
  const Stage stage = letter == 'L' || letter == 'l' ? Stage::low : Stage::high;
  if (is_open("compressor"_tag) && job.stage_named) return;  // a compressor stands in one stage
  const bool changed = stage != job.current_stage;
  job.current_stage = stage;
  if (!is_open("compressor"_tag)) return;
  if (changed) {
    load_stage(stage);
    forget_former_compressor();
    for (const GivenElement& element : given) {
      ElementValue value(element.value);
      decode_compressor_element(element.tag, value);
    }
  }
  job.stage_named = true;
}

Status close_compressor(base::TextSpan message) {
  auto& job = job_request;
  const Stage stage = job.current_stage;
  if (component_definitions.repeat_count[stage] >= most_compressors) {
    message.assign("more than 9 compressors in a stage");
    return -1;
  }
  if (job.stage_seen[stage] && !component_definitions.repeat_switch[stage]) {
    // The stage still holds the compressor before this one: it becomes number 1.
    component_definitions.repeat_switch[stage] = true;
    count_compressor(stage);
  }
  job.stage_seen[stage] = true;
  // The gas can't get colder on its way than the evaporator left it.
  job.stage.suction_line_superheat = std::max(job.stage.suction_line_superheat, 0.0f);
  job.stage.suction_superheat += job.stage.suction_line_superheat;
  if (job.stage.port_number == volume_ratio_is_given && job.stage.fixed_volume_ratio > 0) {
    job.stage.port_fixed = true;
  } else if (job.stage.port_number > 0) {
    job.stage.fixed_volume_ratio = 0;
  }

  store_stage(stage);
  if (job.computation_mode == records::job_mode::unit_computation) {
    if (!is_accepted(stage, message)) return -1;
    job.compressor = component_definitions.compressor[stage];
  }
  stage_data.stage[stage].shaft_speed = shaft_speed();
  records::exchanger_data.motor[stage].pole_number = job.motor.pole_number;
  set_up_compound_low_stage();
  if (component_definitions.repeat_switch[stage]) count_compressor(stage);
  return 0;
}

}  // namespace xmlio
