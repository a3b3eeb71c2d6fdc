#pragma once
#include "base/types.h"

namespace records {

/// Which part of the cycle `compute_cycle_properties` fills.
enum class CycleMode : Int {
  common = -1,      // suction pressure and volume, liquid-line enthalpy, refrigerating effect: in every mode
  everything = 0,   // all of these
  suction = 1,      // suction gas
  compression = 2,  // isentropic discharge
  condensing = 3,   // condensing side and liquid line
  evaporating = 4,  // saturated states at the evaporating temperature, latent heat, slope of the saturation line
};

/// What `compute_cycle_properties` is asked for. Temperatures in °C, the line values in K. The model of a code gets it
/// with a suction gas that is superheated by at least 0.1 K. In a transfer computation (`cycle_transfer`) `te` and `tc`
/// are pressures in Pa.
struct CycleInput {
  CycleMode mode;
  Real te, tc, liquid, suction;
  Real suction_line_superheat = 0, suction_line_drop = 0, discharge_line_rise = 0;

  /// No cycle, only the saturated states at one temperature.
  static CycleInput saturated(CycleMode mode, Real celsius) { return {mode, celsius, celsius, celsius, celsius}; }

  bool wants(CycleMode part) const { return mode == CycleMode::everything || mode == part; }
  Real suction_saturation() const { return te - suction_line_drop; }
  Real discharge_saturation() const { return tc + discharge_line_rise; }
  Real evaporator_outlet() const { return suction - suction_line_superheat; }
  /// The coldest and the warmest temperature that a property is asked at; no number when one of them is none.
  Real coldest() const;
  Real warmest() const;
};

}  // namespace records
