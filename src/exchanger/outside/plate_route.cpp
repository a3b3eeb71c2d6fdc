/*
 * Takes a position from its records to a solved plate pack and back. Both entry points run through
 * rate, which wipes the traces of the last rating, builds a question, hands it to the solver it
 * was given and then either stores the results or reports the fault. Results are stored only after
 * a rated answer. Every fault goes through one table that gives its message and status, and the
 * same table tells which messages to clear before the next run.
 */
#include "exchanger/outside/plate_route.h"

#include <algorithm>
#include <functional>

#include "base/one_of.h"
#include "exchanger/catalogue/packages.h"
#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/outside/plate_rating.h"
#include "exchanger/outside/plate_results.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

namespace message = records::message;
using records::Construction;

constexpr std::string_view brazed_family = "GX", semi_welded_family = "SW";
constexpr Real usual_outlet_quality = 0.5f;  // of a flooded evaporator
constexpr Real least_superheat = 0.5f;       // K; the library takes no dry evaporator without

/// The route's errors have the same numbers at all its positions, but for those that `message_of` tells apart.
struct FaultRow {
  PlateFault fault;
  records::Message message;
  Status status;
};
// Each fault except `none` needs a row here: report_failure uses the row it finds without
// checking, and forget_last_rating clears only messages that the table leads to.
constexpr FaultRow fault_rows[] = {
    {PlateFault::incomplete_duty, message::evaporator::input, plate_status::wrong_input},
    {PlateFault::no_properties, message::evaporator::medium_unknown, plate_status::wrong_input},
    {PlateFault::frozen, message::evaporator::medium_freezes, plate_status::wrong_input},
    {PlateFault::no_channel_type, message::evaporator::channel_type_missing, plate_status::wrong_input},
    {PlateFault::input_not_written, message::evaporator::temporary_file, plate_status::wrong_input},
    {PlateFault::program_failed, message::evaporator::program_not_run, plate_status::no_report},
    {PlateFault::no_report, message::evaporator::no_report, plate_status::no_report},
    {PlateFault::broken_report, message::evaporator::report_unreadable, plate_status::no_report},
    {PlateFault::refused, message::evaporator::error_in_report, plate_status::refused},
    {PlateFault::too_small, message::evaporator::too_small, plate_status::refused},
};

bool has_two_liquids(Position position) {
  return position != Position::evaporator && position != Position::condenser;
}

// Evaporator and condenser take the table's message. With two liquids an incomplete duty has the
// subcooler's message, and at an oil cooler an unwritten input is told as a missing report.
records::Message message_of(const FaultRow& row, Position position) {
  if (!has_two_liquids(position)) return row.message;
  if (row.fault == PlateFault::incomplete_duty) return message::subcooler::input;
  const bool oil_cooler = position != Position::subcooler;
  return oil_cooler && row.fault == PlateFault::input_not_written ? message::evaporator::no_report : row.message;
}

void forget_last_rating(const PositionRow& row) {
  const records::Messages messages{row.message_slot};
  for (const FaultRow& fault : fault_rows) messages.clear(message_of(fault, row.position));
  // The prefix must stay the same as in report_failure, which adds the text removed here.
  records::edit_free_texts(records::FreeTextOperation::remove, row.message_slot, "ERROR - ");
  std::ranges::fill(row.record->remark_lines, Text<60>());
  // store_remarks appends from this count, so without the reset old remarks would use up the
  // lines.
  row.record->warning_count = 0;
}

Status report_failure(const PositionRow& row, const PlateAnswer& answer) {
  const FaultRow& fault = *std::ranges::find(fault_rows, answer.fault, &FaultRow::fault);
  records::Messages{row.message_slot}.raise(message_of(fault, row.position));
  if (!answer.reason.empty())
    records::edit_free_texts(records::FreeTextOperation::add, row.message_slot, "ERROR - " + answer.reason);
  return fault.status;
}

// Any one of three things asks for a design: a plate entry whose letter is not that for rating, a
// family name in place of a model, or no channel number above 0 on either side.
bool is_to_be_designed(const PositionRow& row) {
  const records::ExchangerRecord& record = *row.record;
  return (row.entry->construction == Construction::plate && record.selection_letter != records::PlateTask::rating) ||
         is_plate_family(row.entry->model) || std::ranges::max(record.channel_number) <= 0;
}

