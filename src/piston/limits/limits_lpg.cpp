/*
 * Checks a hydrocarbon operating point by its pressures rather than its temperatures. The family
 * picks a row, judge_pressures returns the first limit broken in bar, and report_pressures turns
 * it into a finding and a message, in bar or in temperatures as the shared pressure_mode switch
 * says. A broken limit does not end the check: gas, region, cooling and speed are still worked
 * out, unless the limit could not be converted.
 */
#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include "piston/limits/limit_check.h"
#include "piston/rating/machines.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {
namespace {

namespace medium = records::medium;
namespace message = records::message;
using records::Message;
using records::stage_messages;
using refrig::Side;

/// Envelope of a family on hydrocarbons by pressures in bar; the lines are ln pd = slope·ln ps + intercept.
struct LpgRow {
  std::string_view family;
  Real suction_min, suction_max, discharge_min, discharge_max;
  Line lower, upper;
  // The two-stage rows hold 99, far above their suction maximum of 2.3, so a point within their
  // limits stays in region 1 and their conditional speed of 0 is not used.
  Real second_region;  // suction pressure from which on the speed is limited
  Int oil_cooling;
  Real speed_min, speed_max, conditional_speed;  // rpm; 0 = none
};
// Intercepts are natural logarithms of bar. ln 12 = 2.484907 with slope 1 means pd = 12 · ps; the
// lower line is pd = 2 · ps^0.778, which gives 2 bar at 1 bar and 12 bar at 10 bar.
constexpr Line ratio_12 = {1.0, 2.484907}, single_stage_lower = {0.778151, 0.693147};
// ln 9 = 2.197225 with slope 0 is a constant 9 bar. The upper line falls from 18 bar at a suction
// of 1.8 bar to 9 bar at 2.3 bar, the corners of the two-stage rows.
constexpr Line nine_bar = {0, 2.197225}, two_stage_upper = {-2.82776, 4.552491};

// clang-format off
// family  suction     discharge  lower line          upper line       region 2  oil  speed min, max, conditional
constexpr LpgRow lpg_rows[] = {
    {"VLN",  0.5f, 10,   2, 23, single_stage_lower, ratio_12,        5,  1, 900, 1800, 1500},
    {"TVLN", 0.5f, 2.3f, 9, 18, nine_bar,           two_stage_upper, 99, 1, 900, 1800, 0},
    {"KRD",  0.5f, 10,   2, 23, single_stage_lower, ratio_12,        5,  1, 700, 1200, 1000},
    {"TKRD", 0.5f, 2.3f, 9, 18, nine_bar,           two_stage_upper, 99, 3, 700, 1200, 0},
};
// clang-format on

/// The first limit that the pressures break, in bar.
struct PressureFinding {
  Limit limit = Limit::none;
  // A plain minimum or maximum fills one of the two and leaves the other 0; a broken line fills
  // both. The reporting code tells them apart by testing for > 0.
  Real suction = 0, discharge = 0;
};

PressureFinding judge_pressures(const LpgRow& row, double ps, double pd) {
  if (ps < row.suction_min) return {Limit::te_below, row.suction_min};
  if (ps > row.suction_max) return {Limit::te_above, row.suction_max};
  if (pd < row.discharge_min) return {Limit::tc_below, 0, row.discharge_min};
  if (pd > row.discharge_max) return {Limit::tc_above, 0, row.discharge_max};
  for (const bool upper : {false, true}) {
    const Line& line = upper ? row.upper : row.lower;
    // The logarithm needs ps > 0, which the caller has made sure of. TVLN at 2 and 15 bar: the
    // upper line allows 13.36 bar, so the point is outside, and solving the line for 15 bar gives
    // a suction of 1.92 bar.
    const double at_suction = std::exp(line.slope * std::log(ps) + line.intercept);
    if (upper ? pd <= at_suction : pd >= at_suction) continue;
    // A flat line cannot be solved for suction, as that would divide by zero; the point's own
    // suction pressure is returned instead.
    const double at_discharge = line.slope == 0 ? ps : std::exp((std::log(pd) - line.intercept) / line.slope);
    return {Limit::outside_line, Real(at_discharge), Real(at_suction)};
  }
  return {};
}

/// Raises the pressure limit as pressure or as temperature, whichever way the plant is defined.
void report_pressures(LimitCheck& check, const PressureFinding& finding) {
  struct Warnings {
    Limit limit;
    Message temperature, pressure;
  };
  constexpr Warnings warnings[] = {
      {Limit::te_above, message::stage::te_too_high, message::stage::pe_too_high},
      {Limit::te_below, message::stage::te_too_low, message::stage::pe_too_low},
      {Limit::tc_above, message::stage::tc_too_high, message::stage::pc_too_high},
      {Limit::tc_below, message::stage::tc_too_low, message::stage::pc_too_low},
      {Limit::outside_line, message::stage::outside_temperature_line, message::stage::outside_pressure_line}};
  const auto row = std::ranges::find(warnings, finding.limit, &Warnings::limit);
  // Limit::none has no row here, so a point within its limits leaves the findings untouched.
  if (row == std::end(warnings)) return;
  LimitFindings& found = check.found;
  found.limit = finding.limit;
  const bool as_pressures = records::unit_results.switches.pressure_mode;
  std::optional<Real> suction = finding.suction, discharge = finding.discharge;
  if (!as_pressures) {
    // Only values that were set are converted. The 0 of the other one stays as it is and is not
    // reported.
    if (finding.suction > 0) suction = refrig::temperature_at(Side::dew, check.point.medium, 1e5f * finding.suction);
    if (finding.discharge > 0)
      discharge = refrig::temperature_at(Side::bubble, check.point.medium, 1e5f * finding.discharge);
  }
  // Limit::no_limits is the sign by which check_lpg_limits knows that it has to stop.
  if (!suction || !discharge) {
    found.limit = Limit::no_limits;
    stage_messages.raise(message::stage::limits_failed);
    return;
  }
  if (!as_pressures) {
    constexpr Real margin = 0.04f;  // K
    *suction -= margin;
    *discharge -= margin;
  }
  const Message warning = as_pressures ? row->pressure : row->temperature;
  found.limit_value = finding.suction > 0 ? *suction : *discharge;
  if (finding.limit != Limit::outside_line) {
    stage_messages.raise(warning, found.limit_value);
    return;
  }
  found.limit_tc = *discharge;
  if (!as_pressures) stage_messages.raise(message::stage::te_too_low, found.limit_value);
  stage_messages.raise(warning, {found.limit_value, found.limit_tc});
}

}  // namespace

