/*
 * Builds the answer to a computed job as one text in memory and hands it over whole. The text
 * begins with the job as read at its claim, goes on with the output section, may take in chiller
 * details from a separate document, and closes with the root's end. These parts go through one
 * output channel in that order, while `write_results` steers the shared nesting level in
 * `xml_queue_state`. The values come from the shared records, so the computation must be finished
 * before `write_answer` is called.
 */
#include "poller/jobs/answer_file.h"

#include <algorithm>
#include <sstream>
#include <string>

#include "base/text.h"
#include "elements/element_lines.h"
#include "order/bill/order_block.h"
#include "order/input/reasons.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "poller/jobs/claimed_job.h"
#include "poller/server/log.h"
#include "records/component_definitions.h"
#include "records/job_request.h"
#include "records/poller_state.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/selection_files.h"
#include "records/stage_data.h"
#include "records/unit_order_link.h"
#include "records/xml_queue_state.h"
#include "xmlio/answer/result_blocks.h"

namespace poller {

namespace {

using elements::close_section;
using elements::open_section;
using elements::write_real;
using elements::write_text;
using platform::read_line;
using platform::write_line;
using records::poller_state;

namespace job_mode = records::job_mode;

// `root_start` has no closing bracket, so a root that carries attributes is recognised too.
const std::string root = "DRAV1_POLLER", root_start = "<" + root, root_end = "</" + root + ">";

// Only `line` is turned to upper case, so `text` must be given in upper case or it is not found.
bool holds(const std::string& line, std::string_view text) {
  return base::upper_case(line).find(text) != std::string::npos;
}

/// Copies the job into the answer, its request two columns further to the right and inside the answer's root.
void copy_job(Int answer) {
  // A job that has no root gets its start line just before "<DRAV1_INPUT>"; one that brings its
  // own keeps it as the client wrote it. Clearing the flag after the first insertion keeps the
  // root from being opened twice.
  bool root_is_missing = !holds(job_text(), root_start);
  std::istringstream job(job_text());
  std::string indentation;
  for (std::string line; std::getline(job, line);) {
    // `getline` cuts at the line feed only, so a job with Windows line ends still has the carriage
    // return here.
    if (line.ends_with('\r')) line.pop_back();
    if (holds(line, root_end)) continue;  // comes at the end
    if (holds(line, "<DRAV1_INPUT>")) {
      if (root_is_missing) write_line(answer, root_start + ">");
      root_is_missing = false;
      // This holds for the "<DRAV1_INPUT>" line itself and all lines after it; what stands before,
      // such as the root's start, stays at the margin.
      indentation = "  ";
    }
    write_line(answer, indentation + line);
  }
}

void write_versions(elements::ElementTarget answer) {
  open_section(answer, "version_info");
  constexpr std::string_view programs[] = {"DRAV1_version", "Kesto_version", "S-K_version", "Vahterus_version"};
  for (std::size_t i = 0; i < std::size(programs); ++i) {
    // Names and lines are paired by position: `programs[1]` labels `unit_text_lines[1]`. A change
    // of order on one side alone would put versions under the wrong program. A blank line gets no
    // element.
    const auto& version = records::component_definitions.unit_text_lines[i];
    if (!version.blank()) write_text(answer, programs[i], version);
  }
  write_text(answer, "server_version", poller_state.program_version);
  write_text(answer, "project_title", records::project_data.project_title);
  close_section(answer, "version_info");
}

/// The operating conditions that all listed compressors share.
void write_selection_conditions(elements::ElementTarget answer) {
  // The values are those of the current stage alone. Two elements are named differently from their
  // fields: "evaporator_superheat" is `suction_superheat`, and "condenser_subcooling" is
  // `liquid_subcooling`.
  const auto& stage = records::stage_data.stage[records::job_request.current_stage];
  constexpr std::string_view section = "compressor_select_common_data";
  open_section(answer, section);
  write_real(answer, "evaporating_temperature", stage.evaporating_temperature);
  write_real(answer, "condensing_temperature", stage.condensing_temperature);
  write_real(answer, "suction_line_loss", stage.suction_line_loss);
  write_real(answer, "discharge_line_loss", stage.discharge_line_loss);
  write_real(answer, "evaporator_superheat", stage.suction_superheat);
  write_real(answer, "suction_line_superheat", stage.suction_line_superheat);
  write_real(answer, "condenser_subcooling", stage.liquid_subcooling);
  if (records::unit_order_link.compressor_request.screw) {
    write_real(answer, "screw_economizer_approach", stage.economizer_approach);
  }
  close_section(answer, section);
}

void write_results(elements::ElementTarget answer) {
  const Int mode = records::job_request.computation_mode;
  // A reference, so each assignment below changes the shared record and not a local copy.
  Int& level = records::xml_queue_state.nesting_level;
  level = 2;
  open_section(answer, "DRAV1_OUTPUT");
  write_versions(answer);
  if (mode == job_mode::compressor_selection) write_selection_conditions(answer);
  level = mode == job_mode::unit_computation ? 2 : 4;  // a unit's blocks go one level deeper by themselves
  xmlio::write_result_blocks(answer);
  level = 4;
  // `order_unit` has already moved `run_kind` from `computation_with_order` to `order` by now, so
  // a test for equality would leave out the order block.
  if (records::program_paths.run_kind >= records::run::computation_with_order) {
    order::write_order_block(answer);
    // Reasons against the order stand beside the results and do not replace them: the job still
    // gets its full answer.
    for (const auto& reason : order::list_reasons()) write_text(answer, "compute_error", "order: " + reason);
  }
  close_section(answer, "DRAV1_OUTPUT");
}

/// The chillers that a selection has computed, one by one, behind the answer proper.
void append_chiller_details(Int answer) {
  constexpr Int details = 92;
  const std::string file = records::xml_queue_state.document_file.str();
  // Without the document the answer simply goes out without the details.
  if (platform::open_channel(details, file, platform::Opening::read_only) != 0) return;
  std::string line;
  for (int i = 0; i < 2; ++i) read_line(details, line);  // the document's own root
  // Stops before the document's closing root, or at a failed read if that line never comes, so
  // only the content between its root lines reaches the answer.
  while (read_line(details, line) == 0 && line.find("</CALVERA_OUTPUT>") == std::string::npos) {
    write_line(answer, line);
  }
  platform::close_channel(details, platform::Closing::discard);
}

}  // namespace

Status write_answer() {
  auto& state = poller_state;
  auto& queue = records::xml_queue_state;
  write_log_line("Creating XML output");
  // Level and ids outlive a job in the shared record, so those of the previous answer are cleared
  // before anything is written.
  queue.nesting_level = 0;
  for (auto& id : queue.compressor_ids) id = "";
  for (auto& ids : queue.exchanger_ids) std::fill(std::begin(ids), std::end(ids), Text<20>());

  std::string text;
  const Int answer = state.output_channel;
  // The channel collects its lines in `text`, which therefore has to live until the channel is
  // closed below.
  platform::open_text_output(answer, text);
  copy_job(answer);
  write_results({elements::ElementMode::write, answer});
  const Int mode = records::job_request.computation_mode;
  // `ChillerDetails` collects its document under the same flag; without it this job has written
  // none.
  if (mode == job_mode::chiller_selection && state.keep_selec) append_chiller_details(answer);
  write_line(answer, root_end);
  // Closed before `text` is handed over, so that the answer is complete by then.
  platform::close_channel(answer);
  // Comes after `write_results`, so the list is still there while the answer is being built.
  if (mode == job_mode::compressor_selection && !state.keep_temp) {
    platform::delete_file(records::selection_files.compressor_list);
  }
  return hand_over_answer(text);
}

}  // namespace poller
