/*
 * Builds the duty of each side from the card: its end states, its flow and the enthalpy change per
 * kg. Pressures and saturation temperatures are settled first, because latent heats, volume flows
 * and enthalpy changes build on them. ComputeEnthalpyChange also writes the heat capacities and
 * working qualities that set_working_quality and start_node read later, so it has to run again
 * after an end is changed. SetFlowsAndDuty then links the two sides through their common heat.
 * Working quality continues the scale past the two-phase range, counting subcooling below 0 and
 * superheat above 1 in units of latent heat.
 */
#include "hxcore/march/side_duty.h"

namespace hxcore {
namespace {

Process process_of(const SideCard& card) {
  if (card.evaporates()) return Process::evaporation;
  if (card.condenses()) return Process::condensation;
  // Without a phase change the inlet quality decides; anything but exactly 0 or 1 is a mixture
  // that keeps its quality.
  return card.Xin == 0 ? Process::liquid : card.Xin == 1 ? Process::vapour : Process::constant_quality;
}

SideNode node_at(const SideDuty& duty, const DutyEnd& end) {
  // In a wet fluid the gas starts at the saturation temperature less the glide so far; from
  // quality 1 on it has the temperature of the end itself.
  const double glide = glide_so_far(*duty.table, end.saturation_temperature, end.quality);
  SideNode node;
  node.state = {.quality = limited_quality(end.quality),
                .working_quality = end.working_quality,
                .temperature = end.temperature,
                .saturation_temperature = end.saturation_temperature,
                .gas_temperature = end.quality >= 1 ? end.temperature : end.saturation_temperature - glide,
                .pressure = end.pressure,
                .liquid_temperature = end.temperature};
  EvaluateProps(*duty.table, node.state, node.liquid, node.vapour);
  return node;
}

void take_saturation_temperature(const PropertyTable& table, DutyEnd& end) {
  // The pressure field still holds the saturation temperature from the card, so it must be moved
  // before the pressure overwrites it.
  end.saturation_temperature = end.pressure;
  end.pressure = saturation_pressure(table, end.saturation_temperature, end.quality);
}

void find_saturation_temperature(const SideDuty& duty, DutyEnd& end) {
  // Any other fluid has no saturation state to look up, and its own temperature stands in for it.
  const bool follows_pressure = duty.table->kind == TableKind::mixture ||
                                (duty.table->kind == TableKind::two_phase && duty.changes_phase() && end.pressure > 0);
  end.saturation_temperature =
      follows_pressure ? saturation_temperature(*duty.table, end.pressure, end.quality) : end.temperature;
}

/// `inlet_holds_drop`: the card has a measured pressure drop, kPa, in the place of the inlet pressure.
void SetEndStates(SideDuty& duty, bool given_as_saturation, bool inlet_holds_drop) {
  // The outlet goes first, since an inlet given as a drop is added to the outlet pressure. An
  // outlet at 5 bar and a drop of 20 kPa give 5.2 bar at the inlet.
  if (given_as_saturation)
    take_saturation_temperature(*duty.table, duty.out);
  else
    find_saturation_temperature(duty, duty.out);
  if (inlet_holds_drop) duty.in.pressure = duty.out.pressure + duty.in.pressure * bar_per_kilopascal;
  // Once the drop has been added the inlet holds a true pressure, even where the card gives the
  // outlet as saturation temperature.
  if (given_as_saturation && !inlet_holds_drop)
    take_saturation_temperature(*duty.table, duty.in);
  else
    find_saturation_temperature(duty, duty.in);
}

SideDuty BuildSideDuty(const GlobalCard& global, int side, const PropertyTable& table, int along) {
  const SideCard& card = global.side[side];
  SideDuty duty{};
  duty.table = &table;
  duty.process = process_of(card);
  duty.free = card.FreeT;
  duty.channels = card.Nch;
  duty.along = along;
  // Working quality starts as the card's quality; ComputeEnthalpyChange moves it when the end is
  // subcooled or superheated.
  duty.in = {card.Tin, card.Pin, card.Xin, card.Xin, 0, 0};
  duty.out = {card.Tut, card.Put, card.Xut, card.Xut, 0, 0};

  const bool is_test = global.mode == Mode::correlation_test;
  // With no outlet pressure on the card, the one that belongs to saturation at the inlet
  // temperature is taken.
  if (is_test && side == side2 && !card.Sat && card.Put == 0)
    duty.out.pressure = saturation_pressure(table, card.Tin, card.Xut);
  SetEndStates(duty, card.Sat, is_test && (side == side2 || !card.Sat));

  // Both latent heats must be known before ComputeEnthalpyChange, which divides by them.
  const SideNode inlet = node_at(duty, duty.in);
  duty.in.latent_heat = inlet.vapour.latent_heat;
  duty.out.latent_heat = node_at(duty, duty.out).vapour.latent_heat;
  duty.flow = card.M;
  if (card.M < 0) {
    // A test meters the liquid before it is throttled.
    const bool is_metered = is_test && side == side2 && table.kind == TableKind::two_phase;
    const double density = is_metered            ? table.liquid_density(card.Tin, 0)
                           : inlet.liquid.exists ? inlet.liquid.density
                                                 : inlet.vapour.density;
    // A negative flow on the card is a volume flow in m³/h: -3.6 at 1000 kg/m³ becomes 1 kg/s.
    duty.flow = -card.M * density / 3600;
  }
  ComputeEnthalpyChange(duty);
  return duty;
}

double liquid_heat_capacity(const PropertyTable& table, double temperature, double quality) {
  return liquid_at(table, temperature, quality).heat_capacity;
}

double saturated_vapour_heat_capacity(const PropertyTable& table, double temperature) {
  if (table.kind != TableKind::mixture) return table.vapour_heat_capacity(temperature);
  return InterpTable(Outside::hold, temperature, table.mixture.temperature, table.mixture.heat_capacity);
}

double mean_latent_heat_of_mixture(const MixtureTable& m) {
  // A table whose quality has come down to 0 at index 9 ends there; otherwise the point at index
  // 10 belongs to it too.
  const int intervals = m.quality[9] == 0 ? 9 : 10;
  double heat = 0, quality = 0;
  for (int i = 0; i < intervals; ++i) {
    const double step = std::abs(m.quality[i + 1] - m.quality[i]);
    // Weighting by the quality step makes the mean right for uneven steps, and the division by
    // their sum for a table that does not cover the whole range.
    heat += step * mean(m.latent_heat[i], m.latent_heat[i + 1]);
    quality += step;
  }
  return heat / quality;
}

double mean_latent_heat(const SideDuty& duty) {
  const PropertyTable& table = *duty.table;
  const double t_in = duty.in.saturation_temperature, t_out = duty.out.saturation_temperature;
  // Ends less than 0.2 K apart count as one temperature, and a single lookup is enough.
  const bool has_span = std::abs(t_in - t_out) > 0.2;
  if (table.kind == TableKind::mixture)
    return has_span ? mean_latent_heat_of_mixture(table.mixture)
                    : InterpTable(Outside::hold, t_in, table.mixture.temperature, table.mixture.latent_heat);
  if (table.glide.c0 != 0)
    return table.latent_heat(
        mean(t_in - table.glide(t_in) * duty.in.quality, t_out - table.glide(t_out) * duty.out.quality));
  return has_span ? mean(table.latent_heat(t_in), table.latent_heat(t_out)) : table.latent_heat(t_in);
}

void sensible_enthalpy_change(SideDuty& duty) {
  const PropertyTable& table = *duty.table;
  // The span has no sign, so the enthalpy change is positive for heating and cooling alike;
  // uptake() holds the direction.
  const double x = duty.in.quality, span = std::abs(duty.in.temperature - duty.out.temperature);
  const auto heat_capacity = [&](const DutyEnd& end) {
    return std::lerp(x < 1 ? liquid_heat_capacity(table, end.temperature, x) : 0,
                     table.gas_heat_capacity(end.temperature, end.pressure), x);
  };
  const double both = span > 1 ? mean(heat_capacity(duty.in), heat_capacity(duty.out)) : heat_capacity(duty.in);
  // Both fields get the same value, so a reader need not ask for the phase: UpdateOutletStates
  // divides by the liquid one even when the side is vapour.
  duty.liquid_heat_capacity = duty.vapour_heat_capacity = both;
  duty.enthalpy_change = both * span;
}

/// J/kg by which the liquid end lies below saturation.
double subcooling_heat(SideDuty& duty, DutyEnd& wet_end) {
  const auto at = [&](double temperature) { return liquid_heat_capacity(*duty.table, temperature, 0); };
  const double saturation = wet_end.saturation_temperature;
  // A wet end above quality 0 is at saturation, whatever temperature the card gives.
  const double subcooling = wet_end.quality == 0 ? saturation - wet_end.temperature : 0;
  duty.liquid_heat_capacity =
      std::abs(subcooling) > 0.2 ? mean(at(wet_end.temperature), at(saturation)) : at(saturation);
  const double heat = duty.liquid_heat_capacity * subcooling;
  // 5 K of subcooling at 4000 J/(kg K) is 20000 J/kg; with a latent heat of 200000 J/kg the
  // working quality is -0.1.
  wet_end.working_quality = wet_end.quality - heat / wet_end.latent_heat;
  return heat;
}

/// J/kg by which the vapour end lies above saturation.
double superheat(SideDuty& duty, DutyEnd& dry_end) {
  const double saturation = dry_end.saturation_temperature;
  const double excess = dry_end.quality == 1 ? dry_end.temperature - saturation : 0;
  const double heat = superheat_enthalpy(*duty.table, saturation, saturation + excess, dry_end.pressure);
  // Without superheat there is nothing to divide by, so the heat capacity at saturation is used.
  // It must be set all the same, as set_working_quality may later push the end beyond 1.
  duty.vapour_heat_capacity = excess != 0 ? heat / excess : duty.table->gas_heat_capacity(saturation, dry_end.pressure);
  dry_end.working_quality = dry_end.quality + heat / dry_end.latent_heat;
  return heat;
}

/// J/kg that both phases take while the saturation temperature changes.
double glide_heat(const PropertyTable& table, const DutyEnd& wet_end, const DutyEnd& dry_end) {
  const double wet = wet_end.saturation_temperature, dry = dry_end.saturation_temperature;
  const double liquid =
      mean(liquid_heat_capacity(table, wet, wet_end.quality), liquid_heat_capacity(table, dry, dry_end.quality));
  const double vapour = mean(saturated_vapour_heat_capacity(table, wet), saturated_vapour_heat_capacity(table, dry));
  // The heat is negative when the dry end is the colder one, as when an evaporating pure fluid
  // loses pressure on its way.
  return std::lerp(liquid, vapour, mean(wet_end.quality, dry_end.quality)) * (dry - wet);
}

/// A test point gives both flows, and side 1's heat tells where a wet outlet of side 2 lies.
void balance_test_point(const SideDuty& first, SideDuty& second) {
  // The margin of 0.005 lets an outlet that is just saturated count as wet; one clearly
  // superheated or subcooled keeps its measured state.
  const bool has_wet_outlet = (second.process == Process::evaporation && second.out.working_quality < 1.005) ||
                              (second.process == Process::condensation && second.out.working_quality > -0.005);
  if (!has_wet_outlet) return;
  second.enthalpy_change = first.heat() / second.flow;
  // From 0.2 at the inlet, 120000 J/kg taken up at a latent heat of 200000 J/kg lead to 0.8.
  second.out.working_quality =
      second.in.working_quality + second.uptake() * second.enthalpy_change / second.latent_heat;
  if (second.process == Process::evaporation) second.out.quality = std::min(second.out.working_quality, 1.0);
}

/// A wet fluid is at saturation; beyond the two-phase range the working quality tells how far.
void ClampQualities(const SideDuty& duty, SideNode& node) {
  constexpr double just_outside = 1e-6;
  NodeState& state = node.state;
  state.saturation_temperature = node.vapour.saturation_temperature;
  if (!duty.table->can_change_phase() || node.vapour.is_inert()) return;
  const double excess = (state.temperature - state.saturation_temperature) / node.vapour.latent_heat;
  // A liquid end found 2 K above saturation, with 4000 J/(kg K) and 200000 J/kg, gets a working
  // quality of 0.04. It then counts as wet, and the last step brings its temperature back to
  // saturation.
  if (state.quality <= 0) state.working_quality = duty.liquid_heat_capacity * excess;
  if (state.quality >= 1) state.working_quality = 1 + duty.vapour_heat_capacity * excess;
  // A side that stays single-phase is held just outside the wet range, even when its temperature
  // touches saturation.
  if (duty.process == Process::liquid) state.working_quality = std::min(state.working_quality, -just_outside);
  if (duty.process == Process::vapour) state.working_quality = std::max(state.working_quality, 1 + just_outside);
  if (!is_wet(state.quality)) state.quality = limited_quality(state.working_quality);
  if (is_wet(state.quality)) state.temperature = state.saturation_temperature;
}

}  // namespace

int SideDuty::uptake() const {
  // The sign is +1 for a side that takes up heat and -1 for one that gives it off; without a phase
  // change, equal end temperatures give 0.
  if (changes_phase()) return process == Process::evaporation ? 1 : -1;
  return (out.temperature > in.temperature) - (out.temperature < in.temperature);
}

BySide<SideDuty> BuildSideDuties(const GlobalCard& card, const BySide<PropertyTable>& tables, int direction) {
  // In counter current side 2 is marched against its flow when side 1 is marched along it, so its
  // march starts at its outlet.
  return {BuildSideDuty(card, side1, tables[side1], direction),
          BuildSideDuty(card, side2, tables[side2], card.counter_current() ? -direction : direction)};
}

void ComputeEnthalpyChange(SideDuty& duty) {
  if (!duty.changes_phase()) return sensible_enthalpy_change(duty);
  DutyEnd& wet_end = duty.process == Process::evaporation ? duty.in : duty.out;
  DutyEnd& dry_end = duty.process == Process::evaporation ? duty.out : duty.in;
  duty.latent_heat = mean_latent_heat(duty);
  // All terms are counted from the wet end to the dry one, so evaporation and condensation both
  // give a positive change. The two calls for the ends also store heat capacities and working
  // qualities.
  duty.enthalpy_change = subcooling_heat(duty, wet_end) + glide_heat(*duty.table, wet_end, dry_end) +
                         duty.latent_heat * (dry_end.quality - wet_end.quality) + superheat(duty, dry_end);
}

double SetFlowsAndDuty(BySide<SideDuty>& duties, Mode mode, double plate_area) {
  constexpr double usual_heat_flux = 15000;  // W/m², to start from when no flow is given
  SideDuty &first = duties[side1], &second = duties[side2];
  // The side with a given flow leads. If both are free, side 1 leads unless it has no first guess
  // and side 2 has one.
  const bool second_leads =
      first.free == Free::flow && (second.free != Free::flow || (first.flow <= 0 && second.flow > 0));
  SideDuty &leader = second_leads ? second : first, &follower = second_leads ? first : second;
  // For 10 channels the first guess spreads the usual heat flux over 19 plate areas.
  if (leader.free == Free::flow && leader.flow <= 0)
    leader.flow = (2 * leader.channels - 1) * plate_area * usual_heat_flux / leader.enthalpy_change;
  const double heat = leader.heat();
  if (mode == Mode::correlation_test) {
    // The flow must be filled in before the balance, which divides by it.
    if (second.flow == 0) second.flow = heat / second.enthalpy_change;
    balance_test_point(first, second);
  } else if (follower.free == Free::flow) {
    follower.flow = heat / follower.enthalpy_change;
  }
  return heat;
}

// The inverse of subcooling_heat and superheat: -0.1 at 200000 J/kg and 4000 J/(kg K) puts the end
// 5 K below saturation. The latent heat and heat capacities must already have been set. Quality
// comes before the saturation temperature, which may depend on it.
void set_working_quality(const SideDuty& duty, DutyEnd& end, double working_quality) {
  end.working_quality = working_quality;
  end.quality = limited_quality(working_quality);
  end.saturation_temperature = saturation_temperature(*duty.table, end.pressure, end.quality);
  const double heat_capacity = working_quality < 0 ? duty.liquid_heat_capacity : duty.vapour_heat_capacity;
  end.temperature = end.saturation_temperature + (working_quality - end.quality) * end.latent_heat / heat_capacity;
}

SideNode start_node(const SideDuty& duty) {
  SideNode node = node_at(duty, duty.start());
  ClampQualities(duty, node);
  return node;
}

double MarginFromApproach(const BySide<SideDuty>& duties, double selector) {
  // The margin applies when exactly one side changes phase; otherwise it is 0.
  if (duties[side1].changes_phase() == duties[side2].changes_phase()) return 0;
  const int side = duties[side1].changes_phase() ? side1 : side2;
  const SideDuty& refrigerant = duties[side];
  const bool evaporates = refrigerant.process == Process::evaporation;
  if (selector > 0) {
    const double leaving = duties[other_side(side)].out.temperature;
    const double approach =
        evaporates ? leaving - refrigerant.out.saturation_temperature : refrigerant.in.saturation_temperature - leaving;
    // An approach of 5 K gives about 35. The curve falls below 0 under roughly 2.6 K and is cut
    // off at 60 beyond 8 K, where it has just reached that value.
    return approach > 8 ? 60 : approach > 0 ? 23.192 * approach - 1.1322 * square(approach) - 52.554 : 0;
  }
  // The more channels and the more vapour at the wet end, the less evenly the refrigerant is spread.
  const double x = (evaporates ? refrigerant.in : refrigerant.out).working_quality;
  // At a quality of 0.3 this term is about 16.5, so 50 channels, which add 10, give 26.5.
  const double for_vapour = x <= 0 ? 0 : x < 0.12 ? -10 : x <= 0.5 ? 252.22 * x - 239.13 * square(x) - 37.638 : 30;
  return 0.2 * refrigerant.channels + for_vapour;
}

}  // namespace hxcore
