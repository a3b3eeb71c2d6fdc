/*
 * Finds the saturation temperature at which an exchanger's surface transfers its duty, by repeated
 * substitution. run() settles the flow, the medium and the open quantity, then repeats pass()
 * until has_settled() agrees; prepare_next_pass() feeds each result back as the next guess, and
 * finish() puts the last pass into the caller's terms. Within a pass the order is binding: medium
 * properties and heat balance, refrigerant states, coefficients of both sides, then the
 * temperature that they demand. `duty` is working storage throughout, while `given_` keeps the
 * caller's values. A step that fails returns a non-zero status, which ends the rating at once.
 */
#include "exchanger/two_phase/two_phase_rating.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "auxfluids/oil_solutions.h"
#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/convection/design_flow.h"
#include "exchanger/two_phase/mean_temperature_difference.h"
#include "exchanger/two_phase/shell_side.h"
#include "exchanger/two_phase/tube_side.h"
#include "records/exchanger_engine_settings.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/saturation.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace flow_kind = records::flow_kind;
using records::TwoPhaseDuty;

constexpr Real impossible = -200;  // °C, below any evaporator
constexpr Real brine_safety = 4;   // K between the refrigerant and the freezing temperature of a brine

// With `first_pass` the states stay as the first pass computed them although the temperature goes
// on moving. With `never` they come from the rating before, so that one must have been for the
// same refrigerant at a matching temperature.
enum RefreshMode : Int { every_pass = 0, first_pass = 1, never = 2 };

/// For `never`: a series of ratings at one temperature computes the refrigerant once.
records::CycleValues last_values;

/// Where the properties of a refrigerant hold, °C.
struct TemperatureRange {
  Real lowest, highest;
};
TemperatureRange range_of(Int refrigerant) {
  // The upper end stays 5 K below the critical temperature, where liquid and vapour become one and
  // no latent heat is left.
  if (refrigerant > medium::r717)
    return {refrigerant == medium::r744 ? -55.0f : -270.0f, refrig::critical_temperature(refrigerant) - 5};
  constexpr struct {
    Int refrigerant;
    TemperatureRange range;
  } others[] = {{2, {-79, 99}}, {6, {-79, 84}}, {9, {-99, 199}}, {11, {-79, 59}}};
  // A code without a row gets -99 to 99 °C.
  const auto found = std::ranges::find(others, refrigerant, [](const auto& row) { return row.refrigerant; });
  return found != std::end(others) ? found->range : TemperatureRange{-99, 99};
}

// The construction decides, not the position: a condensing shell or a condensing tube is enough by
// itself.
bool condenses(const records::ExchangerDefinitionRecord& definition) {
  constexpr Int shells[] = {shell_model::condensing, shell_model::enhanced_condensing};
  constexpr Int tubes[] = {tube_model::condensing, tube_model::fast_condensing};
  return std::ranges::count(shells, definition.kind) > 0 || std::ranges::count(tubes, definition.construction_code) > 0;
}

}  // namespace

TwoPhaseRating::TwoPhaseRating(Position position, const Apparatus& apparatus, const records::ExchangerEntry& entry,
                               Int message_slot, const TwoPhaseDuty& duty, Real offset)
    : apparatus(apparatus),
      entry(entry),
      duty(duty),
      condensing(condenses(apparatus.definition)),
      position_(position),
      given_(duty),
      offset_(offset),
      messages_{message_slot} {
  // Read once, so a later change of the selected refrigerant does not reach this rating.
  at.refrigerant = records::refrigerant_selection.code;
  at.message_slot = message_slot;
  // Stays set until both sides have been rated for the first time; pass() then clears it.
  at.first = true;
}

// Callers keep the returned object in a named local for the block that needs the medium's slot. A
// discarded result would be destroyed at the end of its statement.
records::SlotScope TwoPhaseRating::medium_slot() const {
  return records::SlotScope(condensing ? medium_slot_of::condenser : medium_slot_of::evaporator);
}

