/*
 * Blends fitted speed curves over the pressure ratio, and matches a speed to one of three measured
 * motor speeds.
 */
#include "screw/curves/speed_factors.h"

#include <cmath>

#include <algorithm>

namespace screw {

double isentropic_speed_factor(double pressure_ratio, double rpm) {
  struct Knot {
    double pressure_ratio;
    SpeedFactor factor;
  };
  constexpr Knot knots[] = {{1.57, {2.3881397e14, -13.68644, 1.8395233, -0.080745414}},
                            {3.15, {7157.6074, -4.3080411, 0.64260328, -0.030348228}},
                            {7.1, {0.021301959, 0.89620847, -0.051892981}}};
  // Outside 1.57 to 7.1 the nearest end curve holds, so nothing is extrapolated.
  const double ratio = std::clamp(pressure_ratio, knots[0].pressure_ratio, knots[2].pressure_ratio);
  const Knot* low = ratio <= knots[1].pressure_ratio ? knots : knots + 1;
  // A ratio of 2.36 lies halfway between 1.57 and 3.15: 0.79 / 1.58 = 0.5, so both curves count
  // equally.
  const double share = (ratio - low[0].pressure_ratio) / (low[1].pressure_ratio - low[0].pressure_ratio);
  return (1 - share) * low[0].factor.at(rpm) + share * low[1].factor.at(rpm);
}

std::optional<double> at_motor_speed(double rpm, const double (&factors)[3]) {
  constexpr double motor_speeds[] = {1450, 2950, 3550};
  constexpr double rounding = 0.01;  // speeds are stored in 1/s
  for (int i = 0; i < 3; ++i) {
    if (std::fabs(rpm - motor_speeds[i]) < rounding) return factors[i];
  }
  return std::nullopt;
}

}  // namespace screw
