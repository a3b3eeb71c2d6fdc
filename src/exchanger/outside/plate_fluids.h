#pragma once
#include <optional>
#include <string>

#include "exchanger/outside/plate_duty.h"
#include "records/cycle_state.h"

// How the plate library gets to know a medium: by the number of its own record, or from a property file.

namespace exchanger {

struct PlateFluid {
  Int record = 0;                     // 0: `property_file`
  std::optional<Real> concentration;  // %
  std::string property_file;          // its whole text
};

/// The temperatures in °C between which the properties are needed.
struct TemperatureSpan {
  Real lowest, highest;
};

/// The fluid of a side that keeps its phase; nothing when it has no properties.
std::optional<PlateFluid> describe_liquid(const PlateSide& side, TemperatureSpan span);

/// The same of a refrigerant that boils or condenses. Its fluid must be in the current medium slot.
std::optional<PlateFluid> describe_refrigerant(Int refrigerant, TemperatureSpan span);

/// The states of the plant's refrigerant at a saturation temperature, as liquid at `liquid` and as vapour with
/// `superheat`. The liquid is held between saturation and 5 K below the critical point. Status 0 when they are found.
Status find_refrigerant_states(Real saturation, Real liquid, Real superheat, records::CycleValues& states);

}  // namespace exchanger
