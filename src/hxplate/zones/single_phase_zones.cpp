/*
 * Finds the film resistance at each point of one side together with the wall temperature that
 * belongs to it, since each depends on the other. A condensing side is treated as vapour,
 * everything else through its liquid properties. The constructor prepares the film coefficient;
 * the wall temperature must be settled next, because friction and regime take it as input. The
 * other side's resistances are read meanwhile, so they must already hold usable values.
 * Resistances are stored by position in the plate, the remaining results by point along the side.
 */
#include <cmath>

#include "hxplate/zones/point_state.h"
#include "hxplate/zones/zone_heat_transfer.h"

namespace hxplate {
namespace {

/// The viscosity, mPa s, that a power-law liquid shows at the channel's shear rate. `consistency` is in Pa s^n.
double apparent_viscosity(const V7SideData& side, const Phase& liquid, double flow_index) {
  const ChannelSet& channel = side.channel;
  const double n = flow_index, consistency = liquid.viscosity;
  const double laminar_factor = channel.friction.factor[channel.friction.first];
  const double shear_per_volume_flow =
      3.6e6 / (std::pow(1e6 * channel.plateArea / laminar_factor, 2.0 / 3) * channel.widthValue * 0.24956572);
  // Flow per channel over density is the volume flow, to which the shear rate is proportional.
  const double shear_rate = shear_per_volume_flow * side.flowPerChannel / liquid.density;
  // With n = 1 both powers are 1 and only the conversion from Pa s to mPa s remains. With n = 0.5,
  // a consistency of 2 and a shear rate of 100 the result is 1000 * 2 * 1.155 * 0.1 = 231 mPa s.
  return 1000 * consistency * std::pow((2 * n + 1) / (3 * n), n) * std::pow(shear_rate, n - 1);
}

/// One point of the side.
class SinglePhasePoint {
 public:
  SinglePhasePoint(const V7Runner& runner, V7SideData& side, int point)
      : runner_(runner), side_(side), point_(point), position_(runner.position(side.index, point)) {
    const bool condensing = side.index == hot && side.two_phase();
    const SideProfile& profile = side.stream.profile;
    phase_ = condensing ? vapour_at(side, point) : liquid_at(side, point);
    temperature_ = condensing ? profile.temperature[point] : profile.liquidTemperature[point];
    // Kept before the power law replaces it: the viscosity at the wall comes from the fluid's own
    // data and must be compared with a value of the same kind.
    table_viscosity_ = phase_.viscosity;

    const Fluid& first = side.fluid.components.front();
    const double flow_index = first.newtonian ? 1 : first.flowIndex(temperature_);
    if (!first.newtonian) phase_.viscosity = apparent_viscosity(side, phase_, flow_index);
    film_ = HeatTransferCorrelation(runner.plate.geometry, side.channel, phase_, side.flowPerChannel);

    // A shear-thinning liquid has a steeper laminar profile at the wall.
    const PowerLaw& law = side.channel.for_prandtl(phase_.prandtl()).heat;
    // For n = 0.5 the factor is cbrt(2 / 1.5) = 1.10. The lower clamp keeps a shear-thickening
    // liquid, n above 1, from losing heat transfer.
    if (!first.newtonian && law.exponent[law.first] < 0.334f)
      film_.alpha *= std::clamp(std::cbrt((2 * flow_index + 1) / (3 * flow_index)), 1.0, 2.0);
  }

  /// The resistance depends on the wall's temperature and that on the resistance. Answers the wall's temperature.
  double settle_wall() {
    // Fixed-point iteration, starting without wall correction. At 80 degrees against 20, with
    // resistance 1 here and 3 beyond, the wall is at 80 - 1/4 * 60 = 65. On the cold side the
    // difference is negative, so the same formula puts the wall above the stream.
    const V7SideData& other = runner_.side[other_side(side_.index)];
    const double beyond = other.resistance[position_] + runner_.wallResistance;
    const double difference = temperature_ - temperature_at(runner_, other.index, position_);
    double resistance = 1 / film_.alpha, wall = temperature_;
    for (int step = 0; step < 20; ++step) {
      const double before = resistance;
      wall = temperature_ - resistance / (resistance + beyond) * difference;
      resistance = wall_correction(wall) / film_.alpha;
      // Settled once a step changes the resistance by less than 0.1 % of the total; otherwise the
      // twentieth value stands.
      if (std::abs(resistance - before) < 0.001 * (resistance + beyond)) break;
    }
    side_.resistance[position_] = resistance;
    return wall;
  }

