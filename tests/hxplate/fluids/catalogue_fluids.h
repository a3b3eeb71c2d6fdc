/*
 * Gives tests the fluids of the shipped database by named ids, as raw records or as finished Fluid
 * objects. Each call opens the database afresh, so a test may change its record freely; a database
 * that does not open throws.
 */
#pragma once
#include <stdexcept>

#include "hxplate/fluids/fluid_file.h"
#include "hxplate/fluids/side_fluid.h"

// The fluids of the shipped database, for tests.

namespace hxplate::test {

namespace id {
constexpr int r22 = 6, r134a = 14, r407c = 16, r410a = 18, r290 = 19, r744 = 20, r717 = 21, water = 200,
              calcium_chloride = 201, ethylene_glycol = 202, sodium_chloride = 203, propylene_glycol = 204,
              hycool_30 = 257, air = 400, oil_vg68 = 503;
}

inline FluidData catalogue_record(int fluid_id, float percent = not_given) {
  FluidDataFile file;
  std::string message;
  if (file.Open(DATA_FOLDER, message) != FluidDataFile::OpenStatus::open) throw std::runtime_error(message);
  FluidData data = file.FindById(fluid_id).value();
  // Percent becomes a mass fraction, 30 giving 0.3; otherwise the record keeps its own
  // concentration.
  if (given(percent)) data.concentration = percent * 0.01f;
  return data;
}

inline Fluid catalogue_fluid(int fluid_id, float percent = not_given, int phaseCode = phase_code::free) {
  return Fluid(catalogue_record(fluid_id, percent), phaseCode);
}

}  // namespace hxplate::test
