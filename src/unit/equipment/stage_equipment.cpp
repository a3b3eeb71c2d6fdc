/*
 * Chooses the equipment of a compressor stage in numbered steps: economizer, oil cooler, oil
 * check, motor, starting check, separator, sound and cooling water, then the plant's interstage
 * cooler, oil rectifiers and package. The step to take stands in `unit_run_flags.resume_point`, so
 * the work can stop after a step and go on in a later call. `take_equipment_step` takes one step
 * in a resumable run and otherwise loops to the pass's end. `EquipmentPasses::begin_next` then
 * moves on to the next compressor or round. Steps work directly on the global stage records, which
 * a pass may fill with one compressor's data; `pass` keeps the copy of the whole stage from which
 * they are put right again.
 */
#include "unit/equipment/stage_equipment.h"

#include <algorithm>
#include <optional>
#include <span>
#include <string>

#include "base/formatter.h"
#include "drives/sound.h"
#include "exchanger/catalogue/packages.h"
#include "exchanger/catalogue/plate_models.h"
#include "exchanger/selection/selection_files.h"
#include "exchanger/vessels/expansion_feed.h"
#include "exchanger/vessels/oil_rectifier.h"
#include "exchanger/vessels/receiver.h"
#include "piston/equipment/head_cooling.h"
#include "platform/channels.h"
#include "records/component_definitions.h"
#include "records/exchanger_engine_settings.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "screw/equipment/starting_torque.h"
#include "screw/oil/oil_validity.h"
#include "screw/oil/thermosyphon.h"
#include "unit/compressors/compressor_store.h"
#include "unit/compressors/parallel_compressors.h"
#include "unit/compressors/stage_quantities.h"
#include "unit/cycle/plant_cycle_steps.h"
#include "unit/equipment/drive_motor.h"
#include "unit/equipment/economizer.h"
#include "unit/equipment/oil_cooler.h"
#include "unit/equipment/shared_load.h"
#include "unit/equipment/stage_vessels.h"
#include "unit/setup/setup_parts.h"
#include "unit/table/tabulation.h"

