#pragma once
#include <functional>
#include <string_view>

#include "reffluid/saturation/saturation_state.h"

// How the flashes find the two phases of a mixture: between its bubble and its dew point, with the temperature given
// and the pressure sought, or the other way round.

namespace reffluid {

/// Bubble and dew point of the overall composition. With `given` false the search computes them.
struct SaturationBounds {
  bool given = false;
  double bubble = 0, dew = 0;  // pressures, or temperatures
  double bubble_liquid_density = 0, dew_vapour_density = 0;
  Composition bubble_vapour{}, dew_liquid{};
};

enum class Sought { pressure, temperature };

struct TwoPhaseSearch {
  Sought sought;
  std::string_view routine;      // that messages name
  Int first_error;               // the numbers of its errors lie 3 to 6 above
  double finest, widest, glide;  // tolerance of the residual: glide / relative distance of the two points, in between
  double at_rest;                // tolerance once the steps no longer change anything
  /// What the phases in a state leave open of the property that the flash was given.
  std::function<double(const FlashState&)> residual;
};

/// Completes `state`, whose given temperature or pressure stands there, by the other one, the phases and the quality.
/// `bounds` is changed. Errors 3 and 4: no bubble or dew point, the quality is 999; 5: the equilibrium was lost twice,
/// answers the estimates that the search began with; 6: not converged.
void search_two_phases(const TwoPhaseSearch& search, const Composition& z, SaturationBounds& bounds, FlashState& state,
                       ErrorReport& report);

}  // namespace reffluid
