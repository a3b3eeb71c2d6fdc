#pragma once
#include "base/types.h"

// The exchanger sections of a request. Used inside this folder only.

namespace xmlio {

/// Section `section` opens or closes: the records of its exchanger are loaded into the request, or stored back into the
/// unit or the selection. False when it is no exchanger's section.
bool open_exchanger(Int section);
bool close_exchanger(Int section);

}  // namespace xmlio
