/*
 * Finds how much refrigerant the compressor's oil holds, then the properties of that solution, and
 * compares its viscosity with what the compressor needs. `OilState` carries question and answer; a
 * working `OilSolution` passes first through the equilibrium and then through the properties,
 * which need the oil share found before. Where the mixture cannot be computed, pure oil may take
 * its place, with a note. Messages go to the current slot, so the caller has to select it first.
 */
#include "screw/oil/oil_viscosity.h"

#include "auxfluids/oil_solutions.h"
#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "screw/common/polynomial.h"

namespace screw {
namespace {

namespace medium = records::medium;
namespace type = models::type;
namespace message = records::message;
using records::stage_messages;

constexpr Int first_own_oil = 350;  // the oils below are computed without refrigerant

/// m²/s that the bearings need whatever the speed.
Real usual_minimum(Int medium) {
  // Relies on the order of the medium codes: a new code falls under 7 or 20 cSt by its position
  // alone.
  const bool halocarbon = medium <= medium::r744d || (medium >= medium::r404n && medium <= medium::r410b);
  return halocarbon ? 7e-6f : 20e-6f;
}

/// How much refrigerant the oil holds, or at which saturation temperature it holds what is given.
void find_equilibrium(OilCheck check, auxfluids::OilSolution& solution) {
  // Here pure oil is the intended answer and not a fallback, so no note is raised.
  if (records::unit_results.switches.cycle_transfer || solution.oil < first_own_oil) {
    solution.oil_share = 100;
    return;
  }
  // The quantity that is sought starts at 0, while the other one keeps the caller's value.
  if (check == OilCheck::solution_of_concentration) {
    solution.saturation_temperature = 0;
  } else {
    solution.oil_share = 0;
  }
  if (auxfluids::find_solution_properties(auxfluids::SolutionOperation::equilibrium, solution) == 0) return;
  solution.oil_share = 100;
  stage_messages.raise(message::stage::pure_oil_used);
}

/// Properties at the solution's temperature; those of pure oil where the mixture has none.
Status find_properties(auxfluids::OilSolution& solution) {
  // Only this failure is worth a second try without refrigerant; the status of that try is final.
  constexpr Status refrigerant_failed = 6;
  const auto find = [&] {
    return auxfluids::find_solution_properties(auxfluids::SolutionOperation::properties, solution);
  };
  const Status status = find();
  if (status != refrigerant_failed) return status;
  solution.oil_share = 100;
  stage_messages.raise(message::stage::pure_oil_used);
  return find();
}

}  // namespace

void check_oil_viscosity(OilCheck check, OilState& oil, Status& status) {
  constexpr Real coldest = 20;  // °C
  status = 0;
  // Reset first, so that a refused check returns viscosity 0 and no limit from an earlier call.
  oil.limit_value = oil.viscosity = 0;
  stage_messages.clear(message::stage::pure_oil_used);
  stage_messages.clear(
      {message::stage::oil_mixture_failed, message::stage::oil_too_thin, message::stage::oil_too_cold});
  const auto refuse = [&](records::Message warning, std::initializer_list<Real> values = {}) {
    stage_messages.raise(warning, values);
    oil.conductivity = 0;
    status = 1;
  };
  const Int medium = records::refrigerant_selection.code;
  if (!medium::is_plant_refrigerant(medium)) return refuse(message::stage::oil_refrigerant_unknown, {Real(medium)});
  // Comes after the refrigerant test, so an unknown refrigerant is refused even with a
  // user-defined oil.
  if (oil.oil_number == user_defined_oil) {
    oil.concentration = 100;
    return;
  }
  if (!medium::is_listed_oil(oil.oil_number)) return refuse(message::stage::oil_unknown, {Real(oil.oil_number)});

  auxfluids::OilSolution solution{.refrigerant = medium,
                                  .oil = oil.oil_number,
                                  .temperature = oil.solution_temperature,
                                  .saturation_temperature = oil.saturation_temperature,
                                  .oil_share = oil.concentration};
  find_equilibrium(check, solution);
  oil.concentration = solution.oil_share;
  if (check == OilCheck::solution_of_concentration) oil.saturation_temperature = solution.saturation_temperature;
  // The two shorter checks end here, with viscosity 0 and the other properties as the caller had
  // them.
  if (check != OilCheck::full) return;

  // The refrigerant dissolves at one temperature, but the viscosity counts at another: the share
  // stays, only the temperature changes.
  solution.temperature = oil.oil_temperature;
  // Written as a negation so that a density that is not a number is refused too; the division
  // below needs it positive.
  if (find_properties(solution) != 0 || !(solution.density > 0)) return refuse(message::stage::oil_mixture_failed);
  // Taken over again, because `find_properties` may have gone back to pure oil.
  oil.concentration = solution.oil_share;
  oil.density = solution.density;
  oil.heat_capacity = solution.heat_capacity;
  oil.conductivity = solution.conductivity;
  // Dynamic to kinematic: 0.009 Pa s at 900 kg/m³ gives 1e-5 m²/s, or 10 cSt.
  oil.viscosity = solution.viscosity / solution.density;

  constexpr Real centistokes = 1e6f;  // of 1 m²/s
  Status speed_status = 0;
  Real minimum = find_minimum_oil_viscosity(oil.type_code, oil.speed, speed_status);
  // Must replace the 999.9 of a failed search, which would make every oil look too thin.
  if (speed_status != 0) minimum = usual_minimum(medium);
  if (oil.viscosity < minimum) {
    oil.limit_value = minimum * centistokes;
    stage_messages.raise(message::stage::oil_too_thin, {oil.viscosity * centistokes, oil.limit_value});
  }
  // Both warnings can stand together; `limit_value` then belongs to this one. Neither changes the
  // status.
  if (oil.oil_temperature < coldest) {
    oil.limit_value = coldest;
    stage_messages.raise(message::stage::oil_too_cold, coldest);
  }
}

Real find_minimum_oil_viscosity(Int type_code, Real speed, Status& status) {
  // cSt, powers of the speed in rpm; type codes 37 to 41
  constexpr double minimum[][4] = {
      {26.195065, -0.015007122, 4.1546696e-06, -3.9077996e-10}, {26.837877, -0.017642336, 5.379823e-06, -5.447722e-10},
      {23.307264, -0.015492163, 4.6735013e-06, -4.6218945e-10}, {23.872486, -0.017284159, 5.581244e-06, -5.8628313e-10},
      {23.076502, -0.019290546, 7.3830024e-06, -9.373248e-10},
  };
  const double rpm = speed * 60.0;
  status = type_code < type::nrv_151 || type_code > type::nr1_355 ? 1 : rpm >= 1 && rpm <= 10000 ? 0 : 2;
  // The table is indexed only with status 0, which keeps the row within 0 to 4. Type code 37 at 50
  // 1/s is row 0 at 3000 rpm: 26.20 - 45.02 + 37.39 - 10.55 = 8.0 cSt, returned as 8.0e-6 m²/s.
  return status == 0 ? Real(1e-6 * polynomial(minimum[type_code - type::nrv_151], rpm)) : 999.9f;
}

}  // namespace screw
