/*
 * Runs the plant's cycle calculation once for each candidate compressor at each of its speeds, and
 * lists those whose capacity falls within the requested limits. A step takes the next speed, or
 * the next candidate when the speeds are used up, rates one machine and from that result works out
 * how many machines fit. The shared stage record is the workspace: it is refilled from a copy of
 * the job's conditions before each rating and gets that copy back at the end. The driving loop
 * repeats steps until the candidates run out, a list can't be written or the user stops it.
 */
#include "requests/compressor_selection.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "models/definition_check.h"
#include "models/drive_speeds.h"
#include "models/model_code.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "records/message_register.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "refrig/common/fluid_slots.h"
#include "requests/compressor_selection_list.h"
#include "requests/request_messages.h"
#include "requests/selection_list.h"
#include "unit/cycle/plant_cycle.h"

namespace requests {

namespace {

namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;
namespace transmission = records::transmission;
namespace drive = records::drive;
using records::CompressorKind;
using records::Stage;

constexpr Int usual_oil = 351;
constexpr Real closed_economizer_approach = 8.0f;  // K
// Stands for a calculation that ended without an error but also without a finished cycle. Being
// other than 0, it keeps the candidate out of the list.
constexpr Status not_rated = 999;

}  // namespace

struct CompressorSelection::State {
  const records::CompressorSelectionRequest& request = records::unit_order_link.compressor_request;
  const Stage stage = request.low_stage ? Stage::low : Stage::high;
  const Int slot = records::stage_slot(stage);
  // Copied when the state is built, before a candidate touches the record. The initialiser uses
  // `stage`, so it must stay declared after it.
  const records::StageRecord given = records::stage_data.stage[stage];
  const Int frequency = request.frequency_code == request.at_60_hz ? 60 : 50;
  std::vector<Candidate> candidates;
  // Index of the candidate to take next; the one being rated is therefore at `next - 1`.
  std::size_t next = 0;
  models::SpeedQuery speeds;  // of the current candidate
  int speed_index = 0;
  // The first is set by any rating, even a failed one, and protects its messages; the second needs
  // a finished cycle, and without one the list gets the reasons instead.
  bool any_rated = false, any_converged = false;
  std::optional<SelectionLists> lists;

  records::CompressorDefinition& definition() const { return records::component_definitions.compressor[stage]; }
  records::StageRecord& record() const { return records::stage_data.stage[stage]; }

