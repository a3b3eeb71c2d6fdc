#pragma once
#include "base/types.h"

namespace screw {

/// What liquid injected into the compressor leaves of both efficiencies.
struct InjectionFactors {
  Real volumetric = 1, isentropic = 1;
};

/// For R22, at the saturation temperatures (°C) of the compressor. Status 1: `tc` below `te`, both factors are 1.
InjectionFactors QH0234(Real te, Real tc, Status& status);
constexpr auto find_injection_factors_r22 = QH0234;

/// The same for R717.
InjectionFactors QH0235(Real te, Real tc, Status& status);
constexpr auto find_injection_factors_r717 = QH0235;

}  // namespace screw
