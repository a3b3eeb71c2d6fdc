/*
 * Answers saturation states and saturated-liquid properties of refrigerant blends from fitted
 * coefficients instead of an equation of state. Each routine turns the medium code into a table
 * row, tests the input against that row's lowest value and the critical point, and only then
 * evaluates a fit. The liquid routines differ just in the table that they hand to `liquid_value`,
 * whose overloads serve tables with one fit per blend or with two. The saturation routine also
 * depends on the current medium slot, which selects the bubble or the dew side.
 */
#include "refrig/blend_fits.h"

#include <algorithm>
#include <cmath>

#include "refrig/blend_saturation_coefficients.h"
#include "refrig/constants.h"
#include "refrig/family_patterns.h"
#include "refrig/fluid_slots.h"

namespace refrig {
namespace {

enum : Status { no_fit = 1, out_of_range = 2 };

/// Row of the code in the tables, or -1.
int row_of(Int medium) {
  const int row = medium - first_blend;
  return row >= 0 && row < blend_count ? row : -1;
}

/// Row for a saturated liquid at `celsius`, or -1 and the status that refuses it.
int liquid_row(Int medium, Real celsius, const Real (&lowest)[blend_count], Status& status) {
  const int row = row_of(medium);
  // The row is tested first because -1 must not index `lowest`. `outside` also refuses a
  // temperature that is not a number.
  status = row < 0 ? no_fit : outside(celsius, lowest[row], critical_temperature(medium)) ? out_of_range : 0;
  return status ? -1 : row;
}

Real liquid_value(const BlendLiquid& property, Int medium, Real celsius, Status& status) {
  const int row = liquid_row(medium, celsius, property.lowest_temperature, status);
  return row < 0 ? 0 : Real(value_of(property.fit[row], celsius));
}

Real liquid_value(const BlendLiquidRanges& property, Int medium, Real celsius, Status& status) {
  const int row = liquid_row(medium, celsius, property.lowest_temperature, status);
  // The comparison serves as index 0 or 1, so a temperature exactly at the split still uses the
  // first fit.
  return row < 0 ? 0 : Real(value_of(property.fit[celsius > property.split[row]][row], celsius));
}

}  // namespace

void QH0790(BlendGiven given, Int medium, Real& pressure, Real& celsius, Real& enthalpy, Status& status) {
  enum : Status { bad_input = 1, unknown_code = 2, outside_limits = 3 };
  status = 0;
  const bool from_pressure = given == BlendGiven::pressure;
  const int row = row_of(medium);
  if (!from_pressure && given != BlendGiven::temperature) status = bad_input;
  if (!status && row < 0) status = unknown_code;
  if (!status && from_pressure && !(pressure >= 10)) status = bad_input;
  // Nothing below may run with row -1. Leaving here keeps the caller's three values as they were.
  if (status) return;

  const BlendSaturation& side = current_slot().bubble_side ? blend_bubble : blend_dew;
  const BlendSaturationLimits& limits = blend_saturation_limits[row];
  double logarithm;
  if (from_pressure) {
    if (outside(pressure, limits.lowest_pressure * 1e5, critical_pressure(medium))) status = outside_limits;
    if (status) return;
    // The fits work with the natural logarithm of the pressure in bar: 200000 Pa becomes ln 2,
    // about 0.693.
    logarithm = std::log(pressure * 1e-5);
    celsius = Real(value_of(side.temperature[row], logarithm));
  } else {
    if (outside(celsius, limits.lowest_temperature, critical_temperature(medium))) status = outside_limits;
    if (status) return;
    // 0 °C is answered for 0.1 °C, and the caller gets to see it.
    if (std::abs(celsius) < 0.01f) celsius = 0.1f;
    logarithm = value_of(side.pressure[row], celsius);
    pressure = Real(std::exp(logarithm) * 1e5);
  }
  // Both branches leave the same logarithm, so the enthalpy is fitted against pressure even when
  // the temperature was given.
  enthalpy = Real(value_of(side.enthalpy[row], logarithm));
}

Real QH1401(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_entropy_fit, medium, celsius, status);
}
Real QH1047(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_enthalpy_fit, medium, celsius, status);
}
Real QH1048(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_volume_fit, medium, celsius, status);
}
Real QH1548(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_heat_capacity_fit, medium, celsius, status);
}
Real QH1549(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_conductivity_fit, medium, celsius, status);
}
Real QH1550(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_viscosity_fit, medium, celsius, status);
}
Real QH1411(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_surface_tension_fit, medium, celsius, status);
}

}  // namespace refrig
