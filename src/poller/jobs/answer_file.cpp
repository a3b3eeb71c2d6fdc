#include "poller/jobs/answer_file.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/text.h"
#include "elements/element_lines.h"
#include "order/bill/order_block.h"
#include "order/input/reasons.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "poller/server/log.h"
#include "poller/windows/status_window.h"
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

bool holds(const std::string& line, std::string_view text) {
  return base::upper_case(line).find(text) != std::string::npos;
}

/// Whether a line of the job is the root that the answer needs.
bool has_root(Int job) {
  std::string line;
  bool found = false;
  while (!found && read_line(job, line) == 0) found = holds(line, "DRAV1_POLLER");
  platform::rewind_channel(job);
  return found;
}

/// Copies the job into the answer, its request two columns further to the right and inside the answer's root. Answers
/// the status of the last read.
Status copy_job(Int job, Int answer) {
  bool root_is_missing = !has_root(job);
  std::string indentation, line;
  Status status = 0;
  while ((status = read_line(job, line)) == 0) {
    if (holds(line, "</DRAV1_POLLER>")) continue;  // comes at the end
    if (holds(line, "<DRAV1_INPUT>")) {
      if (root_is_missing) write_line(answer, "<DRAV1_POLLER>");
      root_is_missing = false;
      indentation = "  ";
    }
    write_line(answer, indentation + line);
  }
  return status;
}

void write_versions(elements::ElementTarget answer) {
  open_section(answer, "version_info");
  constexpr std::string_view programs[] = {"DRAV1_version", "Kesto_version", "S-K_version", "Vahterus_version"};
  for (std::size_t i = 0; i < std::size(programs); ++i) {
    const auto& version = records::component_definitions.unit_text_lines[i];
    if (!version.blank()) write_text(answer, programs[i], version);
  }
  write_text(answer, "server_version", poller_state.program_version);
  write_text(answer, "project_title", records::project_data.project_title);
  close_section(answer, "version_info");
}

/// The operating conditions that all listed compressors share.
void write_selection_conditions(elements::ElementTarget answer) {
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
  Int& level = records::xml_queue_state.nesting_level;
  level = 2;
  open_section(answer, "DRAV1_OUTPUT");
  write_versions(answer);
  if (mode == job_mode::compressor_selection) write_selection_conditions(answer);
  level = mode == job_mode::unit_computation ? 2 : 4;  // a unit's blocks go one level deeper by themselves
  xmlio::write_result_blocks(answer);
  level = 4;
  if (records::program_paths.run_kind >= records::run::computation_with_order) {
    order::write_order_block(answer);
    for (const auto& reason : order::list_reasons()) write_text(answer, "compute_error", "order: " + reason);
  }
  close_section(answer, "DRAV1_OUTPUT");
}

/// The chillers that a selection has computed, one by one, behind the answer proper.
void append_chiller_details(Int answer) {
  constexpr Int details = 92;
  const std::string file = records::xml_queue_state.document_file.str();
  if (platform::open_channel(details, file, platform::Opening::read_only) != 0) return;
  std::string line;
  for (int i = 0; i < 2; ++i) read_line(details, line);  // the document's own root
  while (read_line(details, line) == 0 && line.find("</CALVERA_OUTPUT>") == std::string::npos) {
    write_line(answer, line);
  }
  platform::close_channel(details, platform::Closing::discard);
}

}  // namespace

Status QH1704() {
  auto& state = poller_state;
  auto& queue = records::xml_queue_state;
  write_log_line("Creating XML output");
  queue.nesting_level = 0;
  for (auto& id : queue.compressor_ids) id = "";
  for (auto& ids : queue.exchanger_ids) std::fill(std::begin(ids), std::end(ids), Text<20>());

  // The answer is written beside the job and takes its place when it is whole.
  platform::delete_file(state.spare_file);
  const Int job = state.input_channel, answer = state.output_channel;
  if (platform::open_channel(job, state.work_file, platform::Opening::read_only) != 0 ||
      platform::open_channel(answer, state.spare_file, platform::Opening::fresh) != 0) {
    platform::close_channel(job);
    return log_failure(answer_status::not_opened, "work file open error", state.work_file);
  }
  const Status read = copy_job(job, answer);
  platform::close_channel(job);
  if (read != platform::end_of_file) {
    platform::close_channel(answer, platform::Closing::discard);
    return log_failure(answer_status::not_read, "work file read error", state.work_file);
  }
  write_results({elements::ElementMode::write, answer});
  const Int mode = records::job_request.computation_mode;
  if (mode == job_mode::chiller_selection && state.keep_selec) append_chiller_details(answer);
  write_line(answer, "</DRAV1_POLLER>");
  if (mode == job_mode::compressor_selection && !state.keep_temp) {
    platform::delete_file(records::selection_files.compressor_list);
  }

  if (platform::close_channel(answer) != 0) {
    platform::delete_file(state.spare_file);  // the disk is full: only a part of it is there
    return log_failure(answer_status::not_written, "work file rename error", state.answer_file);
  }
  const bool renamed = platform::RENAME(state.spare_file, state.answer_file) == 0;
  platform::delete_file(state.work_file);
  if (!renamed) {
    platform::RENAME(state.spare_file, state.work_file);
    return log_failure(answer_status::not_written, "work file rename error", state.answer_file);
  }
  count_answer();
  return answer_status::written;
}

void count_answer() {
  auto& state = poller_state;
  ++state.requests_handled;
  write_log_line("Processing completed - no.:" + base::format_value(state.requests_handled, "I6.3") + " - " +
                 state.answer_file.str());
  state.progress_value = -1;
  advance_progress_bar(1);
}

}  // namespace poller
