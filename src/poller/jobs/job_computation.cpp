#include "poller/jobs/job_computation.h"

#include <chrono>
#include <string>

#include "base/formatter.h"
#include "elements/document.h"
#include "elements/element_lines.h"
#include "exchanger/outside/remembered_answers.h"
#include "order/bill/order_run.h"
#include "order/input/reasons.h"
#include "platform/files.h"
#include "poller/jobs/error_answer.h"
#include "poller/server/log.h"
#include "project/default_project.h"
#include "records/job_request.h"
#include "records/poller_state.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/selection_files.h"
#include "requests/chiller_selection.h"
#include "requests/compressor_selection.h"
#include "requests/exchanger_selection.h"
#include "requests/unit_computation.h"
#include "xmlio/answer/result_blocks.h"

namespace poller {

namespace {

using exchanger::Position;
using records::poller_state;
using records::selection_files;
namespace job_mode = records::job_mode;

/// Names a list of a selection and removes the one of the job before. "xxx" stands for the server's number. The lists
/// lie in the server's own folder: in the work folder a client could put others in their place.
void begin_list(Text<256>& file, std::string name) {
  file = name.replace(name.find("xxx"), 3, base::format_value(poller_state.poller_number, "I3.3"));
  platform::delete_file(file);
}

/// Why a selection has no list that could be answered; empty when it has one. `otherwise`: what is wrong when it was
/// not stopped.
std::string_view failure_of(Status selection, std::string_view otherwise) {
  if (selection == 1) return "selection stopped";
  return selection == 0 ? "" : otherwise;
}

std::string_view select_compressors() {
  begin_list(selection_files.compressor_list, "select_xxx.tmp");
  begin_list(selection_files.compressor_details, "seleclist_xxx.tmp");
  const Status status = requests::select_compressors();
  if (!poller_state.keep_temp) platform::delete_file(selection_files.compressor_details);
  return failure_of(status, "selection list can not be written");
}

std::string_view answer_exchanger_selection(Position kind, const requests::ActionField& action) {
  begin_list(selection_files.exchanger_list, "exch_sel_xxx.tmp");
  begin_list(selection_files.exchanger_totals, "exch_seltot_xxx.tmp");
  const Status status = requests::select_exchangers(kind, action);
  return failure_of(status, status == 3 ? "selection list can not be written" : "exchanger type unknown");
}

/// Collects the computed chillers in a document of their own while it lives, when the operator wants them kept.
class ChillerDetails {
 public:
  ChillerDetails() {
    is_open_ = poller_state.keep_selec && work_on_document(elements::DocumentOperation::start_output) == 0;
    if (is_open_) elements::open_section(target, "CHILLER_SELECTION");
  }
  ~ChillerDetails() {
    if (!is_open_) return;
    elements::close_section(target, "CHILLER_SELECTION");
    work_on_document(elements::DocumentOperation::finish_output);
  }
  ChillerDetails(const ChillerDetails&) = delete;
  ChillerDetails& operator=(const ChillerDetails&) = delete;

  void add_unit() const {
    if (!is_open_) return;
    Int& run_kind = records::program_paths.run_kind;
    const Int selection = run_kind;
    run_kind = records::run::computation;
    xmlio::write_result_blocks(target);
    run_kind = selection;
  }

 private:
  /// A document is named after the project.
  static Status work_on_document(elements::DocumentOperation operation) {
    auto& title = records::project_data.project_title;
    const auto project = title;
    title = "CHILL_SEL_poller" + base::format_value(poller_state.poller_number, "I3.3");
    Status status;
    elements::open_or_close_document(operation, status);
    title = project;
    return status;
  }

  static constexpr elements::ElementTarget target = {elements::ElementMode::write, elements::document_channel};
  bool is_open_ = false;
};

std::string_view select_chillers(const requests::ActionField& action) {
  begin_list(selection_files.chiller_list, "select_xxx.tmp");
  begin_list(selection_files.chiller_details, "seleclist_xxx.tmp");
  begin_list(selection_files.chiller_answer_list, "poll_seleclist_xxx.tmp");
  selection_files.chiller_project = "poller_select.tmp";
  platform::delete_file(selection_files.chiller_project);
  const ChillerDetails details;
  const Status status = requests::select_chillers(action, [&details] { details.add_unit(); });
  poller_state.progress_value = poller_state.progress_max;
  if (!poller_state.keep_temp) platform::delete_file(selection_files.chiller_details);
  return failure_of(status, "chiller projects can not be read, or a list not written");
}

void order_unit() {
  records::program_paths.run_kind = records::run::order;
  order::run_order();
  for (const auto& reason : order::list_reasons()) write_log_line("order: " + reason);
}

/// Runs the driver of the request. The answer is what went wrong when there is nothing to answer with.
std::string_view run_driver(Int mode, const requests::ActionField& action) {
  switch (mode) {
    case job_mode::compressor_selection:
      return select_compressors();
    case job_mode::evaporator_selection:
      return answer_exchanger_selection(Position::evaporator, action);
    case job_mode::condenser_selection:
      return answer_exchanger_selection(Position::condenser, action);
    case job_mode::chiller_selection:
      return select_chillers(action);
    case job_mode::unit_computation:
      // What is wrong with a unit stands in its messages, which the answer carries.
      requests::compute_unit(requests::RunMode::server);
      if (records::program_paths.run_kind == records::run::computation_with_order) order_unit();
      return "";
    default:
      return "input error - computation mode unknown";
  }
}

}  // namespace

Status compute_job(const requests::ActionField& action) {
  const Int mode = records::job_request.computation_mode;
  write_log_line("Computing - mode = " + base::format_value(mode, "I2"));
  if (mode == job_mode::kill) {
    write_error_answer(JobError::killed, "-999: Kill command encountered - exit 920");
    return computation_status::killed;
  }

  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  poller_state.progress_value = 0;
  const exchanger::RememberedAnswers of_this_job;
  // Without its default project the request would have been completed with nothing.
  const std::string_view failure = project::default_project_is_loaded()
                                       ? run_driver(mode, action)
                                       : "default project not loaded - SYSINIT2.DAT missing or damaged";
  auto& state = poller_state;
  state.work_time += std::chrono::duration<Real>(Clock::now() - start).count();
  state.work_load = state.running_time > 0 ? state.work_time / state.running_time * 100 : 0.0f;
  if (failure.empty()) return computation_status::answer_follows;
  write_error_answer(JobError::computation, failure);
  return computation_status::failed;
}

}  // namespace poller
