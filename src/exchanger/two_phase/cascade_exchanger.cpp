/*
 * Rates a flooded plain-tube exchanger in which one refrigerant condenses in the tubes while
 * another boils around them, in the evaporator, condenser or interstage cooler position. One of
 * the two temperatures is fixed. The other is iterated: condense() gives the tube-side film,
 * boil() needs that film for the overall coefficient, and the resulting difference gives the next
 * temperature. Cold flow, separator, rectifier and nozzles follow once it has settled.
 * CascadeRating works on copies of the shared records and writes them back only after success,
 * which lets the interstage cooler try several shares of its heat. Tube pressure loss and nozzle
 * velocities are free functions at the end.
 */
#include "exchanger/two_phase/cascade_exchanger.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "exchanger/common/apparatus.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/phase_change/bundle_boiling.h"
#include "exchanger/phase_change/tube_condensation.h"
#include "exchanger/vessels/built_in_separator.h"
#include "exchanger/vessels/oil_rectifier.h"
#include "records/exchanger_engine_settings.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"
#include "records/stage_view.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/state_points.h"
#include "refrig/properties/vapour.h"

namespace exchanger {
namespace {

// Indices into the pairs kept per side, such as film coefficients, pressure heads and pressure
// drops.
constexpr int boiling_side = 0, condensing_side = 1;

namespace medium = records::medium;
namespace message = records::message;
using records::Message;
using records::Messages;
using records::Stage;

/// The interstage cooler has messages of its own.
struct CascadeMessages {
  Message failed, too_small;
  Message nozzle_geometry, inlet_velocity, separator, rectifier;
};
// The entries are matched by position and have the same type, so a swapped pair would still
// compile and raise the wrong message.
constexpr CascadeMessages exchanger_messages{
    message::evaporator::cascade_failed,         message::evaporator::cascade_too_small,
    message::evaporator::nozzle_geometry_failed, message::evaporator::inlet_too_fast,
    message::evaporator::separator_failed,       message::evaporator::rectifier_failed};
constexpr CascadeMessages interstage_messages{message::interstage_cooler::not_defined,
                                              message::interstage_cooler::too_small,
                                              message::interstage_cooler::nozzle_geometry_failed,
                                              message::interstage_cooler::inlet_too_fast,
                                              message::interstage_cooler::separator_failed,
                                              message::interstage_cooler::rectifier_failed};

/// What differs between the three places. The slots are the medium slots of both refrigerants.
struct PlaceRow {
  Position position;
  // Slot 1 stands on the side to which take_roles gives the unit's own refrigerant: the cold one
  // at the evaporator and interstage cooler, the hot one at the condenser. Change both together.
  Int cold_slot, hot_slot;
  // Held by reference, so a row may only name a message set that lives as long as the table, as
  // the two constants above do.
  const CascadeMessages& says;
};
// clang-format off
constexpr PlaceRow places[] = {
    // position                    slots   messages
    {Position::evaporator,         1, 3,   exchanger_messages},
    {Position::condenser,          4, 1,   exchanger_messages},
    {Position::interstage_cooler,  1, 8,   interstage_messages},
};
// clang-format on

bool is_known(CascadePlace place) {
  // Has to be asked before row_of, which indexes the table without a check of its own.
  return place >= CascadePlace::evaporator && place <= CascadePlace::interstage;
}
// The places count from 1 and the table from 0, so the rows must stand in the order of the
// enumeration.
const PlaceRow& row_of(CascadePlace place) {
  return places[Int(place) - 1];
}

/// The stage that sucks from the boiling side and the one that feeds the condensing side; none where
/// another circuit does.
std::optional<Stage> sucking_stage(CascadePlace place) {
  // A cascade condenser boils the refrigerant of another circuit, so no stage of this plant sucks
  // from it.
  if (place == CascadePlace::condenser || without_compressor()) return std::nullopt;
  return place == CascadePlace::evaporator ? records::lowest_stage() : Stage::high;
}
// The mirror image of sucking_stage. At the condenser the high stage feeds the tubes if it has a
// compressor, otherwise the low stage does; the interstage cooler is fed by the low stage.
std::optional<Stage> feeding_stage(CascadePlace place) {
  if (place == CascadePlace::evaporator || without_compressor()) return std::nullopt;
  return place == CascadePlace::condenser && has_compressor(Stage::high) ? Stage::high : Stage::low;
}

/// Makes sure that `slot` holds the fluid.
bool prepare_fluid(Int slot, Int medium) {
  // A slot that already holds the medium is left alone; status then stays 0, which counts as
  // success.
  const records::SlotScope scope(slot, false);
  Status status = 0;
  if (!refrig::slot_holds(medium)) refrig::set_up_fluid(medium, status);
  return status == 0;
}

/// The boiling refrigerant at its temperatures; false when they can't be computed. Its slot must be current.
bool find_cold_states(const records::CascadeDuty& duty, records::CycleValues& states) {
  // The third temperature is that of the superheated suction gas: boiling at -10 °C with 5 K of
  // superheat gives -5 °C.
  const Real te = duty.evaporating_temperature;
  return copy_cycle_values(duty.cold_medium, {te, duty.liquid_temperature, te + duty.superheat}, states) == 0;
}

/// Only around plain tubes can one refrigerant boil while the other condenses in them.
bool is_cascade_exchanger(const Apparatus& apparatus) {
  return apparatus.definition.kind == shell_model::flooded &&
         apparatus.definition.construction_code == tube_model::condensing &&
         apparatus.tube.layout_code == outer_kind::plain;
}

/// One rating. The temperature of one side is fixed, that of the other is looked for.
class CascadeRating {
 public:
  /// `share`: of the heat that passes between the stages.
  explicit CascadeRating(CascadePlace place, Real share = 1)
      : place_(place),
        share_(share),
        row_(row_of(place)),
        messages_{find_position(row_.position)->message_slot},
        apparatus_(apparatus_of(row_.position)),
        duty_(*find_position(row_.position)->cascade_duty),
        result_(records::oil_equipment_results.position[result_index(row_.position)]) {}

