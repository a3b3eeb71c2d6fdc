/*
 * Turns broken limits into operator messages and into findings that hold one envelope limit and
 * one machine limit. The constructor clears the messages of earlier checks, then each test
 * compares one quantity of the operating point with its limit and calls `report`. That raises the
 * message first and only then decides, by `counts_`, whether the findings change. So every test
 * can run after a failure, and the order of the tests decides which limit the findings name.
 * `sum_up` reads the findings and therefore comes last.
 */
#include "screw/limit_check.h"

#include <algorithm>
#include <cmath>

#include "records/stage_messages.h"

namespace screw {
namespace {

using records::MessageKind;
constexpr MessageKind warning = MessageKind::warning, note = MessageKind::note;

/// The message of a code. Where a code says several things, the number of its values decides.
struct LimitMessage {
  Int code;
  int values;  // in its text
  MessageKind kind;
  Int number;
};

// Rows with the same code go from most values to fewest, because the first row that fits is taken.
// Code 13 with two values raises 30, with one value 29; in the other order 30 would never appear.
constexpr LimitMessage envelope_messages[] = {
    {1, 0, warning, 68},  {5, 0, warning, 37},  {6, 1, warning, 20},  {7, 1, warning, 21},  {8, 1, warning, 39},
    {9, 1, warning, 40},  {10, 2, warning, 38}, {13, 2, warning, 30}, {13, 1, warning, 29}, {15, 2, warning, 31},
    {16, 1, warning, 25}, {17, 1, warning, 26}, {19, 0, warning, 32}, {20, 1, warning, 35}, {20, 0, warning, 69},
    {21, 1, warning, 36}, {21, 0, warning, 69}, {22, 0, note, 40},    {24, 1, warning, 54}, {31, 0, warning, 53},
    {41, 0, warning, 69}, {43, 0, warning, 41}, {44, 0, warning, 45}, {45, 0, warning, 46}, {46, 0, warning, 41},
    {47, 1, warning, 48}, {48, 0, warning, 49},
};
constexpr LimitMessage machine_messages[] = {
    {6, 1, warning, 20},  {16, 1, warning, 25}, {12, 1, warning, 23}, {14, 1, warning, 24}, {18, 1, warning, 27},
    {22, 1, warning, 86}, {32, 0, note, 46},    {33, 0, note, 47},    {40, 1, warning, 28}, {49, 0, warning, 50},
    {60, 0, warning, 51}, {61, 1, note, 48},    {62, 1, warning, 55},
};
// Not in the tables, so the constructor has to clear them by name.
constexpr Int summary_of_envelope = 66, summary_of_machine = 67;

// A code without a row, or with fewer values than its rows ask for, raises nothing, but the caller
// still notes it in the findings. Rows may ask for two values at most, the size of the array.
template <std::size_t N>
void raise_message(const LimitMessage (&messages)[N], Int code, int value_count, const Real (&values)[2]) {
  const auto message = std::ranges::find_if(
      messages, [&](const LimitMessage& row) { return row.code == code && value_count >= row.values; });
  if (message == std::end(messages)) return;
  if (message->values == 0) records::raise(message->kind, message->number);
  // Raised once for each value, in the order of the text.
  for (int i = 0; i < message->values; ++i) records::raise(message->kind, message->number, {values[i]});
}

}  // namespace

// Keeps a reference to the point, which must outlive the check. A second check wipes the messages
// of the first.
LimitCheck::LimitCheck(const OperatingPoint& point, Counts counts) : point(point), counts_(counts) {
  for (const auto& message : envelope_messages) records::clear(message.kind, {message.number});
  for (const auto& message : machine_messages) records::clear(message.kind, {message.number});
  records::clear(warning, {summary_of_envelope, summary_of_machine});
  records::clear_envelope(envelope);
}

// Goes from the limit's temperature to its pressure with the refrigerant `limits_of`, and back
// with that of the point. If either step fails, the temperature is shown unconverted.
Real LimitCheck::shown(refrig::Side side, Real celsius) const {
  const auto pressure = refrig::pressure_at(side, limits_of, celsius);
  return pressure ? refrig::temperature_at(side, point.medium, *pressure).value_or(celsius) : celsius;
}

void LimitCheck::report(Limit limit, std::initializer_list<Real> values) {
  using refrig::Side;
  Real value = values.size() > 0 ? values.begin()[0] : 0, tc = values.size() > 1 ? values.begin()[1] : 0;
  if (limits_of != 0 && values.size() > 0) {
    // Only saturation temperatures are converted, condensing ones at the bubble line and
    // evaporating ones at the dew line. Gas temperatures pass unchanged.
    constexpr Limit condensing[] = {Limit::tc_above, Limit::tc_below, Limit::injection_tc_above,
                                    Limit::injection_tc_below};
    constexpr Limit evaporating[] = {Limit::te_above, Limit::te_below, Limit::injection_te_above, Limit::outside_line};
    if (std::ranges::count(condensing, limit) > 0) value = shown(Side::bubble, value);
    if (std::ranges::count(evaporating, limit) > 0) value = shown(Side::dew, value);
    if (values.size() > 1) tc = shown(Side::bubble, tc);
  }
  raise_message(envelope_messages, Int(limit), int(values.size()), {value, tc});
  // Must follow the message: with `Counts::first` a later limit is still announced, but no longer
  // noted.
  if (!inside() && counts_ == Counts::first) return;
  found.envelope_code = Int(limit);
  found.limit_value = value;
  found.limit_tc = tc;
}

void LimitCheck::report(MachineLimit limit, std::initializer_list<Real> values) {
  const Real value = values.size() > 0 ? values.begin()[0] : 0;
  raise_message(machine_messages, Int(limit), int(values.size()), {value});
  // Looks at the speed code alone, so a machine limit is noted even when an envelope limit was
  // found before.
  if (found.speed_code != 0 && counts_ == Counts::first) return;
  found.speed_code = Int(limit);
  found.speed_limit_value = value;
}

LimitFindings LimitCheck::refuse(Limit limit) {
  report(limit);
  return found;
}

// Both temperatures are tested, so a point can break two limits here. A point exactly on a limit
// passes.
void LimitCheck::test_saturation(const records::TemperatureLimits& limits) {
  if (point.te > limits.te_max) {
    report(Limit::te_above, {limits.te_max});
  } else if (point.te < limits.te_min) {
    report(Limit::te_below, {limits.te_min});
  }
  if (point.tc > limits.tc_max) {
    report(Limit::tc_above, {limits.tc_max});
  } else if (point.tc < limits.tc_min) {
    report(Limit::tc_below, {limits.tc_min});
  }
}

void LimitCheck::report_line(const records::Line& line) {
  // A nearly level line has no useful evaporating temperature for a given condensing one, so the
  // point's own is shown.
  const bool level = std::abs(line.slope) < 1e-5;
  report(Limit::outside_line, {level ? point.te : line.te_at(point.tc), line.tc_at(point.te)});
}

void LimitCheck::test_below(const records::Line& line) {
  if (line && point.tc > line.tc_at(point.te)) report_line(line);
}

void LimitCheck::test_above(const records::Line& line) {
  // With the line at 30 °C, 29.96 °C passes and 29.94 °C is reported. The test below a line has no
  // such margin.
  constexpr Real tolerance = 0.05f;  // K
  if (line && point.tc < line.tc_at(point.te) - tolerance) report_line(line);
}

void LimitCheck::test_gas(Real suction_minimum, Real discharge_maximum) {
  if (point.suction_temperature < suction_minimum) report(Limit::suction_too_cold, {suction_minimum});
  if (point.discharge_temperature > discharge_maximum) report(Limit::discharge_too_hot, {discharge_maximum});
}

void LimitCheck::test_pressure_difference(Real maximum) {
  // From Pa to bar: 22e5 less 1e5 Pa gives 21 bar, too much for a maximum of 20.
  const Real difference = 1e-5f * (point.discharge_pressure - point.suction_pressure);
  if (difference > maximum) report(MachineLimit::difference_above, {maximum});
}

// The result lets a caller skip what makes sense only at an allowed speed; the message is already
// raised when it is false.
bool LimitCheck::test_speed(Real minimum, Real maximum) {
  // Speeds are stored in 1/s: 3600 rpm comes back as a little more.
  constexpr Real tolerance = 0.01f;
  const Real rpm = 60 * point.speed;
  if (rpm < minimum - tolerance) {
    report(MachineLimit::too_slow, {minimum});
  } else if (rpm > maximum + tolerance) {
    report(MachineLimit::too_fast, {maximum});
  } else {
    return true;
  }
  return false;
}

void LimitCheck::test_power(Real maximum) {
  if (point.shaft_power > maximum) report(MachineLimit::power, {maximum});
}

// Limits reported after this call would be missing from the two summaries.
LimitFindings LimitCheck::sum_up() {
  records::raise_if(found.envelope_code != 0, warning, summary_of_envelope);
  records::raise_if(found.speed_code != 0, warning, summary_of_machine);
  return found;
}

}  // namespace screw
