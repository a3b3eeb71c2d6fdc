#pragma once
#include "base/types.h"

namespace screw {

/// What liquid injected into the compressor leaves of both efficiencies.
struct InjectionFactors {
  Real volumetric = 1, isentropic = 1;
};

/// For R22, at the saturation temperatures (°C) of the compressor. Status 1: `tc` below `te`, both factors are 1.
InjectionFactors find_injection_factors_r22(Real te, Real tc, Status& status);
constexpr auto QH0234 = find_injection_factors_r22;

/// The same for R717.
InjectionFactors find_injection_factors_r717(Real te, Real tc, Status& status);
constexpr auto QH0235 = find_injection_factors_r717;

}  // namespace screw
