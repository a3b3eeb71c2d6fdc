#pragma once
#include "hxcore/common/hxcore.h"
#include "hxplate/design/property_table.h"
#include "hxplate/duty/duty_side.h"

// The cards FYS1.DAT and FYS2.DAT.

namespace hxplate {

using FysRanges = std::array<SideRanges, 2>;

/// Where the channel model will need properties. `left_tables` is the result of a run that went beyond them, or null.
FysRanges PropertyRanges(const DutySide& hot_stream, const DutySide& cold_stream, const ExternalData* left_tables);

/// The text of a card.
std::string FysCard(const PhysTable& table);

}  // namespace hxplate
