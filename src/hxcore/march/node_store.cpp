/*
 * Turns finished nodes into output: a column of the profile, a mean over the plate, or a line of
 * the trace. StoreProfile writes each value as a float at the node's number, and NodeAverages
 * later reads such rows with the same numbering from 1. The trace takes its values straight from
 * the node and does not need the profile.
 */
#include "hxcore/march/node_store.h"

#include "hxcore/correlations/single_phase.h"

namespace hxcore {
namespace {

void store_side(int number, int s, const SideChannel& channel, const SideNode& side, Profile::Block& rows) {
  const auto put = [&](int row, double value) { rows[row][number] = float(value); };
  const NodeState& state = side.state;
  // A fluid without saturation gets its plain temperature in the saturation and gas rows, so that
  // these hold a usable number at every stored node.
  const bool saturates = has_saturation(state.saturation_temperature);
  put(row::temperature, state.temperature);
  put(row::saturation_temperature, saturates ? state.saturation_temperature : state.temperature);
  put(row::gas_temperature, saturates ? state.gas_temperature : state.temperature);
  put(row::liquid_temperature, state.liquid_temperature);
  put(row::wall_temperature, side.wall_temperature);
  put(row::pressure, state.pressure);
  put(row::working_quality, state.working_quality);
  put(row::quality, state.quality);
  put(row::flow_region, int(side.region));
  put(row::film_coefficient, side.alpha);

  put(row::pressure_gradient, side.gradient.total());
  put(row::friction_gradient, side.gradient.friction);
  put(row::gravity_gradient, side.gradient.gravity);
  put(row::acceleration_gradient, side.gradient.acceleration);
  // A force balance: the friction gradient over the cross-section is borne by the perimeter. A
  // side without a perimeter gets 0 instead of a division by zero.
  put(row::wall_shear, channel.perimeter > 0 ? channel.Afi * side.gradient.friction / channel.perimeter : 0);

  const SideFlowState& flow = side.flow;
  put(row::reynolds, flow.re_tp);
  put(row::void_fraction, flow.void_fraction);
  put(row::martinelli, flow.martinelli);
  put(row::phi_lo2, flow.phi_lo2);
  put(row::enhancement, flow.enhancement);
  put(row::suppression, flow.suppression);
  put(row::dryout_quality, flow.dryout_quality);
  // Stored as a deviation in percent, so a divisor of 1.05 becomes 5 and no correction becomes 0.
  put(row::heat_wall_correction, (flow.heat_divisor - 1) * 100);
  put(row::friction_wall_correction, (flow.friction_factor - 1) * 100);
  // Side index 0 starts at 11 and index 1 at 21. A range of 2 is then stored as 13 or 23, which
  // tells the side as well as the range.
  const int first_law = 10 * (s + 1) + 1;
  put(row::friction_law, first_law + friction_range(channel.regions, flow.re_tp));
  put(row::nusselt_law, first_law + nusselt_range(channel.regions, flow.re_tp));

  put(row::vapour_conductivity, side.vapour.conductivity);
  put(row::vapour_heat_capacity, side.vapour.heat_capacity);
  put(row::vapour_viscosity, side.vapour.viscosity);
  put(row::vapour_density, side.vapour.density);
  put(row::surface_tension, side.vapour.surface_tension);
  put(row::latent_heat, side.vapour.latent_heat);
  put(row::liquid_conductivity, side.liquid.conductivity);
  put(row::liquid_heat_capacity, side.liquid.heat_capacity);
  put(row::liquid_viscosity, side.liquid.viscosity);
  put(row::liquid_density, side.liquid.density);
  put(row::liquid_prandtl, side.liquid.prandtl);
}

}  // namespace

void StoreProfile(int number, const ZoneData& zone, const Node& node, Profile& profile) {
  for (const int s : both_sides) {
    store_side(number, s, zone.side[s], node.side[s], profile.side[s]);
    profile.side[s][row::overall_coefficient][number] = float(node.overall_coefficient);
  }
  // Values that belong to the node as a whole have a row in one side's block only, and a reader
  // has to look there. The absolute value drops the direction of the heat.
  profile.side[side1][row::temperature_difference][number] = float(std::abs(node.temperature_difference));
  profile.side[side2][row::heat_flux][number] = float(std::abs(node.heat_flux) / kilo);
  profile.side[side1][row::flux_prediction_error][number] = float(std::clamp(node.prediction_error, -5.0, 5.0));
}

double NodeAverages(const float* row, const Zones& zones, double ZoneData::*weight) {
  double sum = 0, weights = 0;
  int number = 1;
  for (const ZoneData& zone : zones.list)
    for (int element = 0; element < zone.geometry->zones; ++element, ++number) {
      sum += zone.*weight * mean(row[number], row[number + 1]);
      weights += zone.*weight;
    }
  return sum / weights;
}

void PrintNodeRow(int trace_level, int number, const Node& node, const DutyRelay& relay) {
  const int shown = trace_level == trace::sub_steps_of_side1 ? side1 : side2;
  // Negative numbers pass this test too: -20 brings the pause and the header, while 0 brings the
  // header alone.
  if (number % 20 == 0) {
    if (number != 0) relay.DutyShowText(" Press ENTER  ");
    relay.DutyShowText(shown == side1
                           ? "Node       T1       T2      Ts1       x1      xt1       P1     Qtot  FR1  FR2\n"
                           : "Node       T2       T1      Ts2       x2      xt2       P2     Qtot  FR2  FR1\n");
  }
  // The trace level picks the side that is shown in full. The other one contributes only its
  // temperature and its region.
  const SideNode &side = node.side[shown], &other = node.side[other_side(shown)];
  const NodeState& state = side.state;
  relay.DutyShowText(formatted("%4i %8.3f %8.3f %8.3f %8.4f %8.4f %8.6f %8.2f %4i %4i\n", number,
                               has_saturation(state.saturation_temperature) ? state.gas_temperature : state.temperature,
                               other.state.temperature, state.saturation_temperature, state.quality,
                               state.working_quality, state.pressure, node.heat / kilo, int(side.region),
                               int(other.region)));
}

}  // namespace hxcore
