#pragma once

// The sections of a unit's exchangers. Each routine passes over what the unit lacks or another one writes.

namespace xmlio {

void export_evaporator_and_condenser();
constexpr auto QH0088 = export_evaporator_and_condenser;

/// Those with refrigerant on both sides, and the interstage cooler.
void export_cascade_exchangers();
constexpr auto QH0718 = export_cascade_exchangers;

/// Subcooler, desuperheater and the suction superheaters.
void export_auxiliary_exchangers();
constexpr auto QH1007 = export_auxiliary_exchangers;

void export_ice_machine();
constexpr auto QH1072 = export_ice_machine;

void export_evaporative_condenser();
constexpr auto QH0180 = export_evaporative_condenser;

}  // namespace xmlio
