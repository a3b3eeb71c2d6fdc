/*
 * Computes ammonia's vapour properties from one pressure equation in reduced density and
 * temperature, and its liquid properties from separate fitted curves. Isotherm holds the factors
 * that depend on temperature alone, so a search over volume evaluates only the density part.
 * Volume, and temperature from enthalpy or entropy, have no closed form and are found by
 * iteration, with the volume search nested inside the temperature searches. The public functions
 * set the status first, check their ranges, and then call the file-local helpers. Saturation
 * pressure, latent heat and the equation of state share the critical constants, so these must
 * change together.
 */
#include "refrig/families/r717_family.h"

#include <cmath>

#include "base/temperature.h"
#include "refrig/common/family_patterns.h"

namespace refrig {
namespace {

using base::zero_celsius;

constexpr double critical_temperature = 405.5;  // K
constexpr double critical_pressure = 11353000;  // Pa
constexpr double critical_volume = 0.0042735;   // m³/kg
constexpr double gas_constant = 0.48818;        // kJ/(kg K)
constexpr double reduced_energy = 48.517044;    // critical pressure · volume, kJ/kg
constexpr double reduced_entropy = 0.11964746;  // the same / critical temperature, kJ/(kg K)
constexpr double lowest_temperature = -77;      // °C
constexpr double highest_reduced = 1.4925;      // temperature / critical temperature of the equation of state
constexpr double exponential_decay = 1.1;       // of the equation's exponential term with the density squared
constexpr double heat_capacity[] = {1.86926, 0.000115645, 2.19428e-6};  // ideal gas, kJ/(kg K), powers of K

// Equation of state in the reduced density r: r² and r³ terms by powers of the reduced temperature, r³ terms with the
// exponential, r⁶ term.
constexpr double k1 = -1.0331007, k3 = -5.0420971, k9 = -2.0263398, k12 = 2.151844;
constexpr double k4 = -0.98753172, k10 = 1.9041669, k13 = 1.2179486;
constexpr double k5 = -1.1754653, k6 = 2.207015;
constexpr double k7 = 0.013864372;

/// The equation of state at one temperature.
class Isotherm {
 public:
  // The linear factor is the ideal gas part: 4.080162 is about gas_constant * critical_temperature
  // / reduced_energy, so at small density the pressure tends to that of an ideal gas.
  explicit Isotherm(double celsius) : kelvin(celsius + zero_celsius), reduced(kelvin / critical_temperature) {
    const double i = 1 / reduced, i2 = i * i;
    linear = 4.080162 * reduced;
    square = k12 * reduced + k3 + (k9 + k1 * i2) * i2;
    cube = k13 * reduced + k4 + k10 * i2;
    exponential = (k5 + k6 * i2) * i2;
  }

  // The negated comparison also catches a NaN temperature. The limit of 1.4925 times 405.5 K is
  // about 605 K, or 332 °C.
  bool too_hot() const { return !(reduced <= highest_reduced); }

  /// Reduced pressure.
  double pressure(double density) const {
    // Nested multiplication builds the powers: the k7 term collects three outer factors of density
    // and three inner ones, giving the sixth power. At the critical point, with both reduced
    // values 1, the terms are about 4.0802 - 5.9497 + 2.1346 + 0.7211 + 0.0139, which is 1 as it
    // should be.
    const double r2 = density * density, g = exponential_decay * r2;
    const double damped = exponential * (1 + g) * std::exp(-g);
    return density * (linear + density * (square + density * (cube + damped + k7 * r2 * density)));
  }

  // Integrates the pressure equation to the internal energy and adds pressure times volume. Terms
  // proportional to temperature cancel in that integral, so k12 and k13 are absent, while terms in
  // 1/T² gain a factor 3 and terms in 1/T⁴ a factor 5. A changed coefficient form in the
  // constructor needs the matching change here and in entropy().
  double enthalpy(double density, double volume, double pressure) const {
    const double i2 = 1 / (reduced * reduced);
    const double r2 = density * density;
    const double damped = damping(r2) * (5 * k6 * i2 + 3 * k5) * i2;
    const double residual = k7 * r2 * r2 * density / 5 + (3 * k10 * i2 + k4) * r2 / 2 +
                            ((5 * k1 * i2 + 3 * k9) * i2 + k3) * density + damped;
    const auto& c = heat_capacity;
    // Subtracting the gas constant turns the heat capacity at constant pressure into the one at
    // constant volume, as an internal energy needs; the divisors 2 and 3 come from integrating
    // over temperature. Pa times m³/kg gives J/kg, hence the division by 1000.
    return reduced_energy * residual + kelvin * (c[0] - gas_constant + kelvin * (c[1] / 2 + kelvin * c[2] / 3)) +
           1271.0726 + pressure * volume / 1000;
  }

