/*
 * Construction swaps the pressures in and destruction writes the temperatures back, with
 * `replaced_` telling the destructor whether there is anything to undo. Whatever was written to
 * either temperature field in between is lost.
 */
#include "unit/compressors/transfer_pressures.h"

#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"

namespace unit {

TransferPressures::TransferPressures(records::StageRecord& stage)
    : stage_(stage), evaporating_(stage.evaporating_temperature), condensing_(stage.condensing_temperature) {
  const auto& switches = records::unit_results.switches;
  const Int medium = records::refrigerant_selection.code;
  // In pressure mode the record already holds pressures, so nothing is swapped and `found_` stays
  // true.
  if (!switches.cycle_transfer || switches.pressure_mode || !records::medium::uses_slot(medium)) return;
  const auto low = refrig::pressure_at(refrig::Side::dew, medium, evaporating_);
  const auto high = refrig::pressure_at(refrig::Side::bubble, medium, condensing_);
  found_ = low && high;
  if (!found_) {
    records::stage_messages.raise(records::message::stage::refrigerant_failed, low ? condensing_ : evaporating_);
    return;
  }
  // Set only once both pressures exist: after a failed lookup the record is untouched and the
  // destructor leaves it so.
  replaced_ = true;
  // The other side of the glide, at the same pressure; if that lookup fails, the glide counts as
  // zero.
  evaporating_bubble_ = refrig::temperature_at(refrig::Side::bubble, medium, *low).value_or(evaporating_);
  condensing_dew_ = refrig::temperature_at(refrig::Side::dew, medium, *high).value_or(condensing_);
  stage.evaporating_temperature = *low;
  stage.condensing_temperature = *high;
}

TransferPressures::~TransferPressures() {
  if (!replaced_) return;
  stage_.evaporating_temperature = stage_.evaporating_dew = evaporating_;
  stage_.condensing_temperature = stage_.condensing_bubble = condensing_;
  stage_.evaporating_bubble = evaporating_bubble_;
  stage_.condensing_dew = condensing_dew_;
}

}  // namespace unit
