#pragma once
#include "base/types.h"

namespace screw {

/// Liquid refrigerant in litres that the oil coolers of all screw stages evaporate in 300 s at full load, into
/// `exchanger_results.thermosyphon_volume`. Status 1 and volume 0: a stage runs at part load, or no properties.
void QH0452(Status& status);
constexpr auto find_thermosyphon_volume = QH0452;

}  // namespace screw
