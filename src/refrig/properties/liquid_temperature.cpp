#include "refrig/properties/liquid_temperature.h"

#include <algorithm>
#include <optional>

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/liquid.h"

namespace refrig {
namespace {

namespace medium = records::medium;

enum : Status { bad_code = 1, no_enthalpy = 2, not_found = 3 };
constexpr double coldest_liquid = -200;  // °C, colder than any refrigerant is liquid

/// Where secants fail, halving does not: they overshoot into the last kelvins below the critical point and past the
/// cold end of a formula, where there is no liquid, or swing around a root that 32-bit values only come close to.
/// `from` can be computed; on the way to `end` a temperature that can't be lies behind the one that is wanted.
template <class Residual>
std::optional<Real> halve(double from, double end, double tolerance, Residual residual) {
  Status failed = 0;
  const bool rises = residual(Real(from), failed) > 0;
  if (failed) return std::nullopt;
  Real closest = 0;
  double least_missing = 10 * tolerance;
  for (int pass = 0; pass < 40; ++pass) {
    const Real middle = Real((from + end) / 2);
    const double missing = residual(middle, failed);
    if (!failed && std::abs(missing) < least_missing) {
      closest = middle;
      least_missing = std::abs(missing);
    }
    if (least_missing < tolerance) return closest;
    (failed || (missing > 0) != rises ? end : from) = middle;
    failed = 0;
  }
  return least_missing < 10 * tolerance ? std::optional(closest) : std::nullopt;
}

/// The temperature at which `caloric(enthalpy, celsius)` of the saturated liquid reaches `wanted`.
template <class Caloric>
Real find_temperature(Int medium, double wanted, double celsius_tolerance, double tolerance, Status& status,
                      Caloric caloric) {
  status = 0;
  const double highest = critical_temperature(medium);
  const auto residual = [&](Real t, Status& failed) {
    Status reason = 0;
    return wanted - caloric(liquid_enthalpy(medium, t, failed, reason), t);
  };
  const double start = std::min(0.0, highest - 30);
  const Real celsius = solve({start, start + 10, -300, highest, celsius_tolerance, tolerance}, status, residual);
  if (status) {
    Status failed = 0;
    const bool is_warmer = residual(Real(start), failed) > 0;
    constexpr double uncertainty = 2;  // K, of a mixture's critical temperature
    if (const auto found = halve(start, is_warmer ? highest + uncertainty : coldest_liquid, tolerance, residual)) {
      status = 0;
      return *found;
    }
  }
  if (status) status = status == member::no_convergence ? not_found : no_enthalpy;
  return celsius;
}

}  // namespace

Real liquid_temperature_from_enthalpy(Int medium, Real enthalpy, Status& status) {
  if (!medium::is_plant_refrigerant(medium)) return refuse(bad_code, status);
  return find_temperature(medium, enthalpy, 0.001, 0.001, status, [](double h, double) { return h; });
}

Real liquid_temperature_from_entropy(Int medium, Real entropy, Status& status) {
  if (medium < 1 || medium::uses_slot(medium)) return refuse(bad_code, status);
  return find_temperature(medium, entropy, 1e-5, 1e-5, status,
                          [](double h, double celsius) { return h / (celsius - absolute_zero); });
}

}  // namespace refrig
