/*
 * Writes the questions to the second brand's program as a file of tagged lines: a rating of one
 * model, a list of models to rate, or a short command. The lines are gathered in memory section by
 * section, with SI values converted to US units on the way. They are then written under a working
 * name and renamed, so the program does not find a half written file under the input name.
 * Commands and ratings share that name, so a new one replaces one still waiting.
 */
#include "screw/rating/kesto_input.h"

#include <utility>

#include "base/formatter.h"
#include "base/quantity_units.h"
#include "elements/element_lines.h"
#include "models/type_codes.h"
#include "platform/files.h"
#include "records/exchanger_data.h"
#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"
#include "refrig/properties/plant_pressures.h"
#include "screw/rating/kesto_link.h"
#include "screw/rating/kesto_oils.h"
#include "screw/rating/kesto_units.h"

namespace screw {
namespace {

using records::Stage;
using records::StageRecord;

/// Collects its lines itself: a selection may have the channel of the element documents open.
class InputFile {
 public:
  // Adds the tag line and no more: the caller has to close what it opens, in the right order.
  void open(std::string_view tag) { body_ += "  <" + std::string(tag) + ">\n"; }
  void close(std::string_view tag) { body_ += "  </" + std::string(tag) + ">\n"; }
  void text(std::string_view tag, std::string_view value) { add(elements::transfer_text, tag, std::string(value)); }
  void flag(std::string_view tag, bool value) { add(elements::transfer_logical, tag, Logical(value)); }
  void real(std::string_view tag, Real value) { add(elements::transfer_real, tag, value); }
  // Converts from SI and writes two decimals: 5 °C goes out as 41.00. Differences of temperature
  // need their own unit, without the offset of 32.
  void quantity(std::string_view tag, us::Unit unit, Real value) {
    text(tag, base::format_value(unit.from_si(value), "F7.2"));
  }

  // Returns 0 on success, otherwise the status of the write or of the rename.
  Status deliver() const {
    const Status status =
        platform::write_whole_file(kesto_file::work, "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n<CALVERA_OUTPUT>\n" +
                                                         body_ + "</CALVERA_OUTPUT>\n");
    // Removes the earlier input even if the write failed, so that the program cannot answer an
    // outdated question. It also clears the name for the rename.
    platform::delete_file(kesto_file::input);
    return status == 0 ? platform::rename_file(kesto_file::work, kesto_file::input) : status;
  }

 private:
  // `transfer` is one of the element functions for text, logical or real, used in write mode to
  // format the line, which is then indented and appended.
  void add(auto transfer, std::string_view tag, auto value) {
    std::string line;
    Int length = 0;
    transfer(elements::ElementMode::write, tag, 0, 0, value, line, length);
    body_ += "    " + line + "\n";
  }

