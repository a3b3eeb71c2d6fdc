/*
 * Keeps the pack, the calculation type and the shown result in step while the user switches
 * between them. A change of type or edit mode either copies the current candidate's pack into
 * `item` or releases the grouping, and then tells the host through `sink`. A change of type
 * between two real types also solves the duty again, whereas a new margin in edit mode is worked
 * into the existing result without solving.
 */
#include "hxplate/plates/calculation_object.h"

namespace hxplate {

CalculationObject::CalculationObject(cDutyUI& host, std::string_view data_folder) : CalcContext(host) {
  limits.Open(data_folder);
  corrections.Open(data_folder);
  item.ResetGrouping(Grouping::single);
  duty.item = &item;
  duty.SetArrangement(0);
}

// An index past the results is stored but shows nothing. A candidate without a valid result
// reports its error and leaves the duty as it was.
void CalculationObject::ShowCandidate(int index, bool show) {
  currentCandidate = index < 0 ? no_count : index;
  if (!show || !has_candidate()) return;
  if (!CurrentResults().resultValid) return Error(CurrentResults().errorText, "PHE thermal design");
  duty.TakeItemResults(CurrentResults());
  sink->Refresh();
  currentCandidate = index;  // a host may look at other candidates while it refreshes
  sink->WriteReport();
}

// Needs a current candidate, which both callers check. Using the same number as lower and upper
// limit pins the units to those of the result.
void CalculationObject::take_current_pack() {
  const ItemResult& result = CurrentResults();
  item.SetPasses(result.sides[hot].passes, result.sides[cold].passes);
  item.SetUnits(result.units, result.units);
}

void CalculationObject::SetCalculationType(int type) {
  const int old_type = calcTypeInput;
  calcTypeInput = type;
  // `calcTypeInput` keeps what was chosen, even none, while `calcType` always names a calculation
  // that can run.
  calcType = type == calc_type::none ? calc_type::performance : type;
  item.marginMode = type != calc_type::design;
  if (item.marginMode) item.margin.Clear();
  // The margin is already cleared by now, but a change from or to none doesn't touch the pack or
  // solve anything.
  if (old_type == type || old_type == calc_type::none || type == calc_type::none) return;

  if (old_type == calc_type::design && type == calc_type::rating && has_candidate()) {
    take_current_pack();
    // There is one result for each selected plate, so the candidate's index also finds its plate.
    if (item.selected.size() != 1) SetSelectedPlates({item.selected[currentCandidate]});
  } else if (old_type == calc_type::rating && type == calc_type::design) {
    item.ResetGrouping(Grouping::not_valid);
    // Limits that are missing or crossed go back to those of a new Item.
    if (!given(item.minUnits) || item.maxUnits < item.minUnits) item.SetUnits(Item().minUnits, Item().maxUnits);
  }
  sink->Notify();
  duty.Solve();
}

void CalculationObject::SetEditMode(bool on) {
  if (editMode == on) return;
  editMode = on;
  if (on) {
    // `calcTypeInput` is left alone, so that leaving edit mode can return to it.
    calcType = calc_type::rating;
    if (!has_candidate()) return;
    take_current_pack();
  } else {
    Error(
        "Results sometimes not reliable when changing back from Edit Mode! "
        "Check Grouping, PHE Selection and Calculation type!",
        "PHE");
    calcType = calcTypeInput == calc_type::none ? calc_type::rating : calcTypeInput;
    if (calcType != calc_type::design && calcType != calc_type::flow_optimization) return;
    item.ResetGrouping(Grouping::not_valid);
  }
  sink->Notify();
}

void CalculationObject::SetMargin(FloatValue margin, bool fixed) {
  // A margin that isn't given can't be fixed.
  item.margin = {margin, fixed && given(margin)};
  item.resultValid = false;
  if (!editMode || !has_candidate()) return;
  item.margin.value = item.margin_or_zero();
  restate_for_margin(item.margin.value);
  sink->WriteReport();
}

// Works per unit, so load and flows are divided by the number of units. The clean coefficient
// covers fouling first and then the margin: with a service value of 4000, a fouling of 0.00005 and
// a margin of 0.1, it is 1.1 / (0.00025 - 0.00005) = 5500. The effective margin then puts the
// whole reserve into one figure, 5500 / 4000 - 1 = 0.375, and the effective fouling expresses the
// same reserve as a resistance.
void CalculationObject::restate_for_margin(float margin) {
  ItemResult& result = CurrentResults();
  const double load = double(duty.heatLoad.value) / result.units;
  const double service = load / (double(result.effectivePlateArea) * duty.itemValue.value);
  const double clean = (margin + 1) / (1 / service - item.fouling);
  result.margin = margin;
  result.heatLoad = float(load);
  result.serviceK = float(service);
  result.cleanK = float(clean);
  result.effectiveMargin = float(clean / service - 1);
  result.effectiveFouling = float(1 / service - 1 / clean);
  for (const int side : both_sides) {
    const DutySide& stream = duty.Side(side);
    result.sides[side].massFlow = stream.massFlow.value / float(result.units);
    result.sides[side].inletTemperature = stream.inletTemperature.value;
    result.sides[side].outletTemperature = stream.outletTemperature.value;
  }
}

void CalculationObject::SetSelectedPlates(const PlateList& plates) {
  // The choice was made for the duty as it is now.
  if (item.SetSelectedPlates(plates) && item.selectionDone && !item.manualSelection) duty.inputChanged = false;
}

}  // namespace hxplate
