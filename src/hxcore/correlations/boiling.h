#pragma once
#include "hxcore/correlations/node.h"

namespace hxcore {

/// The boiling of one side at one node. What does not depend on the wall is worked out once, since the wall
/// temperature has to be found by iteration.
class Boiling {
 public:
  /// Both must outlive this object.
  Boiling(const CorrelationParams& params, const SideNode& side);

  /// W/(m² K) in a pool at a heat flux of either sign, W/m².
  double NucleateBoilingAlpha(double heat_flux) const;

  /// W/(m² K) in the flow, at the side's present wall temperature.
  double FlowBoilingAlpha(double heat_flux) const;

  /// alpha = factor * flux^exponent.
  struct NucleateLaw {
    double factor, exponent;
  };

 private:
  const CorrelationParams& params_;
  const SideNode& side_;
  double critical_pressure_;
  NucleateLaw law_;
  double nucleate_limit_;
};

}  // namespace hxcore
