#pragma once
#include <string_view>

#include "base/types.h"

// Efficiencies of the reciprocating compressors over the saturation temperatures `te` and `tc` (°C) at the machine. The
// results lie between 0.1 and 1.

namespace piston {

struct Efficiencies {
  Real volumetric = 1;
  Real isentropic = 1;
};

/// Answers of the fits. After a failure both efficiencies are 1.
namespace fit_status {
constexpr Status fitted = 0;
constexpr Status out_of_range = 1;  // condensing not above evaporating, or too cold for the curve
constexpr Status not_served = 2;    // refrigerant or size
constexpr Status bad_speed = 3;
constexpr Status no_curve = 4;  // for these temperatures, or their pressures can't be computed
}  // namespace fit_status

/// VLN, TVLN and GZA; `speed` in 1/s.
Status find_series_1_efficiencies(Real te, Real tc, Real speed, Int model_number, Int medium,
                                  Efficiencies& efficiencies);
constexpr auto QH0296 = find_series_1_efficiencies;

/// KRD, TKRD and GZE.
Status find_series_2_efficiencies(Real te, Real tc, Real speed, Int model_number, std::string_view size_letter,
                                  Int medium, Efficiencies& efficiencies);
constexpr auto QH0146 = find_series_2_efficiencies;

/// The low stage of KRD 108, 116 and 188 on R22. A blank size letter means 188.
Status find_low_stage_efficiencies(Real te, Real tc, Real speed, std::string_view size_letter, Int medium,
                                   Efficiencies& efficiencies);
constexpr auto QH0147 = find_low_stage_efficiencies;

/// DWU.
Status find_dwu_efficiencies(Real te, Real tc, Int medium, Efficiencies& efficiencies);
constexpr auto QH1056 = find_dwu_efficiencies;

}  // namespace piston
