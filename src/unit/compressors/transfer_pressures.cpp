#include "unit/compressors/transfer_pressures.h"

#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"

namespace unit {

TransferPressures::TransferPressures(records::StageRecord& stage)
    : stage_(stage),
      evaporating_(stage.evaporating_temperature),
      condensing_(stage.condensing_temperature),
      condensing_bubble_(stage.condensing_bubble) {
  const auto& switches = records::unit_results.switches;
  const Int medium = records::refrigerant_selection.code;
  if (!switches.cycle_transfer || switches.pressure_mode || !records::medium::uses_slot(medium)) return;
  const auto low = refrig::pressure_at(refrig::Side::dew, medium, evaporating_);
  const auto high = refrig::pressure_at(refrig::Side::bubble, medium, condensing_);
  found_ = low && high;
  if (!found_) {
    records::stage_messages.raise(records::message::stage::refrigerant_failed, low ? condensing_ : evaporating_);
    return;
  }
  replaced_ = true;
  stage.evaporating_temperature = *low;
  stage.condensing_temperature = *high;
}

TransferPressures::~TransferPressures() {
  if (!replaced_) return;
  stage_.evaporating_temperature = evaporating_;
  stage_.condensing_temperature = condensing_;
  stage_.condensing_bubble = condensing_bubble_;
}

}  // namespace unit
