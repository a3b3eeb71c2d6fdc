#pragma once
#include "base/types.h"
#include "unit/setup/unit_setup.h"

namespace batch {

/// The library's set-up of the unit in the plant records. `begin` replaces input that is not valid and keeps a note of
/// it for later; status 1: the register holds an error, and the components are marked as not available. `finish` puts
/// the notes into the register and always answers 1.
Status check_unit(unit::SetupStep step);
constexpr auto QH0879 = check_unit;

}  // namespace batch
