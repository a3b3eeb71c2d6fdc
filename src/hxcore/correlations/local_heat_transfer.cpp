#include "hxcore/correlations/local_heat_transfer.h"

#include <optional>

#include "hxcore/correlations/boiling.h"
#include "hxcore/correlations/condensation.h"

namespace hxcore {
namespace {

constexpr int most_rounds = 30;
constexpr double highest_alpha = 100000;  // W/(m² K)

double wall_resistance(const Geometry& wall, double wall_factor, double temperature) {
  const double thickness = wall.th / wall_factor;
  const double coating = wall.Cw2 < 0 ? (thickness * 1140 + 0.532 - 0.00456 * temperature) * 0.0001 : 0;
  return thickness / (wall.Cw1 + std::abs(wall.Cw2) * temperature) + coating;
}

/// The coefficient of one side as a function of its wall temperature and the heat flux.
class Film {
 public:
  Film(const SideChannel& channel, const CorrelationParams& params, SideNode& side)
      : channel_(channel), params_(params), side_(side) {}

  double alpha(double heat_flux) {
    SideFlowState& flow = side_.flow;
    switch (side_.region) {
      case Region::liquid:
        return flow.alpha_lo;
      case Region::subcooled_boiling:
      case Region::two_phase:
      case Region::post_dryout:
        if (!boiling_) boiling_.emplace(params_, side_);
        return boiling_->FlowBoilingAlpha(heat_flux);
      case Region::gas_with_liquid:
        return flow.enhancement * flow.alpha_lo;
      case Region::heated_vapour:
        return flow.alpha_v;
      case Region::condensing:
        return condensing_alpha();
      case Region::cooled_vapour:
        flow.enhancement = flow.alpha_v / flow.alpha_lo;
        return flow.alpha_v;
    }
    return side_.alpha;
  }

 private:
  /// W/m² that condensation gives to a wall `below` K under saturation.
  double latent_flux(double below) {
    if (!condensate_alpha_) condensate_alpha_ = CondensationAlpha(channel_, params_, side_);
    if (side_.vapour.gas_resistance <= 0) return std::max(*condensate_alpha_, side_.flow.alpha_lo) * below;
    // The resistance of a mixture's vapour depends on the flux through it.
    for (int round = 0; round < most_rounds; ++round) {
      const double alpha = std::max(1 / (vapour_resistance_ + 1 / *condensate_alpha_), side_.flow.alpha_lo);
      const double before = damped_flux_;
      damped_flux_ = mean(alpha * below, before);
      vapour_resistance_ = 1 / CondensationCorrection(channel_, side_, damped_flux_);
      if (std::abs(damped_flux_ - before) <= 0.01 * damped_flux_) break;
    }
    return damped_flux_;
  }

  double condensing_alpha() {
    NodeState& state = side_.state;
    SideFlowState& flow = side_.flow;
    flow.enhancement = 1;
    if (state.quality <= 0) {
      side_.region = Region::liquid;
      return flow.alpha_lo;
    }
    state.temperature = state.saturation_temperature;
    const double below = state.saturation_temperature - side_.wall_temperature;
    if (below <= 0) return flow.alpha_lo;
    const double superheat = state.gas_temperature - state.saturation_temperature;
    const double sensible = superheat >= 0.01 ? superheat * flow.alpha_v : 0, latent = latent_flux(below);
    flow.enhancement = sensible / latent;
    return (latent + sensible) / below;
  }

  const SideChannel& channel_;
  const CorrelationParams& params_;
  SideNode& side_;
  std::optional<Boiling> boiling_;
  std::optional<double> condensate_alpha_;
  double vapour_resistance_ = 0, damped_flux_ = 0;
};

/// Whether the wall is so hot that the vapour on it may keep the liquid away.
bool is_covered_by_vapour(const SideNode& side) {
  const bool boils = side.region == Region::subcooled_boiling || side.region == Region::two_phase;
  return boils && side.wall_temperature - side.state.saturation_temperature > side.flow.superheat_threshold;
}

}  // namespace

double FinCorrection(const Fins& fins, double wall_temperature, double alpha) {
  if (fins.area_ratio <= 0) return 1;
  const double conductivity = fins.conductivity + wall_temperature * fins.conductivity_slope;
  const double m = fins.height * std::sqrt(2 * alpha / (conductivity * fins.thickness));
  return 1 / (1 + fins.area_ratio * (m == 0 ? 1 : std::tanh(m) / m));
}

bool LocalHeatTransfer(const ZoneData& zone, const CorrelationParams& params, double fouling, double wall_factor,
                       Node& node) {
  SideNode &hot = node.side[side1], &cold = node.side[side2];
  Film films[] = {{zone.side[side1], params, hot}, {zone.side[side2], params, cold}};
  double wall = 0;
  BySide<double> fin_factor = {1, 1};
  const auto take_coefficients = [&] {
    node.temperature_difference = hot.state.temperature - cold.state.temperature;
    node.overall_coefficient = 1 / (fin_factor[side1] / hot.alpha + fin_factor[side2] / cold.alpha + fouling + wall);
    node.heat_flux = node.overall_coefficient * node.temperature_difference;
  };

  const auto settle = [&] {
    bool settled = false;
    for (int round = 0; round < most_rounds && !settled; ++round) {
      wall = wall_resistance(*zone.geometry, wall_factor, mean(hot.wall_temperature, cold.wall_temperature));
      for (const int s : both_sides)
        fin_factor[s] = FinCorrection(zone.side[s].fins, node.side[s].wall_temperature, node.side[s].alpha);
      take_coefficients();
      settled = true;
      for (const int s : both_sides) {
        SideNode& side = node.side[s];
        side.wall_temperature =
            side.state.temperature + heat_direction(s) * node.heat_flux * fin_factor[s] / side.alpha;
        const double alpha = std::min(films[s].alpha(node.heat_flux), highest_alpha);
        settled = settled && std::abs(alpha - side.alpha) <= 0.001 * side.alpha;
        side.alpha = alpha;
      }
    }
    return settled;
  };

  bool settled = settle();
  // The same wall can often be dry or wet, and the node has inherited which. It is wet wherever it can be: a start with
  // the wall at saturation finds that.
  if (const auto dry = std::ranges::find_if(node.side, is_covered_by_vapour); dry != node.side.end()) {
    dry->alpha = highest_alpha;
    settled = settle();
  }
  const double last_round = node.overall_coefficient;
  take_coefficients();
  // Where a dry wall turns wet the condensing coefficient creeps towards its limit, long after it has ceased to matter.
  return settled || std::abs(node.overall_coefficient - last_round) <= 0.01 * last_round;
}

}  // namespace hxcore
