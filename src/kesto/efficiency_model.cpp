/*
 * Answers what efficiencies a screw has for a given refrigerant, pressure, pressure ratio and
 * speed. It reads the R717 and R22 tables at the same conditions and derives the asked refrigerant
 * from them by fitted factors. A second pair of factors carries the result from the speed of the
 * measurements to the actual tip speed. The product of both is limited to between 5 and 100
 * percent, with a box when a limit takes effect, while the two parts are handed out unlimited.
 */
#include "kesto/efficiency_model.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/arithmetic.h"
#include "kesto/diagnostics.h"
#include "kesto/model_size.h"
#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

using base::polynomial;

namespace refrigerant = kestofluids::refrigerant;

constexpr std::string_view title = "Message from ScrewCompEff.";

// ---- other refrigerants from R22; pd is the discharge pressure in psia, x the pressure ratio ----

EfficiencyPair r12_factors(double pd, double x) {
  const double c = polynomial({1.378, -0.004207, 7.47e-6}, pd), e = polynomial({1.1844, -0.003352, 6e-6}, pd);
  // Weighs the pressure fits by the ratio: at 4 the weight is 1 and both corrections vanish, at 14
  // it is 0 and `c` and `e` apply in full.
  const double g = (14 - x) / 10;
  // The last term takes at most 0.03 from the adiabatic factor. The sine is in radians and reaches
  // its peak where x / pd is about 0.05, which is a suction pressure of 20 psia.
  return {c - g * (c - 1), e - g * (e - 1) - std::abs(0.03 * std::sin(31.4159 * x / pd))};
}

EfficiencyPair r114_factors(double pd, double x) {
  const EfficiencyPair at_116{polynomial({1.0045, 0.00221751, -0.00135577, 7.22935e-5, -1.26382e-6}, x),
                              polynomial({0.999769, -0.012918, -0.00156676, 0.000127957, -2.54412e-6}, x)};
  const EfficiencyPair at_174{polynomial({1.00597, 0.00229366, -0.00200751, 0.000115972, -2.06915e-6}, x),
                              polynomial({0.994905, 0.00116392, -0.00462728, 0.000313564, -5.99759e-6}, x)};
  const EfficiencyPair at_232{polynomial({1.00407, 0.00416503, -0.00199694, 0.000110815, -1.95062e-6}, x),
                              polynomial({0.981009, -0.000334021, -0.00411373, 0.000281474, -5.4434e-6}, x)};
  // Each fit holds at one discharge pressure, and lines join them. Both branches give the middle
  // fit at 174 psia, so there is no jump; below 116 and above 232 the lines run on.
  return pd < 174 ? InterpPair(116, 174, pd, at_116, at_174) : InterpPair(174, 232, pd, at_174, at_232);
}

EfficiencyPair r502_factors(double pd, double x) {
  const EfficiencyPair at_174{
      polynomial({1.01613, 0.00204567, -0.000270106, 5.39268e-6}, x),
      polynomial({1.02108, -0.00784665, 2.74666e-5, -2.626e-5, 3.35815e-6, -1.15892e-7, 1.22224e-9}, x)};
  const EfficiencyPair at_232{
      polynomial({1.01543, 0.00421555, -0.000110568}, x),
      polynomial({1.00693, -0.0055578, 0.000108681, 4.29722e-6, 1.42891e-7, -1.56438e-8, 2.26679e-10}, x)};
  const EfficiencyPair at_290{polynomial({1.01337, 0.00535103, -0.000121962}, x),
                              polynomial({0.996699, -0.00419175, 0.000157219, -1.89007e-6}, x)};
  // Built like the R114 factors, with the branches meeting at 232 psia.
  return pd < 232 ? InterpPair(174, 232, pd, at_174, at_232) : InterpPair(232, 290, pd, at_232, at_290);
}

/// The mean of two rules, each in percent.
EfficiencyPair BlendedEffR404(EfficiencyPair r22, double x) {
  const auto [ev, ea] = r22;
  // The efficiencies come in as fractions and the rules yield percent, so dividing the sum by 200
  // gives the mean as a fraction. For 0.9 at a ratio of 4 the rules give about 89.5 and 91.1,
  // together about 0.903.
  const double volumetric = 0.97 * (102.5 * ev - (0.44 * x - 1.76)) + 0.97 * (103.5 * ev - (0.25 * x - 1.76));
  const double adiabatic =
      94 * ea - std::min(0.05 * x * x, 0.5 * ea) + 95.5 * ea - std::min(0.003 * std::pow(x, 3.1), 0.5 * ea);
  return {volumetric / 200, adiabatic / 200};
}

void announce_substitute(const EfficiencyQuestion& question, const std::string& substitute) {
  // The caller decides whether the box appears; the substitute data are used either way.
  if (!question.announce_substitute) return;
  show_message(title, "Efficiencies for this refrigerant are not available!\rProgram will continue using " +
                          substitute + " data at same pressures.");
}

