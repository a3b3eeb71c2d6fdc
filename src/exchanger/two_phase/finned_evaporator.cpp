/*
 * Rates one finned-tube evaporator and scales capacity and flow to the number of units. The steps
 * depend on each other in this order: the secondary medium's open quantity is completed first,
 * because the coefficient around the bundle needs its flow and properties; `FinnedTubes` takes
 * that coefficient and iterates on the evaporating temperature; the nozzle velocities come last,
 * since they need the refrigerant flow. These steps share one `TwoPhaseDuty` and write into it as
 * they go, so after a failure it holds partial results. The correlations at the end work on their
 * arguments alone and know nothing of the duty.
 */
#include "exchanger/two_phase/finned_evaporator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/common/bracketed_secants.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/two_phase/secondary_medium.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"

namespace exchanger {
namespace {

constexpr int secondary_side = 0, refrigerant_side = 1;  // of the nozzles' flows

namespace flow_kind = records::flow_kind;
namespace message = records::message;
using std::numbers::pi;

constexpr Int secondary_slot = 3;         // medium slot
constexpr Real row_spacing = 0.8660253f;  // of a triangular pattern, in pitches

/// kg/s
double mass_flow_of(const records::TwoPhaseDuty& duty) {
  // A volume flow is converted with the density of the moment, so the result shifts whenever the
  // properties are updated.
  return duty.flow_kind == flow_kind::volume ? double(duty.flow) * duty.density : duty.flow;
}

/// Temperature difference at the end where it is smaller, when it changes by `change` K and its logarithmic mean is
/// `mean`.
double smaller_difference(double change, double mean) {
  // Solves mean = change / ln((d + change) / d) for d. With a change of 5 K and a mean of 10 K, d
  // = 5 / (e^0.5 - 1) = 7.71 K, and the other end has 12.71 K. A negative change is allowed: d is
  // then the larger of the two. Near a change of 0 the quotient would become 0/0, and both ends
  // equal the mean.
  return std::abs(change) < 1e-6 * mean ? mean : change / std::expm1(change / mean);
}

constexpr records::Messages messages{records::message_slot::evaporator};

// Returns false so that a caller can raise the message and give up in one statement.
bool fail(records::Message reason) {
  messages.raise(reason);
  return false;
}

/// Finds the open quantity of the secondary side, with properties at the temperature that results. False when there is
/// no solution.
bool complete_secondary_side(records::TwoPhaseDuty& duty) {
  using records::TwoPhaseDuty;
  const OpenQuantity open = find_open_quantity(duty);
  if (!open || !(duty.flow >= 0)) return fail(message::evaporator::input);
  const bool ends_given = open == &TwoPhaseDuty::capacity || open == &TwoPhaseDuty::flow;
  // With equal ends the change would be 0, and an open flow would be divided by it. The shift
  // comes before the copy below, so that `asked` contains it too.
  if (ends_given && duty.inlet_temperature == duty.outlet_temperature) duty.outlet_temperature -= 0.001f;
  // Each round computes from these given values, so that corrections don't pile up on the results
  // of the round before.
  const auto asked = duty;
  SecondaryMedium medium;
  medium.reference = asked.reference_temperature;
  medium.dissolved_refrigerant = records::refrigerant_selection.code;
  const records::SlotScope scope(secondary_slot, false);
  constexpr int rounds = 4;  // the properties hardly change after the second one
  for (int round = 0; round < rounds; ++round) {
    const bool outlet_known = round > 0 || open != &TwoPhaseDuty::outlet_temperature;
    // These offsets are only a working estimate for the properties: an inlet of 12 °C with an
    // unknown outlet gives 9 °C, and so does an outlet of 7 °C. `rate_unit` replaces it with the
    // arithmetic mean.
    duty.mean_temperature = outlet_known ? duty.outlet_temperature + 2 : duty.inlet_temperature - 3;
    // The real wall temperature needs the overall coefficient, which is found much later in
    // `rate_unit`.
    duty.wall_temperature = duty.mean_temperature;
    Status status = 0;
    update_secondary_medium(duty, medium, status);
    if (status != 0)
      return fail(media::can_freeze(duty.medium) && duty.mean_temperature < duty.reference_temperature
                      ? message::evaporator::medium_freezes
                      : message::evaporator::medium_data);
    // Computed anew in each round, because heat capacity and density follow the temperature.
    const double rate = mass_flow_of(duty) * duty.heat_capacity;  // kW/K
    const double change = double(asked.inlet_temperature) - asked.outlet_temperature;
    if (open == &TwoPhaseDuty::capacity) {
      duty.capacity = Real(rate * change);
    } else if (open == &TwoPhaseDuty::flow) {
      // 100 kW at 4.19 kJ/(kg K) and 5 K give 4.77 kg/s; a volume flow also needs the density.
      const double mass_flow = asked.capacity / (duty.heat_capacity * change);
      duty.flow = Real(duty.flow_kind == flow_kind::volume ? mass_flow / duty.density : mass_flow);
    } else if (open == &TwoPhaseDuty::outlet_temperature) {
      duty.outlet_temperature = Real(asked.inlet_temperature - asked.capacity / rate);
    } else {
      duty.inlet_temperature = Real(asked.outlet_temperature + asked.capacity / rate);
    }
    // The negated form rejects NaN as well. An inlet colder than the outlet ends here, as it makes
    // an open capacity or flow negative.
    if (!(duty.capacity > 0 && duty.flow > 0) || !std::isfinite(duty.capacity) || !std::isfinite(duty.flow))
      return fail(message::evaporator::input);
  }
  return true;
}

/// The rating proper: the evaporating temperature at which the tubes, part for boiling and part for superheating, take
/// up the heat.
class FinnedTubes {
 public:
  // Keeps references to the tube and the duty, so both must outlive this object. `outside_` refers
  // to the outer surface, as do the overall coefficients built on it.
  FinnedTubes(const Apparatus& apparatus, records::TwoPhaseDuty& duty, Real secondary_coefficient)
      : tube_(apparatus.tube), duty_(duty), outside_(1 / secondary_coefficient + duty.fouling) {
    // 120 tubes of 3 m in 4 passes act as 30 tubes side by side, each 12 m long. At least one pass
    // is assumed, which keeps the division valid.
    const Int passes = std::max(1, apparatus.definition.passes);
    path_.tubes = double(apparatus.geometry.tube_count) / passes;
    path_.length = double(apparatus.geometry.pass_length) * passes;
    path_.section = tube_.flow_section;
    path_.diameter = tube_.inner_diameter;
    path_.roughness = tube_.roughness;
    surface_per_metre_ = path_.tubes * tube_.outer_surface;
  }

