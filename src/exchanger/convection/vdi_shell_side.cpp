/*
 * Computes the heat transfer coefficient and the pressure drop of a fluid around the tubes of a
 * baffled shell. Both entry points reset the finding, check the inputs once for the central and
 * once for the end spacing, and return 0 on an error, because the formulas divide by these inputs.
 * Only then is the apparatus turned into a Bundle, which the formulas share. The coefficient is a
 * mean over the compartments, the drop a sum of compartments, windows and nozzles. The warning is
 * a single number that later steps overwrite, so the order of the steps decides which one the
 * caller sees.
 */
#include "exchanger/convection/vdi_shell_side.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "records/messages.h"

namespace exchanger {
namespace {

namespace message = records::message;
using std::numbers::pi;

using namespace tube_pattern;

/// The bundle without its flow. Pitches count in tube diameters.
struct Bundle {
  // Not owned: it points to the argument of find_vdi_geometry, which must outlive the bundle.
  const Apparatus* apparatus;
  double tube, shell;    // m, diameters
  double across, along;  // pitch across and along the flow
  bool diagonal;         // the narrowest gap runs from row to row
  double gap;            // m between two tubes
  double width;          // m of all gaps in the centre row
  double window_angle, cut_height;
  double shell_leakage, leakage;  // m²
  double bypass_width;            // m

  double diagonal_pitch() const { return std::hypot(across / 2, along); }
  double bypass_share() const { return bypass_width / width; }

