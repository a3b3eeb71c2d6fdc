#pragma once
#include "reffluid/fluid_file.h"
#include "reffluid/helmholtz_derivatives.h"

// Equation of state "BWR": pressure as a function of temperature and density with 32 coefficients.

namespace reffluid {

/// Reads the section, or takes R134a or R123 from the compiled-in data. Error 1: no such data, damaged records.
SectionSetUp SETBWR;

/// Everything the equation gives at one state: pressure, residual Helmholtz energy `a` and their derivatives.
struct BwrState {
  double p = 0, dpdt = 0, dpdd = 0, d2pdd2 = 0;
  double a = 0, dadt = 0, d2adt2 = 0;
};
BwrState bwr_state(int slot, double t, double d);

double PBWR(int slot, double t, double d);    // pressure, kPa
double ABWR(int slot, double t, double d);    // residual Helmholtz energy, J/mol
double DABWR(int slot, double t, double d);   // ∂a/∂T
double D2ABWR(int slot, double t, double d);  // ∂²a/∂T²
double DPDBWR(int slot, double t, double d);  // ∂p/∂D
double D2PBWR(int slot, double t, double d);  // ∂²p/∂D²
double DPTBWR(int slot, double t, double d);  // ∂p/∂T

HelmholtzDerivatives bwr_derivatives(int slot, double tau, double delta);
double PHIBWR(int slot, int itau, int idel, double tau, double delta);
/// The critical point, which is also the reducing point of this equation.
CriticalPoint CRTBWR(int slot);

}  // namespace reffluid
