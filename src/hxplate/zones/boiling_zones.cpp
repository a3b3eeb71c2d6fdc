/*
 * Computes the resistance and the two-phase flow values at each point of the boiling cold side.
 * BoilingZones starts from the single-phase result, asks flow_state for the state of the two-phase
 * flow, and divides the resistance by the convective gain. A wet wall then adds nucleate boiling,
 * which depends on the heat flux and so on the hot side's resistance at the same position. Values
 * per point are indexed along the side, while resistance and zoneValue are indexed by
 * runner.position.
 */
#include <cmath>

#include "hxplate/zones/point_state.h"
#include "hxplate/zones/zone_heat_transfer.h"

namespace hxplate {
namespace {

// Stands for infinity where a ratio has no finite value, yet remains a finite float.
constexpr float endless = 1e35f;

struct FlowState {
  double martinelli, holdup, frictionMultiplier, convectiveFactor, reynolds;
  double liquid_share = 1;  // heat transfer of the liquid alone over that of the whole stream as liquid
};

/// C of the two-phase multiplier 1 + C/X + 1/X². Very viscous liquids have a law of their own.
double chisholm_constant(const V7SideData& side, const Phase& liquid, const Phase& vapour, double quality) {
  const double froude = std::pow(mass_velocity(side) / liquid.density, 2) / (gravity * side.channel.hydraulicDiameter);
  const double thin = 2 * std::pow(froude, -0.6);
  const double viscous = std::pow(liquid.viscosity / vapour.viscosity * quality / (1 - quality), 0.175) *
                         std::pow(1 - vapour.density / liquid.density, 1.5) *
                         std::pow(liquid.density / vapour.density, 0.25);
  // Up to Prandtl 300 only the first law counts, from 500 only the viscous one; at 400 they are
  // averaged, so the result does not jump.
  return std::lerp(thin, viscous, std::clamp((liquid.prandtl() - 300) / 200, 0.0, 1.0));
}

double liquid_holdup(const V7Runner& runner, const V7SideData& side, const Phase& liquid, const Phase& vapour,
                     double quality, double friction_exponent) {
  const double density_ratio = liquid.density / vapour.density;
  // Vapour volume over liquid volume at equal speeds: a density ratio of 100 at quality 0.5 gives
  // 100. A quality of 1 would divide by zero, which flow_state rules out before it calls.
  const double volume_ratio = density_ratio * quality / (1 - quality);
  double slip = 1;
  if (runner.twoPhaseModel == TwoPhaseModel::separated) {
    const double flux = mass_velocity(side);
    const double index =
        std::log10(std::pow(liquid.viscosity / vapour.viscosity, -2 * friction_exponent) / density_ratio);
    const double linear = index * (side.stream.flows_upward() ? -1.081 : -1.482);
    const double square = index * (index + 4.007) * (1 - 0.3792 * std::log10(volume_ratio)) * 0.1292;
    // The exponent is held at 0 or above, so slip is at least 1: the vapour is never slower than
    // the liquid.
    slip = std::pow(10, std::max(((0.1377 * flux + 1) * square + 1) * (square + 1) * linear / (flux + 0.7563), 0.0));
  }
  // Slip leaves more liquid in the channel: with a volume ratio of 100, a slip of 1 gives 0.0099
  // and a slip of 10 gives 0.091. The clamp keeps later divisions by the holdup or by its
  // complement finite.
  return std::clamp(1 / (volume_ratio / slip + 1), 0.00001, 0.99999);
}

FlowState flow_state(const V7Runner& runner, const V7SideData& side, int point) {
  const double quality = quality_at(side, point), liquid_reynolds = side.liquidReynolds[point];
  // Nearly pure liquid or vapour gets its limits directly, since the laws below divide by the
  // quality and by its complement. liquid_share keeps its 1, so the caller can divide by it.
  if (quality <= 1e-10) return {endless, 0.99999, 1, 1, liquid_reynolds};
  if (quality >= 0.9999) return {0, 0.00001, endless, 1, liquid_reynolds};

  const ChannelSet& channel = side.channel;
  const Phase liquid = liquid_at(side, point), vapour = vapour_at(side, point);
  const double to_fanning = std::pow(channel.cross_section(), 3) * channel.areaRatio / channel.plateArea;
  const double smooth_pipe = 0.0014 + 0.125 * std::pow(liquid_reynolds, -0.32);
  const double constant = chisholm_constant(side, liquid, vapour, quality);

  // The ranges of the laws follow from the two-phase Reynolds number, and that from the laws.
  FlowState state{0, 0, 1, 1, liquid_reynolds};
  // The first round picks the ranges by the liquid's Reynolds number, later rounds by the latest
  // two-phase one. The number of rounds is fixed; no convergence is tested.
  for (int round = 0; round < 3; ++round) {
    const int range = channel.friction.range(state.reynolds);
    const double s = channel.friction.exponent[range], n = channel.heat.exponent[channel.heat.range(state.reynolds)];
    // The Reynolds number grows with the root of the channel's friction over that of a smooth
    // pipe: four times the friction counts as twice the Reynolds number.
    const double pipe_reynolds =
        liquid_reynolds * std::sqrt(to_fanning * channel.friction.in_range(range, liquid_reynolds) / smooth_pipe);
    state.martinelli = std::pow((1 - quality) / quality, (2 + s) / 2) *
                       std::pow(liquid.viscosity / vapour.viscosity, -s / 2) /
                       std::sqrt(liquid.density / vapour.density);
    const double multiplier = 1 + constant / state.martinelli + 1 / (state.martinelli * state.martinelli);
    state.holdup = liquid_holdup(runner, side, liquid, vapour, quality, s);
    state.convectiveFactor = std::pow(multiplier, n / (s + 2));
    state.reynolds = std::pow(state.convectiveFactor, 1.5) * pipe_reynolds;
    // The power turns a multiplier on the liquid flowing alone into one on the whole stream as
    // liquid: quality 0.5 and s = -0.2 give a factor of 0.5^1.8 = 0.29. Other models keep the
    // multiplier at 1.
    if (runner.twoPhaseModel == TwoPhaseModel::separated)
      state.frictionMultiplier = multiplier * std::pow(1 - quality, 2 + s);
    state.liquid_share = std::pow(1 - quality, n);
  }
  return state;
}

/// What is left of nucleate and of convective boiling in a mixture.
struct MixtureFactors {
  double nucleate = 1, convective = 1;
};

MixtureFactors NucleateFactors(const V7SideData& side, int point, double heat_flux) {
  constexpr double flat_saturation = 1e5, wide_glide = 56;  // K
  const double glide = side.temperatureGlide;
  if (side.fluid.flowType == FlowType::condensable || glide >= flat_saturation) return {};
  // A wider glide or a higher flux weakens the bubbles: 10 K at 10000 W/m² leaves about 0.78.
  // Without a glide the factor is 1.
  MixtureFactors factors{.nucleate = 1 / (1 + 0.0264 * std::pow(glide, 0.67) * std::pow(heat_flux, 0.0912))};
  if (glide < wide_glide) return factors;
  const SideProfile& profile = side.stream.profile;
  const double flow = std::clamp(0.1737 * std::log(side.liquidReynolds[point]) - 0.2, 0.6, 1.0);
  const double mixing = 1.67 * std::pow(profile.liquidViscosity[point] / profile.vapourViscosity[point], 0.167) +
                        6.414 / std::pow(glide, 0.143) - 3.235 * std::log(heat_flux / profile.latentHeat[point]) - 1.67;
  // The outer clamp matters when both parts are low: 0.6 * 0.5 would be 0.3, but half of the
  // convection is always kept.
  factors.convective = std::clamp(flow * std::clamp(mixing, 0.5, 1.0), 0.5, 1.0);
  return factors;
}

/// Pool boiling, up to what the critical heat flux allows.
double nucleate_coefficient(const SideProfile& profile, int point, double heat_flux) {
  const double critical = profile.criticalPressure[point];
  // Held below 1 because the pool law divides by a power of 1 - reduced.
  const double reduced = std::min(profile.pressure[point] / critical, 0.999);
  const double pool =
      0.00022 * (std::pow(reduced, 0.4) + 0.12) * std::pow(critical * heat_flux, 0.6667) / std::pow(1 - reduced, 0.3);
  const double burnout_difference = reduced >= 0.01 ? 0.5556 * (48 * (1 - reduced) + 0.4 / reduced) : 50;
  return std::min(pool,
                  0.21265998 * std::pow(reduced, 0.28) * std::pow(1 - reduced, 0.73) * critical / burnout_difference);
}

/// A fast flow leaves the bubbles no time.
double suppression(double reynolds) {
  if (reynolds > 7e5) return 0.08;
  // The laws join without a visible step: both give about 0.136 at 3.25e5, and this one reaches
  // 0.08 at 7e5.
  if (reynolds > 3.25e5) return 1 / (0.42 * std::pow(reynolds * 0.0001, 0.78) + 1);
  return 1 / (0.12 * std::pow(reynolds * 0.0001, 1.14) + 1);
}

/// Convection and nucleate boiling together, on a wet wall.
double wet_wall_resistance(V7Runner& runner, const V7SideData& side, int point, double convective_resistance) {
  const int position = runner.position(cold, point);
  const double difference = std::abs(temperature_at(runner, hot, position) - temperature_at(runner, cold, position));
  // A reference into the runner: an estimate made here is stored there. A value already within the
  // bounds is used as it stands, without a new estimate.
  float& area_per_watt = runner.zoneValue[position];
  if (area_per_watt < 0.1f || area_per_watt > 1e15f)
    area_per_watt = (runner.side[hot].resistance[position] + runner.wallResistance + convective_resistance) /
                    std::max(difference, least_difference);

  const double heat_flux = 1 / area_per_watt;
  const MixtureFactors mixture = NucleateFactors(side, point, heat_flux);
  const double convective = mixture.convective / convective_resistance;
  // With liquid only, there is no nucleate part, but the mixture factor on convection still
  // applies.
  if (side.regime[point] == Regime::liquid) return 1 / convective;
  // The user's value replaces the whole coefficient, mixture factor included; the weight below
  // still acts on it.
  const double nucleate = given(runner.item.nucleateMultiplier)
                              ? runner.item.nucleateMultiplier
                              : mixture.nucleate * nucleate_coefficient(side.stream.profile, point, heat_flux);
  // Here regimeValue is a weight on nucleate boiling. Suppression comes on top only in the boiling
  // regime.
  const double weight =
      side.regimeValue[point] * (side.regime[point] == Regime::boiling ? suppression(side.twoPhaseReynolds[point]) : 1);
  return 1 / (convective + weight * nucleate);
}

}  // namespace

// Expects the cold side, as the positions are taken for cold and the wall's other face for hot.
void BoilingZones(V7Runner& runner, V7SideData& side) {
  constexpr double glide_with_vapour_resistance = 16.5;  // K
  // Has to come before the loop, which reads each resistance and overwrites it. A second pass of
  // the loop alone would apply the gains twice.
  SinglePhaseZones(runner, side);
  const Item& item = runner.item;
  for (int point = 0; point < point_count; ++point) {
    const FlowState state = flow_state(runner, side, point);
    side.martinelli[point] = state.martinelli;
    side.holdup[point] = state.holdup;
    side.twoPhaseReynolds[point] = state.reynolds;
    side.frictionMultiplier[point] =
        given(item.pressureDropCorrection) ? item.pressureDropCorrection : state.frictionMultiplier;
    // The user's correction changes the resistance below, but not twoPhaseReynolds, which was
    // derived from the computed factor.
    side.convectiveFactor[point] =
        given(item.convectiveCorrection) ? item.convectiveCorrection : state.convectiveFactor;

    float& resistance = side.resistance[runner.position(cold, point)];
    // In the mist regime regimeValue is itself the resistance, not a weight.
    if (side.regime[point] == Regime::mist)
      resistance = side.regimeValue[point];
    else
      resistance =
          wet_wall_resistance(runner, side, point, resistance / state.liquid_share / side.convectiveFactor[point]);

    // The vapour of a wide-boiling mixture has to be heated as well.
    const float diffusion = side.stream.profile.diffusion[point];
    // Added in series, also on top of a mist resistance: a vapour film of 200 W/(m² K) with a
    // diffusion of 1 adds 1 / 200 / 2 = 0.0025.
    if (side.temperatureGlide > glide_with_vapour_resistance && quality_at(side, point) > 1e-6 && given(diffusion))
      resistance += 1 / vapour_film(runner, side, point).alpha / (diffusion + 1);
  }
}

}  // namespace hxplate
