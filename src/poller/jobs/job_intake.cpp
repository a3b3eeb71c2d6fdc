#include "poller/jobs/job_intake.h"

#include <set>
#include <string>
#include <vector>

#include "base/date_time.h"
#include "base/formatter.h"
#include "base/text.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "platform/registry.h"
#include "poller/jobs/error_answer.h"
#include "poller/server/log.h"
#include "project/default_project.h"
#include "records/job_request.h"
#include "records/poller_state.h"
#include "records/project_data.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/request_sections.h"
#include "xmlio/job/tag_dictionary.h"

namespace poller {

namespace {

using records::job_request;
using records::poller_state;

constexpr std::string_view waiting_mark = "_INP.XML";
constexpr Real longest_work_time = 300;  // s; an older work file was left by a server that died

/// "C:\WORK\A" of "C:\WORK\A_INP.XML"; empty when the file is no job.
std::string stem_of(const std::string& file) {
  const auto start = file.find_last_of("\\/") + 1;
  const auto mark = base::upper_case(file).find(waiting_mark, start);
  return mark == std::string::npos || mark == start ? "" : file.substr(0, mark);
}

std::vector<std::string> find_jobs(std::string_view pattern) {
  std::vector<std::string> jobs;
  platform::FoundFile found;
  for (Int mode = 1; platform::SEARCH(mode, pattern, found) == 0; mode = 2) {
    if (!(found.attributes & platform::folder) && !stem_of(found.name).empty()) jobs.push_back(found.name);
  }
  return jobs;
}

// --- Claiming a job ---

enum class Claim { taken, gone, blocked };

/// Removes what a server that died has left under this name. False when it may still be at work.
bool clear_work_file(const std::string& work_file) {
  if (!platform::file_exists(work_file)) return true;
  // Only one of several servers may find the file too old: the next one would delete what the first has just claimed.
  const platform::RegistryLock lock;
  const Real age = platform::file_age(work_file);
  return age < 0 || (age > longest_work_time && platform::delete_file(work_file) == 0);
}

bool try_to_claim(const std::string& job, const std::string& work_file, bool keeps_job) {
  const bool has_room = Int(work_file.size()) <= poller_state.work_file.width();
  if (!has_room || !platform::is_plain_file(job) || !clear_work_file(work_file)) return false;
  if (keeps_job) return platform::FCOPY(job, work_file) == 0;
  platform::refresh_file(job);  // the age of a work file counts from its claim
  return platform::RENAME(job, work_file) == 0;
}

/// Renaming is the only claim on a job: it succeeds for one server.
Claim claim(const std::string& job, const std::string& work_file, bool keeps_job) {
  if (try_to_claim(job, work_file, keeps_job)) return Claim::taken;
  return platform::file_exists(job) ? Claim::blocked : Claim::gone;
}

void announce_job(const std::string& job, const std::string& stem) {
  auto& state = poller_state;
  state.job_label = job;
  state.work_file = stem + "_WRK.XML";
  state.spare_file = stem + "_WRK.TMP";
  state.answer_file = stem + "_OUT.XML";
  // Not before the claim: until then it could be the answer of the server that was faster.
  platform::delete_file(state.answer_file);
  write_log_line("Processing request no.:" + base::format_value(state.requests_handled + 1, "I6") + " - " + job);
}

/// Claims the first job that can be had.
Status claim_any(const std::vector<std::string>& jobs, bool keeps_job) {
  static std::set<std::string> reported;  // jobs that could not be claimed
  std::set<std::string> blocked;
  Status status = job_status::none;
  poller_state.queue_length = Int(jobs.size());
  for (const std::string& job : jobs) {
    --poller_state.queue_length;
    const std::string stem = stem_of(job);
    const Claim result = claim(job, stem + "_WRK.XML", keeps_job);
    if (result == Claim::taken) {
      announce_job(job, stem);
      return job_status::taken;
    }
    if (result == Claim::gone) continue;
    blocked.insert(job);
    if (!reported.insert(job).second) continue;
    write_log_line("rename failed - " + job);
    status = job_status::blocked;
  }
  reported = std::move(blocked);
  return status;
}

// --- Reading the request ---

/// Why a request could not be read: the status, and what the log and the client are told.
struct Refusal {
  Status status = 0;
  std::string event = {};
};

Refusal find_request() {
  const Int channel = poller_state.input_channel;
  std::string line;
  for (;;) {
    const Status status = platform::read_line(channel, line);
    if (status == platform::end_of_file) {
      return {job_status::no_request, "non-DRAV1 input file encountered - ignored"};
    }
    if (status != 0) return {job_status::unreadable, "work file read error - tag =9999 - STARTLOOP_ERROR"};
    if (line.find("<DRAV1_INPUT>") != std::string::npos) return {};
  }
}

bool order_data_is_open() {
  using namespace xmlio;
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

Refusal read_job(bool imports) {
  const Int channel = poller_state.input_channel;
  const Status opened = platform::open_channel(channel, poller_state.work_file, platform::Opening::read_only);
  if (opened != 0) {
    return {job_status::not_opened, "input/work file open error - " + base::format_value(opened, "I3.3")};
  }
  Refusal refusal = find_request();
  if (refusal.status == 0) refusal = read_request(imports);
  platform::close_channel(channel);
  return refusal;
}

}  // namespace

Status QH1703(std::string_view file) {
  const bool imports = !without_padding(file).empty();
  const auto jobs = find_jobs(imports ? std::string(file) : poller_state.work_dir.str() + "*.XML");
  if (const Status status = claim_any(jobs, imports); status != job_status::taken) return status;

  if (!project::default_project_is_loaded()) project::load_default_project(project::LogoSettings::keep);
  project::restore_default_project();
  xmlio::start_request();
  const std::string stem = stem_of(poller_state.job_label.str());
  records::project_data.project_title = stem.substr(stem.find_last_of("\\/") + 1);
  const Refusal refusal = read_job(imports);
  if (refusal.status == 0) return job_status::taken;
  write_log_line(refusal.event);
  write_error_answer(JobError::input, base::time_stamp() + ": " + refusal.event);
  return refusal.status;
}

}  // namespace poller
