#pragma once
#include "base/types.h"
#include "records/stage.h"

// Shell-and-tube oil coolers of a screw stage. The candidates follow from the compressor's model, or from
// the plant's own list files. In a resumable run each call rates one candidate: `unit_run_flags.oil_cooler_done` tells
// when it is over. The cooler stands in the stage's entry and duty record then; a blank model and warnings of the oil
// cooler's slot say that none does. Log and record file of the candidates are open.

namespace unit {

/// Cooled by water or brine, standard series.
void select_standard_oil_cooler(records::Stage stage);
constexpr auto QH0517 = select_standard_oil_cooler;

/// The same from the alternative series.
void select_alternative_oil_cooler(records::Stage stage);
constexpr auto QH1248 = select_alternative_oil_cooler;

/// Cooled by refrigerant, which boils at the condensing temperature of the high stage.
void select_refrigerant_cooled_oil_cooler(records::Stage stage);
constexpr auto QH1247 = select_refrigerant_cooled_oil_cooler;

/// Drops a selection that a resumable run has left unfinished.
void forget_oil_cooler_search();

}  // namespace unit
