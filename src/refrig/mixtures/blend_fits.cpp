/*
 * Evaluates polynomial fits for six refrigerant blends, each addressed by a table row derived from
 * its medium code. Liquid properties need only the temperature and go through one range check.
 * Vapour properties given by pressure first compute the dew point, then interpolate between fits
 * at fixed pressure levels or evaluate a two-variable surface; those given by saturation
 * temperature use a surface alone. Saturation reads its side from the current medium slot, so the
 * vapour code sets that shared flag before it asks. Each step reports through the status, which
 * later steps test before they touch a table.
 */
#include "refrig/mixtures/blend_fits.h"

#include <algorithm>
#include <cmath>

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/blend_saturation_coefficients.h"
#include "refrig/mixtures/blend_vapour_coefficients.h"
#include "refrig/mixtures/constants.h"

namespace refrig {
namespace {

// Statuses of the property functions. find_blend_saturation numbers its refusals differently, so
// its status must be translated before it leaves through one of them.
enum : Status { no_fit = 1, out_of_range = 2 };

/// Row of the code in the tables, or -1.
int row_of(Int medium) {
  // With the codes 15 to 20, R404A gets row 0 and R744 row 5; code 14 or 22 gives -1, which must
  // never reach a table.
  const int row = medium - first_blend;
  return row >= 0 && row < blend_count ? row : -1;
}

/// Row for a saturated liquid at `celsius`, or -1 and the status that refuses it.
int liquid_row(Int medium, Real celsius, const Real (&lowest)[blend_count], Status& status) {
  const int row = row_of(medium);
  // The row is tested first, so the limit table is not read with index -1.
  status = row < 0 ? no_fit : outside(celsius, lowest[row], critical_temperature(medium)) ? out_of_range : 0;
  return status ? -1 : row;
}

Real liquid_value(const BlendLiquid& property, Int medium, Real celsius, Status& status) {
  const int row = liquid_row(medium, celsius, property.lowest_temperature, status);
  return row < 0 ? 0 : Real(value_of(property.fit[row], celsius));
}

// Chosen by overload when the coefficients come as two temperature ranges. A temperature exactly
// at the split still uses the first fit, index 0.
Real liquid_value(const BlendLiquidRanges& property, Int medium, Real celsius, Status& status) {
  const int row = liquid_row(medium, celsius, property.lowest_temperature, status);
  return row < 0 ? 0 : Real(value_of(property.fit[celsius > property.split[row]][row], celsius));
}

constexpr Real highest_vapour_temperature = 300;                                         // °C
// One entry per table row, in the order of the codes. The values are in bar and are scaled to Pa
// where they are compared: 0.02 bar becomes 2000 Pa.
constexpr Real lowest_vapour_pressure[] = {0.02f, 0.02f, 0.027f, 0.037f, 0.02f, 5.73f};  // bar
constexpr Real lowest_vapour_saturation[] = {-103, -94, -102, -101, -104, -54};          // °C

/// The dew point of a vapour's pressure: every vapour member starts from it and leaves the slot on the dew side.
struct DewPoint {
  int row = -1;
  Real temperature = 0, enthalpy = 0;

