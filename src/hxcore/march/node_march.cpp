#include "hxcore/march/node_march.h"

#include "hxcore/march/node_store.h"
#include "hxcore/march/rating_iteration.h"
#include "hxcore/march/result_summary.h"

namespace hxcore {
namespace {

using Ending = Pass::Ending;

/// When the passes end, and their table in a trace.
class IterationControl {
 public:
  IterationControl(const GlobalCard& global, const Workspace& work)
      : limit(global.params.limit > 0 ? global.params.limit : 0.1),
        most_passes_(global.params.most_steps > 0 ? whole(global.params.most_steps) : 10),
        trace_level_(whole(global.params.trace_level)),
        title_(global.mode == Mode::performance ? "PERFORMANCE" : "RATING    "),
        work_(work) {}

  void note(const RatingIteration& iteration, const Pass& pass) {
    if (iteration.largest_mismatch() >= mismatch_) ++divergent_passes_;
    mismatch_ = iteration.largest_mismatch();
    ++passes_;
    if (trace_level_ >= trace::iterations && mismatch_ > 0) show(iteration.mismatch(), pass);
    if (trace_level_ == trace::nodes && mismatch_ > 1e-6) work_.show(" Press ENTER  ");
  }

  bool has_passes_left() const { return passes_ < most_passes_; }
  /// Asked before the pass is noted.
  bool is_at_last_pass() const { return passes_ + 1 >= most_passes_; }

  /// A slow iteration is let off with less, but not at its very last pass.
  bool has_settled() const {
    const double used = double(passes_) / most_passes_;
    return mismatch_ <= limit * (!has_passes_left() || used <= 0.5 ? 1 : used <= 0.75 ? 2 : 4);
  }

  const double limit;

 private:
  void show(const BySide<double>& mismatch, const Pass& pass) const {
    if (passes_ == 1) {
      work_.show(formatted("  %s   (limit = %4.2f   max iter =%3i)\n", title_, limit, most_passes_));
      work_.show("        iter  maxdiff    diff1        T1     diff2        T2      idiv\n");
    }
    work_.show(formatted(" %9i %9.4f %9.4f %9.2f %9.4f %9.2f %9i\n", passes_, mismatch_, mismatch[side1],
                         pass.side[side1].far_end.state.temperature, mismatch[side2],
                         pass.side[side2].far_end.state.temperature, divergent_passes_));
  }

