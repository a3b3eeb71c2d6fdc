/*
 * Computes the film inside plain or finned tubes from the shear of fast vapour, then lowers it by
 * the fin efficiency where there are fins.
 */
#include "exchanger/phase_change/tube_condensation.h"

#include <cmath>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"

namespace exchanger {

Real sheared_condensation_coefficient(const Apparatus& apparatus, const Condensate& film, Real mass_flow,
                                      Real vapour_volume, Real difference, Status& status) {
  const auto& tube = apparatus.tube;
  status = 1;
  if (tube.tube_type != inner_kind::finned && tube.tube_type != inner_kind::plain) return 0;
  if (!all_positive(film.latent_heat, film.volume, film.conductivity, film.viscosity, mass_flow, vapour_volume,
                    difference, apparatus.geometry.tube_section))
    return 0;
  status = 0;
  // The whole mass flow is taken as vapour.
  const double velocity = double(mass_flow) * vapour_volume / apparatus.geometry.tube_section;
  const double shear = std::pow(velocity * film.conductivity, 2) * film.latent_heat /
                       (double(film.viscosity) * film.volume * vapour_volume * difference);
  // The cube root makes the coefficient fall slowly with the difference: eight times the
  // difference halves it.
  const double coefficient = 1.27 * std::cbrt(shear);
  if (tube.tube_type == inner_kind::plain) return Real(coefficient);
  // Overwrites `status`, so a failure of the fin data reaches the caller with its own number and
  // the result 0.
  const Real efficiency = fin_efficiency(Real(coefficient), inner_fin(tube), status);
  return status == 0 ? Real(inner_surface_efficiency(tube, efficiency) * coefficient) : 0;
}

}  // namespace exchanger
