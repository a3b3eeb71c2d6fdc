/*
 * Computes the heat transfer coefficient inside the tubes by one of nine models, picked from a
 * table by the definition's `construction_code`. The entry function clears the resistances,
 * bundles its arguments into a `Rating` of references and calls the model, which writes its
 * results straight into the caller's `duty` and `resistance` and returns only a status. Results of
 * one pass feed the next: dry expansion reads the shell coefficient and the temperature change
 * that `duty` still holds. A refused rating can therefore leave older or partly renewed values in
 * `duty`, so the status has to be read first.
 */
#include "exchanger/two_phase/tube_side.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/convection/tube_flow.h"
#include "exchanger/phase_change/expansion_in_tubes.h"
#include "exchanger/phase_change/flow_boiling.h"
#include "exchanger/phase_change/oil_film.h"
#include "exchanger/phase_change/reduced_pressure_boiling.h"
#include "exchanger/phase_change/tube_condensation.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "refrig/mixtures/constants.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace message = records::message;

// Answers of `rate_tube_side`
using namespace tube_side_status;

/// One rating of the tubes: what it works on and what it answers.
struct Rating {
  const TubeSidePass& pass;
  const Apparatus& apparatus;
  records::TwoPhaseDuty& duty;
  TubeSideResistance& resistance;

  // Built anew on each call from what `duty` and `pass` hold at that moment.
  BoilingRefrigerant refrigerant() const {
    return {pass.refrigerant, duty.capacity, pass.saturation_temperature, pass.states};
  }
  /// kg/s
  Real refrigerant_flow() const { return duty.capacity / pass.states.refrigerating_effect; }
  /// kg/(m² s) in the tubes of one pass
  Real mass_flux() const {
    // The whole flow goes through the tubes of one pass, `tube_count / passes`; with 100 tubes in
    // 4 passes 25 tubes carry it. The quotient isn't cut to a whole number here, unlike in
    // `rate_liquid_in_tubes`.
    return refrigerant_flow() * apparatus.definition.passes /
           (apparatus.geometry.tube_count * apparatus.tube.flow_section);
  }
  // Clears the message before it may raise it again, so that a warning from an earlier pass goes
  // away once its condition no longer holds.
  void warn(records::Message warning, bool on, Real value = records::no_message_value) const {
    const records::Messages messages{pass.message_slot};
    messages.clear(warning);
    if (on) messages.raise(warning, value);
  }
};

/// Refrigerant condenses, slowly or (`sheared`) fast.
Status condense(Rating& rating, bool sheared) {
  const auto& states = rating.pass.states;
  const auto& [pass, apparatus, duty, resistance] = rating;
  const Condensate film = {states.latent_heat, states.evaporating_liquid_volume, states.evaporating_liquid_conductivity,
                           states.evaporating_liquid_viscosity};
  // The capacity is in kW, hence the 1000. Multiplying by `area_ratio` refers the flux to the
  // transfer area divided by that ratio: 50 kW on 20 m² with a ratio of 1.2 give 3000 W/m².
  const Real heat_flux = duty.capacity * 1000 * apparatus.tube.area_ratio / apparatus.geometry.transfer_area;
  // A flow already in `duty` counts only if it exceeds what the capacity needs, so a zero there
  // does no harm. Only the sheared formula uses the result.
  const Real vapour_flow = std::max(duty.refrigerant_flow, rating.refrigerant_flow());  // some may pass uncondensed
  // The coefficient depends on the temperature difference across the film, which is itself
  // unknown, so it is passed on as a function of that difference. Status and groups of a single
  // trial are dropped; only `balanced` decides the answer.
  const auto coefficient = [&](Real difference) {
    Status status = 0;
    FilmGroups groups;
    return sheared ? sheared_condensation_coefficient(apparatus, film, vapour_flow, states.evaporating_vapour_volume,
                                                      difference, status)
                   : film_condensation_coefficient(apparatus.tube, apparatus.geometry.pass_length, film, difference,
                                                   groups, status);
  };
  const CondensingFilm found = balance_condensing_film(heat_flux, coefficient);
  // This model counts no loss along the tubes, and a value from an earlier call must not stay
  // behind.
  duty.refrigerant_temperature_change = 0;
  duty.tube_coefficient = found.coefficient;
  return found.balanced ? 0 : no_film_difference;
}

// The model table holds plain function pointers that take a `Rating` only, so the choice of
// `sheared` is fixed in two small wrappers.
Status condense_slowly(Rating& rating) {
  return condense(rating, false);
}
Status condense_fast(Rating& rating) {
  return condense(rating, true);
}

