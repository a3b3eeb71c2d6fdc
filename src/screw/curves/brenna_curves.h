#pragma once
#include <string_view>

#include "base/types.h"

// Full-load curves of the families LK, LM and NRV 81 to 89 between two pressures in Pa. Each routine knows the sizes
// that it names, and answers 0 or a `curve_status`.

namespace screw {

namespace curve_status {
constexpr Status not_known = 1;  // no pressures, or no such family, size or port
constexpr Status no_curves = 2;  // for the refrigerant
}  // namespace curve_status

/// One compressor at full load.
struct TorqueCurvePoint {
  Real volumetric_efficiency = 1;
  Real torque = 1;  // N m
};

/// Sizes 13 to 19, "13 ": the torque at the rotor, behind the gear.
Status find_brenna_geared_curves(std::string_view family_code, std::string_view model_number, Int port_number,
                                 Int medium, Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found);
constexpr auto QH1158 = find_brenna_geared_curves;

/// Sizes 24 and 26.
Status find_brenna_24_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found);
constexpr auto QH1164 = find_brenna_24_curves;

/// Sizes 81 to 89.
Status find_brenna_81_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found);
constexpr auto QH1156 = find_brenna_81_curves;

/// Size 93.
Status find_brenna_93_curves(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
                             Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found);
constexpr auto QH1159 = find_brenna_93_curves;

}  // namespace screw
