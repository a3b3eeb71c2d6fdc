#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace unit {

/// Selects the economizer of a screw stage: a vessel or an exchanger, by the stage's economizer mode. In a
/// resumable run one candidate a call: `unit_run_flags.economizer_done` tells when it is over. The economizer stands in
/// the stage's entry and duty record then; a blank model and warnings say that none does.
void select_economizer(records::Stage stage, Int compressor_number);
constexpr auto QH1245 = select_economizer;

}  // namespace unit
