/*
 * Finds an economizer for a screw stage by filling a duty record and letting the vessel or
 * shell-and-tube selection try candidates against it. EconomizerSelection is built anew at each
 * call; what has to last from one call to the next lies in the stage's records, the catalogue
 * entry and unit_run_flags. begin() settles type and duty and has to come before the first
 * go_on(), which a resumed call then runs alone. During the search flow and capacity are those of
 * one economizer; once the stage's done flag is set, finish() turns them back into totals and
 * raises the warnings.
 */
#include "unit/equipment/economizer.h"

#include <algorithm>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/selection/economizer_vessel_selection.h"
#include "exchanger/selection/selection_files.h"
#include "exchanger/selection/shell_and_tube_selection.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/slot_scope.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/saturation.h"
#include "unit/equipment/candidate_file.h"
#include "unit/equipment/refrigerant_sides.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

constexpr int liquid_side = 0;  // of the subcooler and the superheater

namespace medium = records::medium;
namespace type = models::type;
namespace selection = records::selection;
namespace economizer = records::economizer;
namespace message = records::message;
using exchanger::Position;
using records::Messages;
using records::Stage;
using records::unit_run_flags;

/// Compressors that take the economizers of the row behind the one with their number.
struct LargerMachine {
  // Each string is a set of single letters, and one hit in either set is enough. An empty set
  // matches no letter, so a 128 counts as larger by the drive letter R alone and a 151 by the
  // length letter E or L.
  std::string_view model, length_letters, drive_letters;
};
constexpr LargerMachine larger_machines[] = {
    {"128", "", "R"}, {"163", "", "R"}, {"133", "L", ""}, {"151", "EL", ""},
    {"233", "L", ""}, {"283", "L", ""}, {"355", "L", ""},
};

/// Economizers that the maker combines with a compressor; null when it is not in the list.
const exchanger::EconomizerRow* find_row(const records::CompressorDefinition& compressor) {
  const auto rows = exchanger::economizer_rows;
  const auto row = std::ranges::find(rows, compressor.model_number.view(), &exchanger::EconomizerRow::compressor);
  if (row == rows.end()) return nullptr;
  const auto holds = [](std::string_view letters, const Text<1>& letter) {
    return letters.find(letter[0]) != letters.npos;
  };
  const bool larger = std::ranges::any_of(larger_machines, [&](const LargerMachine& machine) {
    return machine.model == compressor.model_number && (holds(machine.length_letters, compressor.length_letter) ||
                                                        holds(machine.drive_letters, compressor.drive_letter));
  });
  // The second row is reached by stepping on from the first match, without a look at the
  // compressor it names. Each model of larger_machines therefore needs its larger row directly
  // behind its first one in economizer_rows.
  return &row[larger ? 1 : 0];
}

class EconomizerSelection {
 public:
  EconomizerSelection(Stage stage, Int number)
      : which_(stage),
        number_(number),
        stage_(records::stage_data.stage[stage]),
        compressor_(records::component_definitions.compressor[stage]),
        entry_(records::component_definitions.economizer[stage]),
        duty_(records::unit_equipment.economizer[stage]),
        messages_{records::message_slot::economizer[stage]},
        done_(unit_run_flags.economizer_done[stage]) {}

  /// Prepares the duty and the candidates. False when there is nothing to select.
  bool begin() {
    unit_run_flags.selection_pending = true;
    unit_run_flags.pending = false;
    messages_.clear_all();
    if (!applies()) return false;
    // A part load is rated with the economizer that stands in the entry, so the stage is switched
    // to keep and candidates() offers that model alone. This has to happen before settle_type(),
    // which empties the entry for the other choices.
    if (records::is_part_load(stage_.load) && stage_.economizer_selection > selection::none)
      stage_.economizer_selection = selection::keep;
    open_candidate_file(which_, "ECO", number_);
    if (stage_.load < 1) {
      platform::write_line(exchanger::selection_log, "stopped compressor - no economizer computation");
      close_candidate_file();
      return false;
    }
    settle_type();
    messages_.raise_if(stage_.economizer_selection == selection::keep, message::economizer::model_is_fixed);
    messages_.raise_if(stage_.economizer_selection == selection::also_select, message::economizer::not_standard);
    fill_duty();
    return true;
  }

  void go_on() {
    {
      // The inner block ends the life of media as soon as the selection returns, so medium slots
      // and refrigerant code are put back after each step and not just after the last one.
      const RefrigerantOnBothSides media(which_);
      Status status = 0;  // the log and the messages tell the reason
      if (stage_.economizer_mode == economizer::open) {
        exchanger::select_economizer_vessel(position(), candidates(), status);
      } else {
        exchanger::select_shell_and_tube({.position = position(),
                                          .patterns = candidates(),
                                          .size = {},
                                          .pressure_limit = 5,
                                          .wanted_temperature = boiling_temperature()},
                                         status);
      }
    }
    if (done_) finish();
  }

