/*
 * Writes the three text cards for the channel model: duties with correlation constants, the
 * channel data of both sides, and the plate geometry. GlobalCard bundles the runner with the asked
 * plate count into a Task, from which the helpers derive the channels, flows and end levels of
 * each side. Records carry numbers and are appended in a fixed order, so a new one must fit into
 * that numbering. The runner is read but not changed; a side without a known flow may take it from
 * the model's previous results.
 */
#include "hxplate/design/card_files.h"

#include <algorithm>
#include <cmath>

#include "hxplate/design/card_text.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

constexpr const char* card_version = "V7INTF May 30 2001";

/// The modes of the channel model that a design or a rating asks for.
constexpr double sizing_mode = 1, rating_mode = 5;

std::string numbered(const char* header, int index) {
  return header + std::to_string(index + 1);
}

bool is_liquid(const V7SideData& side) {
  return side.fluid.flowType == FlowType::liquid;
}

double plate_width(const V7Runner& runner) {
  return 2000.0 / runner.side[hot].channel.widthValue;
}

/// What one run is asked.
struct Task {
  const V7Runner& runner;
  ShortValue oddChannelSide, plateCount;

  bool in_design() const { return runner.context.calcTypeInput == calc_type::design; }
  // A design with a plate count is a sizing; without one it rates the channels already in the
  // runner.
  bool sizing() const { return in_design() && given(plateCount); }
  bool modular() const { return runner.plate.kind == PlateKind::modular; }
};

// A sizing of 20 plates has 19 channels: 19 / 2 = 9 on each side and one more on the odd side.
// With 21 plates both get 10, provided that neither is passed as the odd one.
int channel_count(const Task& task, const V7SideData& side) {
  if (!task.in_design()) return side.result.passes.ChannelTotal();
  // The mean channel count is cut to a whole number; before there is one, each side gets half of
  // the default.
  if (!task.sizing()) return side.channels > 0 ? int(side.channels) : task.runner.defaultChannels / 2;
  if (task.modular()) return task.runner.plate.channel_step() + (side.input.welded ? 0 : 1);
  // One plate more than channels.
  return (task.plateCount - 1) / 2 + (task.oddChannelSide == side.index ? 1 : 0);
}

/// The side whose flow stands on the card. The channel model finds the other's from the heat balance.
int leading_side(const V7Runner& runner) {
  // A known flow wins, the hot one first. With neither known, a hot side that is no liquid gives
  // way to the cold one, and a liquid hot side does so just when a liquid cold side alone has its
  // outlet temperature.
  const DutySide &hot_stream = runner.side[hot].stream, &cold_stream = runner.side[cold].stream;
  if (hot_stream.massFlow.known()) return hot;
  if (cold_stream.massFlow.known() || !is_liquid(runner.side[hot])) return cold;
  const bool only_cold_complete =
      is_liquid(runner.side[cold]) && cold_stream.outletTemperature.known() && !hot_stream.outletTemperature.known();
  return only_cold_complete ? cold : hot;
}

// In a design without a plate count both flows are fixed. Otherwise one is, and the other goes
// onto the card as 0.
bool flow_is_fixed(const Task& task, const V7SideData& side) {
  return (task.in_design() && !task.sizing()) || side.index == leading_side(task.runner);
}

/// kg/s through one unit; 0 when the channel model is to find it.
double card_flow(const Task& task, const V7SideData& side) {
  if (!flow_is_fixed(task, side)) return 0;
  // 0.6 kg/s over 3 units is 0.2 on the card.
  if (side.stream.massFlow.known()) return double(side.stream.massFlow.value) / task.runner.units;
  // From the second run on, such a design can take the flow of the model's last results. The
  // pointer is tested first, and without results 0 is written.
  const bool rated_before = task.in_design() && !task.sizing() && task.runner.runCounter > 1 && ResultsW4K();
  return rated_before ? ResultsW4K()->mass_flow[side.index] : 0;
}