double TwoPhaseRating::enthalpy_difference() const {
  const auto& states = at.states;
  // A condenser that takes hot gas gives off the superheat and the subcooling too. With enthalpies
  // of 430 for the hot gas, 400 for the suction gas and 240 for the liquid, and 7.5 for
  // subcooling, the difference is 197.5 instead of 160. A discharge enthalpy not above that of the
  // suction gas, such as a 0 that was never filled in, falls through to the plain difference.
  if (position_ == Position::condenser && condenses_hot_gas()) {
    const double subcooling = double(duty.subcooling) * states.evaporating_liquid_heat_capacity;
    const double hot_gas = records::stage_data.cycle.high.discharge_enthalpy;
    if (hot_gas > states.suction_enthalpy) return hot_gas - states.liquid_enthalpy + subcooling;
  }
  return double(states.suction_enthalpy) - states.liquid_enthalpy;
}

Status TwoPhaseRating::fail(std::initializer_list<RatingError> errors, Status status) const {
  for (const RatingError error : errors) messages_.raise(message_of(error));
  return status;
}

Status TwoPhaseRating::report_limits() const {
  // The same message is raised three times, once with each limit as its value.
  for (const Real limit : {medium.limits.lowest, medium.limits.span, medium.limits.highest})
    messages_.raise(records::message::evaporator::medium_limits, limit);
  return fail({RatingError::medium_data}, engine_status::medium_limits);
}

// Looks for the cause in a fixed order: first the medium's temperatures, then the refrigerant's
// range, and only then the iteration itself.
Status TwoPhaseRating::explain_missing_solution() const {
  const Real lowest = medium.limits.lowest, highest = lowest + medium.limits.span;
  for (const Real t : {duty.inlet_temperature, duty.outlet_temperature})
    if (t > highest || t < lowest) return report_limits();
  const TemperatureRange range = range_of(at.refrigerant);
  const Real t = at.saturation_temperature;
  // The ends count as outside because update_refrigerant() holds the temperature within the range:
  // a value on an end may be one that wanted to go further.
  if (t <= range.lowest || t >= range.highest)
    return fail({RatingError::refrigerant}, engine_status::refrigerant_range);
  return fail({RatingError::iteration});
}

// --- Input ---

Status TwoPhaseRating::check_flow() {
  if (duty.flow_kind != flow_kind::volume && duty.flow_kind != flow_kind::mass) return fail({RatingError::input});
  // A negative flow asks for the design flow, whereas 0 marks the flow as the open quantity. This
  // has to be settled before find_open_quantity() looks for the 0.
  if (!(duty.flow < 0)) return 0;
  const bool around_tubes = !medium_in_tubes() && apparatus.definition.kind == shell_model::baffled;
  if (!medium_in_tubes() && !around_tubes) return fail({RatingError::input});
  Status status;
  duty.flow = find_design_flow(medium_in_tubes() ? FlowPlace::tubes : FlowPlace::shell, apparatus, status);
  duty.flow_kind = flow_kind::volume;
  return status == 0 ? 0 : fail({RatingError::no_design_flow});
}

/// Finds what a secondary medium is that its code alone does not fix: the share of an oil in its solution, the
/// saturation temperature of a refrigerant.
Status TwoPhaseRating::settle_solution() {
  if (medium::is_oil(duty.medium)) {
    medium.dissolved_refrigerant = media::refrigerant_in_oil(entry, 1, position_);
    const bool share_given = duty.companion_value != 0;
    // Without a stated share the search starts from the inlet temperature, so that one cannot be
    // the open quantity here.
    if (!share_given && duty.inlet_temperature == 0) return fail({RatingError::oil_without_inlet});
    const Int place = Int(position_) <= 9 ? Int(position_) : Int(Position::high_oil_cooler);
    const Status status =
        auxfluids::find_oil_share(share_given ? 2 : 1, place, medium.dissolved_refrigerant, duty.medium,
                                  duty.inlet_temperature, duty.companion_value, duty.reference_temperature);
    return status == 0 ? 0 : engine_status::failed;  // its message is set
  }
  medium.reference = duty.reference_temperature;
  if (!medium::is_refrigerant(duty.medium)) return 0;
  if (medium::is_known_by_pressure(duty.medium) && duty.companion_value > 0) {
    Status status, member;
    const records::SlotScope own_slot = medium_slot();
    medium.reference =
        refrig::saturation_temperature(duty.medium - medium::secondary_offset, duty.companion_value, status, member);
    if (status != 0) return fail({RatingError::medium_data, RatingError::medium_properties});
  }
  // On the line itself only a liquid can be cooled and only a vapour be heated without a change of phase.
  const Real end = duty.inlet_temperature != 0 ? duty.inlet_temperature : duty.outlet_temperature;
  // With both at 5 °C, a medium that is heated counts as vapour and one that is cooled as liquid.
  medium.vapour = condensing ? end >= medium.reference : end > medium.reference;
  return 0;
}

