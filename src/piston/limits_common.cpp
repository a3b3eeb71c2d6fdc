/*
 * Builds an operating point from the records of a rated stage and judges it against the limits of
 * its compressor. check_limits picks one check by type code, refrigerant and number of stages. The
 * DWU check and the hydrocarbon check are here, each led by a table: the first has a row per
 * refrigerant and works with saturation temperatures, the second has a row per family and works
 * with pressures in bar. Both gather their results in the findings of a LimitCheck, where a later
 * test can replace the status of an earlier one, so the order of the tests matters.
 */
#include "piston/limits_common.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "models/model_code.h"
#include "piston/limit_check.h"
#include "piston/limits_bitz.h"
#include "piston/limits_heat_pump.h"
#include "piston/limits_single_stage.h"
#include "piston/limits_two_stage.h"
#include "piston/machines.h"
#include "piston/saturation_sides.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"

namespace piston {
namespace {

/// The DWU family on one refrigerant.
struct DwuRow {
  Int medium;
  TemperatureLimits limits;
  Line upper[2];  // extra cooling above, from 25 °C evaporating on
  Line lower;
  Real ratio_min, ratio_max;
  Real discharge_max;
  Real speed_min, speed_max;  // rpm
};

// clang-format off
// refrigerant    TE min  max TC min max upper lines              lower line  ratio      discharge speed
constexpr DwuRow dwu_rows[] = {
    {medium::r22,   {-37.5f, 10, 20, 48}, {},                            {},          2,    22,    120, 800, 1750},
    {medium::r134a, {-30,    25, 10, 70}, {{}, {1.25, 82.5}},            {1.15, 10},  1.4f, 22,    130, 700, 1800},
    {medium::r717,  {-30,    15, 10, 55}, {{1.6, 71}, {1.07, 49.3}},     {0.8, 10},   1.2f, 8,     120, 700, 1800},
    {medium::r404n, {-45,    10, 10, 53}, {{0.31, 63.85}, {1.72, 87.4}}, {0.8, 10},   1.2f, 21.8f, 140, 500, 1800},
    {medium::r407n, {-45,    10, 10, 53}, {{0.31, 63.85}, {1.72, 87.4}}, {0.8, 10},   1.2f, 21.8f, 140, 500, 1800},
    {medium::r507n, {-45,    10, 10, 53}, {{0.31, 63.85}, {1.72, 87.4}}, {0.8, 10},   1.2f, 21.8f, 140, 500, 1800},
};
// clang-format on

/// Tells by which saturation temperatures the ratio breaks its limit.
void test_pressure_ratio(LimitCheck& check, Real minimum, Real maximum) {
  // The broken limit is told as two temperatures, each found by holding the other pressure. With 1
  // bar suction, 25 bar discharge and a maximum of 22, they are the dew temperature at 25 / 22 =
  // 1.14 bar and the bubble temperature at 1 · 22 = 22 bar.
  const OperatingPoint& point = check.point;
  const auto suction = pressure_at(Side::dew, point.medium, point.te);
  const auto discharge = pressure_at(Side::bubble, point.medium, point.tc);
  // Without a positive suction pressure there is no ratio to judge, and the findings stay as they
  // are.
  if (!suction || !discharge || !(*suction > 0)) return;
  const Real ratio = *discharge / *suction;
  // Kept for a ratio within the limits too.
  check.found.pressure_ratio = ratio;
  if (ratio >= minimum && ratio <= maximum) return;
  const bool above = ratio > maximum;
  const Real allowed = above ? maximum : minimum;
  const auto te = temperature_at(Side::dew, point.medium, *discharge / allowed);
  const auto tc = temperature_at(Side::bubble, point.medium, *suction * allowed);
  if (!te || !tc) return;
  check.found.limit_status = above ? limit::ratio_above : limit::ratio_below;
  check.found.limit_value_1 = *te;
  check.found.limit_value_2 = *tc;
  raise(MessageKind::warning, above ? 30 : 38, {*te, *tc});
}

/// Envelope of a family on hydrocarbons by pressures in bar; the lines are ln pd = slope·ln ps + intercept.
struct LpgRow {
  std::string_view family;
  Real suction_min, suction_max, discharge_min, discharge_max;
  Line lower, upper;
  // The 99 bar of the two-stage rows lie far above their suction maximum of 2.3 bar, so inside the
  // envelope they stay in region 1.
  Real second_region;  // suction pressure from which on the speed is limited
  Int oil_cooling;
  Real speed_min, speed_max, conditional_speed;  // rpm; 0 = none
};
// The intercepts are ln 12 and ln 2. The first line is pd = 12·ps; the second rises from 2 bar at
// 1 bar suction to 12 bar at 10 bar suction.
constexpr Line ratio_12 = {1.0, 2.484907}, single_stage_lower = {0.778151, 0.693147};
// The slope of 0 makes the first line a constant 9 bar. The second falls from 18 bar at 1.8 bar
// suction to 9 bar at 2.3 bar suction.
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
  // A pressure of 0 means that this side has no limit to report.
  Int status = limit::none;
  Real suction = 0, discharge = 0;
};

PressureFinding judge_pressures(const LpgRow& row, double ps, double pd) {
  if (ps < row.suction_min) return {limit::te_below, row.suction_min};
  if (ps > row.suction_max) return {limit::te_above, row.suction_max};
  if (pd < row.discharge_min) return {limit::tc_below, 0, row.discharge_min};
  if (pd > row.discharge_max) return {limit::tc_above, 0, row.discharge_max};
  for (const bool upper : {false, true}) {
    const Line& line = upper ? row.upper : row.lower;
    const double at_suction = std::exp(line.slope * std::log(ps) + line.intercept);
    if (upper ? pd <= at_suction : pd >= at_suction) continue;
    // A level line has no suction pressure that belongs to pd, and its slope would divide by zero,
    // so the point's own suction pressure stands in.
    const double at_discharge = line.slope == 0 ? ps : std::exp((std::log(pd) - line.intercept) / line.slope);
    return {limit::outside_line, Real(at_discharge), Real(at_suction)};
  }
  return {};
}

/// Raises the pressure limit as pressure or as temperature, whichever way the plant is defined.
void report_pressures(LimitCheck& check, const PressureFinding& finding) {
  struct Warnings {
    Int status, temperature, pressure;
  };
  constexpr Warnings warnings[] = {{limit::te_above, 20, 60},
                                   {limit::te_below, 21, 61},
                                   {limit::tc_above, 25, 62},
                                   {limit::tc_below, 26, 63},
                                   {limit::outside_line, 31, 64}};
  // A point inside the envelope has the status none, which is not in the table, so nothing is
  // raised or changed.
  const auto row = std::ranges::find(warnings, finding.status, &Warnings::status);
  if (row == std::end(warnings)) return;
  LimitFindings& found = check.found;
  found.limit_status = finding.status;
  const bool as_pressures = records::unit_results.switches.pressure_mode;
  // Both start as pressures in bar. Only a side with a limit is converted, so the 0 of the other
  // side can't make the conversion fail.
  std::optional<Real> suction = finding.suction, discharge = finding.discharge;
  if (!as_pressures) {
    if (finding.suction > 0) suction = temperature_at(Side::dew, check.point.medium, 1e5f * finding.suction);
    if (finding.discharge > 0) discharge = temperature_at(Side::bubble, check.point.medium, 1e5f * finding.discharge);
  }
  if (!suction || !discharge) {
    // Replaces the status of the broken limit; the hydrocarbon check stops when it sees this one.
    found.limit_status = limit::unknown_refrigerant;
    raise(MessageKind::note, 93);
    return;
  }
  const Int warning = as_pressures ? row->pressure : row->temperature;
  // The test looks at the pressure in bar because a converted temperature may well be 0 °C or
  // less.
  found.limit_value_1 = finding.suction > 0 ? *suction : *discharge;
  if (finding.status != limit::outside_line) {
    raise(MessageKind::warning, warning, {found.limit_value_1});
    return;
  }
  found.limit_value_2 = *discharge;
  raise(MessageKind::warning, warning, {found.limit_value_1, found.limit_value_2});
}

}  // namespace

