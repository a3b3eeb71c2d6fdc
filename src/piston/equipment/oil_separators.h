#pragma once
#include "base/types.h"
#include "records/stage.h"

// Oil separators of reciprocating compressors. Which one fits depends on the operating point: the thinner the discharge
// gas, the larger the separator. Results go to `oil_equipment_results` and the stage's messages.

namespace piston {

enum class SeparatorMode : Int {
  name_unit = 0,  // heat pumps only: recognises the packaged chiller
  select = 1,
  check = 2,  // whether the stored separator still fits
  draw = 3,   // adds the range of each separator to the stage's limit diagram
};

/// Families GZA and GZE. A unit of plate evaporator and condenser gets
/// its package name in every mode.
void QH0681(SeparatorMode mode, records::Stage stage);
constexpr auto select_heat_pump_separator = QH0681;

/// All other families.
void QH1139(SeparatorMode mode, records::Stage stage);
constexpr auto select_piston_separator = QH1139;

}  // namespace piston
