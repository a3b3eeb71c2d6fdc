#include "refrig/common/reference_fluid_setup.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "base/temperature.h"
#include "base/whole_file.h"
#include "lpg/mixture_setup.h"
#include "platform/files.h"
#include "platform/paths.h"
#include "records/data_folder.h"
#include "records/find_slot.h"
#include "records/poller_state.h"
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/setup/fluid_setup.h"
#include "refrig/common/fluid_slots.h"

namespace refrig {
namespace {

constexpr std::size_t longest_list = 100;
constexpr const char* mixture_file = "HMX.BNC";

namespace fs = std::filesystem;

/// The list that component numbers refer to. It lasts until it is read again.
std::vector<FluidFileEntry> fluid_files;

/// A file or folder as it was when it was read.
struct Source {
  fs::path path;
  fs::file_time_type changed;

  explicit Source(const std::string& name) : path(platform::host_path(name)), changed(last_change()) {}
  fs::file_time_type last_change() const {
    std::error_code missing;
    return fs::last_write_time(path, missing);
  }
};

/// The data folder, whose own time tells of new files and new names, its fluid files and that of their mixtures.
std::vector<Source> sources;

/// Whether a change of one of them shows in its time.
bool sources_settled = false;

/// The files of the fluid that the engine holds.
std::vector<std::string> loaded_files;

std::string data_folder() {
  if (records::poller_state.data_path.blank()) records::settle_data_folder();
  return records::poller_state.data_path.str();
}

bool read_entry(const std::string& file, FluidFileEntry& entry) {
  sources.emplace_back(file);
  std::ifstream stream(sources.back().path);
  std::string line[4];
  for (std::string& one : line)
    if (!std::getline(stream, one)) return false;
  const std::size_t start = file.find_last_of("\\/") + 1;
  entry.file = file.substr(start, file.size() - start - std::size(".fld") + 1);
  entry.name = line[2];
  entry.key = line[3];
  return true;
}

/// Whether the list is still what the data folder holds.
bool list_is_current() {
  return sources_settled && sources.front().path == platform::host_path(data_folder()) &&
         std::ranges::all_of(sources, [](const Source& one) { return one.last_change() == one.changed; });
}

Status read_fluid_files() {
  const auto start = fs::file_time_type::clock::now();
  fluid_files.clear();
  loaded_files.clear();
  sources.clear();
  sources_settled = false;
  sources.emplace_back(data_folder());
  sources.emplace_back(data_folder() + mixture_file);
  const std::string pattern = data_folder() + "*.fld";
  platform::FoundFile found;
  for (Int mode = 1; platform::search_files(mode, pattern, found) == 0; mode = 2) {
    FluidFileEntry entry;
    if (!read_entry(found.name, entry)) return 1;
    // Component numbers end at 100; the last file found takes the last place.
    if (fluid_files.size() == longest_list) fluid_files.pop_back();
    fluid_files.push_back(entry);
  }
  if (fluid_files.empty()) return 2;
  // What has just changed may change again before the clock of the files moves on.
  sources_settled =
      std::ranges::all_of(sources, [&](const Source& one) { return one.changed < start - std::chrono::seconds(1); });
  return 0;
}

/// The files of a slot's components; empty when one of them is missing.
std::vector<std::string> files_of(const records::MediumSlot& slot) {
  std::vector<std::string> files;
  for (int i = 0; i < slot.component_count; ++i) {
    const Int number = slot.component[i];
    if (number < 1 || number > std::ssize(fluid_files)) return {};
    files.push_back(data_folder() + fluid_files[std::size_t(number - 1)].file.str() + ".fld");
    if (!platform::file_exists(files.back())) return {};
  }
  return files;
}

/// Fractions both ways, molar mass and critical point from the engine's own data.
void complete_slot(records::MediumSlot& slot) {
  reffluid::Composition given{}, other{};
  const auto count = std::size_t(slot.component_count);
  std::copy_n(slot.composition, count, given.begin());
  const bool by_mole = slot.composition_kind == lpg::by_mole;
  slot.molar_mass = Real(by_mole ? reffluid::convert_to_mass_fractions(given, other)
                                 : reffluid::convert_to_mole_fractions(given, other));
  const reffluid::Composition& mole = by_mole ? given : other;
  const reffluid::Composition& mass = by_mole ? other : given;
  for (std::size_t i = 0; i < count; ++i) {
    slot.mole_percent[i] = Real(100 * mole[i]);
    slot.mass_percent[i] = Real(100 * mass[i]);
  }
  reffluid::CriticalPoint critical;
  reffluid::ErrorReport report;
  reffluid::find_critical_point(mole, critical, report);
  slot.critical_temperature = Real(critical.t - base::zero_celsius);
  slot.critical_pressure = Real(critical.p * 1000);
}

}  // namespace

Status list_fluid_files(std::span<const FluidFileEntry>& files) {
  files = {};
  if (!list_is_current()) {
    if (const Status status = read_fluid_files(); status != 0) return status;
  }
  files = fluid_files;
  current_slot().table_size = Int(fluid_files.size());
  return 0;
}

Status load_reference_fluid() {
  const Int current = records::medium_slots.current_slot;
  Int& loaded = records::medium_slots.loaded_slot;
  if (!records::find_slot(current)) return 1;
  records::MediumSlot& slot = current_slot();
  if (slot.max_components > reffluid::max_components) return 2;  // a fluid of the hydrocarbon model
  if (current == loaded && slot.model_loaded) return 0;
  if (auto* displaced = records::find_slot(loaded)) displaced->model_loaded = false;
  loaded = current;
  slot.model_loaded = false;

  if (slot.component_count < 1 || slot.component_count > slot.max_components) return 2;
  std::span<const FluidFileEntry> list;
  if (fluid_files.empty()) list_fluid_files(list);
  const std::vector<std::string> files = files_of(slot);
  if (files.empty()) return 3;
  // The engine still holds these fluids when only the composition or the slot is another.
  if (files != loaded_files) {
    reffluid::open_fluid_file = open_fluid_file;
    reffluid::ModelCode reference_state = "DEF";
    reffluid::ErrorReport report;
    loaded_files.clear();
    reffluid::load_fluid_system(files, data_folder() + mixture_file, reference_state, report);
    constexpr Int estimated_parameters = -117;  // for a pair that the mixture file doesn't list
    if (report.number != 0 && report.number != estimated_parameters) return 4;
    loaded_files = files;
  }
  complete_slot(slot);
  slot.model_loaded = true;
  return 0;
}

std::optional<std::string> open_fluid_file(const std::string& name) {
  return base::read_whole_file(platform::host_path(name));
}

void forget_reference_fluid() {
  loaded_files.clear();
  records::medium_slots.loaded_slot = -1;
}

}  // namespace refrig
