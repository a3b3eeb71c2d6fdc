#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "records/cycle_state.h"

// Refrigerant that boils around horizontal tubes. Coefficients in W/(m² K) refer to the outer surface.

namespace exchanger {

/// What boils, and how much heat makes it boil.
struct PoolBoiling {
  const records::CycleValues& saturated;  // the `evaporating_…` values hold at the saturation temperature
  Int refrigerant;                        // medium code; its fluid is in the current medium slot
  Real saturation_temperature;            // °C
  Real capacity;                          // kW
  Real area;                              // m²
  Int tubes;
};

/// Pool boiling on a tube of kind `kind` with the measures of `tube`. Status 1: no surface tension or no data for this
/// refrigerant, 2: an input or the kind of tube.
Real pool_boiling_coefficient(Int kind, const records::TubeRecord& tube, const PoolBoiling& boiling, Status& status);
constexpr auto QH0017 = pool_boiling_coefficient;

/// Pool boiling on the special tube, for the refrigerants that it was measured with. Pressures in Pa, `capacity` in kW.
/// Status 1: an input, 2: another refrigerant.
Real special_tube_boiling_coefficient(Int refrigerant, Real pressure, Real critical_pressure, Real capacity, Real area,
                                      Status& status);
constexpr auto QH1093 = special_tube_boiling_coefficient;

}  // namespace exchanger
