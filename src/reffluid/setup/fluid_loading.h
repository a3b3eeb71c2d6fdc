#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Loads the fluid that `fluid_state.fluid[slot].fluid_file` names into the slot, with every section whose model is
/// the chosen one, and registers the reference fluids that they name. It leaves the number of an earlier report
/// standing. 101 no such file, 102 file damaged, 104 a section refused, -103 unknown model.
void load_fluid(int slot, ErrorReport& report);
constexpr auto SETFLD = load_fluid;

}  // namespace reffluid
