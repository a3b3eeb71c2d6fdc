#pragma once
#include "auxfluids/brines.h"

namespace auxfluids {

/// `find_medium_properties` for a refrigerant, codes 1 to 199.
Status answer_refrigerant(MediumProperties& state);

}  // namespace auxfluids
