/*
 * Finds pressure, phases and quality of a fluid whose temperature and overall density are given.
 * After the range check and the critical point, a hot or extremely thin fluid is evaluated
 * directly as one phase. Otherwise the density is compared with the saturated densities: outside
 * them one evaluation is enough, between them the pressure is searched until the phase volumes add
 * up to the given one.
 */
#include "reffluid/flash/flash_temperature_density.h"

#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/flash/flash_steps.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/saturation/search_start.h"

namespace reffluid {
namespace {

void solve_below_critical_temperature(double d, const CriticalPoint& critical, const Composition& z, FlashState& state,
                                      ErrorReport& report) {
  const bool pure = fluid_state.ncomp == 1;
  SaturationState dew, bubble;
  ErrorReport dew_reason, bubble_reason;
  find_dome(find_saturation_at_temperature, state.t, critical.t, 0.985, z, vapour_phase, dew, dew_reason);
  if (!pure)
    find_dome(find_saturation_at_temperature, state.t, critical.t, 0.985, z, liquid_phase, bubble, bubble_reason);
  if (pure) bubble = dew;
  // A dome of pressure 0 holds no usable point, so it must not settle a phase.
  const bool liquid = bubble.p > 0 && d >= bubble.d_liquid, vapour = dew.p > 0 && d <= dew.d_vapour;
  // A colder substitute point can still prove a single phase. Between the densities the exact
  // points are needed, so a failure of the dome calculation counts here.
  if (!liquid && !vapour && dew_reason.number != 0) {
    state.q = failed_quality;
    return report_step("TDFLSH", 222, "dew point calculation", dew_reason, report);
  }
  if (!liquid && !vapour && bubble_reason.number != 0) {
    state.q = failed_quality;
    return report_step("TDFLSH", 221, "bubble point calculation", bubble_reason, report);
  }
  // For the quality of a single phase one of both points is enough.
  const double d_liquid = bubble.p > 0 ? bubble.d_liquid : dew.d_liquid;
  // Liquid denser than saturated comes out below 0, vapour thinner than saturated above 1.
  const double volume_quality = quality_by_volume(d, d_liquid, dew.p > 0 ? dew.d_vapour : bubble.d_vapour);
  if (liquid || vapour) {
    state.p = take_single_phase(d, z, state).p;
    state.q = volume_quality;
    return;
  }
  // Both points now belong to state.t itself. For a pure fluid the bubble point is a copy of the
  // dew point, so the ratio is 1 and the search is not entered with an interval of zero width.
  if (boils_like_pure_fluid(bubble.p, dew.p, least_pressure_glide)) {
    state.p = dew.p;
    state.d_liquid = bubble.d_liquid;
    state.d_vapour = dew.d_vapour;
    state.q = volume_quality;
    take_two_phases(state);
    return;
  }
  SaturationBounds bounds{true, bubble.p, dew.p, bubble.d_liquid, dew.d_vapour, bubble.x_vapour, dew.x_liquid};
  flash_two_phases_td(state.t, d, z, bounds, state, report);
  if (report.number != 0) {
    state.q = failed_quality;
    return;
  }
  state.p = take_two_phases(state).p;
}

}  // namespace

void flash_two_phases_td(double t, double d, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report) {
  // Relative to the given volume.
  const auto residual = [d](const FlashState& at) { return 1 - d * ((1 - at.q) / at.d_liquid + at.q / at.d_vapour); };
  state.t = t;
  // The residual is 0 when the phase volumes add up to 1 / d. With d = 2, phase densities 10 and 1
  // and q = 0.5 it is 1 - 2 * 0.55 = -0.1, which means too much vapour.
  search_two_phases({Sought::pressure, "TDFLSH", 220, 1.0e-7, 0.001, 1.0e-5, 1.0e-6, residual}, z, bounds, state,
                    report);
}

void flash_td(double t, double d, const Composition& z, FlashState& state, ErrorReport& report) {
  report.clear();
  state = {.t = t, .x_liquid = loaded_part(z), .x_vapour = loaded_part(z)};

  ErrorReport check, reason;
  const Limits limits = check_range("EOS", t, d, 0, z, check);
  // Positive numbers end the flash; negative ones are warnings, held back until the state is
  // complete.
  if (check.number > 0) {
    state.q = failed_quality;
    return report.set(check.number, join({"[TDFLSH error", whole(check.number, 3), "] ", check.message()}));
  }
  CriticalPoint critical;
  find_critical_point(z, critical, reason);
  if (reason.number != 0) {
    state.q = failed_quality;
    return report.set(220, join({"[TDFLSH error 220] ", reason.message()}));
  }
  if (d < 1.0e-10 || t >= critical.t) {
    state.p = take_single_phase(d, z, state).p;
    // A good state can carry 999 too, so success has to be read from the report, not from q.
    state.q = state.p > critical.p ? 999 : 998;
  } else {
    solve_below_critical_temperature(d, critical, z, state, report);
  }
  if (report.number != 0) return;
  if (check.number < 0) {
    report.set(check.number, join({"[TDFLSH warning", whole(check.number, 3), "] ", check.message()}));
  }
  if (state.p > limits.p_max) {
    report.set(4, "[TDFLSH error  4]; input T,rho correspond to a pressure above the limit of the EOS.");
  }
}

}  // namespace reffluid
