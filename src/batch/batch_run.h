#pragma once
#include <string>

#include "base/types.h"

// A whole unit from a keyword file to a result file.

namespace batch {

/// One batch call, from the start state of the plant records. The outcome stands in the result file; where that can't
/// be written, a line on standard output says so.
void run_batch();
constexpr auto QH1781 = run_batch;

/// Each is the front of a file's name, so it ends with its separator.
struct BatchFolders {
  std::string input, output;
};

/// The registry's values "batch_input" and "batch_output". A missing one gets its default, and that folder is created.
/// Status 1: the folder can't be created, or the product has no key to store the value in.
Status find_batch_folders(BatchFolders& folders);
constexpr auto QH1785 = find_batch_folders;

/// Checks the unit of the plant records and computes cycle and equipment. What goes wrong stands in the register.
void compute_batch_unit();

/// Gives the shared calculations the library's own motor check, set-up, exchanger files, valve groups and pressure
/// limits.
void hand_in_library_steps();

}  // namespace batch
