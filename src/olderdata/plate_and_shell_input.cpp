/*
 * Hands the duty of a plate-and-shell exchanger to a separate program as a text file and takes its
 * result from another of the same layout. Both directions share the key table and `Values`, an
 * array of texts indexed by line number. Writing checks position and refrigerant, lets three
 * describe functions fill in what is known and then prints the whole key table. Reading fills the
 * array by line number and converts the result lines to an answer. The refrigerant comes from the
 * global selection and the plate data from the position's record, so both must be set before a
 * file is written.
 */
#include "olderdata/plate_and_shell_input.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <string>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/common/formulas.h"
#include "platform/paths.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"

namespace olderdata {
namespace {

namespace medium = records::medium;
namespace unknown = records::unknown;
using exchanger::PlateDuty;
using exchanger::Position;
using records::PlateTask;

// clang-format off
enum Line : Int {
  // The values are the line numbers in the file, so a new name in the middle of a group shifts
  // those after it. The gaps (13 to 20, 31 to 40, 52 to 60) have no key. `version` must stay the
  // last, because it sizes the array in `Values`.
  application = 1, mode, capacity, size, plates, plate_type, plate_passes, shell_passes, allowed_drop,
  second_allowed_drop, liquid_flow, vapour_flow,
  evaporating = 21, superheat, hot_gas, condensing, subcooled, inlet, outlet, fouling,
  refrigerant = 41, viscosity, density, heat_capacity, conductivity, plate_nozzle, plate_connection, shell_inlet_nozzle,
  shell_outlet_nozzle, shell_inlets, shell_outlets,
  model = 61, liquid_drop, refrigerant_drop, found_saturation, found_outlet, found_capacity, coefficient, area,
  found_plates, margin, velocity, nozzle_velocity, error_text, version,
};
// clang-format on

struct Key {
  // The order of the table is the order of the lines in a written file. A line without an entry
  // here is neither written nor accepted when reading.
  Line line;
  std::string_view text;
};
// \260 is the degree sign.
constexpr Key keys[] = {
    {application, "Application"},
    {mode, "0 =  Manual, 1 =  Automatic,  2 = Rating"},
    {capacity, "Capacity (kW)"},
    {size, "Size (2,3,5,7 or 9)"},
    {plates, "Number of plates"},
    {plate_type, "Plate type (HH=1, LL=2)"},
    {plate_passes, "Number of passes plate side"},
    {shell_passes, "Number of passes shell side"},
    {allowed_drop, "Allowed Press.drop /liquid1 (kPa)"},
    {second_allowed_drop, "Allowed Press.drop /liquid2 (kPa)"},
    {liquid_flow, "Flow Rate /liquid (kg/s)"},
    {vapour_flow, "Flow Rate /vapor (kg/s)"},
    {evaporating, "Evap.Temp ( \260C)"},
    {superheat, "dT Superheat - evaporator (K)"},
    {hot_gas, "Temp. vapour in - condenser (deg.C)"},
    {condensing, "Cond.Temp ( \260C)"},
    {subcooled, "Sub cooled Temp. - codenser ( \260C)"},
    {inlet, "Inlet Temp. /liquid1 (\260C)"},
    {outlet, "Outlet Temp. /liquid (\260C)"},
    {fouling, "Fouling factor (m2K/W)"},
    {refrigerant, "Medium / Steam side (1-12)"},
    {viscosity, "Dynamic viscosity (kg/ms)"},
    {density, "Specific gravity (kg/m3)"},
    {heat_capacity, "Specific Heat (J/kgK)"},
    {conductivity, "Thermal Cond. (W/mK)"},
    {plate_nozzle, "Plate side (DN)"},
    {plate_connection, "Plate side: 1, 2 or 3 (one end, diff. ends or both ends)"},
    {shell_inlet_nozzle, "Shell side /Inlet (DN)"},
    {shell_outlet_nozzle, "Shell side /Outlet (DN)"},
    {shell_inlets, "Nb.of Pieces / Shell Inlet (1-2)"},
    {shell_outlets, "Nb.of Pieces / Shell Outlet (1-2)"},
    {model, "Exchanger type"},
    {liquid_drop, "Press. drop /liquid (kPa)"},
    {refrigerant_drop, "Press. drop /refrigerant (kPa)"},
    {found_saturation, "Saturation temperature (\260C)"},
    {found_outlet, "Outlet temperature /liquid (\260C)"},
    {found_capacity, "Capacity (kW)"},
    {coefficient, "Heat transfer coefficient (W/m2K)"},
    {area, "Heat transfer area (m2)"},
    {found_plates, "Number of plates (result)"},
    {margin, "Margin (%)"},
    {velocity, "Velocity /liquid (m/s)"},
    {nozzle_velocity, "Nozzle velocity (m/s)"},
    {error_text, "Error text"},
    {version, "Program version"},
};

// medium code, the program's number
constexpr Int program_media[][2] = {
    {medium::r717, 1},  {medium::r22, 2},   {medium::r134a, 3}, {medium::r404a, 4}, {medium::r404n, 4},
    {medium::r507, 5},  {medium::r507n, 5}, {medium::r407c, 6}, {medium::r407n, 6}, {medium::r410a, 7},
    {medium::r410n, 7}, {medium::r290, 8},  {medium::r744d, 9}, {medium::r744, 9},
};

// Compared as text and not as a number, so the spelling matters.
constexpr std::string_view not_given = "0.1E+36";
// Offsets from 0: the number is in characters 0 to 2, the value in 5 to 19, and the key follows
// from 20.
constexpr std::size_t number_width = 3, value_column = 5, value_width = 15;

/// The value texts of a file by their line.
class Values {
 public:
  // Lines that no describe function sets, such as the nozzle sizes and the vapour flow, therefore
  // go out as not given.
  Values() { texts_.fill(not_given); }