std::vector<std::string> models_of(std::string_view family) {
  std::vector<std::string> models;
  for (const std::string_view model : plate_models)
    if (model.starts_with(family)) models.emplace_back(model);
  return models;
}

/// The plates of a factory-built package are chosen by its compressor.
bool is_package_family(const PositionRow& row) {
  return is_plate_family(row.entry->model) && base::is_one_of(row.entry->type_code, package_plate_types);
}

// A definite model is the only one offered. A family gives all its models, or for a package the
// compressor's standard plate if there is one.
std::vector<std::string> models_to_offer(const PositionRow& row) {
  const Text<6>& model = row.entry->model;
  if (!is_plate_family(model)) return {model.str()};
  const Text<6> standard = is_package_family(row) ? standard_plate(records::component_definitions.compressor.high) : "";
  const std::vector<std::string> models =
      standard.blank() ? models_of(model.characters(1, 2)) : std::vector{standard.str()};
  // Ammonia eats the copper of brazed plates.
  const bool attacked = records::refrigerant_selection.code == records::medium::r717 && !models.empty() &&
                        models.front().starts_with(brazed_family);
  // Looking at the first model is enough, since the list holds either one plate or plates of one
  // family.
  return attacked ? models_of(semi_welded_family) : models;
}

/// Qualities, superheat and the liquid's head. False when the refrigerant has no state at its temperature.
bool describe_boiling(const PositionRow& row, PlateQuestion& question) {
  PlateDuty& duty = question.duty;
  const Real boiling = duty.saturation_temperature;
  records::CycleValues at;
  if (find_refrigerant_states(boiling, row.two_phase_duty->liquid_temperature, 0, at) != 0) return false;
  question.flooded = row.entry->evaporator_form == records::EvaporatorForm::flooded;
  if (question.flooded) {
    question.quality = row.record->vapour_quality > 0 ? row.record->vapour_quality : usual_outlet_quality;
    // Turns the permitted head of liquid into kPa: 2 m at 0.0015 m³/kg is 2 * 9.81 / 0.0015 /
    // 1000, about 13.1 kPa.
    question.side[cold_side].allowed_drop =
        Real(row.record->max_pressure_loss[cold_side] * gravity / at.evaporating_liquid_volume / 1000);
    return true;
  }
  // The share of vapour after expansion, from a heat balance: liquid arriving at 260 between a
  // boiling liquid of 200 and vapour of 400 gives 60 / 200 = 0.3.
  const Real flashed = (at.liquid_enthalpy - at.evaporating_liquid_enthalpy) /
                       (at.evaporating_vapour_enthalpy - at.evaporating_liquid_enthalpy);
  question.quality = std::clamp(flashed, 0.01f, 0.9f);
  // A design cannot lower the temperature to make room for the superheat.
  if (question.design)
    duty.superheat = std::min(duty.superheat, 0.9f * (duty.side[plate_side::secondary].inlet - boiling));
  // The lower limit comes last and so wins over the cap. With the secondary medium at 12 °C and
  // boiling at 2 °C a design keeps at most 9 K, but with no temperature difference left it still
  // asks for 0.5 K.
  duty.superheat = std::max(duty.superheat, least_superheat);
  return true;
}

void describe_pack(const PositionRow& row, PlateQuestion& question) {
  const records::ExchangerRecord& record = *row.record;
  question.margin = record.margin;
  question.models = models_to_offer(row);
  question.material = record.plate_material;
  // No plate is a centimetre thick: such a job has meant mm.
  if (record.plate_thickness > 0)
    question.thickness = record.plate_thickness * (record.plate_thickness > 0.01f ? 1 : 1000);
  // Passes and connections count as at least 1 when the record has none, while the channels may
  // stay 0. The refrigerant's permitted drop is 0 here; only a flooded evaporator gets another
  // one, in describe_boiling.
  for (const int index : {hot_side, cold_side}) {
    question.side[index] = {
        .channel_type = record.channel_type[index].str(),
        .passes = std::max(record.pass_number[index], 1),
        .channels = record.channel_number[index],
        .inlets = std::max(record.inlet_connections[index], 1),
        .outlets = std::max(record.outlet_connections[index], 1),
        .allowed_drop = index == question.refrigerant_side() ? 0 : question.liquid(index).allowed_drop};
  }
}

