#pragma once
#include "base/types.h"

/// Medium codes of the refrigerants that compressors have curves or limits for. A blend has several codes, one for each
/// source of its properties.
namespace records::medium {

constexpr Int r12 = 2, r13 = 3, r22 = 6, r23 = 7, r114 = 9, r500 = 10, r502 = 11, r13b1 = 13, r134a = 14;
constexpr Int r404a = 15, r407c = 16, r507 = 17, r410a = 18, r290d = 19, r744d = 20, r717 = 21;
constexpr Int r290l = 31, r600l = 32, r600al = 33, r744l = 34, r1270l = 35;
constexpr Int r404l = 51, r507l = 52, r410l = 53, r407l = 54, r404n = 61, r507n = 62, r410n = 63, r407n = 66;
constexpr Int r290 = 68, r600 = 69, r600a = 70, r744 = 71, r1270 = 72;

}  // namespace records::medium
