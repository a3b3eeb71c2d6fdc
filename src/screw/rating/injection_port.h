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
Real QH0395(CasingPort port, const Text<4>& family_code, const Text<3>& model_number, const Text<1>& length_letter,
            char injection_letter, Int medium, Status& status);
constexpr auto find_port_volume_ratio = QH0395;

/// Writes the pressure behind the injection valve (Pa) into `cycle`: half way between port and discharge, as far as the
/// valve may throttle. `which` chooses the second brand's rating result. Status 1: model without injection port, 2:
/// no isentropic exponent.
void QH0445(Int medium, const records::CompressorDefinition& compressor, records::Stage which,
            const records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status);
constexpr auto find_injection_pressure = QH0445;

/// Adds the liquid that is injected to cool the oil to the total flow. Status 1: enthalpy of the liquid failed.
void QH0297(records::Stage which, const records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status);
constexpr auto add_injected_flow = QH0297;

}  // namespace screw
