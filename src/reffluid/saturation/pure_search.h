#pragma once
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// What the searches for a pure fluid's saturation pressure and temperature have in common: both phases at a trial
/// state, whose densities that state keeps.
struct PureSearch {
  std::string_view routine;  // that messages name
  Int first_error;           // 2 above it reports a lost liquid, 3 above it a lost vapour
  std::string_view sought;   // "pressure" or "temperature"
  const Composition& x;
  const CriticalPoint& critical;
  SaturationState& state;
  ErrorReport& report;
  Int start = 0;                    // 1: the densities in the state start the next ones
  ErrorReport density_report = {};  // of the last one

  /// Density of a phase at the trial state; false when there is none.
  bool find_density(Int kph);
  /// Both phases of the final state, which must lie on either side of the critical point. False: one was lost, as the
  /// report says.
  bool finish(int pass);
};

}  // namespace reffluid
