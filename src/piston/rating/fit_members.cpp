/*
 * Holds the curve tables and evaluates them for a curve set, condensing class and refrigerant.
 * `evaluate_curve` tries three sources in turn: the fits by pressure ratio, the carbon dioxide
 * curve, then the table of lift polynomials. DWU has its own table and surface, without a speed.
 * Results are raw: the bounds from 0.1 to 1 are applied by the finders that call these functions.
 * The tables are constant and no state is kept between calls.
 */
#include "piston/rating/fit_members.h"

#include <algorithm>
#include <cmath>

#include "base/arithmetic.h"
#include "piston/rating/machines.h"
#include "piston_curves.h"
#include "refrig/properties/saturation.h"

namespace piston {
namespace {

using Curve = const float (&)[24];  // b0 to b15 isentropic, a0 to a7 volumetric

// One polynomial with the key by which it is found. `curve` is a reference to the coefficient
// table, not a copy, and its type admits only tables of 24 values. Both flags default to false, so
// a row names them just where they apply.
struct CurveRow {
  CurveSet set;
  Condensing condensing;
  Int medium;
  Curve curve;
  bool from_10_degrees = false;  // the curve ends at a condensing temperature of 10 °C
  bool by_speed = false;         // the volumetric efficiency falls with the speed too
};

constexpr auto warm = Condensing::warm, cold = Condensing::cold;

// clang-format off
// set                     condensing refrigerant   curve                             from 10 °C, by speed
constexpr CurveRow rows[] = {
    {CurveSet::vln_1,           warm, medium::r717, curves::vln_1_r717_warm,          true},
    {CurveSet::vln_1,           cold, medium::r22,  curves::vln_1_r22_cold},
    {CurveSet::vln_1,           cold, medium::r502, curves::vln_1_r502_cold},
    {CurveSet::vln_1,           cold, medium::r717, curves::vln_1_r717_cold},
    {CurveSet::vln_2,           warm, medium::r22,  curves::vln_2_r22_warm,           true},
    {CurveSet::vln_2,           warm, medium::r502, curves::vln_2_r502_warm},
    {CurveSet::vln_2,           warm, medium::r717, curves::vln_2_r717_warm},
    {CurveSet::vln_2,           cold, medium::r22,  curves::vln_2_r22_cold},
    {CurveSet::vln_2,           cold, medium::r502, curves::vln_2_r502_cold},
    {CurveSet::vln_2,           cold, medium::r717, curves::vln_2_r717_cold},
    {CurveSet::krd_s,           warm, medium::r12,  curves::krd_s_r12_warm,           true},
    {CurveSet::krd_s,           warm, medium::r22,  curves::krd_s_r22_warm,           true,  true},
    {CurveSet::krd_s,           warm, medium::r114, curves::krd_s_r114_warm},
    {CurveSet::krd_s,           warm, medium::r502, curves::krd_s_r502_warm,          true},
    {CurveSet::krd_s,           warm, medium::r717, curves::krd_s_r717_warm,          true},
    {CurveSet::krd_s,           cold, medium::r22,  curves::krd_s_r22_cold,           false, true},
    {CurveSet::krd_s,           cold, medium::r502, curves::krd_s_r502_cold},
    {CurveSet::krd_s,           cold, medium::r717, curves::krd_s_r717_cold},
    {CurveSet::krd_l,           warm, medium::r12,  curves::krd_l_r12_warm,           true},
    {CurveSet::krd_l,           warm, medium::r22,  curves::krd_l_r22_warm,           true},
    {CurveSet::krd_l,           warm, medium::r502, curves::krd_l_r502_warm,          true},
    {CurveSet::krd_l,           warm, medium::r717, curves::krd_l_r717_warm,          true},
    {CurveSet::krd_l,           cold, medium::r22,  curves::krd_l_r22_cold},
    {CurveSet::krd_l,           cold, medium::r502, curves::krd_l_r502_cold},
    {CurveSet::krd_l,           cold, medium::r717, curves::krd_l_r717_cold},
    {CurveSet::krd_180,         warm, medium::r22,  curves::krd_180_r22_warm,         true},
    {CurveSet::krd_180,         warm, medium::r717, curves::krd_180_r717_warm,        true},
    {CurveSet::krd_180,         cold, medium::r22,  curves::krd_180_r22_cold},
    {CurveSet::krd_180,         cold, medium::r717, curves::krd_180_r717_cold},
    {CurveSet::krd_s_low_stage, warm, medium::r22,  curves::krd_s_r22_warm,           true,  true},
    {CurveSet::krd_s_low_stage, cold, medium::r22,  curves::krd_s_low_stage_r22_cold},
    {CurveSet::krd_l_low_stage, warm, medium::r22,  curves::krd_l_r22_warm,           true},
    {CurveSet::krd_l_low_stage, cold, medium::r22,  curves::krd_l_low_stage_r22_cold},
};
// clang-format on

const CurveRow* find_row(CurveSet set, Condensing condensing, Int medium) {
  // Returns the first match, so a second row with the same three keys would have no effect. Null
  // means that the table has no such curve.
  const auto row = std::ranges::find_if(rows, [&](const CurveRow& row) {
    return row.set == set && row.condensing == condensing && row.medium == medium;
  });
  return row == std::end(rows) ? nullptr : row;
}

/// c0 + c1·x + c2·x²
double quadratic(const float* c, double x) {
  return c[0] + x * (c[1] + x * c[2]);
}

/// By the lift between both temperatures, the condensing temperature and the speed.
Efficiencies evaluate(const CurveRow& row, double te, double tc, double rpm) {
  // The first 16 coefficients are isentropic and the last 8 volumetric; the offsets below depend
  // on this layout.
  const float* const b = row.curve;
  const float* const a = b + 16;
  const double lift = tc - te;
  // A cubic in the lift. Its four coefficients are quadratics in `tc`, and the first two also get
  // a linear and a square term in the speed.
  double isentropic = quadratic(b, tc) + rpm * (b[3] + rpm * b[4]) +
                      lift * (quadratic(b + 5, tc) + rpm * (b[8] + rpm * b[9]) +
                              lift * (quadratic(b + 10, tc) + lift * quadratic(b + 13, tc)));
  // This one curve lies too high where condensing is cold.
  if (b == curves::vln_2_r717_cold && tc < 15) isentropic *= 1 - 0.00012 * lift * (15 - tc);

  const double logarithm = a[0] + lift * (a[1] + a[2] * tc + lift * (quadratic(a + 3, tc) + lift * (a[6] + a[7] * tc)));
  // The polynomial gives the argument of the logarithm: 2.2255 means an efficiency of 0.8. The
  // floor of 0.001 keeps the logarithm defined; it yields about -6.9, which the caller then lifts
  // to 0.1.
  double volumetric = std::log(std::max(logarithm, 0.001));
  // No reduction up to 1500 rpm; 2000 rpm gives 0.95. At 2500 rpm, the highest speed the finders
  // admit, it is 0.9, so the floor of 0.5 is not reached through them.
  if (row.by_speed) volumetric *= std::clamp(1 - 0.0001 * (rpm - 1500), 0.5, 1.0);
  return {Real(volumetric), Real(isentropic)};
}

/// Carbon dioxide in VLN 2x, with both condensing classes in one curve.
Efficiencies evaluate_r744(double te, double tc, double rpm) {
  // This table has another layout: 13 isentropic coefficients, the last one for the speed, then 8
  // volumetric ones. The speed term vanishes at 1470 rpm. As both condensing classes get the same
  // answer, blending them between 10 and 20 °C changes nothing.
  const float* const c = curves::vln_2_r744;
  const float* const e = c + 13;
  const double lift = tc - te;
  const double isentropic =
      quadratic(c, tc) + lift * (quadratic(c + 3, tc) + lift * (quadratic(c + 6, tc) + lift * quadratic(c + 9, tc))) +
      (rpm - 1470) * c[12];
  const double logarithm = e[0] + lift * (e[1] + e[2] * tc + lift * (quadratic(e + 3, tc) + lift * (e[6] + e[7] * tc)));
  // The floor of 1 keeps the volumetric efficiency from going below zero.
  return {Real(std::log(std::max(logarithm, 1.0))), Real(isentropic)};
}

/// QH0201: VLN 1x with the classic refrigerants, by the pressure ratio. Ratios above the cap count as the cap.
struct PressureFit {
  // Above `highest_ratio` the fit is evaluated at `cap`, a slightly larger value: for R22, ratios
  // of 16.35 and 20 both count as 16.4. `c` holds the coefficients of the volumetric polynomial in
  // the ratio.
  Int medium;
  double highest_ratio, cap;
  double c[4];
};
constexpr PressureFit pressure_fits[] = {
    {medium::r22, 16.3, 16.4, {1.004, -0.0584, -0.00084, 0.000107}},
    {medium::r12, 15.7, 15.8, {0.994, -0.04685, -0.00254, 0.00017}},
    {medium::r502, 16.1, 16.2, {0.992, -0.0446, -0.00279, 0.000172}},
};

// These fits serve just the warm class of `vln_1`. The cold class uses the lift polynomials, where
// R12 has no row, so R12 in this set fails below 15 °C.
const PressureFit* find_pressure_fit(CurveSet set, Condensing condensing, Int medium) {
  if (set != CurveSet::vln_1 || condensing != Condensing::warm) return nullptr;
  const auto fit = std::ranges::find(pressure_fits, medium, &PressureFit::medium);
  return fit == std::end(pressure_fits) ? nullptr : fit;
}

Status evaluate(const PressureFit& fit, double te, double tc, Efficiencies& efficiencies) {
  // Two separate status variables, so that success at `tc` can't hide a failure at `te`.
  Status suction = 0, discharge = 0, member = 0;
  // The factor 1e-5 turns Pa into bar. It cancels in the ratio, but the isentropic fit also uses
  // `pd` by itself and depends on the unit.
  const double ps = 1e-5 * refrig::saturation_pressure(fit.medium, Real(te), suction, member);
  const double pd = 1e-5 * refrig::saturation_pressure(fit.medium, Real(tc), discharge, member);
  if (suction != 0 || discharge != 0) return fit_status::no_curve;
  double ratio = pd / ps;
  if (ratio > fit.highest_ratio) ratio = fit.cap;
  // The isentropic efficiency is a cubic in the logarithm of the limited ratio, with coefficients
  // that are quadratics in the discharge pressure. Speed has no influence in this fit.
  const double g = std::log(ratio);
  efficiencies.volumetric = Real(base::polynomial(fit.c, ratio));
  efficiencies.isentropic =
      Real((0.28 + 0.0166 * pd - 0.000312 * pd * pd) +
           g * ((0.385 + 0.0104 * pd - 0.00009 * pd * pd) + g * ((-0.139 - 0.0158 * pd + 0.000274 * pd * pd) +
                                                                 g * (0.00834 + 0.00399 * pd - 0.0000827 * pd * pd))));
  return fit_status::fitted;
}

using DwuCurve = const float (&)[18];  // A0 to A8 isentropic, B0 to B8 volumetric

// Nine isentropic coefficients followed by nine volumetric ones. Several refrigerant codes may
// share one table, as the three codes of R404A do.
struct DwuRow {
  Int medium;
  DwuCurve curve;
};
constexpr DwuRow dwu_rows[] = {
    {medium::r22, curves::dwu_r22},     {medium::r134a, curves::dwu_r134a}, {medium::r717, curves::dwu_r717},
    {medium::r404a, curves::dwu_r404a}, {medium::r404l, curves::dwu_r404a}, {medium::r404n, curves::dwu_r404a},
    {medium::r407c, curves::dwu_r407c}, {medium::r407l, curves::dwu_r407c}, {medium::r407n, curves::dwu_r407c},
    {medium::r507, curves::dwu_r507},   {medium::r507l, curves::dwu_r507},  {medium::r507n, curves::dwu_r507},
};

// Quadratic in both temperatures, with the products up to te²·tc². The coefficients follow the
// order of the terms here, not a strict order by power.
double dwu_surface(const float* c, double te, double tc) {
  return c[0] + c[1] * te + c[2] * tc + c[3] * te * te + c[4] * te * tc + c[5] * te * te * tc + c[6] * tc * tc +
         c[7] * te * tc * tc + c[8] * te * te * tc * tc;
}

}  // namespace

// Must know the same three sources as `evaluate_curve`, or `evaluate_set` would skip a blend or
// ask for a missing curve. True means that a curve exists, not that it can be evaluated at given
// temperatures.
bool has_curve(CurveSet set, Condensing condensing, Int medium) {
  return find_row(set, condensing, medium) || find_pressure_fit(set, condensing, medium) ||
         (set == CurveSet::vln_2 && medium == medium::r744);
}

Status evaluate_curve(CurveSet set, Condensing condensing, Int medium, double te, double tc, double rpm,
                      Efficiencies& efficiencies) {
  // Written as a negation so that a temperature that is not a number is refused too. Beyond this
  // point the lift is positive.
  if (!(tc > te)) return fit_status::out_of_range;
  // Comes before the table, so a row added to `rows` for a refrigerant with a pressure fit in this
  // class would not be used.
  if (const auto fit = find_pressure_fit(set, condensing, medium)) return evaluate(*fit, te, tc, efficiencies);
  if (set == CurveSet::vln_2 && medium == medium::r744) {
    efficiencies = evaluate_r744(te, tc, rpm);
    return fit_status::fitted;
  }
  const CurveRow* const row = find_row(set, condensing, medium);
  if (!row) return fit_status::no_curve;
  // Exactly 10 °C is still served. `evaluate_set` asks for warm curves from 15 °C on, or above 10
  // °C when blending, so this limit matters to other callers.
  if (row->from_10_degrees && tc < 10) return fit_status::out_of_range;
  efficiencies = evaluate(*row, te, tc, rpm);
  return fit_status::fitted;
}

// An unknown refrigerant is the one failure here, and it leaves `efficiencies` unchanged.
Status evaluate_dwu_curve(Int medium, double te, double tc, Efficiencies& efficiencies) {
  const auto row = std::ranges::find(dwu_rows, medium, &DwuRow::medium);
  if (row == std::end(dwu_rows)) return fit_status::not_served;
  efficiencies.isentropic = Real(dwu_surface(row->curve, te, tc));
  efficiencies.volumetric = Real(dwu_surface(row->curve + 9, te, tc));
  return fit_status::fitted;
}

}  // namespace piston
