/*
 * Stores one value at a time in the working copies of job_request; the open sections decide which
 * exchanger, side and record it belongs to. Tables pair a tag with pointers to members, and the
 * first decoder that answers true ends the search in decode_exchanger_element. The cascade decoder
 * gives no answer, so its values are offered to the other decoders as well. The working copies are
 * loaded when a section opens and are handed on when it closes, whereas the ice machine's own
 * values go to unit_order_link at once.
 */
#include "xmlio/job/exchanger_elements.h"

#include <algorithm>

#include "base/text.h"
#include "elements/tag_dictionary.h"
#include "records/job_request.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/unit_order_link.h"

namespace xmlio {
namespace {

using records::CascadeDuty;
using records::ChillerWaterSide;
using records::ExchangerRecord;
using records::ExchangerSelectionRequest;
using records::IceMachineRecord;
using records::job_request;
using records::PlateTask;
using records::SinglePhaseDuty;
using records::TwoPhaseDuty;

constexpr int boiling_side = 1;

bool is_main_exchanger_open() {
  return is_open("evaporator"_tag) || is_open("condenser"_tag);
}

// --- Values of the evaporator and the condenser ---

/// One value for the unit's exchanger, the selection of one, and (where it has it) the chiller's water circuit.
template <class Number>
struct MainField {
  Int tag;
  Number TwoPhaseDuty::*duty;
  Number ExchangerSelectionRequest::*request;
  // Null where the water circuit has no such value, as with flow and fouling; store_main_value
  // tests it before use.
  Number ChillerWaterSide::*chiller = nullptr;
};
// The tags freezing_temperature and saturation_temperature share one place in each record, so the
// later of the two in a job wins. The concentration has a place of its own, and
// definition_selector tells which of the two counts.
constexpr MainField<Real> main_reals[] = {
    {"outlet_temperature"_tag, &TwoPhaseDuty::outlet_temperature, &ExchangerSelectionRequest::outlet_temperature,
     &ChillerWaterSide::outlet_temperature},
    {"flow"_tag, &TwoPhaseDuty::flow, &ExchangerSelectionRequest::flow},
    {"fouling"_tag, &TwoPhaseDuty::fouling, &ExchangerSelectionRequest::fouling},
    {"freezing_temperature"_tag, &TwoPhaseDuty::reference_temperature,
     &ExchangerSelectionRequest::reference_temperature, &ChillerWaterSide::freezing_temperature},
    {"saturation_temperature"_tag, &TwoPhaseDuty::reference_temperature,
     &ExchangerSelectionRequest::reference_temperature, &ChillerWaterSide::freezing_temperature},
    {"concentration_percentage"_tag, &TwoPhaseDuty::companion_value, &ExchangerSelectionRequest::concentration,
     &ChillerWaterSide::concentration},
};
constexpr MainField<Int> main_integers[] = {
    {"flow_type"_tag, &TwoPhaseDuty::flow_kind, &ExchangerSelectionRequest::flow_kind},
    {"degree_of_freedom"_tag, &TwoPhaseDuty::rating_unknown, &ExchangerSelectionRequest::rating_unknown},
    {"brine_degree_of_freedom"_tag, &TwoPhaseDuty::definition_selector, &ExchangerSelectionRequest::definition_selector,
     &ChillerWaterSide::definition_selector},
};
constexpr ElementField<TwoPhaseDuty, Real> main_fluid_reals[] = {
    {"density"_tag, &TwoPhaseDuty::density},
    {"dynamic_viscosity"_tag, &TwoPhaseDuty::viscosity},
    {"heat_capacity"_tag, &TwoPhaseDuty::heat_capacity},
    {"heat_conductivity"_tag, &TwoPhaseDuty::conductivity},
};

// Answers false without touching a record when the tag is not in the table, which lets
// decode_main_element try the next one. The array comes by reference so that its size is deduced.
template <class Number, std::size_t Size>
bool store_main_value(const MainField<Number> (&fields)[Size], Int tag, ElementValue& value) {
  auto& job = job_request;
  const auto* const field = std::find_if(fields, fields + Size, [&](const auto& f) { return f.tag == tag; });
  if (field == fields + Size) return false;
  value.read(job.duty.*field->duty);
  job.exchanger_request.*field->request = job.duty.*field->duty;
  // An outlet_temperature of 7 inside an evaporator and a chiller ends up in all three records; a
  // flow stops at two, because its chiller pointer is null.
  if (field->chiller && is_open("chiller"_tag)) job.chiller_side.*field->chiller = job.duty.*field->duty;
  return true;
}

/// The secondary medium of an evaporator is on its hot side, that of a condenser on its cold side.
void store_main_inlet(Real temperature) {
  auto& job = job_request;
  const bool evaporator = is_open("evaporator"_tag);
  const bool hot = is_open("hot_side"_tag), cold = is_open("cold_side"_tag);
  // With 12 on the hot side of an evaporator both inlets become 12; on its cold side they keep
  // their values. Where neither side is open, only the chiller's inlet can change.
  if (evaporator ? hot : cold) job.duty.inlet_temperature = job.exchanger_request.inlet_temperature = temperature;
  if (is_open("chiller"_tag)) job.chiller_side.inlet_temperature = temperature;
  // In a cascade section decode_cascade_element has already kept the cold inlet as the cascade's
  // liquid temperature, so the duty is left alone.
  if (evaporator && cold && !job.cascade_section) job.duty.liquid_temperature = temperature;
  if (!evaporator && hot) {
    job.duty.liquid_temperature = job.exchanger_record.refrigerant_inlet_temperature = temperature;
  }
}

void store_main_medium(Int code) {
  auto& job = job_request;
  job.exchanger_request.medium = code;
  if (is_open("chiller"_tag)) {
    job.chiller_side.medium = code;
    job.chiller_side.name = records::medium_name(code);
  }
  // Both sides of a cascade have their medium and name stored by decode_cascade_element. Going on
  // would put the cold side's name in medium_name_2, which is the hot side's there.
  if (job.cascade_section) return;
  job.duty.medium = code;
  job.entry.medium_name_2 = records::medium_name(code);
}

/// Elements that stand in the sides of the exchanger.
bool decode_main_element(Int tag, ElementValue& value) {
  switch (tag) {
    case "inlet_temperature"_tag:
      store_main_inlet(value.real());
      return true;
    case "refrigerant_number"_tag:
      store_main_medium(value.integer());
      return true;
    default:
      // No tag stands in two of these tables, so their order does not matter. The result is false
      // when none of them stores the value.
      return store_main_value(main_reals, tag, value) || store_main_value(main_integers, tag, value) ||
             store(main_fluid_reals, job_request.duty, tag, value);
  }
}

// --- Values of a cascade exchanger, which has refrigerant on both sides ---

/// A value by side: hot, cold.
template <class Number>
struct CascadeField {
  Int tag;
  // Indexed with the bool cold in decode_cascade_element, so the hot member must stay at 0 and the
  // cold one at 1.
  Number CascadeDuty::*side[2];
};
constexpr CascadeField<Real> cascade_sides[] = {
    {"inlet_temperature"_tag, {&CascadeDuty::hot_gas_temperature, &CascadeDuty::liquid_temperature}},
    {"flow"_tag, {&CascadeDuty::hot_flow, &CascadeDuty::cold_flow}},
    {"fouling"_tag, {&CascadeDuty::hot_fouling, &CascadeDuty::cold_fouling}},
};
constexpr ElementField<CascadeDuty, Real> cascade_reals[] = {
    {"evaporating_temperature"_tag, &CascadeDuty::evaporating_temperature},
    {"condensing_temperature"_tag, &CascadeDuty::condensing_temperature},
    {"evaporator_superheat"_tag, &CascadeDuty::superheat},
    {"condenser_subcooling"_tag, &CascadeDuty::subcooling},
    {"capacity"_tag, &CascadeDuty::capacity},
};

// Gives no answer, so the value is handed on to the other decoders too. A capacity goes to the
// cascade and, with an evaporator or a condenser open, to the duty as well.
void decode_cascade_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  store(cascade_reals, job.cascade, tag, value);
  const bool cold = is_open("cold_side"_tag);
  if (!cold && !is_open("hot_side"_tag)) return;
  for (const auto& field : cascade_sides) {
    if (field.tag == tag) value.read(job.cascade.*field.side[cold]);
  }
  if (tag != "refrigerant_number"_tag) return;
  value.read(cold ? job.cascade.cold_medium : job.cascade.hot_medium);
  // Taken from the record after the read, so that the name matches the stored code. Name 1 is the
  // cold side's, name 2 the hot side's.
  const Int code = cold ? job.cascade.cold_medium : job.cascade.hot_medium;
  (cold ? job.entry.medium_name_1 : job.entry.medium_name_2) = records::medium_name(code);
}

// --- Values of the subcooler and the desuperheater, side by side ---

constexpr SideField<SinglePhaseDuty, Real> auxiliary_reals[] = {
    {"inlet_temperature"_tag, &SinglePhaseDuty::inlet_temperature},
    {"outlet_temperature"_tag, &SinglePhaseDuty::outlet_temperature},
    {"flow"_tag, &SinglePhaseDuty::flow},
    {"fouling"_tag, &SinglePhaseDuty::fouling},
    {"freezing_temperature"_tag, &SinglePhaseDuty::reference_temperature},
    {"saturation_temperature"_tag, &SinglePhaseDuty::reference_temperature},
    {"density"_tag, &SinglePhaseDuty::density},
    {"dynamic_viscosity"_tag, &SinglePhaseDuty::viscosity},
    {"heat_capacity"_tag, &SinglePhaseDuty::heat_capacity},
    {"heat_conductivity"_tag, &SinglePhaseDuty::conductivity},
};
constexpr SideField<SinglePhaseDuty, Int> auxiliary_integers[] = {
    {"flow_type"_tag, &SinglePhaseDuty::flow_kind},
    {"degree_of_freedom"_tag, &SinglePhaseDuty::rating_unknown},
    {"brine_degree_of_freedom"_tag, &SinglePhaseDuty::definition_selector},
};

// One SinglePhaseDuty holds both sides as arrays. The medium has to stand before its pressure or
// concentration, because the code stored so far decides whether either is taken.
bool decode_auxiliary_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  SinglePhaseDuty& duty = job.auxiliary;
  // Set when hot_side or cold_side opens and not reset when it closes: a value behind the closing
  // tag still goes to the side opened last.
  const int side = job.side;
  const Int medium = duty.medium[side];  // 0 = not given yet
  switch (tag) {
    case "refrigerant_number"_tag:
      value.read(duty.medium[side]);
      (side == 0 ? job.entry.medium_name_1 : job.entry.medium_name_2) = records::medium_name(duty.medium[side]);
      return true;
    // A refrigerant is given by its pressure, a brine by its concentration; both have the same place.
    case "saturation_pressure"_tag:
      // A pressure given for a brine is dropped but counts as known. Stored, it would overwrite
      // the concentration in the same place.
      if (records::medium::is_refrigerant(medium)) value.read(duty.companion_value[side]);
      return true;
    case "concentration_percentage"_tag:
      // While the medium is still 0 a concentration is accepted, since a brine may follow. After a
      // refrigerant it is dropped, so that the pressure survives.
      if (medium == 0 || !records::medium::is_refrigerant(medium)) value.read(duty.companion_value[side]);
      return true;
    default:
      return store(auxiliary_reals, duty, side, tag, value) || store(auxiliary_integers, duty, side, tag, value);
  }
}

