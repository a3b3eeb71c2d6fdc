/*
 * Takes in the inputs of a duty and solves it anew after most changes, and feeds the figures of a
 * rating back into it. The setters for values share one path, which notes a marked change, fixes
 * the value and then solves. The arrangement and the rating's figures are taken over without
 * solving.
 */
#include "hxplate/duty/duty.h"

#include <algorithm>
#include <utility>

#include "hxplate/types/numeric_helpers.h"

namespace hxplate {

Duty::Duty(CalcContext& calculation) : context(&calculation), sides{{{*this, hot}, {*this, cold}}} {
  // Each side points to its neighbour inside this object, so a copy would point into the original.
  for (int side : both_sides) sides[side].otherSide = &sides[other_side(side)];
}

void Duty::Store(QualifiedValue& holder, float value, DutySide* side, Change change) {
  // Must precede Fix, which replaces the old value that is compared here.
  if (!WithinTolerance(value, holder.value, 0.08f, 0.01f, 0.001f)) inputChanged = true;
  holder.Fix(value);
  Solve(side, change);
}

void Duty::SetHeatLoad(float watts) {
  Store(heatLoad, watts, nullptr, Change::heat_load);
}

void Duty::SetLiquidLineTemperature(float celsius) {
  Store(liquidLineTemperature, celsius, nullptr, Change::liquid_line_temperature);
}

void Duty::SetLiquidSubcooling(float kelvin) {
  Store(liquidSubcooling, kelvin, nullptr, Change::liquid_subcooling);
}

void Duty::SetCoCurrent(bool on) {
  coCurrent = on;
  Solve();
}

void Duty::SetEvaporatorMode(EvaporatorMode mode, bool solve_now) {
  evaporatorMode = mode;
  if (solve_now) Solve();
}

void Duty::SetArrangement(int code) {
  arrangement = code;
  for (DutySide& side : sides) side.flowDirection = side.usual_direction();
}

int Duty::SetAutoCalculate(bool on) {
  const bool was_on = std::exchange(autoCalculate, on);
  // Without a switch from off to on nothing is solved, and the earlier setting is answered as 0 or
  // 1.
  return on && !was_on ? Solve() : was_on;
}

int Duty::RunWithMessages() {
  // Solve does nothing while this is off, so it is forced on and restored afterwards.
  const bool was_on = std::exchange(autoCalculate, true);
  reportMessages = true;
  const int result = Solve();
  reportMessages = false;
  autoCalculate = was_on;
  return result;
}

void Duty::TakeItemResults(const ItemResult& result) {
  const auto take = [](QualifiedValue& holder, float value, int times = 1) {
    if (given(value)) holder.Default(value * float(times));
  };
  // A rating describes one unit: 3 units at 2 kg/s make a duty of 6 kg/s. Temperatures are not
  // multiplied.
  const int units = given(result.units) ? result.units : 1;
  for (DutySide& side : sides) {
    const ItemResultSide& rated = result.sides[side.index];
    take(side.massFlow, rated.massFlow, units);
    take(side.inletTemperature, rated.inletTemperature);
    take(side.outletTemperature, rated.outletTemperature);
  }
  if (!keepHeatLoad) take(heatLoad, result.heatLoad, units);
  itemValue = {result.meanTemperatureDifference, false};
}

float Duty::MaxTemperature() const {
  return std::max(sides[hot].MaxTemperature(), sides[cold].MaxTemperature());
}

void Duty::Report(const std::string& text, const char* module) const {
  if (reportMessages) context->Error(text, module);
}

}  // namespace hxplate
