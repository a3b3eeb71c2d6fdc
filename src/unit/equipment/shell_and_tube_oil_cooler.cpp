/*
 * Selects shell-and-tube oil coolers for a screw stage, cooled by water or brine from one of two
 * series, or by boiling refrigerant. Each selecting call builds a short-lived object and runs
 * take_step(): begin() settles type, media and duty unless a search is pending, the exchanger
 * selection tries the candidates, and finish() completes the records once the stage's done flag is
 * set. What has to last between steps lies in `search`, which settle_type() empties, and in the
 * global records. While parallel coolers are searched for, the duty holds the figures of one;
 * finish() turns them into totals.
 */
#include "unit/equipment/shell_and_tube_oil_cooler.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/media.h"
#include "exchanger/selection/oil_cooler_selection.h"
#include "exchanger/selection/shell_and_tube_selection.h"
#include "records/component_definitions.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "unit/equipment/oil_cooler_sizes.h"
#include "unit/equipment/refrigerant_sides.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

namespace medium = records::medium;
namespace defined_by = records::defined_by;
namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
namespace selection = records::selection;
namespace message = records::message;
using exchanger::Position;
using records::Stage;
using records::unit_run_flags;

constexpr Int sea_water = 255;
constexpr double gravity = 9.81;
constexpr Real oil_fouling = 2e-4f, sea_water_fouling = 5e-5f;

/// Large compressors. Their oil may lose the same pressure with any refrigerant, and in the tables they stand behind
/// the small ones.
constexpr std::string_view large_models[] = {"81", "83", "85", "87", "89"};
constexpr Real large_model_pressure_loss = 50000;  // Pa

/// Compressors that start with a larger cooler than others of their row.
struct LargerStart {
  std::string_view model;
  bool low_stage;
  std::string_view drive_letter;  // blank: any
};
// Model, stage and drive letter all have to agree: a 110 starts larger in the high stage with the
// letter R, an 83 or 89 in the low stage with any letter.
constexpr LargerStart larger_starts[] = {{"110", false, "R"}, {"83", true, ""}, {"89", true, ""}};

struct Series {
  const exchanger::OilCoolerSeries& models;
  SizeFile list_file;
  Real usual_fouling[3];  // m² K/W by kind of water
  bool is_standard;
};
const Series standard_series = {exchanger::standard_oil_coolers, SizeFile::oil_coolers, {2e-4f, 3e-4f, 2e-4f}, true};
const Series alternative_series = {
    exchanger::alternative_oil_coolers, SizeFile::oil_coolers, {5e-4f, 3e-4f, 5e-4f}, false};
const Series refrigerant_series = {exchanger::refrigerant_oil_coolers, SizeFile::refrigerant_oil_coolers, {}, false};

/// What a selection over several calls remembers. It begins anew with each one.
struct Search {
  std::vector<SizeRow> listed;                          // the plant's own candidates
  Real reference_temperature = 0, companion_value = 0;  // of the oil
  Real water_fouling = 0;
  bool adjusted = false;  // the water's outlet, because of its pressure loss
  bool whole_series = false;
};
// One object serves both stages and all three series, so a search has to be over before the next
// one begins.
Search search;

/// What all three routines do with a stage.
class OilCooler {
 public:
  OilCooler(Stage stage, const Series& series)
      : which_(stage),
        series_(series),
        stage_(records::stage_data.stage[which_]),
        cycle_(records::stage_data.cycle[which_]),
        compressor_(records::component_definitions.compressor[which_]),
        entry_(records::component_definitions.oil_cooler[which_]),
        side_data_(records::stage_data.duty.oil_cooler[which_]),
        messages_{records::message_slot::oil_cooler[which_]},
        done_(unit_run_flags.oil_cooler_done[which_]) {}

 protected:
  Position position() const { return exchanger::oil_cooler_position(which_); }
  bool stop_with(records::Message warning) {
    messages_.raise(warning);
    return false;
  }

  bool is_large_model() const {
    return std::ranges::find(large_models, compressor_.model_number.view()) != std::end(large_models);
  }
  const exchanger::OilCoolerRow* find_row() const {
    const auto rows = series_.models.rows;
    const auto row = std::ranges::find(rows, compressor_.model_number.view(), &exchanger::OilCoolerRow::compressor);
    return row == rows.end() ? nullptr : &*row;
  }
  /// The plant's own candidates for this compressor, if it has a list.
  const SizeRow::Column* find_listed() const {
    const auto row = std::ranges::find(search.listed, compressor_.model_number.view(), &SizeRow::compressor);
    if (row == search.listed.end()) return nullptr;
    // The list for water-cooled coolers has the columns R717 and REST, the one for
    // refrigerant-cooled coolers a single column, which is taken with any refrigerant.
    const bool second_column =
        series_.list_file == SizeFile::oil_coolers && records::refrigerant_selection.code != medium::r717;
    return &row->column[second_column ? 1 : 0];
  }

