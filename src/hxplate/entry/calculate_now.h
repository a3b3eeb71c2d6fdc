#pragma once
#include "hxplate/plates/calculation_object.h"

namespace hxplate {

/// Solves the duty, selects and checks the plates, designs or rates each, and shows the best: the sink writes its
/// report, or gets the messages. True when that candidate has a valid result. A numeric failure sets `numericError`.
bool CalculateNow(CalculationObject& calculation);

}  // namespace hxplate
