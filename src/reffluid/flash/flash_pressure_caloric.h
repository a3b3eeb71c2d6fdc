#pragma once
#include "reffluid/flash/two_phase_search.h"

namespace reffluid {

// States from pressure (kPa) and enthalpy (J/mol) or entropy (J/(mol K)). Both families are one calculation; the errors
// of the entropy family are 20 above those named here.

/// The equilibrium state of composition `z`. In a single phase below the critical pressure `p` and `h` come back as
/// that state has them. On failure `q` is 999: 240 to 248 a step did not converge, 249 enthalpy out of range, 2 denser
/// than the equation of state allows (the state is good), else the number of the range check.
void flash_ph(double& p, double& h, const Composition& z, FlashState& state, ErrorReport& report);
constexpr auto PHFLSH = flash_ph;
void flash_ps(double& p, double& s, const Composition& z, FlashState& state, ErrorReport& report);
constexpr auto PSFLSH = flash_ps;

/// The single-phase search of liquid (`kph` 1) or vapour (`kph` 2), from `t` and, when positive, `d`.
/// Errors: 247 no density, 248 not converged.
void flash_single_phase_ph(double p, double h, const Composition& z, Int kph, double& t, double& d,
                           ErrorReport& report);
constexpr auto PHFL1 = flash_single_phase_ph;
void flash_single_phase_ps(double p, double s, const Composition& z, Int kph, double& t, double& d,
                           ErrorReport& report);
constexpr auto PSFL1 = flash_single_phase_ps;

/// The two-phase search of a mixture: temperature, phases and quality. `bounds` is changed.
/// Errors 243 to 246; 245 answers the start values.
void flash_two_phases_ph(double p, double h, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report);
constexpr auto PHFL2 = flash_two_phases_ph;
void flash_two_phases_ps(double p, double s, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report);
constexpr auto PSFL2 = flash_two_phases_ps;

}  // namespace reffluid
