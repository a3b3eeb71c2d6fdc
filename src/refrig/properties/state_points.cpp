/*
 * Completes a saturated state from one given value, or a state point from its pressure and one
 * further quantity. The medium code decides who answers: the property routines for formula codes,
 * the mixture model for hydrocarbons, or the reference equations. A state point first gets the
 * saturated state at its pressure, which supplies the phase properties and, for formula codes,
 * decides the phase. The current medium slot is shared by all steps: it has to be set up
 * beforehand, and it receives compositions, phase and surface tension.
 */
#include "refrig/properties/state_points.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"
#include "lpg/flash.h"
#include "records/find_slot.h"
#include "records/medium_codes.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/blend_fits.h"
#include "refrig/mixtures/constants.h"
#include "refrig/mixtures/reference_fluid_bridge.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/liquid_temperature.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

namespace refrig {
namespace {

namespace medium = records::medium;
using base::zero_celsius;

enum : Status { done = 0, no_answer = 1, property_failed = 2, too_close_to_critical = 3 };

bool has_slot() {
  return records::find_slot(records::medium_slots.current_slot) != nullptr;
}

// All kinds of states name the properties of a phase alike.
template <class Phase>
void store_vapour(const Phase& phase, BothPhases& state) {
  state.vapour_enthalpy = Real(phase.enthalpy);
  state.vapour_entropy = Real(phase.entropy);
  state.vapour_heat_capacity = Real(phase.heat_capacity);
  state.vapour_conductivity = Real(phase.conductivity);
  state.vapour_viscosity = Real(phase.viscosity);
  // A volume of 0 or less gives a density of 0 instead of a division by zero.
  state.vapour_density = phase.volume > 0 ? Real(1 / phase.volume) : 0;
}
template <class Phase>
void store_liquid(const Phase& phase, BothPhases& state) {
  state.liquid_enthalpy = Real(phase.enthalpy);
  state.liquid_entropy = Real(phase.entropy);
  state.liquid_heat_capacity = Real(phase.heat_capacity);
  state.liquid_conductivity = Real(phase.conductivity);
  state.liquid_viscosity = Real(phase.viscosity);
  state.liquid_density = phase.volume > 0 ? Real(1 / phase.volume) : 0;
}

/// The phases of refrigerants with formulas or fits (codes 1 to 29), by the property routines.
class FormulaPhases {
 public:
  explicit FormulaPhases(Int medium) : medium(medium) {}

  /// `saturation` is the dew temperature at `pressure`.
  ReferencePhase vapour(Real pressure, Real saturation, Real celsius) {
    // The transport formulas begin a little above the saturation line.
    const Real dry = std::max(celsius, saturation + 0.1f);
    ReferencePhase phase;
    const Real volume = ask(vapour_volume, pressure, celsius);
    phase.volume = volume;
    // Called directly, since `ask` would pass a second status that this routine does not take.
    phase.enthalpy = vapour_enthalpy(medium, pressure, celsius, status);
    note(status);
    // Codes below `r404a` and `r717` take the entropy from the volume just found, so the volume
    // has to come first. The other blends have a fit by pressure and temperature.
    phase.entropy = medium < medium::r404a || medium == medium::r717 ? ask(vapour_entropy, volume, celsius)
                                                                     : blend_entropy(pressure, celsius);
    // These three take the slightly raised temperature: vapour saturated at -10 °C is evaluated at
    // -9.9 °C. Volume, enthalpy and entropy keep the true one.
    phase.heat_capacity = ask(vapour_heat_capacity, saturation, dry);
    phase.conductivity = ask(vapour_conductivity, saturation, dry);
    phase.viscosity = ask(vapour_viscosity, saturation, dry);
    return phase;
  }
  ReferencePhase liquid(Real celsius) {
    ReferencePhase phase;
    const Real volume = ask(liquid_volume, celsius);
    phase.volume = volume;
    phase.enthalpy = ask(liquid_enthalpy, celsius);
    phase.entropy = liquid_entropy(celsius);
    phase.heat_capacity = ask(liquid_heat_capacity, celsius);
    phase.conductivity = ask(liquid_conductivity, volume, celsius);
    phase.viscosity = ask(liquid_viscosity, celsius);
    return phase;
  }
  /// The families have no liquid entropy: enthalpy / temperature stands for it.
  double liquid_entropy(Real celsius) {
    // A failure of the fit is not noted, as it merely selects the substitute: 200 kJ/kg at 0 °C
    // gives about 0.73 kJ/(kg K). Only a failure of the enthalpy counts.
    const Real entropy = blend_liquid_entropy(medium, celsius, status);
    return status ? ask(liquid_enthalpy, celsius) / (celsius + zero_celsius) : entropy;
  }
  Real pressure(bool bubble_side, Real celsius) {
    // The side stays switched after the call; `saturate_by_formulas` sets it back to the dew line
    // when it has finished.
    current_slot().bubble_side = bubble_side;
    return ask(saturation_pressure, celsius);
  }
  Real temperature(bool bubble_side, Real pressure) {
    current_slot().bubble_side = bubble_side;
    return ask(saturation_temperature, pressure);
  }
  // Failures add up over the life of the object, so a caller computes a whole set of values and
  // asks once at the end. None of them may be used if this is true.
  bool failed() const { return any_failed; }

