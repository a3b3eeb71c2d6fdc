#pragma once
#include "base/types.h"
#include "records/stage.h"

// Shell-and-tube oil coolers of a screw stage. The candidates follow from the compressor's model, or from
// the plant's own list files. In a resumable run each call rates one candidate: `unit_run_flags.oil_cooler_done` tells
// when it is over. The cooler stands in the stage's entry and duty record then; a blank model and warnings of the oil
// cooler's slot say that none does. Log and record file of the candidates are open.

namespace unit {

/// Cooled by water or brine, standard series.
void QH0517(records::Stage stage);
constexpr auto select_standard_oil_cooler = QH0517;

/// The same from the alternative series.
void QH1248(records::Stage stage);
constexpr auto select_alternative_oil_cooler = QH1248;

/// Cooled by refrigerant, which boils at the condensing temperature of the high stage.
void QH1247(records::Stage stage);
constexpr auto select_refrigerant_cooled_oil_cooler = QH1247;

/// Drops a selection that a resumable run has left unfinished.
void forget_oil_cooler_search();

}  // namespace unit