  /// What the way around the bundle takes; sealing strips close it.
  double bypass_factor(double strength) const {
    const double strips = apparatus->definition.sealing_strips, rows = apparatus->geometry.tip_rows;
    if (strips < 1 || strips >= rows / 2) return 1;
    // The exponent shrinks to zero as the strips approach half the rows, so the factor meets the 1
    // above without a jump. With 2 strips, 16 rows, a share of 0.2 and strength 1.35 it is
    // exp(-1.35 * 0.2 * 0.37) = 0.905.
    return std::exp(-strength * bypass_share() * (1 - std::cbrt(2 * strips / rows)));
  }
};

Bundle find_vdi_geometry(const Apparatus& apparatus) {
  const auto& [definition, pipe, geometry] = apparatus;
  Bundle b;
  b.apparatus = &apparatus;
  b.tube = pipe.outer_diameter;
  b.shell = definition.shell_diameter;
  b.across = geometry.pitch[pitch::across] / b.tube;
  b.along = geometry.pitch[pitch::along] / b.tube;
  // Two diagonal gaps are narrower than the one across when 2 * (diagonal - 1) < across - 1;
  // solved for the pitch along, this is the condition here. With across = 1.5 the limit is 1: at
  // 0.9 the diagonal is 1.17, and two gaps of 0.17 are less than 0.5.
  b.diagonal = geometry.layout == staggered && b.along < std::sqrt(2 * b.across + 1) / 2;
  b.gap = b.tube * (b.diagonal ? b.diagonal_pitch() : b.across) - b.tube;
  // In the diagonal case the fluid between two neighbours of the centre row splits around a tube
  // of the next row, so each space counts as two gaps.
  const Int gaps = (geometry.centre_row_tubes - 1) * (b.diagonal ? 2 : 1);
  b.width = 2 * definition.bundle_clearance + gaps * b.gap;
  // A clearance that totals no more than a normal gap is no bypass. A clearance of 0.01 m with a
  // gap of 0.006 m leaves 0.014 m.
  b.bypass_width = std::max(0.0, 2 * definition.bundle_clearance - b.gap);

  const double baffle = b.shell - 2 * definition.baffle_clearance;
  // Height of the segment cut from the baffle, which is the baffle radius less the distance of its
  // edge from the centre. Shell 0.5, clearance 0.002 and edge distance 0.12 give 0.128 m and a
  // window angle of 2.13 rad. The clamp keeps acos defined when the edge lies outside the baffle
  // circle.
  b.cut_height = b.shell / 2 - definition.baffle_edge_distance - definition.baffle_clearance;
  b.window_angle = 2 * std::acos(std::clamp(1 - 2 * b.cut_height / baffle, -1.0, 1.0));
  // The ring between shell and baffle leaks only where the baffle has its round edge, so the part
  // along the window is taken off.
  b.shell_leakage = pi / 4 * (square(b.shell) - square(baffle)) * (1 - b.window_angle / (2 * pi));
  const double hole = b.tube + 2 * pipe.hole_clearance;
  // Adds the ring around each tube in its baffle hole. Tubes in the window pass no hole of this
  // baffle.
  b.leakage =
      b.shell_leakage + pi / 4 * (square(hole) - square(b.tube)) * (geometry.tube_count - geometry.window_tubes);
  return b;
}
constexpr auto QH1634 = find_vdi_geometry;

/// The first input that can't be, 0 when all can.
Int find_error(const Apparatus& apparatus, Real spacing, Real volume_flow, const FluidProperties& fluid) {
  const auto& [definition, tube, geometry] = apparatus;
  // The rows stand in the order in which errors are reported. Each condition states what must
  // hold, so a NaN fails its comparison and counts as an error.
  const struct {
    Int error;
    bool good;
  } checks[] = {
      {1, geometry.pitch[pitch::across] > 0 && spacing > 0 && definition.baffle_edge_distance > 0 &&
              definition.shell_diameter > 0},
      {2, geometry.centre_row_tubes < geometry.tube_count && geometry.pitch[pitch::along] > 0 &&
              geometry.centre_row_tubes > 0},
      {3, definition.bundle_clearance >= 0 && (geometry.layout == staggered || geometry.layout == in_line)},
      {4, geometry.tube_count >= 1 && 2 * geometry.window_tubes < geometry.tube_count},
      {5, tube.hole_clearance >= 0 && tube.outer_diameter > 0 && definition.baffle_clearance >= 0},
      {6, fluid.viscosity > 0 && fluid.density > 0 && definition.sealing_strips >= 0 && volume_flow > 0},
      {7, fluid.conductivity > 0 && fluid.heat_capacity > 0},
      {9, definition.shell_diameter > geometry.centre_row_tubes * tube.outer_diameter},
  };
  const auto* found = std::ranges::find_if(checks, [](const auto& check) { return !check.good; });
  return found == std::end(checks) ? 0 : found->error;
}

bool is_usual_spacing(double spacing, double shell) {
  return spacing >= 0.2 * shell && spacing <= shell;
}

void warn_of_flow(const Bundle& bundle, double reynolds, VdiFinding& finding) {
  if (reynolds < 10 || reynolds > 1e7) finding.warning = 3;
  // Comes second on purpose of rank: a wide bypass replaces the Reynolds number warning.
  if (bundle.bypass_share() > 0.5) finding.warning = 5;
}

/// Coefficient between two baffles that stand `spacing` m apart.
double vdi_compartment_coefficient(const Bundle& bundle, double spacing, double volume_flow,
                                   const FluidProperties& fluid, double wall_prandtl, VdiFinding& finding) {
  const auto& geometry = bundle.apparatus->geometry;
  const double a = bundle.across, b = bundle.along;
  const double prandtl = prandtl_of(fluid);
  // Rows closer than one diameter overlap along the flow, and only then does the pitch along
  // count. Pitches 1.5 and 0.75 give 1 - pi / 4.5 = 0.30.
  const double voids = 1 - pi / (4 * a * std::min(b, 1.0));
  const double length = pi / 2 * bundle.tube;  // along which the fluid touches a tube
  // The velocity is that in the empty shell, raised by the void share. The length must be the one
  // that turns the Nusselt number into the coefficient below.
  const double reynolds = volume_flow / (spacing * bundle.shell) * length / voids * fluid.density / fluid.viscosity;
  warn_of_flow(bundle, reynolds, finding);
  const double laminar = 0.664 * std::sqrt(reynolds) * std::cbrt(prandtl);
  const double turbulent = 0.037 * std::pow(reynolds, 0.8) * prandtl /
                           (1 + 2.443 * std::pow(reynolds, -0.1) * (std::pow(prandtl, 2.0 / 3) - 1));
  const double arrangement = geometry.layout == staggered
                                 ? 1 + 2 / (3 * b)
                                 : 1 + 0.7 * (b / a - 0.3) / (std::pow(voids, 1.5) * square(b / a + 0.7));

  // Both windows together; the input check keeps this below 1. With 20 of 100 tubes in one window
  // it is 0.4, and the window factor becomes 0.6 + 0.39 = 0.99.
  const double in_windows = 2 * double(geometry.window_tubes) / geometry.tube_count;
  const double window = 1 - in_windows + 0.524 * std::pow(in_windows, 0.32);
  const double shell_share = bundle.leakage > 0 ? 0.4 * bundle.shell_leakage / bundle.leakage : 0;
  // Is 1 without leakage and falls towards the shell share as leakage grows. A share of 0.2 and a
  // leakage of a fifth of the flow area give 0.2 + 0.8 * exp(-0.3) = 0.79.
  const double leakage = shell_share + (1 - shell_share) * std::exp(-1.5 * bundle.leakage / (spacing * bundle.width));
  const double cross_flow = window * leakage * bundle.bypass_factor(reynolds < 100 ? 1.5 : 1.35);
  // These three run after warn_of_flow and in rising rank, so weak cross flow hides all the
  // others.
  if (in_windows > 0.8) finding.warning = 8;
  if (!is_usual_spacing(spacing, bundle.shell)) finding.warning = 7;
  if (cross_flow <= 0.3) finding.warning = 2;

  const double nusselt = (0.3 + std::hypot(laminar, turbulent)) * arrangement * cross_flow;
  // Without a Prandtl number at the wall there is no correction. For 7 in the fluid and 5 at the
  // wall the factor is 1.4^0.25 = 1.09.
  const double wall = wall_prandtl > 0 ? prandtl / wall_prandtl : 1;
  return nusselt * fluid.conductivity / length * std::pow(wall, wall > 1 ? 0.25 : 0.11);
}
constexpr auto QH1631 = vdi_compartment_coefficient;

/// Flow across the bundle and what it meets there.
struct CrossFlow {
  // The constructor computes each of these from the one before, and members are initialised in the
  // order of declaration, so this order must stay.
  double area, velocity, reynolds;
  // Each viscosity is divided by its density, which makes this a ratio of kinematic viscosities.
  double viscosity_ratio;  // at the wall to that in the liquid

