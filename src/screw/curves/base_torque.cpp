#include "screw/curves/base_torque.h"

#include <algorithm>

#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {

double base_torque(Int medium, double tc, double pressure_ratio) {
  using records::medium::r22;
  constexpr double last_low_ratio = 6, last_ratio = 20;
  // Beyond, the built-in volume ratio decides: the torque stays as it is.
  pressure_ratio = std::min(pressure_ratio, last_ratio);
  const bool high = pressure_ratio > last_low_ratio;
  // The curves count the condensing temperature behind a discharge valve.
  if (medium == r22)
    return polynomial_5x5(high ? curves::large_kra_r22_torque_high : curves::large_kra_r22_torque_low, tc + 0.5,
                          pressure_ratio);
  return polynomial_5x5(high ? curves::large_kra_r717_torque_high : curves::large_kra_r717_torque_low, tc + 0.2,
                        pressure_ratio);
}

double base_torque_speed_factor(double rpm) {
  constexpr double terms[] = {1.7273718, -0.00089450023, 3.815947e-7, -5.982956e-11, 0, 5.6811194e-19};
  return polynomial(terms, std::max(rpm, 1.0));
}

}  // namespace screw