EfficiencyPair convert(const EfficiencyQuestion& question, EfficiencyPair r717, EfficiencyPair r22) {
  const double pd = question.discharge_pressure, x = question.pressure_ratio;
  switch (question.refrigerant) {
    case refrigerant::r717:
    case refrigerant::r744:
      return r717;
    case refrigerant::r50:
      return {(r717.volumetric + r22.volumetric) / 2, (r717.adiabatic + r22.adiabatic) / 2};
    case refrigerant::r22:
      return r22;
    case refrigerant::r12:
      return r22 * r12_factors(pd, x);
    case refrigerant::r23:
      return r22 * EfficiencyPair{0.96, 0.95};
    case refrigerant::r114:
      return r22 * r114_factors(pd, x);
    case refrigerant::r134a:
      // One point of volumetric efficiency is lost for every 3 that the ratio rises above 2: at a
      // ratio of 5 it is 0.01 lower. Below 2 the sign turns and the efficiency rises slightly.
      return {r22.volumetric - (x - 2) / 3 / 100, r22.adiabatic};
    case refrigerant::r404a:
    case refrigerant::r410a:
    case refrigerant::r507:
      return BlendedEffR404(r22, x);
    case refrigerant::r502:
      return r22 * r502_factors(pd, x);
    case refrigerant::r170:
      // R170 uses the same rule as R290 below; only the announcement is its own.
      announce_substitute(question, "R290");
      [[fallthrough]];
    case refrigerant::r290:
    case refrigerant::r1150:
    case refrigerant::r1270:
      // At a ratio of 4 the adiabatic efficiency is multiplied by 0.963.
      return {r22.volumetric, (1.007 - 0.011 * x) * r22.adiabatic};
    default:
      announce_substitute(question, "R22");
      return r22;
  }
}

// ---- tip speed, in m/s ----

/// Over the pressure ratio: the volumetric efficiency a line, the adiabatic one a bell over its logarithm.
struct SpeedCurves {
  double slope, intercept, peak, centre, width;

  EfficiencyPair at(double ratio) const {
    // `centre` is a logarithm: 1.147 puts the peak at a ratio of about 3.15. `width` has to be
    // negative, or the curve would grow away from its centre instead of falling.
    const double distance = std::log(ratio) - centre;
    return {slope * ratio + intercept, peak * std::exp(distance * distance / width)};
  }
};

// The rows of the table must stand in order of rising tip speed, because BracketAxis searches
// them.
struct SpeedRow {
  double tip_speed;
  SpeedCurves at_132_psia, at_282_psia;
};

// clang-format off
constexpr SpeedRow speed_rows[] = {
    {10,    {-0.01125,    0.88375,  0.6467, 1.147,  -3.957}, {-0.0216667,  0.865,    0.6469, 1.195,  -2.913}},
    {16.02, {-0.0102083,  0.900625, 0.7047, 1.211,  -4.274}, {-0.02,       0.89,     0.7011, 1.166,  -3.05}},
    {21.36, {-0.00958333, 0.90875,  0.7675, 1.092,  -5.324}, {-0.01875,    0.91625,  0.7171, 1.194,  -3.216}},
    {32.04, {-0.00833333, 0.925,    0.7722, 1.059,  -6.153}, {-0.01458333, 0.93375,  0.7526, 1.21,   -4.368}},
    {38.45, {-0.008125,   0.934375, 0.779,  1.04,   -6.328}, {-0.013125,   0.934375, 0.7653, 1.18,   -4.727}},
    {42.73, {-0.00798642, 0.940629, 0.7811, 0.9926, -6.753}, {-0.0125,     0.9375,   0.7586, 1.181,  -4.864}},
    {53,    {-0.00798642, 0.940629, 0.7811, 0.9926, -6.753}, {-0.0125,     0.9375,   0.757,  1.194,  -4.798}},
    {66,    {-0.00790833, 0.931225, 0.7679, 0.9629, -6.498}, {-0.0125,     0.90375,  0.7343, 1.184,  -4.476}},
};
// clang-format on

EfficiencyPair general_efficiency(double pressure, double ratio, double tip_speed) {
  // BracketAxis wants a plain span of numbers, so the tip speeds are copied out of the rows.
  std::array<double, std::size(speed_rows)> axis;
  std::ranges::transform(speed_rows, axis.begin(), &SpeedRow::tip_speed);
  // Slightly wider than the table, which runs from 10 to 66, so the outer lines are extended a
  // little but not without end.
  tip_speed = std::clamp(tip_speed, 5.0, 68.0);
  const Bracket rows = BracketAxis(axis, tip_speed);
  const SpeedRow &low = speed_rows[rows.low], &high = speed_rows[rows.high];
  const auto at_speed = [&](SpeedCurves SpeedRow::*curves) {
    return InterpPair(low.tip_speed, high.tip_speed, tip_speed, (low.*curves).at(ratio), (high.*curves).at(ratio));
  };
  // Above 282 psia this extrapolates; the caller's limit of 350 keeps the weight of the second
  // curve at about 1.45 or less.
  return InterpPair(132, 282, pressure, at_speed(&SpeedRow::at_132_psia), at_speed(&SpeedRow::at_282_psia));
}

