/*
 * Takes the elements of a job one at a time and puts each value where its tag belongs. Plain
 * fields are served by tables of tag and member; switches handle those that need a conversion, a
 * limit or a second place. Most values go to job_request, some are mirrored in unit_order_link,
 * and interstage data go to the unit's definition. The result true means that the tag is known,
 * not that its value could be read: ElementValue remembers that.
 */
#include "xmlio/job/compressor_elements.h"

#include "base/text.h"
#include "elements/tag_dictionary.h"
#include "records/exchanger_data.h"
#include "records/job_request.h"
#include "records/medium_names.h"
#include "records/unit_definition.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"

namespace xmlio {
namespace {

namespace oil_cooling = records::oil_cooling;
namespace transmission = records::transmission;
using records::job_request;
using records::SinglePhaseDuty;
using records::StageMotorRecord;
using records::StageRecord;
using records::StageSoundRecord;

// A plain number needs no more than a row here. An unreadable text leaves the field as it was.
constexpr ElementField<StageRecord, Real> stage_reals[] = {
    {"suction_line_loss"_tag, &StageRecord::suction_line_loss},
    {"discharge_line_loss"_tag, &StageRecord::discharge_line_loss},
    {"suction_line_superheat"_tag, &StageRecord::suction_line_superheat},
    {"economizer_approach"_tag, &StageRecord::economizer_approach},
    {"economizer_to_port_loss"_tag, &StageRecord::economizer_port_loss},
    {"screw_fixed_vi"_tag, &StageRecord::fixed_volume_ratio},
    {"side_load_capacity"_tag, &StageRecord::side_load_capacity},
    {"side_load_temperature"_tag, &StageRecord::side_load_temperature},
    {"side_load_suction_superheat"_tag, &StageRecord::side_load_superheat},
    {"side_load_liquid_subcooling"_tag, &StageRecord::side_load_subcooling},
    {"side_load_suction_line_loss"_tag, &StageRecord::side_load_line_loss},
    {"external_interstage_load"_tag, &StageRecord::external_interstage_load},
    {"equalization_temperature"_tag, &StageRecord::equalization_temperature},
    {"oil_separator_number"_tag, &StageRecord::oil_separator_number},
};
// Separate from the reals because a table holds members of one record and one number type.
constexpr ElementField<StageRecord, Int> stage_integers[] = {
    {"economizer_mode"_tag, &StageRecord::economizer_mode},
    {"economizer_select"_tag, &StageRecord::economizer_selection},
    {"oil_cooler_select"_tag, &StageRecord::oil_cooler_selection},
    {"screw_fixed_port_number"_tag, &StageRecord::port_number},
    {"equalization_type"_tag, &StageRecord::equalization_type},
    {"oil_separator_select"_tag, &StageRecord::oil_separator_selection},
};
constexpr ElementField<StageMotorRecord, Int> motor_integers[] = {
    {"motor_protection_class"_tag, &StageMotorRecord::protection_class},
    {"motor_pole_number"_tag, &StageMotorRecord::pole_number},
    {"motor_start_mode"_tag, &StageMotorRecord::start_mode},
    {"motor_number"_tag, &StageMotorRecord::motor_number},
};
constexpr ElementField<StageSoundRecord, Real> sound_reals[] = {
    {"sound_box_length"_tag, &StageSoundRecord::box_length},
    {"sound_box_width"_tag, &StageSoundRecord::box_width},
    {"sound_box_height"_tag, &StageSoundRecord::box_height},
};
// The first two tags share one field: the coolant's inlet temperature and the condensing
// temperature take the same place, and the later element in the job wins.
constexpr SideField<SinglePhaseDuty, Real> coolant_reals[] = {
    {"oil_c_sec_side_inlet_temperature"_tag, &SinglePhaseDuty::inlet_temperature},
    {"oil_c_sec_side_cond_temp"_tag, &SinglePhaseDuty::inlet_temperature},
    {"oil_c_sec_side_outlet_temperature"_tag, &SinglePhaseDuty::outlet_temperature},
    {"oil_c_sec_side_flow"_tag, &SinglePhaseDuty::flow},
    {"oil_c_sec_side_fouling"_tag, &SinglePhaseDuty::fouling},
};
constexpr int coolant_side = 1;  // the oil is on side 0

/// Condensing stays above evaporating: the value that came first holds.
constexpr Real least_lift = 10;  // K

// Case and padding don't matter: "true" and "True" both count. Any other text is false and isn't
// marked as unreadable.
bool is_true(const ElementValue& value) {
  return base::upper_case(without_padding(value.text())) == "TRUE";
}

constexpr Real most_compressors = 999;  // of one stage

/// "Belt" and "direct" come as 2 and 1 or as letters.
void decode_drive_mode(const ElementValue& value) {
  const auto number = base::read_free_value<Int>(value.text());
  auto& request = records::unit_order_link.compressor_request;
  Text<1>& letter = job_request.motor.drive_letter;
  // letter refers to the record itself, so this line stores it. "2" gives the belt letter; a text
  // that is no number gives its first character. The code below is derived from the new letter, so
  // it must come second: a letter other than belt counts as direct.
  letter = number ? (*number == request.belt_drive ? transmission::belt : transmission::direct) : value.start(1);
  request.drive_code = number ? *number : letter == transmission::belt ? request.belt_drive : request.direct_drive;
}

/// What several kinds of component have; here it belongs to the open compressor.
bool decode_common_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  StageRecord& stage = job.stage;
  switch (tag) {
    case "name"_tag:
      value.read(job.compressor.family_code);
      return true;
    case "type"_tag:
      value.read(job.compressor.model_number);
      return true;
    case "number"_tag:
      // A number above 999 is marked as unreadable and the old one stays. Less than 0.05, such as
      // 0 or -3, becomes 1 before the whole-number copy for the order is made.
      value.read_up_to(most_compressors, stage.number_of_compressors);
      if (stage.number_of_compressors < 0.05f) stage.number_of_compressors = 1;
      records::unit_order_link.compressors_per_unit[job.current_stage] = Int(stage.number_of_compressors);
      return true;
    case "evaporating_temperature"_tag:
      value.read(stage.evaporating_temperature);
      job.evaporating_given = true;
      // Condensing 35 first, then evaporating 40: evaporating becomes 35 - 10 = 25. Equal
      // temperatures are moved too. Without condensing_given the test would compare with a value
      // that this job hasn't set.
      if (job.condensing_given && stage.evaporating_temperature >= stage.condensing_temperature) {
        stage.evaporating_temperature = stage.condensing_temperature - least_lift;
      }
      return true;
    case "condensing_temperature"_tag:
      value.read(stage.condensing_temperature);
      job.condensing_given = true;
      // The mirror case: evaporating -10 first, then condensing -15 gives -10 + 10 = 0.
      if (job.evaporating_given && stage.condensing_temperature <= stage.evaporating_temperature) {
        stage.condensing_temperature = stage.evaporating_temperature + least_lift;
      }
      return true;
    case "evaporator_superheat"_tag:
      value.read(stage.suction_superheat);
      return true;
    case "condenser_subcooling"_tag:
      value.read(stage.liquid_subcooling);
      return true;
    default:
      return false;
  }
}

bool decode_drive_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  switch (tag) {
    case "length"_tag:
      value.read(job.compressor.length_letter);
      return true;
    case "drive"_tag:
      value.read(job.compressor.drive_letter);
      return true;
    case "load"_tag:
      value.read(job.stage.load);
      // Copied from the stage, not read twice, so both loads stay equal even if the text is
      // unreadable.
      job.part_load.load = job.stage.load;
      return true;
    case "line_cycle"_tag: {
      value.read(job.motor.line_frequency);
      auto& request = records::unit_order_link.compressor_request;
      // The motor keeps the hertz as given; the request gets a code, where anything but 60 counts
      // as 50 Hz.
      request.frequency_code = job.motor.line_frequency == 60 ? request.at_60_hz : request.at_50_hz;
      return true;
    }
    case "drive_mode"_tag:
      decode_drive_mode(value);
      return true;
    case "speed"_tag:
      value.read(job.stage.shaft_speed);
      // The stage keeps revolutions per second. 2950 becomes 49.17, while 50 stays as it is, and
      // so does 500 exactly.
      if (job.stage.shaft_speed > 500) job.stage.shaft_speed /= 60;  // given in revolutions per minute
      return true;
    case "motor_defined"_tag:
      // An unreadable text gives 0 here and so means not defined, unlike the fields that keep
      // their old value.
      job.stage.motor_defined = value.integer() == 1;
      return true;
    case "motor_capacity"_tag:
      value.read(job.motor.rated_power);
      // A power of 0 or less counts as not given.
      job.motor_given = job.motor.rated_power > 0;
      return true;
    case "motor_margin"_tag:
      value.read(job.motor.margin);
      return true;
    case "motor_designation"_tag:
      value.read(job.motor.designation);
      return true;
    case "motor_voltage"_tag:
      value.read(job.electrical.voltage);
      return true;
    case "sound_computation_mode"_tag:
      value.read(job.sound.computation_mode);
      return true;
    case "sound_enclosure"_tag:
      // "True" is what this system's own files hold.
      job.sound.enclosure = value.text() == "TRUE" || value.text() == "True";
      return true;
    default:
      return false;
  }
}

