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
void LPG045(TwoPhases& phases, PhaseWeights& weights);
constexpr auto order_phases = LPG045;

/// Corrects the molar volume (cm³/mol) that the cubic equation gives for a phase of composition `x`; the
/// compressibility comes back.
void LPG044(double atmospheres, double kelvin, const Fractions& x, double& volume, double& compressibility);
constexpr auto translate_volume = LPG044;

/// J/(mol K) from a value over the gas constant, Pa s from mPa s, W/(m K) from mW/(m K).
constexpr double LPG041(double value) {
  return value * 8.314;
}
constexpr auto times_gas_constant = LPG041;
constexpr double LPG042(double value) {
  return value * 0.001;
}
constexpr auto viscosity_in_pascal_seconds = LPG042;
constexpr double LPG043(double value) {
  return value * 0.001;
}
constexpr auto conductivity_in_watts = LPG043;

/// Replaces the last of 3 to 7 iterates by their extrapolated limit, if there is one; `weights` of the components.
void LPG005(std::span<Fractions> iterates, const Fractions& weights);
constexpr auto extrapolate_iterates = LPG005;

enum class ProjectionMode : Int { of_matrix = 1, of_vector = 2 };

/// Applies the projection that maps `b` onto `c` to `d`, answer in `e`. Of a matrix: first corrects the symmetric
/// matrix `m` by rank two so that it maps b onto c, then e = m·d.
void LPG018(MatrixView m, const Fractions& b, const Fractions& c, const Fractions& d, Fractions& e,
            ProjectionMode mode);
constexpr auto project_rank_two = LPG018;

}  // namespace lpg