  CrossFlow(const Bundle& bundle, double spacing, double volume_flow, const FluidProperties& fluid,
            const WallProperties& wall)
      : area(spacing * bundle.width),
        velocity(volume_flow / area),
        reynolds(velocity * bundle.tube * fluid.density / fluid.viscosity),
        viscosity_ratio(double(wall.viscosity) / wall.density * fluid.density / fluid.viscosity) {}

  double turbulent_wall() const { return std::pow(viscosity_ratio, 0.14); }
  double laminar_wall(const Bundle& bundle) const {
    // Free area per tube area, not the void share of the heat transfer formula. Pitches 1.25 and
    // 1.08 give 0.72, and at a Reynolds number of 100 the exponent is 0.57 / 71.9^0.25 = 0.20.
    const double voids = 4 * bundle.across * bundle.along / pi - 1;
    return std::pow(viscosity_ratio, 0.57 / std::pow(voids * reynolds, 0.25));
  }
};

/// Velocity heads that one row of tubes costs.
double drag(const Bundle& bundle, const CrossFlow& flow) {
  const double a = bundle.across, b = bundle.along, re = flow.reynolds;
  const double narrowest = bundle.diagonal ? bundle.diagonal_pitch() : a;
  const double laminar = 280 * pi * (square(std::sqrt(b) - 0.6) + 0.75) /
                         ((4 * a * b - pi) * std::pow(narrowest, 1.6)) / re * flow.laminar_wall(bundle);
  if (re <= 10) return laminar;
  double turbulent, fading_in = 1, fading_out = 1;
  if (bundle.apparatus->geometry.layout == staggered) {
    turbulent = (2.5 + 1.2 / std::pow(a - 0.85, 1.08) + 0.4 * std::pow(b / a - 1, 3) - 0.01 * std::pow(a / b - 1, 3)) /
                std::pow(re, 0.25);
    // Lets the turbulent part grow in on top of the laminar one; at a Reynolds number of 800 it
    // counts with 1 - exp(-1) = 0.63.
    fading_in = 1 - std::exp(-(re + 200) / 1000);
  } else {
    turbulent =
        ((0.22 + 1.2 * std::pow(1 - 0.94 / b, 0.6) / std::pow(a - 0.85, 1.3)) * std::pow(10, 0.47 * (b / a - 1.5)) +
         0.03 * (a - 1) * (b - 1)) /
        std::pow(re, 0.25);
    fading_out = std::exp(-(re + 1000) / 2000);
  }
  turbulent *= flow.turbulent_wall();
  return re >= 10000 ? turbulent : laminar * fading_out + turbulent * fading_in;
}

/// Pressure drop of one window in Pa, without leakage.
double window_drop(const Bundle& bundle, const CrossFlow& flow, double spacing, double volume_flow,
                   const FluidProperties& fluid) {
  const auto& geometry = bundle.apparatus->geometry;
  const double segment = square(bundle.shell) / 8 * (bundle.window_angle - std::sin(bundle.window_angle));
  const double area = segment - geometry.window_tubes * pi / 4 * square(bundle.tube);
  // Tubes that fill the whole segment leave no flow area; this return also guards the divisions
  // and the root below.
  if (!(area > 0)) return 0;
  const double wetted = bundle.shell * bundle.window_angle / 2 + pi * bundle.tube * geometry.window_tubes;
  const double hydraulic = 4 * area / wetted;  // m, diameter
  // The speed belongs to the geometric mean of the cross-flow area and the free window area.
  const double velocity = volume_flow / std::sqrt(flow.area * area);
  const double rows = std::min(0.8 * bundle.cut_height / (bundle.along * bundle.tube), 2.0 * geometry.window_count);
  const double to_reynolds = velocity * fluid.density / fluid.viscosity;  // 1/m
  const double head = fluid.density * square(velocity) / 2;
  const double turbulent = 2 + 0.6 * rows;
  // The 2 is what remains of the laminar sum below when its viscous terms vanish. Five rows give
  // hypot(5, 2) = 5.4 velocity heads.
  if (flow.reynolds >= 10000) return std::hypot(turbulent, 2) * head;
  const double laminar = 56 * rows / (to_reynolds * bundle.gap) + 52 * spacing / (to_reynolds * square(hydraulic)) + 2;
  return std::hypot(laminar, turbulent) * head *
         (flow.reynolds < 100 ? flow.laminar_wall(bundle) : flow.turbulent_wall());
}

}  // namespace

Real vdi_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, Real wall_prandtl,
                     VdiFinding& finding) {
  finding = {};
  const records::Messages messages{records::message_slot::evaporator};
  // Cleared before the checks, so that messages of an earlier call do not outlast an early return.
  messages.clear(message::evaporator::prandtl_outside_limits);
  messages.clear(message::evaporator::geometry_outside_limits);
  const auto& definition = apparatus.definition;
  const Int spaces = definition.baffle_spaces;
  // The mean below counts two end compartments, so fewer than two spaces would make the central
  // length negative.
  finding.error = spaces < 2 ? 10 : find_error(apparatus, definition.central_spacing, volume_flow, fluid);
  if (finding.error == 0) finding.error = find_error(apparatus, definition.end_spacing, volume_flow, fluid);
  if (finding.error != 0) return 0;

  const Bundle bundle = find_vdi_geometry(apparatus);
  const auto coefficient = [&](double spacing) {
    return vdi_compartment_coefficient(bundle, spacing, volume_flow, fluid, wall_prandtl, finding);
  };
  const double central = definition.central_spacing, end = definition.end_spacing;
  const double prandtl = prandtl_of(fluid);
  // Negated so that a NaN is reported too. The number 4 may be overwritten by the compartments,
  // but the raised message stays.
  if (!(prandtl >= 0.6 && prandtl <= 1000)) {
    finding.warning = 4;
    messages.raise(message::evaporator::prandtl_outside_limits, Real(prandtl));
  }
  if (!is_usual_spacing(central, bundle.shell) || !is_usual_spacing(end, bundle.shell))
    messages.raise(message::evaporator::geometry_outside_limits);
  // Weights by length: 6 spaces with 0.2 m in the centre and 0.3 m at the ends weigh 0.8 to 0.6.
  const double central_length = (spaces - 2) * central, end_length = 2 * end;
  return Real((central_length * coefficient(central) + end_length * coefficient(end)) / (central_length + end_length));
}

