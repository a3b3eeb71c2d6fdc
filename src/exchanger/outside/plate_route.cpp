#include "exchanger/outside/plate_route.h"

#include <algorithm>

#include "records/messages.h"
#include "records/unit_run_flags.h"

namespace exchanger {
namespace {

namespace message = records::message;
using records::Messages;

}  // namespace

void QH1057(Position position, Status& status) {
  status = 1;
  const PositionRow* row = find_position(position);
  if (!row || !row->record) return;
  Messages{row->message_slot}.raise(message::evaporator::library_missing);
  records::edit_free_texts(records::FreeTextOperation::add, row->message_slot,
                           "ERROR - plate library not installed: exchanger not rated");
  status = 2;
}

void QH0895(Status& status) {
  const auto& sections = find_position(Position::evaporator)->record->cassette_number;
  status = 1;
  if (std::max(sections[0], sections[1]) > 2) return;
  QH1057(Position::evaporator, status);
  if (status != 0) status = 2;
}

void QH1125(char stage_letter) {
  const int stage = stage_letter == 'L' ? 1 : 0;
  const Position position = stage ? Position::low_oil_cooler : Position::high_oil_cooler;
  const PositionRow& row = *find_position(position);
  const Messages messages{row.message_slot};
  const bool given = records::stage_data.stage[stage].oil_cooler_selection == records::selection::keep;
  if (given && (row.entry->type_code.blank() || row.entry->model.blank())) {
    messages.raise(message::oil_cooler::none_preselected);
  } else {
    Status status;
    QH1057(position, status);
    row.entry->type_code = "";
    row.entry->model = "";
    messages.raise(message::oil_cooler::none_selected);
    messages.raise(message::oil_cooler::compute_as_subcooler);
  }
  records::unit_run_flags.oil_cooler_done[stage] = true;
}

}  // namespace exchanger
