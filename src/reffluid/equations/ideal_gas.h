#pragma once
#include "reffluid/common/fluid_file.h"

// Ideal-gas models: "CPP" gives the heat capacity, "PH0" the Helmholtz energy.

namespace reffluid {

/// Read the section; SETCPP knows R134a and R123 as compiled-in data. Error 1: no such data, too many terms, damaged.
SectionSetUp SETCPP;
SectionSetUp SETPH0;

/// The ideal-gas Helmholtz energy α0 = a0/(R T) with τ times its first and τ² times its second τ-derivative, which is
/// 1 - cp0/R.
struct IdealGasDerivatives {
  double d0 = 0, d1 = 0, d2 = 0;
};
IdealGasDerivatives PH0CPP(int slot, double t, double d);
IdealGasDerivatives PH0PH0(int slot, double t, double d);
double CP0CPP(int slot, double t);  // heat capacity

}  // namespace reffluid
