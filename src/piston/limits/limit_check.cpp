/*
 * Adds to the general limit checks what reciprocating compressors need: a conditional speed, belt
 * drives, hot ammonia at minimum load, and their share of the diagram. The tests read `point`,
 * report through the base class and leave their results in `found`, while the drawing methods fill
 * `envelope`. Axes and limit temperatures must be in the envelope before pressure lines or corners
 * are drawn. `limit_medium` turns a refrigerant code into the one that the limit tables are
 * searched for.
 */
#include "piston/limits/limit_check.h"

#include <algorithm>

#include "base/formatter.h"
#include "models/drive_speeds.h"
#include "piston/rating/machines.h"
#include "records/exchanger_data.h"
#include "records/messages.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {

namespace message = records::message;
using records::stage_messages;

LimitCheck::LimitCheck(const OperatingPoint& point) : models::LimitCheck(point, Counts::last) {
  // These come on top of the base class, whose constructor has already run; a stage message newly
  // raised by a check belongs in this list too.
  stage_messages.clear({message::stage::superheat_too_high, message::stage::pe_too_high, message::stage::pe_too_low,
                        message::stage::pc_too_high, message::stage::pc_too_low,
                        message::stage::outside_pressure_line});
  stage_messages.clear(
      {message::stage::minimum_load_discharge, message::stage::large_motor_needed, message::stage::limits_failed});
}

void LimitCheck::test_conditional_speed(Real maximum) {
  // `min` can lower the drawn maximum but not raise it: 1450 rpm turns 30 per second into 24.17
  // and leaves 20 as it is.
  envelope.speed_maximum = std::min(envelope.speed_maximum, maximum / 60);
  if (60 * point.speed > maximum) report(MachineLimit::above_conditional, {maximum});
}

void LimitCheck::test_belt_drive() {
  models::SpeedQuery query;
  query.operation = models::SpeedOperation::check_belt_drive;
  query.family_code = point.family_code;
  query.model_number = point.model_number;
  query.size_letter = point.length_letter;
  query.mains_frequency = point.mains_frequency;
  query.drive_letter = point.transmission;
  query.model_code = point.model_code;
  query.motor_power = point.shaft_power;
  query.speed = point.speed;
  if (query.drive_letter != records::transmission::belt) return;
  using namespace models::speed_status;
  const Status status = models::find_drive_speeds(query);
  // Copied before the status is judged, so the pulley is known even when the drive is refused.
  found.belt_number = query.pulley_code;
  if (status == too_much_power) report(MachineLimit::belt_power, {query.permitted_power});
  if (status == no_belt_drive) report(MachineLimit::belt_not_allowed);
  if (status == no_belt_data) report(MachineLimit::belt_not_checked);
}

void LimitCheck::note_minimum_load(Real noted_from, Real maximum) {
  if (point.medium != medium::r717 || point.discharge_temperature_min_load <= noted_from) return;
  stage_messages.raise(message::stage::minimum_load_discharge, maximum);
  found.machine_limit_value = maximum;
  // A limit already broken stays in the findings, so this has to follow the tests of the operating
  // point.
  if (inside()) found.limit = Limit::hot_at_minimum_load;
}

void LimitCheck::draw_corners(const Point (&corners)[3], const Point& lower_line_start, const Point& lower_line_end) {
  const Point outline[] = {corners[0], corners[1], corners[2], corners[2], lower_line_start, lower_line_end};
  std::ranges::copy(outline, envelope.corner);
  // Set when the third corner is cut off from the corner of the limit rectangle; both values are
  // compared exactly.
  envelope.corner_flag =
      corners[2].te != envelope.limit_temperature[0] || corners[2].tc != envelope.limit_temperature[3];
}

void LimitCheck::draw_line(int number, const Point& start, const Point& end) {
  records::draw_line(envelope, number, number, start, end);
}

void LimitCheck::draw_pressures(Real discharge_maximum, Real suction_maximum) {
  // The line is drawn at the dew temperature of the pressure, converted from bar to pascal;
  // without a result it is left out.
  const auto tc = refrig::temperature_at(refrig::Side::dew, point.medium, 1e5f * discharge_maximum);
  const auto te = refrig::temperature_at(refrig::Side::dew, point.medium, 1e5f * suction_maximum);
  const Real(&axes)[4] = envelope.axis_range;
  if (tc) draw_line(10, {axes[1], *tc}, {axes[0], *tc});
  if (te) draw_line(11, {*te, axes[2]}, {*te, axes[3]});
}

void LimitCheck::draw_reference_points(std::span<const Point> points) {
  // The length of the span isn't checked against the envelope's array, so the caller must not pass
  // more points than it holds.
  std::ranges::copy(points, envelope.reference_point);
}

void LimitCheck::draw_reference_points(const TemperatureLimits& limits, const Line& lower) {
  for (int k = 0; k < 4; ++k) {
    const Real te = limits.te_min + (k + 0.5f) * (limits.te_max - limits.te_min) / 4;
    // A lower line that dips under `tc_min` doesn't count: with a line at 5 °C and limits of 10
    // and 50 the point lies at 30 °C.
    const Real bottom = lower ? std::max(lower.tc_at(te), limits.tc_min) : limits.tc_min;
    envelope.reference_point[k] = {te, (bottom + limits.tc_max) / 2};
  }
}

std::string limit_sheet(Int check, Int row, Int variant) {
  return base::format_line("('T',I3,2I2.2,'_0')", {check, row, variant});
}

Int limit_medium(Int medium) {
  // These blends borrow the limits of another refrigerant: R417A is judged by the R404 row. The
  // result is for finding limits; saturation properties are still looked up with `point.medium`.
  switch (medium) {
    case medium::r417a:
    case medium::r422d:
      return medium::r404n;
    case medium::r410b:
    case medium::r410bl:
      return medium::r410n;
  }
  return medium::filed_refrigerant(medium);
}

}  // namespace piston