  // Repeats two steps until the temperature moves by less than 0.05 K: properties at the last
  // guess, then the temperature at which the tubes transfer the heat with these properties. The
  // start is 10 K below the medium's outlet.
  bool find_evaporating_temperature() {
    constexpr int most_passes = 100;
    constexpr Real settled = 0.05f;  // K
    // A reference, so each guess goes straight into the duty, and the last one stays there even
    // when the search fails.
    Real& te = duty_.saturation_temperature;
    te = duty_.outlet_temperature - 10;
    for (int pass = 0; pass < most_passes; ++pass) {
      if (!find_states(te) || !share_tubes()) return false;
      const Real last = te;
      // Boiling ends at `boiling_temperature_`; the pressure lost in superheating lowers the
      // saturation temperature further, down to the value at the outlet of the tubes.
      te = Real(boiling_temperature_ - superheating_change_);
      if (!std::isfinite(te)) return false;
      if (std::abs(te - last) < settled) return true;
    }
    return false;
  }

  // Valid once `find_states` has set `evaporator_heat_`. 100 kW at 160 kJ/kg give 0.625 kg/s.
  double refrigerant_flow() const { return heat() / evaporator_heat_; }

 private:
  double heat() const { return duty_.capacity * 1000.0; }                                     // W
  double secondary_rate() const { return mass_flow_of(duty_) * duty_.heat_capacity * 1000; }  // W/K

