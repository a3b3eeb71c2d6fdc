/*
 * Computes the states of the classic refrigerants by converting °C and Pa to the units of the
 * coefficients, evaluating a Martin-Hou isotherm or a fitted curve, and converting back. Each
 * public function first looks up the row of its medium, which also resets the status, then checks
 * its arguments. Volume is the central step: it is searched from pressure and temperature, and
 * enthalpy and entropy follow from it. The searches for a temperature run that volume search
 * inside each trial. Liquid enthalpy is reached from the vapour side through the latent heat.
 * Nothing is kept between calls.
 */
#include "refrig/families/cfc_states.h"

#include <cmath>
#include <iterator>

#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/families/cfc_coefficients.h"

namespace refrig {
namespace {

namespace medium = records::medium;

// Dividing an SI volume by this gives the ft³/lb that the isotherm expects.
constexpr double cubic_metre_per_kg = 0.0624279737;  // of 1 ft³/lb
constexpr double kj_per_kg = 2.32597;                // of 1 Btu/lb

/// The refrigerant of a code, or none and the status that refuses the code.
const CfcRefrigerant* refrigerant(Int medium, Status& status) {
  // Clears whatever the caller left in the status, so later tests see only failures of this call.
  // The pointer returned leads into the constant table and stays valid.
  status = member::good;
  for (const CfcRefrigerant& one : cfc_refrigerants)
    if (one.medium == medium) return &one;
  status = member::unknown_code;
  return nullptr;
}

// 0 °C with an offset of 459.67 gives 491.67 °R.
constexpr double rankine(double celsius, double offset) {
  return 1.8 * celsius + 32 + offset;
}
// Undoes `rankine` only with the same offset; mixing 459.6 and 459.69 would shift the result by
// 0.05 K.
constexpr double celsius_of(double rankine, double offset) {
  return (rankine - 32 - offset) / 1.8;
}

// Checks nothing, like the two functions below: temperature and volume must already be known to be
// positive.
double pressure_of(const CfcRefrigerant& r, double celsius, double volume) {
  const MartinHouIsotherm isotherm(r.equation, rankine(celsius, r.rankine.state));
  return isotherm.pressure(volume / cubic_metre_per_kg) * pascal_per_psia;
}

// Pressure and volume must belong to the same state, since both enter the isotherm's enthalpy. The
// constants alone give R22 62.4009·2.32597 + 155.413 = 300.56 kJ/kg.
double enthalpy_of(const CfcRefrigerant& r, double celsius, double pressure, double volume) {
  const MartinHouIsotherm isotherm(r.equation, rankine(celsius, r.rankine.enthalpy));
  const double btu = isotherm.enthalpy(volume / cubic_metre_per_kg, pressure / pascal_per_psia) + r.enthalpy_constant;
  return btu * kj_per_kg + r.enthalpy_offset;
}

// The factor 4.186746 is 1.8·2.32597, from Btu/(lb °R) to kJ/(kg K). The volume factor differs
// from `cubic_metre_per_kg` by about 4 parts in ten million, so sharing one constant would move
// the last digits.
double entropy_of(const CfcRefrigerant& r, double celsius, double volume) {
  const MartinHouIsotherm isotherm(r.equation, rankine(celsius, r.rankine.entropy));
  return (isotherm.entropy(volume / 0.06242799737) + r.entropy_constant) * 4.186746 + r.entropy_offset;
}

/// The search runs on the density reduced by the critical one, which keeps one start rule good on both sides of the
/// critical point.
Real volume_of(const CfcRefrigerant& r, double pressure, double celsius, Status& status) {
  // Written as a negation so that a temperature that is no number is refused too.
  if (!(celsius > absolute_zero)) return refuse(member::bad_temperature, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  const double critical_celsius = celsius_of(r.equation.critical_temperature, r.rankine.volume);
  const double critical_pressure = r.critical_pressure * pascal_per_psia;
  const double critical_volume = cubic_metre_per_kg / r.liquid_density[0];
  // At the critical point the isotherm is level, which leaves a search by pressure no slope to
  // follow, so the volume is given directly.
  if (std::abs(celsius - critical_celsius) <= 0.001 && std::abs(pressure - critical_pressure) <= 1e-6 * pressure)
    return Real(critical_volume);

  const MartinHouIsotherm isotherm(r.equation, rankine(celsius, r.rankine.state));
  // In ft³/lb. R22 at 0 °C and 1 bar: 0.124098·491.69/14.504 = 4.207, and the first reduced
  // density is 1/(4.209·32.76) = 0.00725.
  const double ideal = r.equation.gas_constant * rankine(celsius, r.rankine.volume) / (pressure / pascal_per_psia);
  // Above both critical values the ideal gas guess would start far too thin, so the search starts
  // near the dense end of its range from 0 to 3.
  const bool dense = celsius >= critical_celsius && pressure >= critical_pressure;
  const double first = dense ? 2.5 : 1 / ((ideal + r.equation.covolume) * r.liquid_density[0]);
  bool vanished = false;
  // The difference is taken in bar, so the last limit of 1e-5 means 1 Pa.
  const Real density = solve({first, first + 0.0005, 0, 3, 1e-6, 1e-5}, status, [&](double x, Status& failed) {
    // A density of zero would be an infinite volume. The flag remembers that the search ran into
    // it, and the status becomes no convergence below.
    if (x == 0) {
      vanished = true;
      failed = member::bad_volume;
      return 0.0;
    }
    // Within the range the quotient stays far above the floor: R22 at a density of 3 gives
    // 0.000635 m³/kg.
    const double volume = std::max(critical_volume / x, 1e-10);
    return (pressure - isotherm.pressure(volume / cubic_metre_per_kg) * pascal_per_psia) / 1e5;
  });
  if (vanished) status = member::no_convergence;
  // Guards the division in the return, should the search end at zero without reporting an error.
  if (!status && density == 0) status = member::failed_call;
  return status ? 0 : Real(critical_volume / density);
}

double enthalpy_at(const CfcRefrigerant& r, double pressure, double celsius, Status& status) {
  const double volume = volume_of(r, pressure, celsius, status);
  return status ? 0 : enthalpy_of(r, celsius, pressure, volume);
}

}  // namespace

Real cfc_saturation_pressure(Real celsius, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  const double t = rankine(celsius, r->rankine.pressure_curve);
  // The curve ends at the critical temperature; a temperature that is no number fails this test as
  // well.
  if (!(t > 0 && t <= r->equation.critical_temperature)) return refuse(member::bad_saturation, status);
  const auto& [a, b, c, d, e, f] = r->vapour_pressure;
  const double near_critical = f > t ? e * (f - t) / t * std::log10(f - t) : 0;
  const double logarithm = a + b / t + c * std::log10(t) + d * t + near_critical;
  // Near 0 °R the term b/t drives the logarithm far below zero. The lower bound keeps the result
  // at about 2.2e-33 Pa instead of zero.
  return Real(std::pow(10, std::clamp(logarithm, -36.5, 39.0)) * pascal_per_psia);
}

Real cfc_saturation_temperature(Real pressure, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(pressure) || pressure > r->critical_pressure * pascal_per_psia)
    return refuse(member::bad_pressure, status);
  // The 0.1 K keeps the trials off the end of the curve, where the saturation pressure would
  // refuse them.
  const double highest = celsius_of(r->equation.critical_temperature, r->rankine.inverse_curve) - 0.1;
  // Halfway between the bounds: for R12, with 111.9 °C as the highest, 0.95 °C.
  const double first = (highest - 110) / 2;
  return solve({first, first + 20, -110, highest, highest * 1e-4, pressure * 1e-6}, status,
               [&](Real t, Status& s) { return pressure - cfc_saturation_pressure(t, medium, s); });
}

Real cfc_state_pressure(Real celsius, Real volume, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(rankine(celsius, r->rankine.state))) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(pressure_of(*r, celsius, volume));
}

