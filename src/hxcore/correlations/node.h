#pragma once
#include "hxcore/common/cards.h"
#include "hxcore/common/property_values.h"

// What the correlations work on: the fixed data of a stretch of the plate, and all that is known at one node of it.

namespace hxcore {

/// One side of a stretch.
struct SideChannel : LocalChannel {
  /// The cards' friction constants hold the whole channel's loss; this factor makes Fanning factors of them.
  double friction_multiplier;
  PrandtlFactor prandtl;
  WallViscosity wall;
  const PropertyTable* table;
  int channels;
  double flow;     // kg/s through one channel
  double gravity;  // m/s² against the flow
  int along;       // +1 when the side flows the way of the march, else -1
};

/// One geometry of the plate, cut into equal elements.
struct ZoneData {
  const Geometry* geometry;
  double plate_area;      // m² of one plate in this geometry
  double element_area;    // m² of the whole pack
  double element_length;  // m
  BySide<SideChannel> side;
};

/// The numbers stand in the profile.
enum class Region {
  liquid = 1,
  subcooled_boiling = 2,
  two_phase = 3,
  gas_with_liquid = 4,
  post_dryout = 5,
  heated_vapour = 8,
  condensing = 9,
  cooled_vapour = 10,  // on a dry wall
};

/// What depends on the flow of a side and not on its wall. "lo", "vo": all of the flow as liquid, as vapour.
struct SideFlowState {
  double void_fraction = 0;  // of the element
  double slip = 1;
  double reduced_pressure = 0;
  double mass_flux = 0;
  double dryout_quality = 0;
  double superheat_threshold = 0;  // K of the wall above which boiling is limited
  double re_lo = 0, re_vo = 0, re_tp = 0;
  double martinelli = 0;
  double phi_l2 = 1, phi_lo2 = 1;
  double enhancement = 1;        // E_h, on the liquid-only coefficient; condensing: sensible over latent heat
  double convective_factor = 1;  // F, on that of the liquid alone
  double suppression = 1;        // of nucleate boiling
  double alpha_lo = 0, alpha_v = 0;
  double gradient_lo = 0, gradient_vo = 0;
  double heat_divisor = 1, friction_factor = 1;  // for the wall's temperature
};

/// Pa/m; positive is a loss in the side's own direction.
struct PressureGradient {
  double friction = 0, gravity = 0, acceleration = 0;

  double total() const { return friction + gravity + acceleration; }
};

struct SideNode {
  NodeState state;
  LiquidProps liquid;
  VapourProps vapour;
  SideFlowState flow;
  Region region = Region::liquid;
  double void_fraction = 0;
  double wall_temperature = 0;
  double alpha = 2500;  // W/(m² K)
  PressureGradient gradient;
  double gradient_slope = 0;  // per m of the march
};

/// Temperature difference and heat are positive from side 1 to side 2.
struct Node {
  BySide<SideNode> side;
  double overall_coefficient = 1000;
  double temperature_difference = 0;
  double heat_flux = 0;
  double flux_slope = 0;        // per m of the march
  double prediction_error = 0;  // % by which the last element's flux was foreseen too high
  double heat = 0;              // W since node 1
};

/// +1 for the side that a positive heat flux warms.
constexpr int heat_direction(int side) {
  return side == side1 ? -1 : 1;
}

}  // namespace hxcore
