/*
 * Checks the definition of a compressor stage, completes what it leaves out and corrects what does
 * not fit the machine. The checks work directly on the shared records through a StageView, so a
 * later check sees what an earlier one has changed. Corrections that the computation can live with
 * are deferred as notes, while contradictions are raised at once. For a stage defined compressor
 * by compressor, each one is restored into the stage's records, set up there and captured again.
 * Its notes wait in a list of their own until finish_stored_compressors writes them into the
 * stored messages, so that call has to come after the set-up.
 */
#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

#include "base/one_of.h"
#include "exchanger/common/media.h"
#include "models/model_code.h"
#include "models/type_codes.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/operating_limits.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_store.h"
#include "unit/compressors/definition_check.h"
#include "unit/compressors/shaft_speeds.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

constexpr int coolant_side = 1;

namespace medium = records::medium;
namespace water_link = records::water_link;
namespace unknown = records::unknown;
namespace selection = records::selection;
namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;
namespace transmission = records::transmission;
namespace drive = records::drive;
using records::DriveClass;
using records::LoadForm;
using records::Stage;
using records::StageView;
namespace message = records::message;

constexpr Real usual_water_flow = 0.004166667f;  // m³/s, 15 m³/h

/// The notes that the set-up of each stored compressor has deferred. The register's list has no place for its number.
records::PerStage<std::vector<std::vector<records::DeferredMessage>>> notes_of_stored;

/// Takes the entries from `first` on out of the register's list.
std::vector<records::DeferredMessage> take_deferred(Int first) {
  auto& all = records::message_register;
  // The copy must be made before the loop below blanks the entries. With first = 2 and five
  // entries deferred, entries 2, 3 and 4 are returned, their places are emptied from the back and
  // the count ends at 2.
  std::vector<records::DeferredMessage> taken(all.deferred + first, all.deferred + all.deferred_count);
  for (; all.deferred_count > first; --all.deferred_count) all.deferred[all.deferred_count - 1] = {};
  return taken;
}

void note_uncommon_refrigerant(const StageView& s) {
  if (!s.present() || !base::is_one_of(records::refrigerant_selection.code, medium::retrofit_blends)) return;
  for (const records::Message line : {message::stage::uncommon_refrigerant, message::stage::uncommon_refrigerant_2,
                                      message::stage::uncommon_refrigerant_3, message::stage::uncommon_refrigerant_4})
    s.messages().defer(line);
}

void check_side_load(const StageView& s) {
  // A side load needs a screw compressor with an economizer port. Elsewhere it is set to zero,
  // with a note just for a screw compressor whose side load was above 0.1.
  if (s.is_screw() && s.compressor.has_economizer_port()) return;
  if (s.is_screw() && s.record.side_load_capacity > 0.1f) s.messages().defer(message::stage::side_load_adjusted);
  s.record.side_load_capacity = 0;
}

/// The letter of a drive as the models know it. One that names no drive is blank.
Text<1> known_drive(const Text<1>& given) {
  // Raising the case first lets a small letter in the job count as the same drive.
  const std::string letter = base::upper_case(given.view());
  return base::is_one_of(letter, {drive::male, drive::female, drive::converter}) ? Text<1>(letter) : Text<1>();
}

void choose_drive(const StageView& s) {
  if (!s.present()) return;
  auto& compressor = s.compressor;
  // Some marks of the model go by the drive: it is found anew for another one.
  const auto set_drive = [&s, &compressor](const Text<1>& letter) {
    compressor.drive_letter = letter;
    models::build_model_code(s.record.compressor_type_code, compressor.model_number, compressor.length_letter,
                             compressor.drive_letter, s.which, compressor.old_model_mark);
  };
  // The given letter is kept because set_drive overwrites it in the record, and the test for a
  // correction still needs it.
  const Text<1> given = compressor.drive_letter, known = known_drive(given);
  set_drive(known);
  Text<1> used = known;
  // The class of the compressor has the last word: the three tests that follow override both the
  // job's letter and this fallback from a converter to the male drive.
  if (compressor.has_converter() && !allows_converter(compressor.drive_class)) used = drive::male;
  if (compressor.drive_class == DriveClass::male) used = drive::male;
  if (compressor.drive_class == DriveClass::female) used = drive::female;
  if (compressor.drive_class == DriveClass::converter_only) used = drive::converter;
  // A job need not name the only drive that there is.
  bool corrected = !given.blank() && (known.blank() || used != known);
  if (s.is_screw() && used.blank()) {
    used = drive::male;
    corrected = true;
  }
  if (used != known) set_drive(used);
  if (corrected) s.messages().defer(message::stage::drive_reset);
}