  // Messages of an earlier rating go first, then the copies are rated. On failure the shared duty
  // and result stay as they were, and rate_interstage relies on this: a failed trial must not
  // overwrite the last successful one.
  Status run() {
    clear_messages();
    clear_pressure_drops(result_);
    const Status status = rate();
    if (status == cascade_status::failed) messages_.raise(row_.says.failed);
    if (status == cascade_status::too_small) messages_.raise(row_.says.too_small);
    if (status != 0) return status;
    *find_position(row_.position)->cascade_duty = duty_;
    records::oil_equipment_results.position[result_index(row_.position)] = result_;
    return 0;
  }

 private:
  bool is_interstage() const { return place_ == CascadePlace::interstage; }

  void clear_messages() const {
    // The interstage cooler's message about the least difference is raised in two slots, its own
    // and that of the low stage, so it has to be withdrawn from both.
    if (is_interstage()) {
      messages_.clear_range(message::interstage_cooler::inlet_too_fast, message::interstage_cooler::only_for_r717);
      messages_.clear({row_.says.failed, row_.says.too_small});
      messages_.clear(message::evaporator::cascade_at_least_difference);
      Messages{records::message_slot::low_stage}.clear(message::stage::cascade_at_least_difference);
      return;
    }
    messages_.clear({message::evaporator::difference_too_small, message::evaporator::liquid_near_slot,
                     message::evaporator::separator_too_small, message::evaporator::separator_multiplier,
                     message::evaporator::separator_failed, message::evaporator::rectifier_failed,
                     message::evaporator::nozzle_geometry_failed, message::evaporator::inlet_too_fast});
    messages_.clear({row_.says.failed, row_.says.too_small});
  }

