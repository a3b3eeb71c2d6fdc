#pragma once
#include "base/root_finder.h"
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/phase_change/film_condensation.h"

// Refrigerant that condenses inside tubes. Coefficients in W/(m² K) refer to the inner surface.

namespace exchanger {

/// Coefficient where the vapour flows so fast that its shear thins the film. `vapour_volume` in m³/kg, `mass_flow` of
/// all tubes in kg/s; `difference` in K lies between the refrigerant and the wall. Status 1: another tube than types 1
/// and 2, or an input missing; the result is 0.
Real sheared_condensation_coefficient(const Apparatus& apparatus, const Condensate& film, Real mass_flow,
                                      Real vapour_volume, Real difference, Status& status);
constexpr auto QH0857 = sheared_condensation_coefficient;

struct CondensingFilm {
  Real coefficient = 0;
  Real difference = 0;    // K
  bool balanced = false;  // the film passes the whole heat
};

/// Finds the difference at which the film, `coefficient(difference)`, passes `heat_flux` W/m². Where the correlation
/// ends before the film gets as thin as little heat makes it, its last value holds.
template <class Coefficient>
CondensingFilm balance_condensing_film(Real heat_flux, Coefficient coefficient) {
  constexpr int most_passes = 50;
  constexpr Real start = 1.5f, smallest = 0.01f;  // K
  constexpr Real tolerance = 1;                   // W/(m² K)
  CondensingFilm film{0, start}, thin;
  base::Bisection bracket;
  Real step = 0.95f, first_excess = 0;
  for (int pass = 0; pass < most_passes; ++pass) {
    film.coefficient = coefficient(film.difference);
    const Real excess = film.coefficient - heat_flux / film.difference;
    if (excess > 0) thin = {film.coefficient, film.difference, true};
    if (pass == 0) {
      first_excess = excess;
      if (excess > 0) step = -step;
    }
    film.balanced =
        base::march_then_bisect_in_bracket(bracket, film.difference, step, excess, first_excess, tolerance) == 1;
    if (film.balanced) return film;
    if (!(film.difference > 0)) film.difference = smallest;
  }
  return thin.balanced ? thin : film;
}

}  // namespace exchanger