  /// Settles which models are tried. False: there is nothing to select.
  bool settle_type(bool with_sea_water) {
    search = {};
    if (records::poller_state.options.list_file_switch == 1) {
      std::string message;
      Status status = 0;
      read_oil_cooler_sizes(series_.list_file, search.listed, message, status);
      if (status != 0) return false;
    }
    if (stage_.oil_cooler_selection == selection::keep) {
      std::ranges::replace(entry_.type_code.bytes, '\0', ' ');
      std::ranges::replace(entry_.model.bytes, '\0', ' ');
      const bool named = !entry_.type_code.blank() && !entry_.model.blank();
      messages_.raise_if(!named, message::oil_cooler::none_preselected);
      if (!named)
        entry_.type_code = series_.models.rows.front().type;  // the answer shows the warning with its exchanger
      // A cooler to be kept needs type code and model; with either one blank the selection ends
      // with the warning.
      return named;
    }
    messages_.clear(message::oil_cooler::none_preselected);
    entry_ = {};
    if (stage_.oil_cooler_selection == selection::none) return false;
    const auto* row = find_row();
    if (!row) {
      // A compressor outside the table borrows the type of the first row. also_select makes
      // candidates() return an empty list, so the sizes of that row are not taken for its own.
      row = &series_.models.rows.front();
      stage_.oil_cooler_selection = selection::also_select;
    }
    const auto* listed = find_listed();
    // Sea water comes first, then the plant's list, then the catalogue; a listed type code does
    // not count with sea water.
    entry_.type_code = with_sea_water ? row->sea_water_type : listed ? listed->type_code.view() : row->type;
    return true;
  }

  exchanger::ModelPatterns candidates() const {
    if (stage_.oil_cooler_selection == selection::keep) return {entry_.model};
    const auto* row = find_row();
    if (stage_.oil_cooler_selection != selection::select || !row || search.whole_series) return {};
    exchanger::ModelPatterns models;
    if (const auto* listed = find_listed()) {
      // A list line with fewer than eight sizes leaves blank cells, which must not become
      // patterns.
      std::ranges::copy_if(listed->sizes, std::back_inserter(models), [](const auto& size) { return !size.blank(); });
      return models;
    }
    const bool larger = series_.is_standard && std::ranges::any_of(larger_starts, [this](const LargerStart& start) {
                          return start.model == compressor_.model_number && start.low_stage == (which_ == Stage::low) &&
                                 (start.drive_letter.empty() || compressor_.drive_letter == start.drive_letter);
                        });
    for (const auto size : series_.models.candidates(*row, larger)) models.push_back(size);
    return models;
  }

  /// The sizes of the row suit a single stage. A booster has less oil to cool: when all of them are too large for it,
  /// the whole series is tried.
  bool goes_on_with_series() {
    const bool applies = done_ && entry_.model.blank() && which_ == Stage::low &&
                         stage_.oil_cooler_selection == selection::select && !search.whole_series;
    if (!applies) return false;
    // candidates() returns an empty list from now on, and the test above lets this happen once in
    // a search.
    search.whole_series = true;
    done_ = false;
    return true;
  }

  /// kW of each cooler at the load that needs more. Coolers in series share one duty.
  Real needed_capacity(Real number) const {
    const Real load = std::max(stage_.oil_cooler_capacity, stage_.oil_cooler_capacity_min_load);
    // With 60 kW at full load and 80 kW at minimum load, two parallel coolers need 40 kW each, two
    // in series 80 kW together.
    return stage_.oil_coolers_in_series ? load : load / number;
  }

  /// m³/s; the stage's record tells that of one compressor.
  Real total_oil_flow() const { return stage_.oil_flow * stage_.number_of_compressors; }

