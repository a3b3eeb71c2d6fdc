/*
 * Writes what is asked of a selection, not a finished unit: one function each for compressor and
 * chiller, and one shared by evaporator and condenser. The requests come from unit_order_link; the
 * compressor also takes its operating conditions from stage_data. Liquids and limits go through
 * common helpers, so their elements are alike in all of them. Sections close in reverse order of
 * their declaration, which the functions use to nest the sides.
 */
#include "xmlio/export/export_selections.h"

#include "records/medium_codes.h"
#include "records/unit_order_link.h"
#include "xmlio/export/export_compressor.h"
#include "xmlio/export/job_section.h"

namespace xmlio {

namespace {

using records::unit_order_link;

using records::condenser_side;
using records::evaporator_side;

void put_limits(Real lower, Real upper) {
  put("selection_lower_limit"_tag, lower);
  put("selection_upper_limit"_tag, upper);
}

// Water is fully described by its number. Other media get three more elements: freezing
// temperature, concentration and the selector that tells which of the data defines the mixture.
void put_liquid(Int medium, Real freezing_temperature, Real concentration, Int defined_by) {
  put("refrigerant_number"_tag, medium);
  if (medium == records::medium::water) return;
  put("freezing_temperature"_tag, freezing_temperature);
  put("concentration_percentage"_tag, concentration);
  put("brine_degree_of_freedom"_tag, defined_by);
}

void put_water_side(Int tag, const records::ChillerWaterSide& side) {
  const JobSection section(tag);
  put("inlet_temperature"_tag, side.inlet_temperature);
  put("outlet_temperature"_tag, side.outlet_temperature);
  put_liquid(side.medium, side.freezing_temperature, side.concentration, side.definition_selector);
}

}  // namespace

void export_compressor_selection() {
  const auto& request = unit_order_link.compressor_request;
  // The stage picks both the stage element and the conditions read below, so the two can't
  // disagree.
  const auto stage = request.low_stage ? records::Stage::low : records::Stage::high;
  const JobSection section("compressor"_tag);
  put_stage(stage);
  // The flags are independent: with single_recip and screw both set, select_mode is written twice,
  // once with each word.
  if (request.single_recip) put_text("select_mode"_tag, "SINGLE_RECIP");
  if (request.compound_recip) put_text("select_mode"_tag, "COMPOUND_RECIP");
  if (request.screw) put_text("select_mode"_tag, "SCREW");
  if (request.variable_speed) put_text("select_mode"_tag, "KELVARIS");
  put("max_number"_tag, request.max_number);
  // Any basis other than for_heating takes the cooling capacity. The basis follows as
  // capacity_type, so that a reader can tell which of the two the number is.
  put("capacity"_tag,
      request.capacity_basis == request.for_heating ? request.heating_capacity : request.cooling_capacity);
  put("capacity_type"_tag, request.capacity_basis);
  put_limits(request.lower_limit, request.upper_limit);
  const auto& conditions = records::stage_data.stage[stage];
  put_conditions(conditions);
  put("oil_cooling_mode"_tag, conditions.oil_cooling_mode);
  put("economizer_approach"_tag, conditions.economizer_approach);
  put("economizer_to_port_loss"_tag, conditions.economizer_port_loss);
  put_side_load(conditions);
  // The request holds a code, the file hertz: at_60_hz gives 60, any other code 50.
  // decode_drive_element turns it back.
  put("line_cycle"_tag, request.frequency_code == request.at_60_hz ? 60 : 50);
  put("drive_mode"_tag, request.drive_code);
}

void export_chiller_selection() {
  constexpr Int both_kinds = 1, piston_only = 2, screw_only = 3;
  const auto& request = unit_order_link.chiller_request;
  // Kind 1 writes both words below, 2 just SINGLE_RECIP, 3 just SCREW. They follow the unit family
  // under the same tag.
  const Int kind = request.compressor_kind;
  const JobSection section("chiller"_tag);
  put_text("select_mode"_tag, request.unit_family);
  if (kind == both_kinds || kind == piston_only) put_text("select_mode"_tag, "SINGLE_RECIP");
  if (kind == both_kinds || kind == screw_only) put_text("select_mode"_tag, "SCREW");
  put("max_number"_tag, request.max_number);
  put_limits(request.lower_limit, request.upper_limit);
  // Here the record holds hertz, not a code; anything but 60, 0 included, goes out as 50.
  put("line_cycle"_tag, request.line_frequency == 60 ? 60 : 50);
  {
    // The block ends the evaporator before the condenser opens; without it the condenser would lie
    // inside the evaporator. The capacity is given for this side alone.
    const JobSection evaporator("evaporator"_tag);
    put("capacity"_tag, request.side[evaporator_side].capacity);
    put_water_side("hot_side"_tag, request.side[evaporator_side]);
  }
  const JobSection condenser("condenser"_tag);
  put_water_side("cold_side"_tag, request.side[condenser_side]);
}

void export_exchanger_selection(exchanger::Position position) {
  const bool boils = position == exchanger::Position::evaporator;
  // Leaves before a section is opened, so another position adds nothing to the document.
  if (!boils && position != exchanger::Position::condenser) return;
  const auto& request = unit_order_link.exchanger_request[boils ? evaporator_side : condenser_side];
  const JobSection section(boils ? "evaporator"_tag : "condenser"_tag);
  put_text("select_mode"_tag, request.type_code);
  put("max_number"_tag, request.max_number);
  // These are temperatures, though they share their tags with the limits of the other selections.
  put_limits(request.lower_temperature, request.upper_temperature);
  put("selection_max_length"_tag, request.max_length);
  put("selection_min_length"_tag, request.min_length);
  put("selection_max_diameter"_tag, request.max_diameter);
  put("selection_min_diameter"_tag, request.min_diameter);
  put("selection_max_pressure_loss"_tag, request.max_pressure_loss);
  put("selection_min_pressure_loss"_tag, request.min_pressure_loss);
  put(boils ? "evaporating_temperature"_tag : "condensing_temperature"_tag, request.saturation_temperature);

  // Lies inside the exchanger's section and stays open to the end: the evaporator is described by
  // its hot side, the condenser by its cold one. Elements added below belong to the side, not to
  // the exchanger.
  const JobSection side(boils ? "hot_side"_tag : "cold_side"_tag);
  put("capacity"_tag, request.capacity);
  put("inlet_temperature"_tag, request.inlet_temperature);
  put("outlet_temperature"_tag, request.outlet_temperature);
  put("flow"_tag, request.flow);
  put("flow_type"_tag, request.flow_kind);
  put("degree_of_freedom"_tag, request.rating_unknown);
  put("fouling"_tag, request.fouling);
  put_liquid(request.medium, request.reference_temperature, request.concentration, request.definition_selector);
}

}  // namespace xmlio
