#pragma once
#include "base/types.h"

namespace exchanger {

enum class EvaporativeMode : Int { rate = 2 };

/// Rates the evaporative condenser through a program of its maker, which is not part of this system.
/// Status 1 input (any mode but `rate`), 2 file, 3 program missing, 4 no answer, 5 error in the answer.
void QH0041(EvaporativeMode mode, Status& status);
constexpr auto rate_evaporative_condenser = QH0041;

}  // namespace exchanger