  /// Allowed pressure loss of the oil in m, or in Pa when the unit system asks for it. `density` in kg/m³.
  Real pressure_limit(Real density) const {
    const auto& options = records::poller_state.options;
    if (options.user_limits_switch == 1) return options.user_pressure_limit[which_];
    const bool low = which_ == Stage::low || records::component_definitions.low_stage_only;
    const bool r717 = records::refrigerant_selection.code == medium::r717;
    // The lower limit of 1 keeps the division below from failing while no density is known.
    const double pascals_per_metre = gravity * std::max(density, 1.0f);
    double metres = low ? (r717 ? 8 : 4) : (r717 ? 12 : 6);
    if (is_large_model()) metres = large_model_pressure_loss / pascals_per_metre;
    // At 850 kg/m³ a metre is 8338.5 Pa, so 12 m for R717 in a high stage are about 100 kPa, and
    // the 50000 Pa of a large model are about 6 m.
    return Real(options.pressure_unit_switch == 1 ? metres * pascals_per_metre : metres);
  }

  void end() {
    done_ = true;
    // Without this the next call would take the finished search for a pending one and skip
    // begin().
    unit_run_flags.pending = false;
  }

  const Stage which_;
  const Series& series_;
  records::StageRecord& stage_;
  const records::StageCycleRecord& cycle_;
  const records::CompressorDefinition& compressor_;
  records::ExchangerEntry& entry_;
  records::SinglePhaseDuty& side_data_;  // oil and coolant of the stage
  const records::Messages messages_;
  Logical& done_;
};

/// Side 1 is the oil, side 2 the water or brine.
class WaterCooledOilCooler : OilCooler {
 public:
  using OilCooler::OilCooler;

  void take_step() {
    // Clearing by range relies on the order of the messages: one that is placed between the two
    // ends is cleared as well.
    messages_.clear_range(message::oil_cooler::no_types, message::oil_cooler::consult_maker);
    messages_.clear_range(message::oil_cooler::smaller_one_exists, message::oil_cooler::not_needed_now);
    if (series_.is_standard) messages_.clear({message::oil_cooler::slow_water, message::oil_cooler::low_fouling});
    if (!unit_run_flags.pending) {
      // Cleared at the start alone, because adjust_water() raises it during a search and it has to
      // outlast the steps that follow.
      messages_.clear(message::oil_cooler::outlet_adjusted);
      if (!begin()) return end();
    }
    select();
    if (done_) finish();
  }

 private:
  enum : int { oil, coolant };

  bool begin() {
    // The condenser's water has to be taken over first, as its medium decides whether
    // settle_type() chooses the sea water type.
    if (duty_.link_mode == records::water_link::series) take_condenser_water();
    const bool settled = settle_type(duty_.medium[coolant] == sea_water);
    name_media();  // also of a cooler that the answer shows with a warning only
    if (!settled) return false;
    clear_unknown();
    if (!check_temperatures()) return false;
    const bool full_load_counts = stage_.oil_cooler_capacity >= stage_.oil_cooler_capacity_min_load;
    if (full_load_counts && cycle_.discharge_temperature <= 0) {
      messages_.raise(message::oil_cooler::not_needed_now);
      return false;
    }
    // The gas temperature belongs to the load with the larger oil duty, the same load that
    // needed_capacity() picks.
    fill_duty(full_load_counts ? cycle_.discharge_temperature : cycle_.discharge_temperature_min_load);
    return true;
  }

  void take_condenser_water() {
    const auto& condenser = records::unit_equipment.condenser;
    duty_.rating_unknown[coolant] = unknown::flow;
    duty_.inlet_temperature[coolant] = condenser.inlet_temperature;
    duty_.outlet_temperature[coolant] = condenser.outlet_temperature;
    duty_.medium[coolant] = condenser.medium;
    duty_.reference_temperature[coolant] = condenser.reference_temperature;
    duty_.companion_value[coolant] = 0;
    // A high stage keeps a fouling of its own if there is one, a low stage takes the condenser's
    // in any case.
    if (which_ == Stage::low || duty_.fouling[coolant] < 1e-6f) duty_.fouling[coolant] = condenser.fouling;
  }

  void clear_unknown() {
    // The field may still hold the result of a former rating, which must not pass for a given
    // value in the next one.
    const Int unknown = duty_.rating_unknown[coolant];
    if (unknown == unknown::flow) duty_.flow[coolant] = 0;
    if (unknown == unknown::inlet) duty_.inlet_temperature[coolant] = 0;
    if (unknown == unknown::outlet) duty_.outlet_temperature[coolant] = 0;
  }

