#pragma once
#include <array>
#include <string_view>

#include "base/types.h"

// RurodUru's own numbering of its refrigerants. It is not the medium code.

namespace kestofluids {

namespace refrigerant {
// clang-format off
enum : Int {
  r11 = 1, r12, r13, r13b1, r14, r22, r23, r113, r114, r134a, r142b, r218, r401a, r402a, r404a, r410a, r500, r502, r503,
  r507, r508, r508b, r717, r718, r728, r729, r744, r771, r50, r170, r290, r600, r600a, r1150, r1270
};
// clang-format on
}  // namespace refrigerant

constexpr Int refrigerant_count = refrigerant::r1270;

/// In the order of the index. The data file of each is its name with ".DAT".
constexpr std::array<std::string_view, refrigerant_count> refrigerant_names = {
    "R11",   "R12",   "R13",   "R13B1", "R14",  "R22",  "R23",  "R113", "R114",  "R134A", "R142B", "R218",
    "R401A", "R402A", "R404A", "R410A", "R500", "R502", "R503", "R507", "R508",  "R508B", "R717",  "R718",
    "R728",  "R729",  "R744",  "R771",  "R50",  "R170", "R290", "R600", "R600A", "R1150", "R1270"};

/// The index of a name in capitals; 0 when there is none.
constexpr Int refrigerant_index(std::string_view name) {
  for (Int index = 1; index <= refrigerant_count; ++index)
    if (refrigerant_names[std::size_t(index - 1)] == name) return index;
  return 0;
}

/// The group decides the layout of the data file and the equations.
enum class Group {
  standard,     // Martin-Hou, one saturation curve
  blend,        // Martin-Hou, a bubble and a dew curve
  hydrocarbon,  // Benedict-Webb-Rubin, one saturation curve
};

constexpr Group group_of(Int index) {
  using namespace refrigerant;
  if (index == r401a || index == r402a || index == r404a || index == r508 || index == r508b) return Group::blend;
  return index >= r50 ? Group::hydrocarbon : Group::standard;
}

}  // namespace kestofluids
