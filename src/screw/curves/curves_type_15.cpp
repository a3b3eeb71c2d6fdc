/*
 * Rates a compressor at one operating point, with a table row of curves for each refrigerant. The
 * volumetric efficiency comes first, from pressure ratio, condensing temperature and speed; the
 * torque follows, and both go into the isentropic efficiency, so this order is fixed. Factors for
 * liquid injection come last. A refused variant or refrigerant leaves the caller's result
 * untouched.
 */
#include "screw/curves/curves_type_15.h"

#include <algorithm>

#include "screw/common/polynomial.h"
#include "screw/curves/base_torque.h"
#include "screw/curves/injection_factors.h"
#include "screw_curves.h"

namespace screw {
namespace {

/// The curves of one refrigerant. They were taken on a smaller machine with rotors of the same shape.
struct Type15Curves {
  Int medium;
  const float (&volumetric)[6];       // k0..k5
  double volumetric_speed[4];         // powers of its speed in rpm
  // Used for variant 1 only. With 2.4 and 0.075, a ratio of 2 multiplies the torque by 1 - 0.4 *
  // 0.075 = 0.97.
  double low_ratio, low_ratio_slope;  // below this ratio the short model takes less torque
  InjectionFactors (*injection)(Real te, Real tc, Status& status);
};

// The volumetric curves are QH0230 and QH0330, the torque curves QH0255 and QH0338.
constexpr Type15Curves tables[] = {
    {6,
     curves::nrv_202_r22_volumetric,
     {0.4956342 / 0.9934176, 0.00035981357 / 0.9934176, -8.225989e-8 / 0.9934176, 6.184954e-12 / 0.9934176},
     2.4,
     0.075,
     find_injection_factors_r22},
    {21,
     curves::nrv_202_r717_volumetric,
     {0.062136468, 0.00064602797, -1.406407e-7, 9.9720674e-12},
     2.5,
     0.08,
     find_injection_factors_r717},
};

constexpr double reference_rpm = 2950;
constexpr double tip_speed_scale = 202.0 / 215;  // rotor diameters

double volumetric_efficiency(const Type15Curves& table, double ratio, double tc, double rpm) {
  const auto& k = table.volumetric;
  // A straight line over the ratio, whose intercept (k0, k2, k3) and slope (k1, k4, k5) are
  // quadratics in the condensing temperature.
  const double value = k[0] + k[1] * ratio + tc * (k[2] + tc * k[3] + ratio * (k[4] + tc * k[5]));
  // The upper limit freezes the speed factor from about 3725 rpm on, since 3725 * 202 / 215 is
  // 3500.
  const double scaled_rpm = std::clamp(rpm * tip_speed_scale, 1.0, 3500.0);
  const double speed_factor = rpm == reference_rpm ? 1 : polynomial(table.volumetric_speed, scaled_rpm);
  return std::clamp(value * speed_factor, 0.1, 1.0);
}

/// In N m.
double torque(const Type15Curves& table, double ratio, double tc, double rpm, Int variant) {
  double value = base_torque(table.medium, tc, ratio);
  value *= variant == 2 ? 1.1607236 : 0.8968992;
  if (variant == 1 && ratio < table.low_ratio) value *= 1 - (table.low_ratio - ratio) * table.low_ratio_slope;
  if (rpm != reference_rpm) value *= std::min(base_torque_speed_factor(rpm * tip_speed_scale) / 0.9985937, 1.15);
  return std::max(value, 0.1);
}

}  // namespace

Status find_type_15_efficiencies(Int variant, Real speed, double swept_volume, bool liquid_injection,
                                 const CurveStates& at, Efficiencies& found) {
  if (variant != 1 && variant != 2) return rated::unknown_compressor;
  const auto table = std::ranges::find(tables, at.medium, &Type15Curves::medium);
  if (table == std::end(tables)) return rated::wrong_refrigerant;
  // The curves apply without a speed factor only if `rpm` equals 2950 exactly. In single precision
  // the product of 2950 / 60 and 60.0f rounds back to 2950.
  const double ratio = at.pressure_ratio(), rpm = speed * 60.0f;
  found.volumetric = volumetric_efficiency(*table, ratio, at.tc, rpm);
  found.isentropic =
      isentropic_efficiency(swept_volume, found.volumetric, torque(*table, ratio, at.tc, rpm, variant), at);
  if (!liquid_injection) return rated::good;
  Status status = 0;
  const InjectionFactors factors = table->injection(at.te, at.tc, status);
  found.volumetric *= factors.volumetric;
  found.isentropic *= factors.isentropic / 1.02;
  // The factors are already multiplied in when this reports a failure, so the status decides
  // whether `found` counts.
  return status == 0 ? rated::good : rated::no_efficiencies;
}

}  // namespace screw
