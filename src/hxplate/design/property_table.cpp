#include "hxplate/design/property_table.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "hxplate/fluids/reference_property.h"

namespace hxplate {
namespace {

using Kind = PhysTable::Kind;

PhysTable::LiquidRow liquid_row(const Fluid& fluid, float T) {
  return {T, fluid.density(T), fluid.specificHeat(T), fluid.conductivity(T), fluid.viscosity(T), fluid.flowIndex(T)};
}

PhysTable::VapourRow vapour_row(const Fluid& fluid, float T) {
  return {.T = T,
          .pressure = fluid.vapourPressure(T),
          .surfaceTension = fluid.surfaceTension(T),
          .latentHeat = fluid.latentHeat(T),
          .specificHeat = fluid.vapourSpecificHeat(T),
          .conductivity = fluid.vapourConductivity(T),
          .viscosity = fluid.vapourViscosity(T),
          .glide = fluid.glide(T)};
}

void FillGasRows(PhysTable& table, const SideFluid& fluid, const SideRanges& ranges) {
  const float p = ranges.gasPressure;
  for (const float T : ranges.gas.values()) {
    if (table.kind == Kind::gas)
      table.gas.push_back({T, p, fluid.specificHeat(T, p), fluid.conductivity(T, p), fluid.viscosity(T, p)});
    else
      table.gas.push_back(
          {T, p, fluid.vapourSpecificHeat(T, p), fluid.vapourConductivity(T, p), fluid.vapourViscosity(T, p)});
  }
}

/// A liquid, a gas or one refrigerant.
PhysTable plain_table(const SideFluid& fluid, const SideRanges& ranges) {
  PhysTable table;
  table.kind = fluid.flowType == FlowType::liquid ? Kind::liquid : Kind::two_phase;
  if (fluid.flowType == FlowType::gas || fluid.flowType == FlowType::gases || fluid.codeZero) table.kind = Kind::gas;
  table.criticalPressure = fluid.criticalPressure();
  table.criticalTemperature = fluid.criticalTemperature();
  if (table.kind != Kind::liquid || fluid.molarMass() != 1) table.molarMass = fluid.molarMass();

  if (table.kind == Kind::two_phase)
    for (const float T : ranges.saturation.values()) table.vapour.push_back(vapour_row(fluid, T));
  if (table.kind != Kind::gas)
    for (const float T : ranges.liquid.values()) table.liquid.push_back(liquid_row(fluid, T));
  if (table.kind != Kind::liquid) FillGasRows(table, fluid, ranges);
  return table;
}

// ---- Curves through a column of a mixture's table

struct Node {
  double at, value;
};

struct Tangent {
  double value, slope;
};

/// Value and slope at `at` of the parabola through the three nearest nodes; a line through two, a constant for one.
Tangent NearestThreePoints(std::vector<Node> nodes, double at) {
  std::erase_if(nodes, [](Node node) { return !given(node.at) || !given(node.value); });
  std::ranges::stable_sort(nodes, {}, &Node::at);
  nodes.erase(std::ranges::unique(nodes, {}, &Node::at).begin(), nodes.end());
  while (nodes.size() > 3) {
    // Rounded rows must not decide a tie, in which the first nodes stay.
    constexpr double tie = 1.001;
    const bool first_is_farther = std::abs(at - nodes.front().at) > tie * std::abs(at - nodes.back().at);
    nodes.erase(first_is_farther ? nodes.begin() : nodes.end() - 1);
  }
  if (nodes.size() < 2) return {nodes.empty() ? not_given : nodes[0].value, 0};
  const auto chord = [&](int i) { return (nodes[i + 1].value - nodes[i].value) / (nodes[i + 1].at - nodes[i].at); };
  const double bend = nodes.size() == 3 ? (chord(1) - chord(0)) / (nodes[2].at - nodes[0].at) : 0;
  double slope = chord(0) + bend * (2 * at - nodes[0].at - nodes[1].at);
  // At a kink the parabola may turn back, though the values only rise or only fall.
  if (nodes.size() == 3 && chord(0) * chord(1) > 0 && slope * chord(0) < 0)
    slope = chord(std::abs(at - nodes[0].at) < std::abs(at - nodes[2].at) ? 0 : 1);
  return {nodes[0].value + (at - nodes[0].at) * (chord(0) + bend * (at - nodes[1].at)), slope};
}

double SlopeAt(const std::vector<Node>& nodes, double at) {
  return NearestThreePoints(nodes, at).slope;
}

double InterpolateAt(const std::vector<Node>& nodes, double at) {
  return NearestThreePoints(nodes, at).value;
}

// ---- A mixture, point by point along its condensation at one pressure

class MixtureTable {
 public:
  /// Works on a stream of its own: the compositions of the side belong to its profile.
  MixtureTable(const SideFluid& side, const SideRanges& ranges) : fluid_(entries_of(side)), ranges_(ranges) {
    fluid_.BalanceFlows(SideFluid::side_total);
    table_.kind = Kind::mixture;
  }

