#pragma once
#include <optional>
#include <string_view>

#include "base/types.h"
#include "batch/input_file.h"

// "DRAV1_BATCH.OUT": one labelled line a result, in the output unit system, and then the messages.

namespace batch {

/// Writes the file into `folder`, which ends with its separator. An `error` takes the place of all results.
/// Status 1: the file can't be opened, or a write has failed.
Status write_batch_results(std::string_view folder, const std::optional<InputError>& error);
constexpr auto QH1783 = write_batch_results;

/// Deletes the file, so that it can't pass for the answer to the next call.
void delete_batch_results(std::string_view folder);

}  // namespace batch
