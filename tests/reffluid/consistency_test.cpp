#include <functional>
#include <random>

#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "tests/reffluid/fluid_system.h"

// Every property of a state follows from one Helmholtz energy, so each can be had from the differences of another.

namespace reffluid {
namespace {

/// Slope of `f` at `at` from four points around it.
double slope(const std::function<double(double)>& f, double at) {
  const double step = 2e-4 * at;
  return (8 * (f(at + step) - f(at - step)) - (f(at + 2 * step) - f(at - 2 * step))) / (12 * step);
}

void expect_consistent(double t, double d, const Composition& x, const std::string& what) {
  const FullThermalState s = full_thermal_state(t, d, x);
  const auto by_t = [&](double FullThermalState::*value) {
    return slope([&](double other) { return full_thermal_state(other, d, x).*value; }, t);
  };
  const auto by_d = [&](double FullThermalState::*value) {
    return slope([&](double other) { return full_thermal_state(t, other, x).*value; }, d);
  };
  double FullThermalState::*const p = static_cast<double FullThermalState::*>(&FullThermalState::p);
  double FullThermalState::*const e = static_cast<double FullThermalState::*>(&FullThermalState::e);
  double FullThermalState::*const entropy = static_cast<double FullThermalState::*>(&FullThermalState::s);

  const double r = fluid_state.gas_constant, rt = r * t;
  const HeatCapacities residual_free = heat_capacities(t, 0, x);
  double log_fugacity = 0;
  const auto fugacity = fugacities(t, d, x);
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) log_fugacity += x[i] * std::log(fugacity[i] / x[i]);

  const struct {
    const char* about;
    double value, expected, size;  // `size`: what a deviation is measured by when the value itself is small
  } relations[] = {
      {"dp/dD", s.dpdd, by_d(p), rt},
      {"d2p/dD2", s.d2pdd2, by_d(&FullThermalState::dpdd), rt / d},
      {"dp/dT", s.dpdt, by_t(p), r * d},
      {"dA/dD = p/D2", s.p / (d * d), by_d(&FullThermalState::a), rt / d},
      {"cv = de/dT", s.cv, by_t(e), r},
      {"cv = T ds/dT", s.cv, t * by_t(entropy), r},
      {"cp", s.cp, s.cv + t * s.dpdt * s.dpdt / (d * d * s.dpdd), r},
      {"h = e + p/D", s.h, s.e + s.p / d, rt},
      {"G = h - T s", s.g, s.h - t * s.s, rt},
      {"dD/dT", s.dddt, -s.dpdt / s.dpdd, d / t},
      {"Joule-Thomson", s.hjt * d * s.cp, t * s.dpdt / (d * s.dpdd) - 1, 1},
      {"speed of sound", s.w * s.w, std::max(0.0, 1000 * s.dpdd * s.cp / s.cv / mixture_molar_mass(x)),
       1000 * rt / mixture_molar_mass(x)},
      {"ideal gas", residual_free.cp - residual_free.cv, r, r},
      {"fugacities", log_fugacity, residual_free_energies(t, d, x).g / rt + std::log(rt), 1},
  };
  for (const auto& relation : relations) {
    const double size = std::max(std::abs(relation.expected), relation.size);
    EXPECT_NEAR(relation.value, relation.expected, 1e-6 * size)
        << relation.about << " of " << what << " at " << t << " K, " << d << " mol/L";
  }
}

/// A composition with every component in it.
Composition random_composition(std::mt19937& random) {
  Composition x{};
  double sum = 0;
  for (int i = 0; i < fluid_state.ncomp; ++i) {
    sum += x[std::size_t(i)] = std::uniform_real_distribution(0.1, 1.0)(random);
  }
  for (double& fraction : x) fraction /= sum;
  return x;
}

TEST(Consistency, DerivativesAgreeWithDifferences) {
  std::vector<std::string> systems = all_fluids();
  systems.insert(systems.end(), {"R125+R143A+R134A", "R32+R125+R134A", "R12+R152A", "PROPANE+ISOBUTAN", "R22+R115"});
  std::mt19937 random(1);
  const auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
  for (const std::string& system : systems) {
    load_fluids(system);
    const Composition x = random_composition(random);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(x, critical, report);
    const Limits limits = check_range("EOS", critical.t, 0, 0, x, report);
    for (int state = 0; state < 300; ++state) {
      const double t = between(limits.t_min, 1.5 * critical.t);
      double d = critical.d * between(0.001, 2);
      if (t < critical.t) {
        // Between the saturation lines an equation swings far beyond anything real.
        SaturationState bubble, dew;
        find_saturation_at_temperature(t, x, liquid_phase, bubble, report);
        if (report.number == 0) find_saturation_at_temperature(t, x, vapour_phase, dew, report);
        if (report.number != 0) continue;
        d = state % 2 ? dew.d_vapour * between(0.01, 1) : bubble.d_liquid * between(1, 1.05);
      }
      expect_consistent(t, d, x, system);
    }
  }
}

}  // namespace
}  // namespace reffluid
