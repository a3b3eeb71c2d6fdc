/*
 * Works out the free area and the flow where shell-side fluid leaves the inlet nozzle for the tube
 * bundle. `find_entrance_velocity` builds on `find_nozzle_entrance_area`, which integrates
 * `entrance_chord` around the nozzle by the trapezoidal rule. `find_free_section` is a separate
 * calculation on a circle crossed by tubes. No state is kept between calls.
 */
#include "exchanger/checks/bundle_entrance.h"

#include <cmath>
#include <numbers>

namespace exchanger {

EntranceFlow find_entrance_velocity(Real shell_diameter, Real nozzle_diameter, Real extra_area, Real row_distance,
                                    Real density, Real volume_flow, Status& status) {
  EntranceFlow flow;
  flow.area = find_nozzle_entrance_area(shell_diameter, nozzle_diameter, row_distance, status) + extra_area;
  // The negated comparison also catches a NaN area. On failure velocity and momentum stay 0, while
  // the area found is still returned.
  if (status == 0 && !(flow.area > 0)) status = 1;
  if (status != 0) return flow;
  flow.velocity = volume_flow / flow.area;
  flow.momentum = flow.velocity * flow.velocity * density;
  return flow;
}

Real find_nozzle_entrance_area(Real shell_diameter, Real nozzle_diameter, Real row_distance, Status& status) {
  status = nozzle_diameter > shell_diameter ? 1 : 0;
  if (status != 0 || !(shell_diameter > 0)) return 0;
  const double shell = shell_diameter / 2.0, nozzle = nozzle_diameter / 2.0, quarter = std::numbers::pi / 2;
  const double chords = integrate_by_trapezoids(
      0, quarter, 100, [=](double angle) { return entrance_chord(shell, nozzle, angle); }, status);
  // The nozzle's edge is symmetrical, so a quarter turn counts four times. A shell of 1 m, a
  // nozzle of 0.02 m and a row distance of 0.4 m give about 4 × 0.01 × 1.571 × 0.1 = 0.0063 m².
  return Real(4 * nozzle * (chords - quarter * row_distance));
}

double entrance_chord(double shell_radius, double nozzle_radius, double angle) {
  // The root stays real only while the nozzle is no wider than the shell. Radii 0.5 and 0.3 give
  // 0.4 at angle 0 and the full 0.5 at a quarter turn.
  const double across = nozzle_radius * std::cos(angle) / shell_radius;
  return shell_radius * std::sqrt(1 - across * across);
}

double integrate_by_trapezoids(double lower, double upper, int intervals,
                               const std::function<double(double)>& integrand, Status& status) {
  status = intervals > 0 ? 0 : 1;
  if (status != 0) return 0;
  const double step = (upper - lower) / intervals;
  double sum = (integrand(lower) + integrand(upper)) / 2;
  for (int i = 1; i < intervals; ++i) sum += integrand(lower + i * step);
  return sum * step;
}

Real find_free_section(Real diameter, std::span<const Real> chords, Real width, Status& status) {
  const double radius = diameter / 2.0;
  double area = std::numbers::pi * radius * radius;
  if (chords.size() >= 2) {
    // Each tube takes a rectangle of chord length times width; one at or beyond the radius takes
    // nothing. Diameter 1, width 0.1 and chords at 0 and 0.3 leave 0.785 - 0.1 - 0.08 = 0.605.
    for (const double chord : chords)
      if (std::abs(chord) < radius) area -= 2 * std::sqrt(radius * radius - chord * chord) * width;
  } else {
    // Two circular segments outside a band that is a tube narrower than the circle.
    const double half_band = radius - width / 2.0;
    area = half_band > 0 ? 2 * (radius * radius * std::acos(half_band / radius) -
                                half_band * std::sqrt(radius * radius - half_band * half_band))
                         : 0;
  }
  status = area < 0 ? 1 : 0;
  return Real(area);
}

}  // namespace exchanger
