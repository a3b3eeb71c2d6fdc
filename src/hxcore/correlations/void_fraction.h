#pragma once
#include "hxcore/correlations/node.h"

namespace hxcore {

/// Speed of the vapour over that of the liquid, at least 1, from the logarithms of the mass flux, of the vapour's
/// volume flow over the liquid's, and of the property index.
double TabulatedSlip(double ln_mass_flux, double ln_volume_ratio, double ln_property_index);

/// The share of the cross-section that the vapour fills at the side's state. Sets the slip of its flow state.
double VoidFraction(const SideChannel& channel, const CorrelationParams& params, SideNode& side);

/// One end of an element.
struct ElementEnd {
  double quality, void_fraction;
};

/// The gradients over an element of `length` m that leads from `start` to the side's node. Without a length nothing is
/// accelerated.
PressureGradient ElementPressureChange(const SideChannel& channel, const SideNode& side, ElementEnd start,
                                       double length);

}  // namespace hxcore
