#pragma once
#include <array>

#include "base/types.h"
#include "records/stage.h"

// Main injection valves of the second brand's compressors.

namespace screw {

/// Chooses the valve for the injection that the outside rating found; `injection_valves.h` says where it goes.
void select_kesto_valve(records::Stage stage);
constexpr auto QH0451 = select_kesto_valve;

/// All valves in rising size at one pressure difference.
struct KestoValves {
  struct Valve {
    Text<10> name;
    Real capacity = 0;  // kW
  };
  std::array<Valve, 7> valve;
  Real liquid_pressure = 0;     // Pa
  Real outlet_temperature = 0;  // °C, saturated behind the valve
};

/// Capacities with liquid at `celsius` and a pressure difference in Pa. Status 1: no saturation values, 2: refrigerant
/// without data or no pressure difference; the names are blank then.
void find_kesto_valve_capacities(Int medium, Real celsius, Real pressure_difference, KestoValves& valves,
                                 Status& status);
constexpr auto QH0458 = find_kesto_valve_capacities;

}  // namespace screw
