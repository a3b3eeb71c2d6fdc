/*
 * Rates the compressor of a package at the main oil flow on which the oil valve and the compressor
 * agree. RateMainInjectionFlow tries a mass flow; rate_once passes gas, oil cooling and oil supply
 * from the PackageRecord to its compressor record, rates that, and brings the discharge state
 * back. The flow that the compressor took is compared with the trial, and the next trial is sought
 * between the limits found so far. With liquid injection, SetLiquidInjectionPort settles the port
 * on the way.
 */
#include <cmath>

#include "kesto/compressor_rating.h"
#include "kesto/crossing_estimate.h"
#include "kesto/diagnostics.h"
#include "kesto/oil_circuit.h"
#include "kesto/oil_streams.h"
#include "kesto/rating_states.h"
#include "kesto/valve_flow.h"

namespace kesto {
namespace {

constexpr std::string_view title = "Message from ScrewPackageRate_Ref";

/// psi
double needed_difference(InjectionDifferential differential) {
  // For any differential but the two named, 0 is enough, so a port at the very pressure of the
  // liquid still passes.
  if (differential == InjectionDifferential::psi_60) return 60;
  return differential == InjectionDifferential::psi_25 ? 25 : 0;
}

InjectionPort choose_port(const PackageRecord& package, double k) {
  // This arrangement gets port 8 without regard to pressures or to the port choice.
  if (package.arrangement == Arrangement::first) return InjectionPort::port_8;
  const auto pressure = [&](InjectionPort port) { return port_pressure(package.compressor, port, k); };
  const auto takes_liquid = [&](InjectionPort port) {
    return package.liquid.p - pressure(port) >= needed_difference(package.injection_differential);
  };
  // Port 8 is tried first, then 4, 2 and 1, and the first that fits wins. With liquid at 200 psia
  // and 60 psi needed, port 8 at 150 fails, while port 4 at 130 passes. A lower port whose
  // pressure is not above 0 is skipped.
  const PortChoice choice = package.port_choice;
  if ((choice == PortChoice::automatic || choice == PortChoice::port_8_only) && takes_liquid(InjectionPort::port_8))
    return InjectionPort::port_8;
  if (choice == PortChoice::automatic || choice == PortChoice::lower_ports)
    for (const InjectionPort port : {InjectionPort::port_4, InjectionPort::port_2, InjectionPort::port_1})
      if (pressure(port) > 0 && takes_liquid(port)) return port;
  return InjectionPort::none;
}

Status connect_gas(PackageRecord& package) {
  CompressorRatingRecord& c = package.compressor;
  c.refrigerant = package.refrigerant;
  c.arrangement = package.arrangement;
  c.drive_speed = package.drive_speed;
  c.load = package.load;
  c.side_flow = package.side_flow_sent;
  c.side_flange = package.side_gas;
  c.liquid = package.liquid;
  // The compressor must overcome the losses behind it: 200 psia in the package with drops of 2 and
  // 1 psi make 203 here.
  c.discharge.p = package.discharge.p + package.discharge_valves.drop + package.discharge_extra_drop;
  c.suction = package.suction;
  // Without a drop the copied state is already right. With one the gas is throttled: its enthalpy
  // stays, and the rest of the state is found again at the lower pressure.
  if (package.suction_valves.drop == 0) return 0;
  c.suction.p -= package.suction_valves.drop;
  return find_state(c.refrigerant, Given::gas_ph, c.suction, {title, "RurProp (SHgivenPH) returned error #"});
}

Status connect_oil_cooling(PackageRecord& package) {
  CompressorRatingRecord& c = package.compressor;
  c.oil = package.oil;
  c.oil_cooling = package.oil_cooling;
  // Clears the flow of an earlier rating, which would otherwise remain when no liquid is injected.
  c.injection_flow = 0;
  if (package.oil_cooling == OilCooling::liquid_injection) {
    c.main_oil.temperature = c.bearing_oil.temperature = package.injection_target;
    c.injection_flow = package.injection_flow;
    return SetLiquidInjectionPort(package);
  }
  const bool uncooled = package.oil_cooling == OilCooling::none;
  c.main_oil.temperature = uncooled ? package.uncooled_oil_temperature : package.main_oil_temperature;
  c.bearing_oil.temperature = uncooled ? package.uncooled_oil_temperature : package.bearing_oil_temperature;
  return 0;
}

// False just for a regulated supply without circuit iteration. The flow is then given, and
// RateMainInjectionFlow is done after one rating.
bool meters_by_orifice(const PackageRecord& package) {
  return !package.regulated_oil_supply || package.oil_circuit_iteration;
}

void connect_oil_supply(const PackageTables& tables, PackageRecord& package) {
  CircuitValve& valve = package.oil_valve;
  valve.inlet_pressure = package.oil_supply_pressure;
  valve.oil_temperature = package.main_oil_temperature;
  OilValveDrop(valve, package.oil);

  CompressorRatingRecord& c = package.compressor;
  // The valve throttles the main oil alone; the bearings get the full supply pressure.
  c.main_oil.supply_pressure = valve.outlet_pressure;
  c.bearing_oil.supply_pressure = package.oil_supply_pressure;
  c.oil_flow_type = meters_by_orifice(package) ? OilFlowType::by_orifice : OilFlowType::given;
  if (c.oil_flow_type == OilFlowType::by_orifice) return;
  GetOrificeSize(tables, c);
  find_oil_properties(c);
  estimate_oil_flows(c);
}

/// With the mass flow that the oil valve holds.
Status rate_once(const PackageTables& tables, PackageRecord& package) {
  // The gas comes first, because the choice of the injection port within connect_oil_cooling reads
  // the suction state set here.
  if (const Status status = connect_gas(package)) return status;
  if (const Status status = connect_oil_cooling(package)) return status;
  connect_oil_supply(tables, package);
  if (const Status status = rate_compressor(tables, package.compressor)) return status;
  package.side_flow_taken = package.compressor.side_flow;
  package.discharge.t = package.compressor.discharge.t;
  // The temperature comes from the compressor, but the pressure stays that of the package, behind
  // the drops, so the rest of the state has to be found again.
  return find_state(package.refrigerant, Given::gas_tp, package.discharge,
                    {title, "RurProp (SHgivenTP) returned error #"});
}

}  // namespace

Status SetLiquidInjectionPort(PackageRecord& package) {
  if (package.port_choice == PortChoice::given) return 0;
  CompressorRatingRecord& c = package.compressor;
  kestofluids::VapourProperties gas;
  if (const Status status = find_gas_properties(package.refrigerant, c.suction, gas)) return status;
  c.injection_port = choose_port(package, gas.cp_cv);
  if (c.injection_port != InjectionPort::none) return 0;
  show_message("Message from SetLiquidInjectionPort",
               "There is not enough pressure differential to use \rliquid injection oil cooling for the given "
               "conditions\rand / or compressor configuration!");
  return rating_status::failed;
}

Status RateMainInjectionFlow(const PackageTables& tables, PackageRecord& package) {
  constexpr double water_density = 62.4;  // lbm/ft³: no oil is denser, so no more can pass
  const CompressorRatingRecord& c = package.compressor;
  CircuitValve& valve = package.oil_valve;
  double low = 0;
  // The upper limit of the search, against a back pressure of 1.5 times suction: 200 psia of
  // supply and 40 of suction leave 140 psi over the valve.
  double high =
      LiquidValveFlow(valve.law, water_density, package.oil_supply_pressure - 1.5 * package.suction.p) * water_density;
  CrossingHistory history;
  valve.mass_flow = 100;
  for (int pass = 1; pass <= 50; ++pass) {
    if (const Status status = rate_once(tables, package)) return status;
    // Nothing is left to search when the flow is given, or when the supply pressure does not
    // exceed the one at which the oil port passes no flow.
    if (!meters_by_orifice(package) || package.oil_supply_pressure <= c.oil_port_no_flow.p) return 0;

    // A larger trial loses more pressure in the valve, so the compressor takes less, and the two
    // flows meet. If 100 is tried and 140 taken, 100 becomes the low limit; if 60 is taken, it
    // becomes the high one.
    const double trial = valve.mass_flow, taken = c.main_oil.mass_flow;
    if (taken > 0 && std::abs(taken - trial) <= 0.1) return 0;
    (trial < taken ? low : high) = trial;
    if (taken > 0) history.add({trial, valve.outlet_pressure}, {taken, c.main_oil.supply_pressure});
    // With no flow taken there is no point to estimate from, so the range is halved: from 100 with
    // a low limit of 0 to 50.
    valve.mass_flow = taken > 0 ? history.CrossingEstimate(low, high) : (low + high) / 2;
  }
  show_message(title, "Iterations exceed 50 while iterating on main injection flow!");
  return rating_status::failed;
}

}  // namespace kesto
