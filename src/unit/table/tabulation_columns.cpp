/*
 * Decides which axes of the table count and, from that, which values its columns show, so that
 * heading and rows, which both ask here, agree. The choices rest on `runs_over`, which weighs the
 * axis settings against the exchangers and compressors that the unit has. Settings and records are
 * read anew at each call and nothing is kept, so an answer holds until the records change.
 * `in_user_units` turns a value and its format into what is printed.
 */
#include "unit/table/tabulation_columns.h"

#include "base/formatter.h"
#include "base/quantity_units.h"
#include "exchanger/common/position_driver.h"
#include "records/component_definitions.h"
#include "records/unit_results.h"

namespace unit {

namespace {

namespace unknown = records::unknown;

bool has_exchanger(Axis axis) {
  const auto& entries = records::component_definitions.exchanger;
  return !(axis == Axis::evaporator_medium ? entries.evaporator : entries.condenser).type_code.blank();
}

records::TwoPhaseDuty& duty_of(Axis axis) {
  return axis == Axis::evaporator_medium ? records::unit_equipment.evaporator : records::unit_equipment.condenser;
}

std::optional<MediumColumn> unknown_column(Axis axis) {
  if (!has_exchanger(axis)) return {};
  auto& duty = duty_of(axis);
  return MediumColumn{duty, unknown_value(duty)};
}

}  // namespace

records::TabulationAxis& settings_of(Axis axis) {
  return records::tabulation_settings.axis[int(axis)];
}

// An active load axis is ignored as soon as a medium runs. The calls to itself go one level deep,
// because a medium returns before the last line.
bool runs_over(Axis axis) {
  if (!settings_of(axis).active) return false;
  if (axis == Axis::evaporator_medium || axis == Axis::condenser_medium) return has_exchanger(axis);
  return !exchanger::without_compressor() && !runs_over(Axis::evaporator_medium) && !runs_over(Axis::condenser_medium);
}

MediumValue varied_value(Axis axis) {
  const Int kind = settings_of(axis).kind;
  return kind == 1 ? MediumValue::inlet : kind == 2 ? MediumValue::outlet : MediumValue::flow;
}

MediumValue unknown_value(const records::TwoPhaseDuty& duty) {
  const Int unknown = duty.rating_unknown;
  return unknown == unknown::flow    ? MediumValue::flow
         : unknown == unknown::inlet ? MediumValue::inlet
                                     : MediumValue::outlet;
}

// The reference leads into the duty record itself, so writing to it changes the unit's data.
Real& value_of(records::TwoPhaseDuty& duty, MediumValue value) {
  switch (value) {
    case MediumValue::inlet:
      return duty.inlet_temperature;
    case MediumValue::outlet:
      return duty.outlet_temperature;
    default:
      return duty.flow;
  }
}

// The evaporator is asked first: if both media vary, both columns belong to the evaporator, with
// the varied value third and the one its rating finds fourth.
MiddleColumns middle_columns() {
  for (Axis axis : {Axis::evaporator_medium, Axis::condenser_medium}) {
    if (runs_over(axis)) return {MediumColumn{duty_of(axis), varied_value(axis)}, unknown_column(axis)};
  }
  if (!runs_over(Axis::load)) return {};
  return {unknown_column(Axis::evaporator_medium), unknown_column(Axis::condenser_medium)};
}

bool lists_condensing_side() {
  return (runs_over(Axis::condensing) && !runs_over(Axis::evaporating)) ||
         (runs_over(Axis::condenser_medium) && !runs_over(Axis::evaporator_medium));
}

bool lists_pressures() {
  const bool medium = runs_over(Axis::evaporator_medium) || runs_over(Axis::condenser_medium);
  return records::unit_results.switches.pressure_mode && !medium;
}

std::string_view quantity_of(MediumValue value) {
  return value == MediumValue::flow ? quantity::flow : quantity::temperature;
}

std::string ShownValue::line() const {
  return base::format_line(format, {value});
}

// The conversion can change the unit named in the format, so the format and value returned belong
// together.
ShownValue in_user_units(std::string_view format, Real value) {
  Text<68> shown;
  Real converted = 0;
  Int length = 0;
  Text<1> keep_descriptors;
  base::convert_quantity(1, 1, format, value, shown, converted, length, keep_descriptors);
  return {shown.str(), converted};
}

}  // namespace unit
