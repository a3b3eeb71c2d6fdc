#pragma once
#include <span>
#include <string>

#include "piston/limits/limits_by_family.h"
#include "records/envelope.h"

namespace piston {

/// `LimitFindings::head_cooling`
namespace head_need {
constexpr Int air = 1, water = 2, thermo_pump_or_water = 3;
}
/// `LimitFindings::oil_cooling`
namespace oil_need {
constexpr Int none = 1, included = 2, refrigerant_or_water = 3, water = 4, below_half_load = 5;
}

using records::Line;
using records::TemperatureLimits;
using records::unused_point;
using Point = records::TemperaturePair;

/// What the limit checks of reciprocating compressors have in common besides the tests of all compressors.
class LimitCheck : public models::LimitCheck {
 public:
  explicit LimitCheck(const OperatingPoint& point);

  /// Suction gas above -50 °C, discharge gas below the maximum.
  void test_gas(Real discharge_maximum) { models::LimitCheck::test_gas(-50, discharge_maximum); }
  /// A highest speed in rpm that only holds at this point.
  void test_conditional_speed(Real maximum);
  void test_belt_drive();
  /// Ammonia gets hot when few cylinders run; `noted_from` °C on there is a note.
  void note_minimum_load(Real noted_from, Real maximum);

  void draw_corners(const Point (&corners)[3], const Point& lower_line_start, const Point& lower_line_end);
  /// Line `number` (1 to 20) of the diagram.
  void draw_line(int number, const Point& start, const Point& end);
  /// Lines 10 and 11: the highest discharge and suction pressure in bar.
  void draw_pressures(Real discharge_maximum, Real suction_maximum);
  void draw_reference_points(std::span<const Point> points);
  /// Four points in the middle between the lower line and the highest condensing temperature.
  void draw_reference_points(const TemperatureLimits& limits, const Line& lower);
};

/// Name of the limit sheet of a check: "T1011002_0".
std::string limit_sheet(Int check, Int row, Int variant);

/// The refrigerant whose limits hold for `medium`.
Int limit_medium(Int medium);

}  // namespace piston