  // Takes the refrigerant's values at `te` and condenses them into groups that don't depend on how
  // the tubes are divided. `share_tubes` can therefore try many shares without new property calls.
  bool find_states(Real te) {
    constexpr double kilocalorie = 4186.8, atmosphere = 101325;
    const RefrigerantTemperatures at = {te, duty_.liquid_temperature, te + duty_.superheat};
    if (copy_cycle_values(records::refrigerant_selection.code, at, states_) != 0) return false;
    const auto& v = states_;
    evaporator_heat_ = (double(v.suction_enthalpy) - v.liquid_enthalpy) * 1000;
    // Without superheat both enthalpies should agree; the limit keeps rounding from producing a
    // negative heat.
    superheat_heat_ = std::max(0.0, (double(v.suction_enthalpy) - v.evaporating_vapour_enthalpy) * 1000);
    const double boiling_heat = (double(v.evaporating_vapour_enthalpy) - v.liquid_enthalpy) * 1000 / kilocalorie;
    // These quantities are divisors or stand under roots and powers below.
    if (!(evaporator_heat_ > 0 && boiling_heat > 0 && v.latent_heat > 0)) return false;
    // The rest has already flashed to vapour: 150 of 200 kJ/kg latent heat means that 0.75 arrives
    // as liquid.
    const double boils = boiling_heat * kilocalorie / 1000 / v.latent_heat;  // share that enters as liquid
    const double viscosity = v.evaporating_liquid_viscosity / 9.81 * 1e6;
    const double slope = v.saturation_slope * atmosphere / square(boiling_heat);
    groups_.transfer = v.evaporating_liquid_conductivity * 1.09 / 1.163 / std::pow(viscosity, 0.8) /
                       std::pow(evaporator_heat_ / kilocalorie, 0.4);
    groups_.friction =
        slope * v.evaporating_vapour_volume * std::sqrt(boils * boiling_heat) * std::pow(viscosity, 0.25);
    groups_.vaporizing = boils * slope * v.evaporating_vapour_volume;
    return true;
  }

  /// Divides the tubes' length between boiling and superheating, so that both find the same evaporating temperature.
  bool share_tubes() {
    // The change has to be reset here, since `boil` adds it to the result and no superheating
    // calculation sets it.
    if (!(duty_.superheat > 0)) {
      superheating_change_ = 0;
      return boil(0);
    }
    constexpr int most_passes = 60;
    constexpr double settled = 0.01;  // K
    BracketedSecants search(1, 0, 0.1);
    for (int pass = 0; pass < most_passes; ++pass) {
      // A larger share gives superheating more surface, so it manages with a warmer refrigerant,
      // while boiling has less left. The search looks for the share at which the two temperatures
      // meet.
      const double share = search.x;
      // Must run before `boil`, which reports the sum of both temperature changes and needs
      // `superheating_change_` for this same share.
      const double superheating = superheating_temperature(share);
      if (!boil(share)) return false;
      const double difference = boiling_temperature_ - superheating;
      if (std::abs(difference) < settled) return true;
      search.take(difference);
    }
    return false;
  }

  /// Evaporating temperature that superheating asks for on this share of the length.
  double superheating_temperature(double share) {
    const auto& v = states_;
    const FluidProperties gas = {1 / v.suction_volume, v.suction_heat_capacity, v.suction_viscosity,
                                 v.suction_conductivity};
    // A copy, because `path_` has to keep the full length for the next share.
    RefrigerantPath path = path_;
    path.length *= share;
    double loss = 0;
    const double film = superheating_coefficient(path, refrigerant_flow(), gas, loss);
    // Turns the pressure loss into the fall of the saturation temperature that goes with it.
    superheating_change_ = loss * v.saturation_slope;
    const double superheat = refrigerant_flow() * superheat_heat_;  // W
    const double k = 1 / (tube_.area_ratio / (film * efficiency(film)) + outside_);
    // Logarithmic mean difference needed to pass this heat through the share of the surface.
    const double mean = superheat / (k * surface_per_metre_ * path.length);
    const double cooling = superheat / secondary_rate();
    // The medium meets the superheated end first. With an inlet of 12 °C, a cooling of 0.5 K, a
    // superheat of 5 K and a mean of 7 K, the difference changes by -4.5 K, which gives 9.49 K at
    // the saturated end and a temperature of 12 - 0.5 - 9.49 = 2.01 °C.
    return duty_.inlet_temperature - cooling - smaller_difference(cooling - duty_.superheat, mean);
  }

