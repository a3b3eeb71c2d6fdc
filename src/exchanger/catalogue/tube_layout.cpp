/*
 * Calculates tube centres from the pitches and row counts of a plate, and stops at the capacity of
 * the layout.
 */
#include "exchanger/catalogue/tube_layout.h"

#include <algorithm>
#include <iterator>

namespace exchanger {

void tube_coordinates(const PlateFileRecord& plate, records::TubeLayout& layout) {
  layout = {};
  const int rows = std::min<int>(plate.rows, std::size(plate.row));
  for (int row = 0; row < rows; ++row) {
    const int tubes = plate.row[row].tubes;
    const Real y = Real((row - plate.rows_below_axis) * double(plate.row_pitch));
    for (int i = 1; i <= tubes && layout.tube_count < Int(std::size(layout.x)); ++i) {
      // Centres each row on the vertical axis: with a pitch of 0.03 m, 3 tubes stand at -0.03, 0
      // and 0.03, and 2 tubes at -0.015 and 0.015.
      layout.x[layout.tube_count] = Real((i - (tubes + 1) / 2.0) * double(plate.tube_pitch));
      layout.y[layout.tube_count] = y;
      ++layout.tube_count;
    }
  }
}

}  // namespace exchanger
