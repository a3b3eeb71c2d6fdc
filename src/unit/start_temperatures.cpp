/*
 * Gives one exchanger, evaporator or condenser, a first saturation temperature and stores it in
 * its duty record. The temperature comes either from the compressor stage or from the medium, 8 K
 * to the side that lets heat flow.
 */
#include "unit/start_temperatures.h"

#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"

namespace unit {
namespace {

constexpr Real start_difference = 8;  // K

/// The saturation temperature of the stage that the exchanger works for; `otherwise` without a compressor.
Real stage_temperature(bool evaporator, Real otherwise) {
  const auto& compressors = records::component_definitions.compressor;
  const auto& stages = records::stage_data.stage;
  // The evaporator takes stage 1 if that has a compressor, otherwise stage 0; the condenser always
  // takes stage 0.
  if (evaporator && !compressors[1].family_code.blank()) return stages[1].evaporating_temperature;
  if (compressors[0].family_code.blank()) return otherwise;
  return evaporator ? stages[0].evaporating_temperature : stages[0].condensing_temperature;
}

}  // namespace

void QH0066(TwoPhaseExchanger kind) {
  const bool evaporator = kind == TwoPhaseExchanger::evaporator;
  // The condenser has index 2 among the definitions but index 1 in the two arrays below.
  const auto& entry = records::component_definitions.exchanger[evaporator ? 0 : 2];
  const auto& data = records::exchanger_data.position[evaporator ? 0 : 1];
  records::TwoPhaseDuty& duty = records::unit_equipment[evaporator ? 0 : 1];
  if (entry.construction != "1" && data.selection_letter != "B") {
    duty.saturation_temperature = stage_temperature(evaporator, duty.saturation_temperature);
    return;
  }
  // The end that is known counts alone, otherwise the mean: 30 and 35 give 32.5, so a condenser
  // starts at 40.5.
  const Real medium = duty.rating_unknown == 2   ? duty.outlet_temperature
                      : duty.rating_unknown == 3 ? duty.inlet_temperature
                                                 : (duty.inlet_temperature + duty.outlet_temperature) * 0.5f;
  duty.saturation_temperature = evaporator ? medium - start_difference : medium + start_difference;
}

}  // namespace unit
