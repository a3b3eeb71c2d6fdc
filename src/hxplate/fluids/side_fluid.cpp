/*
 * Builds the stream of a side from its components and works out its flows and compositions. The
 * constructor sorts the components by kind, derives the flow type from their counts and sets up
 * the mixture's property functions; later loops rely on that order when they take `inertCount` as
 * the border between gases and the rest. `FindUnknownFlows` names the missing flows,
 * `BalanceFlows` fills one in and sums up the molar flows, and `SetFixedCompositions` turns those
 * into x and y. With two condensable groups, each has a `SideFluid` of its own that
 * `ShareComponentData` feeds.
 */
#include "hxplate/fluids/side_fluid.h"

#include <numeric>

#include "hxplate/fluids/fitted_properties.h"
#include "hxplate/fluids/mixture_properties.h"

namespace hxplate {
namespace {

/// In the order in which a side holds its components.
enum class Kind { inert_gas, first_group, second_group, liquid };

// The two-phase flag is tested first, so a fluid that also has the gas flag counts as a
// condensable. For other fluids the group has no effect.
Kind kind_of(const ComponentEntry& entry) {
  if (entry.fluid.twoPhaseFlag) return entry.group == Group::first ? Kind::first_group : Kind::second_group;
  return entry.fluid.gasFlag ? Kind::inert_gas : Kind::liquid;
}

FlowType flow_type_of(int gases, int condensables, int liquids) {
  if (liquids > 0) {
    if (condensables > 0) return FlowType::impossible;
    if (gases > 0) return FlowType::gases_with_liquids;
    return liquids == 1 ? FlowType::liquid : FlowType::impossible;
  }
  if (condensables == 0) return gases == 0 ? FlowType::impossible : gases == 1 ? FlowType::gas : FlowType::gases;
  if (gases == 0) return condensables == 1 ? FlowType::condensable : FlowType::condensables;
  return condensables == 1 ? FlowType::condensable_with_gases : FlowType::condensables_with_gases;
}

}  // namespace

SideFluid::SideFluid(std::vector<ComponentEntry> entries) {
  SortComponents(entries);
  flowType = flow_type_of(inertCount, condensableCount, liquidCount);
  x.fill(Composition(components.size(), count() == 1 ? 1 : not_given));
  y = x;
  // An empty list is impossible too, and `SetUpMixture` needs a first component.
  if (flowType != FlowType::impossible) SetUpMixture();
}

void SideFluid::SortComponents(std::vector<ComponentEntry>& entries) {
  std::ranges::stable_sort(entries, {}, kind_of);
  const auto number_of = [&](Kind kind) { return int(std::ranges::count(entries, kind, kind_of)); };
  inertCount = number_of(Kind::inert_gas);
  groupCount = {number_of(Kind::first_group), number_of(Kind::second_group)};
  condensableCount = groupCount[0] + groupCount[1];
  liquidCount = number_of(Kind::liquid);

  linkFlag = groupCount[0] > 0 && groupCount[1] > 0;
  if (linkFlag) {
    // The group objects get copies of the entries, so they must be made before the fluids are
    // moved out below. Each holds a single group, so its own `linkFlag` stays false and the
    // recursion ends.
    const auto first = entries.begin() + inertCount, second = first + groupCount[0];
    groupFluids[0] = std::make_unique<SideFluid>(std::vector(first, second));
    groupFluids[1] = std::make_unique<SideFluid>(std::vector(second, second + groupCount[1]));
  }
  for (ComponentEntry& entry : entries) {
    components.push_back(std::move(entry.fluid));
    flows.push_back({entry.amount, given(entry.amount)});
  }
}

void SideFluid::SetUpMixture() {
  const Fluid& first = components.front();
  id = first.id;
  name = first.name;
  // Only a plain liquid goes without this flag; gases carry it too.
  twoPhaseFlag = flowType != FlowType::liquid;
  if (count() == 1) {
    newtonian = first.newtonian;
    codeZero = first.codeZero;
    flowIndex = first.flowIndex;
    vapourPressure = first.vapourPressure;
    glide = first.glide;
  }

  molarMass = MixtureMolarMass(*this, MixturePhase::liquid);
  criticalTemperature = MixtureCriticalTemperature(*this, MixturePhase::liquid);
  criticalPressure = MixtureCriticalPressure(*this, MixturePhase::liquid);
  vapourMolarMass = MixtureMolarMass(*this, MixturePhase::vapour);
  vapourCriticalTemperature = MixtureCriticalTemperature(*this, MixturePhase::vapour);
  vapourCriticalPressure = MixtureCriticalPressure(*this, MixturePhase::vapour);
  // Built from the critical values just set, as `vapourDensity` below is built from this factor,
  // so the order counts.
  realGasFactor = RealGasFactorProperty(vapourCriticalPressure, vapourCriticalTemperature);

  // In a stream of gases alone, `conductivity` and `viscosity` come from the vapour data.
  const MixturePhase stream =
      flowType == FlowType::gas || flowType == FlowType::gases ? MixturePhase::vapour : MixturePhase::liquid;
  density = MixtureDensity(*this);
  specificHeat = MixtureSpecificHeat(*this, MixturePhase::liquid);
  conductivity = MixtureConductivity(*this, stream);
  viscosity = MixtureViscosity(*this, stream);

  vapourDensity = GasDensityProperty(vapourMolarMass, realGasFactor);
  vapourSpecificHeat = MixtureSpecificHeat(*this, MixturePhase::vapour);
  vapourConductivity = MixtureConductivity(*this, MixturePhase::vapour);
  vapourViscosity = MixtureViscosity(*this, MixturePhase::vapour);
  latentHeat = MixtureLatentHeat(*this);
  diffusion = MixtureDiffusion(*this);
  AverageLimits();
}

// Each limit is the plain mean over the components that have it: lower limits of -40, 20 and none
// give -20 / 2 = -10.
void SideFluid::AverageLimits() {
  for (const auto limits : {&Fluid::liquidLimits, &Fluid::vapourLimits}) {
    for (const auto end : {&TemperatureLimits::lower, &TemperatureLimits::upper}) {
      double sum = 0;
      int known = 0;
      for (const Fluid& component : components) {
        if (!given(component.*limits.*end)) continue;
        sum += component.*limits.*end;
        ++known;
      }
      this->*limits.*end = known > 0 ? float(sum / known) : not_given;
    }
  }
}

void SideFluid::FindUnknownFlows() {
  unknownCount = 0;
  const auto note_unknown = [&](int index) {
    if (unknownCount < 2) unknown[unknownCount] = index;
    ++unknownCount;
  };
  if (sideFlow && !sideFlow->given) note_unknown(side_total);

  if (count() == 1) {
    // A single component carries the side's flow, or 1 without one, and a flow stated for the
    // component itself is replaced. When the value is known, the component takes the place of the
    // total as first unknown.
    flows[0] = {sideFlow ? sideFlow->value : 1, false};
    if (flows[0].known()) unknown[0] = 0;
    return;
  }
  for (int i = 0; i < count(); ++i)
    if (!flows[i].given) note_unknown(i);
  if (unknownCount > 0) return;
  // With every component stated, the total is their sum.
  if (sideFlow) sideFlow->Clear();
  // Noting the total makes `BalanceFlows` sum up the components, even where a side flow was stated
  // as well.
  note_unknown(side_total);
}

int SideFluid::BalanceFlows(int index) {
  int status = 0;
  double others = 0;
  bool others_known = true;
  for (int i = 0; i < count(); ++i) {
    // `side_total` is -1 and equals no index, so for the total no component is left out.
    if (i == index) continue;
    others += flows[i].value;
    others_known &= flows[i].known();
  }
  const float total = sideFlow ? sideFlow->value : 1;
  if (index == side_total) {
    if (sideFlow) *sideFlow = {others_known ? float(others) : not_given, false};
  } else if (given(total)) {
    if (others_known && total - others < 1e-8) status = fluid_status::no_flow_left;
    // With a total of 1 and others of 0.3 and 0.2 the component gets 0.5. The `false` marks it as
    // calculated, so `FindUnknownFlows` counts it as unknown the next time.
    flows[index] = {others_known && status == 0 ? float(total - others) : not_given, false};
  }

  double moles = 0, inert_moles = 0, inert_mass = 0;
  for (int i = 0; i < count(); ++i) {
    moles += MolarFlow(i);
    if (i >= inertCount) continue;
    inert_moles += MolarFlow(i);
    inert_mass += flows[i].value;
  }
  // A sum that includes an unknown flow means nothing and is dropped. Without inert gases the
  // tested range is empty and passes, so the inert flows are 0 and not missing.
  const auto known = [&](int first) {
    return std::all_of(flows.begin(), flows.begin() + first, std::mem_fn(&QualifiedValue::known));
  };
  totalMolarFlow = known(count()) ? float(moles) : not_given;
  inertMolarFlow = known(inertCount) ? float(inert_moles) : not_given;
  inertMassFlow = known(inertCount) ? float(inert_mass) : not_given;
  return status;
}

double SideFluid::MolarFlow(int component) const {
  return flows[component].known() ? double(flows[component].value) / components[component].molarMass() : not_given;
}

Composition SideFluid::ComponentShares(double molarFlow) const {
  Composition shares(components.size(), not_given);
  for (int i = 0; i < count(); ++i)
    if (flows[i].known() && given(molarFlow)) shares[i] = float(MolarFlow(i) / molarFlow);
  return shares;
}

void SideFluid::SetFixedCompositions() {
  Composition liquid, vapour;
  if (count() == 1) {
    liquid = vapour = {1};
  } else if (flowType == FlowType::gases) {
    liquid = vapour = ComponentShares(totalMolarFlow);
  } else if (flowType == FlowType::gases_with_liquids) {
    // Take a gas of 1 kmol/s with liquids of 1 and 2 kmol/s. The liquid shares over 3 are 0.33,
    // 0.33 and 0.67, and the gas entry is then cleared. The vapour shares over 1 are 1, 1 and 2,
    // and clearing the liquids leaves 1 for the gas.
    liquid = ComponentShares(totalMolarFlow - inertMolarFlow);
    vapour = ComponentShares(inertMolarFlow);
    std::fill(liquid.begin(), liquid.begin() + inertCount, 0.0f);
    std::fill(vapour.begin() + inertCount, vapour.end(), 0.0f);
  } else {
    return;
  }
  x.fill(liquid);
  y.fill(vapour);
}

void SideFluid::ShareComponentData() {
  if (!linkFlag) return;
  int first = inertCount;
  for (const auto& group : groupFluids) {
    const auto members_of = [&](const Composition& all) {
      Composition members(all.begin() + first, all.begin() + first + group->count());
      const double sum = std::accumulate(members.begin(), members.end(), 0.0);
      // Shares of 0.2 and 0.3 become 0.4 and 0.6. A group that is absent from a phase keeps its
      // zeros, as there is nothing to divide by.
      if (sum > 1e-10)
        for (float& share : members) share = float(share / sum);
      return members;
    };
    std::ranges::transform(x, group->x.begin(), members_of);
    std::ranges::transform(y, group->y.begin(), members_of);
    std::copy_n(flows.begin() + first, group->count(), group->flows.begin());
    first += group->count();
  }
}

namespace {

/// The fraction on another basis, whose vapour counts `weight` times less than its liquid does.
float reweighted(float fraction, double weight) {
  return float(1 / ((1.0 / fraction - 1) * weight + 1));
}

// The range leaves out 0, by which `reweighted` would divide.
bool is_wet(float fraction) {
  return fraction >= 0.00001f && fraction <= 0.99999f;
}

}  // namespace

float SideFluid::MolarFraction(float massFraction) const {
  if (count() == 1 || !is_wet(massFraction)) return massFraction;
  const double liquid = molarMass(), vapour = vapourMolarMass();
  // Half vapour by mass, with 18 kg/kmol over a liquid of 36, gives 1 / (1 * 0.5 + 1) = 0.67 by
  // moles.
  return liquid > 0 && vapour > 0 ? reweighted(massFraction, vapour / liquid) : massFraction;
}

float SideFluid::MassFraction(float molarFraction) const {
  if (count() == 1 || !is_wet(molarFraction)) return molarFraction;
  const double liquid = molarMass(), vapour = vapourMolarMass();
  // The inverse weight leads back: 0.667 gives 1 / (0.5 * 2 + 1) = 0.5.
  return liquid > 0 && vapour > 0 ? reweighted(molarFraction, liquid / vapour) : molarFraction;
}

}  // namespace hxplate