Real cfc_vapour_volume(Real pressure, Real celsius, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  return r ? volume_of(*r, pressure, celsius, status) : 0;
}

// The caller supplies the volume, normally from `cfc_vapour_volume` at the same pressure and
// temperature. Whether the three agree is not checked.
Real cfc_vapour_enthalpy(Real celsius, Real pressure, Real volume, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(rankine(celsius, r->rankine.enthalpy))) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  return Real(enthalpy_of(*r, celsius, pressure, volume));
}

Real cfc_vapour_entropy(Real celsius, Real volume, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(rankine(celsius, r->rankine.entropy))) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(entropy_of(*r, celsius, volume));
}

// The Clapeyron equation: latent heat is the volume difference times T times dp/dT, with the slope
// taken from the vapour pressure curve by differentiation.
Real cfc_latent_heat(Real celsius, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  const double t = rankine(celsius, r->rankine.pressure_curve);
  if (not_positive(t)) return refuse(member::bad_temperature, status);
  const auto at =
      saturated_volumes<cfc_saturation_pressure, cfc_liquid_volume, cfc_vapour_volume>(celsius, status, medium);
  if (status) return 0;

  constexpr double log10_e = 0.4342944819021288;
  const auto& [a, b, c, d, e, f] = r->vapour_pressure;
  // Derivative of the last term of the pressure curve, under the same condition as there; the two
  // must be changed together.
  const double near_critical = f > t ? -e / t * (f / t * std::log10(f - t) + log10_e) : 0;
  // R12 at 438.078 °R: 0.0179 - 0.0124 + 0.0047, about 0.0103. Divided by log10 e this is a
  // pressure rise of about 2.4 % per °R.
  const double slope = -b / (t * t) + log10_e * c / t + d + near_critical;  // of log10 p per °R
  return Real((at.vapour - at.liquid) / cubic_metre_per_kg * t * at.pressure / pascal_per_psia * slope / log10_e *
              btu_per_psia_cubic_foot * kj_per_kg);
}

