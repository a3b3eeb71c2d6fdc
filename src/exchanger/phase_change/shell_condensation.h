#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/phase_change/pool_boiling.h"

// Refrigerant that condenses around the tubes, and blends that boil there. Coefficients in W/(m² K) refer to the outer
// surface; 0 on failure.

namespace exchanger {

/// Film condensation on the tubes of `apparatus`, `capacity` in kW. `saturated` holds at `saturation_temperature` °C.
/// Status 1: unknown kind of tube, 2: inclination between 60 and 90 degrees or none that can be, 3: a measure, 4: a
/// property, 5: no data for this refrigerant on the enhanced tube, 6: fin data.
Real shell_condensation_coefficient(const Apparatus& apparatus, Int refrigerant, Real saturation_temperature,
                                    const records::CycleValues& saturated, Real capacity, Status& status);
constexpr auto QH0898 = shell_condensation_coefficient;

/// One enhanced tube. `capacity` in kW, `area` in m². Status 1: no capacity or area, 2: no data for this refrigerant.
Real enhanced_condensation_coefficient(Int refrigerant, Real saturation_temperature, Real capacity, Real area,
                                       Status& status);
constexpr auto QH1094 = enhanced_condensation_coefficient;

/// A bundle of enhanced tubes, `length` and `outer_diameter` in m.
Real enhanced_bundle_condensation_coefficient(Int refrigerant, Real saturation_temperature, Real capacity, Int tubes,
                                              Real length, Real outer_diameter);
constexpr auto QH1641 = enhanced_bundle_condensation_coefficient;

/// Pool boiling of a blend from that of its components; a pure refrigerant answers as `pool_boiling_coefficient`.
/// Status 2: nothing boils, 3: a component could not be set up, else that of the component's pool boiling.
Real blend_pool_boiling_coefficient(Int kind, const records::TubeRecord& tube, const PoolBoiling& boiling,
                                    Status& status);
constexpr auto QH1095 = blend_pool_boiling_coefficient;

}  // namespace exchanger
