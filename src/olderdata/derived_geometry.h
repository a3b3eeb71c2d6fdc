#pragma once
#include "olderdata/geometry_slot.h"

namespace olderdata {

/// Makes `slot.model` from the records that were read. `with_level`: the shell holds liquid up to the record's height;
/// its volume is found, and the tubes above it don't count. False when the measures don't fit each other.
bool derive_slot_geometry(GeometrySlot& slot, bool with_level);

/// Stores the slot's model as that of `position`, where it has a place in `exchanger_results`.
void fill_definition_records(exchanger::Position position, GeometrySlot& slot);
constexpr auto QH0363 = fill_definition_records;

}  // namespace olderdata
