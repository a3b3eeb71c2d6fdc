#pragma once
#include "exchanger/common/positions.h"

// The requests of the four selections.

namespace xmlio {

void QH0719();
constexpr auto export_compressor_selection = QH0719;

void QH0720();
constexpr auto export_chiller_selection = QH0720;

/// Nothing for another position than the evaporator's or the condenser's.
void QH0721(exchanger::Position position);
constexpr auto export_exchanger_selection = QH0721;

}  // namespace xmlio
