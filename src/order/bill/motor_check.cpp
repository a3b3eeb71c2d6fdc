#include "order/bill/motor_check.h"

#include <limits>

#include "drives/motors.h"
#include "records/job_request.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/equipment/refrigerant_sides.h"

namespace order {

namespace {

using records::Stage;

/// K by which the temperature between two stages may rise until the low one runs fully. The high one takes in gas by
/// its density, and gets at most as much more as the load tells.
Real intermediate_rise() {
  if (!records::has_compressor(Stage::high) || !records::has_compressor(Stage::low)) return 0;
  const unit::RefrigerantOnBothSides refrigerant(Stage::high);
  const auto& stages = records::stage_data.stage;
  const Int medium = records::refrigerant_of(Stage::high);
  const Real now = stages.high.evaporating_temperature;
  const auto pressure = refrig::pressure_at(refrig::Side::dew, medium, now);
  if (!pressure) return 0;
  return refrig::temperature_at(refrig::Side::dew, medium, *pressure * 100 / stages.low.load).value_or(now) - now;
}

/// kW that one compressor takes when the unit runs fully; infinite when it can't be rated there.
Real full_load_power(const OrderedUnit& unit) {
  const auto rated_stages = records::stage_data;
  const auto results = records::unit_results;
  const auto oil_equipment = records::oil_equipment_results;
  const auto messages = records::message_register;
  auto& record = records::stage_data.stage[unit.stage];
  auto& cycle = records::stage_data.cycle[unit.stage];
  (unit.stage == Stage::low ? record.condensing_temperature : record.evaporating_temperature) += intermediate_rise();
  record.load = 100;
  const unit::RefrigerantOnBothSides refrigerant(unit.stage);
  records::message_register.current_message_slot = records::stage_slot(unit.stage);
  constexpr Real no_line_drop = 0;  // the evaporating temperature of a rated stage has it already
  Status status = 0;
  unit::rate_compressor(unit.compressor, record, cycle, records::stage_aux_records[unit.stage], unit.stage,
                        no_line_drop, true, status);
  const Real power = status == 0 ? unit::running_power(record, cycle) : std::numeric_limits<Real>::infinity();
  records::stage_data = rated_stages;
  records::unit_results = results;
  records::oil_equipment_results = oil_equipment;
  records::message_register = messages;
  return power;
}

/// A motor that the job left to the server need not do for more than the load that was computed, which is that of the
/// lowest stage.
bool has_motor_for_part_load(const OrderedUnit& unit) {
  namespace message = records::message::stage;
  const records::Messages messages{records::stage_slot(unit.stage)};
  const bool is_given = records::job_request.stage_motor_given[unit.stage] && !messages.has(message::motor_enlarged) &&
                        !messages.has(message::motor_enlarged_for_torque);
  return !is_given && records::is_part_load(records::stage_data.stage[records::lowest_stage()].load) &&
         unit.motor.rated_power < full_load_power(unit) * (1 + unit.motor.margin / 100);
}

}  // namespace

std::vector<Reason> find_motor_faults(const OrderedUnit& unit) {
  std::vector<Reason> faults;
  if (!unit.record.motor_defined) return faults;
  if (has_motor_for_part_load(unit)) {
    faults.push_back(unit.stage == Stage::high ? Reason::high_stage_part_load : Reason::low_stage_part_load);
  }
  if (unit.compressor.has_converter()) return faults;
  const bool direct = unit.motor.drive_letter != records::transmission::belt;
  if (direct && unit.motor.pole_number != drives::direct_poles(unit.motor.line_frequency, unit.record.shaft_speed)) {
    faults.push_back(Reason::motor_cannot_run);
  }
  const Int voltage = records::unit_results.electrical[unit.stage].voltage;
  const bool listed = voltage < 500 || (voltage > 1000 && unit.motor.line_frequency != 60);
  if (!listed) faults.push_back(Reason::motor_not_found);
  return faults;
}

}  // namespace order
