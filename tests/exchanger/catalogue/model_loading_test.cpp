/*
 * Loads exchanger models from the catalogue files into the global result records and checks the
 * geometry, the lists and the refusals. The fixture resets records and run state and then selects
 * a data folder; load() fills the records of one position and leaves the class code and the reason
 * of a failure in the fixture. One test walks from the type list to the model list of each type
 * and loads what it finds, others work on damaged copies of the files. Data once read is kept
 * between calls, so a change on disk counts only after forget_geometry_files().
 */
#include "exchanger/catalogue/model_loading.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <string>

#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "exchanger/run_state.h"
#include "records/exchanger_results.h"
#include "records/exchanger_type_lists.h"
#include "records/instances.h"

using namespace exchanger;
using records::exchanger_results;
using namespace std::literals;

namespace {

class ModelLoading : public testing::Test {
 protected:
  // The folder comes last because its path is itself held in the records that are reset first.
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    use_data_folder(DATA_FOLDER "/");
  }
  // Some tests leave the path on a damaged or absent folder. Path and file data are global, so
  // they are set right again here.
  void TearDown() override { use_data_folder(DATA_FOLDER "/"); }

  // Path and kept file data have to change together, or a model could still be served from the
  // folder used before. Callers end the folder with a slash.
  static void use_data_folder(std::string_view folder) {
    records::poller_state.data_path = folder;
    forget_geometry_files();
  }

  Status load(std::string_view type, std::string_view model, Position position = Position::evaporator) {
    // Starts at a value that is neither success (0) nor refusal (1), so a load that forgets to set
    // it is noticed.
    Status status = -1;
    load_model(position, type, model, class_code, detail, status);
    return status;
  }

  Text<20> class_code;
  LoadFailure detail = LoadFailure::none;
};

// Compares one model with its drawing. The margins of the measured values are half a unit of the
// last digit given, for example 0.179 ± 0.0005.
TEST_F(ModelLoading, DryEvaporatorHasTheBundleOfItsDrawing) {
  ASSERT_EQ(load("EDRH", "413040"), 0);
  const auto& d = exchanger_results.definition[result_index(Position::evaporator)];
  const auto& g = exchanger_results.geometry[result_index(Position::evaporator)];
  EXPECT_EQ(class_code, "01122012000000000000");
  EXPECT_EQ(g.tube_count, 235);
  EXPECT_EQ(exchanger_results.layout[result_index(Position::evaporator)].tube_count, 235);
  EXPECT_EQ(g.row_count, 10);  // 19 rows, staggered
  EXPECT_EQ(d.baffle_spaces, 16);
  EXPECT_NEAR(d.central_spacing, 0.179, 0.0005);
  EXPECT_EQ(g.window_tubes, 48);
  EXPECT_EQ(g.compartment_rows, 9);
  EXPECT_NEAR(g.window_area, 0.0122, 0.00005);
  EXPECT_NEAR(g.cross_flow_area[0], 0.0224, 0.00005);
  EXPECT_NEAR(d.bundle_clearance, 0.0144, 0.00005);
  EXPECT_NEAR(g.transfer_area, 41.2, 0.05);
  EXPECT_NEAR(g.tube_section, 0.01256, 0.000005);
}

