/*
 * Judges a compressor of the second brand against its envelope on one of two paths, which both
 * begin with `begin_check` and end with the findings of its `LimitCheck`. `check_kesto_limits`
 * picks a sheet of pressures by model and speed, and `OutlineCheck` turns these into saturation
 * temperatures of the refrigerant, draws them and tests the point against them.
 * `check_kesto_nrv_limits` starts from ten corners in °C, converts them for a refrigerant without
 * its own, and looks for the broken side only when the rating has warned. The messages of the
 * rating in `stage_messages` must be read before the `LimitCheck` exists, since its start clears
 * them. A model without a table row is refused before anything is drawn.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "models/type_codes.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/common/model_volumes.h"
#include "screw/limits/limits_by_family.h"
#include "screw/limits/refrigerant_limits.h"
#include "screw/rating/kesto_answer.h"

namespace screw {
namespace {

namespace message = records::message;
using records::stage_messages;
namespace medium = records::medium;
using records::Line;
using records::line_through;
using records::TemperaturePair;
using refrig::Side;

/// One model of the second brand, named as its NRV twin, in a range of speed: pressures in psia, for R22 also three
/// lines in °C that part the envelope.
struct Sheet {
  // One or more names parted by blanks, of which `holds_word` must find one: "283E 283X" serves
  // both models.
  std::string_view models;
  // False for the sheet below 36 1/s, true from there on. `find_sheet` needs both rows of a model,
  // or half of its speeds end as an unknown compressor.
  bool fast;
  // Six corners by index, from the lowest suction pressure over the top to the right side and down
  // to where suction and discharge are equal. The order matters: `OutlineCheck` takes neighbours
  // as the ends of a side, and the last corner as the start of the closing side.
  Real corner_suction[6], corner_discharge[6];
  // Three points that make two lines, from the first to the second and on to the third. Where the
  // last two are the same point there is only one line.
  Real line_suction[3], line_discharge[3];
  // Each is tc = slope * te + intercept, ordered from the lowest to the highest. A model with
  // fewer borders repeats one: the three of 120S are equal, so its zone is either 1 or 4.
  Line zones[3];
};

// clang-format off
constexpr Sheet sheets[] = {
    {"283S", false, {1, 110, 110, 110, 150, 150}, {362, 362, 362, 362, 328, 150},
     {1, 110, 110}, {55, 166, 362}, {{1.1727, 6.715}, {1.1767, 20.775}, {1.1812, 30.556}}},
    {"283S", true, {1, 100, 100, 100, 150, 150}, {362, 362, 362, 362, 320, 150},
     {1, 100, 100}, {55, 160, 362}, {{1.1727, 11.2776}, {1.1767, 25.3519}, {1.1812, 35.151}}},
    {"283L", false, {1, 40, 50, 110, 150, 150}, {316, 362, 362, 268, 260, 150},
     {1, 110, 110}, {55, 163, 268}, {{1.1827, 13.3002}, {1.1766, 26.331}, {1.2877, 38.7043}}},
    {"283L", true, {1, 41.6f, 60, 100, 150, 150}, {289, 340, 300, 260, 221, 150},
     {1, 100, 100}, {55, 154, 260}, {{1.1827, 17.8996}, {1.1766, 30.908}, {1.2877, 43.7171}}},
    {"283E 283X", false, {1, 10, 42.5f, 57.5f, 150, 150}, {300, 380, 310, 240, 180, 150},
     {1, 117, 117}, {20, 203, 203}, {{1.1827, 13.3002}, {1.1766, 26.331}, {1.2877, 38.7043}}},
    {"283E 283X", true, {1, 10, 42.5f, 57.5f, 150, 150}, {300, 380, 310, 240, 180, 150},
     {1, 117, 117}, {20, 203, 203}, {{1.1827, 17.8996}, {1.1766, 30.908}, {1.2877, 43.7171}}},
    {"355S", false, {1, 80, 80, 120, 150, 150}, {400, 400, 230, 230, 250, 150},
     {1, 50, 50}, {20, 100, 400}, {{1.1727, 6.715}, {1.1751, 15.5329}, {1.2744, 28.2387}}},
    {"355S", true, {1, 62, 70, 70, 150, 150}, {400, 400, 380, 200, 200, 150},
     {1, 40, 40}, {20, 80, 400}, {{1.1727, 11.2776}, {1.1751, 20.1039}, {1.2744, 33.1959}}},
    {"355L", false, {1, 28, 80, 120, 150, 150}, {400, 400, 230, 230, 250, 150},
     {1, 50, 50}, {20, 100, 315}, {{1.1649, 10.9052}, {1.1698, 26.2366}, {1.2673, 37.4705}}},
    {"355L", true, {1, 10, 70, 70, 150, 150}, {400, 400, 245, 205, 205, 150},
     {1, 40, 40}, {20, 80, 290}, {{1.1649, 15.4364}, {1.1698, 30.787}, {1.2673, 42.4004}}},
    {"355E 355X", false, {1, 10, 50, 105, 150, 150}, {325, 325, 200, 200, 155, 150},
     {1, 50, 50}, {10, 100, 200}, {{1.1773, 15.8834}, {1.1848, 33.385}, {1.2984, 45.7918}}},
    {"355E 355X", true, {1, 35, 50, 130, 150, 150}, {325, 200, 185, 172, 155, 150},
     {1, 40, 40}, {20, 80, 192}, {{1.1773, 20.4637}, {1.1848, 37.9945}, {1.2984, 50.8433}}},
    {"193S", false, {1, 110, 120, 120, 150, 150}, {360, 360, 360, 360, 340, 150},
     {1, 110, 110}, {55, 166, 360}, {{1.17, 16.1867}, {1.28, 23.8889}, {1.28, 23.8889}}},
    {"193S", true, {1, 100, 110, 110, 150, 150}, {360, 360, 360, 360, 325, 150},
     {1, 100, 100}, {60, 155, 360}, {{1.17, 16.855}, {1.28, 24.957}, {1.28, 24.957}}},
    {"193L", false, {1, 32, 60, 60, 150, 150}, {325, 360, 360, 290, 250, 150},
     {1, 100, 100}, {56, 156, 270}, {{1.176, 22.72}, {1.176, 33.0667}, {1.176, 33.0667}}},
    {"193L", true, {1, 50, 50, 90, 150, 150}, {300, 360, 275, 250, 210, 150},
     {1, 90, 90}, {60, 145, 250}, {{1.29, 23.398}, {1.29, 34.174}, {1.29, 34.174}}},
    {"233S", false, {1, 110, 124, 124, 150, 150}, {360, 360, 360, 360, 340, 150},
     {1, 110, 110}, {55, 155, 360}, {{1.176, 9.98}, {1.176, 20.4333}, {1.286, 29.521}}},
    {"233S", true, {1, 100, 110, 110, 150, 150}, {360, 360, 360, 360, 325, 150},
     {1, 100, 100}, {60, 155, 360}, {{1.176, 10.6536}, {1.176, 21.1111}, {1.286, 30.635}}},
    {"233L", false, {1, 32, 55, 55, 150, 150}, {325, 360, 360, 360, 260, 150},
     {1, 110, 110}, {55, 166, 250}, {{1.176, 12.92}, {1.176, 26.3111}, {1.271, 35.312}}},
    {"233L", true, {1, 50, 50, 100, 150, 150}, {300, 360, 305, 265, 240, 150},
     {1, 100, 100}, {60, 155, 265}, {{1.176, 13.595}, {1.176, 26.996}, {1.271, 36.365}}},
    {"233E", false, {1, 20, 55, 55, 150, 150}, {310, 370, 260, 260, 192, 150},
     {1, 120, 120}, {20, 210, 210}, {{1.174, 17.208}, {1.174, 31.883}, {1.282, 42.806}}},
    {"233E", true, {1, 20, 50, 100, 150, 150}, {300, 345, 235, 222, 195, 150},
     {1, 120, 120}, {20, 210, 210}, {{1.174, 17.818}, {1.174, 32.56}, {1.282, 43.903}}},
    {"120S", false, {1, 60, 60, 60, 100, 100}, {350, 350, 350, 350, 326, 100},
     {1, 100, 100}, {54, 160, 160}, {{1.28, 13.222}, {1.28, 13.222}, {1.28, 13.222}}},
    {"120S", true, {1, 60, 60, 60, 100, 100}, {350, 350, 350, 350, 326, 100},
     {1, 100, 100}, {54, 160, 160}, {{1.28, 14.31}, {1.28, 14.31}, {1.28, 14.31}}},
    {"120E", false, {1, 60, 60, 60, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 24.6}, {1.28, 24.6}, {1.28, 24.6}}},
    {"120E", true, {1, 60, 100, 100, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 25.666}, {1.28, 25.666}, {1.28, 25.666}}},
    {"120L", false, {1, 60, 60, 60, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 18.555}, {1.28, 18.555}, {1.28, 18.555}}},
    {"120L", true, {1, 60, 100, 100, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 19.644}, {1.28, 19.644}, {1.28, 19.644}}},
    {"120M", false, {1, 60, 60, 60, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 13.0888}, {1.28, 13.0888}, {1.28, 13.0888}}},
    {"120M", true, {1, 60, 100, 100, 100, 100}, {350, 350, 350, 350, 325, 100},
     {1, 100, 100}, {55, 155, 155}, {{1.28, 14.1778}, {1.28, 14.1778}, {1.28, 14.1778}}},
    {"151S", false, {1, 68, 94, 110, 150, 150}, {400, 359, 350, 350, 350, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 14.042}, {1.275, 14.042}, {1.275, 14.042}}},
    {"151S", true, {1, 68, 94, 110, 150, 150}, {400, 359, 350, 350, 350, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 15.1111}, {1.275, 15.1111}, {1.275, 15.1111}}},
    {"151M", false, {1, 57, 71, 96, 150, 150}, {400, 358, 330, 330, 330, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 17.583}, {1.275, 17.583}, {1.275, 17.583}}},
    {"151M", true, {1, 57, 71, 96, 150, 150}, {400, 358, 330, 330, 330, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 18.653}, {1.275, 18.653}, {1.275, 18.653}}},
    {"151L", false, {1, 43, 60, 90, 150, 150}, {400, 338, 300, 300, 300, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 22.986}, {1.275, 22.986}, {1.275, 22.986}}},
    {"151L", true, {1, 43, 60, 90, 150, 150}, {400, 338, 300, 300, 300, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 24.0555}, {1.275, 24.0555}, {1.275, 24.0555}}},
    {"151E", false, {1, 28, 60, 86, 150, 150}, {400, 306, 279, 279, 274, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 28.279}, {1.275, 28.279}, {1.275, 28.279}}},
    {"151E", true, {1, 28, 60, 86, 150, 150}, {400, 306, 279, 279, 274, 150},
     {1, 150, 150}, {20, 254, 254}, {{1.275, 29.333}, {1.275, 29.333}, {1.275, 29.333}}},
};
// clang-format on

constexpr Real psia = 1 / 0.00014503f;                  // Pa
// The upper right corner of the frame for all sheets. The corners must not exceed it, since
// `test_saturation` judges by the frame first.
constexpr Real suction_max = 150, discharge_max = 400;  // psia
// The least pressure at which carbon dioxide has a liquid to be in balance with. The sheets begin
// at 1 psia, far below it.
constexpr Real triple_point = 76.58f;                   // psia, of carbon dioxide

/// The NRV name of a compressor: KLR 24 is NRV 120S.
std::string twin_of(const OperatingPoint& point) {
  // Only a blank length letter leads to the twin. With a letter, or with a size that
  // `kesto_models` doesn't hold, the name is put together from size and letter as it stands.
  const auto twin = std::ranges::find(kesto_models, point.model_number.view(), &KestoModel::size);
  if (point.length_letter.blank() && twin != kesto_models.end()) return std::string(twin->model);
  return records::size_and_length(point);
}

// Gives null for a model without a sheet, which the caller must test. The speed of the point is in
// 1/s, so the border of 36 is 2160 rpm: a motor at 2950 rpm, or 49.2 1/s, takes the fast sheet,
// and exactly 36 does too.
const Sheet* find_sheet(const OperatingPoint& point) {
  constexpr Real fast_from = 36;  // 1/s
  const std::string model = twin_of(point);
  const auto row = std::ranges::find_if(sheets, [&](const Sheet& row) {
    return row.fast == (point.speed >= fast_from) && models::holds_word(row.models, model);
  });
  return row == std::end(sheets) ? nullptr : row;
}

// Holds one sheet in the temperatures of one refrigerant. The constructor does the whole
// conversion, so `draw` and `test` only read its results and don't depend on each other. It keeps
// references to the check and the sheet, which must both outlive it.
class OutlineCheck {
 public:
  OutlineCheck(LimitCheck& check, const Sheet& sheet);
  void draw();
  void test();

 private:
  // Raises the pressure to `least_` before converting it from psia to Pa: 150 psia are about 10.3
  // bar. A pressure without a saturation temperature gives -999, which then stands in the outline
  // as an ordinary corner.
  Real celsius(Side side, Real pressure) const {
    return refrig::temperature_at(side, check_.point.medium, psia * std::max(pressure, least_)).value_or(-999);
  }
  // Evaporating temperatures belong to the dew side and condensing ones to the bubble side. For a
  // blend with glide the two differ at one pressure, so the corner of 150 and 150 psia doesn't
  // have te equal to tc.
  TemperaturePair point(Real suction, Real discharge) const {
    return {celsius(Side::dew, suction), celsius(Side::bubble, discharge)};
  }
  void draw_zones();

  LimitCheck& check_;
  const Sheet& sheet_;
  // Zero leaves each pressure as the sheet gives it. It must have its final value before the first
  // call of `point`, which reads it through `celsius`.
  Real least_ = 0;  // psia
  records::TemperatureLimits limits_ = {};
  TemperaturePair outline_[7];  // back to the lower left corner
  // The lower side, from the last corner of the sheet back to the lower left corner of the frame.
  // The point must lie above it, and the borders of the zones start on it.
  Line closing_;
};

// The order of the steps counts: the least pressure first, then the frame, then the outline, whose
// seventh point comes from the frame, and last the closing line through points six and seven.
OutlineCheck::OutlineCheck(LimitCheck& check, const Sheet& sheet) : check_(check), sheet_(sheet) {
  const Int code = check.point.medium;
  if (code == medium::r744 || code == medium::r744l || code == medium::r744d) least_ = triple_point;
  // The frame doesn't come from the sheet: it runs from 1 psia suction and 2 psia discharge to the
  // largest pressures. For carbon dioxide both low values rise to the triple point, so te and tc
  // begin at the same pressure.
  const TemperaturePair lowest = point(1, 2), highest = point(suction_max, discharge_max);
  limits_ = {lowest.te, highest.te, lowest.tc, highest.tc};
  for (int i = 0; i < 6; ++i) outline_[i] = point(sheet.corner_suction[i], sheet.corner_discharge[i]);
  outline_[6] = {limits_.te_min, limits_.tc_min};
  closing_ = line_through(outline_[5], outline_[6]);
}

void OutlineCheck::draw() {
  constexpr int pressures = 7;
  records::draw_limits(check_.envelope, limits_, "");
  // The seventh point is left out here, as it consists of the two minimums that `draw_limits` has
  // already been given.
  std::copy_n(outline_, 6, check_.envelope.corner);
  TemperaturePair line[3];
  for (int i = 0; i < 3; ++i) line[i] = point(sheet_.line_suction[i], sheet_.line_discharge[i]);
  records::draw_line(check_.envelope, 1, pressures, line[0], line[1]);
  // In the sheets of 120S the second and third point are both 100 and 160 psia, so a second line
  // would have no length. For 283S it rises at constant suction from 166 to 362 psia.
  if (sheet_.line_discharge[1] != sheet_.line_discharge[2]) {
    records::draw_line(check_.envelope, 2, pressures, line[1], line[2]);
  }
  // A reference into the envelope, so the additions below are the result. It is set to 1 before
  // the early return: refrigerants other than R22 have no borders and stay in zone 1.
  Int& zone = check_.envelope.zone;
  zone = 1;
  if (check_.point.medium != medium::r22) return;
  draw_zones();
  // Adds one for each border that the point lies under, so zone 1 is above all of them and 4 below
  // all. For the slow 283S at te -10 the borders are at -5.0, 9.0 and 18.7: tc 15 lies under one
  // and is in zone 2, tc 5 lies under two and is in zone 3.
  for (const Line& border : sheet_.zones) zone += check_.point.tc < border.tc_at(check_.point.te);
}

/// Each line runs from the closing side to the first other side that it meets.
void OutlineCheck::draw_zones() {
  constexpr int zone_border = 8;
  for (int i = 0; i < 3; ++i) {
    const Line& line = sheet_.zones[i];
    // Where both lines have the same tc: the difference of the intercepts over that of the slopes.
    // A crossing left of the frame is moved to its edge in the next step, and tc is then taken
    // from the border itself.
    const double start = (closing_.intercept - line.intercept) / (line.slope - closing_.slope);
    const Real te = std::max(Real(start), limits_.te_min);
    // Used when no side is met. The loop passes over upright sides, so a border that leaves
    // through the right side at 150 psia ends here, and `te_max` is the temperature of just that
    // pressure.
    TemperaturePair end = {limits_.te_max, line.tc_at(limits_.te_max)};
    for (int k = 0; k < 5; ++k) {
      const TemperaturePair &a = outline_[k], &b = outline_[k + 1];
      // An upright side has no slope, and `line_through` would divide by zero. Corners that
      // coincide are passed over for the same reason.
      if (!(b.te > a.te)) continue;
      const Line side = line_through(a, b);
      const Real crossing = Real((side.intercept - line.intercept) / (line.slope - side.slope));
      // Two lines that aren't parallel meet somewhere, but only a crossing between the ends of the
      // side counts. The search then stops, so a border that would enter the outline again isn't
      // drawn a second time.
      if (crossing < a.te || crossing > b.te) continue;
      end = {crossing, line.tc_at(crossing)};
      break;
    }
    // Places 1 and 2 belong to the lines of pressure that `draw` has set, so the borders take 3 to
    // 5.
    records::draw_line(check_.envelope, 3 + i, zone_border, {te, line.tc_at(te)}, end);
  }
}

// Tests the frame first, then the top, then the closing side. Four sides are enough for the top,
// because the fifth is upright in every sheet.
void OutlineCheck::test() {
  const OperatingPoint& at = check_.point;
  check_.test_saturation(limits_);
  for (int k = 0; k < 4; ++k) {
    const TemperaturePair &a = outline_[k], &b = outline_[k + 1];
    // A side binds only between its own ends, because the top may fall in steps and its lines must
    // not reach over other sides. Both ends count: in the slow 355S the top drops from 400 to 230
    // psia at 80 psia suction, and a point exactly there is held to the lower one too.
    if (at.te >= a.te && at.te <= b.te && b.te > a.te) check_.test_below(line_through(a, b));
  }
  check_.test_above(closing_);
}

// --- Under the names NRV ------------------------------------------------------------------------------------------

/// Corners in °C round the outline: the lower left one, up the left side, over the top, down to the bottom line. Where
/// a refrigerant has none, it takes those of ammonia at the same pressures.
struct NrvOutline {
  std::string_view model;
  // te and tc of one index make a corner, and there must be ten. A simpler outline repeats a
  // corner: for 120S the sixth to the ninth are all te 30 and tc 40. The checks of the sides rely
  // on such repeats to pass over sides of no length.
  Real te[10], tc[10];
};

// clang-format off
constexpr NrvOutline outlines_717[] = {
    {"120S", { -59, -59, -44,  21,  30,  30,  30,  30,  30, -35}, { -25,  24,  60,  60,  55,  40,  40,  40,  40, -25}},
    {"120M", { -59, -59, -44,  10,  30,  30,  30,  30,  30, -35}, { -25,  24,  60,  60,  52,  40,  40,  40,  40, -25}},
    {"120L", { -59, -59, -41,   5,  30,  30,  30,  30,  30, -35}, { -25,  24,  60,  60,  47,  40,  40,  40,  40, -25}},
    {"120E", { -59, -59, -40,  -4,  29,  29,  29,  29,  29, -35}, { -25,  24,  60,  60,  40,  39,  39,  39,  39, -25}},
    {"151S", { -59, -59, -44,   8,  30,  30,  30,  30,  30, -35}, { -25,  10,  60,  60,  58,  58,  58,  58,  40, -25}},
    {"151M", { -59, -59, -44,  -4,  30,  30,  30,  30,  30, -35}, { -25,   5,  60,  60,  54,  54,  54,  54,  40, -25}},
    {"151L", { -56, -56, -43, -10,  30,  30,  30,  30,  30, -35}, { -25,  32,  60,  60,  48,  48,  48,  48,  40, -25}},
    {"151E", { -56, -56, -42, -21,  30,  30,  30,  30,  30, -35}, { -25,  32,  60,  60,  43,  43,  43,  43,  40, -25}},
    {"193S", { -59, -59, -40,  19,  19,  19,  19,  19,  19, -35}, { -25,  15,  53,  53,  53,  53,  53,  53,  42, -25}},
    {"193L", { -59, -59, -40,  -8,  18,  18,  18,  18,  18, -35}, { -25,   4,  53,  53,  51,  51,  51,  51,  44, -25}},
    {"233S", { -58, -58, -44,   9,  15,  15,  15,  15,  15, -35}, { -25,   6,  60,  60,  35,  25,  25,  25,  25, -25}},
    {"233L", { -56, -56, -44, -10,  15,  15,  15,  15,  15, -35}, { -25,  32,  60,  60,  34,  25,  25,  25,  25, -25}},
    {"233E", { -56, -56, -44, -26,  14,  14,  14,  14,  14, -35}, { -25,  32,  60,  60,  31,  24,  24,  24,  24, -25}},
    {"283S", { -56, -56, -41,   2,  10,  10,  10,  10,  10, -35}, { -25,  30,  60,  60,  33,  20,  20,  20,  20, -25}},
    {"283L", { -56, -56, -40,  -6,  10,  10,  10,  10,  10, -35}, { -25,  29,  60,  60,  32,  20,  20,  20,  20, -25}},
    {"283E", { -56, -56, -39, -18,  -8,   6,  13,  10,   8, -35}, { -25,  27,  60,  60,  50,  46,  40,  28,  18, -25}},
    {"283X", { -56, -56, -39, -33,  50,  46,  10,  10,  10, -35}, { -25,   9,  58,  58,  30,  26,  26,  26,  26, -25}},
    {"355S", { -56, -56, -39,  -2,  15,  15,  15,  15,  15, -35}, { -25,  23,  59,  59,  30,  25,  25,  25,  25, -25}},
    {"355L", { -56, -56, -38,  -2,  15,  15,  15,  15,  15, -35}, { -25,  23,  59,  59,  29,  25,  25,  25,  25, -25}},
    {"355E", { -55, -55, -38, -12,  15,  15,  15,  15,  15, -35}, { -25,  26,  59,  59,  26,  25,  25,  25,  25, -25}},
    {"355X", { -54, -54, -39, -31, -20, -26, -26, -20, -20, -35}, { -25,   5,  50,  50,  43,  26,  17,   5,   5, -25}},
};
// Only these two models have corners of their own for R22. The others get theirs from the ammonia
// table.
constexpr NrvOutline outlines_22[] = {
    {"120S", { -65, -65, -43,  13,  18,  18,  18,  18,  18, -45}, { -35,  30,  65,  65,  57,  28,  28,  28,  28, -35}},
    {"355X", { -65, -65, -49, -26, -26, -26, -26, -26, -26, -45}, { -35,   6,  50,  50,  16,  16,  16,  16,  16, -35}},
};
// clang-format on

TemperaturePair at_same_pressures(const TemperaturePair& ammonia, Int medium) {
  // Goes from the ammonia temperature to its pressure and from there to the temperature of the
  // other refrigerant, in whole degrees like the tables. Ammonia at 30 °C has about 11.7 bar, at
  // which R22 condenses at about 29 °C. If either step fails, the corner becomes -999.
  const auto convert = [medium](Side side, Real celsius) {
    const auto pressure = refrig::pressure_at(side, medium::r717, celsius);
    const auto own = pressure ? refrig::temperature_at(side, medium, *pressure) : std::nullopt;
    return std::round(own.value_or(-999));
  };
  return {convert(Side::dew, ammonia.te), convert(Side::bubble, ammonia.tc)};
}

/// Whether the brand has an envelope for the refrigerant.
bool has_outline(Int medium) {
  constexpr Int known[] = {medium::r22,  medium::r717,  medium::r134a, medium::r404a, medium::r404l, medium::r404n,
                           medium::r507, medium::r507l, medium::r507n, medium::r407c, medium::r407l, medium::r407n};
  return std::ranges::count(known, medium) > 0;
}

// Fills all ten corners for the refrigerant of the point. R22 takes its own table where the model
// has one, ammonia takes the row as it is, and everything else is converted corner by corner.
// Corners of the R22 table must not be converted again.
void find_corners(const NrvOutline& ammonia, Int medium, TemperaturePair (&corners)[10]) {
  const auto own = std::ranges::find(outlines_22, ammonia.model, &NrvOutline::model);
  const bool has_own = medium == medium::r22 && own != std::end(outlines_22);
  const NrvOutline& outline = has_own ? *own : ammonia;
  for (int i = 0; i < 10; ++i) {
    corners[i] = {outline.te[i], outline.tc[i]};
    if (!has_own && medium != medium::r717) corners[i] = at_same_pressures(corners[i], medium);
  }
}

/// The sides that slope. Corners count from 1.
void test_sides(LimitCheck& check, const TemperaturePair (&corner)[10], bool largest) {
  // Each side is tested only if its ends differ in te, which `line_through` needs. Repeated
  // corners, or neighbours that rounding has made equal, thus drop out without a message. Upright
  // and level sides are left to the frame.
  const OperatingPoint& at = check.point;
  const auto c = [&](int number) -> const TemperaturePair& { return corner[number - 1]; };
  if (c(3).te > c(2).te) check.test_below(line_through(c(2), c(3)));
  // For ammonia the 120S falls here from tc 60 at te 21 to 55 at te 30, so at te 25.5 the most is
  // 57.5. No range of te is needed: left of the fourth corner the extended line lies above the
  // level top, which the frame already tests.
  if (c(4).tc > c(5).tc && c(5).te > c(4).te) check.test_below(line_through(c(4), c(5)));
  if (largest) {  // its outline has a dent
    // For ammonia the right side goes in from te -20 at tc 43 to -26 at tc 26, stays there down to
    // tc 17 and comes out again to -20 at tc 5. Each of the three parts holds only in its own
    // range of tc, or its line would cut off good points elsewhere. For R22 corners 5 to 9 are one
    // point and none of this applies.
    if (at.tc > c(6).tc && c(5).te > c(6).te) check.test_above(line_through(c(5), c(6)));
    if (at.tc > c(7).tc && at.tc < c(6).tc && at.te > c(6).te) check.report(Limit::outside_line, {c(6).te, at.tc});
    // The lower flank of the dent has slope -2 for ammonia: at te -22 tc may be 9 at most.
    if (at.tc > c(8).tc && at.tc < c(7).tc && c(7).te > c(8).te) check.test_below(line_through(c(7), c(8)));
  }
  // The bottom line. For the 120S with ammonia it rises one degree for each degree, so te 0 needs
  // at least tc 10.
  if (c(9).te > c(10).te) check.test_above(line_through(c(9), c(10)));
}

// Reads the three messages, starts the check and raises them again, strictly in this order: read
// later they would be gone, raised earlier they would be cleared. The message of the cold suction
// needs its limit again, as it is raised anew.
LimitCheck begin_check(const OperatingPoint& point) {
  // A check begins by clearing its messages. These come from the maker's program, and are not tested for again.
  const bool pump_must_run = stage_messages.has(message::stage::oil_pump_must_run);
  const bool takes_too_much = stage_messages.has(message::stage::power_too_high);
  const bool sucks_too_cold = stage_messages.has(message::stage::suction_too_cold);
  LimitCheck check(point, LimitCheck::Counts::last);
  if (pump_must_run) stage_messages.raise(message::stage::oil_pump_must_run);
  if (takes_too_much) stage_messages.raise(message::stage::power_too_high);
  if (sucks_too_cold) stage_messages.raise(message::stage::suction_too_cold, lowest_kesto_suction);
  return check;
}

}  // namespace

// The outline is drawn before the point is tested, so the envelope is there for a point outside it
// too. Gas temperatures and speed are tested in any case and may add findings to those of the
// outline.
LimitFindings check_kesto_limits(const OperatingPoint& point) {
  LimitCheck check = begin_check(point);
  const Sheet* sheet = find_sheet(point);
  if (!sheet) return check.refuse(Limit::unknown_compressor);
  OutlineCheck outline(check, *sheet);
  outline.draw();
  outline.test();
  check.test_gas(lowest_kesto_suction, 121.1f);
  // In rpm, though the point has its speed in 1/s. The slow sheets thus serve 720 to 2160 rpm and
  // the fast ones the rest.
  check.test_speed(720, 3600);
  return check.found;
}

// Takes the name from size and length letter alone, without the detour over the twin, and doesn't
// depend on the speed for its outline.
LimitFindings check_kesto_nrv_limits(const OperatingPoint& point) {
  LimitCheck check = begin_check(point);
  // Cleared ahead of every return, so that a refused compressor doesn't keep the message of an
  // earlier point.
  stage_messages.clear(message::stage::transfer_use_only);
  const std::string model = records::size_and_length(point);
  const auto outline = std::ranges::find(outlines_717, model, &NrvOutline::model);
  if (outline == std::end(outlines_717)) return check.refuse(Limit::unknown_compressor);
  // Stands before the test of the refrigerant, so carbon dioxide gets this message even when it is
  // refused next.
  if (medium::filed_refrigerant(point.medium) == medium::r744) stage_messages.raise(message::stage::transfer_use_only);
  // One of the two is enough. If only the reference refrigerant has an envelope, the corners are
  // still converted for the medium of the point itself.
  if (!has_outline(point.medium) && !has_outline(point.reference_refrigerant)) {
    return check.refuse(Limit::unknown_refrigerant);
  }

  TemperaturePair corners[10];
  find_corners(*outline, point.medium, corners);
  // The corner with the largest te differs by model: for ammonia it is the fifth of 283X with 50,
  // but the seventh of 283E with 13. The least te and tc are at the first corner in every row.
  const auto te_max = std::ranges::max(corners, {}, &TemperaturePair::te).te;
  const auto tc_max = std::ranges::max(corners, {}, &TemperaturePair::tc).tc;
  const records::TemperatureLimits limits = {corners[0].te, te_max, corners[0].tc, tc_max};
  records::draw_limits(check.envelope, limits, "DRAV_2007/11/23");
  // Numbers of corners, from 1. The eighth is left out and the first comes again at the end to
  // close the outline within ten places.
  constexpr int drawn[] = {1, 2, 3, 4, 5, 6, 7, 9, 10, 1};
  for (int i = 0; i < 10; ++i) check.envelope.corner[i] = corners[drawn[i] - 1];

  // The maker's program judges the point itself. Only when it warned, the limit is looked for here.
  if (records::unit_results.second_brand_warnings[point.which]) {
    // The frame comes first, since `test_sides` leaves the level and upright sides to it.
    check.test_saturation(limits);
    test_sides(check, corners, model == "355X");
  }
  constexpr Real slowest = 10;  // 1/s
  // The highest speed comes from the rating: one that failed has given none.
  const Real fastest = point.maximum_speed > 0 ? point.maximum_speed : point.speed;
  // The larger of the two keeps the range from turning round: a highest speed of 8 1/s gives 600
  // to 600 rpm. If the rating gave none, the speed of the point is its own upper limit, and only
  // too slow a speed can be found.
  check.test_speed(60 * slowest, 60 * std::max(fastest, slowest));
  return check.found;
}

}  // namespace screw