Status boil(Rating& rating) {
  auto& duty = rating.duty;
  // The three correlations share one parameter list, so one generic call serves them. Whatever
  // nonzero status they give becomes `unsupported`; the coefficient has been stored by then.
  const auto apply = [&](auto correlation) -> Status {
    Status status = 0;
    duty.tube_coefficient =
        correlation(rating.apparatus, rating.refrigerant(), duty.refrigerant_temperature_change, status);
    return status == 0 ? 0 : unsupported;
  };
  // An unlisted tube type is refused before anything in `duty` changes.
  switch (rating.apparatus.tube.tube_type) {
    case inner_kind::finned:
      return apply(finned_tube_boiling_coefficient);
    case inner_kind::special_fins:
      return apply(inner_finned_tube_boiling_coefficient);
    case inner_kind::plain_boiling:
      return apply(plain_tube_boiling_coefficient);
    default:
      return unsupported;
  }
}

/// The secondary medium flows in the tubes.
Status pass_secondary_medium(Rating& rating) {
  const auto& [pass, apparatus, duty, resistance] = rating;
  // Set before the tube is tested, so the caller gets the fouling even if the tube is refused.
  resistance.fouling = duty.fouling;
  const Int type = apparatus.tube.tube_type;
  // Written as `!(x > 0)` so that a NaN is refused along with zero and negative sections.
  if (!(apparatus.geometry.tube_section > 0) || !is_known_tube_type(type)) return unsupported;
  SideFlow flow;
  flow.medium = duty.medium;
  flow.gas = pass.gas;
  flow.temperature = duty.mean_temperature;
  flow.wall_temperature = duty.wall_temperature;
  flow.volume_flow = pass.volume_flow;
  flow.fluid = {duty.density, duty.heat_capacity, duty.viscosity, duty.conductivity};
  flow.wall = pass.wall;
  // The medium counts as cooled in whatever slot is not the condenser's.
  const bool cooled = pass.message_slot != records::message_slot::condenser;
  const TubePassage passage = rate_tube_passage(apparatus, flow, cooled);
  // `film_status` is read against a different set of constants for special fins than for the other
  // tubes, so the tube type has to be asked first. The warnings don't stop the rating.
  if (type == inner_kind::special_fins) {
    rating.warn(message::evaporator::low_reynolds_in_tubes, passage.film_status == finned_tube_status::too_slow);
  } else {
    rating.warn(message::evaporator::high_prandtl_in_tubes, passage.film_status == tube_status::viscous);
    rating.warn(message::evaporator::between_regimes,
                passage.film_status == tube_status::between_regimes && duty.medium == medium::water);
    // Leaves before the results are copied, so `duty` keeps the coefficient, velocity and pressure
    // drop it had.
    if (passage.film_status == tube_status::not_measured) return out_of_range;
  }
  duty.tube_coefficient = passage.coefficient;
  duty.velocity = passage.velocity;
  duty.reynolds = passage.reynolds;
  duty.pressure_drop = passage.head;
  duty.refrigerant_temperature_change = 0;
  return 0;
}

/// More refrigerant flows through the tubes than evaporates.
Status boil_circulating(Rating& rating) {
  auto& duty = rating.duty;
  // A ratio below 1 would mean that less refrigerant flows in than evaporates. The raised value is
  // written back for the caller: 0.5 becomes 1, 3 stays 3.
  duty.circulation_ratio = std::max(1.0f, duty.circulation_ratio);
  Status status = 0;
  Real change = 0;
  duty.tube_coefficient =
      circulation_boiling_coefficient(rating.apparatus, rating.refrigerant(), duty.circulation_ratio, change, status);
  // The local `change` keeps the earlier temperature change in `duty` intact on this way out,
  // though the coefficient has already been replaced.
  if (status == circulation_status::boils_too_fast) return too_little_refrigerant;
  duty.refrigerant_temperature_change = change;
  return status == 0 ? 0 : unsupported;
}

/// Dry expansion in evaporators that were measured with some refrigerants.
Status expand_as_measured(Rating& rating) {
  auto& duty = rating.duty;
  duty.refrigerant_flow = rating.refrigerant_flow();
  const Real mass_flux = rating.mass_flux();
  Status status = 0;
  const Real coefficient =
      tabulated_expansion_coefficient(rating.pass.refrigerant, mass_flux, rating.pass.saturation_temperature, status);
  // A mass flux outside the table's range only warns, and its coefficient is still used. Other
  // nonzero answers mean there is nothing to use, and `duty` then keeps its old coefficient.
  rating.warn(message::evaporator::mass_flux_outside_range, status == expansion_status::mass_flux_outside, mass_flux);
  if (status != 0 && status != expansion_status::mass_flux_outside) return no_refrigerant_data;
  duty.tube_coefficient = coefficient;
  duty.refrigerant_temperature_change = tabulated_expansion_temperature_change(
      rating.apparatus, rating.refrigerant(), duty.refrigerant_flow, mass_flux, status);
  return 0;
}