void check_economizer(const StageView& s) {
  auto& mode = s.record.economizer_mode;
  const bool no_port = !s.compressor.has_economizer_port();
  const bool no_vessel = !s.compressor.allows_open_economizer();
  // Compressors other than screws lose the mode without a note; a screw gets one if its mode has
  // to be withdrawn.
  if (!s.is_screw()) {
    mode = economizer::none;
  } else if ((no_port && mode != economizer::none) || (no_vessel && mode == economizer::open)) {
    mode = economizer::none;
    s.messages().defer(message::stage::economizer_reset);
  }
  // Selection and approach follow the mode as corrected above, so these lines have to stay behind
  // the reset.
  if (mode == economizer::none) s.record.economizer_selection = selection::none;
  auto& approach = s.record.economizer_approach;
  if (mode == economizer::none) approach = 0;
  if (approach > 50) approach = 1;
}

void check_oil_cooling(const StageView& s) {
  if (records::poller_state.options.oil_cooler_route < 2) s.record.oil_coolers_in_series = false;
  if (!s.is_screw()) {
    s.record.common_oil_cooler = false;
    return;
  }
  const bool allows_injection =
      s.which == Stage::high ? s.compressor.allows_high_stage_injection() : s.compressor.allows_low_stage_injection();
  // The fallback is cooling by refrigerant. For R744 set_up_oil_cooler_water refuses that as well
  // and drops the oil cooler, so an injection that is not allowed can end with two notes and no
  // cooler.
  if (!allows_injection && s.record.oil_cooling_mode == oil_cooling::injection) {
    s.record.oil_cooling_mode = oil_cooling::refrigerant;
    s.messages().defer(message::stage::oil_cooling_reset);
  }
  if (s.which == Stage::high && s.compressor.injects_with_note())
    s.messages().defer(message::stage::injection_not_approved);
}

void check_load(const StageView& s) {
  auto& load = s.part_load.load;
  // A slide valve that has opened at all changes the pressure at the port.
  if (s.is_screw() && !s.variable_speed() && load < 99.99f && s.record.side_load_capacity > 0.1f)
    s.messages().raise(message::stage::part_load_with_side_load);
  // Several DWU follow the load as some of them stop; a single one can't.
  const bool single_dwu = s.compressor.family_code == "DWU" && s.record.number_of_compressors <= 1 && !s.several();
  // Runs after check_part_load, which has already brought the load into the range from 1 to 100. A
  // load of 70 on a machine that knows full load only becomes 100, with a note.
  if ((s.compressor.load_form == LoadForm::full_only || single_dwu) && load < 100) {
    load = 100;
    s.messages().defer(message::stage::load_reset);
  }
  // The order matters: a converter start set here is taken back by the next line, to mode 1, if
  // the stage does not run at variable speed.
  if (s.compressor.load_form == LoadForm::converter_start) s.motor.start_mode = 3;
  if (s.motor.start_mode == 3 && !s.variable_speed()) s.motor.start_mode = 1;
  if (!s.compressor.allows_extended_unload()) s.record.extended_unload = false;
}

/// A transfer computation compresses a gas between two states: there is nothing around the compressor.
void strip_transfer_computation(const StageView& s) {
  if (!records::unit_results.switches.cycle_transfer) return;
  auto& record = s.record;
  // Clearing the side load here also means that check_side_load, which comes later, finds nothing
  // to note.
  record.suction_line_loss = record.discharge_line_loss = record.side_load_capacity = 0;
  record.economizer_mode = economizer::none;
  record.economizer_selection = record.oil_cooler_selection = selection::none;
  record.oil_cooling_mode = oil_cooling::water;
  constexpr Int without_part_load = models::type::nrv_81;
  if (record.compressor_type_code == without_part_load && records::is_part_load(s.part_load.load))
    s.messages().raise(message::stage::part_load_in_transfer);
}

