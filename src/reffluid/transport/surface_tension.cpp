/*
 * Computes the surface tension of a liquid from power laws in the distance to the critical
 * temperature. `find_surface_tension` supplies a missing liquid density and hands over to
 * `surface_tension_at`, which locates the critical point and chooses between the single component
 * and the mixture. A mixture is described by its fugacity fractions rather than its mole
 * fractions, and a second critical point is sought that matches them. The coefficients come from
 * `set_up_surface_tension_1`, which must have run for each component used.
 */
#include "reffluid/transport/surface_tension.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_temperature.h"

namespace reffluid {
namespace {

// Returned together with an error, also when a component rather than the mixing rule lacks a
// model.
constexpr double no_mixing_rule = -9999000.0;
constexpr double exponent = 1.26;  // with which surface tension vanishes towards the critical point

void report_unknown_model(const ModelCode& model, ErrorReport& report) {
  report.set(99, join({"[STN error 99] unknown surface tension model:  (", model.padded(), ")"}));
}

/// Each component's share of the sum of the fugacities.
Composition fugacity_fractions(double t, double d, const Composition& x) {
  Composition fractions = fugacities(t, d, x);
  double sum = 0;
  for (const double fugacity : fractions) sum += fugacity;
  for (double& fugacity : fractions) fugacity /= sum;
  return fractions;
}

/// One component at the reduced distance `tau` = 1 - T/Tc from its critical temperature. Error 99: no model.
double component_surface_tension(int slot, double tau, ErrorReport& report) {  // STNK
  report.clear();
  const ModelCode& code = fluid_state.fluid[slot].stn_model;
  if (!is(code, "ST1")) {
    report_unknown_model(code, report);
    return -999;
  }
  const SurfaceTension& model = surface_tension[slot];
  double sum = 0;
  for (std::size_t i = 0; i < std::size_t(model.stn_terms); ++i) {
    // A term with factor 0.07 and exponent 1.26 gives about 0.0154 at `tau` = 0.3.
    sum += model.stn_sigma[i] * std::pow(tau, model.stn_expo[i]);
  }
  return sum;
}

/// The critical point where the components' shares of the fugacity are `fractions`. `x` starts the search and returns
/// its composition. Error 160: not converged, the last trial is answered.
CriticalPoint critical_point_of_fugacities(const Composition& fractions, Composition& x,
                                           ErrorReport& report) {  // CRITF
  // Repeated substitution: each pass finds the critical point of the trial composition and shifts
  // every mole fraction by the error of its fugacity fraction. If 0.5 is wanted and 0.6 found at x
  // = 0.7, the next trial is 0.6 before rescaling.
  constexpr int pass_limit = 20;
  report.clear();
  const auto n = std::size_t(fluid_state.ncomp);
  CriticalPoint critical;
  ErrorReport ignored;
  for (int pass = 0; pass < pass_limit; ++pass) {
    // An error here does not end the search; only the change of the composition decides.
    find_critical_point(x, critical, ignored);
    const Composition found = fugacity_fractions(critical.t, critical.d, x);
    Composition next{};
    double sum = 0, change = 0;
    for (std::size_t i = 0; i < n; ++i) {
      next[i] = std::max(x[i] - (found[i] - fractions[i]), 0.0);
      sum += next[i];
      change += std::abs(next[i] - x[i]);
    }
    // Leaves before `x` is overwritten, so `x` and `critical` belong together.
    if (change < 1.0e-5) return critical;
    // Written as a negation so that a sum that is not a number ends the loop too.
    if (!(sum > 0)) break;
    for (std::size_t i = 0; i < n; ++i) x[i] = next[i] / sum;
  }
  report.set(160,
             "[SURFT error 160] CRITF (find critical parameters at a specified fugacity fraction) did not converge in "
             "the surface tension calculation");
  return critical;
}

/// Mixing rule on the components' reduced surface tensions `a`, at the critical pressure `p` of the liquid's
/// fugacities.
double mix(bool with_pair_terms, const Composition& y, const Composition& a, double p) {
  // Two components of equal `a`, with y = 0.5 each and critical pressures equal to `p`, show the
  // balance of the pair rule: the squares give a/2, the pair term the other a/2, together `a` as
  // in the linear rule.
  const auto n = std::size_t(fluid_state.ncomp);
  const auto p_crit = [](std::size_t i) { return fluid_state.fluid[int(i) + 1].p_crit; };
  double sum = 0, pure_part = 0;
  for (std::size_t i = 0; i < n; ++i) {
    sum += with_pair_terms ? y[i] * y[i] * a[i] : y[i] * a[i];
    pure_part += y[i] * y[i] * p_crit(i);
  }
  if (!with_pair_terms) return sum;
  for (std::size_t i = 0; i < n; ++i) {
    for (std::size_t k = i + 1; k < n; ++k) sum += std::sqrt(a[i] * a[k] / (p_crit(i) * p_crit(k))) * (p - pure_part);
  }
  return sum;
}

// All components are evaluated at the mixture's own `tau`, not at the distance from their own
// critical temperatures. Zero must be answered before the divisions by `scale`, which vanishes
// with `tau`.
double mixture_tension(double t, double d, const Composition& x, double tau, ErrorReport& report) {
  const bool with_pair_terms = is(fluid_state.stn_mix_model, "STX");
  if (!with_pair_terms && !is(fluid_state.stn_mix_model, "STM")) {
    report_unknown_model(fluid_state.stn_mix_model, report);
    return no_mixing_rule;
  }
  if (tau <= 0) return 0;
  const Composition y = fugacity_fractions(t, d, x);
  // A copy, because the search overwrites its starting composition while the caller's `x` is
  // constant.
  Composition at_critical = x;
  const CriticalPoint critical = critical_point_of_fugacities(y, at_critical, report);
  if (report.number != 0) return not_calculated;

  const double scale = std::pow(tau, exponent);
  const double c = std::sqrt(fluid_state.gas_constant) * 7.23281577257433 * 0.1 * 0.9 * 1.9;
  Composition a{};
  for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
    const Fluid& fluid = fluid_state.fluid[slot];
    const double tension = component_surface_tension(slot, tau, report);
    if (report.number != 0) return no_mixing_rule;
    // The return statement reverses this step, power 1.5 against 2/3. A component alone thus gets
    // its own tension back, and the value of `c` cancels.
    a[std::size_t(slot - 1)] = std::pow(tension / scale, 1.5) / (std::sqrt(fluid.t_crit) * c * fluid.p_crit);
  }
  const double sum = mix(with_pair_terms, y, a, critical.p);
  return std::pow(std::sqrt(critical.t) * c * critical.p * sum, 2.0 / 3) * scale;
}

}  // namespace

