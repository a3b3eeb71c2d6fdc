#pragma once
#include <span>

#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Loads a fluid system: one file for each of its 1 to 5 components, the reference fluids that these name, for a
/// mixture the parameters of `mixture_file`, and the reference state ("DEF", "NBP", "ASH", "IIR"; "OTH" becomes "DEF",
/// see `set_reference_state`). Every call reloads everything. `report`: 101 a file can't be opened (the state is then
/// half new), 100 a component count out of range, -117 mixture parameters were estimated (usable), others from
/// `load_mixture_parameters` and `set_reference_state`.
void load_fluid_system(std::span<const std::string> fluid_files, const std::string& mixture_file,
                       ModelCode& reference_code, ErrorReport& report);
constexpr auto SETUP = load_fluid_system;

/// `reference_file` in the folder of the component file that names it.
std::string reference_fluid_file(const std::string& component_file, const std::string& reference_file);
constexpr auto RFFILE = reference_fluid_file;

}  // namespace reffluid
