#include "poller/jobs/job_intake.h"

#include <chrono>
#include <deque>
#include <set>
#include <string>

#include "base/date_time.h"
#include "base/formatter.h"
#include "base/text.h"
#include "base/whole_file.h"
#include "elements/element_lines.h"
#include "elements/tag_dictionary.h"
#include "platform/channels.h"
#include "platform/paths.h"
#include "platform/shared_folder.h"
#include "poller/jobs/claimed_job.h"
#include "poller/jobs/error_answer.h"
#include "poller/server/log.h"
#include "project/default_project.h"
#include "records/job_request.h"
#include "records/poller_state.h"
#include "records/project_data.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/request_sections.h"

namespace poller {

namespace {

using records::job_request;
using records::poller_state;

// --- Finding a job ---

/// The names of the jobs that wait. They are taken one after another before the folder is read again: that takes long
/// where many old files lie.
class WaitingJobs {
 public:
  std::deque<std::string> names;

  /// Looks for new ones. False when the folder is as it was.
  bool read_again() {
    const platform::SharedFolder folder(poller_state.work_dir);
    const std::int64_t change = folder.last_change();
    const auto now = std::chrono::system_clock::now().time_since_epoch() / std::chrono::nanoseconds(1);
    // On some disks two changes within 2 s have the same time, and some network folders never tell.
    constexpr std::int64_t coarsest_time = 2'000'000'000, longest_trust = 10'000'000'000;  // ns
    const bool is_settled = change == change_ && read_at_ - change > coarsest_time;
    if (is_settled && now - read_at_ < longest_trust) return false;
    change_ = change;
    read_at_ = now;
    const auto found = folder.find(waiting_ending);
    names.assign(found.begin(), found.end());
    std::erase(names, waiting_ending);  // a job has a name
    return true;
  }

 private:
  std::int64_t change_ = 0, read_at_ = 0;
};
WaitingJobs waiting;

/// Claims the first waiting job that can be had.
Status claim_any() {
  static std::set<std::string> reported;  // jobs that could not be claimed
  Status status = job_status::none;
  for (const bool reads : {false, true}) {
    if (reads && !waiting.read_again()) break;
    for (auto file = waiting.names.begin(); file != waiting.names.end();) {
      const Claim result = claim_job(*file);
      if (result == Claim::blocked && reported.insert(*file).second) {
        write_log_line("rename failed - " + poller_state.work_dir.str() + *file);
        status = job_status::blocked;
      }
      if (result == Claim::blocked || result == Claim::waits) {
        ++file;
        continue;
      }
      reported.erase(*file);
      file = waiting.names.erase(file);
      poller_state.queue_length = Int(waiting.names.size());
      if (result == Claim::taken) return job_status::taken;
    }
  }
  return status;
}

// --- Reading the request ---

/// Why a request could not be read: the status, and what the log and the client are told.
struct Refusal {
  Status status = 0;
  std::string event = {};
};

Refusal find_request() {
  std::string line;
  while (platform::read_line(poller_state.input_channel, line) == 0) {
    if (line.find("<DRAV1_INPUT>") != std::string::npos) return {};
  }
  return {job_status::no_request, "non-DRAV1 input file encountered - ignored"};
}

bool order_data_is_open() {
  using namespace elements;
  return job_request.open_section["order_data"_tag - first_section];
}

/// Takes the element that was read into the request.
Refusal take_element(bool imports) {
  const auto& job = job_request;
  const auto decoded = xmlio::decode_element();
  if (decoded == xmlio::element_unknown && imports) {
    const std::string number = base::format_value(job.element.number, "I4");
    return {job_status::unknown_element, "tag unknown:" + number + "-" + job.element.line.str()};
  }
  if (decoded == xmlio::request_refused) return {job_status::unreadable, job.log_line.str()};
  if (decoded == xmlio::compressor_refused) return {job_status::refused, job.log_line.str()};
  if (!job.log_line.blank()) write_log_line(job.log_line);
  return {};
}

Refusal read_request(bool imports) {
  auto& job = job_request;
  for (;;) {
    const Status status = xmlio::read_job_line(job.element, job.log_line);
    if (status == xmlio::element_read) {
      if (auto refusal = take_element(imports); refusal.status != 0) return refusal;
    } else if (status == xmlio::request_complete) {
      if (!order_data_is_open()) write_log_line(job.log_line);
      if (xmlio::finish_request() == xmlio::element_decoded) return {};
      return {job_status::unreadable, job.log_line.str()};
    } else if (status == xmlio::tag_unknown && order_data_is_open()) {
      // Order systems send more than this one knows.
      write_log_line("Orderdata tag skipped ! - " + job.element.tag.str());
    } else {
      return {job_status::unreadable, job.log_line.str()};
    }
  }
}

Refusal read_job(std::string_view text, bool imports) {
  const Int channel = poller_state.input_channel;
  platform::open_text(channel, text);
  Refusal refusal = find_request();
  if (refusal.status == 0) refusal = read_request(imports);
  platform::close_channel(channel);
  return refusal;
}

/// The title of a job that names none. In the text of a job "&" begins an entity; in a file's name it is a letter.
std::string title_of_file(std::string name) {
  for (auto at = name.find('&'); at != name.npos; at = name.find('&', at + 1)) name.insert(at + 1, "amp;");
  return std::string(elements::fitting_start(name, records::project_data.project_title.width()));
}

/// Reads a request into the shared records, which start from the default project.
Refusal take_request(const std::string& name, std::string_view text, bool imports) {
  if (!project::default_project_is_loaded()) project::load_default_project(project::LogoSettings::keep);
  project::restore_default_project();
  xmlio::start_request();
  records::project_data.project_title = title_of_file(name);
  const Refusal refusal = read_job(text, imports);
  if (refusal.status != 0) write_log_line(refusal.event);
  return refusal;
}

/// Reads a job file that the user keeps: neither it nor the answer beside it is touched.
Status import_job(const std::string& file) {
  const std::string name = file.substr(file.find_last_of("\\/") + 1);
  const auto end = base::upper_case(name).rfind(waiting_ending);
  const auto text = base::read_whole_file(platform::host_path(file));
  if (end == std::string::npos || end == 0 || !text) return job_status::none;
  return take_request(name.substr(0, end), *text, true).status;
}

}  // namespace

Status take_job(std::string_view file) {
  file = without_padding(file);
  if (!file.empty()) return import_job(std::string(file));
  if (const Status status = claim_any(); status != job_status::taken) return status;
  Refusal refusal = {job_status::unreadable, std::string(missing_text_reason())};
  if (refusal.event.empty()) {
    refusal = take_request(job_name(), job_text(), false);
  } else {
    write_log_line(refusal.event);
  }
  if (refusal.status != 0) write_error_answer(JobError::input, base::time_stamp() + ": " + refusal.event);
  return refusal.status;
}

}  // namespace poller
