/*
 * Reduces the tube positions of a bundle to the few rows that matter for vibration and stores
 * their tube counts and distances from the centre in the definition record. The nozzle's row is
 * handled first because its free area can fail, and the definition is then left unchanged. The
 * other rows come from the heights, grouped from bottom to top and divided at the baffle edge.
 */
#include "exchanger/checks/tube_rows.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "exchanger/checks/bundle_entrance.h"

#include "exchanger/common/apparatus.h"

namespace exchanger {
namespace {

constexpr std::size_t most_nozzle_tubes = 50;

struct Row {
  Real height = 0;
  int tubes = 0;
};

/// The rows from the bottom to the top.
std::vector<Row> find_rows(const records::TubeLayout& layout) {
  std::vector<Real> heights(layout.y, layout.y + layout.tube_count);
  std::ranges::sort(heights);
  std::vector<Row> rows;
  for (const Real height : heights) {
    // Sorting has put equal heights side by side, so -0.1, -0.1, 0 gives rows of 2 and 1 tubes.
    // The comparison is exact: tubes of one row must have the identical height, or they split into
    // several rows.
    if (rows.empty() || rows.back().height != height) rows.push_back({height, 0});
    ++rows.back().tubes;
  }
  return rows;
}

/// Places along `along` of the tubes whose place `across` is the largest, within the nozzle's width.
std::vector<Real> tubes_under_nozzle(std::span<const Real> across, std::span<const Real> along, Real outermost,
                                     Real nozzle_diameter) {
  std::vector<Real> places;
  // Equality with `outermost` works because the caller takes it from these same values. The search
  // ends at 50 tubes, so a longer row counts as 50.
  for (std::size_t i = 0; i < across.size() && places.size() < most_nozzle_tubes; ++i)
    if (across[i] == outermost && std::abs(along[i]) <= nozzle_diameter / 2) places.push_back(along[i]);
  return places;
}

}  // namespace

void derive_tube_rows(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                      const records::TubeLayout& layout, Status& status) {
  const auto count = std::size_t(layout.tube_count);
  const std::span x(layout.x, count), y(layout.y, count);
  const bool above = definition.nozzle_side == 1;
  const std::span across = above ? y : x, along = above ? x : y;
  const Real outermost = count ? std::ranges::max(across) : 0;
  const auto under_nozzle = tubes_under_nozzle(across, along, outermost, definition.inlet_nozzle_diameter);
  const Real free_area = find_free_section(definition.inlet_nozzle_diameter, under_nozzle, tube.outer_diameter, status);
  if (status != 0) return;
  definition.free_entrance_area = free_area;
  definition.row_count[tube_row::under_nozzle] = Real(under_nozzle.size());
  definition.row_distance[tube_row::under_nozzle] = std::abs(outermost);

  const auto rows = find_rows(layout);
  const Row top = rows.empty() ? Row{} : rows.back();
  definition.fourth_row_count = Real(top.tubes);
  definition.fourth_row_distance = std::abs(top.height);

  const int spaces = definition.baffle_spaces;
  // 5 and 6 spaces both give 2; a single space gives 1.
  definition.span_count = spaces % 2 ? std::max(1, (spaces - 1) / 2) : spaces / 2 - 1;
  Row inside, window;
  if (spaces <= 1) {
    window.tubes = layout.tube_count;  // no baffle: all tubes stand in the window
  } else {
    // With an edge distance of 0.05, rows at -0.10, -0.06 and -0.02 make -0.02 the inner row and
    // -0.06 the window row. With no row below the edge the window keeps 0 tubes, and the analysis
    // then leaves out the window spans.
    const auto first_inside =
        std::ranges::find_if(rows, [&](const Row& row) { return row.height >= -definition.baffle_edge_distance; });
    if (first_inside != rows.end()) inside = *first_inside;
    if (first_inside != rows.begin()) window = *(first_inside - 1);
  }
  definition.row_count[tube_row::inner] = Real(inside.tubes);
  definition.row_distance[tube_row::inner] = std::abs(inside.height);
  definition.row_count[tube_row::window] = Real(window.tubes);
  definition.row_distance[tube_row::window] = std::abs(window.height);
}

}  // namespace exchanger
