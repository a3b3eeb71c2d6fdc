/*
 * Translates a balanced plate duty into the elements of the program's input file and its answer
 * file back into numbers. The two tables at the top pair file names with a writer and a reader,
 * and callers go through these pointers. The writers share the plate description and the
 * description of a side; they differ in whether the refrigerant's temperatures and name or a
 * second liquid follow.
 */
#include "exchanger/outside/plate_and_shell_transfer.h"

#include "exchanger/common/element_file.h"
#include "records/refrigerant_selection.h"

namespace exchanger {

// Both tables name the same two files, so one exchange must be finished before the next begins,
// whichever route it belongs to.
PlateAndShellFiles plate_and_shell_files = {"VAHT_INP.XML", "VAHT_OUT.XML", write_plate_and_shell_input,
                                            read_plate_and_shell_answer};
PlateAndShellFiles liquid_plate_and_shell_files = {"VAHT_INP.XML", "VAHT_OUT.XML", write_liquid_plate_and_shell_input,
                                                   read_liquid_plate_and_shell_answer};

namespace {

// Indexed by the number of PlateService; the order here must follow that enumeration.
constexpr std::string_view service_names[] = {"evaporator", "condenser", "liquid"};

/// The plates as far as they are given.
void write_plates(ElementFile& file, const PlateDuty& duty) {
  const PositionRow& row = *find_position(duty.position);
  const auto& record = *row.record;
  // Index of the shell side in the record's pairs; the plate side is the other one. With two
  // liquids and tube_side 2 it is 1, so the shell passes come from entry 1 and the plate passes
  // from entry 0. In all other cases it is 0.
  const int shell_side = duty.service == PlateService::two_liquids && row.single_phase_duty->tube_side == 2 ? 1 : 0;
  file.write("application", service_names[int(duty.service)]);
  // Any letter other than that of a rating asks for a design.
  file.write("mode", record.selection_letter == records::PlateTask::rating ? "rating" : "design");
  file.write("size", row.entry->model.view());
  // Two plates make one channel of the shell side: 24 channels give 48 plates.
  file.write("plates", 2 * record.channel_number[shell_side]);
  file.write("plate_type", record.channel_type[shell_side].characters(1, 1));
  file.write("plate_passes", record.pass_number[1 - shell_side]);
  file.write("shell_passes", record.pass_number[shell_side]);
}

void write_side(ElementFile& file, const PlateSide& side) {
  file.write("medium", side.medium);
  file.write("inlet_temperature", side.inlet);
  file.write("outlet_temperature", side.outlet);
  file.write("flow", side.flow);
  file.write("density", side.fluid.density);
  file.write("heat_capacity", side.fluid.heat_capacity);
  file.write("conductivity", side.fluid.conductivity);
  file.write("viscosity", side.fluid.viscosity);
  file.write("fouling", side.fouling);
  file.write("allowed_pressure_drop", side.allowed_drop);
}

}  // namespace

Status write_plate_and_shell_input(std::string_view name, const PlateDuty& duty) {
  ElementFile file(name, "VAHTERUS_INPUT");
  write_plates(file, duty);
  file.write("capacity", duty.capacity);
  file.write("saturation_temperature", duty.saturation_temperature);
  file.write("superheat", duty.superheat);
  file.write("subcooling", duty.subcooling);
  file.write("gas_temperature", duty.gas_temperature);
  write_side(file, duty.side[plate_side::secondary]);
  file.write("refrigerant", "R" + records::refrigerant_selection.designation.str());
  return file.close();
}

Status write_liquid_plate_and_shell_input(std::string_view name, const PlateDuty& duty) {
  ElementFile file(name, "VAHTERUS_INPUT");
  write_plates(file, duty);
  file.write("capacity", duty.capacity);
  // Both sides use the same tags, so only their order tells them apart: the cooled liquid first,
  // then the heated one.
  for (const PlateSide& side : duty.side) write_side(file, side);
  return file.close();
}

Status read_plate_and_shell_answer(std::string_view name, PlateAndShellAnswer& answer) {
  // Clears the results of an earlier reading. An element that the file lacks therefore stays 0 or
  // blank, and the status does not tell of it.
  answer = {};
  int sides = 0;
  const bool readable = read_elements(name, [&](std::string_view tag, std::string_view line) {
    // Pairs each tag with a reference into the answer, so the loop below writes straight into it.
    // A new plain number needs only a row here.
    const struct {
      std::string_view tag;
      Real& value;
    } values[] = {
        {"saturation_temperature", answer.saturation_temperature},
        {"inlet_temperature", answer.inlet_temperature},
        {"outlet_temperature", answer.outlet_temperature},
        {"capacity", answer.capacity},
        {"coefficient", answer.coefficient},
        {"area", answer.area},
        {"margin", answer.margin},
        {"velocity", answer.velocity},
    };
    for (const auto& value : values)
      if (tag == value.tag) value.value = elements::read_real(line);
    if (tag == "plates") answer.plates = elements::read_integer(line);
    if (tag == "error") answer.error = without_padding(elements::read_text(line));
    // The tag comes once for each side, and the order decides: of 12 and 30 the first goes to
    // entry 0, the second to entry 1. Further ones are ignored.
    if (tag == "pressure_drop" && sides < 2) answer.pressure_drop[sides++] = elements::read_real(line);
  });
  return readable ? 0 : 1;
}

// Both answers have the same form; the separate name fills the reader's place in the table for two
// liquids.
Status read_liquid_plate_and_shell_answer(std::string_view name, PlateAndShellAnswer& answer) {
  return read_plate_and_shell_answer(name, answer);
}

}  // namespace exchanger
