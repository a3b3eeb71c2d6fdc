#pragma once
#include <span>
#include <string>

#include "piston/limits_common.h"
#include "piston/stage_messages.h"
#include "records/envelope.h"

// The frame of all limit checks: each test raises its message, notes the limit in the findings, and leaves the rest to
// the next test.

namespace piston {

using records::Line;
using records::TemperatureLimits;
using records::unused_point;
using Point = records::TemperaturePair;

class LimitCheck {
 public:
  /// Clears every message of the limit checks and the envelope.
  explicit LimitCheck(const OperatingPoint& point);

  const OperatingPoint& point;
  LimitFindings found;
  records::OperatingLimits& envelope = records::operating_limits.work;

  /// Ends a check that can't be made: raises the warning, with a value if there is one.
  LimitFindings refuse(Int limit_status, Int warning, Real value = records::no_message_value);

  void test_saturation(const TemperatureLimits& limits);
  /// The operating point must lie below (above) the line. True when it does.
  bool test_below(const Line& line);
  bool test_above(const Line& line);
  void test_gas(Real discharge_maximum);
  /// Speeds in rpm.
  void test_speed(Real minimum, Real maximum);
  void test_conditional_speed(Real maximum);
  void test_belt_drive();
  /// Ammonia gets hot when few cylinders run; `noted_from` °C on there is a note.
  void note_minimum_load(Real noted_from, Real maximum);

  /// The axes and the rectangle of the diagram.
  void draw_limits(const TemperatureLimits& limits, std::string_view designation);
  void draw_corners(const Point (&corners)[3], const Point& lower_line_start, const Point& lower_line_end);
  /// Line `number` (1 to 20) of the diagram.
  void draw_line(int number, const Point& start, const Point& end);
  /// Lines 10 and 11: the highest discharge and suction pressure in bar.
  void draw_pressures(Real discharge_maximum, Real suction_maximum);
  void draw_reference_points(std::span<const Point> points);
  /// Four points in the middle between the lower line and the highest condensing temperature.
  void draw_reference_points(const TemperatureLimits& limits, const Line& lower);

 private:
  bool break_line(const Line& line);
};

/// Name of the limit sheet of a check: "T1011002_0".
std::string limit_sheet(Int check, Int row, Int variant);

/// The code under which the limits of a refrigerant stand: blends and hydrocarbons have several codes, one for each
/// source of their properties.
Int limit_medium(Int medium);

}  // namespace piston
