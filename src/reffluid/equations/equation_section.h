#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// What the sections of the equations of state "FEQ" and "BWR" have in common.

namespace reffluid {

struct EquationHead {
  CriticalPoint critical;
  ReducingPoint reducing;
};
/// Reads a section up to its reducing point. The limits and the other constants go into `fluid`.
EquationHead read_equation_head(FluidFile& file, Fluid& fluid);

/// Makes `critical` the fluid's critical point; `gas_constant` is the equation's own, in J/(mol K).
void take_critical_point(const CriticalPoint& critical, double gas_constant, Fluid& fluid);

/// Sets the equation up from the data compiled into the program. Error 1: there are none for this fluid.
void set_up_compiled_equation(std::string_view model, SectionSetUp& set_up, int slot, const CasNumber& cas_no,
                              ErrorReport& report);

}  // namespace reffluid
