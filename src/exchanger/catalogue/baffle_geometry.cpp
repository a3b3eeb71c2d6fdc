/*
 * Turns the dimensions of a baffled shell and its tube positions into flow sections, tube counts
 * and clearances. The baffle spacings are completed first, because the cross-flow areas are built
 * on them; the tubes are then grouped into rows by height, and the window and centre row are read
 * from those. The length class and the edge clearances depend on their arguments alone.
 */
#include "exchanger/catalogue/baffle_geometry.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "exchanger/common/apparatus.h"

namespace exchanger {
namespace {

/// Central and end spacing that fill the length; one of them may be given.
void derive_spacings(BaffleGeometry& g) {
  const double length = g.length, thickness = g.baffle_thickness;
  const int spaces = g.baffle_spaces;
  // Between n spaces stand n - 1 baffles, whose thickness comes off first: 5 m, 10 spaces and 0.01
  // m give (5 - 0.09) / 10 = 0.491 m. With one or two spaces there is no central one, so given
  // values are replaced too.
  if (spaces <= 2 || g.central_spacing + g.end_spacing == 0) {
    g.central_spacing = g.end_spacing = Real((length - (spaces - 1) * thickness) / spaces);
  } else if (g.end_spacing == 0) {
    g.end_spacing = Real((length - (spaces - 2) * (g.central_spacing + thickness) - thickness) / 2);
  } else {
    // A given end spacing wins over a given central one. The divisor is at least 1 here.
    g.central_spacing = Real((length - 2.0 * g.end_spacing - (spaces - 1) * thickness) / (spaces - 2));
  }
}

}  // namespace

void derive_baffle_geometry(BaffleGeometry& g, const records::TubeLayout& layout, Status& status) {
  status = 1;
  // The negated comparisons also turn away NaN, and the geometry is still untouched on this
  // return.
  if (!(g.shell_diameter > 0) || !(g.length > 0) || g.baffle_spaces < 1) return;
  const double diameter = g.shell_diameter, cut = g.baffle_edge_distance, x = 2 * cut / diameter;
  if (!(x >= 0 && x <= 1)) return;
  derive_spacings(g);

  std::map<Real, int> rows;  // tubes by the height of their row
  double bundle_radius = 0;
  for (int i = 0; i < layout.tube_count; ++i) {
    ++rows[layout.y[i]];
    bundle_radius = std::max(bundle_radius, std::hypot(double(layout.x[i]), double(layout.y[i])));
  }
  int window_tubes = 0, window_rows = 0, compartment_rows = 0, centre_tubes = 0;
  double nearest = diameter;
  for (const auto& [height, tubes] : rows) {
    const double distance = std::abs(double(height));
    // Only the window below the axis is counted; a row exactly on the baffle edge belongs to the
    // compartment.
    if (height < -cut) {
      window_tubes += tubes;
      ++window_rows;
    }
    if (distance <= cut) ++compartment_rows;
    // Rows come in ascending height, so of two equally near the axis the lower one counts.
    if (distance < nearest) {
      nearest = distance;
      centre_tubes = tubes;
    }
  }

  // Window area for radius 1: the half disc less the strip between axis and baffle edge. x = 0
  // leaves pi / 2, x = 1 leaves 0.
  const double segment = std::numbers::pi / 2 - x * std::sqrt(1 - x * x) - std::asin(x);
  const double tube_section = std::numbers::pi / 4 * g.tube_diameter * g.tube_diameter;
  const double free_width = diameter - centre_tubes * double(g.tube_diameter);
  const int row_count = int(rows.size());
  g.window_area = Real(segment * diameter * diameter / 4 - window_tubes * tube_section);
  g.cross_flow_area = Real(free_width * g.central_spacing);
  g.end_cross_flow_area = Real(free_width * g.end_spacing);
  // In a staggered bundle only every second row has a tube in the same vertical line.
  g.row_count = Real(g.staggered ? (row_count + 1) / 2 : row_count);
  g.centre_row_tubes = Real(centre_tubes);
  g.bundle_clearance = row_count ? Real(diameter / 2 - bundle_radius) : 0;
  g.width_term = 0;
  g.window_tubes = Real(window_tubes);
  g.compartment_rows = g.tip_rows = Real(compartment_rows);
  g.window_count = Real(g.shell_model == shell_model::vdi_method ? window_rows : 2 * window_tubes);
  status = 0;
}

Int find_length_class(Real length) {
  constexpr Real bounds[] = {1, 1.5f, 2, 2.5f, 3, 4, 5, 6, 8};  // m
  // A length on a bound falls in the higher class: 2 m has three bounds at or below it and gives
  // class 4.
  return 1 + Int(std::ranges::count_if(bounds, [length](Real bound) { return bound <= length; }));
}

EdgeClearances find_edge_clearances(Real plate_diameter, Real tube_pitch, Real tube_diameter, Real wall, Real gap,
                                    Real& shell_gap) {
  // The rules are those of the workshop, in mm.
  const double diameter = plate_diameter;
  double shell = shell_gap * 1000.0;
  if (!(shell_gap > 0)) {
    // The gap is a power of ten: a plate of 0.5 m has the exponent 0.5108 and gets about 3.24 mm.
    const double exponent = diameter <= 0.225   ? 1.92 * diameter - 0.250857
                            : diameter <= 0.733 ? 0.422 * diameter + 0.299756
                                                : 0.155 * diameter + 0.495486;
    shell = std::pow(10, exponent);
    shell_gap = Real(shell / 1000);
  }
  // A negative gap means none at all, while 0 asks for the usual value.
  const double tube_gap = gap < 0 ? 0 : gap > 0 ? gap * 1000.0 : tube_diameter <= 0.05f ? 0.15 : 0.25;
  const double tube = tube_diameter > 0 ? tube_diameter * 1000.0 : tube_pitch * 1000.0 / 1.25;
  double web = wall * 1000.0;
  if (web < 2) web = 2;
  if (web > 4) web = 3;
  const double outside = tube / 2 + web + tube_gap;
  return {Real((outside + shell) / 1000), Real(outside / 1000)};
}

}  // namespace exchanger
