#pragma once
#include "reffluid/common/fluid_file.h"

// Ideal-gas models: "CPP" gives the heat capacity, "PH0" the Helmholtz energy.

namespace reffluid {

/// A file may call its heat capacity by any code that begins with CP.
inline bool names_heat_capacity(const ModelCode& code) {
  return code.bytes[0] == 'C' && code.bytes[1] == 'P';
}

/// Read the section; `set_up_ideal_gas_cp` knows R134a and R123 as compiled-in data. Error 1: no such data, too many
/// terms, damaged.
SectionSetUp set_up_ideal_gas_cp;
constexpr auto SETCPP = set_up_ideal_gas_cp;
SectionSetUp set_up_ideal_gas_energy;
constexpr auto SETPH0 = set_up_ideal_gas_energy;

/// The ideal-gas Helmholtz energy α0 = a0/(R T) with τ times its first and τ² times its second τ-derivative, which is
/// 1 - cp0/R.
struct IdealGasDerivatives {
  double d0 = 0, d1 = 0, d2 = 0;
};
IdealGasDerivatives ideal_gas_energy_from_cp(int slot, double t, double d);
constexpr auto PH0CPP = ideal_gas_energy_from_cp;
IdealGasDerivatives ideal_gas_energy_from_terms(int slot, double t, double d);
constexpr auto PH0PH0 = ideal_gas_energy_from_terms;
double fitted_ideal_gas_cp(int slot, double t);  // heat capacity
constexpr auto CP0CPP = fitted_ideal_gas_cp;

}  // namespace reffluid
