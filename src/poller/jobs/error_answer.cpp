#include "poller/jobs/error_answer.h"

#include <algorithm>
#include <string>

#include "base/text.h"
#include "elements/element_lines.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "poller/jobs/answer_file.h"
#include "poller/server/log.h"
#include "records/poller_state.h"
#include "records/xml_queue_state.h"

namespace poller {
namespace {

using records::poller_state;

struct ErrorRow {
  std::string_view element, event;
};
constexpr ErrorRow error_rows[] = {
    {"input_error", "Creating XML output - input error"},
    {"compute_error", "Creating XML output - compute error"},
    {"program_killed", "Creating XML output - Kill encountered"},
};

/// The client reads the message behind its own job.
Status append_error(std::string_view element, std::string_view message) {
  const Int channel = poller_state.input_channel;
  std::string line;
  Status status = 0;
  while ((status = platform::read_line(channel, line)) == 0) {
  }
  if (status != platform::end_of_file) return 2;

  Int& level = records::xml_queue_state.nesting_level;
  level = std::max<Int>(level, 2);
  const std::string tag(element);
  line = std::string(std::size_t(std::min<Int>(level, 255)), ' ') + "<" + tag + ">" +
         elements::spelled_out(without_padding(message)) + "</" + tag + ">";
  const bool written = platform::write_line(channel, "<DRAV1_OUTPUT>") == 0 &&
                       platform::write_line(channel, line) == 0 &&
                       platform::write_line(channel, "</DRAV1_OUTPUT>") == 0;
  return written ? 0 : 3;
}

/// "job7_OUT.xml" of the work file "job7_wrk.xml"; blank when it is none. The client looks for its own spelling. The
/// mark is the last one: a folder or the job's own name may hold it too.
std::string answer_name(std::string work_file) {
  const auto at = base::upper_case(work_file).rfind("_WRK");
  return at == std::string::npos ? "" : work_file.replace(at, 4, "_OUT");
}

}  // namespace

Status QH1712(JobError error, std::string_view message) {
  const auto& [element, event] = error_rows[std::clamp<Int>(Int(error), 1, 3) - 1];
  write_log_line(event);
  const std::string work_file = poller_state.work_file.str();
  if (platform::open_channel(poller_state.input_channel, work_file, platform::Opening::existing) != 0) {
    return log_failure(1, "work file open error", work_file);
  }
  Status status = append_error(element, message);
  if (platform::close_channel(poller_state.input_channel) != 0 && status == 0) status = 3;
  if (status == 2) return log_failure(2, "work file read error", work_file);
  if (status == 3) return log_failure(3, "work file output write error", work_file);

  const std::string answer_file = answer_name(work_file);
  poller_state.answer_file = answer_file.empty() ? work_file : answer_file;
  if (answer_file.empty() || platform::RENAME(work_file, answer_file) != 0) {
    return log_failure(6, "work file rename error", poller_state.answer_file);
  }
  count_answer();
  return 0;
}

}  // namespace poller
