/*
 * Rates older compressors on R22 and R717 from curves taken at two speeds, with a straight line
 * over the speed between them. The entry routine picks one of two ways by type code and model
 * number: the larger machines use their curves with corrections for the series, while the smaller
 * ones scale curves of the larger and correct them for pressure ratio and speed. Liquid injection
 * factors are applied to either result at the end.
 */
#include "screw/curves/curves_type_7_to_17.h"

#include <algorithm>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw/curves/injection_factors.h"
#include "screw/curves/speed_factors.h"
#include "screw_curves.h"

namespace screw {
namespace {

namespace type = models::type;
using records::medium::r22, records::medium::r717;
constexpr double lower_rpm = 2950, upper_rpm = 4425;  // speeds of the curves

double limited(double efficiency) {
  return std::clamp(efficiency, 0.1, 1.0);
}

// Nothing holds the speed between the two: 3687.5 rpm gives the mean of both values, and 1475 rpm
// goes as far below the lower value as the upper one lies above it.
double between_speeds(double at_lower, double at_upper, double rpm) {
  return at_lower + (rpm - lower_rpm) / (upper_rpm - lower_rpm) * (at_upper - at_lower);
}

template <std::size_t N>
double volumetric_at(const float (&lines)[N][2], const CurveStates& at) {
  return line_grid(lines, -30, 10, at.tc, at.pressure_ratio());
}

/// A surface over condensing temperatures up to 60 °C and evaporating ones from -60 °C. Beyond, its edge counts.
double on_surface(const float (&surface)[25], const CurveStates& at) {
  return polynomial_5x5(surface, std::min(at.tc, 60.0f), std::max(at.te, -60.0f));
}

// --- Models 163 ---------------------------------------------------------------------------------------------------

/// QH0216, QH0219 (R22), QH0218, QH0220 (R717).
double isentropic_163(const float (&curves)[2][25], const CurveStates& at, double rpm) {
  // With condensing below evaporating the curves are not consulted.
  if (at.tc < at.te) return 1;
  return limited(between_speeds(on_surface(curves[0], at), on_surface(curves[1], at), rpm));
}

/// What the second series lost to the first, in isentropic efficiency.
double series_2_loss(double ratio) {
  // The value is 1 for ratios from 3 to 7, 0.97 at a ratio of 2 and 0.991 at 10.
  if (ratio < 3) return 1 + (ratio - 3) * 0.03;
  return ratio > 7 ? 1 - (ratio - 7) * 0.003 : 1;
}

/// What the third series gained.
double series_3_gain(double ratio) {
  // The pieces join: both give 1.03 at a ratio of 3, and the second has come down to about 1 at
  // 4.9. Change one piece and its neighbour has to follow. A ratio of 2 gives 1.085.
  if (ratio <= 3) return 1.03 - (ratio - 3) * 0.055;
  if (ratio <= 4.9) return 1.02 - (ratio - 3.63) * 0.0159;
  return ratio > 7 ? 1 + (ratio - 7) * 0.00312 : 1;
}

constexpr SpeedFactor volumetric_speed = {0.00031423452, 1.9112602, -0.11281565};

void rate_163(Int type_code, Int variant, double rpm, const CurveStates& at, Efficiencies& found) {
  const double ratio = at.pressure_ratio();
  const bool ammonia = at.medium == r717, third_series = type_code == type::nr3_163;
  const auto& isentropic =
      ammonia ? (variant == 1 ? curves::nr_163_r717_variant_1_isentropic : curves::nr_163_r717_variant_2_isentropic)
              : (variant == 1 ? curves::nr_163_r22_variant_1_isentropic : curves::nr_163_r22_variant_2_isentropic);
  found.isentropic = isentropic_163(isentropic, at, rpm);
  if (!ammonia) {  // QH0215
    found.volumetric = limited(between_speeds(volumetric_at(curves::nr_163_r22_volumetric[0], at),
                                              volumetric_at(curves::nr_163_r22_volumetric[1], at), rpm));
  } else if (third_series) {  // QH1531
    // This line knows neither the condensing temperature nor a second speed, so the speed enters
    // as a factor, after the limits. A ratio of 5 gives 0.897 before that factor.
    found.volumetric = limited(0.91057324 - 0.0026687898 * ratio) * volumetric_speed.at(rpm);
  } else {  // QH0217
    found.volumetric = limited(between_speeds(volumetric_at(curves::nr_163_r717_volumetric[0], at),
                                              volumetric_at(curves::nr_163_r717_volumetric[1], at), rpm));
  }
  // Type code nr1_110 passes both lines unchanged: its isentropic efficiency is the plain value of
  // the curves.
  if (type_code == type::nr2_163) found.isentropic /= series_2_loss(ratio);
  if (third_series) found.isentropic *= series_3_gain(ratio) * (ammonia ? isentropic_speed_factor(ratio, rpm) : 1);
}

// --- Models 110 ---------------------------------------------------------------------------------------------------

/// What a small machine has of the efficiencies of a 163 at both speeds, in its short and its long variant.
struct SmallMachine {
  // The index is 0 for the short variant and 1 for the long one.
  double at_lower[2], at_upper[2];
};

/// The value at `rpm`. Below 2950 rpm a cubic in the speed takes the place of the line through both speeds.
double small_machine(const SmallMachine& factors, const double (&slow)[4], Int variant, double at_lower,
                     double at_upper, double rpm) {
  // A variant other than 1 counts as long.
  const bool is_long = variant != 1;
  at_lower *= factors.at_lower[is_long];
  at_upper *= factors.at_upper[is_long];
  // The line through both speeds is followed only a little beyond 4425 rpm: at 4500 rpm the share
  // of the upper value is 1550 / 1475 = 1.05.
  rpm = std::min(rpm, 4500.0);
  // Below 2950 rpm the value at the upper speed has no say. Both cubics reach about 1.001 at 2950
  // rpm, where the limit of 1 makes them meet the line. At 1500 rpm the volumetric one gives about
  // 0.795, and near standstill they turn negative, which the callers raise to 0.1 with `limited`.
  return rpm < lower_rpm ? at_lower * std::min(polynomial(slow, rpm), 1.0) : between_speeds(at_lower, at_upper, rpm);
}
constexpr double slow_volumetric[] = {-1.061844, 0.002302342, -8.8195657e-7, 1.1476131e-10};
constexpr double slow_isentropic[] = {-0.9987416, 0.0021013184, -7.7694625e-7, 9.9797545e-11};

/// R22: factor of the isentropic efficiency over the pressure ratio at 20, 30 .. 60 °C condensing. Each piece starts at
/// the ratio `from` with a value and a slope.
struct RatioPiece {
  double from;
  struct {
    double value, slope;
  } at[5];
};
// Each piece starts about where the one before it ends. At 20 °C the piece from 2 reaches 1.153 -
// 0.0733 = 1.0797 at a ratio of 3, the first value of the next row.
constexpr RatioPiece ratio_pieces[] = {
    {1.5, {{1.2847, -0.2634}, {1.3014, -0.317}, {1.2474, -0.2782}, {1.272, -0.2538}, {1.3103, -0.3054}}},
    {2, {{1.153, -0.0733}, {1.1429, -0.0766}, {1.1083, -0.0387}, {1.1451, -0.0706}, {1.1576, -0.0964}}},
    {3, {{1.0797, -0.0399}, {1.0663, -0.0287}, {1.0696, -0.0392}, {1.0745, -0.039}, {1.0612, -0.0391}}},
    {5, {{1.0, 0.0}, {1.009, -0.0111}, {0.9912, -0.0099}, {0.9965, -0.0129}, {0.9831, -0.0127}}},
    {8, {{1.0, 0.00223}, {0.9756, 0.0}, {0.9615, -0.006}, {0.9579, -0.00973}, {0.9451, -0.0103}}},
    {12, {{1.00893, 0.00685}, {0.9756, 0.0016}, {0.9375, -0.000633}, {0.919, -0.00255}, {0.9038, -0.00237}}},
    {18, {{1.05, 0.00156}, {0.9852, 0.00281}, {0.9337, 0.00755}, {0.9037, 0.00715}, {0.8896, 0.00863}}},
    {22, {{1.05624, 0.00156}, {0.99644, 0.00281}, {0.9639, 0.00755}, {0.9323, 0.0169}, {0.9241, 0.019}}},
};

double ratio_factor_r22(double ratio, double tc) {
  // The search runs down from the last piece to the one that holds the ratio. Ratios below 1.5
  // stay on the first piece, extended backwards, and those above 22 on the last.
  const RatioPiece* piece = std::end(ratio_pieces) - 1;
  while (piece != ratio_pieces && ratio < piece->from) --piece;
  const auto value = [&](int i) { return piece->at[i].value + (ratio - piece->from) * piece->at[i].slope; };
  // Position among the five temperatures, held to 20 to 60 °C. For 35 °C it is 1.5, halfway
  // between 30 and 40 °C; a ratio of 6 then gives the mean of 0.9979 and 0.9813, which is 0.9896.
  const double position = std::clamp(tc / 10 - 2, 0.0, 4.0);
  // At 60 °C the position is 4. Starting from 3 with a weight of 1 keeps `below + 1` inside the
  // array.
  const int below = std::min(int(position), 3);
  return value(below) + (position - below) * (value(below + 1) - value(below));
}

/// R717: divisor of the isentropic efficiency.
double ratio_divisor_r717(double ratio, double tc) {
  // Above 40 °C the divisor grows by 0.003 per K, to 1.03 at 50 °C, whatever the ratio.
  const double warm = tc >= 40 ? 1 + (tc - 40) * 0.003 : 1;
  // The pieces meet at 0.9 for a ratio of 2.75, at 0.97 for 4 and at 1 for 5.
  if (ratio < 2.75) return warm * (0.9 - (2.75 - ratio) * 0.176);
  if (ratio < 4) return warm * (0.97 - (4 - ratio) * 0.056);
  if (ratio <= 5) return warm * (1 - (5 - ratio) * 0.03);
  if (ratio < 10) return warm;
  // Here the condensing temperature decides the direction: a ratio of 20 gives 1.033 at 30 °C but
  // 0.982 at 20 °C.
  return warm * (tc >= 25 ? 1 + (ratio - 10) * 0.003308 : 1 - (ratio - 10) * 0.0018);
}

/// QH0958, QH0959.
void rate_110_on_r22(Int variant, double rpm, const CurveStates& at, Efficiencies& found) {
  constexpr SmallMachine volumetric = {{0.94, 0.95}, {0.98, 0.99}};
  constexpr SmallMachine isentropic = {{0.94 / 1.1, 0.95 / 1.09}, {0.98 / 1.09, 0.99 / 1.08}};
  const double at_lower = volumetric_at(curves::nr_110_r22_volumetric[0], at),
               at_upper = volumetric_at(curves::nr_110_r22_volumetric[1], at);
  // 0.99 is the long variant's factor at the upper speed. It cancels there, so that at 4425 rpm
  // the long variant gets just the value of the third set of lines. The isentropic efficiency
  // takes the same correction.
  const double correction = volumetric_at(curves::nr_110_r22_volumetric[2], at) / (0.99 * at_upper);
  found.volumetric = limited(correction * small_machine(volumetric, slow_volumetric, variant, at_lower, at_upper, rpm));
  found.isentropic = 1;
  if (at.tc < at.te) return;
  const double ratio = at.pressure_ratio();
  // Both variants start from the variant 1 curves of the larger machine; they differ by the
  // factors in `isentropic` and by the speed factor below.
  double value =
      small_machine(isentropic, slow_isentropic, variant, on_surface(curves::nr_163_r22_variant_1_isentropic[0], at),
                    on_surface(curves::nr_163_r22_variant_1_isentropic[1], at), rpm);
  // A divisor below 1 raises the value: a ratio of 2 divides by 0.93.
  if (ratio < 3) value /= 1 + (ratio - 3) * 0.07;
  const bool fast = rpm > 3600;
  // A step, not a slope: 3600 rpm itself still takes the slower factor.
  const double speed_factor = variant == 1 ? (fast ? 0.985 : 0.995) : (fast ? 0.975 : 0.99);
  found.isentropic = limited(value * correction * ratio_factor_r22(ratio, at.tc) * speed_factor);
}

/// QH0961, QH0963.
void rate_110_on_r717(Int variant, double rpm, const CurveStates& at, Efficiencies& found) {
  constexpr SmallMachine volumetric = {{0.83, 0.84}, {0.88, 0.89}};
  constexpr SmallMachine isentropic = {{0.83 / 1.13, 0.84 / 1.12}, {0.88 / 1.11, 0.89 / 1.1}};
  const double ratio = at.pressure_ratio();
  // Quotient of two straight lines over the ratio, about 1.096 at a ratio of 1 and 1.049 at 8. It
  // multiplies both efficiencies.
  const double correction = (0.88 - (ratio - 1) * 0.007857) / (0.803 - (ratio - 1) * 0.002343);
  found.volumetric = limited(correction * small_machine(volumetric, slow_volumetric, variant,
                                                        volumetric_at(curves::nr_163_r717_volumetric[0], at),
                                                        volumetric_at(curves::nr_163_r717_volumetric[1], at), rpm));
  found.isentropic = 1;
  if (at.tc < at.te) return;
  const double value =
      small_machine(isentropic, slow_isentropic, variant, on_surface(curves::nr_163_r717_variant_1_isentropic[0], at),
                    on_surface(curves::nr_163_r717_variant_1_isentropic[1], at), rpm);
  found.isentropic = limited(correction * value / ratio_divisor_r717(ratio, at.tc));
}

}  // namespace

Status find_type_7_to_17_efficiencies(Int type_code, const Text<3>& model_number, Int variant, Real speed,
                                      bool liquid_injection, const CurveStates& at, Efficiencies& found) {
  const bool ammonia = at.medium == r717;
  if (!ammonia && at.medium != r22) return rated::wrong_refrigerant;
  // A speed of zero or less is rated as 1 rpm.
  const double rpm = std::max(speed * 60.0, 1.0);
  // One type code stands for two machines, and the model number tells them apart. This test has to
  // come before the next, which takes the code with any other number.
  if (type_code == type::nrv_110 || (type_code == type::nr1_110 && model_number == "110")) {
    (ammonia ? rate_110_on_r717 : rate_110_on_r22)(variant, rpm, at, found);
  } else if (type_code == type::nr1_110 || type_code == type::nr2_163 || type_code == type::nr3_163) {
    rate_163(type_code, variant, rpm, at, found);
  } else {
    return rated::unknown_compressor;
  }
  if (!liquid_injection) return rated::good;
  Status status = 0;
  // Other refrigerants were refused above, so what is not R717 is R22 here.
  const auto find_factors = ammonia ? find_injection_factors_r717 : find_injection_factors_r22;
  const InjectionFactors factors = find_factors(at.te, at.tc, status);
  found.volumetric *= factors.volumetric;
  found.isentropic *= factors.isentropic;
  return rated::good;
}

}  // namespace screw
