/*
 * Rates the fluid in the tubes and the one around them, and gathers coefficient, velocity,
 * Reynolds number and head for both. find_film_coefficients checks its input, clears the status
 * words in the shared records::unit_results, runs rate_tubes and then rate_shell, and reads the
 * words back to form its own status. Calls that overlap would therefore mix up their words. The
 * functions for fins and natural convection work on their arguments alone and can be used
 * separately.
 */
#include "exchanger/convection/film_coefficients.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/media.h"
#include "exchanger/convection/shell_flow.h"
#include "exchanger/convection/tube_flow.h"
#include "records/medium_codes.h"
#include "records/unit_results.h"

namespace exchanger {
namespace {

/// Places of the correlations in `unit_results.exchanger_status`.
enum StatusWord { tube_word = 10, friction_word, tube_head_word, shell_word, shell_head_word, convection_word = 24 };

// Returns a reference into the shared record, so assigning to it changes the record itself.
Int& status_word(StatusWord word) {
  return records::unit_results.exchanger_status[word];
}

TubeFlow flow_in_tubes(const Apparatus& apparatus, const SideFlow& side, bool cooled) {
  TubeFlow flow;
  if (side.gas) {
    flow.mode = cooled ? TubeFlowMode::cooled_gas : TubeFlowMode::heated_gas;
  } else {
    flow.mode = cooled ? TubeFlowMode::cooled_liquid : TubeFlowMode::heated_liquid;
  }
  flow.section = apparatus.geometry.tube_section;
  flow.length = apparatus.geometry.pass_length;
  flow.inclination = apparatus.definition.inclination;
  flow.volume_flow = side.volume_flow;
  flow.temperature = side.temperature;
  // The nudge below keeps the direction of the heat flow: a cooled stream gets a wall 0.1 colder,
  // a heated one a wall 0.1 warmer.
  flow.wall_temperature = side.wall_temperature;
  // Without a difference there is no buoyancy to compute with.
  if (flow.wall_temperature == flow.temperature) flow.wall_temperature += cooled ? -0.1f : 0.1f;
  flow.fluid = side.fluid;
  flow.wall = side.wall;
  return flow;
}

/// Coefficient, velocity, Reynolds number and head in the tubes.
void rate_tubes(const Apparatus& apparatus, const SideFlow& side, int index, FilmCoefficients& films) {
  // Side 0 counts as the cooled one and side 1 as the heated one.
  const TubePassage passage = rate_tube_passage(apparatus, side, index == 0);
  Status film_status = passage.film_status;
  if (apparatus.tube.tube_type == inner_kind::special_fins) {
    if (passage.reynolds < 20) {
      films.regime = FlowRegime::slow_in_finned_tubes;
      films.regime_limit = 20;
    }
  } else if (film_status == tube_status::viscous || film_status == tube_status::between_regimes) {
    if (film_status == tube_status::viscous) films.regime = FlowRegime::viscous_in_tubes;
    if (film_status == tube_status::between_regimes && side.medium == records::medium::water)
      films.regime = FlowRegime::water_between_regimes;
    // Both regimes are remarks and not failures. Left in the word, they would make
    // find_film_coefficients answer status 3.
    film_status = 0;
  }
  status_word(tube_word) = film_status;
  status_word(friction_word) = passage.friction_status;
  status_word(tube_head_word) = passage.head_status;
  films.tube = passage.coefficient;
  films.velocity[index] = passage.velocity;
  films.reynolds[index] = passage.reynolds;
  films.head[index] = passage.head;
}

/// The same around the tubes.
void rate_shell(const Apparatus& apparatus, Real duty, const SideFlow& side, int index, FilmCoefficients& films) {
  const FluidProperties& fluid = side.fluid;
  // Both references point into the shared record, so the correlations called below write their
  // status straight there.
  Int& status = status_word(shell_word);
  Int& head_status = status_word(shell_head_word);
  const Int model = apparatus.definition.kind;
  ShellFilm film;
  if (model == shell_model::plate_fin) {
    films.shell = plate_fin_coefficient(apparatus, side.volume_flow, fluid, film, status);
    films.head[index] = plate_fin_head(apparatus, side.volume_flow, fluid.density, fluid.viscosity, head_status);
  } else {
    if (model == shell_model::natural_convection) {
      Int range_code;
      films.shell = natural_convection_coefficient(side.temperature, duty, apparatus.geometry.transfer_area,
                                                   apparatus.tube.outer_diameter, fluid, range_code, status);
      constexpr Status outside_range = 4;  // the coefficient still counts
      // Must be stored before the next line clears the status: find_film_coefficients looks for
      // the 4 here to report the regime, while a 4 left in shell_word would count as a failure.
      status_word(convection_word) = status;
      if (status == outside_range) status = 0;
    } else {
      films.shell = baffled_shell_coefficient(apparatus, side.volume_flow, fluid, side.wall.viscosity, film, status);
    }
    films.head[index] = baffled_shell_head(apparatus, side.volume_flow, fluid.density, fluid.viscosity, head_status);
  }
  films.velocity[index] = film.velocity;
  films.reynolds[index] = film.reynolds;

  const Real slowest = model == shell_model::plate_fin ? 4 : 150;
  // Natural convection never fills `film`, so its Reynolds number can't be judged. For the other
  // models this runs after rate_tubes and replaces a regime noted there.
  if (model != shell_model::natural_convection && film.reynolds < slowest) {
    films.regime = FlowRegime::slow_around_tubes;
    films.regime_limit = slowest;
  }
}

}  // namespace

// Relies on second_measured being the highest valid code; a type added above it is rejected until
// this bound moves.
bool is_known_tube_type(Int type) {
  return type >= 0 && type <= inner_kind::second_measured && type != inner_kind::plain_boiling;
}

// Hands its statuses back in the passage and leaves the shared words alone; rate_tubes copies them
// there.
TubePassage rate_tube_passage(const Apparatus& apparatus, const SideFlow& side, bool cooled) {
  const auto& tube = apparatus.tube;
  TubePassage passage;
  // The section must be above 0. find_film_coefficients checks this first, and any other caller
  // has to do the same.
  passage.velocity = side.volume_flow / apparatus.geometry.tube_section;
  TubeFilm film;
  if (tube.tube_type == inner_kind::special_fins) {
    passage.coefficient = inner_finned_tube_coefficient(tube, passage.velocity, side.fluid, film, passage.film_status);
  } else {
    passage.coefficient = tube_coefficient(tube, flow_in_tubes(apparatus, side, cooled), film, passage.film_status);
    // A factor of 0 means the heat transfer correlation supplied none, so it is found separately;
    // tube_head needs it.
    if (film.friction_factor == 0)
      film.friction_factor = tube_friction_factor(film.reynolds, tube.inner_diameter, tube.roughness_class,
                                                  tube.rib_height, tube.tube_type, passage.friction_status);
  }
  passage.reynolds = film.reynolds;
  passage.head = tube_head(tube, film.friction_factor, apparatus.geometry.pass_length, apparatus.definition.passes,
                           passage.velocity, film.reynolds, passage.head_status);
  return passage;
}

void find_film_coefficients(const Apparatus& apparatus, Int tube_side, Real duty, const SideFlow (&side)[2],
                            FilmCoefficients& films, Status& status) {
  // Cleared before the checks, so a rejected call leaves no old results in `films`. The shared
  // status words, however, keep their former values on status 1 or 2.
  films = {};
  status = tube_side == 1 || tube_side == 2 ? 0 : 2;
  if (status == 0 && (!(apparatus.geometry.tube_section > 0) || !is_known_tube_type(apparatus.tube.tube_type)))
    status = 1;
  if (status != 0) return;
  const auto words = &records::unit_results.exchanger_status[tube_word];
  // Covers words 10 to 24. The search below stops at 23, which leaves out convection_word: a
  // coefficient outside its range is still valid and must not lead to status 3.
  std::fill(words, words + 15, 0);

  // With tube_side 1 the tubes take side[0] and the shell side[1]; with 2 it is the other way
  // round.
  const int in_tubes = tube_side - 1, around = 1 - in_tubes;
  rate_tubes(apparatus, side[in_tubes], in_tubes, films);
  rate_shell(apparatus, duty, side[around], around, films);
  if (std::any_of(words, words + 14, [](Int word) { return word != 0; })) status = 3;
  // Has the lowest rank: a regime already noted for the tubes stays.
  if (films.regime == FlowRegime::usual && status_word(convection_word) == 4)
    films.regime = FlowRegime::convection_outside_range;
}

Fin inner_fin(const records::TubeRecord& tube) {
  return {Fin::Shape::straight, tube.inner_fin_conductivity, tube.inner_fin_thickness, tube.inner_fin_height, 0, 0};
}

// The height is 0 because fin_efficiency derives it from the two diameters for annular fins.
Fin outer_fin(const records::TubeRecord& tube) {
  return {Fin::Shape::annular, tube.fin_conductivity, tube.fin_thickness, 0, tube.outer_diameter, tube.root_diameter};
}

Real fin_efficiency(Real coefficient, const Fin& fin, Status& status) {
  status = 0;
  if (fin.shape == Fin::Shape::none) return 1;
  // Stays 1 through the checks that follow, so each early return of 0 reports a failure.
  status = 1;
  if (!(coefficient > 0) || !(fin.conductivity > 0) || !(fin.thickness > 0)) return 0;
  double height = fin.height;
  if (fin.shape == Fin::Shape::annular) {
    if (!(fin.root_diameter > 0)) return 0;
    const double ratio = double(fin.tip_diameter) / fin.root_diameter;
    // The radial height is stretched because an annular fin widens outwards. A tip of 40 mm on a
    // root of 20 mm has a height of 10 mm and counts as about 12.4 mm.
    height = (ratio - 1) * fin.root_diameter / 2 * (1 + 0.35 * std::log(ratio));
  }
  if (!(height > 0)) return 0;
  status = 0;
  // A z of 1 gives an efficiency of about 0.76, and it nears 1 as z shrinks. The height check
  // above keeps z from being 0, which would divide by zero.
  const double z = height * std::sqrt(2.0 * coefficient / (double(fin.conductivity) * fin.thickness));
  return Real(std::tanh(z) / z);
}

// Coefficient and wall temperature depend on each other, so they are found by iteration. It starts
// with a wall 1 degree colder than the fluid, and `duty` must be positive, as heat flows from
// fluid to wall.
Real natural_convection_coefficient(Real temperature, Real duty, Real area, Real outer_diameter,
                                    const FluidProperties& fluid, Int& range_code, Status& status) {
  range_code = 0;
  status = 1;
  if (!(outer_diameter > 0) || !(duty > 0) || !(area > 0)) return 0;
  status = 2;
  if (!(fluid.conductivity > 0 && fluid.viscosity > 0 && fluid.density > 0 && fluid.heat_capacity > 0)) return 0;
  status = 0;
  const double d = outer_diameter, density = fluid.density, viscosity = fluid.viscosity;
  const double prandtl = viscosity * 1000 * fluid.heat_capacity / fluid.conductivity;
  const double shape = 0.387 / std::pow(1 + std::pow(0.559 / prandtl, 0.5625), 0.296296);
  double wall = temperature - 1.0, coefficient = 0, grashof = 0;
  for (int pass = 0; pass < 100; ++pass) {
    FluidProperties at_wall;
    if (auxfluids::shift_liquid_properties(Real(wall - temperature), fluid, at_wall) != 0) break;
    // The density difference between wall and bulk drives the flow, so no expansion coefficient is
    // needed.
    grashof = density * std::abs(at_wall.density - density) * 9.82 * d * d * d / (viscosity * viscosity);
    const double root = 0.6 + shape * std::pow(grashof * prandtl, 1.0 / 6);
    coefficient = root * root * fluid.conductivity / d;
    const double last = wall;
    // The duty is in kW, hence the 1000: 2 kW over 10 m² at 100 W/(m² K) puts the wall 2 degrees
    // below the fluid. The loop ends once the wall moves by no more than 0.001, or after 100
    // passes.
    wall = temperature - duty * 1000.0 / (coefficient * area);
    if (std::abs(wall - last) <= 0.001) break;
  }
  // Prandtl is tested first, so code 1 hides a Grashof number that is also out of range. The
  // coefficient is returned in both cases, with status 4.
  if (prandtl < 0.7 || prandtl > 7000) {
    range_code = 1;
  } else if (grashof < 0.003 || grashof > 7e12) {
    range_code = 2;
  }
  if (range_code != 0) status = 4;
  return Real(coefficient);
}

}  // namespace exchanger