namespace unit {

using records::EquipmentRound;

namespace selection = records::selection;
namespace economizer = records::economizer;
using records::Interstage;
using records::Route;
namespace message = records::message;
using records::Messages;
using records::Stage;

// Called through a pointer, so another motor choice can be put in its place at run time. The motor
// step calls it without a test, so it must not be null.
void (*motor_step)(Stage stage, Int compressor_number, Status& status) = choose_drive_motor;

namespace {

// Status values with which a pass fails to begin. Anything but 0 ends the loop in
// `take_equipment_step`.
constexpr Status no_log = 1, no_compressor_data = 2;

/// The steps, as `unit_run_flags.resume_point` stores them.
enum Point : Int {
  // Not a step but the mark of a pass still to begin. `take_step` tests the range above it up to
  // `pass_end`, so a new step needs a number between 51 and 64, or `pass_end` must move up with
  // it.
  restart = 50,
  high_economizer = 51,
  low_economizer = 52,
  high_oil_cooler = 53,
  low_oil_cooler = 54,
  oil_check = 55,
  motor = 56,
  starting_check = 57,
  separator = 58,
  sound = 59,
  cooling_water = 60,
  interstage_cooler = 61,
  exchanger_routes = 62,
  package = 63,
  pass_end = 64,
};

/// What a pass over a stage remembers between its calls.
struct Pass {
  bool keep_log = false;  // a selection has written into it
  // Stage and cycle as they stood before a single compressor's values or a raised load replaced
  // them.
  WholeStage whole;
  // The stage's compressor definition from before the store was read.
  records::CompressorDefinition compressor;
};
// One object serves all rounds, so a pass must end before the next one begins.
Pass pass;

const records::ExchangerEntry& evaporator() {
  return records::component_definitions.exchanger.evaporator;
}
const records::ExchangerEntry& condenser() {
  return records::component_definitions.exchanger.condenser;
}

// True when the compressors of the stage have their own definitions and so get a pass each.
bool is_defined_one_by_one(Stage stage) {
  return records::component_definitions.repeat_switch[stage];
}

// A selection alone isn't enough: the mode must also be open or closed.
bool needs_economizer(const records::StageRecord& stage) {
  return stage.economizer_selection != selection::none &&
         (stage.economizer_mode == economizer::open || stage.economizer_mode == economizer::closed);
}

/// Takes back what the compressor or the unit has no place for.
void settle_selections(Stage which) {
  auto& stage = records::stage_data.stage[which];
  const auto& compressor = records::component_definitions.compressor[which];
  // Only a screw compressor that takes an economizer can have either of the two; an oil cooler
  // needs its own permission on top, tested below.
  const bool without_both = !is_screw(which) || !compressor.gets_economizer();
  if (without_both) stage.economizer_selection = selection::none;
  if (without_both || !compressor.gets_oil_cooler()) stage.oil_cooler_selection = selection::none;
  // At part load a high stage keeps the cooler it has. The test for `none` matters: without it a
  // stage that wants no cooler would be told to keep one.
  if (which == Stage::high && stage.oil_cooler_selection != selection::none && records::is_part_load(stage.load))
    stage.oil_cooler_selection = selection::keep;
  // An oil cooler can be taken from the condenser only if one is defined and is of plate
  // construction; otherwise the selection falls back to none.
  const bool plate_condenser =
      !condenser().type_code.blank() && condenser().construction == records::Construction::plate;
  if (stage.oil_cooler_selection == selection::from_condenser && !plate_condenser)
    stage.oil_cooler_selection = selection::none;
  // Counts as done at once, so that nobody waits for a search that won't start.
  if (!needs_economizer(stage)) records::unit_run_flags.economizer_done[which] = true;
}

/// Messages that the rating of another compressor's coolers and economizer has left.
void clear_rating_messages(Stage stage) {
  using namespace records::message_slot;
  // Both oil cooler slots are cleared, whichever way the oil is cooled now, since the compressor
  // before may have been cooled the other way.
  for (const Int slot : {oil_cooler_by_refrigerant[stage], oil_cooler_by_water[stage], economizer_rating[stage]})
    Messages{slot}.clear_all();
}

// Clears the progress of both stages before another pass. `resume_point` isn't touched, so the
// caller has to set it as well.
void clear_stage_switches() {
  auto& flags = records::unit_run_flags;
  for (const Stage stage : records::both_stages) flags.economizer_done[stage] = flags.oil_cooler_done[stage] = false;
  flags.oil_check_done = flags.motor_step_done = flags.separator_step_done = false;
  flags.interstage_step_done = flags.exchanger_route_done = false;
  flags.stage_pass_done = false;
}

// Built anew for each call of `take_equipment_step`, so whatever must outlast a call belongs in
// `pass` or in the run flags, not in a member.
class EquipmentPass {
 public:
  EquipmentPass(EquipmentRound round, Int number)
      : round_(round), which_(records::stage_of(round)), number_(number), flags_(records::unit_run_flags) {}

  // Begins a pass or takes its next step, and finishes up once the pass is done. A failed
  // beginning returns before `end`, because `fail` has closed the log already.
  Status take_step() {
    if (has_tabulation()) {
      flags_.stage_pass_done = true;
      return 0;
    }
    // The steps from the interstage cooler on concern the plant, so a high round leaves them to
    // the low or unit round that follows. Point 61 becomes 64 here, and the same call ends the
    // pass.
    if (round_ == EquipmentRound::high && flags_.resume_point == interstage_cooler) flags_.resume_point = pass_end;
    // Any value outside 51 to 64, `restart` among them, begins the pass afresh.
    const bool continues = flags_.resume_point > restart && flags_.resume_point <= pass_end;
    if (continues) {
      do_step();
    } else if (const Status status = begin(); status != 0) {
      return status;
    }
    if (flags_.stage_pass_done) end();
    return 0;
  }

 private:
  bool one_by_one() const { return round_ != EquipmentRound::unit && is_defined_one_by_one(which_); }

  // The namespace is needed: a plain `shares_load` would find this member and call itself without
  // end.
  bool shares_load() const { return round_ != EquipmentRound::unit && unit::shares_load(which_); }

  /// Takes a step that asks for the properties of the gas in the compressor: a cascade's low stage has its own.
  void with_own_refrigerant(auto step) {
    // Declared outside the `if`, so that the low stage's medium stays in place until the step has
    // returned.
    std::optional<LowStageMedium> medium;
    if (which_ == Stage::low) medium.emplace();
    step();
  }

