#pragma once
#include "hxplate/zones/runner.h"

// Vapour that condenses out of a mixture has to get through the rest first. These give the temperature of the
// condensate's surface at a point of the hot side, which drives the heat in place of the stream's own.

namespace hxplate {

/// What lies behind the surface.
struct Coolant {
  double temperature;  ///< °C
  double resistance;   ///< m² K/W from the surface to it
};

/// One vapour among inert gases. To be called for the points in their order; `surface` is the answer for the point
/// before. Leaves the vapour's partial pressure, and behind a superheated inlet rebuilds the point's temperature,
/// quality and composition from the balance of heat and mass.
double MixtureFilmZone(const V7Runner& runner, V7SideData& side, int point, Coolant coolant, double surface);

/// Any other mixture. `suction` is the factor by which the condensing flow thins the gas film: it starts at 1 and is
/// kept from point to point.
double MixtureFilmStart(const V7Runner& runner, const V7SideData& side, int point, Coolant coolant, float& suction);

}  // namespace hxplate