// --- Plates, and what else belongs to the exchanger as a whole ---

constexpr SideField<ExchangerRecord, Int> plate_side_integers[] = {
    {"pass_number"_tag, &ExchangerRecord::pass_number},
    {"channel_number"_tag, &ExchangerRecord::channel_number},
    {"inlet_connection_number"_tag, &ExchangerRecord::inlet_connections},
    {"outlet_connection_number"_tag, &ExchangerRecord::outlet_connections},
};
constexpr SideField<ExchangerRecord, Real> plate_side_reals[] = {
    {"max_pressure_loss"_tag, &ExchangerRecord::max_pressure_loss},
};
constexpr ElementField<ExchangerRecord, Real> plate_reals[] = {
    {"margin"_tag, &ExchangerRecord::margin},
    {"plate_thickness"_tag, &ExchangerRecord::plate_thickness},
    {"vapour_quality"_tag, &ExchangerRecord::vapour_quality},
};

// Takes these values whatever sections are open. They land in the working copy, which the next
// exchanger with a record of its own replaces when it opens.
bool decode_plate_element(Int tag, ElementValue& value) {
  ExchangerRecord& record = job_request.exchanger_record;
  const int side = job_request.side;
  switch (tag) {
    case "computation_type"_tag:  // "Rating" of the given model, or "Design"
      // The first letter alone decides, in upper or lower case; any letter but R gives a design.
      record.selection_letter =
          base::upper_case_letter(value.first_character()) == 'R' ? PlateTask::rating : PlateTask::design;
      return true;
    case "channel_type"_tag:
      value.read(record.channel_type[side]);
      return true;
    case "plate_material"_tag:
      value.read(record.plate_material);
      return true;
    case "max_liquid_head"_tag:  // of the boiling liquid, on the cold side
      // The index is fixed, whatever job_request.side holds. It is the same place that
      // max_pressure_loss of side 1 uses, so the later element wins.
      value.read(record.max_pressure_loss[boiling_side]);
      return true;
    default:
      return store(plate_side_integers, record, side, tag, value) ||
             store(plate_side_reals, record, side, tag, value) || store(plate_reals, record, tag, value);
  }
}

