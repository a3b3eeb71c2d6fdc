#pragma once
#include "base/types.h"
#include "records/exchanger_results.h"

// Flow sections that baffles leave in a tube bundle.

namespace exchanger {

/// Lengths in m, areas in m².
struct BaffleGeometry {
  // Given
  Real shell_diameter = 0;
  Int baffle_spaces = 0;
  Real length = 0;  // between the tube sheets
  Real baffle_thickness = 0;
  Real tube_diameter = 0;  // outer
  Real baffle_edge_distance = 0;
  bool staggered = true;
  Int shell_model = 0;

  // Given or, when 0, derived
  Real central_spacing = 0;
  Real end_spacing = 0;

  // Found
  Real cross_flow_area = 0;
  Real end_cross_flow_area = 0;
  Real window_area = 0;
  Real row_count = 0;  // rows of a vertical column
  Real centre_row_tubes = 0;
  Real bundle_clearance = 0;
  Real width_term = 0;
  Real window_tubes = 0;
  Real compartment_rows = 0;  // rows between the baffle edges
  Real tip_rows = 0;          // the same rows, for the routines that count them from tip to tip
  Real window_count = 0;      // tubes of both windows, or rows of one for shell model 6
};

/// Fills what is found. Status 1: no shell, no length, no space, or the baffle edge lies outside the shell.
void derive_baffle_geometry(BaffleGeometry& geometry, const records::TubeLayout& layout, Status& status);
constexpr auto QH0941 = derive_baffle_geometry;

/// Class 1 to 10 of a tube length in m.
Int find_length_class(Real length);
constexpr auto QH0950 = find_length_class;

/// Distances from a tube centre to the edge of the tube plate.
struct EdgeClearances {
  Real near_edge = 0;  // below it a tube stands near the edge
  Real outside = 0;    // below it a tube stands outside the plate
};

/// `tube_diameter`, `wall` and `gap` may be 0: usual values are taken. A `shell_gap` of 0 is replaced by the one found.
EdgeClearances find_edge_clearances(Real plate_diameter, Real tube_pitch, Real tube_diameter, Real wall, Real gap,
                                    Real& shell_gap);
constexpr auto QH1244 = find_edge_clearances;

}  // namespace exchanger
