/*
 * Checks TVLN and TKRD machines in two-stage duty and draws their envelope. Each refrigerant has a
 * row of limits and a set of region lines, and some of those lines also bound the larger machines.
 * Both entry points share test(); the older one first turns away input it has no limits for, and
 * afterwards replaces the region by a rule of its own. The outline has to be drawn before the
 * region is looked for, because the region lines are cut at one of its corners.
 */
#include <algorithm>
#include <optional>

#include "piston/limits/limit_check.h"
#include "piston/rating/machines.h"
#include "records/length_letters.h"
#include "records/messages.h"

namespace piston {
namespace {

// Indexes the speed tables directly. The TE maxima have three columns only, as TVLN and TKRD S
// share the first; column_of translates.
enum Variant { tvln, tkrd_s, tkrd_l, tkrd_180 };

constexpr Real no = -5;  // not offered

struct Row {
  Int medium;
  // The r22 values are crossings with the lower line: (48 - 77.5) / 1.75 = -16.857 for TC max, and
  // -22.562 and -29.837 for the two sloped region lines. If a line moves, they have to be worked
  // out again.
  Real te_max, te_max_l, te_max_180;  // °C: TVLN and TKRD S; TKRD L and E; TKRD 180
  Real tc_max, te_min, tc_min;
  Line lower;
  Real discharge_max;
  Real speed_max[4];  // rpm by variant
};

// clang-format off
// refrigerant    TE max: small L       180        TC max  TE, TC min  lower line  discharge speed max
constexpr Row rows[] = {
    {medium::r22,   -16.8571f, -22.5619f, -29.8373f, 48, -55, 10, {1.75, 77.5},  120, {1800, 1800, 1200, 750}},
    {medium::r134a, -4.2105f,  -10.9803f, no,        65, -40, 10, {1.9, 73},     130, {1800, 1500, 1200, no}},
    {medium::r717,  -10,       -10,       -10,       45, -45, 10, {1.55, 55},    150, {1800, 1500, 1500, 1000}},
    {medium::r404n, -36.0253f, -36.0253f, no,        41, -60, 10, {2.526, 131},  120, {1800, 1500, 1200, no}},
    {medium::r507n, -36.0253f, -36.0253f, no,        40, -60, 10, {2.526, 131},  120, {1800, 1500, 1200, no}},
    {medium::r410n, -36.0253f, -36.0253f, no,        40, -60, 10, {2.526, 131},  120, {1800, 1500, 1200, no}},
    {medium::r290,  -16.8715f, -22.6494f, -22.6494f, 53, -57, 12, {1.79, 83.2},  150, {1800, 1500, 1200, 750}},
    {medium::r600a, 3.1818f,   -3.1522f,  no,        92, -28, 42, {2.2, 85},     150, {1800, 1500, 1200, no}},
    {medium::r407n, -13.2857f, -19,       no,        43, -50, 5,  {1.75, 66.25}, 120, {1800, 1500, 1200, no}},
    {medium::r1270, -30,       -30,       no,        45, -60, 15, {},            120, {1800, 1500, 1500, no}},
    {medium::r12,   -20,       -20,       no,        65, -45, 20, {},            130, {1800, 1500, 1200, no}},
    {medium::r502,  -22,       -22,       no,        44, -60, 20, {},            120, {1800, 1500, 1200, no}},
};

/// The regions of the envelope: region k lies below line k and above line k + 1.
struct Regions {
  Int medium;
  // Unused places stay empty and are skipped. A flat first line repeats the TC max of the
  // refrigerant's row, so the two have to be changed together.
  Line line[4];
  int bounds[3];  // how many of the lines bound the machines, in the order of the TE maxima
};
constexpr Regions regions[] = {
    {medium::r22,   {{0, 48}, {-4.3, -59}, {-4.4, -106}},                {0, 2, 3}},
    {medium::r134a, {{0, 65}, {-3.2, 17}, {-3.5, -25}},                  {0, 2, 4}},
    {medium::r717,  {{-7, -30.5}, {-7, -125}},                           {1, 1, 1}},
    {medium::r404n, {{0, 41}, {0, 32}},                                  {0, 0, 0}},
    {medium::r507n, {{0, 40}, {0, 32}},                                  {0, 0, 0}},
    {medium::r410n, {{0, 40}, {0, 32}},                                  {0, 0, 0}},
    {medium::r290,  {{0, 53}, {-4.4, -57}, {-4.27, -100.8}, {0, 45}},    {1, 2, 4}},
    {medium::r600a, {{0, 92}, {-7, 56}, {-7, -5}},                       {1, 2, 4}},
    {medium::r407n, {{0, 43}, {-5.25, -67.25}, {-4.15, -86.9}, {0, 34}}, {0, 2, 4}},
    {medium::r1270, {{-6, -165}},                                        {1, 1, 1}},
    {medium::r12,   {{0, 65}},                                           {0, 0, 0}},
    {medium::r502,  {{-4, -68}},                                         {1, 1, 1}},
};
// clang-format on

const Regions& regions_of(const Row& row) {
  // The result is used without a test, so each refrigerant in `rows` needs an entry in `regions`.
  return *std::ranges::find(regions, row.medium, &Regions::medium);
}

constexpr Real speed_min[] = {900, 700, 700, 450};  // rpm by variant

int column_of(Variant variant) {
  return variant == tkrd_180 ? 2 : variant == tkrd_l ? 1 : 0;
}

/// Where two lines cross, if they do.
std::optional<Point> crossing(const Line& a, const Line& b) {
  // Parallel lines are turned away because the next step divides by the difference of the slopes.
  // The second r22 line and the lower line give (77.5 + 59) / (-4.3 - 1.75) = -22.56, with TC
  // 38.0.
  if (!a || !b || a.slope == b.slope) return {};
  const double te = (b.intercept - a.intercept) / (a.slope - b.slope);
  return Point{Real(te), a.tc_at(te)};
}

void draw_envelope(LimitCheck& check, const Row& row, int bounds, const TemperatureLimits& limits) {
  const Line(&upper)[4] = regions_of(row).line;
  const Point corner = {limits.te_min, limits.tc_max};
  Point top = {limits.te_max, limits.tc_max}, right = top;
  for (int k = 0; k < bounds && k < 4; ++k) {
    // Flat lines are left to TC max. Of the sloped ones the last within `bounds` decides: r22 in a
    // TKRD L has two bounds, so the outline leaves TC max at (48 + 59) / -4.3 = -24.9 and meets
    // the lower line at -22.56.
    if (upper[k].slope == 0) continue;
    top.te = upper[k].te_at(limits.tc_max);
    right = crossing(upper[k], row.lower).value_or(right);
  }
  const Real bottom = row.lower ? row.lower.te_at(limits.tc_min) : limits.te_min;
  check.draw_corners({corner, corner, corner}, right, {bottom, limits.tc_min});
  // find_region reads this corner to cut a flat first line, so it must be set before.
  check.envelope.corner[3] = top;
  check.draw_reference_points(limits, row.lower);
}

/// The region of the point: the last line that it lies below.
Int find_region(LimitCheck& check, const Row& row, const TemperatureLimits& limits) {
  const OperatingPoint& point = check.point;
  const Line(&lines)[4] = regions_of(row).line;
  Int region = 0;
  for (int k = 0; k < 4; ++k) {
    const Line& line = lines[k];
    if (!line) continue;
    // In r290 the flat fourth line splits only what lies below the third. At TE -25 and TC 40 the
    // point is under the second line (53) but over the third (6), so it stays in region 2 although
    // 40 is below 45.
    const bool stays = row.medium == medium::r290 && k == 3 && region == 2;
    // A point on the line counts as below it. r22 at TE -30 and TC 35: the lines stand at 48, 70
    // and 26, so the region is 2.
    if (point.tc <= line.tc_at(point.te) && !stays) region = k + 1;
    Point end = crossing(line, row.lower).value_or(Point{limits.te_max, line.tc_at(limits.te_max)});
    Point start = {limits.te_min, Real(line.intercept)};
    if (line.slope != 0) {
      start = {line.te_at(limits.tc_max), limits.tc_max};
    } else {
      // A flat line ends where the line before it cuts it off; the first has none before it and
      // takes the corner of the outline.
      const Real cut =
          k == 0 ? check.envelope.corner[3].te : crossing(line, lines[k - 1]).value_or(Point{limits.te_max, 0}).te;
      end.te = std::min(end.te, cut);
    }
    // A line that ends at TE max is already the edge of the outline for this machine, so only
    // those ending clearly before it are drawn.
    if (end.te < limits.te_max - 0.1f) check.draw_line(k + 1, start, end);
  }
  return region;
}

LimitFindings test(LimitCheck& check) {
  const OperatingPoint& point = check.point;
  LimitFindings& found = check.found;
  const bool large = point.family_code == "TKRD";
  const auto machine = find_machine(point.model_number, point.length_letter);
  if (!machine || (!large && point.family_code != "TVLN")) return check.refuse(Limit::unknown_compressor);
  const auto row = std::ranges::find(rows, limit_medium(point.medium), &Row::medium);
  if (row == std::end(rows)) return check.refuse(Limit::no_limits);
  const Variant variant =
      !large                                 ? tvln
      : machine->series == series::large_krd ? tkrd_180
      : point.length_letter == records::length::long_build || point.length_letter == records::length::extra_long
          ? tkrd_l
          : tkrd_s;
  const Real speed_max = row->speed_max[variant];
  if (speed_max == no) return check.refuse(Limit::unknown_refrigerant);

  const int column = column_of(variant);
  const int bounds = regions_of(*row).bounds[column];
  const Real te_max[] = {row->te_max, row->te_max_l, row->te_max_180};
  const TemperatureLimits limits = {row->te_min, te_max[column], row->tc_min, row->tc_max};
  // As in the single-stage check, the place of the row is part of the sheet number, so new rows
  // belong at the end.
  records::draw_limits(check.envelope, limits, limit_sheet(103, Int(row - rows) + 1, 0));
  draw_envelope(check, *row, bounds, limits);
  check.test_saturation(limits);
  if (check.inside()) check.test_above(row->lower);
  // Runs for points outside the limits too, so these also get a region and cooling if they lie
  // below a line.
  found.region = find_region(check, *row, limits);
  check.envelope.region = found.region;
  // R22 and ammonia have regions for the smaller machines only.
  const bool by_variant = row->medium == medium::r22 || row->medium == medium::r717;
  // Tests the next line, the one that the point is not below. Region 0 means above the first line.
  // r22 in a TKRD 180 needs region 3; a point in region 2 is held against line[2]. The index stays
  // in range, as these bounds are at most 3.
  if (check.inside() && (found.region == 0 || (by_variant && found.region < bounds))) {
    check.test_below(regions_of(*row).line[found.region]);
  }

  check.test_gas(row->discharge_max);
  check.test_speed(speed_min[variant], speed_max);
  if (found.region > 0) {
    const bool ammonia = row->medium == medium::r717;
    // The table allows 1000 rpm here; region 1 is held against 750 as well.
    if (ammonia && variant == tkrd_180 && found.region == 1) check.test_conditional_speed(750);
    found.head_cooling = variant == tkrd_180 ? head_need::water
                         : ammonia           ? head_need::thermo_pump_or_water
                                             : head_need::air;
    found.oil_cooling = variant == tkrd_180 || ammonia ? oil_need::included
                        : large                        ? oil_need::refrigerant_or_water
                                                       : oil_need::none;
  }
  check.test_belt_drive();
  if (point.drive_letter != records::drive::converter) check.note_minimum_load(140, row->discharge_max);
  return found;
}

/// R12 and R502 have their second region where condensing is warm, not where it is cold.
Int older_region(const OperatingPoint& point) {
  constexpr Line r502_line = {-4, -112};
  // For r502 the line matters below TC 37. At TE -36 it stands at 144 - 112 = 32, so TC 35 is
  // region 2; at TE -38 it stands at 40 and the same TC is region 1.
  const bool warm = point.medium == medium::r12 ? point.tc > 40 : point.tc > 37 || point.tc > r502_line.tc_at(point.te);
  return warm ? 2 : 1;
}

/// Input that the older check has no limits for is an error.
void test_older(LimitCheck& check) {
  const OperatingPoint& point = check.point;
  // Raises the message and sets the limit by itself, since this path has to report input that
  // test() would only refuse.
  const auto refuse = [&](Limit limit, records::Message error, auto... values) {
    records::stage_messages.raise(error, values...);
    check.found.limit = limit;
  };
  namespace error = records::message::stage;
  const bool large = point.family_code == "TKRD";
  const auto machine = find_machine(point.model_number, point.length_letter);
  if (!machine || (!large && point.family_code != "TVLN"))
    return refuse(Limit::unknown_compressor, error::compressor_unknown);
  if (point.medium != medium::r12 && point.medium != medium::r502)
    return refuse(Limit::no_limits, error::refrigerant_unknown, Real(point.medium));
  // Matters for TKRD only: short and long builds are accepted, other letters are an invalid
  // combination.
  const bool listed =
      point.length_letter == records::length::short_build || point.length_letter == records::length::long_build;
  if (large && (machine->series == series::large_krd || !listed))
    return refuse(Limit::unknown_refrigerant, error::combination_invalid);

  test(check);
  // Region 0 is kept, so a point above the first line does not gain a region. The cooling found by
  // test() stays valid, as for these two refrigerants it does not depend on which region it is.
  if (check.found.region > 0) check.envelope.region = check.found.region = older_region(point);
}

}  // namespace

LimitFindings check_two_stage_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  return test(check);
}

LimitFindings check_older_two_stage_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  test_older(check);
  // Must follow test_older, as it works on the findings collected there.
  return check.sum_up();
}

}  // namespace piston
