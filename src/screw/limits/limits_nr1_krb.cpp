/*
 * Tests an operating point of NR1 163 and of KRB compressors against their limits. Both checks
 * identify the compressor and the refrigerant first and return at once if either is unknown,
 * because the later tests read the table row found there. Saturation limits, lines, gas, pressure
 * difference, speed and power follow; one LimitCheck collects the reports and sum_up turns them
 * into the result.
 */
#include <algorithm>
#include <string>

#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

namespace screw {
namespace {

namespace economizer = records::economizer;
namespace drive = records::drive;
namespace medium = records::medium;
using records::Line;
constexpr Real single_stage_from = 15;  // °C condensing

/// NR1 163. `female_drive`: the highest condensing temperature where the female rotor is driven, at most 40 °C.
struct Nr1Row {
  RefrigerantLimits limits;
  // Slope and intercept of tc over te. For R22 at 20 °C evaporating it gives -0.333 * 20 + 41.665
  // = 35 °C; at -20 °C it gives 48.3, and the cap of 40 applies.
  Line female_drive;
  Real discharge_max;
};

// clang-format off
constexpr Nr1Row nr1_rows[] = {
    {{medium::r22,  {-60, 25, -25, 55}, {2, 130}, {1, 15}, single_stage_from, {1.4, 34},       {}, 55, {}},
     {-0.333, 41.665}, 120},
    {{medium::r717, {-60, 25, -25, 53}, {2, 120}, {1, 15}, single_stage_from, {1.333, 33.335}, {}, 40, {}},
     {-0.333, 38.335}, 150},
};
// clang-format on

/// Power in kW at 2950 rpm.
struct KrbModel {
  std::string_view name;
  Real power;
};
constexpr KrbModel krb_models[] = {{"090L", 31}, {"113S", 48}, {"113L", 60}};

}  // namespace

LimitFindings check_nr1_163_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const bool female = point.drive_letter == drive::female, longest = point.length_letter == "B";
  const auto row = std::ranges::find_if(nr1_rows, [&](const Nr1Row& row) { return row.limits.medium == point.medium; });
  if (point.family_code != "NR1" || point.model_number != "163" || !(longest || point.length_letter == "H") ||
      !(female || point.drive_letter == drive::male)) {
    check.report(Limit::unknown_compressor);
    return check.sum_up();
  }
  if (row == std::end(nr1_rows)) {
    check.report(Limit::unknown_refrigerant);
    return check.sum_up();
  }

  const bool injected = point.arrangement == Arrangement::single_stage_injection;
  constexpr Real economizer_te_max = -20;
  auto limits = row->limits.limits;
  // The row is constant, so the stricter maximum goes into a copy: 25 °C evaporating becomes -20
  // when an economizer works with injected liquid.
  if (injected && point.economizer_mode > economizer::none) limits.te_max = economizer_te_max;
  check.test_saturation(limits);
  check.test_above(row->limits.lower);
  check.test_below(row->limits.upper);
  const Real female_max = std::min(row->female_drive.tc_at(point.te), 40.0f);
  if (female && point.tc > female_max) check.report(Limit::tc_above, {female_max});
  // Length B is held to the low stage, and 15 °C condensing itself already counts as too high.
  if (longest && point.tc >= single_stage_from) check.report(Limit::tc_above, {single_stage_from});
  // The ammonia line reaches its cap of 40 °C at (40 - 33.335) / 1.333 = 5 °C evaporating, so
  // injection in a single stage is reported for warmer points.
  test_injection(check, row->limits);
  check.test_gas(-50, row->discharge_max);

  check.test_pressure_difference(longest ? 8 : 20);
  check.test_speed(female ? 960 : 1440, 3600);
  check.test_power(60 * point.speed * (female ? 200 : 350) / 2950);
  return check.sum_up();
}

LimitFindings check_krb_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const std::string name = records::size_and_length(point);
  const auto model = std::ranges::find(krb_models, name, &KrbModel::name);
  const bool known = point.family_code == "KRB" && model != std::end(krb_models) &&
                     (point.drive_letter == drive::male || point.drive_letter.blank());
  if (!known || point.medium != medium::r22 || point.economizer_mode > economizer::none) {
    // The compressor goes before the economizer and the economizer before the refrigerant, so a
    // known model that fails on both of the latter reports the economizer.
    check.report(!known                                     ? Limit::unknown_compressor
                 : point.economizer_mode > economizer::none ? Limit::injection_economizer
                                                            : Limit::unknown_refrigerant);
    return check.sum_up();
  }

  if (point.arrangement == Arrangement::single_stage_injection) check.report(Limit::injection_tc_below);
  // Both upper lines give 45 °C condensing at -35 °C evaporating, so the change from one to the
  // other makes no jump.
  constexpr Line least = {1, 25}, upper = {0.2, 52}, cold_upper = {0.5, 62.5};
  constexpr Real cold = -35;  // °C evaporating
  check.test_saturation({-45, 15, 15, 50});
  check.test_above(least);
  check.test_below(point.te < cold ? cold_upper : upper);
  check.test_gas(-50, 120);

  check.test_pressure_difference(16);
  check.test_speed(2900, 3600);
  check.test_power(model->power * 60 * point.speed / 2950);
  return check.sum_up();
}

}  // namespace screw
