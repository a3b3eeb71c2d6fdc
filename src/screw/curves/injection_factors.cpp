/*
 * Evaluates two 25-coefficient polynomials in condensing and evaporating temperature, one pair of
 * tables per refrigerant, and caps both results at 1.
 */
#include "screw/curves/injection_factors.h"

#include <algorithm>

#include "screw/common/polynomial.h"
#include "screw_curves.h"

namespace screw {
namespace {

InjectionFactors find_factors(const float (&volumetric)[25], const float (&isentropic)[25], Real te, Real tc,
                              Status& status) {
  status = tc < te ? 1 : 0;
  if (status != 0) return {};
  // Below 10 °C the polynomials are read at 10 °C: `tc` = 4 gives the factors of `tc` = 10, while
  // `te` goes in unchanged.
  const double condensing = std::max(tc, 10.0f);
  return {Real(std::min(polynomial_5x5(volumetric, condensing, te), 1.0)),
          Real(std::min(polynomial_5x5(isentropic, condensing, te), 1.0))};
}

}  // namespace

InjectionFactors find_injection_factors_r22(Real te, Real tc, Status& status) {
  return find_factors(curves::injection_r22_volumetric, curves::injection_r22_isentropic, te, tc, status);
}

InjectionFactors find_injection_factors_r717(Real te, Real tc, Status& status) {
  return find_factors(curves::injection_r717_volumetric, curves::injection_r717_isentropic, te, tc, status);
}

}  // namespace screw
