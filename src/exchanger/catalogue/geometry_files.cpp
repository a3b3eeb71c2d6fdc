/*
 * Looks up exchanger models, tube plates and tubes by key in indexed files of fixed-length
 * records. A lookup searches the names in an index file, takes the record number that belongs to
 * the name found, reads that record from the data file and compares the keys stored in it with
 * those asked for. Reads go through one map of whole files in memory, which is filled on first use
 * and has no lock. Callers receive copies, so nothing they hold depends on that map.
 */
#include "exchanger/catalogue/geometry_files.h"

#include <iterator>
#include <map>
#include <string>

#include "base/whole_file.h"
#include "platform/paths.h"
#include "records/poller_state.h"

namespace exchanger {
namespace {

constexpr std::size_t index_bytes = 12000, model_bytes = 300, plate_bytes = 1024, pipe_index_bytes = 1000,
                      pipe_bytes = 200;
// A model list fills its record exactly, 2000 names of 6 bytes in 12000. The type index uses only
// the first 100 * 30 = 3000 bytes of a record of the same size.
constexpr std::size_t types_per_index = 100, models_per_type = 2000, keys_per_index = 100;

/// Whole files by their full name.
std::map<std::string, std::string>& files() {
  static std::map<std::string, std::string> contents;
  return contents;
}

/// The bytes of a file of the data folder; null when it cannot be read. A missing file is looked for again each time.
const std::string* file_bytes(std::string_view file) {
  // The folder is part of the key, so a changed data path leads to other entries and not to the
  // contents of the old folder.
  const std::string name = records::poller_state.data_path.str() + std::string(file);
  if (const auto known = files().find(name); known != files().end()) return &known->second;
  auto bytes = base::read_whole_file(platform::host_path(name));
  if (!bytes || bytes->empty()) return nullptr;
  // Map elements stay in place when others are added, so the pointer holds until the map is
  // cleared. Only contents that are not empty are stored.
  return &(files()[name] = std::move(*bytes));
}

/// Reads record `number` of a data file. The file's first record names its last one, and the first holds no data.
template <class Record>
bool read_data_record(std::string_view file, Int number, Record& record) {
  Int last = 0;
  const std::string* bytes = file_bytes(file);
  if (!bytes || bytes->size() < sizeof last) return false;
  std::memcpy(&last, bytes->data(), sizeof last);
  // Record 1 is refused as the header. If it names 50 as the last, 2 to 50 are accepted, and a
  // number of 0 left in an index fails here.
  return number > 1 && number <= last && read_file_record(file, sizeof record, number, &record);
}

// The result points into the caller's vector, which must outlive it. A blank code could match a
// blank entry, so such a match counts as not found.
const TypeIndexEntry* find_type(const std::vector<TypeIndexEntry>& types, std::string_view type_code) {
  const auto type = std::ranges::find(types, without_padding(type_code), [](auto& t) { return t.type_code.view(); });
  return type == types.end() || type->type_code.blank() ? nullptr : &*type;
}

}  // namespace

bool read_file_record(std::string_view file, std::size_t record_bytes, Int number, void* record) {
  return read_record_start(file, record_bytes, number, record, record_bytes);
}

bool read_record_start(std::string_view file, std::size_t record_bytes, Int number, void* start, std::size_t size) {
  const std::string* bytes = file_bytes(file);
  // Numbers below 1 must be refused before the subtraction, which would otherwise turn into a huge
  // unsigned offset.
  if (!bytes || number < 1) return false;
  const std::size_t offset = std::size_t(number - 1) * record_bytes;
  // Only the bytes asked for have to exist. Record 3 of 300 bytes starts at 600, and reading 100
  // of them needs a file of 700. On failure the caller's buffer keeps its contents.
  if (offset + size > bytes->size()) return false;
  std::memcpy(start, bytes->data() + offset, size);
  return true;
}

bool has_data_file(std::string_view file) {
  // Asking loads the whole file into memory, and an empty file counts as missing.
  return file_bytes(file) != nullptr;
}

std::vector<TypeIndexEntry> type_index() {
  // The buffer has to take the whole record, 12000 / 30 = 400 entries, before it is cut to those
  // that are used.
  std::vector<TypeIndexEntry> types(index_bytes / sizeof(TypeIndexEntry));
  if (!read_file_record("EXCHDATA.II0", index_bytes, 2, types.data())) return {};
  types.resize(types_per_index);
  const auto end = std::ranges::find_if(types, [](auto& type) { return type.type_code.blank(); });
  types.erase(end, types.end());
  return types;
}

std::vector<Text<6>> models_of_type(std::string_view type_code) {
  const auto types = type_index();
  const TypeIndexEntry* type = find_type(types, type_code);
  std::vector<Text<6>> models(models_per_type);
  // The test for a null type must come first, since the read takes its record number from the
  // type.
  if (!type || !read_file_record("EXCHDATA.II0", index_bytes, type->list_record, models.data())) return {};
  models.erase(std::ranges::find_if(models, [](auto& model) { return model.blank(); }), models.end());
  return models;
}

FileAnswer read_model_record(std::string_view type_code, std::string_view model, ModelFileRecord& record) {
  const auto types = type_index();
  if (types.empty()) return FileAnswer::damaged;
  const TypeIndexEntry* type = find_type(types, type_code);
  if (!type) return FileAnswer::unknown;
  const auto models = models_of_type(type_code);
  const auto found = std::ranges::find(models, without_padding(model), [](auto& m) { return m.view(); });
  if (found == models.end()) return FileAnswer::unknown;

  // Names and numbers are parallel lists: the position of the model's name selects its data record
  // number. There is room for 3000 numbers and at most 2000 names, so the position always fits.
  std::vector<Int> numbers(index_bytes / sizeof(Int));
  if (!read_file_record("EXCHDATA.II0", index_bytes, type->list_record + 1, numbers.data())) return FileAnswer::damaged;
  static_assert(sizeof record == model_bytes);
  if (!read_data_record("EXCHDATA.DA0", numbers[std::size_t(found - models.begin())], record))
    return FileAnswer::damaged;
  // The record repeats its own keys, which shows up an index that points to the wrong place. The
  // output has already been overwritten when this answers damaged.
  return record.type_code == type_code && record.model == model ? FileAnswer::found : FileAnswer::damaged;
}

FileAnswer read_tube_plate(std::string_view plate_type, std::string_view designation, PlateFileRecord& plate,
                           PlateCountRecord& count) {
  std::vector<PlateIndexEntry> types(plate_bytes / sizeof(PlateIndexEntry));
  if (!read_file_record("TUBEPLAT.IN0", plate_bytes, 2, types.data())) return FileAnswer::damaged;
  const auto type = std::ranges::find(types, without_padding(plate_type), [](auto& t) { return t.type.view(); });
  if (type == types.end()) return FileAnswer::unknown;

  // A record is not a whole number of entries.
  DesignationEntry entries[plate_bytes / sizeof(DesignationEntry) + 1];
  if (!read_file_record("TUBEPLAT.IN0", plate_bytes, type->list_record, entries)) return FileAnswer::damaged;
  // The search stops after 100 entries; what the record holds behind them is not a key.
  const auto entry = std::ranges::find(entries, entries + keys_per_index, without_padding(designation),
                                       [](auto& e) { return e.designation.view(); });
  if (entry == entries + keys_per_index) return FileAnswer::unknown;

  const Int number = entry->record;
  static_assert(sizeof plate == plate_bytes && sizeof count == plate_bytes);
  // The counts stand directly behind their plate, so the plate's number plus one must also lie
  // within the last record.
  if (!read_data_record("TUBEPLAT.DA0", number, plate) || !read_data_record("TUBEPLAT.DA0", number + 1, count))
    return FileAnswer::damaged;
  return plate.plate_type == plate_type && plate.designation == designation ? FileAnswer::found : FileAnswer::damaged;
}

FileAnswer read_pipe(std::string_view key, PipeFileRecord& pipe) {
  Text<10> keys[keys_per_index];
  Int numbers[pipe_index_bytes / sizeof(Int)];
  static_assert(sizeof keys == pipe_index_bytes && sizeof pipe == pipe_bytes);
  // Record 2 holds 100 keys of 10 bytes and record 3 their data record numbers in the same order,
  // so the position of a key serves for both.
  if (!read_file_record("PIPEDATA.IN0", pipe_index_bytes, 2, keys) ||
      !read_file_record("PIPEDATA.IN0", pipe_index_bytes, 3, numbers))
    return FileAnswer::damaged;
  const auto found = std::ranges::find(keys, without_padding(key), [](auto& k) { return k.view(); });
  if (found == std::end(keys)) return FileAnswer::unknown;
  if (!read_data_record("PIPEDATA.DA0", numbers[found - keys], pipe)) return FileAnswer::damaged;
  return pipe.key == key ? FileAnswer::found : FileAnswer::damaged;
}

void forget_geometry_files() {
  // This ends the life of every pointer that `file_bytes` has returned; the next read goes to the
  // disk again.
  files().clear();
}

}  // namespace exchanger
