#include "exchanger/outside/plate_and_shell_route.h"

#include <cmath>
#include <cstdio>

#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/outside/outside_program.h"
#include "exchanger/outside/plate_and_shell_transfer.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

namespace flow_kind = records::flow_kind;
namespace message = records::message;

constexpr std::string_view program_name = "Vahterus_XML.exe";

/// Messages of the routes. Oil coolers have slots of their own beside the selection's.
struct RouteSlots {
  Position position;
  Int with_refrigerant, with_liquids;
};
constexpr RouteSlots route_slots[] = {
    {Position::evaporator, records::message_slot::evaporator, 0},
    {Position::condenser, records::message_slot::condenser, 0},
    {Position::subcooler, 0, records::message_slot::subcooler},
    {Position::high_oil_cooler, records::message_slot::high_stage_oil_cooler_by_refrigerant,
     records::message_slot::high_stage_oil_cooler_by_water},
    {Position::low_oil_cooler, records::message_slot::low_stage_oil_cooler_by_refrigerant,
     records::message_slot::low_stage_oil_cooler_by_water},
};

Int slot_of(Position position, bool two_liquids) {
  for (const RouteSlots& row : route_slots)
    if (row.position == position) return two_liquids ? row.with_liquids : row.with_refrigerant;
  return 0;
}

/// Pressure drop of a liquid in the unit of the duty records.
Real liquid_drop(Real kilopascals, Real density) {
  const Real pascals = 1000 * kilopascals;
  return records::poller_state.options.pressure_unit_switch == 1 ? pascals : Real(pascals / (density * gravity));
}

void store_plates(const PositionRow& row, const PlateAndShellAnswer& answer) {
  auto& record = *row.record;
  record.service_k = answer.coefficient;
  record.effective_plate_area = answer.area;
  record.number_of_plates = answer.plates;
  record.excessive_area = answer.margin;
  char text[8];
  std::snprintf(text, sizeof text, "%c%03d", row.entry->model[0], std::abs(answer.plates % 1000));
  auto& result = records::oil_equipment_results.position[result_index(row.position)];
  result.model_text = text;
  for (int i = 0; i < 2; ++i) result.pressure_drop[i] = answer.pressure_drop[i];
}

void store_refrigerant_duty(const PositionRow& row, const PlateDuty& asked, const PlateAndShellAnswer& answer) {
  auto& duty = *row.two_phase_duty;
  const PlateSide& side = asked.side[0];
  duty.saturation_temperature = answer.saturation_temperature;
  duty.inlet_temperature = answer.inlet_temperature;
  duty.outlet_temperature = answer.outlet_temperature;
  duty.capacity = answer.capacity;
  duty.flow = duty.flow_kind == flow_kind::volume ? side.flow / side.fluid.density : side.flow;
  duty.density = side.fluid.density;
  duty.heat_capacity = side.fluid.heat_capacity;
  duty.viscosity = side.fluid.viscosity;
  duty.conductivity = side.fluid.conductivity;
  duty.overall_k = answer.coefficient;
  duty.velocity = answer.velocity;
  duty.plate_result = answer.margin;
  duty.pressure_drop = liquid_drop(answer.pressure_drop[1], side.fluid.density);
  const Real saturation = answer.saturation_temperature;
  const double slope =
      media::saturation_slope(records::refrigerant_selection.code, saturation - 0.5f, saturation + 0.5f);
  duty.refrigerant_temperature_change = Real(1000 * answer.pressure_drop[0] * slope);
  if (answer.coefficient * answer.area > 0)
    duty.mean_temperature_difference = 1000 * answer.capacity / (answer.coefficient * answer.area);
}

void store_liquid_duty(const PositionRow& row, const PlateDuty& asked, const PlateAndShellAnswer& answer) {
  auto& duty = *row.single_phase_duty;
  duty.capacity = answer.capacity;
  duty.overall_k = answer.coefficient;
  if (answer.coefficient * answer.area > 0)
    duty.mean_temperature_difference = 1000 * answer.capacity / (answer.coefficient * answer.area);
  for (int i = 0; i < 2; ++i) {
    const PlateSide& side = asked.side[i];
    duty.inlet_temperature[i] = side.inlet;
    duty.outlet_temperature[i] = side.outlet;
    duty.flow[i] = duty.flow_kind[i] == flow_kind::volume ? side.flow / side.fluid.density : side.flow;
    duty.density[i] = side.fluid.density;
    duty.heat_capacity[i] = side.fluid.heat_capacity;
    duty.viscosity[i] = side.fluid.viscosity;
    duty.conductivity[i] = side.fluid.conductivity;
    duty.pressure_drop[i] = liquid_drop(answer.pressure_drop[i], side.fluid.density);
  }
  duty.inlet_temperature[0] = answer.inlet_temperature;
  duty.outlet_temperature[0] = answer.outlet_temperature;
  duty.velocity[1] = answer.velocity;
}

Status rate(Position position, bool two_liquids) {
  const Int slot = slot_of(position, two_liquids);
  if (slot == 0) return wrong_input;
  const PlateAndShellFiles& files = two_liquids ? liquid_plate_and_shell_files : plate_and_shell_files;
  const OutsideProgram program = {program_name,
                                  files.input,
                                  files.answer,
                                  slot,
                                  message::evaporator::program_failed,
                                  "ERROR - plate-and-shell program not installed: exchanger not rated"};
  start_transfer(program);

  PlateDuty duty;
  Status status;
  find_plate_duty(position, two_liquids, duty, status);
  if (status != 0) {
    const records::Message incomplete = two_liquids ? message::subcooler::input : message::evaporator::input;
    records::Messages{slot}.raise(status == plate_duty_status::no_properties ? message::evaporator::medium_unknown
                                                                             : incomplete);
    return wrong_input;
  }
  if (files.write(files.input, duty) != 0) return refuse_transfer(program, no_transfer_file);
  if (const Status run = run_outside_program(program)) return run;
  PlateAndShellAnswer answer;
  if (files.read(files.answer, answer) != 0) return refuse_transfer(program, no_answer);
  if (!answer.error.empty()) return refuse_transfer(program, error_in_answer, answer.error);

  const PositionRow& row = *find_position(position);
  store_plates(row, answer);
  (two_liquids ? store_liquid_duty : store_refrigerant_duty)(row, duty, answer);
  return rated;
}

}  // namespace

bool plate_and_shell_available() {
  return !find_outside_program(program_name).empty();
}

void QH0787(Position position, Status& status) {
  status = rate(position, false);
}

void QH1058(Position position, Status& status) {
  status = rate(position, true);
}

}  // namespace exchanger
