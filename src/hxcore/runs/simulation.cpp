/*
 * Computes a list of plates, one for each point of the input file. The general line sets the
 * pressure drop limits and ports once, and `SimulPreStep` then writes each point's geometry over
 * the last. For each plate `run_simulation` repeats the run while `OutletSearch` moves side 1's
 * outlet, until the larger drop lies within 1 % of its limit or the given outlet already keeps
 * both. The given flows return before each trial and the given outlet after each search, so no
 * point starts from another's.
 */
#include "hxcore/runs/outer_iterations.h"
#include "hxcore/runs/series.h"

namespace hxcore {
namespace {

constexpr const char* result_file = "SIMUL.RES";

// The columns of the general line and of a point. A side of a point has Dh, CFp, nFp, CNu and nNu.
namespace general {
// `drop_limits` takes two columns, 5 and 6, which is why `ports` is 7. The ports take four, inlet
// and outlet for each side, up to 10.
enum { points, area, length, enlargement, width, drop_limits, ports = 7, restriction = 11 };
}
namespace point {
// Each side takes five columns from `sides` on, so side 1 starts at 2 and side 2 at 7.
enum { angle, length, sides };
}

void take_general_line(const CardRecord& line, Cards& cards) {
  for (const int s : both_sides) {
    SideCard& card = cards.global.side[s];
    card.dPMax = line[general::drop_limits + s];
    card.ports.Din = card.ports.Cin = line[general::ports + 2 * s];
    card.ports.Dut = card.ports.Cut = line[general::ports + 2 * s + 1];
  }
  PortData& ports = cards.global.side[side2].ports;
  // Only side 2 can have a restriction. A column of zero or less sets the values 1 and 0, which
  // also replace what the cards held before.
  const bool is_restricted = line[general::restriction] > 0;
  ports.Astryp = is_restricted ? line[general::restriction] : 1;
  ports.ksi = is_restricted ? 1.3 : 0;
  cards.plate.geometries[0].Fa = line[general::enlargement];
}

void SimulPreStep(const CardRecord& line, const CardRecord& values, Geometry& geometry) {
  const double width = line[general::width];
  geometry.L = values[point::length];
  // The area grows in proportion to the length: a general line with 0.5 m and 0.06 m2 gives a
  // point of 0.25 m an area of 0.03 m2.
  geometry.A = geometry.L / line[general::length] * line[general::area];
  for (const int s : both_sides) {
    const int at = point::sides + 5 * s;
    LocalChannel& channel = geometry.channel[s];
    // The gap is half of the hydraulic diameter. A `Dh` of 0.004 gives 0.002, and with a width of
    // 0.1 an `Afi` of 0.0002.
    const double gap = values[at] / 2;
    channel.Dh = values[at];
    channel.Afi = gap * width;
    // Needs `Afi` and the new length, so both are set before.
    channel.least_nusselt = square(channel.Afi) * gap / geometry.L * 1e6;
    channel.perimeter = 2 * (gap + width);
    channel.regions.fill({1, values[at + 1], values[at + 2], 1, values[at + 3], values[at + 4]});
  }
}

void begin_line(int index, const CardRecord& values, const Workspace& work) {
  const std::string title = index == 0 ? "       SIMULATION \n\n" : "";
  const std::string header =
      "   |-Control variables-|------- Overall -------|----- Side1 -----|-- Side2 --|\n"
      "     beta    Dh    Le    Q/A    Q     K     dTm    dP     M   Tut    dP     M\n"
      "  no  deg    mm    mm  kW/m2   kW   W/m2,C    C   kPa  kg/s     C   kPa  kg/s\n";
  const std::string start = formatted("%3i %5.1f %5.2f %5.0f", index + 1, values[point::angle],
                                      values[point::sides] * kilo, values[point::length] * kilo);
  // Shown before the search starts, which can take many runs; `SimulResultLine` completes the
  // line.
  work.show(title + (index % 20 == 0 ? header : "") + start);
  if (index == 0) write_file(result_file, title + header);
  append_to_file(result_file, start);
}

/// Moves side 1's outlet, and with it the flows, until the pressure drops keep their limits.
class OutletSearch {
 public:
  enum class Outcome { again, found, impossible };

  explicit OutletSearch(GlobalCard& global)
      : global_(global),
        card_(global.side[side1]),
        given_(card_),
        is_single_phase_(std::max(card_.Xin, card_.Xut) <= 0 || std::min(card_.Xin, card_.Xut) >= 1) {}

