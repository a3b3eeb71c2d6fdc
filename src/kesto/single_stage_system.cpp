/*
 * Rates a refrigeration circuit with one compression stage, from evaporator and condenser
 * temperatures to capacity and heat rejection. `set_up` finds the states that do not depend on the
 * compressor and gives the package its flange conditions. The package is then rated once without
 * side gas, which yields the suction flow that `SidePortBalance` starts from when there is an
 * economizer or a side load. The balance rates the package again in each pass, and the results are
 * read from its last one. All steps share the system record, and a status other than 0 ends the
 * rating.
 */
#include "kesto/single_stage_system.h"

#include <algorithm>
#include <cmath>

#include "base/formatter.h"
#include "kesto/crossing_estimate.h"
#include "kesto/diagnostics.h"
#include "kesto/package_rating.h"
#include "kesto/rating_progress.h"
#include "kesto/rating_states.h"
#include "kesto/us_units.h"
#include "kestofluids/ruroduru_files.h"

namespace kesto {
namespace {

constexpr std::string_view title = "Error in RateSingleStage";

// ---- the states that do not depend on the compressor ----

Status check_fluids(const SystemRatingRecord& system) {
  OilProperties oil;
  // Only an oil that is not available stops the rating here; other outcomes of the lookup let it
  // go on.
  if (look_up_oil(system.package.oil, system.package.main_oil_temperature, oil) == oil_not_available)
    return rating_status::failed;
  const Status status = kestofluids::select_refrigerant(system.refrigerant);
  if (status == kestofluids::state_status::unknown_refrigerant)
    show_message(title, "Unknown refrigerant index " + std::to_string(system.refrigerant) + ".");
  return status;
}

// Follows the gas from the dew point to the compressor. An evaporator at -10 °F with 10 °F of
// superheat and 5 °F more in the line gives 0 °F at the outlet and 5 °F at the compressor, where
// the pressure is also lower by the line drop.
void set_up_evaporator(StateSequence& states, const std::string& name, Evaporator& e) {
  e.dew = states.find(name + " vapour", Given::dew_t, {.t = e.temperature});
  e.outlet = states.find(name + " outlet", Given::gas_tp, {.t = e.temperature + e.superheat, .p = e.dew.p});
  e.line_end = states.find(name + " gas at the compressor", Given::gas_tp,
                           {.t = e.outlet.t + e.line_superheat, .p = e.outlet.p - e.line_drop});
}

void set_up_condenser(StateSequence& states, Condenser& c) {
  c.bubble = states.find("condensing liquid", Given::bubble_t, {.t = c.temperature});
  c.dew = states.find("condensing vapour", Given::dew_p, {.p = c.bubble.p});
  // Subcooled liquid is taken as saturated liquid of its own temperature: 95 °F with 10 °F of
  // subcooling is looked up at 85 °F. That lookup gives a lower pressure, so pressure and volume
  // are put back to those of condensation.
  c.liquid = states.find("subcooled liquid", Given::bubble_t, {.t = c.temperature - c.subcooling});
  c.liquid.p = c.bubble.p;
  c.liquid.v = c.bubble.v;
}

Status set_up(SystemRatingRecord& system) {
  if (const Status status = check_fluids(system)) return status;
  StateSequence states(system.refrigerant, title);
  set_up_evaporator(states, "evaporator", system.evaporator);
  set_up_condenser(states, system.condenser);
  if (Evaporator& side = system.side_load; side.capacity > 0) {
    set_up_evaporator(states, "side load", side);
    // The side load is fed with condenser liquid, whose enthalpy does not change in the expansion
    // to the pressure of the side load.
    side.inlet = states.find("side load inlet", Given::mixture_ph, {.p = side.dew.p, .h = system.condenser.liquid.h});
  }
  // One test is enough for all the states above, because the sequence stops at its first failure.
  // It has to come before the package receives any of them.
  if (states.status() != 0) return states.status();

  PackageRecord& package = system.package;
  package.liquid = system.condenser.liquid;
  package.suction = system.evaporator.line_end;
  package.discharge.p = system.condenser.bubble.p + system.condenser.line_drop;
  package.side_flow_sent = package.side_flow_taken = 0;
  if (package.discharge.p > package.suction.p) return 0;
  show_message(title, "The discharge pressure is not above the suction pressure.");
  return rating_status::failed;
}

/// Btu/lbm
double refrigerating_effect(const Evaporator& evaporator) {
  // The inlet has to be known first. For the side load `set_up` finds it, for the evaporator
  // `find_capacity` does, after the economizer is settled.
  return evaporator.outlet.h - evaporator.inlet.h;
}

// ---- the side port ----

/// Looks for the economizer pressure at which the side port takes the flash gas and the gas of the side load.
class SidePortBalance {
 public:
  SidePortBalance(const PackageTables& tables, SystemRatingRecord& system)
      : tables_(tables),
        system_(system),
        economizer_(system.economizer),
        side_(system.side_load),
        compressor_(system.package.compressor),
        states_(system.refrigerant, title) {}

