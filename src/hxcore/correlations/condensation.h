#pragma once
#include "hxcore/correlations/node.h"

// Heat transfer of a condensing side, W/(m² K).

namespace hxcore {

/// Of a film that falls by its own weight, with the Reynolds number `re`.
double FilmCondensationNusselt(const PhaseProps& liquid, double re);

/// Of the condensate: the part that the vapour's shear drives and the part that gravity drives, combined.
double CondensationAlpha(const SideChannel& channel, const CorrelationParams& params, const SideNode& side);

/// Of the vapour of a mixture, through which the heat has to pass before it reaches the film; at `heat_flux` W/m².
double CondensationCorrection(const SideChannel& channel, const SideNode& side, double heat_flux);

}  // namespace hxcore
