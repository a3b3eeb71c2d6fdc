/*
 * Rates a compressor package by nested iteration on one PackageRecord. The configuration fills the
 * record from the tables; then the outer loop settles the drops of the gas valves, the loop inside
 * it the oil cooling, and rate_with_oil_circuit rates the compressor for each pass. The loops hand
 * values on through the record alone, so every pass starts from what the last one left there. A
 * failed rating step ends the whole rating and leaves the record partly updated. The oil cooling
 * loads come last because they need the settled discharge state.
 */
#include "kesto/package_rating.h"

#include <algorithm>
#include <cmath>

#include "kesto/diagnostics.h"
#include "kesto/discharge_state.h"
#include "kesto/oil_circuit.h"
#include "kesto/rating_states.h"
#include "kesto/us_units.h"
#include "kesto/valve_flow.h"

namespace kesto {
namespace {

// ---- configuration ----

void configure_bare_compressor(PackageRecord& package) {
  package.suction_valves.option = package.discharge_valves.option = ValveOption::none;
  package.oil_circuit_iteration = false;
  package.oil_circuit_target = 0;
  package.regulated_oil_supply = true;
  package.oil_valve.name = package.relief_valve.name = no_valve;
  package.relief_valve.setting = package.pump.rated_flow = 0;
}

bool is_offered(const ValveSet& set, const std::string& side) {
  if (std::ranges::count(set.valves, "NA", &ValveRecord::name) == 0) return true;
  show_message("Message from PackageConfiguration", "Unsupported " + side + " valve option");
  return false;
}

Status configure_standard_package(const PackageTables& tables, PackageRecord& package) {
  if (const Status status = PackageDataBase(tables, package)) return status;
  if (!is_offered(package.suction_valves, "suction") || !is_offered(package.discharge_valves, "discharge"))
    return rating_status::row_not_found;
  // Both valves of a set need their constants before they are combined; find_valve_drops later
  // works with the combined law alone.
  for (ValveSet* set : {&package.suction_valves, &package.discharge_valves}) {
    for (ValveRecord& valve : set->valves) ValveDataBase(tables, valve);
    CombineValves(*set);
  }
  // The Cv of the table is kept apart, since the one in the valve's law is its working value and
  // may move away from it.
  ValveDataBase(tables, package.oil_valve);
  package.oil_valve_table_cv = package.oil_valve.law.cv;
  // The lookup replaces the whole law, so the setting must go into fixed_drop after it or be lost.
  ValveDataBase(tables, package.relief_valve);
  package.relief_valve.law.fixed_drop = package.relief_valve.setting;
  return 0;
}

void take_motor_speed(PackageRecord& package) {
  if (package.frequency == Frequency::variable) return;
  if (package.frequency != Frequency::hz_60 && package.frequency != Frequency::hz_50) {
    show_message("Problem in PackageConfiguration", "Unknown electrical frequency option");
    return;
  }
  const bool at_60_hz = package.frequency == Frequency::hz_60;
  // Each speed lies a little below the synchronous one, 3600 or 3000 for two poles and 1800 or
  // 1500 for four, because an induction motor slips under load.
  if (package.poles == Poles::two) package.drive_speed = at_60_hz ? 3550 : 2950;
  if (package.poles == Poles::four) package.drive_speed = at_60_hz ? 1750 : 1450;
}

// ---- oil cooling ----

constexpr std::string_view cooling_title = "Message from RateScrewPkgWithLIOC";
// It serves both as the accuracy of the injection target and as the margin by which an oil stream
// must exceed the discharge before it counts as too hot.
constexpr double temperature_tolerance = 0.1;  // °F

/// lbm/min of liquid that bring all that enters to the state `target`. Main and bearing oil come at its temperature.
double InjectionFlowBalance(const CompressorRatingRecord& c, const State& target) {
  // Liquid that is already at the target enthalpy takes up no heat, and the balance would divide
  // by 0.
  if (c.liquid.h == target.h) return 0;
  const double oil_rise = caloric_oil_properties(c.oil, target.t).enthalpy - c.suction_oil.properties.enthalpy;
  // Negative when the shaft power brings more heat than the streams take up on their way to the
  // target. The liquid lies below the target as well, so the quotient is positive: -6000 Btu/min
  // over -500 Btu/lbm gives 12 lbm/min. Heat that is really lacking makes it negative, and the
  // flow becomes 0.
  const double heat_lacking = oil_rise * c.suction_oil.mass_flow + (target.h - c.side_flange.h) * c.side_flow +
                              (target.h - c.suction.h) * c.suction_flow - c.power * btu_per_min_per_hp;
  return std::max(0.0, heat_lacking / (c.liquid.h - target.h));
}

Status adjust_injection(PackageRecord& package, int pass) {
  const CompressorRatingRecord& c = package.compressor;
  StateSequence states(package.refrigerant, cooling_title);
  const State target =
      states.find("gas at the injection target", Given::gas_tp, {.t = package.injection_target, .p = c.discharge.p});
  if (states.status() != 0) return states.status();
  const double balanced = InjectionFlowBalance(c, target);
  // The ninth pass is the first that goes only half way: a flow of 10 and a balance of 14 then
  // give 12.
  constexpr int usual_passes = 8;  // later on the whole step only leads back and forth over the solution
  package.injection_flow = pass > usual_passes ? (package.injection_flow + balanced) / 2 : balanced;
  // Without injection the old target could not be met and the loop would run to its limit. The
  // caller's target is overwritten.
  if (package.injection_flow == 0) package.injection_target = uncooled_discharge(c).t;  // it never gets that hot
  return 0;
}

/// An oil cooler does not heat. True when a stream has been hotter than the discharge.
bool lower_oil_temperatures(PackageRecord& package) {
  const CompressorRatingRecord& c = package.compressor;
  const bool main_too_hot = c.main_oil.temperature > c.discharge.t + temperature_tolerance;
  const bool bearing_too_hot = c.bearing_oil.temperature > c.discharge.t + temperature_tolerance;
  if (!main_too_hot && !bearing_too_hot) return false;
  // The discharge itself is warmed by that oil, and would lead it down only in small steps.
  const double reachable = std::min(c.discharge.t, uncooled_discharge(c).t);
  // Only the settings of the package change here. The compressor's streams still hold the old
  // temperatures until the caller rates again.
  if (main_too_hot) package.main_oil_temperature = reachable;
  if (bearing_too_hot) package.bearing_oil_temperature = reachable;
  return true;
}

Status RateScrewPkgWithLIOC(const PackageTables& tables, PackageRecord& package) {
  package.injection_flow = 0;
  // Each pass rates first and checks afterwards, so a return of 0 leaves results that belong to
  // the flow and temperatures just checked. The first pass runs without injection and gives
  // adjust_injection its first heat balance.
  for (int pass = 1; pass <= 50; ++pass) {
    if (const Status status = rate_with_oil_circuit(tables, package)) return status;
    if (package.oil_cooling != OilCooling::liquid_injection) {
      if (!lower_oil_temperatures(package)) return 0;
      continue;
    }
    if (std::abs(package.compressor.discharge.t - package.injection_target) <= temperature_tolerance) return 0;
    if (const Status status = adjust_injection(package, pass)) return status;
  }
  show_message(cooling_title, "Iterations exceed 50!");
  return rating_status::failed;
}

void find_oil_cooling_loads(PackageRecord& package) {
  CompressorRatingRecord& c = package.compressor;
  // The injected liquid carries the whole load as it warms to the discharge enthalpy, so the oil
  // streams get none.
  if (package.oil_cooling == OilCooling::liquid_injection) {
    package.injection_load = (c.discharge.h - package.liquid.h) * package.injection_flow * kbtu_per_h_per_btu_per_min;
    package.oil_cooling_load = package.injection_load;
    package.main_oil_load = package.bearing_oil_load = 0;
    return;
  }
  const auto enthalpy = [&](double t) { return caloric_oil_properties(package.oil, t).enthalpy; };
  const auto load = [&](OilStream& stream, double& package_temperature) {
    // The loop before accepts a stream up to 0.1 °F above the discharge. Cutting it back here
    // keeps the load from turning slightly negative: 180.06 against 180.00 °F gives 0.
    if (stream.temperature > c.discharge.t) package_temperature = stream.temperature = c.discharge.t;
    return (enthalpy(c.discharge.t) - enthalpy(stream.temperature)) * stream.mass_flow * kbtu_per_h_per_btu_per_min;
  };
  package.main_oil_load = load(c.main_oil, package.main_oil_temperature);
  package.bearing_oil_load = load(c.bearing_oil, package.bearing_oil_temperature);
  package.oil_cooling_load = package.main_oil_load + package.bearing_oil_load;
}

// ---- gas valves ----

bool has_valves(const ValveSet& set) {
  return set.option == ValveOption::first || set.option == ValveOption::second;
}

// Start values for the first pass, when no volume flow is known yet; a suction pressure of 40
// gives a drop of 2. The extra discharge drop is set only here and holds for all later passes.
void guess_valve_drops(PackageRecord& package) {
  const bool discharge_valves = has_valves(package.discharge_valves);
  package.suction_valves.drop = has_valves(package.suction_valves) ? 0.05 * package.suction.p : 0;
  package.discharge_valves.drop = discharge_valves ? 0.01 * package.discharge.p : 0;
  package.discharge_extra_drop = !discharge_valves ? 0 : package.arrangement == Arrangement::first ? 4 : 2;
}

void find_valve_drops(PackageRecord& package) {
  const auto find = [](ValveSet& set, double volume_flow, const State& flange) {
    if (has_valves(set)) set.drop = GasValveDrop(set.combined, volume_flow, 1 / flange.v, flange.p);
  };
  find(package.suction_valves, package.compressor.suction_volume_flow, package.suction);
  find(package.discharge_valves, package.compressor.discharge_volume_flow, package.discharge);
}

Status rate_with_valves(const PackageTables& tables, PackageRecord& package) {
  // References, so they show the new drops after each update of the record.
  const double &suction_drop = package.suction_valves.drop, &discharge_drop = package.discharge_valves.drop;
  // Starting from 0 lets a package without gas valves finish after one pass, as its drops are 0
  // too.
  double last_suction_drop = 0, last_discharge_drop = 0;
  for (int pass = 1; pass <= 50; ++pass) {
    if (pass == 1)
      guess_valve_drops(package);
    else
      find_valve_drops(package);
    if (const Status status = RateScrewPkgWithLIOC(tables, package)) return status;
    if (std::abs(suction_drop - last_suction_drop) <= 0.005 && std::abs(discharge_drop - last_discharge_drop) <= 0.005)
      return 0;
    last_suction_drop = suction_drop;
    last_discharge_drop = discharge_drop;
  }
  show_message("Message from PCKGRATE", "Suction or Discharge Valve Iterations exceeded 50!");
  return 0;
}

}  // namespace

Status PackageConfiguration(const PackageTables& tables, PackageRecord& package) {
  if (package.index == no_standard_package)
    configure_bare_compressor(package);
  else if (const Status status = configure_standard_package(tables, package))
    return status;
  // This has to follow the table lookup, which sets the number of poles.
  if (!package.speed_given) take_motor_speed(package);
  return 0;
}

bool OilPumpRule(const PackageRecord& package) {
  switch (package.pump.option) {
    case PumpOption::none:
    case PumpOption::prelube:
      return false;
    case PumpOption::cycling:
    case PumpOption::prelube_and_cycling:
      // With a discharge of 180 and a suction of 80 the difference is 180 - 120 = 60 and the pump
      // rests; a suction of 90 gives exactly 45 and it runs.
      return package.discharge.p - 1.5 * package.suction.p <= 45;
    case PumpOption::full_time:
      return true;
  }
  return package.pump.running;
}

Status rate_between_flanges(const PackageTables& tables, PackageRecord& package) {
  if (const Status status = PackageConfiguration(tables, package)) return status;
  package.compressor.family = package.family;
  package.compressor.model = package.model;
  // Family and model are copied after the configuration because a standard package replaces them,
  // and the geometry is looked up by them.
  if (const Status status = GetCompGeom(tables, package.compressor)) return status;
  package.pump.running = OilPumpRule(package);
  if (const Status status = rate_with_valves(tables, package)) return status;
  find_oil_cooling_loads(package);
  return 0;
}

}  // namespace kesto
