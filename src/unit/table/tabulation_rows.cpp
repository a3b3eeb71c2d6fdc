/*
 * Turns a computed point into its line of the table and its record for export. The point itself
 * brings the status and the axis values; the results are read from the shared records, so both
 * texts must be made before the next point is computed. The table line takes its columns from the
 * same functions as the heading and converts them to the user's units, while the export record
 * keeps the values as they are stored. A failed point gets a short line with the reason, but a
 * full export record whose comment reports the error.
 */
#include "unit/table/tabulation_rows.h"

#include <algorithm>

#include "base/formatter.h"
#include "exchanger/common/position_driver.h"
#include "records/component_definitions.h"
#include "records/message_register.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stored_compressors.h"
#include "records/unit_results.h"
#include "unit/table/tabulation_columns.h"

namespace unit {

namespace {

using exchanger::has_compressor;
using records::Stage;

/// What a point failed at, by the status of its cycle.
constexpr std::string_view failures[] = {
    "Unit/iteration problem (1)",
    "Compressor (2)",
    "Evaporator (3)",
    "Condenser  (4)",
    "Subcooler  (5)",
    "Ice machine(6)",
    "Other error(7)",
    "HP suction superheater (8)",
    "LP suction superheater (8)",
    "Disch. desuperheater (10)",
};
constexpr std::string_view error_comment = "error(s)";

std::string failure_text(Status status) {
  // Status 1 takes the first text and 10 the last. Anything beyond is shown by its number, so 11
  // gives "Other error (11)".
  if (status >= 1 && status <= int(std::size(failures))) return std::string(failures[status - 1]);
  return base::format_line("('Other error (',I2.2,')')", {status});
}

/// Heat in kW that the unit gives off at its condensing side.
Real heat_of_unit() {
  // Without a compressor no stage gives off heat, so the condenser's capacity counts. Otherwise it
  // is the highest stage, the one that discharges to the condensing side.
  return exchanger::without_compressor() ? records::unit_equipment.condenser.capacity
                                         : records::stage_data.stage[records::highest_stage()].condenser_duty;
}

// Adds up the stages that have a compressor; a unit without one gives 0, which `table_row` has to
// allow for when it divides.
Real shaft_power_of_unit() {
  Real power = 0;
  for (const Stage stage : records::both_stages) {
    if (has_compressor(stage)) power += records::stage_data.stage[stage].shaft_power;
  }
  return power;
}

Real first_column(const TablePoint& point) {
  if (runs_over(Axis::load)) return point.load;
  const bool condensing = lists_condensing_side();
  const Real given = condensing ? point.condensing : point.evaporating;
  // In pressure mode the axis value is itself the pressure, so it is shown as given and not
  // replaced by a temperature from the stage data.
  if (lists_pressures()) return in_user_units(quantity::pressure, given).value;
  // A cycle that failed may have left any temperature.
  if (point.cycle_status != 0 && runs_over(condensing ? Axis::condensing : Axis::evaporating)) {
    return in_user_units(quantity::temperature, given).value;
  }
  // On a medium axis the point holds a medium's temperature or flow, not a saturation temperature.
  // The column therefore shows the temperature that the calculation found.
  const auto& stages = records::stage_data.stage;
  const Real found = condensing ? stages[records::highest_stage()].condensing_temperature
                                : stages[records::lowest_stage()].evaporating_temperature;
  return in_user_units(quantity::temperature, found).value;
}

// `quantity` belongs to `otherwise` alone; a medium's value brings its own quantity.
Real middle_column(const std::optional<MediumColumn>& medium, std::string_view quantity, Real otherwise) {
  return medium ? in_user_units(quantity_of(medium->value), value_of(medium->duty, medium->value)).value
                : in_user_units(quantity, otherwise).value;
}

/// The load of each compressor of the stage: "100.100. 60./".
std::string loads_of(Stage stage, int count) {
  std::string loads;
  // Four characters for each load need no separator. Nine loads and the slash make 37 characters,
  // of which the export record keeps 30.
  for (int i = 0; i < count; ++i) loads += base::format_value(records::stored_compressors[stage][i].stage.load, "F4.0");
  return loads + '/';
}

/// What the user should know of a point, in a few words.
std::string comment_on(const TablePoint& point) {
  Logical errors, warnings, notes;
  bool any_errors = point.cycle_status != 0, any_warnings = false;
  for (const Stage stage : records::both_stages) {
    if (!has_compressor(stage)) continue;
    // The three flags are filled anew for each stage, so they are gathered in `any_errors` and
    // `any_warnings`; otherwise the last stage would hide the messages of the one before.
    records::find_messages(records::stage_slot(stage), 0, errors, warnings, notes);
    any_errors |= errors;
    any_warnings |= warnings;
  }
  // The comment has room for one remark, and the order ranks them: errors, warnings, the loads of
  // several compressors, and last the volume ratio.
  if (any_errors) return std::string(error_comment);
  if (any_warnings) return "warning(s)";

  const Stage stage = records::lowest_stage();
  const int count = std::min(int(records::component_definitions.repeat_count[stage]), 9);
  if (runs_over(Axis::load) && count > 1) return loads_of(stage, count);
  const Real volume_ratio = records::stage_data.stage[stage].fixed_volume_ratio;
  const bool screw = records::component_definitions.compressor[stage].is_screw();
  // A ratio near zero means that none is set, and the comment stays empty. A screw compressor with
  // 2.6 gives "Vi=2.6".
  return screw && volume_ratio > 0.1f ? base::format_line("('Vi=',F3.1)", {volume_ratio}) : "";
}

}  // namespace

// In a two-stage unit the low stage alone takes up heat at the evaporating side, so the stages are
// not added up as they are for shaft power.
Real cooling_capacity_of_unit() {
  return exchanger::without_compressor() ? records::unit_equipment.evaporator.capacity
                                         : records::stage_data.stage[records::lowest_stage()].cooling_capacity;
}

std::string table_row(const TablePoint& point) {
  // The results of a failed cycle are not shown; the row keeps its first column, so that the
  // reader sees which point is missing.
  if (point.cycle_status != 0) {
    return base::format_line("(10X,F8.1,5X,'ERROR - ',A)", {first_column(point), failure_text(point.cycle_status)});
  }
  const Real capacity = cooling_capacity_of_unit(), power = shaft_power_of_unit();
  const auto [third, fourth] = middle_columns();
  // The COP is formed from the stored values before conversion: 100 kW with 25 kW of shaft power
  // gives 4.00 in any unit system. Without shaft power it is 0 instead of a division by zero.
  return base::format_line(
      "(10X,F8.1,F12.1,F9.1,F11.1,4X,F6.2,2X,A)",
      {first_column(point), in_user_units(quantity::capacity, capacity).value,
       middle_column(third, quantity::shaft_power, power), middle_column(fourth, quantity::heat, heat_of_unit()),
       power > 0 ? capacity / power : 0.0f, comment_on(point)});
}

std::string export_record(const TablePoint& point) {
  const Stage stage = records::lowest_stage();
  const auto& compressor = records::component_definitions.compressor[stage];
  const auto& s = records::stage_data.stage[stage];
  const auto& c = records::stage_data.cycle[records::highest_stage()];
  // Format and list match by position, so a new field needs its descriptor at the same place in
  // both, and programs that read the record depend on the order. The first comma comes after the
  // number of compressors; compressor code and refrigerant stand before it, in the same field.
  return base::format_line(
      "(1X,A,A,A,A,1X,A,1X,2(F5.1,','),I2,',',9(F7.1,','),2(I3,','),6(F7.1,','),I3,',',3(F7.1,','),F7.3,',',"
      "2(F7.1,','),2(I3,','),3(F7.1,','),2(I3,','),6(F7.1,','),I3,',',4(F8.5,','),9(E10.4,','),A)",
      {compressor.family_code,
       compressor.model_number,
       compressor.length_letter,
       compressor.drive_letter,
       records::refrigerant_selection.designation,
       s.number_of_compressors,
       s.fixed_volume_ratio,
       s.port_number,
       s.shaft_speed,
       s.evaporating_temperature,
       s.suction_superheat,
       s.suction_line_superheat,
       s.condensing_temperature,
       s.liquid_subcooling,
       s.suction_line_loss,
       s.discharge_line_loss,
       point.load,
       s.compressor_type_code,
       s.oil_cooling_mode,
       s.oil_flow,
       s.oil_inlet_temperature,
       s.oil_density,
       s.oil_heat_capacity,
       s.oil_viscosity,
       s.oil_conductivity,
       s.oil_number,
       s.cooling_capacity,
       s.condenser_duty,
       s.shaft_power,
       s.cop,
       s.oil_cooler_capacity,
       s.oil_cooler_capacity_min_load,
       s.cover_cooling_mode,
       s.recip_oil_cooling_mode,
       s.limit_value_1,
       s.limit_value_2,
       s.speed_limit_value,
       s.envelope_region,
       s.economizer_mode,
       s.economizer_approach,
       s.economizer_temperature,
       s.economizer_liquid_temperature,
       s.economizer_port_flow,
       s.economizer_cop_factor,
       s.economizer_capacity,
       s.efficiency_reference_level,
       c.volumetric_efficiency,
       c.isentropic_efficiency,
       s.volumetric_correction,
       s.isentropic_correction,
       c.suction_volume,
       c.refrigerating_effect,
       c.isentropic_enthalpy,
       c.suction_enthalpy,
       c.mass_flow,
       c.suction_pressure,
       c.discharge_pressure,
       c.discharge_volume,
       c.discharge_temperature,
       std::string_view(comment_on(point)).substr(0, 30)});
}

}  // namespace unit
