/*
 * Computes saturation pressures, slopes and temperatures from fitted curves, the liquid's density,
 * and the liquid and vapour values at a temperature. The three curves share one set of functions,
 * and the group of the loaded refrigerant decides which of them stands for dew and bubble. Vapour
 * values come from the equation of state at the dew pressure, and the liquid's enthalpy and
 * entropy follow by subtracting the heat of evaporation. Past the critical point the curve
 * functions and the density answer 0, with a box while messages are on, so callers have to expect
 * a 0.
 */
#include "kestofluids/ruroduru_saturation.h"

#include <cmath>

#include "base/formatter.h"
#include "kestofluids/convergence.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_equation.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/units.h"

namespace kestofluids {
namespace {

/// A saturation curve with the texts of its boxes.
struct Curve {
  // Refers into `loaded`, so the curve follows each newly loaded refrigerant without being
  // rebuilt.
  const PressureCurve& coefficients;
  const char *pressure_title, *pressure_text;
  const char *slope_title, *slope_text;
  const char *temperature_title, *too_high_text;
};

const Curve pure_curve{loaded.VP,
                       "Message from PFTFN",
                       "T greater than T critical, PFT set = 0. ",
                       "Message from DPDT",
                       "Temperature greater than critical temperature\rDPDT set = 0",
                       "RurodUru Library (TFP)",
                       "Pressure exceeds critical pressure."};
const Curve bubble_curve{loaded.VPbub,
                         "Message from PFTBUBFN",
                         "T greater than T critical, PFTBUB set = 0. ",
                         "Message from DPDTBFN",
                         "Temperature greater than critical temperature\rDPDTB set = 0",
                         "RurodUru Library (TFP)",
                         "Pressure exceeds critical pressure: "};
const Curve dew_curve{loaded.VPdew,
                      "Message from PFTDPTFN",
                      "T greater than T critical, PFTDPT set = 0. ",
                      "Message from DPDTD",
                      "Temperature greater than critical temperature\rDPDTD set = 0",
                      "RurodUru Library (TFPD)",
                      "Pressure exceeds critical pressure."};

constexpr double no_last_term = 0.001f;  // H up to here: the curve has no term in ln(H - T)

bool is_blend() {
  return loaded.group == Group::blend;
}

double refuse(std::string_view title, std::string_view text) {
  show_switched_message(title, text);
  return 0;
}

double pressure_on(const Curve& curve, double t) {
  const double T = kelvin(t);
  // Up to 1 K above the critical temperature the curve is simply continued.
  if (T > loaded.Tc + 1.0) return refuse(curve.pressure_title, curve.pressure_text);
  const auto [A, B, C, D, E, F, G, H] = curve.coefficients;
  // Where the term is in use H has to lie above T, or the logarithm gives no number.
  const double last = H > no_last_term ? G * (H - T) / T * std::log(H - T) : 0;
  return std::exp(A + B / T + C * std::log(T) + T * (D + T * (E + T * F)) + last) * pressure_to_us;
}

/// d ln p / dt in 1/°F.
double relative_slope(const Curve& curve, double t) {
  // The derivative of each term of pressure_on, so the two must change together. The division by
  // 1.8 turns 1/K into 1/°F. The temperature is not checked here.
  const double T = kelvin(t);
  const auto [A, B, C, D, E, F, G, H] = curve.coefficients;
  const double last = H > no_last_term ? -(G / T) * (H * std::log(H - T) / T + 1) : 0;
  return (C / T - B / (T * T) + D + T * (2.0 * E + 3.0 * F * T) + last) / 1.8;
}

// Between 1 K and 5 K above the critical temperature it is pressure_on that refuses, with its own
// text. The test for 0 then keeps a relative slope that is no number out of the answer.
double slope_on(const Curve& curve, double t) {
  if (kelvin(t) > loaded.Tc + 5.0) return refuse(curve.slope_title, curve.slope_text);
  const double p = pressure_on(curve, t);
  return p == 0 ? 0 : p * relative_slope(curve, t);
}

/// On the straight line of ln p over 1/T through the critical point and the curve's point at half its temperature.
double start_temperature(const Curve& curve, double p) {
  // `f` is ln(p/Pc) at half the critical temperature, and the line is ln(p/Pc) = f (Tc/T - 1).
  // Solved for T it gives Tc f / (ln(p/Pc) + f), which is Tc at p = Pc and Tc/2 where the
  // logarithm equals f.
  const double f = std::log(pressure_on(curve, fahrenheit(loaded.Tc / 2.0)) * pressure_to_si / loaded.Pc);
  return loaded.Tc * f * 1.8 / (std::log(p * pressure_to_si / loaded.Pc) + f) - zero_fahrenheit;
}

double temperature_on(const Curve& curve, double p) {
  if (p * pressure_to_si > loaded.Pc) {
    std::string text = curve.too_high_text;
    // Curves are told apart by address, so the object itself has to be passed and not a copy. The
    // pressures in this text are in Pa.
    if (&curve == &pure_curve)
      text += "\rGiven pressure = " + base::format_value(p * pressure_to_si, "F12.3") +
              "\rCritical pressure = " + base::format_value(loaded.Pc, "F12.3");
    return refuse(curve.temperature_title, text);
  }
  double t = start_temperature(curve, p);
  for (int step = 0; step < most_steps; ++step) {
    const double before = t;
    // Limited before each evaluation, since further up pressure_on would answer 0 and the next
    // line would divide by it.
    t = std::min(t, fahrenheit(loaded.Tc));  // the curve ends there
    // Newton's step for the pressure: (p(t) - p) over the slope p(t) · relative_slope, with p(t)
    // cancelled.
    t -= (1 - p / pressure_on(curve, t)) / relative_slope(curve, t);
    if (std::abs(t - before) < 0.01) return t;
  }
  // Running out of steps is not a refusal: the last temperature is returned and not 0.
  show_switched_message(curve.temperature_title, "Iteration exceeds: 15");
  return t;
}

}  // namespace

// From here to dew_curve_temperature the curve is fixed, whatever the group of the refrigerant.
// The four functions after those choose it by the group.
double saturation_pressure(double t) {
  return pressure_on(pure_curve, t);
}
double saturation_slope(double t) {
  return slope_on(pure_curve, t);
}
double saturation_temperature(double p) {
  return temperature_on(pure_curve, p);
}
double bubble_curve_pressure(double t) {
  return pressure_on(bubble_curve, t);
}
double bubble_curve_slope(double t) {
  return slope_on(bubble_curve, t);
}
double bubble_curve_temperature(double p) {
  return temperature_on(bubble_curve, p);
}
double dew_curve_pressure(double t) {
  return pressure_on(dew_curve, t);
}
double dew_curve_slope(double t) {
  return slope_on(dew_curve, t);
}
double dew_curve_temperature(double p) {
  return temperature_on(dew_curve, p);
}

// Outside the blends dew and bubble share one curve, so both pressures are equal at a given
// temperature.
double dew_pressure(double t) {
  return is_blend() ? dew_curve_pressure(t) : saturation_pressure(t);
}
double bubble_pressure(double t) {
  return is_blend() ? bubble_curve_pressure(t) : saturation_pressure(t);
}
double dew_temperature(double p) {
  return is_blend() ? dew_curve_temperature(p) : saturation_temperature(p);
}
double bubble_temperature(double p) {
  return is_blend() ? bubble_curve_temperature(p) : saturation_temperature(p);
}

// A series in powers of x = 1 - T/Tc: thirds from 0 to 5/3, then 1/2 and 2. At the critical
// temperature just D[0] is left. The factor for volumes also turns kg/m³ into lbm/ft³, because a
// density is the inverse of a volume.
double liquid_density(double t) {
  const double x = 1 - kelvin(t) / loaded.Tc;
  if (x < 0) return refuse("Message from DFT", "(DFTFN) Temperature exceeds critical Temperature \r -- DFT set = 0");
  const auto& D = loaded.DL;
  const double r = std::cbrt(x);
  const double in_thirds = D[0] + r * (D[1] + r * (D[2] + r * (D[3] + r * (D[4] + r * D[5]))));
  return (in_thirds + D[6] * std::sqrt(x) + D[7] * x * x) * volume_to_si;
}

Saturation saturation_at(double t) {
  constexpr double clapeyron_to_btu = 0.18517824;
  const double p = dew_pressure(t), vf = 1 / liquid_density(t);
  const GasPoint dew = gas_at(p, t);
  // A blend boils over a range of temperatures, so its Clapeyron product takes the bubble
  // temperature at the dew pressure and the smaller of the two slopes.
  const double t_dp_dt =
      is_blend() ? rankine(bubble_curve_temperature(p)) * std::min(bubble_curve_slope(t), dew_curve_slope(t))
                 : rankine(t) * saturation_slope(t);
  // Clapeyron's equation. With 500 °R, a slope of 1.5 psi/°F and a volume change of 0.8 ft³/lbm,
  // hfg is 600 · 0.18517824 = 111.1 Btu/lbm and sfg is 0.2222 Btu/(lbm °R).
  const double hfg = t_dp_dt * (dew.v - vf) * clapeyron_to_btu, sfg = hfg / rankine(t);
  return {.vf = vf, .vg = dew.v, .hf = dew.h - hfg, .hfg = hfg, .sf = dew.s - sfg, .sfg = sfg};
}

// The square of the speed is g dp/dρ at constant entropy, taken as a difference over 0.1 °F around
// `t`. The quality is found anew at both ends so that the mixture keeps the entropy `s`. Both ends
// have to lie below the critical temperature.
double two_phase_speed_of_sound(double t, double s) {
  constexpr double half_step = 0.05;  // °F
  const auto density = [s](double at) {
    const Saturation phases = saturation_at(at);
    return 1 / phases.volume(phases.quality_of_entropy(s));
  };
  const double rise = (bubble_pressure(t + half_step) - bubble_pressure(t - half_step)) * square_inches_per_foot;
  return std::sqrt(gravity * rise / (density(t + half_step) - density(t - half_step)));
}

}  // namespace kestofluids
