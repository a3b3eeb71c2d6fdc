// The state of one stream at eleven points along the exchanger, equal steps of heat apart within each zone.
#pragma once

#include "hxplate/types/values.h"

namespace hxplate {

/// Point 0 is the side's own inlet and point 10 its outlet, on both sides. °C, Pa, W, kg/m³, J/(kg K), W/(m K),
/// mPa s, J/kg. A single-phase side keeps its stream, a gas too, in the liquid columns.
struct SideProfile {
  /// Stands for a vapour fraction that changes while the temperature does not.
  static constexpr float infinite_diffusion = 1e8f;

  Points temperature = no_points;
  Points liquidTemperature = no_points;  ///< the stream's temperature unless the design sets another
  Points molecularWeight = no_points;    ///< of the vapour, kg/kmol
  Points vapourSpecificHeat = no_points;
  Points vapourDensity = no_points;
  Points vapourConductivity = no_points;
  Points vapourViscosity = no_points;
  Points liquidDensity = no_points;
  Points liquidConductivity = no_points;
  Points liquidViscosity = no_points;
  Points latentHeat = no_points;
  Points mixtureDensity = no_points;  ///< of liquid and vapour flowing at one speed
  Points mixtureViscosity = no_points;
  Points dewTemperature = no_points;  ///< where liquid can exist: the stream's, but saturation in superheated vapour
  Points liquidSpecificHeat = no_points;
  Points vapourFraction = no_points;  ///< molar; 2 marks superheated vapour and -1 subcooled liquid
  Points weightQuality = no_points;   ///< the same by mass
  Points heatLoad = no_points;        ///< counted from the inlet on the hot side, from the outlet on the cold side
  Points pressure = no_points;
  Points criticalTemperature = no_points;  ///< of the vapour's composition
  Points criticalPressure = no_points;
  /// Latent over sensible heat of the vapour; for one vapour among inert gases its diffusion coefficient, m²/s,
  /// unless the item asks for prorated resistances.
  Points diffusion = no_points;
  Points diffusionCorrection = no_points;  ///< for the inert gases' share in the vapour; 1 or more
};

}  // namespace hxplate
