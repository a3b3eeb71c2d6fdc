#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// The refrigerant of the plant.

namespace records {

/// refrigerant_selection
struct RefrigerantSelection {
  Int code = 21;                 // medium code of the plant refrigerant
  Text<4> designation = "717 ";  // designation without the leading "R"
};
static_assert(std::is_trivially_copyable_v<RefrigerantSelection>);
static_assert(sizeof(RefrigerantSelection) == 8);
static_assert(offsetof(RefrigerantSelection, designation) == 4);

extern RefrigerantSelection refrigerant_selection;

}  // namespace records
