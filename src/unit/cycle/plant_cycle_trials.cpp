#include <algorithm>
#include <cmath>

#include "records/component_definitions.h"
#include "records/messages.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/cycle/plant_cycle_steps.h"

// On its way to the balance the cycle tries points at which the compressors can't be computed, or can't agree. Such a
// point says nothing about the plant: the cycle goes back and tries another one, as long as a step is left.

namespace unit {

namespace {

namespace message = records::message;
using exchanger::Position;
using records::Stage;

bool exchanger_decides_evaporating() {
  const auto& ice_machine = exchanger::entry_of(Position::ice_machine);
  return !ice_machine.model.blank() ||
         (exchanger::has_exchanger(Position::evaporator) && !is_deferred(Position::evaporator));
}
bool exchanger_decides_condensing(const PlantCells& cells) {
  return cells.condenser_takes_part && !is_deferred(Position::condenser);
}

/// What the stages have reported about the point that is left.
void forget_errors() {
  for (const Stage stage : records::both_stages)
    records::Messages{records::stage_slot(stage)}.clear_all(records::MessageKind::error);
}

/// When an exchanger has driven the compressor to where it can't be computed, the answer names that exchanger too.
void name_exchanger(const PlantCells& cells) {
  constexpr Real far = 10;  // K from the start, which lies a usual difference beside the exchanger's medium
  const auto [evaporating, condensing] = present_point();
  const Real fallen = exchanger::has_exchanger(Position::evaporator) ? cells.start.evaporating - evaporating : 0.0f;
  const Real risen = cells.condenser_takes_part ? condensing - cells.start.condensing : 0.0f;
  if (std::max(fallen, risen) <= far) return;
  const bool evaporator = fallen > risen;
  records::unit_messages.raise(evaporator ? message::unit::evaporator_failed : message::unit::condenser_failed);
  records::Messages{evaporator ? records::message_slot::evaporator : records::message_slot::condenser}.raise(
      message::evaporator::too_small);
}

}  // namespace

TrialPoint present_point() {
  const auto& stages = records::stage_data.stage;
  return {stages[records::lowest_stage()].evaporating_temperature,
          stages[records::highest_stage()].condensing_temperature};
}

void remember_good_point(PlantCells& cells) {
  cells.last_good = present_point();
}

bool step_back(PlantCells& cells) {
  constexpr Real least_step = 0.1f;  // K
  // Before the first good point: K by which both temperatures lie further apart than at the start.
  constexpr Real first_steps[] = {4, 8, 16, 24, -4};
  const bool moves_evaporating = exchanger_decides_evaporating(),
             moves_condensing = exchanger_decides_condensing(cells);
  if (!moves_evaporating && !moves_condensing) return false;
  const TrialPoint present = present_point();
  TrialPoint next;
  if (cells.last_good) {
    const auto& good = *cells.last_good;
    next = {(present.evaporating + good.evaporating) / 2, (present.condensing + good.condensing) / 2};
    if (std::fabs(next.evaporating - present.evaporating) < least_step &&
        std::fabs(next.condensing - present.condensing) < least_step)
      return false;
  } else {
    if (cells.first_steps == std::ssize(first_steps)) return false;
    const Real step = first_steps[cells.first_steps++];
    next = {cells.start.evaporating - step, cells.start.condensing + step};
  }
  auto& stages = records::stage_data.stage;
  if (moves_evaporating) stages[records::lowest_stage()].evaporating_temperature = next.evaporating;
  if (moves_condensing) stages[records::highest_stage()].condensing_temperature = next.condensing;
  forget_errors();
  return true;
}

PlantStep leave_trial_point(PlantRun& run) {
  if (finds_intermediate_temperature()) {
    Real& intermediate = high().evaporating_temperature;
    if (const auto next = run.cells.intermediate.retreat(intermediate)) {
      intermediate = *next;
      forget_errors();
      return PlantStep::high_stage;
    }
  }
  if (step_back(run.cells)) return PlantStep::unit_pass;
  // The records still hold the last good trial, which is no result.
  for (auto* stage : {&high(), &low()}) stage->cooling_capacity = stage->condenser_duty = stage->shaft_power = 0;
  name_exchanger(run.cells);
  return run.fail(cycle_status::compressor, message::unit::compressor_failed);
}

}  // namespace unit
