#pragma once
#include <string>
#include <string_view>

#include "base/types.h"
#include "exchanger/outside/plate_duty.h"

// What the program for plate-and-shell exchangers is told, and what it answers.

namespace exchanger {

struct PlateAndShellAnswer {
  Real saturation_temperature = 0;
  Real inlet_temperature = 0, outlet_temperature = 0;  // °C, secondary side or side 1
  Real capacity = 0;                                   // kW
  Real pressure_drop[2] = {};                          // kPa, refrigerant and secondary, or side 1 and 2
  Real coefficient = 0;                                // W/(m² K)
  Real area = 0;                                       // m²
  Int plates = 0;
  Real margin = 0;    // %
  Real velocity = 0;  // m/s
  std::string error;  // the program's own, blank when it has rated the exchanger
};

// Writers and readers of the transfer files, with refrigerant and with two liquids. Status 1: the file cannot be
// written or read.
Status write_plate_and_shell_input(std::string_view file, const PlateDuty& duty);
constexpr auto QH0788 = write_plate_and_shell_input;
Status read_plate_and_shell_answer(std::string_view file, PlateAndShellAnswer& answer);
constexpr auto QH0789 = read_plate_and_shell_answer;
Status write_liquid_plate_and_shell_input(std::string_view file, const PlateDuty& duty);
constexpr auto QH1732 = write_liquid_plate_and_shell_input;
Status read_liquid_plate_and_shell_answer(std::string_view file, PlateAndShellAnswer& answer);
constexpr auto QH1733 = read_liquid_plate_and_shell_answer;

/// Names and form of the transfer files. Another program may have its own.
struct PlateAndShellFiles {
  std::string_view input, answer;
  Status (*write)(std::string_view file, const PlateDuty& duty);
  Status (*read)(std::string_view file, PlateAndShellAnswer& answer);
};
extern PlateAndShellFiles plate_and_shell_files, liquid_plate_and_shell_files;

}  // namespace exchanger
