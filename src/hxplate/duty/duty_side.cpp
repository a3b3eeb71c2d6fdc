/*
 * Turns an input on one stream into a stored value and a fresh solve of the duty, and reads the
 * stream's ends from what is stored. Plain setters go through `Store`, which tells the duty the
 * side and the kind of change; phase code and fluid touch several values at once and call
 * `Duty::Solve` themselves. Results of a design come in through the default setters, which start
 * no solve. The solver uses the clearing methods: `ClearComputed` before a balance,
 * `ClearQualityDependent` and then `CarrySubcooledInlet` after it.
 */
#include "hxplate/duty/duty_side.h"

#include <algorithm>

#include "hxplate/duty/duty.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

// The phase code wins: on an all-liquid side 0.5 becomes `subcooled_quality`, and so does a value
// taken back. Under other codes the value passes, `not_given` included.
float quality_allowed_by(int phase_code, float value) {
  if (phase_code == phase_code::all_liquid) return subcooled_quality;
  return phase_code == phase_code::all_vapour ? superheated_quality : value;
}

bool is_one_phase(int phase_code) {
  return phase_code == phase_code::all_liquid || phase_code == phase_code::all_vapour;
}

}  // namespace

void DutySide::Store(QualifiedValue& holder, float value, Change change) {
  duty->Store(holder, value, this, change);
}

void DutySide::SetPhaseCode(int code) {
  // Must be read before `phaseCode` is overwritten. Going from one phase to free has to replace
  // the marking qualities, which `quality_allowed_by` then turns into `not_given`.
  const bool set_free = code == phase_code::free && is_one_phase(phaseCode);
  phaseCode = code;
  if (set_free || is_one_phase(code)) {
    inletQuality.Fix(quality_allowed_by(code, not_given));
    outletQuality = inletQuality;
    for (QualifiedValue* state : {&inletPressure, &outletPressure, &inletStateTemperature, &outletStateTemperature})
      state->Clear();
  }
  if (code == phase_code::all_liquid) {
    saturationPressure.Clear();
    outletSaturationPressure.Clear();
  }
  duty->Solve(this);
}

void DutySide::SetFluid(std::shared_ptr<SideFluid> side_fluid) {
  fluid = std::move(side_fluid);
  // The fluid gets the address of this side's flow, not a number, so it follows later changes. A
  // fluid bound to a second side would point to that one's flow alone.
  fluid->sideFlow = &massFlow;
  const FlowType type = fluid->flowType;
  if (is_single_phase(type))
    inletQuality = outletQuality = {type == FlowType::liquid ? subcooled_quality : superheated_quality, false};
  gasLike = pressure_matters(type);
  duty->Solve(this);
}

void DutySide::SetMassFlow(float value) {
  Store(massFlow, value, Change::mass_flow);
}

void DutySide::SetAllowedPressureDrop(float value) {
  Store(allowedPressureDrop, value, Change::structure);
}

void DutySide::SetInletTemperature(float value) {
  const bool mixture = ChangesPhase() && fluid->flowType != FlowType::condensable;
  // Compares with the two marks themselves, not with the ranges in `quality`. This path skips the
  // solve, which would refresh the sink at its end, so it refreshes here.
  if (mixture && (inletQuality.value == superheated_quality || inletQuality.value == subcooled_quality)) {
    duty->notice = "This feature is not implemented yet! Give sat. Pressure!";
    inletTemperature.Clear();
    duty->context->sink->Refresh();
    return;
  }
  Store(inletTemperature, value, Change::inlet_temperature);
}

void DutySide::SetOutletTemperature(float value) {
  Store(outletTemperature, value, Change::outlet_temperature);
}

void DutySide::SetInletStateTemperature(float value) {
  Store(inletStateTemperature, value, Change::inlet_state_temperature);
}

void DutySide::SetOutletSuperheat(float value) {
  Store(outletSuperheat, value, Change::outlet_superheat);
}

void DutySide::SetSaturationPressure(float value) {
  Store(saturationPressure, value, Change::saturation_pressure);
}

void DutySide::SetOutletSaturationPressure(float value) {
  Store(outletSaturationPressure, value, Change::outlet_saturation_pressure);
}

void DutySide::SetInletPressure(float value) {
  // Taking the value back passes without a message. A refused number goes on to `Store` as not
  // given.
  if (index == cold && duty->evaporatorMode == EvaporatorMode::thermosiphon && given(value)) {
    duty->context->Error("Not possible to give inlet pressure for Thermosiphone!", "Two phase set");
    value = not_given;
  }
  Store(inletPressure, value, Change::inlet_pressure);
}

void DutySide::SetOutletPressure(float value) {
  if (index == cold && duty->evaporatorMode == EvaporatorMode::flashing && given(value)) {
    duty->context->Error("Not possible to give outlet pressure for Flashing!", "Two phase set");
    value = not_given;
  }
  Store(outletPressure, value, Change::outlet_pressure);
}

