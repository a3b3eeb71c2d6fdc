#pragma once
#include <span>

#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/equations/ideal_gas.h"

// The way from a property routine to the model that a slot uses.

namespace reffluid {

/// Chooses models for the next `load_fluid_system`: `property` is "EOS", "ETA", "TCX", "STN", or "DFL" for all
/// defaults.
void choose_models(const ModelCode& property, const ModelCode& mixture_model,
                   std::span<const ModelCode> component_models, ErrorReport& report);
constexpr auto SETMOD = choose_models;

/// The residual Helmholtz energy at reduced temperature and density, of one slot and of the loaded system, with all its
/// derivatives. A slot without a known equation of state answers -9.99e99.
HelmholtzDerivatives slot_residual_energy(int slot, double tau, double delta);
constexpr auto PHIK = slot_residual_energy;
HelmholtzDerivatives residual_energy(double tau, double delta, const Composition& x);
constexpr auto PHIX = residual_energy;

/// Reducing temperature and density; both 9.99e99 for a slot without a known equation of state.
ReducingPoint slot_reducing_point(int slot);
constexpr auto REDK = slot_reducing_point;
ReducingPoint reducing_point(const Composition& x);
constexpr auto REDX = reducing_point;

/// The ideal-gas part of the Helmholtz energy of a slot, and of the system with its mixing term.
IdealGasDerivatives slot_ideal_gas_energy(int slot, double t, double d);
constexpr auto PHI0K = slot_ideal_gas_energy;
IdealGasDerivatives ideal_gas_energy(double t, double d, const Composition& x);
constexpr auto PHI0 = ideal_gas_energy;
/// Ideal-gas heat capacity of a slot.
double slot_ideal_gas_cp(int slot, double t);
constexpr auto CP0K = slot_ideal_gas_cp;

}  // namespace reffluid
