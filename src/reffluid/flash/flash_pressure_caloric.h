#pragma once
#include "reffluid/flash/two_phase_search.h"

namespace reffluid {

// States from pressure (kPa) and enthalpy (J/mol) or entropy (J/(mol K)). Both families are one calculation; the errors
// of the entropy family are 20 above those named here.

/// The equilibrium state of composition `z`. In a single phase below the critical pressure `p` and `h` come back as
/// that state has them. On failure `q` is 999: 240 to 248 a step did not converge, 249 enthalpy out of range, 2 denser
/// than the equation of state allows (the state is good), else the number of the range check.
void PHFLSH(double& p, double& h, const Composition& z, FlashState& state, ErrorReport& report);
void PSFLSH(double& p, double& s, const Composition& z, FlashState& state, ErrorReport& report);

/// The single-phase search of liquid (`kph` 1) or vapour (`kph` 2), from `t` and, when positive, `d`.
/// Errors: 247 no density, 248 not converged.
void PHFL1(double p, double h, const Composition& z, Int kph, double& t, double& d, ErrorReport& report);
void PSFL1(double p, double s, const Composition& z, Int kph, double& t, double& d, ErrorReport& report);

/// The two-phase search of a mixture: temperature, phases and quality. `bounds` is changed.
/// Errors 243 to 246; 245 answers the start values.
void PHFL2(double p, double h, const Composition& z, SaturationBounds& bounds, FlashState& state, ErrorReport& report);
void PSFL2(double p, double s, const Composition& z, SaturationBounds& bounds, FlashState& state, ErrorReport& report);

}  // namespace reffluid
