#pragma once
#include "screw/common/family_steps.h"

namespace screw {

/// Efficiencies of the models 128H (type codes 34, 42) and 163H (35, 43): R717, and one set for all other refrigerants.
/// `speed` in 1/s. Answers as the families do.
Status find_type_34_to_43_efficiencies(Int type_code, Real speed, bool liquid_injection, const CurveStates& at,
                                       Efficiencies& found);
constexpr auto QH0497 = find_type_34_to_43_efficiencies;

}  // namespace screw