/// What a model with tubes must fulfil: it can be built, and both fluids find a way through it.
void check_bundle(const records::ExchangerDefinitionRecord& d, const records::TubeRecord& tube,
                  const records::ExchangerGeometry& g, const records::TubeLayout& layout) {
  const double shell_section = M_PI / 4 * d.shell_diameter * d.shell_diameter;
  // Share of the shell's cross-section taken up by tubes. A triangular pattern at the smallest
  // pitch accepted below, 1.2 diameters, fills 0.907 / 1.44 = 0.63, just under the upper limit.
  const double filled = g.tube_count * M_PI / 4 * tube.outer_diameter * tube.outer_diameter / shell_section;
  EXPECT_GT(filled, 0.3);
  EXPECT_LT(filled, 0.65);
  // The outer edge of a tube, not just its centre, must lie inside the shell. The assertion leaves
  // this function at the first tube outside, while the caller goes on with the next model.
  for (int i = 0; i < layout.tube_count; ++i)
    ASSERT_LT(std::hypot(layout.x[i], layout.y[i]) + tube.outer_diameter / 2, d.shell_diameter / 2);
  EXPECT_GE(g.pitch[0], 1.2f * tube.outer_diameter);

  // With n baffle spaces there are two end spaces, n - 2 central ones and n - 1 baffles between
  // them. For 16 spaces that makes 2 end spaces, 14 central spaces and 15 baffles, which must add
  // up to the pass length.
  const double baffled_length =
      2 * d.end_spacing + (d.baffle_spaces - 2) * d.central_spacing + (d.baffle_spaces - 1) * d.baffle_thickness;
  EXPECT_NEAR(baffled_length, g.pass_length, 1e-4);
  EXPECT_GT(g.window_area, 0);
  EXPECT_GT(g.cross_flow_area[0], 0);
  EXPECT_GT(g.cross_flow_area[1], 0);
  EXPECT_GT(g.tube_section, 0);
  EXPECT_GT(g.transfer_area, 0);
  const Real in_passes = d.pass_tubes[0] + d.pass_tubes[1] + d.pass_tubes[2] + d.pass_tubes[3] + d.pass_tubes[4];
  // The sum above covers five passes, so it can equal the tube count only for exchangers with no
  // more than that.
  if (d.passes <= 5) {
    EXPECT_EQ(in_passes, g.tube_count);
  }
}

TEST_F(ModelLoading, EveryModelOfTheCatalogueLoads) {
  Status status = -1;
  list_models(ModelList::types, "", class_code, status);
  ASSERT_EQ(status, 0);
  ASSERT_EQ(records::exchanger_type_lists.type_count, 48);
  int with_tubes = 0;
  for (int t = 0; t < records::exchanger_type_lists.type_count; ++t) {
    // A copy of its own, because the list records are written again by the calls that follow.
    const std::string type(records::exchanger_type_lists.type[t].name);
    // Kept apart from class_code, which load() overwrites; the two are compared below.
    Text<20> type_class;
    list_models(ModelList::models, type, type_class, status);
    ASSERT_EQ(status, 0) << type;
    // The model list has no count here: its end is the first blank designation.
    for (int m = 0; !records::exchanger_type_lists.model[m].designation.blank(); ++m) {
      const std::string model(records::exchanger_type_lists.model[m].designation);
      SCOPED_TRACE(type + " " + model);
      ASSERT_EQ(load(type, model), 0) << int(detail);
      const auto& d = exchanger_results.definition[result_index(Position::evaporator)];
      const auto& g = exchanger_results.geometry[result_index(Position::evaporator)];
      EXPECT_EQ(class_code, type_class);
      EXPECT_EQ(d.type_text.view(), type);
      EXPECT_EQ(d.model_text.view(), model);
      // The second character of the class code tells the construction: '1' has a tube bundle to
      // check, '8' is a vessel, checked for its liquid height and nozzles instead.
      if (type_class[1] == '1') {
        check_bundle(d, exchanger_results.tube[result_index(Position::evaporator)], g,
                     exchanger_results.layout[result_index(Position::evaporator)]);
        ++with_tubes;
      }
      if (type_class[1] == '8') {
        EXPECT_GT(d.liquid_height, 0);
        EXPECT_GT(g.nozzle_area[1], 0);
        EXPECT_EQ(d.liquid_nozzle_count, 1);
      }
    }
  }
  // Guards the loop itself: if the class codes were read wrongly, the bundle check would be
  // skipped without a failure.
  EXPECT_GT(with_tubes, 200);
}