  // The order matters. Roles choose the media and the fixed temperature, stage values complete the
  // duty, and the fluids must be in their slots before the search. The nozzle check needs the cold
  // flow from finish_cold_side, and the pressure drop needs the density that condense() left.
  Status rate() {
    if (!is_cascade_exchanger(apparatus_)) return cascade_status::failed;
    // Capacity and flows are per apparatus during the rating, so the number serves as divisor and
    // must be positive; zero, negative and NaN become 1.
    if (!(duty_.number > 0)) duty_.number = 1;
    take_roles();
    take_stage_values();
    if (duty_.condensing_temperature == 0) duty_.condensing_temperature = 0.01f;
    if (!prepare_fluid(row_.hot_slot, duty_.hot_medium) || !prepare_fluid(row_.cold_slot, duty_.cold_medium))
      return cascade_status::failed;
    if (const Status status = find_temperature()) return status;
    if (!finish_cold_side()) return cascade_status::failed;
    check_nozzles();
    keep_least_difference();
    store_pressure_drop();
    if (is_interstage()) {
      // Back from one apparatus to the whole plant, undoing the division in take_roles. This must
      // come last, because the separator, rectifier and nozzle steps expect values per apparatus.
      duty_.capacity *= duty_.number;
      duty_.cold_flow *= duty_.number;
      duty_.hot_flow *= duty_.number;
    }
    return 0;
  }

  /// Which refrigerant is the unit's own, and which temperature is fixed.
  void take_roles() {
    const Int own = records::refrigerant_selection.code;
    (place_ == CascadePlace::condenser ? duty_.hot_medium : duty_.cold_medium) = own;
    // Both codes are converted before anything compares them with r717 or sets up a fluid.
    for (Int* medium : {&duty_.cold_medium, &duty_.hot_medium}) *medium = medium::own_code(*medium);
    // At the evaporator the condensing temperature is fixed and the evaporating one is looked for;
    // at the condenser it is the other way round. The interstage cooler decides below.
    finds_evaporating_ = place_ == CascadePlace::evaporator;
    if (!is_interstage()) return;

    constexpr Real first_difference = 5;  // K
    const auto& high = records::stage_data.stage.high;
    // The high stage takes what comes from here and what other evaporators give it at the same temperature.
    duty_.capacity = share_ * (high.cooling_capacity - high.external_interstage_load) / duty_.number;
    duty_.hot_fouling = duty_.hot_medium == medium::r717 ? 0.0001f : 0;
    level_is_fixed_ = high.balance_by_load;
    finds_evaporating_ = level_is_fixed_ && high.fixed_temperature_side;
    // The level stays on the fixed side and the other side starts 5 K away. A level of -10 °C
    // gives -15 and -10 °C when the evaporating temperature is looked for, otherwise -10 and -5
    // °C.
    const Real level = level_is_fixed_ ? high.fixed_intermediate_temperature : high.evaporating_temperature;
    duty_.evaporating_temperature = finds_evaporating_ ? level - first_difference : level;
    duty_.condensing_temperature = finds_evaporating_ ? level : level + first_difference;
  }

  void take_stage_values() {
    // Where no stage of this plant is connected, the values already in the duty remain in force.
    if (const auto stage = sucking_stage(place_)) {
      const auto& s = records::stage_data.stage[*stage];
      duty_.liquid_temperature = s.condensing_temperature - records::rated_subcooling(*stage);
      duty_.superheat = s.suction_superheat;
    }
    if (const auto stage = feeding_stage(place_)) {
      duty_.hot_gas_temperature = records::stage_data.cycle[*stage].discharge_temperature;
      duty_.subcooling = records::rated_subcooling(*stage);
    }
  }

