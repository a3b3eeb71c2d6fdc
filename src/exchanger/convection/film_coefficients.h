#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"

// Both sides of an exchanger whose fluids keep their phase.

namespace exchanger {

/// One fluid of the exchanger.
struct SideFlow {
  Int medium = 0;  // medium code
  bool gas = false;
  Real temperature = 0;  // °C, at which the properties hold
  Real wall_temperature = 0;
  Real volume_flow = 0;  // m³/s
  FluidProperties fluid;
  WallProperties wall;
};

/// Why the coefficients are less reliable than usual.
enum class FlowRegime : Int {
  usual = 0,
  slow_in_finned_tubes = 1,
  slow_around_tubes = 2,
  viscous_in_tubes = 3,
  water_between_regimes = 4,
  convection_outside_range = 7,
};

/// Coefficients in W/(m² K), velocities in m/s, heads in m of the fluid; arrays by side, 1 first.
struct FilmCoefficients {
  Real shell = 0, tube = 0;
  Real velocity[2] = {};
  Real head[2] = {};
  Real reynolds[2] = {};
  FlowRegime regime = FlowRegime::usual;
  Real regime_limit = 0;  // Reynolds number below which the two slow regimes begin
};

/// Applies the correlations that tube type and shell model ask for. `tube_side` 1 or 2 is the side in the tubes, `duty`
/// the heat in kW. Their statuses stand in words 11 to 25 of `unit_results.exchanger_status`.
/// Status 1: no tube section or an unknown tube type, 2: `tube_side` is neither, 3: a correlation failed.
void find_film_coefficients(const Apparatus& apparatus, Int tube_side, Real duty, const SideFlow (&side)[2],
                            FilmCoefficients& films, Status& status);
constexpr auto QH1108 = find_film_coefficients;

/// A liquid or gas in all tubes of an exchanger, from end to end.
struct TubePassage {
  Real coefficient = 0;  // W/(m² K), on the inner surface
  Real velocity = 0;     // m/s
  Real reynolds = 0;
  Real head = 0;  // m of the fluid
  // Of `tube_coefficient` or `inner_finned_tube_coefficient`, `tube_friction_factor` and `tube_head`
  Status film_status = 0, friction_status = 0, head_status = 0;
};

/// Whether `rate_tube_passage` has correlations for this tube type.
bool is_known_tube_type(Int type);

/// Applies the correlations of the tube type. `cooled`: the fluid gives off heat.
TubePassage rate_tube_passage(const Apparatus& apparatus, const SideFlow& side, bool cooled);

/// Fins of a tube; lengths in m, conductivity in W/(m K).
struct Fin {
  enum class Shape : Int { none = 0, straight = 1, annular = 2 };
  Shape shape = Shape::none;
  Real conductivity = 0;
  Real thickness = 0;
  Real height = 0;                           // straight fins
  Real tip_diameter = 0, root_diameter = 0;  // annular fins
};
Fin inner_fin(const records::TubeRecord& tube);
Fin outer_fin(const records::TubeRecord& tube);

/// How much of its inner surface a finned tube puts to use when its fins have this efficiency.
template <class Number>
Number inner_surface_efficiency(const records::TubeRecord& tube, Number fin_efficiency) {
  return 1 - (1 - fin_efficiency) * tube.inner_fin_share;
}

/// How much of its surface a fin puts to use at this film coefficient, 0 to 1; 1 without fins. Status 1: fin data
/// missing, the result is 0.
Real fin_efficiency(Real coefficient, const Fin& fin, Status& status);
constexpr auto QH0860 = fin_efficiency;

/// Coefficient outside horizontal tubes in a liquid at rest that takes up `duty` kW from `area` m² of tubes of
/// `outer_diameter` m. Status 1: duty or measures missing, 2: a property missing; 4: the
/// coefficient is good, but `range_code` tells what lies outside the correlation: 1 Prandtl, 2 Grashof number.
Real natural_convection_coefficient(Real temperature, Real duty, Real area, Real outer_diameter,
                                    const FluidProperties& fluid, Int& range_code, Status& status);
constexpr auto QH1557 = natural_convection_coefficient;

}  // namespace exchanger
