/*
 * Turns a finished design into the lines of advice stored with its result. CollectNotes passes one
 * Notes object through a fixed chain of checks. Each check reads the runner and adds its text when
 * a limit is crossed, so the order of the calls is the order of the lines. The checks written here
 * take the runner as const, and only the end of CollectNotes writes the gathered text to the
 * result. Refrigeration duties skip the velocity checks and go through note_refrigeration_rules
 * instead.
 */
#include "hxplate/design/design_notes.h"

#include <algorithm>
#include <cmath>

#include "hxplate/design/refrigeration_notes.h"
#include "hxplate/types/number_text.h"
#include "hxplate/types/numeric_helpers.h"
#include "hxplate/zones/side_pressure_drop.h"

namespace hxplate {
namespace {

bool in_refrigeration(const V7Runner& runner) {
  return runner.applicationMode == application::refrigeration;
}

bool is_block(const V7Runner& runner) {
  return runner.plate.geometry == Geometry::block;
}

/// Erosion sets in at a certain dynamic pressure.
double velocity_limit(const V7Runner& runner, const V7SideData& side, int end) {
  const DutySide& stream = side.stream;
  const float T = end == inlet ? stream.StreamInletTemperature() : stream.StreamOutletTemperature();
  const float p = end == inlet ? stream.EffectiveInletPressure() : stream.EffectiveOutletPressure();
  const float quality = (end == inlet ? stream.inletQuality : stream.outletQuality).value;
  // A side without phase change counts as quality 0, so its volume comes from LiquidDensity alone.
  // A two-phase side mixes both specific volumes by quality, clamped because a state outside the
  // two-phase region can lie below 0 or above 1.
  const double x = side.two_phase() ? std::clamp(quality, 0.0f, 1.0f) : 0;
  const double volume = (1 - x) / LiquidDensity(side, T, p) + (x > 0 ? x / VapourDensity(side, end, T, p) : 0);

  // A cold stream with a trace of vapour at this end, quality between 0 and 0.1, may run half as
  // fast again.
  const double allowance = side.index == cold && quality > 0 && quality < 0.1f ? 1.5 : 1;
  // A fixed dynamic pressure means that the limit grows with the root of the specific volume. On a
  // plate that is no block, a density of 1000 gives 118.32 * sqrt(0.001) = 3.7 and a density of 1
  // gives 118.32.
  const double limit = allowance * (is_block(runner) ? 100 : 118.32) * std::sqrt(volume);
  // The side's own maximum port velocity, or 7 in its place, is a floor and not a cap: it lifts
  // the 3.7 of a dense liquid to 7. The cap of 120 or 150 holds only for the computed limit, so a
  // higher stated velocity still wins.
  return std::max<double>(FloatOrDefault(side.input.maxPortVelocity, 7),
                          std::min(is_block(runner) ? 120. : 150., limit));
}

void note_velocities(const V7Runner& runner, const V7SideData& side, int end, Notes& notes) {
  const float limit = float(velocity_limit(runner, side, end));
  const auto warn = [&](const char* place, float velocity, const char* remedy) {
    if (velocity > limit)
      notes.add(std::string("Warning: High velocity in ") + place + "! (" +
                runner.context.ValueText(Quantity::velocity, velocity) + ") > " +
                runner.context.ValueText(Quantity::velocity, limit) + remedy);
  };
  const Velocities& velocity = side.velocity[end];
  warn("connection", velocity.connection, " Try Double Inlet, more units in parallel or PHE with bigger connections!");
  if (is_block(runner))
    warn("port", velocity.port, "");
  else
    warn("neck", velocity.neck, " Add plates to get velocity down or try other PHE type!");
}

void note_phase_change(const V7Runner& runner, Notes& notes) {
  const V7SideData &condensing = runner.side[hot], &boiling = runner.side[cold];
  notes.add_if(condensing.two_phase() && condensing.stream.flows_upward(),
               "Note: Upflow condensing is not recommended!");
  if (!boiling.two_phase()) return;
  notes.add_if(!boiling.stream.flows_upward(), "Note: Downflow boiling is not recommended!");
  // The bubble temperature may be absent, so it is tested before it enters the difference; without
  // it the boiling range goes unjudged.
  const float bubble = boiling.fluid.bubbleTemperature;
  notes.add_if(given(bubble) && std::abs(boiling.stream.outletTemperature.value - bubble) > 110,
               "Note: Wide boiling range!");
}

/// Vapour that slows down in the inlet port gains pressure.
void note_port_recovery(const V7Runner& runner, Notes& notes) {
  const V7SideData& side = runner.side[hot];
  // A negative drop in the inlet port is a gain, so the sign is turned to make a recovery
  // positive.
  const float recovery = -side.portPressureDrop[inlet], pressure = side.stream.EffectiveInletPressure();
  // Either yardstick is enough: a share of the side's pressure drop or, when the inlet pressure is
  // known, a share of that pressure. With a drop of 10 and no known pressure, a recovery of 6
  // passes the first test (6 > 5) but not the stricter one below (6 < 7).
  const auto exceeds = [&](float of_drop, float of_pressure) {
    return recovery > of_drop * side.pressureDrop || (given(pressure) && recovery > of_pressure * pressure);
  };
  if (recovery <= 0 || !exceeds(0.5f, 0.05f)) return;
  notes.add("Note: Inlet port recovery unreasonably high!");
  if (!in_refrigeration(runner))
    notes.text += " Try double inlet, more units in parallel or choose other PHE type with bigger connections!";
  // This is added to the text directly and so continues the note begun above. It must stay behind
  // the early return, or it would hang on to some other note.
  if (exceeds(0.7f, 0.2f)) notes.text += " Unreliable result!";
}

bool outside_fluid_limits(const V7SideData& side) {
  // Each end is held only against the bound it would cross first, the warm end against the upper
  // and the cold end against the lower. The hot stream is warmest where it enters, the cold one
  // where it leaves. Breaking the limits of either phase is enough.
  const float in = side.stream.StreamInletTemperature(), out = side.stream.StreamOutletTemperature();
  const float warm_end = side.index == hot ? in : out, cold_end = side.index == hot ? out : in;
  return std::ranges::any_of(std::array{side.fluid.liquidLimits, side.fluid.vapourLimits}, [&](const auto& limits) {
    return !InRange(warm_end, not_given, limits.upper, true) || !InRange(cold_end, limits.lower, not_given, true);
  });
}

void note_temperatures_and_pressures(const V7Runner& runner, Notes& notes) {
  notes.add_if(outside_fluid_limits(runner.side[hot]), "Note: Temperatures outside temperature limits on hot side!");
  notes.add_if(outside_fluid_limits(runner.side[cold]), "Note: Temperatures outside temperature limits on cold side!");
  notes.add_if(is_block(runner) && runner.side[cold].stream.StreamOutletTemperature() >=
                                       runner.side[hot].stream.StreamOutletTemperature(),
               "Note: Crossing temperatures! Results might be unreliable for Tessarform");
  for (const V7SideData& side : runner.side) {
    const float pressure = side.stream.EffectiveInletPressure();
    // Gas-like streams are left out, and so is a side whose inlet pressure is unknown, as there is
    // nothing to take the 20 % of.
    notes.add_if(given(pressure) && !side.stream.gasLike && side.pressureDrop > 0.2f * pressure,
                 "Note: Pressure drop greater than 20 % of inlet pressure!");
  }
  // One point of the profile in the mist regime is enough for the note. Expansion evaporators are
  // exempt.
  notes.add_if(std::ranges::count(runner.side[cold].regime, Regime::mist) > 0 &&
                   runner.duty.evaporatorMode != EvaporatorMode::expansion,
               "Note: The boiling side is partly working in mist boiling region!");
}

void note_user_factors(const V7Runner& runner, Notes& notes) {
  const Item& item = runner.item;
  // The channel model does not know this factor.
  notes.add_if(given(item.nucleateMultiplier) && !runner.channelModelOn, "Note: Nucleate boiling multiplier = 0.");
  notes.add_if(given(item.convectiveCorrection), "Convective HeatTransfer Correction supplied by user.");
  notes.add_if(given(item.pressureDropCorrection), "PressureDrop Correction supplied by user.");
}

void note_superheating_zone(const V7Runner& runner, Notes& notes) {
  const V7SideData& side = runner.side[cold];
  // Without a superheat share there is no such zone to judge.
  if (!given(side.superheatShare)) return;
  // The zone lies between the last two points of the profile, so the mean of their two values
  // stands for it.
  const double area_per_watt =
      (runner.zoneValue[runner.position(cold, last_point - 1)] + runner.zoneValue[runner.position(cold, last_point)]) /
      2;
  const double area_share = area_per_watt * side.superheatShare / runner.areaPerWatt * 0.1;
  const Points& T = side.stream.profile.temperature;
  // At most one of the two notes appears. The second compares the temperature rise over the last
  // step with the absolute outlet temperature: at an outlet of 7 °C, about 280 K, it takes a rise
  // of more than 28 K.
  if (side.superheatShare > 0.8f || area_share > 0.25)
    notes.add("Note: Superheating zone is big. Recalculate as gas heater!");
  else if ((T[last_point] - T[last_point - 1]) / (side.stream.outletTemperature.value + zero_celsius) > 0.1)
    notes.add("Note: Temperature rize in superheating zone is big. Recalculate as gas heater!");
}

void note_connection_extras(const char* what, const EndValues& hot_side, const EndValues& cold_side, Notes& notes) {
  const auto both = [](const EndValues& v) {
    return FormatSignificant(v[inlet], 6, 3) + "/" + FormatSignificant(v[outlet], 6, 3);
  };
  // One positive value among the four is enough, and then all four are printed, inlet before
  // outlet, so that zeros can appear beside it.
  if (std::max(std::ranges::max(hot_side), std::ranges::max(cold_side)) > 0)
    notes.add(std::string("Note : Extra ") + what + " Hot " + both(hot_side) + " Cold " + both(cold_side));
}

void note_settings(const V7Runner& runner, Notes& notes) {
  const V7SideData &hot_side = runner.side[hot], &cold_side = runner.side[cold];
  notes.add_if(runner.twoPhaseModel == TwoPhaseModel::homogeneous, "Note: Homogeneous model used");
  notes.add_if(runner.item.resistanceProration && hot_side.fluid.flowType == FlowType::condensable_with_gases,
               "Note : Resistance Proration Method used!");
  notes.add_if(runner.item.noOutletPorts, "Note : No outlet ports on boiling side!");
  notes.add_if(runner.plate.IsSpecialKind() && !cold_side.stream.carries_refrigerant(), "This unit has a distributor!");
  note_connection_extras("pipe length (m)", hot_side.extraLength, cold_side.extraLength, notes);
  note_connection_extras("velocity heads", hot_side.extraHeads, cold_side.extraHeads, notes);
  notes.add_if(hot_side.passes != cold_side.passes && !is_block(runner),
               "Note: Heat transfer calculations not valid for unsymmetrical no of passes!");
}

/// Bubbles form only on a wall that is warm enough. The remedy is one of the zone model.
void note_low_wall_superheat(const V7Runner& runner, Notes& notes) {
  const V7SideData& side = runner.side[cold];
  // A multiplier of 0 is the very remedy that the note proposes, so there is nothing left to say
  // once it is set.
  if (runner.channelModelOn || !side.stream.carries_refrigerant() || runner.item.nucleateMultiplier == 0) return;
  struct Least {
    float above_inlet, above_bubble_point, above_dew_point;  // K
  };
  const Least least = in_refrigeration(runner) ? Least{3, 2.5f, 1} : Least{5, 5, 3};
  // The extremes of the wall temperature are assigned to the ends by the flow direction. In
  // counter-current flow the cold inlet faces the hot outlet and has the coolest wall; in
  // co-current flow both streams enter at the same end and the wall is warmest there.
  const float at_inlet = runner.duty.coCurrent ? side.result.maxWallTemperature : side.result.minWallTemperature;
  const float at_outlet = runner.duty.coCurrent ? side.result.minWallTemperature : side.result.maxWallTemperature;
  const bool cool_inlet = at_inlet - side.stream.StreamInletTemperature() < least.above_inlet;
  // The inlet wall is measured against the bubble point and the outlet wall against the dew point.
  // For example, with a bubble point of 20 and an inlet wall at 23, the 3 K are too few outside
  // refrigeration, where 5 are needed, but enough within it, where 2.5 are.
  const bool cool_wall = at_inlet - side.fluid.bubbleTemperature < least.above_bubble_point ||
                         at_outlet - side.fluid.dewTemperature < least.above_dew_point;
  notes.add_if(runner.duty.evaporatorMode == EvaporatorMode::thermosiphon && (cool_inlet || cool_wall),
               "Note : Low temp. diff. on boiling side. Set \"Nucleate boiling mult\" to 0.!");
  notes.add_if(runner.duty.evaporatorMode == EvaporatorMode::flashing && cool_inlet,
               "Note : Possibly no \"Nucleate boiling mult\" !");
}

bool has_unequal_passes(const V7SideData& side) {
  const auto& [first, second] = side.result.passes.sections;
  const int in_first = first.groups[0].channels, in_second = second.groups[0].channels;
  // Both sections must have passes and a known channel count. A difference of one channel is
  // accepted: 20 against 21 gives no note, 20 against 22 does.
  return side.passes > 1 && first.passes >= 1 && second.passes >= 1 && given(in_first) && given(in_second) &&
         std::abs(in_first - in_second) >= 2;
}

void note_arrangement(const V7Runner& runner, Notes& notes) {
  notes.add_if(runner.outerWeldedBlinded, "Note : Outer welded channels are blinded!");
  if (is_block(runner)) {
    notes.add_if(runner.duty.coCurrent, "Counter current flow shall be used for Tessar form!");
    // This is stricter than the crossing test in note_temperatures_and_pressures, which compares
    // the two outlets. When the cold stream warms up, a design noted here has that note as well.
    notes.add_if(runner.side[hot].stream.StreamOutletTemperature() < runner.side[cold].stream.StreamInletTemperature(),
                 "Crossing temperatures. Results might be unreliable!");
  }
  for (const V7SideData& side : runner.side)
    if (has_unequal_passes(side))
      notes.add("Thermal calculation not valid for this arrangement:" + side.result.passes.GroupingText());
}

}  // namespace

void CollectNotes(V7Runner& runner, int maldistribution) {
  Notes notes;
  notes.add_if(maldistribution >= 10 && !runner.plate.IsSpecialKind(),
               "Note: Maldistribution on boiling side is " + std::to_string(maldistribution) + "%.");
  // The velocities are judged at both ends of both sides, so one design can give several such
  // lines.
  if (!in_refrigeration(runner))
    for (const V7SideData& side : runner.side)
      for (int end : both_ends) note_velocities(runner, side, end, notes);
  note_phase_change(runner, notes);
  note_port_recovery(runner, notes);
  note_temperatures_and_pressures(runner, notes);
  note_user_factors(runner, notes);
  note_superheating_zone(runner, notes);
  note_settings(runner, notes);
  note_low_wall_superheat(runner, notes);
  if (in_refrigeration(runner)) note_refrigeration_rules(runner, notes);
  note_arrangement(runner, notes);

  // Each added note brings its line break in front, and the first one's is cut off here. The text
  // therefore has to begin with an add; characters appended directly to an empty text would lose
  // their first two.
  constexpr std::size_t line_break = 2;
  if (!notes.text.empty()) runner.result.notes += notes.text.substr(line_break);
}

}  // namespace hxplate
