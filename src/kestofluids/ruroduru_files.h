#pragma once
#include <string>
#include <string_view>

#include "kestofluids/refrigerant_index.h"

// One refrigerant is loaded at a time, and every routine below the complete states computes with that one.

namespace kestofluids {

/// For a program that knows where its data lie; with a separator at its end. Empty: the system's data folder.
extern std::string own_data_folder;

/// The name on this machine of a data file: in the current folder, else in the data folder. Empty when neither has it.
std::string find_data_file(std::string_view name);

/// The index of the loaded refrigerant; 0 at the start and after a failed load.
extern Int RurodUruIndex;

/// Reads the file of the refrigerant. 1: it is missing or damaged (a box, whatever the switch says); 3002: no such
/// index, and nothing is changed.
Status Load_Ref_Cons(Int index);

/// The same, unless this refrigerant is the loaded one.
Status select_refrigerant(Int index);

struct CriticalConstants {
  double t = 0, p = 0, v = 0;  // °F, psia, ft³/lbm
};
/// Selects the refrigerant. All 0, and a box while messages are on, when that fails.
CriticalConstants critical_constants(Int index);
constexpr auto CRITICALCONSTANTS = critical_constants;

}  // namespace kestofluids
