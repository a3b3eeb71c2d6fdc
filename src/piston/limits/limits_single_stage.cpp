/*
 * Checks a VLN or KRD machine in single-stage duty and draws its envelope. Family, series and
 * length letter give a variant, the refrigerant gives a row, and the two together give the
 * temperature limits, speeds and pressure ratio. Saturation and pressure limits are tested first,
 * then the slanted lines; only a point that passes them gets a region. Cooling, the first region's
 * speed and the ammonia load rules all follow from that region, so they come after it.
 */
#include <algorithm>

#include "piston/limits/limit_check.h"
#include "piston/limits/limits_common.h"
#include "piston/rating/machines.h"
#include "records/length_letters.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {
namespace {

using records::Stage;
using refrig::Side;

/// Machines with limits of their own.
enum Variant { vln, krd_s, krd_l, krd_180, krd_e };

// Only the speeds are compared with this value. In `rows` -5 is also a real temperature, such as
// the TE max of r502, so a machine is withdrawn by its entry in the speed tables, not by its TE
// max.
constexpr Real no = -5;  // not offered

struct Row {
  Int medium;
  Real te_max, te_max_l, te_max_180;  // °C: VLN, KRD S and E; KRD L; KRD 180
  Real tc_max, tc_max_l;              // °C: all others; KRD L
  Real te_min, tc_min;
  // An empty upper line means that no such line bounds the refrigerant; the drawing then uses TC
  // max and TE min in its place.
  Line upper, lower;
  Real ratio_max;
  Real difference_max;  // bar, 0 = none; with the ratio it bounds the drawn envelope
  Real discharge_max;
};

// clang-format off
// refrigerant    TE max   L    180  TC max   L  min: TE  TC  upper line        lower line       ratio bar discharge
constexpr Row rows[] = {
    {medium::r12,    35,  20, no,  80,  70,  -45, -20, {0.6, 80},        {1.385, 21.538},  12,  0, 130},
    {medium::r13,   -35, -50, no,   0,   0,  -90, -40, {},               {1.4, 44},        12,  0, 120},
    {medium::r22,    25,  15,  5,  58,  58,  -55, -25, {},               {1.25, 18.75},    10, 20, 120},
    {medium::r23,   -35, -50, no,  -5,  -5,  -85, -45, {},               {1.4, 39},        10,  0, 120},
    {medium::r114,   65,  40, no, 125, 115,    5,  60, {0.667, 104.333}, {1.429, 17.143},  12,  0, 150},
    {medium::r500,   30,  15, no,  70,  60,  -45, -20, {0.5, 72.5},      {1.333, 20},      12,  0, 120},
    {medium::r502,   -5,  -5, no,  50,  45,  -60, -25, {},               {1.429, 32.143},  14,  0, 120},
    {medium::r13b1, -20, -30, no,  40,  30,  -70, -45, {0.5, 55},        {1.571, 41.429},  12,  0, 120},
    {medium::r134a,  35,  25, no,  74,  74,  -40, -15, {},               {1.333, 18.333},  12, 20, 130},
    {medium::r717,   25,  25, 25,  53,  53,  -50, -15, {0.7, 55.5},      {1.1, 12.5},       8,  0, 150},
    {medium::r404n,  10,  10, no,  50,  50,  -60, -25, {},               {1.45, 29.5},     14, 20, 120},
    {medium::r507n,   5,   5, no,  49,  49,  -60, -25, {},               {1.45, 29.5},     14, 20, 120},
    {medium::r410n,  15,   5, no,  50,  50,  -60, -25, {},               {1.45, 29.5},     14, 20, 120},
    {medium::r290,   25,  25,  5,  64,  64,  -57, -25, {},               {1.2, 20},        10,  0, 150},
    {medium::r600a,  57,  47, no, 108, 108,  -28,  -1, {},               {1.36, 15.36},    12,  0, 150},
    {medium::r407n,  20,  20,  5,  52,  52,  -50, -25, {1.8788, 83.93},  {1.25, 11.25},    10,  0, 120},
    {medium::r1270,  20,  20, -5,  55,  55,  -60, -30, {2.2, 132},       {0.7857, 9.2857}, 10,  0, 120},
};

/// The machines that are offered, and their highest speeds in rpm.
struct Speeds {
  Int medium;
  // Indexed by Variant, so the columns must keep the order of the enum.
  Real highest[5];
};
// refrigerant     VLN   KRD S L     180   E
constexpr Speeds speeds[] = {
    {medium::r13,   {1800, 1200, 1000, no,   no}},
    {medium::r22,   {1800, 1800, 1200, 750,  no}},
    {medium::r23,   {1500, 1200, 1000, no,   no}},
    {medium::r114,  {1500, 1200, 1000, no,   no}},
    {medium::r717,  {1800, 1500, 1500, 1000, 1500}},
    {medium::r290,  {1800, 1500, 1200, 750,  no}},
    {medium::r407n, {1800, 1500, 1200, 750,  no}},
    {medium::r1270, {1800, 1500, 1500, no,   no}},
};
// For refrigerants without a row above: neither KRD 180 nor KRD E is offered there.
constexpr Speeds other_speeds = {0, {1800, 1500, 1200, no, no}};

/// Regions 2 and 3 begin below these corners of the envelope. They lie on limits of `rows`: who moves such a limit moves
/// its corner too, or points near the new limit count as region 1.
struct RegionCorners {
  Int medium;
  Point corner[2];
};
constexpr RegionCorners region_corners[] = {
    {medium::r12,   {{20, 70},   {10, 65}}},
    {medium::r13,   {{-50, 0},   unused_point}},
    {medium::r22,   {{15, 58},   {5, 58}}},
    {medium::r23,   {{-50, -5},  unused_point}},
    {medium::r114,  {{40, 115},  unused_point}},
    {medium::r500,  {{15, 60},   {5, 55}}},
    {medium::r502,  {{-5, 45},   unused_point}},
    {medium::r13b1, {{-30, 30},  {-40, 25}}},
    {medium::r134a, {{25, 74},   {15, 74}}},
    {medium::r717,  {{10, 53},   unused_point}},
    {medium::r410n, {{5, 50},    unused_point}},
    {medium::r290,  {{5, 64},    unused_point}},
    {medium::r600a, {{47, 108},  {37, 108}}},
    {medium::r407n, {{5, 52},    unused_point}},
    {medium::r1270, {{-5, 55},   unused_point}},
};
// clang-format on

constexpr Real speed_min[] = {900, 700, 700, 450, 700};            // rpm by variant
// The 0 for KRD E is never tested, because that variant is offered for ammonia only and ammonia
// skips this check.
constexpr Real first_region_speed[] = {1500, 1200, 1000, 750, 0};  // with gas that is no ammonia

// The order decides: a VLN stays a VLN whatever its length letter, and the large series counts
// before the letter is looked at. A letter that is neither long nor extra long gives krd_s.
Variant find_variant(const OperatingPoint& point, const Machine& machine) {
  if (point.family_code == "VLN") return vln;
  if (machine.series == series::large_krd) return krd_180;
  return point.length_letter == records::length::long_build   ? krd_l
         : point.length_letter == records::length::extra_long ? krd_e
                                                              : krd_s;
}

// KRD L has a TE and a TC maximum of its own, KRD 180 only a TE maximum. The minima are common to
// all variants.
TemperatureLimits limits_of(const Row& row, Variant variant) {
  const Real te_max = variant == krd_l ? row.te_max_l : variant == krd_180 ? row.te_max_180 : row.te_max;
  return {row.te_min, te_max, row.tc_min, variant == krd_l ? row.tc_max_l : row.tc_max};
}

Real highest_ratio(const Row& row, Variant variant) {
  return variant == krd_e ? 7 : row.ratio_max;
}

void test_pressures(LimitCheck& check, const Row& row, Variant variant) {
  // r1270 is tested in any case, the other refrigerants only when the common switch is set.
  if (row.medium != medium::r1270 && !every_refrigerant_has_pressure_limits) return;
  const Real suction = check.point.suction_pressure, discharge = check.point.discharge_pressure;
  if (row.difference_max > 0 && discharge - suction > 1e5f * row.difference_max)
    check.report(Limit::difference_above, {row.difference_max});
  // Both limits are tested on their own. r22 at 2 and 21 bar keeps its difference of 19 below 20,
  // but 21 is more than 10 · 2, so the ratio is reported.
  if (discharge > highest_ratio(row, variant) * suction)
    check.report(Limit::ratio_above, {highest_ratio(row, variant)});
}

/// The outline is cut where pressure ratio and pressure difference get too large.
void draw_envelope(LimitCheck& check, const Row& row, Variant variant, const TemperatureLimits& limits) {
  const Int medium = check.point.medium;
  const auto dew = [&](double pressure) {
    // The fallbacks are chosen to lose: -999 never wins the std::max calls below, and TC max in
    // the next lambda never lowers the std::min calls. A failed property call therefore leaves
    // that corner to the other bound.
    return refrig::temperature_at(Side::dew, medium, Real(pressure)).value_or(-999);
  };
  const auto bubble = [&](double pressure) {
    return refrig::temperature_at(Side::bubble, medium, Real(pressure)).value_or(limits.tc_max);
  };
  const double ratio = highest_ratio(row, variant);
  const double coldest = refrig::pressure_at(Side::dew, medium, limits.te_min).value_or(0);
  const double hottest = refrig::pressure_at(Side::bubble, medium, limits.tc_max).value_or(0);
  // Where the upper line enters at TE min and where it reaches TC max; without a line, the corner
  // of the plain rectangle.
  const Real left = row.upper ? row.upper.tc_at(limits.te_min) : limits.tc_max;
  const Real top = row.upper ? row.upper.te_at(limits.tc_max) : limits.te_min;

  Point corners[3] = {{limits.te_min, std::min(left, bubble(ratio * coldest))}, {}, {}};
  if (row.medium == medium::r717) {
    // Points on the upper line of r717, worked out beforehand: 0.7 · (-17.4) + 55.5 = 43.32, and
    // the line reaches 53 at TE -3.57. Whoever changes that line or TC max has to work them out
    // again.
    corners[1] = variant == krd_e ? Point{-11.78f, 47.25f} : Point{-17.4f, 43.32f};
    corners[2] = {-3.57f, limits.tc_max};
  } else if (row.medium == medium::r1270) {
    // Also taken from the upper line: 2.2 · (-60) + 132 = 0 at TE min, and 55, the TC max, at TE
    // -35.
    corners[0].tc = 0;
    corners[1] = corners[2] = {-35, limits.tc_max};
  } else if (row.difference_max == 0) {
    // With the ratio alone one cut is enough, so two corners coincide where the ratio limit
    // reaches TC max.
    corners[1] = corners[2] = {std::max(top, dew(hottest / ratio)), limits.tc_max};
  } else {
    const double difference = 1e5 * row.difference_max;
    // The suction pressure at which both limits hold at once: pd = ratio · ps and pd - ps =
    // difference. For r22 this is 20 / 9 = 2.22 bar, with 22.2 bar on the discharge side. Left of
    // this corner the ratio bounds the outline, right of it the difference.
    const double suction = difference / (ratio - 1);
    corners[1] = {std::max(top, dew(suction)), std::min(limits.tc_max, bubble(suction * ratio))};
    corners[2] = {std::max(corners[1].te, dew(hottest - difference)), limits.tc_max};
  }
  check.draw_corners(corners, {limits.te_max, row.lower.tc_at(limits.te_max)},
                     {row.lower.te_at(limits.tc_min), limits.tc_min});
  check.draw_reference_points(limits, row.lower);
}

/// Ammonia needs more cooling the higher the lift.
Int find_ammonia_region(LimitCheck& check, Variant variant, Int region, const TemperatureLimits& limits) {
  const Real te = check.point.te, tc = check.point.tc;
  // KRD E has just two regions and ignores the region passed in. At TE -10 the bound is 1.098 ·
  // (-10) + 47.516 = 36.5, so TC 36 is region 1 and TC 37 region 2.
  if (variant == krd_e) {
    check.draw_line(1, {-43.32f, 0}, {10, limits.tc_max});
    return tc <= 1.098f * te + 47.516f ? 1 : 2;
  }
  check.draw_line(2, {(limits.tc_min - 40) / 1.4f, limits.tc_min}, {(limits.tc_max - 40) / 1.4f, limits.tc_max});
  check.draw_line(3, {-44.5f, 1.5f}, {limits.tc_max - 46, limits.tc_max});
  if (variant != krd_180) check.draw_line(5, {limits.te_min, 15}, {limits.te_max, 15});
  // The higher region is asked first, since a point above both lines would otherwise end in region
  // 3. At TE -20 the bounds are 26 and 12: TC 30 is region 4, TC 20 region 3, and TC 10 keeps the
  // region found from the corners.
  return tc > te + 46 ? 4 : tc > 1.4f * te + 40 ? 3 : region;
}

/// Region from which on the pressure ratio is above 7.
void draw_ratio_7(LimitCheck& check, int number, const TemperatureLimits& limits) {
  const Int medium = check.point.medium;
  const auto coldest = refrig::pressure_at(Side::dew, medium, limits.te_min);
  const auto hottest = refrig::pressure_at(Side::bubble, medium, limits.tc_max);
  // If a property call fails the line is left out. The region does not suffer, as find_region
  // compares the pressures themselves.
  if (!coldest || !hottest) return;
  const auto tc = refrig::temperature_at(Side::bubble, medium, 7 * *coldest);
  const auto te = refrig::temperature_at(Side::dew, medium, *hottest / 7);
  if (tc && te) check.draw_line(number, {limits.te_min, *tc}, {*te, limits.tc_max});
}

// The region of a point that lies below none of the corners. The 2 for KRD L matters at the very
// edge: its TE max equals the first corner, for instance 15 for r22, and the strict comparison in
// find_region would leave a point at exactly 15 in region 1.
Int first_region(const Row& row, Variant variant) {
  constexpr Int classic[] = {medium::r12,  medium::r13,  medium::r22,   medium::r23,  medium::r114,
                             medium::r500, medium::r502, medium::r13b1, medium::r134a};
  if (row.medium == medium::r404n || row.medium == medium::r507n || row.medium == medium::r410n) return 3;
  if (row.medium == medium::r22 && variant == krd_180) return 3;
  return variant == krd_l && std::ranges::count(classic, row.medium) ? 2 : 1;
}

Int find_region(LimitCheck& check, const Row& row, Variant variant, const TemperatureLimits& limits) {
  const OperatingPoint& point = check.point;
  // A ratio of 0 avoids the division and keeps the tests for more than 7 from answering.
  const Real ratio = point.suction_pressure > 0 ? point.discharge_pressure / point.suction_pressure : 0;
  Int region = first_region(row, variant);
  const auto corners = std::ranges::find(region_corners, row.medium, &RegionCorners::medium);
  for (int k = 0; k < 2 && corners != std::end(region_corners); ++k) {
    const Point& corner = corners->corner[k];
    if (corner.te == unused_point.te) continue;
    check.draw_line(k + 1, corner, {corner.te, row.lower.tc_at(corner.te)});
    // The last matching corner wins, so the corners have to be listed from high to low TE. r22 in
    // a VLN at TC 50: TE 20 gives region 1, TE 10 region 2 and TE 0 region 3, before the ratio is
    // looked at.
    if (point.te < corner.te && point.tc <= corner.tc) region = k + 2;
  }
  switch (row.medium) {
    case medium::r717:
      return find_ammonia_region(check, variant, region, limits);
    case medium::r22:
      draw_ratio_7(check, 3, limits);
      return ratio > 7 ? 4 : region;
    case medium::r407n:
      draw_ratio_7(check, 2, limits);
      return ratio > 7 ? 3 : region;
    case medium::r23:
      return ratio > 7 ? 3 : region;
    case medium::r502:
      return ratio < 10 && point.tc <= 40 ? 3 : region;
    case medium::r410n:
      // r410n starts at 3 and drops to 2 below TE 5; this takes it back to 3, so region 2 remains
      // for ratios of 10 and more.
      return ratio < 10 ? 3 : region;
  }
  return region;
}

/// Head and oil cooling that the region needs.
void find_cooling(LimitCheck& check, const Row& row, Variant variant) {
  LimitFindings& found = check.found;
  const bool hot = found.region >= 3;
  if (variant == krd_180) {
    found.head_cooling = head_need::water;
    found.oil_cooling = oil_need::included;
  } else if (row.medium == medium::r717) {
    found.head_cooling = hot || variant == krd_e ? head_need::thermo_pump_or_water : head_need::air;
    found.oil_cooling = hot || variant == krd_e ? oil_need::included : oil_need::refrigerant_or_water;
  } else {
    found.head_cooling = found.region == 4 ? head_need::water : head_need::air;
    found.oil_cooling = found.region == 4 ? oil_need::refrigerant_or_water
                        : hot             ? oil_need::below_half_load
                                          : oil_need::none;
  }
  // A thermo pump needs warm liquid from the condenser.
  if (found.head_cooling == head_need::thermo_pump_or_water &&
      (check.point.condensing_temperature < 15 || check.point.which == Stage::low)) {
    // Water for the heads brings water for the oil with it, so both have to be changed together.
    found.head_cooling = head_need::water;
    found.oil_cooling = oil_need::water;
  }
  // Taking the smaller value relies on the numeric order of the oil_need constants. It stands last
  // so that it also covers the replacement above.
  if (check.point.model_number == "4") found.oil_cooling = std::min(found.oil_cooling, oil_need::included);
}

/// Ammonia machines may not run on few cylinders where the lift is high.
void note_ammonia_load(LimitCheck& check, Variant variant) {
  LimitFindings& found = check.found;
  // The highest region of each kind is restricted: 2 for KRD E, 4 for the others. A point without
  // a region passes both tests.
  if (found.region > (variant == krd_e ? 1 : 3)) {
    check.report(MachineLimit::restricted_region);
  }
  if (variant == krd_e && found.region == 2 && check.point.load < 50) {
    check.report(MachineLimit::low_load);
  }
}

}  // namespace

