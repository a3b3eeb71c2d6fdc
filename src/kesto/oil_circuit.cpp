/*
 * Settles the oil circuit of a package around the rating of its compressor. In each pass of
 * ScrewPackageRate_Ref, supply_oil works out the pressures from the latest discharge state,
 * RateMainInjectionFlow rates the compressor with them, and the result then moves the temperature
 * of uncooled oil, the opening of the oil valve or the rise of the pump. CircuitSetting changes
 * the caller's PackageRecord and keeps the limits of its searches between passes, so one object
 * has to serve the whole rating.
 */
#include "kesto/oil_circuit.h"

#include <cmath>

#include "kesto/crossing_estimate.h"
#include "kesto/diagnostics.h"
#include "kesto/discharge_state.h"
#include "kesto/oil_streams.h"
#include "kesto/valve_flow.h"

namespace kesto {
namespace {

// Guesses to start from, because the oil supply is worked out before the first rating has given a
// discharge temperature.
constexpr double first_discharge_temperature = 170, first_uncooled_oil_temperature = 185;  // °F
constexpr double circuit_drop = 5 + 5;  // psi, of the two elements between the pump and the bearings
// psi, the upper limit when the pump search begins.
constexpr double highest_pump_rise = 300;

void ReliefValveState(ReliefValve& valve, const OilPump& pump, Int oil) {
  valve.inlet_pressure = pump.outlet_pressure;
  valve.outlet_pressure = pump.inlet_pressure;
  valve.open = pump.running && valve.inlet_pressure - valve.outlet_pressure >= valve.setting;
  // A closed valve keeps the mass_flow of an earlier pass, which is why adjust_pump looks at open
  // before it counts that flow.
  if (!valve.open) return;
  valve.oil_temperature = pump.oil_temperature;
  OilValveFlow(valve, oil);
}

double supply_pressure(const PackageRecord& package) {
  // A pump outlet at 210 psia gives a supply of 200.
  if (!package.regulated_oil_supply) return package.pump.outlet_pressure - circuit_drop;
  // A regulated supply follows the discharge pressure alone: at 200 psia it is 185.5 without the
  // pump, and 235 or 225 with it.
  if (!package.pump.running) return package.discharge.p - 14.5;
  return package.discharge.p + (package.arrangement == Arrangement::first ? 35 : 25);
}

/// Sets the oil valve and the pump pressure, one step after each rating of the compressor.
class CircuitSetting {
 public:
  // The table value is the valve wide open, so the searches can throttle it but not open it
  // further.
  explicit CircuitSetting(PackageRecord& package) : package_(package), cv_high_(package.oil_valve_table_cv) {
    package.discharge.t = package.pump.oil_temperature = first_discharge_temperature;
    package.oil_valve.law.cv = package.oil_valve_table_cv;
    start_pump_search();
  }

  /// The pressures of the circuit from the separator to the compressor.
  void supply_oil() {
    OilPump& pump = package_.pump;
    if (pump.running) {
      pump.volume_flow = pump.rated_flow;
      pump.mass_flow = pump.volume_flow * caloric_oil_properties(package_.oil, pump.oil_temperature).density;
      // The middle of the range, so half the table value at first. A new start makes the present
      // value the upper limit: from a table value of 40 the valve goes to 20, then to 10.
      package_.oil_valve.law.cv = (cv_low_ + cv_high_) / 2;
    } else {
      // Without a rise the outlet pressure below equals the inlet pressure, and nothing is left
      // over from a time when the pump ran.
      pump.rise = pump.volume_flow = pump.mass_flow = 0;
    }
    pump.inlet_pressure = package_.discharge.p + package_.discharge_valves.drop;
    pump.outlet_pressure = pump.inlet_pressure + pump.rise;
    pump.oil_temperature = package_.discharge.t;
    ReliefValveState(package_.relief_valve, pump, package_.oil);
    package_.oil_supply_pressure = supply_pressure(package_);
  }

  enum class Step { settled, taken, started_anew };

  Step adjust() {
    const CompressorRatingRecord& c = package_.compressor;
    if (c.main_oil.mass_flow - RequiredMainOilFlow(c) <= 0.1) return Step::settled;  // it must not get less
    if (c.oil_cooling == OilCooling::liquid_injection) return Step::settled;         // the liquid holds the temperature
    const double table_cv = package_.oil_valve_table_cv;
    const bool wide_open = std::abs(package_.oil_valve.law.cv - table_cv) / table_cv <= 0.001;
    // The valve is fully open and the discharge is still no cooler than the target, so there is no
    // more oil to give.
    if (wide_open && package_.oil_circuit_target <= package_.discharge.t) return Step::settled;
    return package_.pump.running ? adjust_pump() : adjust_valve();
  }

