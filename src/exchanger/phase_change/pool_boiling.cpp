/*
 * Finds the coefficient of refrigerant that boils around a horizontal tube, with a law chosen by
 * the kind of tube. The entry function checks the inputs, gathers the properties in base units in
 * one state and hands it to the law for plain, low-finned or enhanced tubes. The special tube
 * branches off earlier to a table of measured refrigerants. Both finned laws end in a common fin
 * efficiency, whose 0 for unusable measures becomes a failure status in the final test.
 */
#include "exchanger/phase_change/pool_boiling.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "exchanger/common/formulas.h"
#include "records/medium_codes.h"
#include "refrig/common/property_models.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/liquid.h"

namespace exchanger {
namespace {

using records::TubeRecord;

/// What the correlations make of the refrigerant.
struct BoilingState {
  double liquid_density, vapour_density;  // kg/m³
  double latent_heat;                     // J/kg
  double heat_capacity;                   // J/(kg K)
  double conductivity;                    // W/(m K)
  double surface_tension;                 // N/m
  double reduced_pressure;
  double kelvin;
  double flux;  // W/m²
};

/// Stephan's form for plain tubes.
double plain_coefficient(Int refrigerant, const BoilingState& s) {
  const double constant = refrigerant == records::medium::r717 ? 0.00155 : 0.00185;
  const double group = std::sqrt(s.liquid_density) * s.latent_heat * s.conductivity * s.heat_capacity *
                       s.vapour_density / (3.132092 * s.kelvin);
  const double lift = (1 - s.vapour_density / s.liquid_density) * s.surface_tension;
  return constant * std::cbrt(group) / std::sqrt(lift) * std::pow(s.flux, 2.0 / 3);
}

/// `coefficient` as the whole finned surface reaches it; `height` is that of a straight fin with the same efficiency. 0
/// when the fins have no measures.
double with_fins(const TubeRecord& tube, double coefficient, double height) {
  const double z = std::sqrt(2 * coefficient / (double(tube.fin_conductivity) * tube.fin_thickness)) * height;
  // tanh(z) / z is the efficiency of a straight fin and lowers only the finned share: z = 1 gives
  // 0.76, and with a share of 0.8 the surface keeps 0.81 of the coefficient. The test on z also
  // catches NaN.
  return z > 0 ? (1 - (1 - std::tanh(z) / z) * tube.fin_share) * coefficient : 0;
}

double low_fin_coefficient(const TubeRecord& tube, double plain) {
  const double root = tube.root_diameter, ratio = tube.outer_diameter / root;
  const double fin_height = (tube.outer_diameter - root) / 2;
  // A round fin acts like a straight one that is somewhat higher: 16 mm at the root and 19 mm
  // outside make a fin of 1.5 mm that counts as 1.59 mm.
  const double straight_height = root / 2 * (ratio - 1) * (1 + 0.35 * std::log(ratio));
  return with_fins(tube, 1.25 * plain * std::sqrt(fin_height / tube.fin_pitch), straight_height);
}

/// Kinds 3 and 9, or 4 and 8: how the measured tubes differ from the common law.
double enhancement(Int kind, double flux) {
  const double common =
      flux < 6000 ? 1.5 + 0.00006 * flux : std::exp(0.8089711 - 879.3748 / flux - 1074995 / (flux * flux));
  // The correction fades out at its limit: at 14000 W/m² the bracket is 1.17 - 0.17 = 1, so these
  // kinds join the common law without a step.
  if (kind == 3 || kind == 9) return flux < 14000 ? common * (1.17 - 0.00001214286 * flux) : common;
  return std::max(common / std::max(0.88 + 0.000011875 * flux, 1.75), 1.05);
}

double enhanced_coefficient(Int kind, const TubeRecord& tube, const BoilingState& s, double viscosity, Int tubes) {
  const double outer = tube.outer_diameter, root = tube.root_diameter;
  const double capillary = std::sqrt(s.surface_tension / (9.81 * (s.liquid_density - s.vapour_density)));
  // Total outer surface over that of a bare tube of the root diameter: 19 and 16 mm, fins 0.4 mm
  // thick, a share of 0.9 and a pitch of 1.35 mm give 120.2 / 38.88 = 3.1.
  const double surface = (outer * outer - root * root + 2 * double(tube.fin_thickness) * outer) /
                         (2 * double(tube.fin_share) * tube.fin_pitch * root);
  const double drag = viscosity * s.latent_heat;
  const double flux_exponent =
      0.75 * std::pow(surface, -0.114) * std::pow(s.reduced_pressure, 0.088 * std::pow(surface, -0.25));
  const double temperature_exponent = 0.75 * std::pow(surface, -0.13 * std::pow(s.reduced_pressure, -0.28));
  // The flux belongs to the group flux · capillary / drag, so both parts need the same exponent;
  // the flux itself is multiplied in only when the coefficient is formed below.
  const double base = 230 * (s.conductivity / capillary) * std::pow(surface, 0.1) *
                      std::pow(s.kelvin * s.conductivity / drag, temperature_exponent) *
                      std::pow(capillary / drag, flux_exponent) * std::pow(3e-7 / capillary, 0.133);
  // A single tube reaches 0.50 of the law and about 33 tubes reach 1. Counts below 1 are taken as
  // 1 to keep the logarithm defined.
  const double bundle = 0.144245 * std::log(std::max(tubes, 1)) + 0.495797;
  const double coefficient = bundle * enhancement(kind, s.flux) * base * std::pow(s.flux, flux_exponent);
  return with_fins(tube, coefficient, root / 2 * (outer / root - 1));
}

// These kinds need the liquid viscosity. A kind added here falls into the last branch of
// enhancement unless it is named there too.
bool is_enhanced(Int kind) {
  return kind == 3 || kind == 4 || kind == 8 || kind == 9;
}

bool inputs_are_complete(Int kind, const TubeRecord& tube, const PoolBoiling& b) {
  const auto& s = b.saturated;
  if (!all_positive(s.evaporating_liquid_conductivity, s.latent_heat, s.evaporating_liquid_volume,
                    s.evaporating_vapour_volume, s.evaporating_liquid_heat_capacity, b.area, tube.outer_diameter,
                    tube.root_diameter) ||
      !(b.capacity >= 0))
    return false;
  const bool finned = kind != outer_kind::plain && kind != outer_kind::special;
  return !finned || all_positive(tube.fin_pitch, tube.fin_thickness, tube.fin_conductivity, tube.fin_share);
}

}  // namespace

Real pool_boiling_coefficient(Int kind, const TubeRecord& tube, const PoolBoiling& boiling, Status& status) {
  const auto& v = boiling.saturated;
  status = 2;
  if (!inputs_are_complete(kind, tube, boiling)) return 0;
  const Real critical_pressure = refrig::critical_pressure(boiling.refrigerant);
  const Real surface_tension =
      refrig::surface_tension(boiling.refrigerant, boiling.saturation_temperature, v.evaporating_liquid_volume);
  status = 1;
  if (!(surface_tension > 0)) return 0;
  if (kind == outer_kind::special) {
    const Real coefficient = special_tube_boiling_coefficient(
        boiling.refrigerant, v.evaporating_pressure, critical_pressure, boiling.capacity, boiling.area, status);
    // The special tube numbers its failures the other way round, 1 for an input and 2 for the
    // refrigerant, so the codes are swapped.
    status = status == 1 ? 2 : status == 2 ? 1 : status;
    return coefficient;
  }

  BoilingState state;
  state.liquid_density = 1.0 / v.evaporating_liquid_volume;
  state.vapour_density = 1.0 / v.evaporating_vapour_volume;
  state.latent_heat = v.latent_heat * 1000.0;
  state.heat_capacity = v.evaporating_liquid_heat_capacity * 1000.0;
  state.conductivity = v.evaporating_liquid_conductivity;
  state.surface_tension = surface_tension;
  state.reduced_pressure = critical_pressure > 0 ? v.evaporating_pressure / double(critical_pressure) : 0;
  state.kelvin = boiling.saturation_temperature + 273.16;
  state.flux = boiling.capacity * 1000.0 / boiling.area;
  double coefficient = 0;
  if (is_enhanced(kind)) {
    Status member;
    const Real viscosity =
        refrig::liquid_viscosity(boiling.refrigerant, boiling.saturation_temperature, status, member);
    if (status != 0) {
      status = status == refrig::no_model ? 1 : 2;
      return 0;
    }
    coefficient = enhanced_coefficient(kind, tube, state, viscosity, boiling.tubes);
  } else {
    coefficient = plain_coefficient(boiling.refrigerant, state);
    if (kind == outer_kind::low_fins) coefficient = low_fin_coefficient(tube, coefficient);
    // Other kinds end as 0, which the last test reports as status 2.
    if (kind != outer_kind::low_fins && kind != outer_kind::plain) coefficient = 0;
  }
  // A plain tube without heat load has a coefficient of 0, and that counts as success; finned
  // kinds fail then.
  const bool no_heat = boiling.capacity == 0 && kind == outer_kind::plain;
  status = std::isfinite(coefficient) && (coefficient > 0 || no_heat) ? 0 : 2;
  return status == 0 ? Real(coefficient) : 0;
}

Real special_tube_boiling_coefficient(Int refrigerant, Real pressure, Real critical_pressure, Real capacity, Real area,
                                      Status& status) {
  constexpr struct {
    Int refrigerants[5];
    double factor, exponent;  // of the heat flux in W/m²
  } measured[] = {
      {{6}, 709.476, 0.337},
      {{14}, 150.66, 0.487},
      {{51, 61, 15}, 75.221, 0.461},
      {{52, 62, 17}, 104.37, 0.449},
      {{53, 63, 18, 55, 67}, 610.62, 0.317},
  };
  status = 1;
  if (!(pressure > 0) || !(critical_pressure > pressure) || !(capacity > 0) || !(area > 0)) return 0;
  status = 2;
  // Short rows are filled up with zeros, so without the test for > 0 a refrigerant code of 0 would
  // match one of them.
  const auto row = std::ranges::find_if(
      measured, [=](const auto& r) { return refrigerant > 0 && std::ranges::count(r.refrigerants, refrigerant) > 0; });
  if (row == std::end(measured)) return 0;
  status = 0;
  const double p = double(pressure) / critical_pressure;
  // The input test keeps p below 1, where 1 / (1 - p) has its pole. At p = 0.1 the sum is 0.644 +
  // 0.361, so the pressure factor is about 1 there.
  const double by_pressure = 1.2 * std::pow(p, 0.27) + p * (2.5 + 1 / (1 - p));
  return Real(0.85 * row->factor * by_pressure * std::pow(capacity * 1000.0 / area, row->exponent));
}

}  // namespace exchanger