  /// Evaporating temperature at which the rest of the length boils its refrigerant.
  bool boil(double superheating_share) {
    RefrigerantPath path = path_;
    path.length *= 1 - superheating_share;
    // What superheating takes up is not boiled; the two parts add up to the whole capacity.
    const double boiling = heat() - refrigerant_flow() * superheat_heat_;  // W
    double change = 0;
    const double film = inner_boiling_coefficient(path, boiling, groups_, change);
    const double working = film * efficiency(film);
    // The wall's resistance applies to the cylinder at the root diameter; the surface ratio
    // converts it to the outer surface. With 0.16 m² per metre and a root diameter of 16 mm the
    // factor is 3.18.
    const double wall =
        tube_.wall_thickness / tube_.wall_conductivity * tube_.outer_surface / (pi * tube_.root_diameter);
    const double k = 1 / (tube_.area_ratio / working + outside_ + wall);
    const double mean = boiling / (k * surface_per_metre_ * path.length);
    // Also stops a share that leaves no length for boiling, where the mean becomes infinite.
    if (!(mean > 0) || !std::isfinite(mean)) return false;
    // Refrigerant enters where the medium leaves, still warmer by `change`. With an outlet of 7
    // °C, a fall of the medium of 4.5 K, a change of 1 K and a mean of 6 K, the difference there
    // is 3.66 K, so boiling ends at 7 - 1 - 3.66 = 2.34 °C.
    boiling_temperature_ =
        duty_.outlet_temperature - change - smaller_difference(boiling / secondary_rate() + change, mean);
    // Overwritten on every call, so the duty keeps the figures of the last share tried.
    // Coefficients and mean difference are those of the boiling part; the temperature change
    // covers both parts.
    duty_.tube_coefficient = Real(working);
    duty_.overall_k = Real(k);
    duty_.mean_temperature_difference = Real(mean);
    duty_.refrigerant_temperature_change = Real(change + superheating_change_);
    return true;
  }

  /// The correlations hold for fins that are as good as isothermal: their own conductivity stands for the thickness.
  double efficiency(double film) const {
    return surface_efficiency(
        film, duty_.fouling,
        {tube_.inner_fin_share, tube_.inner_fin_height, tube_.inner_fin_conductivity, tube_.wall_conductivity});
  }

  const records::TubeRecord& tube_;
  records::TwoPhaseDuty& duty_;
  const double outside_;  // m² K/W, film and fouling around the tubes
  RefrigerantPath path_;
  // Hold for the temperature last given to `find_states`, as do the heats and groups below.
  records::CycleValues states_;
  double surface_per_metre_ = 0;                     // m², of all tubes side by side
  double evaporator_heat_ = 0, superheat_heat_ = 0;  // J/kg
  BoilingGroups groups_;
  double boiling_temperature_ = 0;  // °C
  double superheating_change_ = 0;  // K
};

/// Rows of tubes in a triangular pattern; row 0 lies on the axis, the others on both sides of it.
struct TubeRows {
  // The outermost tubes keep 5 mm from the shell: a shell of 0.4 m with tubes of 19 mm puts the
  // limit for their centres at 0.1855 m.
  explicit TubeRows(const Apparatus& apparatus)
      : tube(apparatus.tube.outer_diameter),
        pitch(apparatus.geometry.pitch[pitch::across]),
        shell(apparatus.definition.shell_diameter),
        limit((shell - tube - 0.01) / 2) {}

