#pragma once
#include <string_view>

#include "base/types.h"
#include "records/stage.h"

// Each selection of an economizer or an oil cooler leaves a record file with all candidates in the current folder, and
// its lines in the log of the stage, which `take_equipment_step` opens.

namespace unit {

/// Begins the part of a selection in the stage's log and opens its record file: "ECO" of stage 0 is "H-ECO.log". The
/// file of a compressor that is computed by itself ends in its number. A file that can't be opened is done without.
void open_candidate_file(records::Stage stage, std::string_view selection, Int compressor_number);
void close_candidate_file();

}  // namespace unit
