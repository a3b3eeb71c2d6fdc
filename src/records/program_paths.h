#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Data folder and kind of the current run.

namespace records {

/// What the program computes, as `program_paths.run_kind` holds it.
namespace run {
constexpr Int none = -1;
constexpr Int computation = 1;
constexpr Int compressor_selection = 2;
constexpr Int chiller_selection = 3;
constexpr Int evaporator_selection = 4;
constexpr Int condenser_selection = 5;
constexpr Int computation_with_order = 6;
constexpr Int order = 7;
}  // namespace run

/// program_paths
struct ProgramPaths {
  Text<256> data_folder;
  Logical data_path_given;
  Int run_kind = 0;
};
static_assert(std::is_trivially_copyable_v<ProgramPaths>);

extern ProgramPaths program_paths;

}  // namespace records
