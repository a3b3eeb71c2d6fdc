#pragma once
#include "base/types.h"
#include "records/stage.h"
#include "records/stage_data.h"

// The lines of the keyword file: a value in the first 20 columns, and behind it the keyword that says what it is.

namespace batch {

/// Where the reading of a file stands.
struct Reading {
  records::Stage stage = records::Stage::high;  // of the last compressor designation
  records::StageRecord work;                    // all values of a stage so far: the next stage inherits them
  Text<20> value;                               // of the last line
};

/// Takes the line's value into `reading` or, where it is the unit's, into the plant records. A value out of its range
/// is replaced, and a line without keyword or value is passed over. False: the value is no number.
bool read_keyword_line(Text<255> line, Reading& reading);

}  // namespace batch
