/*
 * Holds the limits of eleven refrigerants and the tests and drawing steps that several compressor
 * checks share. A check looks up its row by medium, may adjust a copy of it as an EnvelopeShape,
 * and passes the row to the tests, which report into the LimitCheck. For drawing,
 * find_difference_edge works out where the allowed pressure difference cuts off the hot corner,
 * and draw_refrigerant_lines needs that edge to place its lines. Lines are stored as slope and
 * intercept of tc over te, and an empty line means that the refrigerant has none.
 */
#include "screw/limits/refrigerant_limits.h"

#include <algorithm>
#include <cmath>

#include "records/medium_codes.h"
#include "refrig/properties/saturation_sides.h"

namespace screw {
namespace {

namespace medium = records::medium;
using records::Line;
using records::TemperaturePair;

// clang-format off
// refrigerant     TE min  max TC min max    upper line       lower line         booster
//                 injection            with economizer    highest  female drive
constexpr RefrigerantLimits rows[] = {
    {medium::r22,   { -60,  25, -25,  55}, {2, 130},      {1, 10},             15,
                    {1.3333, 35},       {2, 75},            55, {45, 45}},
    {medium::r717,  { -60,  25, -25,  53}, {2, 125},      {1, 15},             15,
                    {1.2667, 34},       {1.75, 67.5},       53, {45, 45}},
    {medium::r134a, { -45,  35, -15,  74}, {2, 120},      {1.33333, 18.3333},  15,
                    {1.07273, 36.4545}, {1.375, 76.875},    74, {60, 60}},
    {medium::r23,   {-100, -30, -70,  -5}, {2, 160},      {1, 10},            -40, {}, {}, 0, {-15, -15}},
    {medium::r404n, { -70,  15, -30,  47}, {2, 140},      {1, 25},             15,
                    {1.5, 30},          {2, 95},            47, {47, 41}},
    {medium::r507n, { -70,  15, -30,  46}, {2, 140},      {1, 25},             15,
                    {1.5, 30},          {2, 95},            46, {46, 40}},
    {medium::r407n, { -60,  25, -25,  50}, {2, 125},      {1, 15},             15,
                    {1.16667, 26.6667}, {2.3333, 96.6667},  50, {40, 40}},
    {medium::r290,  { -70,  30, -25,  61}, {2, 145},      {1, 10},             15,
                    {1.28571, 34.2857}, {1.5, 75},          61, {51, 51}},
    {medium::r600,  { -30,  80,  15, 118}, {1.8333, 115}, {1.26667, 8.6667},   70, {}, {}, 0, {106, 106}},
    {medium::r600a, { -40,  65,   5, 104}, {2.2, 133},    {1.28571, 11.4286},  55, {}, {}, 0, {92, 92}},
    {medium::r1270, { -75,  20, -35,  52}, {2, 150},      {1, 10},             15,
                    {1.75, 32.5},       {2.3333, 96.6667},  52, {42, 42}},
};
// clang-format on

/// Pressure difference in bar between two saturation temperatures; none where it can't be computed.
std::optional<Real> pressure_difference(Int medium, Real te, Real tc) {
  // Suction is taken on the dew side and discharge on the bubble side, which differ for blends
  // with a temperature glide.
  const auto low = refrig::pressure_at(refrig::Side::dew, medium, te);
  const auto high = refrig::pressure_at(refrig::Side::bubble, medium, tc);
  if (!low || !high) return {};
  return 1e-5f * (*high - *low);
}

/// The point of a line at `tc`, or where it reaches `te_max` before.
TemperaturePair end_of_line(const Line& line, Real tc, Real te_max) {
  const Real te = line.te_at(tc);
  return te > te_max ? TemperaturePair{te_max, line.tc_at(te_max)} : TemperaturePair{te, tc};
}

}  // namespace

const RefrigerantLimits* find_refrigerant_limits(Int medium) {
  // The code is first mapped by filed_refrigerant, so the row's medium can differ from the
  // point's. The pointer leads into the constant table and stays valid; null means there is no
  // row.
  const auto row = std::ranges::find(rows, medium::filed_refrigerant(medium), &RefrigerantLimits::medium);
  return row == std::end(rows) ? nullptr : row;
}

bool test_injection_window(LimitCheck& check, const Line& line, Real lowest, Real highest) {
  const OperatingPoint& point = check.point;
  // The line is held between the two bounds. For ammonia, with 1.2667 * te + 34 between 15 and 53,
  // it gives 21.3 °C at -10 °C evaporating, 15 °C at -30 °C and 53 °C at 20 °C.
  const Real needed = std::max(std::min(line.tc_at(point.te), highest), lowest);
  if (point.tc < needed) {
    // A condensing temperature that is too low is reported here and still returns true; callers
    // get false just for an evaporating temperature beyond the window.
    check.report(Limit::injection_tc_below, {needed});
  } else if (needed == highest) {
    // The exact comparison works because the clamp returns `highest` itself. The window has closed
    // there, and the report names the te where the line reaches it, 15 °C for ammonia.
    check.report(Limit::injection_te_above, {line.te_at(highest)});
    return false;
  } else if (point.tc > highest) {
    check.report(Limit::injection_tc_above, {highest});
  }
  return true;
}

bool test_injection(LimitCheck& check, const RefrigerantLimits& row) {
  const OperatingPoint& point = check.point;
  if (point.arrangement == Arrangement::cooled_outside) return true;
  if (!row.allows_injection()) {
    check.report(Limit::injection_refrigerant);
    return false;
  }
  // Injection outside a single stage needs no window, so a refrigerant that allows it is enough.
  return point.arrangement != Arrangement::single_stage_injection ||
         test_injection_window(check, row.injection, row.booster_below, row.injection_tc_max);
}

bool test_injection_economizer(LimitCheck& check, const RefrigerantLimits& row) {
  const OperatingPoint& point = check.point;
  const bool tested =
      point.arrangement == Arrangement::single_stage_injection && point.economizer_mode > records::economizer::none;
  if (!tested || !row.injection_economizer) return true;
  const Real lowest = row.injection_economizer.tc_at(point.te);
  if (point.tc >= lowest) return true;
  // Both ways back to the line are reported: the evaporating temperature that fits the present tc,
  // and the condensing temperature that fits the present te.
  check.report(Limit::injection_economizer, {row.injection_economizer.te_at(point.tc), lowest});
  return false;
}

bool test_upper_line(LimitCheck& check, const RefrigerantLimits& row) {
  constexpr Real difference_max = 20;  // bar
  const OperatingPoint& point = check.point;
  const Real highest = row.upper.tc_at(point.te);
  if (point.tc <= highest) return true;
  // Ammonia at -50 °C evaporating may reach 2 * -50 + 125 = 25 °C. A point at 40 °C condensing is
  // reported with that and with the te needed for its own tc, (40 - 125) / 2 = -42.5 °C.
  Real te = row.upper.te_at(point.tc);
  const auto difference = pressure_difference(point.medium, te, point.tc);
  // Where the upper line itself lies beyond 20 bar, its te would still be too cold. It is replaced
  // by the dew temperature 20 bar below the condensing pressure, or kept if that can't be
  // computed.
  if (difference && *difference > difference_max) {
    const Real highest_pressure = refrig::pressure_at(refrig::Side::bubble, point.medium, point.tc).value_or(0);
    te = refrig::temperature_at(refrig::Side::dew, point.medium, highest_pressure - 1e5f * difference_max).value_or(te);
  }
  check.report(Limit::outside_line, {te, highest});
  return false;
}

DifferenceEdge find_difference_edge(Int medium, const RefrigerantLimits& row, const EnvelopeShape& shape) {
  const Real tc_max = shape.limits.tc_max;
  const auto on_upper_line = [&](Real tc) { return TemperaturePair{row.upper.te_at(tc), tc}; };
  // Bar too much, where the upper line reaches `tc`.
  const auto excess = [&](Real tc) {
    // A difference that can't be computed counts as 0 bar, which gives a negative excess and so no
    // edge.
    return pressure_difference(medium, row.upper.te_at(tc), tc).value_or(0) - shape.difference_max;
  };
  TemperaturePair corner = on_upper_line(tc_max);
  Real above = tc_max, excess_above = excess(above);
  // The upper line reaches tc_max within the allowed difference, so nothing is cut off. Both ends
  // are then the same point, which callers recognize by its missing width.
  if (!(excess_above > 0)) return {corner, corner};
  // A secant search for the tc where the excess becomes zero starts with tc_max and a point 2 K
  // below.
  Real tc = tc_max - 2;
  for (int step = 0; step < 8; ++step) {
    constexpr Real tolerance = 0.01f;  // bar
    const Real found = excess(tc);
    // Two equal values would divide by zero in the next step, so the search stops with what it
    // has.
    if (std::abs(found) < tolerance || found == excess_above) break;
    // With an excess of 2 bar at 52 °C and 1 bar at 50 °C, the next try is 50 - 1 * 2 / 1 = 48 °C.
    const Real next = tc - found * (above - tc) / (excess_above - found);
    above = tc;
    excess_above = found;
    // Keeps the next try on the part of the upper line between te_min and tc_max, where a wild
    // step could otherwise leave the diagram.
    tc = std::clamp(next, row.upper.tc_at(shape.limits.te_min), tc_max);
  }
  corner = on_upper_line(tc);
  const auto highest = refrig::pressure_at(refrig::Side::bubble, medium, tc_max);
  const auto te = highest ? refrig::temperature_at(refrig::Side::dew, medium, *highest - 1e5f * shape.difference_max)
                          : std::nullopt;
  // The upper end lies at tc_max, where the difference is just the allowed one. It is not let go
  // to the left of the lower end, so the width can't become negative.
  return {corner, {std::max(te.value_or(corner.te), corner.te), tc_max}};
}

void draw_refrigerant_lines(LimitCheck& check, const RefrigerantLimits& row, const EnvelopeShape& shape,
                            const DifferenceEdge& edge) {
  // The values serve as line number and kind, and less one as the index of the flag, so their
  // order is part of the drawing.
  enum LineNumber { female_drive = 1, booster, injection, injection_economizer };
  const OperatingPoint& point = check.point;
  const Real tc_max = shape.limits.tc_max, te_max = shape.limits.te_max, booster_tc = row.booster_below;
  const bool variable_speed = point.drive_letter == records::drive::converter;
  const auto draw = [&](LineNumber number, const TemperaturePair& start, const TemperaturePair& end, bool beyond) {
    records::draw_line(check.envelope, number, number, start, end);
    check.envelope.line_flag[number - 1] = beyond;
  };
  const auto end_at = [&](Real tc) { return TemperaturePair{std::min(shape.lower.te_at(tc), te_max), tc}; };
  const double width = edge.high.te - edge.low.te, height = edge.high.tc - edge.low.tc;
  // An edge narrower or lower than 0.1 K is treated as a corner, since its slope would be
  // meaningless or divide by zero.
  const bool has_edge = width >= 0.1 && height >= 0.1;
  const Line edge_line = has_edge ? Line{height / width, edge.low.tc - height / width * edge.low.te} : Line{};

  if (!variable_speed && shape.female_drive_max < tc_max) {
    const Real tc = shape.female_drive_max;
    // Above the lower end of the edge the pressure difference bounds the diagram, so the line
    // starts there; below it starts on the upper line, but not left of te_min.
    const bool on_edge = has_edge && tc >= edge.low.tc;
    const Real te = on_edge ? edge_line.te_at(tc) : std::max(row.upper.te_at(tc), shape.limits.te_min);
    draw(female_drive, {te, tc}, end_at(tc), point.te > te);
  }
  if (shape.booster_line && booster_tc < tc_max) {
    const Real te = std::max(row.upper.te_at(booster_tc), shape.limits.te_min);
    draw(booster, {te, booster_tc}, end_at(booster_tc), point.tc <= booster_tc);
  }
  // Converter drives get no injection lines, and without room between the booster temperature and
  // tc_max there is nothing to draw.
  if (variable_speed || booster_tc >= tc_max) return;
  if (const Line& line = row.injection) {
    draw(injection, {line.te_at(booster_tc), booster_tc}, end_of_line(line, tc_max, te_max),
         line.tc_at(point.te) > point.tc);
  }
  if (const Line& line = row.injection_economizer) {
    TemperaturePair end = {line.te_at(tc_max), tc_max};
    // It ends on the edge where it meets that before the highest temperature.
    const double te = (edge_line.intercept - line.intercept) / (line.slope - edge_line.slope);
    // The crossing counts just within the ends of the edge; without an edge, edge_line is empty
    // and the computed te is ignored.
    if (has_edge && te >= edge.low.te && te <= edge.high.te) end = {Real(te), line.tc_at(te)};
    draw(injection_economizer, {line.te_at(booster_tc), booster_tc}, end, line.tc_at(point.te) > point.tc);
  }
}

}  // namespace screw
