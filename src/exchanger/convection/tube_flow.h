#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"

// Heat transfer and friction of a liquid or gas that flows in tubes. Coefficients in W/(m² K) refer to the inner
// surface, pressure drops are heads in m of the fluid. On failure the result is 0 unless said otherwise.

namespace exchanger {

/// What the fluid in the tubes is and where its heat goes.
enum class TubeFlowMode : Int { cooled_liquid = 1, heated_liquid = 2, cooled_gas = 3, heated_gas = 4 };

/// Whether buoyancy helps the flow in upright tubes or brakes it.
enum class Buoyancy : Int { helps = 1, brakes = 2 };

struct TubeFlow {
  TubeFlowMode mode = TubeFlowMode::cooled_liquid;
  Buoyancy buoyancy = Buoyancy::helps;
  Real section = 0;        // m², of all tubes of one pass
  Real length = 0;         // m, of one pass
  Real second_length = 0;  // m; the length that counts is the geometric mean of both. 0 = `length`
  Real inclination = 0;    // degrees, 0 horizontal to 90 upright
  Real volume_flow = 0;    // m³/s
  Real temperature = 0;    // °C
  Real wall_temperature = 0;
  FluidProperties fluid;
  WallProperties wall;
};

/// What a correlation finds besides its coefficient.
struct TubeFilm {
  Real reynolds = 0;
  Real nusselt = 0;
  Real fin_efficiency = 1;
  Real friction_factor = 0;  // of the enhanced tubes (types 3, 6, 10, 11), which have friction laws of their own
};

namespace tube_status {
constexpr Status viscous = 5;          // Prandtl number above 80
constexpr Status between_regimes = 6;  // Reynolds number between 2320 and 10000
constexpr Status not_measured = 8;     // outside the range of tube type 10 or 11
}  // namespace tube_status

/// Coefficient in plain, rough and enhanced tubes (all types but 3).
/// Status 1: a property missing, 2: an input out of range, 3: no laminar value found, 4: fin data, 7: tube type 6
/// failed, 8: outside the range of tube type 10 or 11. 5 (Prandtl number above 80) and 6 (Reynolds number between 2320
/// and 10000) are warnings of tube types 8 and 9: the coefficient is good as far as it goes.
Real tube_coefficient(const records::TubeRecord& tube, const TubeFlow& flow, TubeFilm& film, Status& status);
constexpr auto QH0899 = tube_coefficient;

namespace finned_tube_status {
constexpr Status too_slow = 4;
}  // namespace finned_tube_status

/// Coefficient in tubes with fins inside (type 3). `velocity` in m/s. Status 1: an input missing, 2: Reynolds number
/// above 20000, 3: fin data; 4: Reynolds number below 3, with a result.
Real inner_finned_tube_coefficient(const records::TubeRecord& tube, Real velocity, const FluidProperties& fluid,
                                   TubeFilm& film, Status& status);
constexpr auto QH0036 = inner_finned_tube_coefficient;

// Nusselt numbers of single tube types, with their friction factor. `section` in m², `volume_flow` in m³/s.

/// Tube type 6. Status 1: an input missing.
Real rough_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow, const FluidProperties& fluid,
                        TubeFilm& film, Status& status);
constexpr auto QH0692 = rough_tube_nusselt;

/// Tube type 10. Status 1: an input missing, 2: outside the range that was measured.
Real first_enhanced_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow,
                                 const FluidProperties& fluid, TubeFilm& film, Status& status);
constexpr auto QH1090 = first_enhanced_tube_nusselt;

/// Tube type 11; as type 10.
Real second_enhanced_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow,
                                  const FluidProperties& fluid, TubeFilm& film, Status& status);
constexpr auto QH1092 = second_enhanced_tube_nusselt;

/// Darcy friction factor in a tube or pipe of `diameter` m. `roughness_class` 0 to 5: steel, copper, copper-nickel,
/// stainless steel, other steel, cast iron. `rib_height` in m counts for tube type 8 only. Status 1: no flow, no
/// diameter or no ribs.
Real tube_friction_factor(Real reynolds, Real diameter, Int roughness_class, Real rib_height, Int tube_type,
                          Status& status);
constexpr auto QH0922 = tube_friction_factor;

/// Pressure drop of all passes with their turns, m. `pass_length` in m, `velocity` in m/s. Status 1: no flow or no
/// ribs.
Real tube_head(const records::TubeRecord& tube, Real friction_factor, Real pass_length, Int passes, Real velocity,
               Real reynolds, Status& status);
constexpr auto QH1006 = tube_head;

}  // namespace exchanger
