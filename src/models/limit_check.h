#pragma once
#include <initializer_list>

#include "models/operating_point.h"
#include "records/envelope.h"
#include "records/message_register.h"
#include "refrig/properties/saturation_sides.h"

// The frame of all limit checks: each test raises the message of the limit that the point breaks, notes the limit in
// the findings, and leaves the rest to the next test.

namespace models {

/// What an operating point can break. Answers show these codes.
enum class Limit : Int {
  none = 0,
  unknown_compressor = 1,
  no_limits = 4,            // none for the refrigerant, or none that can be computed
  unknown_refrigerant = 5,  // not with this compressor
  te_above = 6,
  te_below = 7,
  suction_too_cold = 8,
  discharge_too_hot = 9,
  ratio_below = 10,
  ratio_above = 13,
  outside_line = 15,
  tc_above = 16,
  tc_below = 17,
  difference_above = 18,

  // Screw compressors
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

  // Notes of reciprocating compressors
  second_region = 75,
  extra_cooling = 76,
  hot_at_minimum_load = 77,
};

/// The same for the machine: speed, power, pressure difference.
enum class MachineLimit : Int {
  none = 0,
  suction_line = 6,  // suction pressure against discharge pressure
  above_conditional = 11,
  too_slow = 12,
  too_fast = 14,
  discharge_line = 16,  // the other way round
  difference_above = 18,
  difference_below = 22,
  resonance = 25,
  air_conditioning_port = 32,
  balancing_valve = 33,
  power = 40,
  above_3600 = 49,
  belt_power = 54,
  belt_not_checked = 55,
  belt_not_allowed = 56,
  below_2900 = 60,
  converter_data = 61,
  male_rotor = 62,
  restricted_region = 75,
  low_load = 85,
};

/// The limits that the point breaks; `none` when it lies inside.
struct LimitFindings {
  Limit limit = Limit::none;
  MachineLimit machine_limit = MachineLimit::none;
  Real limit_value = 0;          // behind `limit`: °C, or bar
  Real limit_tc = 0;             // °C, the second value where `limit` has two
  Real machine_limit_value = 0;  // behind `machine_limit`: rpm, kW or bar

  // Reciprocating compressors
  Real pressure_ratio = 0;  // of some checks only
  Int head_cooling = 0;     // 0 not defined, 1 air, 2 water, 3 thermo pump or water
  Int oil_cooling = 0;      // 0 not defined, 1 none, 2 included, 3 refrigerant or water, 4 water, 5 below 50 % load
  Int region = 0;           // of the envelope
  Int belt_number = -1;     // pulley code of a belt drive
  Text<10> designation;     // BITZ: the name that goes with the motor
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
  bool inside() const { return found.limit == Limit::none; }

  void test_saturation(const records::TemperatureLimits& limits);
  /// The operating point must lie below (above) the line. True when it does, or when there is no line.
  bool test_below(const records::Line& line);
  bool test_above(const records::Line& line);
  /// In °C.
  void test_gas(Real suction_minimum, Real discharge_maximum);
  /// In bar.
  void test_pressure_difference(Real maximum);
  /// In rpm of the shaft. True when the speed lies between them.
  bool test_speed(Real minimum, Real maximum);
  /// In kW.
  void test_power(Real maximum);

  /// Ends a check of the older families, which sum up what they found in two warnings. The single ones go, but for
  /// those in `kept`.
  LimitFindings sum_up(std::initializer_list<records::Message> kept = {});

 private:
  Real shown(refrig::Side side, Real celsius) const;
  bool report_line(const records::Line& line);
  bool can_evaporate_at(Real te) const;

  Counts counts_;
};

}  // namespace models