  Status find() {
    if (economizer_.fitted) set_bounds();
    // The count is a member because `give_way` sets it to 0 to start the search afresh, which
    // makes the next pass the first again.
    for (pass_ = 1; pass_ < 30; ++pass_) {
      if (const Status status = check_for_cancel()) return status;
      // Five passes count as the whole way: the second shows 40 percent, and from the fifth on it
      // stays at 100.
      show_progress(100 * std::min(pass_, usual_passes) / usual_passes, system_.package);
      if (economizer_.fitted) flash_at(next_pressure());
      // Covers the bounds as well as the flash, so the package is not rated with states that were
      // not found.
      if (states_.status() != 0) return states_.status();
      if (const Status status = rate_package()) return status;
      if (judge() == Verdict::settled) return 0;
    }
    report_failure();
    return rating_status::economizer_not_settled;
  }

 private:
  static constexpr int usual_passes = 5;
  enum class Verdict { settled, again };

  double sent() const { return economizer_.flash_gas + side_.flow; }
  double most() const { return compressor_.most_side_flow; }

  // The economizer pressure lies between that of the evaporator and an upper end that depends on
  // the case. A fixed pressure makes both ends equal, and with a side load its gas sets the upper
  // end.
  void set_bounds() {
    low_ = system_.evaporator.dew.p;
    if (economizer_.pressure_fixed) {
      low_ = high_ = economizer_.fixed_pressure;
    } else if (side_.capacity > 0) {
      high_ = side_.dew.p;
    } else {  // where it would no longer cool the liquid
      // Liquid leaves the economizer warmer than it boils there by the leaving difference. With
      // condenser liquid at 85 °F and a difference of 10 °F, boiling at 75 °F would cool nothing.
      const double t = system_.condenser.liquid.t - economizer_.leaving_difference;
      high_ = states_.find("economizer liquid", Given::bubble_t, {.t = t}).p;
    }
  }

  double next_pressure() {
    // A port that has taken nothing tells nothing about the crossing.
    if (pass_ == 1 || most() <= 0 || economizer_.pressure_fixed) return (low_ + high_) / 2;
    // Must run before `flash_at` replaces `pressure_`: both flows belong to the pressure of the
    // pass before.
    history_.add({pressure_, sent()}, {pressure_, most()});
    return history_.CrossingEstimate(low_, high_);
  }

  void flash_at(double pressure) {
    Economizer& e = economizer_;
    pressure_ = pressure;
    e.inlet = states_.find("economizer inlet", Given::mixture_ph, {.p = pressure, .h = system_.condenser.liquid.h});
    e.dew = states_.find("economizer vapour", Given::dew_p, {.p = pressure});
    e.bubble = states_.find("economizer liquid", Given::bubble_p, {.p = pressure});
    e.vapour = states_.find("economizer outlet", Given::gas_tp, {.t = e.dew.t + e.superheat, .p = pressure});
    e.line_end = states_.find("economizer gas at the compressor", Given::gas_tp,
                              {.t = e.vapour.t + e.line_superheat, .p = pressure - e.line_drop});
    const State leaving = states_.find("economizer liquid", Given::bubble_t, {.t = e.bubble.t + e.leaving_difference});
    e.liquid = {.p = pressure, .h = leaving.h};
    // Heat balance for one pound of liquid that goes on to the evaporator: the flash gas takes up
    // what the liquid gives off. With enthalpies of 40 at the inlet, 30 for the liquid and 90 for
    // the vapour the share is 10 / 50 = 0.2, so a suction flow of 100 sends 20 to the port. An
    // inlet colder than the leaving liquid gives no gas instead of a negative flow.
    flash_share_ = std::max(0.0, (e.inlet.h - e.liquid.h) / (e.vapour.h - e.inlet.h));
    e.flash_gas = flash_share_ * compressor_.suction_flow;
  }