Real cfc_liquid_enthalpy(Real celsius, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (!(celsius >= absolute_zero)) return refuse(member::bad_saturation, status);
  // Needed because the public vapour enthalpy wants a volume, while here only pressure and
  // temperature are at hand.
  const auto vapour_enthalpy = [r](double pressure, double t, Status& s) { return enthalpy_at(*r, pressure, t, s); };
  return condensed_enthalpy<cfc_saturation_pressure, cfc_latent_heat>(celsius, status, vapour_enthalpy, medium);
}

Real cfc_liquid_volume(Real celsius, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  const double t = rankine(celsius, r->rankine.enthalpy), critical = r->equation.critical_temperature;
  if (!(t >= 0 && t <= critical)) return refuse(member::bad_temperature, status);
  const auto& c = r->liquid_density;
  const bool quadratic = medium == medium::r21 || medium == medium::r113;  // R21 and R113
  // The cube root magnifies rounding near the critical point, where a distance of 1e-6 would
  // already give 0.01. Below 1e-5 the density is therefore exactly the first coefficient.
  const double distance = 1 - t / critical, x = distance < 1e-5 ? 0 : distance, root = std::cbrt(x);
  // R12 at 0 °C: x = 0.2908 and root = 0.6625, so 34.84 + 35.34 + 5.44 + 11.85 - 0.27 = 87.2
  // lb/ft³, about 1397 kg/m³.
  const double density = quadratic ? c[0] + t * (c[1] + t * c[2])
                                   : c[0] + root * (c[1] + root * (c[2] + root * (c[3] + root * c[4]))) +
                                         c[5] * std::sqrt(x) + c[6] * x * x;
  return Real(cubic_metre_per_kg / density);
}

Real cfc_temperature_from_enthalpy(Real pressure, Real enthalpy, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  // A status of its own, because a pressure above the critical one has no saturation temperature
  // and yet is a valid input. The search then spans -100 to 400 °C.
  Status failed = 0;
  const double saturation = cfc_saturation_temperature(pressure, medium, failed);
  const double second = failed ? 390 : saturation + 20;
  // With saturation at 30 °C the search starts at 40 and 50 °C and stays within 25 to 235 °C. The
  // 5 K below leave room for a state on the dew line.
  const double lowest = failed ? -100 : saturation - 5, highest = failed ? 400 : saturation + 205;
  return solve({second - 10, second, lowest, highest, 0.001, 0.001}, status,
               [&](double t, Status& s) { return enthalpy - enthalpy_at(*r, pressure, t, s); });
}

Real cfc_temperature_from_entropy(Real pressure, Real entropy, Int medium, Status& status) {
  const CfcRefrigerant* r = refrigerant(medium, status);
  if (!r) return 0;
  if (not_positive(pressure) || pressure > 7.5e6) return refuse(member::bad_pressure, status);
  if (outside(entropy, 0, 100)) return refuse(member::bad_entropy, status);
  Status failed = 0;
  const double saturation = cfc_saturation_temperature(pressure, medium, failed);
  const bool known = !failed && saturation <= r->critical_celsius;
  // Without a usable saturation temperature the start lies just above the critical point: 101.01
  // and 106.01 °C for R22.
  const double second = known ? saturation + 20 : r->critical_celsius + 10;
  const double lowest = known ? saturation - 5 : -110, highest = known ? saturation + 205 : 400;
  return solve({second - 5, second, lowest, highest, 1e-4, 1e-5, true}, status, [&](double t, Status& s) {
    const double volume = volume_of(*r, pressure, t, s);
    // After a failed volume search the volume is no valid argument, so the entropy is not
    // evaluated and the status ends the matter.
    return s ? 0 : entropy - entropy_of(*r, t, volume);
  });
}

}  // namespace refrig
