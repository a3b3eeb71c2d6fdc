/*
 * Takes a calculation through duty, design temperatures, plate selection, configuration check and
 * `Attach`, in that order, since later stages use what earlier ones left in the shared object. A
 * stage that fails ends the run with false, and a `NumericError` from any of them is turned into a
 * message and a flag.
 */
#include "hxplate/entry/calculate_now.h"

#include "hxplate/design/design_driver.h"
#include "hxplate/entry/configuration_check.h"
#include "hxplate/entry/plate_selection.h"

namespace hxplate {

namespace {

constexpr const char* step_name = "Calculate now";

bool calculate(CalculationObject& calculation) {
  Item& item = calculation.item;
  if (!calculation.duty.solvedOk && calculation.duty.RunWithMessages() != duty_result::solved) return false;
  derive_design_temperatures(calculation);
  SelectPlates(calculation);
  if (item.selected.empty()) {
    calculation.results.clear();
    return false;
  }
  // `derive_design_temperatures` clears `resultValid` when it changes a value, so a new design
  // temperature brings the check back even for an item already rated.
  if (!item.resultValid && ThermalConfigCheck(calculation) != 0) return false;
  if (calculation.calcType != calc_type::design && calculation.calcType != calc_type::rating) {
    calculation.Error("Calculation type " + std::to_string(calculation.calcTypeInput) + " is not available!",
                      step_name);
    return false;
  }
  if (!item.reliable) {
    calculation.Error(
        "Plate selection is not reliable! Check other PHE:s after calculation or Abort and do a manually selection.",
        step_name);
  }
  // One empty result for each selected plate, so nothing of an earlier run remains.
  calculation.results.assign(item.selected.size(), {});
  Attach(calculation.duty, item, calculation.results, calculation.limits, calculation.corrections);
  calculation.ShowCandidate(calculation.currentCandidate, true);
  return calculation.has_candidate() && calculation.CurrentResults().resultValid;
}

}  // namespace

bool CalculateNow(CalculationObject& calculation) {
  try {
    return calculate(calculation);
  } catch (const NumericError&) {
    calculation.Error("Numeric error has occured! Results not reliable!\nRestart with <New Item>!", step_name);
    calculation.numericError = true;
    return false;
  }
}

}  // namespace hxplate