 private:
  Position position() const { return exchanger::economizer_position(which_); }

  bool applies() const {
    const bool has_mode = stage_.economizer_mode == economizer::open || stage_.economizer_mode == economizer::closed;
    return has_mode && stage_.economizer_selection != selection::none && is_screw(which_) && !compressor_.is_multiple();
  }

  /// Vessel, exchanger for ammonia, exchanger for other refrigerants.
  int column() const {
    // The same index picks the type code from economizer_types and the sizes from a compressor's
    // row, so both tables have to keep this order. A closed economizer with R717 gives 1, with
    // another refrigerant 2.
    if (stage_.economizer_mode == economizer::open) return 0;
    return records::refrigerant_of(which_) == medium::r717 ? 1 : 2;
  }

  void settle_type() {
    if (stage_.economizer_selection == selection::keep) {
      // Null bytes become spaces before the blank tests below and before the model serves as a
      // pattern.
      std::ranges::replace(entry_.type_code.bytes, '\0', ' ');
      std::ranges::replace(entry_.model.bytes, '\0', ' ');
      const bool named = !entry_.type_code.blank() && !entry_.model.blank();
      messages_.raise_if(!named, message::economizer::none_preselected);
      // The answer shows the warning with its exchanger.
      if (!named) entry_.type_code = exchanger::economizer_types[column()];
    } else {
      // Without a row there are no standard sizes to offer: the stage goes over to also_select,
      // and candidates() then returns an empty list.
      if (!find_row(compressor_)) stage_.economizer_selection = selection::also_select;
      // Emptying the entry also removes the model of a former run. finish() takes a blank model as
      // the sign that nothing was found, so an old name would hide a failure.
      entry_ = {};
      entry_.type_code = exchanger::economizer_types[column()];
    }
    entry_.medium_name_1 = entry_.medium_name_2 =
        records::medium_name(records::refrigerant_of(which_) + medium::secondary_offset);
  }

  exchanger::ModelPatterns candidates() const {
    if (stage_.economizer_selection == selection::keep) return {entry_.model};
    const auto* row = find_row(compressor_);
    if (stage_.economizer_selection != selection::select || !row) return {};
    const std::string_view* sizes = row->sizes[column()];
    return {sizes[0], sizes[1], sizes[2]};
  }

  /// K by which the liquid's saturation temperature falls on its way from the condenser.
  Real liquid_drop() const {
    const auto& definitions = records::component_definitions;
    // A component with a blank type code is not fitted, and whatever its duty record holds is not
    // counted. With 0.5 K in the subcooler, 0.3 K in the high stage's economizer and 0.2 K in its
    // superheater, the high stage gets 0.5 K and the low stage 1.0 K.
    Real drop = definitions.exchanger.subcooler.type_code.blank()
                    ? 0
                    : records::stage_data.duty.subcooler.pressure_drop[liquid_side];
    if (which_ == Stage::high) return drop;
    if (!definitions.economizer.high.type_code.blank()) drop += records::unit_equipment.economizer.high.pressure_drop;
    if (!definitions.exchanger.superheater.high.type_code.blank())
      drop += records::stage_data.duty.superheater.high.pressure_drop[liquid_side];
    return drop;
  }

  /// One economizer serves all compressors, but this pass is about one of them.
  bool serves_all() const { return stage_.common_economizer && is_repeated(which_); }
  const records::StagePlantResult& total() const { return records::unit_results.plant.stage[which_]; }
  Real boiling_temperature() const { return serves_all() ? total().economizer_value : stage_.economizer_temperature; }

  /// °C at which that liquid would boil.
  Real liquid_saturation() const {
    if (records::has_own_circuit(which_)) return stage_.condensing_temperature;
    const Real condensing = records::stage_data.stage.high.condensing_temperature;
    // A booster alone has only the default for it, at which R744 is no liquid.
    const bool above_critical = condensing >= refrig::critical_temperature(records::refrigerant_of(which_));
    if (above_critical && !records::has_compressor(Stage::high)) return warm_liquid();
    return condensing - liquid_drop();
  }

  /// °C of the liquid that comes to the economizer.
  Real warm_liquid() const {
    if (records::has_own_circuit(which_)) return stage_.condensing_temperature;
    // For a low stage the approach is added to its condensing temperature: -10 °C and 5 K give
    // liquid of -5 °C.
    if (which_ == Stage::low) return stage_.condensing_temperature + records::unit_definition.head.interstage_approach;
    const bool has_subcooler = !records::component_definitions.exchanger.subcooler.type_code.blank();
    return has_subcooler ? records::stage_data.duty.subcooler.outlet_temperature[liquid_side]
                         : stage_.condensing_temperature - records::unit_equipment.condenser.subcooling;
  }

