/*
 * Judges a compressor's operating point against its temperature, gas, speed and belt drive limits
 * and fills the diagram that shows them. The constructor wipes old messages and the shared work
 * envelope; each test then compares a value, raises a message and enters the broken limit in
 * `found`, where the saturation, line and gas tests overwrite the limit noted before. The drawing
 * methods write to the same envelope and read back its axes and limit temperatures, so
 * `draw_limits` has to come before the corners and the pressure lines.
 */
#include "piston/limit_check.h"

#include <algorithm>

#include "base/formatter.h"
#include "models/drive_speeds.h"
#include "piston/machines.h"
#include "piston/saturation_sides.h"

namespace piston {

// `point` and `envelope` are references: the operating point must outlive the check, and two
// checks alive together would write to the same envelope.
LimitCheck::LimitCheck(const OperatingPoint& point) : point(point) {
  // A number that a test raises has to stand in these lists, or its message can stay behind from
  // an earlier point that broke the limit.
  clear(MessageKind::warning, {20, 21, 22, 23, 24, 25, 26, 27, 29, 30, 31, 37, 38, 39,
                               40, 56, 57, 58, 59, 60, 61, 62, 63, 64, 66, 67, 68, 85});
  clear(MessageKind::note, {41, 42, 43, 44, 45, 93});
  records::clear_envelope(envelope);
}

// Keeps what earlier tests put into `found` and returns it with the new status, so that a caller
// can end with `return check.refuse(...)`.
LimitFindings LimitCheck::refuse(Int limit_status, Int warning, Real value) {
  records::set_message(records::message_slot::current, MessageKind::warning, warning, value);
  found.limit_status = limit_status;
  return found;
}

// A value equal to its limit passes. Both temperatures are tested, so two warnings can go out
// while the findings keep the second: te 15 and tc 60 against maxima of 10 and 55 leave `tc_above`
// with 55.
void LimitCheck::test_saturation(const TemperatureLimits& limits) {
  const auto report = [&](Int status, Int warning, Real value) {
    found.limit_status = status;
    found.limit_value_1 = value;
    raise(MessageKind::warning, warning, {value});
  };
  if (point.te > limits.te_max) {
    report(limit::te_above, 20, limits.te_max);
  } else if (point.te < limits.te_min) {
    report(limit::te_below, 21, limits.te_min);
  }
  if (point.tc > limits.tc_max) {
    report(limit::tc_above, 25, limits.tc_max);
  } else if (point.tc < limits.tc_min) {
    report(limit::tc_below, 26, limits.tc_min);
  }
}

bool LimitCheck::break_line(const Line& line) {
  found.limit_status = limit::outside_line;
  // A level line has no single evaporating temperature for a given tc, so the point's own stands
  // in and the division by a zero slope is avoided.
  found.limit_value_1 = line.slope != 0 ? line.te_at(point.tc) : point.te;
  found.limit_value_2 = line.tc_at(point.te);
  raise(MessageKind::warning, 31, {found.limit_value_1, found.limit_value_2});
  return false;
}

// An empty line counts as kept. `break_line` returns false, so it can end the chain: it runs only
// when the comparison fails and supplies the result as well.
bool LimitCheck::test_below(const Line& line) {
  return !line || point.tc <= line.tc_at(point.te) || break_line(line);
}

bool LimitCheck::test_above(const Line& line) {
  return !line || point.tc >= line.tc_at(point.te) || break_line(line);
}

void LimitCheck::test_gas(Real discharge_maximum) {
  constexpr Real suction_minimum = -50;
  envelope.discharge_maximum = discharge_maximum;
  if (point.suction_temperature < suction_minimum) {
    found.limit_status = limit::suction_too_cold;
    found.limit_value_1 = suction_minimum;
    raise(MessageKind::warning, 39, {suction_minimum});
  }
  // Tested independently of the suction gas; where both limits are broken, both warnings go out
  // and the findings name the discharge limit.
  if (point.discharge_temperature > discharge_maximum) {
    found.limit_status = limit::discharge_too_hot;
    found.limit_value_1 = discharge_maximum;
    raise(MessageKind::warning, 40, {discharge_maximum});
  }
}

void LimitCheck::test_speed(Real minimum, Real maximum) {
  // The envelope and `point.speed` count revolutions per second, the parameters and messages per
  // minute: 1800 rpm is stored as 30.
  envelope.speed_minimum = minimum / 60;
  envelope.speed_maximum = maximum / 60;
  const Real rpm = 60 * point.speed;
  const auto report = [&](Int status, Int warning, Real value) {
    found.speed_status = status;
    found.speed_limit_value = value;
    raise(MessageKind::warning, warning, {value});
  };
  if (rpm > maximum) {
    report(speed_limit::above, 24, maximum);
  } else if (rpm < minimum) {
    report(speed_limit::below, 23, minimum);
  }
}

void LimitCheck::test_conditional_speed(Real maximum) {
  // Needs `test_speed` to have run: it reads that test's status and lowers the maximum set there.
  // A point already above the general maximum gets no second warning. With 1800 rpm in general and
  // 1450 here, 1500 rpm raises warning 22, but 1900 rpm keeps `above`.
  const bool too_fast_anyway = found.speed_status == speed_limit::above;
  envelope.speed_maximum = std::min(envelope.speed_maximum, maximum / 60);
  if (too_fast_anyway || 60 * point.speed <= maximum) return;
  found.speed_status = speed_limit::above_conditional;
  found.speed_limit_value = maximum;
  raise(MessageKind::warning, 22, {maximum});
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
  // Other transmissions leave before the lookup, so their findings and messages stay untouched.
  if (query.drive_letter != "B") return;
  constexpr Status too_much_power = 3, no_belt_drive = 4, no_belt_data = 5;
  const Status status = models::find_drive_speeds(query);
  // Taken over whatever the status is, so a drive with too much power still reports its pulley.
  found.belt_number = query.pulley_code;
  if (status == too_much_power) {
    found.speed_status = speed_limit::belt_power;
    found.speed_limit_value = query.permitted_power;
    raise(MessageKind::warning, 57, {query.permitted_power});
  } else if (status == no_belt_drive) {
    found.speed_status = speed_limit::belt_not_allowed;
    raise(MessageKind::warning, 58);
  } else if (status == no_belt_data) {
    found.speed_status = speed_limit::belt_not_checked;
    raise(MessageKind::note, 41);
  }
}

void LimitCheck::note_minimum_load(Real noted_from, Real maximum) {
  if (point.medium != medium::r717 || point.discharge_temperature_min_load <= noted_from) return;
  found.speed_limit_value = maximum;
  raise(MessageKind::note, 43, {maximum});
  // The note must not hide a broken limit, so call this after the tests that can set
  // `limit_status`.
  if (found.limit_status == limit::none) found.limit_status = limit::hot_at_minimum_load;
}

void LimitCheck::draw_limits(const TemperatureLimits& limits, std::string_view designation) {
  records::draw_limits(envelope, limits, designation);
}

void LimitCheck::draw_corners(const Point (&corners)[3], const Point& lower_line_start, const Point& lower_line_end) {
  // The envelope takes six points; the third corner is entered twice to fill the fourth place
  // ahead of the lower line.
  const Point outline[] = {corners[0], corners[1], corners[2], corners[2], lower_line_start, lower_line_end};
  std::ranges::copy(outline, envelope.corner);
  envelope.corner_flag =
      corners[2].te != envelope.limit_temperature[0] || corners[2].tc != envelope.limit_temperature[3];
}

void LimitCheck::draw_line(int number, const Point& start, const Point& end) {
  records::draw_line(envelope, number, number, start, end);
}

void LimitCheck::draw_pressures(Real discharge_maximum, Real suction_maximum) {
  // Bar becomes pascal here, 25 bar being 2.5e6 Pa. A pressure without a dew temperature leaves
  // out its own line and not the other.
  const auto tc = temperature_at(Side::dew, point.medium, 1e5f * discharge_maximum);
  const auto te = temperature_at(Side::dew, point.medium, 1e5f * suction_maximum);
  const Real(&axes)[4] = envelope.axis_range;
  if (tc) draw_line(10, {axes[1], *tc}, {axes[0], *tc});
  if (te) draw_line(11, {*te, axes[2]}, {*te, axes[3]});
}

void LimitCheck::draw_reference_points(std::span<const Point> points) {
  std::ranges::copy(points, envelope.reference_point);
}

void LimitCheck::draw_reference_points(const TemperatureLimits& limits, const Line& lower) {
  for (int k = 0; k < 4; ++k) {
    // Middles of four equal strips: from -30 to 10 °C these are -25, -15, -5 and 5 °C. The height
    // is halfway between the upper limit and the lower line or `tc_min`, whichever is higher.
    const Real te = limits.te_min + (k + 0.5f) * (limits.te_max - limits.te_min) / 4;
    const Real bottom = lower ? std::max(lower.tc_at(te), limits.tc_min) : limits.tc_min;
    envelope.reference_point[k] = {te, (bottom + limits.tc_max) / 2};
  }
}

std::string limit_sheet(Int check, Int row, Int variant) {
  // Check 101, row 10 and variant 2 give "T1011002_0"; row and variant are filled with zeros to
  // two digits.
  return base::format_line("('T',I3,2I2.2,'_0')", {check, row, variant});
}

Int limit_medium(Int medium) {
  struct Same {
    Int medium, as;
  };
  constexpr Same same[] = {
      {medium::r404a, medium::r404n},
      {medium::r404l, medium::r404n},
      {73, medium::r404n},
      {75, medium::r404n},
      {medium::r407c, medium::r407n},
      {medium::r407l, medium::r407n},
      {medium::r507, medium::r507n},
      {medium::r507l, medium::r507n},
      {medium::r410a, medium::r410n},
      {53, medium::r410n},
      {55, medium::r410n},
      {67, medium::r410n},
      {medium::r290d, medium::r290},
      {medium::r290l, medium::r290},
      {33, medium::r600a},
      {medium::r744d, medium::r744},
      {medium::r744l, medium::r744},
  };
  // A code that isn't listed stands for itself, so limit tables need a row only for the codes on
  // the right.
  const auto row = std::ranges::find(same, medium, &Same::medium);
  return row == std::end(same) ? medium : row->as;
}

}  // namespace piston