// The colder end decides: a liquid running from 4 to -2 with a limit of 0 is frozen, but one that
// ends exactly at the limit is not. A side without a density does not count.
bool is_frozen(const PlateSide& side) {
  return media::can_freeze(side.medium) && side.fluid.density > 0 && std::min(side.inlet, side.outlet) < side.reference;
}

// Fills the question in the order its parts depend on each other and stops at the first fault.
// Only a rating needs the channel types.
PlateFault prepare_question(const PositionRow& row, PlateQuestion& question) {
  question.design = is_to_be_designed(row);
  if (!question.design && std::ranges::any_of(row.record->channel_type, &Text<2>::blank))
    return PlateFault::no_channel_type;
  Status status = 0;
  find_plate_duty(row.position, has_two_liquids(row.position), question.duty, status);
  if (status == plate_duty_status::incomplete) return PlateFault::incomplete_duty;
  // Any other failure of the duty is put down to frost if a side is below its limit, and otherwise
  // to missing properties.
  if (status != 0)
    return std::ranges::any_of(question.duty.side, is_frozen) ? PlateFault::frozen : PlateFault::no_properties;
  describe_pack(row, question);
  if (row.position == Position::evaporator && !describe_boiling(row, question)) return PlateFault::no_properties;
  return PlateFault::none;
}

Status rate(const PositionRow& row, const std::function<PlateAnswer(PlateQuestion&)>& solve) {
  forget_last_rating(row);
  PlateQuestion question;
  if (const PlateFault fault = prepare_question(row, question); fault != PlateFault::none)
    return report_failure(row, {fault});

  PlateAnswer answer = solve(question);
  // A duty that has outgrown the package's standard plate gets a larger one.
  const auto larger = models_of(semi_welded_family);
  // The reason begins with the library's own words because cause_of_refusal strips the error mark.
  // The second attempt is left out when these plates were already offered, as it would ask the
  // same again.
  if (answer.reason.starts_with(no_plate_solution) && is_package_family(row) && question.models != larger) {
    question.models = larger;
    answer = solve(question);
  }
  // Of a frozen liquid the library only says that it has no properties.
  if (answer.fault == PlateFault::refused && std::ranges::any_of(question.duty.side, is_frozen))
    records::Messages{row.message_slot}.raise(message::evaporator::medium_freezes);
  if (!answer.rated()) return report_failure(row, answer);
  store_plate_results(question, answer.report);
  return 0;
}

}  // namespace

void rate_plate_exchanger(Position position, Status& status) {
  constexpr Position with_plates[] = {Position::evaporator, Position::condenser, Position::subcooler,
                                      Position::high_oil_cooler, Position::low_oil_cooler};
  const bool known = std::ranges::find(with_plates, position) != std::end(with_plates);
  // The position is looked up only when it is one of the five; any other gives wrong_input and
  // leaves the records untouched.
  status = known ? rate(*find_position(position), solve_plate_pack) : plate_status::wrong_input;
}

// Has status numbers of its own, so those of rate are only tested for 0 and not passed on.
void rate_plate_evaporator(Status& status) {
  constexpr Status too_many_sections = 1, failed = 2, not_settled = 3;
  const PositionRow& row = *find_position(Position::evaporator);
  const Int sections = std::ranges::max(row.record->cassette_number);
  status = too_many_sections;
  // Leaves before rate, so messages and remarks of an earlier rating stay as they are.
  if (sections > 2) return;
  // Starts as true so that a failure before the solver runs, or with a single section, gives
  // `failed` and not `not_settled`.
  bool settled = true;
  const auto solve = [&](PlateQuestion& question) {
    return sections == 2 ? solve_two_sections(question, settled) : solve_plate_pack(question);
  };
  status = rate(row, solve) == 0 ? 0 : settled ? failed : not_settled;
}

}  // namespace exchanger
