// Where a side's fluid boils and condenses.
#pragma once

#include <optional>

#include "hxplate/fluids/side_fluid.h"

namespace hxplate {

/// A blend at `T` with the quality `x` lies on a glide. Its dew temperature, its bubble temperature, and its
/// temperature at another quality, all at the same pressure. `T` itself for a fluid without glide or without `x`.
float GlideTemperature(const Fluid& fluid, float T, float x);
float GlideTemperatureAt(const Fluid& fluid, float T, float x);
float GlideShift(const Fluid& fluid, float T, float from_x, float to_x);

/// The saturation temperature at a pressure and a quality by mass; marks count as the dew and the bubble line.
/// A mixture's compositions at its current point become those of the state. Nothing when there is no equilibrium.
std::optional<float> saturation_temperature(SideFluid& fluid, float pressure, float x);

/// The quality at which nothing but the inert gases is left as vapour, with a little to spare; 0 without them.
float lowest_quality(const SideFluid& fluid, float mass_flow);

}  // namespace hxplate