// Fits `rate_liquid_in_tubes` to the table's signature. Its status needs no translation, since it
// already is a `tube_side_status`.
Status pass_measured_liquid(Rating& rating) {
  rating.resistance.fouling = rating.duty.fouling;
  Status status = 0;
  rate_liquid_in_tubes(rating.apparatus, rating.pass.volume_flow, rating.duty, status);
  return status;
}

/// Dry expansion, integrated from the inlet quality to dry vapour.
Status expand(Rating& rating) {
  const auto& [pass, apparatus, duty, resistance] = rating;
  const auto& [definition, tube, geometry] = apparatus;
  const auto& states = pass.states;
  duty.refrigerant_flow = rating.refrigerant_flow();
  const Real mass_flux = rating.mass_flux();
  const Real evaporating_heat = states.evaporating_vapour_enthalpy - states.evaporating_liquid_enthalpy;
  // Share of vapour after the liquid has expanded. With enthalpies of 400 for the vapour, 200 for
  // the evaporating liquid and 250 for the liquid supplied, it is 1 - 150 / 200 = 0.25.
  const Real inlet_quality = 1 - (states.evaporating_vapour_enthalpy - states.liquid_enthalpy) / evaporating_heat;

  constexpr Real usual_rest = 0.00035f;  // m² K/W, before anything is known of the shell side
  ExpansionSurroundings around;
  // Shell film, fouling and tube wall in series. The first pass has no shell coefficient yet and
  // takes the usual value; later passes need a nonzero `duty.shell_coefficient` from the pass
  // before.
  around.rest_resistance =
      pass.first ? usual_rest
                 : 1 / duty.shell_coefficient + duty.fouling + tube.wall_thickness / tube.wall_conductivity;
  around.inlet_temperature = duty.inlet_temperature;
  around.outlet_temperature = duty.outlet_temperature;
  // Has to be read here, because the new change overwrites it further down.
  around.last_temperature_change = duty.refrigerant_temperature_change;
  const BoilingRefrigerant refrigerant = rating.refrigerant();
  duty.tube_coefficient = expansion_coefficient(apparatus, refrigerant, around, inlet_quality, mass_flux);

  std::array<Real, 6> tubes;
  // Tube counts are stored as real numbers and rounded to whole tubes; the sixth pass has a field
  // of its own.
  std::ranges::transform(definition.pass_tubes, tubes.begin(), [](Real count) { return std::round(count); });
  tubes[5] = std::round(definition.sixth_pass_tubes);
  ExpansionPath path;
  // The clamp keeps the view inside the array: 0 passes are treated as 1, 8 as 6.
  path.pass_tubes = std::span(tubes).first(std::size_t(std::clamp(definition.passes, 1, 6)));
  path.mass_flow = duty.refrigerant_flow;
  path.inlet_quality = inlet_quality;
  path.length = geometry.pass_length;
  path.diameter = tube.inner_diameter;
  path.section = tube.flow_section;
  path.liquid_density = 1.0 / states.evaporating_liquid_volume;
  path.vapour_density = 1.0 / states.evaporating_vapour_volume;
  // Uses the liquid's viscosity for the total flow, as if nothing had evaporated yet.
  const double reynolds = reynolds_number(mass_flux, tube.inner_diameter, states.evaporating_liquid_viscosity);
  double outlet_velocity = 0;
  duty.refrigerant_temperature_change =
      expansion_temperature_change(path, mass_flux, reynolds, states.saturation_slope, outlet_velocity);
  // `outlet_velocity` is filled by the call above, so this has to follow it. The R717 resistance
  // is multiplied by `area_ratio` to refer it to the outer surface.
  resistance.oil_film = pass.refrigerant == medium::r717
                            ? r717_oil_film_resistance(outlet_velocity, pass.saturation_temperature) * tube.area_ratio
                            : oil_film_resistance(apparatus, refrigerant, mass_flux);
  return 0;
}

