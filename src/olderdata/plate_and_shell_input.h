#pragma once
#include <optional>
#include <string_view>

#include "base/types.h"
#include "exchanger/outside/plate_and_shell_transfer.h"

// The keyword files through which the library talks to the program for plate-and-shell exchangers. A line is its number
// in three digits, two blanks, the value in 15 columns and the key in 60. 0.1E+36 stands for "not given".

namespace olderdata {

/// The key of line 1 to 74; blank for the numbers that are not used.
std::string_view find_file_key(Int line);
constexpr auto QH0791 = find_file_key;

/// The program's number for a refrigerant, if it knows it.
std::optional<Int> find_program_medium(Int refrigerant);
constexpr auto QH0796 = find_program_medium;

/// Writes a new file. In a unit without a high-stage compressor the position's hot gas temperature is first brought
/// into a plausible range. Status 1: no such position, or the file cannot be created; 2: the program does not know the
/// refrigerant; 3: not written.
Status write_plate_and_shell_file(std::string_view file, const exchanger::PlateDuty& duty);
constexpr auto QH0788 = write_plate_and_shell_file;

/// Status 1: the file cannot be read, or has neither an error nor the capacity and the temperatures.
Status read_plate_and_shell_file(std::string_view file, exchanger::PlateAndShellAnswer& answer);

/// For `exchanger::plate_and_shell_files`.
constexpr exchanger::PlateAndShellFiles keyword_files = {"TransIN.dat", "TransOUT.dat", write_plate_and_shell_file,
                                                         read_plate_and_shell_file};

}  // namespace olderdata
