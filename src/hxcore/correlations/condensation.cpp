/*
 * Combines two views of a condensing film, one driven by the vapour's shear and one by gravity,
 * into one coefficient. CondensationAlpha does so for the liquid, or for each of its two parts,
 * taking either part from a correlation, from a temperature profile across the film or straight
 * from the parameters. CondensationCorrection gives the separate coefficient of a mixture's
 * vapour. It depends on the heat flux, so its caller repeats it until the flux settles and adds
 * the two as resistances in series.
 */
#include "hxcore/correlations/condensation.h"

namespace hxcore {
namespace {

/// Of the shear part and of the film part. Any other value is the coefficient itself.
enum CondensationModel { correlation = 1, temperature_profile = 2 };

// Nu* = factor * Re^exponent of a falling film: a row for each Prandtl number, a column for each Reynolds range.
constexpr double film_prandtl[] = {10, 5, 2, 1, 0.5, 0.1};
// Four bounds separate five columns; a Reynolds number equal to a bound belongs to the column
// after it.
constexpr double film_reynolds_below[] = {200, 500, 1000, 3000};
// clang-format off
constexpr double film_exponent[6][5] = {
    {  0.1806,   0.1008,   0.1605,   0.1935,   0.2564},
    {  0.0397,   0.0995,   0.1909,   0.1987,   0.2310},
    { -0.1457,   0.1926,   0.0729,   0.1189,   0.2041},
    { -0.2814,  -0.0875,   0.0552,   0.0924,   0.1984},
    { -0.2435,  -0.2996,  -0.2388,   0.1514,   0.1761},
    { -0.4570,  -1.1844,  -0.4930,   0.0504,   0.1406},
};
constexpr double film_factor[6][5] = {
    {  0.1817,   0.1254,   0.0998,   0.0630,   0.0614},
    {  0.2188,   0.1508,   0.0802,   0.0754,   0.0560},
    {  0.5194,   0.0634,   0.1451,   0.1004,   0.0458},
    {  0.9770,   0.2928,   0.1093,   0.0811,   0.0306},
    {  0.7268,   1.0295,   0.6767,   0.0297,   0.0237},
    {  2.1391, 196.6239,   1.6570,   0.0214,   0.0093},
};
// clang-format on

double ShearCondensationMultiplier(const SideNode& side, double liquid_density, double exponent) {
  // The liquid's density over that of the mixed flow, to a power whose sign is dropped. At quality
  // 0.5 and a density ratio of 21 the base is 11; at quality 0 the result is 1.
  return std::pow(1 + side.state.quality * (liquid_density / side.vapour.density - 1), std::abs(exponent));
}

struct FilmCoefficients {
  double film = 0, shear = 0;
};

/// Both parts from the universal temperature profile across the film.
FilmCoefficients FilmModel(const SideChannel& channel, const SideNode& side) {
  const LiquidProps& liquid = side.liquid;
  const double wall_shear = channel.Dh * side.gradient.friction / 4, pr = liquid.prandtl;
  // Without shear y and t would both be 0 and the quotients below undefined, so both parts come
  // back as 0.
  if (wall_shear <= 0) return {};
  // The liquid's share of the cross-section, spread over the wetted wall: Dh 0.004 m and a void
  // fraction of 0.9 give 0.0001 m. The floor keeps t above 0.
  const double thickness = std::max((1 - side.flow.void_fraction) * channel.Dh / 4, 1e-6);
  const double shear_flux = std::sqrt(wall_shear * liquid.density), y = shear_flux * thickness / liquid.viscosity;
  // The three layers join without a step: at y = 5 the logarithm in the second is 0, and at y = 30
  // the last term of the third is.
  const double t = y <= 5    ? y * pr
                   : y <= 30 ? 5 * (pr + std::log(1 + pr * (0.2 * y - 1)))
                             : 5 * (pr + std::log(1 + 5 * pr) + 0.5 * std::log(y / 30));
  const double viscous_length =
      std::pow(square(liquid.viscosity) / (liquid.density * (liquid.density - side.vapour.density) * gravity), 0.333);
  return {std::pow(y, 0.333) * 0.873 * pr / t * liquid.conductivity / viscous_length,
          shear_flux * liquid.heat_capacity / t};
}

// `liquid` may be one part of the side's liquid. Its own properties count in the film correlation,
// while alpha_lo and the temperature profile stay those of the whole liquid.
double alpha_of_liquid(const SideChannel& channel, const CorrelationParams& params, const SideNode& side,
                       const PhaseProps& liquid) {
  const int shear_model = whole(params.shear_model), film_model = whole(params.film_model);
  // Both start as the model number itself, which stands as the coefficient unless one of the
  // models below replaces it.
  double shear = shear_model, film = film_model;
  if (shear_model == correlation)
    shear = side.flow.alpha_lo * ShearCondensationMultiplier(side, liquid.density, params.shear_exponent);
  if (shear_model == temperature_profile) shear = FilmModel(channel, side).shear;
  if (film_model == correlation) {
    // The film is what has condensed, also while the vapour above it is still superheated.
    const double re = std::max((1 - side.state.quality) * side.flow.re_lo, 1e-6);
    film = FilmCondensationNusselt(liquid, re * side.liquid.viscosity / liquid.viscosity);
  }
  if (film_model == temperature_profile) film = FilmModel(channel, side).film;
  const double n = params.condensation_exponent;
  // With a weight of 1 and n = 2, a shear part of 600 and a film part of 800 give 1000.
  return std::pow(std::pow(params.shear_weight * shear, n) + std::pow(film, n), 1 / n);
}

}  // namespace

double FilmCondensationNusselt(const PhaseProps& liquid, double re) {
  // Outside the table the nearest row holds: a Prandtl number of 15 counts as 10.
  const double prandtl = std::clamp(liquid.prandtl, 0.1, 10.0);
  // Pr 3 and Re 400 lead to the rows for 5 and 2 and to the second column. `upper` stops one short
  // of the last row, so that `lower` exists.
  std::size_t upper = 0, column = 0;
  while (upper + 2 < std::size(film_prandtl) && film_prandtl[upper + 1] >= prandtl) ++upper;
  while (column < std::size(film_reynolds_below) && film_reynolds_below[column] <= re) ++column;
  const std::size_t lower = upper + 1;
  const auto nusselt = [&](std::size_t row) {
    // Some exponents are negative, so `re` must be above 0; alpha_of_liquid keeps it at 1e-6 or
    // more.
    return film_factor[row][column] * std::pow(re, film_exponent[row][column]);
  };
  // Linear in the logarithm of the Prandtl number: Pr 3 between 2 and 5 gives the upper row a
  // share of 0.44.
  const double share = std::log(prandtl / film_prandtl[lower]) / std::log(film_prandtl[upper] / film_prandtl[lower]);
  return std::lerp(nusselt(lower), nusselt(upper), share) * liquid.conductivity *
         std::pow(gravity * square(liquid.density / liquid.viscosity), 0.333);
}

double CondensationAlpha(const SideChannel& channel, const CorrelationParams& params, const SideNode& side) {
  const LiquidProps& liquid = side.liquid;
  if (liquid.first_share == 1) return alpha_of_liquid(channel, params, side, liquid);
  const auto alpha = [&](PhaseProps part) {
    // The part is a copy, so its Prandtl number can be restated with the viscosity of the whole
    // liquid without touching the side.
    part.prandtl = part.heat_capacity * liquid.viscosity / part.conductivity;
    return alpha_of_liquid(channel, params, side, part);
  };
  return std::lerp(alpha(liquid.parts[1]), alpha(liquid.parts[0]), liquid.first_share);
}

// Quality, mass flux and gas resistance must not be 0, since the code divides by them.
double CondensationCorrection(const SideChannel& channel, const SideNode& side, double heat_flux) {
  const VapourProps& vapour = side.vapour;
  const double x = side.state.quality, alpha_v = side.flow.alpha_v;
  // The floor turns a zero or negative flux into a tiny suction, which keeps the next line from
  // computing 0 / 0. A suction of 1 gives 0.582 there.
  const double suction = std::clamp(heat_flux / vapour.latent_heat * vapour.heat_capacity / alpha_v, 1e-8, 30.0);
  const double ackermann = std::clamp(suction / std::expm1(suction), 1e-8, 1.0);
  // 0 while the vapour's shear rules the flow, 1 where gravity does.
  const double weight = vapour.density * (side.liquid.density - vapour.density) * (1 - x) * channel.Dh * gravity /
                        (x * side.flow.mass_flux);
  // A root of 1.2 gives 0, 1.4 gives 0.5 and 1.6 gives 1. A negative weight counts as 0 before the
  // root is taken.
  const double stratified = std::clamp((std::sqrt(std::max(weight, 0.0)) - 1.2) / 0.4, 0.0, 1.0);
  const double factor = std::lerp(1.25, 0.9, stratified), exponent = std::lerp(1.0, 0.9, stratified);
  return alpha_v * ackermann * (1 + factor * std::pow(vapour.heat_ratio, exponent) / vapour.gas_resistance);
}

}  // namespace hxcore
