#pragma once
#include <string_view>

#include "base/types.h"

// Capacities in kW of the valves that inject liquid refrigerant into screw compressors, from the pressure difference
// across the valve in Pa. A failure answers 0.

namespace screw {

/// Modulating valve of size "80-1" to "80-7", " 125", " 200" or " 300" at a liquid temperature in °C.
/// Status 1: pressure difference outside 1 to 18 bar, 2: temperature above 32 °C (R22: 35 °C), 3: no such size.
Real modulating_valve_capacity_r717(Real celsius, Real pressure_difference, std::string_view size, Status& status);
constexpr auto QH0973 = modulating_valve_capacity_r717;
Real modulating_valve_capacity_r22(Real celsius, Real pressure_difference, std::string_view size, Status& status);
constexpr auto QH1011 = modulating_valve_capacity_r22;

/// Thermostatic valve with orifice 33, 55 or 85; medium 6 or 21.
/// Status 1: pressure difference outside 3 to 20 bar, 2: no such refrigerant, 3: no such orifice.
Real large_orifice_capacity(Real pressure_difference, Int medium, Int orifice, Status& status);
constexpr auto QH1213 = large_orifice_capacity;

/// The same with orifice 1, 2, 3, 5, 8, 12 or 20.
Real small_orifice_capacity(Real pressure_difference, Int medium, Int orifice, Status& status);
constexpr auto QH1212 = small_orifice_capacity;

}  // namespace screw