  // Moves on to another step. A search that needs further calls must not come through here between
  // candidates, as its `selection_pending` would be lost.
  void go_to(Point point) {
    flags_.resume_point = point;
    flags_.selection_pending = false;
    if (point == exchanger_routes) flags_.pending = false;
  }

  // Prepares the records for a pass and picks its first step. The order matters: copy the whole
  // stage, load the compressor, correct the load, and only then settle the selections that depend
  // on them.
  Status begin() {
    auto& stage = records::stage_data.stage[which_];
    flags_.pending = flags_.selection_pending = false;
    // Must come before the store or `run_all_as_busiest` overwrites the records, or the whole
    // stage could not be brought back.
    pass = {false, {stage, records::stage_data.cycle[which_]}, compressor()};
    std::string log = records::letter_of(which_) + std::string("_vessels.log");
    // Compressors with their own passes get their own log files, told apart by the number.
    if (one_by_one()) log += "." + base::format_value(number_, "I2.2");
    // The library works in its host's current folder, which need not be writable: it goes on without a log.
    const bool has_log = platform::open_channel(exchanger::selection_log, log, platform::Opening::any) == 0;
    if (!has_log && flags_.resumable_run) return fail(no_log);

    records::unit_order_link.compressor_number = number_;
    if (one_by_one() && use_compressor_store(StoreOperation::restore, "", which_) != 0) return fail(no_compressor_data);
    if (shares_load()) run_all_as_busiest();
    // A job can't ask for a part load of a high stage: its equipment is chosen although the balance has lowered it.
    const bool lowered = which_ == Stage::high && has_compressor(Stage::low) && stage.load >= 1;
    // Has to precede `settle_selections`, which would turn the oil cooler's selection into `keep`
    // at part load. A stage lowered to 63 is rated at 100, and the starting check brings the 63
    // back.
    if (lowered) stage.load = 100;
    flags_.stage_pass_done = flags_.separator_step_done = flags_.oil_check_done = false;
    flags_.economizer_done[which_] = flags_.oil_cooler_done[which_] = false;
    clear_rating_messages(which_);
    // Both stages are settled, though only this one's flags were cleared, so the other stage's
    // selections fit its compressor too.
    for (const Stage stage : records::both_stages) settle_selections(stage);

    // Without a screw there is neither economizer nor oil cooler nor oil check; their flags are
    // set as if they had run, and the pass starts at the motor.
    if (!is_screw(which_)) {
      flags_.economizer_done[which_] = flags_.oil_cooler_done[which_] = flags_.oil_check_done = true;
      go_to(motor);
    } else if (needs_economizer(stage)) {
      go_to(which_ == Stage::high ? high_economizer : low_economizer);
    } else {
      go_to(oil_cooler_point());
    }
    return 0;
  }

  Point oil_cooler_point() const { return which_ == Stage::high ? high_oil_cooler : low_oil_cooler; }

  /// No later step may use the compressors: their equipment is unknown.
  Status fail(Status status) {
    // Ends the pass as failed: the messages name the cause, the log is thrown away, and
    // `stage_pass_done` tells a resumable run not to call again for it.
    records::unit_messages.raise(status == no_log ? message::unit::file_in_use : message::unit::store_failed);
    for (const Stage stage : records::both_stages) {
      if (has_compressor(stage)) Messages{stage_slot(stage)}.raise(message::stage::equipment_failed);
    }
    mark_compressors_unusable();
    platform::close_channel(exchanger::selection_log, platform::Closing::discard);
    flags_.stage_pass_done = true;
    return status;
  }

