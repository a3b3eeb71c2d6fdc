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
constexpr Real slowest_screw = 16.667f;            // 1/s
constexpr Status not_rated = 999;

}  // namespace

struct CompressorSelection::State {
  const records::CompressorSelectionRequest& request = records::unit_order_link.compressor_request;
  const Stage stage = request.low_stage ? Stage::low : Stage::high;
  const Int slot = records::stage_slot(stage);
  const records::StageRecord given = records::stage_data.stage[stage];
  const Int frequency = request.frequency_code == request.at_60_hz ? 60 : 50;
  std::vector<Candidate> candidates;
  std::size_t next = 0;
  models::SpeedQuery speeds;  // of the current candidate
  int speed_index = 0;
  bool any_rated = false, any_converged = false;
  std::optional<SelectionLists> lists;

  records::CompressorDefinition& definition() const { return records::component_definitions.compressor[stage]; }
  records::StageRecord& record() const { return records::stage_data.stage[stage]; }

  bool take_candidate(const Candidate& candidate);
  Status rate(const Candidate& candidate, Real speed);
  bool list_numbers(const Candidate& candidate, Real speed, std::string_view remark);
  void write_reasons();
};

CompressorSelection::CompressorSelection() : state_(std::make_unique<State>()) {
  auto& s = *state_;
  auto& definitions = records::component_definitions;
  auto& switches = records::unit_results.switches;
  switches.pressure_mode = switches.cycle_transfer = false;
  definitions.low_stage_only = s.stage == Stage::low;
  definitions.current_stage = s.stage;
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
  if (converter && speeds.count > 0) {
    speeds.speeds[0] = *std::max_element(speeds.speeds, speeds.speeds + speeds.count);
    speeds.count = 1;
  }
  compressor.drive_letter = candidate.drive_letter;
  speed_index = 0;
  return speeds.count > 0;
}

/// Rates one compressor at `speed` (1/s) as the only one of its stage.
Status CompressorSelection::State::rate(const Candidate& candidate, Real speed) {
  auto& stage_record = record();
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
  stage_record.number_of_compressors = 1;
  stage_record.load = 100;
  stage_record.shaft_speed = speed;
  stage_record.cooling_capacity = 0;
  if (stage_record.oil_cooling_mode != oil_cooling::injection) stage_record.oil_cooling_mode = oil_cooling::water;
  // What an economizer or the oil of the last candidate left would count for this one.
  stage_record.oil_flow = stage_record.oil_inlet_temperature = 0;
  stage_record.oil_density = stage_record.oil_heat_capacity = 0;
  stage_record.oil_viscosity = stage_record.oil_conductivity = 0;
  stage_record.economizer_mode = !candidate.economizer                                          ? economizer::none
                                 : records::refrigerant_selection.code == records::medium::r717 ? economizer::open
                                                                                                : economizer::closed;
  stage_record.economizer_approach =
      stage_record.economizer_mode == economizer::closed ? closed_economizer_approach : 0.0f;
  records::unit_results.part_load[stage].load = 100;

  records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
  auto& flags = records::unit_run_flags;
  flags.cycle_done = false;
  flags.pending = true;
  flags.resume_point = -1;
  Status status = 0;
  do {
    unit::balance_plant(false, status);
  } while (status == 0 && !flags.cycle_done && flags.pending);
  if (status != 0) stage_record.cooling_capacity = 0;
  return flags.cycle_done || status != 0 ? status : not_rated;
}

/// Share of the wanted capacity in %, for `number` compressors. A variable-speed drive slows down to what is needed:
/// `speed` (1/s) is then lowered.
Real capacity_percentage(const records::CompressorSelectionRequest& request, const records::StageRecord& stage,
                         const Candidate& candidate, Int number, Real& speed) {
  if (request.cooling_capacity < 1) return 999;
  const bool heating = request.capacity_basis == request.for_heating;
  const Real given = heating ? stage.condenser_duty : stage.cooling_capacity;
  const Real wanted = heating ? request.heating_capacity : request.cooling_capacity;
  const Real ratio = wanted > 0 ? Real(number) * given / wanted : 0.0f;
  if (candidate.drive_letter != drive::converter) return std::clamp(100 * ratio, 1.0f, 999.0f);
  if (ratio < 1) return 1;
  const Real slowest = candidate.kind == CompressorKind::screw ? slowest_screw : 0.5f * speed;
  const bool reachable = speed / ratio >= slowest;
  speed = std::max(speed / ratio, slowest);
  return reachable ? 100.0f : 1.0f;
}

/// Lists the candidate for each number of compressors that fits. False when the list can't be written.
bool CompressorSelection::State::list_numbers(const Candidate& candidate, Real speed, std::string_view remark) {
  for (Int number = 1; number <= request.max_number; ++number) {
    Real needed_speed = speed;
    const Real percentage = capacity_percentage(request, record(), candidate, number, needed_speed);
    if (percentage < request.lower_limit || percentage > request.upper_limit) continue;
    if (!lists->add({candidate, number, 60 * needed_speed, percentage, record().cop, remark})) return false;
  }
  return true;
}

/// Nothing could be rated: the messages say why.
void CompressorSelection::State::write_reasons() {
  records::report_messages(records::message_slot::all, records::ReportOption::clear_texts);
  records::report_messages(records::message_slot::all, records::ReportOption::errors_only);
  const auto& texts = records::slot_record(slot).free_text;
  if (texts[0].blank()) lists->add_text("No valid compressors found !");
  for (const auto& text : texts) {
    if (!text.blank()) lists->add_text(text);
  }
}

SelectionStep CompressorSelection::take_step() {
  auto& s = *state_;
  while (s.speed_index >= s.speeds.count) {
    if (s.next == s.candidates.size()) {
      if (!s.any_converged) s.write_reasons();
      return SelectionStep::finished;
    }
    if (!s.take_candidate(s.candidates[s.next++])) s.speeds.count = 0;
  }
  const auto& candidate = s.candidates[s.next - 1];
  const Real speed = s.speeds.speeds[s.speed_index++] / 60;
  const Status status = s.rate(candidate, speed);
  s.any_rated = true;
  const Remark remark = find_remark(s.slot);
  s.lists->add_detail(candidate, s.record().cooling_capacity, 60 * speed, status, remark.code);
  if (status != 0) return SelectionStep::more;
  s.any_converged = true;
  // A compressor on a converter has been rated at its highest speed.
  const Real rated_speed = s.record().shaft_speed;
  return s.list_numbers(candidate, rated_speed, remark.text) ? SelectionStep::more : SelectionStep::failed;
}

SelectionStep QH1773(CompressorSelection& selection) {
  return selection.take_step();
}

Status QH1778() {
  for (const Stage which : records::both_stages) {
    auto& stage = records::stage_data.stage[which];
    stage.condensing_bubble = std::max(stage.condensing_bubble, stage.condensing_temperature);
  }
  for (const Stage stage : records::both_stages) records::component_definitions.repeat_switch[stage] = false;
  auto& flags = records::unit_run_flags;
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
  if (step == SelectionStep::failed) return 2;
  return step == SelectionStep::finished ? 0 : 1;
}

}  // namespace requests
