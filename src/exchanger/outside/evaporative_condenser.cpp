/*
 * Has an evaporative condenser rated by an outside program through two transfer files and takes
 * the condensing temperature it answers into the duty record. The steps build on each other: the
 * old answer is removed, the input file is written and closed, the program runs, and only then is
 * the answer read. On a failure the duty keeps its values.
 */
#include "exchanger/outside/evaporative_condenser.h"

#include <string>

#include "exchanger/common/element_file.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/outside_program.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"

namespace exchanger {

void rate_evaporative_condenser(EvaporativeMode mode, Status& status) {
  status = wrong_input;
  if (mode != EvaporativeMode::rate) return;
  constexpr OutsideProgram program = {"BALT.EXE",
                                      "BALT_INP.XML",
                                      "BALT_OUT.XML",
                                      records::message_slot::condenser,
                                      records::message::evaporator::program_not_run,
                                      "ERROR - evaporative condenser program not installed: condenser not rated"};
  start_transfer(program);
  const PositionRow& condenser = *find_position(Position::condenser);
  auto& duty = *condenser.two_phase_duty;
  ElementFile file(program.input, "BALT_INPUT");
  file.write("model", condenser.entry->model.view());
  file.write("refrigerant", "R" + records::refrigerant_selection.designation.str());
  file.write("capacity", duty.capacity);
  // In this duty the outlet temperature holds the wet bulb, and definition_selector the
  // desuperheater.
  file.write("wet_bulb_temperature", duty.outlet_temperature);
  file.write("desuperheater", duty.definition_selector);
  file.write("condensing_temperature", duty.saturation_temperature);
  if (file.close() != 0) {
    status = refuse_transfer(program, no_transfer_file);
    return;
  }
  status = run_outside_program(program);
  // run_outside_program has raised its message already, so its status is passed on as it is.
  if (status != rated) return;

  // Stays -999 when the answer names no temperature.
  Real condensing_temperature = -999;
  std::string error;
  const bool readable = read_elements(program.answer, [&](std::string_view tag, std::string_view line) {
    if (tag == "condensing_temperature") condensing_temperature = elements::read_real(line);
    if (tag == "error") error = without_padding(elements::read_text(line));
  });
  // An error text wins over a temperature: if the answer has both, the text is reported and the
  // temperature dropped.
  if (!readable || (error.empty() && condensing_temperature == -999)) {
    status = refuse_transfer(program, no_answer);
  } else if (!error.empty()) {
    status = refuse_transfer(program, error_in_answer, error);
  } else {
    duty.saturation_temperature = condensing_temperature;
  }
}

}  // namespace exchanger