  int most_passes_, trace_level_;
  const char* title_;
  const Workspace& work_;
  int passes_ = 0, divergent_passes_ = 0;
  double mismatch_ = 0;
};

bool has_flows(const BySide<SideDuty>& duties, double heat) {
  const auto is_positive = [](double value) { return value > 0 && std::isfinite(value); };
  return is_positive(heat) && is_positive(duties[side1].flow) && is_positive(duties[side2].flow);
}

/// Why the first guess of two free flows has left the tables.
const Failure& flow_failure(const Cards& cards, const BySide<SideDuty>& duties, const Pass& pass) {
  const bool is_still_boiling = cards.global.mode == Mode::simulation &&
                                duties[side2].process == Process::evaporation &&
                                pass.side[side2].far_end.state.quality > 0;
  return is_still_boiling ? failure::flow_too_high : failure::flow_too_low;
}

/// The properties of a vapour are held at the end of their rows without a word, which is right for the hot gas of a
/// card but lets a search for the inlet run to any temperature.
bool inlet_has_run_away(const SideCard& card, const SideDuty& duty, const SidePass& pass) {
  constexpr double trusted_beyond_card = 50;  // K
  return duty.free == Free::inlet && duty.table->can_change_phase() &&
         inlet_state(duty, pass).temperature > std::max(duty.table->gas_range.high, card.Tin + trusted_beyond_card);
}

/// W that a side carries between the two ends that it has reached.
double heat_between_ends(SideDuty duty, const SidePass& side) {
  const auto take = [](const NodeState& state, DutyEnd& end) {
    end.temperature = state.temperature;
    end.saturation_temperature = state.saturation_temperature;
    end.pressure = state.pressure;
    end.quality = limited_quality(state.working_quality);
  };
  take(inlet_state(duty, side), duty.in);
  take(outlet_state(duty, side), duty.out);
  ComputeEnthalpyChange(duty);
  return duty.heat();
}

BySide<double> end_corrections_after(const Pass& pass) {
  const auto of = [](const SidePass& side) {
    return EndCorrectionFactor((side.inlet.port + side.outlet.port) / side.ports.end_correction, side.friction);
  };
  return {of(pass.side[side1]), of(pass.side[side2])};
}

bool nearly_equal(const BySide<double>& corrections, const BySide<double>& before) {
  constexpr double tolerance = 0.01;
  return std::abs(corrections[side1] - before[side1]) < tolerance &&
         std::abs(corrections[side2] - before[side2]) < tolerance;
}

/// A test point's inlet quality was worked out for the liquid's fall to the inlet's saturation temperature. Behind a
/// restriction a blend falls to that of its own quality.
void rescale_inlet_quality(const PortData& ports, SideDuty& duty) {
  if (ports.ksi <= 0 || ports.Astryp <= 0 || duty.process != Process::evaporation || duty.table->glide.c0 <= 0) return;
  DutyEnd& in = duty.in;
  if (in.temperature == in.saturation_temperature) return;
  in.working_quality *= (in.temperature - saturation_temperature(*duty.table, in.pressure, in.working_quality)) /
                        (in.temperature - in.saturation_temperature);
}

}  // namespace

bool NodeMarch::RunNodeMarch(const Cards& cards, BySide<SideDuty>& duties, Workspace& work) {
  const GlobalCard& global = cards.global;
  const bool is_rating = global.mode == Mode::rating;
  work.errors.clear(status::off_limits);
  work.errors.clear(status::not_converged);
  // The rating of a pack, or of an outlet, must not depend on those that were tried before it.
  if (is_rating || global.mode == Mode::simulation || end_correction[side1] == 0)
    end_correction.fill(std::abs(global.params.end_correction));

  const double required_heat = SetFlowsAndDuty(duties, global.mode, cards.plate.geometries[0].A);
  if (!has_flows(duties, required_heat)) return work.fail(failure::no_flow);
  for (const int s : both_sides) work.result.first_pass_flow[s] = float(duties[s].flow);
  const int required_sign = heat_sign(duties);
  required_margin = std::abs(global.Margin) == 1 ? MarginFromApproach(duties, global.Margin) : global.Margin;
  const bool both_flows_are_free = !is_rating && duties[side1].free == Free::flow && duties[side2].free == Free::flow;
  PassInput input{cards, duties, end_correction, 1 / (1 + required_margin / 100), 0, both_flows_are_free};

  IterationControl control(global, work);
  RatingIteration iteration(duties, input.area_factor, is_rating, control.limit);
  Pass pass;
  double correction_share = 1;
  for (;;) {
    input.required_heat = heat_sign(duties) * std::min(duties[side1].heat(), duties[side2].heat());
    pass = march_once(input, work);
    if (pass.ending == Ending::crossed) return work.fail(failure::crossing_temperatures);
    if (pass.ending == Ending::off_limits && input.stops_at_failure)
      return work.fail(flow_failure(cards, duties, pass));
    input.stops_at_failure = false;
    bool has_own_port_losses = true;
    if (global.params.end_correction < 0) {
      end_correction = end_corrections_after(pass);
      has_own_port_losses = global.mode == Mode::sizing || nearly_equal(end_correction, input.end_correction);
      for (const int s : both_sides)
        input.end_correction[s] = std::lerp(input.end_correction[s], end_correction[s], correction_share);
      end_correction = input.end_correction;
    }
    if (global.mode != Mode::sizing) {
      iteration.measure(pass, required_heat, control.is_at_last_pass());
      control.note(iteration, pass);
    }
    if (work.relay.DutyAborted()) return work.fail(failure::user_abort);
    if (!control.has_passes_left() || (control.has_settled() && has_own_port_losses)) break;
    if (control.has_settled()) {
      // What agrees with the port losses of another pass has to agree with its own. In small ports these and the states
      // beside them can chase each other.
      iteration.begin_anew();
      correction_share = 0.5;
    } else if (!iteration.UpdateIteration()) {
      break;
    }
  }

  if (pass.ending == Ending::off_limits) work.fail(failure::off_limits);
  for (const int s : both_sides)
    if (inlet_has_run_away(global.side[s], duties[s], pass.side[s]) && global.mode != Mode::sizing)
      work.fail(failure::off_limits);
  if (global.mode == Mode::correlation_test) rescale_inlet_quality(global.side[side2].ports, duties[side2]);
  FillResultSummary(input, pass, work);
  const double surplus = is_rating ? 1 / input.area_factor : required_sign * pass.heat / required_heat;
  work.result.heat_margin = float((surplus - 1) * 100);
  // The nodes of a trickle can swing from one to the next, and the last one then tells nothing.
  constexpr double largest_gap = 0.1;  // far along its saturation line a side is off by some of it
  const auto is_balanced = [&](int s) {
    return !duties[s].changes_phase() ||
           std::abs(heat_between_ends(duties[s], pass.side[s]) / std::abs(pass.heat) - 1) < largest_gap;
  };
  const bool has_answer =
      control.has_settled() && (global.mode == Mode::sizing || std::ranges::all_of(both_sides, is_balanced));
  return has_answer || work.fail(failure::march_not_converged);
}

}  // namespace hxcore
