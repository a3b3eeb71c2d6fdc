/*
 * Compares one operating point with the limits of a compressor and turns each failure into a
 * message and an entry in the findings. The tests hand a broken bound to `report`, which picks the
 * text from one of two tables, raises it and then stores the code with its values. Messages go to
 * a global register and bounds to a shared working envelope, so constructing a check wipes what an
 * earlier one left there. A check that closes with `sum_up` swaps the single messages for two
 * general warnings, so that call comes after the tests.
 */
#include "models/limit_check.h"

#include <algorithm>
#include <cmath>

#include "records/messages.h"

namespace models {
namespace {

namespace message = records::message;
using records::stage_messages;

/// The message of a limit. Where a limit says several things, the number of its values decides.
template <class Code>
struct LimitMessage {
  // The key of the row. One code may have several rows, which then differ in `values`.
  Code limit;
  int values;  // in its text
  records::Message message;
};

// clang-format off
constexpr LimitMessage<Limit> limit_messages[] = {
    {Limit::unknown_compressor,      0, message::stage::no_limits_for_compressor},
    {Limit::no_limits,               0, message::stage::no_limits_for_refrigerant},
    {Limit::unknown_refrigerant,     0, message::stage::no_limits_for_refrigerant},
    {Limit::te_above,                1, message::stage::te_too_high},
    {Limit::te_below,                1, message::stage::te_too_low},
    {Limit::suction_too_cold,        1, message::stage::suction_too_cold},
    {Limit::discharge_too_hot,       1, message::stage::discharge_hot},
    {Limit::ratio_below,             2, message::stage::ratio_too_low},
    {Limit::ratio_above,             2, message::stage::ratio_line_exceeded},
    {Limit::ratio_above,             1, message::stage::ratio_too_high},
    {Limit::outside_line,            2, message::stage::outside_temperature_line},
    {Limit::tc_above,                1, message::stage::tc_too_high},
    {Limit::tc_below,                1, message::stage::tc_too_low},
    {Limit::difference_above,        1, message::stage::difference_too_high},
    {Limit::no_booster_ratio,        0, message::stage::no_booster_ratio},
    {Limit::injection_tc_below,      1, message::stage::tc_too_low_for_injection},
    {Limit::injection_tc_below,      0, message::stage::no_injection_for_compressor},
    {Limit::injection_tc_above,      1, message::stage::tc_too_high_for_injection},
    {Limit::injection_tc_above,      0, message::stage::no_injection_for_compressor},
    {Limit::oil_pump,                0, message::stage::oil_pump_must_run},
    {Limit::female_drive,            1, message::stage::tc_too_high_for_female_drive},
    {Limit::no_booster,              0, message::stage::not_for_booster},
    {Limit::no_injection,            0, message::stage::no_injection_for_compressor},
    {Limit::injection_economizer,    0, message::stage::injection_with_economizer},
    {Limit::standard_booster,        0, message::stage::standard_unit_as_booster},
    {Limit::economizer_booster,      0, message::stage::economizer_on_booster},
    {Limit::no_injection_economizer, 0, message::stage::injection_with_economizer},
    {Limit::injection_te_above,      1, message::stage::te_too_high_for_injection},
    {Limit::injection_refrigerant,   0, message::stage::no_injection_for_refrigerant},
    {Limit::discharge_superheat,     1, message::stage::discharge_superheat_too_low},
    {Limit::extra_cooling,           0, message::stage::extra_cooling},
};
// Each code has a single row here and no row takes more than one value, so `report` passes only
// the first. `te_too_high`, `tc_too_high` and `difference_too_high` also stand in the table above,
// so clearing or keeping one of them acts for both tables.
constexpr LimitMessage<MachineLimit> machine_messages[] = {
    {MachineLimit::suction_line,          1, message::stage::te_too_high},
    {MachineLimit::above_conditional,     1, message::stage::speed_above_conditional},
    {MachineLimit::too_slow,              1, message::stage::speed_too_low},
    {MachineLimit::too_fast,              1, message::stage::speed_too_high},
    {MachineLimit::discharge_line,        1, message::stage::tc_too_high},
    {MachineLimit::difference_above,      1, message::stage::difference_too_high},
    {MachineLimit::difference_below,      1, message::stage::difference_too_low},
    {MachineLimit::resonance,             0, message::stage::resonant_speed},
    {MachineLimit::air_conditioning_port, 0, message::stage::air_conditioning_port},
    {MachineLimit::balancing_valve,       0, message::stage::balancing_valve},
    {MachineLimit::power,                 1, message::stage::power_too_high},
    {MachineLimit::above_3600,            0, message::stage::speed_above_3600},
    {MachineLimit::belt_power,            1, message::stage::power_too_high_for_belt},
    {MachineLimit::belt_not_checked,      0, message::stage::belt_not_checked},
    {MachineLimit::belt_not_allowed,      0, message::stage::belt_not_allowed},
    {MachineLimit::below_2900,            0, message::stage::speed_below_2900},
    {MachineLimit::converter_data,        1, message::stage::preliminary_converter_data},
    {MachineLimit::male_rotor,            1, message::stage::male_rotor_too_slow},
    {MachineLimit::restricted_region,     0, message::stage::restricted_load},
    {MachineLimit::low_load,              0, message::stage::load_too_low},
};
// clang-format on

template <class Code, std::size_t N>
void raise_message(const LimitMessage<Code> (&messages)[N], Code limit, int value_count, const Real (&values)[2]) {
  // The first row that fits wins, so among rows of one code the one with more values must come
  // first. `ratio_above` with two values takes `ratio_line_exceeded`; with one value it skips that
  // row and takes `ratio_too_high`. In the opposite order the shorter row would catch both.
  const auto found =
      std::ranges::find_if(messages, [&](const auto& row) { return row.limit == limit && value_count >= row.values; });
  // A code without a row, such as `second_region`, or a call with too few values raises nothing,
  // but `report` goes on to the findings all the same.
  if (found == std::end(messages)) return;
  if (found->values == 0) stage_messages.raise(found->message);
  // A text with two values gets them in two raises, the first value first.
  for (int i = 0; i < found->values; ++i) stage_messages.raise(found->message, values[i]);
}

}  // namespace

// `point` is kept as a reference, so the operating point must outlive the check. The tables double
// as the list of messages to clear, so a new row is covered here at once; the two general warnings
// have no row and are named apart.
LimitCheck::LimitCheck(const OperatingPoint& point, Counts counts) : point(point), counts_(counts) {
  for (const auto& row : limit_messages) stage_messages.clear(row.message);
  for (const auto& row : machine_messages) stage_messages.clear(row.message);
  stage_messages.clear({message::stage::limits_violated, message::stage::speed_limits_violated});
  records::clear_envelope(envelope);
}

// Goes from temperature to pressure with the refrigerant `limits_of`, then back to temperature
// with the point's own. If either step gives no result, the value stays as it came. `limits_of`
// must not be 0 here, which `report` sees to.
Real LimitCheck::shown(refrig::Side side, Real celsius) const {
  const auto pressure = refrig::pressure_at(side, limits_of, celsius);
  return pressure ? refrig::temperature_at(side, point.medium, *pressure).value_or(celsius) : celsius;
}

/// A line that is nearly level meets the point's condensing temperature far from where the machine runs, or nowhere.
bool LimitCheck::can_evaporate_at(Real te) const {
  // Moves the lower bound only: with a range of -200 to 10 °C, a te of -150 is rejected and -100
  // accepted.
  constexpr Real coldest = -120;  // °C, of all machines; some envelopes are open there
  const auto& [lowest, highest, tc_min, tc_max] = envelope.limit_temperature;
  // A lower bound at or above the upper one counts as no range at all, and any temperature passes.
  return lowest >= highest || (te >= std::max(lowest, coldest) && te <= highest);
}

void LimitCheck::report(Limit limit, std::initializer_list<Real> values) {
  using refrig::Side;
  Real value = values.size() > 0 ? values.begin()[0] : 0, tc = values.size() > 1 ? values.begin()[1] : 0;
  // Replaces an unusable crossing before it reaches the message or the findings, so both show the
  // same number.
  if (limit == Limit::outside_line && !can_evaporate_at(value)) value = point.te;
  if (limits_of != 0 && values.size() > 0) {
    constexpr Limit condensing[] = {Limit::tc_above, Limit::tc_below, Limit::injection_tc_above,
                                    Limit::injection_tc_below};
    constexpr Limit evaporating[] = {Limit::te_above, Limit::te_below, Limit::injection_te_above, Limit::outside_line};
    // Condensing limits convert on the bubble side, evaporating ones on the dew side. The first
    // value of a limit in neither list, such as a pressure ratio or a gas temperature, stays as it
    // is.
    if (std::ranges::count(condensing, limit) > 0) value = shown(Side::bubble, value);
    if (std::ranges::count(evaporating, limit) > 0) value = shown(Side::dew, value);
    // A second value is taken as a condensing temperature whatever the limit.
    if (values.size() > 1) tc = shown(Side::bubble, tc);
  }
  raise_message(limit_messages, limit, int(values.size()), {value, tc});
  // The message is already raised here, so a later limit still gets its text, while the findings
  // keep the first limit or, with `Counts::last`, the latest.
  if (!inside() && counts_ == Counts::first) return;
  found.limit = limit;
  found.limit_value = value;
  found.limit_tc = tc;
}

void LimitCheck::report(MachineLimit limit, std::initializer_list<Real> values) {
  const Real value = values.size() > 0 ? values.begin()[0] : 0;
  raise_message(machine_messages, limit, int(values.size()), {value});
  // Judged apart from `found.limit`, so the findings can hold one limit of each kind.
  if (found.machine_limit != MachineLimit::none && counts_ == Counts::first) return;
  found.machine_limit = limit;
  found.machine_limit_value = value;
}

// The findings may name an earlier limit than this one, since `Counts::first` leaves a stored
// limit in place.
LimitFindings LimitCheck::refuse(Limit limit) {
  report(limit);
  return found;
}

// The two temperatures are tested apart, so one point can raise two messages; a value equal to a
// bound passes. With `Counts::first` the evaporating limit is the one stored, because it is tested
// first.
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

// Returns false in every case, so that `test_below` and `test_above` can end their condition with
// it. It runs only when there is a line and the point lies on its wrong side.
bool LimitCheck::report_line(const records::Line& line) {
  // A level line has no single crossing with the point's condensing temperature, so the point's
  // own te is reported instead.
  const bool level = std::abs(line.slope) < 1e-5;
  report(Limit::outside_line, {level ? point.te : line.te_at(point.tc), line.tc_at(point.te)});
  return false;
}

bool LimitCheck::test_below(const records::Line& line) {
  return !line || point.tc <= line.tc_at(point.te) || report_line(line);
}

bool LimitCheck::test_above(const records::Line& line) {
  // With the line at 30 °C, a condensing temperature of 29.96 passes and 29.94 is reported.
  constexpr Real tolerance = 0.05f;  // K
  return !line || point.tc >= line.tc_at(point.te) - tolerance || report_line(line);
}

void LimitCheck::test_gas(Real suction_minimum, Real discharge_maximum) {
  // Stored even when the point keeps the limit, because the envelope holds bounds and not
  // violations.
  envelope.discharge_maximum = discharge_maximum;
  if (point.suction_temperature < suction_minimum) report(Limit::suction_too_cold, {suction_minimum});
  if (point.discharge_temperature > discharge_maximum) report(Limit::discharge_too_hot, {discharge_maximum});
}

void LimitCheck::test_pressure_difference(Real maximum) {
  // Turns Pa into bar: 1300000 less 300000 gives 10.
  const Real difference = 1e-5f * (point.discharge_pressure - point.suction_pressure);
  if (difference > maximum) report(MachineLimit::difference_above, {maximum});
}

bool LimitCheck::test_speed(Real minimum, Real maximum) {
  // Speeds are stored in 1/s: 3600 rpm comes back as a little more.
  constexpr Real tolerance = 0.01f;
  // The envelope takes the bounds in 1/s, before the test and whatever its result: 1500 rpm is
  // stored as 25.
  envelope.speed_minimum = minimum / 60;
  envelope.speed_maximum = maximum / 60;
  const Real rpm = 60 * point.speed;
  if (rpm < minimum - tolerance) {
    report(MachineLimit::too_slow, {minimum});
  } else if (rpm > maximum + tolerance) {
    // With a maximum of 3600, a speed of 3600.005 rpm still passes and 3600.02 is too fast.
    report(MachineLimit::too_fast, {maximum});
  } else {
    return true;
  }
  return false;
}

void LimitCheck::test_power(Real maximum) {
  if (point.shaft_power > maximum) report(MachineLimit::power, {maximum});
}

// Only messages are cleared. The findings stay, so the caller still learns which limit was broken.
LimitFindings LimitCheck::sum_up(std::initializer_list<records::Message> kept) {
  const auto drop = [kept](const auto& rows) {
    for (const auto& row : rows) {
      if (std::ranges::count(kept, row.message) == 0) stage_messages.clear(row.message);
    }
  };
  drop(limit_messages);
  drop(machine_messages);
  // With these codes no limit was compared, so a warning about violated limits would mislead. The
  // speed warning depends on `machine_limit` alone and can still appear.
  constexpr Limit not_checked[] = {Limit::unknown_compressor, Limit::unknown_refrigerant, Limit::no_limits};
  const bool was_checked = std::ranges::count(not_checked, found.limit) == 0;
  stage_messages.raise_if(!inside() && was_checked, message::stage::limits_violated);
  stage_messages.raise_if(found.machine_limit != MachineLimit::none, message::stage::speed_limits_violated);
  return found;
}

}  // namespace models
