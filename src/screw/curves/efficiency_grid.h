#pragma once
#include <span>

#include "screw/common/family_steps.h"

// Efficiencies that were taken at a row of condensing temperatures.

namespace screw {

/// Evaporating temperatures in °C for which a curve holds. A colder or warmer point is rated at the end of the range.
struct EvaporatingRange {
  double lowest = -999;
  double largest_lift = 999;        // K below the condensing temperature
  double highest = 999;             // and never above condensing
  double hottest_condensing = 999;  // a hotter point is rated there

  double held(double te, double tc) const;
};

/// Curves of a compressor on one refrigerant at one port, 5 K of condensing temperature apart but for one step from
/// 0 to 20 °C.
struct EfficiencyGrid {
  double first_tc = 0;                   // °C
  std::span<const float[5]> isentropic;  // powers 0 to 4 of the evaporating temperature
  std::span<const float[2]> volumetric;  // intercept and slope over the pressure ratio less 1
  EvaporatingRange range;

  /// Between the curves and, beyond the outermost ones, on the line through them. Each lies between 0.1 and 1.
  Efficiencies at(double te, double tc, double pressure_ratio) const;
};

}  // namespace screw
