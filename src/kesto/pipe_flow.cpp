/*
 * Finds the pressure drop of a straight pipe as the sum of friction and height. The mass flow
 * gives a velocity, the velocity a friction factor, and a factor of 0 tells pipe_pressure_drop to
 * leave friction out.
 */
#include "kesto/pipe_flow.h"

#include <cmath>

#include "kesto/diagnostics.h"

namespace kesto {
namespace {

constexpr std::string_view title = "Error from FrictionFactor routine...";

/// inch
double roughness(PipeMaterial material) {
  constexpr double steel = 0.0018;
  switch (material) {
    case PipeMaterial::cast_iron:
      return 0.0102;
    case PipeMaterial::smooth_steel:
      return 0.0006;
    case PipeMaterial::drawn_tube:
      return 0.00006;
    case PipeMaterial::commercial_steel:
    case PipeMaterial::other_steel:
      return steel;
  }
  show_message(title, "Unknown pipe material.  Will continue using commercial steel.");
  return steel;
}

}  // namespace

double pipe_velocity(double diameter, double mass_flow, double density) {
  // The 60 turns minutes into seconds, and pi belongs to the circular area.
  constexpr double sixty_pi = 188.49556;
  const double feet = diameter / 12;
  return mass_flow * 4 / density / (feet * feet * sixty_pi);
}

double friction_factor(double diameter, double velocity, double density, double viscosity, PipeMaterial material) {
  if (viscosity == 0 || density == 0 || diameter == 0 || velocity == 0) {
    show_values(title, "Zero-value parameters were passed!",
                {{"Deff = ", diameter},
                 {"PortVelocity = ", velocity},
                 {"Density = ", density},
                 {"DynViscosity = ", viscosity}});
    return 0;
  }
  const double relative_roughness = roughness(material) / diameter;
  // The 300 is 3600 s/h over 12 in/ft, which fits a viscosity per hour and a diameter in inches.
  const double reynolds = density * 300 * velocity * diameter / viscosity;
  // The laminar law, which also gives the iteration its start value.
  double factor = 64 / reynolds;
  if (reynolds < 4000) return factor;

  for (int pass = 1; pass <= 100; ++pass) {  // Colebrook and White
    const double root = 2 * std::log10(relative_roughness / 3.7 + 2.51 / (reynolds * std::sqrt(factor)));
    const double next = 1 / (root * root);
    if (std::abs(next - factor) <= 0.0001) return factor;
    factor = next;
  }
  show_message(title, "Iterations exceed 100!");
  return 0;
}

double pipe_pressure_drop(const Pipe& pipe, double mass_flow, double density, double viscosity) {
  const double velocity = pipe_velocity(pipe.diameter, mass_flow, density);
  const double factor = friction_factor(pipe.diameter, velocity, density, viscosity, pipe.material);
  const double head = density * pipe.rise / 144;
  // A mass flow that is not a number also ends with a factor of 0, but must go on to the last line
  // so that the result shows it.
  if (factor == 0 && !std::isnan(mass_flow)) return head;  // without a diameter the velocity is no number
  // 772.176 is 2 * 32.174 * 12, from gravity and the change from feet to inches.
  return head + density * factor * pipe.length * velocity * velocity / (pipe.diameter * 772.176);
}

}  // namespace kesto
