#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/stage_data.h"

namespace exchanger {

/// Rates `shells` (at least 2) equal oil coolers in series, oil and coolant in counterflow, at position 7 or 8. Side 1
/// of `duty` is the stage's oil with its outlet unknown (`unknown::outlet`), side 2 the coolant; the results are those
/// of the whole train, film coefficients and properties as means. Each shell is appended to the position's train list
/// from `first_record` on. Status 1: unknowns, number of shells or no convergence, 2: no oil flow, 3: properties or
/// correlations, 4: coolant near freezing, 5: wall temperature.
void rate_oil_cooler_train(Int shells, Int refrigerant, Position position, records::SinglePhaseDuty& duty,
                           Int& first_record, Status& status);
constexpr auto QH0467 = rate_oil_cooler_train;

}  // namespace exchanger
