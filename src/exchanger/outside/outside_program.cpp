#include "exchanger/outside/outside_program.h"

#include <filesystem>

#include "platform/files.h"
#include "platform/paths.h"
#include "platform/programs.h"
#include "records/message_register.h"
#include "records/poller_state.h"

namespace exchanger {
namespace {

constexpr Int transfer_file_error = 42, program_error = 43;

std::string own_folder() {
  std::error_code error;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
  return error ? std::string() : program.parent_path().string() + "/";
}

/// The folder in which the data folder lies.
std::string base_folder() {
  const std::string data = records::poller_state.data_path.str();
  const auto cut = data.rfind("DATA");
  return cut == std::string::npos ? std::string() : data.substr(0, cut);
}

}  // namespace

std::string find_outside_program(std::string_view program) {
  for (const std::string& folder : {own_folder(), base_folder()}) {
    const std::string name = folder + std::string(program);
    if (!folder.empty() && platform::file_exists(name)) return name;
  }
  return {};
}

Status run_outside_program(const OutsideProgram& program) {
  const std::string path = find_outside_program(program.program);
  if (path.empty()) {
    records::set_message(program.message_slot, records::MessageKind::error, program.missing_error);
    records::edit_free_texts(records::FreeTextOperation::add, program.message_slot, program.missing_text);
    return program_missing;
  }
  constexpr Int longest_run = 120000;  // ms
  Int exit_code = 0;
  platform::ProgramCall call;
  call.path = path;
  call.arguments = {platform::host_path(program.input)};
  call.time_limit = longest_run;
  const Status run = platform::run_program(call, exit_code);
  return run == 0 && platform::file_exists(program.answer) ? Status(rated) : refuse_transfer(program, no_answer);
}

void start_transfer(const OutsideProgram& program) {
  for (const Int error : {transfer_file_error, program_error, program.missing_error})
    records::clear_message(program.message_slot, records::MessageKind::error, error);
  platform::delete_file(program.answer);
}

Status refuse_transfer(const OutsideProgram& program, OutsideStatus status, std::string_view text) {
  const Int error = status == error_in_answer ? program_error : transfer_file_error;
  records::set_message(program.message_slot, records::MessageKind::error, error);
  if (!text.empty())
    records::edit_free_texts(records::FreeTextOperation::add, program.message_slot, "ERROR - " + std::string(text));
  return status;
}

}  // namespace exchanger
