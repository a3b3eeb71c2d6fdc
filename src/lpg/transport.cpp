/*
 * Computes viscosity and thermal conductivity by treating a mixture as methane at a scaled
 * temperature and pressure. The components are first condensed into one pseudo-fluid, whose
 * critical values over methane's give the ratios f and h used from then on. A reduced methane
 * density then yields one correction for the viscosity and another for the conductivity. The
 * viscosity routine also serves the dilute-gas part of the conductivity. Component data come from
 * the shared model record, which must be loaded before.
 */
#include "lpg/transport.h"

#include <algorithm>
#include <cmath>

#include "lpg/mixing.h"

namespace lpg {
namespace {

// The correlations were fitted with these constants as 32-bit numbers.
constexpr double one_third = 1 / 3.0f, two_thirds = 2 / 3.0f, one_sixth = 1 / 6.0f, four_thirds = 4 / 3.0f;

/// One fluid that stands for the mixture.
struct PseudoCritical {
  double temperature, pressure;  // K, atm
  double conductivity;           // correction of the conductivity
  double molar_mass;             // for the dilute gas
  double mean_molar_mass;        // for the viscosity: heavy molecules count more
};

// The fractions must add up to 1, since the sums are not normalised. A pure component comes back
// as itself, which is a handy test after a change: a2 becomes 8 Tc/Pc, so the temperature is Tc,
// the pressure Pc, and both molar masses are its own.
PseudoCritical mix(const Fractions& x) {
  const auto& model = LPG_MODEL_WORK;
  const int n = model.count;
  Fractions size, correction;
  double mass = 0, square = 0;
  for (int i = 0; i < n; ++i) {
    size[i] = std::pow(model.critical_temperature[i] / model.critical_pressure[i], one_third);
    correction[i] = std::sqrt(1 + model.conductivity[i]);
    mass += x[i] * model.molar_mass[i];
    square += x[i] * model.molar_mass[i] * model.molar_mass[i];
  }
  double a1 = 0, a2 = 0, a3 = 0, a4 = 0;
  for (int i = 0; i < n; ++i)
    for (int j = i; j < n; ++j) {
      // The inner loop starts at i, so a pair of different components comes up once and has to
      // count twice.
      const double share = x[i] * x[j] * (i == j ? 1 : 2);
      const double s = size[i] + size[j], volume = s * s * s;
      const double t = std::sqrt(model.critical_temperature[i] * model.critical_temperature[j]);
      const double pair_mass = 2 / (1 / model.molar_mass[i] + 1 / model.molar_mass[j]);
      a1 += share * correction[i] * correction[j];
      a2 += share * volume;
      a3 += share * volume * t;
      a4 += share * std::sqrt(t / pair_mass) / (s * s);
    }
  PseudoCritical c;
  c.temperature = a3 / a2;
  c.pressure = 8 * c.temperature / a2;
  c.conductivity = a1 - 1;
  c.molar_mass = 1 / (16 * a4 * a4 * std::pow(c.temperature, one_third) * std::pow(c.pressure, -four_thirds));
  // Equal parts of 16 and 44 g/mol give mass 30 and square 1096, hence 30 + 0.291 * 6.53 = 31.9
  // g/mol.
  c.mean_molar_mass = mass + 0.291f * (square / mass - mass);
  return c;
}

}  // namespace

double corresponding_viscosity(double atmospheres, double kelvin, const CorrespondingState& state, Side side) {
  const double f = state.temperature_ratio, h = state.pressure_ratio;
  const double t = kelvin / f, density = methane_phase_density(t, atmospheres / h, side) * methane_molar_mass / 1000;
  return methane_viscosity(density, t) * std::pow(f, -one_sixth) * std::pow(h, two_thirds) *
         std::sqrt(state.molar_mass / methane_molar_mass) * state.correction;
}

void find_transport_properties(const Fractions& x, double kelvin, double atmospheres, Side side, double& viscosity,
                               double& conductivity) {
  constexpr double milli = 0.0001;  // mPa s in a µP
  const PseudoCritical mixture = mix(x);
  const double f = mixture.temperature / methane_critical_temperature;
  const double h = mixture.pressure / methane_critical_pressure;

  // Found without alpha and phi, because both are computed from it. The limits of 100 K and 1000
  // atm apply to this density alone, not to the states used further down.
  const double reduced_density =
      methane_phase_density(std::max(kelvin / f, 100.0), std::min(atmospheres / h, 1000.0), side) * 0.09852217f;
  const double power = std::pow(reduced_density, 4.265f);
  // Tends to 1 as the density goes to 0. It enters the viscosity three times: in both ratios and
  // as a factor.
  const double alpha = (1 + 7.747e-5f * power * std::pow(mixture.mean_molar_mass, 0.8579f)) / (1 + 0.0008378 * power);
  viscosity = milli * corresponding_viscosity(atmospheres, kelvin,
                                              {f * alpha, h * alpha, mixture.mean_molar_mass, alpha}, side);

  // Conductivity: what the molecules carry by moving follows methane, what they carry inside follows the heat capacity.
  constexpr double monatomic = 20.785f;  // J/(mol K)
  constexpr double methane_mass = 0.016043, eucken = 1.18653;
  const double phi = 1 + mixture.conductivity * std::pow(reduced_density / 2.6605f, 2.4049f);
  const double t = kelvin / (f * phi);
  double p = atmospheres / (h * phi);
  // Methane has a vapour pressure only below its critical temperature, so that test must come
  // before the call.
  if (t < methane_critical_temperature && kelvin < mixture.temperature)
    p = pressure_on_side(p, methane_vapour_pressure(t), side);
  const double density = methane_density(p, t);

  std::array<double, 4> coefficients;
  IdealGas gas;
  find_heat_capacity_coefficients(x, coefficients);
  find_ideal_gas_properties(kelvin, coefficients, gas);
  const double inner = 1000 * (8.3134f * gas.heat_capacity - monatomic);
  const double methane_inner = 1000 * (find_methane_heat_capacity(kelvin) - monatomic);
  const double dilute = milli * corresponding_viscosity(1, kelvin, {f, h, mixture.molar_mass, 1}, Side::vapour);
  const double methane_dilute = milli * methane_viscosity(methane_mass / (methane_gas_constant * t), t);
  const double factor = internal_conductivity_factor(density * 0.099f);
  const double carried_inside = eucken / mixture.molar_mass * dilute * inner * factor;
  const double methane_inside = eucken / methane_molar_mass * methane_dilute * methane_inner * factor;
  // Methane's inside part is taken off before the scaling, and the mixture's own part is added
  // unscaled. The molar masses stand the other way round than in the viscosity: a heavier mixture
  // conducts less.
  conductivity = carried_inside + phi * (methane_conductivity(density * methane_mass, t) - methane_inside) *
                                      std::pow(f, -one_sixth) * std::pow(h, two_thirds) *
                                      std::sqrt(methane_molar_mass / mixture.molar_mass);
}

}  // namespace lpg