  Outcome SimulLimitStep(ExternalData& result) {
    const SideCard& other = global_.side[side2];
    const double value = outlet(card_);
    // The outlet cannot pass the other side's temperature at the same end, less the given
    // superheat. With 12 there, `Tut` 7 and `Put` 2, the bound is 12 - 5 = 7. For a single phase
    // the subtracted part is 0.
    const double bound = (global_.counter_current() ? other.Tin : other.Tut) - (given_.Tut - outlet(given_));
    // The side that is worse off decides: 0.1 means that its drop is 10 % above the limit.
    const double excess =
        std::max(result.total_drop[side1] / card_.drop_limit(), result.total_drop[side2] / other.drop_limit()) - 1;
    double next = value;
    if (excess > 0.01) {
      over_limit_ = value;
      // A single phase moves its outlet away from its inlet: from 20 to 10 with an excess of 1,
      // the next outlet is 9.5. Otherwise the saturation temperature moves towards the other
      // side's outlet: from 2 with 7 there and an excess of 0.5, it becomes 2.1.
      next = is_single_phase_ ? value + 0.05 * (value - card_.Tin) * std::pow(excess, 0.25)
                              : value + excess / (other.Tut - value);
      // A saturation temperature that would reach the bound goes half the way to it instead, while
      // a single phase that reaches it ends the search below.
      if (!is_single_phase_ && next >= bound) next = mean(bound, value);
    } else if (excess < -0.01 && value != outlet(given_)) {
      // The outlet went too far, so it goes half the way back. `over_limit_` is set by then, as
      // only a drop above its limit moves the outlet away from the given one.
      next = mean(value, over_limit_);
    } else {
      // Kept in the result for the printed line, because `end` takes the outlet off the card.
      result.side1.saturation_temperature[1] = float(value);
      return end(value == bound ? Outcome::impossible : Outcome::found);
    }
    const bool reaches_bound = is_single_phase_ && (value < card_.Tin ? next <= bound : next >= bound);
    if (reaches_bound || ++steps_ >= 50) return end(Outcome::impossible);
    // `Tut` moves by the same amount as `Put`, so the superheat stays as given.
    card_.Tut += next - value;
    if (!is_single_phase_) card_.Put = next;
    return Outcome::again;
  }

 private:
  double outlet(const SideCard& card) const { return is_single_phase_ ? card.Tut : card.Put; }
  Outcome end(Outcome outcome) {
    card_.Tut = given_.Tut;
    card_.Put = given_.Put;
    return outcome;
  }

  const GlobalCard& global_;
  SideCard& card_;
  const SideCard given_;
  bool is_single_phase_;
  double over_limit_ = 0;  // the last outlet at which a pressure drop was too high
  int steps_ = 0;
};

std::string SimulResultLine(const ExternalData& r) {
  // A drop of zero is the mark that `run_simulation` sets when no outlet was found; the line then
  // ends after the plate's own values.
  if (r.channel_drop[side1].total == 0) return "\n";
  return formatted(" %5.2f %5.1f %6.0f %6.2f %5.1f %5.3f %5.2f %5.1f %5.3f\n", r.heat_flux, r.heat_load,
                   r.overall_coefficient, r.mean_temperature_difference, r.channel_drop[side1].total,
                   r.mass_flow[side1], r.side1.saturation_temperature[1], r.channel_drop[side2].total,
                   r.mass_flow[side2]);
}

}  // namespace

bool run_simulation(Cards& cards, ChannelCalculation& calculation, Workspace& work) {
  using Outcome = OutletSearch::Outcome;
  const CardFile file("SIMUL.DAT");
  const auto line = file.ReadCardLine(count_line);
  // The record must reach column 11, the restriction, and ask for at least one point.
  if (!line || line->count <= general::restriction || whole((*line)[general::points]) < 1)
    return work.fail(failure::reading_simulation);
  take_general_line(*line, cards);
  refine_limit(cards.global);
  BySide<SideCard>& sides = cards.global.side;
  const BySide<double> given_flow = {sides[side1].M, sides[side2].M};
  for (int index = 0; index < whole((*line)[general::points]); ++index) {
    const auto values = file.ReadCardLine(first_point_line + index);
    if (!values || values->count < CardRecord::capacity) return work.fail(failure::reading_simulation);
    SimulPreStep(*line, *values, cards.plate.geometries[0]);
    begin_line(index, *values, work);
    OutletSearch search(cards.global);
    Outcome outcome = Outcome::again;
    while (outcome == Outcome::again) {
      // Started from the flows of the trial before, the same outlet would have another pressure drop each time.
      for (const int s : both_sides) sides[s].M = given_flow[s];
      if (!FlowRateRetry(cards, calculation, work)) return false;
      outcome = search.SimulLimitStep(work.result);
    }
    if (outcome == Outcome::impossible) work.result.channel_drop[side1].total = 0;
    const std::string text = SimulResultLine(work.result);
    work.show(text);
    append_to_file(result_file, text);
  }
  return true;
}

}  // namespace hxcore
