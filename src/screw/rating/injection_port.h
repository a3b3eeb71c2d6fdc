#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"
#include "records/stage_data.h"

// Ports in the casing of a screw compressor, and the liquid refrigerant that is injected there to cool the oil.

namespace screw {

enum class CasingPort : Int {
  economizer = 1,
  injection = 2,  // of liquid, with one port for high (letter H) and one for low condensing temperatures (L)
};

/// Volume ratio at which the rotors pass the port of a model. Status 1: model without the port; 0 or a ratio out of
/// range may come back then.
Real find_port_volume_ratio(CasingPort port, const Text<4>& family_code, const Text<3>& model_number,
                            const Text<1>& length_letter, char injection_letter, Int medium, Status& status);
constexpr auto QH0395 = find_port_volume_ratio;

/// Writes the pressure behind the injection valve (Pa) into `cycle`: half way between port and discharge, as far as the
/// valve may throttle. `which` chooses the second brand's rating result. Status 1: model without injection port, 2:
/// no isentropic exponent.
void find_injection_pressure(Int medium, const records::CompressorDefinition& compressor, records::Stage which,
                             const records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status);
constexpr auto QH0445 = find_injection_pressure;

/// Adds the liquid that is injected to cool the oil to the total flow. Status 1: enthalpy of the liquid failed.
void add_injected_flow(records::Stage which, const records::StageRecord& stage, records::StageCycleRecord& cycle,
                       Status& status);
constexpr auto QH0297 = add_injected_flow;

}  // namespace screw