LimitFindings check_single_stage_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  const auto machine = find_machine(point.model_number, point.length_letter);
  if (!machine || (point.family_code != "VLN" && point.family_code != "KRD")) {
    return check.refuse(Limit::unknown_compressor);
  }
  const Variant variant = find_variant(point, *machine);
  const auto row = std::ranges::find(rows, limit_medium(point.medium), &Row::medium);
  if (row == std::end(rows)) return check.refuse(Limit::no_limits);
  const auto special = std::ranges::find(speeds, row->medium, &Speeds::medium);
  const Real speed_max = (special == std::end(speeds) ? other_speeds : *special).highest[variant];
  // Refused before the limits are formed; otherwise the marker in the TE max column would be taken
  // for a temperature.
  if (speed_max == no) return check.refuse(Limit::unknown_refrigerant);

  const TemperatureLimits limits = limits_of(*row, variant);
  // The sheet number contains the place of the row, counted from 1, and the variant. r22 stands
  // third and gets 3; a row inserted above it would shift its number and those of the rows that
  // follow.
  records::draw_limits(check.envelope, limits, limit_sheet(101, Int(row - rows) + 1, variant + 1));
  draw_envelope(check, *row, variant, limits);
  check.test_saturation(limits);
  test_pressures(check, *row, variant);
  if (check.inside() && check.test_below(row->upper)) check.test_above(row->lower);
  // Points outside get no region here, and so neither the cooling nor the first region's speed is
  // looked at below.
  if (check.inside()) found.region = find_region(check, *row, variant, limits);
  check.envelope.region = found.region;
  check.draw_pressures(26, 18);

  check.test_gas(row->discharge_max);
  check.test_speed(speed_min[variant], speed_max);
  const Real rpm = 60 * point.speed;
  // Speed comes per second: 14 per second is 840 rpm, which already counts, as both ends of the
  // band are included.
  if (point.model_number == "188" && rpm >= 840 && rpm <= 920) {
    check.report(MachineLimit::resonance);
  }
  if (found.region > 0) {
    if (found.region == 1 && row->medium != medium::r717) check.test_conditional_speed(first_region_speed[variant]);
    find_cooling(check, *row, variant);
  }
  check.test_belt_drive();
  if (point.drive_letter != records::drive::converter) check.note_minimum_load(140, row->discharge_max);
  if (row->medium == medium::r717) note_ammonia_load(check, variant);
  return found;
}

}  // namespace piston
