#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace unit {

/// Selects what cools the oil of a screw stage, by the stage's oil cooling mode: an injection valve, or an
/// oil cooler with water, brine or refrigerant. In a resumable run one candidate a call:
/// `unit_run_flags.oil_cooler_done` tells when it is over. Messages of the oil cooler say what was not found.
void select_oil_cooler(records::Stage stage, Int compressor_number);
constexpr auto QH1246 = select_oil_cooler;

}  // namespace unit
