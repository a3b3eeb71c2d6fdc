/*
 * Supplies first saturation temperatures from which the cycle computation can start. One entry
 * point works on the whole unit: it takes the evaporator, then the condenser, and writes into the
 * shared stage and cascade records before deriving the temperature between two stages. The other
 * serves a single exchanger and writes just the saturation temperature of its duty, taken from the
 * stage records or from the medium. Both use the same rule for the medium temperature, so they
 * start from the same figure.
 */
#include "unit/setup/start_temperatures.h"

#include "exchanger/common/positions.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"

namespace unit {
namespace {

namespace unknown = records::unknown;
using exchanger::Position;
using records::Construction;
using records::has_compressor;
using records::PlateTask;
using records::Route;
using records::Stage;

// Subtracted on the evaporating side and added on the condensing side: a medium at 10 gives 2 for
// evaporating and 18 for condensing.
constexpr Real start_difference = 8;    // K between medium and refrigerant
constexpr Real cascade_difference = 5;  // K between both refrigerants

/// The saturation temperature of the stage that the exchanger works for; `otherwise` without a compressor.
Real stage_temperature(bool evaporator, Real otherwise) {
  const auto& compressors = records::component_definitions.compressor;
  const auto& stages = records::stage_data.stage;
  // The low stage is asked first because the evaporator belongs to it whenever it has a
  // compressor; the condenser always goes by the high stage.
  if (evaporator && !compressors.low.family_code.blank()) return stages.low.evaporating_temperature;
  if (compressors.high.family_code.blank()) return otherwise;
  return evaporator ? stages.high.evaporating_temperature : stages.high.condensing_temperature;
}

/// Whether the exchanger, as it is built or given, decides the saturation temperature.
bool is_given(const records::ExchangerEntry& entry, const records::ExchangerRecord& data) {
  const bool plate = entry.is_plate_kind();
  return entry.construction == Construction::shell_and_tube || (plate && data.selection_letter == PlateTask::rating);
}

/// The temperature of the secondary medium that stands for both ends.
Real medium_temperature(const records::TwoPhaseDuty& duty) {
  // The end that is still to be found holds no usable value, so the known end stands alone. With
  // 12 in and 6 out the result is 9; with the outlet unknown it is 12.
  if (duty.rating_unknown == unknown::inlet) return duty.outlet_temperature;
  if (duty.rating_unknown == unknown::outlet) return duty.inlet_temperature;
  return (duty.inlet_temperature + duty.outlet_temperature) * 0.5f;
}

void start_evaporating() {
  const auto& entry = records::component_definitions.exchanger.evaporator;
  if (entry.type_code.blank()) return;
  const auto& data = records::exchanger_data.position.evaporator;
  auto& duty = records::unit_equipment.evaporator;
  auto& stages = records::stage_data.stage;
  auto& cascade = records::unit_definition.cascade.evaporator;
  const bool cascade_route = entry.route == Route::cascade;
  // A plate exchanger in design falls through to the freezing point below and leaves the stage
  // temperature as entered.
  if (is_given(entry, data) || cascade_route) {
    // On a cascade route the other circuit's condensing temperature counts and the medium is
    // ignored: -10 there gives -15 here.
    const Real start = cascade_route ? cascade.condensing_temperature - cascade_difference
                                     : medium_temperature(duty) - start_difference;
    if (cascade_route) cascade.evaporating_temperature = start;
    if (has_compressor(Stage::high) || has_compressor(Stage::low))
      stages[records::lowest_stage()].evaporating_temperature = start;
    return;
  }
  // A design has no freezing point yet: the brine has to stay liquid at the wall.
  if (duty.medium > records::medium::water && duty.companion_value == 0 && duty.reference_temperature == 0) {
    // A saturation temperature of -6 gives -10. An entered companion value or reference
    // temperature is not overwritten.
    duty.reference_temperature = duty.saturation_temperature - 4;
  }
}

void start_condensing() {
  const auto& entry = records::component_definitions.exchanger.condenser;
  if (entry.type_code.blank() || entry.condensing_form == records::Service::receiver) return;
  auto& cascade = records::unit_definition.cascade.condenser;
  const bool cascade_route = entry.route == Route::cascade;
  if (!is_given(entry, records::exchanger_data.position.condenser) && !cascade_route) return;
  const Real start = cascade_route ? cascade.evaporating_temperature + cascade_difference
                                   : medium_temperature(records::unit_equipment.condenser) + start_difference;
  if (cascade_route) cascade.condensing_temperature = start;
  // The cascade record is written even without a high-stage compressor; the stage record is not.
  if (has_compressor(Stage::high)) records::stage_data.stage.high.condensing_temperature = start;
}

}  // namespace

// Both exchangers come first, because the intermediate temperature is built from the low-stage
// evaporating and high-stage condensing temperatures they may have just replaced.
void estimate_start_temperatures() {
  start_evaporating();
  start_condensing();
  auto& [high, low] = records::stage_data.stage;
  // Example: evaporating at -40 and condensing at 30 give -24 + 12 = -12, where the plain mean
  // would be -5. Any earlier value is replaced.
  if (has_compressor(Stage::low)) {
    // Two equal pressure ratios part below the mean temperature.
    high.evaporating_temperature = 0.6f * low.evaporating_temperature + 0.4f * high.condensing_temperature;
  }
}

void estimate_saturation_temperature(Position kind) {
  const bool evaporator = kind == Position::evaporator;
  // Every kind other than the evaporator is treated as the condenser.
  const auto& place = *exchanger::find_position(evaporator ? Position::evaporator : Position::condenser);
  const auto& entry = *place.entry;
  const auto& data = *place.record;
  records::TwoPhaseDuty& duty = *place.two_phase_duty;
  if (entry.construction != Construction::shell_and_tube && data.selection_letter != PlateTask::rating) {
    // The present value is passed as the fallback, so without a matching compressor it stays as it
    // is.
    duty.saturation_temperature = stage_temperature(evaporator, duty.saturation_temperature);
    return;
  }
  const Real medium = medium_temperature(duty);
  duty.saturation_temperature = evaporator ? medium - start_difference : medium + start_difference;
}

}  // namespace unit