void check_temperatures(const StageView& s) {
  auto& record = s.record;
  // The bubble temperature can't lie below the condensing temperature: with 35 and a bubble value
  // of 33 it becomes 35.
  record.condensing_bubble = std::max(record.condensing_bubble, record.condensing_temperature);
  // In a transfer computation it is the gas's temperature in °C.
  if (!records::unit_results.switches.cycle_transfer)
    record.suction_superheat = std::max(record.suction_superheat, record.suction_line_superheat);
  if (record.liquid_subcooling >= 0) return;
  // A negative subcooling becomes 0 in the high stage. In the low stage it stays as it is; a note
  // follows if there is no high stage to account for it.
  if (s.which == Stage::high) {
    record.liquid_subcooling = 0;
  } else if (!has_compressor(Stage::high)) {
    s.messages().defer(message::stage::external_subcooling);
  }
}

void choose_motor_maker(const StageView& s) {
  auto& maker = s.motor.designation;
  // Looks for the name anywhere in the field, so a designation that holds more than the maker's
  // name is still recognised.
  const auto names = [&maker](std::string_view name) { return maker.padded().find(name) != std::string_view::npos; };
  const auto take = [&s](std::string_view name, Int code) {
    s.motor.designation = name;
    s.motor.motor_number = code;
  };
  constexpr std::string_view first = "Schorch", second = "Leroy Somer";
  if (s.variable_speed() && s.compressor.drive_class == DriveClass::converter_only) {
    // A designation that already names the maker is left alone, together with its number.
    if (!names(second)) take(second, 2);
  } else if (s.variable_speed()) {
    if (!names(first) && !names(second)) take(first, 1);
  } else if (s.compressor.is_piston() && records::unit_results.electrical[s.which].voltage > 1000) {
    take(first, 5);
  } else if (s.compressor.is_piston()) {
    // The answer names the maker, an order goes by the code: they must agree.
    constexpr std::string_view makers[] = {first, second, "ABB"};
    const Int given = s.motor.motor_number;
    // A blank name is filled from the number: 3 gives the third maker, while a number outside 1 to
    // 3 gives the first.
    if (maker.blank()) maker = makers[given >= 1 && given <= 3 ? given - 1 : 0];
    for (Int code = 1; code <= 3; ++code) {
      // The name wins over the number. Five letters are enough for a match, so with number 3 and a
      // name that holds the start of the second maker's, the number becomes 2. A name that matches
      // none of the three leaves the number as it was.
      if (names(makers[code - 1].substr(0, 5))) s.motor.motor_number = code;
    }
  } else if (maker.blank()) {
    maker = first;
  }
}

void choose_speed(const StageView& s) {
  auto& motor = s.motor;
  if (!s.compressor.allows_belt()) motor.drive_letter = transmission::direct;
  auto& voltage = records::unit_results.electrical[s.which].voltage;
  // The voltage is completed ahead of the return below, so a stage without a defined motor gets a
  // usable one too.
  if (voltage < 200) voltage = motor.line_frequency == 60 ? 440 : 400;
  if (!s.present() || !s.record.motor_defined) return;
  ShaftSpeeds speeds;
  const Status status = choose_shaft_speed(s.compressor, motor.line_frequency, motor.drive_letter, motor.rated_power,
                                           motor.pole_number, speeds);
  // With direct drive the speed found replaces the given one. With a belt the given speed stands
  // unless it is below 1, that is, not given.
  const bool adopts = motor.drive_letter == transmission::direct ||
                      (motor.drive_letter == transmission::belt && s.record.shaft_speed < 1);
  // The record holds revolutions per second: 2950 rpm are stored as about 49.2.
  if (status == 0 && adopts && speeds.rpm[0] >= 1) s.record.shaft_speed = speeds.rpm[0] / 60;
}

