#include "exchanger/two_phase/part_condensation.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/apparatus.h"
#include "exchanger/common/bracketed_secants.h"
#include "exchanger/common/media.h"
#include "exchanger/single_phase/single_phase_side.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/exchanger_engine_settings.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/saturation_sides.h"

namespace exchanger {
namespace {

constexpr int refrigerant_side = 0, coolant_side = 1;

namespace medium = records::medium;
namespace message = records::message;

constexpr records::Messages gas_zone_messages{records::message_slot::desuperheater_gas_zone},
    condensing_zone_messages{records::message_slot::desuperheater_condensing_zone};

constexpr int most_passes = 50;
constexpr Status bad_input = 1, pressure_failed = 3, no_convergence = 6;
constexpr Status no_zone_convergence = 5, coldest_inlet = 7;  // of `solve_condensing_zone`
constexpr Real saturated = 0.05f;                             // K from it
constexpr Real close_to_saturation = 1.0f;  // K below it that gas may leave when no condensing zone is found

/// The desuperheater's records while its zones are rated as exchangers of their own.
class ZoneScope {
 public:
  ZoneScope() : definition_(records::exchanger_results.definition[place]), area_(geometry().transfer_area) {}
  ~ZoneScope() {
    definition() = definition_;
    geometry().transfer_area = area_;
  }
  ZoneScope(const ZoneScope&) = delete;
  ZoneScope& operator=(const ZoneScope&) = delete;

  Real area() const { return area_; }
  void show_gas_zone(Real area) { show(tube_model::single_phase, area); }
  void show_condensing_zone(Real area) { show(tube_model::fast_condensing, area); }

 private:
  static constexpr int place = result_index(Position::desuperheater);
  static records::ExchangerDefinitionRecord& definition() { return records::exchanger_results.definition[place]; }
  static records::ExchangerGeometry& geometry() { return records::exchanger_results.geometry[place]; }
  static void show(Int tube_side_model, Real area) {
    definition().kind = shell_model::baffled;
    definition().construction_code = tube_side_model;
    geometry().transfer_area = area;
  }

  const records::ExchangerDefinitionRecord definition_;
  const Real area_;
};

/// One rating of a desuperheater.
class SplitRating {
 public:
  SplitRating(const records::SinglePhaseDuty& duty, ZoneUnknown unknown, const SurfaceSplit& last, bool trace)
      : asked_(duty),
        unknown_(unknown),
        last_(last),
        trace_(trace),
        condensing_(duty.reference_temperature[refrigerant_side]) {}

  Status run() {
    Status status = rate_undivided();
    if (status != 0 || excess() >= -saturated) return status;
    const bool hardly_condenses = excess() > -close_to_saturation;
    status = divide();
    if (!hardly_condenses || (status == 0 && !inlet_at_limit)) return status;
    // So little condenses that the surface does without a zone for it.
    inlet_at_limit = false;
    return rate_undivided();
  }

  bool is_split() const { return gas_area_ < zones_.area(); }
  Real gas_share() const { return gas_area_ / zones_.area(); }

  records::SinglePhaseDuty gas;     // the gas zone as rated last
  records::TwoPhaseDuty condensed;  // the condensing zone as rated last
  SideVerdict verdict[2] = {};
  bool inlet_at_limit = false;

 private:
  /// Rates the whole surface as if nothing condensed. What a division has reported before counts no more.
  Status rate_undivided() {
    condensing_zone_messages.clear_all();
    gas_zone_messages.clear_all();
    gas_area_ = zones_.area();
    boundary_ = asked_.inlet_temperature[coolant_side];
    return rate_gas();
  }

  /// Finds the gas zone and the condensing zone, from what `rate_undivided` has left.
  Status divide() {
    const Real whole = zones_.area();
    const bool knows_last = last_.gas_share > 0 && last_.gas_share < 0.99f;
    gas_area_ = std::clamp(knows_last ? last_.gas_share * whole : estimated_area(), 0.01f * whole, 0.99f * whole);
    if (unknown_ == ZoneUnknown::inlet) {
      const Status status = find_gas_area();
      return status == 0 ? condense() : status;
    }
    const Real coldest = boundary_, warmest = std::min(condensing_, gas.outlet_temperature[coolant_side]);
    boundary_ = knows_last ? last_.zone_temperature : (coldest + warmest) / 2;
    // The smaller the gas zone, the colder the medium must come to it, and the warmer the condensing zone makes it. Of
    // both, the search moves what settles the other one better. But close to saturation the gas hardly cools any more,
    // and the other one may leap over the answer: then they change places.
    const bool by_boundary = unknown_ == ZoneUnknown::flow;
    const Status status = find_split(by_boundary, coldest, warmest);
    if (status == 0) return 0;
    gas_area_ = whole / 2;
    boundary_ = (coldest + warmest) / 2;
    return find_split(!by_boundary, coldest, warmest);
  }

