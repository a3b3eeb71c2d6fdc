#include "jkbridge/job_hand_over.h"

#include <chrono>

#include "base/text.h"
#include "platform/events.h"
#include "platform/files.h"
#include "platform/folders.h"

namespace jkbridge {

namespace {

constexpr std::string_view kill_job = "cancel_inp.xml";
constexpr Int kill_job_wait = 2000;  // ms, two looks of the server

bool is_complete(const JobFiles& files) {
  return !files.job.empty() && !files.answer.empty();
}

/// With its last separator; empty for the current folder.
std::string work_folder(const JobFiles& files) {
  return files.answer.substr(0, files.answer.find_last_of("\\/") + 1);
}

/// Then the job there is the client's own, and stays.
bool is_in_clients_folder(const JobFiles& files) {
  return work_folder(files).empty();
}

std::string waiting_job(const JobFiles& files) {
  return work_folder(files) + files.job;
}

/// The job's name while a server computes it; empty for a name that no server takes.
std::string work_file(const JobFiles& files) {
  constexpr std::string_view ending = "_INP.XML";
  if (!base::upper_case(files.job).ends_with(ending)) return "";
  return work_folder(files) + files.job.substr(0, files.job.size() - ending.size()) + "_WRK.XML";
}

/// Asked in the order in which a server renames it, so that the job can't slip through between the two looks.
bool is_with_the_server(const JobFiles& files) {
  return platform::file_exists(waiting_job(files)) || platform::file_exists(work_file(files));
}

template <class Condition>
bool wait_until(Int milliseconds, Condition reached) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
  while (!reached()) {
    if (std::chrono::steady_clock::now() >= end) return false;
    platform::wait_milliseconds(2);
  }
  return true;
}

}  // namespace

void prepare_work_folder(const JobFiles& files) {
  if (!is_complete(files)) return;
  platform::delete_file(work_file(files));
  if (is_in_clients_folder(files)) return;
  platform::make_folder(work_folder(files));
  platform::delete_file(waiting_job(files));
}

bool hand_over_job(const JobFiles& files, Int milliseconds) {
  if (!is_complete(files)) return false;
  platform::delete_file(files.answer);
  // An earlier job that ran out of time may still hold the name. Its late answer is not the answer to this one.
  bool moved = false;
  const bool answered = wait_until(milliseconds, [&] {
    moved = moved || !platform::file_exists(files.job) || platform::rename_file(files.job, waiting_job(files)) == 0;
    return moved && !is_with_the_server(files) && platform::file_exists(files.answer);
  });
  if (!answered && (!moved || platform::file_exists(waiting_job(files)))) platform::delete_file(files.answer);
  return answered;
}

void hand_over_kill_job(const JobFiles& files) {
  if (!is_complete(files) || is_in_clients_folder(files)) return;
  if (platform::copy_file(kill_job, waiting_job(files)) != 0) return;
  // A bridge that starts right after this one would remove the kill job, and the server would stay.
  wait_until(kill_job_wait, [&] { return !is_with_the_server(files); });
}

}  // namespace jkbridge