Real vdi_shell_head(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                    const WallProperties& wall, VdiFinding& finding) {
  finding = {};
  const auto& [definition, tube, geometry] = apparatus;
  finding.error = find_error(apparatus, definition.central_spacing, volume_flow, fluid);
  if (finding.error == 0) finding.error = find_error(apparatus, definition.end_spacing, volume_flow, fluid);
  if (finding.error != 0) return 0;

  const Bundle bundle = find_vdi_geometry(apparatus);
  const double density = fluid.density, rows = geometry.tip_rows;
  if (!is_usual_spacing(definition.central_spacing, bundle.shell)) finding.warning = 6;
  const CrossFlow central(bundle, definition.central_spacing, volume_flow, fluid, wall);
  const CrossFlow end(bundle, definition.end_spacing, volume_flow, fluid, wall);
  warn_of_flow(bundle, central.reynolds, finding);
  const double bypass = bundle.bypass_factor(central.reynolds < 100 ? 4.5 : 3.7);
  if (bypass < 0.4) finding.warning = 8;
  // Lies between 1 and 2, so the exponent below runs from 0.65 down to 0.5. Without leakage the
  // power is zero and the factor 1.
  const double shell_share = bundle.leakage > 0 ? 1 + bundle.shell_leakage / bundle.leakage : 1;
  const double leakage =
      std::exp(-1.33 * shell_share * std::pow(bundle.leakage / central.area, 0.8 - 0.15 * shell_share));

  const double cross = drag(bundle, central) * rows * density * square(central.velocity) / 2 * leakage * bypass;
  // In an end compartment the flow also crosses the rows of one window, and no leakage factor
  // applies.
  const double ends = drag(bundle, end) * (rows + geometry.window_count) * density * square(end.velocity) / 2 * bypass;
  const double window = window_drop(bundle, central, definition.central_spacing, volume_flow, fluid) * leakage;
  const double nozzle = definition.inlet_nozzle_diameter;
  // Two velocity heads at the speed in the inlet nozzle; a diameter of 0 leaves the nozzles out.
  const double nozzles = nozzle > 0 ? density * square(volume_flow / (pi / 4 * square(nozzle))) : 0;
  const Int spaces = definition.baffle_spaces;
  // With 6 spaces this sums 2 ends, 4 central compartments and 5 windows, one for each baffle.
  const double drop = 2 * ends + (spaces - 2) * cross + (spaces - 1) * window + nozzles;
  return Real(drop / (gravity * density));
}

}  // namespace exchanger
