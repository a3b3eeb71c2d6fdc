#pragma once
#include <optional>

#include "base/types.h"

// Saturation values on the right side of a blend's glide: vapour boils off at the dew line and condenses down to the
// bubble line. The current medium slot keeps its side.

namespace refrig {

enum class Side { dew, bubble };

/// In Pa; none when it can't be computed.
std::optional<Real> pressure_at(Side side, Int medium, Real celsius);

/// In °C.
std::optional<Real> temperature_at(Side side, Int medium, Real pressure);

}  // namespace refrig
