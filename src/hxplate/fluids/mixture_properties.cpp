/*
 * Builds property functions for a stream of several components out of the functions of each
 * component. `mixed` does the shared work: at each call it reads the composition at the side's
 * current point, collects the components present as shares and hands them to a mixing rule. The
 * public functions only choose the phase, the component properties and the rule, while diffusion
 * has its own path through pairs of vapour and gas. The functions refer to the side and do not
 * copy it, so it must outlive them and stay where it is.
 */
#include "hxplate/fluids/mixture_properties.h"

#include <cmath>

#include "hxplate/fluids/fitted_properties.h"

namespace hxplate {
namespace {

using Slot = PropertyFunction Fluid::*;

/// One component that is present in a phase.
struct Share {
  double moleFraction, molarMass, value;
  double mass() const { return moleFraction * molarMass; }
};
using Shares = std::vector<Share>;
using MixingRule = double (*)(const Shares&);

/// In the vapour an inert gas has only its own stream's property, and a liquid has none.
const PropertyFunction& property_in(MixturePhase phase, const Fluid& component, Slot own, Slot of_vapour) {
  return component.*(phase == MixturePhase::liquid || component.gasFlag ? own : of_vapour);
}

PropertyFunction mixed(const SideFluid& side, MixturePhase phase, Slot own, Slot of_vapour, MixingRule rule) {
  // A pure stream gets its component's own function, including any inverse, and needs no
  // composition.
  if (side.count() == 1) return property_in(phase, side.components[0], own, of_vapour);
  return PropertyFunction([=, &side](double T, double p, double x) -> double {
    const Composition& fractions = (phase == MixturePhase::liquid ? side.x : side.y)[side.point];
    Shares shares;
    for (int i = 0; i < side.count(); ++i) {
      // One unknown fraction leaves the whole mixture unknown, whereas a component that is
      // practically absent is skipped before its property is asked for, so it may lack that
      // property.
      if (!given(fractions[i])) return not_given;
      if (fractions[i] <= 1e-10) continue;
      const Fluid& component = side.components[i];
      shares.push_back({fractions[i], component.molarMass(), property_in(phase, component, own, of_vapour)(T, p, x)});
      if (!given(shares.back().value)) return not_given;
    }
    return shares.empty() ? 0 : rule(shares);
  });
}

template <class Term>
double sum(const Shares& shares, Term term) {
  double total = 0;
  for (const Share& share : shares) total += std::invoke(term, share);
  return total;
}

/// The mean with the weights mole fraction × molar mass^power.
double weighted_mean(const Shares& shares, double power) {
  // The division by the sum of the weights makes the fractions count only in proportion; they need
  // not add up to 1.
  const auto weight = [=](const Share& s) { return s.moleFraction * std::pow(s.molarMass, power); };
  return sum(shares, [&](const Share& s) { return weight(s) * s.value; }) / sum(shares, weight);
}

// Not divided by the sum of the fractions, so the result is a mean only if they add up to 1.
double by_moles(const Shares& shares) {
  return sum(shares, [](const Share& s) { return s.moleFraction * s.value; });
}

double by_mass(const Shares& shares) {
  return weighted_mean(shares, 1);
}

// Total mass over total volume: equal masses at 1000 and 800 kg/m³ give 2 / (1/1000 + 1/800) =
// 889, not 900.
double by_volume(const Shares& shares) {
  return sum(shares, &Share::mass) / sum(shares, [](const Share& s) { return s.mass() / s.value; });
}

double vapour_conductivity(const Shares& shares) {
  return weighted_mean(shares, 1.0 / 3);
}

/// Two liquids by Filippov's rule.
double liquid_conductivity(const Shares& shares) {
  if (shares.size() != 2) return by_mass(shares);
  // The mass fraction of the first liquid; w (1 - w) is the same for either order. With w = 0.5
  // and conductivities 0.6 and 0.2 the mean 0.4 drops by 0.72 × 0.25 × 0.4 to 0.328.
  const double w = shares[0].mass() / sum(shares, &Share::mass);
  return by_mass(shares) - 0.72 * w * (1 - w) * std::abs(shares[0].value - shares[1].value);
}

double vapour_viscosity(const Shares& shares) {
  return weighted_mean(shares, 0.5);
}

/// By Kendall and Monroe.
double liquid_viscosity(const Shares& shares) {
  // Averages the cube roots: equal moles at 1 and 8 mPa s give (0.5 + 1)³ = 3.375, well below the
  // plain mean of 4.5.
  return std::pow(sum(shares, [](const Share& s) { return s.moleFraction * std::cbrt(s.value); }), 3);
}

/// D = 10 factor T^(exponent - 1) / p, with T in K and p in Pa.
struct BinaryDiffusion {
  // A factor that is not given means that the pair has no coefficient. For the first factor of the
  // water table, 25 °C and 1e5 Pa give about 2.65e-5 m²/s.
  double factor = not_given, exponent = 2.75;
};

// Goes by the constants and not by the model code, so a user's own record with these values counts
// as water too.
bool is_water(const Fluid& fluid) {
  return std::abs(fluid.molarMass() - 18.02) <= 0.01 && std::abs(fluid.criticalTemperature() - 374.15) <= 0.01 &&
         std::abs(fluid.criticalPressure() - 2.2129e7) <= 1000;
}

// Tries the sources in a fixed order: the table for water, then diffusion volumes, then critical
// data. A pair without any of them gets a factor that is not given.
BinaryDiffusion binary_diffusion(const Fluid& vapour, const Fluid& gas) {
  // Water in the gases from `model_code::air` on.
  constexpr double of_water[] = {1.238804e-5, 8.97946e-6,  4.179984e-5, 1.191273e-5, 1.214259e-5,
                                 7.86287e-6,  1.280863e-5, 7.74992e-6,  1.478953e-5};
  // The table is indexed by the distance from `model_code::air`, 0 to 8 for codes 24 to 32, so it
  // has to grow with that range.
  if (is_water(vapour) && gas.modelCode >= model_code::air && gas.modelCode <= model_code::last_gas)
    return {of_water[gas.modelCode - model_code::air]};

  const auto both_have = [&](Slot slot) { return given((vapour.*slot)()) && given((gas.*slot)()); };
  const double lightness = std::sqrt(1.0 / vapour.molarMass() + 1.0 / gas.molarMass());
  if (both_have(&Fluid::diffusionVolume))
    return {1e-7 * lightness / std::pow(std::cbrt(vapour.diffusionVolume()) + std::cbrt(gas.diffusionVolume()), 2)};
  if (!both_have(&Fluid::criticalPressure) || !both_have(&Fluid::criticalTemperature)) return {};
  // 1e-10 turns the product of two pressures in Pa into one in bar.
  const double pressures = double(vapour.criticalPressure()) * gas.criticalPressure() * 1e-10;
  const double temperatures =
      (vapour.criticalTemperature() + zero_celsius) * (gas.criticalTemperature() + zero_celsius);
  return {0.0002716 * std::cbrt(pressures) * lightness / std::pow(temperatures, 0.495), 2.823};
}

}  // namespace

// With the same property in both places, the phase decides only whether x or y weights it.
PropertyFunction MixtureMolarMass(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::molarMass, &Fluid::molarMass, by_moles);
}