  // Takes the step at `resume_point` once. A step that leaves the point unchanged is repeated by
  // the next call, which is how a search goes through its candidates.
  void do_step() {
    Status status = 0;  // what a step can't do stands in its component's messages
    switch (flags_.resume_point) {
      case high_economizer:
      case low_economizer:
        pass.keep_log = true;
        select_economizer(which_, number_);
        // Until the selection reports its end, the point stays and the next call continues it.
        if (flags_.economizer_done[which_]) go_to(oil_cooler_point());
        break;
      case high_oil_cooler:
      case low_oil_cooler:
        choose_oil_cooler();
        break;
      case oil_check:
        with_own_refrigerant([&] { screw::check_oil_validity(screw::OilValidity::stage_oil, 0, which_, status); });
        screw::find_thermosyphon_volume(status);
        if (flags_.oil_check_done) go_to(motor);
        break;
      case motor:
        motor_step(which_, number_, status);
        go_to(starting_check);
        break;
      case starting_check:
        with_own_refrigerant([&] { screw::check_starting_torque(which_, status); });
        // Repeats this step until the motor is settled, so the load and the shared stage below are
        // restored only after the motor has been chosen with the raised values.
        if (!flags_.motor_step_done) break;
        if (shares_load()) show_whole_stage();
        // Undoes the load set for the selections. A compressor with its own pass gets the load
        // from its stored record, any other the load the stage had at the beginning.
        records::stage_data.stage[which_].load = one_by_one() ? stored(number_).stage.load : pass.whole.stage.load;
        go_to(separator);
        break;
      case separator:
        with_own_refrigerant([this] { choose_own_or_common_separator(); });
        exchanger::find_receiver_volume(status);
        flags_.separator_step_done = true;
        go_to(sound);
        break;
      case sound:
        // Sound levels are computed for one machine, so a stage with several, or a mere transfer
        // of the cycle, goes without.
        if (!records::unit_results.switches.cycle_transfer && has_single_compressor())
          drives::compute_sound_levels(which_);
        go_to(cooling_water);
        break;
      case cooling_water:
        piston::find_cooling_water(which_);
        with_own_refrigerant([this] { screw::choose_separator_connection(which_); });
        go_to(interstage_cooler);
        break;
      case interstage_cooler:
        choose_interstage_cooler();
        go_to(exchanger_routes);
        break;
      case exchanger_routes:
        choose_oil_rectifiers();
        go_to(package);
        break;
      case package:
        find_package();
        go_to(pass_end);
        break;
      case pass_end:
        flags_.stage_pass_done = true;
        break;
      default:
        break;
    }
  }

  void choose_oil_cooler() {
    // A reference, so the test at the end sees what `select_oil_cooler` has set in the meantime.
    Logical& done = flags_.oil_cooler_done[which_];
    if (records::stage_data.stage[which_].oil_cooler_selection == selection::none || !has_compressor(which_))
      done = true;
    if (!done) {
      pass.keep_log = true;
      // Set directly, because `go_to` would also clear `selection_pending` in the middle of the
      // search.
      flags_.resume_point = oil_cooler_point();
      const auto select = [this] {
        // Lives as long as the selection call, which rates the cooler for the load set up here.
        SharedLoad load(which_, records::stage_data.stage[which_].common_oil_cooler, pass.whole);
        load.take_hottest_gas();
        select_oil_cooler(which_, number_);
      };
      // What boils in an oil cooler comes from the condenser, in a cascade too.
      const bool boiling = records::stage_data.stage[which_].oil_cooling_mode == records::oil_cooling::refrigerant;
      boiling ? select() : with_own_refrigerant(select);
    }
    if (done) go_to(oil_check);
  }

  void choose_own_or_common_separator() {
    const SharedLoad load(which_, records::stage_data.stage[which_].common_oil_separator, pass.whole);
    choose_separator();
  }

  // Only `keep` and `select` lead to a separator: the first checks the present one, the second
  // looks for a new one. Other selections leave the record alone.
  void choose_separator() {
    const Int task = records::stage_data.stage[which_].oil_separator_selection;
    if (!has_compressor(which_)) return;
    if (task == selection::keep) select_oil_separator(screw::SeparatorMode::check, which_);
    if (task == selection::select) select_oil_separator(screw::SeparatorMode::select, which_);
  }

  bool has_single_compressor() const {
    return has_compressor(which_) && !records::component_definitions.compressor[which_].is_multiple();
  }

  void choose_interstage_cooler() {
    const auto& definitions = records::component_definitions;
    const auto kind = records::unit_definition.head.interstage_kind;
    // A compound compressor in the high stage has both stages in one machine, so it counts even
    // without a low stage compressor.
    const bool two_stages = has_compressor(Stage::low) || definitions.compressor.high.is_compound();
    // Set before the early returns, so the step counts as done even where there is nothing to
    // choose.
    flags_.interstage_step_done = true;
    // Compressors defined one by one have no common interstage cooler chosen here.
    if (definitions.repeat_switch.high || definitions.repeat_switch.low) return;
    // With R717 a vessel is chosen for closed interstage cooling of two stages. With other
    // refrigerants no cooler is chosen, and unless the stages form a cascade its record is marked
    // as undefined.
    if (records::refrigerant_selection.code == records::medium::r717) {
      Status status = 0;
      if (two_stages && kind == Interstage::closed) select_interstage_vessel(status);
    } else if (kind != Interstage::cascade) {
      auto& cooler = records::component_definitions.interstage_cooler;
      cooler.type_code = "not.";
      cooler.model = "def.";
    }
  }

