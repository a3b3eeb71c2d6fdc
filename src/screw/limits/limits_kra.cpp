/*
 * Judges the KRA compressors, the sizes 236 to 536 in `check_kra_limits` and 347 and 447 in
 * `check_large_kra_limits`, which also takes some of the smaller ones with refrigerants beyond the
 * older five. The first path builds its limits from sheets by refrigerant and volume ratio, and
 * below 15 °C condensing from common booster lines. Propylene enters it as an ammonia point of
 * equal pressures. The second path takes ready limits by refrigerant from
 * `find_refrigerant_limits`. Both go through their tests in steps and stop early where a broken
 * limit makes the later ones pointless.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "models/type_codes.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/limits/limit_boundary.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

namespace screw {
namespace {

namespace economizer = records::economizer;
namespace medium = records::medium;
using records::Line;

// --- KRA 236 to 536 -----------------------------------------------------------------------------------------------

/// What the sizes differ in; speeds in rpm, power in kW for each rpm.
struct KraSize {
  std::string_view model_number;
  // The power grows in proportion to the speed: 236 may take 0.08135593 * 2950 = 240 kW at 2950
  // rpm.
  Real power, speed_min;
  Real speed_max[3];  // lengths H, M, B
};
constexpr KraSize kra_sizes[] = {
    {"236", 0.08135593f, 2360, {5000, 4200, 5000}},
    {"336", 0.17288135f, 1870, {4200, 3600, 4200}},
    {"436", 0.28474575f, 1490, {3600, 3000, 3600}},
    {"536", 0.6135593f, 1160, {3600, 3600, 3600}},
};
// The position of the letter is the index into `speed_max`, `difference_max` and `upper_536`, so
// the order here must match all three.
constexpr std::string_view lengths = "HMB";
constexpr Real difference_max[] = {20, 16, 8};  // bar, by length

/// Limits of one refrigerant at one volume ratio.
struct KraSheet {
  Int medium;
  Int ratio;  // 1 below 2.8, 2 3.0, 3 above
  Real te_min, te_max;
  // A level with sloping pieces, each with the te from which it counts, going down for an upper
  // limit. For ammonia at ratio 1 the top is 53; below te -11.5 the first piece lowers it, at -16
  // to 46.1, until at -20 it meets the next one at 40.
  Boundary upper, upper_536[2];  // the smaller sizes; 536 H and M
  // Here the pieces count from their te upwards. Neighbours meet without a step: for ammonia at
  // ratio 1 both give tc 20 at te 2.5.
  Boundary lower;
  // Left empty for R12, which then keeps the ordinary lower limit. `kra_limits` tests the line for
  // this.
  Line injected_lower;  // of the smaller sizes with injected liquid in a single-stage unit
};

constexpr Real all = 999;  // a piece that counts for every temperature

// clang-format off
constexpr KraSheet kra_sheets[] = {
    {medium::r717, 1, -60, 25,
     {53, {{-11.5f, {1.5294, 70.5882}}, {-20, {0.5, 50}}, {-30, {0.3333, 45}}, {-45, {2, 120}}}},
     {{53, {{11, {0.5405, 47.2973}}, {-32, {0.3125, 40}}, {-48, {2, 120}}}}, {53, {{16, {0.625, 43.75}}}}},
     {0, {{-all, {0.8888, 17.7777}}, {2.5f, {1.3333, 16.6667}}}}, {1.5, 32.5}},
    {medium::r717, 2, -60, 19,
     {53, {{-20, {0.4444, 53.8887}}, {-42.5f, {2, 120}}}},
     {{53, {{13, {0.4, 48}}, {-45, {2, 120}}}}, {53, {{16, {0.5, 45}}}}},
     {0, {{-all, {1.25, 25}}, {-4, {1.4444, 25.5556}}}}, {1.5, 32.5}},
    {medium::r717, 3, -60, 12,
     {53, {{-34, {2, 119}}}},
     {{53, {{all, {0.16667, 46.66667}}, {-40, {2, 119}}}},
      {53, {{all, {0.25, 42.5}}, {-30, {0.4, 47}}, {-42.5f, {1.1111, 77.2222}}, {-47, {2, 119}}}}},
     {15, {{-10, {1.5, 35}}}}, {1.5, 42.5}},
    {medium::r22, 1, -50, 25,
     {55, {{-30, {0.5, 60}}, {-40, {1, 80}}, {-50, {2, 120}}}},
     {{55, {{-5, {0.5, 57.5}}, {-25, {0.66667, 61.66667}}, {-50, {2, 120}}}},
      {55, {{2.5f, {0.625, 53.125}}, {-50, {2, 120}}}}},
     {0, {{-all, {0.88888, 17.77777}}, {2.5f, {1.33333, 16.66667}}, {10, {1, 25}}}}, {1.5, 27.5}},
    {medium::r22, 2, -50, 21,
     {55, {{-30, {1, 85}}, {-50, {2, 120}}}},
     {{55, {{-10, {0.5, 60}}, {-30, {0.6667, 65}}}}, {55, {{-5, {0.6, 55}}}}},
     {0, {{-all, {1.3333333, 26.666666}}, {-5, {1.3461539, 26.730768}}}}, {1.5, 27.5}},
    {medium::r22, 3, -50, 13.5f,
     {55, {{-40, {2, 135}}}},
     {{55, {{-20, {0.5, 65}}, {-40, {2, 135}}}}, {55, {{-10, {0.5, 56}}}}},
     {15, {{-10, {1.5, 35}}}}, {1.5, 42.5}},
    {medium::r12, 1, -32, 35, {80, {{8, {1.25, 70}}}}, {}, {30, {{2, {1.2, 28}}}}, {}},
    {medium::r12, 2, -40, 25, {80, {{0, {1.25, 80}}}}, {}, {30, {{-1, {1.75, 31.25}}}}, {}},
    {medium::r12, 3, -47, 15, {80, {{0, {0.25, 80}}}}, {}, {30, {{-10, {2, 50}}}}, {}},
};
// clang-format on

/// What a refrigerant sets for all sizes. Temperatures in °C.
struct KraRefrigerant {
  Int medium;
  // A minimum of -999 can't be broken and so stands for no limit. Only R12 has a real one.
  Real tc_min, tc_max;  // of any KRA
  Real discharge_max, economizer_te_max;
  Line injection_536;  // least condensing temperature with injected liquid in a single-stage unit
  Real injection_536_max;
};
constexpr KraRefrigerant kra_refrigerants[] = {
    {medium::r12, 30, 85, 120, -10, {1.3333, 35}, 55},
    {medium::r22, -999, 60, 120, -20, {1.3333, 35}, 55},
    {medium::r717, -999, 55, 150, -20, {1.2667, 34}, 53},
};

// Below this temperature a compressor is judged as a booster, from it on as a single stage.
// Injected liquid needs at least this much, and length B must stay below it.
constexpr Real single_stage_from = 15;  // °C condensing

// The same for each refrigerant. The lower limit runs without a step: at te -30 both the level and
// the first line give tc -20, at te -20 all lines give 0. At te -25 tc may thus lie between -10
// and 15. The upper limit slopes only below te -52.5, where 2 * te + 120 falls under 15.
records::TemperatureLimits booster_limits(Real te, Int ratio) {
  const Line warm = ratio == 1 ? Line{0.888888, 17.777777} : Line{1.333333, 26.666666};
  const Boundary lower = {-20, {{-30, {2, 40}}, {-20, warm}}};
  return {-60, -20, lower.lower_at(te), std::min(2 * te + 120, single_stage_from)};
}

// For a single stage, `length` must be 0 or 1, because `upper_536` has no entry for B. `check_kra`
// sees to this: it returns before the call when B condenses at 15 °C or more. The sheet is used
// without a test, so each refrigerant in `kra_refrigerants` needs a row for all three ratios.
records::TemperatureLimits kra_limits(const OperatingPoint& point, Int medium, Int ratio, int length) {
  if (point.tc < single_stage_from) return booster_limits(point.te, ratio);
  const auto& sheet = *std::ranges::find_if(
      kra_sheets, [&](const KraSheet& row) { return row.medium == medium && row.ratio == ratio; });
  // R12 has no lines of its own for the 536 and takes those of the smaller sizes.
  const bool largest = point.model_number == "536" && medium != medium::r12;
  const bool injected = point.arrangement == Arrangement::single_stage_injection;
  // A copy, since the next step may change its level while the table is constant.
  Boundary upper = largest ? sheet.upper_536[length] : sheet.upper;
  if (injected && medium == medium::r717) upper.level = 40;
  const Real te_min = medium == medium::r22 && point.tc < 20 ? -52.5f : sheet.te_min;
  // The line asks for more condensing temperature: with ammonia at ratio 1 and te -10 it gives
  // 17.5, where the ordinary lower limit is 8.9.
  const bool own_line = injected && !largest && sheet.injected_lower;
  return {te_min, sheet.te_max, own_line ? sheet.injected_lower.tc_at(point.te) : sheet.lower.lower_at(point.te),
          upper.upper_at(point.te)};
}

/// Oil cooling by injection and economizer of the 536.
void test_536(LimitCheck& check, const KraRefrigerant& row) {
  const OperatingPoint& point = check.point;
  const bool injected = point.arrangement == Arrangement::single_stage_injection;
  // With both injection and economizer the combination itself is the finding, and the window for
  // injection isn't tested any more.
  if (injected && point.economizer_mode > economizer::none) {
    check.report(Limit::no_injection_economizer);
  } else if (injected) {
    test_injection_window(check, row.injection_536, single_stage_from, row.injection_536_max);
  }
  if (point.tc < single_stage_from && point.economizer_mode > economizer::none) check.report(Limit::economizer_booster);
}

/// Propylene has no sheet of its own: it is judged as the ammonia that has its pressures.
bool find_ammonia_point(const OperatingPoint& point, OperatingPoint& as_ammonia) {
  // Replaces only te and tc; pressures and all else stay those of the real point. If ammonia has
  // no temperature at a pressure, 0 is put in and the result is false, so the caller must not
  // judge the point then.
  const auto te = refrig::temperature_at(refrig::Side::dew, medium::r717, point.suction_pressure);
  const auto tc = refrig::temperature_at(refrig::Side::bubble, medium::r717, point.discharge_pressure);
  as_ammonia = point;
  as_ammonia.te = te.value_or(0);
  as_ammonia.tc = tc.value_or(0);
  return te && tc;
}

// Expects a medium that has a row in `kra_refrigerants` and a length from 0 to 2, both tested by
// the caller. The point is that of the check, for a hydrocarbon the converted one.
LimitFindings check_kra(LimitCheck& check, const KraSize& size, int length, Int medium) {
  const OperatingPoint& point = check.point;
  const auto& row = *std::ranges::find(kra_refrigerants, medium, &KraRefrigerant::medium);
  const bool injected = point.arrangement == Arrangement::single_stage_injection;
  const bool longest = lengths[length] == 'B';
  if (point.tc > row.tc_max) check.report(Limit::tc_above, {row.tc_max});
  if (point.tc < row.tc_min) check.report(Limit::tc_below, {row.tc_min});
  if (injected && point.tc < single_stage_from) check.report(Limit::injection_tc_below, {single_stage_from});
  if (injected && longest) check.report(Limit::no_injection);
  if (longest && point.tc >= single_stage_from) check.report(Limit::tc_above, {single_stage_from});
  // From here on the sheets are used, which don't cover a point that breaks the limits above.
  if (!check.inside()) return check.sum_up();

  check.test_gas(-50, row.discharge_max);
  // The order decides: 2.6 gives 1, and 3.0 gives 2 within a tolerance of 0.01. Everything else
  // gives 3, which includes 2.9.
  const Int ratio = point.volume_ratio < 2.8f ? 1 : std::abs(point.volume_ratio - 3) < 0.01f ? 2 : 3;
  constexpr Real ratio_max_r12 = 16;
  if (medium == medium::r12 && ratio == 3 && point.discharge_pressure > ratio_max_r12 * point.suction_pressure) {
    check.report(Limit::ratio_above, {ratio_max_r12});
  }
  auto limits = kra_limits(point, medium, ratio, length);
  // The economizer can only narrow the range: for ammonia at ratio 1 the highest te falls from 25
  // to -20.
  if (injected && point.economizer_mode > economizer::none)
    limits.te_max = std::min(limits.te_max, row.economizer_te_max);
  test_boundaries(check, limits);
  if (size.model_number == "536" && check.inside()) test_536(check, row);

  // This changes only length M, from 3000 to 3600 rpm, as H and B of the 436 have 3600 in the
  // table anyway.
  const bool faster_436 = size.model_number == "436" && medium != medium::r12 && point.te <= 10;
  check.test_speed(size.speed_min, faster_436 ? 3600 : size.speed_max[length]);
  check.test_pressure_difference(difference_max[length]);
  check.test_power(size.power * 60 * point.speed);
  return check.sum_up();
}

// --- KRA 347 and 447 ----------------------------------------------------------------------------------------------

/// Speeds in rpm, power in kW at 2950 rpm.
struct LargeKra {
  std::string_view models;
  Real speed_min, speed_max, power;
  // Such a row also needs a refrigerant with limits that isn't among `older_media`; otherwise the
  // compressor counts as unknown here.
  bool special;  // a size of type 6, for the refrigerants that only these limits cover
};
constexpr LargeKra large_kra[] = {
    {"347H 347M", 1500, 4500, 990, false},
    {"447H 447M", 1000, 3600, 1545, false},
    {"536H 536M 536B 436M 436B", 1160, 3600, 1810, true},
};

/// In °C and K.
struct LargeKraDischarge {
  Int medium;
  Real highest, least_superheat;
};
// Each refrigerant that `find_refrigerant_limits` can return needs a row, because the search
// result is used without a test. A least superheat of 0, as for ammonia, only forbids a discharge
// colder than the condensing temperature.
constexpr LargeKraDischarge large_kra_discharge[] = {
    {medium::r22, 120, 25},   {medium::r717, 150, 0},   {medium::r134a, 150, 25}, {medium::r23, 120, 25},
    {medium::r404n, 120, 25}, {medium::r507n, 120, 25}, {medium::r407n, 120, 25}, {medium::r290, 150, 15},
    {medium::r600, 150, 15},  {medium::r600a, 150, 15}, {medium::r1270, 150, 15},
};

}  // namespace

LimitFindings check_kra_limits(const OperatingPoint& point) {
  OperatingPoint judged = point;
  const bool hydrocarbon = medium::is_natural_lpg(point.medium);
  // For other refrigerants the conversion isn't called and `judged` remains a plain copy. A failed
  // conversion ends below as an unknown refrigerant.
  const bool has_point = !hydrocarbon || find_ammonia_point(point, judged);
  LimitCheck check(judged);
  if (hydrocarbon) check.limits_of = medium::r717;
  const auto size = std::ranges::find(kra_sizes, point.model_number.view(), &KraSize::model_number);
  // A search for an empty text would answer 0 and so count as length H, hence the padded letter.
  const auto length = lengths.find(point.length_letter.padded());
  const Int medium = hydrocarbon ? medium::r717 : point.medium;
  if (size == std::end(kra_sizes) || length == lengths.npos) {
    check.report(Limit::unknown_compressor);
  } else if (!has_point || std::ranges::count(kra_refrigerants, medium, &KraRefrigerant::medium) == 0) {
    check.report(Limit::unknown_refrigerant);
  } else if (hydrocarbon && point.arrangement != Arrangement::cooled_outside) {
    // Hydrocarbons are accepted only with oil cooled outside, so the injection rules of ammonia
    // are never applied to them.
    check.report(Limit::injection_refrigerant);
  } else {
    return check_kra(check, *size, int(length), medium);
  }
  return check.sum_up(
      {records::message::stage::no_limits_for_compressor, records::message::stage::no_limits_for_refrigerant});
}

LimitFindings check_large_kra_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const std::string model = records::size_and_length(point);
  const auto machine =
      std::ranges::find_if(large_kra, [&](const LargeKra& row) { return models::holds_word(row.models, model); });
  // May be null, which the tests below sort out before `row` is used.
  const RefrigerantLimits* row = find_refrigerant_limits(point.medium);
  constexpr Int older_media[] = {medium::r22, medium::r717, medium::r134a, medium::r404n, medium::r507n};
  const bool known = point.family_code == "KRA" && machine != std::end(large_kra);
  // A special size without a row is reported as an unknown compressor, while 347 or 447 with the
  // same refrigerant gets to the next test and reports the refrigerant. 536M with R22 is refused
  // here as well.
  if (!known || (machine->special && (!row || std::ranges::count(older_media, row->medium) > 0))) {
    check.report(Limit::unknown_compressor);
    return check.sum_up();
  }
  if (!row) {
    check.report(Limit::unknown_refrigerant);
    return check.sum_up();
  }

  check.test_saturation(row->limits);
  check.test_above(row->lower);
  check.test_below(row->upper);
  // A false answer ends the check, as it does for the economizer below: discharge, speed and power
  // aren't judged then.
  if (!test_injection(check, *row)) return check.sum_up();
  const bool single_stage_economizer =
      point.arrangement == Arrangement::single_stage_injection && point.economizer_mode > economizer::none;
  if (machine->special && single_stage_economizer) {
    check.report(Limit::no_injection_economizer);
    return check.sum_up();
  }
  if (!test_injection_economizer(check, *row)) return check.sum_up();

  const auto& discharge = *std::ranges::find(large_kra_discharge, row->medium, &LargeKraDischarge::medium);
  check.test_gas(-50, discharge.highest);
  // The 436 is treated like length B whatever its letter: only as a booster, and with 8 bar as the
  // largest difference.
  const bool longest = point.length_letter == "B" || point.model_number == "436";
  if (longest && point.tc > row->booster_below) check.report(Limit::tc_above, {row->booster_below});
  // With R22 condensing at 40 °C the gas must leave with at least 65 °C.
  if (point.discharge_temperature - point.tc < discharge.least_superheat) {
    check.report(Limit::discharge_superheat, {discharge.least_superheat});
  }

  check.test_speed(machine->speed_min, machine->speed_max);
  check.test_pressure_difference(longest ? 8 : point.length_letter == "H" ? 20 : 16);
  constexpr Real least_difference = 4;  // bar
  // The pressures are in Pa, so the 4 bar become 400000. The special sizes have no least
  // difference.
  if (!machine->special && point.discharge_pressure - point.suction_pressure < 1e5f * least_difference) {
    check.report(MachineLimit::difference_below, {least_difference});
  }
  // Scales the power at 2950 rpm to the actual speed, which is turned from 1/s into rpm: 347 may
  // take 990 kW at 2950 rpm and about 1208 kW at 3600.
  check.test_power(machine->power * 60 * point.speed / 2950);
  return check.sum_up();
}

}  // namespace screw