void DutySide::SetInletQuality(float value) {
  value = quality_allowed_by(phaseCode, value);
  // Compared after the phase code has had its say: 0.3 entered on an all-liquid side that already
  // holds the mark ends here, without a solve.
  if (value == inletQuality.value) return;
  if (index == cold && given(value)) {
    // The liquid line was another way to say the same.
    if (duty->liquidLineTemperature.given) duty->SetLiquidLineTemperature(not_given);
    if (duty->liquidSubcooling.given) duty->SetLiquidSubcooling(not_given);
  }
  Store(inletQuality, value, Change::inlet_quality);
}

void DutySide::SetOutletQuality(float value) {
  value = quality_allowed_by(phaseCode, value);
  if (value != outletQuality.value) Store(outletQuality, value, Change::outlet_quality);
}

// Reads the fluid without a test, so the four default setters need `SetFluid` to have run.
bool DutySide::TakesDefaults() const {
  return fluid->flowType != FlowType::gases_with_liquids;
}

// The hot side counts only superheat here, the cold side only subcooling: a hot inlet of 1.2 is a
// state, one of 1.05 still belongs to saturation.
bool DutySide::InletIsState() const {
  return ChangesPhase() && (index == hot ? quality::is_superheated : quality::is_subcooled)(inletQuality.value);
}

bool DutySide::OutletIsState() const {
  return ChangesPhase() && (index == hot ? quality::is_subcooled : quality::is_superheated)(outletQuality.value);
}

void DutySide::SetInletPressureDefault(float value) {
  if (TakesDefaults()) (InletIsState() ? inletPressure : saturationPressure).Default(value);
}

void DutySide::SetInletTemperatureDefault(float value) {
  if (TakesDefaults()) (InletIsState() ? inletStateTemperature : inletTemperature).Default(value);
}

void DutySide::SetOutletPressureDefault(float value) {
  if (TakesDefaults()) (OutletIsState() ? outletPressure : outletSaturationPressure).Default(value);
}

void DutySide::SetOutletTemperatureDefault(float value) {
  if (TakesDefaults()) (OutletIsState() ? outletStateTemperature : outletTemperature).Default(value);
}

bool DutySide::ChangesPhase() const {
  return fluid && is_two_phase(fluid->flowType);
}

float DutySide::StreamInletTemperature() const {
  return FloatOrDefault(inletStateTemperature.value, inletTemperature.value);
}

float DutySide::StreamOutletTemperature() const {
  return FloatOrDefault(outletStateTemperature.value, outletTemperature.value);
}

float DutySide::EffectiveInletPressure() const {
  return FloatOrDefault(inletPressure.value, saturationPressure.value);
}

float DutySide::EffectiveOutletPressure() const {
  return FloatOrDefault(outletPressure.value, outletSaturationPressure.value);
}

// A state temperature of 12 °C over saturation at 7 °C gives 5 K, marked as computed. With either
// missing the answer is empty.
QualifiedValue DutySide::OutletSuperheat() const {
  if (outletSuperheat.given) return outletSuperheat;
  if (!outletStateTemperature.known() || !outletTemperature.known()) return {};
  return {outletStateTemperature.value - outletTemperature.value, false};
}

float DutySide::MaxTemperature() const {
  // The mark of a missing value lies below every temperature.
  return std::max(
      {inletTemperature.value, outletTemperature.value, inletStateTemperature.value, outletStateTemperature.value});
}

void DutySide::ClearComputed() {
  for (QualifiedValue* holder : {&massFlow, &allowedPressureDrop, &inletTemperature, &outletTemperature,
                                 &saturationPressure, &outletSaturationPressure, &inletPressure, &outletPressure,
                                 &inletStateTemperature, &outletStateTemperature, &outletSuperheat})
    holder->Default(not_given);
  // The qualities of a liquid or gas are marks from `SetFluid`; a solve would not set them again.
  if (fluid && is_single_phase(fluid->flowType)) return;
  inletQuality.Default(not_given);
  outletQuality.Default(not_given);
}

// Runs after the solve, when the outlet quality may be new: an outlet found at 0.4 loses its state
// values, as does an end without a quality.
void DutySide::ClearQualityDependent() {
  if (!quality::is_single_phase(inletQuality.value)) {
    inletPressure.Clear();
    inletStateTemperature.Clear();
  }
  if (!quality::is_single_phase(outletQuality.value)) {
    outletPressure.Clear();
    outletStateTemperature.Clear();
  }
}

void DutySide::CarrySubcooledInlet() {
  // Water without a phase code counts as subcooled too, but its inlet temperature is all that it has.
  if (index != cold || !carries_refrigerant() || !ChangesPhase()) return;
  if (duty->evaporatorMode != EvaporatorMode::thermosiphon || !quality::is_subcooled(inletQuality.value)) return;
  // The pressure has to be copied before the saturation value is cleared; an inlet pressure
  // already known stays.
  if (!inletPressure.known()) inletPressure.Default(saturationPressure.value);
  saturationPressure.Clear();
  inletTemperature.Clear();
}

}  // namespace hxplate
