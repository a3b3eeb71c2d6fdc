#pragma once
#include <string_view>

#include "hxcore/common/workspace.h"

// How the profile rows are to be drawn. A diagram has the number of its first row.

namespace hxcore {

/// The entries of a row in the block of the diagrams. A bound of -1 is taken from the data; diagram 0 is none.
namespace descriptor {
enum { minimum = 1, maximum = 2, diagram = 3 };
}

void SetDiagrams(Profile& profile);

/// 25 characters; blank for a row that is not the first of its diagram.
std::string_view diagram_title(int row);

}  // namespace hxcore