// These tags mean something for other components too, so they are looked up only while the
// ice_machine section is open. Those of ice_reals need no open section.
constexpr ElementField<IceMachineRecord, Real> ice_machine_reals[] = {
    {"number"_tag, &IceMachineRecord::number},
    {"capacity"_tag, &IceMachineRecord::capacity},
    {"evaporating_temperature"_tag, &IceMachineRecord::evaporating_temperature},
    {"inlet_temperature"_tag, &IceMachineRecord::water_inlet_temperature},
};
constexpr ElementField<IceMachineRecord, Real> ice_reals[] = {
    {"ice_thickness"_tag, &IceMachineRecord::ice_thickness},
    {"ice_production"_tag, &IceMachineRecord::ice_production},
};

bool decode_ice_machine_element(Int tag, ElementValue& value) {
  // Written straight to the order link instead of a working copy, so the value holds without
  // waiting for the section to close.
  IceMachineRecord& machine = records::unit_order_link.ice_machine;
  if (is_open("ice_machine"_tag) && store(ice_machine_reals, machine, tag, value)) return true;
  if (store(ice_reals, machine, tag, value)) return true;
  if (tag != "ice_machine_degree_of_freedom"_tag) return false;
  value.read(machine.degree_of_freedom);
  return true;
}

bool decode_further_element(Int tag, ElementValue& value) {
  auto& job = job_request;
  switch (tag) {
    case "refrigerant"_tag:  // only a frame around the medium's values
      return true;
    case "second_refrigerant_designation"_tag:
      value.read(job.entry.medium_name_2);
      return true;
    case "oil_content_after_separator_ppm"_tag:
      // The oil contents have one place in the cascade and one in the duty; the flag of the
      // cascade section chooses the one that is read into.
      value.read(job.cascade_section ? job.cascade.oil_content_after_separator : job.duty.oil_content_after_separator);
      return true;
    case "oil_content_in_evaporator"_tag:
      value.read(job.cascade_section ? job.cascade.oil_content_in_evaporator : job.duty.oil_content_in_evaporator);
      return true;
    case "expansion_valve_type"_tag:
      value.read(job.duty.expansion_valve_type);
      return true;
    case "temperature_drop_side"_tag:
      value.read(job.auxiliary.tube_side);
      return true;
    case "condenser_coupling"_tag:
      value.read(job.auxiliary.link_mode);
      return true;
    case "condenser_flow_percentage"_tag:
      value.read(job.auxiliary.link_percentage);
      return true;
    case "wet_bulb_temperature"_tag:  // evaporative condensers keep it in the place of the water outlet
      value.read(job.duty.outlet_temperature);
      return true;
    case "desuperheater_used"_tag:
      // Shares its place with brine_degree_of_freedom of the evaporator and the condenser.
      value.read(job.duty.definition_selector);
      return true;
    default:
      return false;
  }
}