bool decode_oil_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  StageRecord& stage = job.stage;
  switch (tag) {
    case "oil_cooling_mode"_tag:
      value.read(stage.oil_cooling_mode);
      // The modes from injection to refrigerant are valid, both ends included; a number outside
      // them becomes refrigerant.
      if (stage.oil_cooling_mode < oil_cooling::injection || stage.oil_cooling_mode > oil_cooling::refrigerant)
        stage.oil_cooling_mode = oil_cooling::refrigerant;
      return true;
    case "oil_number"_tag:
      value.read(stage.oil_number);
      // Looked up from the stored number, so that name and number match even when the text was
      // unreadable.
      job.compressor.oil_name = records::medium_name(stage.oil_number);
      return true;
    case "oil_inlet_temperature"_tag:
      // Exactly 50 clears the mark, any other temperature such as 45 sets it.
      value.read(stage.oil_inlet_temperature);
      // Without this mark the set-up of the unit puts the usual temperature back.
      stage.special_oil_data = stage.oil_inlet_temperature != 50;
      return true;
    case "oil_c_sec_side_media_number"_tag:
      value.read(job.oil_cooler_side.medium[coolant_side]);
      return true;
    case "oilc_sec_side_condenser_data"_tag:
      value.read(job.oil_cooler_side.link_mode);
      return true;
    case "oil_cooler_number"_tag:
      value.read(job.oil_cooler_side.number);
      return true;
    case "economizer_number"_tag:
      value.read(job.duty.number);
      return true;
    case "common_economizer"_tag:
      stage.common_economizer = is_true(value);
      return true;
    case "common_oilcooler"_tag:
      stage.common_oil_cooler = is_true(value);
      return true;
    case "common_oilseparator"_tag:
      stage.common_oil_separator = is_true(value);
      return true;
    default:
      return false;
  }
}

