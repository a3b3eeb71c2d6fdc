#pragma once
#include <string>

#include "hxplate/types/values.h"

// The units in which results are shown.

namespace hxplate {

enum class Quantity {
  temperature_difference = 0,
  temperature = 1,
  density = 2,
  specific_heat = 3,
  conductivity = 4,
  viscosity = 5,
  mass_flow = 6,
  pressure_drop = 7,
  heat_load = 8,
  area = 9,
  heat_transfer_coefficient = 10,
  small_length = 11,
  volume = 12,
  mass = 13,
  length = 14,
  long_length = 15,
  velocity = 16,
  gauge_pressure = 17,
  dimensionless = 18,
  latent_heat = 19,
  consistency_index = 20,
  stress = 21,
  fouling = 22,
  time = 23,
  volume_flow = 24,
  percent = 25,
  thickness = 29,
  pressure = 30,
  diffusivity = 32,
  heat_flux = 33,
};

enum class UnitSystem { si = 0, technical = 1, us_customary = 2, si_hourly_flow = 3 };

/// A value in base units, in the unit of this system. A value that is not given stays so.
FloatValue ToDisplayUnit(FloatValue value, Quantity quantity, UnitSystem system);

/// The unit's text; the degree sign is the byte 0xF8.
const char* UnitName(Quantity quantity, UnitSystem system);

}  // namespace hxplate
