/*
 * Checks the DWU family against one table row per refrigerant. `check_dwu_limits` first refuses
 * unknown models and refrigerants, then draws the rectangle and runs the tests one after another
 * without stopping at a broken limit, so a point can collect several messages. The pressure ratio
 * is worked out here from saturation pressures; the other tests come from `LimitCheck`.
 */
#include <algorithm>
#include <string_view>

#include "piston/limits/limit_check.h"
#include "piston/rating/machines.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {
namespace {

using refrig::Side;

/// The DWU family on one refrigerant.
struct DwuRow {
  // The code after `limit_medium`: R417A, for example, is held to the R404 row with 140 °C
  // discharge gas and 500 to 1800 rpm.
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
  const OperatingPoint& point = check.point;
  const auto suction = refrig::pressure_at(Side::dew, point.medium, point.te);
  const auto discharge = refrig::pressure_at(Side::bubble, point.medium, point.tc);
  // Without both pressures, or with a suction pressure that isn't positive, there is no ratio to
  // judge, and the test ends without a message.
  if (!suction || !discharge || !(*suction > 0)) return;
  const Real ratio = *discharge / *suction;
  // Stored before the comparison, so the findings carry the ratio of a permitted point too.
  check.found.pressure_ratio = ratio;
  if (ratio >= minimum && ratio <= maximum) return;
  const bool above = ratio > maximum;
  const Real allowed = above ? maximum : minimum;
  // Each temperature answers for one side while the other stays put. With 1 bar suction, 24 bar
  // discharge and a maximum of 22, te is taken at 24 / 22 = 1.09 bar and tc at 22 bar.
  const auto te = refrig::temperature_at(Side::dew, point.medium, *discharge / allowed);
  const auto tc = refrig::temperature_at(Side::bubble, point.medium, *suction * allowed);
  if (!te || !tc) return;
  check.report(above ? Limit::ratio_above : Limit::ratio_below, {*te, *tc});
}

}  // namespace

LimitFindings check_dwu_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  found.head_cooling = head_need::air;
  found.oil_cooling = oil_need::none;
  found.region = 1;
  const std::string_view model = point.model_number;
  // The model number is compared as it stands, so a padded "3 " would be refused.
  if (point.family_code != "DWU" || (model != "3" && model != "4" && model != "5")) {
    return check.refuse(Limit::unknown_compressor);
  }
  const auto row = std::ranges::find(dwu_rows, limit_medium(point.medium), &DwuRow::medium);
  if (row == std::end(dwu_rows)) return check.refuse(Limit::unknown_refrigerant);

  records::draw_limits(check.envelope, row->limits, "");
  check.test_saturation(row->limits);
  for (const Line& line : row->upper) {
    constexpr Real warm = 25;  // °C evaporating
    if (line && point.te > warm && point.tc > line.tc_at(point.te)) check.report(Limit::extra_cooling);
  }
  // The result isn't needed, as the tests that follow run either way. R22 has an empty line here.
  check.test_above(row->lower);
  // Before the highest speed at all, which counts where both are broken.
  if (row->medium == medium::r22 && point.te < -20) check.test_conditional_speed(1450);
  test_pressure_ratio(check, row->ratio_min, row->ratio_max);
  check.test_gas(row->discharge_max);
  check.test_speed(row->speed_min, row->speed_max);
  return found;
}

}  // namespace piston
