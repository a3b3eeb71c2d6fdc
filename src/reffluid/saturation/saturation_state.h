#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// The phase flag `kph`: which root a density is asked for, or which side of the two-phase region a saturation state.
constexpr Int liquid_phase = 1, vapour_phase = 2;

/// Liquid and vapour in equilibrium where the first bubble or drop appears.
struct SaturationState {
  double t = 0, p = 0;
  double d_liquid = 0, d_vapour = 0;
  Composition x_liquid{}, x_vapour{};
};

/// The equilibrium state that a flash finds. In a single phase both densities equal `d` and both compositions the given
/// one. `q` is the molar vapour fraction; outside the two-phase region its sign tells the phase, and 998, 999 and -998
/// mark states beyond the critical point. 999 also marks every failure.
struct FlashState {
  double t = 0, p = 0, d = 0;
  double d_liquid = 0, d_vapour = 0;
  Composition x_liquid{}, x_vapour{};
  double q = 0;
  double e = 0, h = 0, s = 0;    // internal energy, enthalpy, entropy
  double cv = 0, cp = 0, w = 0;  // heat capacities and speed of sound
};

/// cv, cp and w of a two-phase state.
constexpr double undefined_in_two_phases = -9999980.0;

}  // namespace reffluid