void TwoPhaseRating::choose_first_temperatures() {
  const Real inlet = duty.inlet_temperature, outlet = duty.outlet_temperature;
  // A temperature of 0 is an open one, so a single stated end stands for the mean until the heat
  // balance supplies the other.
  duty.mean_temperature = inlet != 0 && outlet != 0 ? (inlet + outlet) / 2 : outlet != 0 ? outlet : inlet;
  if (medium::is_brine(duty.medium)) {
    // The reference wins over the concentration.
    if (duty.reference_temperature != 0) duty.companion_value = 0;
    // Starts with a brine that freezes at least 5 K below the mean temperature. At a mean of 2 °C
    // a reference of 0 becomes -3 °C, while one of -10 °C stays. A brine given by its
    // concentration alone skips this.
    const Real highest_freezing = duty.mean_temperature - 5;
    if (duty.companion_value == 0) duty.reference_temperature = std::min(duty.reference_temperature, highest_freezing);
  }
  keep_medium_phase(medium, duty);
  duty.wall_temperature = duty.mean_temperature + Real(4 * sign());
  duty.refrigerant_temperature_change = duty.mean_temperature_difference = 0;
  const Real start = records::exchanger_engine_settings.start_temperature;
  // A setting of 0 means 10 °C. choose_start_temperature() then moves the value to the proper side
  // of the outlet.
  at.saturation_temperature = start == 0 ? 10 : start;
}

// --- One pass ---

Status TwoPhaseRating::update_medium() {
  // The inner block ends the medium's slot before anything else runs, since the refrigerant's own
  // states belong to the slot that was in force before.
  Status status;
  {
    const records::SlotScope own_slot = medium_slot();
    update_secondary_medium(duty, medium, status);
  }
  constexpr Int too_weak = 3;  // phase of a brine that freezes
  if (status == secondary_status::outside_limits)
    return medium.phase == too_weak ? fail({RatingError::weak_brine}) : report_limits();
  if (status == secondary_status::no_solution_data)
    return fail({RatingError::undefined_solution, RatingError::unknown_solution});
  if (status == secondary_status::property_missing)
    return fail({RatingError::medium_data, RatingError::medium_properties});
  at.wall = {medium.at_wall.density, medium.at_wall.viscosity};
  at.gas = medium.gas;
  // A solution that came without a reference takes over the one the duty holds after its first
  // properties. limit_brine() compares with it in the later passes, so it is set only once.
  if (passes_ == 0 && medium.reference == 0 && duty.medium > medium::water && duty.medium < medium::first_oil)
    medium.reference = duty.reference_temperature;
  return balance_heat() ? 0 : fail({RatingError::input});
}

/// The heat that the secondary medium takes up or gives off fixes the unknown quantity.
bool TwoPhaseRating::balance_heat() {
  Real &inlet = duty.inlet_temperature, &outlet = duty.outlet_temperature;
  // Equal ends would make the flow infinite, or the capacity 0; a difference of 0.001 K in the
  // proper direction avoids both.
  if (inlet == outlet) outlet = inlet + Real(0.001 * sign());
  const double heat = double(duty.density) * duty.heat_capacity * sign();  // kJ/(m³ K)
  double flow = duty.flow_kind == flow_kind::volume ? duty.flow : duty.flow / duty.density;
  if (unknown_ == &TwoPhaseDuty::capacity) duty.capacity = Real((double(outlet) - inlet) * flow * heat);
  if (unknown_ == &TwoPhaseDuty::flow) flow = duty.capacity / ((double(outlet) - inlet) * heat);
  // Take 100 kW, 0.005 m³/s and 4200 kJ/(m³ K) in an evaporator, where the sign makes the heat
  // negative: the change is -4.76 K, and an inlet of 12 °C gives an outlet of 7.24 °C. The flow is
  // worked out first because this line divides by it.
  const double change = duty.capacity / (flow * heat);
  if (unknown_ == &TwoPhaseDuty::inlet_temperature) inlet = Real(outlet - change);
  if (unknown_ == &TwoPhaseDuty::outlet_temperature) outlet = Real(inlet + change);
  at.volume_flow = Real(flow);
  // Stated temperatures that run the wrong way, such as a medium warmed by an evaporator, give a
  // negative capacity or flow and are refused here.
  return flow > 0 && duty.capacity > 0 && std::isfinite(flow) && std::isfinite(change);
}

