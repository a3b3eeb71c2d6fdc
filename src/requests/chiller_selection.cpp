/*
 * Selects chillers for a request by computing each project of a template file as a unit and
 * listing those whose capacity, alone or multiplied, meets the wanted one. `select_chillers` opens
 * three lists and hands over to `ChillerSelection::run`, which collects the candidates and passes
 * them one by one to `compute`. That loads the project, overwrites its duty with the request,
 * checks compressor and exchangers, computes, saves and lists. The steps communicate through the
 * global records, so their order matters: loading must come before adapting, and adapting before
 * the checks and the computation.
 */
#include "requests/chiller_selection.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/common/positions.h"
#include "models/definition_check.h"
#include "platform/channels.h"
#include "project/default_project.h"
#include "project/project_file.h"
#include "project/templates.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/medium_slots.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/progress.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/selection_files.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "refrig/properties/plant_pressures.h"
#include "requests/selection_list.h"
#include "requests/unit_computation.h"
#include "unit/setup/exchanger_check.h"

namespace requests {

namespace {

using records::condenser_side;
using records::evaporator_side;

namespace message = records::message;
using platform::write_line;
using records::Messages;
using records::project_data;
using records::Stage;

// The list and detail channels get a heading line from `open_lists`; the answer channel gets only
// result lines and messages.
constexpr Int list_channel = 81, detail_channel = 82, answer_channel = 83;
constexpr Real condenser_difference = 4;  // K between condensing temperature and water outlet
constexpr std::size_t most_messages = 32;
constexpr std::string_view project_error = "Project or template error !";

/// A family of chillers: its template file, and how far below the cooled medium its evaporators boil.
struct Family {
  std::string_view name;
  bool for_water;
  std::string_view file;
  Real evaporator_difference;  // K
};
constexpr Family families[] = {
    {"GLC", true, "GLC unit (water)", 3},           {"GLC", false, "GLC unit (Eth.gl.30%)", 3},
    {"GLACORIN", true, "Glacorin unit (Water)", 4}, {"GLACORIN", false, "Glacorin unit (Water)", 4},
    {"MEQT", true, "MEQT unit (Water)", 3},         {"MEQT", false, "MEQT unit (Eth.gl.30%)", 3},
};

/// Any other name is that of a template file.
Family find_family(std::string_view name, Int medium) {
  for (const Family& family : families) {
    // Both name and medium must match: GLC with water takes "GLC unit (water)", with any other
    // medium the glycol template. Names are compared in upper case, as the caller has converted
    // them.
    if (family.name == name && family.for_water == (medium == records::medium::water)) return family;
  }
  return {name, false, name, 3};
}

// `title` selects the project to load from the template; `name` is what the lists and the progress
// text show.
struct Candidate {
  Text<24> title, name;
};

// A chiller that is skipped or refused still gives `next`; only `stopped` and `failed` end the
// loop over the candidates.
enum class Step { next, stopped, failed };

// Lives for one selection. It keeps references to the caller's action field and callback, so both
// must outlive it.
class ChillerSelection {
 public:
  ChillerSelection(const ActionField& action, const std::function<void()>& on_computed)
      : action_(action), on_computed_(on_computed) {}

  Status run();

 private:
  Step fail(std::string_view reason) const {
    action_.show(reason);
    return Step::failed;
  }
  Step compute(const Candidate& candidate, Int position);
  Status read_candidate(const Candidate& candidate);
  void adapt_to_request();
  bool store(const Candidate& candidate);
  Step list(const Candidate& candidate, Status computed);
  void keep_messages();
  void write_messages();

