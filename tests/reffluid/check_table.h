#pragma once
#include <cmath>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "reffluid/common/fluid_information.h"

// The tables of computed states beside the tests: comma-separated, with a line of column names.

namespace reffluid {

using CheckRow = std::vector<std::string>;

inline std::vector<CheckRow> read_check_table(const std::string& file) {
  std::ifstream stream(SOURCE_FOLDER "/tests/reffluid/" + file);
  std::vector<CheckRow> rows;
  std::string line, cell;
  std::getline(stream, line);
  while (std::getline(stream, line)) {
    std::istringstream cells(line);
    for (rows.emplace_back(); std::getline(cells, cell, ',');) rows.back().push_back(cell);
  }
  return rows;
}

/// One unit in the last of `digits` significant digits of `value`.
inline double last_digit(double value, int digits) {
  return value == 0 ? 0 : std::pow(10, std::floor(std::log10(std::abs(value))) - digits + 1);
}

/// The mole fractions behind the printed ones: blends are defined by mass, in steps of 0.1 %.
inline Composition exact_composition(const std::string& printed) {
  Composition x{};
  std::istringstream fractions(printed);
  std::string fraction;
  for (std::size_t i = 0; std::getline(fractions, fraction, '+'); ++i) x[i] = std::stod(fraction);
  Composition mass;
  convert_to_mass_fractions(x, mass);
  for (double& share : mass) share = std::round(share * 1000) / 1000;
  convert_to_mole_fractions(mass, x);
  return x;
}

}  // namespace reffluid
