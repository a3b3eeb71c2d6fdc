/*
 * Reads exchangers from two file layouts: an index that leads to numbered data records, and the
 * oldest file, where lists of types and models stand before the models. Both readers go from the
 * type to the model. When a key is not found they fill the list with what could be chosen, and the
 * status tells whether it holds types or models. A model that is found ends in the slot, and one
 * from the oldest file is first rewritten into the newer record, with its stated bundle figures
 * beside it.
 */
#include "olderdata/exchanger_records.h"

#include <functional>

#include "base/text.h"
#include "exchanger/catalogue/type_tables.h"
#include "olderdata/level_files.h"

namespace olderdata {
namespace {

using exchanger::ModelFileRecord;
using exchanger::TypeIndexEntry;

// One index record of 12000 bytes holds just 2000 model names of 6 bytes.
constexpr std::size_t index_bytes = 12000, most_types = 100, most_models = 2000;
// The row pitch matches 0.024 * sqrt(3) / 2 = 0.0208, the height of a triangle with three sides of
// one tube pitch.
constexpr Real usual_tube_pitch = 0.024f, usual_row_pitch = 0.0208f;  // m

// The enumerators of `Kind` carry the letter used in the index, so the cast gives the character to
// compare with.
bool serves_as(const TypeIndexEntry& type, Kind kind) {
  if (kind == Kind::any || kind == Kind::single_phase || kind == Kind::as_filed) return true;
  // A cascade exchanger is evaporator and condenser at once.
  return type.type_code == exchanger::types::cascade_exchanger || type.kind[0] == char(kind);
}

Status read_model(Int level, Int number, ModelFileRecord& record) {
  const RecordFile data("EXCHDATA.DA", level, sizeof record);
  if (!data.exists()) return record_status::no_file;
  // Reads only the fields before `unused`, though the records in the file have the full size of
  // the struct.
  if (!data.holds_data(number) || !data.read(number, record, offsetof(ModelFileRecord, unused)))
    return record_status::damaged;
  // A count outside 1 to 10 is replaced by 1, so 0 and 11 both become one nozzle.
  if (record.shell_outlet_nozzles < 1 || record.shell_outlet_nozzles > 10) record.shell_outlet_nozzles = 1;
  return 0;
}

// The oldest file: records 2 to 5 list the types. Each type has ten records of model names, then one for each model.

constexpr std::size_t oldest_record_bytes = 200, entries_per_record = 25;
// Four records of 25 entries allow 100 types, and ten records of names allow 250 models for each
// type.
constexpr Int first_type_record = 2, last_type_record = 5, name_records = 10;

#pragma pack(push, 1)
// 25 of these entries of 8 bytes fill a record of 200 bytes. `first_record` is the number of the
// type's first record of names.
struct OldestType {
  Text<4> code;
  Int first_record;
};

// Mirrors the bytes of the file, so the order, the sizes and the packing of the fields must stay.
// The 114 bytes are the front part of a record of 200.
struct OldestModelRecord {
  Text<8> stamp_date, stamp_time;
  Text<4> stamp_mark;
  Text<4> type_code;
  Text<6> model;
  Int tube_model, shell_model;
  Int pipe_number;
  Int passes, baffle_spaces;
  Real baffle_edge_distance, shell_diameter;
  Real window_tubes, row_count;
  Real baffle_spacing;
  Real tube_length, tube_sheet_thickness;
  Int centre_row_tubes, tubes;
  Real opening[4];
  Real liquid_height;
  Int tubes_above_level;
  Int layout;
};
static_assert(sizeof(OldestModelRecord) == 114);
#pragma pack(pop)

/// The entries of the records `first` to `last` up to the first blank key. False when a record is missing.
template <class Entry, class KeyOf>
bool read_oldest_list(const RecordFile& file, Int first, Int last, KeyOf key_of, std::vector<Entry>& list) {
  // A record that is not full ends the list: with 30 names the first record gives 25, the second
  // 5, and the third is not read. On a missing record the list keeps what was read before it.
  for (Int number = first; number <= last; ++number) {
    Entry record[entries_per_record];
    if (!file.read(number, record)) return false;
    const auto used = used_entries(record, key_of);
    list.insert(list.end(), used.begin(), used.end());
    if (used.size() < entries_per_record) break;
  }
  return true;
}

void take_oldest_record(const OldestModelRecord& old, GeometrySlot& slot) {
  // Emptied first, so that fields unknown to the old file don't keep values from a level searched
  // earlier.
  ModelFileRecord& record = slot.record = {};
  record.stamp_date = old.stamp_date;
  record.stamp_time = old.stamp_time;
  record.stamp_mark = old.stamp_mark;
  record.type_code = old.type_code;
  record.model = old.model;
  record.tube_model = old.tube_model;
  record.shell_model = old.shell_model;
  record.passes = old.passes;
  record.baffle_spaces = old.baffle_spaces;
  record.baffle_edge_distance = old.baffle_edge_distance;
  // The old file has a single spacing, which serves for the middle and the ends.
  record.central_spacing = record.end_spacing = old.baffle_spacing;
  record.shell_diameter = old.shell_diameter;
  record.tube_length = old.tube_length;
  record.tube_sheet_thickness = old.tube_sheet_thickness;
  for (int i = 0; i < 4; ++i) record.opening[i] = old.opening[i];
  record.liquid_height = old.liquid_height;
  record.tubes_above_level = old.tubes_above_level;

  record.plate_type = "not";
  record.plate_designation = " def.";
  record.mark = "X";
  // The old file says nothing about these measures, so fixed ones are put in. The bundle clearance
  // comes to 0.024 / 4 = 0.006 m.
  record.baffle_thickness = 0.004f;
  record.baffle_clearance = 0.0015f;
  record.bundle_clearance = usual_tube_pitch / 4;
  record.shell_inlet_nozzles = 1;
  record.shell_outlet_nozzles = 1;

  slot.tube_plate = plate_of_usual_pitch(old.tubes);
  // Its presence makes `derive_slot_geometry` work from these figures and not from a tube plate,
  // and makes the lookup test the duties.
  slot.stated_bundle = StatedBundle{old.window_tubes, old.row_count, old.centre_row_tubes, old.layout};
}

}  // namespace

// The list and the class code are cleared first, so what they hold afterwards belongs to this
// call. The class code is filled as soon as the type is accepted and therefore also stands with a
// list of models.
Status read_exchanger_record(Int level, const Text<4>& type_key, const Text<6>& model_key, Kind kind,
                             std::vector<Candidate>& list, GeometrySlot& slot) {
  list.clear();
  slot.class_code = "";
  // A level without an index answers with an empty list of types, which lets a search go on.
  if (!is_indexed_level(level)) return record_status::type_list;
  const RecordFile index("EXCHDATA.II", level, index_bytes);
  if (!index.exists()) return record_status::no_file;

  TypeIndexEntry type_record[most_types];
  if (!index.read(2, type_record)) return record_status::damaged;
  const auto types = used_entries(type_record, &TypeIndexEntry::type_code);
  const TypeIndexEntry* type = find_entry(types, type_key, &TypeIndexEntry::type_code);
  if (!type) {
    for (const TypeIndexEntry& entry : types)
      if (serves_as(entry, kind) && key_selects(list_pattern(type_key), entry.type_code))
        list.push_back({entry.type_code.view(), entry.class_code});
    return record_status::type_list;
  }
  if (!serves_as(*type, kind)) return record_status::wrong_kind;
  slot.class_code = type->class_code;

  Text<6> names[most_models];
  Int numbers[most_models];
  // Two records side by side: the names, and at the same places the numbers of their data records.
  if (!index.read(type->list_record, names) || !index.read(type->list_record + 1, numbers))
    return record_status::damaged;
  const auto models = used_entries(names, std::identity());
  const Text<6>* model = find_entry(models, model_key, std::identity());
  if (!model && model_key == first_model) model = names;
  if (!model) {
    for (const Text<6>& name : models)
      if (key_selects(list_pattern(model_key), name)) list.push_back({name, slot.class_code});
    return record_status::model_list;
  }

  // The distance from the start of `names` is the model's place, so `models` must remain a view of
  // that array and not a copy.
  if (const Status status = read_model(level, numbers[model - names], slot.record)) return status;
  // The record must bear the names it was asked for. If it doesn't, it stays in the slot and the
  // list gives the type and the model that it names itself.
  if (slot.record.type_code == type_key && slot.record.model == model_key) return 0;
  list = {{slot.record.type_code.view(), slot.class_code}, {slot.record.model, slot.class_code}};
  return record_status::other_record;
}

// The keys are taken by value because they are turned into upper case here. Any record that can't
// be read gives `no_file`; damage is not told apart.
Status read_oldest_exchanger_record(Text<4> type_key, Text<6> model_key, std::vector<Candidate>& list,
                                    GeometrySlot& slot, Int& pipe_number) {
  list.clear();
  slot.class_code = "";
  base::turn_into_upper_case(type_key);
  base::turn_into_upper_case(model_key);
  const RecordFile file("EXCHDATA.DA", oldest_level, oldest_record_bytes);

  std::vector<OldestType> types;
  if (!read_oldest_list(file, first_type_record, last_type_record, &OldestType::code, types))
    return record_status::no_file;
  const auto type = std::ranges::find(types, type_key, &OldestType::code);
  if (type == types.end()) {
    // All types are listed whatever the key was, while the models below are filtered by it.
    for (const OldestType& entry : types) list.push_back({entry.code.view(), {}});
    return record_status::type_list;
  }

  const Int first = type->first_record;
  std::vector<Text<6>> models;
  if (!read_oldest_list(file, first, first + name_records - 1, std::identity(), models)) return record_status::no_file;
  const auto model = std::ranges::find(models, model_key);
  if (model == models.end()) {
    for (const Text<6>& name : models)
      if (key_selects(model_key, name)) list.push_back({name, {}});
    return record_status::model_list;
  }

  OldestModelRecord record;
  // The models stand behind the ten records of names, in the same order. With a first record of
  // 100 the third name leads to 100 + 10 + 2 = 112.
  if (!file.read(first + name_records + Int(model - models.begin()), record)) return record_status::no_file;
  take_oldest_record(record, slot);
  pipe_number = record.pipe_number;
  return 0;
}

// Sets only the two pitches and the number of tubes; the other fields keep their defaults, so no
// rows are described.
TubePlate plate_of_usual_pitch(Int tubes) {
  TubePlate usual;
  usual.plate.tube_pitch = usual_tube_pitch;
  usual.plate.row_pitch = usual_row_pitch;
  usual.count.tubes = tubes;
  return usual;
}

}  // namespace olderdata