  /// K by which the gas leaves its zone above the saturation temperature
  Real excess() const { return gas.outlet_temperature[refrigerant_side] - condensing_; }
  /// Of a rating that failed nothing is known.
  bool leaves_too_cold() const { return gas.capacity > 0 && excess() < 0; }

  /// Rates the gas zone. The secondary medium enters it with the temperature of the boundary, unless that is unknown.
  Status rate_gas() {
    if (trace_) records::show_progress(".");
    zones_.show_gas_zone(gas_area_);
    gas = asked_;
    gas.outlet_temperature[refrigerant_side] = 0;
    gas.inlet_temperature[coolant_side] = unknown_ == ZoneUnknown::inlet ? 0 : boundary_;
    if (unknown_ == ZoneUnknown::outlet) gas.outlet_temperature[coolant_side] = 0;
    if (unknown_ == ZoneUnknown::flow) gas.flow[coolant_side] = 0;
    Status status = 0;
    rate_single_phase_exchanger(Position::desuperheater, gas, verdict, status);
    if (status != 0) return status;
    boundary_ = gas.inlet_temperature[coolant_side];
    const Real fall = std::log((gas.inlet_temperature[refrigerant_side] - boundary_) /
                               (gas.outlet_temperature[refrigerant_side] - boundary_));
    if (std::isfinite(fall)) fall_ = fall / gas_area_;
    return 0;
  }

  /// Finds the surface on which the gas reaches saturation.
  Status find_gas_area() {
    const Real whole = zones_.area();
    BracketedSecants search(whole, 0.001 * whole, std::clamp(gas_area_, 0.001f * whole, whole));
    Status status = 0;
    for (int pass = 0; pass < most_passes && search.width() > 1e-4 * whole; ++pass) {
      gas_area_ = Real(search.x);
      status = rate_gas();
      if (status != 0) {
        search.retreat();
        continue;
      }
      if (std::abs(excess()) <= saturated) return 0;
      search.take(excess());
      if (pass == 0) search.suggest(estimated_area());
    }
    return closed_with(status);
  }

  /// Finds how warm the secondary medium must come from the condensing zone for the gas to leave saturated.
  Status find_boundary() {
    const Real coldest = asked_.inlet_temperature[coolant_side], just_above = coldest + 0.02f;
    BracketedSecants search(coldest, condensing_, std::clamp(boundary_, just_above, condensing_ - 0.02f));
    Status status = 0;
    for (int pass = 0; pass < most_passes && search.width() > 0.001; ++pass) {
      boundary_ = Real(search.x);
      status = rate_gas();
      if (status != 0) {
        search.retreat();
        continue;
      }
      if (std::abs(excess()) <= saturated) return 0;
      if (excess() > 0 && boundary_ <= just_above) return no_convergence;
      search.take(excess());
      if (pass == 0) search.suggest(std::max(just_above, estimated_boundary()));
    }
    return closed_with(status);
  }

  /// Where a search has closed, its last rating is the answer: on a small surface the gas leaps over saturation.
  Status closed_with(Status last_rating) const {
    return last_rating == 0 && std::abs(excess()) <= close_to_saturation ? 0 : no_convergence;
  }

  // Both estimates let the difference between the gas and the cold end fall on each square metre as in the last rating.
  Real estimated_area() const {
    return std::log((asked_.inlet_temperature[refrigerant_side] - boundary_) / (condensing_ - boundary_)) / fall_;
  }
  Real estimated_boundary() const {
    const Real left = std::exp(-fall_ * gas_area_);
    return (condensing_ - left * asked_.inlet_temperature[refrigerant_side]) / (1 - left);
  }

