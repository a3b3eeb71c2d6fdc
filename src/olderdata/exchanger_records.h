#pragma once
#include <vector>

#include "base/types.h"
#include "olderdata/geometry_slot.h"

// Finds a model in the exchanger files of one level, or lists what there is. Keys may hold "?" for any character.

namespace olderdata {

/// The use for which a type is wanted. The type index holds the first three.
enum class Kind : char {
  evaporator = 'E',
  condenser = 'C',
  single_phase = 'X',  // any type will do, and is then rated without a change of phase
  any = 'A',
  as_filed = 'Z',  // any type, with the duty codes of its record
};

/// The model key that asks for the first model of a type.
constexpr std::string_view first_model = "FIRSTT";

struct Candidate {
  Text<6> name;  // a type code or a model
  Text<20> class_code;
};

namespace record_status {
constexpr Status type_list = 1, no_file = 2, damaged = 3, model_list = 4, wrong_kind = 6, other_record = 9;
}

/// Reads a model of level 0 or 2 to 9 into `slot.record`; `slot.class_code` is that of a type found by its code.
/// `type_list`, `model_list`: the keys name no single one and `list` holds the candidates (none for a level that is not
/// valid). `other_record`: the record read is not the one named, as with `first_model`; `list` holds its type and
/// model.
Status read_exchanger_record(Int level, const Text<4>& type, const Text<6>& model, Kind kind,
                             std::vector<Candidate>& list, GeometrySlot& slot);
constexpr auto QH0954 = read_exchanger_record;

/// The same for the oldest level, whatever the case of the keys. What its records lack gets the usual values of their
/// time, and the tube is named by `pipe_number`. `no_file`: missing or cut off. The type list is always the whole one.
Status read_oldest_exchanger_record(Text<4> type, Text<6> model, std::vector<Candidate>& list, GeometrySlot& slot,
                                    Int& pipe_number);
constexpr auto QH0002 = read_oldest_exchanger_record;

/// The tube plate of a model that states only its number of tubes.
TubePlate plate_of_usual_pitch(Int tubes);

}  // namespace olderdata
