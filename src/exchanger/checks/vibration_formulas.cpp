/*
 * Closed formulas for one tube span: its natural frequency, the frequencies at which the flow
 * excites it, its damping and the crossflow velocity it withstands. They share no state; the
 * caller passes the frequency on to the damping, and both on to the critical velocity. Roots and
 * products are mostly formed in double and rounded to Real at the end.
 */
#include "exchanger/checks/vibration_formulas.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/formulas.h"

namespace exchanger {
namespace {

// The limits of the vibration check were set with this value of π.
constexpr double pi = 3.141529;

}  // namespace

Real natural_frequency(Real elastic_modulus, Real moment_of_inertia, Real mass, Real length, Real constant,
                       Status& status) {
  status = length * mass == 0 || elastic_modulus < 0 || moment_of_inertia < 0 ? 1 : 0;
  if (status != 0) return 0;
  // Stiffness 1000 N m², 1 kg/m, 1 m and a constant of 9.87 give about 49.7 1/s; half the length
  // gives four times as much.
  return Real(constant / (2 * pi * square(length)) * std::sqrt(double(elastic_modulus) * moment_of_inertia / mass));
}

// Has no status: the caller must rule out a radius or mass of 0.
Real u_bend_frequency(Real radius, Real elastic_modulus, Real moment_of_inertia, Real mass) {
  return Real(0.13685027 * std::sqrt(double(elastic_modulus) * moment_of_inertia / mass) / square(radius));
}

Real vortex_frequency(Real strouhal, Real diameter, Real velocity, Status& status) {
  status = diameter == 0 ? 1 : 0;
  return status == 0 ? strouhal * velocity / diameter : 0;
}

Real buffeting_frequency(Real diameter, Real velocity, Real along, Real across, Status& status) {
  status = along * across == 0 ? 1 : 0;
  if (status != 0) return 0;
  // At 1 m/s, a 0.02 m tube with both pitches 0.025 m gives 0.02 × 0.402 / 0.000625, about 12.9
  // 1/s.
  return Real(velocity * diameter * (3.05 * square(1 - double(diameter) / across) + 0.28) / (double(along) * across));
}

Real inlet_span_factor(Int spans, Real lower, Real upper, Real span_length, Status& status) {
  // The work that a flow over the part 0 to x of a span does on the shape in which the tube swings.
  const auto work = [](double x) {
    // Integral of (x - 3x³ + 2x⁴)², the deflection of a beam hinged at 0 and clamped at 1.
    return x * x * x * (1.0 / 3 + x * x * (-6.0 / 5 + x * (2.0 / 3 + x * (9.0 / 7 + x * (-3.0 / 2 + x * 4 / 9)))));
  };
  const double from = double(lower) / span_length, to = double(upper) / span_length;
  status = spans >= 2 && to > from ? 0 : 1;
  if (status != 0) return 0;
  const double others = 0.75 * (spans - 2);
  // The same flow through a smaller part is faster, hence the division by the square of that part.
  const double share = 14.8 * (work(to) - work(from)) / square(to - from);
  return Real(std::sqrt((others + 0.893) / (others + share + 0.446)));
}

Real tube_damping(const SpanDamping& span) {
  const double d2 = square(span.diameter), frequency = span.natural_frequency;
  const double around = (0.5 * span.pitch / span.diameter + 0.96) * span.pitch;  // where the neighbours stand
  const double q = span.diameter / around;
  // Damping at the baffles needs inner supports: it is 0 for a single span, which leaves the
  // viscous part alone.
  const double held = std::sqrt(double(span.baffle_thickness) / span.span_length) * (span.spans - 1.0) / span.spans;
  const double displaced = span.density * d2 / span.mass;
  const double viscous = pi / 2.828427 * displaced * std::sqrt(2 * span.kinematic_viscosity / (pi * frequency * d2)) *
                         (1 + q * q * q) / square(1 - q * q);
  const double squeezed_film = 14.6 / frequency * displaced * held;
  const double rubbing = 0.005 * held;
  // The floor of 0.006 keeps the decrement at about 0.038 or more.
  return Real(2 * pi * std::max(0.006, viscous + squeezed_film + rubbing));
}

Real critical_crossflow_velocity(Real natural_frequency, Real constant, Real mass, Real decrement, Real density,
                                 Status& status) {
  status = natural_frequency > 0 && constant > 0 && mass > 0 && decrement > 0 && density > 0 ? 0 : 1;
  if (status != 0) return 0;
  return Real(natural_frequency * constant * std::sqrt(double(decrement) * mass / density));
}

}  // namespace exchanger