// Despite its name this acts in each pass: the refrigerant must stay warmer than the leaving
// medium when condensing and colder when evaporating. With the medium leaving an evaporator at 7
// °C, a guess of 10 °C becomes 6.9 °C. Dry R717 starts at -3 °C instead, in the first pass only.
void TwoPhaseRating::choose_start_temperature() {
  Real& t = at.saturation_temperature;
  const Real outlet = duty.outlet_temperature;
  // Its oil film gives such an evaporator two solutions. All ratings look for the colder one, from this far below.
  constexpr Real cold_start = 10;  // K
  if (is_dry_r717() && passes_ == 0) t = outlet - cold_start;
  t = condensing ? std::max(t, outlet + 0.01f) : std::min(t, outlet - 0.1f);
}

Status TwoPhaseRating::update_refrigerant() {
  const Int mode = records::exchanger_engine_settings.refresh_mode;
  if (mode == never || (mode == first_pass && passes_ > 0)) return 0;
  const Int code = at.refrigerant;
  if (code < 1) return fail({RatingError::refrigerant}, engine_status::refrigerant_range);
  const TemperatureRange range = range_of(code);
  Real& t = at.saturation_temperature;
  // Follows choose_start_temperature(), so where the two conflict the refrigerant's range wins
  // over the distance to the outlet.
  t = std::max(std::min(t, range.highest), range.lowest);
  const bool from_equations = medium::uses_slot(code) && code <= medium::last_refrigerant;  // these take their time
  // The distance is measured from the temperature last computed, not from the last pass. Three
  // steps of 0.2 K in one direction therefore add up to 0.6 K and bring a new computation.
  if (from_equations && passes_ > 0 && std::abs(t - last_property_temperature_) <= 0.5f) return 0;

  RefrigerantTemperatures temperatures{t, t, t};
  if (!condensing) {
    // Liquid on its way to the evaporator cannot be colder than the evaporating temperature, so
    // the warmer value counts.
    temperatures.liquid = std::max(t, duty.liquid_temperature);
    if (code > medium::r717) temperatures.liquid = std::min(temperatures.liquid, range.highest + 1);
    const bool hydrocarbons = code >= medium::lpg_mixture && code <= medium::r410l;
    temperatures.vapour = t + (hydrocarbons ? 10 : duty.superheat);
  }
  last_property_temperature_ = t;
  return copy_cycle_values(code, temperatures, at.states) == 0
             ? 0
             : fail({RatingError::refrigerant}, engine_status::refrigerant_range);
}

Status TwoPhaseRating::rate_sides() {
  const Int code = at.refrigerant;
  Status status;
  rate_tube_side(at, apparatus, duty, tubes_, status);
  using enum RatingError;
  constexpr RatingError tube_errors[] = {tube_data, tube_out_of_range, circulation, transfer};  // statuses 2 to 5
  if (status == tube_side_status::no_film_difference) return explain_missing_solution();
  // The clamp keeps a status outside the table from indexing past its ends.
  if (status != 0) return fail({tube_errors[std::clamp(status, 2, 5) - 2]});

  const double slope = at.states.saturation_slope;  // K/Pa
  const double weight = medium.at_wall.density * gravity;
  // Below this product the divisions would give no usable number. The loss is then 0 and the head
  // -1, which marks it as unknown.
  const bool known = weight * slope > 1e-10;
  refrigerant_loss = known ? duty.refrigerant_temperature_change / slope : 0;
  // Kelvin become pascals, then metres of the secondary medium at the wall's density. A loss of
  // 0.5 K at 0.00005 K/Pa is 10,000 Pa, or about 1.02 m at 1000 kg/m³.
  refrigerant_head = known ? refrigerant_loss / weight : -1;

  const bool refrigerant_in_tubes =
      !medium_in_tubes() && apparatus.definition.construction_code != tube_model::measured_liquid;
  // The correction is for hydrocarbons, whose mixtures glide. The halocarbons of these equations boil as their twins.
  const bool glides = medium::is_natural_lpg(code);
  // The correction belongs to the side on which the refrigerant flows, so exactly one of the two
  // coefficients gets it.
  if (refrigerant_in_tubes && glides) duty.tube_coefficient = correct_coefficient_for_mixture(duty.tube_coefficient);
  rate_shell_side(at, apparatus, medium.wall_prandtl(), duty, shell_fouling_, status);
  constexpr RatingError shell_errors[] = {tube_for_refrigerant, transfer, circulation};  // statuses 1 to 3
  if (status != 0) return fail({shell_errors[std::clamp(status, 1, 3) - 1]});
  if (!refrigerant_in_tubes && glides) duty.shell_coefficient = correct_coefficient_for_mixture(duty.shell_coefficient);
  // A further resistance on the outside, in m² K/W: it alone lowers a k of 1000 to about 870.
  if (apparatus.tube.tube_type == inner_kind::special_fins) shell_fouling_ += 0.00015f;
  // A film of more than 1 m² K/W would hold k below 1, so such a value is taken as no film at all.
  if (tubes_.oil_film > 1) tubes_.oil_film = 0;
  return 0;
}

