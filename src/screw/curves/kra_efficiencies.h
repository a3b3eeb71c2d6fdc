#pragma once
#include "screw/common/family_steps.h"

namespace screw {

/// Efficiencies of KRA 336H at port 1 to 3 on R12, R22 or R717, at full load and 2950 rpm. The other sizes and lengths
/// differ from it by a factor. Answers as the families do.
Status find_kra_efficiencies(Int port_number, const CurveStates& at, Efficiencies& found);
constexpr auto QH0384 = find_kra_efficiencies;

}  // namespace screw