  int count() const { return int(limit / (row_spacing * pitch)); }
  // With that limit and a pitch of 25 mm, row 0 has 2 · 7 + 1 = 15 tubes and row 3 has int(13.9) +
  // 1 = 14. Rows beyond the last one have 0, so callers may ask for them.
  int tubes(int row) const {
    if (row == 0) return 2 * int(limit / pitch) + 1;
    return row <= count() ? int(2 * std::sqrt(square(limit / pitch) - square(row_spacing * row))) + 1 : 0;
  }
  /// Tubes of all rows up to `last` on both sides.
  int tubes_up_to(int last) const {
    int sum = tubes(0);
    for (int row = 1; row <= std::min(last, count()); ++row) sum += 2 * tubes(row);
    return sum;
  }
  /// Width that the row leaves free, m.
  double gap(int row) const {
    // The limit at 0 covers rows that would lie outside the shell.
    const double chord = 2 * std::sqrt(std::max(0.0, square(shell / 2) - square(row_spacing * pitch * row)));
    return chord - tubes(row) * tube;
  }

  double tube, pitch, shell;
  double limit;  // m, radius of the outermost tube centres
};

/// Share of a circle of `diameter` that lies beyond a line at the distance `y` from its centre.
double share_beyond(double y, double diameter) {
  // Segment area over circle area: a line through the centre gives 0.5, and y = 0.1 m in a circle
  // of 0.4 m gives 0.196. A negative `y` gives more than half. It serves for the shell's window as
  // well as for a tube cut by a baffle edge.
  const double radius = diameter / 2;
  if (y >= radius) return 0;
  if (y <= -radius) return 1;
  return (std::acos(y / radius) * square(radius) - y * std::sqrt(square(radius) - square(y))) / (pi * square(radius));
}

/// Rates one unit. On failure the messages tell why.
bool rate_unit(records::TwoPhaseDuty& duty) {
  Apparatus apparatus = apparatus_of(Position::evaporator);
  if (!complete_secondary_side(duty)) return false;

  ShellFilm film;
  Real pressure_drop = 0;
  duty.shell_coefficient =
      bundle_secondary_coefficient(apparatus, Real(mass_flow_of(duty)), fluid_of(duty), film, pressure_drop);
  // The negation also catches NaN, which results when the tubes given take up more than the
  // shell's section.
  if (!(duty.shell_coefficient > 0)) return fail(message::evaporator::transfer);
  duty.velocity = film.velocity;
  duty.reynolds = film.reynolds;
  // From Pa to m of the medium.
  duty.pressure_drop = Real(pressure_drop / (duty.density * gravity));

  FinnedTubes tubes(apparatus, duty, duty.shell_coefficient);
  if (!tubes.find_evaporating_temperature()) return fail(message::evaporator::too_small);
  duty.mean_temperature = (duty.inlet_temperature + duty.outlet_temperature) / 2;
  // The walls are coldest where the medium leaves.
  const Real flux = duty.overall_k * (duty.outlet_temperature - duty.saturation_temperature);  // W/m²
  duty.wall_temperature = duty.outlet_temperature - flux * (1 / duty.shell_coefficient + duty.fouling);
  duty.refrigerant_flow = Real(tubes.refrigerant_flow());

  NozzleFlows flows;
  flows.flow_kind[secondary_side] = duty.flow_kind;
  flows.flow[secondary_side] = duty.flow;
  flows.density[secondary_side] = duty.density;
  flows.flow_kind[refrigerant_side] = flow_kind::mass;
  flows.flow[refrigerant_side] = duty.refrigerant_flow;
  flows.saturation_temperature = duty.saturation_temperature;
  flows.superheat = duty.superheat;
  flows.liquid_temperature = duty.liquid_temperature;
  report_nozzle_finding(records::message_slot::evaporator, find_nozzle_velocities(apparatus, flows));
  std::ranges::copy(apparatus.geometry.nozzle_velocity, duty.nozzle_velocity);
  // The shared results receive the geometry after a successful rating only, with the nozzle
  // velocities in it.
  records::exchanger_results.geometry[result_index(Position::evaporator)] = apparatus.geometry;
  return true;
}

}  // namespace

// The duty must come in with the capacity and flow of one unit. Both are multiplied even after a
// failure, while `refrigerant_flow` stays that of one unit.
void rate_finned_evaporator(records::TwoPhaseDuty& duty, Status& status) {
  messages.clear({message::evaporator::input, message::evaporator::medium_freezes, message::evaporator::medium_data,
                  message::evaporator::transfer, message::evaporator::too_small});
  status = rate_unit(duty) ? 0 : 1;
  const Real units = units_of(duty.number);
  duty.capacity *= units;
  duty.flow *= units;
}

// Heat transfer and pressure drop use different velocities. The coefficient rests on one mass
// flux, the geometric mean of crossflow and window; the pressure drop adds crossflow, windows and
// nozzles, the first two with velocities of their own.
Real bundle_secondary_coefficient(const Apparatus& apparatus, Real mass_flow, const FluidProperties& fluid,
                                  ShellFilm& film, Real& pressure_drop) {
  const auto& definition = apparatus.definition;
  const TubeRows rows(apparatus);
  const double density = fluid.density, viscosity = fluid.viscosity, tube = rows.tube, pitch = rows.pitch;
  const double spacing = definition.central_spacing, edge = definition.baffle_edge_distance, radius = rows.shell / 2;
  const Int spaces = definition.baffle_spaces;
  // Cleared before the check, so that a rejected input leaves zeros rather than old values.
  film = {};
  pressure_drop = 0;
  if (!(pitch > tube && tube > 0 && spacing > 0 && edge > 0 && edge < radius && rows.limit > 0 && mass_flow > 0 &&
        density > 0 && viscosity > 0 && fluid.conductivity > 0 && fluid.heat_capacity > 0))
    return 0;

  const double window_share = share_beyond(edge, rows.shell);
  // Free area at the middle of the shell: a pitch of 25 mm with tubes of 19 mm leaves 6/25 of the
  // width open.
  const double cross_area = rows.shell * spacing * (pitch - tube) / pitch;
  const double window_area =
      window_share * pi / 4 * (square(rows.shell) - apparatus.geometry.tube_count * square(tube));
  const double mass_flux = mass_flow / std::sqrt(cross_area * window_area);
  const double reynolds = mass_flux * tube / viscosity;
  // The factor 1000 brings the heat capacity from kJ to J.
  const double prandtl = 1000.0 * viscosity * fluid.heat_capacity / fluid.conductivity;
  film.velocity = Real(mass_flux / density);
  film.reynolds = Real(reynolds);

  // Between the baffle edges, the narrower a row the more it counts; the row at the edge with what lies inside.
  const int inner_rows = std::max(0, int(edge / (row_spacing * pitch) - 0.5));
  const int edge_row = inner_rows + 1;
  const double inside = share_beyond(edge_row * pitch * row_spacing - edge, tube);
  double resistance = 0;
  const auto count = [&](int row, double weight) {
    // The loss grows with velocity to the power 1.8, so resistances of rows in series add up as 1
    // / area^1.8. Rows without a gap are left out, as they would divide by 0.
    if (rows.gap(row) > 0) resistance += weight / std::pow(rows.gap(row) * spacing, 1.8);
  };
  // Row 0 exists once, the others on both sides of the axis, hence the weight of 2.
  count(0, 1);
  for (int row = 1; row <= inner_rows; ++row) count(row, 2);
  count(edge_row, 2 * inside);
  // The exponent undoes the 1.8 and gives one opening with the loss of all rows together. Two
  // equal rows act like one of 0.68 times their area.
  const double free_area = std::pow(resistance, -5.0 / 9);
  const double cross_velocity = mass_flow / density / free_area;
  const double cross_friction = 3 / std::pow((pitch - tube) / tube * cross_velocity * tube * density / viscosity, 0.2);
  const double cross = spaces * cross_friction * density * square(cross_velocity) / 2;

  // Tubes outside the inner rows, less the inside part of the edge row, halved because there are
  // two windows. They are counted from the pattern, not taken from `tube_count`.
  const int window_tubes =
      int((rows.tubes_up_to(rows.count()) - rows.tubes_up_to(inner_rows) - rows.tubes(edge_row) * 2 * inside) / 2);
  const double free_window = window_share * pi * square(radius) - window_tubes * pi / 4 * square(tube);
  // Baffle edge, arc of the shell and circumferences of the tubes; together with the free area
  // they give the hydraulic diameter.
  const double wetted =
      2 * std::sqrt(square(radius) - square(edge)) + rows.shell * std::acos(edge / radius) + window_tubes * pi * tube;
  const double window_velocity = mass_flow / free_window / density;
  const double window_reynolds = window_velocity * 4 * free_window / wetted * density / viscosity;
  // Between n spaces the medium turns n - 1 times, so a single space has no window loss.
  const double window =
      (spaces - 1) * (286 * std::pow(window_reynolds, -0.845) + 2.2) * density * square(window_velocity) / 2;
  const double nozzles = 1.5 * density * square(film.velocity) / 2;
  pressure_drop = Real((cross + window + nozzles) * 0.8);
  return Real(0.21 * std::pow(reynolds, 0.6) * std::pow(prandtl, 0.33) * 0.98 * fluid.conductivity / tube);
}

// The pressure drop is proportional to `path.length`, but the coefficient doesn't depend on it, so
// a changed share alters the surface and the loss, not the film.
double superheating_coefficient(const RefrigerantPath& path, double mass_flow, const FluidProperties& gas,
                                double& pressure_drop) {
  const double velocity = mass_flow / gas.density / (path.tubes * path.section);
  const double reynolds = velocity * path.diameter * gas.density / gas.viscosity;
  const double prandtl = prandtl_of(gas);
  // S. W. Churchill's friction factor for all flows
  const double rough =
      std::pow(2.457 * std::log(1 / (std::pow(7 / reynolds, 0.9) + 0.27 * path.roughness / path.diameter)), 16);
  const double smooth = std::pow(37530 / reynolds, 16);
  // In slow flow the first term dominates and leaves 64 / Re, for example 0.064 at Re = 1000.
  const double friction = 8 * std::pow(std::pow(8 / reynolds, 12) + 1 / std::pow(rough + smooth, 1.5), 1.0 / 12);
  pressure_drop = friction * path.length / path.diameter * gas.density * square(velocity) / 2;
  return 0.0252 * std::pow(reynolds, 0.786) * std::pow(prandtl, 0.45) * gas.conductivity / path.diameter;
}

// `heat` and `path.length` must be positive, as both end up in a divisor.
double inner_boiling_coefficient(const RefrigerantPath& path, double heat, const BoilingGroups& groups,
                                 double& temperature_change) {
  const double section = path.section * 10000;               // cm²
  // Heat per flow section, not per surface: 120 kW in 30 tubes of 2 cm² are 2 kW/cm².
  const double flux = heat / 1000 / (path.tubes * section);  // kW/cm²
  temperature_change =
      (0.1926 * std::pow(path.length / flux, 0.25) * groups.friction / path.diameter + 58.2 * groups.vaporizing) *
      square(flux);
  // The length enters with the power -0.4: half the length at the same heat raises the coefficient
  // by a factor of 1.32.
  return 504000 * std::pow(heat / 1000 / path.tubes, 0.8) /
         std::pow(square(path.length) * std::pow(section, 4) * path.diameter, 0.2) * groups.transfer * 0.85 * 0.94;
}

double surface_efficiency(double coefficient, double fouling, const FinnedSurface& surface) {
  // Plain tubes leave here, before the fin's thickness and conductivity are used as divisors.
  if (surface.fin_share == 0) return 1;
  const double film = 1 / (1 / coefficient + fouling);
  const double m = std::sqrt(2 * film / (surface.conductivity * surface.thickness)) * surface.height;
  // At m = 0 the quotient would be 0/0; its limit is 1.
  const double fin = m > 0 ? std::tanh(m) / m : 1;
  // The surface between the fins works fully. With m = 1 a fin reaches 0.762, and at a fin share
  // of 0.6 the whole surface reaches 0.857.
  return fin * surface.fin_share + 1 - surface.fin_share;
}

}  // namespace exchanger
