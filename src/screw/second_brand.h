#pragma once
#include <algorithm>
#include <iterator>

#include "base/types.h"

namespace screw {

/// Type codes that an outside program of the second brand rates.
constexpr bool is_second_brand(Int type_code) {
  constexpr Int codes[] = {28, 29, 30, 32, 36, 37, 38, 39, 40, 41};
  return std::find(std::begin(codes), std::end(codes), type_code) != std::end(codes);
}

}  // namespace screw