  DewPoint(Int medium, Real pressure, Status& status) : row(row_of(medium)) {
    // Stays in force for an unknown code, where temperature and enthalpy remain 0 and the row
    // remains -1.
    status = no_fit;
    if (row < 0) return;
    // Must precede the saturation call, which would otherwise answer for whichever side the slot
    // was last set to.
    current_slot().bubble_side = false;
    find_blend_saturation(BlendGiven::pressure, medium, pressure, temperature, enthalpy, status);
    const Real lowest = lowest_vapour_pressure[row] * 1e5f;
    // Folds the three refusals of the saturation into no_fit. A pressure above the critical one is
    // already refused there and so gives no_fit, while one below this table's limit but within the
    // saturation's gives out_of_range.
    status = status ? no_fit : outside(pressure, lowest, critical_pressure(medium)) ? out_of_range : 0;
  }
};

/// The property at `pressure` between the two levels around it.
double level_value(const BlendLevel (&levels)[blend_count][blend_level_count], int row, double pressure, double x,
                   Status& status) {
  // The levels fall from index 0 on, in the same unit as the pressure.
  const Real(&grid)[blend_level_count] = blend_pressure_levels[row];
  constexpr double no_level = 0.01;
  // The negated comparison also refuses a pressure that is not a number.
  if (!(pressure <= grid[0]) || pressure < grid[blend_level_count - 1]) return refuse(out_of_range, status);
  // Finds the pair of levels around the pressure. With levels 30, 20, 10 and 5, a pressure of 12
  // stops at upper = 1, between 20 and 10. An entry under 0.01 ends the usable levels, so a
  // pressure below the last usable one extends the line of the last pair.
  int upper = 0;
  while (upper + 2 < blend_level_count && pressure <= grid[upper + 1] && grid[upper + 2] >= no_level) ++upper;
  const auto value_at = [&](int level) {
    const BlendLevel& fit = levels[row][level];
    return value_of(x > fit.split ? fit.high : fit.low, x);
  };
  const double above = value_at(upper), below = value_at(upper + 1);
  // Linear in pressure: for 12 between 20 and 10 the weight of the lower level is (12 - 20) / (10
  // - 20) = 0.8.
  return above + (pressure - grid[upper]) * (below - above) / (grid[upper + 1] - grid[upper]);
}

/// The same from the temperature, which is raised to the dew point.
double level_value_at(const BlendLevel (&levels)[blend_count][blend_level_count], const DewPoint& dew, Real pressure,
                      Real celsius, Status& status) {
  // An earlier refusal is kept, since the caller's DewPoint has already written the status. With a
  // dew point of 10 °C, a request for 5 °C is answered for 10 °C and not refused.
  if (!status && !(celsius <= highest_vapour_temperature)) status = out_of_range;
  return status ? 0 : level_value(levels, dew.row, pressure, std::max(celsius, dew.temperature), status);
}

// Horner's scheme in y, whose five coefficients are themselves polynomials in x: c0(x) + c1(x) y +
// ... + c4(x) y⁴.
double surface_value(const BlendSurface& c, double x, double y) {
  double value = 0;
  for (int j = 4; j >= 0; --j) value = value * y + value_of(c[j], x);
  return value;
}

/// A property of vapour at `celsius` whose pressure has this saturation temperature.
double value_by_saturation(const BlendSurface (&surfaces)[blend_count], Int medium, Real saturation, Real celsius,
                           Status& status) {
  const int row = row_of(medium);
  if (row < 0) return refuse(no_fit, status);
  // A temperature below the saturation temperature is refused here, whereas level_value_at raises
  // it to the dew point.
  if (outside(saturation, lowest_vapour_saturation[row], critical_temperature(medium)) ||
      outside(celsius, saturation, highest_vapour_temperature))
    return refuse(out_of_range, status);
  Real pressure = 0, enthalpy = 0;
  current_slot().bubble_side = false;
  // The call takes its temperature by reference, hence the copy. Only its status is used; the
  // pressure and enthalpy it finds are dropped.
  Real checked = saturation;
  find_blend_saturation(BlendGiven::temperature, medium, pressure, checked, enthalpy, status);
  if (status) return refuse(no_fit, status);
  return surface_value(surfaces[row], saturation, celsius);
}

}  // namespace

void find_blend_saturation(BlendGiven given, Int medium, Real& pressure, Real& celsius, Real& enthalpy,
                           Status& status) {
  // These names are local and their numbers clash with the file's own: 2 means an unknown code
  // here but out_of_range elsewhere.
  enum : Status { bad_input = 1, unknown_code = 2, outside_limits = 3 };
  status = 0;
  const bool from_pressure = given == BlendGiven::pressure;
  const int row = row_of(medium);
  if (!from_pressure && given != BlendGiven::temperature) status = bad_input;
  if (!status && row < 0) status = unknown_code;
  // Also refuses a pressure that is not a number, before any logarithm is taken.
  if (!status && from_pressure && !(pressure >= 10)) status = bad_input;
  if (status) return;

  const BlendSaturation& side = current_slot().bubble_side ? blend_bubble : blend_dew;
  const BlendSaturationLimits& limits = blend_saturation_limits[row];
  // Natural logarithm of the pressure in bar, so 1 bar gives 0. The enthalpy fit takes it in both
  // directions, which is why the temperature branch computes it before the pressure.
  double logarithm;
  if (from_pressure) {
    if (outside(pressure, limits.lowest_pressure * 1e5, critical_pressure(medium))) status = outside_limits;
    if (status) return;
    logarithm = std::log(pressure * 1e-5);
    celsius = Real(value_of(side.temperature[row], logarithm));
  } else {
    if (outside(celsius, limits.lowest_temperature, critical_temperature(medium))) status = outside_limits;
    if (status) return;
    // Pressure and temperature have separate fits, neither being solved for the other, so
    // converting there and back need not return exactly the starting value. After a refusal the
    // three reference arguments are unchanged.
    logarithm = value_of(side.pressure[row], celsius);
    pressure = Real(std::exp(logarithm) * 1e5);
  }
  enthalpy = Real(value_of(side.enthalpy[row], logarithm));
}

Real blend_liquid_entropy(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_entropy_fit, medium, celsius, status);
}
Real blend_liquid_enthalpy(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_enthalpy_fit, medium, celsius, status);
}
Real blend_liquid_volume(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_volume_fit, medium, celsius, status);
}
Real blend_liquid_heat_capacity(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_heat_capacity_fit, medium, celsius, status);
}
Real blend_liquid_conductivity(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_conductivity_fit, medium, celsius, status);
}
Real blend_liquid_viscosity(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_liquid_viscosity_fit, medium, celsius, status);
}
Real blend_surface_tension(Int medium, Real celsius, Status& status) {
  return liquid_value(blend_surface_tension_fit, medium, celsius, status);
}

