#pragma once
#include "base/types.h"

// Frequencies of tubes and of the flow around them. Lengths in m, frequencies in 1/s, velocities in m/s, masses in kg/m
// with the fluids that move along. On failure the result is 0.

namespace exchanger {

/// Natural frequency of a tube span of `length`. `constant` stands for the way its ends are held, `elastic_modulus` in
/// N/m², `moment_of_inertia` in m⁴. Status 1: no length or mass, or a negative input.
Real natural_frequency(Real elastic_modulus, Real moment_of_inertia, Real mass, Real length, Real constant,
                       Status& status);
constexpr auto QH0510 = natural_frequency;

/// Natural frequency of a U-bend of `radius`.
Real u_bend_frequency(Real radius, Real elastic_modulus, Real moment_of_inertia, Real mass);
constexpr auto QH1909 = u_bend_frequency;

/// Frequency at which vortices leave a tube. Status 1: no diameter.
Real vortex_frequency(Real strouhal, Real diameter, Real velocity, Status& status);
constexpr auto QH0559 = vortex_frequency;

/// Main frequency of the turbulence between tubes that stand `along` the flow and `across` it at these pitches.
/// Status 1: no pitch.
Real buffeting_frequency(Real diameter, Real velocity, Real along, Real across, Status& status);
constexpr auto QH0558 = buffeting_frequency;

/// How much faster the flow under the nozzle may be because it meets only the part `lower` to `upper` of the span.
/// Status 1: fewer than two spans, or no width.
Real inlet_span_factor(Int spans, Real lower, Real upper, Real span_length, Status& status);
constexpr auto QH0556 = inlet_span_factor;

/// Surroundings of a tube span for its damping.
struct SpanDamping {
  Real diameter, pitch;
  Real density;              // kg/m³ of the fluid around the tubes
  Real kinematic_viscosity;  // m²/s
  Real natural_frequency;
  Int spans;
  Real mass;
  Real baffle_thickness, span_length;
};
/// Logarithmic decrement of a tube's vibration.
Real tube_damping(const SpanDamping& span);
constexpr auto QH1908 = tube_damping;

/// Velocity from which the tubes rock each other. `constant` stands for the layout, `density` is that of the fluid
/// around them. Status 1: a negative input or no density.
Real critical_crossflow_velocity(Real natural_frequency, Real constant, Real mass, Real decrement, Real density,
                                 Status& status);
constexpr auto QH0557 = critical_crossflow_velocity;

}  // namespace exchanger
