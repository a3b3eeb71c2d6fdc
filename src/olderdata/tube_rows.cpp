/*
 * Reads a tube plate, places its tubes and counts those the nozzle's flow meets first and those in
 * the rows just above and below the baffle edge. The helpers depend on the tube list running from
 * the top row down, and they compare coordinates for equality, which works because the tubes of a
 * row share one y. find_vibration_rows tries one level after another and copies the result into
 * the definition record.
 */
#include "olderdata/tube_rows.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "exchanger/checks/bundle_entrance.h"
#include "exchanger/checks/tube_rows.h"
#include "olderdata/level_files.h"
#include "olderdata/tube_and_pipe_records.h"
#include "olderdata/tube_placing.h"

namespace olderdata {
namespace {

constexpr std::size_t most_nozzle_tubes = 50;
constexpr Int nozzle_above_bundle = 1;

/// The tubes that the flow from the nozzle meets first.
struct NozzleTubes {
  Real distance = std::numeric_limits<Real>::lowest();  // of their row or column
  std::vector<Real> places;                             // across the nozzle

  // When the list is full the newest place takes the last slot: the 51st tube replaces the 50th
  // and the count stays at 50.
  void add(Real place) {
    if (places.size() == most_nozzle_tubes) places.pop_back();
    places.push_back(place);
  }
};

// The list must not be empty, as its first tube gives the height of the top row. That height is
// kept even when no tube lies within the radius.
NozzleTubes top_row_within(std::span<const PlacedTube> tubes, Real radius) {
  NozzleTubes found{tubes.front().y, {}};
  for (const PlacedTube& tube : tubes)
    if (tube.y == found.distance && std::abs(tube.x) <= radius) found.add(tube.x);
  return found;
}

NozzleTubes right_column_within(std::span<const PlacedTube> tubes, Real radius) {
  NozzleTubes found;
  for (const PlacedTube& tube : tubes) {
    if (std::abs(tube.y) > radius || tube.x < found.distance) continue;
    // A tube further right starts the list anew: x values of 0.10, 0.12, 0.12 and 0.11 end with
    // the two at 0.12.
    if (tube.x > found.distance) found = {tube.x, {}};
    found.add(tube.y);
  }
  return found.places.empty() ? NozzleTubes{0, {}} : found;
}

NozzleTubes find_nozzle_tubes(std::span<const PlacedTube> tubes, const BundleQuestion& question) {
  // A plate without tubes counts as one tube at the centre.
  if (tubes.empty()) return {0, {0}};
  const Real radius = question.nozzle_diameter / 2;
  NozzleTubes found = question.nozzle_above ? top_row_within(tubes, radius) : right_column_within(tubes, radius);
  // A lone tube is taken as lying under the middle of the nozzle, even if it is outside the
  // radius.
  if (tubes.size() == 1) found.places = {0};
  return found;
}

TubeRow row_at(std::span<const PlacedTube> tubes, Real height) {
  return {Int(std::ranges::count(tubes, height, &PlacedTube::y)), std::abs(height)};
}

void find_rows_at_edge(std::span<const PlacedTube> tubes, Real edge_distance, TubeRows& rows) {
  // A row exactly on the edge counts as above it. With the edge 0.03 below the centre and rows at
  // 0.05, 0 and -0.05, those at 0 and -0.05 are found. A side without tubes keeps its zeros.
  const auto below = std::ranges::find_if(tubes, [=](const PlacedTube& tube) { return tube.y < -edge_distance; });
  if (below != tubes.begin()) rows.above_edge = row_at(tubes, (below - 1)->y);
  if (below != tubes.end()) rows.below_edge = row_at(tubes, below->y);
}

}  // namespace

Status find_tube_rows(Int level, const BundleQuestion& question, TubeRows& rows) {
  TubePlate plate;
  std::vector<Text<10>> list;
  // Any failed reading, a damaged file too, becomes no_tube_plate, which sends find_vibration_rows
  // on to the next level.
  if (read_tube_plate(level, question.plate_type, question.plate_designation, list, plate) != 0)
    return rows_status::no_tube_plate;
  // The tubes are not read back from the file: another process in this folder may have replaced it.
  PlacedTubes placed;
  if (place_tubes(question.plate_type, question.plate_designation, plate, placed) != 0) return rows_status::not_placed;

  rows = {};
  const NozzleTubes nozzle = find_nozzle_tubes(placed.tubes, question);
  rows.under_nozzle = {Int(nozzle.places.size()), std::abs(nozzle.distance)};
  Status status = 0;
  rows.free_area =
      exchanger::find_free_section(question.nozzle_diameter, nozzle.places, question.tube_diameter, status);
  if (status != 0) return rows_status::no_free_area;

  const Int spaces = question.baffle_spaces;
  if (spaces > 1)
    find_rows_at_edge(placed.tubes, question.baffle_edge_distance, rows);
  else
    rows.below_edge.tubes = Int(placed.tubes.size());
  // In whole numbers: 1 and 3 spaces give 1, 2 give 0, 5 and 6 give 2.
  rows.span_count = spaces % 2 ? std::max(1, (spaces - 1) / 2) : spaces / 2 - 1;
  return 0;
}

void find_vibration_rows(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                         const records::TubeLayout& layout, Status& status) {
  // For the top row, which the check wants as a fourth.
  exchanger::derive_tube_rows(definition, tube, layout, status);
  if (status != 0) return;

  const BundleQuestion question = {.plate_type = definition.text_40[0].view(),
                                   .plate_designation = definition.text_40[1].view(),
                                   .baffle_edge_distance = definition.baffle_edge_distance,
                                   .nozzle_above = definition.nozzle_side == nozzle_above_bundle,
                                   .nozzle_diameter = definition.inlet_nozzle_diameter,
                                   .tube_diameter = tube.outer_diameter,
                                   .baffle_spaces = definition.baffle_spaces};
  TubeRows rows;
  for (const Int level : indexed_levels) {
    status = find_tube_rows(level, question, rows);
    // Success or any other failure ends the search. When no level has the plate, no_tube_plate
    // stays in the status and the record keeps what derive_tube_rows left in it.
    if (status != rows_status::no_tube_plate) break;
  }
  if (status != 0) return;

  definition.free_entrance_area = rows.free_area;
  definition.span_count = rows.span_count;
  int place = 0;
  // The order of this list fixes slots 0 to 2, so these rows replace what derive_tube_rows put
  // there.
  for (const TubeRow& row : {rows.under_nozzle, rows.above_edge, rows.below_edge}) {
    definition.row_count[place] = Real(row.tubes);
    definition.row_distance[place++] = row.distance;
  }
}

}  // namespace olderdata
