#pragma once
#include "refrig/cycle_properties.h"

namespace refrig {

/// What `compute_cycle_properties` hands to the model of a code. Temperatures in °C, the line values in K; the suction
/// gas is superheated by at least 0.1 K.
struct CycleInput {
  CycleMode mode;
  Real te, tc, liquid, suction;
  Real suction_line_superheat, suction_line_drop, discharge_line_rise;

  bool wants(CycleMode part) const { return mode == CycleMode::everything || mode == part; }
  Real suction_saturation() const { return te - suction_line_drop; }
  Real discharge_saturation() const { return tc + discharge_line_rise; }
  Real evaporator_outlet() const { return suction - suction_line_superheat; }
  /// The coldest and the warmest temperature that a property is asked at; no number when one of them is none.
  Real coldest() const;
  Real warmest() const;
};

}  // namespace refrig
