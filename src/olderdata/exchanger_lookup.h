#pragma once
#include <cstddef>
#include <vector>

#include "base/types.h"
#include "exchanger/common/positions.h"
#include "olderdata/exchanger_records.h"

// Searches the levels of the data base for an exchanger.

namespace olderdata {

constexpr Int all_levels = -1;
/// The type code that lists the types of levels 1 and 2, which other lists leave out.
constexpr std::string_view old_types = "OLD";

struct Lookup {
  Text<4> type;   // blank or with "?" for a list
  Text<6> model;  // likewise
  Kind kind = Kind::any;
  exchanger::Position position = exchanger::Position::evaporator;
  Int level = all_levels;
  bool with_level_volume = false;
  std::size_t most_candidates = 2000;
};

enum class Found { nothing, definition, types, models };

namespace lookup_status {
constexpr Status not_found = 1, no_tube_plate = 2, no_pipe = 3, bad_geometry = 5, list_too_long = 6, no_position = 7,
                 wrong_kind = 8, not_for_ammonia = 9;
}

struct LookupAnswer {
  Status status = 0;
  Found found = Found::nothing;
  Int level = all_levels;  // where the search stopped, or of the model whose tube plate or tube is missing
  std::vector<Candidate> candidates;
  Text<20> class_code;  // of the type, with a definition or a list of models
  Int length_class = 0;
  Real volume_below_level = 0;  // m³
  Status reader_status = 0;     // of the last exchanger file; not 0 with every list
};

/// Loads the model into the records of the position, whose entry takes its class code, or lists what could be chosen
/// instead. A list or a failure changes no record. With R717 the types that don't stand it are refused or left out.
/// Each model that is read adds a line to "pldata.tmp" in the current folder, if that can be written.
LookupAnswer look_up_exchanger(const Lookup& lookup);
constexpr auto QH0006 = look_up_exchanger;

}  // namespace olderdata