  /// The liquid that goes to the evaporator is cooled by a share of it that boils at the pressure of the port.
  void fill_duty() {
    // Read before the record is emptied below. The inner maximum keeps the upper bound at 1 or
    // more, as std::clamp needs its bounds in order. With two compressors, 0 becomes 1 and 4
    // becomes 2.
    const Real count = std::clamp(duty_.number, 1.0f, std::max(stage_.number_of_compressors, 1.0f));
    duty_ = {};
    duty_.number = count;
    duty_.medium = records::refrigerant_of(which_) + medium::secondary_offset;
    duty_.superheat = 8;
    // Medium and reference temperature have to stand in the record before liquid_pressure() is
    // called, because it reads both from there.
    duty_.reference_temperature = liquid_saturation();
    duty_.companion_value = liquid_pressure();
    duty_.flow_kind = records::flow_kind::mass;
    // A share per economizer: a flow of 1.2 for two economizers is searched for as 0.6 each, and
    // finish() multiplies it back to 1.2.
    duty_.flow = (serves_all() ? total().economizer_flow : records::stage_data.cycle[which_].mass_flow) / count;
    duty_.capacity = (serves_all() ? total().economizer_capacity : stage_.economizer_capacity) / count;
    if (stage_.economizer_mode == economizer::closed) duty_.fouling = column() == 1 ? 5e-5f : 2e-4f;
    const Real liquid = warm_liquid() == 0 ? 0.01f : warm_liquid();  // 0 would be an open value
    duty_.liquid_temperature = liquid;  // with which a vessel finds its flow from the duty, in a low stage too
    // The liquid has to enter at least 0.1 K below its saturation temperature. With a reference of
    // 34 °C, liquid of 30 °C stays at 30, but 34 becomes 33.9; liquid_temperature keeps the
    // unlimited value.
    duty_.inlet_temperature = std::min(liquid, duty_.reference_temperature - 0.1f);
  }

  /// Fluids of the medium slots are known by their pressure.
  Real liquid_pressure() const {
    if (!medium::is_known_by_pressure(duty_.medium)) return 0;
    const RefrigerantOnBothSides media(which_);
    const records::SlotScope slot(3, true);
    Status status = 0, member_status = 0;
    const Real pressure = refrig::saturation_pressure(duty_.medium - medium::secondary_offset,
                                                      duty_.reference_temperature, status, member_status);
    return status == 0 ? pressure : 0;
  }

  void finish() {
    duty_.flow *= duty_.number;
    duty_.capacity *= duty_.number;
    duty_.rating_unknown = records::unknown::outlet;
    duty_.definition_selector = records::defined_by::companion;
    const bool none = entry_.model.blank();
    if (which_ == Stage::high) {
      const Messages stage{stage_slot(Stage::high)};
      stage.raise_if(none, message::stage::no_economizer_selected);
      stage.raise_if(none, message::stage::compute_economizer_separately);
    } else {
      messages_.raise_if(none, message::economizer::none_selected);
      messages_.raise_if(none, message::economizer::compute_separately);
    }
    // The second brand has no standard economizers.
    const bool second_brand =
        stage_.compressor_type_code >= type::nrv_120 && stage_.compressor_type_code <= type::nr1_355;
    // settle_type() turns select into also_select for a compressor without a row; for these type
    // codes the stage is handed back as select.
    if (stage_.economizer_selection == selection::also_select && second_brand)
      stage_.economizer_selection = selection::select;
    close_candidate_file();
    unit_run_flags.selection_pending = false;
  }

  const Stage which_;
  const Int number_;
  records::StageRecord& stage_;
  const records::CompressorDefinition& compressor_;
  records::ExchangerEntry& entry_;
  records::TwoPhaseDuty& duty_;
  const Messages messages_;
  Logical& done_;
};

}  // namespace

void select_economizer(Stage stage, Int compressor_number) {
  EconomizerSelection selection(stage, compressor_number);
  const bool goes_on = unit_run_flags.resumable_run && unit_run_flags.selection_pending;
  // begin() would clear messages and duty, so a resumed call must skip it; outside a resumable run
  // each call starts with it. When begin() refuses, setting the flag tells the caller that nothing
  // more will come.
  if (goes_on || selection.begin())
    selection.go_on();
  else
    unit_run_flags.economizer_done[stage] = true;
}

}  // namespace unit
