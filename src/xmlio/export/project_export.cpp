/*
 * Writes a job file from the records by way of a draft. export_project finds the kind of job and
 * points document_file at the draft; write_job opens the document, writes three head lines and the
 * part that fits the kind. A computation gets the whole unit with its order, a selection its
 * request. The draft then replaces the target only if all went well.
 */
#include "xmlio/export/project_export.h"

#include <algorithm>

#include "elements/document.h"
#include "order/items/unit_types.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/program_paths.h"
#include "records/unit_definition.h"
#include "records/unit_order_link.h"
#include "records/xml_queue_state.h"
#include "unit/compressors/compressor_store.h"
#include "xmlio/answer/answer_section.h"
#include "xmlio/export/export_compressor.h"
#include "xmlio/export/export_exchangers.h"
#include "xmlio/export/export_order.h"
#include "xmlio/export/export_selections.h"
#include "xmlio/export/job_section.h"
#include "xmlio/job/request_sections.h"

namespace xmlio {

namespace {

namespace run = records::run;
using elements::DocumentOperation;

void export_stage(records::Stage stage) {
  const auto& definitions = records::component_definitions;
  // Without the switch the compressor is written once, as the records hold it. With it, each
  // number from 1 to repeat_count is restored from the store first; the number must be set before
  // the restore. A count of 0 writes nothing.
  if (!definitions.repeat_switch[stage]) return export_compressor(stage);
  for (Int number = 1; number <= Int(definitions.repeat_count[stage]); ++number) {
    records::unit_order_link.compressor_number = number;
    unit::use_compressor_store(unit::StoreOperation::restore, "", stage);
    export_compressor(stage);
  }
}

void export_unit() {
  put_logical("marine_ozlek"_tag, records::unit_definition.head.marine_option);
  for (const auto stage : records::both_stages) export_stage(stage);
  export_evaporator_and_condenser();
  export_cascade_exchangers();
  export_auxiliary_exchangers();
  export_ice_machine();
  export_evaporative_condenser();
  // Comes before export_order, which goes by the unit type codes to decide which stages it writes.
  order::classify_unit();
  export_order();
}

Status write_job(const RequestKind& kind, std::string_view title) {
  Status status;
  elements::open_or_close_document(DocumentOperation::start_input, status);
  // A document that can't be opened ends the job here; otherwise the status returned is that of
  // closing it.
  if (status != 0) return status;
  put_text("project_title"_tag, title);
  put_text("computation_mode"_tag, kind.name);
  put_text("refrigerant_designation"_tag, refrigerant_text());
  if (kind.run_kind == run::computation) export_unit();
  if (kind.run_kind == run::compressor_selection) export_compressor_selection();
  if (kind.run_kind == run::chiller_selection) export_chiller_selection();
  if (kind.run_kind == run::evaporator_selection) export_exchanger_selection(exchanger::Position::evaporator);
  if (kind.run_kind == run::condenser_selection) export_exchanger_selection(exchanger::Position::condenser);
  elements::open_or_close_document(DocumentOperation::finish_input, status);
  return status;
}

}  // namespace

Status export_project(Int run_kind, std::string_view title) {
  // Both kinds are written alike, since export_unit includes the order in any case.
  if (run_kind == run::computation_with_order) run_kind = run::computation;
  const auto kind = std::ranges::find(request_kinds, run_kind, &RequestKind::run_kind);
  // An unknown kind leaves before the file name is touched.
  if (kind == std::end(request_kinds)) return 2;

  // In a work folder, half a file would be taken for a job.
  constexpr std::string_view draft = "export.tmp";
  auto& file = records::xml_queue_state.document_file;
  // A copy, not a reference: the next line overwrites the name in the record.
  const Text<256> target = file;
  file = draft;
  // The copy is tried only after write_job returned 0, so a failed draft never reaches the target.
  // Draft and borrowed name are cleared up below in either case.
  const bool written = write_job(*kind, title) == 0 && platform::copy_file(draft, target) == 0;
  platform::delete_file(draft);
  file = target;
  return written ? 0 : 1;
}

}  // namespace xmlio
