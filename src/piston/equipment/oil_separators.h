#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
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

/// The families of `select_heat_pump_separator`.
inline bool is_heat_pump(const records::CompressorDefinition& compressor) {
  return compressor.family_code == "GZA" || compressor.family_code == "GZE";
}

/// In every mode a unit of plate evaporator and condenser gets its package name, and a model or refrigerant without
/// separators a note.
void select_heat_pump_separator(SeparatorMode mode, records::Stage stage);
constexpr auto QH0681 = select_heat_pump_separator;

/// All other families.
void select_piston_separator(SeparatorMode mode, records::Stage stage);
constexpr auto QH1139 = select_piston_separator;

}  // namespace piston
