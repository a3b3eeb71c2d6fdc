// Makes the project files of the data folder from catalogue/projects.txt.
//
//   make_projects CATALOGUE DATA_FOLDER
//
// The projects are written by the project file service itself, so their layout is known in one place.

#include <cstdio>
#include <string>

#include "base/table_file.h"
#include "exchanger/catalogue/model_lists.h"
#include "models/definition_check.h"
#include "platform/files.h"
#include "project/project_file.h"
#include "records/exchanger_data.h"
#include "records/instances.h"
#include "records/medium_names.h"

namespace {

using records::Stage;

namespace defined_by = records::defined_by;
namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;

// Media numbers as the records use them. Water is the default for the exchangers below, and glycol
// replaces it in the evaporator alone.
constexpr Int water = 200, ethylene_glycol = 202;

struct Project {
  std::string file, title, compressor;
  Real motor_power;
  Int poles;
  Real speed;  // 1/s
  std::string evaporator, condenser;
  Real glycol;  // %

  // Takes columns 1 to 9 in order. The table gives the speed per minute and the records want it
  // per second, so 2940 becomes 49.
  explicit Project(const base::TableRow& row)
      : file(row.text(1)),
        title(row.text(2)),
        compressor(row.text(3)),
        motor_power(Real(row.real(4))),
        poles(row.integer(5)),
        speed(Real(row.real(6) / 60)),
        evaporator(row.text(7)),
        condenser(row.text(8)),
        glycol(Real(row.real(9))) {}
};

// Values that all projects share. They go on top of freshly reset records, and fill_compressor
// later adds the speed, power and poles of the high stage.
void fill_stages() {
  // The binding is a reference, so the writes reach the global record. It goes by position: the
  // high stage has to be the first element.
  auto& [high, low] = records::stage_data.stage;
  for (auto* stage : {&high, &low}) {
    stage->suction_superheat = 5;
    stage->oil_cooler_selection = records::selection::select;
    stage->oil_separator_number = 1;
    stage->motor_defined = true;
  }
  // One temperature stands for all three forms, so bubble and dew don't differ: the low stage
  // evaporates at -40 and condenses at -10.
  low.evaporating_temperature = low.evaporating_bubble = low.evaporating_dew = -40;
  low.condensing_temperature = low.condensing_bubble = low.condensing_dew = -10;
  low.liquid_subcooling = 0;
  for (const Stage stage : records::both_stages) {
    auto& motor = records::exchanger_data.motor[stage];
    motor.line_frequency = 50;
    motor.motor_number = 1;
    motor.start_mode = 1;
    motor.drive_letter = records::transmission::direct;
    records::unit_results.electrical[stage].voltage = 400;
    records::unit_results.part_load[stage].steps_valid = true;
  }
}

// Works from the general to the particular: a loop gives a group its common values, then single
// exchangers get their own temperatures. The specific lines have to stay below their loop.
void fill_exchangers() {
  for (auto* duty : records::stage_data.duty.all()) {
    duty->number = 1;
    duty->tube_side = 2;
    duty->water_kind = 1;
    // Index 1 is the water side. The medium of side 0 is left as the reset made it.
    duty->medium[1] = water;
    duty->flow_kind[0] = duty->flow_kind[1] = flow_kind::volume;
    duty->rating_unknown[0] = unknown::outlet;
    duty->rating_unknown[1] = unknown::flow;
    duty->definition_selector[0] = duty->definition_selector[1] = defined_by::companion;
  }
  // Has to follow the loop above, which would otherwise put unknown::flow back over the not_chosen
  // of side 1.
  for (const Stage stage : records::both_stages) {
    auto& duty = records::stage_data.duty.oil_cooler[stage];
    duty.inlet_temperature[1] = 25;
    duty.outlet_temperature[1] = 30;
    duty.rating_unknown[1] =
        unknown::not_chosen;  // a job can't say: the outlet when it gives the flow, or else the flow
  }
  // Water is set here even for a glycol project; make_project changes the evaporator afterwards.
  for (auto* duty : records::unit_equipment.all()) {
    duty->number = 1;
    duty->medium = water;
    duty->fouling = 0.0002f;
    duty->flow_kind = flow_kind::volume;
    duty->rating_unknown = unknown::flow;
    duty->definition_selector = defined_by::companion;
    duty->oil_content_after_separator = 5.0f;
    duty->oil_content_in_evaporator = 0.005f;
  }
  auto& evaporator = records::unit_equipment.evaporator;
  // Both temperatures are given because the flow is the unknown: the evaporator cools its water
  // from 12 to 7, and the condenser warms its own from 25 to 30.
  evaporator.inlet_temperature = 12;
  evaporator.outlet_temperature = 7;
  auto& condenser = records::unit_equipment.condenser;
  condenser.inlet_temperature = 25;
  condenser.outlet_temperature = 30;
  condenser.subcooling = 2;  // the stage takes its own from here when the project is loaded
  for (auto* position : records::exchanger_data.position.all()) {
    position->margin = 5;
    position->pass_number[0] = position->pass_number[1] = 1;
    position->selection_letter = records::PlateTask::rating;
  }
}

void fill_plant() {
  auto& unit = records::unit_definition;
  unit.head.interstage_cooler_count = 1;
  unit.head.cascade_mode = 1;
  unit.head.cascade_difference = 5;
  for (auto* exchanger : unit.cascade.all()) {
    exchanger->number = 1;
    exchanger->oil_content_after_separator = 5.0f;
    exchanger->oil_content_in_evaporator = 0.005f;
    exchanger->separator_loss = 0.3f;
  }
  for (auto& line : records::line_definitions.definition) line.set_computed(false);
  auto& order = records::order_input;
  order.options.vi_choice = {2, 2};
  order.options.currency = "DKK";
  const char* const texts[] = {"Tellix II", "Standard", "Automatic Vi"};
  for (int i = 0; i < 3; ++i) {
    const int line[] = {0, 12, 14};
    // Each text fills two neighbouring lines: "Tellix II" goes to 0 and 1, "Standard" to 12 and
    // 13, "Automatic Vi" to 14 and 15.
    order.text_lines[line[i]] = order.text_lines[line[i] + 1] = texts[i];
  }
}

/// False when the program itself does not know the compressor.
bool fill_compressor(const Project& project) {
  auto& definition = records::component_definitions.compressor.high;
  // The name is cut by position, counted from 1 with both ends included: four characters of
  // family, three of model number, one of length and one of drive. A shorter family must be padded
  // in the catalogue, or the later parts shift.
  const Text<9> name = project.compressor;
  definition.family_code = name.characters(1, 4);
  definition.model_number = name.characters(5, 7);
  definition.length_letter = name.characters(8, 8);
  definition.drive_letter = name.characters(9, 9);
  auto& stage = records::stage_data.stage.high;
  // The oil number is not set by the fill functions here, so the name follows what the reset has
  // left.
  definition.oil_name = records::medium_name(stage.oil_number);
  stage.shaft_speed = project.speed;
  auto& motor = records::exchanger_data.motor.high;
  motor.rated_power = project.motor_power;
  motor.pole_number = project.poles;
  Text<128> refusal;
  // 0 means accepted. The check comes after the definition is filled in, and its refusal text is
  // dropped: the caller learns just that the project can't be made.
  return models::check_compressor_definition("717 ", Stage::high, refusal) == 0;
}

/// "-" is none. False when the catalogue has no such type.
bool fill_exchanger(std::string_view name, records::ExchangerEntry& entry) {
  // The entry stays as the reset left it, and the project can still be made.
  if (name == "-") return true;
  // The first four characters are the type, the fifth is a separator that is skipped, and the rest
  // is the model: "ABCD-12" gives "ABCD" and "12".
  const auto type = exchanger::find_type(name.substr(0, 4));
  if (!type) return false;
  entry.type_code = name.substr(0, 4);
  entry.model = name.substr(5);
  records::put_class_code(entry, type->class_code);
  entry.medium_name_1 = "R717";
  entry.medium_name_2 = records::medium_name(water);
  return true;
}

// The records are global, so each project starts with a reset, or values of the previous row would
// leak into it. The shared values come next, then those of the row, and saving is last. 0 is
// success.
Status make_project(const Project& project, const std::string& folder) {
  records::reset_plant_records();
  fill_stages();
  fill_exchangers();
  fill_plant();
  auto& entries = records::component_definitions.exchanger;
  // Stops at the first part that is refused, before anything is saved.
  if (!fill_compressor(project) || !fill_exchanger(project.evaporator, entries.evaporator) ||
      !fill_exchanger(project.condenser, entries.condenser)) {
    return 1;
  }
  // The medium, its strength and its displayed name have to change together. This comes after
  // fill_exchangers and fill_exchanger, since both write water. A glycol of 0 keeps the water.
  if (project.glycol > 0) {
    records::unit_equipment.evaporator.medium = ethylene_glycol;
    records::unit_equipment.evaporator.companion_value = project.glycol;
    entries.evaporator.medium_name_2 = records::medium_name(ethylene_glycol);
  }
  // save_project takes no arguments: the path and the title reach it through the records, so they
  // are set after the reset and before the call.
  records::poller_state.user_data_file = folder + project.file;
  records::project_data.project_title = project.title;
  return project::save_project();
}

}  // namespace

// Answers 2 for wrong usage, 1 for a failure and 0 when all rows are made. The first failure ends
// the run, and files written for earlier rows stay.
int main(int argc, char** argv) {
  if (argc != 3) return 2;
  const std::string catalogue = std::string(argv[1]) + "/projects.txt";
  const std::string folder = std::string(argv[2]) + "/";
  records::poller_state.data_path = folder;
  const auto table = base::read_table(catalogue);
  std::string begun;  // files that this run has written to
  for (const auto& row : table.rows) {
    const Project project(row);
    // Several rows may name the same file. It is deleted just before its first row, so old
    // contents go but projects of this run remain. The bars keep "a.dat" from being found inside
    // "ba.dat".
    if (begun.find("|" + project.file + "|") == std::string::npos) platform::delete_file(folder + project.file);
    begun += "|" + project.file + "|";
    if (make_project(project, folder) == 0 && table.error().empty()) continue;
    std::fprintf(stderr, "%s:%d: this project can't be made. %s\n", catalogue.c_str(), row.line(),
                 table.error().c_str());
    return 1;
  }
  // A catalogue without rows counts as a failure, so a build doesn't go on with no projects.
  return table.rows.empty() ? 1 : 0;
}
