#pragma once
#include "base/types.h"

// A single phase in a straight pipe.

namespace kesto {

/// Any other value counts as commercial steel, after a box.
enum class PipeMaterial : Int {
  cast_iron = 1,
  commercial_steel = 2,
  smooth_steel = 3,
  drawn_tube = 4,
  other_steel = 5
};

struct Pipe {
  double diameter = 0;          // inch, inside
  double length = 0, rise = 0;  // ft
  PipeMaterial material = PipeMaterial::commercial_steel;
};

/// ft/s of a mass flow in lbm/min with a density in lbm/ft³.
double pipe_velocity(double diameter, double mass_flow, double density);

/// Darcy's factor; viscosity in lbm/(ft h). 0 and a box when a value is 0 or the iteration fails.
double friction_factor(double diameter, double velocity, double density, double viscosity, PipeMaterial material);
constexpr auto FRICTIONFACTOR = friction_factor;

/// psi, by friction and rise.
double pipe_pressure_drop(const Pipe& pipe, double mass_flow, double density, double viscosity);
constexpr auto CALCPIPEPRESDROP = pipe_pressure_drop;

}  // namespace kesto