  void name_media() {
    entry_.medium_name_1 = records::medium_name(stage_.oil_number);
    entry_.medium_name_2 = records::medium_name(duty_.medium[coolant]);
    // An asterisk as the sixteenth character marks an undefined medium; code and name then both
    // change to water, so that they agree.
    if (entry_.medium_name_2[15] != '*') return;  // it is defined
    duty_.medium[coolant] = medium::water;
    entry_.medium_name_2 = "WATER";
  }

  bool check_temperatures() {
    // Each test leaves out the temperature that is unknown, since clear_unknown() has set it to 0.
    const Int unknown = duty_.rating_unknown[coolant];
    const Real inlet = duty_.inlet_temperature[coolant], outlet = duty_.outlet_temperature[coolant];
    const Real hottest = std::max(cycle_.discharge_temperature, cycle_.discharge_temperature_min_load);
    if (unknown == unknown::flow && outlet <= inlet) return stop_with(message::oil_cooler::coolant_cools_down);
    // The oil leaves the cooler at its compressor inlet temperature and can't get as cold as the
    // incoming water: oil at 45 °C with water at 45 °C is refused.
    if (unknown != unknown::inlet && stage_.oil_inlet_temperature <= inlet)
      return stop_with(message::oil_cooler::coolant_too_warm);
    if (unknown != unknown::outlet && hottest < outlet) return stop_with(message::oil_cooler::coolant_above_gas);
    return true;
  }

  void fill_duty(Real oil_temperature) {
    duty_.number = std::max(duty_.number, 1.0f);
    duty_.tube_side = 2;
    // Set aside because finish() has to write them back together with the oil's number, which
    // gives way to medium::stated during the search.
    search.reference_temperature = duty_.reference_temperature[oil];
    search.companion_value = duty_.companion_value[oil];
    duty_.medium[oil] = medium::stated;
    duty_.fouling[oil] = oil_fouling;
    duty_.rating_unknown[oil] = unknown::outlet;
    duty_.definition_selector[oil] = defined_by::companion;
    duty_.inlet_temperature[oil] = oil_temperature;
    duty_.outlet_temperature[oil] = 0;
    duty_.flow[oil] = total_oil_flow();
    duty_.flow_kind[oil] = duty_.flow_kind[coolant] = flow_kind::volume;
    // Parallel coolers share oil and water, so the search sees the flow of one and finish()
    // multiplies again. In series each cooler gets the full flow.
    if (!stage_.oil_coolers_in_series)
      for (Real& flow : duty_.flow) flow /= duty_.number;

    if (duty_.water_kind < 1 || duty_.water_kind > 3) duty_.water_kind = 1;
    Real& fouling = duty_.fouling[coolant];
    // The negated test also replaces a value that is not a number. Water of kind 2 without a
    // fouling gets 3e-4.
    if (!(fouling > 0)) fouling = series_.usual_fouling[duty_.water_kind - 1];
    // Saved before the addition for sea water, so that 2e-4 is searched for as 2.5e-4 but stands
    // in the finished record as 2e-4 again.
    search.water_fouling = fouling;
    if (duty_.medium[coolant] == sea_water) fouling += sea_water_fouling;
  }

  void select() {
    try_candidates();
    if (goes_on_with_series()) {
      // The round before may have filled the unknown fields, so those of coolant and oil are
      // opened again for the second round.
      clear_unknown();
      duty_.outlet_temperature[oil] = 0;
      try_candidates();
    }
    if (!done_ || entry_.model.blank() || !adjust_water()) return;
    done_ = false;
    try_candidates();
  }

  void try_candidates() {
    const bool in_series = stage_.oil_coolers_in_series && stage_.oil_cooler_selection != selection::keep;
    const Real coolers = std::max(in_series ? stage_.series_cooler_count : duty_.number, 1.0f);
    exchanger::OilCoolerRequest request;
    request.position = position();
    request.patterns = candidates();
    request.capacity = needed_capacity(coolers);
    request.pressure_limit = pressure_limit(duty_.density[oil]);
    request.coolers = Int(coolers);
    Status status = 0;                 // the log and the messages tell the reason
    const Real number = duty_.number;  // the selection counts whole coolers
    exchanger::select_oil_cooler(request, status);
    if (!stage_.oil_coolers_in_series) duty_.number = number;
  }

