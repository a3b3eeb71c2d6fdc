#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// The unit of a batch call: built-in defaults, and the keyword file over them.

namespace batch {

/// Why the unit is not computed; either text may be blank.
struct InputError {
  std::string text;
  std::string line;  // names the value that could not be read
};

namespace input_status {
constexpr Status no_file = 1, unreadable = 2, compressor_refused = 3;
}

/// Defines a KRD 108S on R717 without exchangers. Status 1, with errors in the register: that compressor is refused.
Status set_batch_defaults();
constexpr auto QH1784 = set_batch_defaults;

/// Reads "DRAV1_BATCH.IN" of `folder`, which ends with its separator, into the plant records and checks the
/// compressors. On a status of `input_status`, `error` says why.
Status read_batch_input(std::string_view folder, InputError& error);
constexpr auto QH1782 = read_batch_input;

}  // namespace batch
