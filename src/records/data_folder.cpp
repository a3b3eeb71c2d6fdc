#include "records/data_folder.h"

#include "platform/process.h"
#include "platform/registry.h"

// No record is named here: the plate program would otherwise contain all of them, and fill them at each of its starts.

namespace records {

namespace {

constexpr const char* registry_key = "software\\VELD Vurozuderevev\\Calvera";

}  // namespace

std::string find_data_folder() {
  std::string folder;
  if (platform::read_registry(registry_key, "DataDir", folder) == 0) return folder;
  if (platform::read_environment("QRCDATA", folder) == 0) return folder;
  // The same name behind the section sign of the DOS code pages and a #.
  if (platform::read_environment("\x15#QRCDATA", folder) == 0) return folder;
  return default_data_folder;
}

}  // namespace records
