#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates the compressors LK, LM and NRV 81 to 89 (type codes 21 to 24). The line losses of `rating` include the losses
/// in the compressor's own ports.
Status rate_brenna(FamilyRating& rating);
constexpr auto QH1157 = rate_brenna;

namespace injection_status {
constexpr Status wrong_refrigerant = 2;
}  // namespace injection_status

/// What liquid injected into the compressor does to volumetric efficiency and torque. Pressures in Pa.
/// Status 1: a pressure is 0 or a factor was held within its range, 2: neither R717 nor R22.
Status correct_brenna_for_injection(Int medium, Real suction_pressure, Real discharge_pressure,
                                    Real& volumetric_efficiency, Real& torque);
constexpr auto QH1161 = correct_brenna_for_injection;

/// Oil flow in l/min between two pressures in Pa; `tc` in °C. Status 1: unknown model.
Status find_brenna_oil_flow(std::string_view model_number, Int medium, Real suction_pressure, Real discharge_pressure,
                            Real tc, Real& flow);
constexpr auto QH1160 = find_brenna_oil_flow;

}  // namespace screw
