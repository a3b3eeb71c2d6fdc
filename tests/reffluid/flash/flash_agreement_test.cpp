/*
 * Sends states through the flash searches and back: one is made from temperature and pressure or
 * between bubble and dew point, then searched for by pressure and enthalpy, pressure and entropy,
 * and temperature and density. A second test starts from saturated phases whose values were
 * rounded. The searches work on the fluid system loaded last, so each system is loaded before its
 * critical point and limits are asked for. The random numbers have a fixed seed, which lets a
 * failure be repeated.
 */
#include <random>

#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/flash/flash_temperature_density.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "tests/reffluid/fluid_system.h"

// A state that one search finds must be found again by the others, from whatever two of its properties.

namespace reffluid {
namespace {

struct Blend {
  const char* components;
  // Mole fractions. Equal masses of R32 and R125, for example, are 1/52.02 to 1/120.02 parts, or
  // 0.698 to 0.302.
  Composition x;
};
constexpr Blend blends[] = {
    {"R125+R143A+R134A", {0.358, 0.604, 0.038}},
    {"R32+R125+R134A", {0.381, 0.180, 0.439}},
    {"R32+R125", {0.698, 0.302}},
    {"R125+R143A", {0.412, 0.588}},
    {"R125+R134A+BUTANE", {0.414, 0.523, 0.063}},
    {"R12+R152A", {0.606, 0.394}},
};

// The entries point into the strings of `fluids`, which must therefore outlive the result and stay
// unchanged.
std::vector<Blend> all_systems(const std::vector<std::string>& fluids) {
  std::vector<Blend> systems(std::begin(blends), std::end(blends));
  for (const std::string& name : fluids) systems.push_back({name.c_str(), pure});
  return systems;
}

void expect_found_again(const FlashState& state, const Composition& x, const std::string& what) {
  const auto expect_same = [&](const char* by, const FlashState& found, const ErrorReport& report) {
    const std::string about = std::string(by) + " of " + what;
    // ASSERT leaves only this lambda, so the remaining searches still run after one has failed.
    ASSERT_EQ(report.number, 0) << about << ": " << report.message();
    EXPECT_NEAR(found.t, state.t, 1e-4 * state.t) << about;
    EXPECT_NEAR(found.p, state.p, 1e-4 * state.p) << about;
    EXPECT_NEAR(found.d, state.d, 1e-3 * state.d) << about;
  };
  FlashState found;
  ErrorReport report;
  double p = state.p, h = state.h, s = state.s;
  flash_ph(p, h, x, found, report);
  expect_same("PHFLSH", found, report);
  // Set afresh, so that nothing the first search may have written to it reaches the second.
  p = state.p;
  flash_ps(p, s, x, found, report);
  expect_same("PSFLSH", found, report);
  flash_td(state.t, state.d, x, found, report);
  expect_same("TDFLSH", found, report);
}

/// Liquid and vapour together: for a pure fluid `q` of it is vapour, for a blend the pressure lies at `q` between
/// bubble and dew point.
FlashState two_phase_state(double t, double q, const Composition& x, ErrorReport& report) {
  SaturationState bubble, dew;
  find_saturation_at_temperature(t, x, liquid_phase, bubble, report);
  if (report.number == 0) find_saturation_at_temperature(t, x, vapour_phase, dew, report);
  FlashState state;
  if (report.number != 0) return state;
  // A blend's pressure falls from bubble to dew point, so temperature and pressure fix its state.
  // In a pure fluid both pressures are the same and leave the quality open, so the state is put
  // together from the two phases below.
  if (fluid_state.ncomp > 1) {
    flash_tp(t, bubble.p + q * (dew.p - bubble.p), x, state, report);
    return state;
  }
  const ThermalState liquid = thermal_state(t, bubble.d_liquid, x), vapour = thermal_state(t, bubble.d_vapour, x);
  state.t = t;
  state.p = bubble.p;
  state.q = q;
  // Volumes add up, not densities: half vapour at 0.1 mol/L and half liquid at 10 mol/L give 1 /
  // (5 + 0.05) = 0.198 mol/L.
  state.d = 1 / ((1 - q) / bubble.d_liquid + q / bubble.d_vapour);
  state.h = (1 - q) * liquid.h + q * vapour.h;
  state.s = (1 - q) * liquid.s + q * vapour.s;
  return state;
}

TEST(Flashes, FindTheSameState) {
  const std::vector<std::string> fluids = all_fluids();
  std::mt19937 random(2);
  const auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
  for (const auto& [components, x] : all_systems(fluids)) {
    load_fluids(components);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(x, critical, report);
    const Limits limits = check_range("EOS", critical.t, 0, 0, x, report);
    for (int i = 0; i < 150; ++i) {
      const double t = between(std::max(limits.t_min, 0.5 * critical.t), std::min(limits.t_max, 1.3 * critical.t));
      // From exp(-6) = 0.0025 to exp(1) = 2.7 times the critical pressure, evenly spread in its
      // logarithm, so that thin gas gets as many points as dense fluid.
      const double p = critical.p * std::exp(between(-6, 1));
      FlashState state;
      // About a third of the points are placed between the phases on purpose. Close to the
      // critical temperature the phases hardly differ, so such points go the ordinary way.
      if (i % 3 == 0 && t < 0.97 * critical.t) {
        state = two_phase_state(t, between(0.02, 0.98), x, report);
      } else {
        flash_tp(t, p, x, state, report);
      }
      const std::string what = std::string(components) + " at " + std::to_string(t) + " K, " + std::to_string(state.p) +
                               " kPa, quality " + std::to_string(state.q);
      EXPECT_EQ(report.number, 0) << what << ": " << report.message();
      if (report.number == 0) expect_found_again(state, x, what);
    }
  }
}

/// Callers keep values of 32 bits: those of a saturated phase then lie a little inside or outside the two-phase region.
TEST(Flashes, FindASaturatedPhaseFromItsRoundedValues) {
  std::vector<Blend> systems(std::begin(blends), std::end(blends));
  systems.push_back({"R22+R115", {0.63, 0.37}});
  for (const auto& [components, x] : systems) {
    load_fluids(components);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(x, critical, report);
    for (double t = 205; t < 0.98 * critical.t; t += 4.1) {
      for (const Int side : {liquid_phase, vapour_phase}) {
        SaturationState saturated;
        find_saturation_at_temperature(t, x, side, saturated, report);
        ASSERT_EQ(report.number, 0) << components << ' ' << t;
        const ThermalState phase = thermal_state(t, side == liquid_phase ? saturated.d_liquid : saturated.d_vapour, x);
        // Real does the rounding to 32 bits. The pressure is rounded again before the second
        // search, which must not start from a value the first one changed.
        double p = Real(saturated.p), h = Real(phase.h), s = Real(phase.s);
        FlashState found;
        flash_ph(p, h, x, found, report);
        EXPECT_EQ(report.number, 0) << components << ' ' << t << ' ' << report.message();
        EXPECT_NEAR(found.t, t, 0.01) << components;
        p = Real(saturated.p);
        flash_ps(p, s, x, found, report);
        EXPECT_EQ(report.number, 0) << components << ' ' << t << ' ' << report.message();
        EXPECT_NEAR(found.t, t, 0.01) << components;
      }
    }
  }
}

}  // namespace
}  // namespace reffluid