/// Of a refrigerant its saturation temperatures, of a gas its pressures in bar. A missing one is like the other.
EndValues end_levels(const V7SideData& side) {
  if (is_liquid(side)) return {0, 0};
  const DutySide& stream = side.stream;
  const bool gas = is_single_phase(side.fluid.flowType);
  const float at_inlet = gas ? stream.EffectiveInletPressure() : stream.inletTemperature.value;
  const float at_outlet = gas ? stream.EffectiveOutletPressure() : stream.outletTemperature.value;
  const float unit = gas ? 1e-5f : 1;
  // A refrigerant inlet of 5 °C without an outlet gives 5 at both ends; a gas at 300000 Pa gives
  // 3.
  return {FloatOrDefault(at_inlet, at_outlet) * unit, FloatOrDefault(at_outlet, at_inlet) * unit};
}

double gravity_term(const V7Runner& runner, const V7SideData& side) {
  if (!side.stream.gravityOn || is_liquid(side)) return 0;
  return runner.item.flows_upward(side.index) ? gravity : -gravity;
}

std::string duty_records(const Task& task, const V7SideData& side) {
  const DutySide& stream = side.stream;
  // Index 0 writes records 2 and 3, index 1 records 4 and 5.
  const double record = 2 + 2 * side.index;
  // From Pa to kPa: 50000 becomes 50. A rating has no limit to keep and gets 0.
  const double drop_limit = task.in_design() ? stream.allowedPressureDrop.value * 0.001 : 0;
  const double free_temperature = task.in_design() && flow_is_fixed(task, side) ? -1 : 0;
  const double saturated = is_single_phase(side.fluid.flowType) ? 0 : 1;
  const double flow = card_flow(task, side);
  const EndValues levels = end_levels(side);
  // Subcooled and superheated ends lie outside 0 to 1: a quality of -0.05 is written as 0.
  const auto quality = [](const QualifiedValue& x) { return std::clamp(x.value, 0.0f, 1.0f); };
  // A few kW of ammonia are a few grams a second.
  const std::string flow_field = flow > 0 && flow < 1 ? "%7.5f" : "%7.3f";

  return card_record(numbered("No Nch  dPMax   FreeT FreeP Sat                      Duty Data ", side.index),
                     "%1d %d %7.3f %5d %5d %5d",
                     {record, double(channel_count(task, side)), drop_limit, free_temperature, 0, saturated}) +
         card_record("No    M    Tin     Tut     Pin     Put     Xin     Xut     g",
                     "%d " + flow_field + " %7.3f %7.3f %7.3f %7.3f %7.3f %7.3f %7.3f",
                     {record + 1, flow, stream.StreamInletTemperature(), stream.StreamOutletTemperature(),
                      levels[inlet], levels[outlet], quality(stream.inletQuality), quality(stream.outletQuality),
                      gravity_term(task.runner, side)});
}

std::string general_record(const Task& task) {
  const V7Runner& runner = task.runner;
  // In percent. Three decimals are printed, so 1.0004 would read as 1.000; hence a value within
  // 0.0005 of 1 is moved to 1.001, with its sign kept.
  double margin = runner.item.margin_or_zero() * 100.0;
  // The channel model takes a margin of exactly 1 as a switch.
  if (std::abs(std::abs(margin) - 1) <= 0.0005) margin = std::copysign(1.001, margin);
  // 60 plates with a channel step of 20 are 3 modules.
  const int modules = task.modular() && given(task.plateCount) ? task.plateCount / runner.plate.channel_step() : 1;
  return card_record("No ZO     Rf   Z1   Margin Mode Modules  fkorr              General Duty",
                     "6 %3.0f %6.4g %5.3f %5.3f %4.1f %4.0f %4.0f",
                     {runner.duty.coCurrent ? 1.0 : -1.0, runner.item.fouling, 1, margin,
                      task.sizing() ? sizing_mode : rating_mode, double(modules), 0});
}

