/*
 * Carries a request from its first element to a complete set of records. start_request clears what
 * the last request left, decode_element is called for each element, and finish_request checks and
 * completes the result. Sections set and clear flags in job_request.open_section, and the decoders
 * of single values go by these flags. The computation mode has to come before the components, as
 * it puts stages and exchangers back to their defaults. A refusal leaves its reason in
 * job_request.log_line.
 */
#include "xmlio/job/request_sections.h"

#include <algorithm>
#include <array>
#include <bit>
#include <string>
#include <type_traits>

#include "base/formatter.h"
#include "base/text.h"
#include "base/trim.h"
#include "elements/tag_dictionary.h"
#include "exchanger/catalogue/model_loading.h"
#include "order/input/header_items.h"
#include "order/input/order_intake.h"
#include "records/job_request.h"
#include "records/medium_names.h"
#include "records/medium_slots.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/unit_order_link.h"
#include "refrig/common/fluid_slots.h"
#include "unit/setup/start_temperatures.h"
#include "xmlio/job/element_value.h"
#include "xmlio/job/exchanger_elements.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/order_elements.h"
#include "xmlio/job/request_exchangers.h"
#include "xmlio/job/request_stages.h"

namespace xmlio {
namespace {

using elements::first_section;
using records::component_definitions;
using records::ExchangerSelectionRequest;
using records::job_request;

using records::condenser_side;
using records::evaporator_side;

namespace job_mode = records::job_mode;
namespace run = records::run;
using records::Stage;
using records::stage_data;
using records::StageRecord;
using records::unit_order_link;

// --- Defaults ---

StageRecord default_stage(Real evaporating, Real condensing, Real subcooling) {
  // The record's own defaults are those of a new project, not of a request.
  auto stage = std::bit_cast<StageRecord>(std::array<Int, sizeof(StageRecord) / sizeof(Int)>{});
  // Fields that are not set from here on keep the zero bits of the cast. The cast compiles only
  // while StageRecord is trivially copyable and its size is a whole number of Ints.
  stage.number_of_compressors = 1;
  stage.shaft_speed = 25;
  stage.motor_defined = true;
  stage.evaporating_temperature = evaporating;
  stage.condensing_temperature = condensing;
  stage.suction_superheat = 5;
  stage.liquid_subcooling = subcooling;
  stage.load = 100;
  stage.oil_cooling_mode = records::oil_cooling::refrigerant;
  stage.oil_number = 351;
  stage.oil_cooler_selection = records::selection::select;
  stage.interstage_cooler_select = true;
  return stage;
}

// --- Control and selection elements ---

void decode_computation_mode(const ElementValue& value) {
  const std::string name = base::upper_case(value.text());
  for (const RequestKind& kind : request_kinds) {
    if (kind.name != name) continue;
    job_request.computation_mode = kind.mode;
    records::program_paths.run_kind = kind.run_kind;
  }
  // Runs for an unknown name as well: the mode then stays as it was, but stages and exchangers
  // still return to their defaults.
  reset_request(job_request.computation_mode);
}

void decode_refrigerant(std::string_view name) {
  // One leading R is dropped, so R717 and 717 give the same designation and code.
  if (name.starts_with('R') || name.starts_with('r')) name.remove_prefix(1);
  name = base::without_leading(name);
  auto& selection = records::refrigerant_selection;
  selection.designation = name;
  selection.code = records::medium_code(name, records::MediumClass::refrigerants);
}

void decode_select_mode(const ElementValue& value) {
  const std::string mode = base::upper_case(value.text());
  // For a single exchanger the text is itself the type code; in the other modes it is a keyword
  // that sets a flag or the unit family.
  if (job_request.computation_mode == job_mode::evaporator_selection ||
      job_request.computation_mode == job_mode::condenser_selection) {
    job_request.exchanger_request.type_code = mode;
    return;
  }
  auto& request = unit_order_link.compressor_request;
  // The flags add up over several select_mode elements: SINGLE_RECIP followed by SCREW leaves both
  // set, which finish_chiller_selection reads as any kind.
  if (mode == "SINGLE_RECIP") request.single_recip = true;
  if (mode == "COMPOUND_RECIP") request.compound_recip = true;
  if (mode == "SCREW") request.screw = true;
  if (mode == "KELVARIS") request.variable_speed = true;
  if (mode == "GLC" || mode == "GLACORIN" || mode == "MEQT") unit_order_link.chiller_request.unit_family = mode;
}

constexpr ElementField<ExchangerSelectionRequest, Real> selection_limits[] = {
    {"selection_max_length"_tag, &ExchangerSelectionRequest::max_length},
    {"selection_min_length"_tag, &ExchangerSelectionRequest::min_length},
    {"selection_max_diameter"_tag, &ExchangerSelectionRequest::max_diameter},
    {"selection_min_diameter"_tag, &ExchangerSelectionRequest::min_diameter},
    {"selection_max_pressure_loss"_tag, &ExchangerSelectionRequest::max_pressure_loss},
    {"selection_min_pressure_loss"_tag, &ExchangerSelectionRequest::min_pressure_loss},
};

bool decode_selection_element(Int tag, ElementValue& value) {
  auto& request = unit_order_link.compressor_request;
  auto& exchanger = job_request.exchanger_request;
  switch (tag) {
    case "select_mode"_tag:
      decode_select_mode(value);
      return true;
    case "max_number"_tag:
      // Both requests get the number, since the mode decides later which one is used. 0 becomes 1
      // and 150 becomes 99.
      exchanger.max_number = request.max_number = std::clamp<Int>(value.integer(), 1, 99);
      return true;
    case "capacity_type"_tag:
      value.read(request.capacity_basis);
      return true;
    case "selection_lower_limit"_tag:  // percent of a compressor's capacity, or °C of an exchanger
      exchanger.lower_temperature = request.lower_limit = value.real();
      return true;
    case "selection_upper_limit"_tag:
      exchanger.upper_temperature = request.upper_limit = value.real();
      return true;
    default:
      return store(selection_limits, exchanger, tag, value);
  }
}

bool decode_control_element(Int tag, const ElementValue& value) {
  switch (tag) {
    case "computation_mode"_tag:
      decode_computation_mode(value);
      return true;
    case "kill_program"_tag:
      // finish_request returns at once in this mode, without checking or completing anything.
      job_request.computation_mode = job_mode::kill;
      job_request.log_line = "program kill command excountered";
      return true;
    case "marine_ozlek"_tag:
      // "True" is what this system's own files hold.
      records::unit_definition.head.marine_option = value.text() == "TRUE" || value.text() == "True";
      return true;
    case "project_title"_tag:
      value.read(job_request.project_title);
      return true;
    case "refrigerant_designation"_tag:
      decode_refrigerant(value.text());
      return true;
    case "stage"_tag:
      name_stage(value.first_character());
      return true;
    case "end_stage"_tag:
      job_request.current_stage = base::upper_case(value.text()) == "L" ? Stage::low : Stage::high;
      // The whole record of the stage is replaced, so whatever it held before this element is
      // gone.
      stage_data.stage[job_request.current_stage] = job_request.default_stage;
      return true;
    default:
      return false;
  }
}

// --- Sections ---

Decoding refuse(std::string_view event, std::string_view what = "") {
  job_request.log_line = std::string(event).append(what);
  return request_refused;
}

constexpr Int component_sections[] = {"compressor"_tag,
                                      "evaporator"_tag,
                                      "condenser"_tag,
                                      "liquid_subcooler"_tag,
                                      "discharge_desuperheater"_tag,
                                      "suction_superheater"_tag,
                                      "interstage_cooler"_tag,
                                      "ice_machine"_tag};

/// A component reaches the unit when its section closes: without the end it would be missing in the answer, and nobody
/// would be told.
Decoding check_components_are_closed() {
  const auto open = std::ranges::find_if(component_sections, is_open);
  if (open == std::end(component_sections)) return element_decoded;
  // The result of the search is used without a test, so the component sections must all stand in
  // elements::tags.
  return refuse("section is not closed - ", std::ranges::find(elements::tags, *open, &elements::Tag::number)->name);
}

// The flags are indexed with the section's number less first_section; a new section must widen the
// array or the build stops here.
static_assert(std::extent_v<decltype(records::JobRequest::open_section)> == elements::last_section - first_section + 1);

Decoding open_section(Int section) {
  auto& job = job_request;
  order::finish_order_row();
  if (std::ranges::count(component_sections, section) != 0) {
    // The test works because element_decoded is 0. Components can't be nested: a condenser that
    // opens inside an evaporator is refused.
    if (const Decoding refused = check_components_are_closed()) return refused;
    job.component_seen = true;
  }
  // Set only after the check above, which would otherwise find this section itself open.
  job.open_section[section - first_section] = true;
  if (section == "order_data"_tag) job.has_order_data = true;
  if (section == "compressor"_tag) {
    open_compressor();
    return element_decoded;
  }
  if (section == "hot_side"_tag) job.side = job.hot_side;
  if (section == "cold_side"_tag) job.side = job.cold_side;
  // Stays set when cascade_exchanger closes; close_exchanger clears it at the end of the exchanger
  // around it.
  if (section == "cascade_exchanger"_tag) job.cascade_section = true;
  open_exchanger(section);
  return element_decoded;
}

Decoding close_section(Int section) {
  auto& job = job_request;
  order::finish_order_row();
  if (section == "compressor"_tag && is_open(section)) {
    Text<128> message;
    const Status status = close_compressor(message);
    // Cleared before the status is looked at, so that a refused compressor doesn't count as open
    // afterwards.
    job.open_section[section - first_section] = false;
    if (status == 0) return element_decoded;
    job.log_line = message.view();
    return compressor_refused;
  }
  // A closing tag without its opening one must not store the working copies, which still hold the
  // exchanger read before.
  if (is_open(section)) close_exchanger(section);
  job.open_section[section - first_section] = false;
  return element_decoded;
}

// --- End of the request ---

/// Makes a refrigerant of the request ready. It takes a millisecond, so it is not done for every element that names
/// one.
void set_up_refrigerant(Int slot, Int code) {
  // The setup works on the current slot, so that one is switched for the call and put back at the
  // end; other code goes on with the slot it had.
  Int& current_slot = records::medium_slots.current_slot;
  const Int former_slot = current_slot;
  current_slot = slot;
  // A job can't compose a mixture of its own: that must not become the fluid of the job before.
  refrig::current_slot().component_count = 0;
  Status unused;  // every computation sets its refrigerants up again and reports a failure
  refrig::set_up_fluid(code, unused);
  current_slot = former_slot;
}

/// Percentages of the wanted capacity.
void correct_limits(Real& lower, Real& upper) {
  // Limits of 0 and 0 become 90 and 100, and 95 with 90 becomes 95 with 105. The negated tests
  // also catch a value that is not a number. As lower is at most 100, the cap of 500 can't bring
  // upper below it.
  if (!(lower >= 1 && lower <= 100)) lower = 90;
  if (!(upper > lower)) upper = lower + 10;
  upper = std::min(upper, 500.0f);
}

void finish_compressor_selection() {
  auto& request = unit_order_link.compressor_request;
  (request.capacity_basis == request.for_heating ? request.heating_capacity : request.cooling_capacity) =
      job_request.capacity;
  // The stage named last counts; reset_request has put it to high for this mode in case none is
  // named.
  request.low_stage = job_request.current_stage == Stage::low;
  correct_limits(request.lower_limit, request.upper_limit);
}

void finish_chiller_selection() {
  auto& settings = unit_order_link.compressor_request;
  auto& request = unit_order_link.chiller_request;
  // Reciprocating and screw asked for together mean any kind. With neither flag set the kind is
  // left as it was.
  if (settings.single_recip || settings.screw) {
    request.compressor_kind =
        settings.single_recip ? (settings.screw ? request.any_kind : request.reciprocating) : request.screw;
  }
  // Corrects the settings in place, so it has to come before they are copied to the chiller's
  // request.
  correct_limits(settings.lower_limit, settings.upper_limit);
  request.lower_limit = settings.lower_limit;
  request.upper_limit = settings.upper_limit;
  request.line_frequency = settings.frequency_code == settings.at_60_hz ? 60 : 50;
  request.max_number = settings.max_number;
  request.refrigerant_code = records::refrigerant_selection.code;
  request.refrigerant_name = records::refrigerant_selection.designation.view();
}

void load_exchanger_models() {
  using exchanger::Position;
  for (const Position position :
       {Position::evaporator, Position::condenser, Position::subcooler, Position::desuperheater}) {
    records::ExchangerEntry& entry = *exchanger::find_position(position)->entry;
    // A blank type code means that the request has no such exchanger.
    if (entry.type_code.blank()) continue;
    Text<20> class_code;
    exchanger::LoadFailure unused;
    Status status;
    exchanger::load_model(position, entry.type_code, entry.model, class_code, unused, status);
    // A model that fails to load gets no new class code, and the failure isn't reported here. The
    // saturation temperature is estimated all the same.
    if (status == 0) records::put_class_code(entry, class_code);
    if (position == Position::evaporator || position == Position::condenser)
      unit::estimate_saturation_temperature(position);
  }
}

bool has_component() {
  auto& d = component_definitions;
  return records::has_compressor(Stage::high) || records::has_compressor(Stage::low) ||
         std::ranges::any_of(d.exchanger.all(), [](const auto* entry) { return !entry->type_code.blank(); });
}

void finish_unit_computation() {
  settle_exchangers();
  load_exchanger_models();
  records::UnitDefinitionHead& head = records::unit_definition.head;
  if (head.is_cascade()) {
    head.cascade_difference = head.interstage_approach;
    head.cascade_switch = true;
    // The cold side of the interstage exchanger takes the request's main refrigerant, replacing
    // whatever medium stood there.
    records::unit_definition.cascade.interstage.cold_medium = records::refrigerant_selection.code;
  }
}

}  // namespace

void start_request() {
  job_request = {};
  job_request.computation_mode = job_mode::none;
  records::program_paths.run_kind = run::none;
  for (const Stage stage : records::both_stages) {
    component_definitions.repeat_switch[stage] = false;
    component_definitions.repeat_count[stage] = 0;
  }
  unit_order_link.compressor_number = 0;
  unit_order_link.compressor_request = {};
  // The chiller's request is cleared field by field; its limits, frequency, number and refrigerant
  // are written anew by finish_chiller_selection.
  unit_order_link.chiller_request.side[evaporator_side] = unit_order_link.chiller_request.side[condenser_side] = {};
  unit_order_link.chiller_request.unit_family = "";
  unit_order_link.chiller_request.compressor_kind = 0;
  for (auto& request : unit_order_link.exchanger_request) request = {};
  records::unit_definition.head.cascade_switch = false;
  records::unit_definition.head.marine_option = false;
  order::start_order_intake();
}

void reset_request(Int computation_mode) {
  component_definitions.compressor.high = component_definitions.compressor.low = {};
  stage_data.stage.high = default_stage(-10, 35, 2);
  // The low stage condenses at -10, the evaporating temperature of the high stage, so the defaults
  // of the two fit together.
  stage_data.stage.low = default_stage(-40, -10, 0);
  job_request.default_stage = stage_data.stage.high;
  // Blanking the type code is enough to remove an exchanger: has_component, load_exchanger_models
  // and settle_exchangers all go by it.
  for (auto* entry : component_definitions.exchanger.all()) entry->type_code = "";
  if (computation_mode != job_mode::compressor_selection) return;
  job_request.current_stage = Stage::high;
  // Selection settings that stand before computation_mode are lost here, so in this mode they have
  // to follow it.
  unit_order_link.compressor_request = {};
}

Decoding decode_element() {
  auto& job = job_request;
  // Cleared for each element, so that a line of the log can't be taken for the next element's.
  job.log_line = "";
  const Int tag = job.element.number;
  if (tag >= first_section && tag <= elements::last_section) {
    if (job.element.closing) return close_section(tag);
    const Decoding opened = open_section(tag);
    // A section that opens and closes in one line gets no closing element of its own, so it is
    // closed here. A refused opening is passed on instead.
    return opened == element_decoded && is_empty_section(job.element) ? close_section(tag) : opened;
  }
  // It takes back what stands before it.
  if (tag == "computation_mode"_tag && job.component_seen)
    return refuse("computation_mode must stand before components");

  ElementValue value(job.element.value);
  // Noted whatever section is open, for finish_compressor_selection; the last capacity wins. The
  // decoders below still get the value for their own records.
  if (tag == "capacity"_tag) value.read(job.capacity);
  // The first decoder that knows the tag takes it, so the order settles shared tags: a compressor
  // is asked before the exchangers, and control elements come before both.
  const bool known = decode_control_element(tag, value) || decode_selection_element(tag, value) ||
                     decode_order_element(tag, value) || take_compressor_element(tag, value) ||
                     decode_exchanger_element(tag, value);
  // Can be tested only now, since it is reading that shows whether the text is a number.
  if (value.is_unreadable()) {
    return refuse("work file read error - tag =" + base::format_value(tag, "I4") + " - ", value.text());
  }
  // Elements outside the sections that they belong to mean nothing; this one has no meaning anywhere.
  if (known || tag != "refrigerant_designation_low_stage"_tag) return element_decoded;
  job.log_line = "unknown tag number = " + base::format_value(tag, "I4") + " - " + std::string(value.text());
  return element_unknown;
}

Decoding finish_request() {
  const Int mode = job_request.computation_mode;
  if (mode == job_mode::kill) return element_decoded;
  if (const Decoding refused = check_components_are_closed()) return refused;
  // What a transfer has cut off would be missing in the price.
  const bool is_cut_off = !job_request.element.closing;
  // The last line of a request counts as closing, while the end of the file doesn't. Other
  // sections than components and order_data may stay open without a refusal.
  if (is_cut_off && is_open("order_data"_tag)) return refuse("section is not closed - ", "order_data");
  if (mode == job_mode::unit_computation && !has_component()) return refuse("no component defined");

  // No further section border follows that would finish the last order row, so it is done here,
  // ahead of the header items.
  order::finish_order_row();
  order::copy_header_items();
  set_up_refrigerant(1, records::refrigerant_selection.code);
  const Int low_stage_code = records::unit_definition.head.low_stage_refrigerant_code;
  // A code of 0 means that the low stage has no refrigerant of its own.
  if (low_stage_code != 0) set_up_refrigerant(8, low_stage_code);
  if (mode == job_mode::compressor_selection) finish_compressor_selection();
  if (mode == job_mode::chiller_selection) finish_chiller_selection();
  if (mode == job_mode::unit_computation) finish_unit_computation();

  Int& run_kind = records::program_paths.run_kind;
  // The order section turns a plain computation into one with an order, even if it was empty;
  // selections are not changed by it.
  if (run_kind == run::computation && job_request.has_order_data) run_kind = run::computation_with_order;
  if (run_kind == run::computation || run_kind == run::computation_with_order) {
    records::project_data.project_title = job_request.project_title;
  } else if (run_kind > run::computation) {
    // Relies on the numbering of the run kinds: those above computation, apart from the one with
    // an order, are selections. A lower kind stores no title.
    records::unit_definition.selection_title = job_request.project_title;
  }
  for (const Stage stage : records::both_stages) {
    // Overwrites the family that the stage's compressor was given in the request.
    if (component_definitions.repeat_switch[stage]) component_definitions.compressor[stage].family_code = "MULT";
  }
  return element_decoded;
}

}  // namespace xmlio