/// The part-load data hold which compressor starts first and how low each goes. Any that make no sense start afresh.
void check_part_load(const StageView& s) {
  auto& block = s.part_load;
  const int stored = int(records::component_definitions.repeat_count[s.which]);
  bool valid = block.steps_valid;
  // Each start position may occur once among the stored compressors, of which the first nine are
  // compared. An order of 1, 2, 1 fails at the third entry, which equals the first.
  for (int i = 0; i < std::min(stored, 9); ++i) {
    for (int k = 0; k < i; ++k) valid = valid && block.start_order[i] != block.start_order[k];
  }
  if (!valid) {
    // The load belongs to the job and not to the starting order, so it is carried over when the
    // block is emptied.
    const Real load = block.load;
    block = {};
    block.steps_valid = true;
    block.load = load;
  }
  // The high stage takes what the low stage gives it.
  const bool follows = s.which == Stage::high && has_compressor(Stage::low);
  // Written as a negated range so that a load that is not a number is caught too. A high stage
  // behind a low stage is put to 100 in any case, with a note if it had asked for something else.
  if (follows || !(block.load >= 1 && block.load <= 100)) {
    if (block.load != 100) s.messages().defer(message::stage::load_reset);
    block.load = 100;
  }
  const bool slide =
      s.compressor.drive_class == DriveClass::male || s.compressor.drive_class == DriveClass::male_or_female;
  block.fixed_load = records::poller_state.options.part_load_option == 1 && !s.compressor.is_multiple() &&
                     (!s.present() || (!s.variable_speed() && slide));
  // A first copy of the load. check_load may still raise it to 100, which is why set_up_stage
  // copies it again at its end.
  s.record.load = block.load;
}

/// How many economizers and oil coolers the stage has: one for each compressor, or one for all.
void count_equipment(const StageView& s) {
  const auto count = [&s](bool common) {
    // A stage with three compressors counts three coolers, or one if they share it. Numbers
    // outside 0.1 to 99.9 count as one, so later steps don't meet a zero.
    const Real number = common ? 1.0f : s.record.number_of_compressors;
    return number >= 0.1f && number <= 99.9f ? number : 1.0f;
  };
  records::unit_equipment.economizer[s.which].number = count(s.record.common_economizer);
  records::unit_equipment.oil_cooler[s.which].number = count(s.record.common_oil_cooler);
  auto& water_side = records::stage_data.duty.oil_cooler[s.which];
  water_side.number = count(s.record.common_oil_cooler);
  // Coolers in series are at least two on the water side. The equipment count set above keeps its
  // own value.
  if (s.record.oil_coolers_in_series) water_side.number = std::max(water_side.number, 2.0f);
  auto& order = records::unit_order_link;
  order.compressors_per_unit[s.which] = Int(std::lround(s.record.number_of_compressors));
  auto& word = order.stage_selection_word[s.which];
  if (word < 1 || word > 9) word = 1;
}

/// The cooling water of the oil cooler, when the job gives it itself.
void check_own_water(const StageView& s, records::SinglePhaseDuty& duty) {
  // Done ahead of the return below, so the medium is replaced even if no oil cooler is to be
  // selected.
  if (duty.medium[coolant_side] >= 901 && duty.medium[coolant_side] <= 998) duty.medium[coolant_side] = medium::water;
  if (s.record.oil_cooler_selection != selection::select && s.record.oil_cooler_selection != selection::also_select)
    return;
  // Taken before anything is completed, to tell at the end which of the given values have been
  // changed.
  const auto before = duty;
  auto& unknown = duty.rating_unknown[coolant_side];
  const auto choose_unknown = [&] {
    if (unknown == unknown::not_chosen) unknown = duty.flow[coolant_side] > 0 ? unknown::outlet : unknown::flow;
  };
  const auto choose_flow = [&] {
    if (unknown != unknown::flow && duty.flow[coolant_side] == 0) duty.flow[coolant_side] = usual_water_flow;
  };
  // The order decides what happens when neither flow nor unknown is given. In the high stage the
  // flow becomes the unknown and stays 0 to be computed. In the low stage the usual flow is filled
  // in first, so the outlet temperature becomes the unknown. Swapping the calls would change the
  // result of such jobs.
  if (s.which == Stage::high) {
    choose_unknown();
    choose_flow();
  } else {
    choose_flow();
    choose_unknown();
  }
  // With the flow unknown, the water has to warm up for a flow to follow from the duty. An inlet
  // of 25 with an outlet of 25 or less gets an outlet of 30.
  if (unknown == unknown::flow && duty.outlet_temperature[coolant_side] <= duty.inlet_temperature[coolant_side]) {
    duty.outlet_temperature[coolant_side] = duty.inlet_temperature[coolant_side] + 5;
  }
  // Fouling outside this range is replaced by -1, except on compressors with plate equipment,
  // which keep the value given.
  const bool usual_fouling = duty.fouling[coolant_side] > 1.01e-6f && duty.fouling[coolant_side] <= 0.1f;
  if (!s.compressor.has_plate_equipment() && !usual_fouling) duty.fouling[coolant_side] = -1;
  // What the job has left out is completed without a word.
  const auto corrected = [](Real given, Real used) { return given != 0 && used != given; };
  if (corrected(before.flow[coolant_side], duty.flow[coolant_side]) ||
      corrected(before.fouling[coolant_side], duty.fouling[coolant_side]) ||
      corrected(before.outlet_temperature[coolant_side], duty.outlet_temperature[coolant_side])) {
    s.messages().defer(message::stage::oil_cooler_options_reset);
  }
}

}  // namespace

