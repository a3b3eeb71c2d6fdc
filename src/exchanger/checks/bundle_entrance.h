#pragma once
#include <functional>
#include <span>

#include "base/types.h"

// How much room the shell-side fluid has where it enters the tube bundle. Lengths in m, areas in m².

namespace exchanger {

/// Flow at the edge of the bundle under the inlet nozzle.
struct EntranceFlow {
  Real velocity = 0;  // m/s
  Real area = 0;
  Real momentum = 0;  // density × velocity², kg/(m s²)
};

/// `extra_area` is the free section between the tubes of the first row; `row_distance` its distance from the shell
/// axis. Status 1: the nozzle is wider than the shell, or nothing is free.
EntranceFlow find_entrance_velocity(Real shell_diameter, Real nozzle_diameter, Real extra_area, Real row_distance,
                                    Real density, Real volume_flow, Status& status);
constexpr auto QH0326 = find_entrance_velocity;

/// Cylinder surface between the nozzle's edge and the first tube row. Status 1: the nozzle is wider than the shell.
Real find_nozzle_entrance_area(Real shell_diameter, Real nozzle_diameter, Real row_distance, Status& status);
constexpr auto QH0322 = find_nozzle_entrance_area;

/// Height of the shell above its axis at the nozzle's edge, `angle` around the nozzle from the direction across.
double entrance_chord(double shell_radius, double nozzle_radius, double angle);
constexpr auto QH0323 = entrance_chord;

/// Trapezoidal rule. Status 1: no interval.
double integrate_by_trapezoids(double lower, double upper, int intervals,
                               const std::function<double(double)>& integrand, Status& status);
constexpr auto QH0320 = integrate_by_trapezoids;

/// What tubes of this width leave free of a circle that they cross at `chords` (distances from its centre).
/// Status 1: less than nothing.
Real find_free_section(Real diameter, std::span<const Real> chords, Real width, Status& status);
constexpr auto QH0325 = find_free_section;

}  // namespace exchanger
