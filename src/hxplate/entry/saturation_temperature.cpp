/*
 * Finds the evaporating or condensing temperature that leaves an exchanger just the required
 * margin. CheckTeTcInput must pass first: it names the input that is lacking, and the search reads
 * those values without asking again. The search clears what the input states of the saturation,
 * takes a range from the other stream's temperatures and rates one trial after another, each
 * written into the same duty. At the end a temperature is set but not rated, so the caller has to
 * run the final calculation.
 */
#include "hxplate/entry/saturation_temperature.h"

#include <algorithm>

#include "hxplate/duty/saturation.h"
#include "hxplate/entry/calculate_now.h"
#include "hxplate/entry/margin_search.h"
#include "hxplate/fluids/side_fluid.h"

namespace hxplate {

namespace {

bool both_temperatures_known(const DutySide& side) {
  return side.inletTemperature.known() && side.outletTemperature.known();
}

// Tells the first lack only. A thermosiphon needs just the hot outlet, from which its range is
// measured; expansion needs the hot inlet as well, because that limits the superheated vapour.
std::string evaporator_lack(const Duty& duty) {
  const DutySide &secondary = duty.Side(hot), &refrigerant = duty.Side(cold);
  switch (duty.evaporatorMode) {
    case EvaporatorMode::thermosiphon:
      if (!refrigerant.outletQuality.known()) return "Outlet quality not defined!";
      if (refrigerant.inletQuality.value != subcooled_quality) return "Inlet quality has to be subcooled!";
      if (!secondary.outletTemperature.known()) return "Hot side Outlet temperatures has to be defined!";
      break;
    case EvaporatorMode::expansion:
      if (!refrigerant.OutletSuperheat().known()) return "Degree superheated not defined!";
      if (refrigerant.inletQuality.value < 0) return "Inlet quality not defined!";
      if (!both_temperatures_known(secondary)) return "Hot side Inlet- and Outlet temperatures has to be defined!";
      break;
    case EvaporatorMode::flashing:
      return "Flashing not allowed as flow type!";
  }
  return {};
}

std::string input_lack(const Duty& duty, FloatValue required_margin) {
  const bool condenses = duty.Side(hot).carries_refrigerant();
  // Equal covers both wrong cases: refrigerant on neither side and on both.
  if (condenses == duty.Side(cold).carries_refrigerant()) return "Not an Evaporator or Condeser!";
  if (!given(required_margin)) return "Margin not defined!";
  if (!condenses) return evaporator_lack(duty);
  return both_temperatures_known(duty.Side(cold)) ? "" : "Cold side Inlet- and Outlet temperatures has to be defined!";
}

// The duty refuses streams that come closer than 0.1 K.
constexpr float closest_approach = 0.11f, first_approach = 4;

// With water from 30 to 35 °C the search starts at 39 and may go down to 35.11. If superheated gas
// enters at 80 °C the range becomes 30.01 to 79.9. Without a known gas temperature the upper end
// stays open.
SearchRange condenser_range(const Duty& duty) {
  const DutySide& refrigerant = duty.Side(hot);
  const float water_in = duty.Side(cold).inletTemperature.value, water_out = duty.Side(cold).outletTemperature.value;
  SearchRange range{.condenser = true, .start = water_out + first_approach, .reference = water_in};
  range.lowest = water_out + closest_approach;
  if (refrigerant.inletQuality.value == superheated_quality) {
    // Hot gas can warm the water beyond the condensing temperature.
    range.lowest = water_in + 0.01f;
    if (refrigerant.inletStateTemperature.known()) range.highest = refrigerant.inletStateTemperature.value - 0.1f;
  }
  return range;
}

SearchRange evaporator_range(const Duty& duty) {
  const float brine_in = duty.Side(hot).inletTemperature.value, brine_out = duty.Side(hot).outletTemperature.value;
  SearchRange range{.condenser = false, .start = brine_out - first_approach, .reference = brine_out};
  range.highest = brine_out - closest_approach;
  if (duty.evaporatorMode != EvaporatorMode::expansion) return range;
  // The superheated vapour must stay below the brine that it meets at its outlet.
  const float warmest_vapour = duty.coCurrent ? brine_out - closest_approach : brine_in - 0.01f;
  // Brine from 12 to 7 °C allows 6.89 at most. With 8 K of superheat in counterflow the vapour
  // lowers that to 11.99 - 8 = 3.99. In co-current flow 5 K already gives 6.89 - 5 = 1.89, below
  // the start of 3, which the search then clamps.
  range.highest = std::min(range.highest, warmest_vapour - duty.Side(cold).OutletSuperheat().value);
  return range;
}

/// Whether the fluid can boil at this temperature. A mixture shows that only when the duty is solved.
bool SaturationValid(const SideFluid& fluid, float celsius) {
  if (fluid.count() > 1) return true;
  const FloatValue critical = fluid.components[0].criticalTemperature();
  // An unknown critical temperature does not rule the trial out, but a vapour pressure must exist.
  return (!given(critical) || celsius < critical) && given(fluid.vapourPressure(celsius));
}

/// The liquid of a blend starts to boil colder than it leaves.
float bubble_temperature(const DutySide& refrigerant, float at_outlet) {
  const SideFluid& fluid = *refrigerant.fluid;
  return fluid.count() == 1 ? GlideTemperatureAt(fluid.components[0], at_outlet, refrigerant.outletQuality.value)
                            : at_outlet;
}

/// What the input states of the saturation would hold the temperature that is sought.
void free_saturation(DutySide& refrigerant) {
  if (refrigerant.IsFirstSide()) {
    refrigerant.saturationPressure.Clear();
    refrigerant.inletPressure.Clear();
    const QualifiedValue& outlet = refrigerant.outletQuality;
    // An outlet temperature is kept when the outlet is single-phase or its quality is not given,
    // for then it need not be the saturation temperature. At a two-phase outlet it would pin the
    // value sought.
    if (!outlet.given || quality::is_single_phase(outlet.value)) return;
    refrigerant.outletTemperature.Clear();
  }
  refrigerant.outletSaturationPressure.Clear();
  refrigerant.outletPressure.Clear();
}

void set_saturation_temperature(DutySide& refrigerant, float celsius) {
  if (refrigerant.IsFirstSide()) return refrigerant.SetInletTemperature(celsius);
  // The liquid enters a thermosiphon subcooled, as the input check demands, so its boiling
  // temperature is set apart from the outlet's.
  if (refrigerant.duty->evaporatorMode == EvaporatorMode::thermosiphon)
    refrigerant.SetInletStateTemperature(bubble_temperature(refrigerant, celsius));
  refrigerant.SetOutletTemperature(celsius);
}

}  // namespace

std::string CheckTeTcInput(const Duty& duty, FloatValue required_margin) {
  const std::string lack = input_lack(duty, required_margin);
  return lack.empty() ? lack : lack + " Not possible to calucalte TE/TC!";
}

bool find_saturation_temperature(CalculationObject& calculation, float required_margin) {
  Duty& duty = calculation.duty;
  const bool condenser = duty.Side(hot).carries_refrigerant();
  DutySide& refrigerant = duty.Side(condenser ? hot : cold);
  const auto apply = [&](float celsius) {
    // An error left by one trial must not count against the next.
    calculation.numericError = false;
    set_saturation_temperature(refrigerant, celsius);
  };
  const auto margin_error = [&](float celsius) -> std::optional<float> {
    apply(celsius);
    if (!SaturationValid(*refrigerant.fluid, celsius) || duty.RunWithMessages() != duty_result::solved) return {};
    if (!CalculateNow(calculation)) return {};
    // The effective margin is a fraction, the required one a percentage: 0.12 against 10 gives an
    // error of 2 points.
    return 100 * calculation.results[0].effectiveMargin - required_margin;
  };

  // Off before the clearing below, which leaves the duty without a saturation state until a trial
  // sets one.
  duty.SetAutoCalculate(false);
  free_saturation(refrigerant);
  const SearchRange range = condenser ? condenser_range(duty) : evaporator_range(duty);
  calculation.inSearch = true;
  const std::optional<float> found = find_zero_margin_error(range, margin_error);
  calculation.inSearch = false;
  // After a failed search the duty still holds the last trial. The start replaces it, so that the
  // caller's final calculation can show why nothing could be rated.
  apply(found.value_or(range.start));
  return found.has_value();
}

}  // namespace hxplate
