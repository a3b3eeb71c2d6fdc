#pragma once
#include "base/types.h"

// The pairs of oil and refrigerant whose vapour pressure has been measured.

namespace auxfluids {

struct MeasuredPair {
  Int oil, refrigerant;
  double c[16];  // c[4 i + j] weighs fraction^i · celsius^j

  /// Bar over the solution; the fraction is the refrigerant's part of the mass. Far from the measurements it may be
  /// negative.
  double pressure(double celsius, double refrigerant_fraction) const;
};

/// Null when the pair was never measured. Any of a refrigerant's medium codes will do.
const MeasuredPair* find_measured_pair(Int oil, Int refrigerant);

/// Whether the refrigerant was measured with any oil.
bool has_measured_pair(Int refrigerant);

}  // namespace auxfluids
