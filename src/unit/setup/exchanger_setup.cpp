/*
 * Prepares the exchangers of a unit for rating: it drops old results, replaces values outside
 * their range, settles which quantity is to be found and has each definition checked. Evaporator
 * and condenser share their steps through `TwoPhase`, a bundle of references into the records; the
 * single-phase exchangers have a shorter path of their own. The check is handed in by the program
 * and leaves its reason in a shared message line, which is copied to the messages of the exchanger
 * at once, before the next check can replace it. A refused exchanger ends only its own
 * preparation, and the others still follow.
 */
#include <algorithm>
#include <string>

#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_tables.h"
#include "records/exchanger_data.h"
#include "records/exchanger_results.h"
#include "records/exchanger_type_lists.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "unit/cycle/plant_cycle_steps.h"
#include "unit/setup/exchanger_check.h"
#include "unit/setup/setup_parts.h"
#include "unit/setup/start_temperatures.h"

namespace unit {

namespace {

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
using records::Construction;
using records::PlateTask;
using records::Route;
namespace message = records::message;
using exchanger::Position;
using records::Messages;
using records::Stage;

constexpr Int aggressive_brine = 251;
constexpr std::string_view stated_superheater = "SIMU";

/// Evaporator or condenser with its records.
struct TwoPhase {
  // Members are initialized in the order of their declaration, so `position` must stay first and
  // `row` ahead of those that use it. As they are references, a function that takes a `const
  // TwoPhase&` can still change the records.
  Position position;
  const exchanger::PositionRow& row = *exchanger::find_position(position);
  records::ExchangerEntry& entry = *row.entry;
  records::TwoPhaseDuty& duty = *row.two_phase_duty;
  records::ExchangerRecord& data = *row.record;
  records::CascadeDuty& cascade = *row.cascade_duty;
  Text<12>& model_text = exchanger::result_of(position).model_text;