/// On the outer surface, W/(m² K).
double TwoPhaseRating::overall_coefficient() const {
  const auto& tube = apparatus.tube;
  const auto& definition = apparatus.definition;
  // The inner resistances are multiplied by the area ratio to refer them to the outer surface.
  // With 5000 W/(m² K) in the tubes, fouling of 0.00004 and a ratio of 1.2 they come to 0.000288.
  // With 2000 outside and neither wall nor film, k is about 1269.
  const double inside = (1.0 / duty.tube_coefficient + tubes_.fouling) * tube.area_ratio;
  const double outside = 1.0 / duty.shell_coefficient + shell_fouling_;
  double k = 1 / (inside + outside + double(tube.wall_thickness) / tube.wall_conductivity + tubes_.oil_film);
  // This reduction and the next are independent, and where both apply they multiply to 0.765.
  if (definition.construction_code == tube_model::boiling && tube.tube_type != inner_kind::plain_boiling) k *= 0.85;
  if (definition.passes == 2 && is_dry_halocarbon()) k *= 0.9;
  return k;
}

Status TwoPhaseRating::find_refrigerant_temperature() {
  const Real t = at.saturation_temperature, loss = duty.refrigerant_temperature_change;
  const EndTemperatures ends{double(t) + loss, t, duty.inlet_temperature, duty.outlet_temperature};
  double correction = 0;
  if (is_dry_r717() || (is_dry_halocarbon() && apparatus.definition.passes >= 2)) correction = lmtd_correction(ends);
  // A correction of 0 stands for none, and dividing by it below would fail.
  if (correction == 0) correction = 1;
  // 100 kW over 20 m² at k = 1000 need 5 K; a correction of 0.9 raises the logarithmic difference
  // to be found to 5.56 K, while the duty still shows 5 K.
  const double needed = duty.capacity * 1000 / (apparatus.geometry.transfer_area * overall_ * correction);
  duty.mean_temperature_difference = Real(needed * correction);  // what the surface makes use of
  if (!(needed > 0 && needed <= 200)) {
    // A marker that no real solution can have, for a reader of the duty after the failure.
    duty.saturation_temperature = -999;
    return fail({RatingError::transfer});
  }

  if (is_dry_r717()) {
    Status status;
    duty.saturation_temperature = Real(refrigerant_temperature_for_lmtd(ends, needed, status));
    if (status != 0)
      return fail({status == lmtd_status::no_inlet_difference ? RatingError::too_small : RatingError::transfer});
  } else {
    // Solves the logarithmic mean difference for the end where the medium enters. An evaporator
    // cooling from 12 to 7 °C without loss and needing 6 K has 5 / 6 = 0.833 units; 5 / (1 -
    // exp(-0.833)) is 8.84 K, so the refrigerant is at 3.16 °C. The ends then differ by 8.84 and
    // 3.84 K, whose logarithmic mean is 6 K again.
    const double change = (double(duty.outlet_temperature) - duty.inlet_temperature) * sign() + loss;
    const double units = change / needed;
    // Beyond 88 units the exponential has vanished and the difference at the inlet equals the
    // whole change. expm1 keeps its accuracy when the units are few.
    const double at_inlet = std::abs(units) > 88 ? change : change / -std::expm1(-units);
    duty.saturation_temperature = Real(duty.inlet_temperature + sign() * at_inlet);
  }
  // NaN fails this comparison too, so it cannot enter the next pass.
  return duty.saturation_temperature >= impossible ? 0 : fail({RatingError::transfer});
}

