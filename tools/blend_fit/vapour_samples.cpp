/*
 * Walks down one isobar from 300 °C to the dew line, asks the reference equations for the state
 * and transport properties at each point, and returns the samples in rising temperature. An empty
 * result means that the saturation fit failed or that not even the hottest point was found.
 */
#include "blend_fit/vapour_samples.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/density.h"
#include "reffluid/transport/transport.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/blend_fits.h"
#include "refrig/mixtures/reference_fluid_bridge.h"

std::vector<VapourSample> sample_isobar(Int medium, double pressure, int count) {
  constexpr double highest = 300, gas_constant = 8.3145;
  Status status = 0;
  Real p = Real(pressure), dew = 0, dew_enthalpy = 0;
  refrig::current_slot().bubble_side = false;
  refrig::find_blend_saturation(refrig::BlendGiven::pressure, medium, p, dew, dew_enthalpy, status);
  if (status) return {};

  const reffluid::Composition x = refrig::reference_composition();
  const double molar_mass = refrig::current_slot().molar_mass;
  std::vector<VapourSample> samples;
  double density =
      0;  // mol/L; each point starts from its warmer neighbour, so that the search stays on the vapour side
  for (int i = count - 1; i >= 0; --i) {
    // The square crowds the points: with 60 points and a dew line at 0 °C, the coldest step is
    // 0.09 K and the hottest 10 K.
    const double share = double(i) / (count - 1);
    const double celsius = dew + (highest - dew) * share * share, kelvin = celsius + base::zero_celsius;
    const double warmer = density;
    reffluid::ErrorReport report;
    reffluid::find_phase_density(kelvin, pressure / 1000, x, reffluid::vapour_phase, density > 0, density, report);
    // Such a jump from the warmer neighbour means that the search has landed on the liquid. The
    // warmer samples are kept.
    const bool liquid = warmer > 0 && density > 1.6 * warmer;
    if (report.number > 0 || liquid) break;
    const reffluid::ThermalState state = reffluid::thermal_state(kelvin, density, x);
    double viscosity = 0, conductivity = 0;
    reffluid::find_transport_properties(kelvin, density, x, viscosity, conductivity, report);
    const double compressibility = pressure / 1000 / (density * gas_constant * kelvin);
    // A compressibility of 0.6 or more gives 1, while 0.5 gives only 0.33.
    const double importance = std::min(1.0, std::pow(compressibility / 0.6, 6));
    samples.push_back({pressure, celsius, dew, dew_enthalpy, density * molar_mass, state.h / molar_mass,
                       state.s / molar_mass, state.cp / molar_mass, viscosity / 10, conductivity, importance});
  }
  std::reverse(samples.begin(), samples.end());
  return samples;
}
