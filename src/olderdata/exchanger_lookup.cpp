/*
 * Walks through the levels of the data base until one gives a model, a list of models or a
 * refusal. One answer, one slot and one list are carried through the whole search, and the step
 * for each level says whether to go on or stop. A model needs its record, tube plate, pipe and
 * geometry before the stored records of its position change, so a failure on the way leaves them
 * as they were. Types are gathered over several levels, whereas the first list of models ends the
 * search.
 */
#include "olderdata/exchanger_lookup.h"

#include <algorithm>
#include <fstream>

#include "base/field_reader.h"
#include "base/text.h"
#include "olderdata/class_codes.h"
#include "olderdata/derived_geometry.h"
#include "olderdata/level_files.h"
#include "olderdata/tube_and_pipe_records.h"
#include "platform/paths.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"

namespace olderdata {
namespace {

constexpr Int last_old_level = 2;
// The shorter limit holds for a blank type code, the longer one for a type given with a pattern.
constexpr std::size_t longest_list = 2000, longest_list_of_all_types = 100;
/// In place of a tube plate's type: the designation is the number of tubes.
constexpr std::string_view tube_number_only = "PNUM";

enum class Next { level, stop };

// Class codes matter only with R717; with another refrigerant a blank one passes too.
bool suits_refrigerant(const Text<20>& class_code) {
  return records::refrigerant_selection.code != records::medium::r717 ||
         records::class_marks(class_code).stands_ammonia();
}

bool is_printable(const Text<6>& name) {
  return !name.blank() && std::ranges::all_of(name.view(), [](char c) { return c >= ' ' && c <= '~'; });
}

/// The oldest file has no kind letters: the duty codes tell what a model is for.
bool duties_suit(const exchanger::ModelFileRecord& record, Kind kind) {
  // A condenser may condense on either side. Kinds other than evaporator and condenser pass
  // whatever the codes are.
  const Int tubes = record.tube_model, shell = record.shell_model;
  if (kind == Kind::condenser) return tubes == tube_duty::condensing || shell == shell_duty::condensing;
  return kind != Kind::evaporator || tubes == tube_duty::boiling || tubes == tube_duty::flooded ||
         shell == shell_duty::boiling || shell == shell_duty::second_boiling;
}

/// Makes an evaporator or condenser serve two media that keep their phase. Flooded shells and tubes for condensing
/// stay.
void make_single_phase(GeometrySlot& slot) {
  // In the definition `construction_code` holds the duty of the tube side and `kind` that of the
  // shell side.
  Int& tubes = slot.model.definition.construction_code;
  Int& shell = slot.model.definition.kind;
  if (shell == shell_duty::boiling || tubes == tube_duty::condensing) return;
  const bool shell_stays = shell == shell_duty::single_phase || shell == shell_duty::plate_fin ||
                           shell == shell_duty::dry_halocarbon || shell == shell_duty::natural_convection;
  // Nothing would change, so the class code from the file stays instead of a derived one.
  if (tubes == tube_duty::single_phase && shell_stays) return;
  tubes = tube_duty::single_phase;
  if (!shell_stays) shell = shell_duty::single_phase;
  slot.class_code = derive_class_code(slot.record.type_code, tubes, shell);
}

// With `tube_number_only` a designation of 120 gives a plate of 120 tubes at the usual pitches. A
// designation that is no number counts as a missing tube plate.
bool load_tube_plate(GeometrySlot& slot) {
  const auto& record = slot.record;
  if (record.plate_type != tube_number_only)
    return find_tube_plate(record.plate_type, record.plate_designation, slot.tube_plate);
  const auto tubes = base::read_fixed_field<Int>(record.plate_designation.padded());
  if (tubes) slot.tube_plate = plate_of_usual_pitch(*tubes);
  return tubes.has_value();
}

// Serves a single lookup, since the answer and the missing part are not reset between runs. The
// lookup is held by reference and must outlive the object.
class Search {
 public:
  explicit Search(const Lookup& lookup) : lookup_(lookup) {}

