/*
 * Moves the records of an exchanger between the unit and the working copies in job_request.
 * open_exchanger loads them, the element decoders change them, and close_exchanger stores them in
 * the unit or, in a selection mode, in what the selection asks for. Both find their target through
 * a position row, in which a null pointer means that the exchanger has no such record.
 * settle_exchangers runs once at the end, when compressors and exchangers are all known.
 */
#include "xmlio/job/request_exchangers.h"

#include <algorithm>

#include "elements/tag_dictionary.h"
#include "exchanger/common/positions.h"
#include "records/job_request.h"
#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/stage_view.h"
#include "records/unit_order_link.h"

namespace xmlio {
namespace {

namespace defined_by = records::defined_by;
using elements::operator""_tag;
using exchanger::Position;
using records::ExchangerSelectionRequest;
using records::job_request;
using records::Stage;
using records::TwoPhaseDuty;

using records::condenser_side;
using records::evaporator_side;

/// The exchanger that a section describes.
const exchanger::PositionRow* find_exchanger(Int section) {
  switch (section) {
    case "evaporator"_tag:
      return exchanger::find_position(Position::evaporator);
    case "condenser"_tag:
      return exchanger::find_position(Position::condenser);
    case "liquid_subcooler"_tag:
      return exchanger::find_position(Position::subcooler);
    case "discharge_desuperheater"_tag:
      return exchanger::find_position(Position::desuperheater);
    case "suction_superheater"_tag:
      // The stage is looked up anew at each call, so a stage named inside the section decides
      // where closing stores the superheater.
      return exchanger::find_position(exchanger::superheater_position(job_request.current_stage));
    case "interstage_cooler"_tag:
      return exchanger::find_position(Position::interstage_cooler);
    case "ice_machine"_tag:
      return exchanger::find_position(Position::ice_machine);
    default:
      return nullptr;
  }
}

void store_unit_exchanger(const exchanger::PositionRow& row) {
  // The entry is written without a test, so a row must have one; the other records are optional.
  const auto& job = job_request;
  *row.entry = job.entry;
  if (row.two_phase_duty) *row.two_phase_duty = job.duty;
  if (row.single_phase_duty) *row.single_phase_duty = job.auxiliary;
  if (row.cascade_duty) *row.cascade_duty = job.cascade;
  if (row.record) *row.record = job.exchanger_record;
}

/// A selection has no default for the way in which its brine is given. A concentration must not go unheeded for that.
template <class Side>
Side with_brine_settled(Side side) {
  // A concentration of 30 makes companion the definition unless temperature was chosen expressly.
  // With a concentration of 0 the side comes back unchanged.
  const bool left_open = side.definition_selector != defined_by::temperature;
  if (left_open && side.concentration > 0) side.definition_selector = defined_by::companion;
  return side;
}

void store_selection_request(ExchangerSelectionRequest& request) {
  request = with_brine_settled(job_request.exchanger_request);
  // An offer tells whether its brine is stronger than the job has it. Without any strength the job has mere water.
  Int& selector = request.definition_selector;
  // A reference temperature of -15 without a selector gives temperature; a reference of 0 gives
  // companion.
  if (selector != defined_by::temperature && selector != defined_by::companion)
    selector = request.reference_temperature != 0 ? defined_by::temperature : defined_by::companion;
  request.max_number = std::max<Int>(request.max_number, 1);
  // The refrigerant is copied as it is known when the section closes, so its designation has to
  // stand before that in the job.
  request.refrigerant_name = records::refrigerant_selection.designation.view();
  request.refrigerant_code = records::refrigerant_selection.code;
  request.defined = true;
}

}  // namespace

void open_exchanger(Int section) {
  const exchanger::PositionRow* row = find_exchanger(section);
  if (!row) return;
  // A type code in the row of the current stage means that its superheater has been read already,
  // so this section is taken for the other stage's.
  if (section == "suction_superheater"_tag && !row->entry->type_code.blank()) {
    // Its stage may be named last. It takes nothing over from that of the other stage.
    const bool high = job_request.current_stage == Stage::high;
    row = exchanger::find_position(exchanger::superheater_position(high ? Stage::low : Stage::high));
  }
  auto& job = job_request;
  // Where the row lacks a record, the working copy keeps what the exchanger before left in it.
  // That does no harm to the unit, as closing skips the same null pointers.
  job.entry = *row->entry;
  if (row->two_phase_duty) job.duty = *row->two_phase_duty;
  if (row->single_phase_duty) job.auxiliary = *row->single_phase_duty;
  if (row->cascade_duty) job.cascade = *row->cascade_duty;
  if (row->record) job.exchanger_record = *row->record;
  if (section != "evaporator"_tag && section != "condenser"_tag) return;
  const int index = section == "condenser"_tag ? condenser_side : evaporator_side;
  // Only these two sections can describe a selection or a chiller's water circuit, and both arrays
  // use the same index.
  job.exchanger_request = records::unit_order_link.exchanger_request[index];
  job.chiller_side = records::unit_order_link.chiller_request.side[index];
}

void close_exchanger(Int section) {
  auto& job = job_request;
  const exchanger::PositionRow* const row = find_exchanger(section);
  // Cleared ahead of the test for a row, because oil_rectifier has none and must still end the
  // cascade section.
  if (row || section == "oil_rectifier"_tag) job.cascade_section = false;
  if (!row) return;
  auto& selections = records::unit_order_link;
  switch (job.computation_mode) {
    case records::job_mode::evaporator_selection:
      // In a selection mode nothing is written to the unit, and sections other than the selected
      // exchanger's are dropped.
      if (section == "evaporator"_tag) store_selection_request(selections.exchanger_request[evaporator_side]);
      return;
    case records::job_mode::condenser_selection:
      if (section == "condenser"_tag) store_selection_request(selections.exchanger_request[condenser_side]);
      return;
    case records::job_mode::chiller_selection:
      if (section == "evaporator"_tag)
        selections.chiller_request.side[evaporator_side] = with_brine_settled(job.chiller_side);
      if (section == "condenser"_tag)
        selections.chiller_request.side[condenser_side] = with_brine_settled(job.chiller_side);
      return;
    default:
      store_unit_exchanger(*row);
  }
}

void settle_exchangers() {
  const auto& entries = records::component_definitions.exchanger;
  const Stage lowest = records::lowest_stage();
  if (records::has_compressor(lowest)) {
    TwoPhaseDuty& evaporator = records::unit_equipment.evaporator;
    records::StageRecord& stage = records::stage_data.stage[lowest];
    if (!entries.evaporator.type_code.blank()) {
      // With 5 set for the stage, 8 for the evaporator and 2 for the suction line, the stage gets
      // max(5, 8 + 2) = 10. Without an evaporator it keeps its 5.
      stage.suction_superheat = std::max(stage.suction_superheat, evaporator.superheat + stage.suction_line_superheat);
    }
    evaporator.superheat = stage.suction_superheat;
  }
  for (const Stage stage : records::both_stages) {
    records::ExchangerEntry& superheater = *exchanger::find_position(exchanger::superheater_position(stage))->entry;
    if (superheater.type_code.blank()) continue;
    // A superheater has the refrigerant of its stage on both sides, so both names are the same.
    // This waits until the end because the refrigerant may be named after the section.
    superheater.medium_name_1 = superheater.medium_name_2 = records::medium_name(records::refrigerant_of(stage));
  }
}

}  // namespace xmlio