  Status rate_package() {
    PackageRecord& package = system_.package;
    // Tons of refrigeration become a mass flow: 20 tons at 200 Btu/min each and an effect of 50
    // Btu/lbm need 80 lbm/min.
    side_.flow = side_.capacity > 0 ? side_.capacity * btu_per_min_per_ton / refrigerating_effect(side_) : 0;
    package.side_gas = economizer_.flash_gas > 0 ? economizer_.line_end : side_.line_end;
    package.side_flow_sent = sent();
    compressor_.most_side_flow = compressor_.side_line_drop = 0;  // an unused port leaves them
    const Status status = rate_between_flanges(tables_, package);
    // Injected liquid changes the suction flow, and with it what the economizer gives.
    economizer_.flash_gas = flash_share_ * compressor_.suction_flow;
    return status;
  }

  // Compares what is sent with what the port can take, within 1 percent of what is sent. If the
  // port could take more, a lower pressure is tried, which makes more flash gas; if it takes too
  // little, a higher one. 100 sent against a most of 99.5 is settled.
  Verdict judge() {
    if (sent() <= 0 || std::abs(most() - sent()) <= 0.01 * sent()) return Verdict::settled;
    // An interval below 0.05 psi leaves nothing to search, so the pressure counts as given.
    const bool pressure_is_set = economizer_.pressure_fixed || high_ - low_ < 0.05;
    if (most() >= sent()) {
      if (economizer_.flash_gas <= 0 || pressure_is_set) return Verdict::settled;
      high_ = pressure_;
      return Verdict::again;
    }
    // The side load's gas has to reach the port too, so the pressure is not raised beyond that of
    // the side load.
    const bool at_side_pressure = side_.flow > 0 && std::abs(pressure_ - side_.dew.p) < 0.1;
    if (economizer_.flash_gas > 0 && !pressure_is_set && !at_side_pressure) {
      low_ = pressure_;
      return Verdict::again;
    }
    return give_way();
  }

  /// The port takes too little, and the pressure cannot rise.
  Verdict give_way() {
    // The economizer's gas fits by itself, and the side load gets what is left: a most of 50 with
    // 30 of flash gas leaves 20. `find_side_load` turns this smaller flow into the capacity
    // reported.
    if (economizer_.flash_gas <= most()) {
      side_.flow = most() - economizer_.flash_gas;
      return Verdict::settled;
    }
    if (economizer_.pressure_fixed) show_message(title, "Fixed economizer condition is too low!");
    if (economizer_.pressure_fixed || side_.flow <= 0) {
      // The share has to go too, or `rate_package` would make flash gas from it again after its
      // next rating.
      flash_share_ = 0;
      economizer_ = {};  // the next pass takes its gas out of the compressor's power
      return Verdict::again;
    }
    show_message(title, "Side Load is too low to also have an economzier!");
    // Here the side load is given up and the economizer stays. The capacity is cleared along with
    // the flow, since the next pass would otherwise compute the flow from it again.
    side_.flow = side_.capacity = 0;
    low_ = system_.evaporator.dew.p;
    high_ = system_.condenser.bubble.p;
    // The old points were taken with the side load and would mislead the estimate. The new search
    // starts in the middle of the wider bounds.
    history_ = {};
    pass_ = 0;
    return Verdict::again;
  }