  LookupAnswer run() {
    // A level from 0 to `last_level` is searched alone, even for the old types. Any other number,
    // such as `all_levels`, searches the range that suits the type code.
    const bool one_level = lookup_.level >= 0 && lookup_.level <= last_level;
    const Int first = one_level ? lookup_.level : wants_old_types() ? oldest_level : 0;
    const Int last = one_level ? lookup_.level : wants_old_types() ? last_old_level : last_level;
    Next next = Next::level;
    for (Int level = first; level <= last && next == Next::level; ++level) next = search(level);
    if (next == Next::level && !answer_.candidates.empty() && missing_part_ != 0) refuse_incomplete_model();

    auto& candidates = answer_.candidates;
    // Also met when a list was found but none of its names could be kept.
    if (answer_.status == 0 && answer_.found != Found::definition && candidates.empty())
      answer_.status = lookup_status::not_found;
    // Candidates go out only with a list that succeeded; the next line can only shorten them.
    if (answer_.status != 0 || answer_.found == Found::definition) candidates.clear();
    candidates.resize(std::min(candidates.size(), lookup_.most_candidates));
    return answer_;
  }

 private:
  bool wants_old_types() const { return lookup_.type == old_types; }

  Next refuse(Status status) {
    answer_.status = status;
    return Next::stop;
  }

  // Goes back to the model noted earlier, with its level and its missing part. `found` says
  // definition although nothing was stored, so callers must look at the status first.
  Next refuse_incomplete_model() {
    answer_.found = Found::definition;
    answer_.level = incomplete_level_;
    return refuse(missing_part_);
  }

  /// The oldest level may still have the model whole.
  Next note_missing_part(Status part) {
    missing_part_ = part;
    // Kept apart because `search` overwrites the level of the answer at the next step.
    incomplete_level_ = answer_.level;
    return Next::level;
  }

  // After a missing part only the oldest level is still tried; arriving at any other level ends
  // the search with the noted model.
  Next search(Int level) {
    answer_.level = level;
    if (level == oldest_level) return search_oldest_level();
    return missing_part_ != 0 ? refuse_incomplete_model() : search_indexed_level();
  }

  Next search_indexed_level() {
    auto& record = slot_.record;
    const Status status = answer_.reader_status =
        read_exchanger_record(answer_.level, lookup_.type, lookup_.model, lookup_.kind, list_, slot_);
    // A record under another name was read as well and is logged, but `take_list` then sends the
    // search on. The log shows the keys as filed, before they are turned into upper case.
    if (status == 0 || status == record_status::other_record) log_model();
    if (status == record_status::wrong_kind) return refuse(lookup_status::wrong_kind);
    if (status != 0) return take_list(status);
    if (!suits_refrigerant(slot_.class_code)) return refuse(lookup_status::not_for_ammonia);

    base::turn_into_upper_case(record.plate_type);
    base::turn_into_upper_case(record.plate_designation);
    base::turn_into_upper_case(record.pipe_key);
    // When both are missing, the tube plate is the one reported.
    if (!load_tube_plate(slot_)) return note_missing_part(lookup_status::no_tube_plate);
    if (!find_pipe(record.pipe_key, slot_.pipe)) return note_missing_part(lookup_status::no_pipe);
    return take_definition();
  }

  Next search_oldest_level() {
    Int pipe_number = 0;
    Status status = read_oldest_exchanger_record(lookup_.type, lookup_.model, list_, slot_, pipe_number);
    // When no model matches the key, the file is read again with question marks to get its list of
    // types.
    if (status == record_status::model_list && list_.empty())
      status = read_oldest_exchanger_record("????", "??????", list_, slot_, pipe_number);
    // Returns before the status is noted, so the answer keeps that of the last level that had a
    // file.
    if (status == record_status::no_file) return Next::level;
    answer_.reader_status = status;
    if (status != 0) return missing_part_ != 0 ? refuse_incomplete_model() : take_list(status);

    auto& record = slot_.record;
    const Kind kind = lookup_.kind;
    // The duties are replaced before the class code is derived from them, so that the code
    // describes an exchanger without change of phase.
    if (kind != Kind::evaporator && kind != Kind::condenser && kind != Kind::as_filed) {
      record.tube_model = tube_duty::single_phase;
      record.shell_model = shell_duty::single_phase;
    }
    slot_.class_code = derive_class_code(record.type_code, record.tube_model, record.shell_model);
    // Final at once, unlike at the indexed levels.
    if (read_oldest_pipe(pipe_number, slot_.pipe) != 0) return refuse(lookup_status::no_pipe);
    record.pipe_key = slot_.pipe.key;
    return take_definition();
  }

