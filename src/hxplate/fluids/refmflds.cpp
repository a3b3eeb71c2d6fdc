/*
 * Answers property requests by bringing the fluid into the equation library, finding the state
 * that the selector calls for, and evaluating the property there. Both entry functions begin with
 * `load`, because the later library calls name no fluid and work on what was loaded last. `loaded`
 * mirrors that and keeps the last dew point, so calls must come one after another, and alternating
 * between two fluids loads anew each time. Functions here pass T in °C and `p` in Pa, while
 * `SaturationState` and the dew point keep K and kPa.
 */
#include "hxplate/fluids/refmflds.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "hxplate/fluids/fitted_properties.h"
#include "platform/paths.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/setup/fluid_setup.h"
#include "reffluid/transport/surface_tension.h"
#include "reffluid/transport/transport.h"

namespace hxplate {
namespace {

using reffluid::Composition;
using reffluid::ErrorReport;
using reffluid::liquid_phase;
using reffluid::SaturationState;
using reffluid::vapour_phase;

constexpr double kilo = 1000;

struct FluidFile {
  int number;
  const char* name;
};
// A component of a blend needs an entry here as well. A number without one, such as 4, ends in "no
// fluid file".
constexpr FluidFile fluid_files[] = {
    {1, "R11"},       {2, "R12"},      {3, "R13"},     {5, "R14"},      {7, "R22"},       {8, "R23"},
    {9, "R32"},       {10, "R113"},    {11, "R114"},   {12, "R115"},    {16, "R125"},     {18, "R134A"},
    {22, "R143A"},    {23, "R152A"},   {24, "ETHANE"}, {25, "PROPANE"}, {26, "PROPYLEN"}, {32, "BUTANE"},
    {33, "ISOBUTAN"}, {34, "AMMONIA"}, {35, "CO2"},    {42, "R116"},
};

/// This library has the equations' state for itself.
struct {
  std::string folder;
  std::vector<int> components;
  // The dew point that was asked for last: a table asks for several temperatures at one pressure.
  double dew_pressure = not_given;
  Composition dew_composition{};
  std::optional<double> dew;  // K
} loaded;

/// Loads the components unless they were the last ones, and answers their mole fractions.
std::optional<Composition> load(std::span<const BlendComponent> blend, const std::string& folder, std::string& error) {
  Composition by_mass{}, by_mole{};
  for (std::size_t i = 0; i < blend.size(); ++i) by_mass[i] = blend[i].massFraction;
  // Mass fractions are not compared: another mixture of the same components needs no loading, just
  // its own mole fractions.
  if (folder != loaded.folder || !std::ranges::equal(blend, loaded.components, {}, &BlendComponent::number)) {
    // Emptied before anything can fail, so that a failed load is tried again at the next call.
    // This also drops the dew point: pure fluids share one composition, 1 and then zeros, so the
    // next fluid would otherwise be given the dew point of the one before it at equal pressure.
    loaded = {};
    std::vector<std::string> host_files;
    for (const BlendComponent& component : blend) {
      const auto file = std::ranges::find(fluid_files, component.number, &FluidFile::number);
      if (file == std::end(fluid_files)) {
        error = "no fluid file";
        return {};
      }
      host_files.push_back(platform::host_path(folder + file->name + ".fld"));
    }
    reffluid::ModelCode reference_state = "DEF";
    ErrorReport report;
    reffluid::load_fluid_system(host_files, platform::host_path(folder + "HMX.BNC"), reference_state, report);
    constexpr int estimated_mixing = -117;
    // Other negative numbers are refused too, while the state functions below accept any number up
    // to 0.
    if (report.number != 0 && report.number != estimated_mixing) {
      error = report.text;
      return {};
    }
    loaded.folder = folder;
    for (const BlendComponent& component : blend) loaded.components.push_back(component.number);
  }
  reffluid::convert_to_mole_fractions(by_mass, by_mole);
  return by_mole;
}

// `phase` tells which phase has the composition `x`: with the liquid the result is the bubble
// point, with the vapour the dew point. For a pure fluid the two coincide.
std::optional<SaturationState> saturated_at_temperature(double T, const Composition& x, Int phase) {
  if (!given(T)) return {};
  SaturationState state;
  ErrorReport report;
  reffluid::find_saturation_at_temperature(T + zero_celsius, x, phase, state, report);
  return report.number <= 0 && state.p > 0 ? std::optional(state) : std::nullopt;
}

std::optional<SaturationState> saturated_at_pressure(double p, const Composition& x, Int phase) {
  if (!given(p)) return {};
  SaturationState state;
  ErrorReport report;
  reffluid::find_saturation_at_pressure(p / kilo, x, phase, state, report);
  return report.number <= 0 && state.t > 0 ? std::optional(state) : std::nullopt;
}

/// K
std::optional<double> dew_temperature(double p, const Composition& x) {
  // A failed search is kept as well, as an empty value, so it is not repeated for the next
  // temperature.
  if (p != loaded.dew_pressure || x != loaded.dew_composition) {
    const auto dew = saturated_at_pressure(p, x, vapour_phase);
    loaded.dew_pressure = p;
    loaded.dew_composition = x;
    loaded.dew = dew ? std::optional(dew->t) : std::nullopt;
  }
  return loaded.dew;
}

/// mol/l
std::optional<double> vapour_density(double T, double p, const Composition& x) {
  double density = 0;
  ErrorReport report;
  reffluid::find_phase_density(T + zero_celsius, p / kilo, x, vapour_phase, 0, density, report);
  return report.number <= 0 ? std::optional(density) : std::nullopt;
}

// An empty density comes out as not given, so callers can hand over the result of `vapour_density`
// without testing it.
double property_of_phase(Selector selector, double T, std::optional<double> density, const Composition& x) {
  if (!density) return not_given;
  const double kelvin = T + zero_celsius;
  // mol/l times g/mol is kg/m³: 0.05 mol/l at 100 g/mol is 5 kg/m³.
  if (selector == Selector::liquid_density || selector == Selector::vapour_density)
    return *density * reffluid::mixture_molar_mass(x);
  // J/(mol K) times 1000 over g/mol is J/(kg K): 80 at 100 g/mol becomes 800.
  if (selector == Selector::liquid_specific_heat || selector == Selector::vapour_specific_heat)
    return reffluid::heat_capacities(kelvin, *density, x).cp * kilo / reffluid::mixture_molar_mass(x);

  // What remains is a viscosity or a conductivity. Both start at 0, so a value that the library
  // leaves untouched comes out as not given.
  double viscosity = 0, conductivity = 0;
  ErrorReport report;
  reffluid::find_transport_properties(kelvin, *density, x, viscosity, conductivity, report);
  const bool viscous = selector == Selector::liquid_viscosity || selector == Selector::vapour_viscosity;
  const double value = viscous ? viscosity / kilo : conductivity;
  return value > 0 ? value : not_given;
}

double surface_tension(double T, const Composition& x) {
  if (!given(T)) return not_given;
  double density = 0;
  ErrorReport report;
  const double tension = reffluid::find_surface_tension(T + zero_celsius, density, x, report);
  return report.number <= 0 ? tension : not_given;
}

// Above the dew point the vapour is taken at T and `p`. Otherwise, or without a pressure, it is
// the saturated vapour at T, whatever `p` says. Where T has no saturation state, as above the
// critical point, the density at T and `p` is the last resort.
double pure_vapour_property(Selector selector, double T, double p, const Composition& x) {
  const auto dew = given(T) && given(p) ? dew_temperature(p, x) : std::nullopt;
  if (dew && T + zero_celsius > *dew) return property_of_phase(selector, T, vapour_density(T, p, x), x);
  if (const auto saturated = saturated_at_temperature(T, x, vapour_phase))
    return property_of_phase(selector, T, saturated->d_vapour, x);
  return given(T) && given(p) ? property_of_phase(selector, T, vapour_density(T, p, x), x) : not_given;
}

double saturated_property(Selector selector, double T, const Composition& x) {
  const auto state = saturated_at_temperature(T, x, liquid_phase);
  if (!state) return not_given;
  if (selector == Selector::saturation_pressure) return state->p * kilo;
  if (selector != Selector::latent_heat) return property_of_phase(selector, T, state->d_liquid, x);
  const double molar =
      reffluid::phase_enthalpy(state->t, state->d_vapour, x) - reffluid::phase_enthalpy(state->t, state->d_liquid, x);
  return molar * kilo / reffluid::mixture_molar_mass(x);
}

// Both points are taken at the bubble point's pressure, which the state holds in kPa and the
// second search wants in Pa.
double blend_glide(double T, double p, const Composition& x) {
  const auto bubble =
      given(p) ? saturated_at_pressure(p, x, liquid_phase) : saturated_at_temperature(T, x, liquid_phase);
  const auto dew = bubble ? saturated_at_pressure(bubble->p * kilo, x, vapour_phase) : std::nullopt;
  return dew ? dew->t - bubble->t : not_given;
}

double blend_vapour_specific_heat(double T, double p, const Composition& x) {
  constexpr Selector selector = Selector::vapour_specific_heat;
  if (!given(p)) {
    const auto dew = saturated_at_temperature(T, x, vapour_phase);
    return dew ? property_of_phase(selector, T, dew->d_vapour, x) : not_given;
  }
  const auto dew = dew_temperature(p, x);
  // Exactly at the dew point the vapour counts as dry. Below it the answer is not given, upon
  // which `ReferenceFluid` asks again without a pressure and so for the saturated vapour.
  if (!dew || T + zero_celsius < *dew) return not_given;
  return property_of_phase(selector, T, vapour_density(T, p, x), x);
}

}  // namespace

double pure_fluid_property(double T, double p, int number, const std::string& folder, Selector selector,
                           std::string& error) {
  // A pure fluid is loaded as a blend of one component, so both entry functions share `load` and
  // what it keeps.
  const BlendComponent alone[] = {{number, 1}};
  const auto x = load(alone, folder, error);
  if (!x) return not_given;
  switch (selector) {
    case Selector::saturation_temperature: {
      const auto state = saturated_at_pressure(p, *x, liquid_phase);
      return state ? state->t - zero_celsius : not_given;
    }
    case Selector::vapour_density:
    case Selector::vapour_conductivity:
    case Selector::vapour_specific_heat:
    case Selector::vapour_viscosity:
      return pure_vapour_property(selector, T, p, *x);
    case Selector::surface_tension:
      return surface_tension(T, *x);
    case Selector::glide:
      return 0;
    default:
      return saturated_property(selector, T, *x);
  }
}

double blend_property(std::span<const BlendComponent> blend, const std::string& folder, double T, double p,
                      Selector selector, std::string& error) {
  // Loading comes before the choice of selector, so even a selector that has no answer here
  // reports a load error.
  const auto x = load(blend, folder, error);
  if (!x) return not_given;
  if (selector == Selector::glide) return blend_glide(T, p, *x);
  if (selector == Selector::surface_tension) return surface_tension(T, *x);
  if (selector == Selector::vapour_specific_heat) return blend_vapour_specific_heat(T, p, *x);
  return not_given;
}

}  // namespace hxplate