  /// Rates the rest of the surface, which the secondary medium leaves with the temperature of the boundary or, when its
  /// inlet is given, where that leads.
  Status condense() {
    zones_.show_condensing_zone(zones_.area() - gas_area_);
    condensed = {};
    condensed.number = asked_.number;
    condensed.medium = asked_.medium[coolant_side];
    condensed.liquid_temperature = 30;
    // Of a brine that is given by its concentration, the gas zone has found where it freezes.
    const Real given = asked_.reference_temperature[coolant_side];
    condensed.reference_temperature = given != 0 ? given : gas.reference_temperature[coolant_side];
    condensed.companion_value = asked_.companion_value[coolant_side];
    condensed.fouling = asked_.fouling[coolant_side];
    condensed.flow_kind = asked_.flow_kind[coolant_side];
    condensed.flow = gas.flow[coolant_side];
    condensed.inlet_temperature = asked_.inlet_temperature[coolant_side];
    condensed.outlet_temperature = boundary_;
    condensed.heat_capacity = gas.heat_capacity[coolant_side];
    condensed.density = gas.density[coolant_side];
    condensed.conductivity = gas.conductivity[coolant_side];
    condensed.viscosity = gas.viscosity[coolant_side];
    condensed.saturation_temperature = condensing_;
    condensed.refrigerant_flow = gas.flow[refrigerant_side];
    Status status = 0;
    solve_condensing_zone(unknown_ == ZoneUnknown::inlet ? ZoneUnknown::inlet : ZoneUnknown::outlet, condensed,
                          gas.lowest_temperature[refrigerant_side], status);
    inlet_at_limit = status == coldest_inlet;
    return inlet_at_limit ? 0 : status;
  }

  /// Finds the division of the surface with which both zones agree on the secondary medium between them. Moves the
  /// temperature of the boundary or the surface of the gas zone, and finds what belongs to it.
  Status find_split(bool by_boundary, Real coldest, Real warmest) {
    constexpr Real close_enough = 0.1f, apart = 1;  // K
    Real &x = by_boundary ? boundary_ : gas_area_, &other = by_boundary ? gas_area_ : boundary_;
    // The condensing zone leaves the medium too warm for the coldest boundary, and too cold for the largest gas zone.
    const int sign = by_boundary ? -1 : 1;
    const double near = by_boundary ? coldest : zones_.area(), far = by_boundary ? warmest : 0;
    const double known_well = 0.001 * std::abs(far - near);
    BracketedSecants search(near, far, x);
    bool knows_far = false;
    Status failure = no_convergence;
    for (int pass = 0; pass < most_passes && search.width() > 0.01 * known_well; ++pass) {
      x = Real(search.x);
      if (pass > 0) other = by_boundary ? estimated_area() : estimated_boundary();
      Status status = by_boundary ? find_gas_area() : find_boundary();
      const bool is_saturated = status == 0;
      if (is_saturated) status = condense();
      if (status != 0) {
        failure = status;
        // The gas zone was too large: hardly any surface is left to condense on, or the gas leaves too cold anyway.
        if (is_saturated ? knows_far : !by_boundary && leaves_too_cold()) {
          search.advance();
        } else {
          search.retreat();
        }
        continue;
      }
      const Real difference = condensed.outlet_temperature - boundary_;
      if (std::abs(difference) <= close_enough) return 0;
      if (search.width() < known_well && std::abs(difference) <= apart) return 0;
      search.take(sign * difference);
      knows_far = knows_far || sign * difference > 0;
    }
    return failure;
  }

  ZoneScope zones_;
  const records::SinglePhaseDuty asked_;
  const ZoneUnknown unknown_;
  const SurfaceSplit last_;
  const bool trace_;
  const Real condensing_;  // °C
  Real gas_area_ = 0;      // m²
  Real boundary_ = 0;      // °C, secondary medium between the zones
  Real fall_ = 0;          // 1/m², of the logarithm of the difference between the gas and the boundary
};

/// The engine's settings for the condensing zone; whoever called finds his own again.
class EngineSettingsScope {
 public:
  explicit EngineSettingsScope(Real start_temperature) {
    records::exchanger_engine_settings = {10, start_temperature, 1, 0};
  }
  ~EngineSettingsScope() { records::exchanger_engine_settings = last_; }
  EngineSettingsScope(const EngineSettingsScope&) = delete;
  EngineSettingsScope& operator=(const EngineSettingsScope&) = delete;

