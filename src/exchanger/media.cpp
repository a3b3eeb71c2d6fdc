/*
 * Settles which refrigerant cools the oil and how far the saturation temperature moves with
 * pressure, from the unit's records and the saturation functions.
 */
#include "exchanger/media.h"

#include <cmath>

#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"
#include "refrig/saturation.h"

namespace exchanger::media {

Int refrigerant_in_oil(const records::ExchangerEntry& entry, int index, Position position) {
  const auto& name = index == 0 ? entry.medium_name_1 : entry.medium_name_2;
  const Int named = records::medium_code(name, records::MediumClass::refrigerants);
  // Only codes from 1 to 99 count; anything else falls through to the low stage's code in a
  // cascade, then to the selected refrigerant.
  if (named >= 1 && named <= 99) return named;
  const bool low_stage = position == Position::low_oil_cooler || position == Position::low_superheater;
  const auto& unit = records::unit_definition.head;
  if (low_stage && unit.cascade_switch && unit.low_stage_refrigerant_code > 0) return unit.low_stage_refrigerant_code;
  return records::refrigerant_selection.code;
}

double saturation_slope(Int medium, Real saturation, bool vapour) {
  // Codes above 100 lose 100: 117 becomes 17, while 100 itself stays.
  const Int code = medium > 100 ? medium - 100 : medium;
  Status here, there, member;
  const double difference =
      double(refrig::saturation_pressure(code, saturation + (vapour ? 0.5f : -0.5f), there, member)) -
      refrig::saturation_pressure(code, saturation, here, member);
  // A failed pressure or no difference gives 0; a difference of 10 gives 0.05.
  return here == 0 && there == 0 && difference != 0 ? 0.5 / std::abs(difference) : 0;
}

}  // namespace exchanger::media
