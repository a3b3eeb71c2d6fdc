#include "poller/jobs/claimed_job.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <utility>

#include "base/formatter.h"
#include "platform/disk_room.h"
#include "platform/folders.h"
#include "platform/registry.h"
#include "platform/shared_folder.h"
#include "poller/server/log.h"
#include "poller/windows/status_window.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using Clock = std::chrono::steady_clock;
using records::poller_state;

constexpr std::size_t longest_job = 16 << 20;  // bytes, many times what the longest request needs
constexpr Real longest_work_time = 300;        // s; an older work file was left by a server that died
constexpr Real longest_pause = 10;             // s between two lines of a client that still writes
constexpr auto pause_without_room = std::chrono::seconds(30);

struct ClaimedJob {
  platform::SharedFolder folder;
  std::string waiting_file;  // as the client spells it
  std::string name;
  platform::HeldFile file = {};  // empty when it can't be read
  std::string text = {};
  std::string_view missing_text = {};
  bool has_copy = false;

  std::string work_file() const { return name + "_WRK.XML"; }
  std::string answer_file() const { return name + "_OUT.XML"; }
};
ClaimedJob job;

std::map<std::string, Clock::time_point> postponed;  // jobs whose answer found no room, and when they are tried again

std::string tried_again;  // the job that is computed once more without a pause, because its files were deleted

bool is_postponed(const std::string& file) {
  const auto found = postponed.find(file);
  if (found == postponed.end()) return false;
  if (Clock::now() < found->second) return true;
  postponed.erase(found);
  return false;
}

/// Opens the job's file and reads it. False when another server is about to claim it, or its client still writes. Where
/// the machine does not tell who writes, a request without its end is taken for one that is still to grow.
bool open_job(ClaimedJob& found) {
  found.file = found.folder.open(found.waiting_file);
  std::optional<bool> has_writer;
  if (found.file) {
    if (found.file.lock() == false) return false;
    has_writer = found.file.has_writer();
    found.text = found.file.read(longest_job + 1);
  }
  if (has_writer) return !*has_writer;
  return found.text.find("</DRAV1_INPUT>") != std::string::npos || found.folder.age(found.waiting_file) > longest_pause;
}

/// Removes what a server that died has left under this name. False when it may still be at work.
bool clear_work_file(const platform::SharedFolder& folder, const std::string& work_file) {
  if (!folder.holds(work_file)) return true;
  const auto left_over = folder.open(work_file);
  const bool is_in_use = left_over && left_over.lock() == false;
  return !is_in_use && folder.age(work_file) > longest_work_time && folder.remove(work_file);
}

/// Whether a job of this name waits, in whatever case its client spells the ending.
bool has_waiting_job(const platform::SharedFolder& folder, const std::string& name) {
  return std::ranges::any_of(folder.find(waiting_ending), [&](const std::string& file) {
    return file.size() == name.size() + waiting_ending.size() && file.starts_with(name);
  });
}

void announce_job() {
  platform::disk_was_full();  // before this job, which does not matter
  auto& state = poller_state;
  const std::string folder = state.work_dir.str();
  state.job_label = folder + job.waiting_file;
  state.answer_file = folder + job.answer_file();
  // Not before the claim: until then it could be the answer of the server that was faster.
  job.folder.remove(job.answer_file());
  write_log_line("Processing request no.:" + base::format_value(state.requests_handled + 1, "I6") + " - " +
                 state.job_label.str());
}

void count_answer() {
  auto& state = poller_state;
  ++state.requests_handled;
  write_log_line("Processing completed - no.:" + base::format_value(state.requests_handled, "I6.3") + " - " +
                 state.answer_file.str());
  state.progress_value = -1;
  advance_progress_bar(1);
}

void put_into_backup(const std::string& name, std::string_view text) {
  platform::make_folder(poller_state.backup_dir);  // whoever has emptied it may have deleted it too
  const platform::SharedFolder backup(platform::open_copy_folder(poller_state.backup_dir));
  if (backup == job.folder) return;
  // A copy that takes the place of an older one would wait for the disk.
  backup.remove(name);
  backup.put(name, text);
}

}  // namespace

