#pragma once
#include "base/types.h"
#include "elements/element_lines.h"

namespace xmlio {

/// Writes the result part of an answer for `records::program_paths.run_kind`: the computed unit with its components, or
/// the list of a selection. It stands one level deeper than the current one for a unit, on it for a selection.
/// A stage of several compressors ends with the last one as its current compressor. Status 1: no such run kind.
Status write_result_blocks(elements::ElementTarget target);
constexpr auto QH0890 = write_result_blocks;

/// Writes the unit's package, when it has one, and the totals of the plant.
void write_unit_block(elements::ElementTarget target);
constexpr auto QH0923 = write_unit_block;

enum class WaterEvaporator : Int { ice_machine = 1, evaporative_condenser = 2 };

/// Writes the section of an ice machine or an evaporative condenser.
void write_ice_machine_block(elements::ElementTarget target, WaterEvaporator kind);
constexpr auto QH0913 = write_ice_machine_block;

}  // namespace xmlio
