/*
 * Writes one compressor of a stage, with its drive, oil cooling, motor, interstage and sound data,
 * as a section of tagged values. `export_compressor` decides whether there is something to write
 * and then lets a short-lived `CompressorExport` run its steps in a fixed order. That object
 * refers to the global records of its stage and changes none of them, so the records must be
 * complete before the call. Whether the compressor is a screw and whether it has an interstage
 * decides which steps run. The three functions behind the class take what they need as an argument
 * and can be used for other sections too.
 */
#include "xmlio/export/export_compressor.h"

#include <algorithm>
#include <string>

#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/job_request.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "xmlio/export/job_section.h"

namespace xmlio {

namespace {

namespace oil_cooling = records::oil_cooling;
using records::Stage;

// Index into the two-sided arrays of `oil_cooler_`.
constexpr int coolant = 1;  // side of the oil cooler

/// The steps stand in the order of the tag dictionary.
class CompressorExport {
 public:
  explicit CompressorExport(Stage place) : place_(place) {}

  // `is_screw_` is asked several times instead of once because the screw's values are spread
  // between those of every compressor; gathering them in one block would change the order of the
  // tags.
  void write() const {
    const JobSection section("compressor"_tag);
    put_model();
    put_conditions(stage_);
    put_drive();
    if (is_screw_) put_oil_and_economizer();
    put_motor();
    if (is_screw_) put_port();
    if (has_interstage_) put_interstage();
    if (is_screw_) put_side_load(stage_);
    put("external_interstage_load"_tag, stage_.external_interstage_load);
    put_start();
    put_equipment_numbers();
    put_sound();
    put("oil_separator_select"_tag, stage_.oil_separator_selection);
    if (has_interstage_ && unit_.cascade_switch) put_cascade();
    // This switch belongs to the unit, so each compressor section repeats the same value.
    put_logical("refrig_cycle_transfer"_tag, records::unit_results.switches.cycle_transfer);
    put_shared_equipment();
  }

 private:
  void put_model() const {
    put_stage(place_);
    put_text("name"_tag, compressor_.family_code);
    put_text("type"_tag, compressor_.model_number);
    put_text("length"_tag, compressor_.length_letter);
    put_text("drive"_tag, compressor_.drive_letter);
    put("number"_tag, stage_.number_of_compressors);
    put("load"_tag, stage_.load);
  }

  void put_drive() const {
    put("line_cycle"_tag, motor_.line_frequency);
    put_text("drive_mode"_tag, motor_.drive_letter);
    // With a defined motor and no belt the speed is left out, as it follows from the motor. The
    // factor 60 applies on the way out: a stored 49 is written as 2940.
    const bool has_own_speed = !stage_.motor_defined || motor_.drive_letter == records::transmission::belt;
    if (has_own_speed) put("speed"_tag, stage_.shaft_speed * 60);
  }

  void put_oil_and_economizer() const {
    put("oil_cooling_mode"_tag, stage_.oil_cooling_mode);
    put("oil_number"_tag, stage_.oil_number);
    put("oil_inlet_temperature"_tag, stage_.oil_inlet_temperature);
    put("economizer_mode"_tag, stage_.economizer_mode);
    // Without an economizer its mode is still written, but not the three values that describe it.
    if (stage_.economizer_mode != records::economizer::none) {
      put("economizer_approach"_tag, stage_.economizer_approach);
      put("economizer_to_port_loss"_tag, stage_.economizer_port_loss);
      put("economizer_select"_tag, stage_.economizer_selection);
    }
    put("oil_cooler_select"_tag, stage_.oil_cooler_selection);
    if (stage_.oil_cooling_mode == oil_cooling::water) {
      put("oil_c_sec_side_media_number"_tag, oil_cooler_.medium[coolant]);
      put("oil_c_sec_side_inlet_temperature"_tag, oil_cooler_.inlet_temperature[coolant]);
      put("oil_c_sec_side_outlet_temperature"_tag, oil_cooler_.outlet_temperature[coolant]);
      put("oil_c_sec_side_flow"_tag, oil_cooler_.flow[coolant]);
      put("oil_c_sec_side_fouling"_tag, oil_cooler_.fouling[coolant]);
    }
    // A low stage states the liquid that is injected. A booster alone states it for a cooler too: it has no condenser.
    const bool takes_liquid = place_ == Stage::low && stage_.oil_cooling_mode == oil_cooling::injection;
    // For the high stage both conditions are false, since `export_compressor` has already found a
    // compressor there. So a high stage never writes this temperature, and a low stage beside a
    // high one does so for injection alone.
    const bool is_alone = !records::has_compressor(Stage::high);
    if (takes_liquid || (stage_.oil_cooling_mode != oil_cooling::water && is_alone)) {
      // The same field was written above as the coolant's inlet temperature when water cools the
      // oil. The mode decides what it means, and the two tags never appear together.
      put("oil_c_sec_side_cond_temp"_tag, oil_cooler_.inlet_temperature[coolant]);
    }
  }

