/*
 * Computes the film coefficient and the pressure drop on the shell side of a baffled tube bundle
 * by the Bell-Delaware method. Both entry points first turn the apparatus into a `Bundle` of
 * lengths and leakage areas, then let `cross_flow` find the share of the flow that really crosses
 * the tubes. The coefficient follows from that stream's mass velocity, raised by a heat factor;
 * the pressure drop uses the plain one and adds windows and nozzles. Nothing is kept between
 * calls, so the two can be called in either order.
 */
#include "exchanger/convection/bell_delaware.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/bell_delaware_heat.h"
#include "exchanger/convection/bell_delaware_pressure.h"

namespace exchanger {
namespace {

constexpr Status too_few_spaces = 10;
constexpr double pass_lane = 0.024;  // m of the bundle's width between two passes

/// The bundle as the method sees it: lengths in m, areas in m².
struct Bundle {
  double tube, tip, pitch, shell;  // diameters under and over the fins, of the shell
  // Height of the window, from the baffle's edge to the shell.
  double cut_height;
  double central_spacing, end_spacing;
  double tube_leakage, shell_leakage, bypass, cross;  // areas
  double width;                                       // of the tubes, between the outermost ones
  // One fewer than the baffle spaces, and one fewer than the passes.
  Int baffles, lanes;
};

Bundle bundle_of(const Apparatus& apparatus) {
  constexpr double millimetre = 0.001, nozzle_margin = 0.07;  // m
  const auto& [definition, tube, geometry] = apparatus;
  Bundle b;
  b.tube = tube.root_diameter;
  b.tip = tube.outer_diameter;
  b.pitch = geometry.pitch[pitch::across];
  b.shell = definition.shell_diameter;
  // A shell of 0.5 m with the edge 0.125 m from the centre leaves a window 0.125 m high, a cut of
  // 25 %.
  b.cut_height = b.shell / 2 - definition.baffle_edge_distance;
  b.baffles = definition.baffle_spaces - 1;
  b.lanes = std::max(1, definition.passes) - 1;

  const double ends = definition.end_zone_allowance;
  // What the baffles' own thickness and the end zones leave of the tube for the flow.
  const double free_length = definition.tube_length - 2 * ends - b.baffles * double(definition.baffle_thickness);
  const double nozzles = 2 * (definition.inlet_nozzle_diameter + nozzle_margin);
  // Baffles are drilled and set to whole millimetres.
  b.central_spacing = std::trunc((free_length - nozzles) / (b.baffles - 1) / millimetre) * millimetre;
  // The end spaces take up what the truncation leaves over: with 3 m free, 0.4 m for nozzles and 8
  // baffles, 2.6 / 7 becomes 0.371 m, and each end gets (3 - 2.597) / 2 = 0.2015 m.
  b.end_spacing = (free_length - (b.baffles - 1) * b.central_spacing) / 2;

  const double hole = b.tube + 2 * tube.hole_clearance;
  // Rings between hole and tube, counted only for tubes that pass through a baffle; those in the
  // window have no hole there.
  b.tube_leakage = std::numbers::pi / 4 * (hole * hole - b.tube * b.tube) *
                   (geometry.tube_count - std::trunc(geometry.window_tubes));
  const double baffle = b.shell - 2 * definition.baffle_clearance;
  // The angle that the window takes of the shell's circumference: a cut of 25 % gives 2 acos(0.5)
  // = 120°, so two thirds of the ring leak. The clamp keeps the argument valid for a cut beyond
  // the shell.
  const double window_angle = 2 * std::acos(std::clamp(1 - 2 * b.cut_height / b.shell, -1.0, 1.0));
  b.shell_leakage =
      std::numbers::pi / 4 * (b.shell * b.shell - baffle * baffle) * (1 - window_angle / (2 * std::numbers::pi));
  // The gap beside the bundle counts on both sides.
  b.bypass = 2 * definition.bundle_clearance * b.central_spacing;
  b.width = b.shell - 2 * definition.bundle_clearance;
  // Not rounded to whole tubes: 0.5 m of width with 0.02 m tubes at a pitch of 0.025 m and no
  // lanes gives 19.2 gaps.
  const double gaps = (b.width - b.tube - pass_lane * b.lanes) / b.pitch;
  // Each gap is open between the fin tips, each lane by its width less one tube.
  b.cross = b.bypass + b.central_spacing * (b.lanes * (pass_lane - b.tube) + (b.pitch - b.tip) * gaps);
  return b;
}

/// The stream that crosses the bundle.
struct CrossFlow {
  double fraction;       // of the whole flow
  double mass_velocity;  // kg/(m² s)
  double heat_factor;    // by which more of it counts for the heat transfer
};

CrossFlow cross_flow(const Bundle& b, double mass_flow, double viscosity) {
  const double reynolds = b.cross > 0 ? reynolds_number(mass_flow / b.cross, b.tube, viscosity) : 0;
  const double streams = stream_group(bypass_group(b.bypass, b.cross), shell_leakage_ratio(b.shell_leakage, b.cross),
                                      tube_leakage_ratio(b.tube_leakage, b.cross), reynolds);
  CrossFlow flow;
  // Without a valid stream group no flow counts as crossing.
  flow.fraction = streams > 0 ? crossflow_fraction(streams, reynolds) : 0;
  flow.mass_velocity = crossflow_mass_velocity(flow.fraction, mass_flow, bundle_crossflow_area(b.bypass, b.cross));
  flow.heat_factor = effective_flow_factor(flow.fraction);
  return flow;
}

double window_drop(const Apparatus& apparatus, const Bundle& b, const CrossFlow& flow, double mass_flow, double cut,
                   double density) {
  constexpr double edge = 0.00254, old_tube = 0.01905;  // m
  // Mean width of the bundle between the baffle edges
  const double radius = b.width / 2;
  // Distance of the baffle edge from the centre, held just inside the bundle's radius so that the
  // root and the arcsine below stay defined.
  const double y = std::min(b.shell / 2 - b.cut_height, radius - edge);
  // Mean chord of the circle from its centre out to `y`, less one tube: radius 0.25 m and `y`
  // 0.125 m give 0.478 m before the tube is taken off.
  const double mean_width =
      (y * std::sqrt(radius * radius - y * y) + radius * radius * std::asin(y / radius)) / y - b.tube;
  // Lanes are taken off first; of the rest only the share between the fin tips is free.
  const double free_width = (b.pitch - b.tip) * (mean_width - (pass_lane - b.tube + old_tube) * b.lanes) / b.pitch;
  const double window_area = apparatus.geometry.window_area;
  const double mean_area = window_mean_area(window_area, free_width, b.central_spacing);
  // Written as a negation so that a NaN also ends here.
  if (!(mean_area > 0)) return 0;

  // The window carries the crossing stream and 5 % of the whole flow besides: a fraction of 0.6
  // counts as 0.65.
  const double through_window = (flow.fraction + 0.05) * mass_flow;
  Window window;
  window.density = density;
  // Turning is charged at the velocity in the mean area, friction at that in the window itself.
  window.turn_velocity = through_window / mean_area;
  window.turn_factor = window_spacing_factor(b.central_spacing, b.shell, cut);
  window.friction_velocity = through_window / window_area;
  window.friction_factor = squared_ratio(b.central_spacing, b.cut_height);
  return window_pressure_drop(window);
}

/// One nozzle with the tubes behind it.
double nozzle_drop(NozzleFlow way, const Apparatus& apparatus, const Bundle& b, double mass_flow,
                   const FluidProperties& fluid) {
  constexpr double edge = 0.00254;  // m
  // Room behind the nozzle: the window's height less a tube, but no more than nearly the bundle's
  // radius.
  const double distance = std::min(b.width / 2 - edge, b.cut_height - b.tube);
  NozzleZone zone;
  zone.nozzle_area = apparatus.geometry.nozzle_area[nozzle_area_of::shell_inlet];
  if (!(zone.nozzle_area > 0)) return 0;
  // Diameter of a round nozzle with this area: 0.00785 m² gives 0.1 m.
  const double diameter = std::sqrt(4 * zone.nozzle_area / std::numbers::pi);
  zone.escape_area = nozzle_escape_area(diameter, distance);
  zone.entrance_area = bundle_entrance_area(diameter, b.pitch, b.tube);
  const double tubes = entrance_loss_number(b.pitch, distance, mass_flow, zone, fluid.viscosity);
  return nozzle_zone_pressure_drop(zone, tubes + enlargement_loss(zone, way) + contraction_loss(zone, way),
                                   fluid.density, mass_flow / fluid.density / zone.nozzle_area);
}

}  // namespace

Real bell_delaware_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                               Real wall_viscosity, Status& status) {
  // Set ahead of each check, so that an early return carries its reason: 10 for too few baffle
  // spaces, 1 for no crossing flow, 2 for no Colburn factor, 3 for a coefficient that is not
  // positive.
  status = too_few_spaces;
  // Two spaces mean a single baffle, and `bundle_of` would divide by `baffles - 1` = 0.
  if (apparatus.definition.baffle_spaces < 3) return 0;
  const Bundle b = bundle_of(apparatus);
  const CrossFlow flow = cross_flow(b, double(volume_flow) * fluid.density, fluid.viscosity);
  const double mass_velocity = flow.mass_velocity * flow.heat_factor;
  status = 1;
  if (!(mass_velocity > 0)) return 0;

  const double reynolds = reynolds_number(mass_velocity, b.tube, fluid.viscosity);
  // The correction for the number of rows applies only above a Reynolds number of 1000.
  const double rows = reynolds <= 1000 ? 1 : row_factor(Int(apparatus.geometry.compartment_rows), b.baffles);
  CorrectedCoefficient film;
  film.heat_capacity = fluid.heat_capacity;
  film.viscosity = fluid.viscosity;
  film.wall_viscosity = wall_viscosity;
  film.mass_velocity = mass_velocity;
  film.colburn_factor = ideal_colburn_factor(b.pitch, b.tube, reynolds) * rows;
  film.prandtl = prandtl_number(fluid.viscosity, fluid.heat_capacity, fluid.conductivity);
  film.cut_factor = baffle_cut_factor(b.cut_height, b.shell);
  film.reynolds_factor = heat_reynolds_factor(reynolds);
  status = 2;
  if (!(film.colburn_factor > 0)) return 0;
  const double coefficient = corrected_coefficient(film);
  status = coefficient > 0 ? 0 : 3;
  return status == 0 ? Real(coefficient) : 0;
}

