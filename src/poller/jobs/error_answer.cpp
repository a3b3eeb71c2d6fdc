/*
 * Answers a job that has no result with the job's own text and one error element behind it. It
 * logs the event, builds the answer as a single string and leaves the delivery to
 * `hand_over_answer`.
 */
#include "poller/jobs/error_answer.h"

#include <algorithm>
#include <string>

#include "elements/element_lines.h"
#include "poller/jobs/claimed_job.h"
#include "poller/server/log.h"
#include "records/xml_queue_state.h"

namespace poller {
namespace {

struct ErrorRow {
  std::string_view element, event;
};
// The rows stand in the order of `JobError`, whose values start at 1: `killed`, 3, takes row 2. A
// value outside 1 to 3 is clamped to the nearest row.
constexpr ErrorRow error_rows[] = {
    {"input_error", "Creating XML output - input error"},
    {"compute_error", "Creating XML output - compute error"},
    {"program_killed", "Creating XML output - Kill encountered"},
};

}  // namespace

Status write_error_answer(JobError error, std::string_view message) {
  const auto& [element, event] = error_rows[std::clamp<Int>(Int(error), 1, 3) - 1];
  if (error == JobError::computation) write_log_line(message);  // of an unreadable job the intake has told it
  write_log_line(event);
  Int& level = records::xml_queue_state.nesting_level;
  // The level may be left from earlier work; it is raised to at least 2, so the element is
  // indented by 2 to 255 blanks.
  level = std::max<Int>(level, 2);
  const std::string tag(element), indentation(std::size_t(std::min<Int>(level, 255)), ' ');
  std::string answer = job_text();
  // Keeps the output section on a line of its own when the client's text ends without a line feed.
  if (!answer.empty() && !answer.ends_with('\n')) answer += '\n';
  answer += "<DRAV1_OUTPUT>\n" + indentation + "<" + tag + ">" + elements::spelled_out(without_padding(message)) +
            "</" + tag + ">\n</DRAV1_OUTPUT>\n";
  // A job that ends its server must not wait for the next one.
  return hand_over_answer(answer, error == JobError::killed);
}

}  // namespace poller
