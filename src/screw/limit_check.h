#pragma once
#include <initializer_list>

#include "records/envelope.h"
#include "refrig/saturation_sides.h"
#include "screw/limits_common.h"

// The frame of all limit checks: each test raises its message, notes the limit in the findings, and leaves the rest to
// the next test.

namespace screw {

/// What an operating point can break. Answers show these codes.
enum class Limit : Int {
  unknown_compressor = 1,
  unknown_refrigerant = 5,
  te_above = 6,
  te_below = 7,
  suction_too_cold = 8,
  discharge_too_hot = 9,
  ratio_below = 10,
  ratio_above = 13,
  outside_line = 15,
  tc_above = 16,
  tc_below = 17,
  no_booster_ratio = 19,    // volume ratio not for a low stage
  injection_tc_below = 20,  // oil cooled by injection in a single-stage unit
  injection_tc_above = 21,  // the same
  oil_pump = 22,            // needed all the time
  female_drive = 24,
  no_booster = 31,
  no_injection = 41,  // not with this length of rotor
  injection_economizer = 43,
  standard_booster = 44,  // a standard unit as a low stage
  economizer_booster = 45,
  no_injection_economizer = 46,
  injection_te_above = 47,
  injection_refrigerant = 48,
  discharge_superheat = 50,
};

/// The same for the machine: speed, power, pressure difference.
enum class MachineLimit : Int {
  suction_line = 6,  // suction pressure against discharge pressure
  too_slow = 12,
  too_fast = 14,
  discharge_line = 16,  // the other way round
  difference_above = 18,
  difference_below = 22,
  air_conditioning_port = 32,
  balancing_valve = 33,
  power = 40,
  above_3600 = 49,
  below_2900 = 60,
  converter_data = 61,
  male_rotor = 62,
};

class LimitCheck {
 public:
  /// Which of several broken limits the findings name. Messages name all.
  enum class Counts { first, last };

  /// Clears every message of the limit checks, and the diagram.
  explicit LimitCheck(const OperatingPoint& point, Counts counts = Counts::first);

  const OperatingPoint& point;
  LimitFindings found;
  records::OperatingLimits& envelope = records::operating_limits.work;

  /// The refrigerant that the limits belong to, when that isn't the point's own. They are then shown as the
  /// temperatures that the point's refrigerant has at the same pressures.
  Int limits_of = 0;

  /// Notes a broken limit and raises the message that belongs to it, with its values.
  void report(Limit limit, std::initializer_list<Real> values = {});
  void report(MachineLimit limit, std::initializer_list<Real> values = {});
  /// The same for a check that ends here.
  LimitFindings refuse(Limit limit);
  bool inside() const { return found.envelope_code == 0; }

  void test_saturation(const records::TemperatureLimits& limits);
  /// The operating point must lie below (above) the line.
  void test_below(const records::Line& line);
  void test_above(const records::Line& line);
  /// In °C.
  void test_gas(Real suction_minimum, Real discharge_maximum);
  /// In bar.
  void test_pressure_difference(Real maximum);
  /// In rpm of the shaft. True when the speed lies between them.
  bool test_speed(Real minimum, Real maximum);
  /// In kW.
  void test_power(Real maximum);

  /// Ends a check of the older families, which sum up what they found in two more warnings.
  LimitFindings sum_up();

 private:
  Real shown(refrig::Side side, Real celsius) const;
  void report_line(const records::Line& line);

  Counts counts_;
};

}  // namespace screw
