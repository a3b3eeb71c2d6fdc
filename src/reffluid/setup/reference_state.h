#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// State and values of the reference code "OTH". A pressure from -1.99 up to 0 means saturated liquid at `t`, one below
/// that saturated vapour.
struct ReferenceValues {
  double h = 0, s = 0, t = 0, p = 0;
};

/// Fixes the zero points of enthalpy and entropy: "IIR" 200 kJ/kg and 1 kJ/(kg K) for liquid at 0 °C, "ASH" zero for
/// liquid at -40 °C, "NBP" zero for liquid at the normal boiling point, "OTH" as given, "DEF" as each fluid file says.
/// `ref_flag` 1 sets the pure components, 2 also the mixture of composition `x0`. Reports: 119 the reference state was
/// not found, 27 outside the equation's limits, 22 to 26 a component uses its default instead.
void set_reference_state(const ModelCode& code, int ref_flag, const Composition& x0, const ReferenceValues& other,
                         ErrorReport& report);
constexpr auto SETREF = set_reference_state;

}  // namespace reffluid