Real bell_delaware_pressure_drop(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                                 Real wall_viscosity, ShellFilm& film, Status& status) {
  // Cleared first, so that the caller finds zeros when the bundle is refused.
  film = {};
  status = too_few_spaces;
  if (apparatus.definition.baffle_spaces < 3) return 0;
  status = 0;
  const Bundle b = bundle_of(apparatus);
  const double mass_flow = double(volume_flow) * fluid.density;
  const CrossFlow flow = cross_flow(b, mass_flow, fluid.viscosity);
  const double reynolds = reynolds_number(flow.mass_velocity, b.tube, fluid.viscosity);
  // In percent here, whereas the heat transfer side hands over the two lengths.
  const double cut = 100 * b.cut_height / b.shell;

  Compartment compartment;
  compartment.density = fluid.density;
  compartment.mass_velocity = flow.mass_velocity;
  compartment.friction_factor = ideal_friction_factor(b.pitch, b.tube, reynolds);
  compartment.viscosity = fluid.viscosity;
  compartment.wall_viscosity = wall_viscosity;
  compartment.rows = effective_rows(Int(apparatus.geometry.compartment_rows), cut, b.central_spacing, b.shell);
  compartment.reynolds_factor = friction_reynolds_factor(reynolds);
  const double bundle = bundle_pressure_drop(compartment_pressure_drop(compartment), b.baffles,
                                             end_compartment_factor(reynolds, b.central_spacing, b.end_spacing),
                                             window_drop(apparatus, b, flow, mass_flow, cut, fluid.density));

  // Geometric mean of the cross-flow and window areas: 0.04 and 0.01 m² give 0.02 m². The floor
  // keeps the divisor above zero, at about 0.0003 m².
  const double mean_area = std::sqrt(std::max(1e-7, b.cross * apparatus.geometry.window_area));
  // Taken from the whole volume flow, not from the crossing share that the pressure drop uses.
  film.velocity = Real(volume_flow / mean_area);
  film.reynolds = Real(reynolds_number(film.velocity * fluid.density, b.tube, fluid.viscosity));
  return Real(shell_pressure_drop(bundle, nozzle_drop(NozzleFlow::into_shell, apparatus, b, mass_flow, fluid),
                                  nozzle_drop(NozzleFlow::out_of_shell, apparatus, b, mass_flow, fluid)));
}

}  // namespace exchanger
