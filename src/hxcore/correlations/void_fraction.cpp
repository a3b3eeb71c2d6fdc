/*
 * Finds the share of the cross-section that vapour fills and the pressure gradients that follow
 * from it. VoidFraction gets a slip from the chosen model, keeps it at 1 or above and converts it
 * with the ratio of the volume flows. The models read mass flux, `re_lo` and `phi_l2` from
 * `side.flow` as they stand at the call. ElementPressureChange needs the gradients and multiplier
 * there, and the void fraction of the side's node, to be set already.
 */
#include "hxcore/correlations/void_fraction.h"

#include <span>

#include "hxcore/correlations/slip_table.h"
#include "hxcore/correlations/two_phase.h"

namespace hxcore {
namespace {

/// With any other value both phases have the same speed.
enum SlipModel { tabulated = 1, premoli = 2, from_multiplier = 3, void_is_quality = 4, fauske = 5 };

/// A place on an axis. Beyond the axis the share lies outside 0 to 1.
struct Place {
  std::size_t interval;
  double share;
};

Place place_on(std::span<const double> axis, double value) {
  // Stops at the last interval, so that the point after it exists. On the axis 0, 1, 3 the value 2
  // gives interval 1 and share 0.5, and 5 gives interval 1 and share 2, which extrapolates.
  std::size_t i = 0;
  while (i + 2 < axis.size() && axis[i + 1] <= value) ++i;
  return {i, (value - axis[i]) / (axis[i + 1] - axis[i])};
}

double between(Place place, auto value_at) {
  const double low = value_at(place.interval);
  return low + place.share * (value_at(place.interval + 1) - low);
}

double premoli_slip(const SideChannel& channel, const SideNode& side, double y) {
  if (side.vapour.surface_tension <= 0) return 1;
  const double density_ratio = side.liquid.density / side.vapour.density, re = side.flow.re_lo;
  const double weber = square(side.flow.mass_flux) * channel.Dh / (side.liquid.density * side.vapour.surface_tension);
  const double e1 = 1.578 * std::pow(re, -0.19) * std::pow(density_ratio, 0.22);
  const double e2 = 0.0273 * weber * std::pow(re, -0.51) * std::pow(density_ratio, -0.08);
  // A large `y` turns the term negative: y = 10 and e2 = 0.5 give 1.67 - 5. The bound then leaves
  // a slip of 1 instead of the root of a negative number.
  return 1 + e1 * std::sqrt(std::max(0.0, y / (1 + y * e2) - y * e2));
}

double SlipRatio(int model, const SideChannel& channel, const SideNode& side, double volume_ratio) {
  switch (model) {
    case tabulated:
      return TabulatedSlip(std::log(side.flow.mass_flux), std::log(volume_ratio),
                           std::log(property_index(channel, side)));
    case premoli:
      return premoli_slip(channel, side, volume_ratio);
    case from_multiplier: {
      // Works back from friction to slip: a multiplier of 4 means a void fraction of 0.5, which
      // VoidFraction recovers unless its lower bound on the slip steps in. At a multiplier of 1 or
      // less the fixed 100 avoids dividing by zero.
      const double void_fraction = 1 - 1 / std::sqrt(side.flow.phi_l2);
      return void_fraction <= 0 ? 100 : (1 / void_fraction - 1) * volume_ratio;
    }
    case void_is_quality:
      // Makes the void fraction come out as the quality, as long as the slip is not below 1.
      return (1 / side.state.quality - 1) * volume_ratio;
    case fauske:
      return std::sqrt(side.liquid.density / side.vapour.density);
  }
  return 1;
}

/// The flow's momentum over the square of its mass flux, m³/kg.
double momentum_volume(const SideNode& side, ElementEnd end) {
  // The ends are taken as one phase, since a term of the sum below would divide by zero.
  if (end.void_fraction >= 1) return 1 / side.vapour.density;
  if (end.void_fraction <= 0) return 1 / side.liquid.density;
  return square(1 - end.quality) / ((1 - end.void_fraction) * side.liquid.density) +
         square(end.quality) / (end.void_fraction * side.vapour.density);
}

}  // namespace

double TabulatedSlip(double ln_mass_flux, double ln_volume_ratio, double ln_property_index) {
  if (ln_property_index > 0) return 1;
  const Place block = place_on(slip_ln_property_index, ln_property_index);
  const Place row = place_on(slip_ln_volume_ratio, ln_volume_ratio), column = place_on(slip_ln_mass_flux, ln_mass_flux);
  // Interpolates along the mass flux first, then the volume ratio, then the property index.
  // Extrapolation can lead below 0, hence the bound on the logarithm, which keeps the slip at 1 or
  // more.
  const double logarithm = between(block, [&](auto b) {
    return between(row, [&](auto r) { return between(column, [&](auto c) { return ln_slip[b][r][c]; }); });
  });
  return std::exp(std::max(logarithm, 0.0));
}

double VoidFraction(const SideChannel& channel, const CorrelationParams& params, SideNode& side) {
  const double x = side.state.quality;
  if (!is_wet(x)) return x;
  // x = 0.1 and a density ratio of 90 give 10. The void fraction is then 0.909 at slip 1 and 0.833
  // at slip 2.
  const double volume_ratio = x * side.liquid.density / ((1 - x) * side.vapour.density);
  side.flow.slip = std::max(1.0, SlipRatio(std::abs(whole(params.slip_model)), channel, side, volume_ratio));
  return 1 / (side.flow.slip / volume_ratio + 1);
}

PressureGradient ElementPressureChange(const SideChannel& channel, const SideNode& side, ElementEnd start,
                                       double length) {
  const SideFlowState& flow = side.flow;
  // The quality at the start decides for the whole element, even if its end lies in another
  // region.
  if (start.quality <= 0) return {flow.gradient_lo, channel.gravity * side.liquid.density, 0};
  if (start.quality >= 1) return {flow.gradient_vo, channel.gravity * side.vapour.density, 0};
  const ElementEnd end{side.state.quality, side.void_fraction};
  const double density =
      std::lerp(side.liquid.density, side.vapour.density, mean(start.void_fraction, end.void_fraction));
  // Taken from start to node in the direction of the march. The factor `along` below refers it to
  // the direction of flow, like the other gradients.
  const double momentum_gain = square(flow.mass_flux) * (momentum_volume(side, end) - momentum_volume(side, start));
  return {flow.phi_lo2 * flow.gradient_lo, channel.gravity * density,
          length > 0 ? momentum_gain * channel.along / length : 0};
}

}  // namespace hxcore