  bool evaporator() const { return position == Position::evaporator; }
  bool plate() const { return entry.construction == Construction::plate; }
  bool plate_and_shell() const { return entry.construction == Construction::plate_and_shell; }
  bool to_be_designed() const { return data.selection_letter == PlateTask::design; }
  Messages messages() const { return {row.message_slot}; }
};

// A value out of range is dropped, not moved to the nearest limit: with 0 to 200, 250 becomes 0.
Real within_or_zero(Real value, Real low, Real high) {
  return value >= low && value <= high ? value : 0.0f;
}

/// Whether the exchanger is given ("B") or its plates are to be chosen ("A").
void choose_selection_letter(const TwoPhase& x) {
  // True when no entry holds a channel count above 0, so there is nothing yet that could be rated.
  const bool without_channels = std::ranges::max(x.data.channel_number) <= 0;
  if (x.plate_and_shell() && x.entry.route == records::Route::plate) {
    const bool open = exchanger::is_plate_family(x.entry.model);
    x.data.selection_letter = open || without_channels ? records::PlateTask::design : records::PlateTask::rating;
    if (open) {
      Status status = 0;
      exchanger::choose_plate_model(exchanger::PlateDesign::forget, x.evaporator() ? 1 : 2, x.entry.model, status);
    }
  } else if (x.plate()) {
    // With channels given, the letter of the job stays.
    if (without_channels) x.data.selection_letter = records::PlateTask::design;
  } else if (!x.plate_and_shell()) {
    // Other construction kinds can only be rated. A plate-and-shell exchanger on another route
    // reaches none of these branches and keeps its letter.
    x.data.selection_letter = records::PlateTask::rating;
  }
}

void check_plates(const TwoPhase& x) {
  if (x.plate()) {
    if (x.duty.medium == aggressive_brine) {
      x.messages().raise(x.entry.model == exchanger::usual_plate_model ? message::evaporator::special_gasket
                                                                       : message::evaporator::medium_not_valid);
    }
    // A margin of 1.5 becomes 5, while 2 stays.
    if (x.data.margin < 2) {
      x.data.margin = 5;
      x.messages().defer(message::evaporator::margin_reset);
    }
    const bool cold_design = x.duty.saturation_temperature < 0 && x.to_be_designed();
    // Only lowers the value: 0.9 becomes 0.7, 0.6 stays. It applies to a design below 0 °C without
    // dry expansion.
    if (!x.entry.is_dry_expansion() && cold_design) x.data.vapour_quality = std::min(x.data.vapour_quality, 0.7f);
  }
  if (x.plate_and_shell() && x.entry.route != Route::plate_and_shell)
    exchanger::choose_plate_family(x.entry.type_code, x.entry.model);
  if (x.plate() || x.plate_and_shell()) x.model_text = exchanger::find_plate_text(x.data);
}

// Touches results only. What the job states, such as flow, inlet and outlet, has to survive,
// because the unknown is derived from it afterwards.
void clear_results(records::TwoPhaseDuty& duty) {
  for (Real* result :
       {&duty.mean_temperature, &duty.shell_coefficient, &duty.tube_coefficient, &duty.overall_k, &duty.velocity,
        &duty.pressure_drop, &duty.refrigerant_temperature_change, &duty.mean_temperature_difference, &duty.reynolds,
        &duty.wall_temperature, &duty.refrigerant_flow, &duty.oil_rectifier_capacity, &duty.separator_loss,
        &duty.separator_velocity, &duty.separator_ratio, &duty.plate_result}) {
    *result = 0;
  }
  std::ranges::fill(duty.nozzle_velocity, 0.0f);
}

/// What the rating has to find: the first quantity that the job left open. A compressor decides the capacity.
Int unknown_of(const records::TwoPhaseDuty& duty, bool compressor) {
  // A zero stands for a quantity that was not given, and the order of the tests decides between
  // several. With capacity 100, flow 0 and inlet 0 the flow is to be found. With a compressor a
  // missing capacity is passed over.
  if (duty.capacity == 0 && !compressor) return unknown::capacity;
  if (duty.flow == 0) return unknown::flow;
  return duty.inlet_temperature == 0 ? unknown::inlet : unknown::outlet;
}

void complete_duty(const TwoPhase& x) {
  auto& duty = x.duty;
  clear_results(duty);
  // The evaporator can be fed by either stage, the condenser only by the high one.
  const bool compressor =
      x.evaporator() ? has_compressor(Stage::high) || has_compressor(Stage::low) : has_compressor(Stage::high);
  // A choice of the job within the range is kept. This needs `flow` and `capacity` to be the
  // lowest and highest of the codes.
  if (duty.rating_unknown < unknown::flow || duty.rating_unknown > unknown::capacity)
    duty.rating_unknown = unknown_of(duty, compressor);
  // The job may have asked for the capacity although a compressor fixes it; then the outlet
  // temperature is left to find.
  if (duty.rating_unknown == unknown::capacity && compressor) duty.rating_unknown = unknown::outlet;
  if (duty.flow_kind != flow_kind::mass) duty.flow_kind = flow_kind::volume;
  duty.oil_content_after_separator = std::max(duty.oil_content_after_separator, 5.0f);
  duty.oil_content_in_evaporator = std::max(duty.oil_content_in_evaporator, 0.005f);
  x.cascade.oil_content_after_separator = std::max(x.cascade.oil_content_after_separator, 5.0f);
  x.cascade.oil_content_in_evaporator = std::max(x.cascade.oil_content_in_evaporator, 0.005f);
  for (Int& passes : x.data.pass_number) {
    // Out of range means one pass at either end: 0 and 12 both become 1.
    if (passes < 1 || passes > 10) passes = 1;
  }
  // Distance between the medium's outlet and the saturation temperature, positive when heat can
  // flow the right way. Evaporator: outlet 2, saturation -3 gives 5. Condenser: saturation 35,
  // outlet 30 gives 5 too.
  const Real difference = x.evaporator() ? duty.outlet_temperature - duty.saturation_temperature
                                         : duty.saturation_temperature - duty.outlet_temperature;
  const bool design = x.to_be_designed() && (x.plate() || x.plate_and_shell());
  // Plates can't be designed for a distance near zero or below it. With the outlet still to be
  // found its present value says nothing, so the test is left out.
  if (design && duty.rating_unknown != unknown::outlet && difference < 0.1f)
    x.messages().raise(message::evaporator::impossible_design);
}

/// Fails the unit. The exchanger stays in it, so that the answer has a place for the reason.
void refuse_definition(Int slot) {
  Messages{slot}.raise(message::evaporator::definition_invalid);
  const std::string reason = records::exchanger_results.message_line.str();
  // The reasons may begin with a space, which would double the one after the dash. A blank reason
  // leaves the free text untouched.
  const auto text = reason.find_first_not_of(' ');
  if (text != std::string::npos) {
    records::slot_record(slot).free_text[0] = "ERROR - " + reason.substr(text);
  }
}

/// False when the exchanger can't be used.
bool check_definition(ExchangerCheck check, Position position, records::ExchangerEntry& entry, Int slot) {
  if (check(position, entry) == 0) return true;
  refuse_definition(slot);
  return false;
}

/// Besides, a type that is built for another service is refused. A cascade exchanger may stand in both places.
bool check_definition(ExchangerCheck check, const TwoPhase& x) {
  using records::Service;
  // Goes first so that its own reason is kept; the test of the service would overwrite the message
  // line.
  if (!check_definition(check, x.position, x.entry, x.row.message_slot)) return false;
  const Service service = x.entry.condensing_form;
  // An evaporator must be of the evaporating service, while a condenser may also be a receiver.
  const bool fits =
      x.evaporator() ? service == Service::evaporating : x.entry.condenses() || service == Service::receiver;
  if (fits || x.entry.is_cascade()) return true;
  records::exchanger_results.message_line = "this exchanger type is built for another service !";
  refuse_definition(x.row.message_slot);
  return false;
}

/// A flooded evaporator gives saturated gas, and needs its oil taken out unless the oil does not mix with ammonia.
void set_up_flooded_evaporator(const TwoPhase& x) {
  auto& rectifier = records::exchanger_data.rectifier;
  const bool flooded = x.entry.is_flooded();
  const bool needs_rectifier = flooded && x.entry.construction == Construction::shell_and_tube &&
                               records::refrigerant_selection.code != records::medium::r717;
  rectifier.present = needs_rectifier ? 1 : 0;
  if (rectifier.kind != 1) rectifier.kind = 0;
  if (!flooded) return;
  x.duty.superheat = 0;
  const Stage fed = records::lowest_stage();
  auto& stage = records::stage_data.stage[fed];
  // Equal values need no change, and the notice would report a reset that did not happen.
  if (stage.suction_superheat == stage.suction_line_superheat) return;
  stage.suction_superheat = stage.suction_line_superheat;
  if (has_compressor(fed)) Messages{stage_slot(fed)}.defer(message::stage::flooded_superheat_reset);
}

// The steps build on each other. The letter tells the plate check and the duty whether plates are
// to be designed, and the estimated saturation temperature enters the tests of both. A refused
// definition returns before these.
void set_up_evaporator(ExchangerCheck check) {
  const LowStageMedium medium;
  const TwoPhase x{Position::evaporator};
  x.duty.subcooling = within_or_zero(x.duty.subcooling, 0, 200);
  // Reset before the first return, so that a unit without evaporator keeps no rectifier from an
  // earlier job.
  records::exchanger_data.rectifier = {};
  if (x.entry.type_code.blank()) return;
  choose_selection_letter(x);
  estimate_saturation_temperature(Position::evaporator);
  records::exchanger_results.evaporator_flow = x.duty.flow;
  if (!check_definition(check, x)) return;
  set_up_flooded_evaporator(x);
  check_plates(x);
  complete_duty(x);
  records::exchanger_type_lists.plate_route = x.to_be_designed();
  if (!x.plate()) x.duty.expansion_valve_type = 1;
}

// Follows the evaporator's order of letter, estimate, check, plates and duty.
void set_up_condenser(ExchangerCheck check) {
  const TwoPhase x{Position::condenser};
  x.duty.superheat = within_or_zero(x.duty.superheat, 0, 200);
  x.duty.liquid_temperature = within_or_zero(x.duty.liquid_temperature, -100, 200);
  if (x.entry.type_code.blank()) return;
  choose_selection_letter(x);
  estimate_saturation_temperature(Position::condenser);
  if (!check_definition(check, x)) return;
  for (const Stage stage : records::both_stages) {
    const bool fed_by_condenser =
        records::stage_data.stage[stage].oil_cooler_selection == records::selection::from_condenser;
    // An oil cooler fed by the condenser takes over its entry. This stands behind the check, so a
    // refused condenser is not passed on.
    if (is_screw(stage) && fed_by_condenser) records::component_definitions.oil_cooler[stage] = x.entry;
  }
  check_plates(x);
  complete_duty(x);
}

void set_up_ice_machine() {
  const LowStageMedium medium;
  auto& entry = records::component_definitions.exchanger.ice_machine;
  if (entry.model.blank()) return;
  // A refusal does not end the function; the medium name is set in either case.
  if (check_ice_machine(entry.model) != 0) refuse_definition(records::message_slot::ice_machine);
  entry.medium_name_2 = "WATER";
}

/// Subcooler, desuperheater and superheaters.
void set_up_single_phase(ExchangerCheck check, Position position) {
  const auto& row = *exchanger::find_position(position);
  if (row.entry->type_code.blank()) return;
  // A superheater works on the gas of its own stage and is refused when that stage has no
  // compressor. The other positions don't need one.
  const bool superheater = position == Position::high_superheater || position == Position::low_superheater;
  if (superheater && !has_compressor(exchanger::stage_of(position))) {
    records::exchanger_results.message_line = "its stage has no compressor !";
    refuse_definition(row.message_slot);
    return;
  }
  // This type code skips the definition check; its duty is still prepared like the others.
  const bool stated = row.entry->type_code == stated_superheater;
  if (!stated && !check_definition(check, position, *row.entry, row.message_slot)) return;
  auto& duty = *row.single_phase_duty;
  duty.capacity = duty.overall_k = duty.mean_temperature_difference = 0;
  for (int side : {0, 1}) {
    duty.film_coefficient[side] = duty.velocity[side] = duty.pressure_drop[side] = duty.reynolds[side] = 0;
    if (duty.flow_kind[side] != flow_kind::mass) duty.flow_kind[side] = flow_kind::volume;
    auto& unknown = duty.rating_unknown[side];
    // Each side has its own unknown. A valid one stays; otherwise the first gap counts: flow 0
    // asks for the flow, flow 12 with inlet 0 for the inlet, and with both given the outlet is
    // found.
    if (unknown >= unknown::flow && unknown <= unknown::outlet) continue;
    unknown = duty.flow[side] == 0                ? unknown::flow
              : duty.inlet_temperature[side] == 0 ? unknown::inlet
                                                  : unknown::outlet;
  }
  // The refrigerant flows around the tubes unless the job says otherwise.
  if (duty.tube_side != 1) duty.tube_side = 2;
}

}  // namespace

// The evaporator goes before the ice machine, whose check may write a class code into an
// evaporator entry that is still blank.
void set_up_exchangers(ExchangerCheck check) {
  set_up_evaporator(check);
  set_up_ice_machine();
  set_up_condenser(check);
  for (auto position :
       {Position::subcooler, Position::desuperheater, Position::high_superheater, Position::low_superheater}) {
    set_up_single_phase(check, position);
  }
}

}  // namespace unit