TEST_F(ModelLoading, WhatIsMissingIsNamed) {
  struct Case {
    const char* about;
    std::string_view type, model;
    Position position;
    LoadFailure detail;
  };
  // The sv suffix keeps the two null characters, so that type name has four characters; from a
  // plain literal only "CL" would arrive. Position(12) is a value outside the named positions.
  constexpr Case cases[] = {
      {"blank type", "    ", "413040", Position::evaporator, LoadFailure::type},
      {"unknown type", "EXXX", "413040", Position::evaporator, LoadFailure::type},
      {"unknown model", "EDRH", "413041", Position::evaporator, LoadFailure::model},
      {"blank model", "EDRH", "", Position::evaporator, LoadFailure::model},
      {"unknown plate", "EPHE", "SW999", Position::evaporator, LoadFailure::model},
      {"no exchanger with geometry", "EDRH", "413040", Position::ice_machine, LoadFailure::position},
      {"no position", "EDRH", "413040", Position(12), LoadFailure::position},
      {"control characters count as blanks", "CL\0\0"sv, "272440", Position::condenser, LoadFailure::none},
      {"plates still to be chosen", "EMQP", "GX####", Position::evaporator, LoadFailure::none},
  };
  for (const Case& c : cases) {
    // Puts a known model in place first. A refused load must leave it there, which the check of
    // model_text below relies on.
    ASSERT_EQ(load("EFLA", "212040"), 0);
    EXPECT_EQ(load(c.type, c.model, c.position), c.detail == LoadFailure::none ? 0 : 1) << c.about;
    EXPECT_EQ(detail, c.detail) << c.about;
    if (c.detail != LoadFailure::none) {
      EXPECT_EQ(exchanger_results.definition[result_index(Position::evaporator)].model_text, "212040") << c.about;
    }
  }
}

TEST_F(ModelLoading, DamagedDataFolderIsRefused) {
  namespace fs = std::filesystem;
  // Makes a fresh copy of the six data files, so that the real folder is not touched and damage
  // from the case before is gone. Returns the path of the file to be spoilt.
  const auto copy_of_data = [](const char* damaged) {
    const fs::path folder = fs::current_path() / "damaged";
    fs::remove_all(folder);
    fs::create_directory(folder);
    for (const char* file :
         {"EXCHDATA.II0", "EXCHDATA.DA0", "TUBEPLAT.IN0", "TUBEPLAT.DA0", "PIPEDATA.IN0", "PIPEDATA.DA0"})
      fs::copy(fs::path(DATA_FOLDER) / file, folder / file);
    return folder / damaged;
  };
  const struct {
    const char* file;
    LoadFailure detail;
  } cases[] = {{"EXCHDATA.II0", LoadFailure::files},      {"EXCHDATA.DA0", LoadFailure::files},
               {"TUBEPLAT.IN0", LoadFailure::tube_plate}, {"TUBEPLAT.DA0", LoadFailure::tube_plate},
               {"PIPEDATA.IN0", LoadFailure::pipe},       {"PIPEDATA.DA0", LoadFailure::pipe}};
  for (const auto& c : cases) {
    const fs::path damaged = copy_of_data(c.file);
    const std::string folder = damaged.parent_path().string() + "/";
    use_data_folder(folder);
    // The untouched copy must load first; otherwise the failures below could come from the
    // copying.
    EXPECT_EQ(load("EFLA", "212040"), 0) << c.file;

    fs::resize_file(damaged, 500);  // ends within a record
    // Without this the load could be answered from the data read a moment ago, and the damage
    // would go unseen.
    forget_geometry_files();
    EXPECT_EQ(load("EFLA", "212040"), 1) << c.file;
    EXPECT_EQ(detail, c.detail) << c.file;

    fs::remove(damaged);
    forget_geometry_files();
    EXPECT_EQ(load("EFLA", "212040"), 1) << c.file;
    EXPECT_EQ(detail, c.detail) << c.file;
  }

  // A record that belongs to another model must not be taken for the one asked for.
  const fs::path models = copy_of_data("EXCHDATA.DA0");
  std::fstream file(models, std::ios::in | std::ios::out | std::ios::binary);
  // Overwrites six characters in place. The file keeps its length, so only a comparison of the
  // contents can find the error. The data folder is still the damaged one from the loop.
  file.seekp(300 + 24).write("XXXXXX", 6);
  // Closing writes the change to disk before the loader reads the file.
  file.close();
  forget_geometry_files();
  EXPECT_EQ(load("EFLA", "212040"), 1);
  EXPECT_EQ(detail, LoadFailure::files);

  // A folder can be opened, but not read.
  fs::remove(models);
  fs::create_directory(models);
  forget_geometry_files();
  EXPECT_EQ(load("EFLA", "212040"), 1);
  fs::remove(models);
}

