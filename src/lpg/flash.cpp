/*
 * Finds the state of a mixture at a given pressure from its temperature, enthalpy or entropy.
 * flash_mixture first looks for the bubble and dew temperatures, which divide the isobar into
 * liquid, two-phase and vapour regions, and then compares the given value with those at the two
 * limits. Temperatures inside a region are found by bisection, which relies on enthalpy and
 * entropy growing with temperature. Where the boundaries can't be found, the mixture is treated as
 * one dense phase. Results go to the caller's state and phases, filled by one of the two storing
 * functions.
 */
#include "lpg/flash.h"

#include <algorithm>
#include <cmath>

#include "lpg/cubic_equation.h"
#include "lpg/mixing.h"

namespace lpg {
namespace {

constexpr double temperature_accuracy = 0.0001;  // K
constexpr double least_glide = 0.01;             // K, below it a mixture boils like one component

/// The mixture at one pressure, in atm.
struct Isobar {
  const Fractions& x;
  double atmospheres;
  FlashMode mode;

  /// The property that the flash gives.
  double given(const LpgState& state) const {
    return mode == FlashMode::pressure_entropy ? state.entropy : state.enthalpy;
  }
  double one_phase(PhaseType type, double kelvin) const { return given(thermal_state(type, kelvin, atmospheres, x)); }
};

/// Temperature between `low` and `high` at which the growing function `value` reaches `target`.
template <class Function>
double bisect(double low, double high, double target, Function value, double accuracy = temperature_accuracy) {
  // A span of 400 K takes 22 halvings to reach 0.0001 K. A target outside the span would simply
  // yield one of its ends, so callers check that first.
  while (high - low > accuracy) {
    const double middle = (low + high) / 2;
    (value(middle) < target ? low : high) = middle;
  }
  return (low + high) / 2;
}

/// Splits the mixture at `kelvin`. False: the ratios y/x don't settle.
bool split(const Isobar& line, double kelvin, TwoPhases& phases) {
  constexpr int most_steps = 200;
  phases.kelvin = kelvin;
  phases.atmospheres = line.atmospheres;
  phases.vapour_fraction = 0.5;
  Fractions log_ratio = wilson_ratios(kelvin, line.atmospheres);
  CubicPhase liquid, vapour;
  double pressure = line.atmospheres;
  for (int step = 0; step < most_steps; ++step) {
    split_phases(line.x, log_ratio, phases);
    solve_phase_by_mode(PhaseMode::fugacity, liquid_root, kelvin, pressure, phases.liquid, liquid);
    solve_phase_by_mode(PhaseMode::fugacity, vapour_root, kelvin, pressure, phases.vapour, vapour);
    double change = 0;
    for (int i = 0; i < LPG_MODEL_WORK.count; ++i) {
      // In equilibrium the logarithm of y/x equals this difference, so it becomes the next
      // estimate. The loop ends once the largest change among the components is at most 1e-9.
      const double next = liquid.log_fugacity[i] - vapour.log_fugacity[i];
      change = std::max(change, std::abs(next - log_ratio[i]));
      log_ratio[i] = next;
    }
    if (change <= 1e-9) return true;
  }
  return false;
}

double vapour_mass_fraction(const TwoPhases& phases) {
  double vapour = 1, liquid = 1;
  find_mean_molar_mass(phases.vapour, vapour);
  find_mean_molar_mass(phases.liquid, liquid);
  const double beta = phases.vapour_fraction;
  // Turns the molar share into a mass share: half the moles as vapour, with molar masses 44 and
  // 58, gives 22 / 51 = 0.43.
  return beta * vapour / (beta * vapour + (1 - beta) * liquid);
}

void store_one_phase(const Isobar& line, PhaseType type, double kelvin, FlashState& state, LpgPhases& phases) {
  const LpgState found = lpg_state(type, kelvin, line.atmospheres, line.x);
  const bool liquid = type == liquid_root;
  state.temperature = kelvin;
  state.enthalpy = found.enthalpy;
  state.entropy = found.entropy;
  state.phase = liquid ? flash_liquid : flash_vapour;
  state.vapour_fraction = state.vapour_mass_fraction = liquid ? 0 : 1;
  (liquid ? phases.liquid : phases.vapour) = found;
  (liquid ? phases.liquid_mole : phases.vapour_mole) = line.x;
  (liquid ? phases.liquid_mass : phases.vapour_mass) = mass_fractions(line.x);
}

void store_two_phases(const TwoPhases& split, FlashState& state, LpgPhases& phases) {
  phases.vapour = lpg_state(vapour_root, split.kelvin, split.atmospheres, split.vapour);
  phases.liquid = lpg_state(liquid_root, split.kelvin, split.atmospheres, split.liquid);
  phases.vapour_mole = split.vapour;
  phases.liquid_mole = split.liquid;
  phases.vapour_mass = mass_fractions(split.vapour);
  phases.liquid_mass = mass_fractions(split.liquid);
  const double share = vapour_mass_fraction(split);
  state.temperature = split.kelvin;
  // Enthalpy and entropy are per kg, so they are weighted with the mass share and not with the
  // molar one.
  state.enthalpy = share * phases.vapour.enthalpy + (1 - share) * phases.liquid.enthalpy;
  state.entropy = share * phases.vapour.entropy + (1 - share) * phases.liquid.entropy;
  state.phase = flash_two_phase;
  state.vapour_fraction = split.vapour_fraction;
  state.vapour_mass_fraction = share;
}

/// The temperature at which one phase has the property `target`, NaN when that lies outside `low` to `high`.
double find_temperature(const Isobar& line, PhaseType type, double low, double high, double target) {
  // The negated test also returns NaN when a property at either end is NaN.
  if (!(line.one_phase(type, low) <= target && target <= line.one_phase(type, high))) return NAN;
  return bisect(low, high, target, [&](double t) { return line.one_phase(type, t); });
}

/// The same in the two-phase region of a mixture, with the phases there.
bool find_two_phases(const Isobar& line, double bubble, double dew, double target, TwoPhases& phases) {
  bool settled = true;
  const auto value = [&](double t) {
    // One unsettled split anywhere in the search makes the whole result fail, since it may have
    // sent the bisection the wrong way.
    settled = split(line, t, phases) && settled;
    const double vapour = line.given(thermal_state(vapour_root, t, line.atmospheres, phases.vapour));
    const double liquid = line.given(thermal_state(liquid_root, t, line.atmospheres, phases.liquid));
    return liquid + vapour_mass_fraction(phases) * (vapour - liquid);
  };
  // Across a narrow glide the vapour share runs from 0 to 1 within a fraction of a kelvin, so the
  // accuracy shrinks with it: a glide of 0.5 K gives 0.00005 K.
  const double kelvin = bisect(bubble, dew, target, value, std::min(temperature_accuracy, 1e-4 * (dew - bubble)));
  // Splits once more because the bisection returns a midpoint at which `phases` was not yet
  // computed.
  return settled && split(line, kelvin, phases);
}

/// Above the critical pressure there is one phase, called liquid or vapour after its density.
Status flash_dense_fluid(const Isobar& line, double target, FlashState& state, LpgPhases& phases) {
  constexpr double coldest = 100, hottest = 700;  // K
  // With a given temperature there is nothing to search; otherwise the stable root is followed
  // from 100 to 700 K.
  const double kelvin = line.mode == FlashMode::pressure_temperature
                            ? state.temperature
                            : find_temperature(line, stable_root, coldest, hottest, target);
  if (!std::isfinite(kelvin)) return 2;
  const bool liquid = thermal_state(stable_root, kelvin, line.atmospheres, line.x).liquid;
  store_one_phase(line, liquid ? liquid_root : vapour_root, kelvin, state, phases);
  return 0;
}

}  // namespace

Status flash_mixture(const Feed& feed, FlashMode mode, FlashState& state, LpgPhases& phases) {
  phases = {};
  Fractions x;
  const bool by_temperature = mode == FlashMode::pressure_temperature;
  // With a given temperature this picks up the enthalpy field, which must then be finite too, as
  // the test below covers each mode.
  const double target = mode == FlashMode::pressure_entropy ? state.entropy : state.enthalpy;
  if (mode < FlashMode::pressure_temperature || mode > FlashMode::pressure_entropy || !(state.pressure > 0) ||
      !std::isfinite(target) || (by_temperature && !(state.temperature > 0)) || load_mixture(SetupOption::load) != 0 ||
      !mole_fractions(feed, x))
    return 1;
  const Isobar line{x, state.pressure / pascals_per_atmosphere, mode};

  TwoPhases at_bubble, at_dew;
  at_bubble.atmospheres = at_dew.atmospheres = line.atmospheres;
  if (!find_phase_boundary(Sought::temperature, x, 0, at_bubble) ||
      !find_phase_boundary(Sought::temperature, x, 1, at_dew))
    return flash_dense_fluid(line, target, state, phases);
  const double bubble = at_bubble.kelvin, dew = at_dew.kelvin;

  TwoPhases found;
  if (by_temperature) {
    const double kelvin = state.temperature;
    // The limits themselves count as one phase, so the split runs strictly between them.
    if (kelvin >= dew || kelvin <= bubble) {
      store_one_phase(line, kelvin >= dew ? vapour_root : liquid_root, kelvin, state, phases);
      return 0;
    }
    if (!split(line, kelvin, found)) return 2;
    store_two_phases(found, state, phases);
    return 0;
  }

  const double vapour_value = line.one_phase(vapour_root, dew), liquid_value = line.one_phase(liquid_root, bubble);
  if (target >= vapour_value || target <= liquid_value) {
    const bool vapour = target >= vapour_value;
    // Vapour is searched up to 400 K above the dew point, liquid down to 200 K below the bubble
    // point but not under 50 K: a bubble point of 230 K starts at 50, not 30.
    const double kelvin = vapour ? find_temperature(line, vapour_root, dew, dew + 400, target)
                                 : find_temperature(line, liquid_root, std::max(bubble - 200, 50.0), bubble, target);
    if (!std::isfinite(kelvin)) return 2;
    store_one_phase(line, vapour ? vapour_root : liquid_root, kelvin, state, phases);
    return 0;
  }
  // With almost no glide the temperature can't tell the vapour share, so it comes from the
  // property: a target of 300 between 200 and 600 gives 0.25. Both phases get the feed's
  // composition, which makes molar and mass shares equal.
  if (dew - bubble < least_glide) {
    found = at_bubble;
    found.vapour = found.liquid = x;
    found.vapour_fraction = (target - liquid_value) / (vapour_value - liquid_value);
  } else if (!find_two_phases(line, bubble, dew, target, found)) {
    return 2;
  }
  store_two_phases(found, state, phases);
  return 0;
}

}  // namespace lpg
