/*
 * Rates plate-and-shell exchangers by handing their duty to an outside program and storing what it
 * answers. Both public routes end in one function, which picks the message slot and the pair of
 * transfer functions, has the duty balanced, writes the input, runs the program and reads the
 * answer. Any step that fails ends the route with its own status, before the plate and duty
 * records are touched.
 */
#include "exchanger/outside/plate_and_shell_route.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "exchanger/outside/outside_program.h"
#include "exchanger/outside/plate_and_shell_transfer.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"

namespace exchanger {
namespace {

namespace message = records::message;

constexpr std::string_view program_name = "Vahterus_XML.exe";

/// Messages of the routes. Oil coolers have slots of their own beside the selection's.
struct RouteSlots {
  Position position;
  Int with_refrigerant, with_liquids;
};
// A 0 means that the position has no such route: a subcooler has none with refrigerant, an
// evaporator none with two liquids.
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

void store_plates(const PositionRow& row, const PlateAndShellAnswer& answer) {
  auto& record = *row.record;
  record.service_k = answer.coefficient;
  record.effective_plate_area = answer.area;
  record.number_of_plates = answer.plates;
  record.excessive_area = answer.margin;
  char text[8];
  // The first letter of the model and the last three digits of the plate count: a model starting
  // with A gives A048 for 48 plates and for 1048. Taking the remainder first keeps the text within
  // its eight characters.
  std::snprintf(text, sizeof text, "%c%03d", row.entry->model[0], std::abs(answer.plates % 1000));
  auto& result = records::oil_equipment_results.position[result_index(row.position)];
  result.model_text = text;
  std::ranges::copy(answer.pressure_drop, result.pressure_drop);
}

/// The program's word counts for the temperatures of the secondary medium, or of the liquid that is cooled.
void store_duty(PlateDuty duty, const PlateAndShellAnswer& answer) {
  // The duty is a copy, so these values reach the records only through store_plate_duty. The flow,
  // the fluid values and a second liquid's temperatures stay as find_plate_duty balanced them.
  duty.capacity = answer.capacity;
  duty.saturation_temperature = answer.saturation_temperature;
  duty.side[plate_side::secondary].inlet = answer.inlet_temperature;
  duty.side[plate_side::secondary].outlet = answer.outlet_temperature;
  const auto [first_drop, second_drop] = answer.pressure_drop;
  // The answer has a single velocity, which goes to the second entry; the first is stored as 0.
  store_plate_duty(duty, {.coefficient = answer.coefficient,
                          .area = answer.area,
                          .margin = answer.margin,
                          .pressure_drop = {first_drop, second_drop},
                          .velocity = {0, answer.velocity}});
}

Status rate(Position position, bool two_liquids) {
  const Int slot = slot_of(position, two_liquids);
  // Without a slot there is nowhere to put a message, so the status alone tells of the refusal.
  if (slot == 0) return wrong_input;
  const PlateAndShellFiles& files = two_liquids ? liquid_plate_and_shell_files : plate_and_shell_files;
  const OutsideProgram program = {program_name,
                                  files.input,
                                  files.answer,
                                  slot,
                                  message::evaporator::program_failed,
                                  "ERROR - plate-and-shell program not installed: exchanger not rated"};
  // Comes before the input check, so that a refused duty does not leave the answer of an earlier
  // run behind.
  start_transfer(program);

  PlateDuty duty;
  Status status;
  find_plate_duty(position, two_liquids, duty, status);
  if (status != 0) {
    const records::Message incomplete = two_liquids ? message::subcooler::input : message::evaporator::input;
    // A medium without properties has its own message; any other status means that the input does
    // not close the heat balance.
    records::Messages{slot}.raise(status == plate_duty_status::no_properties ? message::evaporator::medium_unknown
                                                                             : incomplete);
    return wrong_input;
  }
  if (files.write(files.input, duty) != 0) return refuse_transfer(program, no_transfer_file);
  // `rated` is 0 and goes on; any other status returns here, its message already raised.
  if (const Status run = run_outside_program(program)) return run;
  PlateAndShellAnswer answer;
  if (files.read(files.answer, answer) != 0) return refuse_transfer(program, no_answer);
  if (!answer.error.empty()) return refuse_transfer(program, error_in_answer, answer.error);

  // The records change only from here on, after the last check.
  const PositionRow& row = *find_position(position);
  store_plates(row, answer);
  store_duty(duty, answer);
  return rated;
}

}  // namespace

bool plate_and_shell_available() {
  return !find_outside_program(program_name).empty();
}

void rate_plate_and_shell(Position position, Status& status) {
  status = rate(position, false);
}

void rate_liquid_plate_and_shell(Position position, Status& status) {
  status = rate(position, true);
}

}  // namespace exchanger
