#pragma once
#include <span>

#include "lpg/dense_solver.h"
#include "lpg/phase_split.h"

// Small tools around the equation of state.

namespace lpg {

/// Compressibility and molar mass (g/mol) of both phases of a split.
struct PhaseWeights {
  double liquid_compressibility, vapour_compressibility;
  double liquid_molar_mass, vapour_molar_mass;
};

/// Exchanges the phases when the one held as the liquid is the lighter one.
void order_phases(TwoPhases& phases, PhaseWeights& weights);
constexpr auto LPG045 = order_phases;

/// Corrects the molar volume (cm³/mol) that the cubic equation gives for a phase of composition `x`; the
/// compressibility comes back.
void translate_volume(double atmospheres, double kelvin, const Fractions& x, double& volume, double& compressibility);
constexpr auto LPG044 = translate_volume;

/// J/(mol K) from a value over the gas constant, Pa s from mPa s, W/(m K) from mW/(m K).
constexpr double times_gas_constant(double value) {
  return value * 8.314;
}
constexpr auto LPG041 = times_gas_constant;
constexpr double viscosity_in_pascal_seconds(double value) {
  return value * 0.001;
}
constexpr auto LPG042 = viscosity_in_pascal_seconds;
constexpr double conductivity_in_watts(double value) {
  return value * 0.001;
}
constexpr auto LPG043 = conductivity_in_watts;

/// Replaces the last of 3 to 7 iterates by their extrapolated limit, if there is one; `weights` of the components.
void extrapolate_iterates(std::span<Fractions> iterates, const Fractions& weights);
constexpr auto LPG005 = extrapolate_iterates;

enum class ProjectionMode : Int { of_matrix = 1, of_vector = 2 };

/// Applies the projection that maps `b` onto `c` to `d`, answer in `e`. Of a matrix: first corrects the symmetric
/// matrix `m` by rank two so that it maps b onto c, then e = m·d.
void project_rank_two(MatrixView m, const Fractions& b, const Fractions& c, const Fractions& d, Fractions& e,
                      ProjectionMode mode);
constexpr auto LPG018 = project_rank_two;

}  // namespace lpg
