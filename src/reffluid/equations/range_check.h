#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Compares a state with the limits of the model `kind` ("EOS", "STN", "TCX", "ETA") and returns these limits.
/// `report.number` adds up 1 temperature, 2 density, 4 pressure, 8 composition; it is negative when all findings are
/// warnings (a little above the upper limit). The text gives the details from character 38 on.
Limits check_range(std::string_view kind, double t, double d, double p, const Composition& x, ErrorReport& report);
constexpr auto LIMITX = check_range;
/// The same for one slot alone.
Limits check_slot_range(std::string_view kind, int slot, double t, double d, double p, ErrorReport& report);
constexpr auto LIMITK = check_slot_range;

}  // namespace reffluid
