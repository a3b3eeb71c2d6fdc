#include "hxcore/runs/sizing.h"

namespace hxcore {

Sizing::Sizing(Cards& cards, ChannelCalculation& calculation, Workspace& work)
    : cards_(cards),
      calculation_(calculation),
      work_(work),
      given_(cards.global),
      given_scale_(cards.plate.scale),
      last_run_(cards.global) {}

bool Sizing::search(SizeBounds bounds) {
  bounds_ = bounds;
  steps_ = 0;
  do {
    if (!calculation_.RunCalculation()) return false;
    last_run_ = cards_.global;
    last_scale_ = cards_.plate.scale;
  } while (SizingStep());
  return true;
}

bool Sizing::rate_found_size() {
  cards_.global = last_run_;
  cards_.plate.scale = last_scale_;
  cards_.global.mode = Mode::rating;
  const bool succeeded = calculation_.RunCalculation();
  work_.result.heat_margin -= float(calculation_.required_margin());
  return succeeded;
}

int Sizing::largest_size() const {
  return std::max(given_.side[side1].Nch, whole(given_scale_));
}

int Sizing::size() const {
  if (given_.Modules > 1) return cards_.global.Modules;
  return given_scale_ > 0 ? whole(cards_.plate.scale) : cards_.global.side[side1].Nch;
}

/// False, and nothing is changed, when a side would be left without a channel.
bool Sizing::set_size(int size) {
  SideCard &first = cards_.global.side[side1], &second = cards_.global.side[side2];
  if (size < 1) return false;
  if (given_.Modules > 1) {
    cards_.global.Modules = size;
    for (const int s : both_sides) cards_.global.side[s].Nch = given_.side[s].Nch / given_.Modules * size;
  } else if (given_scale_ > 0) {
    cards_.plate.scale = size;
  } else {
    if (second.Nch + size - first.Nch < 1) return false;
    second.Nch += size - first.Nch;
    first.Nch = size;
  }
  return true;
}

/// The factor on the channels that would bring a pressure drop down to its limit; 1 when both are within.
double Sizing::drop_excess() const {
  if (given_scale_ > 0) return 1;
  for (const int s : both_sides) {
    const double ratio = work_.result.channel_drop[s].total / cards_.global.side[s].drop_limit();
    if (ratio > 1) return std::sqrt(ratio);
  }
  return 1;
}

int Sizing::next_size(double excess) {
  const int tried = size();
  if (excess > 1 && tried < bounds_.upper) {
    work_.show(" ** skipped: dP Limit\n");
    bounds_.lower = std::max(bounds_.lower, tried);
    return std::min(whole(tried * excess + 1), bounds_.upper);
  }
  work_.show("\n");
  if (work_.result.heat_margin > 0)
    bounds_.upper = std::min(bounds_.upper, tried);
  else
    bounds_.lower = std::max(bounds_.lower, tried);
  return (bounds_.lower + bounds_.upper + 1) / 2;
}

bool Sizing::SizingStep() {
  const ExternalData& result = work_.result;
  const double excess = drop_excess();
  if (steps_ == 0) {
    // A pass with heat to spare runs out of the tables, which must not hide why the pack is refused.
    if (result.heat_margin > 0 && excess > 1) work_.errors.clear(status::off_limits);
    if (result.heat_margin < 0 || excess > 1) return work_.fail(failure::unit_too_small);
    work_.show(cards_.global.Modules == 1 ? "  SIZING    Nch1     Min     Max   Qmarg     dP1     dP2\n"
                                          : "  SIZING  modules    Min     Max   Qmarg     dP1     dP2\n");
    work_.errors.clear(status::unit_too_small);
  }
  const int tried = size();
  work_.show(formatted(" %7i %7i %7i %7i %7.1f %7.1f %7.1f", ++steps_, tried, bounds_.lower, bounds_.upper,
                       result.heat_margin, result.channel_drop[side1].total, result.channel_drop[side2].total));
  const int next = next_size(excess);
  if (!set_size(next) || (next == tried && !settle())) return false;
  const int most_steps = std::max(whole(cards_.global.params.most_steps), 10);
  if (steps_ > most_steps || settled_searches_ > most_steps) return work_.fail(failure::sizing_not_converged);
  return true;
}

/// The size stands. True when the refrigerant's pressure drop has moved its temperatures so far that the search has
/// to begin again.
bool Sizing::settle() {
  ++settled_searches_;
  const BySide<SideCard>& sides = cards_.global.side;
  const bool evaporates = std::ranges::any_of(sides, &SideCard::evaporates);
  const bool condenses = std::ranges::any_of(sides, &SideCard::condenses);
  const bool has_mixture =
      cards_.fluid[side1].kind == TableKind::mixture || cards_.fluid[side2].kind == TableKind::mixture;
  bool again = false;
  if (evaporates != condenses && !has_mixture)
    again = evaporates ? EvaporatorStep(sides[side1].evaporates() ? side1 : side2)
                       : CondensationStep(sides[side1].condenses() ? side1 : side2);
  work_.show(again ? "\n" : "\n  READY\n");
  return again;
}

/// Moves the inlet of an evaporator that is marched from there, until it leaves at the temperature of the card.
bool Sizing::EvaporatorStep(int side) {
  SideCard& card = cards_.global.side[side];
  if (!card.Sat) return false;
  const double leaving = work_.result.ends(side).saturation_temperature[cards_.global.outlet_place(side)];
  const double miss = leaving - card.Put;
  if (std::abs(miss) <= 0.05 + 0.01 * settled_searches_) return false;
  restart();
  card.Pin -= miss / (settled_searches_ + 1);
  card.Tin -= miss / (settled_searches_ + 1);
  work_.show(formatted("  Iteration%3i for EVAPORATOR          Tsat out = %6.2f\n", settled_searches_, leaving));
  return true;
}

/// Without a margin the outlet of a condenser follows its pressure drop, which changes the heat of its flow.
bool Sizing::CondensationStep(int side) {
  GlobalCard& global = cards_.global;
  SideCard& card = global.side[side];
  const int far_end = calculation_.runs_along(side) ? global.outlet_place(side) : global.inlet_place(side);
  const double reached = work_.result.ends(side).saturation_temperature[far_end];
  const bool has_moved = settled_searches_ == 1 || std::abs(reached - condensing_temperature_) > 2;
  condensing_temperature_ = reached;
  if (!card.Sat || global.Margin != 0 || !has_moved) return false;
  restart();
  card.Tut += reached - card.Put;
  card.Put = reached;
  if (settled_searches_ == 1) work_.show("\n  FINAL sizing iteration for CONDENSATION flow rate");
  return true;
}

void Sizing::restart() {
  bounds_ = {0, largest_size()};
  for (const int s : both_sides) cards_.global.side[s].Nch = given_.side[s].Nch;
  cards_.global.Modules = given_.Modules;
  cards_.plate.scale = given_scale_;
  steps_ = 1;
}

}  // namespace hxcore