/// Where the medium leaves and the refrigerant is coldest.
Real TwoPhaseRating::coldest_wall() const {
  const Real outlet = duty.outlet_temperature;
  // The drop from medium to wall is the shell film's share of the whole resistance. With k = 1000,
  // 2500 on the shell, an outlet of 7 °C and a refrigerant at 2 °C, the wall is at 7 - 0.4 * 5 = 5
  // °C.
  return Real(outlet - overall_ / duty.shell_coefficient * (outlet - duty.saturation_temperature));
}

void TwoPhaseRating::find_wall_temperature() {
  wall_has_moved_ = false;
  if (medium_in_tubes() || is_dry_r717()) {
    const double flux = duty.capacity * 1000 / apparatus.geometry.transfer_area;
    const double film = medium_in_tubes() ? (1.0 / duty.tube_coefficient + tubes_.fouling) * apparatus.tube.area_ratio
                                          : 1.0 / duty.shell_coefficient + shell_fouling_;
    const Real wall = Real(duty.mean_temperature + sign() * film * flux);
    // Moves of up to 1 K are ignored and leave the old wall temperature standing, so small swings
    // neither change the properties nor hold up has_settled().
    wall_has_moved_ = std::abs(wall - duty.wall_temperature) > 1;
    if (wall_has_moved_) duty.wall_temperature = wall;
    return;
  }
  // Only the shown value is converted. `overall_` stays on the outer surface, where the next steps
  // expect it.
  duty.overall_k = Real(overall_ * apparatus.tube.area_ratio);  // shown for the side of the refrigerant
  duty.wall_temperature = duty.saturation_temperature;
  const bool boils_in_tubes = entry.phase_side == records::PhaseSide::boils_in_tubes;
  if (boils_in_tubes) duty.wall_temperature = coldest_wall();
}

Status TwoPhaseRating::pass() {
  if (const Status status = update_medium()) return status;
  choose_start_temperature();
  if (const Status status = update_refrigerant()) return status;
  if (const Status status = rate_sides()) return status;
  // Cleared only after both sides have succeeded, since they may treat a first call differently.
  at.first = false;
  overall_ = overall_coefficient();
  duty.overall_k = Real(overall_);
  if (const Status status = find_refrigerant_temperature()) return status;
  find_wall_temperature();
  return 0;
}

// --- From pass to pass ---

bool TwoPhaseRating::has_settled() {
  // Compares the ends that this pass found with the mean for which its properties were taken.
  const Real mean = (duty.inlet_temperature + duty.outlet_temperature) / 2;
  Real moved = std::abs(mean - duty.mean_temperature);
  const bool at_saturation = std::abs(duty.mean_temperature - duty.reference_temperature) < 0.11f;
  // For these media a moving mean does not hold up the end of the iteration.
  if (duty.medium == medium::stated || (medium::is_refrigerant(duty.medium) && at_saturation)) moved = 0;
  if (!condensing) {
    // Gas cannot leave warmer than 0.5 K below the entering medium. With 12 °C at the inlet and
    // the refrigerant at 5 °C, a wanted 8 K becomes 6.5 K. The limit is taken from `given_`, so
    // the superheat can rise again when a later pass turns out colder. This is done before the
    // verdict, so a settled rating has it too.
    const Real possible = duty.inlet_temperature - duty.saturation_temperature - 0.5f;
    duty.superheat = std::max(0.0f, std::min(possible, given_.superheat));
  }
  // At least two passes are required, so the first guess can never confirm itself.
  return !wall_has_moved_ && moved < 0.5f && passes_ >= 2 &&
         std::abs(at.saturation_temperature - duty.saturation_temperature) < 0.2f;
}

