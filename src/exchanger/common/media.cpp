/*
 * Answers questions about the media on an exchanger's sides: whether a brine is frozen, which
 * refrigerant is dissolved in the oil, and how steeply the saturation temperature rises with
 * pressure. The answers come from the property routines and from the global unit and refrigerant
 * records. The functions keep no state of their own, but one medium slot can be copied over
 * another.
 */
#include "exchanger/common/media.h"

#include "auxfluids/brines.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/medium_slots.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"
#include "refrig/properties/saturation.h"

void exchanger::take_as_second_fluid(Int slot) {
  // Slots count from 1, the array from 0.
  records::medium_slots.slot[medium_slot_of::second_fluid - 1] = records::medium_slots.slot[slot - 1];
}

namespace exchanger::media {

using records::Stage;

bool is_ice(Int medium, Real celsius, Real reference, Real companion) {
  if (!can_freeze(medium)) return false;
  const Real strength = reference == 0 ? companion : 0;  // a freezing temperature wins over it
  auxfluids::MediumProperties state{
      .medium = medium, .temperature = celsius, .reference = reference, .companion = strength};
  // Any nonzero status of the property search counts as ice.
  return auxfluids::find_medium_properties(state) != 0;
}

Int refrigerant_in_oil(const records::ExchangerEntry& entry, int index, Position position) {
  const auto& name = index == 0 ? entry.medium_name_1 : entry.medium_name_2;
  const Int named = records::medium_code(name, records::MediumClass::refrigerants);
  // A name that gives no code from 1 to 99 leaves the choice to the stage.
  if (named >= 1 && named <= 99) return named;
  const auto& unit = records::unit_definition.head;
  if (stage_of(position) == Stage::low && unit.cascade_switch && unit.low_stage_refrigerant_code > 0)
    return unit.low_stage_refrigerant_code;
  return records::refrigerant_selection.code;
}

double saturation_slope(Int medium, Real coldest, Real warmest) {
  const Int refrigerant = records::medium::own_code(medium);
  Status above, below, member;
  // Widened to double before subtracting, because the two pressures lie close together.
  const double difference = double(refrig::saturation_pressure(refrigerant, warmest, above, member)) -
                            refrig::saturation_pressure(refrigerant, coldest, below, member);
  // A secant: 0.5 K over 10000 Pa gives 0.00005 K per Pa. Equal temperatures give 0 instead of a
  // division by zero.
  return above == 0 && below == 0 && difference > 0 ? (double(warmest) - coldest) / difference : 0;
}

double saturation_slope(Int medium, Real saturation, bool vapour) {
  // At 10 °C the vapour side spans 10 to 10.5 °C, the liquid side 9.5 to 10 °C.
  return vapour ? saturation_slope(medium, saturation, saturation + 0.5f)
                : saturation_slope(medium, saturation - 0.5f, saturation);
}

}  // namespace exchanger::media
