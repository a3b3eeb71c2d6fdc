/*
 * Turns the local state of one side into the friction multipliers, boiling factors and heat
 * transfer coefficients of a two-phase flow. ComputeFlowState runs the steps, which hand their
 * results on through `side.flow`, so the order is fixed: Reynolds numbers, gradients of the flow
 * as all liquid and as all vapour, multiplier, the enhancement that follows from it, then
 * suppression and coefficients. Steps whose formulas would divide by zero at quality 0 or 1 answer
 * those ends first with limits.
 */
#include "hxcore/correlations/two_phase.h"

#include "hxcore/correlations/single_phase.h"

namespace hxcore {
namespace {

/// Any other value is Chisholm's constant itself.
enum MultiplierModel {
  same_speed = 0,
  by_froude_power = 1,
  by_slip = 2,
  by_mass_flux = 3,
  by_viscosity_ratio = 4,
  by_reynolds = 5,
  by_froude = 6,
  by_martinelli = 7,
  martinelli_alone = 8,
  linear_in_quality = 10,
};

enum ReynoldsModel { enhanced_liquid = 0, by_quality = 1, by_void_fraction = 2 };

constexpr double no_liquid_left = 1e6;  // the multiplier on the friction of the liquid alone

// The comparison is exact: 4 selects a model, while 4.2 matches none and ends up as a constant in
// ChisholmCoefficient.
bool is_model(double value, MultiplierModel model) {
  return value == double(model);
}

bool is_homogeneous(const CorrelationParams& params) {
  return params.slip_model == 0 && is_model(params.multiplier_model, same_speed) &&
         params.reynolds_model == double(by_quality);
}

double ReynoldsNumber(double mass_flux, double diameter, double viscosity) {
  // Without flow the answer is tiny but not 0, because later steps divide by it and raise it to
  // negative powers.
  return mass_flux > 0 ? mass_flux * diameter / viscosity : 1e-6;
}

/// The quality at which the wall dries out.
double FroudeFactor(const SideChannel& channel, double constant, const SideNode& side) {
  // A constant of 0 or less is the dryout quality itself with its sign turned: -0.7 gives 0.7.
  if (constant <= 0) return -constant;
  const double buoyancy = side.vapour.density * (side.liquid.density - side.vapour.density) * gravity * channel.Dh;
  // With the liquid the denser phase this is 1 at standstill and falls towards 0 as the mass flux
  // grows.
  return std::max(0.0, buoyancy / (buoyancy + constant * square(side.flow.mass_flux) * 0.01));
}

double ReducedPressureFunction(double reduced_pressure) {
  return 0.5556 * (20 * (1 - reduced_pressure) + 0.4 / reduced_pressure + 0.5);
}

double MartinelliParameter(double x, double index, double friction_exponent) {
  if (x <= 0) return 100;
  if (x >= 1) return 1e-6;
  return std::sqrt(index) * std::pow((1 - x) / x, (2 - friction_exponent) / 2);
}

/// The Reynolds number at which a smooth tube has the channel's friction.
double EquivalentReynolds(const SideChannel& channel, double re) {
  const SinglePhaseRegion& law = channel.regions[0];
  const double friction = channel.friction_multiplier * law.CFp / std::pow(re, law.nFp);
  // The tube's friction is taken at the same `re`, without iteration. A channel with four times
  // that friction gets twice the Reynolds number.
  return re * std::sqrt(friction / (0.0014 + 0.125 / std::pow(re, 0.32)));
}

/// Sets the Reynolds number of the two-phase flow and answers the one that suppresses nucleate boiling.
double TwoPhaseReynolds(const SideChannel& channel, const CorrelationParams& params, SideNode& side) {
  SideFlowState& flow = side.flow;
  const double x = side.state.working_quality;
  // Heat transfer goes with re^nNu, so this factor on `re` raises it by exactly the convective
  // factor: 2 with nNu = 0.5 takes 4 times the Reynolds number.
  const auto enhanced = [&](double re) { return std::pow(flow.convective_factor, 1 / channel.regions[0].nNu) * re; };
  if (is_homogeneous(params)) {
    flow.re_tp = channel.Dh * flow.mass_flux / homogeneous(x, side.liquid, side.vapour).viscosity;
    return enhanced(flow.re_tp);
  }
  if (x <= 0) return flow.re_tp = flow.re_lo;
  if (x >= 1) {
    flow.re_tp = flow.re_vo;
    // High enough for the last, constant piece of Chen's curve in SuppressionFactor.
    return 700000;
  }
  switch (whole(params.reynolds_model)) {
    case enhanced_liquid:
      flow.re_tp = enhanced((1 - x) * flow.re_lo);
      return enhanced(EquivalentReynolds(channel, (1 - x) * flow.re_lo));
    case by_quality:
      flow.re_tp = std::lerp(flow.re_lo, flow.re_vo, x);
      break;
    case by_void_fraction:
      // A mean of the reciprocals, which leans to the smaller number: 1000 and 4000 at a void
      // fraction of 0.5 give 1600, where the mean by quality at x = 0.5 gives 2500.
      flow.re_tp = 1 / ((1 - flow.void_fraction) / flow.re_lo + flow.void_fraction / flow.re_vo);
      break;
  }
  return enhanced(flow.re_tp);
}

double chisholm_by_martinelli(const SideChannel& channel, const SideFlowState& flow) {
  const double martinelli = std::clamp(flow.martinelli, 0.001, 3162.0), decades = std::log10(martinelli);
  const double level = martinelli < 0.1 ? -1.1342 * decades - 0.1518 : 0.401 * std::exp(-0.8765 * decades);
  // The clamp keeps `decades` within -3 to 3.5, so the sine runs once from -1 to 1, the
  // logarithm's argument from 1 to 10 and the exponent from 0 to 1.
  const double flux_exponent = std::log10(4.5 * std::sin(0.48307692 * (decades - 0.25)) + 5.5);
  const SinglePhaseRegion& law = channel.regions[0];
  const double friction_at_5000 = channel.friction_multiplier * law.CFp / std::pow(5000, law.nFp);
  return std::pow(10, level) * std::pow(0.01 * flow.mass_flux, flux_exponent) * std::pow(friction_at_5000, -0.24) *
         0.85;
}

double ChisholmCoefficient(const SideChannel& channel, double model, const SideNode& side, double index) {
  // Fractions are constants. A whole constant that is also a model number has to be given as
  // negative: -5 passes through the switch and gives 5, while 5 selects a model.
  if (model != whole(model)) return std::abs(model);
  const SideFlowState& flow = side.flow;
  const double x = side.state.working_quality, G = flow.mass_flux;
  const double density_ratio = side.liquid.density / side.vapour.density;
  const double froude = square(G / side.liquid.density) / (gravity * channel.Dh);
  switch (whole(model)) {
    case by_froude_power:
      return 2 * std::pow(froude, -0.6);
    case by_slip:
      // Least, at 2, when the slip is the root of the density ratio. A ratio of 100 gives 10.1 at
      // slip 1.
      return std::sqrt(density_ratio) / flow.slip + flow.slip / std::sqrt(density_ratio);
    case by_mass_flux:
      return (28 - 0.3 * std::sqrt(G)) * std::exp(-square(std::log10(index) + 2.5) / (2.4 - 0.0001 * G)) - 2;
    case by_viscosity_ratio:
      return 4.66 * std::pow(x / (1 - x) * side.liquid.viscosity / side.vapour.viscosity, 0.175) *
             std::pow(1 - 1 / density_ratio, 1.5) * std::pow(density_ratio, 0.25);
    case by_reynolds:
      return 108100 * std::pow(flow.re_lo, -1.438);
    case by_froude: {
      // The curve below gives about 5.15 at 0.5, so the step to the constant is small.
      if (froude >= 0.5) return 5;
      const double decades = std::log10(100000 * froude);
      return std::pow(10, 0.1703 * square(decades) - 1.5712 * decades + 4.3347);
    }
    case by_martinelli:
      return chisholm_by_martinelli(channel, flow);
  }
  return std::abs(model);
}

/// Sets the friction of the two phases together as multiples of the liquid's.
void TwoPhaseMultiplier(const SideChannel& channel, const CorrelationParams& params, double index, SideNode& side) {
  SideFlowState& flow = side.flow;
  const double x = side.state.working_quality, n = channel.regions[0].nFp, model = params.multiplier_model;
  const bool is_linear = is_model(model, linear_in_quality);
  if (x <= 0) {
    flow.phi_l2 = flow.phi_lo2 = 1;
    return;
  }
  if (x >= 1) {
    flow.phi_lo2 = is_linear || is_homogeneous(params) ? flow.gradient_vo / flow.gradient_lo : 1 / index;
    flow.phi_l2 = no_liquid_left;
    return;
  }
  // Friction of the liquid's part flowing alone over that of the whole flow as liquid. It converts
  // between the two multipliers: `phi_lo2` refers to the whole flow, `phi_l2` to the liquid's
  // part.
  const double liquid_share = std::pow(1 - x, 2 - n), X = flow.martinelli;
  if (is_linear) {
    flow.phi_lo2 = std::lerp(1.0, flow.gradient_vo / flow.gradient_lo, x);
  } else if (is_model(model, same_speed)) {
    const Homogeneous both = homogeneous(x, side.liquid, side.vapour);
    // `gradient_lo` already holds the wall's friction factor, so the mixture's gradient must take
    // it too before the two are divided.
    flow.phi_lo2 =
        is_homogeneous(params)
            ? FrictionGradient(channel, both.density, flow.re_tp, flow.re_tp) * flow.friction_factor / flow.gradient_lo
            : std::pow(both.viscosity / side.liquid.viscosity, n) * side.liquid.density / both.density;
  } else {
    const double interaction = is_model(model, martinelli_alone) ? 12 / std::pow(X, 1.2)
                                                                 : ChisholmCoefficient(channel, model, side, index) / X;
    // With x = 0.5, n = 0, X = 1 and an interaction of 5 this is 0.25 * 7 = 1.75, and `phi_l2`
    // becomes 7.
    flow.phi_lo2 = liquid_share * (1 + interaction + 1 / square(X));
  }
  flow.phi_l2 = flow.phi_lo2 / liquid_share;
}

/// Heat transfer rises with friction as it does with the Reynolds number.
void HeatEnhancement(const SideChannel& channel, const CorrelationParams& params, double x, SideFlowState& flow) {
  const SinglePhaseRegion& law = channel.regions[0];
  flow.enhancement = std::abs(whole(params.fixed_enhancement));
  // A fixed value of 0 asks for the computed one. Friction goes with re^(2 - nFp), which gives the
  // exponent: nNu = 0.7 and nFp = 0.25 make it 0.4, so a multiplier of 32 enhances 4 times.
  if (flow.enhancement == 0) flow.enhancement = x <= 0 ? 1 : std::pow(flow.phi_lo2, law.nNu / (2 - law.nFp));
  // The enhancement applies to the whole flow as liquid, the convective factor to the liquid's
  // part alone, whose coefficient is lower by (1 - x)^nNu.
  flow.convective_factor = is_wet(x) ? flow.enhancement / std::pow(1 - x, law.nNu) : flow.enhancement;
}

double SuppressionFactor(int model, double critical_pressure, double convective_factor, double re) {
  if (model != 0)
    return std::min(1.0, 0.01649 * critical_pressure + 0.431 -
                             std::log(convective_factor * re) * (0.001788 * critical_pressure - 0.0617));
  // Chen's curve in three pieces.
  if (re < 325000) return 1 / (1 + 0.12 * std::pow(0.0001 * re, 1.14));
  // The pieces nearly join: both give about 0.136 at 325000, and the second has come down to 0.08
  // at 700000.
  return re < 700000 ? 1 / (1 + 0.42 * std::pow(0.0001 * re, 0.78)) : 0.08;
}

// `liquid` is a copy, since the homogeneous case overwrites its properties with those of the
// mixture.
double alpha_of_liquid(const SideChannel& channel, bool as_homogeneous, const SideNode& side, PhaseProps liquid) {
  const double x = limited_quality(side.state.working_quality);
  if (as_homogeneous) {
    liquid.viscosity = homogeneous(x, liquid, side.vapour).viscosity;
    liquid.conductivity = std::lerp(liquid.conductivity, side.vapour.conductivity, x);
    liquid.prandtl = std::lerp(liquid.prandtl, side.vapour.prandtl, x);
  }
  const double re = ReynoldsNumber(side.flow.mass_flux, channel.Dh, liquid.viscosity);
  return SinglePhaseAlpha(channel, re, as_homogeneous ? re : side.flow.re_tp, liquid, side.liquid.flow_index);
}

double liquid_only_alpha(const SideChannel& channel, bool as_homogeneous, const SideNode& side) {
  const LiquidProps& liquid = side.liquid;
  if (!liquid.exists) return 1;
  const auto alpha = [&](const PhaseProps& phase) { return alpha_of_liquid(channel, as_homogeneous, side, phase); };
  // Each part is computed with its own properties and the coefficients are mixed afterwards: 1000
  // and 2000 with a first share of 0.3 give 1700.
  const double mixed = liquid.first_share == 1
                           ? alpha(liquid)
                           : std::lerp(alpha(liquid.parts[1]), alpha(liquid.parts[0]), liquid.first_share);
  return mixed / side.flow.heat_divisor;
}

}  // namespace

double property_index(const SideChannel& channel, const SideNode& side) {
  return std::pow(side.liquid.viscosity / side.vapour.viscosity, channel.regions[0].nFp) * side.vapour.density /
         side.liquid.density;
}

void ComputeFlowState(const SideChannel& channel, const CorrelationParams& params, SideNode& side) {
  SideFlowState& flow = side.flow;
  const double x = side.state.working_quality;
  const bool has_vapour = x > 0;
  const double critical_pressure = side.vapour.critical_pressure_at(side.state.pressure);
  // The lower bound keeps the division in ReducedPressureFunction finite.
  flow.reduced_pressure = std::max(1e-6, side.state.pressure / critical_pressure);
  flow.superheat_threshold = ReducedPressureFunction(flow.reduced_pressure);
  flow.mass_flux = channel.flow / channel.Afi;
  flow.dryout_quality = FroudeFactor(channel, params.dryout_constant, side);

  // The 1 has no effect: without vapour the Martinelli parameter and the multiplier return before
  // they read the index.
  const double index = has_vapour ? property_index(channel, side) : 1;
  flow.martinelli = MartinelliParameter(x, index, channel.regions[0].nFp);
  flow.re_lo = ReynoldsNumber(flow.mass_flux, channel.Dh, side.liquid.viscosity);
  flow.re_vo = ReynoldsNumber(flow.mass_flux, channel.Dh, side.vapour.viscosity);
  // Has to come before HeatEnhancement, which overwrites the convective factor read here, and
  // before the gradients, whose law `re_tp` may choose.
  const double boiling_re = TwoPhaseReynolds(channel, params, side);

  const double range_re = is_model(params.multiplier_model, linear_in_quality) ? flow.re_lo : flow.re_tp;
  flow.gradient_lo = FrictionGradient(channel, side.liquid.density, flow.re_lo, range_re) * flow.friction_factor;
  if (has_vapour)
    flow.gradient_vo = FrictionGradient(channel, side.vapour.density, flow.re_vo, flow.re_vo) * flow.friction_factor;
  TwoPhaseMultiplier(channel, params, index, side);

  HeatEnhancement(channel, params, x, flow);
  flow.suppression =
      SuppressionFactor(whole(params.suppression_model), critical_pressure, flow.convective_factor, boiling_re);
  // The factors are reset to 1 only after this point, because the suppression above still needs
  // the computed convective factor.
  flow.alpha_lo = liquid_only_alpha(channel, is_homogeneous(params), side);
  // The homogeneous coefficient holds the vapour's effect already.
  if (is_homogeneous(params) && side.liquid.exists) flow.enhancement = flow.convective_factor = 1;
  // x * re_vo is the Reynolds number of the vapour's part alone, which here both enters the law
  // and chooses it.
  flow.alpha_v =
      has_vapour ? SinglePhaseAlpha(channel, x * flow.re_vo, x * flow.re_vo, side.vapour, 0) / flow.heat_divisor : 0;
}

}  // namespace hxcore
