/*
 * Narrows the available plates to those worth designing in full. An empty list is an error and a
 * single plate is taken as it is; otherwise each plate gets a cost, estimated from the area that
 * the duty's temperature profiles call for, and the cheapest stay. The profiles must come from a
 * solved duty, so without a valid result the whole list is kept instead of being ranked.
 */
#include "hxplate/entry/plate_selection.h"

#include <algorithm>

#include "hxplate/types/numeric_helpers.h"

namespace hxplate {

namespace {

constexpr std::size_t most_designed = 7;
// Both marks lie far above real costs, so such plates stay only when too few others are left. With
// 5 costs, 3 outdone and 2 unknown, the seventh lowest is 1e21: 8 plates stay and the unknown ones
// go.
constexpr float outdone_estimate = 1e21f, unknown_estimate = 1e22f;

/// The same model is offered thinner, or as thick and of a plainer material.
bool outdone(const PlateEntry& plate, const PlateList& offered) {
  return std::ranges::any_of(offered, [&](const PlateEntry& other) {
    return other.name == plate.name && other.altName == plate.altName &&
           (other.value < plate.value || (other.value == plate.value && other.code < plate.code));
  });
}

/// A measure of the area that one unit needs, m²: good for ranking only.
double area_measure(const Duty& duty, const Item& item) {
  constexpr double nominal_coefficient = 14000;  // W/(m² K)
  double difference = 0;
  // Counterflow pairing: hot point 0 meets the cold side's last point. The mean is then held at 1
  // K or more, which keeps the divisor below positive.
  for (int point = 0; point < point_count; ++point)
    difference += duty.Side(hot).profile.temperature[point] - duty.Side(cold).profile.temperature[last_point - point];
  difference = std::max(difference / point_count, 1.0);
  const int units = given(item.minUnits) ? item.minUnits : 1;
  return FloatOrDefault(duty.heatLoad.value, 100000) / (difference * units * nominal_coefficient);
}

float estimated_cost(const CalculationObject& calculation, const PlateEntry& entry, double area) {
  if (outdone(entry, calculation.item.available)) return outdone_estimate;
  const std::optional<Plate> plate = calculation.limits.FindName(entry.full_name());
  if (!plate || plate->channelTypes.empty()) return unknown_estimate;
  const auto& cost = plate->cost;
  if (cost[0] <= 0) return float(area * 4000);
  // The middle channel type stands for the plate, the lower of two when the count is even: index 1
  // of 4.
  const double plates = area / plate->channelTypes[(plate->channelTypes.size() - 1) / 2].plateArea;
  return float(cost[0] + 2 * plates * (cost[1] + cost[4] + cost[5] * entry.value * 1000.0));
}

void PreselectPlates(CalculationObject& calculation) {
  Item& item = calculation.item;
  if (item.available.size() <= most_designed || !calculation.duty.resultValid) {
    item.selected = item.available;
    item.reliable = calculation.duty.resultValid;
    return;
  }
  const double area = area_measure(calculation.duty, item);
  std::vector<float> estimates;
  for (const PlateEntry& entry : item.available) estimates.push_back(estimated_cost(calculation, entry, area));
  std::vector<float> ranking = estimates;
  std::ranges::sort(ranking);

  item.reliable = false;
  item.selected.clear();
  for (std::size_t i = 0; i < estimates.size(); ++i)
    if (estimates[i] <= ranking[most_designed - 1]) item.selected.push_back(item.available[i]);
}

}  // namespace

void SelectPlates(CalculationObject& calculation) {
  Item& item = calculation.item;
  if (item.manualSelection || (item.selectionDone && !calculation.duty.inputChanged)) return;
  if (item.available.empty()) {
    calculation.Error(no_plates_text, "Plate selection");
    // Neither selectionDone nor inputChanged is touched here, so the next call looks at the list
    // again.
    item.resultValid = false;
    item.selected.clear();
    return;
  }
  if (item.available.size() == 1) {
    item.selected = item.available;
    item.reliable = true;
  } else {
    calculation.sink->SetBusy(1);
    PreselectPlates(calculation);
    calculation.sink->SetBusy(0);
  }
  item.selectionDone = true;
  calculation.duty.inputChanged = false;
}

}  // namespace hxplate