std::string port_record(const V7Runner& runner, const V7SideData& side) {
  constexpr double port_friction = 0.01, ports_at_one_end = 1, restriction_loss = 1.3;
  const auto connections = [&](int end) { return given(side.connections(end)) ? side.connections(end) : 1.0; };
  const bool restricted = runner.plate.IsSpecialKind();
  return card_record(
      numbered("No Din    Dut    Cin    Cut     fin    Nin     U     fut   Nut   Astryp  ksi    Port data ",
               side.index),
      "%d %6.3f %6.3f %6.3f %6.3f %6.3f %6.1f %6.1f %6.3f %6.3f %6.4g %6.3f",
      {7.0 + side.index, side.portDiameter[inlet], side.portDiameter[outlet], side.connectionDiameter[inlet],
       side.connectionDiameter[outlet], port_friction, connections(inlet), ports_at_one_end, port_friction,
       connections(outlet), restricted ? side.restrictionArea * 1e6 : 0, restricted ? restriction_loss : 0});
}

std::string wall_viscosity_record(const V7SideData& side) {
  constexpr double first_form = 1, usual_form = 2;
  const WallExponent heat = side.channel.heatWall, friction = side.channel.frictionWall;
  // A negative heat.b marks the first form, which takes its size and the reciprocal of c: b = -0.2
  // and c = 4 are written as 0.2 and 0.25.
  const bool usual = heat.b >= 0;
  return card_record(
      numbered("No   FC1       FC2       FC3       Ftype     PC1       PC2       PC3       Ptype     Wall Visc ",
               side.index),
      "%d %9.3f %9.3f %9.3f %9d %9.3f %9.3f %9.3f %9d",
      {9.0 + side.index, heat.a, std::abs(heat.b), usual ? heat.c : 1 / heat.c, usual ? usual_form : first_form,
       friction.a, friction.b, friction.c, usual_form});
}

std::string prandtl_record(const V7SideData& side) {
  // The columns go by position: the term's t stands under A, and its own A under psi.
  const PrandtlTerm term = side.channel.prandtl;
  return card_record(
      numbered("No     A         B         sigma     psi                                               f(Pr) ",
               side.index),
      "%d %9.3f %9.3f %9.3f %9.3f", {11.0 + side.index, term.t, term.m, term.o, term.A});
}

std::string correlation_records(const V7Runner& runner) {
  constexpr const char* layout = "%d %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f %6.1f";
  // The one entry of these two records that depends on the runner; it stands under E5.
  const double two_phase_friction = runner.applicationMode == application::refrigeration ? 6 : 10;
  return card_record(
             "No    E1     E2     E3     E4     E5     E6     E7     E8     E9     E10    E11        Correl Params",
             layout, {13, 1, 0, 0, 1, two_phase_friction, 1, 1, 2, 1, 2, 0}) +
         card_record(
             "No    C1     C2     C3     C4     C5     C6     C7     C8     C9     C10    C11        Correl Params "
             "Cond",
             layout, {14, 1, 1, 1, 1, 2, 0, 0, -0.8, 0, 20, 2});
}

/// The card counts its regions from the highest Reynolds numbers down.
std::string region_records(const V7SideData& side) {
  const PowerLaw& friction = side.channel.friction;
  // A copy, because an open range is filled in below and the channel's own data must stay as they
  // are.
  PowerLaw heat = side.channel.heat;
  const auto bound = [](const PowerLaw& law, int range) {
    return std::abs(law.bound[range]) < 1 ? 1.0 : law.bound[range];
  };
  // An open range below the last bound joins the one above it without a step.
  for (int range = PowerLaw::ranges - 2; range >= 0; --range) {
    if (bound(heat, range) > 1 || heat.factor[range] != 0 || bound(heat, range + 1) <= 1) continue;
    // Both laws must agree at the shared bound: with factor 0.3 and exponent 0.7 above, exponent
    // 0.2 below and a bound of 100, the factor is 0.3 * 100^0.5 = 3.
    heat.factor[range] =
        heat.factor[range + 1] * std::pow(heat.bound[range + 1], heat.exponent[range + 1] - heat.exponent[range]);
    // Just the first such range from the top is joined; lower ones are written as they stand.
    break;
  }

  std::string records;
  for (int region = 0; region < PowerLaw::ranges; ++region) {
    // Turns the order round, so that region 0 takes the last range of the law.
    const int range = PowerLaw::ranges - 1 - region;
    records += card_record(numbered("     ReFp   CFp      nFp    ReNu   CNu       nNu    SP Data reg ", region),
                           "%d %6.1f %10.3f %5.3f %6.1f %10.5f %6.4f",
                           {5.0 * side.index + region + 1, bound(friction, range), friction.factor[range] * 1e-6,
                            -friction.exponent[range], bound(heat, range), heat.factor[range], heat.exponent[range]});
  }
  return records;
}

}  // namespace

