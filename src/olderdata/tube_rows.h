#pragma once
#include "base/types.h"
#include "records/exchanger_results.h"

// The tube rows that the vibration check looks at, found from the tube plate. Lengths in m.

namespace olderdata {

struct BundleQuestion {
  Text<4> plate_type;
  Text<6> plate_designation;
  Real baffle_edge_distance = 0;  // below the centre
  bool nozzle_above = true;       // else beside the bundle
  Real nozzle_diameter = 0;
  Real tube_diameter = 0;
  Int baffle_spaces = 0;
};

struct TubeRow {
  Int tubes = 0;
  Real distance = 0;  // from the centre
};

struct TubeRows {
  Real free_area = 0;                            // m², of the nozzle between the tubes under it
  TubeRow under_nozzle, above_edge, below_edge;  // without a baffle all tubes count as below its edge
  Int span_count = 0;
};

namespace rows_status {
constexpr Status no_tube_plate = 1, not_placed = 2, no_free_area = 6;
}

/// Reads the tube plate of this level and leaves its tubes in "coord.tmp".
Status find_tube_rows(Int level, const BundleQuestion& question, TubeRows& rows);
constexpr auto QH0157 = find_tube_rows;

/// For `exchanger::vibration_tube_rows`: the rows of a loaded model, from the first level that has its tube plate.
void find_vibration_rows(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                         const records::TubeLayout& layout, Status& status);

}  // namespace olderdata
