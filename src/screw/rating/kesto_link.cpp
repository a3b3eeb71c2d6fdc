/*
 * Runs the rating program once for each question or keeps one alive between them, with files in
 * the current folder carrying commands, input and answers. Starting first asks whether a copy
 * already listens and launches one only when none replies. What is launched that way is held in
 * own_program, which the waiting and ending steps share; a copy that was already listening leaves
 * it 0, so its death goes unnoticed here. A single run does not touch that state.
 */
#include "screw/rating/kesto_link.h"

#include <string>
#include <utility>

#include "exchanger/outside/outside_program.h"
#include "exchanger/outside/remembered_answers.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "platform/programs.h"
#include "records/poller_state.h"
#include "screw/rating/kesto_input.h"

namespace screw {
namespace {

constexpr Int poll_interval = 10;  // ms
constexpr Int alive_polls = 200, stop_polls = 20;

/// The program that this process keeps running; 0 none.
Int own_program = 0;

void end_own_program() {
  platform::end_program(std::exchange(own_program, 0));
}

std::string link_folder() {
  char drive;
  std::string folder;
  platform::find_current_folder(drive, folder);
  return folder;
}

platform::ProgramCall call_with(const std::string& first_argument) {
  const bool visible = records::poller_state.options.kesto_visible == 1;
  return {.path = exchanger::base_folder() + kesto_file::program,
          .arguments = {first_argument, "WORKDIR=" + link_folder(), visible ? "HIDDEN=FALSE" : "HIDDEN=TRUE"}};
}

/// Nobody waits for a program of ours that has died.
bool poll(Int times, const std::function<bool()>& done) {
  while (times-- > 0) {
    // Read before the pause but judged after the check, so that an answer written just before the
    // program died still counts.
    const bool died = own_program != 0 && !platform::program_runs(own_program);
    platform::while_waiting(poll_interval);
    if (done()) return true;
    if (died) break;
  }
  return false;
}

bool answers_alive_query() {
  // An old answer would pass for a reply, so it goes first. After that, 200 polls of 10 ms give
  // the program about two seconds.
  platform::delete_file(kesto_file::answer);
  return write_kesto_command(KestoCommand::alive_query) == 0 &&
         poll(alive_polls, [] { return platform::file_exists(kesto_file::answer); });
}

bool start_program() {
  if (answers_alive_query()) return true;
  end_own_program();
  // The query is asked again, because a program that hung may have taken it along.
  own_program = platform::start_program(call_with("START"));
  if (own_program == 0 || !answers_alive_query()) return false;
  platform::copy_file(exchanger::base_folder() + kesto_file::start, kesto_file::input);
  return true;
}

void stop_program() {
  constexpr int repetitions = 3;
  platform::delete_file(kesto_file::answer);
  for (int i = 0; i < repetitions; ++i) write_kesto_command(KestoCommand::stop);
  // The condition is never true: our program gets up to 20 polls of 10 ms to end by itself, and
  // the wait stops early once it has.
  if (own_program != 0) poll(stop_polls, [] { return false; });
  end_own_program();
}

}  // namespace

Int kesto_time_limit = 20000;

void control_kesto_program(KestoControl mode, Status& status) {
  status = 0;
  const bool kept_running = records::poller_state.options.kesto_link_mode == kesto_link_mode::kept_running;
  if (mode != KestoControl::stop && !kept_running) return;
  if (exchanger::base_folder().empty()) {
    status = 1;
  } else if (mode == KestoControl::stop) {
    stop_program();
  } else if (!start_program()) {
    status = 1;
  }
}

bool run_kesto_program() {
  constexpr Status ended = 0, not_started = 1;
  const exchanger::FileQuestion asked({kesto_file::input}, {kesto_file::answer, kesto_file::error});
  if (asked.answer_again()) return true;
  auto call = call_with(link_folder() + kesto_file::input);
  call.time_limit = kesto_time_limit;
  Int exit_code = 0;
  const Status status = platform::run_program(call, exit_code);
  // A run with another status or a negative exit code is not remembered. Unless the status is 1 it
  // still counts as started, so the caller must check whether there is an answer.
  const bool ended_by_itself = status == ended && exit_code >= 0;
  if (ended_by_itself) asked.remember();
  return status != not_started;
}

bool wait_for_kesto_program(const std::function<bool()>& answered) {
  if (poll(kesto_time_limit / 2 / poll_interval, answered)) return true;
  end_own_program();
  return false;
}

}  // namespace screw
