/*
 * Rates a row of equal oil coolers with oil and coolant in counterflow and files the results for
 * the whole row and for each shell. A run turns the given flows into mass flows, then alternates
 * between the shells, whose film coefficients and effectivenesses follow from the current
 * temperatures, and one linear system that gives new temperatures for the whole row. An unknown
 * coolant flow puts a search around that loop. Listing the shells has to come before storing,
 * which takes over the nozzle velocities left by the last of them.
 */
#include "exchanger/single_phase/oil_cooler_train.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "auxfluids/brines.h"
#include "auxfluids/oil_solutions.h"
#include "base/linear_solver.h"
#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/common/bracketed_secants.h"
#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/poller_state.h"

namespace exchanger {
namespace {

using records::Stage;

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;

// Checked before a train is built, so the dense matrix of the heat balances has at most 200 × 200
// values.
constexpr Int most_shells = 100;
// 3 also covers a failed film correlation or linear system, 5 also a tube side other than 1 or 2.
constexpr Status not_solved = 1, no_oil_flow = 2, no_properties = 3, coolant_freezes = 4, wall_not_settled = 5;
// Unscoped, so that they serve as array indices and 1 - s is the other side. The record's
// `tube_side` counts from 1.
enum : int { oil, coolant };  // the sides

/// One of the coolers. The coolant enters the train at the first, the oil at the last.
struct Shell {
  // Inlet and outlet follow each fluid's own direction: the coolant enters shell i from shell i -
  // 1, the oil from shell i + 1.
  double inlet[2], outlet[2];  // °C
  SideFlow side[2];
  FilmCoefficients films;
  double overall_k = 0;
  // For each side, its temperature change over the difference between the two inlets.
  double effectiveness[2] = {};

  double mean(int s) const { return (inlet[s] + outlet[s]) / 2; }
};

// Holds the caller's duty by reference, so the record has to outlive it. Results stay in the
// shells until `store`.
class Train {
 public:
  Train(Int count, Int refrigerant, Position position, const records::SinglePhaseDuty& duty);

  /// Rates the train with the given flows, or finds the coolant flow first.
  Status run();
  void store(records::SinglePhaseDuty& duty) const;
  std::vector<TrainShell> list_shells();

 private:
  Status find_coolant_flow();
  Status rate();
  Status rate_shell(Shell& shell);
  Status find_properties(int side, double temperature, FluidProperties& fluid);
  Status find_wall(Shell& shell);
  Status solve_temperatures();
  double heat_of(const Shell& shell) const;  // kW
  /// Velocity heads that the coolant loses between two shells, m.
  double connection_head() const;
  Real mean_difference(Real capacity, double overall_k) const;