OperatingPoint operating_point(const records::CompressorDefinition& compressor, const records::StageRecord& stage,
                               const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor,
                               bool low_stage) {
  OperatingPoint point;
  point.family_code = compressor.family_code;
  point.model_number = compressor.model_number;
  point.length_letter = compressor.length_letter;
  point.drive_letter = compressor.drive_letter;
  point.model_code = models::stored_model_code(compressor);
  point.type_code = stage.compressor_type_code;
  point.medium = records::refrigerant_selection.code;
  point.low_stage = low_stage;
  // The line losses move both temperatures outwards, to what the compressor itself sees: -10 °C
  // with a loss of 1 K becomes -11 °C, and 40 °C with 0.5 K becomes 40.5 °C.
  point.te = stage.evaporating_temperature - stage.suction_line_loss;
  point.tc = stage.condensing_temperature + stage.discharge_line_loss;
  point.condensing_temperature = stage.condensing_temperature;
  point.suction_pressure = cycle.suction_pressure;
  point.discharge_pressure = cycle.discharge_pressure;
  point.suction_temperature = cycle.suction_temperature;
  point.suction_superheat = stage.suction_superheat;
  point.discharge_temperature = cycle.discharge_temperature;
  point.discharge_temperature_min_load = cycle.discharge_temperature_min_load;
  point.load = stage.load;
  point.speed = stage.shaft_speed;
  // The stage holds the power of all its compressors; a count below 1 is taken as one, which also
  // avoids a division by zero.
  point.shaft_power = stage.shaft_power / std::max(stage.number_of_compressors, 1.0f);
  point.transmission = motor.drive_letter;
  point.mains_frequency = motor.line_frequency;
  return point;
}