PropertyFunction MixtureCriticalTemperature(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::criticalTemperature, &Fluid::criticalTemperature, by_moles);
}

PropertyFunction MixtureCriticalPressure(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::criticalPressure, &Fluid::criticalPressure, by_moles);
}

PropertyFunction MixtureSpecificHeat(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::specificHeat, &Fluid::vapourSpecificHeat, by_mass);
}

PropertyFunction MixtureConductivity(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::conductivity, &Fluid::vapourConductivity,
               phase == MixturePhase::liquid ? liquid_conductivity : vapour_conductivity);
}

PropertyFunction MixtureViscosity(const SideFluid& side, MixturePhase phase) {
  return mixed(side, phase, &Fluid::viscosity, &Fluid::vapourViscosity,
               phase == MixturePhase::liquid ? liquid_viscosity : vapour_viscosity);
}

PropertyFunction MixtureDensity(const SideFluid& side) {
  return mixed(side, MixturePhase::liquid, &Fluid::density, &Fluid::density, by_volume);
}

PropertyFunction MixtureLatentHeat(const SideFluid& side) {
  return mixed(side, MixturePhase::liquid, &Fluid::latentHeat, &Fluid::latentHeat, by_mass);
}

// Relies on the order of the components: the inert gases first, the condensable last, and y in the
// same order. The pair factors are computed once, here, while y and the point are read at each
// call.
PropertyFunction MixtureDiffusion(const SideFluid& side) {
  if (side.flowType != FlowType::condensable_with_gases) return {};
  std::vector<BinaryDiffusion> pairs;
  for (int i = 0; i < side.inertCount; ++i) {
    pairs.push_back(binary_diffusion(side.components.back(), side.components[i]));
    // A single unknown pair empties the whole function, which a caller can test before using it.
    if (!given(pairs.back().factor)) return {};
  }
  return PropertyFunction([pairs, &side](double T, double p, double) -> double {
    const Composition& y = side.y[side.point];
    double gases = 0, resistance = 0;
    for (std::size_t i = 0; i < pairs.size(); ++i) {
      if (!given(y[i]) || !given(p)) return not_given;
      gases += y[i];
      // Adds y / D for each gas. Two gases with y = 0.2 each and D = 2e-5 and 1e-5 give 0.4 /
      // (10000 + 20000) = 1.33e-5 m²/s.
      resistance += y[i] * p / (10 * pairs[i].factor * std::pow(T + zero_celsius, pairs[i].exponent - 1));
    }
    // Without any inert gas both sums are 0, and the answer is not given instead of 0 / 0.
    return resistance > 0 ? gases / resistance : not_given;
  });
}

}  // namespace hxplate
