/*
 * Walks once along the plate, carrying a single node that each step changes in place. The walk
 * enters through the near ports, advances element by element, storing each node in the profile,
 * and leaves through the far ports. The ending found by the latest step steers the rest: further
 * elements are computed, only get extrapolated pressures, or repeat the last node. Number 0 is the
 * state outside the near ports, 1 the first node inside, and the number of elements plus 2 the
 * state outside the far ports.
 */
#include "hxcore/march/channel_pass.h"

#include "hxcore/march/element.h"
#include "hxcore/march/node_store.h"

namespace hxcore {
namespace {

using Ending = Pass::Ending;

/// A vapour that enters wet has a film from the start, and a test point is taken as measured.
bool subcools_condensate(const PassInput& input) {
  const auto enters_wet = [](const SideDuty& d) { return d.process == Process::condensation && d.in.quality < 1; };
  return input.cards.global.mode != Mode::correlation_test && std::ranges::none_of(input.duties, enters_wet);
}

/// The length of the ports, m.
double PortLengthFactor(const Geometry& geometry, const BySide<SideDuty>& duties) {
  const auto pitch = [&](int s) { return geometry.channel[s].Dh / 2 + geometry.th; };
  // Side 1 counts one pitch more than its channels. With 10 and 11 channels, Dh = 4 mm and th =
  // 0.5 mm, each pitch is 2.5 mm and the length 22 * 2.5 = 55 mm.
  return (duties[side1].channels + 1) * pitch(side1) + duties[side2].channels * pitch(side2);
}

PortData BuildPortData(const Cards& cards, int side) {
  const SideCard& card = cards.global.side[side];
  PortData ports = card.ports;
  // Side 1 of the first geometry decides this for both sides.
  if (cards.plate.geometries[0].channel[side1].fins.area_ratio != 0) ports.Astryp = 0;
  // A fixed number of velocity heads is lost in every channel's own opening.
  if (ports.fin < 0) ports.Nin = card.Nch;
  if (ports.fut < 0) ports.Nut = card.Nch;
  return ports;
}

bool is_finite(const Node& node) {
  // One sum is enough: a NaN or an infinity in any term leaves the total not finite.
  double sum = node.heat + node.heat_flux;
  for (const SideNode& side : node.side)
    sum += side.state.temperature + side.state.working_quality + side.state.pressure + side.gradient.total();
  return std::isfinite(sum);
}

class Walk {
 public:
  Walk(const PassInput& input, Workspace& work)
      : input_(input),
        global_(input.cards.global),
        work_(work),
        pass_{.zones = SetupZone(input.cards, input.duties)},
        rules_{global_.params, global_.Rf, subcools_condensate(input)},
        trace_level_(whole(global_.params.trace_level)),
        first_tenth_(whole(pass_.zones.elements * 0.1 + 0.5)) {}

  Pass run() && {
    enter();
    int number = 1;
    for (const ZoneData& zone : pass_.zones.list)
      for (int element = 0; element < zone.geometry->zones; ++element) {
        advance_to(++number, zone);
        // Skips leave(), so heat, channel drops and far ends keep their initial zeros or defaults,
        // and only the ending tells what happened.
        if (pass_.ending == Ending::crossed) return std::move(pass_);
      }
    leave();
    return std::move(pass_);
  }

 private:
  enum class End { near, far };

  void enter() {
    const ZoneData& zone = pass_.zones.list.front();
    for (const int s : both_sides) {
      // Kept before the port losses change the node's pressure, as the start lies outside the
      // ports.
      node_.side[s] = pass_.side[s].start = start_node(input_.duties[s]);
      pass_.side[s].ports = {BuildPortData(input_.cards, s), input_.duties[s].flow,
                             PortLengthFactor(*zone.geometry, input_.duties), input_.end_correction[s]};
    }
    trace_node(0);
    PortPressureDrops(End::near, zone);
    take(ElementStart(zone, rules_, node_));
    // A given value wins. Otherwise the correction is estimated from the overall coefficient at
    // the first node, so it has to follow ElementStart.
    pass_.fkorr = global_.fkorr != 0 ? global_.fkorr
                                     : ChannelCountCorrection(input_.duties, global_.Modules,
                                                              node_.overall_coefficient * pass_.zones.plate_area);
    // Must be set before the first step, as the rules go into every step from here on.
    rules_.area_factor = pass_.fkorr * input_.area_factor;
    store(1, zone);
  }