  // The geometry comes first, as it can still fail. Duties and class code are then changed before
  // storing, so that the definition, the entry and the answer agree.
  Next take_definition() {
    answer_.found = Found::definition;
    if (!derive_slot_geometry(slot_, lookup_.with_level_volume)) return refuse(lookup_status::bad_geometry);
    // Only the oldest file gives a stated bundle; for the other levels the reader has already
    // compared the kind letter.
    if (slot_.stated_bundle && !duties_suit(slot_.record, lookup_.kind)) return refuse(lookup_status::wrong_kind);
    if (lookup_.kind == Kind::single_phase) make_single_phase(slot_);

    fill_definition_records(lookup_.position, slot_);
    if (const auto* row = exchanger::find_position(lookup_.position))
      records::put_class_code(*row->entry, slot_.class_code);
    answer_.class_code = slot_.class_code;
    answer_.length_class = slot_.length_class;
    answer_.volume_below_level = slot_.volume_below_level;
    return Next::stop;
  }

  // A missing file, a damaged one or a record of another name yields no list and leaves the search
  // to the next level.
  Next take_list(Status reader_status) {
    if (reader_status == record_status::type_list) return collect_types();
    return reader_status == record_status::model_list ? take_models() : Next::level;
  }

  /// The types of all levels make one list.
  Next collect_types() {
    const bool old_level = answer_.level >= oldest_level && answer_.level <= last_old_level;
    if (old_level && !wants_old_types()) return Next::level;
    auto& types = answer_.candidates;
    for (const Candidate& type : list_) {
      // A type held by several levels is listed once, with the class code of the level that was
      // searched first.
      const bool known = std::ranges::find(types, type.name, &Candidate::name) != types.end();
      if (!known && is_printable(type.name) && suits_refrigerant(type.class_code)) types.push_back(type);
    }
    answer_.found = Found::types;
    const std::size_t longest = lookup_.type.blank() ? longest_list_of_all_types : longest_list;
    // Tested after each level on the sum so far. With a blank type 100 types pass, while 101 are
    // refused and not cut.
    return types.size() > longest ? refuse(lookup_status::list_too_long) : Next::level;
  }

  /// The first level that has the type decides which models it has.
  Next take_models() {
    if (!suits_refrigerant(slot_.class_code)) return refuse(lookup_status::not_for_ammonia);
    std::erase_if(list_, [](const Candidate& model) { return !is_printable(model.name); });
    // Replaces any types gathered from earlier levels.
    answer_.candidates = list_;
    answer_.class_code = slot_.class_code;
    answer_.found = Found::models;
    return Next::stop;
  }

  void log_model() const {
    const auto& record = slot_.record;
    const auto is_blank = [](std::string_view text) { return Text<6>(base::without_nuls(text, 6)).blank(); };
    if (lookup_.model == first_model || is_blank(record.plate_type) || is_blank(record.plate_designation)) return;
    // A file that can't be opened makes the output do nothing, and the search goes on.
    std::ofstream(platform::host_path("pldata.tmp"), std::ios::app)
        << answer_.level << lookup_.type.padded() << lookup_.model.padded() << record.plate_type.padded()
        << record.plate_designation.padded() << '\n';
  }

  const Lookup& lookup_;
  LookupAnswer answer_;
  GeometrySlot slot_;
  std::vector<Candidate> list_;  // of the last reader
  Status missing_part_ = 0;      // of a model that was found without its tube plate or its tube
  Int incomplete_level_ = 0;
};

}  // namespace

LookupAnswer look_up_exchanger(const Lookup& lookup) {
  // Tested before any file is opened, because the model is stored by its position.
  if (lookup.position >= exchanger::Position::evaporator) return Search(lookup).run();
  LookupAnswer refused;
  refused.status = lookup_status::no_position;
  return refused;
}

}  // namespace olderdata
