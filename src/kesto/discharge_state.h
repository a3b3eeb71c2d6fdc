#pragma once
#include "kesto/compressor_record.h"

// How hot gas and oil become: the energy balance of a compressor whose flows and power are known.

namespace kesto {

/// The state at the discharge pressure if neither oil nor liquid cooled the gas. It is no colder than the dew point and
/// no hotter than 600 °F, where the equations end.
State CalcDiscState_NoOil(const CompressorRatingRecord& compressor);
constexpr auto uncooled_discharge = CalcDiscState_NoOil;

/// Completes `discharge` at its pressure. `discharge_state_not_found`, as when the gas would condense: two boxes, and
/// the state is the uncooled one.
Status CalcDischargeState(CompressorRatingRecord& compressor);

/// The same for `internal_discharge`, at the volume of a thread that is about to open.
Status CalcInternalDiscState(CompressorRatingRecord& compressor);

}  // namespace kesto
