#pragma once
#include <string_view>

#include "base/types.h"

namespace screw {

/// One compressor at full load.
struct TorqueCurvePoint {
  Real volumetric_efficiency = 1;
  Real torque = 1;  // N m
};

/// Sizes 81 to 89 between two pressures in Pa. `family_code` "NRV " or "LK  ", `model_number` "81 ".
/// Status 1: pressures, port, family or size, 2: no curves for the refrigerant.
Status QH1156(std::string_view family_code, std::string_view model_number, Int port_number, Int medium,
              Real suction_pressure, Real discharge_pressure, TorqueCurvePoint& found);
constexpr auto find_brenna_81_curves = QH1156;

}  // namespace screw