EfficiencyPair SpeedCorrGeneral(double pressure, double ratio, double tip_speed, double reference) {
  pressure = std::clamp(pressure, 132.0, 350.0);
  ratio = std::clamp(ratio, 3.0, 20.0);
  // Both evaluations use the same limited pressure and ratio, so the quotient shows the effect of
  // speed alone and is 1 at the reference speed. Tip speeds are limited inside, so two speeds
  // above 68 m/s also give 1.
  const EfficiencyPair asked = general_efficiency(pressure, ratio, tip_speed);
  const EfficiencyPair measured = general_efficiency(pressure, ratio, reference);
  return {asked.volumetric / measured.volumetric, asked.adiabatic / measured.adiabatic};
}

EfficiencyPair SpeedCorrSmall(double reference, double tip_speed) {
  const auto volumetric = [](double u) {
    return polynomial({0.0011185, 8.3654, 0.24396}, u * u) / polynomial({1, 0.2762, 0.0025786}, u * u);
  };
  const auto adiabatic = [](double u) {
    return polynomial({-1.774115, 9.966443}, u) / polynomial({1, 0.089497, 0.000523812}, u);
  };
  // The adiabatic numerator is negative below about 0.18 m/s, hence the floor of 0. After
  // multiplication, limited() raises such a result to 5 percent.
  return {std::max(volumetric(tip_speed) / volumetric(reference), 0.0),
          std::max(adiabatic(tip_speed) / adiabatic(reference), 0.0)};
}

EfficiencyPair tip_speed_factors(const EfficiencyQuestion& question, double reference_speed) {
  // Tip speed in m/s for each rpm: a diameter of 200 at 3000 rpm gives about 31.4 m/s.
  const double per_rpm = 0.1047198 * question.rotor_diameter / 1000 * 0.5;
  const double tip_speed = question.male_speed * per_rpm;
  switch (question.model_number) {
    case model_size::d100:
    case model_size::d120:
      // The small models have fixed reference tip speeds and ignore the record's; the others
      // convert the record's rpm with their own rotor diameter.
      return SpeedCorrSmall(36.2, tip_speed);
    case model_size::d151:
      return SpeedCorrSmall(55, tip_speed);
    default:
      return SpeedCorrGeneral(question.discharge_pressure, question.pressure_ratio, tip_speed,
                              reference_speed * per_rpm);
  }
}

double limited(double efficiency, const std::string& name) {
  constexpr double lowest = 0.05, highest = 1;
  // Values of exactly 1 or 0.05 pass without a box.
  if (efficiency > highest) show_message(title, name + " efficiency extrapolation reset to maximum (100%)");
  if (efficiency < lowest) show_message(title, name + " efficiency extrapolation reset to minimum (5%)");
  return std::clamp(efficiency, lowest, highest);
}

}  // namespace

Status screw_efficiencies(const EfficiencyQuestion& question, ScrewEfficiencies& efficiencies) {
  const auto record_of = [&](DataRefrigerant data) {
    return ReadEffData(data, question.model_number, question.kind, question.male_speed);
  };
  // When there is no record, ReadEffData has already shown a box, and `efficiencies` is left
  // untouched.
  const EfficiencyDataRecord* r717 = record_of(DataRefrigerant::r717);
  if (!r717) return rating_status::no_efficiency_data;
  const EfficiencyDataRecord* r22 = record_of(DataRefrigerant::r22);  // a compressor has both or none

  const auto read = [&](const EfficiencyDataRecord& record) {
    const double size_factor =
        question.model_number == model_size::d151 ? 0.975 : 1;  // it borrows the next size's data
    // Turns percent into fractions. A tabulated adiabatic 80 becomes 0.8, or 0.78 for d151; the
    // volumetric value has no such reduction.
    return InterpEffGrid(record, question.discharge_pressure, question.pressure_ratio) *
           EfficiencyPair{0.01, 0.01 * size_factor};
  };
  // The reference speed has to come from the table that the data rest on: convert() answers R717
  // and R744 from the R717 values alone. All others, including the mean for R50, take the speed of
  // the R22 record.
  const bool as_ammonia = question.refrigerant == refrigerant::r717 || question.refrigerant == refrigerant::r744;
  efficiencies.data = convert(question, read(*r717), read(*r22));
  efficiencies.tip_speed = tip_speed_factors(question, (as_ammonia ? r717 : r22)->reference_speed);
  const EfficiencyPair product = efficiencies.data * efficiencies.tip_speed;
  efficiencies.at_speed = {limited(product.volumetric, "Volumetric"), limited(product.adiabatic, "Adiabatic")};
  return 0;
}

}  // namespace kesto
