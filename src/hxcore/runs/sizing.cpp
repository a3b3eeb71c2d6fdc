#include "hxcore/runs/sizing.h"

#include <limits>

namespace hxcore {

Sizing::Sizing(Cards& cards, ChannelCalculation& calculation, Workspace& work)
    : cards_(cards), calculation_(calculation), work_(work), given_(cards.global), given_scale_(cards.plate.scale) {}

bool Sizing::search() {
  const int most_searches = std::max(whole(given_.params.most_steps), 10);
  work_.show(given_.Modules == 1 ? "  SIZING    Nch1     Min     Max   Qmarg     dP1     dP2\n"
                                 : "  SIZING modules     Min     Max   Qmarg     dP1     dP2\n");
  for (searches_ = 1; searches_ <= most_searches; ++searches_) {
    if (!find_smallest()) return false;
    if (saturation_moves()) continue;
    work_.show("  READY\n");
    return true;
  }
  return work_.fail(failure::sizing_not_converged);
}

/// The least size between these two that is enough; `largest` is known to be.
template <class Test>
int Sizing::least_size(int least, int largest, Test is_enough) {
  least_ = least;
  largest_ = largest;
  while (least_ < largest_) {
    const int middle = (least_ + largest_ - 1) / 2;
    if (is_enough(middle))
      largest_ = middle;
    else
      least_ = middle + 1;
  }
  return largest_;
}

bool Sizing::find_smallest() {
  // Upwards, since the streams of a pack far too large for its duty come so close that the march loses its way.
  constexpr int first_size = 8;
  steps_ = 0;
  least_ = 1;
  largest_ = largest_size();
  int enough = std::min(first_size, largest_);
  while (!has_heat_to_spare(enough)) {
    if (enough == largest_) return work_.fail(failure::unit_too_small);
    least_ = enough + 1;
    enough = std::min(2 * enough, largest_);
  }
  enough = least_size(least_, enough, [&](int size) { return has_heat_to_spare(size); });

  // Only the rating decides: it may need a channel less, or a few more.
  least_ = enough == 1 || is_hopeless(enough - 1) ? enough : enough - 1;
  largest_ = largest_size();
  while (!rate(least_))
    if (++least_ > largest_) return work_.fail(failure::unit_too_small);
  return drop_over_limit() <= 1 || keep_limits();
}

/// With the size the friction falls, but slower vapour leaves more liquid standing in the channels: the pressure drop
/// has a least value somewhere between this size and the largest.
bool Sizing::keep_limits() {
  const auto excess = [&](int size) {
    return rate(size) ? drop_over_limit() : std::numeric_limits<double>::infinity();
  };
  ++least_;
  while (least_ <= largest_) {
    const int span = largest_ - least_, lower = least_ + span / 3, upper = largest_ - (span + 1) / 3;
    const double at_lower = excess(lower), at_upper = excess(upper);
    const auto keeps_limits = [&](int size) { return excess(size) <= 1; };
    if (at_lower <= 1) return rate(least_size(least_, lower, keeps_limits));
    if (at_upper <= 1) return rate(least_size(lower + 1, upper, keeps_limits));
    if (at_upper < at_lower)
      least_ = lower + 1;
    else
      largest_ = upper - 1;
  }
  // What the last trial met is not why there is no pack.
  if (!work_.errors.active(status::aborted)) work_.errors = {};
  return work_.fail(failure::unit_too_small);
}

int Sizing::largest_size() const {
  if (given_.Modules > 1) return given_.Modules;
  return given_scale_ > 0 ? whole(given_scale_) : given_.side[side1].Nch;
}

/// False, and nothing is changed, when a side would be left without a channel.
bool Sizing::set_size(int size) {
  BySide<SideCard>& sides = cards_.global.side;
  if (given_.Modules > 1) {
    cards_.global.Modules = size;
    for (const int s : both_sides) sides[s].Nch = given_.side[s].Nch / given_.Modules * size;
  } else if (given_scale_ > 0) {
    cards_.plate.scale = size;
  } else {
    const int on_second = given_.side[side2].Nch + size - given_.side[side1].Nch;
    if (on_second < 1) return false;
    sides[side1].Nch = size;
    sides[side2].Nch = on_second;
  }
  return true;
}

bool Sizing::run(Mode mode, int size) {
  if (work_.errors.active(status::aborted) || !set_size(size)) return false;
  work_.errors = {};
  cards_.global.mode = mode;
  const bool succeeded = calculation_.RunCalculation();
  cards_.global.mode = given_.mode;
  const ExternalData& result = work_.result;
  work_.show(formatted(" %7i %7i %7i %7i %7.1f %7.1f %7.1f\n", ++steps_, size, least_, largest_, result.heat_margin,
                       result.channel_drop[side1].total, result.channel_drop[side2].total));
  return succeeded;
}

/// By a single pass. It tells whether the pack can do more than the duty, but not what happens in it at the duty.
bool Sizing::has_heat_to_spare(int size) {
  const bool succeeded = run(Mode::sizing, size);
  if (succeeded && work_.result.heat_margin > 0) return true;
  last_short_ = {};
  if (succeeded && !work_.errors.active(status::off_limits)) last_short_ = {size, work_.result.heat_margin};
  return false;
}

/// Whether the size has just been tried, and lacks more heat than the port losses of a rating could make up for.
bool Sizing::is_hopeless(int size) const {
  return last_short_.size == size && last_short_.heat_margin < -5;
}

/// True when the pack does the duty with the required margin.
bool Sizing::rate(int size) {
  if (!run(Mode::rating, size)) return false;
  work_.result.heat_margin -= float(calculation_.required_margin());
  return !work_.errors.active(status::off_limits) && work_.result.heat_margin >= 0;
}

/// The larger share that a pressure drop of the last run has of its limit.
double Sizing::drop_over_limit() const {
  if (given_scale_ > 0) return 0;
  const auto share = [&](int s) { return work_.result.channel_drop[s].total / given_.side[s].drop_limit(); };
  return std::max(share(side1), share(side2));
}

/// True when the refrigerant's pressure drop has moved its temperatures so far that the search has to begin again.
bool Sizing::saturation_moves() {
  const BySide<SideCard>& sides = cards_.global.side;
  const bool evaporates = std::ranges::any_of(sides, &SideCard::evaporates);
  const bool condenses = std::ranges::any_of(sides, &SideCard::condenses);
  const bool has_mixture =
      cards_.fluid[side1].kind == TableKind::mixture || cards_.fluid[side2].kind == TableKind::mixture;
  if (evaporates == condenses || has_mixture) return false;
  return evaporates ? EvaporatorStep(sides[side1].evaporates() ? side1 : side2)
                    : CondensationStep(sides[side1].condenses() ? side1 : side2);
}

/// Moves the inlet of an evaporator that is marched from there, until it leaves at the temperature of the card.
bool Sizing::EvaporatorStep(int side) {
  SideCard& card = cards_.global.side[side];
  if (!card.Sat) return false;
  const double leaving = work_.result.ends(side).saturation_temperature[cards_.global.outlet_place(side)];
  const double miss = leaving - card.Put;
  if (std::abs(miss) <= 0.05 + 0.01 * searches_) return false;
  card.Pin -= miss / (searches_ + 1);
  card.Tin -= miss / (searches_ + 1);
  work_.show(formatted("  Iteration%3i for EVAPORATOR          Tsat out = %6.2f\n", searches_, leaving));
  return true;
}

/// Without a margin the outlet of a condenser follows its pressure drop, which changes the heat of its flow.
bool Sizing::CondensationStep(int side) {
  GlobalCard& global = cards_.global;
  SideCard& card = global.side[side];
  const int far_end = calculation_.runs_along(side) ? global.outlet_place(side) : global.inlet_place(side);
  const double reached = work_.result.ends(side).saturation_temperature[far_end];
  const bool has_moved = searches_ == 1 || std::abs(reached - condensing_temperature_) > 2;
  condensing_temperature_ = reached;
  if (!card.Sat || global.Margin != 0 || !has_moved) return false;
  card.Tut += reached - card.Put;
  card.Put = reached;
  if (searches_ == 1) work_.show("  FINAL sizing iteration for CONDENSATION flow rate\n");
  return true;
}

}  // namespace hxcore
