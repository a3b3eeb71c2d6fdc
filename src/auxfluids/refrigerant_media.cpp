/*
 * Fills in the density, heat capacity, conductivity and viscosity of a refrigerant at one
 * temperature. `answer_refrigerant` first completes the saturation pair `reference` and
 * `companion`, working out one from the other, and picks the phase by comparing the temperature
 * with `reference`. It then hands over to property formulas, a mixture or a reference fluid,
 * depending on the code. The three helpers share `MediumProperties`: they read the temperature
 * there, store their results in it and answer `refrigerant_failed` when a call fails or the volume
 * is not positive.
 */
#include "auxfluids/refrigerant_media.h"

#include <algorithm>

#include "lpg/phase_state.h"
#include "records/medium_codes.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/constants.h"
#include "refrig/mixtures/reference_fluid_bridge.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"

namespace auxfluids {
namespace {

namespace medium = records::medium;
using medium_status::refrigerant_failed;

/// Runs property calls one after the other and remembers whether one of them failed.
struct Calls {
  Int medium;
  bool failed = false;

  // A failure stays remembered when later calls succeed, so one look at `failed` after a series is
  // enough. The value comes back in either case and counts only after that look.
  template <class Routine, class... Arguments>
  Real operator()(Routine routine, Arguments... arguments) {
    Status status = 0, member_status = 0;
    const Real value = routine(medium, arguments..., status, member_status);
    failed = failed || status != 0;
    return value;
  }
};

Status take_formulas(Int medium, Real saturation, Real pressure, MediumProperties& state) {
  Calls call{medium};
  Real volume;
  if (state.phase == medium_gas) {
    // On the line itself the vapour formulas may find the liquid.
    const Real t = std::max(state.temperature, saturation + 0.1f);
    volume = call(refrig::vapour_volume, pressure, t);
    state.heat_capacity = call(refrig::vapour_heat_capacity, saturation, t);
    state.conductivity = call(refrig::vapour_conductivity, saturation, t);
    state.viscosity = call(refrig::vapour_viscosity, saturation, t);
  } else {
    const Real t = state.temperature;
    volume = call(refrig::liquid_volume, t);
    state.heat_capacity = call(refrig::liquid_heat_capacity, t);
    // The liquid conductivity is worked out from the volume, so the volume has to be found first.
    state.conductivity = call(refrig::liquid_conductivity, volume, t);
    state.viscosity = call(refrig::liquid_viscosity, t);
  }
  // Written as a negation so that a NaN volume fails as well as zero. On failure the density keeps
  // its old value, but the other three properties are already overwritten.
  if (call.failed || !(volume > 0)) return refrigerant_failed;
  state.density = 1 / volume;
  return 0;
}

Status take_mixture(bool vapour, Real pressure, MediumProperties& state) {
  const auto phase = vapour ? lpg::Side::vapour : lpg::Side::liquid;
  lpg::PhaseProperties found;
  if (lpg::find_phase_state(phase, state.temperature, pressure, found) != 0 || !(found.volume > 0))
    return refrigerant_failed;
  state.density = 1 / found.volume;
  state.heat_capacity = found.heat_capacity;
  state.conductivity = found.conductivity;
  state.viscosity = found.viscosity;
  return 0;
}

Status take_reference_fluid(bool vapour, Real pressure, MediumProperties& state) {
  const auto phase = vapour ? refrig::SinglePhase::vapour : refrig::SinglePhase::liquid;
  refrig::ReferenceState thermal;
  refrig::ReferenceTransport transport;
  // The fluid has to be loaded before the two searches; `||` keeps that order and stops at the
  // first failure. `state` is written only once everything has succeeded.
  if (refrig::load_reference_fluid() != 0 ||
      refrig::find_reference_state(phase, state.temperature, pressure, thermal) != 0 ||
      refrig::find_reference_transport(phase, state.temperature, pressure, transport) != 0 || !(transport.volume > 0))
    return refrigerant_failed;
  state.density = 1 / transport.volume;
  state.heat_capacity = thermal.heat_capacity;
  state.conductivity = transport.conductivity;
  state.viscosity = transport.viscosity;
  return 0;
}

}  // namespace

Status answer_refrigerant(MediumProperties& state) {
  const Int medium = medium::own_code(state.medium);
  state.lowest = medium == medium::r717 ? -77 : medium::uses_slot(medium) ? -150 : -80;
  // Measured up to 250, whatever `highest` is: 327 for r717, 400 for a medium that uses a slot,
  // 330 for the others.
  state.span = 250 - state.lowest;
  state.highest = refrig::critical_temperature(medium) - 1;

  Calls call{medium};
  // From -900 up, `reference` is a given temperature. Anything lower means there is none, and it
  // is found from `companion`, or from `pressure` when `companion` is not positive.
  if (state.reference >= -900) {
    state.companion = call(refrig::saturation_pressure, state.reference);
  } else {
    if (!(state.companion > 0)) state.companion = state.pressure;
    state.reference = call(refrig::saturation_temperature, state.companion);
  }
  if (call.failed) return refrigerant_failed;

  const bool vapour = state.temperature >= state.reference;
  state.phase = vapour ? medium_gas : medium_liquid;
  if (!medium::uses_slot(medium)) return take_formulas(medium, state.reference, state.companion, state);
  // Only this copy is moved off the saturation line; `state.companion` stays as it is. With a
  // reference of 20, liquid at 19.95 gets at least the saturation pressure of 20.05, and vapour at
  // 20.05 at most that of 19.95.
  Real pressure = state.companion;
  if (!vapour) {
    // Just above the saturation pressure there is a liquid root for certain.
    pressure = std::max(pressure, call(refrig::saturation_pressure, state.temperature + 0.1f));
  } else if (state.temperature < state.reference + 0.1f) {
    // On the line itself rounding would decide whether there is a vapour root.
    pressure = std::min(pressure, call(refrig::saturation_pressure, state.temperature - 0.1f));
  }
  if (call.failed) return refrigerant_failed;
  return medium < medium::reference_mixture ? take_mixture(vapour, pressure, state)
                                            : take_reference_fluid(vapour, pressure, state);
}

}  // namespace auxfluids
