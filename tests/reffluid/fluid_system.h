#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "reffluid/fluid_setup.h"

// Loads fluid systems from the built data folder.

namespace reffluid {

/// "R125+R143A": the fluid files of a blend, without folder and ending. -117 (estimated mixing parameters) passes.
inline void load_fluids(const std::string& names, ModelCode reference = "DEF") {
  std::vector<std::string> files;
  for (std::size_t from = 0; from <= names.size();) {
    const std::size_t end = std::min(names.find('+', from), names.size());
    files.push_back(DATA_FOLDER "/" + names.substr(from, end - from) + ".fld");
    from = end + 1;
  }
  ErrorReport report;
  SETUP(files, DATA_FOLDER "/HMX.BNC", reference, report);
  ASSERT_TRUE(report.number == 0 || report.number == -117) << names << ": " << report.message();
}

/// The names of all fluid files.
inline std::vector<std::string> all_fluids() {
  std::vector<std::string> names;
  for (const auto& entry : std::filesystem::directory_iterator(DATA_FOLDER)) {
    if (entry.path().extension() == ".fld") names.push_back(entry.path().stem());
  }
  std::sort(names.begin(), names.end());
  return names;
}

constexpr Composition pure = {1};

}  // namespace reffluid