/// The refrigerant rises by its own circulation.
Status boil_rising(Rating& rating) {
  const auto& [pass, apparatus, duty, resistance] = rating;
  const auto& [definition, tube, geometry] = apparatus;
  // Fixed values by refrigerant; `duty.fouling` is not used for the tubes in this model.
  resistance.fouling = pass.refrigerant == medium::r717 ? 0.0001f : 0.00015f;
  // Inner surface of all tubes over their full length. 100 tubes of 0.02 m and 3 m have 18.85 m²,
  // so 100 kW make about 5305 W/m². Without a surface there is no heat flux, hence the test.
  const double surface = std::numbers::pi * tube.inner_diameter * definition.tube_length * geometry.tube_count;
  if (!(surface > 0)) return unsupported;
  duty.circulation_ratio = natural_circulation;
  duty.tube_coefficient = reduced_pressure_boiling_coefficient(pass.states.evaporating_pressure,
                                                               refrig::critical_pressure(pass.refrigerant),
                                                               Real(duty.capacity * 1000 / surface));
  duty.refrigerant_temperature_change = circulation_temperature_change(apparatus, rating.refrigerant());
  return 0;
}

/// By tube-side model, from 1.
constexpr Status (*models[])(Rating&) = {
    condense_slowly,        // 1
    boil,                   // 2
    pass_secondary_medium,  // 3
    boil_circulating,       // 4
    expand_as_measured,     // 5
    pass_measured_liquid,   // 6
    expand,                 // 7
    boil_rising,            // 8
    condense_fast,          // 9
};

}  // namespace

void rate_liquid_in_tubes(const Apparatus& apparatus, Real volume_flow, records::TwoPhaseDuty& duty, Status& status) {
  const double diameter = apparatus.tube.inner_diameter;
  const Int passes = apparatus.definition.passes;
  // Holds for both early returns; it is set to 0 only once the inputs have passed.
  status = unsupported;
  if (passes < 1 || !(diameter > 0 && volume_flow > 0 && duty.viscosity > 0 && duty.conductivity > 0)) return;
  // Whole tubes per pass, the remainder dropped: 50 tubes in 4 passes count as 12. Fewer tubes
  // than passes give 0, which would divide by zero in the velocity.
  const Int tubes = apparatus.geometry.tube_count / passes;
  if (tubes < 1) return;
  status = 0;
  const double velocity = volume_flow / (tubes * std::numbers::pi / 4 * diameter * diameter);
  const double reynolds = velocity * diameter * duty.density / duty.viscosity;
  // The 1000 turns the heat capacity from kJ into J: 0.001 Pa s, 4.19 kJ/(kg K) and 0.6 W/(m K)
  // give about 7.
  const double prandtl = 1000.0 * duty.viscosity * duty.heat_capacity / duty.conductivity;
  const double l = std::log10(reynolds);
  // Fitted curve for Nusselt number / (Reynolds number · √Prandtl number). Large terms nearly
  // cancel, so it needs `double` and all its digits: at `l` = 4.3 the terms add up to 310.3 and
  // the constant takes off 312.6, leaving -2.2.
  const double transfer =
      std::pow(10, -312.5574036 + l * (279.6856995 + l * (-94.1720963 + l * (14.0509005 - l * 0.7845))));
  const double friction = std::pow(10, -48.63 + l * (32.318 + l * (-7.2638 + l * 0.5378)));
  // A factor on the loss of each pass: 0.0001 m² K/W in a tube of 0.02 m gives 1.03, no fouling
  // gives 1.
  const double deposits = 6 / diameter * duty.fouling + 1;  // they narrow the tubes
  const double length = apparatus.definition.tube_length / diameter + 3.75;
  duty.tube_coefficient = Real(transfer * reynolds * std::sqrt(prandtl) * duty.conductivity / diameter);
  duty.velocity = Real(velocity);
  duty.reynolds = Real(reynolds);
  // Counted in velocity heads, so the result is a height of liquid in m. Friction and one head
  // occur in each pass, the 1.75 once for the whole exchanger.
  duty.pressure_drop = Real(((friction * length + 1) * deposits * passes + 1.75) * velocity * velocity / (2 * gravity));
}

void rate_tube_side(const TubeSidePass& pass, const Apparatus& apparatus, records::TwoPhaseDuty& duty,
                    TubeSideResistance& resistance, Status& status) {
  // Models that set no fouling or oil film thereby answer 0 instead of values from an earlier
  // call.
  resistance = {};
  const Int model = apparatus.definition.construction_code;
  status = unsupported;
  // Codes count from 1, the table from 0; 0 or 10 would read outside it and leave as
  // `unsupported`.
  if (model < 1 || model > Int(std::size(models))) return;
  Rating rating{pass, apparatus, duty, resistance};
  status = models[model - 1](rating);
}

}  // namespace exchanger
