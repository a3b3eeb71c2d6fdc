#pragma once
#include "hxcore/common/cards.h"
#include "hxcore/common/fits.h"

// The channel model knows a fluid only by its card. A `PropertyTable` is that card with curves through its rows.

namespace hxcore {

/// The temperatures in which the curves are trusted: those of the rows and a margin.
struct Range {
  double low = 0, high = 0;

  bool holds(double x) const { return x >= low && x <= high; }
  double clamp(double x) const { return std::min(std::max(x, low), high); }
};

/// A mixture at eleven points from its dew end to its bubble end.
struct MixtureTable {
  struct Liquid {
    Points density, heat_capacity, conductivity, viscosity, flow_index;  // over `temperature`
    double boiling_range;                                                // K
  };

  Points quality, temperature;
  // over `quality`
  Points molar_mass, surface_tension, latent_heat, heat_capacity, conductivity, viscosity;
  Points gas_resistance, heat_ratio;  // R and fid, see `CondensationCorrection`
  Points temperature_per_bar, critical_temperature, critical_pressure;

  Liquid liquid[2];
  Points first_liquid_share;  // by mass
  bool has_two_liquids;
  double dew_end_pressure, bubble_end_pressure;

  /// Where the last vapour is gone; a point behind that may be subcooled liquid.
  double bubble_end_temperature() const { return quality[9] == 0 ? temperature[9] : temperature[10]; }
};

struct PropertyTable {
  TableKind kind;
  Range vapour_range, liquid_range, gas_range;
  double critical_pressure;     // bar; not positive: no equation of state
  double critical_temperature;  // °C; without an equation of state the density of the vapour
  double molar_mass;

  // Saturation, over the temperature. The pressure is that of the bubble line.
  VapourPressure vapour_pressure;
  LatentHeat latent_heat;
  Parabola surface_tension, vapour_heat_capacity, vapour_conductivity, vapour_viscosity;
  Parabola glide;  // from bubble to dew point

  // Liquid, over the temperature and, with nine rows, the quality.
  Surface liquid_density, liquid_heat_capacity, liquid_conductivity, flow_index;
  ExponentialSurface liquid_viscosity;
  Surface boiling_point_elevation;
  bool liquid_depends_on_quality;

  // Gas, over the temperature and, with nine rows, the pressure.
  Surface gas_heat_capacity, gas_conductivity, gas_viscosity;

  MixtureTable mixture;

  bool can_change_phase() const { return kind == TableKind::two_phase || kind == TableKind::mixture; }
  // A tenth of a kelvin makes no blend.
  bool has_glide() const { return glide.c0 + glide.c1 + glide.c2 > 0.1; }
  bool has_elevation() const {
    return boiling_point_elevation.c0.c0 + boiling_point_elevation.c1.c0 + boiling_point_elevation.c0.c1 > 0.1;
  }
};

/// The card has the rows that its kind needs: `ReadCards` sees to that.
PropertyTable BuildPropertyTable(const FluidCard& card);

}  // namespace hxcore