/// A brine must stand the refrigerant's temperature: too weak a one is taken stronger.
void TwoPhaseRating::limit_brine() {
  // A stated temperature replaces the one just found, which keeps the strength of the brine from
  // following the iteration.
  const Real coldest = records::exchanger_engine_settings.brine_must_stand.value_or(duty.saturation_temperature);
  const Real safe = coldest - brine_safety - offset_;
  constexpr Int ethanol = 205, methanol = 206;
  const bool strong_alcohol = (duty.medium == ethanol || duty.medium == methanol) && duty.companion_value > 50;
  if (strong_alcohol) {
    (duty.reference_temperature > safe ? duty.companion_value : duty.reference_temperature) = 0;
  } else {
    // With the refrigerant at -6 °C and an offset of 1 K the brine must freeze at -11 °C or below:
    // a reference of -8 °C becomes -11 °C, and one of -15 °C stays. The concentration is cleared
    // so that the reference decides.
    duty.reference_temperature = std::min(safe, medium.reference);
    duty.companion_value = 0;
  }
}

void TwoPhaseRating::prepare_next_pass() {
  // The temperature that one end asks for swings about the solution.
  const Real step = is_dry_r717() ? 0.5f : 1.0f;
  at.saturation_temperature += step * (duty.saturation_temperature - at.saturation_temperature);
  duty.mean_temperature = (duty.inlet_temperature + duty.outlet_temperature) / 2;
  keep_medium_phase(medium, duty);
  if (medium::is_brine(duty.medium)) {
    limit_brine();
  } else if (medium::is_air(duty.medium)) {
    duty.reference_temperature = given_.reference_temperature;
    duty.companion_value = given_.companion_value;
  } else if (!medium::is_oil(duty.medium)) {
    duty.reference_temperature = medium.reference;
  }
  // Opens the quantity again, as in the caller's duty. The flow needs no reset, because
  // balance_heat() works on a local copy and the field stays 0 until finish().
  if (unknown_ != &TwoPhaseDuty::flow) duty.*unknown_ = 0;
}

void TwoPhaseRating::finish() {
  if (is_dry_r717()) duty.wall_temperature = coldest_wall();  // the passes needed the mean one
  if (medium::is_known_by_pressure(duty.medium) || medium::is_air(duty.medium))
    duty.companion_value = given_.companion_value;
  // Returns the flow in the kind that the duty states: 0.005 m³/s at 1000 kg/m³ become 5 kg/s.
  duty.flow = duty.flow_kind == flow_kind::volume ? at.volume_flow : at.volume_flow * duty.density;
  // The field still holds metres here. It must be read before the duty's pressure drop is turned
  // into its shown unit.
  secondary_head = duty.pressure_drop;
  inlet_difference = (double(duty.saturation_temperature) - offset_ - duty.inlet_temperature) * sign();
  const double outlet_difference =
      (double(duty.saturation_temperature) + duty.refrigerant_temperature_change - offset_ - duty.outlet_temperature) *
      sign();
  const double ratio = inlet_difference / outlet_difference;
  // With ends of opposite sign or a vanishing difference there is no logarithm, and the value from
  // the last pass stays. Dry R717 always keeps that value.
  if (is_dry_r717() || !(ratio > 1e-10) || !std::isfinite(ratio)) return;
  duty.mean_temperature_difference =
      Real(std::abs(ratio - 1) < 1e-6 ? inlet_difference : (inlet_difference - outlet_difference) / std::log(ratio));
}

Status TwoPhaseRating::run() {
  if (const Status status = check_flow()) return status;
  if (const Status status = settle_solution()) return status;
  unknown_ = find_open_quantity(duty);
  if (!unknown_) return fail({RatingError::input});
  choose_first_temperatures();
  // With the refresh mode `never` these are the states that the whole rating works with; otherwise
  // the first pass replaces them.
  at.states = last_values;
  const Int wanted = records::exchanger_engine_settings.iteration_limit;
  // A setting outside 1 to 50 counts as 50. Dry R717 ignores it and gets 100, as its half steps
  // need more passes.
  const int most_passes = is_dry_r717() ? 100 : wanted >= 1 && wanted <= 50 ? wanted : 50;
  for (;;) {
    if (const Status status = pass()) return status;
    // Saved after each successful pass, so a pass that fails leaves the last good states for a
    // later rating.
    last_values = at.states;
    // Tested before has_settled(): with a limit of 50, the 51st pass ends the rating whatever it
    // found.
    if (++passes_ > most_passes) return explain_missing_solution();
    if (has_settled()) break;
    prepare_next_pass();
  }
  finish();
  return 0;
}

// After this a rating in the mode `never` would start from empty states, so one that computes the
// refrigerant has to come first.
void forget_last_refrigerant() {
  last_values = {};
}

}  // namespace exchanger
