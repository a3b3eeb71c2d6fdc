#pragma once
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_state.h"

// Steps that the flashes share.

namespace reffluid {

constexpr double failed_quality = 999;

using SaturationRoutine = void(double at, const Composition& x, Int kph, SaturationState& state, ErrorReport& report);

/// What `find_saturation_at_temperature` or `find_saturation_at_pressure` answers at the temperature or pressure of a
/// flash. Just below the critical point, which for a mixture is an estimate, they can fail. `reason` then stays set,
/// and the answer is the nearest state that `step`, a factor below 1, leads to, or one of pressure 0. It still tells a
/// single phase: what lies outside the dome there lies outside it above as well.
void find_dome(SaturationRoutine* routine, double at, double critical, double step, const Composition& z, Int kph,
               SaturationState& dome, ErrorReport& reason);

/// One phase of density `d`: both phases of `state` become it, with the properties at (state.t, d). Returns them.
ThermalState take_single_phase(double d, const Composition& z, FlashState& state);

/// Overall density, energies and entropy of the two phases in `state` at its quality. Returns the vapour's properties.
ThermalState take_two_phases(FlashState& state);

/// Relative distance of bubble and dew point below which a search between them loses its way.
constexpr double least_temperature_glide = 1.0e-5, least_pressure_glide = 5.0e-5;

/// Whether bubble and dew point are closer than that: a pure fluid, an azeotrope, or one component with the others at
/// 0. Both phases then have the overall composition.
bool boils_like_pure_fluid(double bubble, double dew, double least_glide);

/// 0 at the saturated liquid, 1 at the saturated vapour, by molar volume.
double quality_by_volume(double d, double d_liquid, double d_vapour);

/// Estimates of both phase compositions at quality `q` from those of the first bubble and the first drop.
void estimate_phases(double q, const Composition& z, const Composition& dew_liquid, const Composition& bubble_vapour,
                     FlashState& state);

/// "[TPFLSH error 212] dew point calculation did not converge:  " and the reason.
void report_step(std::string_view routine, Int number, std::string_view step, const ErrorReport& reason,
                 ErrorReport& report);

}  // namespace reffluid
