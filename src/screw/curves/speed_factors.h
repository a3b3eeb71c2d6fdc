#pragma once
#include <optional>

#include <cmath>

// What another speed does to the efficiencies of the series NR3, which were taken at 2950 rpm.

namespace screw {

/// c·rpm^(a0 + a1·L + a2·L² + a3·L³), L = ln rpm: nearly 1 at 2950 rpm.
struct SpeedFactor {
  double c, a0, a1 = 0, a2 = 0, a3 = 0;

  double at(double rpm) const {
    const double l = std::log(rpm);
    return c * std::exp(l * (a0 + l * (a1 + l * (a2 + l * a3))));
  }
};

/// Of the isentropic efficiency; each pressure ratio has a speed that suits the machine best.
double isentropic_speed_factor(double pressure_ratio, double rpm);

/// The one of `factors` that was measured at 1450, 2950 or 3550 rpm; none at any other speed.
std::optional<double> at_motor_speed(double rpm, const double (&factors)[3]);

}  // namespace screw
