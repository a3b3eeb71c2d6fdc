/*
 * Computes the coefficient of condensation inside a tube from two dimensionless groups, accepts it
 * only within a range of film Reynolds numbers and, for finned tubes, scales it with the
 * efficiency of the inner fins.
 */
#include "exchanger/phase_change/film_condensation.h"

#include <cmath>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"

namespace exchanger {

Real film_condensation_coefficient(const records::TubeRecord& tube, Real length, const Condensate& film,
                                   Real difference, FilmGroups& groups, Status& status) {
  constexpr double gravity = 9.81;  // m/s²
  groups = {};
  status = 1;
  if (tube.tube_type != inner_kind::finned && tube.tube_type != inner_kind::plain) return 0;
  if (!all_positive(difference, film.conductivity, film.viscosity, film.volume, film.latent_heat, tube.inner_diameter,
                    length))
    return 0;

  const double d = tube.inner_diameter, conductivity = film.conductivity;
  const double kinematic_viscosity = double(film.viscosity) * film.volume;
  const double falling = film.latent_heat * 1000.0 * gravity / film.volume * std::pow(d, 3) /
                         (kinematic_viscosity * conductivity * difference);
  const double galileo = std::pow(d, 3) * gravity / (kinematic_viscosity * kinematic_viscosity);
  const double reynolds = std::pow(falling, 0.75) / std::sqrt(galileo) * d / length;
  // Stored before the range test, so that a caller who gets status 2 can still see which Reynolds
  // number was refused.
  groups.reynolds = Real(reynolds);
  status = 2;
  if (!(reynolds >= 2 && reynolds <= 700)) return 0;
  groups.second = Real(1.45 * std::pow(reynolds, 0.1));
  const double coefficient = 0.4 * std::pow(reynolds, 0.09) * std::pow(falling, 0.25) * conductivity / d;
  status = 0;
  if (tube.tube_type == inner_kind::plain) return Real(coefficient);
  // The efficiency depends on the coefficient at the bare wall, so it has to follow it. A status
  // that fin_efficiency sets goes on to the caller, with a result of 0.
  const Real efficiency = fin_efficiency(Real(coefficient), inner_fin(tube), status);
  return status == 0 ? Real(inner_surface_efficiency(tube, efficiency) * coefficient) : 0;
}

}  // namespace exchanger
