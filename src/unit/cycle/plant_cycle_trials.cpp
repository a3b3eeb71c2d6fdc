#include <algorithm>
#include <cmath>
#include <iterator>

#include "records/component_definitions.h"
#include "records/messages.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/cycle/plant_cycle_steps.h"

// On its way to the balance the cycle tries points at which the compressors can't be computed, or can't agree. Such a
// point says nothing about the plant: the cycle goes back and tries another one, as long as a step is left.

namespace unit {

TrialPoint present_point() {
  const auto& stages = records::stage_data.stage;
  return {stages[records::lowest_stage()].evaporating_temperature,
          stages[records::highest_stage()].condensing_temperature};
}

namespace {

namespace message = records::message;
using exchanger::Position;
using records::Stage;

bool has_ice_machine() {
  return !exchanger::entry_of(Position::ice_machine).model.blank();
}
bool exchanger_decides_evaporating() {
  return has_ice_machine() || (exchanger::has_exchanger(Position::evaporator) && !is_deferred(Position::evaporator));
}
bool exchanger_decides_condensing(const PlantCells& cells) {
  return cells.condenser_takes_part && !is_deferred(Position::condenser);
}

/// What the stages have reported about the point that is left.
void forget_errors() {
  for (const Stage stage : records::both_stages)
    records::Messages{records::stage_slot(stage)}.clear_all(records::MessageKind::error);
}

constexpr Real least_step = 0.1f;  // K

/// Away from the start, until there is a good point.
std::optional<TrialPoint> next_first_point(PlantCells& cells) {
  constexpr Real further_apart[] = {4, 8, 16, 24, -4};  // K, of each temperature
  if (cells.first_points == std::ssize(further_apart)) return std::nullopt;
  const Real step = further_apart[cells.first_points++];
  return TrialPoint{cells.start.evaporating - step, cells.start.condensing + step};
}

std::optional<TrialPoint> halfway_back(const PlantCells& cells) {
  const TrialPoint present = present_point(), good = *cells.last_good;
  const Real evaporating = (good.evaporating - present.evaporating) / 2,
             condensing = (good.condensing - present.condensing) / 2;
  if (std::max(std::fabs(evaporating), std::fabs(condensing)) < least_step) return std::nullopt;
  return TrialPoint{present.evaporating + evaporating, present.condensing + condensing};
}

/// The evaporator asks for what the compressors don't reach. They may at another condensing temperature: then the
/// condenser settles before the evaporator is asked again. False when that has been tried here.
bool let_condenser_settle(PlantCells& cells) {
  if (!cells.last_good || cells.evaporator_waits) return false;
  const Real evaporating = cells.last_good->evaporating;
  if (cells.waited_at && std::fabs(*cells.waited_at - evaporating) < least_step) return false;
  cells.waited_at = evaporating;
  cells.evaporator_waits = true;
  return true;
}

/// When an exchanger has driven the compressor to where it can't be computed, the answer names that exchanger too.
void name_exchanger(const PlantCells& cells) {
  constexpr Real far = 10;  // K from the start, which lies a usual difference beside the exchanger's medium
  const auto [evaporating, condensing] = present_point();
  const bool cools = has_ice_machine() || exchanger::has_exchanger(Position::evaporator);
  const Real fallen = cools ? cells.start.evaporating - evaporating : 0.0f;
  const Real risen = cells.condenser_takes_part ? condensing - cells.start.condensing : 0.0f;
  if (std::max(fallen, risen) <= far) return;
  const bool too_cold = fallen > risen;
  if (too_cold && has_ice_machine()) return records::unit_messages.raise(message::unit::ice_machine_failed);
  records::unit_messages.raise(too_cold ? message::unit::evaporator_failed : message::unit::condenser_failed);
  records::Messages{too_cold ? records::message_slot::evaporator : records::message_slot::condenser}.raise(
      message::evaporator::too_small);
}

}  // namespace

void remember_good_point(PlantCells& cells) {
  cells.last_good = present_point();
}

bool step_back(PlantCells& cells) {
  const bool moves_evaporating = exchanger_decides_evaporating(),
             moves_condensing = exchanger_decides_condensing(cells);
  if (!moves_evaporating && !moves_condensing) return false;
  auto next = cells.last_good ? halfway_back(cells) : next_first_point(cells);
  if (!next && moves_evaporating && moves_condensing && let_condenser_settle(cells)) next = cells.last_good;
  if (!next) return false;
  auto& stages = records::stage_data.stage;
  if (moves_evaporating) stages[records::lowest_stage()].evaporating_temperature = next->evaporating;
  if (moves_condensing) stages[records::highest_stage()].condensing_temperature = next->condensing;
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
