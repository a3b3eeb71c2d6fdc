#pragma once
#include "base/types.h"

namespace base {

constexpr double zero_celsius = 273.15;              // K
constexpr Real absolute_zero = -Real(zero_celsius);  // °C

}  // namespace base
