/*
 * Estimates volume, temperature or pressure of the loaded refrigerant from ideal gas, van der
 * Waals and Redlich-Kwong models. Public functions take US units, work in SI and convert back on
 * return. Most solve a quadratic, a cubic or a logarithm directly; the others iterate, and after
 * too many steps they report it on a box but still return the last estimate. The constants come
 * from the shared `loaded`, so a refrigerant must be selected first.
 */
#include "kestofluids/start_values.h"

#include <cmath>

#include "base/formatter.h"
#include "kestofluids/convergence.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_coefficients.h"
#include "kestofluids/units.h"

namespace kestofluids {
namespace {

/// Attraction and co-volume of a cubic equation of state.
struct Cubic {
  // In SI units. The two models are not interchangeable: Redlich-Kwong divides its `a` by √T, van
  // der Waals does not.
  double a, b;
};

Cubic redlich_kwong() {
  const double R = loaded.R, Tc = loaded.Tc;
  return {0.42748 * R * R * Tc * Tc * std::sqrt(Tc) / loaded.Pc, 0.08664 * R * Tc / loaded.Pc};
}

Cubic van_der_waals() {
  const double R = loaded.R, Tc = loaded.Tc;
  return {27 * R * R * Tc * Tc / (64.0 * loaded.Pc), R * Tc / (8.0 * loaded.Pc)};
}

double waals_kelvin(double pascal, double volume) {
  const auto [a, b] = van_der_waals();
  // The volume must exceed the co-volume `b`, or the temperature comes out as zero or negative.
  return (volume - b) * (a / (volume * volume) + pascal) / loaded.R;
}

/// The ideal gas's internal energy on the van der Waals scale, J/kg.
double waals_energy(double T) {
  return loaded.cv_a * T + loaded.cv_b * T * T / 2 + loaded.h2;
}

/// Of a x² + b x + c = 0.
double larger_root(double a, double b, double c) {
  const double root = std::sqrt(b * b - 4 * a * c);
  // A negative `a` swaps the order of the two, hence the maximum: -x² + 3x - 2 = 0 gives 1 and
  // then 2. `a` must not be zero, and without a real root the result is not a number.
  return std::max((-b + root) / (2 * a), (-b - root) / (2 * a));
}

/// Of x³ + a x² + b x + c = 0, by Cardano.
double largest_root(double a, double b, double c) {
  // For x³ - 6x² + 11x - 6, q is -1/3 and r is 0, so the angle is 90° and the result 2 * 0.577 *
  // cos 30° + 2 = 3, the largest of 1, 2 and 3. The clamp below keeps rounding from pushing the
  // cosine out of the range of acos.
  const double q = (3 * b - a * a) / 9, r = (9 * a * b - 27 * c - 2 * a * a * a) / 54;
  const double discriminant = q * q * q + r * r;
  if (discriminant > 0) return std::cbrt(r + std::sqrt(discriminant)) + std::cbrt(r - std::sqrt(discriminant)) - a / 3;
  if (discriminant == 0) return std::max(2 * std::cbrt(r), -std::cbrt(r)) - a / 3;
  // Of the three angles the first gives the largest root.
  const double angle = std::acos(std::clamp(r / std::sqrt(-q * q * q), -1.0, 1.0));
  return 2 * std::sqrt(-q) * std::cos(angle / 3) - a / 3;
}

struct WaalsSearch {
  double volume = 0, T = 0, T_before = 0;
  bool converged = false;
};

WaalsSearch search_waals_state(double p, double h, int limit) {
  const double pascal = p * pressure_to_si;
  WaalsSearch search{.T = kelvin(ideal_temperature_of_enthalpy(h))};
  const auto next = [&](double T) {
    search.T_before = T;
    // From h = e(T) + p v - a/v, multiplied by v. The roots have opposite signs, as -a/p is their
    // product, so the larger is the one positive volume. It belongs to `T_before`, not to the
    // temperature returned next.
    search.volume = larger_root(pascal, waals_energy(T) - h * energy_to_si, -van_der_waals().a);
    return waals_kelvin(pascal, search.volume);
  };
  search.converged = iterate(search.T, 0.01, next, limit);
  return search;
}

}  // namespace

double redlich_kwong_volume(double p, double t) {
  const auto [a, b] = redlich_kwong();
  const double T = kelvin(t), pascal = p * pressure_to_si;
  const double ideal = loaded.R * T / pascal, attraction = a / (pascal * std::sqrt(T));
  // The equation of state multiplied out into a cubic in v. Where three volumes are real, the
  // largest is that of the gas.
  return largest_root(-ideal, attraction - b * ideal - b * b, -attraction * b) * volume_to_us;
}

double redlich_kwong_temperature(double p, double v) {
  const auto [a, b] = redlich_kwong();
  const double pascal = p * pressure_to_si, volume = v * volume_to_si;
  const double repulsion = (volume - b) * pascal / loaded.R;
  const double attraction = a * (volume - b) / (loaded.R * volume * (volume + b));
  const auto next = [&](double T) {
    const double u = std::sqrt(T);
    // Newton's step for T√T - repulsion √T - attraction = 0, which is the equation of state solved
    // for T at a fixed volume.
    return T - (u * T - repulsion * u - attraction) / (1.5 * u - repulsion / (2 * u));
  };
  double T = waals_kelvin(pascal, volume);
  if (!iterate(T, 0.01, next)) show_switched_message("RurodUru Library (TPVRW)", "Iteration exceeds: 15");
  return fahrenheit(T);
}

double ideal_temperature_of_enthalpy(double h) {
  // The enthalpy is the integral of cv + R, hence the gas constant in the linear term.
  return fahrenheit(larger_root(loaded.cv_b / 2.0, double(loaded.R) + loaded.cv_a, loaded.h1 - h * energy_to_si));
}

double ideal_temperature_of_entropy(double s, double v) {
  // At a given volume the model is cvs ln T and a constant, so that it needs no search.
  const double constant = loaded.s1 - loaded.R * std::log(loaded.R / (v * volume_to_si));
  return fahrenheit(std::exp((s * entropy_to_si - constant) / loaded.cvs));
}

double ideal_pressure_of_entropy(double s, double t) {
  const double at_one_pascal = (double(loaded.R) + loaded.cvs) * std::log(kelvin(t)) + loaded.s1;
  return std::exp((at_one_pascal - s * entropy_to_si) / loaded.R) * pressure_to_us;
}

double ideal_volume_of_entropy(double s, double t) {
  return loaded.R * kelvin(t) / (ideal_pressure_of_entropy(s, t) * pressure_to_si) * volume_to_us;
}

double waals_temperature(double h, double v) {
  const auto [a, b] = van_der_waals();
  const double volume = v * volume_to_si, linear = loaded.R * volume / (volume - b) + loaded.cv_a;
  // The attraction counts twice: a/v lowers the internal energy, and p v once more.
  return fahrenheit(larger_root(loaded.cv_b / 2.0, linear, loaded.h2 - 2 * a / volume - h * energy_to_si));
}

double waals_volume(double h, double t) {
  const auto [a, b] = van_der_waals();
  const double T = kelvin(t), beyond_energy = h * energy_to_si - waals_energy(T);
  // The leading factor can be negative; both roots are then positive if real, and the larger one
  // is the gas.
  return larger_root(beyond_energy - loaded.R * T, 2 * a - b * beyond_energy, -2 * a * b) * volume_to_us;
}

VolumeAndTemperature waals_state(double p, double h) {
  const WaalsSearch search = search_waals_state(p, h, 50);
  if (!search.converged) {
    // The box shows pressure and enthalpy in the caller's units, but both temperatures in K.
    const auto number = [](double value) { return base::format_value(value, "F12.4"); };
    show_switched_message("RurodUru Library (VTPHVW)",
                          "Iteration exceeds: 50\rP in = " + number(p) + "\rH in = " + number(h) +
                              "\rTest = " + number(search.T_before) + "\rT    = " + number(search.T));
  }
  return {search.volume * volume_to_us, fahrenheit(search.T)};
}

double waals_temperature_of_ph(double p, double h) {
  const WaalsSearch search = search_waals_state(p, h, most_steps);
  if (!search.converged) show_switched_message("RurodUru Library (TPHVW)", "Iteration exceeds: 15");
  return fahrenheit(search.T);
}

}  // namespace kestofluids
