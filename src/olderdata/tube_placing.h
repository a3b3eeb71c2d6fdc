#pragma once
#include <string_view>
#include <vector>

#include "base/types.h"
#include "olderdata/geometry_slot.h"

// From the rows, gaps and pitches of a tube plate to the place of each tube, in m from the centre of the plate.

namespace olderdata {

struct PlacedTube {
  Int row;    // counted upwards from the centre line
  Real x, y;  // to the right, upwards
};

struct PlacedTubes {
  /// Row by row from the top; in each row from the centre to the left, then from the centre to the right.
  std::vector<PlacedTube> tubes;
  Real leftmost = 0, rightmost = 0;  // without the innermost tube of each half row
  Real bundle_diameter = 0;          // through the centres of the outermost tubes
};

PlacedTubes find_tube_places(const TubePlate& plate);

/// Places the tubes, sets the plate's tube count and bundle clearance, and lists the tubes in "coord.tmp" of the
/// current folder, with a note on those at the plate's edge. `type` and `model` go into its heading. Status 1: the file
/// cannot be opened, 2: not written.
Status place_tubes(std::string_view type, std::string_view model, TubePlate& plate, PlacedTubes& placed);
constexpr auto QH1215 = place_tubes;

}  // namespace olderdata
