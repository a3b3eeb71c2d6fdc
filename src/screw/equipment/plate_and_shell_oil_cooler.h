#pragma once
#include "base/types.h"
#include "records/stage.h"

// Plate-and-shell oil coolers of a screw stage. Each candidate is rated and leaves a line in the
// log and a record in the candidate file (exchanger/selection/selection_files.h); the first one that cools the oil far
// enough becomes the stage's oil cooler, with its rating and its messages. With `selection::keep` only the given
// cooler is rated. Status 1: compressor without such coolers, 3: the candidate file can't be written, 4: impossible
// temperatures.

namespace screw {

/// Cooled by water or brine.
void select_liquid_cooled_oil_cooler(records::Stage stage, Status& status);
constexpr auto QH0006 = select_liquid_cooled_oil_cooler;

/// Cooled by the plant's refrigerant, which boils at the condensing pressure.
void select_refrigerant_cooled_oil_cooler(records::Stage stage, Status& status);
constexpr auto QH0003 = select_refrigerant_cooled_oil_cooler;

}  // namespace screw
