#pragma once
#include <string>
#include <vector>

#include "reffluid/setup/fluid_setup.h"

namespace reffluid {

/// Loads the fluid files of these names from the built data folder.
inline void load(std::initializer_list<std::string> names) {
  std::vector<std::string> files;
  for (const std::string& name : names) files.push_back(DATA_FOLDER "/" + name + ".fld");
  ModelCode reference = "DEF";
  ErrorReport report;
  load_fluid_system(files, DATA_FOLDER "/HMX.BNC", reference, report);
}

}  // namespace reffluid
