/*
 * Finds the data file of a refrigerant, reads it section by section and puts the result into the
 * global `loaded`. The numbers go into a copy first, and only a complete read replaces the block.
 * RurodUruIndex tells whether the block may be used, and select_refrigerant compares against it to
 * avoid reading the same file again.
 */
#include "kestofluids/ruroduru_files.h"

#include <fstream>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_coefficients.h"
#include "kestofluids/ruroduru_states.h"
#include "kestofluids/units.h"
#include "platform/files.h"
#include "platform/paths.h"
#include "records/data_folder.h"

namespace kestofluids {
namespace {

// The values of a section may run over several lines, and blank lines between them are skipped.
// Whatever is left on the last line is dropped with `line`, so the next section starts on a fresh
// one.
bool read_section(std::istream& file, const FileSection& section) {
  std::string line;
  if (section.heading && !std::getline(file, line)) return false;
  line.clear();
  for (Real* value : section.values) {
    while (line.find_first_not_of(" \t") == std::string::npos) {
      if (!std::getline(file, line)) return false;
      // Without this a blank line with a Windows ending would hold "\r", count as text and fail as
      // a number.
      if (line.ends_with('\r')) line.pop_back();
    }
    const auto number = base::take_free_value<Real>(line);
    if (!number) return false;
    *value = *number;
  }
  return true;
}

// Stops at the first section that fails, with the earlier ones already stored, so the caller has
// to pass a block that it can throw away.
bool read_coefficients(const std::string& path, Group group, RurodUruCoefficients& coefficients) {
  std::ifstream file(path);
  std::string origin;
  if (!std::getline(file, origin)) return false;
  return std::ranges::all_of(file_layout(group, coefficients),
                             [&](const FileSection& section) { return read_section(file, section); });
}

/// Reads the file into the loaded block, which a failure leaves untouched.
Status read_data_file(const std::string& name, Group group) {  // RURODURU
  const auto refuse = [](const std::string& text) {
    show_message("Error in RURODURU", text);
    return state_status::file_not_loaded;
  };
  const std::string path = find_data_file(name);
  if (path.empty()) return refuse("Could not find:\r.\\" + name);
  // Starting from the loaded block means that fields which the new group doesn't read keep the
  // values of the refrigerant before.
  RurodUruCoefficients coefficients = loaded;
  if (!read_coefficients(path, group, coefficients)) return refuse("Could not read:\r" + path);
  // Assigns the coefficients alone. Load_Ref_Cons sets the index and the group after this has
  // succeeded.
  static_cast<RurodUruCoefficients&>(loaded) = coefficients;
  return 0;
}

}  // namespace

std::string own_data_folder;
Int RurodUruIndex = 0;

std::string find_data_file(std::string_view name) {
  if (platform::file_exists(name)) return platform::host_path(name);
  std::string path(without_padding(own_data_folder.empty() ? records::find_data_folder() : own_data_folder));
  // An empty folder gets no separator, which would otherwise move the name to the root of the file
  // system.
  if (!path.empty() && !path.ends_with('/') && !path.ends_with('\\')) path += '/';
  path += name;
  return platform::file_exists(path) ? platform::host_path(path) : std::string();
}

Status Load_Ref_Cons(Int index) {
  if (index < 1 || index > refrigerant_count) return state_status::unknown_refrigerant;
  // From here until the read succeeds no refrigerant counts as loaded. After a failure
  // select_refrigerant therefore reads a file again, even for the refrigerant whose coefficients
  // are still in the block.
  RurodUruIndex = 0;
  const std::string name = std::string(refrigerant_names[std::size_t(index - 1)]) + ".DAT";
  if (const Status status = read_data_file(name, group_of(index))) return status;
  RurodUruIndex = loaded.index = index;
  loaded.group = group_of(index);
  return 0;
}

Status select_refrigerant(Int index) {
  // Index 0 stands for "none is loaded" and must not pass for the loaded one.
  return index == RurodUruIndex && index != 0 ? 0 : Load_Ref_Cons(index);
}

CriticalConstants critical_constants(Int index) {
  if (const Status status = select_refrigerant(index)) {
    show_switched_message("Error in CriticalConstants",
                          "Load_Ref_Cons returned error #" + base::format_value(status, "I8"));
    return {};
  }
  // Converts from K, Pa and m³/kg. A critical volume of 0.002 m³/kg becomes 0.002 / 0.062428 =
  // 0.03204 ft³/lbm.
  return {fahrenheit(loaded.Tc), loaded.Pc / pressure_to_si, loaded.vc / 0.062428};
}

}  // namespace kestofluids
