/*
 * Fills the remaining properties of a flash result from its temperature, densities and quality,
 * and supplies the saturation points, start values and error texts needed on the way. The caller
 * puts these values, and for two phases both compositions, into the shared state before a property
 * step reads them. Neither property step writes pressure or quality; those stay with the caller.
 */
#include "reffluid/flash/flash_steps.h"

#include <cmath>

#include "reffluid/common/message_text.h"

namespace reffluid {

void find_dome(SaturationRoutine* routine, double at, double critical, double step, const Composition& z, Int kph,
               SaturationState& dome, ErrorReport& reason) {
  constexpr int steps = 4;
  routine(at, z, kph, dome, reason);
  if (reason.number == 0) return;
  ErrorReport colder;
  for (int i = 0; i < steps && at > 0.8 * critical; ++i) {
    at *= step;
    // The retries report to `colder`, so `reason` still tells a substitute from an exact point.
    // With `step` 0.985, a start at 0.82 of critical tries 0.808 and 0.796, then stops.
    routine(at, z, kph, dome, colder);
    if (colder.number == 0) return;
  }
  dome.p = 0;
}

ThermalState take_single_phase(double d, const Composition& z, FlashState& state) {
  const ThermalState phase = thermal_state(state.t, d, z);
  state.d = state.d_liquid = state.d_vapour = d;
  state.e = phase.e;
  state.h = phase.h;
  state.s = phase.s;
  state.cv = phase.cv;
  state.cp = phase.cp;
  state.w = phase.w;
  return phase;
}

ThermalState take_two_phases(FlashState& state) {
  const ThermalState liquid = thermal_state(state.t, state.d_liquid, state.x_liquid);
  const ThermalState vapour = thermal_state(state.t, state.d_vapour, state.x_vapour);
  const double q = state.q;
  // Molar volumes mix linearly, densities do not.
  state.d = 1 / ((1 - q) / state.d_liquid + q / state.d_vapour);
  state.e = (1 - q) * liquid.e + q * vapour.e;
  state.h = (1 - q) * liquid.h + q * vapour.h;
  state.s = (1 - q) * liquid.s + q * vapour.s;
  state.cv = state.cp = state.w = undefined_in_two_phases;
  return vapour;
}

bool boils_like_pure_fluid(double bubble, double dew, double least_glide) {
  return std::abs(bubble / dew - 1) < least_glide;
}

double quality_by_volume(double d, double d_liquid, double d_vapour) {
  // With densities 10 and 1, d = 2 gives (0.5 - 0.1) / (1 - 0.1) = 0.44, while d = 20 gives -0.06.
  return (1 / d - 1 / d_liquid) / (1 / d_vapour - 1 / d_liquid);
}

void estimate_phases(double q, const Composition& z, const Composition& dew_liquid, const Composition& bubble_vapour,
                     FlashState& state) {
  const auto n = std::size_t(fluid_state.ncomp);
  double liquid_sum = 0, vapour_sum = 0;
  for (std::size_t i = 0; i < n; ++i) {
    // At q = 0 the liquid is z itself, at q = 1 the vapour is.
    liquid_sum += state.x_liquid[i] = (1 - q) * z[i] + q * dew_liquid[i];
    vapour_sum += state.x_vapour[i] = q * z[i] + (1 - q) * bubble_vapour[i];
  }
  for (std::size_t i = 0; i < n; ++i) {
    state.x_liquid[i] /= liquid_sum;
    state.x_vapour[i] /= vapour_sum;
  }
}

void report_step(std::string_view routine, Int number, std::string_view step, const ErrorReport& reason,
                 ErrorReport& report) {
  report.set(number, join({"[", routine, " error ", std::to_string(number), "] ", step,
                           " did not converge:  ", reason.message()}));
}

}  // namespace reffluid
