#pragma once
#include "base/types.h"

// The exchanger sections of a request. Used inside this folder only.

namespace xmlio {

/// Section `section` opens: when it describes an exchanger, its records are loaded into the request.
void open_exchanger(Int section);

/// Stores them back into the unit, or into what a selection asks for.
void close_exchanger(Int section);

/// Completes a unit's exchangers from its compressors, once all sections are read: an evaporator makes no less
/// superheat than the compressor was told to get from it, and the other way round.
void settle_exchangers();

}  // namespace xmlio