  // The line is not checked against the array; it must lie between 0 and `version`. The reader
  // ensures this by asking for the key first.
  void put_text(Line line, std::string_view text) { texts_[line] = text; }
  void put(Line line, const base::FormatItem& value, std::string_view format) {
    texts_[line] = base::format_value(value, format);
  }
  void put_if(bool given, Line line, Real value, std::string_view format) {
    if (given) put(line, value, format);
  }

  // Numbers are formatted to the right of 15 places; this moves them to the start of the column.
  // It works on a copy, so the stored text stays as it was.
  Text<value_width> closed_up(Line line) const {
    Text<value_width> text = texts_[line];
    base::remove_blanks(text);
    return text;
  }
  // Without this the mark would be read as a huge number, and an answer lacking its error line
  // would seem to report an error.
  std::string_view text(Line line) const { return texts_[line] == not_given ? "" : texts_[line].view(); }
  std::optional<Real> number(Line line) const { return base::read_free_value<Real>(text(line)); }

 private:
  // One more than the last line, so that a line number is its own index; element 0 stays unused.
  std::array<Text<value_width>, version + 1> texts_;
};

// The liquid flows on the plate side and the refrigerant on the shell side. In the record's pairs
// the liquid has index 1 for a condenser and 0 for the other positions.
void describe_plates(const exchanger::PositionRow& row, Real liquid_density, Values& values) {
  const auto& record = *row.record;
  const bool condenser = row.position == Position::condenser;
  const int plate_side = condenser ? 1 : 0, shell_side = 1 - plate_side;
  const PlateTask task = record.selection_letter;
  const bool rating = task == PlateTask::rating, selecting = task == PlateTask::design || task == PlateTask::automatic;
  values.put(application, row.position == Position::evaporator ? 3 : condenser ? 2 : 0, "I1");
  values.put(mode, rating ? 2 : selecting ? 1 : 0, "I1");
  values.put_text(size, row.entry->model.characters(1, 1));
  values.put_text(model, row.entry->model);
  // Two plates for each shell-side channel: 30 channels give 60. Other tasks put a blank here,
  // which replaces the mark for "not given".
  values.put_text(plates, rating ? base::format_value(2 * record.channel_number[shell_side], "I4") : "");
  values.put(plate_type, record.channel_type[shell_side][0] == 'L' ? 2 : 1, "I1");
  values.put(plate_passes, record.pass_number[plate_side], "I2.2");
  values.put(shell_passes, record.pass_number[shell_side], "I2.2");
  // The record states the loss as a height of liquid in m. With 1000 kg/m³, 5 m become about 49
  // kPa.
  values.put(allowed_drop, liquid_density * record.max_pressure_loss[plate_side] * exchanger::gravity / 1000, "F15.3");

  constexpr Int one_end = 1, different_ends = 2, both_ends = 3;
  // Matters only with a single inlet connection: one pass gives 1, several passes give 2. Any
  // other number of inlets gives 3, whatever the passes.
  const Int single_inlet = record.pass_number[plate_side] > 1 ? different_ends : one_end;
  values.put(plate_connection, record.inlet_connections[plate_side] == 1 ? single_inlet : both_ends, "I1");
  values.put(shell_inlets, record.inlet_connections[shell_side], "I1");
  values.put(shell_outlets, record.outlet_connections[shell_side], "I1");
}

// The quantity that the duty marks as unknown stays "not given", which leaves it for the program
// to find.
void describe_liquid(const PlateDuty& duty, Values& values) {
  const exchanger::PlateSide& side = duty.side[exchanger::plate_side::secondary];
  values.put_if(side.unknown != unknown::capacity, capacity, duty.capacity, "F15.2");
  values.put_if(side.unknown != unknown::flow, liquid_flow, side.flow, "F15.5");
  values.put_if(side.unknown != unknown::inlet, inlet, side.inlet, "F15.1");
  values.put_if(side.unknown != unknown::outlet, outlet, side.outlet, "F15.1");
  values.put(fouling, side.fouling, "F15.7");
  values.put(viscosity, side.fluid.viscosity, "F15.8");
  values.put(density, side.fluid.density, "F15.1");
  // From kJ/(kg K) to J/(kg K): 4.19 becomes 4190.
  values.put(heat_capacity, side.fluid.heat_capacity * 1000, "F15.5");
  values.put(conductivity, side.fluid.conductivity, "F15.5");
}

/// A rating finds the saturation temperature.
void describe_refrigerant(const PlateDuty& duty, records::ExchangerRecord& record, Values& values) {
  const Real saturation = duty.saturation_temperature;
  const bool rating = record.selection_letter == PlateTask::rating;
  // Outside this range the temperature counts as not stated. A stated one goes to both the
  // evaporating and the condensing line, whatever the position.
  const bool stated = !rating && saturation >= -400 && saturation <= 500;
  values.put_if(stated, evaporating, saturation, "F15.1");
  values.put_if(stated, condensing, saturation, "F15.1");
  // Saturation at 35 and a subcooling of 3 K give 32.0; a negative subcooling counts as 0.
  values.put_if(!rating, subcooled, saturation - std::clamp(duty.subcooling, 0.0f, 100.0f), "F15.1");
  values.put(superheat, duty.superheat, "F15.1");
  // A reference into the position's record, so the corrected temperature outlives this call.
  Real& gas = record.refrigerant_inlet_temperature;
  // The lower bound is applied last and wins. At a saturation of 40, a gas of 20 becomes 41 and
  // one of 200 becomes 150.
  if (!records::has_compressor(records::Stage::high)) gas = std::max(std::min(gas, 150.0f), saturation + 1);
  values.put(hot_gas, gas, "F15.1");
}

}  // namespace

// The reader also uses the empty result to reject numbers that are no line, including 0.
std::string_view find_file_key(Int line) {
  const auto key = std::ranges::find(keys, line, [](const Key& row) { return Int(row.line); });
  return key == std::end(keys) ? "" : key->text;
}

// Variants of a refrigerant can share a number: `r404a` and `r404n` both give 4.
std::optional<Int> find_program_medium(Int code) {
  for (const auto& [known, number] : program_media)
    if (known == code) return number;
  return {};
}

Status write_plate_and_shell_file(std::string_view name, const PlateDuty& duty) {
  constexpr Status not_created = 1, unknown_refrigerant = 2, not_written = 3;
  // This and the refrigerant are checked before the file is opened, so a refusal on either leaves
  // no file behind. The row is dereferenced further down on the strength of this check.
  if (duty.position < Position::evaporator || duty.position > Position::high_economizer) return not_created;
  const auto medium_number = find_program_medium(records::refrigerant_selection.code);
  if (!medium_number) return unknown_refrigerant;
  const std::string path = platform::host_path(name);
  // An existing file is never overwritten; the caller has to remove the last one first. The error
  // code keeps a failed query from throwing, and opening the file then decides.
  if (std::error_code ignored; std::filesystem::exists(path, ignored)) return not_created;
  std::ofstream file(path);
  if (!file) return not_created;

  const exchanger::PositionRow& row = *exchanger::find_position(duty.position);
  Values values;
  values.put(refrigerant, *medium_number, "I2.2");
  describe_plates(row, duty.side[exchanger::plate_side::secondary].fluid.density, values);
  describe_liquid(duty, values);
  describe_refrigerant(duty, *row.record, values);
  for (const Key& key : keys)
    file << base::format_line("I3.3,2X,A15,A60", {Int(key.line), values.closed_up(key.line), Text<60>(key.text)})
         << '\n';
  // Closing flushes the buffer, so a failure of the last write shows in the stream's state before
  // it is tested.
  file.close();
  return file ? 0 : not_written;
}

// A file that cannot be opened yields no lines, so the answer is filled with zeros and the status
// is 1.
Status read_plate_and_shell_file(std::string_view name, exchanger::PlateAndShellAnswer& answer) {
  Values values;
  std::ifstream file(platform::host_path(name));
  for (std::string text; std::getline(file, text);) {
    // Lines ended by CR LF would otherwise keep the CR as part of a short value.
    if (text.ends_with('\r')) text.pop_back();
    // A number that cannot be read becomes 0, which has no key, and the line is skipped.
    const Int line = base::read_fixed_field<Int>(text.substr(0, number_width)).value_or(0);
    // Only the number decides; the key text in the file is not compared. The length test keeps
    // `substr` from throwing on a short line. If a line occurs twice, the later one counts.
    if (!find_file_key(line).empty() && text.size() > value_column)
      values.put_text(Line(line), text.substr(value_column, value_width));
  }

  // A missing result becomes 0, which looks the same as a stated 0 in the answer.
  const auto result = [&values](Line line) { return values.number(line).value_or(0); };
  answer = {.saturation_temperature = result(found_saturation),
            .inlet_temperature = result(inlet),
            .outlet_temperature = result(found_outlet),
            .capacity = result(found_capacity),
            .pressure_drop = {result(refrigerant_drop), result(liquid_drop)},
            .coefficient = result(coefficient),
            .area = result(area),
            .plates = base::read_free_value<Int>(values.text(found_plates)).value_or(0),
            .margin = result(margin),
            .velocity = result(velocity),
            .error = std::string(values.text(error_text))};
  // Tests whether the values are there, not their size, so a capacity of 0 still counts as an
  // answer.
  const bool rated = values.number(found_saturation) && values.number(inlet) && values.number(found_outlet) &&
                     values.number(found_capacity);
  // An error text is a valid answer too: after status 0 the caller still has to look at `error`.
  return rated || !answer.error.empty() ? 0 : 1;
}

}  // namespace olderdata