Claim claim_job(const std::string& file) {
  ClaimedJob found = {.folder = platform::SharedFolder(poller_state.work_dir),
                      .waiting_file = file,
                      .name = file.substr(0, file.size() - waiting_ending.size())};
  const auto& folder = found.folder;
  // Whatever can't be done, another server may just have claimed the job.
  const auto refuse = [&] { return folder.holds(file) ? Claim::blocked : Claim::gone; };
  if (!folder.holds_file(file)) return refuse();
  // It is locked before it gets its new name: no server may ever take its work file for a left-over.
  if (is_postponed(file) || !open_job(found)) return Claim::waits;
  // One server at a time takes the work file's name: the next one would find that file gone or too old, and delete what
  // the first has just claimed.
  const platform::RegistryLock lock;
  if (!clear_work_file(folder, found.work_file())) return refuse();
  if (found.file) found.file.refresh();  // the age of a work file counts from its claim
  if (!folder.rename(file, found.work_file())) return refuse();
  // One that could not be opened may have been gone by then.
  const bool is_other_one =
      found.file ? !folder.holds(found.work_file(), found.file) : bool(folder.open(found.work_file()));
  if (is_other_one) {
    // The client has just put another one in its place. That one is out of date if a third one waits by now.
    if (!folder.rename(found.work_file(), file) && folder.holds(file)) folder.remove(found.work_file());
    return Claim::waits;
  }
  if (!found.file) found.missing_text = "job can not be read - no read permission";
  if (found.text.size() > longest_job) found.missing_text = "job is longer than 16 MB";
  if (!found.missing_text.empty()) found.text.clear();
  job = std::move(found);
  announce_job();
  return Claim::taken;
}

bool take_over_job() {
  constexpr std::string_view ending = "_WRK.XML";
  for (const auto& file : platform::SharedFolder(poller_state.work_dir).find(ending)) {
    const std::string name = file.substr(0, file.size() - ending.size());
    ClaimedJob found = {.folder = platform::SharedFolder(poller_state.work_dir),
                        .waiting_file = name + std::string(waiting_ending),
                        .name = name};
    if (found.folder.age(file) <= longest_work_time) continue;
    // Its client would take the error for the answer to the new job, whose claim removes the old one.
    if (has_waiting_job(found.folder, name)) continue;
    found.file = found.folder.open(file);
    // Without locks nobody knows whether it is still being computed.
    if (!found.file || found.file.lock() != true || !found.folder.holds(file, found.file)) continue;
    if (found.folder.holds(found.answer_file())) {
      // The server has died between the answer and its last step.
      if (found.folder.age(found.answer_file()) <= found.folder.age(file)) found.folder.remove(file);
      continue;
    }
    found.text = found.file.read(longest_job);
    job = std::move(found);
    announce_job();
    return true;
  }
  return false;
}

const std::string& job_name() {
  return job.name;
}

const std::string& job_text() {
  return job.text;
}

std::string_view missing_text_reason() {
  return job.missing_text;
}

void keep_copies() {
  put_into_backup(job.work_file(), job.text);
  job.has_copy = true;
}

Status hand_over_answer(std::string_view answer, bool only_once) {
  const auto& folder = job.folder;
  // On a full disk lists and questions to other programs are cut off: a selection ends without an offer.
  bool were_deleted = false;
  const auto is_complete = [&] {
    were_deleted = platform::files_were_deleted();
    return !platform::disk_was_full() || only_once;
  };
  // From here on the answer is the only trace of the job: file systems keep names earlier than contents.
  const Status put = folder.put(job.answer_file(), answer, platform::Flush::yes, is_complete);
  Status status = answer_status::written;
  if (put == platform::put_status::written) {
    if (job.has_copy) put_into_backup(job.answer_file(), answer);
    count_answer();
    folder.remove(job.work_file());
  } else if (put == platform::put_status::name_taken) {
    status = log_failure(answer_status::no_name, "work file rename error", poller_state.answer_file);
    folder.remove(job.work_file());
    folder.put(job.work_file(), answer, platform::Flush::yes);
  } else {
    status = log_failure(answer_status::no_room, "answer can not be written, disk full ?", poller_state.answer_file);
    // Where files were deleted there is room. But somebody who goes on deleting must not keep the other jobs waiting.
    const bool at_once = were_deleted && std::exchange(tried_again, job.waiting_file) != job.waiting_file;
    if (!at_once) postponed[job.waiting_file] = Clock::now() + pause_without_room;
    // Where a newer job has the name, this one is out of date.
    if (!only_once && !folder.rename(job.work_file(), job.waiting_file)) folder.remove(job.work_file());
  }
  if (status == answer_status::written) tried_again.clear();
  job.file = {};
  return status;
}

}  // namespace poller