bool decode_interstage_element(Int tag, ElementValue& value) {
  records::UnitDefinitionHead& unit = records::unit_definition.head;
  switch (tag) {
    case "interstage_cooling_system"_tag:
      // The kind is the first letter of the text in upper case, turned into the enumerator without
      // a test. The cascade switch is derived from the head, so it has to follow.
      unit.interstage_kind = records::Interstage(Text<1>(base::upper_case(value.text()))[0]);
      unit.cascade_switch = unit.is_cascade();
      return true;
    case "interstage_cooler_number"_tag:
      // One tag, two places: inside a cascade section the number belongs to the cascade cooler,
      // elsewhere it is the unit's count of interstage coolers. read writes straight into the
      // field chosen.
      value.read(job_request.cascade_section ? job_request.cascade.number : unit.interstage_cooler_count);
      return true;
    case "interstage_cooler_approach"_tag:
      value.read(unit.interstage_approach);
      return true;
    case "cascade-comp-model"_tag:
      value.read(unit.cascade_mode);
      return true;
    case "cascade-fixed-side"_tag:
      value.read(unit.cascade_fixed_side);
      return true;
    case "cascade-condside-refrig"_tag:
      value.read(unit.low_stage_refrigerant_code);
      return true;
    case "refrig_cycle_transfer"_tag:
      records::unit_results.switches.cycle_transfer = is_true(value);
      return true;
    default:
      return false;
  }
}

}  // namespace

bool decode_compressor_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  // Names such as "name" or "number" are shared with other components, so they are taken only
  // while a compressor is open. Otherwise they match nothing below and the result is false, which
  // leaves them to another decoder. The remaining tags are specific enough to need no open
  // section. The search stops at the first part that knows the tag, so a tag must not stand in two
  // of them.
  if (is_open("compressor"_tag) && decode_common_element(tag, value)) return true;
  return store(stage_reals, job.stage, tag, value) || store(stage_integers, job.stage, tag, value) ||
         store(motor_integers, job.motor, tag, value) || store(sound_reals, job.sound, tag, value) ||
         store(coolant_reals, job.oil_cooler_side, coolant_side, tag, value) || decode_drive_element(tag, value) ||
         decode_oil_element(tag, value) || decode_interstage_element(tag, value);
}

}  // namespace xmlio
