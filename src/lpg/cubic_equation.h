#pragma once
#include "lpg/component_data.h"
#include "lpg/dense_solver.h"

// The cubic equation of state of the loaded mixture:
//   p = R·T/(v − b) − a(T)/((v + δ1·b)·(v + δ2·b)).
// Volumes and attractions are divided by the gas constant: V = v/R, B = b/R, A = a/(R²·T), all in K/atm.

namespace lpg {

using CompositionMatrix = SquareMatrix<most_components + 1>;

/// One phase as `solve_phase` finds it. What the levels of `LPG_MODEL_WORK` leave out keeps its old value.
struct CubicPhase {
  Int indicator = 0;  // 1 root as asked for, -1 only the other one exists; of the stable root 2 liquid, -2 vapour
  double compressibility{};     // Z
  Fractions log_fugacity;       // ln of the fugacity coefficients
  Fractions by_temperature;     // its derivative, 1/K
  Fractions by_pressure;        // its derivative, 1/atm
  CompositionMatrix by_amount;  // its derivative by the amount of each component, for one mole of mixture
  // Of a stable root where two exist, else 0
  double other_root{}, gibbs_difference{};
  // Residual properties over the gas constant
  double enthalpy{};       // K
  double entropy{};        // 1
  double heat_capacity{};  // 1
  double entropy_by_pressure{}, enthalpy_by_pressure{};
  double pressure_by_volume{};       // (∂p/∂V)/T
  double pressure_by_temperature{};  // atm/K
  double volume_by_temperature{};    // 1/atm
  double covolume{};                 // B
};

/// Solves the equation for `phase.compressibility` at `kelvin` and `atmospheres` and fills `phase` as far as the two
/// levels of `LPG_MODEL_WORK` ask for. Amounts need not sum to 1. With derivative level -2 the compressibility enters
/// as v/(R·T) in 1/atm and the pressure comes back.
void solve_phase(PhaseType type, double kelvin, double& atmospheres, const Fractions& amounts, CubicPhase& phase);
constexpr auto LPG030 = solve_phase;

/// What `solve_phase_by_mode` computes; below 0 the pressure from the volume.
enum class PhaseMode : Int {
  fugacity = 1,                // ln φ
  with_derivatives = 2,        // and its derivatives by temperature and pressure
  with_composition = 3,        // ln φ and its derivatives by composition
  with_all_derivatives = 4,    // all of them
  with_second_derivatives = 6  // and second temperature derivatives
};

/// `solve_phase` with the levels that belong to `mode`.
void solve_phase_by_mode(PhaseMode mode, PhaseType type, double kelvin, double& atmospheres, const Fractions& amounts,
                         CubicPhase& phase);
constexpr auto LPG013 = solve_phase_by_mode;

/// √(a/T)/R of each component with its temperature derivatives.
struct ComponentAttraction {
  Fractions value, first, second;
};
void update_attraction(double kelvin, ComponentAttraction& attraction);
constexpr auto LPG016 = update_attraction;

/// Attraction A and covolume B of the mixture and their derivatives.
struct MixtureAttraction {
  double value, first, second;  // A, dA/dT, d²A/dT²
  double covolume;
  Fractions by_amount;                                                       // ∂(n²A)/∂n
  Fractions by_amount_temperature;                                           // its temperature derivative
  std::array<double, most_components*(most_components + 1) / 2> by_amounts;  // second derivative, upper triangle
};
void mix_attraction(const Fractions& x, const ComponentAttraction& components, MixtureAttraction& mixture);
constexpr auto LPG024 = mix_attraction;

/// Root of the cubic in Z for the dimensionless attraction and covolume. Where two phases can exist, `stable_root`
/// takes the one of lower Gibbs energy and also finds the other root and the difference, over R·T; else both are 0.
double solve_cubic(PhaseType type, double attraction, double covolume, double& other_root, double& gibbs_difference);
constexpr auto LPG031 = solve_cubic;

}  // namespace lpg
