/*
 * Checks a BITZ compressor against the application diagram of its refrigerant and picks the motor
 * and cooling that the point needs. `check_bitz_limits` finds the row, draws it and tests the
 * rectangle and the two sloping edges; a point inside is then placed in a numbered region. That
 * region decides on the oil cooler and, with the motor flag, on the designation from `names`. Line
 * heights are cut to whole degrees in each comparison, so a point can count as above a line that
 * it lies just under.
 */
#include <algorithm>
#include <cmath>

#include "piston/limits/limit_check.h"
#include "piston/rating/machines.h"
#include "records/messages.h"

namespace piston {
namespace {

namespace message = records::message;
using records::stage_messages;

/// Application diagram of one refrigerant in °C.
struct Row {
  // Holds the code that `limit_medium` returns, not the other codes of the same refrigerant; a row
  // under one of those would not be found.
  Int medium;
  TemperatureLimits limits;
  Point outline[6];  // corners from the cold end up and over, then the line that bounds the envelope below
  // Points b and c must share their evaporating temperature, since `find_region` compares with
  // that of b alone while the diagram shows the line b-c.
  Point region[7];   // lines a-b, b-c, d-e and f-g
  Point reference[4];
  std::string_view designation;
};

// clang-format off
// refrigerant    TE min, max, TC min, max
constexpr Row rows[] = {
    {medium::r22,   {-30, 12.5f, 10, 63},
     {{-30, 44}, {-23, 55}, {-8.5f, 63}, {12.5f, 63}, {12.5f, 28}, {-2.5f, 10}},
     {{-23, 55}, {-5, 55}, {-5, 10}, {-30, 38}, {-5, 63}, {-30, 19.5f}, {-2, 63}},
     {{-22, 52}, {-22, 42}, {-10, 42}, {5, 42}}, "KP-100-3_0"},
    {medium::r404n, {-45.5f, 7.5f, 20, 55.5f},
     {{-45.5f, 42.5f}, {-41, 51}, {-16, 55.5f}, {7.5f, 55.5f}, {7.5f, 25}, {0, 20}},
     {{-10, 55.5f}, {-5, 45}, {-5, 20}, {-45.5f, 38}, {-37, 52}, {-43, 20}, {-27, 53.5f}},
     {{-43, 44}, {-37, 44}, {-20, 44}, {2, 44}}, "KP-100-3_0"},
    {medium::r507n, {-45, 7.5f, 20, 55.5f},
     {{-45.5f, 42.5f}, {-41, 51}, {-16, 55.5f}, {7.5f, 55.5f}, {7.5f, 25}, {0, 20}},
     {{-10, 55.5f}, {15, 45}, {15, 20}, {-45.5f, 38}, {-37, 52}, {-43, 20}, {-27, 53.5f}},
     {{-43, 44}, {-37, 44}, {-20, 44}, {2, 44}}, "KP-100-3_0"},
    {medium::r407n, {-25, 12.5f, 10, 62},
     {{-25, 52}, {-7.5f, 62}, {7.5f, 62}, {12.5f, 58.5f}, {12.5f, 27}, {-3, 10}},
     {{-19.5f, 55}, {-5, 55}, {-5, 10}, {-25, 45.5f}, {-7.5f, 62}, {-25, 31.5f}, {-6, 62}},
     {{-20, 52}, {-20, 44}, {-10, 44}, {4, 44}}, "KP-100-3_0"},
    {medium::r290,  {-40, 10, 10, 65},
     {{-40, 56}, {-30, 60}, {-10, 65}, {10, 65}, {10, 30}, {-10, 10}},
     {{-30, 60}, {-5, 60}, {-5, 15}, {-40, 40}, {-26.42f, 60.9f}, {-40, 23.5f}, {-14.57f, 63.86f}},
     {{-36, 52}, {-28, 52}, {-12, 52}, {4, 52}}, "KT-660-2"},
};

struct Name {
  // Views of literals, copied into a `Text<5>` on return, so a name may have five characters at
  // most, as "10.2Y" has.
  std::string_view model, with_large_motor, with_small_motor;
};
constexpr Name names[] = {
    {"4Z", "8.2Y",  "5.2Y"},  {"4V", "10.2Y", "6.2Y"},  {"4T", "12.2Y", "8.2Y"},  {"4P", "15.2Y", "10.2Y"},
    {"4N", "20.2Y", "12.2Y"}, {"4J", "22.2Y", "13.2Y"}, {"4H", "25.2Y", "15.2Y"}, {"4G", "30.2Y", "20.2Y"},
    {"6J", "33.2Y", "22.2Y"}, {"6H", "35.2Y", "25.2Y"}, {"6G", "40.2Y", "30.2Y"}, {"6F", "50.2Y", "40.2Y"},
};
// clang-format on

/// The maker's diagram has whole degrees.
Real height(const Line& line, Real te) {
  // Cuts toward zero: a line at 47.14 °C counts as 47, and a point at 47.1 °C is above it.
  return std::trunc(line.tc_at(te));
}

bool lies_above(const Line& line, const OperatingPoint& point) {
  return point.tc > height(line, point.te);
}

struct Region {
  Int number;
  bool large_motor;
};

Region find_region(const Row& row, Real te, Real tc) {
  const Point* const p = row.region;
  // On R22, -20/45 °C lies under d-e (about 48) and over f-g (35), which gives region 2 with the
  // small motor. At 0/50 °C the point is under both lines and warmer than b at -5 °C, so region 3
  // becomes 4 with the large motor.
  Int number = tc >= height(line_through(p[3], p[4]), te) ? 1 : 2;
  if (tc < height(line_through(p[5], p[6]), te)) number = 3;
  const bool large_motor = tc > height(line_through(p[0], p[1]), te) || te > std::trunc(p[1].te);
  if (large_motor && number == 3) number = 4;
  return {number, large_motor};
}

void draw_diagram(LimitCheck& check, const Row& row) {
  records::draw_limits(check.envelope, row.limits, row.designation);
  std::ranges::copy(row.outline, check.envelope.corner);
  const Point* const p = row.region;
  check.draw_line(1, p[0], p[1]);
  check.draw_line(2, p[1], p[2]);
  check.draw_line(3, p[3], p[4]);
  check.draw_line(4, p[5], p[6]);
  check.draw_reference_points(row.reference);
}

/// Cold suction gas cools the motor; hot gas needs an oil cooler.
bool needs_oil_cooler(const Row& row, Int region, const OperatingPoint& point) {
  if (region == 1) return true;
  // Regions 3 and 4 do without the cooler, and so does 0, the number of a point outside the
  // diagram.
  if (region != 2) return false;
  // Region 2 depends on the refrigerant: propane needs the cooler above 20 K superheat, R404 and
  // R507 above 0 °C suction gas, and the others in any case.
  if (row.medium == medium::r290) return point.suction_superheat > 20;
  const bool low_temperature = row.medium == medium::r404n || row.medium == medium::r507n;
  return !low_temperature || point.suction_temperature > 0;
}

}  // namespace

LimitFindings check_bitz_limits(const OperatingPoint& point) {
  LimitCheck check(point);
  LimitFindings& found = check.found;
  const auto row = std::ranges::find(rows, limit_medium(point.medium), &Row::medium);
  // Both refusals come before the drawing, so a diagram is entered only for a known refrigerant
  // and family.
  if (row == std::end(rows)) return check.refuse(Limit::unknown_refrigerant);
  if (point.family_code != "BITZ") return check.refuse(Limit::unknown_compressor);
  draw_diagram(check, *row);
  check.test_saturation(row->limits);
  const Point* const corner = row->outline;
  const Line left = line_through(corner[0], corner[1]);
  // Reports where the edge lies at the point's tc and at its te. For R22 at -28/50 °C the left
  // edge gives about -26.2 °C and 47 °C.
  if (lies_above(left, point)) check.report(Limit::outside_line, {left.te_at(point.tc), height(left, point.te)});
  // Takes the edge that rises from the second corner, or the next one if the second and third are
  // level. R22 rises from 55 to 63 °C, so its edge runs from -23/55 to -8.5/63.
  const int second = corner[2].tc - corner[1].tc >= 0.1f ? 1 : 2;
  const Line top = line_through(corner[second], corner[second + 1]);
  if (lies_above(top, point))
    check.report(Limit::outside_line, {std::trunc(top.te_at(point.tc)), height(top, point.te)});

  Region region = {};
  // Regions have a meaning only inside the limits. Outside, the number stays 0 and the flag false,
  // which leads to the small motor and the included oil cooling.
  if (check.inside()) region = find_region(*row, point.te, point.tc);
  found.region = check.envelope.region = region.number;
  found.head_cooling = head_need::air;
  found.oil_cooling =
      needs_oil_cooler(*row, region.number, point) ? oil_need::refrigerant_or_water : oil_need::included;
  if (region.large_motor) stage_messages.raise(message::stage::large_motor_needed);
  found.designation = find_bitz_designation(point.family_code, point.model_number,
                                            region.large_motor ? BitzMotor::large : BitzMotor::small)
                          .view();
  const bool low_temperature = row->medium == medium::r404n || row->medium == medium::r507n;
  // A message only: the findings keep the point as inside its limits.
  if (!low_temperature && region.number == 1 && point.suction_superheat > 20)
    stage_messages.raise(message::stage::superheat_too_high);
  return found;
}

Text<5> find_bitz_designation(std::string_view family_code, std::string_view model_number, BitzMotor motor) {
  // Padding is stripped, so a model from a fixed-width field matches too. "4Z" gives "8.2Y" with
  // the large motor and "5.2Y" with the small one; an unknown family, model or motor gives a
  // blank.
  const auto name = std::ranges::find(names, without_padding(model_number), &Name::model);
  if (without_padding(family_code) != "BITZ" || name == std::end(names)) return {};
  return motor == BitzMotor::large   ? name->with_large_motor
         : motor == BitzMotor::small ? name->with_small_motor
                                     : std::string_view();
}

}  // namespace piston
