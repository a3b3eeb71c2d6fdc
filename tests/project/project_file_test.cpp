/*
 * Saves and loads plants in the customers' project file and checks its bytes, its limits and its
 * older revisions, then does the same for the default project and the templates. Data travels
 * through global records: a test sets them, save_project writes them under project_title, and
 * load_project fills them again. Records are therefore reset or marked between the two, so that a
 * value can only have come from the file. The file lies in the current folder and is removed
 * before each test of the first fixture.
 */
#include "project/project_file.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

#include "project/default_project.h"
#include "project/project_record.h"
#include "project/templates.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "tests/file_texts.h"

using namespace project;
using namespace records;

namespace {

class ProjectFile : public testing::Test {
 protected:
  void SetUp() override {
    reset_records();
    poller_state.user_data_file = "plants.dat";
    std::filesystem::remove("plants.dat");
  }
  // The title goes in through the shared record, since save_project takes no argument; the load
  // below works in the same way.
  static Status save(std::string_view title) {
    project_data.project_title = title;
    return save_project();
  }
  static Status load(std::string_view title) {
    project_data.project_title = title;
    return load_project();
  }
};

}  // namespace

TEST_F(ProjectFile, brings_a_plant_back) {
  // The values are spread over many records, up to the last index of a list, so that a shift
  // anywhere in the file shows up.
  auto& stage = stage_data.stage.high;
  stage.evaporating_temperature = -33;
  stage.shaft_speed = 49.3f;
  component_definitions.compressor.low.family_code = "KRD";
  component_definitions.economizer.low.model = "161860";
  unit_equipment.condenser.subcooling = stage.liquid_subcooling = 3;
  for (const Stage stage : records::both_stages) exchanger_data.motor[stage].start_mode = 1;
  unit_order_link.document_selection.low[99] = 1;
  order_input.header_selections[49] = 7;
  ASSERT_EQ(save("Cold store"), 0);
  const ProjectImage saved = pack_project();

  // Clears the plant, so that equality with the saved image proves the load. The title is given in
  // capitals because projects are found without regard to case.
  reset_plant_records();
  ASSERT_EQ(load("COLD STORE"), 0) << project_data.message.view();
  EXPECT_EQ(pack_project(), saved);
  EXPECT_FALSE(project_data.not_found);

  // Files of customers depend on these places.
  const std::string file = text_of("plants.dat");
  // The project begins at byte 40000, behind the header, so place 1924 is byte 41924 of the file.
  // The bytes are copied because a number there need not be aligned.
  const auto real_at = [&](std::size_t at) {
    Real value;
    std::memcpy(&value, file.data() + 40000 + at, sizeof value);
    return value;
  };
  EXPECT_EQ(file.substr(0, 4), "0004");
  EXPECT_EQ(file.substr(30, 24), "Cold store              ");
  EXPECT_EQ(file.substr(40000 + 253, 4), "KRD ");
  EXPECT_EQ(file.substr(40000 + 28242, 6), "161860");
  EXPECT_EQ(real_at(1924), 3) << "subcooling";
  EXPECT_EQ(real_at(2868), 3) << "subcooling of the condenser";
  EXPECT_EQ(real_at(2076), 1) << "port loss of the economizer";
  // Index 99 of a list of four-byte numbers that begins at 37562: 37562 + 396 = 37958. The first
  // byte holds the 1 because the low byte is stored first.
  EXPECT_EQ(file[40000 + 37562 + 99 * 4], 1) << "the last number of the record";
}

TEST_F(ProjectFile, keeps_a_hundred_projects_by_title) {
  // The first load finds no file and sets one up; the second finds that file but not the project,
  // hence the different status.
  EXPECT_EQ(load("Dairy"), project_status::new_file);
  EXPECT_EQ(load("Dairy"), project_status::not_found);
  EXPECT_EQ(project_data.message, "Wanted project not found !");
  EXPECT_EQ(save(""), project_status::not_written);
  for (int i = 0; i < 100; ++i) {
    stage_data.stage.high.load = Real(i);
    ASSERT_EQ(save("A:Plant " + std::to_string(i)), 0);
  }
  // Differs from an existing title in case alone, so it replaces entry 7 and takes no new one. The
  // file holds exactly 100 projects before and after.
  ASSERT_EQ(save("a:plant 7"), 0);
  EXPECT_EQ(project_data.directory[7], "a:plant 7") << "as typed last";
  stage_data.stage.high.load = 55;
  ASSERT_EQ(save("One more"), 0);
  EXPECT_EQ(project_data.directory[0], "One more") << "the projects of a full file are replaced in turn";
  ASSERT_EQ(save("And another"), 0);
  EXPECT_EQ(project_data.directory[1], "And another");
  ASSERT_EQ(load("A:Plant 99"), 0);
  EXPECT_EQ(stage_data.stage.high.load, 99);
  // Plant 0 and Plant 1 were replaced above. Sorting goes by the full titles as text: "A:Plant 10"
  // comes before "A:Plant 2", and also before "And another", since a colon sorts before letters.
  // The part up to the colon is dropped for display only.
  EXPECT_EQ(project_data.title_list[0], "Plant 10") << "sorted, without what stands in front of the colon";
}