  /// In packages of this kind condenser and oil cooler hang on the same water pump: the oil cooler gets less water when
  /// it would take more pressure than the condenser.
  bool adjust_water() {
    using records::unit_kind::glacorin;
    const Real loss = duty_.pressure_drop[coolant], allowed = records::unit_equipment.condenser.pressure_drop;
    const bool applies = records::unit_results.plant.unit_kind == glacorin && allowed > 0 && loss > allowed;
    // `adjusted` lasts over the calls of a search, so the outlet is raised once and the new
    // candidate's loss doesn't start another round.
    if (!applies || search.adjusted) return false;
    search.adjusted = true;
    const Real inlet = duty_.inlet_temperature[coolant];
    Real& outlet = duty_.outlet_temperature[coolant];
    // Pressure loss goes with about the square of the flow. A loss four times the allowed one asks
    // for half the flow, so water from 30 to 35 °C gets an outlet of 40 °C.
    outlet = inlet + (outlet - inlet) * std::sqrt(loss / allowed);
    duty_.rating_unknown[coolant] = unknown::flow;
    duty_.flow[coolant] = 0;
    duty_.outlet_temperature[oil] = 0;
    messages_.raise(message::oil_cooler::outlet_adjusted);
    return true;
  }

  void finish() {
    if (!stage_.oil_coolers_in_series) {
      duty_.capacity *= duty_.number;
      for (Real& flow : duty_.flow) flow *= duty_.number;
    }
    duty_.medium[oil] = stage_.oil_number;
    duty_.reference_temperature[oil] = search.reference_temperature;
    duty_.companion_value[oil] = search.companion_value;
    duty_.fouling[coolant] = search.water_fouling;
    // Comes after flow, capacity and fouling are restored, as the messages are judged by the
    // totals and by the fouling without the sea water share.
    report();
    end();
  }

  void report() {
    if (entry_.model.blank()) {
      messages_.raise_if(stage_.oil_cooler_selection == selection::keep, message::oil_cooler::none_preselected);
      messages_.raise(message::oil_cooler::none_selected);
      messages_.raise(message::oil_cooler::compute_as_subcooler);
      return;
    }
    const auto& tube = records::exchanger_results.tube[exchanger::result_index(position())];
    // The standard series takes its limits from the result of the rated tubes, the alternative one
    // has fixed limits of 0.8 and 2.0.
    const Real slowest = series_.is_standard ? tube.tube_velocity[0] : 0.8f;
    const Real fastest = series_.is_standard ? tube.tube_velocity[1] : 2.0f;
    const Real velocity = duty_.velocity[coolant];
    if (velocity < slowest) {
      messages_.raise(message::oil_cooler::water_too_slow);
      messages_.raise(which_ == Stage::high ? message::oil_cooler::raise_flow : message::oil_cooler::consult_maker);
    } else if (velocity > fastest) {
      messages_.raise(message::oil_cooler::water_too_fast);
      messages_.raise(which_ == Stage::high ? message::oil_cooler::lower_flow : message::oil_cooler::consult_maker);
    } else if (has_smaller_alternative()) {
      messages_.raise(message::oil_cooler::smaller_one_exists);
      messages_.raise(message::oil_cooler::ask_for_smaller_one);
    } else if (stage_.oil_cooler_selection == selection::also_select) {
      messages_.raise(message::oil_cooler::not_standard);
    }
    if (!series_.is_standard) return;
    messages_.raise_if(velocity < 1.5f, message::oil_cooler::slow_water);
    messages_.raise_if(duty_.fouling[coolant] < 1.5e-4f, message::oil_cooler::low_fouling);
  }

  /// The smallest candidate of a small compressor has more than a tenth to spare.
  bool has_smaller_alternative() const {
    const auto rows = series_.models.rows;
    const auto* row = find_row();
    // Comparing row addresses works because the table keeps the small compressors before the first
    // large one. With 100 kW needed and a refrigerant other than R717, a single-pass cooler of 112
    // kW counts as having a smaller alternative, one of 108 kW does not.
    const auto first_large = std::ranges::find(rows, large_models[0], &exchanger::OilCoolerRow::compressor);
    return records::refrigerant_selection.code != medium::r717 && row && row < &*first_large && duty_.pass_count == 1 &&
           duty_.capacity > 1.1f * needed_capacity(1);
  }

  records::SinglePhaseDuty& duty_ = side_data_;
};

/// The refrigerant boils in the tubes, the oil is its secondary medium.
class RefrigerantCooledOilCooler : OilCooler {
 public:
  using OilCooler::OilCooler;

