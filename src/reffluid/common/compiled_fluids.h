#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Section of a model ("FEQ", "BWR", "CPP") that the program carries for a few fluids, ready to be read like one of a
/// fluid file. Sections of equations of state have the dipole moment behind their last record.
std::optional<FluidFile> compiled_section(std::string_view model, const CasNumber& cas_no);

}  // namespace reffluid
