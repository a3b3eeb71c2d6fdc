#pragma once
#include <span>

#include "hxplate/plates/plate.h"

// The laws that the zone model applies at one point. Viscosities in mPa s.

namespace hxplate {

/// What heat transfer depends on, of one phase at one point.
struct Phase {
  double density, viscosity, specificHeat, conductivity;

  double prandtl() const { return 0.001 * viscosity * specificHeat / conductivity; }
};

struct Film {
  double reynolds;
  double alpha;          ///< W/(m² K), without the wall's viscosity
  double wall_exponent;  ///< of the viscosity ratio between stream and wall
};

/// `flow` kg/s of this phase, alone in one channel.
Film HeatTransferCorrelation(Geometry geometry, const ChannelData& channel, const Phase& phase, double flow);

/// Loss in Pa of `flow` kg/s over the whole length of one channel.
double channel_friction(const ChannelSet& channel, double flow, double density, double viscosity);

/// The exponent of the viscosity ratio in the friction law.
double friction_wall_exponent(const ChannelSet& channel, double reynolds);

/// The mean of a profile whose end points weigh a third of the others.
double WeightedMean11(std::span<const float> values);

/// m³/kg by which a two-phase flow carries its momentum. `holdup` is the liquid's share of the volume.
double MomentumVolume(double quality, double holdup, double liquid_density, double vapour_density);

/// α / λ × (ν² / g)^(1/3) of a condensate film that runs down by gravity.
double CondensationFit(double reynolds, double prandtl);

}  // namespace hxplate