Real blend_vapour_volume(Int medium, Real pressure, Real celsius, Status& status) {
  const DewPoint dew(medium, pressure, status);
  const double density = level_value_at(blend_density_levels, dew, pressure, celsius, status);
  // The fit gives the density, and this keeps a value next to zero out of the division.
  if (!status && std::abs(density) < 1e-10) status = out_of_range;
  return status ? 0 : Real(1 / density);
}
Real blend_vapour_enthalpy(Int medium, Real pressure, Real celsius, Status& status) {
  const DewPoint dew(medium, pressure, status);
  // The level fits hold only the enthalpy gained above the dew point; the saturated enthalpy comes
  // from the dew point itself.
  const double above_dew = level_value_at(blend_enthalpy_levels, dew, pressure, celsius, status);
  return status ? 0 : Real(dew.enthalpy + above_dew);
}
Real blend_vapour_entropy(Int medium, Real pressure, Real celsius, Status& status) {
  const DewPoint dew(medium, pressure, status);
  const double entropy = level_value_at(blend_entropy_levels, dew, pressure, celsius, status);
  if (!status && std::abs(entropy) < 1e-10) status = out_of_range;
  return status ? 0 : Real(entropy);
}
Real blend_temperature_from_entropy(Int medium, Real pressure, Real entropy, Status& status) {
  const DewPoint dew(medium, pressure, status);
  const double superheat = status ? 0 : level_value(blend_superheat_levels, dew.row, pressure, entropy, status);
  // The fit gives the superheat. With a dew point of 20 °C a superheat of 281 K would pass 300 °C
  // and is refused, while -0.5 K is taken as 0 and gives 20 °C.
  if (!status && !(superheat <= highest_vapour_temperature - dew.temperature)) status = out_of_range;
  return status ? 0 : Real(dew.temperature + std::max(superheat, 0.0));
}

Real blend_vapour_viscosity(Int medium, Real pressure, Real celsius, Status& status) {
  const DewPoint dew(medium, pressure, status);
  if (!status && !(celsius <= highest_vapour_temperature)) status = out_of_range;
  if (status) return 0;
  const double logarithm = std::log(pressure * 1e-5);
  // The surface runs over the logarithm of the pressure in bar and the temperature, so no pressure
  // levels are involved. The factor scales its value to Pa s.
  return Real(1e-5 * surface_value(blend_viscosity_surface[dew.row], logarithm, std::max(celsius, dew.temperature)));
}
Real blend_temperature_from_enthalpy(Int medium, Real pressure, Real enthalpy, Status& status) {
  const DewPoint dew(medium, pressure, status);
  if (status) return 0;
  const double estimate = surface_value(blend_temperature_surface[dew.row], std::log(pressure * 1e-5), enthalpy);
  if (!(estimate <= highest_vapour_temperature)) return refuse(out_of_range, status);
  // Enthalpy still lacking at a trial temperature; its root is the answer. It calls level_value
  // directly and so may be tried above 300 °C, as the upper limit of 303 °C below requires.
  const auto missing = [&](double celsius, Status& failed) {
    return enthalpy - dew.enthalpy - level_value(blend_enthalpy_levels, dew.row, pressure, celsius, failed);
  };
  const double above_dew = missing(dew.temperature, status);
  if (status) return 0;
  constexpr double rounding = 0.001;  // kJ/kg, of a saturated vapour's own enthalpy
  constexpr double uncertainty = 6;   // kJ/kg, of the estimate beside the dew line; it gives liquids a temperature, too
  if (above_dew <= 0) {
    // With a dew point of 20 °C, a shortfall of 4 kJ/kg gives 20 °C if the estimate is 21 °C but
    // is refused if it is 19 °C. A shortfall of 7 kJ/kg is refused whatever the estimate.
    const bool is_vapour = above_dew > -rounding || (above_dew > -uncertainty && estimate >= dew.temperature);
    return is_vapour ? dew.temperature : refuse(out_of_range, status);
  }
  // The estimate is up to 2 K beside the enthalpy's own fit, which is nearer to the reference equations.
  const double start = std::max<double>(estimate, dew.temperature + 1);
  return solve({dew.temperature, start, dew.temperature, highest_vapour_temperature + 3, 0.001, 0.001}, status,
               missing);
}
Real blend_vapour_heat_capacity(Int medium, Real saturation, Real celsius, Status& status) {
  // The surface holds the reciprocal of the heat capacity, so the status is tested before the
  // division.
  const double reciprocal = value_by_saturation(blend_heat_capacity_surface, medium, saturation, celsius, status);
  return status ? 0 : Real(1 / reciprocal);
}
Real blend_vapour_conductivity(Int medium, Real saturation, Real celsius, Status& status) {
  const double value = value_by_saturation(blend_conductivity_surface, medium, saturation, celsius, status);
  return status ? 0 : Real(medium == records::medium::r744d ? std::exp(value) : value);  // its fit is of the logarithm
}

}  // namespace refrig
