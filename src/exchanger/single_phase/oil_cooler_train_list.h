#pragma once
#include <cstddef>
#include <span>
#include <type_traits>

#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/duty_codes.h"

// The list of oil coolers in series: a file in the current folder, one per stage, that collects the shells of every
// train rated in a selection. Records have 300 bytes and count from 1; the first one is the header.

namespace exchanger {

struct TrainHeader {
  Int last_record = 1;
  Int first_of_group = 1;  // first shell of the last train, or of the chosen one
};

/// One shell. It stands behind the one where the coolant enters; arrays by side, 1 is the oil.
struct TrainShell {
  Int position = 7;
  Int tube_side = 0;
  Real number = 1;
  Int oil = 0;  // medium code of the stage's oil
  Real oil_reference_temperature = 0;
  Real oil_companion_value = 0;
  Int coolant = 0;  // medium code
  Real coolant_reference_temperature = 0;
  Real coolant_companion_value = 0;
  Real fouling[2] = {};  // m² K/W
  Real capacity = 0;     // kW
  Int oil_flow_kind = records::flow_kind::volume;
  Real oil_flow = 0;  // m³/s
  Real oil_inlet = 0, oil_outlet = 0;
  Int coolant_flow_kind = records::flow_kind::volume;
  Real coolant_flow = 0;
  Real coolant_inlet = 0, coolant_outlet = 0;
  struct Fluid {
    Real heat_capacity = 0, density = 0, conductivity = 0, viscosity = 0;
  } fluid[2];
  Real reserved_29[2] = {};
  Real shell_coefficient = 0, tube_coefficient = 0, overall_k = 0;  // W/(m² K)
  Real coolant_velocity = 0, oil_velocity = 0;                      // m/s
  Real head[2] = {};                                                // m of the fluid
  Real mean_temperature_difference = 0;                             // K
  Real coolant_reynolds = 0, oil_reynolds = 0;
  Int reserved_41 = 0;
  Real nozzle_velocity[4] = {};  // m/s: shell in, shell out, tube in, tube out
  Real head_again[2] = {};
  Real pressure_drop[2] = {};  // kPa
};
static_assert(std::is_trivially_copyable_v<TrainShell>);
static_assert(sizeof(TrainShell) == 49 * 4);
static_assert(offsetof(TrainShell, fluid) == 20 * 4);
static_assert(offsetof(TrainShell, head_again) == 45 * 4);

/// Appends the shells of one train and makes them the last group. Answers the number of the first of them; what could
/// not be written is missing from the file.
Int append_train(Position position, std::span<const TrainShell> shells);

// Each answers status 1 when the file or the record is missing or cannot be written.

Status read_train_header(Position position, TrainHeader& header);
Status write_train_header(Position position, const TrainHeader& header);
Status read_train_shell(Position position, Int record, TrainShell& shell);

}  // namespace exchanger
