#pragma once
#include "base/types.h"
#include "records/stage.h"
#include "screw/oil/oil_separator.h"

// Vessels of a unit whose size follows from the gas that passes them, and the operating range of factory-built
// chillers.

namespace unit {

/// Selects or checks the oil separator of a stage by the kind of its compressor.
void QH0932(screw::SeparatorMode mode, records::Stage stage);
constexpr auto select_oil_separator = QH0932;

/// Chooses the interstage vessel of an ammonia unit with closed interstage cooling, by the gas of the low stage. Status
/// 1: other refrigerant, 2: too much gas for the largest vessel, 3: part load.
void QH1061(Status& status);
constexpr auto select_interstage_vessel = QH1061;

/// Draws the operating range of a factory-built chiller into `exchanger_results.envelope_te`, `.envelope_tc`, and warns
/// when the unit works outside it.
void QH1067();
constexpr auto check_package_envelope = QH1067;

}  // namespace unit