  /// Goes from a temperature to the one that the coefficients found at it give, until both agree. How the last two
  /// steps differ tells how far the next one should go.
  Status find_temperature() {
    constexpr Real settled = 0.001f, widest = 100;  // K
    // A reference to the shared settings: a limit outside 1 to 50 is corrected there too, not just
    // for this search.
    Int& limit = records::exchanger_engine_settings.iteration_limit;
    if (limit < 1 || limit > 50) limit = 50;
    // Also a reference, so each new value is at once what condense() and boil() read from the
    // duty.
    Real& moved = finds_evaporating_ ? duty_.evaporating_temperature : duty_.condensing_temperature;
    const Real fixed = finds_evaporating_ ? duty_.condensing_temperature : duty_.evaporating_temperature;
    Real last_moved = 0, last_found = 0;
    for (int pass = 0; pass < limit; ++pass) {
      Status status = condense();
      if (status == 0) status = boil();
      if (status != 0) return status;
      const Real difference = duty_.capacity * 1000 / (duty_.overall_k * apparatus_.geometry.transfer_area);
      // Written as a negation so that NaN, for instance from a zero area and zero capacity, fails
      // as well.
      if (!(difference <= widest)) return cascade_status::failed;
      duty_.mean_temperature_difference = difference;
      const Real found = finds_evaporating_ ? fixed - difference : fixed + difference;
      const Real step = found - moved;
      // Slope of the found over the tried temperature, 0 in the first pass. If 30 leads to 34 and
      // 34 to 32, it is (32 - 34) / (34 - 30) = -0.5, and the next trial is 34 - 2 / 1.5 = 32.67.
      // The clamp keeps the divisor 1 - slope between 0.5 and 6, so it can't reach zero or turn
      // the step round.
      const Real slope =
          pass > 0 && moved != last_moved ? std::clamp((found - last_found) / (moved - last_moved), -5.0f, 0.5f) : 0;
      last_moved = moved;
      last_found = found;
      // Once settled, the found value itself is taken, so that the stored temperatures differ by
      // exactly the stored mean difference, apart from rounding.
      moved = std::abs(step) <= settled ? found : moved + step / (1 - slope);
      if (std::abs(step) <= settled) return 0;
    }
    return cascade_status::failed;
  }

  /// Heat that a kilogram gives off, kJ.
  Real condensing_heat(const refrig::SaturatedState& state) const {
    // Bounds the heat from below so that a nearly vanishing enthalpy difference can't blow up the
    // mass flow. A result of 0 means that the properties failed; condense() then gets a flow that
    // isn't finite and gives up.
    constexpr Real least = 10;
    if (is_interstage() && has_compressor(Stage::low)) {
      // Between the stages the low stage's own cycle is preferred, provided both its enthalpies
      // have been found.
      const auto& cycle = records::stage_data.cycle.low;
      if (cycle.discharge_enthalpy > 0 && cycle.liquid_enthalpy > 0)
        return std::max(least, cycle.discharge_enthalpy - cycle.liquid_enthalpy);
    }
    const Real tc = duty_.condensing_temperature;
    Status vapour = 0, liquid = 0, member = 0;
    // The gas is taken at least 1 K above condensation, because the condensing temperature may
    // climb past the stated gas temperature during the search.
    const Real gas = refrig::vapour_enthalpy(duty_.hot_medium, state.bubble_pressure,
                                             std::max(tc + 1, duty_.hot_gas_temperature), vapour);
    const Real condensate = refrig::liquid_enthalpy(duty_.hot_medium, tc - duty_.subcooling, liquid, member);
    return vapour == 0 && liquid == 0 ? std::max(least, gas - condensate) : 0;
  }