TEST_F(ProjectFile, refuses_what_it_can_not_read_and_changes_nothing) {
  stage_data.stage.high.load = 80;
  ASSERT_EQ(save("Dairy"), 0);
  const std::string good = text_of("plants.dat");
  std::string later = good;
  // Turns the revision at the start of the file from 0004 into 0005.
  later[3] = '5';
  struct Case {
    const char* about;
    std::string bytes;
    Status status;
  };
  const Case cases[] = {
      {"empty", "", project_status::not_read},
      {"cut off in its header", good.substr(0, 1000), project_status::not_read},
      {"cut off in the project", good.substr(0, 60000), project_status::not_read},
      {"of a later program", later, project_status::too_new},
      {"without its last gap, as other programs write it", good.substr(0, 79992), 0},
  };
  for (const auto& c : cases) {
    write_file("plants.dat", c.bytes);
    // The mark 33 tells an untouched record from a loaded one: a refused file must leave it, a
    // good one brings back 80. The file itself must stay as it was in either case.
    stage_data.stage.high.load = 33;
    EXPECT_EQ(load("Dairy"), c.status) << c.about;
    EXPECT_EQ(stage_data.stage.high.load, c.status == 0 ? 80 : 33) << c.about;
    EXPECT_EQ(text_of("plants.dat"), c.bytes) << c.about;
  }
}

TEST_F(ProjectFile, of_an_older_revision_is_converted) {
  stage_data.stage.high.load = 70;
  order_input.options.order_number = "SE-45";
  ASSERT_EQ(save("Brewery"), 0);
  const std::string current = text_of("plants.dat");
  for (const bool oldest : {true, false}) {
    const std::size_t length = oldest ? 30000 : 40000;
    // Builds an older file from a current one: a header of 30000 or 40000 bytes, then as much of
    // the project as that revision is given here, and its number in front.
    std::string old = current.substr(0, length) + current.substr(40000, length);
    old.replace(0, 4, oldest ? "0001" : "0003");
    write_file("plants.dat", old);
    stage_data.stage.high.load = 33;
    // Saving comes first on purpose. It makes the conversion run while the caller's 33 is in the
    // records that the conversion could overwrite.
    ASSERT_EQ(save("Abattoir"), 0) << "saves the caller's project, not the one that was converted";
    ASSERT_EQ(load("Brewery"), 0) << project_data.message.view();
    EXPECT_EQ(stage_data.stage.high.load, 70);
    // The project was saved with SE-45, so the blank shows that order data is not taken from an
    // older file but set to defaults, with an exchange rate of 100.
    EXPECT_TRUE(order_input.options.order_number.blank()) << "there was no order data";
    EXPECT_EQ(order_input.saved_prices.currency_exchange_rate, 100);
    ASSERT_EQ(load("Abattoir"), 0);
    EXPECT_EQ(stage_data.stage.high.load, 33);
    EXPECT_FALSE(std::filesystem::exists("convert.tmp"));
  }
}

TEST_F(ProjectFile, is_named_after_its_user) {
  std::filesystem::create_directory("CMPANY");
  struct Case {
    const char *file, *code, *used;
  };
  // The four letters USER in the file name give way to the user's code, filled up with
  // underscores: AB becomes AB__. A name without them is used as it stands.
  const Case cases[] = {
      {"CMPANY/CMP3USER.DAT", "AB", "CMPANY/CMP3AB__.DAT"},
      {"CMPANY/plants.dat", "AB", "CMPANY/plants.dat"},
  };
  for (const auto& c : cases) {
    poller_state.user_data_file = c.file;
    project_data.user_code = c.code;
    EXPECT_EQ(save("Dairy"), 0);
    EXPECT_TRUE(std::filesystem::exists(c.used)) << c.used;
  }
}

