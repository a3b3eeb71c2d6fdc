#pragma once
#include "hxcore/correlations/node.h"

namespace hxcore {

/// The factor, up to 1, by which fins lower the resistance of a side's film.
double FinCorrection(const Fins& fins, double wall_temperature, double alpha);

/// Finds the node's wall temperatures, film coefficients, overall coefficient and heat flux, starting from those it
/// holds. A condensing side comes back at its saturation temperature. The wall counts with `wall_factor` times its
/// area. False when the overall coefficient does not settle.
bool LocalHeatTransfer(const ZoneData& zone, const CorrelationParams& params, double fouling, double wall_factor,
                       Node& node);

}  // namespace hxcore
