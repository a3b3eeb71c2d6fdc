#pragma once
#include <array>
#include <memory>
#include <vector>

#include "hxplate/fluids/fluid.h"

namespace hxplate {

/// What flows through a side, by the kinds of its components.
enum class FlowType {
  impossible = 0,  // no component, several liquids, or a liquid with a condensable
  liquid = 1,
  gas = 2,
  gases = 3,
  condensable = 5,
  condensables = 6,
  condensable_with_gases = 7,
  condensables_with_gases = 8,
  gases_with_liquids = 9,
};
constexpr bool is_single_phase(FlowType type) {
  return type >= FlowType::liquid && type <= FlowType::gases;
}
constexpr bool is_two_phase(FlowType type) {
  return type >= FlowType::condensable && type <= FlowType::condensables_with_gases;
}

/// Whether the state of such a stream is followed along its pressure.
constexpr bool pressure_matters(FlowType type) {
  return type == FlowType::gas || type == FlowType::gases || type == FlowType::condensable;
}

/// Condensables of different groups do not mix as liquids.
enum class Group { first = 0, second = 1 };

struct ComponentEntry {
  Fluid fluid;
  float amount = not_given;  // kg/s
  Group group = Group::first;
};

/// Mole fractions, one for each component.
using Composition = std::vector<float>;

/// A state of a side's stream. The vapour fraction may be the mark `superheated_quality` or `subcooled_quality`.
struct StreamState {
  float pressure = not_given, temperature = not_given, vapourFraction = not_given;
};

/// What a state solution looks for; the other values of the state are known.
enum class Sought { pressure = 0, temperature = 1, vapour_fraction = 2, flows = 3 };

/// Answers of the flow balance and the state solution, beside 0 for success.
namespace fluid_status {
constexpr int no_bracket = 1, fraction_not_settled = 2, no_flow_left = 3, no_equilibrium = 4, no_phase_split = 5;
}

/// The stream of one side. Its properties are those of the mixture at the current profile `point`: liquid properties by
/// x, vapour properties by y. They refer to the object, which therefore stays where it was made.
class SideFluid : public Fluid {
 public:
  static constexpr int side_total = -1;  // in place of a component's index: the flow of the whole side

  /// A side of one component has x = y = 1 everywhere from the start. Look at `flowType` before any use.
  explicit SideFluid(std::vector<ComponentEntry> entries);
  SideFluid(const SideFluid&) = delete;
  SideFluid& operator=(const SideFluid&) = delete;

  FlowType flowType = FlowType::impossible;
  std::vector<Fluid> components;       // inert gases, condensables of the first and the second group, liquids
  std::vector<QualifiedValue> flows;   // of the components, kg/s
  QualifiedValue* sideFlow = nullptr;  // the duty side's mass flow; without one the total is 1
  int inertCount = 0, condensableCount = 0, liquidCount = 0;
  std::array<int, 2> groupCount{};

  int point = 0;
  std::array<Composition, point_count> x, y;

  PropertyFunction vapourMolarMass, vapourCriticalTemperature, vapourCriticalPressure;
  PropertyFunction diffusion;  // of one condensable in its inert gases; not given for other flow types

  // Set by `BalanceFlows`. kmol/s and kg/s.
  float totalMolarFlow = 0, inertMolarFlow = 0, inertMassFlow = 0;

  // Set by `FindUnknownFlows`. Only the first two unknowns are recorded.
  int unknownCount = 0;
  std::array<int, 2> unknown{};

  float dewTemperature = not_given, bubbleTemperature = not_given;

  // Only with condensables of both groups.
  bool linkFlag = false;
  std::array<std::unique_ptr<SideFluid>, 2> groupFluids;
  Group selectedGroup = Group::first;       // the one that condenses first
  float transitionTemperature = not_given;  // where the other one joins it
  float transitionFraction = not_given;     // the molar vapour fraction there

  int count() const { return int(components.size()); }

  void FindUnknownFlows();
  /// Gives the component `index`, or the side's total, the flow that the others leave, and sums up the molar flows.
  /// `no_flow_left` when nothing remains.
  int BalanceFlows(int index);
  /// kmol/s of one component.
  double MolarFlow(int component) const;
  /// Each component's molar flow over `molarFlow`.
  Composition ComponentShares(double molarFlow) const;
  /// x and y at all points for the flow types in which nothing changes its phase. The flows must be balanced.
  void SetFixedCompositions();
  /// Hands flows and compositions down to `groupFluids`.
  void ShareComponentData();

  /// A vapour fraction on the other basis, by the compositions of the current point. Marks, 0 and 1 stay as they are.
  float MolarFraction(float massFraction) const;
  float MassFraction(float molarFraction) const;

  /// Finds the sought value of `state`, whose vapour fraction is molar, and x and y of the current point. The flows
  /// must be balanced. A side on which nothing changes its phase only gets its compositions.
  int EvaluatePoint(Sought sought, StreamState& state);
  /// The same with a vapour fraction by mass. It can also seek the two unknown flows that give the whole state.
  int SolveState(Sought sought, StreamState& state);
  /// Dew, transition and bubble temperature of two groups at `pressure`. When that is not given, it is found from
  /// `dewTemperature`. The current point becomes 0.
  int FindPhaseLimits(float& pressure);

 private:
  void SortComponents(std::vector<ComponentEntry>& entries);
  void SetUpMixture();
  void AverageLimits();
};

}  // namespace hxplate
