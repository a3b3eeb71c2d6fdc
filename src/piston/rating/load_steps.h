#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

namespace piston {

enum class LoadOperation : Int { snap = 1, list = 2 };

/// The loads (%) that a model can run at by switching cylinders off. `snap` moves `load` up to the next step (status 1
/// when it has moved), `list` writes the steps into `steps` and their number into `count`. A model without a list runs
/// at 100 %; the note `no_load_steps` says so.
Status find_load_steps(LoadOperation operation, std::string_view model_number, bool single_cylinder_unloading,
                       Real& load, std::span<Real> steps, Int& count);
constexpr auto QH0746 = find_load_steps;

/// Moves `load` up to the next step; true when it has moved.
bool snap_load(std::string_view model_number, bool single_cylinder_unloading, Real& load);

}  // namespace piston