 private:
  void note(Status found) { any_failed = any_failed || found != 0; }
  template <class Routine, class... Inputs>
  Real ask(Routine routine, Inputs... inputs) {
    // `status` is overwritten by the next call, so it has to be noted at once.
    const Real value = routine(medium, inputs..., status, reason);
    note(status);
    return value;
  }
  Real blend_entropy(Real pressure, Real celsius) {
    const Real entropy = blend_vapour_entropy(medium, pressure, celsius, status);
    note(status);
    return entropy;
  }

  Int medium;
  Status status = 0, reason = 0;
  bool any_failed = false;
};

// The one value that a saturated state starts from. Its kind answers two separate questions, which
// side and which quantity, and the routines below branch on these.
struct Given {
  SaturationGiven what;
  Real value;

  bool dew() const { return what == SaturationGiven::dew_temperature || what == SaturationGiven::dew_pressure; }
  bool temperature() const {
    return what == SaturationGiven::dew_temperature || what == SaturationGiven::bubble_temperature;
  }
};

/// The first value that is not 0; none means a dew temperature of 0 °C.
Given given_value(const SaturatedState& state) {
  if (state.dew_temperature != 0) return {SaturationGiven::dew_temperature, state.dew_temperature};
  if (state.dew_pressure != 0) return {SaturationGiven::dew_pressure, state.dew_pressure};
  if (state.bubble_temperature != 0) return {SaturationGiven::bubble_temperature, state.bubble_temperature};
  if (state.bubble_pressure != 0) return {SaturationGiven::bubble_pressure, state.bubble_pressure};
  return {SaturationGiven::dew_temperature, 0};
}

Status saturate_by_formulas(Int medium, bool one_pressure, const Given& given, SaturatedState& state) {
  FormulaPhases phases(medium);
  // The side of the given value is solved first, then the other side at the same pressure or the
  // same temperature. For a bubble temperature of 40 °C and one pressure, the bubble pressure at
  // 40 °C is found and the dew temperature follows from it. For one temperature, both sides stay
  // at 40 °C and the dew pressure is computed instead.
  const bool bubble = !given.dew();
  const Real celsius = given.temperature() ? given.value : phases.temperature(bubble, given.value);
  const Real pressure = given.temperature() ? phases.pressure(bubble, given.value) : given.value;
  const Real other_celsius = one_pressure ? phases.temperature(!bubble, pressure) : celsius;
  const Real other_pressure = one_pressure ? pressure : phases.pressure(!bubble, celsius);
  state.dew_temperature = bubble ? other_celsius : celsius;
  state.dew_pressure = bubble ? other_pressure : pressure;
  state.bubble_temperature = bubble ? celsius : other_celsius;
  state.bubble_pressure = bubble ? pressure : other_pressure;
  // The vapour belongs to the dew point and the liquid to the bubble point, so for a blend they
  // can differ in temperature or pressure.
  store_vapour(phases.vapour(state.dew_pressure, state.dew_temperature, state.dew_temperature), state);
  store_liquid(phases.liquid(state.bubble_temperature), state);
  current_slot().bubble_side = false;
  return phases.failed() ? property_failed : done;
}

Status saturate_hydrocarbons(bool one_pressure, const Given& given, SaturatedState& state) {
  using lpg::SaturationMode;
  // The mode names what is sought, not what is given: a dew pressure leads to `dew_temperature`.
  const SaturationMode first = given.temperature()
                                   ? given.dew() ? SaturationMode::dew_pressure : SaturationMode::bubble_pressure
                               : given.dew() ? SaturationMode::dew_temperature
                                             : SaturationMode::bubble_temperature;
  lpg::SaturationPoints points;
  // If a pressure is given, this sum is no temperature; the first search replaces it by the one
  // that belongs to the pressure.
  points.temperature = given.value + zero_celsius;
  if (!given.temperature()) points.pressure = given.value;
  lpg::LpgPhases phases;
  if (lpg::find_saturation(lpg::slot_feed(), first, points, phases) != 0) return property_failed;
  // The second search starts from the pressure or temperature that the first one left in `points`,
  // so their order matters. It yields both sides of the glide and the phases that are stored.
  const SaturationMode both = one_pressure ? SaturationMode::both_temperatures : SaturationMode::both_pressures;
  if (lpg::find_saturation(lpg::slot_feed(), both, points, phases) != 0) return property_failed;
  state.dew_pressure = Real(one_pressure ? points.pressure : points.dew_pressure);
  state.bubble_pressure = Real(one_pressure ? points.pressure : points.bubble_pressure);
  state.dew_temperature = Real((one_pressure ? points.dew_temperature : points.temperature) - zero_celsius);
  state.bubble_temperature = Real((one_pressure ? points.bubble_temperature : points.temperature) - zero_celsius);
  store_vapour(phases.vapour, state);
  store_liquid(phases.liquid, state);
  return done;
}

Status saturate_reference_fluid(bool one_pressure, const Given& given, SaturatedState& state) {
  ReferenceSaturation found;
  // The fluid has to be loaded before the search. The value is passed both as it is and in kelvin;
  // `given.what` tells which of the two counts.
  if (load_reference_fluid() != 0 ||
      find_reference_saturation(given.what, one_pressure, given.value, given.value + zero_celsius, found) != 0)
    return property_failed;
  state.dew_pressure = Real(found.dew_pressure);
  state.bubble_pressure = Real(found.bubble_pressure);
  state.dew_temperature = Real(found.dew_temperature - zero_celsius);
  state.bubble_temperature = Real(found.bubble_temperature - zero_celsius);
  store_vapour(found.vapour, state);
  store_liquid(found.liquid, state);
  return done;
}

bool plausible(const SaturatedState& state) {
  // Towards the critical point both phases become alike. Entropies of 1.750 and 1.749 differ by
  // less than 0.1 % and are rejected, while 1.75 and 1.10 pass. A NaN fails these comparisons as
  // well.
  return (state.vapour_entropy - state.liquid_entropy) / state.vapour_entropy >= 0.001f &&
         state.vapour_enthalpy > state.liquid_enthalpy && state.liquid_heat_capacity > 0 &&
         state.vapour_heat_capacity > 0;
}

FlashGiven given_quantity(const StatePoint& point) {
  // A value of 0 means not given. Temperature goes before enthalpy and enthalpy before entropy; if
  // all are 0, the state is taken at 0 °C.
  if (point.temperature != 0) return FlashGiven::temperature;
  if (point.enthalpy != 0) return FlashGiven::enthalpy;
  return point.entropy != 0 ? FlashGiven::entropy : FlashGiven::temperature;
}

/// A quantity between the bubble and the dew point at one pressure.
struct Span {
  // A share of 0 is the bubble point and 1 the dew point: between 200 and 400 a value of 250 has
  // the share 0.25. `share_of` needs two different ends.
  double liquid, vapour;
  double at(double share) const { return liquid + share * (vapour - liquid); }
  double share_of(double value) const { return (value - liquid) / (vapour - liquid); }
};

/// How far a two-phase state has come from the bubble to the dew point. A blend takes its own way in every quantity.
struct Shares {
  // Moles and mass are the vapour fractions; the others tell where a quantity lies in its own
  // span.
  double temperature, enthalpy, entropy, moles, mass;
};

template <class Composition>
void store_compositions(const Composition& vapour_mole, const Composition& liquid_mole, const Composition& vapour_mass,
                        const Composition& liquid_mass) {
  records::MediumSlot& slot = current_slot();
  // The limits keep the loop within the composition arrays whatever count the slot holds.
  const int count = std::clamp<int>(slot.component_count, 1, int(vapour_mole.size()));
  for (int i = 0; i < count; ++i) {
    const auto k = std::size_t(i);
    slot.vapour_mole_percent[i] = Real(100 * vapour_mole[k]);
    slot.liquid_mole_percent[i] = Real(100 * liquid_mole[k]);
    slot.vapour_mass_percent[i] = Real(100 * vapour_mass[k]);
    slot.liquid_mass_percent[i] = Real(100 * liquid_mass[k]);
  }
}

/// A single phase has the composition of the fluid.
void store_overall_composition() {
  records::MediumSlot& slot = current_slot();
  for (int i = 0; i < std::clamp<int>(slot.component_count, 1, 15); ++i) {
    slot.vapour_mole_percent[i] = slot.liquid_mole_percent[i] = slot.mole_percent[i];
    slot.vapour_mass_percent[i] = slot.liquid_mass_percent[i] = slot.mass_percent[i];
  }
}

/// Lets the reference equations split a blend that has only fits of its own. Their enthalpies and entropies count from
/// other zeros, so everything is handed over as its share of the way from the bubble to the dew point.
void split_blend(FlashGiven given, Real pressure, double share, Shares& shares) {
  ReferenceSaturation saturation;
  // Each early return leaves `shares` and the slot's composition as the caller prepared them, so a
  // failed split falls back to equal shares.
  if (find_reference_saturation(SaturationGiven::dew_pressure, true, pressure, 0, saturation) != 0) return;
  const Span temperature{saturation.bubble_temperature, saturation.dew_temperature};
  const Span enthalpy{saturation.liquid.enthalpy, saturation.vapour.enthalpy};
  const Span entropy{saturation.liquid.entropy, saturation.vapour.entropy};
  // All quantities are filled in, but `given` tells the flash which one counts. An enthalpy of 250
  // between 200 and 400 becomes 45 where the reference equations run from 0 to 180. The results
  // are turned back into shares of these spans.
  ReferenceFlash flash;
  flash.pressure = pressure;
  flash.temperature = temperature.at(share);
  flash.enthalpy = enthalpy.at(share);
  flash.entropy = entropy.at(share);
  if (flash_reference_fluid(given, flash) != 0 || flash.phase != two_phases) return;
  shares = {temperature.share_of(flash.temperature), enthalpy.share_of(flash.enthalpy), entropy.share_of(flash.entropy),
            flash.vapour_fraction, flash.vapour_mass_fraction};
  store_compositions(flash.vapour_mole, flash.liquid_mole, flash.vapour_mass, flash.liquid_mass);
}

/// The vapour's or liquid's temperature from its enthalpy or entropy.
Real single_phase_temperature(Int medium, FlashGiven given, const StatePoint& point, Real bubble, Status& status) {
  Status reason = 0;
  const bool by_enthalpy = given == FlashGiven::enthalpy;
  if (point.phase == vapour_phase)
    return by_enthalpy ? temperature_from_enthalpy(medium, point.pressure, point.enthalpy, status, reason)
                       : temperature_from_entropy(medium, point.pressure, point.entropy, status, reason);
  if (by_enthalpy) return liquid_temperature_from_enthalpy(medium, point.enthalpy, status);
  // The search has to invert the same `liquid_entropy` that gave the saturated state, including
  // its fit for blends. It starts in the 10 K below the bubble point, which is also the upper
  // limit, since liquid at this pressure is no warmer.
  return solve({bubble - 10.0, bubble, -300, bubble, 0.001, 1e-5}, status, [&](Real celsius, Status& failed) {
    // A new object for each trial temperature keeps an earlier failure from marking later trials
    // as failed.
    FormulaPhases phases(medium);
    const double entropy = phases.liquid_entropy(celsius);
    failed = phases.failed();
    return point.entropy - entropy;
  });
}

Status complete_by_formulas(Int medium, FlashGiven given, const SaturatedState& saturation, StatePoint& point) {
  // Only the composition of the phases needs the reference equations: without them it stays 0.
  if (records::medium_slots.current_slot == 1 && !slot_holds(medium)) {
    Status ignored = 0;
    set_up_fluid(medium, ignored);
  }
  // Without the reference equations, or with a single component, the phases are not split and all
  // shares stay equal.
  const bool blend = load_reference_fluid() == 0 && current_slot().component_count > 1;
  // Stored first as the default; a successful split overwrites it.
  store_overall_composition();

  const Span temperature{saturation.bubble_temperature, saturation.dew_temperature};
  const Span enthalpy{saturation.liquid_enthalpy, saturation.vapour_enthalpy};
  const Span entropy{saturation.liquid_entropy, saturation.vapour_entropy};
  // Picks the span and the value by the same rule, so that both belong to the given quantity.
  const auto choose = [given](const auto& t, const auto& h, const auto& s) {
    return given == FlashGiven::temperature ? t : given == FlashGiven::enthalpy ? h : s;
  };
  const Span span = choose(temperature, enthalpy, entropy);
  const double value = choose(point.temperature, point.enthalpy, point.entropy);
  // A NaN would fail both comparisons below and pass for a two-phase state.
  if (!std::isfinite(value)) return property_failed;
  // The dew end is tested first, so a value exactly on it is vapour. Where both temperatures are
  // equal, a given temperature can't lead to two phases.
  point.phase = value >= span.vapour ? vapour_phase : value <= span.liquid ? liquid_phase : two_phases;

  if (point.phase == two_phases) {
    // The value lies strictly between the ends here, so they differ and the share is between 0 and
    // 1. It serves for every quantity unless a blend is split.
    const double share = span.share_of(value);
    Shares shares = {share, share, share, share, share};
    if (blend) split_blend(given, point.pressure, share, shares);
    // The shares are laid over the spans of the formulas again, which brings back their own zeros.
    // The properties of both phases are already in `point`, copied from the saturated state.
    point.temperature = Real(temperature.at(shares.temperature));
    point.enthalpy = Real(enthalpy.at(shares.enthalpy));
    point.entropy = Real(entropy.at(shares.entropy));
    point.molar_vapour_fraction = Real(shares.moles);
    point.mass_vapour_fraction = Real(shares.mass);
    return done;
  }

  Status status = done;
  if (given != FlashGiven::temperature)
    point.temperature = single_phase_temperature(medium, given, point, saturation.bubble_temperature, status);
  FormulaPhases phases(medium);
  const bool vapour = point.phase == vapour_phase;
  // Only the fields of the phase that is present are replaced; those of the other keep their
  // saturated values.
  const ReferencePhase phase = vapour ? phases.vapour(point.pressure, saturation.dew_temperature, point.temperature)
                                      : phases.liquid(point.temperature);
  vapour ? store_vapour(phase, point) : store_liquid(phase, point);
  point.molar_vapour_fraction = point.mass_vapour_fraction = vapour;
  // The given quantity keeps the caller's value instead of one recomputed from the temperature
  // found.
  if (given != FlashGiven::enthalpy) point.enthalpy = Real(phase.enthalpy);
  if (given != FlashGiven::entropy) point.entropy = Real(phase.entropy);
  return status || phases.failed() ? property_failed : done;
}

/// Takes over what a flash of the mixture or reference model has found.
template <class Flash, class Phases>
void store_flash(const Flash& flash, const Phases& phases, Int phase, StatePoint& point) {
  point.temperature = Real(flash.temperature - zero_celsius);
  point.enthalpy = Real(flash.enthalpy);
  point.entropy = Real(flash.entropy);
  point.molar_vapour_fraction = Real(flash.vapour_fraction);
  point.mass_vapour_fraction = Real(flash.vapour_mass_fraction);
  point.phase = phase;
  // Any phase other than liquid fills the vapour fields, even one that is neither plain vapour nor
  // two-phase.
  if (phase != liquid_phase) store_vapour(phases.vapour, point);
  if (phase == liquid_phase || phase == two_phases) store_liquid(phases.liquid, point);
  store_compositions(phases.vapour_mole, phases.liquid_mole, phases.vapour_mass, phases.liquid_mass);
}

Status complete_hydrocarbons(FlashGiven given, StatePoint& point) {
  lpg::FlashState flash;
  flash.pressure = point.pressure;
  flash.temperature = point.temperature + zero_celsius;
  flash.enthalpy = point.enthalpy;
  flash.entropy = point.entropy;
  lpg::LpgPhases phases;
  // The cast relies on both enumerations giving the same numbers to temperature, enthalpy and
  // entropy.
  if (lpg::flash_mixture(lpg::slot_feed(), lpg::FlashMode(given), flash, phases) != 0) return property_failed;
  // The mixture model numbers its phases one lower than `StatePoint` does.
  store_flash(flash, phases, flash.phase + 1, point);
  return done;
}

Status complete_reference_fluid(FlashGiven given, StatePoint& point) {
  ReferenceFlash flash;
  flash.pressure = point.pressure;
  flash.temperature = point.temperature + zero_celsius;
  flash.enthalpy = point.enthalpy;
  flash.entropy = point.entropy;
  if (load_reference_fluid() != 0 || flash_reference_fluid(given, flash) != 0) return property_failed;
  // This flash carries its phases and compositions itself, so it is passed for both arguments.
  store_flash(flash, flash, flash.phase, point);
  return done;
}

}  // namespace

void find_saturated_state(Int medium, SaturationKind kind, SaturatedState& state, Status& status) {
  status = has_slot() && medium <= medium::last_refrigerant ? done : no_answer;
  if (status) return;
  const bool one_pressure = kind == SaturationKind::one_pressure;
  const Given given = given_value(state);
  status = !medium::uses_slot(medium)           ? saturate_by_formulas(medium, one_pressure, given, state)
           : medium < medium::reference_mixture ? saturate_hydrocarbons(one_pressure, given, state)
                                                : saturate_reference_fluid(one_pressure, given, state);
  if (status) return;
  if (!plausible(state)) return void(status = too_close_to_critical);
  // Comes last because it needs a valid bubble point; it takes the liquid's specific volume, hence
  // the reciprocal.
  current_slot().surface_tension = surface_tension(medium, state.bubble_temperature, 1 / state.liquid_density);
}

void find_state_point(Int medium, StatePoint& point, Status& status) {
  status = has_slot() && point.pressure > 0 && medium <= medium::last_refrigerant ? done : no_answer;
  if (status) return;
  const FlashGiven given = given_quantity(point);
  point.phase = 0;

  // The saturated phases at this pressure; above the critical pressure there are none.
  SaturatedState saturation;
  // With the other fields at 0, `given_value` picks the dew pressure, and `one_pressure` then
  // yields both temperatures at it.
  saturation.dew_pressure = point.pressure;
  Status saturation_status = done;
  find_saturated_state(medium, SaturationKind::one_pressure, saturation, saturation_status);
  // Cleared so that no half-filled values reach the point.
  if (saturation_status) saturation = {};
  // Copies the phase properties alone; the caller's pressure and given quantity stay in place.
  static_cast<BothPhases&>(point) = saturation;

  // Formula codes can't be placed in a phase without the saturated state. The other models run
  // their own flash, so they can still answer where there is no saturation.
  if (!medium::uses_slot(medium))
    status = saturation_status ? property_failed : complete_by_formulas(medium, given, saturation, point);
  else
    status = medium < medium::reference_mixture ? complete_hydrocarbons(given, point)
                                                : complete_reference_fluid(given, point);
  if (status) return;
  current_slot().phase_selector = point.phase;
  // Replaces the value from the saturated state, since liquid may be colder than its bubble point.
  // For vapour the saturated value remains.
  if (point.phase == liquid_phase || point.phase == two_phases)
    current_slot().surface_tension = surface_tension(medium, point.temperature, 1 / point.liquid_density);
}

}  // namespace refrig
