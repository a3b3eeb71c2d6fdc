/*
 * Runs a separate rating program and turns its failures into a status and messages. A route calls
 * start_transfer, writes the input file, calls run_outside_program and then reads the answer;
 * refuse_transfer serves the failures on the way.
 */
#include "exchanger/outside/outside_program.h"

#include <filesystem>

#include "platform/files.h"
#include "platform/paths.h"
#include "platform/programs.h"
#include "records/messages.h"
#include "records/poller_state.h"

namespace exchanger {
namespace {

namespace message = records::message;
using records::Messages;

std::string own_folder() {
  std::error_code error;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
  return error ? std::string() : program.parent_path().string() + "/";
}

}  // namespace

std::string base_folder() {
  const std::string data = records::poller_state.data_path.str();
  // Cuts at the last DATA, so /DATA1/app/DATA/ gives /DATA1/app/.
  const auto cut = data.rfind("DATA");
  return cut == std::string::npos ? std::string() : data.substr(0, cut);
}

std::string find_outside_program(std::string_view program) {
  for (const std::string& folder : {own_folder(), base_folder()}) {
    const std::string name = folder + std::string(program);
    // A blank folder is skipped, or the bare name would be looked for in the current folder.
    if (!folder.empty() && platform::file_exists(name)) return name;
  }
  return {};
}

Status run_outside_program(const OutsideProgram& program) {
  const std::string path = find_outside_program(program.program);
  if (path.empty()) {
    Messages{program.message_slot}.raise(program.missing_error);
    records::edit_free_texts(records::FreeTextOperation::add, program.message_slot, program.missing_text);
    return program_missing;
  }
  Int exit_code = 0;
  platform::ProgramCall call;
  call.path = path;
  call.arguments = {platform::host_path(program.input)};
  call.time_limit = longest_outside_run;
  const Status run = platform::run_program(call, exit_code);
  // The exit code has no say: a run counts when run_program reports 0 and an answer file is there.
  return run == 0 && platform::file_exists(program.answer) ? Status(rated) : refuse_transfer(program, no_answer);
}

void start_transfer(const OutsideProgram& program) {
  Messages{program.message_slot}.clear(
      {message::evaporator::transfer_file_failed, message::evaporator::program_failed, program.missing_error});
  // An answer left from an earlier run would otherwise pass for the new one, since
  // run_outside_program only tests that the file exists.
  platform::delete_file(program.answer);
}

Status refuse_transfer(const OutsideProgram& program, OutsideStatus status, std::string_view text) {
  // Only error_in_answer reports the program as failed; the other statuses share the message of
  // the transfer file.
  Messages{program.message_slot}.raise(status == error_in_answer ? message::evaporator::program_failed
                                                                 : message::evaporator::transfer_file_failed);
  if (!text.empty())
    records::edit_free_texts(records::FreeTextOperation::add, program.message_slot, "ERROR - " + std::string(text));
  return status;
}

}  // namespace exchanger
