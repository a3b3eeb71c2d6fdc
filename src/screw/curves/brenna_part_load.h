#pragma once
#include "base/types.h"

// What is left of capacity and power of the families LK, LM and NRV 81 to 89 below full load or speed.

namespace screw {

/// Shares of the values at full load, or at the highest speed. A capacity comes in, too, where the load is asked for.
struct LoadShares {
  double capacity = 1, power = 1;
};

/// At `relative_speed` (1 = highest), for the models that turn with up to 100 1/s.
LoadShares find_speed_correction_100(double pressure_ratio, double relative_speed);
constexpr auto QH1174 = find_speed_correction_100;

/// The same for those that turn with up to 66.667 1/s.
LoadShares find_speed_correction_67(double pressure_ratio, double relative_speed);
constexpr auto QH1166 = find_speed_correction_67;

/// A compressor with a slide valve. Pressures in Pa.
struct SlideValvePoint {
  Int type_code = 0;  // 21 to 23
  Int port_number = 1;
  bool economizer = false;
  Int medium = 0;
  Real suction_pressure = 0, discharge_pressure = 0;
};

/// Power at a share of the capacity, which comes back raised to what the slide valve can do.
/// Status 1: no pressures, 2: unknown type or port, 3: no curves for the refrigerant.
Status find_slide_part_load(const SlideValvePoint& at, LoadShares& load);
constexpr auto QH1162 = find_slide_part_load;

}  // namespace screw
