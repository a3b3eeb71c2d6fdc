#pragma once
#include <string>
#include <string_view>

#include "base/types.h"
#include "records/messages.h"

// Programs of other makers that rate their own exchangers. They are no part of this system: a user who has one puts it
// beside this program, or beside the data folder.

namespace exchanger {

struct OutsideProgram {
  std::string_view program;        // file name
  std::string_view input, answer;  // transfer files in the current folder
  Int message_slot;
  records::Message missing_error;
  std::string_view missing_text;  // what the user is told when the program is not installed
};

/// Answers of the routes that use such a program.
enum OutsideStatus : Status {
  rated = 0,
  wrong_input = 1,
  no_transfer_file = 2,
  program_missing = 3,
  no_answer = 4,
  error_in_answer = 5
};

constexpr Int longest_outside_run = 120000;  // ms

/// The folder in which the data folder lies; blank when that is not called DATA.
std::string base_folder();

/// Full name of the program, blank when it is not installed.
std::string find_outside_program(std::string_view program);

/// Forgets the answer and the messages of an earlier run.
void start_transfer(const OutsideProgram& program);

/// Runs the program on its transfer file, which has been written, for at most two minutes. `rated` when an answer file
/// is there; every failure has its message.
Status run_outside_program(const OutsideProgram& program);

/// Raises the message of a failed transfer file or of an error that the program itself reports in `text`.
Status refuse_transfer(const OutsideProgram& program, OutsideStatus status, std::string_view text = {});

}  // namespace exchanger
