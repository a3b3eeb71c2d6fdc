/*
 * Writes the result part of an answer, chosen by the kind of run. write_result_blocks is the
 * entry: selection runs are handed to the list writers, while computation and order runs go
 * through write_computation, which visits the unit, the compressors and the exchangers in a fixed
 * order and writes blocks for what the shared records show as present. Writing has side effects:
 * names are tidied in those records, and repeated compressors are loaded one after another into
 * the place of the current one. Steps therefore depend on what ran before them.
 */
#include "xmlio/answer/result_blocks.h"

#include <algorithm>

#include "base/text.h"
#include "records/component_definitions.h"
#include "records/message_register.h"
#include "records/program_paths.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/xml_queue_state.h"
#include "unit/compressors/compressor_store.h"
#include "xmlio/answer/answer_section.h"
#include "xmlio/answer/component_messages.h"
#include "xmlio/answer/compressor_block.h"
#include "xmlio/answer/exchanger_block.h"
#include "xmlio/answer/selection_lists.h"

namespace xmlio {
namespace {

using elements::write_integer;
using elements::write_logical;
using elements::write_real;
using elements::write_text;
using records::component_definitions;
using records::ExchangerEntry;
using records::Stage;

bool is_defined(const ExchangerEntry& entry) {
  return !entry.type_code.blank();
}

/// The equipment that belongs to one stage.
void write_stage_exchangers(ElementTarget target, Stage stage, bool oil_cooler, bool economizer) {
  // The flags only permit a block; the stage must also have the exchanger defined. Callers pass
  // false for a kind that is written at another point.
  if (oil_cooler && is_defined(component_definitions.oil_cooler[stage])) {
    write_exchanger_block(target, ExchangerKind::oil_cooler, stage);
  }
  if (economizer && is_defined(component_definitions.economizer[stage])) {
    write_exchanger_block(target, ExchangerKind::economizer, stage);
  }
}

void write_stage(ElementTarget target, Stage stage) {
  auto& family_code = component_definitions.compressor[stage].family_code;
  if (family_code.blank()) return;
  // A single compressor gets just its own block here; its oil cooler and economizer follow later
  // from write_computation.
  if (!component_definitions.repeat_switch[stage]) return write_compressor_block(target, stage);

  // Every stored compressor is made the current one in turn, with the equipment that was chosen for it.
  Int& counter = records::xml_queue_state.component_counter;
  const Int former_counter = counter;
  // The count is kept as a real number: 12 becomes 9, 2.7 becomes 2, and a negative count gives 0,
  // which writes no block at all.
  const Int count = Int(std::clamp(component_definitions.repeat_count[stage], 0.0f, 9.0f));
  for (Int i = 1; i <= count; ++i) {
    // Both numbers are set before the restore, because that call is given the stage but no
    // compressor number. They count from 1.
    records::unit_order_link.compressor_number = counter = i;
    unit::use_compressor_store(unit::StoreOperation::restore, "", stage);
    write_compressor_block(target, stage);
    // Must happen inside the loop: the next restore brings in another compressor's equipment.
    write_stage_exchangers(target, stage, true, true);
  }
  // Changes the shared record through the reference. The value is not blank, so a later test of
  // family_code still finds a compressor on this stage.
  family_code = "MULT";
  counter = former_counter;
}

// Presence is decided by has_block for the message slot and not by a type code. The stage passed
// on is a formality, as this kind ignores it.
void write_interstage_exchanger(ElementTarget target) {
  if (!has_block(records::message_slot::interstage_cooler)) return;
  write_exchanger_block(target, ExchangerKind::interstage_exchanger, Stage::high);
}

// Evaporator and ice machine are tested separately, so both may appear. An evaporative condenser
// goes to the block shared with the ice machine, other constructions to the ordinary exchanger
// block.
void write_main_exchangers(ElementTarget target) {
  const ExchangerEntry& condenser = component_definitions.exchanger.condenser;
  if (is_defined(component_definitions.exchanger.evaporator))
    write_exchanger_block(target, ExchangerKind::evaporator, Stage::high);
  if (is_defined(component_definitions.exchanger.ice_machine))
    write_ice_machine_block(target, WaterEvaporator::ice_machine);
  if (!is_defined(condenser)) return;
  if (condenser.construction == records::Construction::evaporative) {
    write_ice_machine_block(target, WaterEvaporator::evaporative_condenser);
  } else {
    write_exchanger_block(target, ExchangerKind::condenser, Stage::high);
  }
}

void write_auxiliary_exchangers(ElementTarget target) {
  const auto& entry = component_definitions.exchanger;
  if (is_defined(entry.subcooler)) write_exchanger_block(target, ExchangerKind::subcooler, Stage::high);
  if (is_defined(entry.desuperheater)) write_exchanger_block(target, ExchangerKind::desuperheater, Stage::high);
  if (is_defined(entry.superheater.high)) write_exchanger_block(target, ExchangerKind::superheater, Stage::high);
  if (is_defined(entry.superheater.low)) write_exchanger_block(target, ExchangerKind::superheater, Stage::low);
}

/// A compressor alone is no plant.
bool has_plant_data() {
  // True when either stage has repeated compressors or a part load split, or when a compressor on
  // either stage meets an evaporator or a condenser. An ice machine with a compressor does not
  // suffice by itself.
  const auto& d = component_definitions;
  const auto& split = records::unit_results.part_load_split;
  const bool exchanger = is_defined(d.exchanger.evaporator) || is_defined(d.exchanger.condenser);
  const bool compressor = !d.compressor.high.family_code.blank() || !d.compressor.low.family_code.blank();
  return d.repeat_switch.high || d.repeat_switch.low || split.high || split.low || (exchanger && compressor);
}

void write_computation(ElementTarget target) {
  write_messages_without_block(target);
  // Asked before write_stage, which can overwrite the family codes that this test reads.
  if (has_plant_data()) write_unit_block(target);
  write_stage(target, Stage::high);
  write_stage(target, Stage::low);
  write_interstage_exchanger(target);
  write_main_exchangers(target);
  const auto& repeated = component_definitions.repeat_switch;
  // Stages with repeated compressors are left out, as write_stage has already written their
  // exchangers. Two loops, one for each kind, put the oil coolers of both stages ahead of the
  // economizers written here.
  for (const Stage stage : records::both_stages) write_stage_exchangers(target, stage, !repeated[stage], false);
  for (const Stage stage : records::both_stages) write_stage_exchangers(target, stage, false, !repeated[stage]);
  write_auxiliary_exchangers(target);
}

// --- The unit's package ---

constexpr std::string_view unit_kinds[] = {
    "not defined",      "Screw_unit", "Recip_unit", "GLC_76", "GLC_100", "GLC_150", "Condensing_unit",
    "Ice_machine_unit", "Glacorin",   "MEQT",       "DUVR",   "GLC_200", "GLC_300", "LP-Glacorin",
};

void write_package(ElementTarget target) {
  const auto& plant = records::unit_results.plant;
  if (plant.unit_name.blank() || plant.unit_kind <= 0) return;
  // Kinds 1 to 13 have a name in the table; 14 or more falls back to entry 0, "not defined".
  const Int kind = plant.unit_kind < Int(std::size(unit_kinds)) ? plant.unit_kind : 0;
  // That fallback is filed as a unit too: 0, 1 and 2 give computed_unit, 3 to 13 computed_chiller.
  const AnswerSection section(target, kind <= 2 ? "computed_unit" : "computed_chiller");
  write_text(target, "name", plant.unit_name);
  write_text(target, "type", unit_kinds[kind]);
  write_reals(target,
              {{"length", plant.length}, {"width", plant.width}, {"height", plant.height}, {"weight", plant.weight}});
  if (plant.vibration_dampers > 0) write_integer(target, "number_of_vibration_dampers", plant.vibration_dampers);
  if (!plant.expansion_valve.blank()) {
    write_text(target, "expansion_valve", plant.expansion_valve);
    write_real(target, "expansion_valve_load", plant.expansion_valve_load);
  }
  {
    const AnswerSection drawing(target, "drawing_request_data");
    write_text(target, "quotation_no", plant.quotation_no);
    write_text(target, "reference", plant.reference);
    write_logical(target, "evaporator_pipe_extension", plant.pipe_extension[0]);
    write_logical(target, "condenser_pipe_extension", plant.pipe_extension[1]);
  }
  const AnswerSection charges(target, "charges");
  write_real(target, "primary_refrigerant", plant.charge[0]);
  if (plant.charge[1] > 0) write_real(target, "secondary_refrigerant", plant.charge[1]);
  if (plant.charge[2] > 0) write_real(target, "cooling_water", plant.charge[2]);
}

void remove_blanks(Text<16>& text) {
  base::remove_blanks(text);
}

/// A list that ends too early must not pass for a selection with fewer results.
Status tell_of_lost_lines(ElementTarget target, Status list_status) {
  if (list_status != 0) write_text(target, "compute_error", "selection list can not be read");
  // The failure is told in the answer, so the status handed on is 0 even for a broken list.
  return 0;
}

}  // namespace

Status write_result_blocks(ElementTarget target) {
  auto& answer = records::xml_queue_state;
  // Both values are forced into range in the shared state and stay so afterwards; a level of 0
  // becomes 2.
  answer.nesting_level = std::max<Int>(answer.nesting_level, 2);
  answer.component_counter = std::clamp<Int>(answer.component_counter, 0, 999);
  switch (records::program_paths.run_kind) {
    case records::run::computation:
    case records::run::computation_with_order:
    case records::run::order:
      // Blocks of a computation lie two levels deeper: 2 becomes 4 while they are written and 2
      // again afterwards.
      answer.nesting_level += 2;
      write_computation(target);
      answer.nesting_level -= 2;
      return 0;
    case records::run::compressor_selection:
      // The list is written first, as the argument is evaluated before the call, so an error
      // element follows it.
      return tell_of_lost_lines(target, write_selected_compressors(target));
    case records::run::chiller_selection:
      return tell_of_lost_lines(target, write_selected_chillers(target));
    case records::run::evaporator_selection:
      return tell_of_lost_lines(target, write_selected_exchangers(target, ExchangerKind::evaporator));
    case records::run::condenser_selection:
      return tell_of_lost_lines(target, write_selected_exchangers(target, ExchangerKind::condenser));
    default:
      return 1;
  }
}

void write_unit_block(ElementTarget target) {
  auto& plant = records::unit_results.plant;
  // Done first, because write_package tests this name for blank and writes it; the tidied name
  // stays in the record.
  base::copy_printable(plant.unit_name.padded(), plant.unit_name);
  write_package(target);
  const Stage stage = records::lowest_stage();
  write_reals(target, "common_plant_data",
              {{"plant_load_percentage", records::unit_results.part_load[stage].load},
               {"plant_cooling_capacity", plant.cooling_capacity},
               {"plant_heating_capacity", plant.heating_capacity},
               {"plant_shaft_power_consumption", plant.shaft_power},
               {"plant_line_power_consumption", plant.line_power},
               {"plant_shaft_power_ratio", plant.shaft_power_ratio},
               {"plant_line_power_ratio", plant.line_power_ratio},
               {"plant_5_min_priority_volume", plant.priority_volume / 1000}});
}

void write_ice_machine_block(ElementTarget target, WaterEvaporator kind) {
  const bool ice_machine = kind == WaterEvaporator::ice_machine;
  // A reference, so the medium names set and stripped below remain changed in
  // component_definitions.
  ExchangerEntry& entry =
      ice_machine ? component_definitions.exchanger.ice_machine : component_definitions.exchanger.condenser;
  // Replaces whatever name the record held: an ice machine takes the refrigerant of the lowest
  // stage, a condenser the general text.
  entry.medium_name_1 = ice_machine ? stage_refrigerant(records::lowest_stage()) : refrigerant_text();
  remove_blanks(entry.medium_name_1);
  const AnswerSection section(target, ice_machine ? "computed_ice_machine" : "computed_evaporative_condenser");
  write_text(target, "name", entry.type_code);
  write_text(target, "type", entry.model);
  if (ice_machine) {
    remove_blanks(entry.medium_name_2);
    const auto& machine = records::unit_order_link.ice_machine;
    // A number below 1 is shown as 1, so 0 becomes one machine.
    write_reals(target, {{"number", std::max(machine.number, 1.0f)}, {"total_capacity", machine.capacity}});
    {
      const AnswerSection side(target, "primary_side");
      write_text(target, "refrigerant", entry.medium_name_1);
      write_real(target, "evaporating_temperature", machine.evaporating_temperature);
    }
    {
      const AnswerSection side(target, "secondary_side");
      write_text(target, "refrigerant", entry.medium_name_2);
      write_reals(target, {{"inlet_temperature", machine.water_inlet_temperature},
                           {"total_ice_thickness", machine.total_thickness},
                           {"approx_drum_speed", machine.drum_speed},
                           {"ice_production", machine.ice_production}});
    }
    // Written while the section is still open, so the messages become part of this machine's
    // block.
    write_component_messages(target, records::message_slot::ice_machine);
    return;
  }
  const auto& condenser = records::unit_equipment.condenser;
  write_reals(target, {{"number", condenser.number}, {"total_capacity", condenser.capacity}});
  {
    const AnswerSection side(target, "primary_side");
    write_text(target, "refrigerant", entry.medium_name_1);
    write_reals(target, {{"condensing_temperature", condenser.saturation_temperature},
                         {"liquid_subcooling", condenser.subcooling}});
  }
  // An evaporative condenser keeps it in the place of the water outlet.
  write_reals(target, "secondary_side", {{"wet_bulb_temperature", condenser.outlet_temperature}});
  write_component_messages(target, records::message_slot::condenser);
}

}  // namespace xmlio
