#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Fugacity of every component in kPa; 0 behind the last one and at zero density, -9999970.0 where it overflows.
std::array<double, max_components> FGCTY(double t, double d, const Composition& x);
/// Activity coefficients: 1 for every component.
std::array<double, max_components> ACTVY(double t, double d, const Composition& x);
/// Second (L/mol) and third ((L/mol)²) virial coefficient.
double VIRB(double t, const Composition& x);
double VIRC(double t, const Composition& x);

}  // namespace reffluid