// --- What every component has ---

void store_number(ElementValue& value) {
  constexpr Real most_exchangers = 999;  // in parallel
  auto& job = job_request;
  Real number = 0;
  value.read_up_to(most_exchangers, number);
  // Zero, a negative number or anything else under 0.05 becomes one exchanger: 0 gives 1, while
  // 0.5 stays 0.5.
  if (number < 0.05f) number = 1;
  job.auxiliary.number = job.cascade.number = number;
  if (!job.cascade_section) job.duty.number = number;
}

/// Values that compressors have too; here they belong to the open exchanger.
bool decode_common_element(Int tag, ElementValue& value) {
  // These tags are known even where their value is dropped: a condensing_temperature inside a
  // subcooler is stored nowhere here, but the answer is true and the search ends.
  auto& job = job_request;
  switch (tag) {
    case "name"_tag:
      value.read(job.entry.type_code);
      return true;
    case "type"_tag:
      value.read(job.entry.model);
      return true;
    case "number"_tag:
      store_number(value);
      return true;
    case "evaporating_temperature"_tag:
      if (is_open("evaporator"_tag)) value.read(job.exchanger_request.saturation_temperature);
      return true;
    case "condensing_temperature"_tag:
      if (is_open("condenser"_tag)) value.read(job.exchanger_request.saturation_temperature);
      return true;
    case "evaporator_superheat"_tag:
      if (is_open("evaporator"_tag)) value.read(job.duty.superheat);
      return true;
    case "condenser_subcooling"_tag:
      if (is_open("condenser"_tag)) value.read(job.duty.subcooling);
      return true;
    case "capacity"_tag:
      // Outside an evaporator or a condenser the capacity is ignored here; decode_element has
      // already noted it in job.capacity.
      if (!is_main_exchanger_open()) return true;
      value.read(job.duty.capacity);
      job.exchanger_request.capacity = job.chiller_side.capacity = job.duty.capacity;
      return true;
    default:
      return false;
  }
}

}  // namespace

