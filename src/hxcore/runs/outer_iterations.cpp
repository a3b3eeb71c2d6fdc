/*
 * Repeats whole calculations and adjusts the cards in between until an outer condition holds.
 * `find_performance` is a loop around a loop: in each pass `FirstLastIteration` or `FlowRateRetry`
 * first settles the flows, then `SaturationIteration` moves the start of a two-phase side, and the
 * summed misses go into the next pass as a correction. `AreaMarginStep` searches the margin around
 * a mode that its caller passes in. The cards keep the last adjustment, and the workspace keeps
 * the last run's result and errors.
 */
#include "hxcore/runs/outer_iterations.h"

namespace hxcore {
namespace {

/// Leads a side's flow to the pressure drop of its limit. That drop rises with the square of a liquid's flow, far more
/// slowly with an evaporator's, and steeply with a condenser's: the exponent is learnt from step to step.
class FlowForDrop {
 public:
  explicit FlowForDrop(double exponent) : exponent_(exponent) {}

  /// The factor on the flow, from the limit over the drop that the last flow has given.
  double next_factor(double ratio) {
    constexpr double least_exponent = 0.02, largest_exponent = 2, largest_step = 0.4;
    // The miss is the logarithm of limit over drop, and `gained` is the part of it that the last
    // step has closed. A ratio of 2 with exponent 0.5 gives a step of 0.347, a factor of 1.41. If
    // the next ratio is 1.2, the miss fell from 0.693 to 0.182, so the exponent becomes 0.347 /
    // 0.511 = 0.68 and the next factor 1.13.
    const double miss = std::log(ratio), gained = miss_ - miss;
    // True only if the drop has followed the flow in the same direction. On the first call the
    // step is 0, so the exponent stays and nothing is divided by zero.
    if (step_ * gained > 0)
      exponent_ = std::clamp(step_ / gained, std::max(least_exponent, exponent_ / 4),
                             std::min(largest_exponent, 2 * exponent_));
    miss_ = miss;
    // One step changes the flow by a factor between 0.67 and 1.49.
    step_ = std::clamp(exponent_ * miss, -largest_step, largest_step);
    return std::exp(step_);
  }

  /// The factor that takes half of the last step back.
  double halfway_back() {
    // The halved step is what remains of the last change, and `miss_` still belongs to the flow
    // before it, so the next call learns from a matching pair.
    step_ /= 2;
    return std::exp(-step_);
  }

