// Brings a duty into a consistent state after any of its inputs has changed.
#include "hxplate/duty/duty.h"
#include "hxplate/duty/duty_checks.h"
#include "hxplate/duty/side_states.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

// Hands the code back with or without a finding, so that a caller can test and return in one `if`.
int reported(const Duty& duty, const Finding& finding, const char* module = "2-phase duty") {
  if (finding) duty.Report(finding.text, module);
  return finding.code;
}

/// Until the exchanger is known, a side that changes its phase loses no pressure.
void CarryPressures(DutySide& side) {
  if (!side.ChangesPhase()) return;
  const auto fill = [](QualifiedValue& holder, float value) {
    if (!holder.known()) holder.Default(value);
  };
  // The order matters, as each line may use what the one before has filled: an inlet pressure of 1
  // MPa alone becomes both saturation pressures. Known values stay.
  fill(side.saturationPressure, side.inletPressure.value);
  fill(side.outletSaturationPressure, side.saturationPressure.value);
  if (side.index == hot && quality::is_superheated(side.inletQuality.value))
    fill(side.inletTemperature, side.fluid->dewTemperature);
  if (side.index == cold && quality::is_superheated(side.outletQuality.value))
    fill(side.outletPressure, side.outletSaturationPressure.value);
}

/// A fifth of the side's pressure. A thermosiphon has its liquid head instead.
float DefaultAllowedPressureDrop(const DutySide& side) {
  const bool boils = side.index == cold && !is_single_phase(side.fluid->flowType);
  if (boils && side.duty->evaporatorMode == EvaporatorMode::thermosiphon) return not_given;
  float pressure = side.EffectiveInletPressure();
  // A boiling side is measured by its outlet pressure, and by the inlet only when that is missing.
  // 500 kPa allows a drop of 100 kPa.
  if (boils) pressure = FloatOrDefault(side.EffectiveOutletPressure(), pressure);
  if (given(pressure)) return 0.2f * pressure;
  return boils ? 20e3f : 100e3f;
}

/// Only a design has limits.
void ApplyPressureDropLimits(Duty& duty) {
  for (DutySide& side : duty.sides) {
    if (duty.context->calcTypeInput != calc_type::design)
      side.allowedPressureDrop.Clear();
    else if (duty.reportMessages)
      side.allowedPressureDrop.Default(DefaultAllowedPressureDrop(side));
  }
}

int check_and_balance(Duty& duty, const DutySide* changed_side, Change change) {
  if (!duty.Side(hot).fluid || !duty.Side(cold).fluid)
    return reported(duty, {duty_result::no_fluid, "Fluids not given!"});

  // What the last solve or rating has left would pass for known: a search tries one temperature after another.
  for (DutySide& side : duty.sides) side.ClearComputed();
  // Only the side that changed hears what changed; the other is checked under `Change::structure`.
  // `CheckParameters` relies on both having passed.
  for (DutySide& side : duty.sides)
    if (int code =
            reported(duty, CheckInputs(side, &side == changed_side ? change : Change::structure), "2-phase side"))
      return code;
  if (int code = reported(duty, CheckParameters(duty, changed_side, change))) return code;

  // `Solve` sets this back to 0 on every return from here, and after a `NumericError` too.
  duty.context->sink->SetBusy(1);
  for (DutySide& side : duty.sides)
    if (int code = reported(duty, PrepareState(side), "2-phase side")) return code;
  if (int code = reported(duty, CheckTemperatures(duty))) return code;
  if (int code = duty.SolveDuty(true)) return code;
  for (DutySide& side : duty.sides) CarryPressures(side);
  // The first check saw the inputs and prepared states; this one also sees the temperatures that
  // the balance and `CarryPressures` have added.
  if (int code = reported(duty, CheckTemperatures(duty))) return code;
  // Follows `CarryPressures`, since the default limit is a fifth of a pressure that may only now
  // be known.
  ApplyPressureDropLimits(duty);
  // Its code is not returned: a finding about ranges is reported, but the duty still counts as
  // solved.
  reported(duty, CheckRanges(duty));
  duty.solvedOk = duty.reportMessages;
  return duty_result::solved;
}

// After a failure the computed values go as well, so that half a solution does not stand beside
// the user's inputs.
void tidy_up(Duty& duty, bool failed) {
  for (DutySide& side : duty.sides) {
    side.ClearQualityDependent();
    side.CarrySubcooledInlet();
    if (failed) side.ClearComputed();
  }
  if (!failed) return;
  duty.heatLoad.Default(not_given);
  duty.itemValue.Default(not_given);
}

}  // namespace

int Duty::Solve(DutySide* changed_side, Change change) {
  solvedOk = resultValid = false;
  int result = duty_result::switched_off;
  if (autoCalculate) {
    try {
      result = check_and_balance(*this, changed_side, change);
    } catch (const NumericError&) {
      result = reported(*this, {duty_result::numeric_failure, "Numeric error has occured! Results not reliable!"});
    }
  }
  // The context's flag can be set without an exception; after a caught one the user has already
  // been told.
  if (result != duty_result::numeric_failure && context->numericError)
    Report("Numeric error has occured! Results not reliable!\nClose Item and start with <New Item>");
  // Without both fluids, or with automatic solving off, the values stay as they are.
  if (autoCalculate && result < duty_result::no_fluid) tidy_up(*this, result != duty_result::solved);
  // Runs whatever the result, and its findings do not alter it.
  for (const DutySide& side : sides)
    for (const Finding& finding : CheckCriticalTemperatures(side)) Report(finding.text);

  context->sink->SetBusy(0);
  context->sink->Refresh();
  resultValid = result == duty_result::solved;
  return result;
}

}  // namespace hxplate
