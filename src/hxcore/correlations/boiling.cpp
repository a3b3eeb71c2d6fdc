/*
 * Gives the heat transfer coefficient of a boiling side in two stages. The constructor turns the
 * state of the node into a power law of the heat flux and an upper limit. FlowBoilingAlpha then
 * weighs this nucleate part against forced convection, corrects both for a mixture and caps the
 * result on a very hot wall. The side is referred to, not copied, so a new wall temperature counts
 * from the next call on, while the law and its limit stay as built.
 */
#include "hxcore/correlations/boiling.h"

namespace hxcore {
namespace {

using NucleateLaw = Boiling::NucleateLaw;

/// With any other value, and without a surface tension, the reduced pressure alone decides.
enum NucleateModel { stephan_abdelsalam = 0, rohsenow = 1 };

// The liquid must be denser than the vapour, or the root has no real value.
double capillary_length(const SideNode& side) {
  return std::sqrt(side.vapour.surface_tension / (gravity * (side.liquid.density - side.vapour.density)));
}

NucleateLaw StephanAbdelsalam(const SideNode& side) {
  const LiquidProps& liquid = side.liquid;
  const double bubble = 0.511 * std::sqrt(2.0) * capillary_length(side);
  return {207 * liquid.conductivity / bubble *
              std::pow(bubble / (liquid.conductivity * (side.state.temperature + zero_celsius)), 0.745) *
              std::pow(side.vapour.density / liquid.density, 0.581) * std::pow(liquid.prandtl, 0.533),
          0.745};
}

// The superheat in this law grows with flux^0.33. The coefficient is flux over superheat, which
// leaves flux^0.67.
NucleateLaw Rohsenow(const SideNode& side) {
  const double latent_heat = side.vapour.latent_heat;
  const double scale = capillary_length(side) / (side.liquid.viscosity * latent_heat);
  return {side.liquid.heat_capacity / (latent_heat * std::pow(side.liquid.prandtl, 1.7) * std::pow(scale, 0.33)), 0.67};
}

NucleateLaw ReducedPressureBoiling(double reduced, double critical_pressure) {
  return {0.474 * std::pow(critical_pressure, 0.67) * (std::pow(reduced, 0.4) + 0.12) / std::pow(1 - reduced, 0.3),
          0.67};
}

// The test for a surface tension keeps out a capillary length of 0, by which both of the first two
// laws would divide.
NucleateLaw nucleate_law(int model, const SideNode& side, double critical_pressure) {
  if (side.vapour.surface_tension > 0 && model == stephan_abdelsalam) return StephanAbdelsalam(side);
  if (side.vapour.surface_tension > 0 && model == rohsenow) return Rohsenow(side);
  return ReducedPressureBoiling(side.flow.reduced_pressure, critical_pressure);
}

/// 70 % of the critical heat flux over the superheat at which it is reached.
double NucleateBoilingLimit(double reduced, double critical_pressure) {
  const double critical_flux = std::pow(1 - reduced, 0.73) * std::pow(reduced, 0.28) * critical_pressure * 30380;
  // 0.4 / reduced grows without bound towards zero pressure, so a fixed 50 K takes over below
  // 0.01, where the formula has reached 48.6 K.
  return 0.7 * critical_flux / (reduced >= 0.01 ? 0.5556 * (48 * (1 - reduced) + 0.4 / reduced) : 50);
}

/// The coefficient on a wall so hot that a film of vapour covers it.
double BoilingLimit(double critical_pressure, double reduced, double superheat) {
  if (superheat <= 1e-6) return 0;
  return 943.94 * std::sqrt(critical_pressure) * std::pow(1 - reduced, 0.55) * std::pow(reduced, 0.38) *
         std::pow(superheat, -0.33);
}

struct MixtureFactors {
  double nucleate = 1, convective = 1;
};

/// A blend boils worse than a pure fluid: the liquid at the wall loses its lighter part.
MixtureFactors MixtureBoilingFactors(const SideNode& side, double flux) {
  const double glide = side.liquid.glide;
  if (glide <= 0) return {};
  const double nucleate = 1 / (1 + 0.0264 * std::pow(glide, 0.67) * std::pow(flux, 0.0912));
  if (glide <= 56) return {nucleate, 1};
  // Rises from 0.6 at a liquid Reynolds number of about 100 to 1 at about 1000.
  const double by_flow = std::clamp(0.1737 * std::log((1 - side.state.quality) * side.flow.re_lo) - 0.2, 0.6, 1.0);
  const double by_flux = std::clamp(6.414 / std::pow(glide, 0.143) - 3.235 * std::log(flux / side.vapour.latent_heat) +
                                        1.67 * std::pow(side.liquid.viscosity / side.vapour.viscosity, 0.167) - 1.67,
                                    0.5, 1.0);
  // The product can fall to 0.6 * 0.5 = 0.3, which the last clamp lifts to 0.5.
  return {nucleate, std::clamp(by_flow * by_flux, 0.5, 1.0)};
}

// A `given` of 0 asks for the computed factor, for example 0.147 at Re 600; any other value counts
// without its sign.
double post_dryout_factor(double given, double re_lo) {
  return given != 0 ? std::abs(given) : std::clamp(3.621e-12 * std::pow(re_lo, 3.819), 0.1, 1.0);
}

}  // namespace

Boiling::Boiling(const CorrelationParams& params, const SideNode& side)
    : params_(params),
      side_(side),
      critical_pressure_(side.vapour.critical_pressure_at(side.state.pressure)),
      law_(nucleate_law(whole(params.nucleate_model), side, critical_pressure_)),
      nucleate_limit_(NucleateBoilingLimit(side.flow.reduced_pressure, critical_pressure_)) {}

double Boiling::NucleateBoilingAlpha(double heat_flux) const {
  return std::min(law_.factor * std::pow(std::abs(heat_flux), law_.exponent), nucleate_limit_);
}

double Boiling::FlowBoilingAlpha(double heat_flux) const {
  const SideFlowState& flow = side_.flow;
  const NodeState& state = side_.state;
  if (state.quality >= flow.dryout_quality)
    return post_dryout_factor(params_.post_dryout_factor, flow.re_lo) * flow.alpha_v;

  // Only the wall's excess over saturation makes bubbles, but the coefficient counts from the fluid's temperature.
  const double superheat = side_.wall_temperature - state.saturation_temperature;
  const double above_fluid = side_.wall_temperature - state.temperature;
  // With the fluid at 95, saturation at 100 and the wall at 105 °C the share is 5 / 10 = 0.5. A
  // wall at or below either temperature makes no bubbles, and the test also avoids a division by
  // 0.
  const double superheat_share = superheat > 0 && above_fluid > 0 ? superheat / above_fluid : 0;
  const MixtureFactors mixture = MixtureBoilingFactors(side_, std::abs(heat_flux));
  const double nucleate = superheat_share * NucleateBoilingAlpha(heat_flux) * mixture.nucleate;
  const double convective = flow.enhancement * mixture.convective * flow.alpha_lo;
  // Above 1 the larger part dominates: 300 and 400 with n = 2 give 500, and the suppression factor
  // is not used. Otherwise the two are added, with the nucleate part suppressed.
  const double n = params_.boiling_exponent;
  const double alpha = n > 1 ? std::pow(std::pow(nucleate, n) + std::pow(convective, n), 1 / n)
                             : convective + nucleate * flow.suppression;
  if (superheat <= flow.superheat_threshold) return alpha;
  return std::min(alpha, BoilingLimit(critical_pressure_, flow.reduced_pressure, superheat));
}

}  // namespace hxcore