  /// Places whose refrigerant carries oil into an exchanger where it can't leave by itself.
  void choose_oil_rectifiers() {
    using Place = exchanger::RectifierCase;
    records::exchanger_engine_settings = {};
    // Holds for a plant that needs no rectifier; `choose_oil_rectifier` clears the flag for the
    // time of its search.
    flags_.exchanger_route_done = true;
    const auto is_cascade = [](const records::ExchangerEntry& entry) {
      return !entry.type_code.blank() && entry.route == Route::cascade;
    };
    if (is_cascade(condenser())) choose_oil_rectifier(Place::condenser);
    if (has_compressor(Stage::high) && has_compressor(Stage::low) &&
        is_cascade(records::component_definitions.interstage_cooler))
      choose_oil_rectifier(Place::interstage_cooler);
    if (evaporator().type_code.blank()) return;
    // Only the evaporator's cases work with the low stage's medium; the condenser and interstage
    // cooler above must be finished before it is set.
    const LowStageMedium medium;
    if (evaporator().is_flooded() || is_cascade(evaporator()))
      choose_oil_rectifier(is_cascade(evaporator()) ? Place::cascade_evaporator : Place::evaporator);
    if (evaporator().route == Route::dry_halocarbon) exchanger::check_expansion_feed();
  }

  /// The cases share one search, so each runs to its end before the next.
  void choose_oil_rectifier(exchanger::RectifierCase which) {
    // Bounds the search should it never report its end. The loop runs within one step, even in a
    // resumable run.
    constexpr int most_models = 2000;
    flags_.pending = flags_.exchanger_route_done = false;
    Status status = 0;
    for (int i = 0; i <= most_models && !flags_.exchanger_route_done; ++i)
      exchanger::select_oil_rectifier(which, status);
    // Also set when the bound was reached, so the pass goes on either way.
    flags_.exchanger_route_done = true;
  }

  // Looks for a package that matches the plant. The evaporator's route is checked in any case; the
  // package itself needs an evaporator, a high stage compressor not defined one by one, and a run
  // that isn't a cycle transfer.
  void find_package() {
    Status status = 0;
    exchanger::check_evaporator_route(evaporator().type_code, evaporator().model, status);
    const bool can_be_package = !evaporator().type_code.blank() && !records::unit_results.switches.cycle_transfer &&
                                has_compressor(Stage::high) && !records::component_definitions.repeat_switch.high;
    if (!can_be_package) return;
    exchanger::identify_package(status);
    // A reference on purpose: the flag is read again after each call, so once a step has handled
    // the package, the ones after it are skipped.
    const auto& handled = records::exchanger_results.package_handled;
    if (!handled) exchanger::find_package_data(status);
    if (!handled) check_package_envelope();
    const auto& plant = records::unit_results.plant;
    const bool wanted = records::poller_state.options.job_order_flag == 1 &&
                        plant.unit_kind != records::unit_kind::glacorin &&
                        plant.unit_kind != records::unit_kind::lp_glacorin;
    // Details are written only when the package has dimensions; a sum of 0.1 or less counts as
    // none.
    if (wanted && plant.length + plant.width + plant.height > 0.1f) exchanger::write_package_details();
  }

  // Closes the log, which is kept only if a selection wrote into it. For a compressor with its own
  // pass, the results must be captured before `return_to_stage` overwrites the records they stand
  // in.
  void end() {
    platform::close_channel(exchanger::selection_log,
                            pass.keep_log ? platform::Closing::keep : platform::Closing::discard);
    if (!one_by_one()) return;
    records::report_messages(records::message_slot::all, records::ReportOption::all_messages);
    use_compressor_store(StoreOperation::capture, "", which_);
    return_to_stage();
  }