  void report_failure() const {
    std::string text = "Economizer iterations exceed 30!";
    for (const auto& [label, value] : {LabelledValue{"Pecon = ", pressure_},
                                       {"Pecon_low = ", low_},
                                       {"Pecon_high = ", high_},
                                       {"Economizer mass flow = ", economizer_.flash_gas},
                                       {"Side load mass flow = ", side_.flow},
                                       {"Compressor mass flow = ", system_.package.side_flow_sent},
                                       {"Max comp mass flow = ", most()}})
      text.append("\r").append(label).append(base::format_value(value, "F10.4"));
    show_message("Error in RefrigerationSystemRate", text);
  }

  const PackageTables& tables_;
  // The references point into the caller's record, so each pass, even a failed one, leaves its
  // values there.
  SystemRatingRecord& system_;
  Economizer& economizer_;
  Evaporator& side_;
  CompressorRatingRecord& compressor_;
  StateSequence states_;
  int pass_ = 0;
  double pressure_ = 0, low_ = 0, high_ = 0;
  double flash_share_ = 0;  // of the suction flow
  CrossingHistory history_;
};

// ---- results ----

void find_side_load(SystemRatingRecord& system) {
  Evaporator& side = system.side_load;
  // The capacity is computed back from the flow because the balance may have reduced that flow.
  side.capacity = 0;
  system.side_port_use = 100;
  if (side.flow <= 0) return;
  side.capacity = refrigerating_effect(side) * side.flow / btu_per_min_per_ton;
  // Flash gas and side load share the port: 20 and 30 against a most of 80 use 62.5 percent.
  system.side_port_use = (system.economizer.flash_gas + side.flow) * 100 / system.package.compressor.most_side_flow;
}

void find_capacity(StateSequence& states, SystemRatingRecord& system) {
  const Economizer& economizer = system.economizer;
  const bool economized = economizer.flash_gas > 0;
  // An economizer delivers colder liquid to the evaporator, which raises the effect per pound. Its
  // liquid state holds only pressure and enthalpy, so the temperature below is derived from the
  // boiling point.
  const State& liquid = economized ? economizer.liquid : system.condenser.liquid;
  system.liquid_temperature = economized ? economizer.bubble.t + economizer.leaving_difference : liquid.t;
  Evaporator& evaporator = system.evaporator;
  evaporator.inlet = states.find("evaporator inlet", Given::mixture_ph, {.p = evaporator.dew.p, .h = liquid.h});
  // Gas from the side port joins after the suction and does no work in the evaporator, so the
  // suction flow counts here and not the total. A flow of 100 lbm/min with an effect of 50 Btu/lbm
  // gives 25 tons.
  evaporator.flow = system.package.compressor.suction_flow;
  evaporator.capacity = evaporator.flow * refrigerating_effect(evaporator) / btu_per_min_per_ton;
}

void find_heat_rejection(StateSequence& states, SystemRatingRecord& system) {
  const PackageRecord& package = system.package;
  Condenser& condenser = system.condenser;
  condenser.inlet =
      states.find("condenser inlet", Given::gas_tp,
                  {.t = package.compressor.discharge.t - condenser.line_cooling, .p = condenser.bubble.p});
  // The condenser receives everything that the compressor delivers, side gas included.
  condenser.flow = package.compressor.total_flow;
  condenser.heat = condenser.flow * (condenser.inlet.h - condenser.liquid.h) * kbtu_per_h_per_btu_per_min;
  // Thermosyphon cooling rejects the heat of the oil through the condenser, so it adds to the
  // condenser's load.
  if (package.oil_cooling == OilCooling::thermosyphon) condenser.heat += package.oil_cooling_load;
}

}  // namespace

Status RateSingleStage(const PackageTables& tables, SystemRatingRecord& system) {
  if (const Status status = set_up(system)) return status;
  if (const Status status = rate_between_flanges(tables, system.package)) return status;
  show_progress(0, system.package);
  if (system.economizer.fitted || system.side_load.capacity > 0)
    if (const Status status = SidePortBalance(tables, system).find()) return status;

  // A new sequence, since the earlier ones are gone with their functions. Its status covers both
  // the capacity and the heat rejection.
  StateSequence states(system.refrigerant, title);
  find_side_load(system);
  find_capacity(states, system);
  find_heat_rejection(states, system);
  return states.status();
}

}  // namespace kesto
