/*
 * Finds film coefficients and heads for the fluid around the tubes, once for baffled bundles and
 * once for bundles with plate fins. Coefficient and head are independent calls that share no
 * state, but both plate-fin calls take their channel from `find_fin_channel`. The baffled head
 * goes the longest way: sections of the streams become flow resistances, `divide_flow` iterates
 * until the streams fit them, and the stream flows give the pressure drop. The public functions
 * set a failing status first and clear it once the input has passed. Tests written as `!(x > 0)`
 * also turn away NaN.
 */
#include "exchanger/convection/shell_flow.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"

namespace exchanger {
namespace {

constexpr double pi = std::numbers::pi;

/// Flow along the tubes of a shell without baffles.
double longitudinal_coefficient(const Apparatus& apparatus, double volume_flow, const FluidProperties& fluid,
                                double prandtl, double viscosity_effect, ShellFilm& film) {
  const double shell = apparatus.definition.shell_diameter, tube = apparatus.tube.outer_diameter;
  const double tubes = apparatus.geometry.tube_count;
  // Four times the free section over the wetted perimeter, with pi and 4 cancelled. A 0.5 m shell
  // with 300 tubes of 0.02 m gives (0.25 - 0.12) / (0.5 + 6) = 0.02 m.
  const double hydraulic_diameter = (square(shell) - tubes * square(tube)) / (shell + tubes * tube);
  const double velocity = volume_flow / (pi / 4 * (square(shell) - tubes * square(tube)));
  const double reynolds = hydraulic_diameter * velocity * fluid.density / fluid.viscosity;
  film = {Real(reynolds), Real(velocity)};
  return 0.021 * std::pow(reynolds, 0.8) * std::pow(prandtl, 0.43) * viscosity_effect * fluid.conductivity /
         hydraulic_diameter;
}

/// What low fins make of a plain tube's coefficient; 0 when the fin data don't allow it.
double low_finned_coefficient(const records::TubeRecord& tube, double plain) {
  if (!(tube.root_diameter > 0)) return 0;
  const double ratio = double(tube.outer_diameter) / tube.root_diameter;
  // For an outer diameter of 19 mm on a root of 16 mm, the ratio 1.1875 gives a depth of 0.345,
  // and the fins get 1.38 / 0.345^0.25 = 1.8 times the plain coefficient.
  const double depth = ratio - 1 / ratio;
  // Equal diameters would divide by zero below, and a root wider than the fins would take a root
  // of a negative number.
  if (!(depth > 0)) return 0;
  const double on_fins = 1.38 * plain / std::pow(depth, 0.25);
  Status status;
  const double efficiency = fin_efficiency(Real(on_fins), outer_fin(tube), status);
  // Mean weighted by surface: the fins count with their own coefficient and efficiency, the bare
  // tube between them with the plain one.
  return status == 0 ? on_fins * efficiency * tube.fin_share + (1 - tube.fin_share) * plain : 0;
}

/// Laws of the flow across tube rows and past the bundle.
struct PitchLayout {
  // `bypass` and `crossflow` scale losses, `spacing` weights the squared pitch in the gap between
  // rows, and `exponent` is the power of the Reynolds number in the crossflow loss. `divide_flow`
  // needs the same exponent as the resistance it is given.
  double bypass, spacing, crossflow, exponent;
};
constexpr PitchLayout diagonal_layout = {0.266, 1.273, 0.061, -0.088};
constexpr PitchLayout usual_layout = {0.133, 1.103, 0.45, -0.267};

/// The sections that the streams of a baffle space find, m².
struct StreamAreas {
  double crossflow, centre_row, bypass, shell_leakage, tube_leakage, window;
};

/// Flow resistances of the streams: pressure drop = resistance × mass flow².
struct StreamResistances {
  // In this form, resistances in series add up, while for parallel paths the values 1 /
  // sqrt(resistance) add up.
  double crossflow, bypass, leakage, window;
};

double gap_resistance(double baffle_thickness, double gap, double area, double density) {
  const double depth = baffle_thickness / gap;
  // A loss of z velocity heads is z · flow² / (2 · density · area²) when written with the mass
  // flow, hence the divisor. The second term grows with the depth of the gap relative to its
  // width.
  return (2.3 * std::pow(depth, -0.177) + 0.036 * depth) / (2 * density * square(area));
}

double window_resistance(double window, double centre_row, double density) {
  return 1.9 * std::exp(0.6856 * window / centre_row) / (2 * density * square(window));
}

/// How the flow of a baffle space divides, kg/s.
struct Streams {
  double leaking, crossing;
};

/// The crossing stream's resistance depends on its own share of the flow. Nothing crossing: no share was found.
Streams divide_flow(double mass_flow, const StreamResistances& r, double exponent) {
  // Any start between 0 and 1 would do; the loop replaces it with the share that the resistances
  // yield.
  double share = 0.5;
  for (int pass = 0; pass < 50; ++pass) {
    // `r.crossflow` holds for the whole flow, so it is rescaled to the share that really crosses.
    // At a share of 0.5 and an exponent of -0.267 it rises by a factor of 1.2.
    const double crossflow = r.crossflow * std::pow(share, exponent);
    const double leaking =
        mass_flow / (1 + std::sqrt(r.leakage + r.window) * (1 / std::sqrt(r.bypass) + 1 / std::sqrt(crossflow)));
    const double crossing = leaking * std::sqrt(r.leakage / crossflow);
    const double last = share;
    share = crossing / mass_flow;
    // A change of 5 % is close enough: going from 0.5 to 0.48 ends the loop. A NaN share, as from
    // a mass flow of 0, never passes this test and ends in the empty result below.
    if (std::abs(share - last) <= 0.05 * last) return {leaking, crossing};
  }
  return {};
}

/// Pressure drop in Pa of all baffle spaces; not above 0 when the streams don't settle or a section is missing.
double baffled_pressure_drop(const Apparatus& apparatus, double mass_flow, double density, double viscosity,
                             Status& status) {
  const auto& d = apparatus.definition;
  const auto& g = apparatus.geometry;
  const double shell = d.shell_diameter, tube = apparatus.tube.outer_diameter, spacing = d.central_spacing;
  // Clearances below these can't be built.
  const double shell_gap = std::max<double>(d.baffle_clearance, 0.001);
  // The lower bounds also keep `gap_resistance` from dividing by a gap of 0.
  const double hole_gap = std::max<double>(apparatus.tube.hole_clearance, 0.0001);
  const double bundle_gap = std::max<double>(d.bundle_clearance, 0.001);

  // Holds for the early returns on missing measures; the outcome of `divide_flow` replaces it.
  status = 1;
  const double bundle = shell - 2 * bundle_gap;
  if (!(bundle > 0) || !(spacing > 0) || !(d.end_spacing > 0) || !(g.pitch[pitch::along] > 0)) return 0;
  // The small substitute keeps the later divisions by `crossed` possible when no edge distance is
  // given.
  const double crossed = d.baffle_edge_distance > 0 ? 2.0 * d.baffle_edge_distance : 0.001;  // from edge to edge
  // Part of the shell diameter that the baffle leaves open: a shell of 0.6 m with 0.3 m between
  // the edges has a cut of 0.25.
  const double cut = (shell - crossed) / (2 * shell);
  // Half the angle that a baffle edge spans on the bundle circle. Edges outside the bundle would
  // give a cosine above 1; the limit makes the angle 0, so no segment is cut off.
  const double angle = std::acos(std::min(1.0, crossed / bundle));
  const bool diagonal = g.layout == tube_pattern::in_line;
  const PitchLayout& layout = diagonal ? diagonal_layout : usual_layout;
  // The in-line pattern works with the hypotenuse of both pitches, 0.025 m for 0.02 and 0.015 m;
  // other patterns use the pitch across the flow.
  const double pitch =
      diagonal ? std::hypot(double(g.pitch[pitch::across]), double(g.pitch[pitch::along])) : g.pitch[pitch::across];
  const double centre_width = diagonal ? shell - g.centre_row_tubes * tube
                                       : 2 * bundle_gap + 2 * (g.centre_row_tubes - 1) * (pitch - tube) + g.width_term;
  StreamAreas area;
  // The bracket times the squared diameter is the bundle circle less the two segments beyond the
  // baffle edges; divided by `crossed` it is a mean width. With a bundle of 0.6 m and edges 0.3 m
  // apart that is 0.172 / 0.3 = 0.574 m.
  area.crossflow = (pi / 4 - (angle - std::sin(angle) * std::cos(angle)) / 2) * square(bundle) * spacing / crossed -
                   g.width_term * spacing;
  area.centre_row = centre_width * spacing;
  area.bypass = (2 * bundle_gap + g.width_term) * spacing;
  // Both leakage sections are rings, and the clearances count as radial gaps. A gap of 0.003 m in
  // a shell of 0.6 m leaves pi · 0.003 · 0.597 = 0.0056 m².
  area.shell_leakage = pi * shell_gap * (shell - shell_gap);
  area.tube_leakage = pi * g.tube_count * hole_gap * (tube + hole_gap);
  area.window = g.window_area;
  if (!(area.crossflow > 0 && area.centre_row > 0 && area.shell_leakage > 0 && area.tube_leakage > 0)) return 0;
  // `row_loss` divides by the third power of this difference, so touching tubes must end here.
  if (!(pitch > tube)) return 0;

  const double row_gap = (layout.spacing * square(pitch) - square(tube)) / tube;
  const double row_loss = square(tube) * row_gap * layout.crossflow / std::pow(pitch - tube, 3);
  const double bundle_loss = 4 * row_loss * crossed / tube;
  // Taken with the whole mass flow, because `divide_flow` applies the share of the crossing stream
  // itself. Putting a partial flow here would count the share twice.
  const double reynolds = mass_flow * tube / (area.crossflow * viscosity);
  const double through_holes = gap_resistance(d.baffle_thickness, hole_gap, area.tube_leakage, density);
  const double past_baffle = gap_resistance(d.baffle_thickness, shell_gap, area.shell_leakage, density);
  StreamResistances r;
  r.crossflow = std::pow(reynolds, layout.exponent) * bundle_loss / (2 * density * square(area.crossflow));
  // Each sealing strip adds two velocity heads to the loss of the bypass.
  r.bypass =
      (2 * d.sealing_strips + layout.bypass * crossed / g.pitch[pitch::along]) / (2 * density * square(area.bypass));
  // Tube holes and baffle rim are parallel paths between the same two spaces, so two equal
  // resistances combine to a quarter of one.
  r.leakage = 1 / square(1 / std::sqrt(through_holes) + 1 / std::sqrt(past_baffle));
  r.window = window_resistance(area.window, area.centre_row, density);

  const Streams stream = divide_flow(mass_flow, r, layout.exponent);
  status = stream.crossing > 0 ? 0 : 2;
  if (status != 0) return 0;
  const double space = square(stream.leaking) * (r.leakage + r.window);
  const double wider = d.end_spacing / spacing;  // the end spaces hold the nozzles
  // The section grows with the spacing and the resistance falls with its square. A cut of 0.25 and
  // end spaces 1.5 times as wide give 0.75 / 0.5 / 2.25 = 0.67 of the inner value.
  const double end_leakage = (1 - cut) / (1 - 2 * cut) / square(wider) * r.leakage;
  const double end_window = window_resistance(area.window, area.centre_row * wider, density);
  const double end_space =
      0.5 * square(stream.leaking) * end_window + square((mass_flow + stream.leaking) / 2) * end_leakage;
  const double stream_reynolds = stream.crossing * tube / (area.crossflow * viscosity);
  // Slow streams lose more than the laws above say: the factor is 1.55 at a Reynolds number of 100
  // and reaches 1 at 1000, so there is no jump.
  const double laminar = stream_reynolds >= 1000 ? 1 : 3.715 * std::pow(stream_reynolds, -0.19);
  // The first and last space count as end spaces. The caller comes here only with two or more, so
  // the number of inner spaces cannot be negative.
  return laminar * ((d.baffle_spaces - 2) * space + 2 * end_space);
}

/// The channels between plate fins.
struct FinChannel {
  double diameter;  // hydraulic, m
  double velocity;  // m/s
};
/// False without a free channel.
bool find_fin_channel(const Apparatus& apparatus, double volume_flow, FinChannel& channel) {
  constexpr double fin_distance = 0.0008;  // m
  const auto& tube = apparatus.tube;
  // Mean share of the width that the tubes leave open: tubes of 0.016 m at a pitch of 0.04 m leave
  // 0.686. The caller must have checked that the pitch is not 0.
  const double beside_tubes = 1 - pi * tube.outer_diameter / (4 * apparatus.geometry.pitch[pitch::across]);
  const double between_fins = 1 - tube.fin_thickness / fin_distance;
  const double length = double(apparatus.geometry.pass_length) / std::max(1, apparatus.definition.baffle_spaces);
  const double section = 0.87 * apparatus.definition.shell_diameter * length * beside_tubes * between_fins;
  // Between parallel plates the hydraulic diameter is twice the gap.
  channel = {2 * (fin_distance - tube.fin_thickness), volume_flow / section};
  // The factors are tested one by one because two negative ones would make a positive section. A
  // section of 0 has already been divided by, but the infinite velocity is never used.
  return section > 0 && beside_tubes > 0 && channel.diameter > 0 && channel.velocity > 0;
}

}  // namespace

double free_cross_section(const Apparatus& apparatus) {
  const auto& d = apparatus.definition;
  const int spaces = std::max(1, d.baffle_spaces);
  // Tube length without tube sheets and baffles, shared evenly: 3 m with sheets of 0.05 m, five
  // spaces and baffles of 0.005 m gives (3 - 0.1 - 0.02) / 5 = 0.576 m.
  const double spacing = (d.tube_length - 2.0 * d.tube_sheet_thickness - (spaces - 1.0) * d.baffle_thickness) / spaces;
  const double shell = d.shell_diameter;
  // The row across the middle is taken to hold shell / pitch - 1 tubes, not rounded to a whole
  // number.
  return spacing * (shell - (shell / apparatus.geometry.pitch[pitch::across] - 1) * apparatus.tube.outer_diameter);
}

Real baffled_shell_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                               Real wall_viscosity, ShellFilm& film, Status& status) {
  film = {};
  status = 1;
  const auto& tube = apparatus.tube;
  const double window = apparatus.geometry.window_area, free_section = free_cross_section(apparatus);
  if (!(tube.outer_diameter > 0 && window > 0 && free_section > 0 && apparatus.geometry.tube_count > 0)) return 0;
  if (!(fluid.viscosity > 0 && wall_viscosity > 0 && fluid.conductivity > 0)) return 0;
  const double prandtl = prandtl_of(fluid);
  const double viscosity_effect = std::pow(double(fluid.viscosity) / wall_viscosity, 0.14);
  status = 0;
  // Without baffles nothing forces the fluid across plain tubes. Low-finned tubes stay with the
  // crossflow law even then.
  if (tube.layout_code == outer_kind::plain && apparatus.definition.baffle_spaces <= 1)
    return Real(longitudinal_coefficient(apparatus, volume_flow, fluid, prandtl, viscosity_effect, film));

  // The fluid passes the window and the bundle in turn, so the velocity refers to the geometric
  // mean of both sections: 0.04 and 0.09 m² count as 0.06 m².
  const double velocity = volume_flow / std::sqrt(free_section * window);
  const double reynolds = velocity * tube.outer_diameter * fluid.density / fluid.viscosity;
  film = {Real(reynolds), Real(velocity)};
  double coefficient =
      0.23 * std::pow(reynolds, 0.6) * std::cbrt(prandtl) * viscosity_effect * fluid.conductivity / tube.outer_diameter;
  if (tube.layout_code == outer_kind::low_fins) {
    coefficient = low_finned_coefficient(tube, coefficient);
    // Here 0 means that the fin data are unusable; `film` keeps its values all the same.
    if (coefficient == 0) status = 1;
  }
  return Real(coefficient);
}