  /// The side in the tubes: mass flow, coefficient and pressure drop.
  Status condense() {
    const auto& [definition, tube, geometry] = apparatus_;
    // The refrigerants live in different slots, so every step that asks for properties opens a
    // scope on the slot of its own side.
    const records::SlotScope scope(row_.hot_slot, true);
    refrig::SaturatedState state;
    state.bubble_temperature = duty_.condensing_temperature;
    Status status = 0;
    refrig::find_saturated_state(duty_.hot_medium, refrig::SaturationKind::one_pressure, state, status);
    if (status != 0) return cascade_status::failed;
    duty_.hot_flow = duty_.capacity / condensing_heat(state);
    if (!(duty_.hot_flow > 0) || !std::isfinite(duty_.hot_flow)) return cascade_status::failed;

    const Condensate film = {state.vapour_enthalpy - state.liquid_enthalpy, 1 / state.liquid_density,
                             state.liquid_conductivity, state.liquid_viscosity};
    // The transfer area is that around the tubes; area_ratio converts the flux to the inner
    // surface, where the film lies. Capacity is in kW, hence the 1000.
    const Real heat_flux = duty_.capacity * 1000 * tube.area_ratio / geometry.transfer_area;
    // The film coefficient depends on the temperature difference across the film, which in turn
    // depends on the coefficient at the given flux, so the two are balanced against each other.
    const CondensingFilm found = balance_condensing_film(heat_flux, [&](Real difference) {
      FilmGroups groups;
      return film_condensation_coefficient(tube, geometry.pass_length, film, difference, groups, status);
    });
    duty_.film_coefficient[condensing_side] = found.coefficient;
    // A coefficient this low, or NaN, is reported as too small an exchanger rather than as a
    // failed calculation.
    if (!(found.coefficient > 1)) return cascade_status::too_small;
    hot_density_ = state.liquid_density;
    duty_.pressure_drop = cascade_condensing_head(
        {duty_.hot_flow, geometry.pass_length, tube.inner_diameter, definition.passes, geometry.tube_count,
         state.vapour_density, state.liquid_density, state.vapour_viscosity, state.liquid_viscosity},
        duty_.tube_velocity);
    return 0;
  }

  /// The side around the tubes, and with it the overall coefficient.
  Status boil() {
    // Must follow condense() in the same pass, whose film coefficient enters the resistance below.
    const auto& [definition, tube, geometry] = apparatus_;
    const records::SlotScope scope(row_.cold_slot, false);
    if (!find_cold_states(duty_, cold_)) return cascade_status::failed;
    const Real difference = std::abs(duty_.condensing_temperature - duty_.evaporating_temperature);
    const Real wall_fouling = duty_.cold_medium == medium::r717 ? 0.0001f : 0.000035f;
    // Everything between the condensing vapour and the boiling film, per area around the tubes:
    // wall, outer fouling, and the inner film and fouling brought to the outer surface by
    // area_ratio. The overall coefficient then lacks only the boiling film.
    const Real rest = tube.wall_thickness / tube.wall_conductivity + wall_fouling +
                      (1 / duty_.film_coefficient[condensing_side] + duty_.hot_fouling) * tube.area_ratio;

    const PoolBoiling boiling = {cold_,          duty_.cold_medium,      duty_.evaporating_temperature,
                                 duty_.capacity, geometry.transfer_area, geometry.tube_count};
    // Equal temperatures would leave the bundle calculation nothing to start from, so 1 K stands
    // in.
    const Real driving = difference == 0 ? 1 : difference;
    BundleBoiling found;
    Status status = 0;
    find_bundle_boiling(flooded_bundle(apparatus_, 1 / rest), boiling, driving, driving, found, status);
    // Where the bundle calculation has no answer, the coefficient for pool boiling on a plain tube
    // takes its place; only if that fails too is the pass given up.
    if (status != 0) found.coefficient = pool_boiling_coefficient(outer_kind::plain, tube, boiling, status);
    if (status != 0) return cascade_status::failed;
    duty_.film_coefficient[boiling_side] = found.coefficient;
    duty_.overall_k = 1 / (rest + 1 / found.coefficient);
    return 0;
  }

  /// What the boiling side needs beside the heat transfer.
  bool finish_cold_side() {
    const records::SlotScope scope(row_.cold_slot, false);
    // Computed again because the search sets its final temperature after the last call of boil().
    if (!find_cold_states(duty_, cold_)) return false;
    // The refrigerating effect is only the fallback; the enthalpies of the stage that sucks here
    // take precedence once both are known. A heat that isn't positive gives a flow of 0 instead of
    // a division by zero.
    Real heat = cold_.refrigerating_effect;  // kJ/kg
    if (const auto stage = sucking_stage(place_)) {
      const auto& cycle = records::stage_data.cycle[*stage];
      if (cycle.suction_enthalpy > 0 && cycle.liquid_enthalpy > 0)
        heat = cycle.suction_enthalpy - cycle.liquid_enthalpy;
    }
    duty_.cold_flow = heat > 0 ? duty_.capacity / heat : 0;
    check_separator();
    find_rectifier_load();
    return true;
  }

