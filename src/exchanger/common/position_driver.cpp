/*
 * Holds the decisions that the exchanger drivers share: when to leave or repeat a step, which
 * routine rates an exchanger, and which quantity of a duty is cleared before rating. Control of
 * the steps runs through the global run flags, where `resume_point` names the step and `pending`
 * marks that a resumable run has left for it. The routes depend on the exchanger's entry alone.
 */
#include "exchanger/common/position_driver.h"

#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/unit_run_flags.h"

namespace exchanger {

namespace {

namespace unknown = records::unknown;
using records::Construction;
using records::Route;
using records::Stage;

// A plate kind with any other route gets `none`, so callers must be ready for that answer.
TwoPhaseRoute plate_route(const records::ExchangerEntry& entry) {
  if (entry.route == Route::plate) return TwoPhaseRoute::plate;
  if (entry.route == Route::plate_and_shell) return TwoPhaseRoute::plate_and_shell;
  return TwoPhaseRoute::none;
}

}  // namespace

bool leave_before(PlantStep step, char letter) {
  auto& flags = records::unit_run_flags;
  if (!flags.resumable_run) {
    records::show_progress({&letter, 1});
    return false;
  }
  // The first arrival sets `pending` and leaves; on coming back the flag is still set, and the
  // step runs instead of leaving again.
  if (flags.pending) return false;
  flags.pending = true;
  flags.resume_point = Int(step);
  return true;
}

DriverAnswer repeat_from(PlantStep step) {
  auto& flags = records::unit_run_flags;
  // Stored for both kinds of run, since `repeat` and `come_back` alike go on at this step.
  flags.resume_point = Int(step);
  if (!flags.resumable_run) return DriverAnswer::repeat;
  // Marks the leaving as done, so that `leave_before` lets the step run on return.
  flags.pending = true;
  return DriverAnswer::come_back;
}

bool without_compressor() {
  return !has_compressor(Stage::high) && !has_compressor(Stage::low);
}

bool is_compound_machine() {
  const auto& compressor = records::component_definitions.compressor.high;
  return compressor.is_compound() && !compressor.is_multiple();
}

TwoPhaseRoute evaporator_route(const records::ExchangerEntry& entry) {
  // Special and cascade routes win over the plate kind here; `condenser_route` asks for the plate
  // kind first.
  if (entry.route == Route::special) return TwoPhaseRoute::special;
  if (entry.route == Route::cascade) return TwoPhaseRoute::cascade;
  if (entry.is_plate_kind()) return plate_route(entry);
  if (entry.construction == Construction::vessel) return TwoPhaseRoute::separator;
  return TwoPhaseRoute::shell_and_tube;
}

TwoPhaseRoute condenser_route(const records::ExchangerEntry& entry) {
  if (entry.is_plate_kind()) return plate_route(entry);
  if (entry.route == Route::cascade) return TwoPhaseRoute::cascade;
  if (entry.construction == Construction::evaporative) return TwoPhaseRoute::evaporative;
  return TwoPhaseRoute::shell_and_tube;
}

void clear_unknown(int side, records::SinglePhaseDuty& duty) {
  switch (duty.rating_unknown[side]) {
    case unknown::flow:
      duty.flow[side] = 0;
      break;
    case unknown::inlet:
      duty.inlet_temperature[side] = 0;
      break;
    case unknown::outlet:
      duty.outlet_temperature[side] = 0;
      break;
    case unknown::capacity:
      duty.capacity = 0;
      break;
    default:
      break;
  }
}

void clear_unknown(Position position, records::TwoPhaseDuty& duty) {
  auto& result = result_of(position);
  switch (duty.rating_unknown) {
    case unknown::flow:
      duty.flow = 0;
      break;
    case unknown::inlet:
      duty.inlet_temperature = 0;
      break;
    case unknown::outlet:
      duty.outlet_temperature = 0;
      break;
    case unknown::capacity:
      duty.capacity = 0;
      break;
    case unknown::flow_by_capacity:
      // The ratio comes from the position's last result and must be there already: 0.05 per unit
      // of capacity at a capacity of 200 gives a flow of 10. With flow and capacity both fixed, a
      // temperature has to become the unknown: the inlet for the evaporator, the outlet elsewhere.
      duty.flow = result.flow = result.flow_per_capacity * duty.capacity;
      if (position == Position::evaporator) {
        duty.inlet_temperature = 0;
        duty.rating_unknown = unknown::inlet;
      } else {
        duty.outlet_temperature = 0;
        duty.rating_unknown = unknown::outlet;
      }
      break;
    default:
      break;
  }
}

}  // namespace exchanger
