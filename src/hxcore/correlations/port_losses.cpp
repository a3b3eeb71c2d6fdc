/*
 * Works out what a side loses in its ports and connections, and what that does to the fluid and to
 * the spread of flow over the pack. PortLosses yields the loss and PortPressureUpdate carries a
 * loss into the pressure, temperatures and quality of a node. EndCorrectionFactor estimates how
 * much of a port's change the mean channel sees. PortLosses scales by that share and PortResults
 * divides it out again, so both need the same end correction.
 */
#include "hxcore/correlations/port_losses.h"

namespace hxcore {
namespace {

// Holds only for a fluid that can change phase; the pressure of any other is not limited.
constexpr double least_pressure = 1e-6;  // bar

/// One of a side's two ports.
struct Opening {
  double diameter, connection, count;
  /// Up to 0: that many velocity heads. Up to 0.2: the friction factor. Below 0.5: compute it. From 0.5: velocity heads
  /// that an inlet regains and an outlet loses.
  double loss_parameter;

  double area() const { return 0.7854 * square(diameter); }
};

double PortFriction(Port port, const Opening& opening, double length, Homogeneous fluid, double velocity,
                    double roughness) {
  const double head = fluid.density * square(velocity) / 2, c = opening.loss_parameter;
  if (c <= 0) return -c * head;
  // A parameter of 0.6 gives -0.6 heads at an inlet and 0.6 at an outlet.
  if (c >= 0.5) return (port == Port::inlet ? -c : c) * head;
  const double re = 0.67 * velocity * opening.diameter * fluid.density / fluid.viscosity;
  const double friction = c > 0.2 ? FanningFrictionFactor(re, roughness / opening.diameter) : c;
  // The speed falls to nothing along the port, which leaves a third of a pipe's friction.
  const double momentum = port == Port::inlet ? -0.65 : 2.85;
  // Friction factor 0.005, length 3 m and one port of 0.1 m make 0.2 heads of friction: -0.45 in
  // total at an inlet, 3.05 at an outlet.
  return (4 * friction * length / (opening.count * opening.diameter) / 3 + momentum) * head;
}

double AreaChangeLoss(Port port, const Opening& opening, double flow, double density) {
  // A connection of 0 means that no change of size is counted.
  if (opening.connection == 0) return 0;
  const double ratio = square(opening.diameter / opening.connection);
  // The fluid enters from the connection and leaves towards it, so a port wider than its
  // connection widens the flow at the inlet and narrows it at the outlet. An area ratio of 4 costs
  // 9 heads of the port's velocity at the inlet and 6 at the outlet.
  const bool widens = (port == Port::inlet) == (ratio > 1);
  const double heads = widens ? square(1 - ratio) : ratio < 1 ? (1 - ratio) / 2 : (square(ratio) - ratio) / 2;
  return heads * square(flow / opening.area()) / (2 * density);
}

}  // namespace

PortLoss PortLosses(Port port, const PortFlow& flow, const SideChannel& channel, const SideNode& side) {
  const PortData& p = flow.ports;
  const Opening opening =
      port == Port::inlet ? Opening{p.Din, p.Cin, p.Nin, p.fin} : Opening{p.Dut, p.Cut, p.Nut, p.fut};
  const Homogeneous fluid = homogeneous(side.state.quality, side.liquid, side.vapour);
  const double gap = channel.Dh / 2;
  PortLoss loss;
  loss.channel_velocity = channel.flow / (fluid.density * channel.Afi);
  // Without a port diameter there is no loss, and only the channel velocity is filled in.
  if (opening.diameter <= 0) return loss;
  loss.neck_velocity = loss.channel_velocity * channel.Afi / (gap * opening.diameter);
  loss.port_velocity = flow.flow / (opening.count * fluid.density * opening.area());
  // With f = 0.8 an outlet sees 1 - 0.8^4 = 0.59 of its port's loss unless U is 1; an inlet sees
  // 0.8.
  const double f = flow.end_correction, share = port == Port::inlet || p.U == 1 ? f : 1 - square(square(f));
  loss.port = share * PortFriction(port, opening, flow.length, fluid, loss.port_velocity, gap);
  loss.connection = AreaChangeLoss(port, opening, flow.flow, fluid.density);
  return loss;
}

void PortPressureUpdate(Port port, double loss, const SideChannel& channel, SideNode& side) {
  const PropertyTable& table = *channel.table;
  NodeState& state = side.state;
  // Against the march the sign turns: the pressure rises from the fluid's outlet back to its
  // inlet.
  const double fall = loss * channel.along * bar_per_pascal;
  state.pressure -= fall;
  if (!table.can_change_phase()) return;
  state.pressure = std::max(state.pressure, least_pressure);
  if (side.vapour.is_inert()) return;

  const bool is_mixture = table.kind == TableKind::mixture;
  // Has to be decided before the saturation temperature moves below, or a saturated fluid would no
  // longer be recognised.
  const bool is_saturated =
      std::abs(state.temperature - state.saturation_temperature) < 0.0001 || (is_mixture && is_wet(state.quality));
  // Stays 0 for a mixture at an inlet, which therefore changes its pressure only.
  double cooling = 0;
  if (!is_mixture)
    cooling = state.saturation_temperature - saturation_temperature(table, state.pressure, state.quality);
  else if (port == Port::outlet)
    cooling = fall * side.vapour.temperature_per_bar;
  state.saturation_temperature -= cooling;
  if (table.has_glide() && state.quality < 1) state.gas_temperature -= cooling;
  if (!is_saturated) return;
  state.temperature = state.saturation_temperature;
  // The heat that the liquid gives up evaporates part of it: 4200 J/(kg K) * 2 K / 2.1e6 J/kg adds
  // 0.002 * 2 = 0.004 to the quality. A rise in pressure makes this negative.
  const double flash = side.liquid.heat_capacity * cooling / side.vapour.latent_heat;
  for (double* quality : {&state.quality, &state.working_quality})
    if (is_wet(*quality)) *quality = limited_quality(*quality + flash);
}

// Astryp is in mm², hence the 1e-6, and the velocity is that of one channel's flow.
double PortVelocityHeads(const PortFlow& flow, const SideChannel& channel, const SideNode& side) {
  if (flow.ports.Astryp <= 0 || flow.ports.ksi <= 0 || channel.table->kind != TableKind::two_phase) return 0;
  const double density = homogeneous(side.state.quality, side.liquid, side.vapour).density;
  return flow.ports.ksi * square(channel.flow / (flow.ports.Astryp * 1e-6)) / (2 * density);
}

double FanningFrictionFactor(double re, double relative_roughness) {
  const double laminar = 16 / re, rough = relative_roughness / 3.7;
  if (re <= 100) return laminar;
  // The larger law wins: on a smooth wall the laminar 0.016 at Re 1000, the turbulent 0.012 at Re
  // 2000. The return above keeps very low Reynolds numbers out of the nested logarithms.
  return std::max(laminar, 0.25 / square(2 * std::log10(rough - 5.02 / re * std::log10(rough + 14.5 / re))));
}

double EndCorrectionFactor(double port_loss, double channel_friction) {
  // Written as a negation so that a loss that is not a number also gives 0.8.
  if (!(std::abs(port_loss) > 1 && std::abs(channel_friction) > 1)) return 0.8;
  const double ratio = std::abs(port_loss / channel_friction);
  // Tends to 2/3 for small port losses and to 1 for large ones; equal losses give 0.724.
  return std::clamp(1 / square(std::tanh(std::sqrt(ratio))) - 1 / ratio, 0.6667, 1.0);
}

Maldistribution PortResults(const PortFlow& flow, double channel_drop, double inlet_loss, double outlet_loss) {
  const double f = flow.end_correction;
  if (channel_drop == 0) return {};
  // A share of 0, as the outlet has when f is 1, gives 0 instead of a division by 0.
  const auto whole_port = [&](double loss, double share) { return share > 0 ? loss / share / channel_drop : 0; };
  if (flow.ports.U > 0) {
    // With f = 0.8, losses of 8 Pa together and a channel drop of 100 Pa this is 0.1: the first
    // channel gets 1.08, the last 0.98.
    const double both = whole_port(inlet_loss + outlet_loss, f);
    return {1 + f * both, 1 + (f - 1) * both};
  }
  const double outlet_share = 1 - square(square(f));
  const double inlet = whole_port(inlet_loss, f), outlet = whole_port(outlet_loss, outlet_share);
  return {1 + f * inlet + (outlet_share - 1) * outlet, 1 + (f - 1) * inlet + outlet_share * outlet};
}

}  // namespace hxcore
