#pragma once
#include "screw/common/family_steps.h"

namespace screw {

/// Efficiencies of the models 163 of older series (type codes 7, 11, 17) and of the models 110 (12, and 7 as
/// `model_number` says): R22 and R717. `variant` 1 or 2, `speed` in 1/s. Answers as the families do.
Status find_type_7_to_17_efficiencies(Int type_code, const Text<3>& model_number, Int variant, Real speed,
                                      bool liquid_injection, const CurveStates& at, Efficiencies& found);
constexpr auto QH0780 = find_type_7_to_17_efficiencies;

}  // namespace screw
