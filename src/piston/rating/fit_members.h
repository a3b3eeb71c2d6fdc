#pragma once
#include "piston/rating/efficiency_fits.h"

// The single curves behind the efficiencies.

namespace piston {

enum class CurveSet { vln_1, vln_2, krd_s, krd_l, krd_180, krd_s_low_stage, krd_l_low_stage };

/// Each set has curves for warm condensing (class 1, from 10 to 15 °C up) and for cold condensing (class 2).
enum class Condensing { warm = 1, cold = 2 };

/// Evaluates the set's curve of a refrigerant; `rpm` is the speed. Status as `fit_status`, `no_curve` when there is
/// none. The results are not bounded.
Status evaluate_curve(CurveSet set, Condensing condensing, Int medium, double te, double tc, double rpm,
                      Efficiencies& efficiencies);
bool has_curve(CurveSet set, Condensing condensing, Int medium);

/// The curve of a DWU compressor, not bounded.
Status evaluate_dwu_curve(Int medium, double te, double tc, Efficiencies& efficiencies);

}  // namespace piston