std::string GlobalCard(const V7Runner& runner, ShortValue oddChannelSide, ShortValue plateCount) {
  const Task task{runner, oddChannelSide, plateCount};
  std::string card = std::string("GLOBAL.DAT Miscellaneous Global Data for W4K ") + card_version + "\n\n";
  for (const V7SideData& side : runner.side) {
    // The hydraulic diameter of a narrow gap is twice the gap, so the pitch is gap plus plate:
    // 0.004 / 2 + 0.0004 = 0.0024.
    const double pitch = side.channel.hydraulicDiameter / 2.0 + runner.entry.value;
    card += card_record(numbered("No dlport", side.index), "%d %8.6f", {double(side.index), pitch});
  }
  for (const V7SideData& side : runner.side) card += duty_records(task, side);
  card += general_record(task);
  for (const V7SideData& side : runner.side) card += port_record(runner, side);
  for (const V7SideData& side : runner.side) card += wall_viscosity_record(side);
  for (const V7SideData& side : runner.side) card += prandtl_record(side);
  return card + correlation_records(runner);
}

std::string LocalCard(const V7Runner& runner) {
  std::string card = std::string("LOCAL.DAT Local Channel data for W4K from ") + card_version + "\n\n";
  const double width = plate_width(runner);
  for (const V7SideData& side : runner.side) {
    const double diameter = side.channel.hydraulicDiameter;
    // The channel counts as a rectangle of half the hydraulic diameter by the width: 0.004 and 0.1
    // give a section of 0.0002 and a perimeter of 0.204.
    const double cross_section = diameter / 2 * width, perimeter = diameter + 2 * width;
    card += card_record(numbered("No    Dh   Afi         O   Cf1  Cf2  Ff   Lf   tf    Side ", side.index),
                        "%d %7.5f %7.5f %5.3g %7.5f %4.2f %4.2f %4.2f %4.2f %4.2f",
                        {5.0 * side.index, diameter, cross_section, 0, perimeter, 0, 0, 0, 0, 0});
    card += region_records(side);
  }
  return card;
}

std::string GeoCard(const V7Runner& runner) {
  const ChannelData& channel = runner.side[hot].channel;
  // The area ratio is divided out to get the flat length: 0.06 / 0.1 / 1.2 = 0.5. The hot side's
  // channel stands for both.
  const double length = channel.plateArea / plate_width(runner) / channel.areaRatio;
  const double conductivity = runner.wall_conductivity(0);
  // The slope of a straight line through the values at 0 and 100: conductivities of 14 and 16 give
  // 0.02 per kelvin.
  const double rise_per_kelvin = (runner.wall_conductivity(100) - conductivity) * 0.01;
  return "Geometry Data for W4K CARD ver. 1.0\n\n" +
         card_record("No Geometries   Tot zones", "0     %d            %d", {1, hxcore::most_zones}) +
         card_record("No     A      L      Fa    Cw1     Cw2    th   zones",
                     "1   %7.5f  %7.5f   %7.5f  %8.5f   %8.6f  %8.6f  %4d",
                     {channel.plateArea, length, channel.areaRatio, conductivity, rise_per_kelvin, runner.entry.value,
                      hxcore::most_zones});
}

}  // namespace hxplate