 private:
  const records::ExchangerEngineSettings last_ = records::exchanger_engine_settings;
};

/// Where the unknown of a condensing zone may lie: from next to no heat to more than any surface transfers.
struct ZoneRange {
  double unloaded, overloaded, start;
};
ZoneRange range_of(ZoneUnknown unknown, const records::TwoPhaseDuty& duty) {
  constexpr double least = 0.01;  // K between inlet and outlet
  const double target = duty.saturation_temperature, inlet = duty.inlet_temperature, outlet = duty.outlet_temperature;
  if (unknown == ZoneUnknown::inlet) {
    const double lowest = duty.medium == medium::water ? least : duty.reference_temperature + 0.1;
    return {outlet - least, std::min(lowest, outlet - 2 * least), std::max(lowest, outlet - 5)};
  }
  if (unknown == ZoneUnknown::outlet)
    return {inlet + least, target - least, inlet + 5 < target ? inlet + 5 : (target + inlet) / 2};
  return {std::log(1e-5), std::log(1e3), std::log(0.01)};
}
void put(ZoneUnknown unknown, double x, records::TwoPhaseDuty& duty) {
  if (unknown == ZoneUnknown::inlet) duty.inlet_temperature = Real(x);
  if (unknown == ZoneUnknown::outlet) duty.outlet_temperature = Real(x);
  if (unknown == ZoneUnknown::flow) duty.flow = Real(std::exp(x));  // of any order
}

/// Where the zone reaches `target` °C, when its temperature differences grow with the heat.
double scaled_guess(ZoneUnknown unknown, const records::TwoPhaseDuty& rated, double target) {
  const double inlet = rated.inlet_temperature, outlet = rated.outlet_temperature;
  const double condensing = rated.saturation_temperature, warming = outlet - inlet;
  if (unknown == ZoneUnknown::inlet) return outlet - warming * (target - outlet) / (condensing - outlet);
  if (unknown == ZoneUnknown::outlet) return inlet + warming * (target - inlet) / (condensing - inlet);
  return std::log(rated.flow * (target - inlet) / (condensing - inlet));
}

/// The quantity of side 2 that has to be found; none when all are given. A named one counts before others that are 0,
/// which may be a temperature.
ZoneUnknown zone_unknown_of(const records::SinglePhaseDuty& duty) {
  const Unknown named = unknown_of(duty, coolant_side);
  if (named == Unknown::inlet) return ZoneUnknown::inlet;
  if (named == Unknown::outlet) return ZoneUnknown::outlet;
  if (named == Unknown::flow) return ZoneUnknown::flow;
  if (duty.inlet_temperature[coolant_side] == 0) return ZoneUnknown::inlet;
  if (duty.outlet_temperature[coolant_side] == 0) return ZoneUnknown::outlet;
  return duty.flow[coolant_side] == 0 ? ZoneUnknown::flow : ZoneUnknown{};
}

/// Makes the whole desuperheater of its gas zone. The heat balance of the secondary medium closes over both.
void join_zones(const records::TwoPhaseDuty& condensed, ZoneUnknown unknown, records::SinglePhaseDuty& duty) {
  duty.outlet_temperature[refrigerant_side] = duty.reference_temperature[refrigerant_side];
  duty.inlet_temperature[coolant_side] = condensed.inlet_temperature;
  duty.capacity += condensed.capacity;
  const Real density = duty.flow_kind[coolant_side] == records::flow_kind::volume ? duty.density[coolant_side] : 1;
  const Real warming = duty.capacity / (duty.heat_capacity[coolant_side] * density);  // K at a flow of 1
  if (unknown == ZoneUnknown::outlet)
    duty.outlet_temperature[coolant_side] = duty.inlet_temperature[coolant_side] + warming / duty.flow[coolant_side];
  if (unknown == ZoneUnknown::flow)
    duty.flow[coolant_side] = warming / (duty.outlet_temperature[coolant_side] - duty.inlet_temperature[coolant_side]);
}

/// What the engines report of a zone means nothing for the desuperheater as a whole.
void clear_zone_messages(Status status) {
  if (status == 0)  // the search has tried what can't be
    condensing_zone_messages.clear_all(records::MessageKind::error);
  condensing_zone_messages.clear({message::evaporator::too_slow_in_shell, message::evaporator::medium_changes_phase,
                                  message::evaporator::nozzle_geometry_failed});
  gas_zone_messages.clear(message::subcooler::medium_changes_phase);
  gas_zone_messages.clear(message::subcooler::primary_is_vapour);
}

}  // namespace

void rate_with_part_condensation(records::SinglePhaseDuty& duty, SurfaceSplit& split, bool trace,
                                 SideVerdict (&verdict)[2], Status& status) {
  verdict[refrigerant_side] = verdict[coolant_side] = SideVerdict::fine;
  duty.capacity = 0;
  const Int refrigerant = records::refrigerant_selection.code;
  const ZoneUnknown unknown = zone_unknown_of(duty);
  status = duty.medium[refrigerant_side] == refrigerant + medium::secondary_offset && unknown != ZoneUnknown{}
               ? 0
               : bad_input;
  if (status != 0) return gas_zone_messages.raise(message::subcooler::input);
  if (duty.medium[refrigerant_side] >= medium::secondary_offset + medium::lpg_mixture) {  // known by its pressure
    const auto pressure =
        refrig::pressure_at(refrig::Side::dew, refrigerant, duty.reference_temperature[refrigerant_side]);
    status = pressure ? 0 : pressure_failed;
    if (status != 0) return;
    duty.companion_value[refrigerant_side] = *pressure;
  }

  SplitRating rating(duty, unknown, split, trace);
  status = rating.run();
  const Real condensing = duty.reference_temperature[refrigerant_side];
  if (status == 0) {
    duty = rating.gas;
    duty.pressure_drop[refrigerant_side] = duty.rated_pressure_drop(refrigerant_side);
    std::ranges::copy(rating.verdict, verdict);
    if (verdict[coolant_side] == SideVerdict::changes_phase &&
        duty.outlet_temperature[refrigerant_side] >= condensing - close_to_saturation)
      verdict[coolant_side] = SideVerdict::fine;
    split = {rating.gas_share(), duty.inlet_temperature[coolant_side], rating.inlet_at_limit};
    if (rating.is_split()) join_zones(rating.condensed, unknown, duty);
  }
  clear_zone_messages(status);
  // The search for the zones may have failed on its way, and have ended on a rating that left no error.
  if (status == no_convergence || (status != 0 && rating.is_split()))
    gas_zone_messages.raise(message::subcooler::iteration);
  gas_zone_messages.raise_if(status == 0 && rating.is_split(), message::subcooler::part_condensation);
}

void solve_condensing_zone(ZoneUnknown unknown, records::TwoPhaseDuty& duty, Real& lowest_temperature, Status& status) {
  constexpr int most_ratings = 51;
  constexpr Real close_enough = 0.05f;  // K
  status = unknown >= ZoneUnknown::inlet && unknown <= ZoneUnknown::flow ? 0 : bad_input;
  if (status != 0) return;
  const Real target = duty.saturation_temperature;
  const EngineSettingsScope settings(target);
  const ZoneRange range = range_of(unknown, duty);
  BracketedSecants search(range.unloaded, range.overloaded, range.start);
  records::TwoPhaseDuty last;
  status = no_zone_convergence;
  for (int rating = 0; rating < most_ratings; ++rating) {
    auto trial = duty;
    trial.capacity = 0;
    put(unknown, search.x, trial);
    MediumLimits limits;
    Status failure = 0;
    rate_two_phase_exchanger(Position::desuperheater, trial, 0, limits, failure);
    if (failure != 0) {
      status = failure;
      lowest_temperature = limits.lowest;
      search.retreat();
      continue;
    }
    const Real excess = trial.saturation_temperature - target;
    if (std::abs(excess) <= close_enough) {
      duty = trial;
      status = 0;
      return;
    }
    search.take(excess);
    if (rating == 0) search.suggest(scaled_guess(unknown, trial, target));
    last = trial;
  }
  constexpr Real at_end = 0.1f;  // K
  if (status != no_zone_convergence || unknown != ZoneUnknown::inlet ||
      std::abs(last.inlet_temperature - range.overloaded) > at_end || last.saturation_temperature > target)
    return;
  duty = last;
  status = coldest_inlet;
}

}  // namespace exchanger
