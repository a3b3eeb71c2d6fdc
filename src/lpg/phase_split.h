#pragma once
#include "lpg/component_data.h"

// Two phases of one feed: how it splits, and whether it splits at all.

namespace lpg {

/// Two phases of a feed at one temperature and pressure.
struct TwoPhases {
  Fractions liquid{}, vapour{};
  double kelvin = 0, atmospheres = 0;
  double vapour_fraction = 0;  // molar
};

/// Solves the mass balance of the feed `z` for the vapour fraction and both compositions. `log_ratio` holds ln(y/x);
/// values above 709 become 709. The fraction enters as a first guess.
void split_phases(const Fractions& z, Fractions& log_ratio, TwoPhases& phases);
constexpr auto LPG012 = split_phases;

/// True when the feed `z` splits into two phases; `log_ratio` then holds estimates of ln(y/x).
bool test_stability(const Fractions& z, double kelvin, double atmospheres, Fractions& log_ratio);
constexpr auto LPG014 = test_stability;

}  // namespace lpg