LimitFindings check_lpg_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  const Int medium = point.medium;
  if (!medium::uses_slot(medium) || (medium >= medium::reference_mixture && medium != medium::r1270)) {
    return check.refuse(Limit::unknown_refrigerant);
  }
  const auto row = std::ranges::find(lpg_rows, point.family_code.view(), &LpgRow::family);
  const auto machine = find_machine(point.model_number, point.length_letter);
  // The machine has to be tested before its series is read, since the lookup may come back empty.
  if (row == std::end(lpg_rows) || !machine || machine->series == series::large_krd)
    return check.refuse(Limit::unknown_compressor);

  const double ps = 1e-5 * point.suction_pressure, pd = 1e-5 * point.discharge_pressure;
  // Written as a negation so that NaN is refused too. The ratio and the logarithms below rely on
  // both pressures being positive.
  if (!(ps > 0 && pd > 0)) return check.refuse(Limit::no_limits);
  found.pressure_ratio = Real(pd / ps);
  report_pressures(check, judge_pressures(*row, ps, pd));
  if (found.limit == Limit::no_limits) return found;
  check.test_gas(120);
  // Exactly 5 bar is still region 1. VLN at 6 bar is region 2 and is checked against 1500 rpm
  // besides the usual 900 to 1800.
  found.region = ps > row->second_region ? 2 : 1;
  found.head_cooling = head_need::air;
  found.oil_cooling = row->oil_cooling;
  check.test_speed(row->speed_min, row->speed_max);
  if (found.region == 2) check.test_conditional_speed(row->conditional_speed);
  return found;
}

}  // namespace piston
