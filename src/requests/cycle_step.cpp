/*
 * Carries the calculation of a whole unit forward by one call, either as a single balance or as a
 * table of them. The first call sets up the media and notes the time and the brine strengths in
 * the shared loop state; later calls of a resumable run go straight on with the cycle. When it
 * ends, the brines are compared with the noted strengths, and a failure marks the components.
 */
#include "requests/cycle_step.h"

#include "base/date_time.h"
#include "exchanger/common/positions.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/exchanger_engine_settings.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/stage_data.h"
#include "records/unit_loop_state.h"
#include "records/unit_run_flags.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/setup/unit_setup.h"
#include "unit/table/tabulation.h"

namespace requests {

namespace {

namespace defined_by = records::defined_by;
namespace message = records::message;
using records::has_compressor;
using records::Messages;
using records::Stage;

/// Evaporator and condenser, in the order in which `unit_loop_state` keeps their brines.
constexpr Int brine_slots[] = {records::message_slot::evaporator, records::message_slot::condenser};
// Runs parallel to `brine_slots`: index 0 is the evaporator and 1 the condenser in both, and in
// the saved values.
constexpr exchanger::Position brine_positions[] = {exchanger::Position::evaporator, exchanger::Position::condenser};

// Stages without a compressor don't count, so a unit with none runs at full load. Loads of 100 and
// 75 answer false.
bool runs_at_full_load() {
  for (const Stage stage : records::both_stages) {
    if (has_compressor(stage) && records::stage_data.stage[stage].load < 100) return false;
  }
  return true;
}

/// Prepares the cycle. False when the refrigerants could not be set up.
bool begin() {
  auto& state = records::unit_loop_state;
  records::unit_run_flags.selection_pending = true;
  state.full_load = runs_at_full_load();
  // Must come before the first balance, which may change the strengths; the later comparison needs
  // the values as given.
  remember_brine_strengths();
  records::exchanger_engine_settings = {};
  state.cycle_start_time = base::seconds_of_day();
  platform::delete_file("VESSELS.LOG");
  return unit::set_up_media();
}

void report_brine_strength(int place) {
  const Int slot = brine_slots[place];
  // Both notes are cleared even when there is no exchanger or no brine, so that none remains from
  // an earlier run.
  Messages{slot}.clear(message::evaporator::brine_strengthened);
  Messages{slot}.clear(message::evaporator::brine_weakened);
  const auto& duty = exchanger::two_phase_duty_of(brine_positions[place]);
  const bool present = exchanger::has_exchanger(brine_positions[place]);
  if (!present || !records::medium::is_brine(duty.medium)) return;
  const auto& before = records::unit_loop_state;
  // Positive means stronger. A reference temperature falls as the brine gets stronger, from -10 to
  // -14 giving 4, while a companion value rises with it, from 25 to 30 giving 5. Hence the
  // opposite order of the two differences. Other selectors leave 0 and raise no note.
  Real raised = 0;
  if (duty.definition_selector == defined_by::temperature)
    raised = before.saved_reference_temperature[place] - duty.reference_temperature;
  if (duty.definition_selector == defined_by::companion)
    raised = duty.companion_value - before.saved_companion_value[place];
  if (raised > 0.1f) Messages{slot}.raise(message::evaporator::brine_strengthened);
  if (raised < -0.1f) Messages{slot}.raise(message::evaporator::brine_weakened);
}

}  // namespace

// Saves both values whichever of them defines the brine. Each call replaces the last saved pair.
void remember_brine_strengths() {
  auto& state = records::unit_loop_state;
  for (int i : {0, 1}) {
    const auto& duty = exchanger::two_phase_duty_of(brine_positions[i]);
    state.saved_reference_temperature[i] = duty.reference_temperature;
    state.saved_companion_value[i] = duty.companion_value;
  }
}

void put_back_brine_strengths() {
  const auto& state = records::unit_loop_state;
  for (int i : {0, 1}) {
    auto& duty = exchanger::two_phase_duty_of(brine_positions[i]);
    duty.reference_temperature = state.saved_reference_temperature[i];
    duty.companion_value = state.saved_companion_value[i];
  }
}

void report_brine_strengths() {
  for (int place : {0, 1}) report_brine_strength(place);
}

void take_cycle_step(Real& elapsed, Status& status) {
  auto& state = records::unit_loop_state;
  auto& flags = records::unit_run_flags;
  const bool resumed = flags.selection_pending && flags.resumable_run;
  if (!resumed) elapsed = 0;
  // Remains as the answer when begin() fails, since no step then writes over it.
  state.cycle_status = 1;
  if (resumed || begin()) {
    const auto take_step = unit::has_tabulation() ? unit::tabulate_unit : unit::balance_plant;
    take_step(state.full_load, state.cycle_status);
    // The run is not done yet: the caller gets status 0 and calls again, and the clock and the
    // brine notes wait for the last step.
    if (state.cycle_status == 0 && flags.resumable_run && !flags.cycle_done) {
      status = 0;
      return;
    }
  }
  elapsed = base::seconds_of_day() - state.cycle_start_time;
  // The clock restarts at 0 each day: from 86390 to 20 the difference is -86370, and adding 86400
  // gives 30 s.
  if (elapsed < 0) elapsed += 86400;  // across midnight
  report_brine_strengths();
  status = state.cycle_status;
  if (status != 0) unit::mark_components_failed();
}

}  // namespace requests
