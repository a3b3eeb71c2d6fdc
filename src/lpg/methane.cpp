/*
 * Gives the density, vapour pressure, heat capacity, viscosity and conductivity of pure methane
 * from fitted equations. The equation of state yields pressure and its slope from a density;
 * methane_density inverts it by Newton steps, starting from a liquid or a gas estimate chosen with
 * the vapour pressure. Viscosity and conductivity share one form with separate coefficients: a
 * dilute gas part, a part linear in density and an excess part for dense fluid. The equation of
 * state counts density in mol/L, whereas the transport fits take g/cm³.
 */
#include "lpg/methane.h"

#include <cmath>

namespace lpg {
namespace {

/// The equation of state is a sum of powers of the density. Each coefficient is a sum over powers of the temperature.
struct DensityTerm {
  int power;
  // The order must match the `theta` array that find_methane_pressure builds, from T down to 1/T⁴.
  double c[7];

  double coefficient(const double (&theta)[7]) const {
    double sum = 0;
    for (int i = 0; i < 7; ++i) sum += c[i] * theta[i];
    return sum;
  }
};

// clang-format off
//  ρ to the           T                     √T                 1                      1/T                    1/T²                   1/T³                   1/T⁴
constexpr DensityTerm plain_terms[] = {
    { 2, {  -0.01843948666632674, 1.051016206455427,    -16.05782030347324,     848.4402756303482,     -42738.40910614952,                      0,                     0}},
    { 3, { 0.0007656528525366758,                 0,   -0.4836072419718265,     85.19547383487429,     -16607.43472091636,                      0,                     0}},
    { 4, {-3.752107453184466e-05,                 0,   0.02861630925875389,    -2.868528597279884,                      0,                      0,                     0}},
    { 5, {                     0,                 0, 0.0001190697394211756,                     0,                      0,                      0,                     0}},
    { 6, {                     0,                 0,                     0, -0.008531571569780964,      3.836506384113774,                      0,                     0}},
    { 7, {                     0,                 0,                     0, 2.498682837925117e-05,                      0,                      0,                     0}},
    { 8, {                     0,                 0,                     0, 5.797453145539166e-06,  -0.007164832929740361,                      0,                     0}},
    { 9, {                     0,                 0,                     0,                     0,  0.0001257785378373638,                      0,                     0}},
};
// These are multiplied by exp(γ·ρ²).
constexpr double gamma_density = -0.0096;  // (L/mol)²
// Rows must start at power 3 and rise by two without gaps, because find_methane_pressure
// multiplies by ρ² from row to row and reads `power` for the slope alone. The plain terms likewise
// rise by one from 2.
constexpr DensityTerm damped_terms[] = {
    { 3, {                     0,                 0,                     0,                     0,      22240.10246630117,     -1480051.232756745,                     0}},
    { 5, {                     0,                 0,                     0,                     0,      50.49805488700279,                      0,     1642837.599175416}},
    { 7, {                     0,                 0,                     0,                     0,     0.2132538719653377,      37.79127342181104,                     0}},
    { 9, {                     0,                 0,                     0,                     0, -1.185701681546182e-05,                      0,     -31.6307807673348}},
    {11, {                     0,                 0,                     0,                     0, -4.100678294125904e-06,    0.00148700432844141,                     0}},
    {13, {                     0,                 0,                     0,                     0,  3.151226153215274e-09, -2.167077474538357e-06, 2.400055107956795e-05}},
};
// clang-format on

/// Viscosity (µP) and conductivity (mW/(m K)) share their form.
struct TransportFit {
  double dilute[9];         // of T^(-3/3) to T^(5/3)
  double first_density[3];  // a + b·(c − ln(T/168 K))²
  double excess[7];
};
constexpr TransportFit viscosity_fit = {
    {-209.09747942, 264.72692181, -147.28175613, 47.167401921, -9.4918721789, 1.2199792872, -0.0962799355746,
     0.004274151657, -8.1415307247e-05},
    {1.6969359271, -0.13337234608, 1.4},
    {-10.350606586, 17.571599671, -3019.3918656, 188.73011594, 0.042903609488, 145.29023444, 6127.6818706}};
constexpr TransportFit conductivity_fit = {
    {-214762.1, 219046.1, -86180.97, 14960.99, -473.066, -233.1178, 37.78439, -2.320481, 0.05311764},
    {-0.25276292, -0.33432859, 1.12},
    {-7.0403639907, 12.319512908, -885.25979933, 72.835897919, 0.74421462902, -2.970691454, 2220.9758501}};

double dilute_gas(const TransportFit& fit, double kelvin) {
  const double root = std::cbrt(kelvin);
  double sum = 0;
  // Horner's scheme in the cube root of T; the division by T afterwards shifts the powers down by
  // one. At 125 K the root is 5, so coefficient 3 is multiplied by 125 and divided by 125, which
  // makes it the constant term.
  for (int i = 8; i >= 0; --i) sum = sum * root + fit.dilute[i];
  return sum / kelvin;
}

double first_density(const TransportFit& fit, double kelvin) {
  const double difference = fit.first_density[2] - std::log(kelvin / 168);
  // At 168 K the logarithm vanishes, so the viscosity fit gives 1.69694 - 0.13337 · 1.96 = 1.4355.
  return fit.first_density[0] + fit.first_density[1] * difference * difference;
}

double excess(const TransportFit& fit, double density, double t) {
  constexpr double critical_density = 0.16284;  // g/cm³
  const double* j = fit.excess;
  const double theta = (density - critical_density) / critical_density;
  const double exponent = std::pow(density, 0.1f) * (j[1] + j[2] / (t * std::sqrt(t))) +
                          theta * std::sqrt(density) * (j[4] + j[5] / t + j[6] / (t * t));
  // At zero density both parts of the exponent vanish and the difference is 0, so the excess
  // disappears and the dilute gas value remains.
  return std::exp(j[0] + j[3] / t) * (std::exp(exponent) - 1);
}

}  // namespace

void find_methane_pressure(double density, double kelvin, double& pressure, double& slope) {
  const double d = density, t = kelvin;
  const double theta[7] = {t, std::sqrt(t), 1, 1 / t, 1 / (t * t), 1 / (t * t * t), 1 / (t * t * t * t)};
  pressure = methane_gas_constant * t * d;
  slope = methane_gas_constant * t;
  // Keeping one power less gives the slope without dividing by the density, so a density of 0
  // works too.
  double power = d;  // ρ to the power of the term, less one
  for (const DensityTerm& term : plain_terms) {
    const double c = term.coefficient(theta);
    pressure += c * power * d;
    slope += c * term.power * power;
    power *= d;
  }
  const double damping = std::exp(gamma_density * d * d);
  // The damping is multiplied in once here and carried along by the later products with ρ².
  power = d * d * damping;
  for (const DensityTerm& term : damped_terms) {
    const double c = term.coefficient(theta);
    pressure += c * power * d;
    // Differentiating ρⁿ·exp(γρ²) adds 2γρ² to the power n: at 10 mol/L that is -1.92, so the
    // first row's factor falls from 3 to 1.08.
    slope += c * power * (term.power + 2 * gamma_density * d * d);
    power *= d * d;
  }
}

double methane_vapour_pressure(double kelvin) {
  constexpr double triple_pressure = 0.1159, triple_temperature = 90.68;  // atm, K
  // Runs from 0 at the triple point to 1 at the critical point. At 0 the exponent vanishes and the
  // result is the triple pressure.
  const double x = (1 - triple_temperature / kelvin) / (1 - triple_temperature / methane_critical_temperature);
  const double curved = x * (1 - x) * std::sqrt(1 - x);  // above the critical point it has no value
  return triple_pressure * std::exp(x * (4.7774858 + x * (1.76065363 - x * 0.56788894)) + 1.32786231 * curved);
}

double pressure_on_side(double atmospheres, double vapour_pressure, Side side) {
  constexpr double offset = 0.001f;  // atm
  // A pressure on the wrong side is replaced by one just across the line, however far off it was.
  // With a vapour pressure of 10 atm, vapour asked at 12 gets 9.999, and liquid asked at 9 gets
  // 10.001.
  if (side == Side::vapour && atmospheres >= vapour_pressure) return vapour_pressure - offset;
  if (side == Side::liquid && atmospheres <= vapour_pressure) return vapour_pressure + offset;
  return atmospheres;
}

double methane_phase_density(double kelvin, double atmospheres, Side side) {
  constexpr double highest_saturation = 190.53;  // K
  // Moves the pressure to the wanted side so that methane_density picks the matching start. From
  // 190.53 K upwards the side has no effect.
  if (kelvin < highest_saturation) atmospheres = pressure_on_side(atmospheres, methane_vapour_pressure(kelvin), side);
  return methane_density(atmospheres, kelvin);
}

double methane_density(double atmospheres, double kelvin) {
  constexpr double liquid_start = 28.147;  // mol/L
  constexpr int most_steps = 50;
  // Computed on the first call and kept for later ones.
  static const double critical_pressure = methane_vapour_pressure(methane_critical_temperature);
  const double reduced = atmospheres / critical_pressure;
  double density;
  // Below the critical point the equation can have several densities for one pressure, and the
  // start steers which one the steps reach. The temperature is compared first, so the vapour
  // pressure isn't evaluated above the critical point, where it is NaN.
  if (kelvin <= methane_critical_temperature && atmospheres > methane_vapour_pressure(kelvin)) {
    density = liquid_start;
  } else {
    // A rough compressibility factor corrects the ideal gas density: at half the critical pressure
    // and below the critical temperature it is 1 - 0.1 = 0.9.
    const double z =
        kelvin > methane_critical_temperature ? 1.1 * reduced / 9 + 0.07777777777777778 : 1 - 0.2 * reduced;
    density = atmospheres / (methane_gas_constant * kelvin * z);
  }
  for (int step = 0; step < most_steps; ++step) {
    double pressure, slope;
    find_methane_pressure(density, kelvin, pressure, slope);
    // Either a matching pressure or a negligible step ends the search. The second test matters for
    // liquid, where a tiny change of density moves the pressure a lot.
    if (std::abs(atmospheres - pressure) <= 1e-7 * atmospheres) return density;
    const double change = (pressure - atmospheres) / slope;
    if (std::abs(change) <= 1e-7 * density) return density;
    density -= change;
    // A step into negative density restarts from a thin gas.
    if (density < 0) density = 0.1;
  }
  // Zero signals that 50 steps weren't enough, so callers must test for it before dividing by the
  // density.
  return 0;
}

double find_methane_heat_capacity(double kelvin) {
  constexpr double joules = 4.186;  // a calorie
  return joules * (4.598 + kelvin * (0.01244 + kelvin * (2.86e-6 + kelvin * 2.703e-9)));
}

double methane_dilute_viscosity(double kelvin) {
  return 1000 * dilute_gas(viscosity_fit, kelvin);
}
double methane_viscosity_slope(double kelvin) {
  return first_density(viscosity_fit, kelvin);
}
double methane_dense_viscosity(double density, double kelvin) {
  return excess(viscosity_fit, density, kelvin);
}
// The density must be in g/cm³, as the excess part compares it with the critical one in that unit.
// A result of methane_density has to be converted first: 10 mol/L is about 0.16 g/cm³.
double methane_viscosity(double density, double kelvin) {
  return methane_dilute_viscosity(kelvin) + methane_viscosity_slope(kelvin) * density +
         methane_dense_viscosity(density, kelvin);
}

double methane_dilute_conductivity(double kelvin) {
  return dilute_gas(conductivity_fit, kelvin);
}
// Already multiplied by the density, unlike methane_viscosity_slope, so methane_conductivity adds
// it as it is.
double methane_conductivity_slope(double density, double kelvin) {
  return density * first_density(conductivity_fit, kelvin);
}
double methane_dense_conductivity(double density, double kelvin) {
  return excess(conductivity_fit, density, kelvin);
}
double methane_conductivity(double density, double kelvin) {
  return methane_dilute_conductivity(kelvin) + methane_conductivity_slope(density, kelvin) +
         methane_dense_conductivity(density, kelvin);
}

}  // namespace lpg
