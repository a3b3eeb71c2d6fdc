#pragma once
#include <string>

#include "base/types.h"

namespace unit {

/// A computed operating point of a table; its results stand in the shared records.
struct TablePoint {
  Status cycle_status = 0;
  Real condensing = 0, evaporating = 0;  // values of the outer and the middle axis: °C, Pa or m³/s
  Real load = 100;                       // %, of the lowest stage
};

/// kW that the unit takes up at its evaporating side.
Real cooling_capacity_of_unit();

/// The point's line of the table.
std::string table_row(const TablePoint& point);

/// The same point with its stage's data, in SI units and separated by commas, for other programs.
std::string export_record(const TablePoint& point);

}  // namespace unit