  const ActionField& action_;
  const std::function<void()>& on_computed_;
  records::ChillerRequest& request_ = records::unit_order_link.chiller_request;
  // Must be declared before `family_`: for an unknown family, the string views in `family_` point
  // into this string, and members are initialised in order of declaration.
  const std::string family_name_ = base::upper_case(request_.unit_family);
  const Family family_ = find_family(family_name_, request_.side[evaporator_side].medium);
  std::vector<Candidate> candidates_;
  Text<256> template_file_;
  std::vector<std::string> messages_;  // of the first chiller with errors
  std::string refusal_;                // of a chiller that can't take the refrigerant
};

/// Each candidate starts as a request does: from the default project, and with nothing of the one before.
Status ChillerSelection::read_candidate(const Candidate& candidate) {
  // A copy, not a reference: it carries the request and its running result count across the
  // restore. `request_` refers to the same record and stays valid.
  const auto link = records::unit_order_link;
  project::restore_default_project();
  records::unit_order_link = link;
  // Needed for each candidate, because `store` has pointed this record at the chiller project file
  // for the one before.
  records::poller_state.user_data_file = template_file_;
  project_data.user_code = "UNIT";
  project_data.project_title = candidate.title;
  return project::load_project();
}

void ChillerSelection::adapt_to_request() {
  auto& stage = records::stage_data.stage.high;
  const auto& compressor = records::component_definitions.compressor.high;
  // Water leaving at 6 °C gives an evaporating temperature of 3 °C with a difference of 3 K; on
  // the other side, a condenser outlet of 35 °C gives 39 °C.
  stage.evaporating_temperature = request_.side[evaporator_side].outlet_temperature - family_.evaporator_difference;
  stage.condensing_temperature = request_.side[condenser_side].outlet_temperature + condenser_difference;
  records::refrigerant_selection.code = request_.refrigerant_code;
  records::refrigerant_selection.designation = request_.refrigerant_name.view();
  if (!compressor.has_converter()) {
    // The limit just below 60 keeps float rounding from turning a 60 Hz request into a 50 Hz one.
    // At 50 Hz the shaft speed of the loaded project stays; with a converter neither frequency nor
    // speed is touched.
    const bool slow = request_.line_frequency < 59.9f;
    records::exchanger_data.motor.high.line_frequency = slow ? 50 : 60;
    if (!slow) stage.shaft_speed = compressor.is_screw() ? 59.2f : 29.2f;
  }
  // Both arrays keep the order of `request_.side`, evaporator first, as the loop uses one index
  // for all three.
  records::TwoPhaseDuty* const duties[] = {&records::unit_equipment.evaporator, &records::unit_equipment.condenser};
  auto& exchangers = records::component_definitions.exchanger;
  records::ExchangerEntry* const entries[] = {&exchangers.evaporator, &exchangers.condenser};
  for (int i : {0, 1}) {
    const auto& side = request_.side[i];
    auto& duty = *duties[i];
    duty.medium = side.medium;
    entries[i]->medium_name_2 = records::medium_name(side.medium);
    duty.inlet_temperature = side.inlet_temperature;
    duty.outlet_temperature = side.outlet_temperature;
    duty.reference_temperature = side.freezing_temperature;
    duty.companion_value = side.concentration;
    duty.definition_selector = side.definition_selector;
    // The temperatures are given and the flow is the unknown, so the computation has to find it;
    // `list` reads the result from the same duty records.
    duty.rating_unknown = records::unknown::flow;
    duty.flow = 0;
  }
}

/// A unit would refuse the others. Whether a blend glides is known once it is set up.
bool exchangers_suit_refrigerant() {
  Status status = 0;
  refrig::set_up_plant_media(status);
  if (status != 0) return true;  // the computation says why
  records::medium_slots.current_slot = 1;
  using exchanger::Position;
  // Stops at the first exchanger that is refused, so the condenser isn't checked after a refused
  // evaporator.
  return std::ranges::all_of(std::array{Position::evaporator, Position::condenser}, [](Position place) {
    return unit::check_exchanger(place, exchanger::entry_of(place)) == 0;
  });
}

Step ChillerSelection::compute(const Candidate& candidate, Int position) {
  const std::string name = candidate.name.str();
  if (read_candidate(candidate) != 0) return fail(project_error);
  const bool is_screw = records::component_definitions.compressor.high.is_screw();
  // Skips a chiller only if the request names the opposite kind of compressor; any other value of
  // `compressor_kind` lets both kinds through.
  if (request_.compressor_kind == (is_screw ? request_.reciprocating : request_.screw)) {
    write_line(detail_channel, name + " - skipped");
    return Step::next;
  }
  adapt_to_request();
  Text<128> refusal;
  if (models::check_compressor_definition(records::refrigerant_selection.designation, Stage::high, refusal) != 0) {
    write_line(detail_channel, name + " - compressor/refrigerant error");
    // Only the first compressor refusal is kept, whereas an exchanger refusal below replaces
    // whatever stands here. `run` shows the text only if there is no result and no other message.
    if (refusal_.empty()) refusal_ = "ERROR - " + refusal.str();
    return Step::next;
  }
  if (!exchangers_suit_refrigerant()) {
    write_line(detail_channel, name + " - exchanger/refrigerant error");
    refusal_ = "ERROR -" + records::exchanger_results.message_line.str();
    return Step::next;
  }
  action_.show(base::format_line("('computing ',I2.2,' of ',I2.2,' - ',A)", {position, Int(candidates_.size()), name}));
  // A status other than 0 doesn't end the selection: it goes into the detail line, and the
  // messages decide on the remark.
  const Status computed = compute_unit(RunMode::candidate);
  // Tested before the callback and the saving, so a computation that was broken off is neither
  // reported as computed nor stored.
  if (records::unit_messages.has(message::unit::stopped)) return Step::stopped;
  // The callback must hold a function; an empty `std::function` would throw here.
  on_computed_();
  if (!store(candidate)) return fail(project_error);
  return list(candidate, computed);
}

bool ChillerSelection::store(const Candidate& candidate) {
  // `save_project` takes no arguments, so file, code and title are set in the records first. They
  // stay changed until the next candidate or the end of `select_chillers`.
  records::poller_state.user_data_file = records::selection_files.chiller_project.view();
  project_data.user_code = "TEMP";
  project_data.project_title = candidate.title;
  return project::save_project() == 0;
}

/// Lists the chiller for each number of units that gives the wanted capacity.
Step ChillerSelection::list(const Candidate& candidate, Status computed) {
  // What a selection can't know yet: the nozzles and the liquid separator of the plant.
  Messages{records::message_slot::evaporator}.clear({message::evaporator::too_few_cassettes,
                                                     message::evaporator::separator_failed,
                                                     message::evaporator::nozzle_geometry_failed});
  Messages{records::message_slot::condenser}.clear(
      {message::evaporator::too_few_cassettes, message::evaporator::nozzle_geometry_failed});
  Logical errors, warnings, notes;
  // Has to follow the clearing above, or the removed messages would still count towards the remark
  // and the error total.
  records::find_messages(records::message_slot::all, 0, errors, warnings, notes);
  if (errors && messages_.empty()) keep_messages();
  // The most serious kind wins: a chiller with errors and warnings is remarked as "error(s)".
  const Text<64> remark = errors ? "error(s)" : warnings ? "warning(s)" : notes ? "comment(s)" : "";
  const Text<16> name = candidate.name.view();
  const Real capacity = records::unit_results.plant.cooling_capacity;
  const auto detail = base::format_line("(1X,A16,'-',3X,F8.1,3X,I3,3X,A64)", {name, capacity, computed, remark});
  if (write_line(detail_channel, detail) != 0) return fail("log file write error !");

  const Real wanted = request_.side[evaporator_side].capacity;
  const auto& [evaporator, condenser] = request_.side;
  for (Int number = 1; number <= request_.max_number; ++number) {
    // With 500 kW wanted and 180 kW per chiller, one to three units give 36, 72 and 108 %; limits
    // of 90 and 115 list only the three. Without a wanted capacity the percentage is 0 instead of
    // a division by zero.
    const Real percentage = wanted > 0 ? Real(number) * capacity / wanted * 100 : 0.0f;
    // One chiller can pass for several numbers of units and then gets a line for each. The negated
    // test also drops a NaN percentage.
    if (!(percentage >= request_.lower_limit && percentage <= request_.upper_limit)) continue;
    ++request_.result_count;
    // A chiller with errors stays in the answer with its percentage, but -999.0 takes the place of
    // the total capacity.
    const Real total = errors ? -999.0f : Real(number) * capacity;
    // The computed flow is that of one unit, so three units at 0.01 are listed with 0.03.
    const auto flow = [number](const records::TwoPhaseDuty& duty) { return Real(number) * duty.flow; };
    const auto answer =
        base::format_line("(1X,A16,I4,F10.1,F10.1,F10.1,F10.1,F10.6,F10.1,F10.1,F10.6)",
                          {name, number, percentage, total, evaporator.inlet_temperature, evaporator.outlet_temperature,
                           flow(records::unit_equipment.evaporator), condenser.inlet_temperature,
                           condenser.outlet_temperature, flow(records::unit_equipment.condenser)});
    const auto line =
        base::format_line("(1X,A16,A1,I4,A1,F8.1,A1,A64)", {name, "\t", number, "\t", percentage, "\t", remark});
    if (write_line(answer_channel, answer) != 0 || write_line(list_channel, line) != 0)
      return fail("selection file write error !");
  }
  return Step::next;
}

void ChillerSelection::keep_messages() {
  // Empties the texts first, so that the loop below finds only the errors that the second call
  // writes.
  records::report_messages(records::message_slot::all, records::ReportOption::clear_texts);
  records::report_messages(records::message_slot::all, records::ReportOption::errors_only);
  for (const auto& slot : records::message_register.slot) {
    for (const auto& text : slot.free_text) {
      // The same text can stand in several slots and is kept once. Texts beyond `most_messages`
      // are dropped.
      const bool known = std::find(messages_.begin(), messages_.end(), text.view()) != messages_.end();
      if (!text.blank() && !known && messages_.size() < most_messages) messages_.push_back(text.str());
    }
  }
}

void ChillerSelection::write_messages() {
  constexpr Int most_errors = 10;  // that the answer can hold
  Int errors = 0;
  for (const auto& message : messages_) {
    write_line(list_channel, " " + message);
    write_line(answer_channel, " " + message);
    // Other messages are written too but don't count. The cap holds at 10, so 12 error texts add
    // only 10 to the result count.
    if (message.find("ERROR") != std::string::npos) errors = std::min(errors + 1, most_errors);
  }
  request_.result_count += errors;
}

Status ChillerSelection::run() {
  project::open_template(family_.file);
  // Keeps the file name that `open_template` has left in the record, for `read_candidate` to set
  // again later.
  template_file_ = records::poller_state.user_data_file;
  for (int i = 0; i < 100; ++i) {
    if (!project_data.sorted_titles[i].blank()) {
      // Both arrays share the index. The entries are copied out before the loop, so it doesn't
      // depend on these records while candidates are loaded.
      candidates_.push_back({project_data.sorted_titles[i], project_data.title_list[i]});
    }
  }
  if (candidates_.empty()) {
    action_.show(project_error);
    return 2;
  }

  RequestMessages window;
  Step step = Step::next;
  for (std::size_t i = 0; i < candidates_.size() && step == Step::next; ++i) {
    // A stop request is looked for before each candidate; one that comes during a computation
    // shows up as a message in `compute`. Positions shown to the user start at 1.
    step = window.stop_requested() ? Step::stopped : compute(candidates_[i], Int(i) + 1);
  }
  if (request_.result_count == 0 && messages_.empty() && !refusal_.empty()) messages_.push_back(refusal_);
  // Runs after a stop or a failure too, so messages collected until then still reach the lists.
  write_messages();
  if (step == Step::stopped) {
    action_.show("selection aborted !");
    return 1;
  }
  if (step == Step::failed) return 2;
  action_.show(request_.result_count > 0 ? "selection completed !" : "none selected - please raise tolerance !");
  return 0;
}

bool open_lists() {
  const auto& files = records::selection_files;
  // The chain ends at the first channel that can't be opened, and the selection then isn't
  // started.
  return open_list(list_channel, files.chiller_list,
                   " Chiller type                No.        Cap.%          remark (truncated)") &&
         open_list(detail_channel, files.chiller_details, " Chiller type         Cap.(kW) cv0480 remark (truncated)") &&
         platform::open_channel(answer_channel, files.chiller_answer_list, platform::Opening::any) == 0;
}

}  // namespace

Status select_chillers(const ActionField& action, const std::function<void()>& on_computed) {
  // The selection overwrites these three values for each candidate, so they are copied here and
  // put back at the end, whatever the status. This function restores no other project record.
  const auto file = records::poller_state.user_data_file;
  const auto code = project_data.user_code;
  const auto title = project_data.project_title;
  // `list` and `write_messages` only add to this count, so it must start at 0.
  records::unit_order_link.chiller_request.result_count = 0;
  records::report_progress(-1);
  Status status = open_lists() ? ChillerSelection(action, on_computed).run() : 2;
  records::report_progress(-2);
  for (Int channel : {list_channel, detail_channel, answer_channel}) {
    // The close comes first in the condition, so each channel is closed even after an error. A
    // failed close turns success into 2 but leaves an earlier status, such as 1 for a stop, as it
    // is.
    if (platform::close_channel(channel) != 0 && status == 0) status = 2;
  }
  records::poller_state.user_data_file = file;
  project_data.user_code = code;
  project_data.project_title = title;
  return status;
}

}  // namespace requests