bool is_screw(Stage stage) {
  return StageView{stage}.is_screw();
}

bool is_repeated(Stage stage) {
  return records::component_definitions.repeat_switch[stage] || records::unit_results.part_load_split[stage];
}

void clear_stage_results(Stage stage) {
  auto& record = records::stage_data.stage[stage];
  for (Real* result : {&record.cooling_capacity, &record.cooling_capacity_min_load, &record.condenser_duty,
                       &record.shaft_power, &record.shaft_power_min_load, &record.cop, &record.cop_min_load,
                       &record.oil_cooler_capacity, &record.oil_cooler_capacity_min_load}) {
    *result = 0;
  }
  auto& cycle = records::stage_data.cycle[stage];
  cycle = {};
  // These three don't start from zero, so they have to be set after the whole block has been
  // emptied.
  cycle.swept_volume_flow = -1;
  cycle.cover_cooling_flow = cycle.cover_cooling_loss = -999;
  auto& results = records::unit_results;
  results.rating_result[stage] = {};
  results.motor_result[stage] = {};
  for (Int& code : results.limit_outcome[stage]) code = 0;
  records::oil_equipment_results.separator[stage] = {};
  records::operating_limits.store[stage] = {};
}

// The order of the steps carries meaning. The drive comes first because it can change the model
// code. The part-load block is made valid before check_load applies the limits of the machine, and
// the transfer step then judges the load that came out of it. The side load is checked near the
// end, after a transfer computation has cleared it.
void set_up_stage(Stage stage) {
  const StageView s{stage};
  if (!s.present()) s.record.compressor_type_code = 0;
  note_uncommon_refrigerant(s);
  choose_drive(s);
  check_economizer(s);
  check_oil_cooling(s);
  check_part_load(s);
  check_load(s);
  strip_transfer_computation(s);
  check_temperatures(s);
  if (s.record.efficiency_reference_level == 0) s.record.volumetric_correction = s.record.isentropic_correction = 1;
  choose_motor_maker(s);
  choose_speed(s);
  if (s.record.oil_separator_selection != selection::keep) s.record.oil_separator_selection = selection::select;
  count_equipment(s);
  check_side_load(s);
  s.record.load = s.part_load.load;
}

void set_up_oil_cooler_water(Stage stage) {
  const StageView s{stage};
  if (!s.is_screw()) return;
  auto& record = s.record;
  auto& duty = records::stage_data.duty.oil_cooler[stage];
  const auto& condenser = records::component_definitions.exchanger.condenser;
  // Without a condenser there is no water to take over from it, so the cooler gets its own. This
  // has to precede the test that calls check_own_water.
  if (condenser.type_code.blank()) duty.link_mode = water_link::own;
  if (records::refrigerant_selection.code == medium::r744 && record.oil_cooler_selection != selection::none &&
      record.oil_cooling_mode == oil_cooling::refrigerant) {
    record.oil_cooler_selection = selection::none;
    s.messages().defer(message::stage::no_refrigerant_cooling_for_r744);
  }
  if (record.oil_cooling_mode == oil_cooling::water && duty.link_mode == water_link::own) check_own_water(s, duty);
  // Taking the oil cooler from the condenser needs a condenser of plate construction; otherwise
  // the oil cooler is dropped with a note.
  if (record.oil_cooler_selection == selection::from_condenser &&
      (condenser.type_code.blank() || condenser.construction != records::Construction::plate)) {
    record.oil_cooler_selection = selection::none;
    s.messages().defer(message::stage::oil_cooler_options_reset);
  }
  // Values of an earlier computation are cleared for each screw compressor, whichever branch was
  // taken above.
  duty.capacity = duty.overall_k = duty.mean_temperature_difference = 0;
}

