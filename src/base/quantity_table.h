#pragma once
#include <string_view>

#include "base/types.h"

// The physical quantities of printed lists: how each is shown in the three unit systems.

namespace base {

/// One quantity in one unit system: shown value = SI value * factor + offset.
struct ShownUnit {
  std::string_view unit;  // as inserted, blanks included
  Real factor;
  Real offset;
  std::string_view descriptor;  // how its numbers are written
};

struct Quantity {
  std::string_view key;  // the SI unit as format texts name it, often with marks that make it unique
  ShownUnit shown[3];    // metric, British, US customary
};

constexpr int quantity_count = 48;

/// Quantity `code`, 1 to 48.
const Quantity& quantity(int code);

/// Code of the first quantity whose key stands in `text`; 0 when none does.
int find_quantity(std::string_view text);

}  // namespace base
