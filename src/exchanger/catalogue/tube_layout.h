#pragma once
#include "exchanger/catalogue/geometry_files.h"
#include "records/exchanger_results.h"

namespace exchanger {

/// The places of all tubes of a regular tube plate, row by row from the bottom, each from left to right.
void tube_coordinates(const PlateFileRecord& plate, records::TubeLayout& layout);

}  // namespace exchanger