TEST_F(ProjectFile, has_its_damaged_values_repaired) {
  // Built with a count, because a literal made of NUL characters would end at the first one.
  const std::string nuls(4, '\0');
  component_definitions.compressor.high.family_code = nuls;
  stage_data.stage.high.number_of_compressors = 0;
  component_definitions.exchanger.evaporator.type_code = "efla";
  unit_equipment.evaporator.number = 2;
  // False means that something had to be repaired. The second call returns true, as the first has
  // left nothing to do.
  EXPECT_FALSE(repair_project_codes());
  EXPECT_TRUE(component_definitions.compressor.high.family_code.blank());
  EXPECT_EQ(component_definitions.exchanger.evaporator.type_code, "efla") << "odd, but its number is plausible";
  EXPECT_TRUE(repair_project_codes());

  stage_data.stage.low.economizer_port_loss = -3;
  // A NaN compares false with every limit, so a plain range check would let it through; it has to
  // be turned into the default 0. The values beside it are out of range: -3 becomes 1 and 99
  // becomes 3.
  unit_equipment.evaporator.superheat = std::numeric_limits<Real>::quiet_NaN();
  exchanger_data.motor.high.start_mode = 99;
  correct_project_values();
  EXPECT_EQ(stage_data.stage.low.economizer_port_loss, 1);
  EXPECT_EQ(unit_equipment.evaporator.superheat, 0);
  EXPECT_EQ(exchanger_data.motor.high.start_mode, 3);
}

namespace {

class DefaultProject : public testing::Test {
 protected:
  void SetUp() override {
    reset_records();
    // Has to come before a default project is loaded, as its path is made from the data folder.
    settle_data_folder();
  }
};

}  // namespace

TEST_F(DefaultProject, is_what_every_request_starts_from) {
  const auto title = project_data.project_title;
  ASSERT_EQ(load_default_project(LogoSettings::keep), 0) << project_data.message.view();
  EXPECT_EQ(project_data.project_title, title);
  EXPECT_EQ(poller_state.user_data_file.str(), poller_state.data_path.str() + "CMP3USER.DAT");
  const auto& compressor = component_definitions.compressor.high;
  // Compares the raw 29 bytes from family_code onwards, blanks included, so it also covers the
  // fields that follow and their places.
  EXPECT_EQ(std::string_view(compressor.family_code.bytes, 29), "KRD 108S 2160000000101000    ");
  EXPECT_EQ(compressor.oil_name, " M 68");
  EXPECT_EQ(refrigerant_selection.code, 21);
  EXPECT_EQ(stage_data.stage.high.liquid_subcooling, 2);
  EXPECT_EQ(stage_data.stage.low.evaporating_temperature, -40);
  EXPECT_EQ(exchanger_type_lists.type[exchanger_type_lists.type_count - 1].name, "SIMU");

  // Whatever a job and its computation leave behind is gone.
  const ProjectImage fresh = pack_project();
  // A fixed seed gives the same damage in every run, so a failure can be repeated.
  std::mt19937 random(3);
  for_each_plant_record([&](auto& record) {
    auto bytes = reinterpret_cast<unsigned char*>(&record);
    // Hits the first byte of each record and then one in every 1 to 64, which leaves hardly a
    // field untouched whatever its type.
    for (std::size_t i = 0; i < sizeof record; i += 1 + random() % 64) bytes[i] = char(random());
  });
  restore_default_project();
  EXPECT_EQ(pack_project(), fresh);
  // These records are not part of the packed image, so the comparison above would not notice if
  // they kept their damage.
  EXPECT_EQ(unit_order_link.compressor_request.max_number, 2) << "records that no project file holds";
  EXPECT_EQ(medium_slots.loaded_slot, -1);
}

TEST_F(DefaultProject, that_is_missing_is_said_and_not_created) {
  poller_state.data_path = "./";
  EXPECT_EQ(load_default_project(LogoSettings::keep), project_status::new_file);
  // A missing default must not count as loaded. Unlike a user's file, which the first load sets
  // up, it must not be created empty either.
  EXPECT_FALSE(default_project_is_loaded());
  EXPECT_FALSE(std::filesystem::exists("SYSINIT2.DAT"));
}

TEST_F(DefaultProject, has_templates_of_packaged_units_beside_it) {
  open_template("Glacorin unit (Water)");
  EXPECT_EQ(project_data.title_list[0], "GLA KRD 104S");
  EXPECT_TRUE(project_data.message.blank());
  // The list shown and the list of sorted titles run in step; a project is loaded by the entry of
  // the latter.
  project_data.project_title = project_data.sorted_titles[0];
  ASSERT_EQ(load_project(), 0);
  EXPECT_EQ(component_definitions.exchanger.evaporator.type_code, "EGC1");
  // An unknown name has to clear the list, or the titles of the template opened before would still
  // be offered.
  open_template("No such unit");
  EXPECT_TRUE(project_data.title_list[0].blank());
}
