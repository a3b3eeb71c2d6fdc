#pragma once
#include <string>
#include <vector>

#include "base/types.h"

// Other programs: started by their full path, without a shell and without a search path.

namespace platform {

struct ProgramCall {
  std::string path;                         // full name, as in paths.h; without an extension `.exe` is tried too
  std::vector<std::string> arguments = {};  // handed over word by word as they are
  std::string first_word = {};              // what the program sees as its own name; blank: its path
  std::string folder = {};                  // its current folder; blank: the caller's
  Int time_limit = 0;                       // ms that its caller waits for it. 0 = none: it may outlive its caller
};

/// Starts a program and goes on. Answers its process number, or 0 when it cannot be started.
Int start_program(const ProgramCall& call);

/// Whether a program of start_program still runs.
bool program_runs(Int process);

/// Ends a program of start_program with everything that it started; harmless when it has ended.
void end_program(Int process);

/// Lets time pass while another program works. It sleeps; a program with windows hands in what keeps them alive.
extern void (*while_waiting)(Int milliseconds);

/// Runs a program to its end. 0 it ended, with its `exit_code`; 1 it could not be started;
/// 2 the time limit ran out and it was ended. Without a limit of the call 60 s hold.
Status run_program(const ProgramCall& call, Int& exit_code);

}  // namespace platform