  // Uses the temperature derivative of the pressure, so the terms without temperature, k3, k4 and
  // k7, vanish. Both logarithms need positive arguments, which callers ensure by checking
  // temperature and volume first.
  double entropy(double density, double volume) const {
    const double i = 1 / reduced, i3 = i * i * i;
    const double r2 = density * density;
    const double damped = damping(r2) * (2 * k6 * i * i + k5) * i3;
    const double residual =
        r2 * (2 * k10 * i3 - k13) / 2 + density * (4 * k1 * i3 * i * i + 2 * k9 * i3 - k12) + 2 * damped;
    const auto& c = heat_capacity;
    return reduced_entropy * residual + (c[0] - gas_constant) * std::log(kelvin) + kelvin * (c[1] + kelvin * c[2] / 2) +
           gas_constant * std::log(volume) - 0.5607834;
  }

 private:
  // Closed integral over density of the exponential term, density * (1 + g) * exp(-g). It is 0 at
  // zero density, so the term leaves no residue in the ideal gas limit.
  static double damping(double density_squared) {
    const double g = exponential_decay * density_squared;
    return (1 - std::exp(-g) * (1 + g / 2)) / exponential_decay;
  }

  // Members are initialised in this order, and reduced is computed from kelvin, so kelvin must
  // stay first.
  double kelvin, reduced;
  double linear, square, cube, exponential;  // factors of the density's powers
};

/// Pressure in Pa of the equation of state, within its limits of density and pressure.
double state_pressure(const Isotherm& isotherm, double volume, Status& status) {
  // The density limit of 2.362 corresponds to a smallest volume of about 0.00181 m³/kg, and the
  // pressure limit of 4.707 to about 53.4 MPa.
  const double density = critical_volume / volume;
  if (!(density <= 2.362)) return refuse(member::bad_volume, status);
  const double reduced = isotherm.pressure(density);
  if (!(reduced <= 4.707)) return refuse(member::bad_pressure, status);
  return reduced * critical_pressure;
}

// Finds the volume at which the equation of state gives the wanted pressure. Unlike the public
// functions it does not begin by setting the status to good; its callers start with a clean one.
Real vapour_volume(double pressure, double celsius, Status& status) {
  const Isotherm isotherm(celsius);
  if (isotherm.too_hot() || !(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (outside(pressure, 0, critical_pressure) || pressure == 0) return refuse(member::bad_pressure, status);
  // Starts from a volume inversely proportional to pressure: 1 MPa is 0.0881 of the critical
  // pressure and gives 0.0863 m³/kg. Zero pressure is refused above because it would be a divisor
  // here.
  const double guess = 0.0076 / (pressure / critical_pressure);
  const Search search{guess, guess / 0.9, 0.004, 40, guess / 1e6, pressure / 1e6};
  const Real volume =
      solve(search, status, [&](double v, Status& failed) { return pressure - state_pressure(isotherm, v, failed); });
  // The search may go down to 0.004, slightly below the critical volume of 0.0042735. A root in
  // that gap is denser than the critical state and is not accepted as vapour, though the number is
  // still returned.
  if (status == member::good && volume < Real(critical_volume)) status = member::bad_volume;
  return volume;
}

// Enthalpy from pressure and temperature alone, the form the searches and the slope calculation
// need. A failed volume search yields 0 before the volume can be used as a divisor.
double enthalpy_at(double pressure, double celsius, Status& status) {
  const double volume = vapour_volume(pressure, celsius, status);
  return status ? 0 : Isotherm(celsius).enthalpy(critical_volume / volume, volume, pressure);
}

/// Checks that the vapour transport members share.
Status check_vapour(double saturation, double celsius) {
  if (!(celsius >= lowest_temperature) || !(celsius <= saturation + 200)) return member::bad_temperature;
  if (outside(saturation, lowest_temperature, 100)) return member::bad_saturation;
  return celsius < saturation ? member::below_saturation : member::good;
}

}  // namespace

Real r717_saturation_pressure(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 132.01)) return refuse(member::bad_saturation, status);
  const double t = (celsius + zero_celsius) / critical_temperature, q = 1 - t;
  // Logarithm of the reduced pressure. At t = 1 the polynomial gives 11.07922 and the last term
  // takes the same amount away, so the curve ends at the critical pressure. The upper limit of
  // 132.01 °C keeps q positive for the square root.
  const double logarithm =
      19.667984 + t * (-15.54993 + t * (9.1141071 - 2.152941 * t)) + (-11.079219 + 1.81269 * q * std::sqrt(q)) / t;
  return Real(std::exp(logarithm) * critical_pressure);
}

// Inverts the saturation pressure curve by search. A pressure between the curve's end at 132.01 °C
// and the critical pressure passes the first check but has no temperature within the limits.
Real r717_saturation_temperature(Real pressure, Status& status) {
  status = member::good;
  if (outside(pressure, 0, critical_pressure) || pressure == 0) return refuse(member::bad_pressure, status);
  const Search search{0, 10, lowest_temperature, 132.01, 1e-5, pressure / 1e6};
  const Real celsius =
      solve(search, status, [&](Real t, Status& failed) { return pressure - r717_saturation_pressure(t, failed); });
  // A curve call that fails during the search is reported as 1000, so callers here test for any
  // nonzero status and do not compare with failed_call.
  if (status == member::failed_call) return refuse(1000, status);
  if (status == member::good && outside(celsius, lowest_temperature, 132.01))
    return refuse(member::bad_saturation, status);
  return celsius;
}

Real r717_state_pressure(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  const Isotherm isotherm(celsius);
  if (isotherm.too_hot()) return refuse(member::bad_temperature, status);
  return Real(state_pressure(isotherm, volume, status));
}

Real r717_vapour_volume(Real pressure, Real celsius, Status& status) {
  status = member::good;
  return vapour_volume(pressure, celsius, status);
}

// Density follows from the volume, while pressure enters only as its product with volume: 1 MPa
// and 0.13 m³/kg contribute 130 kJ/kg. The two must therefore describe the same state.
Real r717_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  return Real(Isotherm(celsius).enthalpy(critical_volume / volume, volume, pressure));
}

