#include "exchanger/media.h"

#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"

namespace exchanger::media {

Int refrigerant_in_oil(const records::ExchangerEntry& entry, int index, Position position) {
  const auto& name = index == 0 ? entry.medium_name_1 : entry.medium_name_2;
  const Int named = records::medium_code(name, records::MediumClass::refrigerants);
  if (named >= 1 && named <= 99) return named;
  const bool low_stage = position == Position::low_oil_cooler || position == Position::low_superheater;
  const auto& unit = records::unit_definition.head;
  if (low_stage && unit.cascade_switch && unit.low_stage_refrigerant_code > 0) return unit.low_stage_refrigerant_code;
  return records::refrigerant_selection.code;
}

}  // namespace exchanger::media
