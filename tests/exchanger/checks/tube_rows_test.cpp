#include "exchanger/checks/tube_rows.h"

#include <gtest/gtest.h>

#include <vector>

#include "exchanger/catalogue/baffle_geometry.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/checks/bundle_entrance.h"
#include "exchanger/common/positions.h"
#include "exchanger/run_state.h"
#include "records/exchanger_results.h"
#include "records/instances.h"

using namespace exchanger;
using records::exchanger_results;

namespace {

TEST(TubeRows, RowsAtNozzleAndBaffleEdge) {
  records::reset_records();
  forget_run_state();
  records::poller_state.data_path = DATA_FOLDER "/";
  Text<20> class_code;
  LoadFailure detail;
  Status status;
  load_model(Position::subcooler, "EDRH", "413040", class_code, detail, status);
  ASSERT_EQ(status, 0);
  auto& d = exchanger_results.definition[result_index(Position::subcooler)];
  derive_tube_rows(d, exchanger_results.tube[result_index(Position::subcooler)],
                   exchanger_results.layout[result_index(Position::subcooler)], status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(d.row_count[0], 4);  // the whole top row lies under the nozzle
  EXPECT_NEAR(d.row_distance[0], 9 * 0.0208, 1e-5);
  EXPECT_NEAR(d.row_distance[1], 4 * 0.0208, 1e-5);  // the baffle edge lies at 0.1025 m, between rows 4 and 5
  EXPECT_NEAR(d.row_distance[2], 5 * 0.0208, 1e-5);
  EXPECT_GT(d.row_count[1], d.row_count[2]);
  EXPECT_EQ(d.span_count, 7);
  EXPECT_GT(d.free_entrance_area, 0);
  EXPECT_LT(d.free_entrance_area, exchanger_results.geometry[result_index(Position::subcooler)].nozzle_area[2]);

  // Beside the bundle the nozzle faces the ends of the rows; a bundle without baffles is all window.
  d.nozzle_side = 2;
  d.baffle_spaces = 1;
  derive_tube_rows(d, exchanger_results.tube[result_index(Position::subcooler)],
                   exchanger_results.layout[result_index(Position::subcooler)], status);
  EXPECT_EQ(d.row_count[0], 4);  // the ends of rows 1 and 3 above and below the axis stand out farthest
  EXPECT_NEAR(d.row_distance[0], 7.5 * 0.024, 1e-5);
  EXPECT_EQ(d.row_count[1], 0);
  EXPECT_EQ(d.row_count[2], 235);
  EXPECT_EQ(d.span_count, 1);
}

TEST(TubeRows, SpansByBaffleSpaces) {
  const struct { int spaces, spans; } cases[] = {{0, -1}, {1, 1}, {2, 0}, {3, 1}, {6, 2}, {7, 3}};
  const records::TubeLayout empty;
  for (const auto& c : cases) {
    records::ExchangerDefinitionRecord d;
    d.baffle_spaces = c.spaces;
    Status status = -1;
    derive_tube_rows(d, {}, empty, status);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(d.span_count, c.spans) << c.spaces;
  }
}

TEST(BaffleGeometry, SpacingsFillTheLength) {
  const records::TubeLayout empty;
  const struct {
    const char* about;
    int spaces;
    Real given_central, given_end, central, end;
  } cases[] = {
      {"none given", 5, 0, 0, 0.196f, 0.196f},
      {"central given", 5, 0.15f, 0, 0.15f, 0.265f},
      {"end given", 5, 0, 0.25f, 0.16f, 0.25f},
      {"two spaces share the length", 2, 0.1f, 0.3f, 0.4975f, 0.4975f},
  };
  for (const auto& c : cases) {
    BaffleGeometry g;
    g.shell_diameter = 0.3f;
    g.baffle_spaces = c.spaces;
    g.length = 1;
    g.baffle_thickness = 0.005f;
    g.central_spacing = c.given_central;
    g.end_spacing = c.given_end;
    Status status = -1;
    derive_baffle_geometry(g, empty, status);
    EXPECT_EQ(status, 0);
    EXPECT_NEAR(g.central_spacing, c.central, 1e-5) << c.about;
    EXPECT_NEAR(g.end_spacing, c.end, 1e-5) << c.about;
    g.baffle_edge_distance = 0.16f;  // outside the shell
    derive_baffle_geometry(g, empty, status);
    EXPECT_EQ(status, 1);
  }
}

TEST(BundleEntrance, SectionsOfTheNozzle) {
  Status status = -1;
  const std::vector<Real> chords = {-0.02f, 0.02f, 0.2f};  // the last tube stands outside the nozzle
  EXPECT_NEAR(find_free_section(0.1f, chords, 0.01f, status), 0.0078540 - 2 * 0.091652 * 0.01, 1e-6);
  EXPECT_EQ(status, 0);
  EXPECT_LT(find_free_section(0.1f, chords, 0.05f, status), 0);
  EXPECT_EQ(status, 1);

  // A small nozzle sees a flat wall: the surface of a cylinder as high as the gap.
  EXPECT_NEAR(find_nozzle_entrance_area(1, 0.02f, 0.45f, status), 3.14159 * 0.02 * 0.05, 1e-5);
  EXPECT_EQ(status, 0);
  find_nozzle_entrance_area(0.1f, 0.2f, 0, status);
  EXPECT_EQ(status, 1);
}

}  // namespace