  // Of the possible outcomes only missing sizes and too high an inlet velocity have a message
  // here; missing properties pass silently. None of them fails the rating.
  void check_nozzles() {
    Status status = 0;
    find_cascade_nozzle_velocities(place_, duty_, status);
    messages_.raise_if(status == cascade_nozzle_status::no_sizes, row_.says.nozzle_geometry);
    messages_.raise_if(status == cascade_nozzle_status::too_fast, row_.says.inlet_velocity);
  }

  // Without a built-in separator only the switch is set, and loss and velocities keep what the
  // duty held. With one, the loss counts as at least 0.3 K.
  void check_separator() {
    duty_.separator_switch = 1;
    if (apparatus_.definition.separator_count < 1) return;
    SeparatorCheck check;
    check.message_slot = messages_.slot;
    check.refrigerant = duty_.cold_medium;
    check.saturation_temperature = duty_.evaporating_temperature;
    check.units = duty_.number;
    check.capacity = duty_.capacity;
    SeparatorResult found;
    Status status = 0;
    rate_built_in_separator(check, cold_, apparatus_, found, status);
    duty_.separator_loss = std::max(0.3f, found.temperature_loss);
    auto& [velocity, ratio] = duty_.separator_result;
    velocity = found.vapour_velocity;
    ratio = found.velocity_ratio;
    messages_.raise_if(status != 0, row_.says.separator);
  }

  // Not applied to r717. The load is for all apparatuses together, hence the factor, which is
  // right only while the capacity is still per apparatus.
  void find_rectifier_load() {
    duty_.rectifier_present = duty_.cold_medium != medium::r717;
    if (!duty_.rectifier_present) return;
    RectifierDuty rectifier;
    rectifier.refrigerant = duty_.cold_medium;
    rectifier.capacity = duty_.capacity * duty_.number;
    rectifier.oil_content = duty_.oil_content_after_separator;
    rectifier.oil_concentration = duty_.oil_content_in_evaporator;
    rectifier.liquid_temperature = duty_.liquid_temperature;
    Status status = 0;
    duty_.oil_rectifier_capacity = find_oil_rectifier_load(rectifier, cold_, status);
    messages_.raise_if(status != 0, row_.says.rectifier);
  }

  /// Closer than this, both temperatures say nothing about the exchanger any more.
  void keep_least_difference() {
    // With a fixed level the temperature that was looked for gives way, never the fixed one: at
    // -10 °C fixed for boiling, a condensing temperature of -9.2 °C becomes -8 °C. At the
    // evaporator and condenser there is only a message and the temperatures stay.
    constexpr Real least = 2;  // K
    if (duty_.condensing_temperature - duty_.evaporating_temperature >= least) return;
    if (!is_interstage()) return messages_.raise(message::evaporator::difference_too_small);
    if (level_is_fixed_) {
      if (finds_evaporating_) {
        duty_.evaporating_temperature = duty_.condensing_temperature - least;
      } else {
        duty_.condensing_temperature = duty_.evaporating_temperature + least;
      }
      duty_.mean_temperature_difference = least;
    }
    Messages{records::message_slot::low_stage}.raise(message::stage::cascade_at_least_difference, least);
    messages_.raise(message::evaporator::cascade_at_least_difference, least);
  }

  // The head is in metres of liquid and the drop in kPa: 2 m at 600 kg/m³ make 2 * 600 * 9.81 /
  // 1000 = 11.8 kPa.
  void store_pressure_drop() {
    result_.pressure_head[condensing_side] = duty_.pressure_drop;
    result_.pressure_drop[condensing_side] = Real(duty_.pressure_drop * hot_density_ * gravity / 1000);
  }

