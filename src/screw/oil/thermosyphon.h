#pragma once
#include "base/types.h"

namespace screw {

/// Liquid refrigerant in litres that the oil coolers of all screw stages evaporate in 300 s at full load, into
/// `exchanger_results.thermosyphon_volume`. Status 1 and volume 0: a stage runs at part load, or no properties.
void find_thermosyphon_volume(Status& status);
constexpr auto QH0452 = find_thermosyphon_volume;

}  // namespace screw
