#pragma once
#include "base/types.h"

// Compressor oils without refrigerant, medium codes 301 to 339, 351 to 369, 371 to 391 and 399.

namespace auxfluids {

/// Properties of a pure oil.
struct OilProperties {
  double density;        // kg/m³
  double heat_capacity;  // kJ/(kg K)
  double conductivity;   // W/(m K)
  double viscosity;      // Pa s
};

/// Whether `oil` is the medium code of an oil with data.
bool oil_known(Int oil);

/// Properties of the pure oil at `celsius`, which is held within -40 to 200. The oil must be known.
OilProperties pure_oil(Int oil, double celsius);

/// Molar mass in g/mol and flash point in °C of the oils 351 to 368. Any other code: status 1, both -1.
Status find_oil_constants(Int oil, Real& molar_mass, Real& flash_point);
constexpr auto QH0385 = find_oil_constants;

}  // namespace auxfluids
