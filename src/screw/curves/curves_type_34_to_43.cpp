/*
 * Rates two sizes of compressor with one formula for both efficiencies, a sine curve over the
 * pressure ratio whose coefficients depend on size, refrigerant and condensing temperature. Each
 * curve value is multiplied by its own speed correction and, with liquid injection, by a further
 * factor. An isentropic efficiency out of range is limited, but a volumetric one out of range
 * refuses the point.
 */
#include "screw/curves/curves_type_34_to_43.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"
#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw/curves/injection_factors.h"
#include "screw_curves.h"

namespace screw {
namespace {

namespace type = models::type;
using records::medium::r717;

/// The curves of one model, each as D0 D1 D2 B C E H0 H1 V0 V1 up to 288.15 K condensing and above.
struct ModelCurves {
  const double (&volumetric)[2][10];
  const double (&isentropic)[2][10];
};
constexpr ModelCurves small_r717 = {curves::nrv_128_r717_volumetric, curves::nrv_128_r717_isentropic};
constexpr ModelCurves small_others = {curves::nrv_128_others_volumetric, curves::nrv_128_others_isentropic};
constexpr ModelCurves large_r717 = {curves::nrv_163_r717_volumetric, curves::nrv_163_r717_isentropic};
constexpr ModelCurves large_others = {curves::nrv_163_others_volumetric, curves::nrv_163_others_isentropic};

/// A damped sine over the pressure ratio, known from tyre models as the magic formula. Its peak, its shift to the right
/// and its shift upwards follow the condensing temperature in K.
double sine_curve(const double (&sets)[2][10], double ratio, double kelvin) {
  // The comparison serves as the index: 0 up to and including 288.15 K, 1 above.
  const auto& [d0, d1, d2, b, c, e, h0, h1, v0, v1] = sets[kelvin > 288.15];
  const double t = kelvin / 1000;
  // The factor 100 belongs to the scaling of the coefficient: at 300 K, `t` is 0.3 and d2 counts
  // 100 * 0.09 = 9 times.
  const double peak = d0 + d1 * t + d2 * 100 * t * t;
  // At the ratio h0 + h1 * t, `x` is 0 and the sine vanishes, which leaves just the upward shift.
  const double x = b * (ratio - h0 - h1 * t);
  return v0 + v1 * t + peak * std::sin(c * std::atan(x - e * (x - std::atan(x))));
}

}  // namespace

Status find_type_34_to_43_efficiencies(Int type_code, Real speed, bool liquid_injection, const CurveStates& at,
                                       Efficiencies& found) {
  const bool small = type_code == type::nrv_128 || type_code == type::nr4_128;
  if (!small && type_code != type::nrv_163 && type_code != type::nr4_163) return rated::unknown_compressor;
  const bool ammonia = at.medium == r717;
  const ModelCurves& model = small ? (ammonia ? small_r717 : small_others) : (ammonia ? large_r717 : large_others);
  const double ratio = small ? std::min(at.pressure_ratio(), 27.0) : at.pressure_ratio();
  // Written as a negation so that a ratio that is not a number is refused too. The logarithm below
  // needs a positive one.
  if (!(ratio > 0)) return rated::no_efficiencies;
  const double kelvin = at.tc + base::zero_celsius, rpm = speed * 60.0f;
  // Taken off both efficiencies before the speed correction: a curve value of 0.80 counts as 0.78
  // on refrigerants other than R717.
  const double lower = ammonia ? 0 : 0.02;

  const auto& v = curves::nrv_volumetric_speed;
  const double volumetric_speed = v[0] + v[1] * ratio + rpm * (v[2] + rpm * (v[3] + rpm * v[4]));
  found.volumetric = (sine_curve(model.volumetric, ratio, kelvin) - lower) * volumetric_speed;
  const auto& s = curves::nrv_isentropic_speed;
  const double isentropic_speed =
      s[0] + s[1] * rpm + s[2] * std::log(ratio) / (rpm * rpm * rpm) + rpm * rpm * (s[3] + rpm * s[4]);
  found.isentropic = std::clamp((sine_curve(model.isentropic, ratio, kelvin) - lower) * isentropic_speed, 0.1, 1.0);
  // This also refuses a value that is not a number. `found` has been written by now, so it must
  // not be used without a look at the status.
  if (!(found.volumetric >= 0.1 && found.volumetric <= 1)) return rated::no_efficiencies;

  if (!liquid_injection) return rated::good;
  Status status = 0;
  // Refrigerants other than R717 share the factors of R22, as they share one set of curves.
  const auto find_factors = ammonia ? find_injection_factors_r717 : find_injection_factors_r22;
  const InjectionFactors factors = find_factors(at.te, at.tc, status);
  if (status != 0) return rated::no_efficiencies;
  found.volumetric *= factors.volumetric;
  found.isentropic *= factors.isentropic;
  return rated::good;
}

}  // namespace screw
