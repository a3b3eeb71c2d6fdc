/*
 * Judges one operating point of a heat pump against the limits of its refrigerant and type code,
 * and fills the drawing of the same envelope. One table row supplies both the drawn outline and
 * the tested values, and LimitCheck carries the findings from step to step. The order counts: the
 * region must be known before the cooling is chosen, and the ammonia rule at the end looks at what
 * the earlier tests left behind.
 */
#include <algorithm>

#include "models/type_codes.h"
#include "piston/limits/limit_check.h"
#include "piston/rating/machines.h"

namespace piston {
namespace {

struct Row {
  Int medium, type_code;
  TemperatureLimits limits;
  Line upper, later_upper;  // the second one is only tested inside the first
  Line lower;
  Line second_region;               // on and above it
  Real difference_max, ratio_max;   // bar
  Real speed_max, speed_min;        // rpm
  Real discharge_bar, suction_bar;  // of the pressure lines
  Point corners[3];
  // Only drawn. The region is decided by second_region, so a change there does not move the drawn
  // line.
  Point region_line[2];
  Point reference[2];
  std::string_view designation;
};

constexpr Int gza = models::type::gza_24, gze = models::type::gze_104;

// clang-format off
// refrigerant, family, TE min, max, TC min, max; upper lines: first, second; lower line; second region
// pressure difference, ratio max; speed max, min; pressure lines; corners
// line of the second region; reference points; limit sheet
constexpr Row rows[] = {
    {medium::r717, gza, {-22.65f, 43, 35, 77}, {0.8196, 57.443}, {0.40625, 60.75}, {1.1, 12.5}, {0.9459, 46.35},
     25, 8, 1800, 900, 51, 40, {{-17.5f, 43.1f}, {8, 64}, {40, 77}},
     {{-12.9f, 35}, {29.2f, 74.156f}}, {{25, 55}, {3, 55}}, "T1020101_0"},
    {medium::r717, gze, {-22.65f, 43, 35, 72}, {0.7887, 56.9}, {0.3809, 60.571}, {1.1, 12.5}, {0.9333, 46.667},
     25, 8, 1500, 700, 40, 25, {{-17.5f, 43.1f}, {9, 64}, {30, 72}},
     {{-12.9f, 35}, {29.2f, 74.156f}}, {{25, 55}, {3, 55}}, "T1020102_0"},
    {medium::r410n, gza, {-60, 25, -35, 55}, {1.6129, 89.774}, {0.30769, 51.923}, {1.025, 24.5}, {1.6026, 78.654},
     25, 10, 1800, 900, 51, 40, {{-60, -7}, {-29, 43}, {10, 55}},
     {{-60, -16.87f}, {-18.8762f, 48.1288f}}, {{-10, 35}, {-31, 35}}, "T1020201_0"},
    {medium::r410n, gze, {-60, 25, -35, 55}, {1.6129, 89.774}, {0.30769, 51.923}, {1.025, 24.5}, {1.6026, 78.654},
     25, 10, 1500, 700, 40, 25, {{-60, -7}, {-29, 43}, {10, 55}},
     {{-60, -16.87f}, {-18.8762f, 48.1288f}}, {{-10, 35}, {-31, 35}}, "T1020202_0"},
    {medium::r744, gza, {-53, -11, -35, 8}, {}, {0.4545, 17.091}, {1.25, 17.5}, {0, 8},
     25.2f, 99, 1800, 900, 51, 40, {{-53, -35}, {-53, -7}, {-20, 8}},
     {{-53, -35}, {-53, -7}}, {{-40, -11}, unused_point}, "T1020301_0"},
    {medium::r744, gze, {-53, -25, -35, 0}, {}, {0.2778, 9.722}, {1.25, 17.5}, {0, 0},
     25.2f, 99, 1500, 700, 40, 40, {{-53, -35}, {-53, -5}, {-35, 0}},
     {{-53, -35}, {-53, -5}}, {{-40, -11}, unused_point}, "T1020302_0"},
};
// clang-format on

void test_pressures(LimitCheck& check, const Row& row) {
  const OperatingPoint& point = check.point;
  const Real difference = 1e-5f * (point.discharge_pressure - point.suction_pressure);
  if (difference > row.difference_max) {
    check.report(Limit::difference_above, {row.difference_max});
  }
  // Multiplied out instead of divided, so a suction pressure of zero needs no case of its own: a
  // positive discharge pressure then breaks the limit.
  if (point.discharge_pressure > row.ratio_max * point.suction_pressure) {
    check.report(Limit::ratio_above, {row.ratio_max});
  }
}

// Reads found.region for r410n, so it has to run after the region is set.
void find_cooling(LimitFindings& found, Int medium) {
  if (medium == medium::r717) {
    found.head_cooling = head_need::water;
    found.oil_cooling = oil_need::included;
  } else {
    found.head_cooling = head_need::air;
    found.oil_cooling = medium == medium::r744 ? oil_need::none
                        : found.region == 1    ? oil_need::below_half_load
                                               : oil_need::refrigerant_or_water;
  }
}

}  // namespace

LimitFindings check_heat_pump_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  const Int medium = limit_medium(point.medium);
  const auto known = [&](const Row& row) { return row.medium == medium; };
  // Two lookups keep the answers apart: a refrigerant without a row is refused as such, a known
  // one with an unlisted type code as an unknown compressor. Both return before anything is drawn.
  if (std::ranges::none_of(rows, known)) return check.refuse(Limit::unknown_refrigerant);
  const auto row = std::ranges::find_if(
      rows, [&](const Row& row) { return row.medium == medium && row.type_code == point.type_code; });
  if (row == std::end(rows)) return check.refuse(Limit::unknown_compressor);

  const TemperatureLimits& limits = row->limits;
  records::draw_limits(check.envelope, limits, row->designation);
  if (medium == medium::r717) check.envelope.axis_range[3] = limits.tc_max + 15;
  // The last two corners are where the lower line meets TE max and TC min. In the first row these
  // are 1.1 · 43 + 12.5 = 59.8 and (35 - 12.5) / 1.1 = 20.45.
  check.draw_corners(row->corners, {limits.te_max, row->lower.tc_at(limits.te_max)},
                     {row->lower.te_at(limits.tc_min), limits.tc_min});
  check.draw_line(1, row->region_line[0], row->region_line[1]);
  check.draw_pressures(row->discharge_bar, row->suction_bar);
  check.draw_reference_points(row->reference);

  check.test_saturation(limits);
  check.test_below(row->upper);
  test_pressures(check, *row);
  if (check.inside()) check.test_below(row->later_upper);
  check.test_above(row->lower);
  // Set for points outside the limits as well. First row at TE 20: 0.9459 · 20 + 46.35 = 65.27, so
  // TC 65 is region 1 and TC 66 region 2. For r744 the line is flat at the TC maximum, so region 2
  // starts only at that edge.
  found.region = point.tc >= row->second_region.tc_at(point.te) ? 2 : 1;
  check.envelope.region = found.region;
  check.test_gas(160);
  if (check.inside()) find_cooling(found, medium);
  check.note_minimum_load(150, 160);
  check.test_speed(row->speed_min, row->speed_max);
  // Has to follow the other tests: a machine limit they found is kept, and the region is then
  // reported in found.limit instead, provided the point is still inside.
  if (medium == medium::r717 && found.region == 2) {
    if (found.machine_limit == MachineLimit::none) {
      found.machine_limit = MachineLimit::restricted_region;
    } else if (check.inside()) {
      found.limit = Limit::second_region;
    }
  }
  return found;
}

}  // namespace piston