  bool take_candidate(const Candidate& candidate);
  bool allows_injection() const {
    return stage == Stage::high ? definition().allows_high_stage_injection()
                                : definition().allows_low_stage_injection();
  }
  Status rate(const Candidate& candidate, Real speed, Int number = 1, Real load = 100);
  Real slow_down(const Candidate& candidate, Real speed, Int number);
  bool list_numbers(const Candidate& candidate, Real speed);
  void write_reasons();
};

CompressorSelection::CompressorSelection() : state_(std::make_unique<State>()) {
  auto& s = *state_;
  auto& definitions = records::component_definitions;
  auto& switches = records::unit_results.switches;
  switches.pressure_mode = switches.cycle_transfer = false;
  definitions.low_stage_only = s.stage == Stage::low;
  definitions.current_stage = s.stage;
  // Both stages start without a compressor and the unit without exchangers; take_candidate() then
  // fills only the stage of the request.
  definitions.compressor = {};
  definitions.exchanger = {};
  records::exchanger_data.motor[s.stage].line_frequency = s.frequency;
  records::medium_slots.current_slot = 1;
  Status status = 0;
  refrig::set_up_fluid(records::refrigerant_selection.code, status);

  s.candidates = list_candidates({.single_reciprocating = s.request.single_recip,
                                  .two_stage_reciprocating = s.request.compound_recip,
                                  .screw = s.request.screw,
                                  .variable_speed = s.request.variable_speed,
                                  .stage = s.stage,
                                  .refrigerant = records::refrigerant_selection.designation,
                                  .refrigerant_code = records::refrigerant_selection.code});
  // Building the lists opens both files and sets the request's line count back to 0.
  s.lists.emplace();
}

/// The answer repeats the conditions of the job, not what the last candidate has made of them.
CompressorSelection::~CompressorSelection() {
  state_->record() = state_->given;
}

/// Puts the candidate into the stage and lists the speeds of its drive. False when it can't be rated.
bool CompressorSelection::State::take_candidate(const Candidate& candidate) {
  auto& compressor = definition();
  compressor = {};
  compressor.family_code = candidate.family_code;
  compressor.model_number = candidate.model_number;
  compressor.length_letter = candidate.size_letter;
  // A reciprocating compressor is defined without its converter.
  const bool converter = candidate.drive_letter == drive::converter && candidate.kind != CompressorKind::screw;
  if (!converter) compressor.drive_letter = candidate.drive_letter;
  record() = given;
  // The job's conditions may carry these values from another machine; rate() hands some of them on
  // from one rating to the next, so they are emptied here for each candidate.
  record().port_number = 0;
  record().fixed_volume_ratio = 0;
  record().efficiency_reference_level = 0;
  Text<60> message;
  const auto refrigerant = records::refrigerant_selection.designation;
  // Why a rating failed tells more than that another model is not made for the refrigerant.
  auto& messages = records::slot_record(slot);
  const auto of_last_rating = messages;
  if (models::check_compressor_definition(refrigerant, stage, message) != 0) {
    if (any_rated) messages = of_last_rating;
    return false;
  }
  models::build_model_code(record().compressor_type_code, compressor.model_number, compressor.length_letter,
                           compressor.drive_letter, stage, "");

  speeds = {.family_code = candidate.family_code,
            .model_number = candidate.model_number,
            .size_letter = candidate.size_letter,
            .kind = candidate.kind,
            .mains_frequency = frequency,
            .drive_letter = request.drive_code == request.belt_drive ? transmission::belt : transmission::direct,
            .model_code = models::stored_model_code(compressor)};
  models::find_drive_speeds(speeds);
  // A converter starts from its highest speed alone, and list_numbers() slows it down from there.
  // Speeds of 1000, 1450 and 1750 rpm leave just 1750.
  if (converter && speeds.count > 0) {
    speeds.speeds[0] = *std::max_element(speeds.speeds, speeds.speeds + speeds.count);
    speeds.count = 1;
  }
  // The converter's letter is filled in only now, after the check, the type code and the speed
  // search have worked without it.
  compressor.drive_letter = candidate.drive_letter;
  speed_index = 0;
  return speeds.count > 0;
}

/// Rates `number` compressors as a stage that runs at `load` (%); `speed` in 1/s.
Status CompressorSelection::State::rate(const Candidate& candidate, Real speed, Int number, Real load) {
  auto& stage_record = record();
  // What belongs to the machine and not to the job is saved across the reset to `given`: type
  // code, volume ratio, both corrections and the reference level. A new field that
  // take_candidate() sets must be added here, or the reset loses it.
  const auto type_code = stage_record.compressor_type_code;
  const auto ratio = stage_record.fixed_volume_ratio;
  const auto corrections = std::pair(stage_record.volumetric_correction, stage_record.isentropic_correction);
  const auto level = stage_record.efficiency_reference_level;
  stage_record = given;
  stage_record.compressor_type_code = type_code;
  stage_record.efficiency_reference_level = level;
  std::tie(stage_record.volumetric_correction, stage_record.isentropic_correction) = corrections;
  stage_record.fixed_volume_ratio = candidate.kind == CompressorKind::screw ? 0.0f : ratio;
  stage_record.port_number = 0;
  stage_record.port_fixed = false;
  stage_record.oil_number = usual_oil;
  stage_record.number_of_compressors = Real(number);
  stage_record.load = load;
  stage_record.shaft_speed = speed;
  stage_record.cooling_capacity = 0;
  // Oil injection stays only when the job asks for it and the machine allows it at this stage;
  // every other case is rated with water cooling.
  if (stage_record.oil_cooling_mode != oil_cooling::injection || !allows_injection())
    stage_record.oil_cooling_mode = oil_cooling::water;
  // What an economizer or the oil of the last candidate left would count for this one.
  stage_record.oil_flow = stage_record.oil_inlet_temperature = 0;
  stage_record.oil_density = stage_record.oil_heat_capacity = 0;
  stage_record.oil_viscosity = stage_record.oil_conductivity = 0;
  // Ammonia (R717) gets an open economizer and other refrigerants a closed one; only the closed
  // one needs a temperature approach.
  stage_record.economizer_mode = !candidate.economizer                                          ? economizer::none
                                 : records::refrigerant_selection.code == records::medium::r717 ? economizer::open
                                                                                                : economizer::closed;
  stage_record.economizer_approach =
      stage_record.economizer_mode == economizer::closed ? closed_economizer_approach : 0.0f;
  records::unit_results.part_load[stage].load = load;

  // Empties the register so that remarks and reasons read later come from this rating alone.
  records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
  auto& flags = records::unit_run_flags;
  flags.cycle_done = false;
  flags.pending = true;
  flags.resume_point = -1;
  Status status = 0;
  // The balance may return before it is done, with status 0 and `pending` still set, and is then
  // called again. The flags above must be reset first, or the loop would judge by the outcome of
  // the last candidate.
  do {
    unit::balance_plant(false, status);
  } while (status == 0 && !flags.cycle_done && flags.pending);
  // A failed rating shows no capacity in the detail list, not a half-calculated one.
  if (status != 0) stage_record.cooling_capacity = 0;
  return flags.cycle_done || status != 0 ? status : not_rated;
}

/// Share of the wanted capacity in %, for `number` compressors.
Real capacity_percentage(const records::CompressorSelectionRequest& request, const records::StageRecord& stage,
                         Int number) {
  if (request.cooling_capacity < 1) return 999;
  const bool heating = request.capacity_basis == request.for_heating;
  const Real given = heating ? stage.condenser_duty : stage.cooling_capacity;
  const Real wanted = heating ? request.heating_capacity : request.cooling_capacity;
  // Two machines of 300 each against 500 wanted give 100 * 2 * 300 / 500 = 120 %. The lower bound
  // of 1 also keeps slow_down() from dividing by zero.
  return wanted > 0 ? std::clamp(100 * Real(number) * given / wanted, 1.0f, 999.0f) : 1.0f;
}

/// Rates `number` compressors whose converters slow down to what is needed, or as far as they can. Answers their share
/// of the wanted capacity in %; 0 when they can't, or would have to stop now and then.
Real CompressorSelection::State::slow_down(const Candidate& candidate, Real speed, Int number) {
  constexpr int most_ratings = 3;  // the heat that is given off doesn't fall just as the load does
  constexpr Real tolerance = 0.5f;
  // The record still holds one machine at full speed here, so its capacity is multiplied by
  // `number`.
  Real percentage = capacity_percentage(request, record(), number), load = 100;
  for (int rating = 0; rating < most_ratings; ++rating) {
    // Scales the load by the miss of the last rating. At 160 % the first load is 62.5 %; if that
    // still gives 104 %, the next is 62.5 * 100 / 104 = 60.1 %.
    load = std::min(load * 100 / percentage, 100.0f);
    if (rate(candidate, speed, number, load) != 0) return 0;
    if (records::Messages{slot}.has(records::message::stage::runs_intermittently)) return 0;
    // The last rating already covered all `number` machines, so its capacity counts once.
    percentage = capacity_percentage(request, record(), 1);
    if (std::abs(percentage - 100) < tolerance) return 100;
    // The record came back with more load than was asked for, so the machine can't go lower and
    // another rating would not help. The share returned is then the one at its lowest load.
    if (record().load > load + tolerance) break;
  }
  return percentage;
}

/// Lists the candidate for each number of compressors that fits. False when the list can't be written.
bool CompressorSelection::State::list_numbers(const Candidate& candidate, Real speed) {
  // slow_down() overwrites the record and the messages, so the full-speed result and its remark
  // are kept for the numbers that need no slowing.
  const records::StageRecord fastest = record();
  const Remark remark = find_remark(slot);
  const bool follows_load = candidate.drive_letter == drive::converter && request.cooling_capacity >= 1;
  // With a converter that gives 55 % alone, two machines give 110 % and are slowed down; three are
  // not tried, because two already reach 100 %.
  for (Int number = 1; number <= request.max_number; ++number) {
    // The last one would stand still.
    if (follows_load && number > 1 && capacity_percentage(request, fastest, number - 1) >= 100) break;
    record() = fastest;
    Real percentage = capacity_percentage(request, fastest, number);
    const bool slowed = follows_load && percentage > 100;
    if (slowed) percentage = slow_down(candidate, speed, number);
    // Goes on with the next number instead of ending, since one machine may be too small where two
    // fit.
    if (percentage < request.lower_limit || percentage > request.upper_limit) continue;
    const auto text = (slowed ? find_remark(slot) : remark).text;
    // The record keeps the speed in 1/s and the list shows rpm: 25 1/s is listed as 1500.
    if (!lists->add({candidate, number, 60 * record().shaft_speed, percentage, record().cop, text})) return false;
  }
  return true;
}

/// Nothing could be rated: the messages say why.
void CompressorSelection::State::write_reasons() {
  // The free texts are cleared before the errors are written into them, so that older texts don't
  // appear as reasons. The register holds the messages of the last rating, if there was one.
  records::report_messages(records::message_slot::all, records::ReportOption::clear_texts);
  records::report_messages(records::message_slot::all, records::ReportOption::errors_only);
  const auto& texts = records::slot_record(slot).free_text;
  if (texts[0].blank()) lists->add_text("No valid compressors found !");
  for (const auto& text : texts) {
    if (!text.blank()) lists->add_text(text);
  }
}

// Does one rating, so that the caller can show progress and look for a stop between two of them.
SelectionStep CompressorSelection::take_step() {
  auto& s = *state_;
  // Candidates that are refused or have no speed are passed over here, so one step may use up
  // several before it rates one.
  while (s.speed_index >= s.speeds.count) {
    if (s.next == s.candidates.size()) {
      // Machines that converged but missed the limits leave a list without reasons; these are
      // written only when no rating finished.
      if (!s.any_converged) s.write_reasons();
      return s.lists->close() ? SelectionStep::finished : SelectionStep::failed;
    }
    if (!s.take_candidate(s.candidates[s.next++])) s.speeds.count = 0;
  }
  const auto& candidate = s.candidates[s.next - 1];
  // The drive speeds are in rpm and the rating wants 1/s: 1500 rpm becomes 25.
  const Real speed = s.speeds.speeds[s.speed_index++] / 60;
  const Status status = s.rate(candidate, speed);
  s.any_rated = true;
  // Written before the status is looked at, so that failed ratings appear in the detail list too.
  s.lists->add_detail(candidate, s.record().cooling_capacity, 60 * speed, status, find_remark(s.slot).code);
  if (status != 0) return SelectionStep::more;
  s.any_converged = true;
  return s.list_numbers(candidate, speed) ? SelectionStep::more : SelectionStep::failed;
}

SelectionStep take_selection_step(CompressorSelection& selection) {
  return selection.take_step();
}

Status select_compressors() {
  for (const Stage which : records::both_stages) {
    auto& stage = records::stage_data.stage[which];
    // Raises a bubble temperature that lies below the condensing temperature: 30 against 35
    // becomes 35. This has to come before the selection is built, which copies the stage record as
    // the conditions for all ratings.
    stage.condensing_bubble = std::max(stage.condensing_bubble, stage.condensing_temperature);
  }
  for (const Stage stage : records::both_stages) records::component_definitions.repeat_switch[stage] = false;
  auto& flags = records::unit_run_flags;
  // With `selection_pending` cleared, the next take_cycle_step() starts a new cycle instead of
  // resuming an old one.
  flags.pending = flags.selection_pending = false;

  CompressorSelection selection;
  RequestMessages messages;
  records::report_progress(-1);
  auto step = SelectionStep::more;
  bool stopped = false;
  while (step == SelectionStep::more && !stopped) {
    records::report_progress(2);
    step = take_selection_step(selection);
    stopped = messages.stop_requested();
  }
  records::report_progress(-2);
  // The outcome of the last step counts before the stop: a failure answers 2 and a finished list 0
  // even if the user stopped during that step. Only a stop with work left answers 1.
  if (step == SelectionStep::failed) return 2;
  return step == SelectionStep::finished ? 0 : 1;
}

}  // namespace requests