Real r717_vapour_entropy(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(Isotherm(celsius).entropy(critical_volume / volume, volume));
}

// Applies the Clapeyron relation: volume difference times absolute temperature times the slope of
// the saturation pressure. The pressure factor turns the slope of the logarithm into that of the
// pressure itself.
Real r717_latent_heat(Real celsius, Status& status) {
  status = member::good;
  const double kelvin = celsius + zero_celsius, t = kelvin / critical_temperature;
  if (!(celsius >= lowest_temperature) || !(t <= 1)) return refuse(member::bad_saturation, status);
  const auto at = saturated_volumes<r717_saturation_pressure, r717_liquid_volume, r717_vapour_volume>(celsius, status);
  if (status) return 0;
  // Here q is the square root of 1 - t, whereas in r717_saturation_pressure it is 1 - t itself.
  const double q = std::sqrt(1 - t);
  // Derivative of the logarithm in r717_saturation_pressure, written out by hand: 18.228214 is
  // twice 9.1141071 and 6.458823 is three times 2.152941. New coefficients there must be carried
  // over here.
  const double slope = (-15.54993 + t * (18.228214 - 6.458823 * t)) / critical_temperature -
                       (1.81269 * q * q * q - 11.079219) / (kelvin * t) - 5.43807 * q / (2 * kelvin);
  return Real((at.vapour - at.liquid) * kelvin * at.pressure * slope / 1000);
}

Real r717_liquid_enthalpy(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 132)) return refuse(member::bad_saturation, status);
  // Has no fit of its own; it rests on the saturation curve, latent heat and vapour enthalpy, so
  // changes to those move the liquid enthalpy too.
  return condensed_enthalpy<r717_saturation_pressure, r717_latent_heat>(celsius, status, enthalpy_at);
}

Real r717_liquid_volume(Real celsius, Status& status) {
  status = member::good;
  const double t = (celsius + zero_celsius) / critical_temperature;
  if (!(t <= 1) || !(celsius >= -77.9f)) return refuse(member::bad_temperature, status);
  // The series in the cube root of the distance to the critical point gives the reduced density.
  // At 0 °C x is about 0.688 and the divisor 2.73, so the volume is about 0.001566 m³/kg; at t = 1
  // it is the critical volume.
  const double x = std::cbrt(1 - t);
  return Real(critical_volume /
              (1 + x * (1.615217 + x * (1.807593 + x * (-1.401165 + x * (0.991976 - 0.03569048 * x))))));
}

Real r717_liquid_heat_capacity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 120)) return refuse(member::bad_temperature, status);
  const double kelvin = celsius + zero_celsius;
  // The first term grows without bound towards the critical temperature. Stopping at 120 °C keeps
  // the base of the power positive and away from zero.
  return Real(31.8 / std::pow(critical_temperature - kelvin, 0.4) - 0.692 + kelvin * (0.0153 - 4.6e-5 * kelvin));
}

