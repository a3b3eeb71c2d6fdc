#pragma once
#include "hxcore/correlations/node.h"

// Friction and heat transfer of one phase in a channel. `re` enters the law; `range_re` chooses it, and is higher
// where a second phase keeps the flow turbulent.

namespace hxcore {

/// The Reynolds range, from 0, whose law holds.
int friction_range(const RegionTable& regions, double range_re);
int nusselt_range(const RegionTable& regions, double range_re);

/// Fanning's factor.
double FrictionFactor(const SideChannel& channel, double re, double range_re);

/// Pa/m of the channel's whole flow at this density.
double FrictionGradient(const SideChannel& channel, double density, double re, double range_re);

double PrandtlFunction(const PrandtlFactor& factor, double prandtl);

/// At least the channel's own lower bound. `flow_index` is 0 but for a power-law liquid.
double NusseltNumber(const SideChannel& channel, double re, double range_re, double prandtl, double flow_index);

/// W/(m² K).
double SinglePhaseAlpha(const SideChannel& channel, double re, double range_re, const PhaseProps& phase,
                        double flow_index);

/// Sets the divisor of heat transfer and the factor of friction that the side's wall temperature asks for.
void WallCorrections(const SideChannel& channel, SideNode& side);

/// Replaces viscosity and Prandtl number of a power-law liquid by those at the channel's shear rate.
void ApparentViscosity(const ZoneData& zone, const SideChannel& channel, LiquidProps& liquid);

}  // namespace hxcore
