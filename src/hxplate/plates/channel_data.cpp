/*
 * Evaluates a power law in the last range whose bound the Reynolds number has reached; numbers
 * below every bound use the first range in use.
 */
#include "hxplate/plates/channel_data.h"

#include <cmath>

namespace hxplate {

int PowerLaw::range(double reynolds) const {
  int index = first;
  while (index < ranges - 1 && reynolds >= bound[index + 1]) ++index;
  return index;
}

double PowerLaw::in_range(int range, double reynolds) const {
  return factor[range] * std::pow(reynolds, double{exponent[range]});
}

}  // namespace hxplate
