#pragma once
#include <span>

#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/equations/ideal_gas.h"

// The way from a property routine to the model that a slot uses.

namespace reffluid {

/// Chooses models for the next SETUP: `property` is "EOS", "ETA", "TCX", "STN", or "DFL" for all defaults.
void SETMOD(const ModelCode& property, const ModelCode& mixture_model, std::span<const ModelCode> component_models,
            ErrorReport& report);

/// The residual Helmholtz energy at reduced temperature and density, of one slot and of the loaded system, with all its
/// derivatives. A slot without a known equation of state answers -9.99e99.
HelmholtzDerivatives PHIK(int slot, double tau, double delta);
HelmholtzDerivatives PHIX(double tau, double delta, const Composition& x);

/// Reducing temperature and density; both 9.99e99 for a slot without a known equation of state.
ReducingPoint REDK(int slot);
ReducingPoint REDX(const Composition& x);

/// The ideal-gas part of the Helmholtz energy of a slot, and of the system with its mixing term.
IdealGasDerivatives PHI0K(int slot, double t, double d);
IdealGasDerivatives PHI0(double t, double d, const Composition& x);
/// Ideal-gas heat capacity of a slot.
double CP0K(int slot, double t);

}  // namespace reffluid
