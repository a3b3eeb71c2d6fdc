/*
 * Finds where the hot side's vapour begins to condense and sets the resistance from there on.
 * DesuperheatSplit works from the dry vapour's resistance at point 0 and leaves the first wet
 * point in profileSplitOther; CondensationZones starts at that point. The split has to come first,
 * because the zones may overwrite the resistance it reads. Each film coefficient joins a shear
 * part and a weight part, from a fit or from a layered film, and two condensates that do not mix
 * are averaged by volume.
 */
#include <cmath>
#include <optional>

#include "hxplate/zones/point_state.h"
#include "hxplate/zones/zone_heat_transfer.h"

namespace hxplate {
namespace {

constexpr int fitted_form = 1;  // of `Item::optionE`

/// The condensate is driven by the vapour's shear and by its own weight; each alone would give a coefficient.
struct FilmParts {
  double shear, weight;
};

FilmParts fitted_parts(const V7Runner& runner, const V7SideData& side, const Phase& liquid, double quality,
                       double vapour_density) {
  const Film all_liquid = HeatTransferCorrelation(runner.plate.geometry, side.channel, liquid, side.flowPerChannel);
  // The factor 0.001 turns mPa s into Pa s, giving m²/s.
  const double kinematic_viscosity = 0.001 * liquid.viscosity / liquid.density;
  // The root raises the all-liquid coefficient for the faster two-phase flow: densities of 1000
  // and 10 at quality 0.5 give sqrt(50.5) = 7.1. At quality 0 it is 1.
  return {std::sqrt((liquid.density - vapour_density) * quality / vapour_density + 1) * all_liquid.alpha,
          liquid.conductivity * std::cbrt(gravity / (kinematic_viscosity * kinematic_viscosity)) *
              CondensationFit(all_liquid.reynolds, liquid.prandtl())};
}

/// The dimensionless temperature difference across a film of this dimensionless thickness, by its three layers.
double film_temperature(double thickness, double prandtl) {
  // The three laws meet at their bounds: 7.5 * prandtl at a thickness of 5, and the same logarithm
  // of 1 + 5 * prandtl at 30.
  if (thickness <= 5) return 1.5 * thickness * prandtl;
  if (thickness <= 30) return 7.5 * (prandtl + std::log(1 + prandtl * (0.2 * thickness - 1)));
  return 7.5 * (prandtl + std::log(1 + 5 * prandtl) + 0.5 * std::log(thickness / 30));
}

FilmParts layer_parts(const V7SideData& side, int point, const Phase& liquid, double quality, double vapour_density) {
  const double prandtl = liquid.prandtl(), viscosity = 0.001 * liquid.viscosity;
  const double quarter_diameter = side.channel.for_prandtl(prandtl).hydraulicDiameter / 4;
  // The liquid's share of the volume at equal speeds. Pure vapour gets a tiny film instead, which
  // avoids a division by zero here and a zero temperature below.
  const double holdup = quality >= 0.9999 ? 1e-6 : 1 / (quality / (1 - quality) * liquid.density / vapour_density + 1);
  // The root of wall shear times density, which is the friction velocity times the density.
  const double shear_flux = std::sqrt(side.frictionGradient[point] * quarter_diameter * liquid.density);
  const double thickness = shear_flux * quarter_diameter * holdup / viscosity;
  const double temperature = film_temperature(thickness, prandtl);
  const double weight = (liquid.density - vapour_density) * gravity * thickness * liquid.density;
  return {liquid.specificHeat * shear_flux * (2.0 / 3) / temperature,
          liquid.conductivity * std::cbrt(weight / (viscosity * viscosity)) * 0.873 * prandtl / temperature};
}

double CondensationCoefficient(const V7Runner& runner, const V7SideData& side, int point, const Phase& liquid,
                               double quality) {
  const double vapour_density = side.stream.profile.vapourDensity[point];
  const auto [shear, weight] = runner.item.optionE == fitted_form
                                   ? fitted_parts(runner, side, liquid, quality, vapour_density)
                                   : layer_parts(side, point, liquid, quality, vapour_density);
  // The larger part dominates: 3000 and 4000 give 5000.
  return std::hypot(shear, weight);
}

/// Two condensates that do not mix share the wall by their volumes. Nothing when there is only one.
std::optional<double> two_condensates(const V7Runner& runner, V7SideData& side, int point, double quality) {
  constexpr double nothing = 1e-10;
  SideFluid& fluid = side.fluid;
  fluid.ShareComponentData();
  std::array<double, 2> mass{};
  // Components stand in the order inert, first group, second group; inert ones are counted with
  // the first group. With one inert and two in the first group, index 3 begins the second.
  for (int i = 0; i < fluid.inertCount + fluid.condensableCount; ++i)
    mass[i >= fluid.inertCount + fluid.groupCount[0]] += fluid.x[point][i] * fluid.components[i].molarMass();
  if (mass[0] < nothing && mass[1] < nothing) return std::nullopt;

  const float temperature = side.stream.profile.temperature[point];
  double volume = 0, weighted_alpha = 0;
  for (int group : {0, 1}) {
    SideFluid& part = *fluid.groupFluids[group];
    fluid.point = part.point = point;
    const double share = (1 - quality) * mass[group] / (mass[0] + mass[1]);
    const Phase liquid{part.density(temperature), part.viscosity(temperature), part.specificHeat(temperature),
                       part.conductivity(temperature)};
    // One share or property close to zero gives up the whole split, and the caller falls back to a
    // single condensate. The check also protects the divisions by density below.
    if (std::min({share * side.flowPerChannel, liquid.density, liquid.viscosity, liquid.specificHeat,
                  liquid.conductivity}) < nothing)
      return std::nullopt;
    volume += share / liquid.density;
    // Each condensate sees the vapour and its own liquid only: at quality 0.6 and masses of 3 to
    // 1, the shares are 0.3 and 0.1 and the qualities 0.67 and 0.86.
    weighted_alpha +=
        share / liquid.density * CondensationCoefficient(runner, side, point, liquid, quality / (quality + share));
  }
  return weighted_alpha / volume;
}

}  // namespace

void DesuperheatSplit(const V7Runner& runner, V7SideData& side) {
  const SideProfile& profile = side.stream.profile;
  int& start = side.stream.profileSplitOther;
  if (quality::is_superheated(profile.vapourFraction[last_point])) {
    // One past the last point, so that CondensationZones has nothing to do.
    start = point_count;
    return;
  }
  const V7SideData& coolant = runner.side[cold];
  // An implausible coolant resistance is replaced by a typical small one, as it would distort the
  // wall temperature.
  const double beyond = coolant.resistance[0] < 1e-7 || coolant.resistance[0] > 1 ? 0.0001 : coolant.resistance[0];
  const double vapour_share = side.resistance[0] / (side.resistance[0] + beyond + runner.wallResistance);

  double dry_heat = 0;  // given off before the wall reaches the dew point
  // The dry heat shifts the coolant temperature, which in turn shifts the dry heat. The loop ends
  // when the start point repeats, or after ten rounds.
  for (int round = 0, before = -1; round < 10; ++round, before = start) {
    double coolant_temperature = coolant.stream.profile.temperature[last_point];
    if (!coolant.two_phase())
      coolant_temperature -=
          dry_heat / (coolant.stream.profile.liquidSpecificHeat[last_point] * coolant.stream.massFlow.value);
    // The vapour temperature at which the wall is just at the dew point: a dew point of 100,
    // coolant at 40 and a vapour share of 0.5 give (100 - 20) / 0.5 = 160.
    const double wet_from = (side.fluid.dewTemperature - coolant_temperature * vapour_share) / (1 - vapour_share);
    start = 0;
    if (wet_from < profile.temperature[0]) {
      dry_heat = (profile.temperature[0] - wet_from) * side.stream.massFlow.value * profile.vapourSpecificHeat[0];
      // Turns the heat share into a point and cuts off the fraction: 20 % of the load gives 2.06,
      // hence point 2. The clamp keeps it within the profile.
      start = std::clamp(dry_heat / runner.duty.heatLoad.value * 10.3, 0.0, double{last_point});
    }
    if (start == before) break;
  }
}

// Points before the start keep the resistance they have.
void CondensationZones(const V7Runner& runner, V7SideData& side) {
  const int start = side.stream.profileSplitOther;
  for (int point = start; point < point_count; ++point) {
    // At the start itself there is no film yet: that point stands for the first part of its zone.
    const double quality = point == start && point < last_point
                               ? (3 * quality_at(side, point) + quality_at(side, point + 1)) / 4
                               : quality_at(side, point);
    const Phase liquid = liquid_at(side, point);
    auto alpha = side.fluid.linkFlag ? two_condensates(runner, side, point, quality) : std::nullopt;
    // Without a usable liquid conductivity no coefficient is made, and the resistance stays as it
    // was.
    if (!alpha && liquid.conductivity >= 1e-20) alpha = CondensationCoefficient(runner, side, point, liquid, quality);
    if (alpha) side.resistance[point] = 1 / *alpha;
  }
}

}  // namespace hxplate