Real r717_liquid_viscosity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 120)) return refuse(member::bad_temperature, status);
  const double kelvin = celsius + zero_celsius;
  return Real(0.00019 * std::exp(-0.0104 * (kelvin - 195.25)) + 0.000121 * std::exp(0.0107 * (259.82 - kelvin)));
}

Real r717_liquid_conductivity(Real volume, Status& status) {
  status = member::good;
  if (not_positive(volume)) return refuse(member::bad_temperature, status);
  // With the volume of 0.001566 at 0 °C the power term adds about 0.389, giving 0.538.
  return Real(0.1496 + 7.5e-9 * std::pow(double(volume), -2.75));
}

Real r717_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status) {
  status = member::good;
  if (not_positive(enthalpy)) return refuse(member::bad_enthalpy, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  // A separate status keeps the inner codes, such as 1000, from reaching the caller; they all
  // become failed_call.
  Status failed = 0;
  const double saturation = r717_saturation_temperature(pressure, failed);
  if (failed) return refuse(member::failed_call, status);
  const auto residual = [&](double t, Status& s) { return enthalpy - enthalpy_at(pressure, t, s); };
  Search search{saturation, saturation + 100, saturation, saturation + 200, (saturation + 100) / 1000, pressure / 1000};
  const Real celsius = solve_below_bound(search, status, residual);
  if (status != member::no_convergence) return celsius;
  // Only a search without convergence is repeated, from the same starting points. With saturation
  // at 20 °C the upper bound moves from 220 to 350 °C, although the equation of state itself stops
  // near 332 °C.
  search.highest += 130;  // strongly superheated gas lies beyond the usual 200 K
  return solve_below_bound(search, status, residual);
}

Real r717_temperature_from_entropy(Real pressure, Real entropy, Status& status) {
  status = member::good;
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  if (not_positive(entropy)) return refuse(member::bad_entropy, status);
  Status failed = 0;
  const double saturation = r717_saturation_temperature(pressure, failed);
  if (failed) return refuse(member::failed_call, status);
  const Search search{saturation,       saturation + 100,          saturation,
                      saturation + 200, (saturation + 100) / 1000, entropy / 1000};
  // Each trial temperature needs its own volume search at the fixed pressure before the entropy
  // can be evaluated. Unlike the enthalpy search, this one is not widened beyond 200 K of
  // superheat.
  return solve(search, status, [&](double t, Status& s) {
    const double volume = vapour_volume(pressure, t, s);
    return s ? 0 : entropy - Isotherm(t).entropy(critical_volume / volume, volume);
  });
}

Real r717_vapour_viscosity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius);
  // The saturated vapour itself is refused here, unlike in the other members.
  if (status == member::good && celsius == saturation) status = member::below_saturation;
  if (status) return 0;
  const double s = saturation + zero_celsius;
  // The cubic gives the value at saturation, and the exponential raises it with superheat: 40 K
  // gives a factor of about 1.107.
  return Real((-1.199e-5 + s * (1.875e-7 + s * (-6.1e-10 + 8.16e-13 * s))) *
              std::exp(0.00255 * (double(celsius) - saturation)));
}

Real r717_vapour_heat_capacity(Real saturation, Real celsius, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature) || !(celsius <= saturation + 200))
    return refuse(member::bad_temperature, status);
  if (!(saturation >= lowest_temperature)) return refuse(member::bad_saturation, status);
  if (celsius < saturation) return refuse(member::below_saturation, status);
  Status failed = 0;
  const double pressure = r717_saturation_pressure(saturation, failed);
  if (failed) return refuse(member::failed_call, status);
  // Pressure is fixed once from the saturation temperature, so enthalpy varies with temperature
  // alone, as a heat capacity at constant pressure requires.
  return heat_capacity_from_slope(celsius, saturation, 0.01, status,
                                  [&](double t, Status& s) { return enthalpy_at(pressure, t, s); });
}

Real r717_vapour_conductivity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius);
  if (status) return 0;
  Status failed = 0;
  const double bar = r717_saturation_pressure(saturation, failed) * 1e-5;
  if (failed) return refuse(member::failed_call, status);
  const double kelvin = celsius + zero_celsius;
  const double dilute = 0.0008 + kelvin * (5e-5 + 9.8e-8 * kelvin);
  // The bracket is 1 at 1.0133 bar, where the dilute gas value applies unchanged; at 10 bar it is
  // about 1.12. expm1 keeps its precision when the pressure is close to that reference.
  return Real(dilute * (1 + 2.61 * std::expm1(0.005 * (bar - 1.0133))));
}

}  // namespace refrig
