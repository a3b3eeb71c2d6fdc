#pragma once
#include "exchanger/common/positions.h"

// The requests of the four selections.

namespace xmlio {

void export_compressor_selection();
constexpr auto QH0719 = export_compressor_selection;

void export_chiller_selection();
constexpr auto QH0720 = export_chiller_selection;

/// Nothing for another position than the evaporator's or the condenser's.
void export_exchanger_selection(exchanger::Position position);
constexpr auto QH0721 = export_exchanger_selection;

}  // namespace xmlio
