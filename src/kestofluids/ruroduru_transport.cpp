/*
 * Evaluates the transport properties of the loaded refrigerant from its table of correlations in
 * temperature. For a gas, `region_of` first decides whether the saturated or the dilute
 * correlation is enough; a dense gas gets the dilute value plus a term that depends on its reduced
 * density. Nothing here loads a refrigerant, so one must have been selected before any call.
 */
#include "kestofluids/ruroduru_transport.h"

#include <cassert>
#include <optional>

#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/units.h"
#include "ruroduru_transport_tables.h"

namespace kestofluids {
namespace {

constexpr double conductivity_to_us = 0.57816;

double correlation(transport::Property property, double t) {
  // Indices count from 1 and 0 means that none is loaded, which would read in front of the table.
  // The check is gone in builds with NDEBUG.
  assert(loaded.index != 0);
  return transport_tables[loaded.index - 1][property].at(kelvin(t));
}

enum class Region { saturated, dilute, dense };

constexpr Real atmosphere = 14.696f;  // psia; callers state it in four bytes too

Region region_of(double p, double t) {
  // Both sides are in atmospheres. This test must come first, because the dew curve has no
  // temperature to offer above the critical pressure.
  if (p / 14.696 > loaded.Pc / 101325.0) return Region::dense;
  // With a dew point of 40 °F, gas at 50 °F still counts as saturated; at 51 °F the pressure
  // decides.
  if (std::abs(dew_temperature(p) - t) <= 10) return Region::saturated;
  return p <= atmosphere ? Region::dilute : Region::dense;
}

double reduced_density(double p, double t) {
  return loaded.vc * volume_to_us / volume_of_pt(p, t);
}

/// What the density adds to the reduced viscosity, after Jossi, Stiel and Thodos.
double nonpolar_excess(double r) {
  // The result is 10,000 times the excess times xi; `gas_viscosity` divides both out.
  return std::pow(1.0230 + r * (0.23364 + r * (0.58533 + r * (-0.40758 + r * 0.093324))), 4) - 1;
}

/// The same after Stiel and Thodos, who give only two points beyond 2.6.
std::optional<double> polar_excess(double r) {
  if (r <= 0.1) return 1.656 * std::pow(r, 1.111);
  if (r <= 0.9) return 0.0607 * std::pow(9.045 * r + 0.63, 1.739);
  if (r < 2.6) {
    const double delta = r < 2.2 ? 0 : 0.000475 * std::pow(r * r * r - 10.65, 2);
    // At r = 1 this is 10^(4 - 10^0.5434), about 3.2.
    return std::pow(10, 4 - std::pow(10, 0.6439 - 0.1005 * r - delta));
  }
  // Compared in four bytes, so that a density computed with a rounding error in eight can still
  // match. Others from 2.6 up, such as 2.7, have no value.
  if (Real(r) == 2.8f) return 90;
  if (Real(r) == 3.0f) return 250;
  return std::nullopt;
}

/// What the density adds to the reduced conductivity, after Stiel and Thodos.
double conductivity_excess(double r) {
  if (r <= 0.5) return 0.0122 * (std::exp(0.535 * r) - 1);
  if (r <= 2.0) return 0.0114 * (std::exp(0.67 * r) - 1.069);
  // Unlike the viscosity, the conductivity is still extrapolated after the box.
  if (r > 2.8) show_switched_message("Message from TKPT", "Conductivity out of range.");
  return 0.0026 * (std::exp(1.155 * r) + 2.016);
}

}  // namespace

double liquid_cp(double t) {
  return correlation(transport::liquid_cp, t) * 1000 * heat_capacity_to_us;
}
double liquid_viscosity(double t) {
  return correlation(transport::liquid_viscosity, t);
}
double dilute_gas_viscosity(double t) {
  return correlation(transport::gas_viscosity, t);
}
double vapour_viscosity(double t) {
  return correlation(transport::vapour_viscosity, t);
}
double liquid_conductivity(double t) {
  return correlation(transport::liquid_conductivity, t) * conductivity_to_us;
}
double dilute_gas_conductivity(double t) {
  return correlation(transport::gas_conductivity, t) * conductivity_to_us;
}
double vapour_conductivity(double t) {
  return correlation(transport::vapour_conductivity, t) * conductivity_to_us;
}

double surface_tension(double t) {
  // Reaches 0 at the critical temperature. Beyond it x is negative, and a fractional power of it
  // is not a number.
  const double x = 1 - kelvin(t) / loaded.Tc;
  return loaded.sigma0 * std::pow(x, loaded.sigma_n) * (1 + loaded.sigma_c1 * x);
}

double gas_viscosity(double p, double t) {
  const Region region = region_of(p, t);
  if (region != Region::dense) return region == Region::saturated ? vapour_viscosity(t) : dilute_gas_viscosity(t);
  const double r = reduced_density(p, t);
  const auto excess = loaded.polarity < 0.1f ? nonpolar_excess(r) : polar_excess(r);
  if (!excess) {
    show_message("Message from VIPT", "Gas viscosity out of range");
    return 0;
  }
  // With M = 100, Tc = 370 K and Pc = 40 atm, xi is 0.0229, and an excess of 3.2 adds 3.2 / 229 =
  // 0.014 mPa s.
  const double xi = std::pow(loaded.Tc / (std::pow(loaded.M, 3) * std::pow(loaded.Pc / 101325.98, 4)), 1.0 / 6);
  return dilute_gas_viscosity(t) + *excess / (xi * 10000);
}

double gas_conductivity(double p, double t) {
  const Region region = region_of(p, t);
  if (region != Region::dense) return region == Region::saturated ? vapour_conductivity(t) : dilute_gas_conductivity(t);
  // Enters below in the fifth power: 0.28 instead of 0.27 cuts the density term by a sixth.
  const double Zc = double(loaded.vc) * loaded.Pc / (double(loaded.R) * loaded.Tc);
  const double gamma = 210 * std::pow(loaded.Tc * std::pow(loaded.M, 3) / std::pow(loaded.Pc * 1e-5, 4), 1.0 / 6);
  return dilute_gas_conductivity(t) + 0.578176 * conductivity_excess(reduced_density(p, t)) / (gamma * std::pow(Zc, 5));
}

}  // namespace kestofluids
