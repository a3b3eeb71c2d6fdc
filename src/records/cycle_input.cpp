#include "records/cycle_input.h"

#include <functional>

namespace records {
namespace {

/// The extreme of the values, or no number when one of them is none: `beyond` decides.
template <int N, class Beyond>
Real extreme(const Real (&values)[N], Beyond beyond) {
  Real found = values[0];
  for (const Real value : values) {
    if (value != value) return value;
    if (beyond(value, found)) found = value;
  }
  return found;
}

}  // namespace

Real CycleInput::coldest() const {
  return extreme({liquid, suction, tc, te + 0.5f, te - 0.5f, suction_saturation(), te}, std::less());
}
Real CycleInput::warmest() const {
  return extreme({tc, liquid, te + 0.5f, te - 0.5f, suction_saturation(), te}, std::greater());
}

}  // namespace records
