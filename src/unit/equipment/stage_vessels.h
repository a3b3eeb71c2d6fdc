#pragma once
#include "base/types.h"
#include "records/stage.h"
#include "screw/oil/oil_separator.h"

// Vessels of a unit whose size follows from the gas that passes them, and the operating range of factory-built
// chillers.

namespace unit {

/// Selects or checks the oil separator of a stage by the kind of its compressor.
void select_oil_separator(screw::SeparatorMode mode, records::Stage stage);
constexpr auto QH0932 = select_oil_separator;

/// Chooses the interstage vessel of an ammonia unit with closed interstage cooling, by the gas of the low stage. Status
/// 1: other refrigerant, 2: too much gas for the largest vessel, 3: part load.
void select_interstage_vessel(Status& status);
constexpr auto QH1061 = select_interstage_vessel;

/// Draws the operating range of a factory-built chiller into `exchanger_results.envelope_te`, `.envelope_tc`, and warns
/// when the unit works outside it.
void check_package_envelope();
constexpr auto QH1067 = check_package_envelope;

}  // namespace unit
