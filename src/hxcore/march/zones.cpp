/*
 * Turns the cards' plate geometries and the two sides' duties into the zones that the march walks,
 * and works out what the outer channels take off the heat flux. SetupZone sizes the pack and has
 * side_channel ready the laws of each geometry for each side, with the flow of one channel taken
 * from the duty. ChannelCountCorrection stands apart and picks its formula by which side changes
 * phase. Both only read the duties, so flows and heat capacities must be set before.
 */
#include "hxcore/march/zones.h"

#include <numbers>

namespace hxcore {
namespace {

constexpr double least_reynolds = 0.1;

/// A range without a law goes on with the law above it. True when a negative constant marks true Fanning factors.
bool complete_regions(RegionTable& regions) {
  bool holds_fanning_factors = false;
  const SinglePhaseRegion* above = nullptr;
  for (SinglePhaseRegion& r : regions) {
    // `above` is the entry before this one. A law taken over starts at 0, which the lower limit
    // below lifts to 0.1; an empty first entry has nothing to take over and stays empty.
    if (above && r.CFp == 0) r = {0, above->CFp, above->nFp, r.ReNu, r.CNu, r.nNu};
    if (above && r.CNu == 0) r = {r.ReFp, r.CFp, r.nFp, 0, above->CNu, above->nNu};
    holds_fanning_factors = holds_fanning_factors || r.CFp < 0;
    // The sign is only a mark, so it is read before it is dropped, and the next range copies a
    // positive constant.
    r.CFp = std::abs(r.CFp);
    r.ReFp = std::max(r.ReFp, least_reynolds);
    r.ReNu = std::max(r.ReNu, least_reynolds);
    above = &r;
  }
  return holds_fanning_factors;
}

/// Cards hold some constants either way up.
WallViscosity BuildWallViscosity(WallViscosity wall) {
  // An exponential c3 of 0.05 becomes 20 and a power of 7 becomes 0.143; zero and negative values
  // stay as they are.
  double& c3 = wall.heat.c3;
  if (c3 > 0 && wall.heat.model == WallExponent::exponential) c3 = std::max(c3, 1 / c3);
  if (c3 > 0 && wall.heat.model == WallExponent::power) c3 = std::min(c3, 1 / c3);
  return wall;
}

PrandtlFactor BuildPrandtlFactor(PrandtlFactor factor) {
  if (factor.A > 2) factor.A = 1 / factor.A;
  return factor;
}

SideChannel side_channel(const LocalChannel& local, const SideCard& card, const SideDuty& duty, double card_length) {
  SideChannel channel{local,
                      square(local.Afi) * local.Dh / 2 / card_length * 1e6,
                      BuildPrandtlFactor(card.prandtl),
                      BuildWallViscosity(card.wall),
                      duty.table,
                      duty.channels,
                      duty.flow / duty.channels,
                      card.g,
                      duty.along};
  // One marked law is enough to set the multiplier to 1 for all ranges of this side.
  if (complete_regions(channel.regions)) channel.friction_multiplier = 1;
  return channel;
}

double correction_without_phase_change(double transfer_units, double channels) {
  using std::numbers::sqrt2;
  if (channels > 10) return 1 - 0.42335 * transfer_units / (channels + 0.86989);
  const double n = channels;
  // The polynomial is 1.000 for 2 channels and 0.255 for 10, so more channels bring the result
  // nearer to 1. As e falls towards 0 the result tends to 0.6667 * 1.5, a hair above 1, which the
  // caller's clamp takes off.
  const double e = transfer_units * (1.695 + n * (-0.453 + n * (0.0602 + n * (-0.00393 + n * 0.0001))));
  const double tanh = std::tanh(sqrt2 * e), sech = 1 / std::cosh(sqrt2 * e);
  return 0.6667 * (1 + (tanh + sqrt2 * (1 - sech)) / (e * (2 * sqrt2 + 3 * tanh)));
}

double correction_with_phase_change(const SideDuty& refrigerant, const SideDuty& other, double most, double least) {
  const DutyEnd& dry_end = refrigerant.process == Process::evaporation ? refrigerant.out : refrigerant.in;
  const double entering = other.in.temperature - dry_end.saturation_temperature;
  const double leaving = other.out.temperature - dry_end.saturation_temperature;
  // Goes on only when the other side draws nearer to saturation, which makes the ratio below
  // greater than 1 and keeps a zero `entering` out of the division.
  if (entering * (entering - leaving) <= 0) return 1;
  // The formula knows no superheat, which lets a coolant come up to saturation and pass it. Without a bound it would
  // fall steeply there and jump back to 1, and a large condenser would have two answers.
  constexpr double closest_approach = 0.05;
  // With differences of 10 K entering and 5 K leaving, the ratio is 2; 10 and 9 channels then give
  // 0.981. Equal counts are treated as one fewer on one side.
  const double ratio = 1 / std::max(leaving / entering, closest_approach), fewer = least == most ? most - 1 : least;
  return std::log(ratio) * most / (fewer + most - 1) /
         std::log(std::sqrt(ratio * (1 - 2 / most) + square(ratio / most)) + ratio / most);
}

}  // namespace

Zones SetupZone(const Cards& cards, const BySide<SideDuty>& duties) {
  const GlobalCard& global = cards.global;
  const double scale = cards.plate.scale == 0 ? 1 : cards.plate.scale;
  // Channels are those of all modules, and each module has one plate fewer than channels: 20 + 22
  // channels in 2 modules make 40 plates.
  const int plates = duties[side1].channels + duties[side2].channels - global.Modules;
  double card_area = 0, card_length = 0;
  for (const Geometry& geometry : cards.plate.geometries) {
    card_area += geometry.A;
    card_length += geometry.L;
  }
  Zones zones{{}, cards.plate.zones, scale * card_area, plates * scale * card_area, scale * card_length};
  // The list points into the cards' geometries, so the cards must outlive it. Areas and lengths
  // are scaled here, while side_channel gets the unscaled length.
  for (const Geometry& g : cards.plate.geometries) {
    const auto channel = [&](int s) { return side_channel(g.channel[s], global.side[s], duties[s], card_length); };
    zones.list.push_back(
        {&g, scale * g.A, plates * scale * g.A / g.zones, scale * g.L / g.zones, {channel(side1), channel(side2)}});
  }
  return zones;
}

double ChannelCountCorrection(const BySide<SideDuty>& duties, int modules, double conductance) {
  const SideDuty &first = duties[side1], &second = duties[side2];
  const double n1 = first.channels / modules, n2 = second.channels / modules;
  if (n1 + n2 <= 3 || (first.changes_phase() && second.changes_phase())) return 1;
  // Flow and heat capacity of a single channel, to match the conductance of a single plate.
  const auto capacity_rate = [](const SideDuty& d) { return d.flow / d.channels * d.liquid_heat_capacity; };
  const double most = std::max(n1, n2), least = std::min(n1, n2);
  const double correction = first.changes_phase() ? correction_with_phase_change(first, second, most, least)
                            : second.changes_phase()
                                ? correction_with_phase_change(second, first, most, least)
                                : correction_without_phase_change(
                                      conductance / std::sqrt(capacity_rate(first) * capacity_rate(second)), most);
  return std::clamp(correction, 0.0, 1.0);
}

}  // namespace hxcore
