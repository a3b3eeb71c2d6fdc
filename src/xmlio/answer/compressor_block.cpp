/*
 * Writes one stage's compressor as a nest of sections: what it is, its motor, the operating point,
 * the equipment, the computed state points, the efficiencies and the messages. The values come
 * from the shared records, reached by the stage, and are mostly passed on as they stand. Screw and
 * piston compressors part ways at the equipment, where each has a section of its own. Numbering
 * the compressor changes shared state, the component counter and the list of compressor names, so
 * the block should be written once for each compressor and in the order in which they are to be
 * numbered.
 */
#include "xmlio/answer/compressor_block.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/common/positions.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/message_register.h"
#include "records/oil_equipment_results.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "records/xml_queue_state.h"
#include "xmlio/answer/answer_section.h"
#include "xmlio/answer/component_messages.h"

namespace xmlio {
namespace {

namespace selection = records::selection;
namespace economizer = records::economizer;
using elements::write_integer;
using elements::write_logical;
using elements::write_real;
using elements::write_text;
using records::PortMode;
using records::Stage;
using records::StageView;

/// "NRV 163HM#001": compressors of a stage that differ keep the number that the caller counts.
std::string identification(const StageView& stage) {
  auto& answer = records::xml_queue_state;
  const auto& c = stage.compressor;
  const bool counted = records::component_definitions.repeat_switch[stage.which];
  // A counted stage takes the counter as the caller set it, any other stage takes the next number.
  // With the counter at 2 that is 2 or 3. The limits keep the number to three digits and at least
  // 1, so a counter still at 0 gives 1 in both cases.
  const Int number = std::clamp<Int>(answer.component_counter + (counted ? 0 : 1), 1, 999);
  // The number is stored back, so the next compressor that is not counted by the caller goes on
  // from here.
  answer.component_counter = number;
  // The padded fields keep their blanks, so each part stays in its columns: four for the family,
  // three for the model, then length and drive. The "NRV " in the example above has its blank from
  // this.
  const std::string text = std::string(c.family_code.padded())
                               .append(c.model_number.padded())
                               .append(c.length_letter.padded())
                               .append(c.drive_letter.padded()) +
                           "#" + base::format_value(number, "I3.3");
  // A number past the end of the list still gets its text but is not remembered. The lower limit
  // of 1 keeps the index from going negative.
  if (number <= Int(std::size(answer.compressor_ids))) answer.compressor_ids[number - 1] = text;
  return text;
}

void write_definition(ElementTarget target, const StageView& stage) {
  const auto& c = stage.compressor;
  const auto& input = stage.record;
  write_text(target, "compressor_ID_no", identification(stage));
  write_stage_letter(target, stage.which);
  write_text(target, "name", c.family_code);
  write_text(target, "type", c.model_number);
  write_text(target, "length", c.length_letter);
  write_text(target, "drive", c.drive_letter);
  // A ratio below 1 counts as not given, and the element is left out.
  if (stage.is_screw() && input.fixed_volume_ratio >= 1) write_real(target, "vol_ratio", input.fixed_volume_ratio);
  const bool has_ports = c.port_mode == PortMode::fixed || c.port_mode == PortMode::by_maker;
  // A port number is shown only for the two port modes above and within 1 to 899; outside that the
  // element is missing rather than zero.
  if (stage.is_screw() && has_ports && input.port_number >= 1 && input.port_number <= 899) {
    write_integer(target, "port_number", input.port_number);
  }
  write_reals(target, {{"number", input.number_of_compressors}, {"load", input.load}});
  write_text(target, "primary_refrigerant", stage_refrigerant(stage.which));
  // The answer shows the speed times 60: 49 in the record is written as 2940.
  write_reals(target, {{"speed", input.shaft_speed * 60},
                       {"power_consumption", input.shaft_power},
                       {"coefficient_of_performance", input.cop}});
  write_logical(target, "marine_ozlek_option", records::unit_definition.head.marine_option);
}

void write_motor(ElementTarget target, const StageView& stage) {
  // Without a motor the whole section is missing, not merely empty.
  if (!stage.record.motor_defined) return;
  constexpr std::string_view start_modes[] = {"S-D", "direct", "kelvaris"};
  const auto& motor = records::exchanger_data.motor[stage.which];
  const auto& result = records::unit_results.motor_result[stage.which];
  const AnswerSection section(target, "motor");
  write_text(target, "drive_mode", motor.drive_letter);
  write_text(target, "motor_designation", motor.designation);
  write_real(target, "capacity", motor.rated_power);
  // The voltage comes from the electrical results of the stage, while the line frequency next to
  // it belongs to the motor's own record.
  write_integer(target, "voltage", records::unit_results.electrical[stage.which].voltage);
  write_integer(target, "line_cycle", motor.line_frequency);
  write_integer(target, "protection_class", motor.protection_class);
  write_integer(target, "pole_number", motor.pole_number);
  write_text(target, "IEC_build", motor.frame_code);
  write_reals(
      target,
      {{"efficiency", result.efficiency}, {"line_power_consumption", result.line_power}, {"weight", result.weight}});
  // The modes count from 1. The clamp comes before the index, so 0 gives the first name and 7 the
  // last one instead of reading outside the array.
  write_text(target, "start_mode", start_modes[std::clamp<Int>(motor.start_mode, 1, 3) - 1]);
  write_reals(target, {{"rated_current_in", result.rated_current}, {"power_factor", result.power_factor}});
}

// The two sections follow each other. The inner braces close the evaporating one before the
// condensing one opens; without them the second would be nested in the first.
void write_operating_point(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const bool low_stage = stage.which == Stage::low;
  {
    const AnswerSection section(target, "evaporating");
    // The record holds the superheat at the compressor's suction, line included. The evaporator's
    // share is the difference: 8 in all with 3 from the line leaves 5.
    write_reals(target, {{"temperature", input.evaporating_temperature},
                         {"line_loss", input.suction_line_loss},
                         {"evaporator_superheat", input.suction_superheat - input.suction_line_superheat},
                         {"suction_line_superheat", input.suction_line_superheat},
                         {"capacity", input.cooling_capacity}});
    // The external load sits at the stage's interstage end. For any stage but the low one that is
    // the evaporating side; the low stage shows it under condensing, and only in a cascade.
    if (!low_stage) write_real(target, "external_interstage_load", input.external_interstage_load);
  }
  const AnswerSection section(target, "condensing");
  write_reals(target, {{"temperature", input.condensing_temperature},
                       {"line_loss", input.discharge_line_loss},
                       {"subcooling", input.liquid_subcooling},
                       {"capacity", input.condenser_duty}});
  if (low_stage && records::unit_definition.head.is_cascade()) {
    write_real(target, "external_interstage_load", input.external_interstage_load);
  }
}

void write_oil_separator(ElementTarget target, const StageView& stage) {
  const auto& separator = records::oil_equipment_results.separator[stage.which];
  const AnswerSection section(target, "oil_separator");
  write_text(target, "designation", separator.designation);
  write_real(target, "number", stage.record.oil_separator_number);
  // A negative load or count marks a missing value and is left out, while zero is a result and is
  // written. The two velocities below are different: there anything under 1e-5 is left out, zero
  // included.
  if (separator.load >= 0) write_real(target, "load_percentage", separator.load);
  if (separator.number_of_separators >= 0) {
    write_integer(target, "number_of_coalescers", separator.number_of_separators);
  }
  if (separator.gas_velocity >= 1e-5f) write_real(target, "speed", separator.gas_velocity);
  if (separator.velocity_limit >= 1e-5f) write_real(target, "max_speed", separator.velocity_limit);
}

void write_interstage_cooler(ElementTarget target, const StageView& stage) {
  const auto& cooler = records::component_definitions.interstage_cooler;
  // The cooler belongs to compound compressors, so a type code alone does not bring up the
  // section.
  if (!stage.is_compound() || cooler.type_code.blank()) return;
  const AnswerSection section(target, "interstage_cooler");
  write_text(target, "name", cooler.type_code);
  write_text(target, "type", cooler.model);
  write_real(target, "number", records::unit_definition.head.interstage_cooler_count);
}

void write_reciprocating_equipment(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const AnswerSection section(target, "recip");
  {
    const AnswerSection cooling(target, "cover_cooling");
    write_integer(target, "mode", input.cover_cooling_mode);
    write_reals(target, {{"water_flow", stage.cycle.cover_cooling_flow},
                         {"water_pressure_loss", stage.cycle.cover_cooling_loss}});
  }
  {
    const AnswerSection cooling(target, "oil_cooling");
    write_integer(target, "mode", input.recip_oil_cooling_mode);
  }
  // The belt number is asked for only when the motor drives through a belt.
  if (records::exchanger_data.motor[stage.which].drive_letter == records::transmission::belt) {
    write_integer(target, "belt_number", input.belt_number);
  }
  write_text(target, "extended_unload", input.extended_unload ? "YES" : "NO");
}

std::string joined(std::string_view name, std::string_view type) {
  return std::string(name) + "-" + std::string(type);
}

void write_oil_cooling(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const AnswerSection section(target, "oil_cooling");
  // The oil's data are written whether or not a cooler was selected; only the designation and the
  // number further down depend on the selection.
  write_reals(target,
              {{"capacity", input.oil_cooler_capacity}, {"capacity_at_min_load", input.oil_cooler_capacity_min_load}});
  write_integer(target, "mode", input.oil_cooling_mode);
  write_integer(target, "oil_number", input.oil_number);
  write_reals(target, {{"inlet_temperature", input.oil_inlet_temperature},
                       {"flow", input.oil_flow},
                       {"density", input.oil_density},
                       {"heat_capacity", input.oil_heat_capacity},
                       {"kinematic_viscosity", input.oil_viscosity},
                       {"heat_conductivity", input.oil_conductivity},
                       {"weight_percentage", input.oil_concentration}});
  // Leaving early is fine for the nesting, as the section writes its last line when the scope
  // ends.
  if (input.oil_cooler_selection <= selection::none) return;
  const auto& cooler = records::component_definitions.oil_cooler[stage.which];
  const auto& chosen = exchanger::result_of(exchanger::oil_cooler_position(stage.which)).model_text;
  // The model found by the exchanger's computation goes ahead of the one in the definition, which
  // serves only while the result is blank. The type code is padded, so a short code has blanks
  // before the dash.
  write_text(target, "designation",
             joined(cooler.type_code.padded(), chosen.blank() ? cooler.model.view() : chosen.view()));
  // With water cooling the number stands in the cooler's duty record, in the other modes in the
  // unit's equipment.
  write_real(target, "number",
             input.oil_cooling_mode == records::oil_cooling::water
                 ? records::stage_data.duty.oil_cooler[stage.which].number
                 : records::unit_equipment.oil_cooler[stage.which].number);
}

void write_economizer(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const AnswerSection section(target, "economizer");
  // The mode is written in any case, so the section tells that there is no economizer. The
  // operating values need a mode, and the designation needs a selection as well.
  write_integer(target, "mode", input.economizer_mode);
  if (input.economizer_mode <= economizer::none) return;
  write_reals(target, {{"approach", input.economizer_approach},
                       {"temperature", input.economizer_temperature},
                       {"pressure", stage.cycle.economizer_pressure},
                       {"capacity", input.economizer_capacity}});
  if (input.economizer_selection <= selection::none) return;
  const auto& economizer = records::component_definitions.economizer[stage.which];
  write_text(target, "designation", joined(economizer.type_code.padded(), economizer.model));
  write_real(target, "number", records::unit_equipment.economizer[stage.which].number);
}

void write_screw_equipment(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const AnswerSection section(target, "screw");
  write_oil_cooling(target, stage);
  write_economizer(target, stage);
  // Without a side load the section is left out, as its temperatures and losses would mean
  // nothing.
  if (input.side_load_capacity > 0) {
    write_reals(target, "sideload",
                {{"capacity", input.side_load_capacity},
                 {"temperature", records::unit_results.rating_result[stage.which].side_load_saturation},
                 {"superheat", input.side_load_superheat},
                 {"subcooling", input.side_load_subcooling},
                 {"line_loss", input.side_load_line_loss},
                 {"mass_flow", input.side_load_flow},
                 {"coefficient_of_performance", input.side_load_cop}});
  }
}

void write_check_valve(ElementTarget target, const StageView& stage) {
  const auto& separator = records::oil_equipment_results.separator[stage.which];
  // The count is tested as "not above zero", so a value that is not a number also leaves the
  // section out.
  if (separator.nozzle_text.blank() || !(separator.vessel_count > 0)) return;
  const AnswerSection section(target, "checkvalve");
  write_text(target, "designation", separator.nozzle_text);
  write_real(target, "number", separator.vessel_count);
}

/// The valve that injects liquid refrigerant in place of an oil cooler, and the screw's port that it feeds.
void write_injection_port(ElementTarget target, const StageView& stage) {
  if (!stage.is_screw()) return;
  const Real pressure = stage.cycle.injection_port_pressure;
  // The pressure is shown for any screw that has one, whatever cools its oil. The port's number
  // and piping below need the injection valve.
  if (pressure > 0) write_real(target, "screw_LIOC_port_pressure", pressure);
  if (records::component_definitions.oil_cooler[stage.which].type_code != "ICM") return;
  const auto& piping = records::unit_results.rating_result[stage.which].piping;
  // The capitals make the search independent of how the piping text is spelled: "Dual" is found as
  // well. Dual piping feeds both ports, which a single integer could not say, so the number is
  // written as text.
  if (base::upper_case(piping).find("DUAL") != std::string::npos) {
    write_text(target, "screw_LIOC_port_number", "1+2");
  } else {
    // Rated valves keep the port's number here.
    const Real port = records::stage_data.duty.oil_cooler[stage.which].injection_port();
    // The clamp runs before the conversion, because turning a real number outside the integer's
    // range into an integer is undefined. 2.7 becomes 2, and 120 becomes 99.
    write_integer(target, "screw_LIOC_port_number", Int(std::clamp(port, 0.0f, 99.0f)));
  }
  write_text(target, "screw_LIOC_port_piping", piping);
}

void write_state_points(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const auto& cycle = stage.cycle;
  const AnswerSection section(target, "computed_details");
  write_reals(target, "suction",
              {{"temperature", cycle.suction_temperature},
               {"pressure", cycle.suction_pressure},
               {"enthalpy", cycle.suction_enthalpy},
               {"specific_volume", cycle.suction_volume},
               {"flow", cycle.mass_flow},
               {"flow_at_min_capacity", cycle.mass_flow_min_load},
               {"enthalpy_difference", cycle.refrigerating_effect}});
  write_reals(target, "discharge",
              {{"temperature", cycle.discharge_temperature},
               {"pressure", cycle.discharge_pressure},
               {"enthalpy", cycle.discharge_enthalpy},
               {"specific_volume", cycle.discharge_volume},
               {"isentropic_enhalpy", cycle.isentropic_enthalpy},
               {"adiabatic_enthalpy", cycle.adiabatic_enthalpy},
               {"temp_at_min_capacity", cycle.discharge_temperature_min_load},
               {"flow", cycle.total_flow}});
  const Real subcooling = records::rated_subcooling(stage.which, input);
  // The cycle record has the enthalpy ahead of the economizer, but temperature and volume behind it.
  const bool economizer = stage.is_screw() && input.economizer_mode > economizer::none && cycle.mass_flow > 0;
  // The economizer's capacity spread over the suction flow is the enthalpy that the liquid loses
  // in it. A capacity of 100 at a flow of 2 gives 50, so a liquid enthalpy of 300 is written as
  // 250.
  const Real economizer_drop = economizer ? input.economizer_capacity / cycle.mass_flow : 0;
  // The temperature is worked out from the condensing one: 35 with a subcooling of 5 gives 30.
  write_reals(target, "subcooled_liquid",
              {{"temperature", input.condensing_temperature - subcooling},
               {"enthalpy", cycle.liquid_enthalpy - economizer_drop},
               {"specific_volume", cycle.liquid_volume}});
  if (stage.is_compound()) {
    write_reals(target, "interstage", {{"flow", cycle.interstage_flow}, {"pressure_loss", cycle.interstage_loss}});
  }
  write_real(target, "pressure_ratio", cycle.pressure_ratio);
  if (stage.is_compound()) write_real(target, "pressure_ratio_compound", cycle.overall_ratio);
  write_injection_port(target, stage);
  write_real(target, "swept_volume", cycle.swept_volume_flow);
  // A torque of zero is left out rather than shown as a result.
  if (cycle.torque > 0) write_real(target, "required_torque", cycle.torque);
}

void write_efficiencies(ElementTarget target, const StageView& stage) {
  const auto& input = stage.record;
  const AnswerSection section(target, "computed_efficiencies");
  write_integer(target, "level", input.efficiency_reference_level);
  write_reals(target, "volumetric",
              {{"efficiency", stage.cycle.volumetric_efficiency}, {"correction", input.volumetric_correction}});
  write_reals(target, "isentropic",
              {{"efficiency", stage.cycle.isentropic_efficiency}, {"correction", input.isentropic_correction}});
  // The level is written above in any case; a reference compressor is named only for a level above
  // zero.
  if (input.efficiency_reference_level <= 0) return;
  const auto& reference = records::stage_aux_records[stage.which];
  const auto& compressor = reference.reference_compressor;
  const AnswerSection reference_section(target, "reference");
  write_text(target, "refrigerant", reference.refrigerant_designation);
  // These are the same columns that the identification is put together from. "NRV 163HM" splits
  // into "NRV ", "163", "H" and "M", so the two places have to change together.
  write_text(target, "name", compressor.characters(1, 4));
  write_text(target, "type", compressor.characters(5, 7));
  write_text(target, "length", compressor.characters(8, 8));
  write_text(target, "drive", compressor.characters(9, 9));
}

}  // namespace

// The outer section stays open until the messages are written, so everything below is nested in
// it. The definition comes first because it gives the compressor its number.
void write_compressor_block(ElementTarget target, Stage which) {
  const StageView stage{which};
  const AnswerSection section(target, "computed_compressor");
  write_definition(target, stage);
  write_motor(target, stage);
  write_operating_point(target, stage);
  write_oil_separator(target, stage);
  write_interstage_cooler(target, stage);
  if (stage.is_screw()) {
    // The kind is compared without a sign. As a signed character a code above 127 would be
    // negative and pass for a piston compressor. A kind beyond the compound piston gets neither of
    // the two equipment sections.
    write_screw_equipment(target, stage);
  } else if (static_cast<unsigned char>(stage.compressor.compressor_kind) <=
             char(records::CompressorKind::compound_piston)) {
    write_reciprocating_equipment(target, stage);
  }
  // The check valve stands outside the equipment sections, so screw and piston compressors show it
  // in the same place.
  write_check_valve(target, stage);
  write_state_points(target, stage);
  write_efficiencies(target, stage);
  write_compressor_messages(target, which);
}

}  // namespace xmlio
