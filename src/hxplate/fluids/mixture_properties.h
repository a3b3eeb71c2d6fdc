#pragma once
#include "hxplate/fluids/side_fluid.h"

// The mixing rules of a side's stream. Each function reads the side's composition at its current point whenever it is
// called, and is not given when that, or the property of a component that takes part, is not given.

namespace hxplate {

/// By x and the components' liquid properties, or by y and their vapour properties.
enum class MixturePhase { liquid, vapour };

PropertyFunction MixtureMolarMass(const SideFluid& side, MixturePhase phase);
PropertyFunction MixtureCriticalTemperature(const SideFluid& side, MixturePhase phase);
PropertyFunction MixtureCriticalPressure(const SideFluid& side, MixturePhase phase);
PropertyFunction MixtureSpecificHeat(const SideFluid& side, MixturePhase phase);
PropertyFunction MixtureConductivity(const SideFluid& side, MixturePhase phase);
PropertyFunction MixtureViscosity(const SideFluid& side, MixturePhase phase);

// Both by x.
PropertyFunction MixtureDensity(const SideFluid& side);
PropertyFunction MixtureLatentHeat(const SideFluid& side);

/// Diffusion coefficient of the one condensable in the inert gases, m²/s. Empty for any other flow type.
PropertyFunction MixtureDiffusion(const SideFluid& side);

}  // namespace hxplate