 private:
  double exponent_;
  double miss_ = 0, step_ = 0;  // logarithms
};

/// Adjusts both flows until the pressure drops meet the limits. The ports keep the flows of the whole pack.
bool FirstLastIteration(Cards& cards, ChannelCalculation& calculation, Workspace& work,
                        const BySide<double>& saturation_correction) {
  constexpr double tolerance = 0.005;
  refine_limit(cards.global);
  BySide<SideCard>& sides = cards.global.side;
  ExternalData& result = work.result;
  const int most_steps = whole(cards.global.params.most_steps);
  // An exponent of 0.5 suits a drop that rises with the square of the flow. Where both sides
  // change their quality, the search starts more cautiously.
  const double exponent = sides[side1].Xin != sides[side1].Xut && sides[side2].Xin != sides[side2].Xut ? 0.2 : 0.5;
  BySide<FlowForDrop> flows = {FlowForDrop(exponent), FlowForDrop(exponent)};
  BySide<double> pack_flow = {};
  for (int step = 1; calculation.RunCalculation(saturation_correction); ++step) {
    if (step > most_steps) return work.fail(failure::first_last_not_converged);
    BySide<double> port_factor, drop;
    double discrepancy = 0;
    for (const int s : both_sides) {
      // The first run has the flows of the whole pack, before this loop changes them.
      if (step == 1) pack_flow[s] = result.mass_flow[s];
      // Port drops go with the square of the flow, so this brings them back to the pack's flow:
      // with 2 kg/s in the pack and 1 kg/s now, the factor is 4.
      port_factor[s] = square(pack_flow[s] / result.mass_flow[s]);
      drop[s] =
          result.channel_drop[s].total + (result.inlet_port_drop[s] + result.outlet_port_drop[s]) * port_factor[s];
      // Such a drop has no logarithm to steer by. The flow goes half a step back and the
      // discrepancy of 1 forces another run; in the first run there is no step to take back.
      if (drop[s] <= 0) {
        if (step == 1) return work.fail(failure::first_last_without_drop);
        sides[s].M *= flows[s].halfway_back();
        discrepancy = 1;
        continue;
      }
      sides[s].M *= flows[s].next_factor(sides[s].dPMax / drop[s]);
      discrepancy = std::max(discrepancy, std::abs(sides[s].dPMax / drop[s] - 1));
    }
    work.show(formatted("  Performance FIRST / LAST iteration%3i (%3i) discrepancy = %6.4f (%5.3f)\n", step, most_steps,
                        discrepancy, tolerance));
    // The first run is not accepted, however well it meets the limits.
    if (step < 2 || discrepancy >= tolerance) continue;
    for (const int s : both_sides) {
      // The result now shows the drops that were compared, with the ports at the pack's flow.
      result.channel_drop[s].total = result.total_drop[s] = float(drop[s]);
      result.inlet_port_drop[s] *= float(port_factor[s]);
      result.outlet_port_drop[s] *= float(port_factor[s]);
    }
    return true;
  }
  return false;
}

/// K by which the side misses the saturation temperature that `given` has at the far end; the start moves by half.
double SaturationIteration(GlobalCard& global, int s, const SideCard& given, bool along, const ExternalData& result) {
  SideCard& card = global.side[s];
  const float* reached = result.ends(s).saturation_temperature;
  double miss = 0;
  if (card.Sat && card.evaporates() && card.FreeT == Free::outlet && !along) {
    // Compared with the given card, since `card` already holds a moved start. If 5 was given and 4
    // is reached, the miss is 1 and the start rises by 0.5. Sides outside these two cases answer 0
    // and count as settled.
    miss = given.Pin - reached[global.inlet_place(s)];
    card.Put += miss / 2;
  } else if (card.Sat && card.condenses() && card.FreeT == Free::inlet && along) {
    miss = given.Put - reached[global.outlet_place(s)];
    card.Pin += miss / 2;
  }
  return miss;
}

}  // namespace

void refine_limit(GlobalCard& global) {
  if (global.params.limit == 0) global.params.limit = 0.02;
}

bool FlowRateRetry(Cards& cards, ChannelCalculation& calculation, Workspace& work,
                   const BySide<double>& saturation_correction) {
  constexpr int most_retries = 40;
  for (int retries = 0; !calculation.RunCalculation(saturation_correction); ++retries) {
    // Another error than the flow's ends the loop at once, and at most 41 runs are made. The error
    // stays set for the caller.
    if (retries == most_retries || !work.errors.active(status::flow_rate)) return false;
    cards.global.side[side1].M *= work.errors.holds(failure::flow_too_high) ? 2.0 / 3 : 1.5;
    // Cleared before the next run, so that the tests above see that run's errors alone.
    work.errors.clear(status::flow_rate);
  }
  return true;
}

bool find_performance(Cards& cards, ChannelCalculation& calculation, Workspace& work, bool first_or_last) {
  constexpr int most_steps = 20;
  // The loop moves the saturation temperatures on the cards, so the target is kept apart.
  const BySide<SideCard> given = cards.global.side;
  BySide<double> correction = {};
  for (int step = 0;;) {
    const bool succeeded = first_or_last ? FirstLastIteration(cards, calculation, work, correction)
                                         : FlowRateRetry(cards, calculation, work, correction);
    if (!succeeded) return false;
    double discrepancy = 0;
    for (const int s : both_sides) {
      if (cards.fluid[s].kind != TableKind::two_phase) continue;
      const double miss = SaturationIteration(cards.global, s, given[s], calculation.runs_along(s), work.result);
      // The correction collects the whole misses, although the start moves by half of each.
      correction[s] += miss;
      if (std::abs(miss) > std::abs(discrepancy)) discrepancy = miss;
    }
    const bool has_settled = std::abs(discrepancy) <= 0.05, gives_up = !has_settled && step == most_steps;
    if (!has_settled && !gives_up) ++step;
    // A first pass that has settled at once shows no line.
    if (step > 0)
      work.show(formatted("  Performance SAT TEMP Iteration%3i (20) discrepancy = %5.2f (0.05)\n", step, discrepancy));
    if (gives_up) return work.fail(failure::saturation_not_converged);
    if (has_settled) return true;
  }
}

bool AreaMarginStep(Cards& cards, Workspace& work, const std::function<bool()>& run_mode) {
  GlobalCard& global = cards.global;
  // A limit of 0.02 allows 0.4 % of surplus heat; a card without one allows 2 %.
  const double allowed_surplus = 20 * (global.params.limit > 0 ? global.params.limit : 0.1);  // % of heat
  const bool has_modules = global.Modules > 1;
  // The search halves the range between these bounds. A card's margin of 10 is run first; if it
  // leaves little surplus within the limits, 5 comes next, and then 7.5 if 5 leaves too much.
  double too_small = 0, too_large = global.Margin;
  for (int step = 2;; ++step) {
    // A failed run does not end the search unless it was aborted. The answer counts only once the
    // margin has settled.
    const bool succeeded = run_mode();
    if (work.errors.active(status::aborted)) return false;
    const double margin = global.Margin, surplus = work.result.heat_margin;
    if (!work.errors.active(status::off_limits) && surplus <= allowed_surplus)
      too_large = std::min(too_large, margin);
    else
      too_small = std::max(too_small, margin);
    global.Margin = mean(too_small, too_large);
    // By now the card holds the next trial, so this asks whether that would differ by less than 5
    // % from the margin just run.
    if (std::abs(1 - margin / global.Margin) < 0.05 && surplus < 1.5 * allowed_surplus) {
      work.result.area_margin = float(margin);
      return succeeded;
    }
    if (step > global.params.most_steps) return work.fail(failure::area_margin_not_converged);
    // Tested after the settling, so with modules the first margin is accepted or the search fails;
    // there is no second trial.
    if (has_modules) return work.fail(failure::area_margin_with_modules);
    // The bounds meet when the card's own margin still leaves too much surplus, as the search does
    // not go above it.
    if (too_small == too_large) return work.fail(failure::area_margin_too_small);
  }
}

}  // namespace hxcore