  void leave() {
    for (const int s : both_sides) {
      const auto drop = [&](int row) {
        // The mean gradient, weighted by element length, times the length of the plate.
        return NodeAverages(work_.profile.side[s][row], pass_.zones, &ZoneData::element_length) * pass_.zones.length;
      };
      pass_.side[s].friction = drop(row::friction_gradient);
      pass_.side[s].gravity = drop(row::gravity_gradient);
      pass_.side[s].acceleration = drop(row::acceleration_gradient);
    }
    // Comes after the channel drops and before `far_end` is copied, which has to hold the state
    // beyond the port.
    PortPressureDrops(End::far, pass_.zones.list.back());
    trace_node(pass_.zones.elements + 2);
    for (const int s : both_sides) pass_.side[s].far_end = node_.side[s];
    pass_.heat = node_.heat;
    if (is_finite(node_)) return;
    // Replaces whatever ending the steps left, and the heat is cleared so that no NaN reaches the
    // caller through it.
    pass_.ending = Ending::off_limits;
    pass_.heat = 0;
  }

  void PortPressureDrops(End end, const ZoneData& zone) {
    for (const int s : both_sides) {
      // A side that flows with the march enters at the near end, one that flows against it at the
      // far end: with `along` negative, near gives outlet and far gives inlet.
      const Port port = (zone.side[s].along > 0) == (end == End::near) ? Port::inlet : Port::outlet;
      PortLoss& loss = port == Port::inlet ? pass_.side[s].inlet : pass_.side[s].outlet;
      loss = PortLosses(port, pass_.side[s].ports, zone.side[s], node_.side[s]);
      PortPressureUpdate(port, loss.total(), zone.side[s], node_.side[s]);
    }
  }

  void advance_to(int number, const ZoneData& zone) {
    // The first elements may still find back into the tables.
    const bool may_recover = pass_.ending == Ending::off_limits && number < first_tenth_ && !input_.stops_at_failure;
    // A recomputed element sets the ending anew through take(), so a walk that was off limits can
    // become complete again.
    if (pass_.ending == Ending::complete || may_recover)
      compute_element(number, zone);
    else if (pass_.ending == Ending::heat_reached || global_.mode == Mode::sizing)
      extrapolate_pressures(zone);
    // Also done when nothing was computed, so that the profile has a row for this number.
    store(number, zone);
  }

  /// The first element, which has no slopes to go by, and one in which a region ends are taken in small steps.
  void compute_element(int number, const ZoneData& zone) {
    if (number > 2) {
      // The whole step is only a trial. If a region ends within it, the node must go back to this
      // copy before the small steps repeat the element.
      const Node saved = node_;
      const StepResult whole_step = ElementStep(zone, rules_, node_);
      if (!whole_step.region_changed) return take(whole_step);
      trace_detail(" **** one step too far\n");
      if (traces_sub_steps()) trace_node(number);
      node_ = saved;
    }
    trace_detail(number == 2 ? " **   first element  **\n" : " **** new flow region ****\n");
    // The coarser the elements, the more parts: the end of a region is found to a thousandth of the plate.
    const int parts = 1000 / pass_.zones.elements;
    StepResult result;
    // A crossing ends the loop early, and the result of the last step taken decides the ending.
    for (int step = 1; step <= parts && !result.crossed; ++step) {
      result = ElementSubStep(zone, rules_, parts, node_);
      // Negative numbers tell the small steps from whole nodes in the trace.
      if (traces_sub_steps()) trace_node(-step);
    }
    trace_detail(" Press ENTER  ");
    take(result);
  }

  void take(const StepResult& result) {
    if (result.crossed)
      pass_.ending = node_.heat / input_.required_heat > 1 ? Ending::heat_reached : Ending::crossed;
    else
      pass_.ending = result.failures > 0 ? Ending::off_limits : Ending::complete;
  }

  void extrapolate_pressures(const ZoneData& zone) {
    for (const int s : both_sides) {
      SideNode& side = node_.side[s];
      // Carries on with the last gradient and leaves temperature and quality alone. `along` makes
      // the pressure fall in the side's own direction of flow, so it rises along the march for a
      // side that flows against it.
      side.state.pressure -= side.gradient.total() * zone.side[s].along * zone.element_length * bar_per_pascal;
    }
  }

  void store(int number, const ZoneData& zone) {
    StoreProfile(number, zone, node_, work_.profile);
    trace_node(number);
  }

  bool traces_sub_steps() const {
    return trace_level_ == trace::sub_steps || trace_level_ == trace::sub_steps_of_side1;
  }
  void trace_detail(const char* text) const {
    if (traces_sub_steps()) work_.show(text);
  }
  void trace_node(int number) const {
    if (trace_level_ >= trace::nodes) PrintNodeRow(trace_level_, number, node_, work_.relay);
  }

  // The order of these members matters, as they are initialised in it: `rules_` reads `global_`,
  // and `first_tenth_` reads the zones in `pass_`. The references need input and workspace to
  // outlive the walk.
  const PassInput& input_;
  const GlobalCard& global_;
  Workspace& work_;
  Pass pass_;
  ElementRules rules_;
  int trace_level_, first_tenth_;
  Node node_;
};

}  // namespace

Pass march_once(const PassInput& input, Workspace& work) {
  // A walk serves for one run, since run() moves the pass out of it.
  return Walk(input, work).run();
}

}  // namespace hxcore
