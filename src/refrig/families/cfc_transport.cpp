/*
 * Evaluates fitted liquid and vapour properties of the classic refrigerants from coefficient
 * tables searched by medium code. Each function sets its status, tests the inputs, finds the
 * medium's row and then evaluates the fit. The liquid functions share one gate for code, data and
 * temperature range. The vapour's heat capacity needs no row: it comes from the slope of the
 * enthalpy at constant pressure, which the family's state functions supply.
 */
#include "refrig/families/cfc_transport.h"

#include <cmath>

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/families/cfc_coefficients.h"
#include "refrig/families/cfc_states.h"

namespace refrig {
namespace {

namespace medium = records::medium;

bool of_this_family(Int medium) {
  return medium >= 1 && medium <= medium::rc318 && medium != medium::r23;
}

// Rows are matched by their stored code, not by position, so a medium may be missing from a table;
// null tells the caller so.
template <class Data, int N>
const Data* find_data(const Data (&table)[N], Int medium) {
  for (const Data& one : table)
    if (one.medium == medium) return &one;
  return nullptr;
}

/// The data for a saturated liquid at `celsius`, or none and a status. A refrigerant without data counts as out of
/// range at every temperature.
const CfcLiquid* liquid_at(Real celsius, Int medium, Status& status) {
  status = member::good;
  if (!of_this_family(medium)) status = member::unknown_code;
  const CfcLiquid* data = find_data(cfc_liquids, medium);
  // An unknown code keeps precedence: data and range are tested only while the status is still
  // good.
  if (!status && (!data || outside(celsius, data->lowest, data->highest))) status = member::bad_temperature;
  return status ? nullptr : data;
}

}  // namespace

Real cfc_liquid_heat_capacity(Real celsius, Int medium, Status& status) {
  const CfcLiquid* data = liquid_at(celsius, medium, status);
  if (!data) return 0;
  const auto& c = data->heat_capacity;
  // The last term grows without bound towards `pole`; a row's `highest` has to stay below it, or
  // the root gets zero or a negative number.
  return Real(c[0] + c[1] * celsius + c[2] / std::sqrt(data->pole - celsius));
}

Real cfc_liquid_viscosity(Real celsius, Int medium, Status& status) {
  const CfcLiquid* data = liquid_at(celsius, medium, status);
  if (!data) return 0;
  const double kelvin = celsius + data->kelvin_offset;
  const auto& far = data->far;
  const auto& near = data->near;
  return Real(far[0] * std::exp((kelvin - far[2]) * far[1]) + near[0] * std::exp((near[2] - kelvin) * near[1]));
}

Real cfc_liquid_conductivity(Real density, Real celsius, Int medium, Status& status) {
  const CfcLiquid* data = liquid_at(celsius, medium, status);
  if (!data) return 0;
  if (!(density >= 0)) return refuse(member::bad_volume, status);
  const auto& c = data->conductivity;
  return Real(c[2] + c[0] * std::pow(double(density), c[1]));
}

Real cfc_vapour_viscosity(Real celsius, Real saturation, Int medium, Status& status) {
  status = member::good;
  // Written as a negation so that NaN is refused too. It precedes the search for the code, so an
  // input that is too hot and has an unknown code reports the temperature.
  if (!(celsius <= saturation + most_cfc_superheat)) return refuse(member::bad_temperature, status);
  const CfcVapour* data = find_data(cfc_vapours, medium);
  if (!data) return refuse(member::unknown_code, status);
  if (saturation > celsius) return refuse(member::below_saturation, status);
  if (outside(saturation, data->viscosity_saturation[0], data->viscosity_saturation[1]))
    return refuse(member::bad_saturation, status);
  const double i = 1 / (celsius + data->kelvin_offset);
  const double s = data->viscosity[0] + i * (data->viscosity[1] + i * data->viscosity[2]);
  if (not_positive(s)) return refuse(member::unknown_code, status);
  Status failed = 0;
  const double bar = cfc_saturation_pressure(saturation, medium, failed) * 1e-5;
  if (failed) return refuse(member::failed_call, status);
  const auto& [factor, shift, power] = data->pressure_effect;
  // The bracket corrects for pressure: at 1.013 bar it is 1, which leaves the root of the absolute
  // temperature over `s`.
  return Real(std::sqrt(1 / i) / s * (1 + factor * (bar - 1.013) * std::pow(saturation + shift, power)));
}

Real cfc_vapour_heat_capacity(Real celsius, Real pressure, Int medium, Status& status) {
  status = member::good;
  if (!of_this_family(medium)) return refuse(member::unknown_code, status);
  if (!(celsius >= absolute_zero)) return refuse(member::bad_temperature, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  Status failed = 0;
  const Real saturation = cfc_saturation_temperature(pressure, medium, failed);
  if (failed) return refuse(member::failed_call, status);
  // `cfc_heat_capacity` turns a saturation temperature into this pressure and the search turns it
  // back, so a saturated input may land a hair below the result. A shortfall of up to 0.0001
  // passes.
  if (celsius + 0.0001f < saturation) return refuse(member::below_saturation, status);
  return heat_capacity_from_slope(celsius, saturation, 1, status, [&](double t, Status& s) {
    const Real volume = cfc_vapour_volume(pressure, Real(t), medium, s);
    return s ? 0 : cfc_vapour_enthalpy(Real(t), pressure, volume, medium, s);
  });
}

Real cfc_vapour_conductivity(Real celsius, Real saturation, Int medium, Status& status) {
  status = member::good;
  const CfcVapour* data = find_data(cfc_vapours, medium);
  if (!data) return refuse(member::unknown_code, status);
  if (outside(celsius, data->conductivity_temperature[0], data->conductivity_temperature[1]))
    return refuse(member::bad_temperature, status);
  if (outside(saturation, data->conductivity_saturation[0], data->conductivity_saturation[1]))
    return refuse(member::bad_saturation, status);
  if (saturation > celsius) return refuse(member::below_saturation, status);
  const auto& c = data->conductivity;
  const double dilute = c[0] + celsius * (c[1] + celsius * c[2]);
  const auto& [factor, power, reference] = data->saturation_effect;
  // The saturation range has to begin at or above `reference` unless `power` is whole: a negative
  // base would give NaN.
  return Real(dilute + factor * std::pow(saturation - reference, power));
}

}  // namespace refrig
