#include "exchanger/common/position_driver.h"

#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/unit_run_flags.h"

namespace exchanger {

namespace {

TwoPhaseRoute plate_route(const records::ExchangerEntry& entry) {
  if (entry.route == "5") return TwoPhaseRoute::plate;
  if (entry.route == "6") return TwoPhaseRoute::plate_and_shell;
  return TwoPhaseRoute::none;
}

}  // namespace

bool leave_before(PlantStep step, char letter) {
  auto& flags = records::unit_run_flags;
  if (!flags.resumable_run) {
    records::show_progress({&letter, 1});
    return false;
  }
  if (flags.pending) return false;
  flags.pending = true;
  flags.resume_point = Int(step);
  return true;
}

DriverAnswer repeat_from(PlantStep step) {
  auto& flags = records::unit_run_flags;
  flags.resume_point = Int(step);
  if (!flags.resumable_run) return DriverAnswer::repeat;
  flags.pending = true;
  return DriverAnswer::come_back;
}

bool without_compressor() {
  return !has_compressor(0) && !has_compressor(1);
}

bool is_compound_machine() {
  const auto& compressor = records::component_definitions.compressor.high;
  return compressor.compressor_kind == "2" && compressor.family_code != "MULT";
}

TwoPhaseRoute evaporator_route(const records::ExchangerEntry& entry) {
  if (entry.route == "3") return TwoPhaseRoute::special;
  if (entry.route == "4") return TwoPhaseRoute::cascade;
  if (is_plate_kind(entry)) return plate_route(entry);
  if (entry.construction == "8") return TwoPhaseRoute::separator;
  return TwoPhaseRoute::shell_and_tube;
}

TwoPhaseRoute condenser_route(const records::ExchangerEntry& entry) {
  if (is_plate_kind(entry)) return plate_route(entry);
  if (entry.route == "4") return TwoPhaseRoute::cascade;
  if (entry.construction == "6") return TwoPhaseRoute::evaporative;
  return TwoPhaseRoute::shell_and_tube;
}

void clear_unknown(int side, records::SinglePhaseDuty& duty) {
  switch (duty.rating_unknown[side]) {
    case 1:
      duty.flow[side] = 0;
      break;
    case 2:
      duty.inlet_temperature[side] = 0;
      break;
    case 3:
      duty.outlet_temperature[side] = 0;
      break;
    case 4:
      duty.capacity = 0;
      break;
    default:
      break;
  }
}

void clear_unknown(Position position, records::TwoPhaseDuty& duty) {
  auto& result = records::oil_equipment_results.position[Int(position) - 1];
  switch (duty.rating_unknown) {
    case 1:
      duty.flow = 0;
      break;
    case 2:
      duty.inlet_temperature = 0;
      break;
    case 3:
      duty.outlet_temperature = 0;
      break;
    case 4:
      duty.capacity = 0;
      break;
    case 5:
      duty.flow = result.flow = result.flow_per_capacity * duty.capacity;
      if (position == Position::evaporator) {
        duty.inlet_temperature = 0;
        duty.rating_unknown = 2;
      } else {
        duty.outlet_temperature = 0;
        duty.rating_unknown = 3;
      }
      break;
    default:
      break;
  }
}

}  // namespace exchanger