// The type code decides before the refrigerant does, so a heat pump on a hydrocarbon mixture still
// gets the heat pump check. The last three returns are reached only by types that none of the
// earlier tests has taken.
LimitFindings check_limits(const OperatingPoint& point) {
  const Int type = point.type_code, medium = point.medium;
  const bool two_stage = point.model_code[1] == '2';
  if (type < 1) return check_dwu_limits(point);
  if (type == 13 || type == 14) return check_heat_pump_limits(point);
  if (type == 31) return check_bitz_limits(point);
  if (medium >= 30 && medium <= 49 && medium != medium::r290l && medium != 33) return check_lpg_limits(point);
  if (!two_stage) return check_single_stage_limits(point);
  if (medium == medium::r12 || medium == medium::r502) return check_older_two_stage_limits(point);
  return check_two_stage_limits(point);
}

// Limit status, speed status, pressure ratio and designation are not copied, so a caller that
// needs them must read the findings. The fields below are overwritten even where the findings hold
// only defaults.
void store_findings(const LimitFindings& findings, records::StageRecord& stage) {
  stage.cover_cooling_mode = findings.head_cooling;
  stage.recip_oil_cooling_mode = findings.oil_cooling;
  stage.limit_value_1 = findings.limit_value_1;
  stage.limit_value_2 = findings.limit_value_2;
  stage.speed_limit_value = findings.speed_limit_value;
  stage.envelope_region = findings.region;
  stage.belt_number = findings.belt_number;
}

LimitFindings QH0864(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  found.head_cooling = found.oil_cooling = found.region = 1;
  const std::string_view model = point.model_number;
  if (point.family_code != "DWU" || (model != "3" && model != "4" && model != "5")) {
    return check.refuse(limit::unknown_compressor, 68);
  }
  // The row is looked up by the medium that limit_medium gives, while the refusal names the medium
  // of the point.
  const auto row = std::ranges::find(dwu_rows, limit_medium(point.medium), &DwuRow::medium);
  if (row == std::end(dwu_rows)) return check.refuse(limit::not_offered, 37, Real(point.medium));

  check.draw_limits(row->limits, "");
  check.test_saturation(row->limits);
  for (const Line& line : row->upper) {
    if (!line || point.te <= 25 || point.tc <= line.tc_at(point.te)) continue;
    found.limit_status = limit::extra_cooling;
    raise_if(true, MessageKind::note, 44);
  }
  check.test_above(row->lower);
  test_pressure_ratio(check, row->ratio_min, row->ratio_max);
  check.test_gas(row->discharge_max);
  check.test_speed(row->speed_min, row->speed_max);
  // Asks for the medium of the row, so a refrigerant that is judged by the R22 row is held to this
  // speed too. At exactly -20 °C only the range of the row applies.
  if (row->medium == medium::r22 && point.te < -20) check.test_conditional_speed(1450);
  return found;
}

LimitFindings QH0479(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  const Int medium = point.medium;
  if (medium < 30 || (medium > 59 && medium != medium::r1270)) {
    return check.refuse(limit::not_offered, 37, Real(medium));
  }
  const auto row = std::ranges::find(lpg_rows, point.family_code.view(), &LpgRow::family);
  const auto machine = find_machine(point.model_number, point.length_letter);
  // Series 3, the large KRD machines, is refused although its family name has a row.
  if (row == std::end(lpg_rows) || !machine || machine->series == 3) return check.refuse(limit::unknown_compressor, 68);

  const double ps = 1e-5 * point.suction_pressure, pd = 1e-5 * point.discharge_pressure;
  // Both pressures must be positive for the ratio and the logarithms that follow.
  if (!(ps > 0 && pd > 0)) return check.refuse(limit::unknown_refrigerant, 37, Real(medium));
  found.pressure_ratio = Real(pd / ps);
  report_pressures(check, judge_pressures(*row, ps, pd));
  if (found.limit_status == limit::unknown_refrigerant) return found;
  check.test_gas(120);
  // Exactly at the boundary it is still region 1. A VLN at 5.5 bar suction is in region 2 and is
  // also tested against 1500 rpm, below its general maximum of 1800 rpm.
  found.region = ps > row->second_region ? 2 : 1;
  found.head_cooling = 1;
  found.oil_cooling = row->oil_cooling;
  check.test_speed(row->speed_min, row->speed_max);
  if (found.region == 2) check.test_conditional_speed(row->conditional_speed);
  return found;
}

}  // namespace piston
