#pragma once
#include <span>
#include <string>

#include "hxplate/types/values.h"

// The reference equations of state in the plate library's terms: °C, Pa, per kg, mPa s. Fluids go by number; their
// files lie in `folder`, which ends in a backslash. A value that does not exist is not given; `error` gets a text only
// when a fluid cannot be loaded. The last fluid stays loaded.

namespace hxplate {

enum class Selector {
  saturation_pressure = 0,
  saturation_temperature = 1,
  liquid_density = 2,
  vapour_density = 3,
  liquid_conductivity = 4,
  vapour_conductivity = 5,
  liquid_specific_heat = 6,
  vapour_specific_heat = 7,
  liquid_viscosity = 8,
  vapour_viscosity = 9,
  latent_heat = 10,
  surface_tension = 11,
  glide = 19,
};

/// The liquid is saturated at T. So is the vapour, unless `p` lies below the saturation pressure.
double pure_fluid_property(double T, double p, int number, const std::string& folder, Selector selector,
                           std::string& error);
constexpr auto PURE_FLUID = pure_fluid_property;

struct BlendComponent {
  int number = 0;
  double massFraction = 0;
};

/// Of a blend: the glide at `p`, or without one at the bubble pressure of T; the surface tension at T; the specific
/// heat of the vapour at T and `p` unless that is wet, or without a pressure of the saturated vapour.
double blend_property(std::span<const BlendComponent> blend, const std::string& folder, double T, double p,
                      Selector selector, std::string& error);
constexpr auto REF_CALC_MIXT = blend_property;

}  // namespace hxplate