Real baffled_shell_head(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status) {
  const auto& nozzle = apparatus.geometry.nozzle_area;  // the shell has the last two
  const double window = apparatus.geometry.window_area;
  status = 1;
  if (!(nozzle[nozzle_area_of::shell_inlet] > 0 && nozzle[nozzle_area_of::shell_outlet] > 0 &&
        apparatus.tube.outer_diameter > 0 && density > 0 && window > 0))
    return 0;
  status = 0;
  const double flow = volume_flow;
  // Without baffles the bundle costs one velocity head in the window section.
  double pressure_drop = 0.5 * density * square(flow / window);
  if (apparatus.definition.baffle_spaces > 1) {
    pressure_drop = baffled_pressure_drop(apparatus, flow * density, density, viscosity, status);
    if (status != 0) return 0;
  }
  const double nozzles =
      0.5 * density *
      (square(flow / nozzle[nozzle_area_of::shell_inlet]) + square(flow / nozzle[nozzle_area_of::shell_outlet]));
  // The factor 1.2 raises the bundle loss only, not that of the nozzles. Dividing by gravity and
  // density turns Pa into m of the fluid.
  return Real((1.2 * pressure_drop + nozzles) / (gravity * density));
}

Real plate_fin_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, ShellFilm& film,
                           Status& status) {
  film = {};
  status = 1;
  const auto& tube = apparatus.tube;
  const double pitch = apparatus.geometry.pitch[pitch::across];
  FinChannel channel;
  // The order matters: the pitch is tested before `find_fin_channel` divides by it, and `channel`
  // has no values until that call.
  if (!(pitch > 0 && tube.root_diameter > 0) || !find_fin_channel(apparatus, volume_flow, channel)) return 0;
  if (!(fluid.viscosity > 0 && fluid.conductivity > 0 && tube.fin_conductivity > 0 && tube.fin_thickness > 0)) return 0;

  // Each tube has its share of the plate, a hexagon that counts as a round fin of the same effect.
  const double neighbour = std::hypot(pitch / 2, double(apparatus.geometry.pitch[pitch::along]));
  // With a pitch of 0.04 m, neighbours at the same distance and a root of 0.016 m the ratio is
  // 3.175 · sqrt(0.7) = 2.66. The lower bound of 0 avoids the root of a negative number, and the
  // next test then rejects the ratio.
  const double radius_ratio = 1.27 * pitch / tube.root_diameter * std::sqrt(std::max(0.0, neighbour / pitch - 0.3));
  if (!(radius_ratio > 1)) return 0;
  // The logarithm lengthens the fin so that the law for straight fins, chosen below, also fits a
  // round one. A ratio of 2.66 on a tube of 0.016 m gives a height of about 0.018 m.
  const double fin_height = (radius_ratio - 1) * (1 + 0.35 * std::log(radius_ratio)) * tube.outer_diameter / 2;

  const double reynolds = channel.diameter * channel.velocity * fluid.density / fluid.viscosity;
  const double prandtl = prandtl_of(fluid);
  const double laminar = 0.664 * std::sqrt(reynolds) * std::cbrt(prandtl);
  const double turbulent = 0.037 * std::pow(reynolds, 0.8) * prandtl /
                           (1 + 2.443 * std::pow(reynolds, -0.1) * (std::pow(prandtl, 2.0 / 3) - 1));
  // The root of the summed squares lets the larger of the two laws prevail without a switch
  // between regimes.
  const double coefficient = 1.33 * (0.3 + std::hypot(laminar, turbulent)) * fluid.conductivity / channel.diameter;
  film = {Real(reynolds), Real(channel.velocity)};
  const Fin fin = {Fin::Shape::straight, tube.fin_conductivity, tube.fin_thickness, Real(fin_height), 0, 0};
  const double efficiency = fin_efficiency(Real(coefficient), fin, status);
  if (status != 0) return 0;
  const double effective = (1 - tube.fin_share + efficiency * tube.fin_share) * coefficient;
  // The resistance is scaled by the area ratio. An effective value of 50 and a ratio of 20 give 1
  // / (0.02 + 0.002) = 45.
  return Real(1 / (1 / effective + tube.area_ratio / 10000));  // the fins are pressed on: a contact resistance
}

Real plate_fin_head(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status) {
  status = 1;
  const auto& d = apparatus.definition;
  FinChannel channel;
  if (!(density > 0 && viscosity > 0 && apparatus.geometry.pitch[pitch::across] > 0)) return 0;
  if (!(d.inlet_nozzle_diameter > 0 && d.outlet_nozzle_diameter > 0)) return 0;
  if (!find_fin_channel(apparatus, volume_flow, channel)) return 0;
  status = 0;
  const double reynolds = channel.velocity * channel.diameter * density / viscosity;
  // Loss of one baffle space in units of density · velocity²; at a Reynolds number of 1000 each
  // row adds about 3.6.
  const double rows_loss = 2 * 225 * std::pow(reynolds, -0.7) * apparatus.geometry.row_count;
  // The fluid crosses the rows once in every baffle space, and at least once when no baffles are
  // given.
  double pressure_drop = std::max(1, d.baffle_spaces) * rows_loss * density * square(channel.velocity);
  for (const double nozzle : {d.inlet_nozzle_diameter, d.outlet_nozzle_diameter})
    pressure_drop += 0.5 * density * square(volume_flow / (pi / 4 * nozzle * nozzle));
  return Real(pressure_drop / (density * gravity));
}

}  // namespace exchanger
