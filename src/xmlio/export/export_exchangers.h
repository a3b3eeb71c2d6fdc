#pragma once

// The sections of a unit's exchangers. Each routine passes over what the unit lacks or another one writes.

namespace xmlio {

void QH0088();
constexpr auto export_evaporator_and_condenser = QH0088;

/// Those with refrigerant on both sides, and the interstage cooler.
void QH0718();
constexpr auto export_cascade_exchangers = QH0718;

/// Subcooler, desuperheater and the suction superheaters.
void QH1007();
constexpr auto export_auxiliary_exchangers = QH1007;

void QH1072();
constexpr auto export_ice_machine = QH1072;

void QH0180();
constexpr auto export_evaporative_condenser = QH0180;

}  // namespace xmlio