  std::string body_;
};

// Spells the model the way the program expects: family NR1 with 193 and S gives "NRV 193S". Model
// 355 gets one more letter, B after length X and H after the others, as in "NRV 355XB".
std::string model_name(const records::CompressorDefinition& compressor) {
  std::string name(compressor.family_code == "NR1" ? "NRV " : compressor.family_code.padded());
  name += compressor.model_number.padded();
  name += compressor.length_letter.padded();
  if (compressor.model_number == "355") name += compressor.length_letter == "X" ? "B" : "H";
  return name;
}

// The high stage is rated like a single-stage machine. For the low stage the kind of interstage
// decides between direct and intercooled booster.
const char* duty_name(Stage which) {
  if (which == Stage::high) return "Single Stage";
  const bool direct = records::unit_definition.head.interstage_kind == records::Interstage::booster;
  return direct ? "Booster - Direct" : "Booster - Intrcld";
}

std::string refrigerant_name(Stage which) {
  const auto& unit = records::unit_definition.head;
  const auto& plant = records::refrigerant_selection;
  // In a cascade the low stage has a refrigerant of its own; its name is then looked up by code
  // instead of using the plant's designation.
  const bool own_circuit = which == Stage::low && unit.is_cascade() && plant.code == unit.low_stage_refrigerant_code;
  std::string name = own_circuit ? records::medium_name(plant.code).str() : plant.designation.str();
  // Drops the leading R and blanks, so "R 717" goes on as "717". The R is put back at the end,
  // without a blank.
  name.erase(0, name.find_first_not_of("R "));
  // Where our properties come from is nothing to the program.
  name = models::base_refrigerant(name.substr(0, name.find(' ')));
  return name == "134A" ? "R134a" : "R" + name;
}

// Modes other than injection and water, unknown ones included, are sent as thermosyphon.
const char* oil_cooling_name(Int mode) {
  if (mode == records::oil_cooling::injection) return "Liquid Injection";
  return mode == records::oil_cooling::water ? "Water" : "Thermosyphon";
}

/// A line loss in K as a pressure with its unit: "0.52PSIa".
std::string line_drop(Real celsius, Real loss) {
  constexpr Int us_customary = 2;
  // The formatting function follows the global unit system, so this is switched for the one call
  // and then put back; otherwise later output would change its units.
  const Int unit_system = std::exchange(base::active_unit_system, us_customary);
  Text<20> text;
  refrig::write_pressure_change(celsius, loss, text);
  base::active_unit_system = unit_system;
  return text.str();
}

void write_machine(InputFile& file, Stage which, const records::CompressorDefinition& compressor,
                   const StageRecord& stage) {
  file.text("Model", model_name(compressor));
  file.text("Duty", duty_name(which));
  file.text("Refrig", refrigerant_name(which));
  file.text("Oil", convert_kesto_oil_name(compressor.oil_name.view(), stage.oil_number));
  file.flag("SwingDuty", false);
  file.text("DriveMode", "Fixed Speed");
  file.real("DriverSpeed", us::rpm.from_si(stage.shaft_speed));
  file.text("ElecCycle", std::to_string(records::exchanger_data.motor[which].line_frequency) + " Hz");
  file.text("RatingTarget", "% Capacity");
  file.real("PercentEvapCapTarget", stage.load);
  // The target named above is the percentage of capacity, so these fields have no influence on the
  // choice of load and get a fixed filler.
  for (const char* unused_target : {"PercentSuctVolFlowTarget", "EvapCapacityTarget", "SuctMassFlowTarget",
                                    "SuctVolFlowTarget", "ShaftPowerTarget"})
    file.real(unused_target, 100);
  file.text("OilPump", which == Stage::high ? "None" : "Demand");
  file.text("OilCooling", oil_cooling_name(stage.oil_cooling_mode));
  file.text("SuctValve", "Standard");
  file.text("DiscValve", "Standard");
}

void write_conditions(InputFile& file, const StageRecord& stage) {
  // The record holds the total superheat, the program wants evaporator and line apart: 10 K in
  // total with 4 K in the line are sent as 6 and 4.
  file.quantity("EvapSuperheat", us::fahrenheit_difference, stage.suction_superheat - stage.suction_line_superheat);
  file.quantity("SuctLineSuperheat", us::fahrenheit_difference, stage.suction_line_superheat);
  file.real("DiscLineDesuperheat", 0);
  file.quantity("CondSubcooling", us::fahrenheit_difference, stage.liquid_subcooling);
  file.real("ExternalSubcooling", 0);
  file.quantity("EvapTemp", us::fahrenheit, stage.evaporating_temperature);
  // Condenser, intercooler and intermediate temperature are the same for a single stage record:
  // the bubble point on its discharge side.
  for (const char* tag : {"CondTemp", "InterclrTemp", "IntermedTemp"})
    file.quantity(tag, us::fahrenheit, stage.condensing_bubble);
  // The losses are kept in K, so the saturation temperature of the line concerned is needed to
  // turn them into a pressure.
  file.text("SuctLinePresDrop", line_drop(stage.evaporating_temperature, stage.suction_line_loss));
  file.text("DiscLinePresDrop", line_drop(stage.condensing_temperature, stage.discharge_line_loss));
}

void write_side_port(InputFile& file, const StageRecord& stage) {
  file.flag("EconFlag", stage.economizer_mode > records::economizer::none);
  // The ampersand is already escaped here, as XML demands.
  file.text("EconType", stage.economizer_mode == records::economizer::closed ? "DX Shell &amp; Tube" : "Flash Tank");
  file.quantity("EconApproach", us::fahrenheit_difference, stage.economizer_approach);
  file.quantity("EconPresDrop", us::psi, stage.economizer_port_loss);
  file.flag("EconFixedFlag", false);
  file.real("EconTemp", 0);
  file.flag("SideFlag", stage.side_load_capacity > 0);
  file.flag("SideCapFlag", stage.side_load_capacity > 0);
  file.quantity("SideCapacity", us::tons, stage.side_load_capacity);
  file.quantity("SideTemp", us::fahrenheit, stage.side_load_temperature);
  file.quantity("SidePresDrop", us::psi, stage.side_load_line_loss);
}

void write_injection(InputFile& file, const StageRecord& stage) {
  // An oil flow of practically zero means that none is given. The program is then asked to aim at
  // a discharge temperature, with 180 as target, instead of a total oil flow.
  const bool flow_given = stage.oil_flow >= 1e-8f;
  file.text("MainInjFlowType", flow_given ? "Total Oil Flow" : "Discharge Temp");
  file.real("DiscTempTarget", flow_given ? 0 : 180);
  file.quantity("TotalOilFlowTarget", us::gallons_per_minute, stage.oil_flow);
  file.real("ValvePosition", 50);
  file.real("LiqInjMainInjValvePos", 5);
  file.real("LiqInjTargetDiscTemp", 160);
  file.text("LiqInjPiping", "Free");
}

void write_details(InputFile& file, Stage which, const StageRecord& stage) {
  const bool booster = which == Stage::low;
  // For the low stage the liquid leaves the intercooler below the bubble point by the subcooling.
  // With a bubble point of -10 °C and 5 K, the feed is -15 °C, sent as 5 °F, and the approach is
  // -5 K, sent as -9. The high stage has no intercooler and sends zero for the SI values.
  file.quantity("InterclrApproach", us::fahrenheit_difference, booster ? -stage.liquid_subcooling : 0);
  file.quantity("InterclrLiqFeedTemp", us::fahrenheit, booster ? stage.condensing_bubble - stage.liquid_subcooling : 0);
  for (const char* tag : {"IntermedDesuperheat", "EconContribSuperheat", "EconNoncontribSuperheat"}) file.real(tag, 0);
  file.quantity("SideContribSuperheat", us::fahrenheit_difference, stage.side_load_superheat);
  file.real("SideNoncontribSuperheat", 0);
  file.quantity("SideExternalSubcooling", us::fahrenheit_difference, stage.side_load_subcooling);
  file.quantity("OilSupplyTemp", us::fahrenheit, stage.oil_inlet_temperature);
  file.real("OilFilterPresDrop", 5);
  file.real("OilCoolerPresDrop", 5);
  file.flag("DiscPortOversize", false);
  file.flag("SidePortOversize", false);
  // A ratio of 0 in the record stands for no fixed ratio.
  file.flag("FixedViFlag", stage.fixed_volume_ratio != 0);
  file.text("FixedVi", "5.0");
}

}  // namespace

// Every command but `stop` goes out as the alive query; `read_kesto_answer` recognises the reply
// to it and returns `alive`.
Status write_kesto_command(KestoCommand command) {
  InputFile file;
  file.text("POLLER_ALIVE", command == KestoCommand::stop ? "KILL" : "ALIVE?");
  return file.deliver();
}

// The list of models, if there is one, comes ahead of the operation mode and the input proper. The
// input still names the one model of `compressor`, whose family code is also put before each entry
// of the list, so the entries in `models` must come without it.
Status write_kesto_input(Stage which, const records::CompressorDefinition& compressor, const StageRecord& stage,
                         std::span<const std::string> models) {
  InputFile file;
  if (!models.empty()) {
    file.open("Compressor_list");
    for (const std::string& model : models)
      file.text("Compressor_type", std::string(compressor.family_code.padded()) + model);
    file.close("Compressor_list");
  }
  file.open("operation_mode");
  file.flag("economizer", stage.economizer_mode > records::economizer::none);
  file.flag("side_load", stage.side_load_capacity > 0.1f);
  file.close("operation_mode");
  file.open("Input");
  write_machine(file, which, compressor, stage);
  write_conditions(file, stage);
  write_side_port(file, stage);
  write_injection(file, stage);
  write_details(file, which, stage);
  file.close("Input");
  return file.deliver();
}

}  // namespace screw
