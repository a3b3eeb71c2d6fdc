#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

// Swept volumes of the screw compressors.

namespace screw {

/// A model of the second brand, with its name in the family NRV.
struct KestoModel {
  std::string_view size;   // "24"
  std::string_view model;  // model number and length letter, "120S"
  Real flow;               // m³/s at 3600 rpm; 0 = not rated
};
extern const std::span<const KestoModel> kesto_models;

/// Swept volume in dm³ per revolution of the male rotor of a model, "110S" or "81"; 0 when unknown.
Real swept_volume(std::string_view model);

}  // namespace screw