void set_up_oil_data(Stage stage) {
  const StageView s{stage};
  auto& record = s.record;
  if (!s.is_screw()) record.special_oil_data = record.user_oil_flow = false;
  // Without special data the oil values are zeroed, so that nothing left from an earlier job is
  // taken for the user's.
  if (!record.special_oil_data) {
    record.oil_flow = record.oil_inlet_temperature = 0;
    record.oil_density = record.oil_heat_capacity = record.oil_viscosity = record.oil_conductivity = 0;
    return;
  }
  // The sign of the flow tells what was meant: above 0 it is the user's own, 0 leaves it open, and
  // below 0 it is refused by the last line.
  record.user_oil_flow = record.oil_flow > 0;
  if (record.user_oil_flow) s.messages().defer(message::stage::own_oil_flow);
  s.messages().defer(message::stage::own_oil_data);
  if (record.oil_flow < 0 || record.oil_inlet_temperature < 0) s.messages().raise(message::stage::own_oil_invalid);
}

void set_up_stored_compressors(Stage stage) {
  auto& definitions = records::component_definitions;
  // Emptied before the early return, so that a stage no longer defined compressor by compressor
  // leaves finish_stored_compressors nothing to do.
  notes_of_stored[stage].clear();
  if (!definitions.repeat_switch[stage]) return;
  // Copies, not references: the loop overwrites the stage's record and compressor with each stored
  // machine, and both are put back afterwards.
  const auto whole_stage = records::stage_data.stage[stage];
  const auto definition = definitions.compressor[stage];
  auto& messages = records::slot_record(stage_slot(stage));
  auto worst_messages = messages;
  // The loop counts in the shared record itself, so the current number is visible outside this
  // function while a compressor is worked on. It is set back to 1 after the loop.
  Int& number = records::unit_order_link.compressor_number;
  for (number = 1; Real(number) <= definitions.repeat_count[stage]; ++number) {
    // A failed restore ends the loop. The list of notes then holds just the compressors done so
    // far, and finish_stored_compressors goes by its length.
    if (use_compressor_store(StoreOperation::restore, "", stage) != 0) break;
    // Each compressor starts with an empty message record, so errors found below are its own and
    // not those of the one before.
    messages = {};
    const Int deferred_before = records::message_register.deferred_count;
    if (stage == Stage::low) check_unit_definitions(DefinitionCheck::cascade_low_stage);
    clear_stage_results(stage);
    set_up_stage(stage);
    set_up_oil_cooler_water(stage);
    set_up_oil_data(stage);
    // Takes out just what this compressor has added. With three entries deferred before and two
    // added, the two move to its notes and the list is back at three. One entry is pushed for each
    // compressor, even an empty one, which keeps index 0 with compressor 1.
    notes_of_stored[stage].push_back(take_deferred(deferred_before));
    // Capturing has to follow the set-up, since the next restore overwrites the records it has
    // corrected.
    use_compressor_store(StoreOperation::capture, "", stage);
    Logical errors, warnings, notes;
    records::find_messages(stage_slot(stage), 0, errors, warnings, notes);
    // The last compressor with errors decides what the stage shows after the loop. If none has
    // any, the stage gets back the messages it held before.
    if (errors) worst_messages = messages;
  }
  number = 1;
  records::stage_data.stage[stage] = whole_stage;
  records::stage_data.stage[stage].load = records::unit_results.part_load[stage].load;  // one without part load sets it
  definitions.compressor[stage] = definition;
  messages = worst_messages;
}

void finish_stored_compressors(Stage stage) {
  const Int slot = stage_slot(stage);
  const auto& notes = notes_of_stored[stage];
  // Read before the loop, because the swap inside it takes the stage's own messages out of the
  // slot.
  const bool flooded = records::Messages{slot}.has(message::stage::flooded_superheat_reset);  // concerns them all
  for (std::size_t i = 0; i < notes.size(); ++i) {
    auto& stored = records::stored_compressors[stage][i].compressor_messages;
    // Messages are set and reported through the slot of the stage, so the compressor's record is
    // swapped in for that time while the stage's waits in its place. The second swap returns both,
    // now with the notes added; leaving the loop body between the two would mix up the records.
    std::swap(stored, records::slot_record(slot));
    for (const auto& note : notes[i])
      records::set_message(slot, records::MessageKind(note.kind), note.number, note.value);
    records::Messages{slot}.raise_if(flooded, message::stage::flooded_superheat_reset);
    records::report_messages(slot, records::ReportOption::all_messages);
    std::swap(stored, records::slot_record(slot));
  }
}

}  // namespace unit
