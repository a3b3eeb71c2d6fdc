#pragma once
#include "hxcore/correlations/node.h"

// What a side loses outside its channels, in Pa.

namespace hxcore {

enum class Port { inlet, outlet };

/// The ports of one side and what flows through them.
struct PortFlow {
  PortData ports;
  double flow;            // kg/s
  double length;          // m along the pack
  double end_correction;  // the share of the change along a port that the mean channel sees
};

struct PortLoss {
  double connection = 0;  // where port and connection differ in size
  double port = 0;        // negative at an inlet: the flow slows along the port and regains pressure
  double port_velocity = 0, neck_velocity = 0, channel_velocity = 0;

  double total() const { return connection + port; }
};

/// The loss of the fluid that `side` holds in one of the two ports.
PortLoss PortLosses(Port port, const PortFlow& flow, const SideChannel& channel, const SideNode& side);

/// Takes the side's state through a loss in the direction of the march; a saturated fluid flashes.
void PortPressureUpdate(Port port, double loss, const SideChannel& channel, SideNode& side);

/// The loss in the restriction of a side that has one, where its fluid has the state of `side`.
double PortVelocityHeads(const PortFlow& flow, const SideChannel& channel, const SideNode& side);

double FanningFrictionFactor(double re, double relative_roughness);

/// 0.6667 to 1, from the uncorrected losses of both ports and the friction of the channel.
double EndCorrectionFactor(double port_loss, double channel_friction);

/// The pressure drops of the channels at the two ends of the pack over that of the mean channel.
struct Maldistribution {
  double first = 1, last = 1;
};
Maldistribution PortResults(const PortFlow& flow, double channel_drop, double inlet_loss, double outlet_loss);

}  // namespace hxcore
