/*
 * Tests how the coded rows of a tube plate become tube coordinates, and these the rows that the
 * vibration check needs. plate_of builds small plates that can be worked out by hand, while the
 * shipped plates are compared with the server's derive_tube_rows. Those larger tests call
 * look_up_exchanger first, because they take definition, tube and layout from the shared results
 * that it fills. Placing the tubes also leaves a list in coord.tmp.
 */
#include "olderdata/tube_rows.h"

#include <cmath>
#include <set>
#include <span>

#include "exchanger/checks/tube_rows.h"
#include "olderdata/exchanger_lookup.h"
#include "olderdata/tube_placing.h"
#include "tests/olderdata/data_base_fixture.h"

using namespace olderdata;
using records::exchanger_results;

namespace {

using TubePlacing = DataBaseTest;

/// Rows from the bottom, 20 mm apart, with tubes 24 mm apart.
TubePlate plate_of(std::initializer_list<exchanger::PlateRow> rows, int below_axis, const char* centre_row) {
  TubePlate made;
  made.plate.plate_diameter = 0.12f;
  made.plate.row_pitch = 0.02f;
  made.plate.tube_pitch = 0.024f;
  made.plate.centre_row = centre_row;
  made.plate.rows = static_cast<unsigned char>(rows.size());
  made.plate.rows_below_axis = static_cast<unsigned char>(below_axis);
  std::ranges::copy(rows, made.plate.row);
  made.count.top_row_override = 1;
  made.count.first_row_position = -1;
  return made;
}

/// "x/y" in mm.
std::string places(const TubePlate& plate) {
  std::string all;
  for (const PlacedTube& tube : find_tube_places(plate).tubes)
    all += std::to_string(std::lround(tube.x * 1000)) + "/" + std::to_string(std::lround(tube.y * 1000)) + " ";
  return all;
}

TEST_F(TubePlacing, FollowsGapsPitchesAndArrangement) {
  // Rows are given from the bottom but listed from the top. With centre_row N the axis runs midway
  // between two rows, at 10 and −10 mm; with Y a row lies on it.
  EXPECT_EQ(places(plate_of({{3, {}}, {2, {}}}, 1, "N")), "-12/10 12/10 -24/-10 0/-10 24/-10 ");
  EXPECT_EQ(places(plate_of({{1, {}}, {0, {}}, {3, {128}}}, 1, "Y")), "-24/20 24/20 0/-20 ");
  // Code 128 is the middle place, and 254 joins its neighbours into a range: 126 to 129 empties
  // −48, −24, 0 and 24, so −72, 48 and 72 remain of the seven places.
  EXPECT_EQ(places(plate_of({{7, {126, 254, 129}}}, 0, "Y")), "-72/0 48/0 72/0 ");

  TubePlate in_line = plate_of({{1, {}}, {2, {}}}, 0, "Y");
  in_line.plate.arrangement = "L";
  EXPECT_EQ(places(in_line), "-12/20 12/20 12/0 ");

  TubePlate lanes = plate_of({{4, {}}, {2, {}}}, 1, "N");
  lanes.count.row_pitch_exceptions = lanes.count.tube_pitch_exceptions = 1;
  // Widens the middle step to 40 mm both ways: rows move from ±10 to ±20, inner tubes from ±12 to
  // ±20 and outer ones to 20 + 24 = 44. The entries have no effect until the plate's own marks say
  // Y.
  lanes.count.row_pitch[0] = lanes.count.tube_pitch[0] = {127, 0.04f};
  EXPECT_EQ(places(lanes), "-12/10 12/10 -12/-10 -36/-10 12/-10 36/-10 ") << "not in force";
  lanes.plate.row_pitch_exceptions = lanes.plate.tube_pitch_exceptions = "Y";
  EXPECT_EQ(places(lanes), "-20/20 20/20 -20/-20 -44/-20 20/-20 44/-20 ");
}

TEST_F(TubePlacing, ListsTheTubesAndMarksThoseAtTheEdge) {
  TubePlate plate = plate_of({{5, {}}, {4, {}}}, 0, "Y");
  plate.plate.plate_diameter = 0.106f;
  PlacedTubes placed;
  ASSERT_EQ(place_tubes("TRIA", "10F", plate, placed), 0);
  EXPECT_EQ(Int(plate.count.tubes), 9);  // a copy: the record is packed
  // The plate's radius is 53 mm and its outermost tubes stand 48 mm from the axis.
  EXPECT_NEAR(plate.count.bundle_clearance, 0.005, 1e-6);
  const auto lines = lines_of("coord.tmp");
  ASSERT_EQ(lines.size(), 13u);
  EXPECT_EQ(lines[0].substr(20), " TRIA-10F    0.1060     9  -0.4800000E-01   0.4800000E-01");
  // Four lines come before the first tube, and y stands before x. The next tube, at −36/20, is
  // 41.2 mm out and near the edge; the last, 48 mm out, counts as outside.
  EXPECT_EQ(lines[4], "     1     1     0.2000000E-01    -0.1200000E-01" + std::string(18, ' '));
  EXPECT_TRUE(lines[5].ends_with("near plate edge"));
  EXPECT_TRUE(lines[12].ends_with("outside plate !"));

  std::filesystem::remove("coord.tmp");
  // A folder of this name keeps the list from being written, which place_tubes must report.
  std::filesystem::create_directory("coord.tmp");
  EXPECT_EQ(place_tubes("TRIA", "10F", plate, placed), 1);
}

TEST_F(TubePlacing, EveryShippedPlateGivesTheRowsThatTheServerFinds) {
  std::set<std::pair<std::string, bool>> seen;
  for (const auto& type : exchanger::type_index()) {
    for (const auto& model : exchanger::models_of_type(type.type_code)) {
      ASSERT_EQ(look_up_exchanger({type.type_code, model, Kind::as_filed}).status, 0);
      // Both functions write their answer into the definition they are given, so they get separate
      // copies with the same start.
      auto server = exchanger_results.definition[0], library = server;
      const auto& layout = exchanger_results.layout[0];
      // Models that share a plate are compared once for a single baffle space and once for
      // several; those without tubes are passed over.
      if (layout.tube_count == 0 || !seen.insert({server.text_40[1].str(), server.baffle_spaces > 1}).second) continue;
      SCOPED_TRACE(type.type_code.str() + model.str());
      Status status = 0;
      exchanger::derive_tube_rows(server, exchanger_results.tube[0], layout, status);
      ASSERT_EQ(status, 0);
      find_vibration_rows(library, exchanger_results.tube[0], layout, status);
      ASSERT_EQ(status, 0);
      EXPECT_EQ(lines_of("coord.tmp").size(), 4u + layout.tube_count);
      EXPECT_NEAR(library.free_entrance_area, server.free_entrance_area, 1e-7);
      EXPECT_EQ(library.span_count, server.span_count);
      for (int row = 0; row < 3; ++row) {
        EXPECT_EQ(library.row_count[row], server.row_count[row]) << row;
        EXPECT_NEAR(library.row_distance[row], server.row_distance[row], 1e-6) << row;
      }
    }
  }
  EXPECT_FALSE(seen.empty());
}

TEST_F(TubePlacing, ANozzleAtTheSideMeetsTheOutermostColumn) {
  ASSERT_EQ(look_up_exchanger({"XSUB", "413040"}).status, 0);
  const auto& layout = exchanger_results.layout[0];
  // The question holds a view into the shared definition, so no other lookup may come before its
  // last use.
  BundleQuestion question = {"TRIA", exchanger_results.definition[0].text_40[1].view(), 0.1f, false, 0.3f, 0.02f, 6};
  TubeRows rows;
  ASSERT_EQ(find_tube_rows(0, question, rows), 0);
  const std::span x(layout.x, layout.tube_count);
  EXPECT_NEAR(rows.under_nozzle.distance, std::ranges::max(x), 1e-6);
  EXPECT_EQ(rows.under_nozzle.tubes, std::ranges::count(x, std::ranges::max(x)));
  EXPECT_EQ(find_tube_rows(2, question, rows), rows_status::no_tube_plate);
}

}  // namespace
