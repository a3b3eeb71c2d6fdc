#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Data folder and kind of the current run.

namespace records {

/// program_paths
struct ProgramPaths {
  Text<256> data_folder;
  Logical data_path_given;
  Int run_kind = 0;  // −1 none, 1 computation, 2 compressor, 3 chiller, 4 evaporator, 5 condenser selection, 6 with
                     // order, 7 order run
};
static_assert(std::is_trivially_copyable_v<ProgramPaths>);

extern ProgramPaths program_paths;

}  // namespace records
