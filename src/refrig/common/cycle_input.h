#pragma once
#include "records/cycle_input.h"

namespace refrig {

using records::CycleInput, records::CycleMode;

}  // namespace refrig
