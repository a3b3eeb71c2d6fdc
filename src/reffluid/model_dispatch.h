#pragma once
#include <span>

#include "reffluid/fluid_state.h"
#include "reffluid/helmholtz_derivatives.h"
#include "reffluid/ideal_gas.h"

// The way from a property routine to the model that a slot uses.

namespace reffluid {

/// Chooses models for the next SETUP: `property` is "EOS", "ETA", "TCX", "STN", or "DFL" for all defaults.
void SETMOD(const ModelCode& property, const ModelCode& mixture_model, std::span<const ModelCode> component_models,
            ErrorReport& report);

/// All derivatives of one slot, or of the loaded system, at reduced temperature and density. One evaluation serves
/// them all: prefer this to several calls of PHIK or PHIX.
HelmholtzDerivatives slot_derivatives(int slot, double tau, double delta);
HelmholtzDerivatives system_derivatives(double tau, double delta, const Composition& x);

/// One derivative ∂^(itau+idel) αr / ∂τ^itau ∂δ^idel; -9.99e99 for a slot without a known equation of state.
double PHIK(int slot, int itau, int idel, double tau, double delta);
double PHIX(int itau, int idel, double tau, double delta, const Composition& x);

/// Reducing temperature and density; both 9.99e99 for a slot without a known equation of state.
ReducingPoint REDK(int slot);
ReducingPoint REDX(const Composition& x);

/// Ideal-gas heat capacity of a slot, and of the system. CP0, CPI and CPT set x[0] to 1 for a pure fluid.
double CP0K(int slot, double t);
double CP0(double t, Composition& x);
/// ∫cp0 dT and ∫cp0/T dT from the reference temperature, for fluids with a heat-capacity model.
double CPI(double t, Composition& x);
double CPT(double t, Composition& x);

/// τ^itau times the itau-th τ-derivative of the ideal-gas Helmholtz energy a0/(R T), itau 0 to 2; the system's with the
/// mixing term.
double PHI0K(int slot, int itau, int idel, double t, double d);
double PHI0(int itau, int idel, double t, double d, const Composition& x);
/// All three orders at once.
IdealGasDerivatives slot_ideal_gas(int slot, double t, double d);
IdealGasDerivatives system_ideal_gas(double t, double d, const Composition& x);

}  // namespace reffluid
