#pragma once
#include "base/types.h"

namespace exchanger {

enum class EvaporativeMode : Int { rate = 2 };

/// Rates the evaporative condenser through a program of its maker, which is not part of this system.
/// Status 1 input (any mode but `rate`), 2 file, 3 program missing, 4 no answer, 5 error in the answer.
void rate_evaporative_condenser(EvaporativeMode mode, Status& status);
constexpr auto QH0041 = rate_evaporative_condenser;

}  // namespace exchanger
