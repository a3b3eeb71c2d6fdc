/*
 * Picks the limit check that belongs to a compressor's type code, and holds the check of the NR1
 * 128 itself. Some large KRA on certain refrigerants are sent elsewhere before the type code is
 * looked at, and a type without a check raises a message instead. The NR1 128 check first settles
 * model, refrigerant and use as a low stage, and stops if one of them is wrong. Only then does it
 * read the limits at the point's evaporating temperature, tighten them for drive and economizer,
 * and test them with speed, pressure difference and power.
 */
#include "screw/limits/limits_common.h"

#include <algorithm>
#include <cmath>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "screw/limits/limit_boundary.h"
#include "screw/limits/limits_by_family.h"

namespace screw {
namespace {

namespace type = models::type;
namespace drive = records::drive;
namespace message = records::message;
using records::stage_messages;
namespace medium = records::medium;

/// The largest KRA may run on these refrigerants, but only within the limits of type 9.
bool is_special_kra(const OperatingPoint& point) {
  constexpr Int media[] = {medium::r23,    medium::r290l, medium::r600l, medium::r600al,
                           medium::r1270l, medium::r407l, medium::r407n};
  // The 536 counts with any rotor length, the 436 with any but H.
  const bool large = point.model_number == "536" || (point.model_number == "436" && point.length_letter != "H");
  return large && std::ranges::count(media, medium::filed_refrigerant(point.medium), medium::filed_refrigerant) > 0;
}

// --- NR1 128 ------------------------------------------------------------------------------------------------------

/// Limits of one refrigerant and volume ratio.
struct Type5Sheet {
  Int medium;
  bool large_ratio;
  // The evaporating range is fixed, while the condensing limits below depend on the evaporating
  // temperature.
  Real te_min, te_max;
  Boundary lower, injected_lower;  // the second one with injected liquid in a single-stage unit
  Boundary upper, injected_upper;
};

constexpr Boundary upper_717 = {53, {{-33, {2, 120}}}}, injected_717 = {40};
// Later pieces override earlier ones, so they go from warm to cold: at -47 °C the first two both
// apply and the second counts. Pieces of a lower limit go the other way.
constexpr Boundary upper_22 = {55, {{-38, {2, 130}}, {-45, {1, 85}}, {-50, {2, 120}}}};
// Needs no piece below -50 °C, where the sheet of the large ratio ends.
constexpr Boundary upper_22_large = {55, {{-38, {2, 130}}, {-45, {1, 85}}}};
// clang-format off
constexpr Type5Sheet type_5_sheets[] = {
    {medium::r717, false, -60, 25,
     {15, {{0, {1, 20}}, {10, {1.33333, 16.666668}}}}, {15, {{-11.9f, {1.2777778, 30.222221}}}}, upper_717, injected_717},
    {medium::r717, true, -50, 17,
     {20, {{-10, {1.25, 32.5}}}}, {20, {{-18, {1.375, 44.75}}}}, upper_717, injected_717},
    {medium::r22, false, -52.5f, 25,
     {15, {{0, {1, 20}}, {10, {1.33333, 16.66667}}}}, {15, {{-14, {1.25, 32.5}}}}, upper_22, upper_22},
    {medium::r22, true, -50, 19,
     {15, {{-10, {1.25, 32.5}}}}, {15, {{-20, {1.3461539, 46.923077}}}}, upper_22_large, upper_22_large},
};
// clang-format on

/// Both refrigerants as a low stage.
constexpr Boundary booster_lower = {-20, {{-30, {2, 40}}, {0, {1, 20}}}};

// The result holds only for the evaporating temperature of this point.
records::TemperatureLimits type_5_limits(const OperatingPoint& point, bool injected, bool large_ratio, bool booster) {
  const Real te = point.te;
  // The upper limit rises with the evaporating temperature, from 0 °C at -60 to 10 °C at -55, and
  // stays at 15 °C from -52.5 on.
  if (booster) return {-60, -5, booster_lower.lower_at(te), std::min(2 * te + 120, 15.0f)};
  // Dereferenced without a test for the end, so the refrigerant must be R717 or R22, as the caller
  // makes sure. The four sheets cover both with either ratio.
  const auto& sheet = *std::ranges::find_if(type_5_sheets, [&](const Type5Sheet& row) {
    return row.medium == point.medium && row.large_ratio == large_ratio;
  });
  return {sheet.te_min, sheet.te_max, (injected ? sheet.injected_lower : sheet.lower).lower_at(te),
          (injected ? sheet.injected_upper : sheet.upper).upper_at(te)};
}

}  // namespace

LimitFindings check_limits(const OperatingPoint& point) {
  // Cleared on each call, so that the message of an earlier compressor doesn't linger.
  stage_messages.clear(message::stage::limits_not_checked);
  const Int type = point.type_code;
  // Has to come before the switch, which would choose by type code alone. The three types named
  // here are left out, whatever their model number.
  if (type != type::nr1_128 && type != type::nr1_110 && type != type::krb_090 && is_special_kra(point))
    return check_large_kra_limits(point);
  switch (type) {
    case type::nr1_128:
      return check_nr1_128_limits(point);
    case type::kra_236:
      return check_kra_limits(point);
    case type::nr1_110:
      // One type code covers two sizes with different limits, so the model number decides.
      return point.model_number == "110" ? check_type_10_to_12_limits(point) : check_nr1_163_limits(point);
    case type::krb_090:
      return check_krb_limits(point);
    case type::kra_347:
      return check_large_kra_limits(point);
    case type::nr2_128:
    case type::nr2_163:
    case type::nrv_110:
      return check_type_10_to_12_limits(point);
    case type::nrv_202:
    case type::nr3_128:
    case type::nr3_163:
    case type::nrv_330:
    case type::nrv_128:
    case type::nrv_163:
    case type::nr4_128:
    case type::nr4_163:
      return check_standard_limits(point);
    case type::lk_13:
    case type::nrv_81:
    case type::lk_93:
    case type::lm_19:
      return check_brenna_limits(point);
    case type::klr_24:
    case type::nr1_283:
    case type::klm_100:
      return check_kesto_limits(point);
    case type::nrv_355:
    case type::nrv_120:
    case type::nrv_151:
    case type::nrv_193:
    case type::nrv_233:
    case type::nrv_283:
    case type::nr1_355:
      return check_kesto_nrv_limits(point);
    case type::nrv_109:
    case type::nrv_133:
    case type::nrv_159:
      return check_outline_limits(point);
  }
  // Reached only by types without a case. The findings returned are the default ones, so this
  // message is what tells an unchecked point from one within its limits.
  stage_messages.raise(message::stage::limits_not_checked);
  return {};
}

LimitFindings check_nr1_128_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  if (point.model_number != "128" || point.length_letter != "H") {
    check.report(Limit::unknown_compressor);
    return check.sum_up();
  }
  const bool ammonia = point.medium == medium::r717;
  if (!ammonia && point.medium != medium::r22) {
    check.report(Limit::unknown_refrigerant);
    return check.sum_up();
  }