bool decode_exchanger_element(Int tag, ElementValue& value) {
  // While a compressor is open the common decoder is skipped, so that a compressor's name, type or
  // number can't change the entry of an exchanger.
  const bool compressor = is_open("compressor"_tag);
  const bool main_exchanger = is_main_exchanger_open();
  const bool auxiliary = is_open("liquid_subcooler"_tag) || is_open("discharge_desuperheater"_tag);
  // An interstage cooler can have cascade values too, but it is no main exchanger:
  // decode_main_element is not asked for it.
  if (job_request.cascade_section && (main_exchanger || is_open("interstage_cooler"_tag))) {
    decode_cascade_element(tag, value);
  }
  // Must come before decode_common_element, which also knows number and capacity: 2 ice machines
  // would otherwise be stored as 2 exchangers by store_number.
  if (decode_ice_machine_element(tag, value)) return true;
  // A flow in a liquid_subcooler is unknown to the common decoder, skips the main one and is
  // stored by the auxiliary one for the current side. The last two decoders are asked whatever is
  // open.
  return (!compressor && decode_common_element(tag, value)) || (main_exchanger && decode_main_element(tag, value)) ||
         (auxiliary && decode_auxiliary_element(tag, value)) || decode_plate_element(tag, value) ||
         decode_further_element(tag, value);
}

}  // namespace xmlio