  void put_motor() const {
    // The flag is reduced to 0 or 1, whatever number the record holds. It is written for an
    // undefined motor as well, which then ends the step.
    put("motor_defined"_tag, Int(bool(stage_.motor_defined)));
    if (!stage_.motor_defined) return;
    put_text("motor_designation"_tag, motor_.designation);
    // The power is left out when the program chose the motor, so that a reader doesn't take it for
    // a demand of the job.
    if (!has_default_motor()) put("motor_capacity"_tag, motor_.rated_power);
    put("motor_voltage"_tag, records::unit_results.electrical[place_].voltage);
    put("motor_protection_class"_tag, motor_.protection_class);
    put("motor_pole_number"_tag, motor_.pole_number);
    put("motor_start_mode"_tag, motor_.start_mode);
  }

  /// An order asks whether the job chose the motor. Of different compressors each takes over what the last one had.
  bool has_default_motor() const {
    // All three must hold: a power is known, the job did not give the motor, and the stage doesn't
    // repeat different compressors. A power of 0 therefore doesn't count as a default and is
    // written as it stands.
    return motor_.rated_power > 0 && !records::job_request.stage_motor_given[place_] &&
           !records::component_definitions.repeat_switch[place_];
  }

  void put_port() const {
    constexpr Int best_port = 0, volume_ratio_is_given = 999;
    // A free port that the job has fixed is written as 999 together with its volume ratio.
    // Otherwise the stored number goes out: 0 takes the ratio along, 3 stands alone.
    const bool given = compressor_.port_mode == records::PortMode::free && stage_.port_fixed;
    const Int port = given ? volume_ratio_is_given : stage_.port_number;
    put("screw_fixed_port_number"_tag, port);
    if (port == best_port || port == volume_ratio_is_given) put("screw_fixed_vi"_tag, stage_.fixed_volume_ratio);
  }

  void put_interstage() const {
    // The enumeration's value is itself the character code of the letter.
    put_text("interstage_cooling_system"_tag, std::string(1, char(unit_.interstage_kind)));
    put("interstage_cooler_number"_tag, unit_.interstage_cooler_count);
    // Both branches use the same tag. A cascade states its own temperature difference and is asked
    // for first, so its kind no longer matters; an open interstage has no approach to state.
    if (unit_.cascade_switch) {
      put("interstage_cooler_approach"_tag, unit_.cascade_difference);
    } else if (unit_.interstage_kind != records::Interstage::open) {
      put("interstage_cooler_approach"_tag, unit_.interstage_approach);
    }
  }

  void put_start() const {
    if (is_screw_) {
      put("equalization_temperature"_tag, stage_.equalization_temperature);
      put("equalization_type"_tag, stage_.equalization_type);
    }
    // The motor's margin and number come here and not in `put_motor`, because the tags for
    // starting stand between them.
    if (!stage_.motor_defined) return;
    put("motor_margin"_tag, motor_.margin);
    put("motor_number"_tag, motor_.motor_number);
  }

  /// Several coolers or economizers must come back with any oil cooling.
  void put_equipment_numbers() const {
    put("oil_separator_number"_tag, stage_.oil_separator_number);
    // The economizer's number depends on the oil cooling too, not on the economizer mode. With
    // refrigerant cooling both numbers are written even when they are 1; with water cooling one
    // cooler is left out and two are written.
    const bool by_refrigerant = stage_.oil_cooling_mode == oil_cooling::refrigerant;
    const Real economizers = records::unit_equipment.economizer[place_].number;
    if (by_refrigerant || oil_cooler_.number > 1) put("oil_cooler_number"_tag, oil_cooler_.number);
    if (by_refrigerant || economizers > 1) put("economizer_number"_tag, economizers);
  }

