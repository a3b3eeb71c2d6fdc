/*
 * Writes the heat exchangers of a unit as sections of tagged values, each with a hot and a cold
 * side. The exported functions look at the type code and construction of an entry to decide
 * whether it belongs to them, and pass the matching duty record to a writer. Because ordinary,
 * cascade and evaporative exchangers may share the tags `evaporator` and `condenser`, these tests
 * have to exclude each other, or one exchanger would be written twice. Duties of different layout
 * are first brought into a common `Stream`, so that one pair of functions can write temperatures
 * and medium. The records are read and never changed.
 */
#include "xmlio/export/export_exchangers.h"

#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "xmlio/export/export_compressor.h"
#include "xmlio/export/job_section.h"

namespace xmlio {

namespace {

namespace medium = records::medium;
using records::Construction;
using records::ExchangerEntry;
using records::ExchangerRecord;
using records::SinglePhaseDuty;
using records::Stage;
using records::TwoPhaseDuty;

// These indices serve the two-sided arrays of the duties and of the plate records as well as
// `side_sections`, so all of them must keep the hot side first.
constexpr int hot = 0, cold = 1;
constexpr Int side_sections[] = {"hot_side"_tag, "cold_side"_tag};

// Both names are references: they take no copy, and each export sees what the records hold at that
// moment.
const auto& entries = records::component_definitions.exchanger;
const auto& plates = records::exchanger_data.position;

/// Reading a job loads no class code for superheaters, interstage coolers and unknown models.
bool has_tubes_or_plates(const ExchangerEntry& entry) {
  // An entry without a class code passes as long as it has a type code; a blank type code means
  // that there is no such exchanger.
  return !entry.type_code.blank() && (entry.construction == Construction::none ||
                                      entry.construction == Construction::shell_and_tube || entry.is_plate_kind());
}

bool is_cascade(const ExchangerEntry& entry) {
  return !entry.type_code.blank() && entry.is_cascade();
}

// --- What all exchangers share ---

void put_model(const ExchangerEntry& entry, Real number) {
  put_text("name"_tag, entry.type_code);
  put_text("type"_tag, entry.model);
  put("number"_tag, number);
}

void put_plates(const ExchangerRecord& record) {
  // Every letter other than that for rating is written as a design.
  put_text("computation_type"_tag, record.selection_letter == records::PlateTask::rating ? "Rating" : "Design");
  put("margin"_tag, record.margin);
  put("plate_material"_tag, record.plate_material);
  put("plate_thickness"_tag, record.plate_thickness);
}

void put_channels(const ExchangerRecord& record, int side) {
  put("pass_number"_tag, record.pass_number[side]);
  put_text("channel_type"_tag, record.channel_type[side]);
  put("channel_number"_tag, record.channel_number[side]);
  put("inlet_connection_number"_tag, record.inlet_connections[side]);
  put("outlet_connection_number"_tag, record.outlet_connections[side]);
}

/// A side whose medium keeps its phase.
struct Stream {
  // Both `stream_of` functions fill these fields by position. A field that is added or moved here
  // must be moved in both of them; since many neighbours are of type `Real`, the compiler wouldn't
  // notice two that are swapped.
  Real inlet, outlet, flow;
  Int flow_kind, unknown;
  Real fouling;
  Int medium;
  Real reference_temperature, companion_value;
  Int defined_by;
  Real density, viscosity, heat_capacity, conductivity;
};

Stream stream_of(const TwoPhaseDuty& d) {
  return {d.inlet_temperature,
          d.outlet_temperature,
          d.flow,
          d.flow_kind,
          d.rating_unknown,
          d.fouling,
          d.medium,
          d.reference_temperature,
          d.companion_value,
          d.definition_selector,
          d.density,
          d.viscosity,
          d.heat_capacity,
          d.conductivity};
}

// Takes one side out of a duty that keeps each value as a pair, with `s` as `hot` or `cold`.
Stream stream_of(const SinglePhaseDuty& d, int s) {
  return {d.inlet_temperature[s],
          d.outlet_temperature[s],
          d.flow[s],
          d.flow_kind[s],
          d.rating_unknown[s],
          d.fouling[s],
          d.medium[s],
          d.reference_temperature[s],
          d.companion_value[s],
          d.definition_selector[s],
          d.density[s],
          d.viscosity[s],
          d.heat_capacity[s],
          d.conductivity[s]};
}

void put_stream(const Stream& stream, const ExchangerEntry& entry, const ExchangerRecord& record, int side) {
  put("inlet_temperature"_tag, stream.inlet);
  put("outlet_temperature"_tag, stream.outlet);
  put("flow"_tag, stream.flow);
  put("flow_type"_tag, stream.flow_kind);
  put("degree_of_freedom"_tag, stream.unknown);
  put("fouling"_tag, stream.fouling);
  // The values behind this line come from the plate record and mean nothing for tubes.
  if (!entry.is_plate_kind()) return;
  put_channels(record, side);
  put("max_pressure_loss"_tag, record.max_pressure_loss[side]);
}

void put_medium(const Stream& stream) {
  put("refrigerant_number"_tag, stream.medium);
  // The reference temperature and its companion change their meaning with the medium: freezing
  // point and concentration for a brine, saturation temperature and pressure for a code below
  // water. Water itself matches none of the branches, so its number is all that is written.
  if (medium::is_brine(stream.medium)) {
    put("freezing_temperature"_tag, stream.reference_temperature);
    put("concentration_percentage"_tag, stream.companion_value);
    put("brine_degree_of_freedom"_tag, stream.defined_by);
  } else if (stream.medium < medium::water) {
    put("saturation_temperature"_tag, stream.reference_temperature);
    put("saturation_pressure"_tag, stream.companion_value);
  } else if (stream.medium == medium::stated) {
    // A medium of this code has no properties the program could look up, so the job has to carry
    // all four.
    put("density"_tag, stream.density);
    put("dynamic_viscosity"_tag, stream.viscosity);
    put("heat_capacity"_tag, stream.heat_capacity);
    put("heat_conductivity"_tag, stream.conductivity);
  }
}

void put_oil_contents(Real after_separator, Real in_evaporator) {
  put("oil_content_after_separator_ppm"_tag, after_separator);
  put("oil_content_in_evaporator"_tag, in_evaporator);
}

// --- Evaporator and condenser ---

/// With a compressor the evaporator's record holds the superheat of the suction line too.
Real own_superheat(const TwoPhaseDuty& evaporator) {
  const Stage lowest = records::lowest_stage();
  // A superheat of 8 with 3 from the suction line gives 5. Without a compressor there is no line
  // to subtract and the 8 stays.
  const Real of_line = records::has_compressor(lowest) ? records::stage_data.stage[lowest].suction_line_superheat : 0;
  return evaporator.superheat - of_line;
}

void put_boiling_side(const ExchangerEntry& entry, const ExchangerRecord& record, const TwoPhaseDuty& duty) {
  const JobSection section(side_sections[cold]);
  put("evaporator_superheat"_tag, own_superheat(duty));
  // The refrigerant enters as liquid, so its inlet is the liquid temperature; the secondary
  // medium's inlet is written later by `put_stream`.
  put("inlet_temperature"_tag, duty.liquid_temperature);
  if (entry.is_plate_kind()) {
    put_channels(record, cold);
    put("vapour_quality"_tag, record.vapour_quality);
    // On the boiling side of a plate exchanger the field for the pressure loss holds the permitted
    // liquid head, so it goes out under another tag than in `put_stream`.
    put("max_liquid_head"_tag, record.max_pressure_loss[cold]);
  }
  // The oil contents are left out for ammonia, R717.
  if (records::refrigerant_selection.code != medium::r717) {
    put_oil_contents(duty.oil_content_after_separator, duty.oil_content_in_evaporator);
  }
  put("expansion_valve_type"_tag, duty.expansion_valve_type);
}

void put_condensing_side(const ExchangerEntry& entry, const ExchangerRecord& record, const TwoPhaseDuty& duty) {
  const JobSection section(side_sections[hot]);
  put("condenser_subcooling"_tag, duty.subcooling);
  // For plates the inlet temperature stands in the plate record, for all others in the duty.
  put("inlet_temperature"_tag, entry.is_plate_kind() ? record.refrigerant_inlet_temperature : duty.liquid_temperature);
  if (entry.is_plate_kind()) put_channels(record, hot);
}

void put_main_exchanger(Int tag, const ExchangerEntry& entry, const ExchangerRecord& record, const TwoPhaseDuty& duty) {
  const bool is_vessel = !entry.type_code.blank() && entry.construction == Construction::vessel;
  // Cascades are turned away here because `export_cascade_exchangers` writes them under the same
  // tags; an evaporative condenser is left to `export_evaporative_condenser`.
  if (!(has_tubes_or_plates(entry) || is_vessel) || is_cascade(entry)) return;
  const JobSection section(tag);
  put_model(entry, duty.number);
  // A receiver has no sides to describe: its section ends after name, type and number.
  if (entry.condensing_form == records::Service::receiver) return;
  if (entry.is_plate_kind()) put_plates(record);
  // The tag also chooses the kind of exchanger; anything but `evaporator` is treated as a
  // condenser.
  const bool boils = tag == "evaporator"_tag;
  (boils ? put_boiling_side : put_condensing_side)(entry, record, duty);

  // The refrigerant has just taken the cold side of an evaporator or the hot side of a condenser,
  // so the secondary medium gets the opposite one.
  const int side = boils ? hot : cold;
  const JobSection secondary(side_sections[side]);
  put("capacity"_tag, duty.capacity);
  put_stream(stream_of(duty), entry, record, side);
  // Opened while `secondary` still lives, so the medium is nested in its side. At the end of the
  // function the sections end in reverse order, the innermost first.
  const JobSection fluid("refrigerant"_tag);
  put_medium(stream_of(duty));
  put_text("second_refrigerant_designation"_tag, entry.medium_name_2);
}

// --- The others ---

void put_cascade_exchanger(Int tag, const ExchangerEntry& entry, const records::CascadeDuty& duty) {
  const JobSection section(tag);
  // Tells a reader that this is a cascade, since the tag of the section may be that of an ordinary
  // evaporator or condenser. The caller has to check the entry, as nothing is tested here.
  put_logical("cascade_exchanger"_tag, true);
  put_model(entry, duty.number);
  put("capacity"_tag, duty.capacity);
  {
    // The scope ends the hot side before the cold one opens; both belong directly to the
    // exchanger.
    const JobSection side(side_sections[hot]);
    put("condensing_temperature"_tag, duty.condensing_temperature);
    put("condenser_subcooling"_tag, duty.subcooling);
    put("inlet_temperature"_tag, duty.hot_gas_temperature);
    put("flow"_tag, duty.hot_flow);
    put("fouling"_tag, duty.hot_fouling);
    put("refrigerant_number"_tag, duty.hot_medium);
  }
  const JobSection side(side_sections[cold]);
  put("evaporating_temperature"_tag, duty.evaporating_temperature);
  put("evaporator_superheat"_tag, duty.superheat);
  put("inlet_temperature"_tag, duty.liquid_temperature);
  put("flow"_tag, duty.cold_flow);
  put("fouling"_tag, duty.cold_fouling);
  put("refrigerant_number"_tag, duty.cold_medium);
  put_oil_contents(duty.oil_content_after_separator, duty.oil_content_in_evaporator);
}

void put_cooler(Int tag, const ExchangerEntry& entry, const ExchangerRecord& record, const SinglePhaseDuty& duty) {
  if (!has_tubes_or_plates(entry)) return;
  const JobSection section(tag);
  put_model(entry, duty.number);
  put("temperature_drop_side"_tag, duty.tube_side);
  put("condenser_coupling"_tag, duty.link_mode);
  // The share of the condenser's flow has a meaning only when the cooler is linked to the
  // condenser's water.
  if (duty.link_mode != records::water_link::own) put("condenser_flow_percentage"_tag, duty.link_percentage);
  if (entry.is_plate_kind()) put_plates(record);
  for (const int side : {hot, cold}) {
    const JobSection open_side(side_sections[side]);
    put_stream(stream_of(duty, side), entry, record, side);
    // Temperatures and flow of the side have been written already; just the `refrigerant` section
    // is skipped.
    if (duty.medium[side] == 0) continue;  // not given: the set-up of the unit knows it
    const JobSection fluid("refrigerant"_tag);
    put_medium(stream_of(duty, side));
  }
}

// Writes no sides, in contrast to `put_cooler`; the stage's letter tells the superheaters of the
// two stages apart.
void put_superheater(Stage stage) {
  const ExchangerEntry& entry = entries.superheater[stage];
  const SinglePhaseDuty& duty = records::stage_data.duty.superheater[stage];
  if (!has_tubes_or_plates(entry)) return;
  const JobSection section("suction_superheater"_tag);
  put_stage(stage);
  put_model(entry, duty.number);
  put("temperature_drop_side"_tag, duty.tube_side);
  if (entry.is_plate_kind()) put_plates(plates.superheater[stage]);
}

}  // namespace

void export_evaporator_and_condenser() {
  put_main_exchanger("evaporator"_tag, entries.evaporator, plates.evaporator, records::unit_equipment.evaporator);
  put_main_exchanger("condenser"_tag, entries.condenser, plates.condenser, records::unit_equipment.condenser);
}

void export_cascade_exchangers() {
  const auto& duties = records::unit_definition.cascade;
  const ExchangerEntry& interstage = records::component_definitions.interstage_cooler;
  if (is_cascade(entries.evaporator)) put_cascade_exchanger("evaporator"_tag, entries.evaporator, duties.evaporator);
  if (is_cascade(entries.condenser)) put_cascade_exchanger("condenser"_tag, entries.condenser, duties.condenser);
  // The type code alone decides here, because reading a job loads no class code for an interstage
  // cooler. Each one that is present is therefore written as a cascade.
  if (!interstage.type_code.blank()) put_cascade_exchanger("interstage_cooler"_tag, interstage, duties.interstage);
}

void export_auxiliary_exchangers() {
  const auto& duties = records::stage_data.duty;
  put_cooler("liquid_subcooler"_tag, entries.subcooler, plates.subcooler, duties.subcooler);
  put_cooler("discharge_desuperheater"_tag, entries.desuperheater, plates.desuperheater, duties.desuperheater);
  for (const Stage stage : records::both_stages) put_superheater(stage);
}

void export_ice_machine() {
  // One of three values is given, and just that one is written. For 1 or 2 it is the capacity or
  // the evaporating temperature on the cold side; for 3 the cold side is left out and the ice
  // production follows on the hot side.
  constexpr Int by_capacity = 1, by_temperature = 2, by_production = 3;
  const auto& machine = records::unit_order_link.ice_machine;
  // The ice machine needs a type code and a model; with either of them blank nothing is written.
  if (entries.ice_machine.type_code.blank() || entries.ice_machine.model.blank()) return;
  const Int given = machine.degree_of_freedom;
  const JobSection section("ice_machine"_tag);
  put_model(entries.ice_machine, machine.number);
  put("ice_machine_degree_of_freedom"_tag, given);
  if (given != by_production) {
    const JobSection side(side_sections[cold]);
    if (given == by_capacity) put("capacity"_tag, machine.capacity);
    if (given == by_temperature) put("evaporating_temperature"_tag, machine.evaporating_temperature);
  }
  const JobSection side(side_sections[hot]);
  put("inlet_temperature"_tag, machine.water_inlet_temperature);
  put("ice_thickness"_tag, machine.ice_thickness);
  if (given == by_production) put("ice_production"_tag, machine.ice_production);
}

void export_evaporative_condenser() {
  const ExchangerEntry& entry = entries.condenser;
  const TwoPhaseDuty& duty = records::unit_equipment.condenser;
  if (entry.type_code.blank() || entry.model.blank() || entry.construction != Construction::evaporative) return;
  const JobSection section("condenser"_tag);
  put_model(entry, duty.number);
  {
    const JobSection side(side_sections[hot]);
    put("capacity"_tag, duty.capacity);
    put("condenser_subcooling"_tag, duty.subcooling);
    // In this kind of condenser the selector tells whether a desuperheater is used; in
    // `put_medium` the same field says how a brine is defined.
    put("desuperheater_used"_tag, duty.definition_selector);
  }
  const JobSection side(side_sections[cold]);
  // The duty keeps the wet bulb temperature in the field for the outlet temperature, so this
  // record must not be passed to `put_stream`.
  put("wet_bulb_temperature"_tag, duty.outlet_temperature);
}

}  // namespace xmlio
