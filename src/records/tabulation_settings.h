#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Axes of a tabulation.

namespace records {

/// tabulation_settings.axis[6]
struct TabulationAxis {
  Logical active;
  Real start = 0;
  Real current_value = 0;  // of the point that is being computed
  Real step = 0;
  Int count = 0;
  Int kind = 0;  // brine axes: 1 inlet, 2 outlet, 3 flow
};
static_assert(std::is_trivially_copyable_v<TabulationAxis>);
static_assert(sizeof(TabulationAxis) == 24);
static_assert(offsetof(TabulationAxis, step) == 12);
static_assert(offsetof(TabulationAxis, kind) == 20);

/// tabulation_settings
struct TabulationSettings {
  TabulationAxis axis[6];
  Int line_count = 0;  // lines written to "tabulat.tmp"
  Int first_block_line_count = 0;
};
static_assert(std::is_trivially_copyable_v<TabulationSettings>);

extern TabulationSettings tabulation_settings;

}  // namespace records
