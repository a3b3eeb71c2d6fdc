/*
 * Supplies the figures that depend on the plate: port and connection sizes, their losses,
 * correction factors, wall resistance and the number of extra channels. use_channel_types is the
 * usual way in: it copies a channel type into each side, has SetPortData derive the port figures
 * from it and then computes the wall resistance of the pair. The sizing calls it for every pair it
 * tries, so these values are assigned afresh each time.
 */
#include "hxplate/design/plate_rules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/one_of.h"
#include "hxplate/types/calc_context.h"

namespace hxplate {
namespace {

constexpr std::string_view small_brazed_plates[] = {"GX48", "GX65"};
constexpr std::string_view plates_with_full_ports[] = {"RK480WZ", "RK480TZ", "RK315TZ"};
constexpr std::string_view plates_with_even_channels[] = {"RK480TZ", "RK315TZ"};
constexpr std::string_view families_without_extra_channel[] = {"RK480", "RK315"};

/// What a family gains in two-phase flow over the plain laws.
struct FamilyFactors {
  PlateKind kind;
  float plate_dimension;
  std::array<float, 2> heat_transfer, pressure_drop;  // by side
};
constexpr FamilyFactors family_factors[] = {
    {PlateKind::brazed, 0.25f, {1.2f, 1.4f}, {1, 1.05f}},
    {PlateKind::brazed_variant, 0.52f, {1.1f, 1.1f}, {1, 1}},
    {PlateKind::brazed_seven, 0.52f, {1.1f, 1.1f}, {1, 1}},
};

/// Of a plate with four different ports, in mm. The cold side runs through its pair of ports the other way.
float own_port(const Plate& plate, const V7SideData& side, int end) {
  const std::string& type = side.input.passes.sections[0].groups[0].channelType;
  // Without a stated type the side's welded flag decides. Welded channels use the entries 0 and 1,
  // the others 3 and 2, and in both cases the hot inlet shares its entry with the cold outlet.
  const bool welded = type.empty() ? side.input.welded : is_welded(type);
  const int place = side.index == hot ? end : 1 - end;
  return plate.portValue[welded ? place : 3 - place];
}

float default_port_diameter(const Plate& plate, const V7SideData& side, int end) {
  const bool biggest = side.input.biggestConnections;
  if (plate.kind == PlateKind::four_ports) return 0.001f * own_port(plate, side, end);
  if (plate.kind == PlateKind::brazed_large) {
    if (plate.name == "GX89") return biggest ? 0.065f : 0.05f;
    if (side.channel.channelPort >= 0.095f) return 0.1f;
    // The narrow inlet belongs to a side with a distributor, so SetPortData has to set the
    // restriction area before it asks for the diameter.
    return end == inlet && given(side.restrictionArea) ? 0.042f : 0.065f;
  }
  if (base::is_one_of(plate.name, small_brazed_plates)) return biggest ? 0.032f : 0.025f;
  if (base::is_one_of(plate.name, plates_with_full_ports)) return side.channel.channelPort;
  return std::abs(plate.defaultPortDiameter);
}

/// In velocity heads of the port: the plate's own figure for its own port, else that of a sudden change of section.
double port_loss(const Plate& plate, const V7SideData& side, int end) {
  const float stated = plate.portValue[end == inlet ? 0 : 4];
  // A port area given by the user overrides the plate's figure, which belongs to the plate's own
  // port. With four ports the same array holds diameters and must not be read as losses.
  if (plate.kind != PlateKind::four_ports && stated >= 0.001f && !given(side.input.portArea[end])) return stated;
  // A missing diameter was clamped to 0; leaving here avoids a division by zero.
  if (side.portDiameter[end] == 0 || side.connectionDiameter[end] == 0) return 0;
  // The flow meets the change of section in opposite directions at the two ends, so one ratio
  // gives two losses. A connection of 0.1 on a port of 0.05 gives a ratio of 4, hence 9 at the
  // inlet and 6 at the outlet. The reverse gives 0.25, hence 0.375 and 0.5625. Equal diameters
  // lose nothing.
  const double areas = std::pow(side.connectionDiameter[end] / side.portDiameter[end], 2);
  if (end == inlet) return areas > 1 ? std::pow(areas - 1, 2) : 0.5 * (1 - areas);
  return areas > 1 ? 0.5 * areas * (areas - 1) : std::pow(1 - areas, 2);
}

void set_correction_factors(const V7Runner& runner, V7SideData& side) {
  const Settings& settings = runner.context.settings;
  // The setting is a factor on the resistance and is kept as its reciprocal. The family factors
  // multiply these fresh values, so repeated calls do not pile up.
  side.resistanceDivisor = 1 / settings.resistanceFactor[side.index];
  side.pressureDropFactor = settings.pressureDropFactor[side.index];
  if (!side.two_phase()) return;
  for (const FamilyFactors& family : family_factors) {
    if (family.kind != runner.plate.kind || std::abs(runner.plate.plateDimension - family.plate_dimension) > 0.001f)
      continue;
    // For the 0.25 brazed family with neutral settings, a boiling side ends with a divisor of 1.4
    // and a pressure drop factor of 1.05.
    side.resistanceDivisor *= family.heat_transfer[side.index];
    side.pressureDropFactor *= family.pressure_drop[side.index];
  }
}

/// The gap between the two sheets of a double wall.
double ExtraWallResistance(const V7Runner& runner) {
  if (runner.plate.geometry != Geometry::double_wall) return 0;
  double sum = 0;
  for (const DutySide& stream : runner.duty.sides)
    sum += (stream.inletTemperature.known() ? stream.inletTemperature : stream.inletStateTemperature).value +
           (stream.outletTemperature.known() ? stream.outletTemperature : stream.outletStateTemperature).value;
  // The sum covers four temperatures; one below -100 is taken as unusable and replaced by 20, a
  // mean of 5.
  if (sum < -100) sum = 20;
  return (runner.entry.value * 1140 + 0.532 - sum * 0.00114) * 0.0001;
}

double wall_resistance(const V7Runner& runner) {
  double mean_temperature = 0;
  for (const V7SideData& side : runner.side)
    mean_temperature += (side.stream.profile.temperature[0] + side.stream.profile.temperature[last_point]) / 4;
  // Pressing thins the sheet as much as it enlarges it.
  const double thickness = runner.entry.value / (runner.plate.finned() ? 1 : runner.side[hot].channel.areaRatio);
  return thickness / runner.wall_conductivity(mean_temperature) + ExtraWallResistance(runner) + runner.item.fouling;
}

/// The single-phase side gets the outer channels, and of two such sides a gas does.
std::array<int, 2> extra_channels_by_stream(const V7Runner& runner, int passes) {
  const auto is_gas = [&](int side) { return runner.side[side].fluid.flowType != FlowType::liquid; };
  const bool condenses = runner.side[hot].two_phase(), boils = runner.side[cold].two_phase();
  // A side with phase change gets none, so two such sides leave no extra channel at all. Otherwise
  // the hot side is asked first and wins between two gases; two liquids get none.
  if (condenses || boils) return {condenses ? 0 : passes, boils ? 0 : passes};
  if (is_gas(hot)) return {passes, 0};
  return {0, is_gas(cold) ? passes : 0};
}

}  // namespace

void SetPortData(const V7Runner& runner, V7SideData& side) {
  const Plate& plate = runner.plate;
  // A restriction factor above 0.5 marks a distributor. Without one the factor is a neutral 1 and
  // the area stays not given.
  const bool has_distributor = !plate.finned() && side.channel.restrictionFactor > 0.5f;
  side.restrictionFactor = has_distributor ? side.channel.restrictionFactor : 1;
  side.restrictionArea = has_distributor ? side.channel.restrictionArea * 1e-6f : not_given;
  side.restrictionPressureDrop = 0;

  for (int end : both_ends) {
    const float area = side.input.portArea[end];
    // A given area becomes the diameter of the circle of that size: 0.00785 gives 0.1.
    const float port = given(area) ? std::sqrt(4 * area / std::numbers::pi) : default_port_diameter(plate, side, end);
    const float connection = plate.kind == PlateKind::four_ports ? 0.001f * plate.portValue[4 + 2 * side.index + end]
                                                                 : side.channel.channelPort;
    side.portDiameter[end] = std::max(port, 0.0f);
    side.connectionDiameter[end] = std::max(connection, 0.0f);
    // The loss needs both diameters of this end and so comes last.
    side.portLoss[end] = port_loss(plate, side, end);
  }
  set_correction_factors(runner, side);
}

void use_channel_types(V7Runner& runner, ChannelPair types) {
  for (V7SideData& side : runner.side) {
    side.channel = runner.plate.channelTypes[types[side.index]];
    SetPortData(runner, side);
  }
  // The resistance uses the hot side's new channel, so it must wait until the loop is done.
  runner.wallResistance = wall_resistance(runner);
}

bool needs_even_channels(const Plate& plate) {
  return base::is_one_of(plate.name, plates_with_even_channels);
}

std::array<int, 2> extra_channels(const V7Runner& runner, int passes, std::string_view first_hot_type) {
  using Extra = std::array<int, 2>;
  const Extra on_hot{passes, 0}, on_cold{0, passes}, none{};
  // The item's own choice goes before all plate rules, and a mode not listed here means no extra
  // channel.
  switch (runner.item.optionD) {
    case arrangement_mode::free:
      break;
    case arrangement_mode::hot_has_more:
      return on_hot;
    case arrangement_mode::cold_has_more:
      return on_cold;
    default:
      return none;
  }
  const Plate& plate = runner.plate;
  switch (plate.kind) {
    case PlateKind::semi_welded:
      // The flag swaps the sides: without it a welded hot type puts the extra channels on the hot
      // side, with it on the cold side.
      return is_welded(first_hot_type) != plate.channelFlag ? on_hot : on_cold;
    case PlateKind::modular:
      return is_gasketed(first_hot_type) ? on_hot : on_cold;
    case PlateKind::fused:
      if (base::is_one_of(plate.name.substr(0, 5), families_without_extra_channel)) return none;
      [[fallthrough]];
    case PlateKind::brazed:
    case PlateKind::brazed_large:
    case PlateKind::brazed_variant:
      // The extra channel goes to the side opposite the refrigerant, and the cold stream is asked
      // first. This is one channel for the whole pack, not one for each pass as in the rules by
      // type or stream.
      if (runner.duty.Side(cold).carries_refrigerant()) return Extra{1, 0};
      if (runner.duty.Side(hot).carries_refrigerant()) return Extra{0, 1};
      [[fallthrough]];
    default:
      return extra_channels_by_stream(runner, passes);
  }
}

}  // namespace hxplate