void set_up_surface_tension_1(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETST1", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  SurfaceTension& model = surface_tension[slot] = {};
  std::string_view unused;
  file.read(fluid.stn_limits.t_min);
  file.read(fluid.stn_limits.t_max);
  file.read_line(unused);
  file.read_line(unused);
  file.read(model.stn_terms);
  file.read_line(unused);
  // Tested before the loop, since the count comes from the file and the arrays hold `max_terms`
  // entries.
  const bool fits = model.stn_terms >= 0 && model.stn_terms <= SurfaceTension::max_terms;
  for (std::size_t i = 0; fits && i < std::size_t(model.stn_terms); ++i) {
    file.read(model.stn_sigma[i], model.stn_expo[i]);
  }
  if (!file.failed() && fits) return;
  // Reached by a failed read or an impossible count. With the code "NUL", later calls for this
  // slot end in error 99 instead of using partial coefficients.
  model = {};
  fluid.stn_model = "NUL";
  refuse_section("SETST1", 101, report);
}

// The order of the checks matters: `tau` means something only once the critical point is found and
// lies at or above `t`. At 270 K with a critical temperature of 300 K it is 0.1. The density is
// used for mixtures only.
double surface_tension_at(double t, double d, const Composition& x, ErrorReport& report) {
  report.clear();
  CriticalPoint critical;
  ErrorReport reason;
  find_critical_point(x, critical, reason);
  if (reason.number != 0) {
    report.set(160, join({"[STN error 160] ", reason.message()}));
    return 0;
  }
  if (t > critical.t) {
    report.set(121, join({"[STN error 121] temperature input to surface tension routine is greater than critical ",
                          "temperature; T =", scientific(t), " K, Tcrit =", scientific(critical.t), " K."}));
    return 0;
  }
  const double tau = 1 - t / critical.t;
  return fluid_state.ncomp == 1 ? component_surface_tension(1, tau, report) : mixture_tension(t, d, x, tau, report);
}

double find_surface_tension(double t, double& d_liquid, const Composition& x, ErrorReport& report) {
  report.clear();
  // Zero, negative and not-a-number densities all ask for the bubble point at `t`. The density
  // found goes back to the caller through `d_liquid`, even when the search reports an error.
  if (!(d_liquid > 0)) {
    SaturationState bubble;
    ErrorReport reason;
    find_saturation_at_temperature(t, x, liquid_phase, bubble, reason);
    d_liquid = bubble.d_liquid;
    // Only positive numbers stop the calculation; after a warning the density found is still used.
    if (reason.number > 0) {
      report.set(reason.number, join({"[SURFT error", whole(reason.number, 3), "] ", reason.message()}));
      return 0;
    }
  }
  return surface_tension_at(t, d_liquid, x, report);
}

}  // namespace reffluid