  constexpr Real single_stage_from = 15;  // °C condensing
  const bool injected = point.arrangement == Arrangement::single_stage_injection;
  // A coarse limit ahead of the sheets, whose own upper limits are lower, at most 53 and 55 °C.
  const Real hottest = ammonia ? 55 : 65;
  if (point.tc > hottest) check.report(Limit::tc_above, {hottest});
  if (injected && point.tc < single_stage_from) check.report(Limit::injection_tc_below, {single_stage_from});
  const bool small_ratio = point.volume_ratio < 2.7f, large_ratio = std::abs(point.volume_ratio - 4) < 0.01f;
  // A ratio of 2.6 makes a low stage at 10 °C condensing but not at 35 °C. A ratio of 3.5, neither
  // small nor large, counts as a low stage at any temperature.
  const bool booster = (small_ratio && point.tc < single_stage_from) || (!small_ratio && !large_ratio);
  if (check.inside() && large_ratio && point.tc < single_stage_from) check.report(Limit::no_booster_ratio);
  // The sheets are read only for a known refrigerant and a fitting use, so the check ends here
  // otherwise.
  if (!check.inside()) return check.sum_up();

  check.test_gas(-50, ammonia ? 150 : 120);
  auto limits = type_5_limits(point, injected, large_ratio, booster);
  const bool female = point.drive_letter == drive::female;
  // This and the economizer limit narrow the sheet before the test, so that limits which then
  // cross are noticed there.
  if (female) limits.tc_max = std::min(limits.tc_max, 45.0f);
  constexpr Real economizer_te_max = -20;
  if (injected && point.economizer_mode > records::economizer::none)
    limits.te_max = std::min(limits.te_max, economizer_te_max);
  test_boundaries(check, limits);

  // The female rotor makes two turns for three of the male one.
  const Real rotor_speed = 60 * point.speed * (female ? 1.5f : 1), male = point.drive_letter == drive::male ? 1.5f : 1;
  // In rpm of the shaft: 3600 on the female rotor is 5400 on the male one.
  check.test_speed(female ? 1000 : 1500, female ? 3600 : point.drive_letter == drive::male ? 5500 : 5400);
  check.test_pressure_difference(20);
  // Grows with the speed, so it limits the torque: 140 kW at 4425 rpm, and 210 kW with a male
  // drive. A female drive reaches the 140 kW at 2950 rpm of its shaft.
  check.test_power(rotor_speed * 140 / 4425 * male);
  return check.sum_up();
}

}  // namespace screw