  void put_sound() const {
    constexpr Int modes_without_box[] = {1, 4};
    const auto& sound = records::exchanger_data.sound[place_];
    put("sound_computation_mode"_tag, sound.computation_mode);
    // Modes 1 and 4 work without a box, so its measures would mean nothing to them.
    if (std::ranges::count(modes_without_box, sound.computation_mode) != 0) return;
    put("sound_box_length"_tag, sound.box_length);
    put("sound_box_width"_tag, sound.box_width);
    put("sound_box_height"_tag, sound.box_height);
    put_logical("sound_enclosure"_tag, sound.enclosure);
  }

  void put_cascade() const {
    put("cascade-comp-model"_tag, unit_.cascade_mode);
    put("cascade-fixed-side"_tag, unit_.cascade_fixed_side);
    put("cascade-condside-refrig"_tag, unit_.low_stage_refrigerant_code);
  }

  void put_shared_equipment() const {
    if (stage_.oil_cooling_mode == oil_cooling::water) put("oilc_sec_side_condenser_data"_tag, oil_cooler_.link_mode);
    if (is_screw_) {
      put_logical("common_economizer"_tag, stage_.common_economizer);
      put_logical("common_oilcooler"_tag, stage_.common_oil_cooler);
    }
    put_logical("common_oilseparator"_tag, stage_.common_oil_separator);
  }

  // Members are initialized in the order of their declaration: `place_` has to stand before the
  // references that use it as an index, and `compressor_` before the two flags that ask it.
  const Stage place_;
  const records::CompressorDefinition& compressor_ = records::component_definitions.compressor[place_];
  const records::StageRecord& stage_ = records::stage_data.stage[place_];
  const records::StageMotorRecord& motor_ = records::exchanger_data.motor[place_];
  const records::SinglePhaseDuty& oil_cooler_ = records::stage_data.duty.oil_cooler[place_];
  const records::UnitDefinitionHead& unit_ = records::unit_definition.head;
  const bool is_screw_ = compressor_.is_screw();
  // A low stage always has an interstage above it; a high stage has one only inside a compound
  // compressor.
  const bool has_interstage_ = place_ == Stage::low || compressor_.is_compound();
};

}  // namespace

void put_stage(Stage stage) {
  put_text("stage"_tag, std::string(1, records::letter_of(stage)));
}

void put_conditions(const records::StageRecord& stage) {
  put("evaporating_temperature"_tag, stage.evaporating_temperature);
  put("condensing_temperature"_tag, stage.condensing_temperature);
  put("suction_line_loss"_tag, stage.suction_line_loss);
  put("discharge_line_loss"_tag, stage.discharge_line_loss);
  // The stored suction superheat covers evaporator and line together: 8 in all with 3 from the
  // line gives 5 here, and the next line states the 3.
  put("evaporator_superheat"_tag, stage.suction_superheat - stage.suction_line_superheat);
  put("suction_line_superheat"_tag, stage.suction_line_superheat);
  put("condenser_subcooling"_tag, stage.liquid_subcooling);
}

void put_side_load(const records::StageRecord& stage) {
  put("side_load_capacity"_tag, stage.side_load_capacity);
  // A load this small counts as none, and its temperatures and losses are left out.
  if (stage.side_load_capacity < 0.1f) return;
  put("side_load_temperature"_tag, stage.side_load_temperature);
  put("side_load_suction_superheat"_tag, stage.side_load_superheat);
  put("side_load_liquid_subcooling"_tag, stage.side_load_subcooling);
  put("side_load_suction_line_loss"_tag, stage.side_load_line_loss);
}

void export_compressor(Stage stage) {
  // A stage whose compressor entry is marked as multiple writes nothing either. The test for a
  // compressor comes first, so the entry of an empty stage is not asked.
  if (!records::has_compressor(stage) || records::component_definitions.compressor[stage].is_multiple()) return;
  CompressorExport(stage).write();
}

}  // namespace xmlio