 private:
  Step adjust_valve() {
    const double target = package_.oil_circuit_target, reached = package_.discharge.t;
    if (std::abs(target - reached) / target <= 0.001) return Step::settled;
    // More oil cools the discharge. If 170 °F is reached against a target of 180, too much oil
    // passes, and the present cv becomes the upper limit.
    double& cv = package_.oil_valve.law.cv;
    (target > reached ? cv_high_ : cv_low_) = cv;
    history_.add({reached, cv}, {target, cv});
    cv = history_.CrossingEstimateY(cv_low_, cv_high_);
    return Step::taken;
  }

  Step adjust_pump() {
    OilPump& pump = package_.pump;
    const ReliefValve& relief = package_.relief_valve;
    // What the relief valve sends back to the pump inlet does not reach the compressor.
    const double delivered = pump.mass_flow - (relief.open ? relief.mass_flow : 0);
    const double taken = package_.compressor.main_oil.mass_flow + package_.compressor.bearing_oil.mass_flow;
    if (std::abs(taken - delivered) <= 0.001 * delivered) return Step::settled;
    if (pump.rise < 0.1) {  // the compressor takes more than the pump has at any pressure: throttle it
      cv_high_ = package_.oil_valve.law.cv;
      start_pump_search();
      return Step::started_anew;
    }
    (taken <= delivered ? rise_low_ : rise_high_) = pump.rise;
    // A higher rise drives more oil into the compressor. If it takes 90 of 100 delivered at a rise
    // of 79.9, that rise becomes the low limit, and with 300 as the high one the next is 189.95.
    pump.rise = (rise_low_ + rise_high_) / 2;
    return Step::taken;
  }

  // Starts just below the relief setting, where that valve is still closed. The limits go back to
  // the full range, since those found with another valve opening no longer hold.
  void start_pump_search() {
    package_.pump.rise = package_.relief_valve.setting - 0.1;
    rise_low_ = 0;
    rise_high_ = highest_pump_rise;
  }

  PackageRecord& package_;
  double cv_low_ = 0, cv_high_;
  double rise_low_ = 0, rise_high_ = 0;
  CrossingHistory history_;
};

/// Oil that is not cooled comes back as hot as it has left. True when it has been brought nearer to that.
bool follow_discharge_temperature(PackageRecord& package) {
  const CompressorRatingRecord& c = package.compressor;
  // Within 0.05 °F the oil counts as settled.
  if (c.oil_cooling != OilCooling::none || std::abs(c.discharge.t - c.main_oil.temperature) <= 0.05) return false;
  package.uncooled_oil_temperature = uncooled_discharge(c).t;
  return true;
}

}  // namespace

Status ScrewPackageRate_Ref(const PackageTables& tables, PackageRecord& package) {
  CircuitSetting setting(package);
  package.uncooled_oil_temperature = first_uncooled_oil_temperature;
  int new_starts_left = 10;  // each halves the oil valve
  for (int pass = 1; pass <= 50; ++pass) {
    setting.supply_oil();
    if (const Status status = RateMainInjectionFlow(tables, package)) return status;
    // The oil temperature settles first; a valve or pump adjusted before that would answer to a
    // rating with the wrong oil. These passes count towards the 50 as well.
    if (follow_discharge_temperature(package)) continue;
    // With no iteration asked for, a regulated supply is finished here, as its pressure does not
    // depend on the pump's rise.
    if (!package.oil_circuit_iteration) {
      if (package.regulated_oil_supply) return 0;
      show_message("Message from Package_Pump_Iter", "I am not sure how to handle the loop control here!");
      return rating_status::loop_control_undefined;
    }
    const CircuitSetting::Step step = setting.adjust();
    if (step == CircuitSetting::Step::settled) return 0;
    // Setting pass to 0 gives the new pump search its full 50 passes. Once the ten starts are used
    // up the count runs on, so the loop is sure to end.
    if (step == CircuitSetting::Step::started_anew && new_starts_left-- > 0) pass = 0;
  }
  show_message("Message from ScrewPackageRate_Ref",
               "Iterations exceed 50 while iterating on pump pressure or main injection Cv!");
  return rating_status::failed;
}

}  // namespace kesto
