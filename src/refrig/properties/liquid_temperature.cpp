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

/// Secants overshoot into the last kelvins below the critical point, where models have no liquid; halving does not.
template <class Residual>
std::optional<Real> halve(double cold, double warm, double tolerance, Residual residual) {
  for (int pass = 0; pass < 30; ++pass) {
    const Real middle = Real((cold + warm) / 2);
    Status failed = 0;
    const double missing = residual(middle, failed);
    if (!failed && std::abs(missing) < 10 * tolerance) return middle;
    (failed || missing < 0 ? warm : cold) = middle;
  }
  return std::nullopt;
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
  if (status == member::failed_call) {
    if (const auto near_critical = halve(start, highest, tolerance, residual)) {
      status = 0;
      return *near_critical;
    }
  }
  if (status) status = status == member::no_convergence ? not_found : no_enthalpy;
  return celsius;
}

}  // namespace

Real QH1076(Int medium, Real enthalpy, Status& status) {
  if (!medium::is_plant_refrigerant(medium)) return refuse(bad_code, status);
  return find_temperature(medium, enthalpy, 0.001, 0.001, status, [](double h, double) { return h; });
}

Real QH1078(Int medium, Real entropy, Status& status) {
  if (medium < 1 || medium::uses_slot(medium)) return refuse(bad_code, status);
  return find_temperature(medium, entropy, 1e-5, 1e-5, status,
                          [](double h, double celsius) { return h / (celsius - absolute_zero); });
}

}  // namespace refrig
