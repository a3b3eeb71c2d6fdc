#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"

// A liquid around the tubes by the method of the VDI Heat Atlas (Gaddis and Gnielinski; shell model 6).

namespace exchanger {

/// What the method says about a bundle and its flow.
struct VdiFinding {
  // 1 to 7, 9: a measure, a count or a property that can't be, in the order of the checks; 10: one baffle space only.
  Int error = 0;
  // The last that applies: 2 weak cross flow, 3 Reynolds number, 4 Prandtl number, 5 wide bypass, 6 and 7 baffle
  // spacing, 8 most tubes in the windows or strong bypass.
  Int warning = 0;
};

/// Coefficient on the outer surface in W/(m² K), 0 after an error. `volume_flow` in m³/s. Warnings of the
/// evaporator's slot tell what lies outside the method's range.
Real vdi_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, Real wall_prandtl,
                     VdiFinding& finding);
constexpr auto QH1635 = vdi_coefficient;

/// Pressure drop from nozzle to nozzle as head in m of the liquid, 0 after an error.
Real vdi_shell_head(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                    const WallProperties& wall, VdiFinding& finding);
constexpr auto QH1633 = vdi_shell_head;

}  // namespace exchanger
