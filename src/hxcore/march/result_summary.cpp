/*
 * Turns the last pass and its profile into the record of results, in floats and display units.
 * Each side is done first: end states, pressure drops, one figure that depends on the process, and
 * flows. Then follow the heat figures, the difference in maldistribution between the sides, and
 * one characteristic node of side 2. Two checks report through work.fail, and neither stops the
 * filling: the drops are compared with the marched pressures, and a few sums are tested for being
 * finite.
 */
#include "hxcore/march/result_summary.h"

#include <cstring>

#include "hxcore/march/node_store.h"
#include "hxcore/march/rating_iteration.h"

namespace hxcore {
namespace {

float kilopascal(double pascal) {
  return float(pascal / kilo);
}

void fill_end(const PropertyTable& table, const NodeState& state, int place, ExternalData::Ends& ends) {
  // Where the fluid can change phase the working quality is shown, so subcooling appears below 0
  // and superheat above 1.
  const double quality = table.can_change_phase() ? state.working_quality : state.quality;
  ends.temperature[place] = float(state.temperature);
  ends.pressure[place] = float(state.pressure);
  // A remainder such as -0.00005 is written as plain 0.
  ends.quality[place] = std::abs(quality) < 0.0001 ? 0 : float(quality);
  ends.saturation_temperature[place] =
      float(has_saturation(state.saturation_temperature) ? state.saturation_temperature : state.temperature);
}

void fill_ends(const GlobalCard& global, int s, const SideDuty& duty, const SidePass& side, ExternalData& result) {
  ExternalData::Ends& ends = result.ends(s);
  fill_end(*duty.table, inlet_state(duty, side), global.inlet_place(s), ends);
  fill_end(*duty.table, outlet_state(duty, side), global.outlet_place(s), ends);
  const bool shows_saturation = global.side[s].Sat || duty.table->kind == TableKind::mixture;
  constexpr const char* labels[2][2] = {{" P1: ", "Ts1: "}, {" P2: ", "Ts2: "}};
  // The label and the pair copied below hang on the same flag and must stay together, else
  // pressures would stand under a temperature's label.
  std::strcpy(result.pair_label[s], labels[s][shows_saturation]);
  std::ranges::copy(shows_saturation ? ends.saturation_temperature : ends.pressure, result.pair[s]);
  std::strcpy(result.arrow[s], duty.along > 0 ? "  => " : "  <= ");
  // These come from the duty, not from the pass, so they can be compared with the marched ends
  // above.
  result.duty_quality[s] = {float(duty.in.working_quality), float(duty.out.working_quality)};
  result.duty_saturation_temperature[s] = {float(duty.in.saturation_temperature),
                                           float(duty.out.saturation_temperature)};
}

Maldistribution fill_drops(int s, const SideChannel& channel, const SidePass& side, ExternalData& result) {
  const double drop = side.channel_drop();
  // The port restriction is evaluated at the end with the lower quality; on a tie that is the
  // start of the march.
  const SideNode& wetter_end = side.start.state.quality <= side.far_end.state.quality ? side.start : side.far_end;
  const double restriction = PortVelocityHeads(side.ports, channel, wetter_end);
  result.channel_drop[s] = {kilopascal(drop), kilopascal(side.friction), kilopascal(side.gravity),
                            kilopascal(side.acceleration)};
  result.inlet_port_drop[s] = kilopascal(side.inlet.total());
  result.outlet_port_drop[s] = kilopascal(side.outlet.total());
  // The restriction enters the total alone; the separate port and channel drops do not contain it.
  result.total_drop[s] = kilopascal(drop + side.inlet.total() + side.outlet.total() + restriction);
  result.velocities[s] = {float(side.inlet.port_velocity),    float(side.inlet.neck_velocity),
                          float(side.inlet.channel_velocity), float(side.outlet.channel_velocity),
                          float(side.outlet.neck_velocity),   float(side.outlet.port_velocity)};
  // The two shares are fractions of the channel drop, hence the product with it below.
  const Maldistribution spread = PortResults(side.ports, drop, side.inlet.port, side.outlet.port);
  result.maldistribution_drop1[s] = kilopascal(spread.first * drop);
  result.maldistribution_drop2[s] = kilopascal(spread.last * drop);
  return spread;
}

float figure_of(const SideDuty& duty, const SidePass& side, const Profile::Block& rows, int nodes) {
  // What the figure means depends on the process: the liquid temperature at the outlet of a
  // condenser, the dryout quality in an evaporator, and otherwise the smallest wall shear.
  if (duty.process == Process::condensation) return float(outlet_state(duty, side).liquid_temperature);
  if (duty.process != Process::evaporation)
    return *std::min_element(rows[row::wall_shear] + 1, rows[row::wall_shear] + nodes + 1);
  for (int number = 2; number <= nodes; ++number) {
    // Sorting the two neighbours makes the test independent of the direction of the march.
    const auto [wetter, drier] = std::minmax(rows[row::flow_region][number - 1], rows[row::flow_region][number]);
    if (Region(wetter) == Region::two_phase && drier > wetter) return rows[row::dryout_quality][number];
  }
  // Zero tells that no node pair leaves the two-phase region for a higher one.
  return 0;
}

/// The first node beyond the duty's mean quality, else the middle one.
int characteristic_number(const SideDuty& duty, const float* quality, int elements) {
  // With 0.2 in and 1.0 out the middle is 0.6, and the first node across it from node 1 is taken.
  // A node exactly on it gives a product of 0 and is passed over.
  const double middle = mean(limited_quality(duty.in.working_quality), limited_quality(duty.out.working_quality));
  for (int number = 2; number < elements; ++number)
    if ((quality[1] - middle) * (quality[number] - middle) < 0) return number;
  return std::max(elements / 2, 1);
}

ExternalData::CharacteristicNode characteristic_node(const SideChannel& channel, const Profile::Block& rows, int at) {
  // The first two figures are a Froude and a Reynolds number with the whole flow taken as liquid.
  // The gradient divided by phi_lo2 is likewise that of the liquid alone.
  const double mass_flux = channel.flow / channel.Afi;
  return {float(square(mass_flux / rows[row::liquid_density][at]) / (channel.Dh * gravity) * 100000),
          float(mass_flux * channel.Dh / rows[row::liquid_viscosity][at]),
          rows[row::friction_gradient][at] / rows[row::phi_lo2][at], rows[row::phi_lo2][at], rows[row::martinelli][at]};
}

void fill_heat(const PassInput& input, const Pass& pass, const Profile& profile, ExternalData& result) {
  const double heat = std::abs(pass.heat), area = pass.zones.area;
  // The local coefficients are weighted with the area of their elements, since the zones may
  // differ in element size.
  const double overall =
      NodeAverages(profile.side[side1][row::overall_coefficient], pass.zones, &ZoneData::element_area);
  result.fkorr = float(pass.fkorr);
  result.heat_load = float(heat / kilo);
  result.heat_flux = float(heat / kilo / area);
  result.overall_coefficient = float(overall);
  result.area = float(area);
  // Over the area that works, so that heat = K A dTm gives the coefficient in service.
  result.mean_temperature_difference = overall > 0 ? float(heat / (overall * area * input.area_factor)) : 0;
  result.fouling = float(input.cards.global.Rf);
}

/// The means of the profile and the march itself integrate the gradients in different ways, which must nearly agree.
bool drops_add_up(const SideDuty& duty, const SidePass& side, int elements) {
  // A channel drop of up to 1 kPa is too small to judge, and a port restriction is not part of the
  // sum compared below.
  if (side.channel_drop() <= kilo || side.ports.ports.ksi != 0) return true;
  const double marched = (inlet_state(duty, side).pressure - outlet_state(duty, side).pressure) / bar_per_pascal;
  // The tolerance shrinks as the march gets finer: 50 elements allow a tenth of the summed
  // magnitudes. Magnitudes are used because gravity and acceleration may cancel friction.
  const double allowed =
      5.0 / elements * (std::abs(side.friction) + std::abs(side.gravity) + std::abs(side.acceleration));
  return std::abs(side.channel_drop() + side.inlet.total() + side.outlet.total() - marched) <= allowed;
}

bool is_finite(const ExternalData& result) {
  // One infinite or undefined term spoils the sum, so a single test covers them all.
  return std::isfinite(result.heat_load + result.overall_coefficient + result.mean_temperature_difference +
                       result.total_drop[side1] + result.total_drop[side2]);
}

}  // namespace

void FillResultSummary(const PassInput& input, const Pass& pass, Workspace& work) {
  ExternalData& result = work.result;
  // The channel data of the last zone stand for the whole side.
  const ZoneData& zone = pass.zones.list.back();
  const int elements = pass.zones.elements;
  BySide<Maldistribution> spread;
  for (const int s : both_sides) {
    const SideDuty& duty = input.duties[s];
    fill_ends(input.cards.global, s, duty, pass.side[s], result);
    spread[s] = fill_drops(s, zone.side[s], pass.side[s], result);
    result.figure[s] = figure_of(duty, pass.side[s], work.profile.side[s], elements + 1);
    result.mass_flow[s] = float(duty.flow);
    result.mass_flux[s] = float(zone.side[s].flow / zone.side[s].Afi);
    result.channels[s] = float(duty.channels);
    // A pass that broke off has not reached the other end, so its pressures cannot be compared.
    if (pass.ending == Pass::Ending::complete && !drops_add_up(duty, pass.side[s], elements))
      work.fail(failure::pressure_mismatch);
  }
  std::strcpy(result.calculation_direction, input.duties[side1].along > 0 ? "   =>" : "   <=");
  fill_heat(input, pass, work.profile, result);
  // The margin is the smaller of the two differences, in % of the channel drop.
  result.maldistribution_margin = float(100 * std::min(std::abs(spread[side1].first - spread[side2].first),
                                                       std::abs(spread[side1].last - spread[side2].last)));
  const Profile::Block& rows = work.profile.side[side2];
  result.characteristic_node = characteristic_node(
      zone.side[side2], rows, characteristic_number(input.duties[side2], rows[row::quality], elements));
  if (!is_finite(result)) work.fail(failure::off_limits);
}

}  // namespace hxcore
