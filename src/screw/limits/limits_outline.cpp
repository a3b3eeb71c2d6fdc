/*
 * Checks NRV compressors with ammonia against a closed outline of fifteen points for each model.
 * The outline is found by size and length letter and drawn into the envelope of the check; then
 * the point is tested against the surrounding rectangle, the hot side and the cold side. Drawing
 * has to come first, because the highest condensing temperature is read back from the envelope.
 * Besides the returned findings, the check changes shared records: the stage messages and the
 * unit's flag for pressurizing at the start.
 */
#include <algorithm>
#include <string>

#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "screw/common/oil_cooler_sides.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"

namespace screw {
namespace {

namespace oil_cooling = records::oil_cooling;
namespace message = records::message;
using records::line_through;
using records::stage_messages;
using records::TemperaturePair;

// Point 15 of the outlines lies at this corner, (-50, -8.5), so a change here has to go with the
// tables.
constexpr Real te_min = -50, tc_min = -8.5f;  // °C, of all models

/// The outline runs from the left over the hot side to point 8, down to 9, and back over the cold side.
struct Outline {
  std::string_view model;
  // These repeat the largest te and tc among the points. The rectangle is tested with them, so
  // they must change together with the outline.
  Real te_max, tc_max;
  // Models with fewer distinct points repeat some to fill fifteen, as 133L does with points 8 and
  // 9. Points 8 and 9 must both lie at te_max, since the edge between them is covered by the
  // rectangle test alone.
  TemperaturePair point[15];
};
// clang-format off
constexpr Outline outlines[] = {
    {"109M", 10, 53,
     {{-50, 23}, {-35.5f, 51.1f}, {-20, 53}, {-8.5f, 53}, {-6.8f, 51.3f}, {-5, 49.3f}, {0, 47.1f}, {10, 46},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"109L", 10, 53,
     {{-50, 23}, {-35.5f, 51.1f}, {-20, 53}, {-8.5f, 53}, {-6.8f, 51.3f}, {-5, 49.3f}, {0, 47.1f}, {10, 46},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"133T", 10, 53,
     {{-50, 23}, {-35.5f, 51.1f}, {-20, 53}, {-3, 53}, {-3, 53}, {0, 50.8f}, {5, 50.2f}, {10, 49.7f},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"133M", 10, 53,
     {{-50, 23}, {-35.5f, 51.1f}, {-20, 53}, {-14.3f, 53}, {-10, 48.9f}, {-5, 44.3f}, {0, 43.8f}, {10, 42.7f},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"133N", 10, 53,
     {{-50, 23}, {-35.5f, 51.1f}, {-20, 53}, {-14.3f, 53}, {-10, 48.9f}, {-5, 44.3f}, {0, 43.8f}, {10, 42.7f},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"133L", 10, 43.2f,
     {{-50, 23}, {-40, 43.2f}, {-35, 40.5f}, {-30, 37.2f}, {-25, 33.1f}, {-20, 28}, {-15, 26.4f}, {10, 23},
      {10, 23}, {0, 15}, {-10, 9}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"159M", 10, 52.2f,
     {{-50, 23}, {-35.5f, 51.1f}, {-25, 52.2f}, {-20, 48.5f}, {-20, 48.5f}, {-15, 39.9f}, {-10, 38.8f}, {10, 36.4f},
      {10, 29.8f}, {-10, 9.2f}, {-11, 8.6f}, {-20, 3.5f}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
    {"159L", 1.8f, 46.7f,
     {{-50, 23}, {-37.5f, 46.7f}, {-30, 42.4f}, {-25, 38.5f}, {-20, 34}, {-15, 30}, {-10, 29.4f}, {1.8f, 28.1f},
      {1.8f, 28.1f}, {1.8f, 28.1f}, {-20, 4.3f}, {-21, 3}, {-30, -2}, {-40, -5.5f}, {-50, -8.5f}}},
};
// clang-format on

/// Tests the points `first` to `last` (from 1) on one side of the outline.
void test_side(LimitCheck& check, const Outline& outline, int first, int last, bool hot_side) {
  const OperatingPoint& at = check.point;
  // Point number i is at index i - 1, so a and b are the points i and i + 1. The loop ends once
  // the check is no longer inside, which keeps neighbouring segments from reporting the same point
  // again.
  for (int i = first; i < last && check.inside(); ++i) {
    const TemperaturePair &a = outline.point[i - 1], &b = outline.point[i];
    // The hot side runs towards warmer te and the cold side back, so the ends are sorted before
    // the range test.
    const auto [left, right] = std::minmax(a.te, b.te);
    // Segments without width, such as points 4 and 5 of 133T, would divide by zero when the line
    // is formed.
    if (at.te < left || at.te > right || right - left < 1e-5f) continue;
    // For 109M at 5 °C evaporating, points 7 and 8 allow at most 46.55 °C condensing, and points 9
    // and 10 ask for at least 19 °C.
    hot_side ? check.test_below(line_through(a, b)) : check.test_above(line_through(a, b));
  }
}

/// Compressors whose oil is cooled by the refrigerant end at 45 °C condensing; the diagram shows where.
constexpr Real refrigerant_cooled_max = 45;

void draw_refrigerant_cooling(LimitCheck& check, const Outline& outline) {
  // Point 2 is the hottest one of 133L, at 43.2 °C, so that outline does not reach 45 °C and gets
  // no line.
  if (outline.point[1].tc <= refrigerant_cooled_max) return;
  // On 109M the edge from (-50, 23) to (-35.5, 51.1) passes 45 °C at about -38.6 °C evaporating.
  const Real start = line_through(outline.point[0], outline.point[1]).te_at(refrigerant_cooled_max);
  // The line ends on the first segment that falls below 45 °C: for 133M between (-10, 48.9) and
  // (-5, 44.3), at about -5.8 °C. Where no point up to 8 is below, as on 109M, it runs to te_max.
  Real end = outline.te_max;
  for (int i = 2; i < 8; ++i) {
    if (outline.point[i].tc >= refrigerant_cooled_max) continue;
    end = line_through(outline.point[i - 1], outline.point[i]).te_at(refrigerant_cooled_max);
    break;
  }
  constexpr int kind = 10;
  records::draw_line(check.envelope, 1, kind, {start, refrigerant_cooled_max}, {end, refrigerant_cooled_max});
}

void draw_envelope(LimitCheck& check, const Outline& outline) {
  records::draw_limits(check.envelope, {te_min, outline.te_max, tc_min, outline.tc_max},
                       std::string(outline.model.substr(0, 3)) + "-" + std::string(outline.model.substr(3)) + "/717");
  // Ten of the fifteen points are drawn, while the tests use the full outline. 159L has its own
  // choice because its points 8, 9 and 10 coincide.
  constexpr int shown[] = {1, 2, 3, 4, 6, 7, 8, 9, 10, 13}, shown_159l[] = {1, 2, 3, 4, 6, 7, 8, 11, 13, 14};
  for (int i = 0; i < 10; ++i) {
    const int number = outline.model == "159L" ? shown_159l[i] : shown[i];
    check.envelope.corner[i] = outline.point[number - 1];
  }
  draw_refrigerant_cooling(check, outline);
}

/// Cooling water (or brine) that comes too warm.
void test_oil_cooler(const OperatingPoint& point) {
  constexpr Real warmest = 40;  // °C
  const records::SinglePhaseDuty& cooler = records::stage_data.duty.oil_cooler[point.which];
  // Both messages are cleared before the early return, so that none stays behind from an earlier
  // check when the cooler no longer uses water.
  stage_messages.clear(message::stage::coolant_too_warm);
  stage_messages.clear(message::stage::check_coolant_inlet);
  if (point.oil_cooling_mode != oil_cooling::water || point.oil_cooler_selection <= records::selection::none) return;
  // Water that comes from the condenser is as warm as it enters there.
  const bool in_series = cooler.link_mode == records::water_link::series;
  const Real inlet =
      in_series ? records::unit_equipment.condenser.inlet_temperature : cooler.inlet_temperature[coolant_side];
  // An unknown inlet temperature can't be compared, so the message asks for a check instead. In
  // series the condenser's value is used and this mark does not matter.
  if (!in_series && cooler.rating_unknown[coolant_side] == records::unknown::inlet) {
    stage_messages.raise(message::stage::check_coolant_inlet, warmest);
  } else if (inlet > warmest) {
    stage_messages.raise(message::stage::coolant_too_warm, warmest);
  }
}

}  // namespace

LimitFindings check_outline_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  const std::string model = records::size_and_length(point);
  const auto outline = std::ranges::find(outlines, model, &Outline::model);
  if (point.family_code != "NRV" || outline == std::end(outlines)) return check.refuse(Limit::unknown_compressor);
  if (records::medium::filed_refrigerant(point.medium) != records::medium::r717)
    return check.refuse(Limit::unknown_refrigerant);

  draw_envelope(check, *outline);
  // This is a reference into the envelope, so lowering it changes the drawn limit and the tested
  // one together: 109M drops from 53 to 45 °C, while 133L keeps its 43.2.
  Real& tc_max = check.envelope.limit_temperature[3];
  if (point.oil_cooling_mode == oil_cooling::refrigerant) tc_max = std::min(tc_max, refrigerant_cooled_max);

  // The rectangle must be tested as well, because no segment covers a te outside the outline and
  // test_side would then report nothing.
  check.test_saturation({te_min, outline->te_max, tc_min, tc_max});
  test_side(check, *outline, 1, 8, true);
  test_side(check, *outline, 9, 15, false);
  stage_messages.raise_if(point.load < 40, message::stage::part_load_approximate);
  check.test_gas(-60, 150);
  check.test_pressure_difference(20);
  constexpr Real least_difference = 4, least_suction = 1.5f;  // bar
  // Pressures are in Pa, so 4 bar is compared as 400000. This raises a message and leaves the
  // findings as they are.
  if (point.discharge_pressure - point.suction_pressure < 1e5f * least_difference) {
    stage_messages.raise(message::stage::difference_too_low, least_difference);
  }
  const bool low_suction = point.suction_pressure < 1e5f * least_suction;
  stage_messages.raise_if(low_suction, message::stage::start_pressure_kit);
  // Written in both cases, so the flag falls back to false once the suction pressure reaches 1.5
  // bar.
  records::unit_definition.start_pressurizing = low_suction;
  test_oil_cooler(point);
  return check.found;
}

}  // namespace screw
