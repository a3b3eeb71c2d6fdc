/*
 * Reads tube plates and tubes from the level files. On an indexed level a key is looked up in the
 * index, which gives the record number in the data file; the record's own key is then compared
 * with the one wanted. A key that is not found returns a list of candidates instead. The oldest
 * level has no index: its tubes are read by number and converted to the newer record. The two find
 * functions try the indexed levels in turn until one succeeds.
 */
#include "olderdata/tube_and_pipe_records.h"

#include <functional>

#include "base/formatter.h"
#include "exchanger/common/apparatus.h"
#include "olderdata/level_files.h"

namespace olderdata {
namespace {

using exchanger::DesignationEntry;
using exchanger::PipeFileRecord;
using exchanger::PlateCountRecord;
using exchanger::PlateIndexEntry;

// An index record has room for 100 keys; 100 tube keys of 10 characters fill the 1000 bytes
// exactly.
constexpr std::size_t plate_bytes = 1024, pipe_index_bytes = 1000, pipe_bytes = 200, keys_per_index = 100;

template <class Entry, int N, class KeyOf>
void list_keys(std::span<const Entry> entries, const Text<N>& key, KeyOf key_of, std::vector<Text<10>>& list) {
  for (const Entry& entry : entries) {
    // `key_of` may be a pointer to a member or `std::identity`; `std::invoke` takes both.
    const Text<N>& name = std::invoke(key_of, entry);
    if (key_selects(list_pattern(key), name)) list.emplace_back(name.view());
  }
}

// The bytes are read straight into this struct, so the order and size of its fields are the file's
// layout.
struct OldestPipeRecord {
  Text<8> stamp_date, stamp_time;
  Text<4> stamp_mark;
  Int number;
  Text<40> description;
  Real outer_diameter, inner_diameter, flow_section, root_diameter, wall_thickness;
  Real fin_thickness, wall_conductivity, fin_pitch, area_ratio, outer_surface;
  Int outer_kind, inner_kind, material;
};
// 64 bytes of stamps, number and description, 10 reals and 3 integers of 4 bytes. Padding or a
// changed field would shift what is read.
static_assert(sizeof(OldestPipeRecord) == 116);

/// The oldest tubes with inner fins were of two makes.
struct InnerFins {
  Int kind;
  Real conductivity, thickness, share, height;  // W/(m K), m, -, m
};
constexpr InnerFins oldest_inner_fins[] = {
    {exchanger::inner_kind::finned, 200, 0.00128f, 0.754f, 0.006f},
    {exchanger::inner_kind::special_fins, 46, 0.0002f, 0.848f, 0.00575f},
};

// Starts from a zeroed record, so fields that the old layout lacks and that are not set below stay
// 0.
PipeFileRecord pipe_of(const OldestPipeRecord& old) {
  PipeFileRecord pipe{};
  // Tube 7 gets the key "number 07".
  pipe.key = "number " + base::format_value(old.number, "I2.2");
  pipe.stamp_date = old.stamp_date;
  pipe.stamp_time = old.stamp_time;
  pipe.stamp_mark = old.stamp_mark;
  pipe.description = old.description;
  pipe.outer_diameter = old.outer_diameter;
  pipe.root_diameter = old.root_diameter;
  pipe.inner_diameter = old.inner_diameter;
  pipe.flow_section = old.flow_section;
  pipe.wall_thickness = old.wall_thickness;
  // The old record has one conductivity, which serves for both wall and fins.
  pipe.wall_conductivity = pipe.fin_conductivity = old.wall_conductivity;
  pipe.fin_thickness = old.fin_thickness;
  pipe.fin_pitch = old.fin_pitch;
  pipe.area_ratio = old.area_ratio;
  pipe.outer_surface = old.outer_surface;
  pipe.outer_kind = old.outer_kind;
  pipe.inner_kind = old.inner_kind;
  pipe.material = old.material;

  pipe.hole_clearance = 0.00015f;
  // No limits of velocity.
  pipe.tube_velocity[0] = pipe.shell_velocity[0] = -1;
  pipe.tube_velocity[1] = pipe.shell_velocity[1] = 999;
  for (const InnerFins& fins : oldest_inner_fins) {
    // Tubes of other inner kinds keep zeros in the inner fin fields.
    if (fins.kind != old.inner_kind) continue;
    pipe.inner_fin_conductivity = fins.conductivity;
    pipe.inner_fin_thickness = fins.thickness;
    pipe.inner_fin_share = fins.share;
    pipe.inner_fin_height = fins.height;
  }
  return pipe;
}

}  // namespace

Status read_tube_plate(Int level, const Text<4>& type_key, const Text<6>& designation, std::vector<Text<10>>& list,
                       TubePlate& found) {
  list.clear();
  if (!is_indexed_level(level)) return plate_status::no_such_level;
  const RecordFile index("TUBEPLAT.IN", level, plate_bytes), data("TUBEPLAT.DA", level, plate_bytes);
  if (!index.exists()) return plate_status::no_file;

  PlateIndexEntry type_record[keys_per_index];
  // Record 2 lists the types, and each entry names the index record that lists its plates.
  if (!index.read(2, type_record)) return plate_status::damaged;
  const auto types = used_entries(type_record, &PlateIndexEntry::type);
  const PlateIndexEntry* type = find_entry(types, type_key, &PlateIndexEntry::type);
  if (!type) {
    list_keys(types, type_key, &PlateIndexEntry::type, list);
    return plate_status::type_list;
  }

  DesignationEntry plate_record[keys_per_index];
  if (!index.read(type->list_record, plate_record)) return plate_status::damaged;
  const auto plates = used_entries(plate_record, &DesignationEntry::designation);
  const DesignationEntry* entry = find_entry(plates, designation, &DesignationEntry::designation);
  if (!entry) {
    list_keys(plates, designation, &DesignationEntry::designation, list);
    return plate_status::designation_list;
  }

  if (!data.exists()) return plate_status::no_file;
  const Int number = entry->record;
  // A plate takes two records in a row, the plate itself and then its count, of which only the
  // part before `unused` is read.
  if (!data.holds_data(number) || !data.read(number, found.plate) ||
      !data.read(number + 1, found.count, offsetof(PlateCountRecord, unused)))
    return plate_status::damaged;
  if (found.plate.plate_type == type_key && found.plate.designation == designation) return 0;
  // Index and data disagree. The list shows what the record calls itself, and `found` already
  // holds that record.
  list = {found.plate.plate_type.view(), found.plate.designation.view()};
  return plate_status::other_record;
}

Status read_pipe(Int level, const Text<10>& key, std::vector<Text<10>>& list, PipeFileRecord& pipe) {
  list.clear();
  if (!is_indexed_level(level)) return pipe_status::no_such_level;
  const RecordFile index("PIPEDATA.IN", level, pipe_index_bytes), data("PIPEDATA.DA", level, pipe_bytes);
  if (!index.exists()) return pipe_status::no_file;

  Text<10> key_record[keys_per_index];
  Int numbers[keys_per_index];
  // Records 2 and 3 run in parallel: the tube with the fifth key has the fifth number.
  if (!index.read(2, key_record) || !index.read(3, numbers)) return pipe_status::unreadable;
  const auto keys = used_entries(key_record, std::identity());
  const Text<10>* entry = find_entry(keys, key, std::identity());
  if (!entry) {
    list_keys(keys, key, std::identity(), list);
    return pipe_status::key_list;
  }

  if (!data.exists()) return pipe_status::no_file;
  // Works because the found entry points into `key_record` itself, so the difference is its
  // position there.
  const Int number = numbers[entry - key_record];
  if (!data.holds_data(number)) return pipe_status::damaged;
  if (!data.read(number, pipe, offsetof(PipeFileRecord, unused))) return pipe_status::unreadable;
  if (pipe.key == key) return 0;
  list = {pipe.key};
  return pipe_status::other_record;
}

Status read_oldest_pipe(Int number, PipeFileRecord& pipe) {
  constexpr Status no_such_pipe = 1;
  const RecordFile data("PIPEDATA.DA", oldest_level, pipe_bytes);
  Int last = 0;
  if (!data.read(1, last)) return pipe_status::unreadable;
  // The first record holds the number of the last one, so tube n is in record n + 1. With a last
  // record of 50, tubes 1 to 49 exist.
  if (number < 1 || number >= last) return no_such_pipe;
  OldestPipeRecord record;
  if (!data.read(number + 1, record)) return pipe_status::unreadable;
  pipe = pipe_of(record);
  return 0;
}

// The first level that has the plate wins. After false, `plate` may still hold a record that was
// read but did not match, so it must not be used.
bool find_tube_plate(const Text<4>& type, const Text<6>& designation, TubePlate& plate) {
  std::vector<Text<10>> list;
  return std::ranges::any_of(indexed_levels,
                             [&](Int level) { return read_tube_plate(level, type, designation, list, plate) == 0; });
}

// A key with "?" is never found, because a pattern matches no single entry.
bool find_pipe(const Text<10>& key, PipeFileRecord& pipe) {
  std::vector<Text<10>> list;
  return std::ranges::any_of(indexed_levels, [&](Int level) { return read_pipe(level, key, list, pipe) == 0; });
}

}  // namespace olderdata