  const CascadePlace place_;
  const Real share_;
  // Must stay declared before the members below, whose initialisers read it; members are
  // initialised in order of declaration.
  const PlaceRow& row_;
  const Messages messages_;
  Apparatus apparatus_;
  // Working copies; only run() writes them back.
  records::CascadeDuty duty_;
  records::PositionResult result_;
  records::CycleValues cold_;  // states of the boiling refrigerant
  bool finds_evaporating_ = false;
  bool level_is_fixed_ = false;  // of the interstage cooler
  Real hot_density_ = 0;         // kg/m³, liquid
};

/// Between two stages the exchanger decides how far their temperatures lie apart. One that can't take all of the heat
/// is rated for as much as it can: so far apart, the low stage gives less. Where the plant stands like that, the error
/// fails it.
Status rate_interstage() {
  constexpr CascadePlace place = CascadePlace::interstage;
  constexpr int halvings = 6;
  const Status whole = CascadeRating(place).run();
  // An apparatus of the wrong kind fails at any share, so trying smaller ones would be pointless.
  if (whole == 0 || !is_cascade_exchanger(apparatus_of(Position::interstage_cooler))) return whole;
  Real taken = 0, too_much = 1;
  // Halves the interval between a share that works and one that doesn't, down to 1/64. If up to
  // 0.7 is possible, the trials 0.5, 0.75, 0.625, 0.6875, 0.719 and 0.703 end with 0.6875.
  // Accepted shares only grow, so the records hold the largest one, even when the last trial
  // failed.
  for (int i = 0; i < halvings; ++i) {
    const Real share = (taken + too_much) / 2;
    (CascadeRating(place, share).run() == 0 ? taken : too_much) = share;
  }
  const Messages messages{records::message_slot::interstage_cooler};
  // What the trials raised speaks for their shares. For the whole heat the verdict is always that
  // the exchanger is too small, even though the status is 0 when part of it could be taken.
  messages.clear(interstage_messages.failed);
  messages.raise(interstage_messages.too_small);
  return taken > 0 ? 0 : whole;
}

}  // namespace

void rate_cascade_exchanger(CascadePlace place, Status& status) {
  status = !is_known(place)                    ? cascade_status::failed
           : place == CascadePlace::interstage ? rate_interstage()
                                               : CascadeRating(place).run();
}

// Head in metres of liquid for complete condensation from vapour to liquid along all passes. Input
// that can't be rated gives 0 for both head and velocity. Liquid must be denser than vapour, or
// the slip terms below would divide by zero.
Real cascade_condensing_head(const CondensingTubes& tubes, Real& velocity) {
  velocity = 0;
  const double liquid = tubes.liquid_density, vapour = tubes.vapour_density, diameter = tubes.inner_diameter;
  const Int passes = tubes.passes;
  if (passes < 1 || tubes.tubes < 1 || !(diameter > 0 && vapour > 0 && liquid > vapour && tubes.mass_flow > 0))
    return 0;
  // Each pass has only its part of the tubes: 1 kg/s through 100 tubes in 4 passes means 25 tubes
  // with 0.04 kg/s each. The velocity is that of the flow while it is all vapour.
  const double mass_flux = passes * double(tubes.mass_flow) / tubes.tubes / circle_area(diameter);
  velocity = Real(mass_flux / vapour);
  const auto volume = [=](double quality) { return (1 - quality) / liquid + quality / vapour; };  // homogeneous, m³/kg

  // Negative, since the flow slows down as it condenses and gives back pressure; this lowers the
  // total.
  const double acceleration = 1 / liquid - 1 / vapour;
  double turns = (volume(1) + volume(0)) / 4;  // into the first pass and out of the last one
  // The vapour share is taken to fall evenly from pass to pass, so with 4 passes the turns lie at
  // 0.75, 0.5 and 0.25. Each turn costs one velocity head, the inlet and the outlet half of one.
  for (Int pass = 1; pass < passes; ++pass) turns += volume(1 - double(pass) / passes) / 2;

  // Friction at half the vapour, which slips over the liquid
  const double x = 0.5;
  const double slip = std::sqrt(liquid * volume(x));
  const double drops = 1 / (std::sqrt(liquid / vapour) - 1);
  // Effective specific volume of the slipping mixture. With a slip of 1 the first factor becomes 1
  // and the second the homogeneous volume, which is a handy check after a change.
  const double mean =
      (((slip - 1) * (slip - 1) * drops + 1) * (1 - x) / slip + x) * ((1 - x) * slip / liquid + x / vapour);  // m³/kg
  // The phases are weighted by the volume they take up, so the vapour dominates although both have
  // the same mass.
  const double viscosity = ((1 - x) * tubes.liquid_viscosity / liquid + x * tubes.vapour_viscosity / vapour) / mean;
  const double friction = 0.0067 + 0.145 * std::pow(mass_flux * diameter / viscosity, -0.3286);
  const double lost = acceleration + turns + 2 * friction * mean / diameter * tubes.length * passes;
  return Real(mass_flux * mass_flux * lost / (liquid * gravity));
}

void find_cascade_nozzle_velocities(CascadePlace place, records::CascadeDuty& duty, Status& status) {
  // Stays the answer for an unknown place or when an area or nozzle count isn't positive; the
  // velocities in the duty are then left untouched.
  status = cascade_nozzle_status::no_sizes;
  if (!is_known(place)) return;
  const PlaceRow& row = row_of(place);
  const Apparatus apparatus = apparatus_of(row.position);
  // Bound by position: the tube nozzles carry the condensing refrigerant, the shell nozzles the
  // boiling one.
  const auto& [tube_in, tube_out, shell_in, shell_out] = apparatus.geometry.nozzle_area;
  const Real inlets = Real(apparatus.definition.inlet_nozzle_count);
  const Real outlets = Real(apparatus.definition.outlet_nozzle_count);
  if (!(tube_in > 0 && tube_out > 0 && shell_in > 0 && shell_out > 0 && inlets > 0 && outlets > 0)) return;
  status = 0;
  // These names refer to the duty itself, so assigning to them stores the result.
  auto& [cold_in, cold_out, hot_in, hot_out] = duty.nozzle_velocity;

  constexpr Real fastest = 10;  // m/s
  {
    const records::SlotScope scope(row.cold_slot, false);
    records::CycleValues states;
    if (find_cold_states(duty, states)) {
      // Liquid colder than the boiling temperature would give a negative flash fraction; it counts
      // as liquid without vapour. With a quality of 0.2, 0.0015 and 0.4 m³/kg mix to 0.0812 m³/kg.
      const Real quality = std::max(0.0f, states.flash_fraction);
      const Real volume = (1 - quality) * states.evaporating_liquid_volume + quality * states.evaporating_vapour_volume;
      cold_in = volume * duty.cold_flow / (shell_in * inlets);
      cold_out = states.evaporating_vapour_volume * duty.cold_flow / (shell_out * outlets);
      if (cold_in > fastest) status = cascade_nozzle_status::too_fast;
    } else {
      status = cascade_nozzle_status::no_properties;
    }
  }

  const records::SlotScope scope(row.hot_slot, false);
  Status found = 0, member = 0;
  Real volume = 0;
  // The low stage's known discharge volume saves the property calculation; a value that isn't
  // positive leads to it after all.
  if (place == CascadePlace::interstage && has_compressor(Stage::low))
    volume = records::stage_data.cycle.low.discharge_volume;
  if (!(volume > 0)) {
    const auto pressure = refrig::pressure_at(refrig::Side::dew, duty.hot_medium, duty.condensing_temperature);
    volume = pressure
                 ? refrig::vapour_volume(duty.hot_medium, *pressure,
                                         std::max(duty.condensing_temperature, duty.hot_gas_temperature), found, member)
                 : 0;
    if (found != 0 || !pressure) status = cascade_nozzle_status::no_properties;
  }
  hot_in = volume * duty.hot_flow / tube_in;
  Real liquid_volume = refrig::liquid_volume(duty.hot_medium, duty.condensing_temperature, found, member);
  if (found != 0) {
    status = cascade_nozzle_status::no_properties;
    // Equal to 800 kg/m³, so that an outlet velocity is still stored although the status reports
    // the missing properties.
    liquid_volume = 0.00125f;
  }
  hot_out = liquid_volume * duty.hot_flow / tube_out;
}

}  // namespace exchanger