  const records::SinglePhaseDuty& duty_;
  Apparatus apparatus_;
  Position position_;
  auxfluids::OilSolution solution_;
  // Mass flows are the same in every shell, while volume flows change with the temperature.
  double mass_flow_[2] = {};  // kg/s
  std::vector<Shell> shells_;
};

// Each shell starts with one temperature a side, the known end of the train. The heat is therefore
// 0 in the first pass, and the wall settles at the oil temperature.
Train::Train(Int count, Int refrigerant, Position position, const records::SinglePhaseDuty& duty)
    : duty_(duty), apparatus_(apparatus_of(position)), position_(position), shells_(std::size_t(count)) {
  records::mark_single_phase(apparatus_.definition.designation);
  const Stage stage = position == Position::high_oil_cooler ? Stage::high : Stage::low;
  solution_.refrigerant = refrigerant;
  solution_.oil = records::stage_data.stage[stage].oil_number;
  solution_.saturation_temperature = duty.reference_temperature[oil];
  for (Shell& shell : shells_)
    for (const int s : {oil, coolant}) {
      const bool starts_at_inlet = duty.rating_unknown[s] != unknown::inlet;
      shell.inlet[s] = shell.outlet[s] = starts_at_inlet ? duty.inlet_temperature[s] : duty.outlet_temperature[s];
      shell.side[s].medium = s == oil ? solution_.oil : duty.medium[s];
    }
}

// Fills `fluid` even when the status is not 0, so callers test the status first. The oil's request
// is kept in `solution_`, of which only the temperature is set here; the coolant's is built anew
// each time.
Status Train::find_properties(int side, double temperature, FluidProperties& fluid) {
  if (side == oil) {
    solution_.temperature = Real(temperature);
    const Status status = auxfluids::find_solution_properties(auxfluids::SolutionOperation::properties, solution_);
    fluid = {solution_.density, solution_.heat_capacity, solution_.viscosity, solution_.conductivity};
    return status;
  }
  auxfluids::MediumProperties state;
  state.medium = state.refrigerant = duty_.medium[coolant];
  state.temperature = Real(temperature);
  state.pressure = 100000;
  state.reference = duty_.reference_temperature[coolant];
  state.companion = duty_.companion_value[coolant];
  const Status status = auxfluids::find_medium_properties(state);
  fluid = {state.density, state.heat_capacity, state.viscosity, state.conductivity};
  return status;
}

// Taken from the coolant alone: 2 kg/s with 4.19 kJ/(kg K) warmed from 20 to 25 °C carry 41.9 kW.
double Train::heat_of(const Shell& shell) const {
  return std::abs(shell.outlet[coolant] - shell.inlet[coolant]) * mass_flow_[coolant] *
         shell.side[coolant].fluid.heat_capacity;
}

/// Film coefficients and the wall temperature that belongs to them.
Status Train::find_wall(Shell& shell) {
  constexpr int most_passes = 21;
  constexpr double settled = 1;  // K
  const double area = apparatus_.geometry.transfer_area, heat = heat_of(shell);
  double wall = (shell.mean(oil) + shell.mean(coolant)) / 2;
  for (int pass = 0; pass < most_passes; ++pass) {
    for (const int s : {oil, coolant}) {
      FluidProperties at_wall;
      if (find_properties(s, wall, at_wall) != 0) return no_properties;
      shell.side[s].wall = {at_wall.density, at_wall.viscosity};
      shell.side[s].wall_temperature = Real(wall);
    }
    Status status;
    find_film_coefficients(apparatus_, duty_.tube_side, Real(heat), shell.side, shell.films, status);
    if (status != 0) return no_properties;
    const bool oil_in_tubes = duty_.tube_side == 1;
    // The tube coefficient counts on the inner surface. Dividing by the area ratio refers it to
    // `transfer_area`: 3000 W/(m² K) at a ratio of 3 become 1000.
    const double to_oil = oil_in_tubes ? shell.films.tube / apparatus_.tube.area_ratio : shell.films.shell;
    const double last = wall;
    // On the way to the solution the heat may ask for more than both sides allow.
    const auto [colder, warmer] = std::minmax({shell.mean(oil), shell.mean(coolant)});
    // Oil temperature less the drop across its film: 50 kW over 20 m² at 500 W/(m² K) are 5 K, so
    // oil at 60 °C gives a wall at 55 °C. The braces in std::minmax make it return values instead
    // of references to temporaries.
    wall = std::clamp(shell.mean(oil) - heat * 1000 / (area * to_oil), colder, warmer);
    // The coefficients kept belong to the temperature tried last, less than 1 K from the new one.
    if (std::abs(wall - last) < settled) return 0;
  }
  return wall_not_settled;
}

/// Share of the largest possible temperature change that a side reaches; `ratio` is its flow heat capacity over the
/// other's.
double side_effectiveness(Int passes, double units, double ratio) {
  // Pure counterflow. Near equal flow heat capacities the general formula tends to 0/0, so its
  // limit takes over: 2 units give 2/3.
  if (passes == 1) {
    if (std::abs(ratio - 1) < 1e-6) return units / (1 + units);
    // For 1 unit at a ratio of 0.5, e is 0.607 and the share 0.393 / 0.697 = 0.565.
    const double e = std::exp((ratio - 1) * units);
    return (1 - e) / (1 - ratio * e);
  }
  // Every other number of passes uses the formula for two tube passes; 1 unit at a ratio of 0.5
  // gives 0.540, less than in counterflow.
  const double root = std::hypot(1, ratio);
  return 2 / (1 + ratio + root / std::tanh(root * units / 2));
}

// Turns the shell's current temperatures into properties, films, overall coefficient and
// effectivenesses, and leaves the temperatures as they are.
Status Train::rate_shell(Shell& shell) {
  // The negated test also stops on NaN. It applies to the coolant whatever its medium.
  if (!(shell.mean(coolant) > 0)) return coolant_freezes;
  for (const int s : {oil, coolant}) {
    SideFlow& side = shell.side[s];
    if (find_properties(s, shell.mean(s), side.fluid) != 0) return no_properties;
    side.temperature = Real(shell.mean(s));
    side.volume_flow = Real(mass_flow_[s] / side.fluid.density);
  }
  // Needs the bulk properties and volume flows set above, which go to the film correlations with
  // the sides.
  if (const Status status = find_wall(shell)) return status;

  const auto& tube = apparatus_.tube;
  const int in_tubes = duty_.tube_side - 1;
  const double inside = duty_.fouling[in_tubes] + 1.0 / shell.films.tube;
  const double outside = duty_.fouling[1 - in_tubes] + 1.0 / shell.films.shell;
  // All resistances refer to the outer surface, so the inner ones are multiplied by the area
  // ratio. Without fouling and wall, 5000 in the tubes at a ratio of 3 and 500 outside give 1 /
  // (0.0006 + 0.002) = 385 W/(m² K).
  shell.overall_k = 1 / (inside * tube.area_ratio + outside + double(tube.wall_thickness) / tube.wall_conductivity);

  double rate[2];  // W/K
  for (const int s : {oil, coolant}) rate[s] = mass_flow_[s] * shell.side[s].fluid.heat_capacity * 1000;
  const double conductance = shell.overall_k * apparatus_.geometry.transfer_area;
  // Each side is based on its own flow, so the ratio may exceed 1.
  for (const int s : {oil, coolant})
    shell.effectiveness[s] =
        side_effectiveness(apparatus_.definition.passes, conductance / rate[s], rate[s] / rate[1 - s]);
  return 0;
}

/// The heat balances of all shells as one linear system. Its unknowns are the oil outlets, then the coolant
/// temperatures at the unknown end of each shell.
Status Train::solve_temperatures() {
  // Unknown i is the oil outlet of shell i. Unknown n + i is its coolant outlet, or its coolant
  // inlet when the train's outlet is the given end.
  const int n = int(shells_.size()), size = 2 * n;
  const bool inlet_given = duty_.rating_unknown[coolant] != unknown::inlet;
  std::vector<double> matrix(std::size_t(size) * std::size_t(size)), right(std::size_t(size), 0.0), x(right);
  const auto add = [&](int row, int column, double value) { matrix[std::size_t(column * size + row)] += value; };
  /// Adds `factor` × a temperature to the left side of a row.
  const auto add_oil_inlet = [&](int row, int shell, double factor) {
    // The oil comes from the next shell. For the last shell it is the train's known inlet, which
    // moves to the right side with its sign changed.
    if (shell + 1 < n) {
      add(row, shell + 1, factor);
    } else {
      right[std::size_t(row)] -= factor * duty_.inlet_temperature[oil];
    }
  };
  const auto add_coolant = [&](int row, int shell, bool outlet, double factor) {
    // With the inlet given, unknown k is the outlet of shell k, so the inlet of shell 0 falls on
    // -1, the given end. With the outlet given, k is the inlet of shell k, and in a train of 3 the
    // outlet of shell 2 falls on 3, again the given end.
    const int unknown = inlet_given ? (outlet ? shell : shell - 1) : (outlet ? shell + 1 : shell);
    if (unknown >= 0 && unknown < n) {
      add(row, n + unknown, factor);
    } else {
      right[std::size_t(row)] -=
          factor * (inlet_given ? duty_.inlet_temperature[coolant] : duty_.outlet_temperature[coolant]);
    }
  };
  // Row i states oil out = oil in - e · (oil in - coolant in), row n + i states coolant out =
  // coolant in + e · (oil in - coolant in), each with its own e. With 0.25 for the oil and inlets
  // of 60 and 20 °C the oil leaves at 50 °C.
  for (int i = 0; i < n; ++i) {
    const auto& e = shells_[std::size_t(i)].effectiveness;
    add(i, i, 1);
    add_oil_inlet(i, i, e[oil] - 1);
    add_coolant(i, i, false, -e[oil]);
    add_coolant(n + i, i, true, 1);
    add_coolant(n + i, i, false, e[coolant] - 1);
    add_oil_inlet(n + i, i, -e[coolant]);
  }
  if (base::solve_linear_system(matrix.data(), right.data(), x.data(), size, size) != 0) return no_properties;

  for (int i = 0; i < n; ++i) {
    Shell& shell = shells_[std::size_t(i)];
    shell.outlet[oil] = x[std::size_t(i)];
    shell.inlet[oil] = i + 1 < n ? x[std::size_t(i + 1)] : duty_.inlet_temperature[oil];
    const auto coolant_at = [&](int unknown, Real given) {
      return unknown >= 0 && unknown < n ? x[std::size_t(n + unknown)] : given;
    };
    shell.inlet[coolant] = coolant_at(inlet_given ? i - 1 : i, duty_.inlet_temperature[coolant]);
    shell.outlet[coolant] = coolant_at(inlet_given ? i : i + 1, duty_.outlet_temperature[coolant]);
  }
  return 0;
}

/// Properties and temperatures in turn until both ends of the train stay.
Status Train::rate() {
  constexpr int most_passes = 80;
  // A film coefficient that jumps between two correlations never settles so closely.
  constexpr double settled = 0.02, good_enough = 0.3;  // K
  for (int pass = 0; pass < most_passes; ++pass) {
    // `coolant_before` is a heat in kW, that of the shell where the coolant leaves the train.
    const double oil_before = shells_.front().outlet[oil], coolant_before = heat_of(shells_.back());
    // All shells are rated on the old temperatures before the system replaces them together.
    for (Shell& shell : shells_)
      if (const Status status = rate_shell(shell)) return status;
    if (const Status status = solve_temperatures()) return status;
    const double heat = heat_of(shells_.back());
    // The first pass is never accepted, as it started without any temperature change. The strict
    // comparison also keeps a heat of 0 from passing.
    if (pass > 0 && std::abs(shells_.front().outlet[oil] - oil_before) < settled &&
        std::abs(heat - coolant_before) < 0.001 * heat)
      return 0;
    // From pass 40 on the oil outlet alone decides.
    if (pass >= most_passes / 2 && std::abs(shells_.front().outlet[oil] - oil_before) < good_enough) return 0;
  }
  return not_solved;
}

/// The flow that brings the coolant to its stated outlet temperature. More than all of the oil's heat cannot be needed.
Status Train::find_coolant_flow() {
  constexpr double close_enough = 0.05, good_enough = 0.5;  // K
  const double inlet = duty_.inlet_temperature[coolant], target = duty_.outlet_temperature[coolant];
  FluidProperties water, warm_oil;
  // Outside this order the target cannot be reached, and a target equal to the inlet would divide
  // by 0 below.
  if (!(target > inlet) || !(duty_.inlet_temperature[oil] > target)) return not_solved;
  if (find_properties(coolant, inlet, water) != 0) return no_properties;
  if (find_properties(oil, duty_.inlet_temperature[oil], warm_oil) != 0) return no_properties;
  // The flow that takes up the oil's heat down to the coolant inlet, with 10 % to spare: 2 kg/s of
  // oil with 2 kJ/(kg K) at 70 °C and water from 20 to 30 °C give 1.1 · 2 · 2 · 50 / (4.19 · 10) =
  // 5.25 kg/s.
  const double most = 1.1 * mass_flow_[oil] * warm_oil.heat_capacity * (duty_.inlet_temperature[oil] - inlet) /
                      (water.heat_capacity * (target - inlet));
  BracketedSecants secants(0, most, most / 2);
  for (int pass = 0; pass < 40; ++pass) {
    mass_flow_[coolant] = secants.x;
    // Each rating starts from the temperatures found with the previous flow. A failure ends the
    // whole search.
    if (const Status status = rate()) return status;
    // Positive when the coolant leaves too cold, that is, with too much flow.
    const double missing = target - shells_.back().outlet[coolant];
    if (std::abs(missing) < (pass < 20 ? close_enough : good_enough)) return 0;
    secants.take(missing);
  }
  return not_solved;
}

Status Train::run() {
  // Comes first because the tube side is used as an array index later.
  if (duty_.tube_side != 1 && duty_.tube_side != 2) return wall_not_settled;
  for (const int s : {oil, coolant}) {
    FluidProperties fluid;
    fluid.density = duty_.density[s];
    // A volume flow needs a density; when the record has none, it is found at the starting
    // temperature of that side.
    if (duty_.flow_kind[s] == flow_kind::volume && !(fluid.density > 0) &&
        find_properties(s, shells_[0].mean(s), fluid) != 0)
      return no_properties;
    mass_flow_[s] = duty_.flow_kind[s] == flow_kind::volume ? double(duty_.flow[s]) * fluid.density : duty_.flow[s];
  }
  if (duty_.rating_unknown[oil] == unknown::flow || !(mass_flow_[oil] > 0)) return no_oil_flow;
  if (duty_.rating_unknown[oil] != unknown::outlet) return not_solved;
  if (duty_.rating_unknown[coolant] == unknown::flow) return find_coolant_flow();
  const bool known =
      duty_.rating_unknown[coolant] == unknown::inlet || duty_.rating_unknown[coolant] == unknown::outlet;
  return known && mass_flow_[coolant] > 0 ? rate() : not_solved;
}

double Train::connection_head() const {
  const double diameter = apparatus_.definition.liquid_nozzle_diameter;
  if (!(diameter > 0)) return 0;
  const double velocity = shells_[0].side[coolant].volume_flow / (3.14 * 0.25 * diameter * diameter);
  // Equals four times v²/2g: 1.5 m/s give 2 · 2.25 / 9.81 = 0.46 m.
  return 2 * velocity * velocity / 9.81;
}

/// K that drive `capacity` kW through the surface of one shell.
Real Train::mean_difference(Real capacity, double overall_k) const {
  // The floor of 1 keeps the result finite for a shell that has no coefficient yet.
  return Real(capacity * 1000 / (std::max(overall_k, 1.0) * apparatus_.geometry.transfer_area));
}

// Properties, coefficients and Reynolds numbers are stored as means, heat and head as sums,
// temperatures from the two ends and velocities from the last shell.
void Train::store(records::SinglePhaseDuty& duty) const {
  const double n = double(shells_.size());
  const auto mean = [&](auto value) {
    double sum = 0;
    for (const Shell& shell : shells_) sum += value(shell);
    return sum / n;
  };
  const auto total = [&](auto value) { return n * mean(value); };
  const bool pascals = records::poller_state.options.pressure_unit_switch == 1;
  for (const int s : {oil, coolant}) {
    const bool in_tubes = duty.tube_side == s + 1;
    duty.density[s] = Real(mean([s](const Shell& x) { return x.side[s].fluid.density; }));
    duty.heat_capacity[s] = Real(mean([s](const Shell& x) { return x.side[s].fluid.heat_capacity; }));
    duty.viscosity[s] = Real(mean([s](const Shell& x) { return x.side[s].fluid.viscosity; }));
    duty.conductivity[s] = Real(mean([s](const Shell& x) { return x.side[s].fluid.conductivity; }));
    duty.film_coefficient[s] = Real(mean([=](const Shell& x) { return in_tubes ? x.films.tube : x.films.shell; }));
    duty.reynolds[s] = Real(mean([s](const Shell& x) { return x.films.reynolds[s]; }));
    duty.velocity[s] = shells_.back().films.velocity[s];
    // Uses the mean density stored just above, so a volume flow times the record's density is
    // again the mass flow.
    duty.flow[s] = Real(duty.flow_kind[s] == flow_kind::volume ? mass_flow_[s] / duty.density[s] : mass_flow_[s]);
    double head = total([s](const Shell& x) { return x.films.head[s]; });
    // Between n shells there are n - 1 connections, counted for the coolant alone.
    if (s == coolant) head += (n - 1) * connection_head();
    duty.pressure_drop[s] = Real(pascals ? head * duty.density[s] * gravity : head);
  }
  duty.inlet_temperature[oil] = Real(shells_.back().inlet[oil]);
  duty.outlet_temperature[oil] = Real(shells_.front().outlet[oil]);
  duty.inlet_temperature[coolant] = Real(shells_.front().inlet[coolant]);
  duty.outlet_temperature[coolant] = Real(shells_.back().outlet[coolant]);
  duty.capacity = Real(total([this](const Shell& x) { return heat_of(x); }));
  duty.overall_k = Real(std::max(1.0, mean([](const Shell& x) { return x.overall_k; })));
  // The formula knows the surface of one shell, so n times the coefficient stands for n shells.
  duty.mean_temperature_difference = mean_difference(duty.capacity, n * duty.overall_k);
  std::ranges::copy(apparatus_.geometry.nozzle_velocity, duty.nozzle_velocity);
}

std::vector<TrainShell> Train::list_shells() {
  std::vector<TrainShell> list;
  for (const Shell& shell : shells_) {
    NozzleFlows nozzles;
    nozzles.tube_side = duty_.tube_side;
    TrainShell row;
    for (const int s : {oil, coolant}) {
      const FluidProperties& fluid = shell.side[s].fluid;
      nozzles.flow[s] = shell.side[s].volume_flow;
      nozzles.density[s] = fluid.density;
      row.fouling[s] = duty_.fouling[s];
      row.fluid[s] = {fluid.heat_capacity, fluid.density, fluid.conductivity, fluid.viscosity};
      row.head[s] = row.head_again[s] = shell.films.head[s];
      row.pressure_drop[s] = Real(shell.films.head[s] * fluid.density * gravity / 1000);
    }
    // Each round overwrites the velocities in `apparatus_`, so they are copied into the row at
    // once.
    report_nozzle_finding(rating_slot(position_), find_nozzle_velocities(apparatus_, nozzles));
    std::ranges::copy(apparatus_.geometry.nozzle_velocity, row.nozzle_velocity);
    row.position = Int(position_);
    row.tube_side = duty_.tube_side;
    row.oil = solution_.oil;
    row.oil_reference_temperature = duty_.reference_temperature[oil];
    row.oil_companion_value = duty_.companion_value[oil];
    row.coolant = duty_.medium[coolant];
    row.coolant_reference_temperature = duty_.reference_temperature[coolant];
    row.coolant_companion_value = duty_.companion_value[coolant];
    row.capacity = Real(heat_of(shell));
    row.oil_flow = shell.side[oil].volume_flow;
    row.oil_inlet = Real(shell.inlet[oil]);
    row.oil_outlet = Real(shell.outlet[oil]);
    row.coolant_flow = shell.side[coolant].volume_flow;
    row.coolant_inlet = Real(shell.inlet[coolant]);
    row.coolant_outlet = Real(shell.outlet[coolant]);
    row.shell_coefficient = shell.films.shell;
    row.tube_coefficient = shell.films.tube;
    row.overall_k = Real(shell.overall_k);
    row.mean_temperature_difference = mean_difference(row.capacity, shell.overall_k);
    row.coolant_velocity = shells_.back().films.velocity[coolant];
    row.oil_velocity = shells_.back().films.velocity[oil];
    row.coolant_reynolds = shell.films.reynolds[coolant];
    row.oil_reynolds = shell.films.reynolds[oil];
    list.push_back(row);
  }
  return list;
}

}  // namespace

void rate_oil_cooler_train(Int shells, Int refrigerant, Position position, records::SinglePhaseDuty& duty,
                           Int& first_record, Status& status) {
  status = not_solved;
  if (shells < 2 || shells > most_shells) {
    // An empty group still moves the header on, so `first_record` is the number after the last
    // shell and no earlier train is taken for this one.
    first_record = append_train(position, {});
    return;
  }
  Train train(shells, refrigerant, position, duty);
  status = train.run();
  // Listed even after a failure, with whatever the shells had reached; the duty changes on status
  // 0 only.
  first_record = append_train(position, train.list_shells());
  if (status == 0) train.store(duty);
}

}  // namespace exchanger
