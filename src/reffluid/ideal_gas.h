#pragma once
#include "reffluid/fluid_file.h"

// Ideal-gas models: "CPP" gives the heat capacity, "PH0" the Helmholtz energy.

namespace reffluid {

/// Read the section; SETCPP knows R134a and R123 as compiled-in data. Error 1: no such data, too many terms, damaged.
SectionSetUp SETCPP;
SectionSetUp SETPH0;

double CP0CPP(int slot, double t);
double CPICPP(int slot, double t);  // ∫cp0 dT from the slot's reference temperature
double CPTCPP(int slot, double t);  // ∫cp0/T dT likewise

/// τ^itau times the itau-th τ-derivative of α0, itau 0 to 2 (the last is 1 - cp0/R); 0 for other orders.
double PH0CPP(int slot, int itau, int idel, double t, double d);
double PH0PH0(int slot, int itau, int idel, double t, double d);

/// α0 = a0/(R T) with τ times its first and τ² times its second τ-derivative, from one evaluation.
struct IdealGasDerivatives {
  double d0 = 0, d1 = 0, d2 = 0;
};
IdealGasDerivatives cpp_derivatives(int slot, double t, double d);
IdealGasDerivatives ph0_derivatives(int slot, double t, double d);

}  // namespace reffluid