  void take_step() {
    messages_.clear_range(message::oil_cooler::no_types_for_refrigerant, message::oil_cooler::condenser_too_warm);
    messages_.clear(message::oil_cooler::not_standard_for_refrigerant);
    if (!unit_run_flags.pending && !begin()) return end();
    select();
    if (goes_on_with_series()) {
      // The first round may have changed the record, so the duty is built again from the stage's
      // data before the whole series is tried.
      fill_duty();
      select();
    }
    if (done_) finish();
  }

 private:
  void select() {
    // The high stage is named for a low stage's cooler too, so that a cascade's low-stage
    // refrigerant is not set up for the boiling side.
    const RefrigerantOnBothSides media(Stage::high);
    exchanger::ShellAndTubeRequest request;
    request.position = position();
    request.patterns = candidates();
    request.pressure_limit = pressure_limit(duty_.density);
    request.wanted_temperature = boiling_temperature();
    Status status = 0;  // the log and the messages tell the reason
    exchanger::select_shell_and_tube(request, status);
  }

  Real boiling_temperature() const {
    constexpr int feed_side = 1;
    const bool with_high_stage = which_ == Stage::high || has_compressor(Stage::high);
    // Without a compressor in the high stage, a low stage's cooler takes the inlet temperature
    // given for the coolant instead of a condensing temperature.
    return with_high_stage ? records::stage_data.stage.high.condensing_temperature
                           : side_data_.inlet_temperature[feed_side];
  }

  bool begin() {
    const bool settled = settle_type(false);
    // Names are written after settle_type(), which may empty the entry, and before the refusal, so
    // that the warning is shown with its media.
    entry_.medium_name_1 = records::medium_name(records::refrigerant_selection.code + 100);
    entry_.medium_name_2 = records::medium_name(stage_.oil_number);
    if (!settled) return false;
    if (!(boiling_temperature() < stage_.oil_inlet_temperature))
      return stop_with(message::oil_cooler::condenser_too_warm);
    fill_duty();
    return true;
  }

  void fill_duty() {
    constexpr int oil = 1;  // the stage's rating has left its data there
    const Real number = std::max(duty_.number, 1.0f);
    duty_ = {};
    duty_.number = number;
    duty_.medium = medium::stated;
    duty_.liquid_temperature = boiling_temperature();
    duty_.superheat = 8;
    duty_.reference_temperature = side_data_.reference_temperature[oil];
    duty_.companion_value = side_data_.companion_value[oil];
    duty_.fouling = oil_fouling;
    duty_.capacity = needed_capacity(number);
    duty_.flow_kind = flow_kind::volume;
    duty_.flow = total_oil_flow() / number;
    // Outlet temperature, flow and capacity are given, which leaves the oil's inlet temperature as
    // the unknown.
    duty_.outlet_temperature = stage_.oil_inlet_temperature;
    duty_.heat_capacity = side_data_.heat_capacity[oil];
    duty_.density = side_data_.density[oil];
    duty_.conductivity = side_data_.conductivity[oil];
    duty_.viscosity = side_data_.viscosity[oil];
    duty_.rating_unknown = unknown::inlet;
    duty_.definition_selector = defined_by::companion;
  }

  void finish() {
    duty_.medium = stage_.oil_number;
    duty_.capacity *= duty_.number;
    duty_.flow *= duty_.number;
    const bool none = entry_.model.blank();
    messages_.raise_if(none, message::oil_cooler::none_selected_for_refrigerant);
    messages_.raise_if(none, message::oil_cooler::compute_as_evaporator);
    messages_.raise_if(!none && stage_.oil_cooler_selection == selection::also_select,
                       message::oil_cooler::not_standard_for_refrigerant);
    end();
  }

  // Kept apart from side_data_, so the stage's oil data can be read again when fill_duty() runs a
  // second time.
  records::TwoPhaseDuty& duty_ = records::unit_equipment.oil_cooler[which_];
};

}  // namespace

void select_standard_oil_cooler(Stage stage) {
  WaterCooledOilCooler(stage, standard_series).take_step();
}
void select_alternative_oil_cooler(Stage stage) {
  WaterCooledOilCooler(stage, alternative_series).take_step();
}
void select_refrigerant_cooled_oil_cooler(Stage stage) {
  RefrigerantCooledOilCooler(stage, refrigerant_series).take_step();
}

// Must not be called while a search is pending: finish() takes the water's fouling and the oil's
// reference values from `search` and would write zeros after a reset.
void forget_oil_cooler_search() {
  search = {};
}

}  // namespace unit
