#include "hxcore/runs/calculation.h"

#include "hxcore/runs/diagrams.h"

namespace hxcore {
namespace {

constexpr double usual_shear_exponent = 0.42;  // what a card's `C1` of 1 stands for

/// +1 to march from side 1's inlet, -1 from its outlet: from the end of which most is known.
int best_known_end(const GlobalCard& global) {
  const SideCard &first = global.side[side1], &second = global.side[side2];
  const int with_second = global.counter_current() ? -1 : 1;
  // An evaporator whose flow is to be found is known at its outlet.
  if (first.FreeT == Free::flow && first.evaporates()) return -1;
  if (second.FreeT == Free::flow && second.evaporates()) return -with_second;

  // Else each side with a free end wants to start at its other one; if they differ, one with two phases has its way.
  const int first_wants = -int(first.FreeT), second_wants = -int(second.FreeT) * with_second;
  if (first_wants * second_wants >= 0) return first_wants + second_wants < 0 ? -1 : 1;
  const SideCard& for_reverse = first_wants < 0 ? first : second;
  return for_reverse.Xin != for_reverse.Xut || is_wet(for_reverse.Xin) ? -1 : 1;
}

/// The card may turn the march round, but not that of a condenser: the superheat above a film dies away along the flow
/// and cannot be traced back from the outlet.
int SetFlowDirection(const GlobalCard& global) {
  if (global.side[side1].condenses()) return 1;
  if (global.side[side2].condenses()) return global.counter_current() ? -1 : 1;
  return global.Z1 > 0 ? best_known_end(global) : -best_known_end(global);
}

BySide<PropertyTable> BuildPropertyTables(const Cards& cards) {
  return {BuildPropertyTable(cards.fluid[side1]), BuildPropertyTable(cards.fluid[side2])};
}

bool lacks_flow(const SideCard& card) {
  return card.FreeT != Free::flow && card.M == 0;
}

}  // namespace

ChannelCalculation::ChannelCalculation(Cards& cards, Workspace& work)
    : cards_(cards), work_(work), tables_(BuildPropertyTables(cards)) {
  for (const int side : both_sides) SetPortOffsets(side);
}

void ChannelCalculation::SetPortOffsets(int side) {
  const SideCard& card = cards_.global.side[side];
  const MixtureTable& mixture = tables_[side].mixture;
  const double dew_end = mixture.temperature[0], bubble_end = mixture.bubble_end_temperature();
  if (tables_[side].kind != TableKind::mixture)
    offsets_[side] = {card.Pin, card.Put};
  else if (card.condenses())
    offsets_[side] = {card.Tin - dew_end, bubble_end - card.Tut};
  else
    offsets_[side] = {bubble_end - card.Tin, (card.Tut == 0 ? card.Tin : card.Tut) - dew_end};
}

void ChannelCalculation::SetEndTemperatures(int side, double saturation_correction) {
  SideCard& card = cards_.global.side[side];
  const PropertyTable& table = tables_[side];
  const EndOffsets& offset = offsets_[side];
  if (table.kind != TableKind::mixture) {
    if (!table.has_elevation() || !card.Sat) return;
    card.Pin = offset.inlet + table.boiling_point_elevation(offset.inlet, card.Xin) + saturation_correction;
    card.Put = offset.outlet + table.boiling_point_elevation(offset.outlet, card.Xut) + saturation_correction;
    return;
  }
  // A mixture's table is its duty: only an end that is all vapour or all liquid can lie beyond it.
  const MixtureTable& mixture = table.mixture;
  const auto beyond = [&](double offset, double quality) { return is_wet(quality) ? 0 : std::max(offset, 0.0); };
  const int heating = card.condenses() ? -1 : 1;
  card.Xin = mixture.quality.back();
  card.Xut = mixture.quality.front();
  card.Pin = mixture.bubble_end_temperature();
  card.Put = mixture.temperature.front();
  if (heating < 0) {
    std::swap(card.Xin, card.Xut);
    std::swap(card.Pin, card.Put);
    card.Sat = true;
  }
  card.Tin = card.Pin - heating * beyond(offset.inlet, card.Xin);
  card.Tut = card.Put + heating * beyond(offset.outlet, card.Xut);
  if (card.Sat) return;
  card.Pin = mixture.bubble_end_pressure;
  card.Put = mixture.dew_end_pressure;
}

bool ChannelCalculation::RunCalculation(const BySide<double>& saturation_correction) {
  GlobalCard& global = cards_.global;
  const float area_margin = work_.result.area_margin;
  work_.result = {};
  work_.result.area_margin = area_margin;
  if (global.params.shear_exponent == 1) global.params.shear_exponent = usual_shear_exponent;
  for (const int side : both_sides) SetEndTemperatures(side, saturation_correction[side]);
  if (global.mode != Mode::correlation_test && std::ranges::any_of(global.side, lacks_flow))
    return work_.fail(failure::no_flow);

  BySide<SideDuty> duties = BuildSideDuties(global, tables_, SetFlowDirection(global));
  runs_along_ = {duties[side1].along > 0, duties[side2].along > 0};
  const bool succeeded = march_.RunNodeMarch(cards_, duties, work_);
  global.side[side1].M = duties[side1].flow;
  SetDiagrams(work_.profile);
  return succeeded;
}

}  // namespace hxcore
