/*
 * Evaluates the single-phase heat transfer and friction laws of a channel, along with a few means
 * and fits for two-phase zones. The laws share one bounded Reynolds number, formed from flow,
 * viscosity and the channel's widthValue, so a vanishing flow still gives a defined power.
 */
#include "hxplate/zones/correlations.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/arithmetic.h"

namespace hxplate {
namespace {

using base::polynomial;

double bounded_reynolds(double reynolds) {
  return std::clamp(reynolds, 1e-15, 1e10);
}

double prandtl_term(Geometry geometry, const PrandtlTerm& term, double reynolds, double prandtl) {
  // The exponent rises from 0.33 to 0.4 between Reynolds numbers of about 25 and 250, and is
  // constant outside.
  if (geometry == Geometry::wide_gap || geometry == Geometry::block)
    return std::pow(prandtl, std::clamp(0.0003111 * reynolds + 0.3222, 0.33, 0.4));
  return (term.A + 1) * std::pow(prandtl, term.t * std::exp(term.o / (prandtl + term.m))) - term.A;
}

}  // namespace

Film HeatTransferCorrelation(Geometry geometry, const ChannelData& channel, const Phase& phase, double flow) {
  const double prandtl = std::clamp(phase.prandtl(), 1e-15, 1e20);
  const ChannelSet& set = channel.for_prandtl(prandtl);
  const double reynolds = bounded_reynolds(set.widthValue * flow / phase.viscosity);
  const double nusselt = prandtl_term(geometry, set.prandtl, reynolds, prandtl) * set.heat(reynolds);
  const auto [a, b, c] = set.heatWall;
  // The sign of b selects the form of the wall exponent: a power law from 0 upward, an exponential
  // one below.
  return {reynolds, nusselt * phase.conductivity / set.hydraulicDiameter,
          b >= 0 ? a / std::pow(b + reynolds, c) : a * std::exp(b / (reynolds + c))};
}

double channel_friction(const ChannelSet& channel, double flow, double density, double viscosity) {
  return channel.friction(bounded_reynolds(channel.widthValue * flow / viscosity)) * flow * flow / density;
}

double friction_wall_exponent(const ChannelSet& channel, double reynolds) {
  const auto [a, b, c] = channel.frictionWall;
  return a / std::pow(bounded_reynolds(reynolds) + b, c);
}

double WeightedMean11(std::span<const float> values) {
  const double inner = std::accumulate(values.begin() + 1, values.end() - 1, 0.0);
  // End points weigh 1 and inner ones 3, so eleven values are divided by 29. At least two values
  // are needed.
  return (values.front() + 3 * inner + values.back()) / (3 * (values.size() - 2) + 2);
}

double MomentumVolume(double quality, double holdup, double liquid_density, double vapour_density) {
  // Near either end one phase is taken alone, as its partner's term would divide by almost zero.
  // Between them, quality and holdup 0.5 with densities 1000 and 10 give 0.0005 + 0.05 = 0.0505.
  if (quality < 1e-6 || holdup > 0.9999) return 1 / liquid_density;
  if (quality > 0.9999 || holdup < 0.0001) return 1 / vapour_density;
  return quality * quality / (vapour_density * (1 - holdup)) +
         (1 - quality) * (1 - quality) / (liquid_density * holdup);
}

double CondensationFit(double reynolds, double prandtl) {
  // A row is the coefficient of one power of the scaled Reynolds number, as a cubic in log Pr.
  constexpr double fit[5][4] = {
      {6.108825, 2.196745, -0.4368295, 0.02480957},  {-0.2296543, 2.46816, -1.17549, 0.07850181},
      {1.116441, -1.460123, 1.267579, -0.2195736},   {-0.0667218, -1.170308, 0.7509066, 0.1543893},
      {0.01487567, 0.9617571, -1.068194, 0.2524407},
  };
  const double log_prandtl = std::log10(std::clamp(prandtl, 0.05, 20.0));
  double coefficients[5];
  std::ranges::transform(fit, coefficients, [&](const auto& row) { return polynomial(row, log_prandtl); });
  // Maps Reynolds numbers from 100 to 100000 onto -1 to 1, by their logarithm. Values outside are
  // not cut off here.
  const double scaled_reynolds = ((std::log10(reynolds) - 2) * 5.0266666 * 2 - 15.08) * 0.066313;
  // The clamp holds the result between 0.01 and about 1.48, however far the polynomial strays.
  return std::pow(10, std::clamp(0.2016129 * polynomial(coefficients, scaled_reynolds) - 2, -2.0, 0.17));
}

}  // namespace hxplate