  /// The stage as a whole again, with what the steps have found for its compressors.
  void return_to_stage() {
    auto& stage = records::stage_data.stage[which_];
    // A copy, not a reference, since the next line overwrites the stage and two of the
    // compressor's values are still needed after it.
    const auto single = stage;
    stage = pass.whole.stage;
    stage.equalization_temperature = single.equalization_temperature;
    stage.injection_pressure_low = single.injection_pressure_low;
    records::stage_data.cycle[which_] = pass.whole.cycle;
    compressor() = pass.compressor;
    // Worked out again because the stage, cycle and definition it was found for have just been
    // replaced.
    piston::find_cooling_water(which_);
    // The report at the end writes the texts anew, with what the later steps add.
    records::report_messages(stage_slot(which_), records::ReportOption::clear_texts);
  }

  /// Equal compressors have the same economizers, oil coolers and motors, which are chosen for the one that runs most.
  void run_all_as_busiest() {
    auto& stage = records::stage_data.stage[which_];
    // `number_of_compressors` must be at least 1: the maximum of an empty range has no element to
    // read.
    const auto all = std::span(records::stored_compressors[which_]).first(std::size_t(stage.number_of_compressors));
    // With loads of 60, 100 and 80 the second compressor is taken; among equal loads the first one
    // is.
    const auto& one = *std::ranges::max_element(all, {}, [](const auto& each) { return each.stage.load; });
    run_as(stage, one.stage, stage.number_of_compressors);
    run_as(records::stage_data.cycle[which_], one.cycle, stage.number_of_compressors);
    stage.load = one.stage.load;
  }

  /// What follows serves the stage as it runs.
  void show_whole_stage() {
    // Counterpart of `run_all_as_busiest`, called once the motor is settled. The whole stage's own
    // values come back with a count of 1.
    auto& stage = records::stage_data.stage[which_];
    run_as(stage, pass.whole.stage, 1);
    run_as(records::stage_data.cycle[which_], pass.whole.cycle, 1);
  }

  // Compressors are numbered from 1, so number 3 is element 2. A pass for the stage as a whole has
  // number 0 and must not ask for one.
  const records::StoredCompressor& stored(Int number) const { return records::stored_compressors[which_][number - 1]; }
  records::CompressorDefinition& compressor() const { return records::component_definitions.compressor[which_]; }

  const EquipmentRound round_;
  const Stage which_;
  const Int number_;
  records::UnitRunFlags& flags_;
};

}  // namespace

// Outside a resumable run this returns after the whole pass or at the first failure. In a
// resumable run it returns after one step, and the caller has to look at `stage_pass_done` and
// call again.
void take_equipment_step(EquipmentRound round, Int compressor_number, Status& status) {
  EquipmentPass equipment(round, compressor_number);
  const auto& flags = records::unit_run_flags;
  do {
    status = equipment.take_step();
  } while (status == 0 && !flags.resumable_run && !flags.stage_pass_done);
}

Status EquipmentPasses::take_step() {
  Status status = 0;
  take_equipment_step(round_, number_, status);
  return status;
}

// Sets up the next pass and returns false when none is left. The order is the high stage's
// compressors, then the low stage's, or the unit round if the low stage has no pass.
bool EquipmentPasses::begin_next() {
  auto& flags = records::unit_run_flags;
  const auto& count = records::component_definitions.repeat_count;
  flags.selection_pending = false;
  if (round_ == EquipmentRound::unit) return false;
  const Stage stage = records::stage_of(round_);
  // With a count of 3, number 2 is followed by 3, and after 3 the round is over.
  if (is_defined_one_by_one(stage) && Real(number_ + 1) <= count[stage]) {
    ++number_;
    clear_stage_switches();
    flags.resume_point = restart;
    return true;
  }
  // No unit round follows, as the low pass has gone through the plant's steps itself.
  if (round_ == EquipmentRound::low) return false;
  clear_stage_switches();
  const bool has_pass = has_compressor(Stage::low) && (!is_defined_one_by_one(Stage::low) || count.low >= 1);
  round_ = has_pass ? EquipmentRound::low : EquipmentRound::unit;
  // Number 0 stands for a pass over the stage or unit as a whole.
  number_ = has_pass && is_defined_one_by_one(Stage::low) ? 1 : 0;
  // The unit round starts in the middle, at the plant's steps, and so goes past `begin`: no log is
  // opened and no stage copied for it.
  flags.resume_point = has_pass ? restart : interstage_cooler;
  records::unit_loop_state.equipment_round = round_;
  return true;
}

// Drops the copies of an abandoned pass. The run flags stay as they are, so `resume_point` has to
// be reset separately before a new pass.
void forget_equipment_pass() {
  pass = {};
}

}  // namespace unit
