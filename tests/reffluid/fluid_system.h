#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "reffluid/setup/fluid_setup.h"
#include "tests/file_texts.h"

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
  load_fluid_system(files, DATA_FOLDER "/HMX.BNC", reference, report);
  ASSERT_TRUE(report.number == 0 || report.number == -117) << names << ": " << report.message();
}

/// Sets up a pure fluid from the text of a fluid file. It stands beside R134A.fld, which it may name as a reference.
inline ErrorReport set_up_text(const std::string& text) {
  if (!std::filesystem::exists("R134A.fld")) std::filesystem::copy(DATA_FOLDER "/R134A.fld", "R134A.fld");
  const std::string file = "TEST.fld";
  std::ofstream(file, std::ios::binary) << text;
  ModelCode reference = "DEF";
  ErrorReport report;
  load_fluid_system({&file, 1}, "", reference, report);
  return report;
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
