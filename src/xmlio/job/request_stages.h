#pragma once
#include "base/text.h"
#include "base/types.h"
#include "xmlio/job/element_value.h"

// The compressor stages of a request. Used inside this folder only.

namespace xmlio {

/// Begins the definition of one more compressor, in the stage that was named last.
void open_compressor();

/// Takes an element of the open compressor. False when it describes no compressor.
bool take_compressor_element(Int tag, ElementValue& value);

/// The `stage` element: the open compressor belongs to this stage ("L" low, else high), with all that was said of it
/// before. The second one in a row makes it a stage of several compressors.
void name_stage(char letter);

/// Stores the compressor in its stage. Status -1: it is refused, and `message` says why.
Status close_compressor(base::TextSpan message);

}  // namespace xmlio
