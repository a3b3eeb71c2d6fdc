#pragma once
#include "base/types.h"
#include "records/exchanger_results.h"

namespace exchanger {

/// Finds the tube rows that the vibration check looks at (under the inlet nozzle, on both sides of the baffle edge, the
/// top row) and the free area of the nozzle, and writes them into `definition`. Status 1: the tubes leave no free area.
void derive_tube_rows(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                      const records::TubeLayout& layout, Status& status);
constexpr auto QH0157 = derive_tube_rows;

}  // namespace exchanger
