#include "models/limit_check.h"

#include <algorithm>
#include <cmath>

#include "records/stage_messages.h"

namespace models {
namespace {

using records::MessageKind;
constexpr MessageKind warning = MessageKind::warning, note = MessageKind::note;

/// The message of a limit. Where a limit says several things, the number of its values decides.
template <class Code>
struct LimitMessage {
  Code limit;
  int values;  // in its text
  MessageKind kind;
  Int number;
};

// clang-format off
constexpr LimitMessage<Limit> limit_messages[] = {
    {Limit::unknown_compressor,      0, warning, 68},
    {Limit::no_limits,               0, warning, 37},
    {Limit::unknown_refrigerant,     0, warning, 37},
    {Limit::te_above,                1, warning, 20},
    {Limit::te_below,                1, warning, 21},
    {Limit::suction_too_cold,        1, warning, 39},
    {Limit::discharge_too_hot,       1, warning, 40},
    {Limit::ratio_below,             2, warning, 38},
    {Limit::ratio_above,             2, warning, 30},
    {Limit::ratio_above,             1, warning, 29},
    {Limit::outside_line,            2, warning, 31},
    {Limit::tc_above,                1, warning, 25},
    {Limit::tc_below,                1, warning, 26},
    {Limit::difference_above,        1, warning, 27},
    {Limit::no_booster_ratio,        0, warning, 32},
    {Limit::injection_tc_below,      1, warning, 35},
    {Limit::injection_tc_below,      0, warning, 69},
    {Limit::injection_tc_above,      1, warning, 36},
    {Limit::injection_tc_above,      0, warning, 69},
    {Limit::oil_pump,                0, note,    40},
    {Limit::female_drive,            1, warning, 54},
    {Limit::no_booster,              0, warning, 53},
    {Limit::no_injection,            0, warning, 69},
    {Limit::injection_economizer,    0, warning, 41},
    {Limit::standard_booster,        0, warning, 45},
    {Limit::economizer_booster,      0, warning, 46},
    {Limit::no_injection_economizer, 0, warning, 41},
    {Limit::injection_te_above,      1, warning, 48},
    {Limit::injection_refrigerant,   0, warning, 49},
    {Limit::discharge_superheat,     1, warning, 93},
    {Limit::extra_cooling,           0, note,    44},
};
constexpr LimitMessage<MachineLimit> machine_messages[] = {
    {MachineLimit::suction_line,          1, warning, 20},
    {MachineLimit::above_conditional,     1, warning, 22},
    {MachineLimit::too_slow,              1, warning, 23},
    {MachineLimit::too_fast,              1, warning, 24},
    {MachineLimit::discharge_line,        1, warning, 25},
    {MachineLimit::difference_above,      1, warning, 27},
    {MachineLimit::difference_below,      1, warning, 86},
    {MachineLimit::resonance,             0, warning, 56},
    {MachineLimit::air_conditioning_port, 0, note,    46},
    {MachineLimit::balancing_valve,       0, note,    47},
    {MachineLimit::power,                 1, warning, 28},
    {MachineLimit::above_3600,            0, warning, 50},
    {MachineLimit::belt_power,            1, warning, 57},
    {MachineLimit::belt_not_checked,      0, note,    41},
    {MachineLimit::belt_not_allowed,      0, warning, 58},
    {MachineLimit::below_2900,            0, warning, 51},
    {MachineLimit::converter_data,        1, note,    48},
    {MachineLimit::male_rotor,            1, warning, 55},
    {MachineLimit::restricted_region,     0, note,    42},
    {MachineLimit::low_load,              0, warning, 85},
};
// clang-format on
constexpr Int summary_of_limits = 66, summary_of_machine_limits = 67;

template <class Code, std::size_t N>
void raise_message(const LimitMessage<Code> (&messages)[N], Code limit, int value_count, const Real (&values)[2]) {
  const auto message =
      std::ranges::find_if(messages, [&](const auto& row) { return row.limit == limit && value_count >= row.values; });
  if (message == std::end(messages)) return;
  if (message->values == 0) records::raise(message->kind, message->number);
  for (int i = 0; i < message->values; ++i) records::raise(message->kind, message->number, {values[i]});
}

}  // namespace

LimitCheck::LimitCheck(const OperatingPoint& point, Counts counts) : point(point), counts_(counts) {
  for (const auto& message : limit_messages) records::clear(message.kind, {message.number});
  for (const auto& message : machine_messages) records::clear(message.kind, {message.number});
  records::clear(warning, {summary_of_limits, summary_of_machine_limits});
  records::clear_envelope(envelope);
}

Real LimitCheck::shown(refrig::Side side, Real celsius) const {
  const auto pressure = refrig::pressure_at(side, limits_of, celsius);
  return pressure ? refrig::temperature_at(side, point.medium, *pressure).value_or(celsius) : celsius;
}

void LimitCheck::report(Limit limit, std::initializer_list<Real> values) {
  using refrig::Side;
  Real value = values.size() > 0 ? values.begin()[0] : 0, tc = values.size() > 1 ? values.begin()[1] : 0;
  if (limits_of != 0 && values.size() > 0) {
    constexpr Limit condensing[] = {Limit::tc_above, Limit::tc_below, Limit::injection_tc_above,
                                    Limit::injection_tc_below};
    constexpr Limit evaporating[] = {Limit::te_above, Limit::te_below, Limit::injection_te_above, Limit::outside_line};
    if (std::ranges::count(condensing, limit) > 0) value = shown(Side::bubble, value);
    if (std::ranges::count(evaporating, limit) > 0) value = shown(Side::dew, value);
    if (values.size() > 1) tc = shown(Side::bubble, tc);
  }
  raise_message(limit_messages, limit, int(values.size()), {value, tc});
  if (!inside() && counts_ == Counts::first) return;
  found.limit = limit;
  found.limit_value = value;
  found.limit_tc = tc;
}

void LimitCheck::report(MachineLimit limit, std::initializer_list<Real> values) {
  const Real value = values.size() > 0 ? values.begin()[0] : 0;
  raise_message(machine_messages, limit, int(values.size()), {value});
  if (found.machine_limit != MachineLimit::none && counts_ == Counts::first) return;
  found.machine_limit = limit;
  found.machine_limit_value = value;
}

LimitFindings LimitCheck::refuse(Limit limit) {
  report(limit);
  return found;
}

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

bool LimitCheck::report_line(const records::Line& line) {
  const bool level = std::abs(line.slope) < 1e-5;
  report(Limit::outside_line, {level ? point.te : line.te_at(point.tc), line.tc_at(point.te)});
  return false;
}

bool LimitCheck::test_below(const records::Line& line) {
  return !line || point.tc <= line.tc_at(point.te) || report_line(line);
}

bool LimitCheck::test_above(const records::Line& line) {
  constexpr Real tolerance = 0.05f;  // K
  return !line || point.tc >= line.tc_at(point.te) - tolerance || report_line(line);
}

void LimitCheck::test_gas(Real suction_minimum, Real discharge_maximum) {
  envelope.discharge_maximum = discharge_maximum;
  if (point.suction_temperature < suction_minimum) report(Limit::suction_too_cold, {suction_minimum});
  if (point.discharge_temperature > discharge_maximum) report(Limit::discharge_too_hot, {discharge_maximum});
}

void LimitCheck::test_pressure_difference(Real maximum) {
  const Real difference = 1e-5f * (point.discharge_pressure - point.suction_pressure);
  if (difference > maximum) report(MachineLimit::difference_above, {maximum});
}

bool LimitCheck::test_speed(Real minimum, Real maximum) {
  // Speeds are stored in 1/s: 3600 rpm comes back as a little more.
  constexpr Real tolerance = 0.01f;
  envelope.speed_minimum = minimum / 60;
  envelope.speed_maximum = maximum / 60;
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

LimitFindings LimitCheck::sum_up() {
  records::raise_if(!inside(), warning, summary_of_limits);
  records::raise_if(found.machine_limit != MachineLimit::none, warning, summary_of_machine_limits);
  return found;
}

}  // namespace models