  // The meaning depends on the stream: not given for two phases, a mere correction factor for a
  // gas, a complete friction value for a liquid.
  float friction_value(double wall) const {
    if (side_.two_phase()) return not_given;
    if (side_.fluid.flowType != FlowType::liquid) return 1 / wall_correction(wall);
    return channel_friction(side_.channel, side_.flowPerChannel, phase_.density, phase_.viscosity) *
           std::pow(viscosity_ratio(wall), friction_wall_exponent(side_.channel, film_.reynolds));
  }

  float liquid_reynolds() const {
    // A subcooled point has a negative fraction and counts as all liquid. From 0.99 on the full
    // Reynolds number is kept, so it does not fall to zero at dryout.
    const double fraction = std::max(side_.stream.profile.vapourFraction[point_], 0.0f);
    return side_.two_phase() && fraction < 0.99 ? film_.reynolds * (1 - fraction) : film_.reynolds;
  }

  /// Of a boiling side: the regime and its value.
  std::pair<Regime, float> regime(double wall) const {
    if (point_ < side_.stream.profileSplitOther) {
      const double bubble = side_.fluid.bubbleTemperature;
      if (!given(bubble) || bubble >= wall || wall <= temperature_) return {Regime::liquid, 0};
      // The share of the wall's superheat in its whole lead over the liquid: wall 12, bubble point
      // 10 and liquid 7 give 2/5 = 0.4. The test above keeps the divisor positive.
      return {Regime::subcooled_boiling, (wall - bubble) / (wall - temperature_)};
    }
    const Phase vapour = vapour_at(side_, point_);
    const double buoyancy = gravity * side_.channel.hydraulicDiameter * (phase_.density - vapour.density);
    const double dryout_quality = 1 / (1 + 0.01 * std::pow(mass_velocity(side_), 2) / (buoyancy * vapour.density));
    if (dryout_quality > quality_at(side_, point_)) return {Regime::boiling, 1};
    // In mist the value is a resistance, that of the vapour flowing alone, and no longer a share.
    return {Regime::mist,
            1 / HeatTransferCorrelation(runner_.plate.geometry, side_.channel, vapour, side_.flowPerChannel).alpha};
  }

 private:
  double viscosity_ratio(double wall) const {
    const float at_wall = side_.fluid.viscosity(wall, side_.stream.profile.pressure[point_]);
    return at_wall > 0 ? at_wall / table_viscosity_ : 1;
  }

  /// Factor on the resistance.
  double wall_correction(double wall) const {
    if (side_.fluid.flowType == FlowType::liquid || (side_.index == cold && side_.two_phase()))
      return std::pow(viscosity_ratio(wall), film_.wall_exponent);
    // A heated gas resists more, with the root of the absolute temperature ratio: gas at 27 and
    // wall at 127 degrees give about 1.15.
    return side_.index == hot ? 1 : std::sqrt((wall + zero_celsius) / (temperature_ + zero_celsius));
  }

  const V7Runner& runner_;
  V7SideData& side_;
  int point_, position_;
  Phase phase_;
  double temperature_, table_viscosity_;
  Film film_;
};

}  // namespace

void SinglePhaseZones(const V7Runner& runner, V7SideData& side) {
  // Stays at this value when no wall reaches the dew point, which later code reads as a dry side.
  int first_wet_point = point_count;
  for (int point = 0; point < point_count; ++point) {
    SinglePhasePoint here(runner, side, point);
    side.fluid.point = point;
    const double wall = here.settle_wall();
    side.frictionValue[point] = here.friction_value(wall);
    if (side.fluid.dewTemperature >= wall) first_wet_point = std::min(first_wet_point, point);
    if (side.index == hot) continue;
    side.liquidReynolds[point] = here.liquid_reynolds();
    if (side.two_phase()) std::tie(side.regime[point], side.regimeValue[point]) = here.regime(wall);
  }
  if (side.index == hot && side.two_phase() && !quality::is_superheated(side.stream.profile.vapourFraction[last_point]))
    side.stream.profileSplitOther = first_wet_point;
}

}  // namespace hxplate