  std::optional<PhysTable> Fill() {
    FindLimits();
    FillProfileInput();
    if (failed_) return {};
    for (int i = 0; i < point_count; ++i) FillRows(i);
    fluid_.point = 0;
    FillGasRows(table_, fluid_, ranges_);
    FillInertFactors();
    FillHeatRatios();
    return failed_ ? std::nullopt : std::optional(table_);
  }

 private:
  static constexpr float least_vapour = 0.00001f;

  static std::vector<ComponentEntry> entries_of(const SideFluid& side) {
    std::vector<ComponentEntry> entries;
    for (int i = 0; i < side.count(); ++i) {
      const Group group = i < side.inertCount + side.groupCount[0] ? Group::first : Group::second;
      entries.push_back({side.components[i], side.flows[i].value, group});
    }
    return entries;
  }

  StreamState solved(Sought sought, StreamState state) {
    failed_ |= fluid_.SolveState(sought, state) != 0;
    return state;
  }
  StreamState at_fraction(float x, float pressure_factor = 1) {
    return solved(Sought::temperature, {ranges_.mixturePressure * pressure_factor, not_given, x});
  }

  void FindLimits() {
    dew_ = at_fraction(1);
    if (fluid_.inertCount > 0) return;
    bubble_ = at_fraction(0);
    table_.boilingRange[0] = dew_.temperature - bubble_.temperature;
    if (!fluid_.linkFlag) return;
    float pressure = ranges_.mixturePressure;
    failed_ |= fluid_.FindPhaseLimits(pressure) != 0;
    table_.boilingRange[1] = fluid_.transitionTemperature - bubble_.temperature;
    if (fluid_.selectedGroup == Group::second) std::swap(table_.boilingRange[0], table_.boilingRange[1]);
  }

  /// From the warm end of the side, at most the dew point, down to its cool end. A subcooled end is the last point,
  /// and the bubble point the one before. The steps grow: most of the vapour condenses just below the dew point.
  void FillProfileInput() {
    const float p = ranges_.mixturePressure;
    const float warm = std::min(ranges_.saturation.high, dew_.temperature);
    const float cool = ranges_.saturation.low < warm ? ranges_.saturation.low : warm - 1;
    const bool subcooled = cool <= bubble_.temperature;
    const int last = subcooled ? last_point - 1 : last_point;
    const float end = subcooled ? bubble_.temperature : cool;
    const float start = warm > end ? warm : dew_.temperature;

    if (fluid_.inertCount > 0) return space_by_vapour(start, end);

    const double growth = 0.9 / (last - 1), all_steps = 0.55 * last;
    double T = start;
    for (int i = 0; i <= last; T -= (0.1 + growth * i) / all_steps * (start - end), ++i) {
      points_[i] = solved(Sought::vapour_fraction, {p, float(T), not_given});
      points_[i].vapourFraction = std::clamp(points_[i].vapourFraction, 0.0f, 1.0f);
    }
    if (start == dew_.temperature) points_[0] = dew_;
    if (subcooled) {
      points_[last] = bubble_;
      points_[last_point] = {p, cool, 0};
    }
  }

  /// With little gas nearly all vapour condenses within a kelvin: equal steps of temperature would pass over that.
  void space_by_vapour(float start, float end) {
    const auto fraction = [&](float T) {
      const StreamState state = solved(Sought::vapour_fraction, {ranges_.mixturePressure, T, not_given});
      return std::clamp(state.vapourFraction, 0.0f, 1.0f);
    };
    const float first = start < dew_.temperature ? fraction(start) : 1, last = fraction(end);
    for (int i = 0; i < point_count; ++i) points_[i] = at_fraction(std::lerp(first, last, 0.1f * i));
  }

  void FillRows(int i) {
    const StreamState point = points_[i];
    const float x = point.vapourFraction;
    fluid_.point = i;
    const float rise = at_fraction(x, 1.01f).temperature - at_fraction(x, 0.99f).temperature;
    const float latent_heat = MixtureLatentHeat(i);

    // Last, so that the compositions are the row's. Of a subcooled point the vapour is that of the bubble point.
    PhysTable::VapourRow row = vapour_row(fluid_, at_fraction(x).temperature);
    row.T = point.temperature;
    row.x = x;
    row.latentHeat = latent_heat;
    row.molarMass = fluid_.vapourMolarMass();
    row.boilingSlope = rise / (0.02f * point.pressure);
    table_.vapour.push_back(row);
    FillLiquidRows(point);
  }

