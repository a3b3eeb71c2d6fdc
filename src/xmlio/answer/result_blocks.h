#pragma once
#include "base/types.h"
#include "elements/element_lines.h"

namespace xmlio {

/// Writes the result part of an answer for `records::program_paths.run_kind`: the computed unit with its components, or
/// the list of a selection. It stands one level deeper than the current one for a unit, on it for a selection.
/// A stage of several compressors ends with the last one as its current compressor. Status 1: no such run kind.
Status QH0890(elements::ElementTarget target);
constexpr auto write_result_blocks = QH0890;

/// Writes the unit's package, when it has one, and the totals of the plant.
void QH0923(elements::ElementTarget target);
constexpr auto write_unit_block = QH0923;

enum class WaterEvaporator : Int { ice_machine = 1, evaporative_condenser = 2 };

/// Writes the section of an ice machine or an evaporative condenser.
void QH0913(elements::ElementTarget target, WaterEvaporator kind);
constexpr auto write_ice_machine_block = QH0913;

}  // namespace xmlio
