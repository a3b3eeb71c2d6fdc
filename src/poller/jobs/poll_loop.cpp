/*
 * Carries one job at a time from the work folder to its answer and keeps the figures of the status
 * window in step with it. A poll step fetches a job, hands it on for computing and answering if it
 * was taken, and then refreshes the alive file, the counters and the times. The figures live in
 * the shared poller state; only the instant of the start is kept here. It has to be set before the
 * first poll, because running time and work load are measured from it.
 */
#include "poller/jobs/poll_loop.h"

#include <chrono>
#include <string>

#include "base/date_time.h"
#include "base/formatter.h"
#include "platform/dialogs.h"
#include "poller/jobs/answer_file.h"
#include "poller/jobs/claimed_job.h"
#include "poller/jobs/error_answer.h"
#include "poller/jobs/job_computation.h"
#include "poller/jobs/job_intake.h"
#include "poller/server/alive_file.h"
#include "poller/server/log.h"
#include "poller/windows/status_window.h"
#include "records/poller_state.h"
#include "records/xml_queue_state.h"

namespace poller {

namespace {

using Clock = std::chrono::steady_clock;
using records::poller_state;

Clock::time_point running_since;

void update_running_time() {
  auto& state = poller_state;
  state.running_time = std::chrono::duration<Real>(Clock::now() - running_since).count();
  // Percent of the running time that went into work: 90 s of work in 360 s give 25. At the very
  // start it is 0, which avoids a division by zero.
  state.work_load = state.running_time > 0 ? state.work_time / state.running_time * 100 : 0.0f;
}

void show(Int field, std::string_view text) {
  platform::WDialogPutString(field, text);
}

std::string duration_text(Real seconds) {
  // Whole seconds only: 59.9 s is written as 59 s.
  Text<12> text;
  base::write_duration(Int(seconds), text);
  return std::string(text.padded());
}

void show_counters() {
  platform::put_integer_field(status_field::requests_handled, poller_state.requests_handled);
  platform::put_integer_field(status_field::handling_errors, poller_state.handling_errors);
}

/// Computes and answers the job that was taken. True when it ends the server.
bool handle_job() {
  auto& state = poller_state;
  keep_copies();
  show(status_field::message, "processing: " + std::string(state.job_label.view().substr(0, 68)));
  show(status_field::action, "Working...");
  records::xml_queue_state.component_counter = 0;
  const Status status = compute_job({status_dialog, status_field::message});
  // Field writes go to the dialog selected last, and the computation may have selected another.
  platform::WDialogSelect(status_dialog);
  if (status == computation_status::killed) return true;
  if (status == computation_status::answer_follows) {
    // Without this the log would show the load as it was at the end of the previous poll step.
    update_running_time();
    write_log_line("Computing complete - load =" + base::format_value(state.work_load, "F5.1") + " %");
    if (write_answer() != answer_status::written) ++state.handling_errors;
  } else {
    ++state.handling_errors;
  }
  show(status_field::work_time, duration_text(state.work_time));
  return false;
}

}  // namespace

void start_running_time() {
  running_since = Clock::now();
  show(status_field::running_time, "00.00");
  show(status_field::work_time, "00.00");
}

void answer_left_over_jobs() {
  constexpr auto reason = "the server ended during the computation";
  // The condition does all the work, so the body is empty. The loop ends when no job is left to
  // take over, or at the first answer that can't be written; the next tick of the alive timer
  // tries again.
  while (take_over_job() && write_error_answer(JobError::computation, reason) == answer_status::written) {
  }
}

bool take_poll_step() {
  auto& state = poller_state;
  platform::WDialogSelect(status_dialog);
  show(status_field::action, "Polling...");
  const Status status = take_job("");
  platform::put_integer_field(status_field::queue_length, state.queue_length);
  bool ends = false;
  // Refused requests need no branch here, since take_job deals with their error answer itself.
  if (status == job_status::taken) {
    ends = handle_job();
  } else if (status == job_status::none) {
    show(status_field::message, "idle....");
  } else if (status == job_status::blocked) {
    ++state.handling_errors;
    show(status_field::message, "Input file renaming error - Work file existing...");
  }
  refresh_alive_file();
  show_counters();
  update_running_time();
  show(status_field::running_time, duration_text(state.running_time));
  platform::put_real_field(status_field::work_load, state.work_load);
  // In transient mode a refused or newly blocked job ends the server too; while the folder is
  // empty it goes on polling.
  return ends || (state.transient_mode && status != job_status::none);
}

}  // namespace poller
