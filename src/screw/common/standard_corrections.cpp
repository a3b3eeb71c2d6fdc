/*
 * Holds corrections for the built-in volume ratio, part load, mixtures and oil flow that are
 * computed from small tables and polynomials. The two part-load functions differ only in the
 * coefficients they hand to part_load_power. The mixture functions add up mass shares from the
 * current medium slot, so that slot must be the right one before they are called. Functions with a
 * status still return a usable number when it isn't 0.
 */
#include "screw/common/standard_corrections.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "lpg/component_data.h"
#include "records/medium_codes.h"
#include "refrig/common/fluid_slots.h"
#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {
namespace {

namespace component = lpg::component;
using records::medium::r717;

/// Volume ratios that a model can be set to.
struct VolumeRatioRange {
  Int type_code, variant;  // variant 0: all
  Real smallest, largest;
};
// The first matching row wins, so the row for type code 15 with variant 1 has to stand before the
// one for all its variants.
constexpr VolumeRatioRange volume_ratio_ranges[] = {
    {12, 0, 1.7f, 4.5f}, {34, 0, 2.0f, 4.5f}, {35, 0, 2.0f, 4.5f}, {42, 0, 2.0f, 4.5f},
    {43, 0, 2.0f, 4.5f}, {15, 1, 1.8f, 4.5f}, {15, 0, 2.0f, 4.5f}, {22, 0, 1.9f, 4.8f},
    {33, 0, 1.9f, 4.8f}, {44, 0, 1.9f, 4.8f}, {45, 0, 1.9f, 4.8f},
};

/// Share of the current slot's mixture in % by mass that the components with these numbers make up.
Real component_share(std::initializer_list<Int> numbers) {
  const auto& slot = refrig::current_slot();
  Real share = 0;
  // The count is held within 0 to 15, so a bad count in the slot can't lead the loop further.
  for (Int i = 0; i < std::clamp(slot.component_count, 0, 15); ++i) {
    if (std::ranges::find(numbers, slot.component[i]) != numbers.end()) share += slot.mass_percent[i];
  }
  return share;
}

// A flow equal to the minimum still counts as enough.
Real at_least(double minimum, double flow, Status& status) {
  status = flow < minimum ? least_oil_flow : 0;
  return Real(std::max(flow, minimum));
}

}  // namespace

Real part_load_power(const float (&coefficients)[5][5], Real load, Real pressure_ratio, Status& status) {
  status = load > 100 || load < 0 || pressure_ratio < 1 ? 1 : 0;
  // Full load returns exactly 100 without the polynomial, whose value there could be slightly off.
  // A load above 100 returns the same, but with status 1.
  if (load >= 100 || pressure_ratio < 1) return 100;
  const Real least = std::max(load, 0.0f);
  // The lower bound keeps the power share from falling below the load share, so part load never
  // appears more efficient than full load.
  return std::clamp(Real(polynomial_5x5(coefficients, pressure_ratio, least)), least, 100.0f);
}

Real find_volume_ratio_factor(Int type_code, Int variant, Real& volume_ratio, Real pressure_ratio, Real exponent,
                              Status& status) {
  const auto range = std::ranges::find_if(volume_ratio_ranges, [&](const VolumeRatioRange& row) {
    return row.type_code == type_code && (row.variant == 0 || row.variant == variant);
  });
  // A missing range is reported before a bad exponent. The lower limit of the exponent also keeps
  // k - 1 away from 0 in the divisions below. On either status `volume_ratio` stays unclamped.
  status = range == std::end(volume_ratio_ranges) ? 1 : exponent >= 1.01f && exponent <= 10 ? 0 : 2;
  if (status != 0) return 1;
  volume_ratio = std::clamp(volume_ratio, range->smallest, range->largest);
  const double k = exponent, ratio = pressure_ratio;
  // Work to the built-in volume ratio, then against the discharge pressure, in units of suction pressure and volume.
  const auto indicated_work = [&](double v) { return (std::pow(v, k - 1) - k) / (k - 1) + ratio / v; };
  // The work is least where the internal compression just reaches the discharge pressure. With k =
  // 1.3 and a ratio of 4 that is 4^(1/1.3) = 2.90; a machine set to 4.5 needs 1.790 instead of
  // 1.634, a factor of 0.913.
  const double best = std::clamp(std::pow(ratio, 1 / k), double(range->smallest), double(range->largest));
  return Real(indicated_work(best) / indicated_work(volume_ratio));
}

Real curve_model_part_load_power(Real load, Real pressure_ratio, Status& status) {
  return part_load_power(curves::curve_model_part_load, load, pressure_ratio, status);
}

Real grid_model_part_load_power(Real load, Real pressure_ratio, Status& status) {
  return part_load_power(curves::grid_model_part_load, load, pressure_ratio, status);
}

void correct_for_mixture(Int medium, double pressure_ratio, double tc, double& volumetric_efficiency, double& power) {
  if (!records::medium::is_natural_lpg(medium)) return;
  // A mixture with at least 90 % ammonia skips this loss and the hydrocarbon factor below.
  const bool mostly_ammonia = component_share({component::ammonia}) >= 90;
  if (!mostly_ammonia) volumetric_efficiency -= 0.01;
  if (component_share({component::sulphur_dioxide, component::carbon_dioxide}) >= 70) {
    power *= 1.01;
  } else if (component_share({component::nitrogen, component::methane, component::carbon_monoxide}) >= 70) {
    power *= 1.03;
  } else if (!mostly_ammonia) {
    // Here the condensing temperature is the first variable and the pressure ratio the second;
    // part_load_power puts the ratio first.
    power *= 0.98 * polynomial_5x5(curves::hydrocarbon_power, tc, pressure_ratio);
  }
}

Int mixture_class() {
  return component_share({component::methane, component::nitrogen, component::carbon_dioxide, component::ammonia,
                          component::carbon_monoxide, component::sulphur_dioxide}) >= 70
             ? 1
             : 2;
}

Real find_nrv_330_oil_flow(Int variant, Real pressure_difference, Real speed, Int medium, Status& status) {
  constexpr double factors[] = {1.2, 1.5, 1.9};
  const double minimum = speed > 50 ? 0.0036 : 0.003;
  // Also guards the index into `factors`. The caller still gets the minimum flow for the speed.
  if (variant < 1 || variant > 3) {
    status = 1;
    return Real(minimum);
  }
  const double bar = 1e-5 * pressure_difference;
  // The two lines meet at 4 bar, 78 l/min for R717 and 110 for others, so the flow has no jump.
  // Variant 2 on R717 at 10 bar: 1.5 · 150 = 225 l/min, or 0.00375 m³/s.
  const double litres = medium == r717 ? (bar < 4 ? 19.5 * bar : 12 * bar + 30)   // l/min
                                       : (bar < 4 ? 27.5 * bar : 14 * bar + 54);  // l/min
  return at_least(minimum, factors[variant - 1] * litres / 60000, status);
}

Real find_nrv_202_oil_flow(Real pressure_difference, Real speed, Int medium, Status& status) {
  constexpr double r717_flow[] = {18.468605, 14.423334, -0.48979488, 0.013299379};  // l/min, powers of the bar
  constexpr double other_flow[] = {18.968035, 7.8466034};
  const double bar = 1e-5 * pressure_difference;
  // Below 2 bar other refrigerants count as driving no oil, so the minimum comes back with
  // least_oil_flow.
  const double litres = medium == r717 ? polynomial(r717_flow, bar) : bar < 2 ? 0 : polynomial(other_flow, bar);
  return at_least(speed > 50 ? 0.0008 : 0.00066666666, litres / 60000, status);
}

}  // namespace screw