TEST_F(ModelLoading, ListsFollowTheCatalogue) {
  Status status = -1;
  list_models(ModelList::models, "XOCS", class_code, status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(records::exchanger_type_lists.model[0].designation, "161860");
  EXPECT_EQ(records::exchanger_type_lists.model[14].designation, "273060");
  // Fifteen models, 0 to 14, then the blank entry that ends the list.
  EXPECT_TRUE(records::exchanger_type_lists.model[15].designation.blank());
  list_models(ModelList::models, "XXXX", class_code, status);
  // Status 2 means the catalogue was read but has no such type; an unreadable catalogue gives 1,
  // as at the end of this test. The list of the type before must be gone as well.
  EXPECT_EQ(status, 2);
  EXPECT_TRUE(records::exchanger_type_lists.model[0].designation.blank());

  list_models(ModelList::types, "", class_code, status);
  auto& lists = records::exchanger_type_lists;
  // Strictly ascending, which also rules out a name listed twice.
  for (int i = 1; i < lists.type_count; ++i) EXPECT_LT(lists.type[i - 1].name.view(), lists.type[i].name.view());
  EXPECT_EQ(records::unit_results.plate_material_names[5], "Hastelloy C");
  // What others have added stays.
  lists.type[lists.type_count++].name = "SIMU";
  list_models(ModelList::types, "", class_code, status);
  EXPECT_EQ(lists.type[lists.type_count - 1].name, "SIMU");

  // Starts afresh, so that the lists built above cannot answer for the absent folder.
  records::reset_records();
  forget_run_state();
  use_data_folder("/nowhere/");
  list_models(ModelList::types, "", class_code, status);
  EXPECT_EQ(status, 1);
  list_models(ModelList::models, "XOCS", class_code, status);
  EXPECT_EQ(status, 1);
}

TEST_F(ModelLoading, CandidatesOfTheSelectionsExist) {
  // Expects rather than asserts, so one run names each candidate that fails to load.
  const auto exists = [this](std::string_view type, std::string_view model) {
    EXPECT_EQ(load(type, model), 0) << type << " " << model;
  };
  for (const EconomizerRow& row : economizer_rows)
    for (int column = 0; column < 3; ++column)
      for (int i = 0; i < 3; ++i) exists(economizer_types[column], row.sizes[column][i]);
  for (const OilCoolerSeries* series : {&standard_oil_coolers, &alternative_oil_coolers, &refrigerant_oil_coolers})
    for (const OilCoolerRow& row : series->rows)
      for (const std::string_view size : series->candidates(row, true)) {
        std::string_view type = row.type;
        // The tables may still carry an old type code, which is translated before loading. The
        // loop does not stop at a match, so a later entry could translate the result again.
        for (const SisterType& sister : sister_types)
          if (type == sister.old_code) type = sister.code;
        exists(type, size);
        // Exactly one entry: 0 would leave the size without an order code, 2 would make it
        // ambiguous.
        EXPECT_EQ(std::ranges::count(series->models, size), 1) << "no order code: " << row.compressor << " " << size;
      }
  for (const std::string_view model : interstage_vessel_models) exists(types::interstage_vessel, model);
  for (const std::string_view type : package_plate_types)
    for (const std::string_view model : plate_models) exists(type, model);
}

}  // namespace
