#pragma once
#include <optional>
#include <span>
#include <string>

#include "base/types.h"

// From the fluid files of the data folder to the engine of the reference equations, which holds one fluid at a time.

namespace refrig {

/// A fluid file of the data folder.
struct FluidFileEntry {
  Text<8> file;  // without ".fld"; longer names are cut and then not found
  Text<8> key;   // names the fluid in the designations, "HFC-134a"
  Text<48> name;
};

/// Reads the list of fluid files, in the order of their names. A slot's `component` numbers count in this list from 1.
/// The current slot's `table_size` becomes its length. Status 1: a file could not be read, 2: there is none.
Status list_fluid_files(std::span<const FluidFileEntry>& files);
constexpr auto QH1197 = list_fluid_files;

/// Makes the engine hold the fluid of the current slot, unless it does, and gives the slot its molar mass, fractions
/// and critical point. Status 1: no such slot, 2: number of components, 3: a fluid file is missing, 4: the engine
/// refused.
Status load_reference_fluid();
constexpr auto QH1483 = load_reference_fluid;

/// The text of a fluid file under its name in this system, in any case: what the engine opens files with.
std::optional<std::string> open_fluid_file(const std::string& name);

/// To be called after somebody else has changed the fluid or the models of the engine: the next call loads anew.
void forget_reference_fluid();

}  // namespace refrig