  void FillLiquidRows(const StreamState& point) {
    const auto row_of = [&](SideFluid& liquid) {
      liquid.point = fluid_.point;
      PhysTable::LiquidRow row = liquid_row(liquid, point.temperature);
      row.pressure = point.pressure;
      return row;
    };
    if (fluid_.linkFlag) {
      const double first = group_mass(fluid_.inertCount, Group::first);
      const double second = group_mass(fluid_.inertCount + fluid_.groupCount[0], Group::second);
      fluid_.ShareComponentData();
      // A group that has not begun to condense still needs the properties of a liquid: that of all its members.
      for (const auto& group : fluid_.groupFluids) {
        if (std::ranges::max(group->x[fluid_.point]) > 0) continue;
        group->BalanceFlows(SideFluid::side_total);
        group->x[fluid_.point] = group->ComponentShares(group->totalMolarFlow);
      }
      table_.liquid.push_back(row_of(*fluid_.groupFluids[0]));
      table_.secondLiquid.push_back(row_of(*fluid_.groupFluids[1]));
      table_.liquid.back().massShare = float(first / (first + second));
      table_.secondLiquid.back().massShare = float(second / (first + second));
    } else {
      table_.liquid.push_back(row_of(fluid_));
    }
    table_.liquid.back().criticalTemperature = fluid_.vapourCriticalTemperature();
    table_.liquid.back().criticalPressure = fluid_.vapourCriticalPressure();
  }

  double group_mass(int first, Group group) const {
    double mass = 0;
    for (int i = first; i < first + fluid_.groupCount[int(group)]; ++i)
      mass += fluid_.x[fluid_.point][i] * fluid_.components[i].molarMass();
    return mass;
  }

  /// Of the liquid that condenses around a row. Both neighbours take the latent heats at the row itself: else the
  /// cooling of all the liquid that is already there would count as latent.
  float MixtureLatentHeat(int row) {
    const auto x = [&](int i) { return points_[std::clamp(i, 0, last_point)].vapourFraction; };
    if (row == last_point && std::abs(x(row) - x(row - 1)) <= least_vapour) --row;
    double mass = 0, heat = 0;
    for (const int towards : {-1, 1}) {
      const StreamState state = at_fraction(x(row) + 0.1f * (x(row + towards) - x(row)));
      const double liquid = 1 - fluid_.MolarFraction(state.vapourFraction);
      for (int i = fluid_.inertCount; i < fluid_.count(); ++i) {
        const Fluid& component = fluid_.components[i];
        const double condensed = towards * component.molarMass() * liquid * fluid_.x[fluid_.point][i];
        mass += condensed;
        heat += condensed * component.latentHeat(points_[row].temperature);
      }
    }
    return mass > 1e-9 ? float(heat / mass) : fluid_.latentHeat(points_[row].temperature);
  }

  void FillInertFactors() {
    if (fluid_.inertCount == 0) return;
    std::vector<Node> fraction_by_gas;
    for (int i = 0; i < point_count; ++i) {
      const Composition& y = fluid_.y[i];
      fraction_by_gas.push_back({std::accumulate(y.begin(), y.begin() + fluid_.inertCount, 0.0), table_.vapour[i].x});
    }
    for (int i = 0; i < point_count; ++i) {
      const auto [gas, x] = fraction_by_gas[i];
      table_.vapour[i].inertFactor = float(std::max(-gas / x * SlopeAt(fraction_by_gas, gas), 1.0));
    }
  }

  void FillHeatRatios() {
    std::vector<Node> fraction_by_temperature, ratio_by_fraction;
    for (const PhysTable::VapourRow& row : table_.vapour)
      if (row.T >= bubble_.temperature) fraction_by_temperature.push_back({row.T, row.x});
    for (int i = 0; i < point_count; ++i) {
      PhysTable::VapourRow& row = table_.vapour[i];
      if (row.x < least_vapour) continue;
      double liquid_heat = table_.liquid[i].massShare * table_.liquid[i].specificHeat;
      if (fluid_.linkFlag) liquid_heat += table_.secondLiquid[i].massShare * table_.secondLiquid[i].specificHeat;
      const double heat = (1 - row.x) * liquid_heat + row.latentHeat * SlopeAt(fraction_by_temperature, row.T);
      row.heatRatio = float(std::max(heat / (row.x * row.specificHeat), 1.0));
      ratio_by_fraction.push_back({row.x, row.heatRatio});
    }
    for (PhysTable::VapourRow& row : table_.vapour)
      if (row.x < least_vapour) row.heatRatio = float(std::max(InterpolateAt(ratio_by_fraction, row.x), 1.0));
  }

  SideFluid fluid_;
  const SideRanges& ranges_;
  PhysTable table_;
  StreamState dew_, bubble_;  // there is no bubble point with inert gases
  std::array<StreamState, point_count> points_;
  bool failed_ = false;
};

}  // namespace

std::optional<PhysTable> FillPhysTable(const SideFluid& fluid, const SideRanges& ranges) {
  if (fluid.flowType == FlowType::gases_with_liquids) return {};
  for (const Fluid& component : fluid.components)
    if (component.reference) component.reference->approximate = false;
  const bool mixture = is_two_phase(fluid.flowType) && fluid.count() > 1;
  std::optional<PhysTable> table = mixture ? MixtureTable(fluid, ranges).Fill() : plain_table(fluid, ranges);
  if (table) table->name = fluid.name;
  return table;
}

}  // namespace hxplate
