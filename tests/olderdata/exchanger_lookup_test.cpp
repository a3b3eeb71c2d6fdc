/*
 * Tests the library's own reading of the exchanger data base: look_up_exchanger, the readers of
 * single files and the class codes. A lookup by type and model either loads the definition, tube,
 * geometry and layout of one place in the shared results, or answers with a list of candidates or
 * a status. One test holds these records against what the server's load_model stores; others move,
 * patch or write data files first. The helpers that do so also forget the files read so far, so
 * that the next lookup meets the changed ones.
 */
#include "olderdata/exchanger_lookup.h"

#include <cmath>
#include <cstring>
#include <numbers>

#include "exchanger/catalogue/model_loading.h"
#include "olderdata/class_codes.h"
#include "olderdata/tube_and_pipe_records.h"
#include "tests/olderdata/data_base_fixture.h"

using namespace olderdata;
using exchanger::ModelFileRecord;
using exchanger::Position;
using records::exchanger_results;

namespace {

class ExchangerLookup : public DataBaseTest {
 protected:
  // References into the shared results, so they show what the latest lookup left there. Place 0 is
  // the one that a lookup without a position fills.
  const records::ExchangerDefinitionRecord& definition = exchanger_results.definition[0];
  const records::ExchangerGeometry& geometry = exchanger_results.geometry[0];

  static std::string names(const LookupAnswer& answer) {
    std::string all;
    for (const Candidate& candidate : answer.candidates) all += candidate.name.str() + " ";
    return all;
  }

  /// Changes the record of EFLA 513040.
  static void change_model(std::size_t field, const auto&... values) {
    // Type and model stand side by side in the record, so their joined text finds it, and stepping
    // back by the offset of type_code gives its first byte. The values go in as raw bytes one
    // behind the other: their types and order must match the fields from there on.
    put("EXCHDATA.DA0", text_of("EXCHDATA.DA0").find("EFLA513040") - offsetof(ModelFileRecord, type_code) + field,
        values...);
  }
  static constexpr Lookup flooded = {.type = "EFLA", .model = "513040", .kind = Kind::evaporator};

  static void move_level(const std::string& stem, char level) {
    std::filesystem::rename(stem + '0', stem + level);
    exchanger::forget_geometry_files();
  }

  /// One flooded evaporator, second model of the type in the last place of the index, with tube number 2.
  static void write_oldest_level(Real edge_distance) {
    const std::string file = "EXCHDATA.DA1";
    // A hundred index entries of 8 bytes follow byte 200, four for the name and four for the
    // number 6. The 6 fits the list of models at byte 1000, the sixth block of 200 bytes, where
    // A1, B2 and 138 more bytes make room for 25 names of 6 characters.
    for (int i = 0; i < 100; ++i) put(file, 200 + 8 * i, Text<4>(i < 99 ? "T" + std::to_string(i) : "EOLD"), 6);
    put(file, 5 * 200, Text<6>("A1"), Text<6>("B2"), Text<138>());
    put(file, 16 * 200, Text<20>(), Text<4>("EOLD"), Text<6>("B2"), 3, 2, 2, 4, 5, edge_distance, 0.4f, 20.0f, 7.0f,
        0.5f, 3.0f, 0.03f, 12, 100, 0.1f, 0.1f, 0.15f, 0.15f, 0.3f, 10, 1);
    put("PIPEDATA.DA1", 0, 3);
    put("PIPEDATA.DA1", 400, Text<20>(), 2, Text<40>("finned"), 0.02f, 0.016f, 0.0002f, 0.018f, 0.001f, 0.0003f, 50.0f,
        0.001f, 2.5f, 0.15f, 1, 1, 3);
  }
};

template <class Record>
bool same_bytes(const Record (&places)[12]) {
  // Place 0 holds the lookup's records and place 2, the subcooler's, those of the server. Raw
  // bytes are compared, so fields that neither side uses have to agree as well.
  return std::memcmp(&places[0], &places[2], sizeof(Record)) == 0;
}

TEST_F(ExchangerLookup, EveryModelHasTheRecordsThatTheServerLoads) {
  const auto types = exchanger::type_index();
  ASSERT_FALSE(types.empty());
  for (const auto& type : types) {
    const auto models = exchanger::models_of_type(type.type_code);
    std::vector<Text<6>> listed;
    EXPECT_EQ(list_type_models(type.type_code, 2000, listed), 0);
    EXPECT_EQ(listed, models);
    for (const auto& model : models) {
      SCOPED_TRACE(type.type_code.str() + model.str());
      const auto answer = look_up_exchanger(
          {.type = type.type_code, .model = model, .kind = Kind::as_filed, .with_level_volume = true});
      ASSERT_EQ(answer.status, 0);
      ASSERT_EQ(answer.found, Found::definition);
      Text<20> class_code;
      exchanger::LoadFailure detail{};
      Status status = 0;
      // Loads into another place than the lookup did; in the same one it would overwrite the
      // records it is to be compared with.
      exchanger::load_model(Position::subcooler, type.type_code, model, class_code, detail, status);
      ASSERT_EQ(status, 0);
      EXPECT_EQ(answer.class_code, class_code);
      EXPECT_TRUE(same_bytes(exchanger_results.definition));
      EXPECT_TRUE(same_bytes(exchanger_results.tube));
      EXPECT_TRUE(same_bytes(exchanger_results.geometry));
      EXPECT_TRUE(same_bytes(exchanger_results.layout));
    }
  }
}

TEST_F(ExchangerLookup, KeysThatNameNoModelGiveListsAndLeaveTheRecords) {
  // Loads a known exchanger first. The cases below must leave it in place, even those that name an
  // existing model and are refused for its kind or position.
  ASSERT_EQ(look_up_exchanger(flooded).status, 0);
  const struct {
    const char* about;
    Lookup lookup;
    Status status;
    const char* list;
  } cases[] = {
      {"pattern of types", {"EF??", "", Kind::evaporator}, 0, "EFLA EFLH "},
      {"a cascade is a condenser too", {"E???", "", Kind::condenser}, 0, "ECAS "},
      {"pattern of models", {"EFLA", "?130??"}, 0, "513040 513060 "},
      {"unknown model", {"ESPF", "999999"}, 0, "322440 413040 513640 "},
      {"short list", {.type = "ESPF", .model = "", .most_candidates = 2}, 0, "322440 413040 "},
      {"no match", {"EFLA", "X?"}, lookup_status::not_found, ""},
      {"first model", {"EFLA", first_model}, lookup_status::not_found, ""},
      {"no old levels", {old_types, ""}, lookup_status::not_found, ""},
      {"condenser as evaporator", {"CSHA", "513640", Kind::evaporator}, lookup_status::wrong_kind, ""},
      {"no position", {"CSHA", "513640", Kind::any, Position::ice_machine}, lookup_status::no_position, ""},
  };
  for (const auto& c : cases) {
    const auto answer = look_up_exchanger(c.lookup);
    EXPECT_EQ(answer.status, c.status) << c.about;
    EXPECT_EQ(names(answer), c.list) << c.about;
    EXPECT_EQ(definition.type_text.str() + definition.model_text.str(), "EFLA513040") << c.about;
  }
  // One line after eleven lookups: the lists and refusals have neither added to the file nor
  // replaced what the first lookup wrote.
  ASSERT_EQ(lines_of("pldata.tmp").size(), 1u);
  EXPECT_TRUE(lines_of("pldata.tmp")[0].starts_with("0EFLA513040TRIA"));
}

TEST_F(ExchangerLookup, CopperIsNotOfferedForAmmonia) {
  records::refrigerant_selection.code = records::medium::r717;
  // A pattern leaves the copper type out silently, whereas naming it outright is refused, with or
  // without a model.
  EXPECT_EQ(names(look_up_exchanger({"EF??", ""})), "EFLA ");
  EXPECT_EQ(look_up_exchanger({"EFLH", ""}).status, lookup_status::not_for_ammonia);
  EXPECT_EQ(look_up_exchanger({"EFLH", "513040"}).status, lookup_status::not_for_ammonia);
}

TEST_F(ExchangerLookup, ModelPlateAndTubeMayLieOnDifferentLevels) {
  move_level("EXCHDATA.II", '3');
  move_level("EXCHDATA.DA", '3');
  auto answer = look_up_exchanger(flooded);
  EXPECT_EQ(answer.level, 3);
  EXPECT_NEAR(geometry.transfer_area, 50.25, 0.01);

  for (const auto& [stem, missing] :
       {std::pair{"TUBEPLAT", lookup_status::no_tube_plate}, {"PIPEDATA", lookup_status::no_pipe}}) {
    // A level serves only with both of its files. While the index has moved and the data file has
    // not, the plate or pipe is missing; with both on level 9 the lookup succeeds again. The level
    // reported stays 3, because it is the model's.
    move_level(stem + std::string(".IN"), '9');
    answer = look_up_exchanger(flooded);
    EXPECT_EQ(answer.status, missing);
    EXPECT_EQ(answer.level, 3);
    move_level(stem + std::string(".DA"), '9');
    EXPECT_EQ(look_up_exchanger(flooded).status, 0);
  }

  std::filesystem::copy_file("EXCHDATA.II3", "EXCHDATA.II5");
  EXPECT_EQ(names(look_up_exchanger({"EF??", ""})), "EFLA EFLH ") << "each type once";
}

TEST_F(ExchangerLookup, ReadersTellWhatIsWrongWithTheirFiles) {
  GeometrySlot slot;
  std::vector<Candidate> list;
  std::vector<Text<10>> keys;
  // first_model brings the type's first record, and other_record says that it is not the key asked
  // for. This call has to come first, since later ones use the plate designation that it leaves in
  // slot.
  EXPECT_EQ(read_exchanger_record(0, "ESPF", first_model, Kind::any, list, slot), record_status::other_record);
  EXPECT_EQ(slot.record.model, "322440");
  EXPECT_EQ(read_exchanger_record(4, "ESPF", "322440", Kind::any, list, slot), record_status::no_file);
  EXPECT_EQ(read_tube_plate(0, "TRIA", "NONE", keys, slot.tube_plate), plate_status::designation_list);
  EXPECT_NE(std::ranges::find(keys, slot.record.plate_designation.view(), &Text<10>::view), keys.end());
  EXPECT_EQ(read_pipe(0, "LF??", keys, slot.pipe), pipe_status::key_list);
  EXPECT_EQ(keys, std::vector<Text<10>>{"LF19"});
  EXPECT_EQ(read_pipe(1, "LF19", keys, slot.pipe), pipe_status::no_such_level);

  for (const char* file : {"EXCHDATA.DA0", "TUBEPLAT.DA0", "PIPEDATA.DA0"}) put(file, 0, 1);
  EXPECT_EQ(read_tube_plate(0, "TRIA", slot.record.plate_designation, keys, slot.tube_plate), plate_status::damaged);
  EXPECT_EQ(read_pipe(0, "LF19", keys, slot.pipe), pipe_status::damaged);
  EXPECT_EQ(read_exchanger_record(0, "ESPF", "322440", Kind::any, list, slot), record_status::damaged);
}

TEST_F(ExchangerLookup, ANumberOfTubesMayStandForThePlate) {
  // With the type pnum the designation beside it is read as a count, so 120 gives 120 tubes. Text
  // that is no number, such as "many", ends as a missing tube plate.
  change_model(offsetof(ModelFileRecord, plate_type), Text<4>("pnum"), Text<6>("   120"));
  ASSERT_EQ(look_up_exchanger(flooded).status, 0);
  EXPECT_EQ(geometry.tube_count, 120);
  EXPECT_FLOAT_EQ(geometry.pitch[1], 0.0208f);
  change_model(offsetof(ModelFileRecord, plate_designation), Text<6>("many"));
  EXPECT_EQ(look_up_exchanger(flooded).status, lookup_status::no_tube_plate);
}

TEST_F(ExchangerLookup, AModelWithoutPassesIsNotLoaded) {
  change_model(offsetof(ModelFileRecord, passes), 0);
  EXPECT_EQ(look_up_exchanger(flooded).status, lookup_status::bad_geometry);
  // The refusal comes before anything is stored: the definition, empty since the reset, is still
  // blank.
  EXPECT_TRUE(definition.type_text.blank());
}

TEST_F(ExchangerLookup, ACondenserInASinglePhasePlaceIsRatedAsSinglePhase) {
  ASSERT_EQ(look_up_exchanger({"CSHA", "513640", Kind::single_phase, Position::subcooler}).status, 0);
  EXPECT_EQ(exchanger_results.definition[2].kind, shell_duty::single_phase);
  EXPECT_EQ(records::component_definitions.exchanger.subcooler.condensing_form, records::Service::single_phase);
  const auto cascade = look_up_exchanger({"ECAS", "513020", Kind::single_phase, Position::interstage_cooler});
  // ClassCodes expects 01211024 for ECAS with duties 1 and 2; in a single-phase place the fourth
  // digit is 5 instead of 1.
  EXPECT_EQ(cascade.class_code.characters(1, 8), "01251024");
  EXPECT_EQ(exchanger_results.definition[10].model_text, "513020");
}

TEST_F(ExchangerLookup, TheOldestLevelGetsItsSectionsFromNumbersOfTubes) {
  constexpr double pi = std::numbers::pi;
  write_oldest_level(0.1f);
  const auto answer =
      look_up_exchanger({.type = "eold", .model = "b2", .kind = Kind::evaporator, .with_level_volume = true});
  ASSERT_EQ(answer.status, 0);
  EXPECT_EQ(answer.level, 1);
  EXPECT_EQ(answer.class_code.characters(1, 8), "01111020");
  EXPECT_EQ(definition.tube_key, "number 02");
  // A chord at half the radius spans 120°; the level lies as far above the axis.
  const double segment = 0.2 * 0.2 * (pi / 3 - std::sqrt(3.0) / 4);
  // The segment is 0.04 × (1.0472 − 0.4330) = 0.02457, and twenty tubes of 20 mm take 0.00628 of
  // it, which leaves a window of 0.01828.
  EXPECT_NEAR(geometry.window_area, segment - 20 * pi * 0.01 * 0.01, 1e-6);
  EXPECT_NEAR(answer.volume_below_level, (pi * 0.2 * 0.2 - segment) * 2.9, 1e-5);
  EXPECT_NEAR(geometry.cross_flow_area[1], (0.4 - 12 * 0.019) * 0.5, 1e-6);
  EXPECT_NEAR(geometry.transfer_area, 90 * 2.9 * 0.15, 1e-4);
  EXPECT_NEAR(geometry.tube_section, 90 * 0.0002 / 4, 1e-8);
  EXPECT_EQ(answer.length_class, 5);
  EXPECT_FLOAT_EQ(exchanger_results.tube[0].inner_fin_height, 0.006f);

  EXPECT_EQ(look_up_exchanger({"EOLD", "B2", Kind::condenser}).status, lookup_status::wrong_kind);
  EXPECT_EQ(names(look_up_exchanger({"EOLD", ""})), "A1 B2 ");
  EXPECT_EQ(look_up_exchanger({old_types, ""}).candidates.size(), 100u);
  // An edge 0.21 from the axis lies outside the shell radius of 0.2, so there is no chord to
  // reckon with. The files are overwritten in place, and the other values stay as they were.
  write_oldest_level(0.21f);
  EXPECT_EQ(look_up_exchanger({"EOLD", "B2"}).status, lookup_status::bad_geometry);
  // The bad edge distance is still in the file, so no_pipe shows that the tube is sought before
  // the sections are judged.
  put("PIPEDATA.DA1", 0, 2);
  EXPECT_EQ(look_up_exchanger({"EOLD", "B2"}).status, lookup_status::no_pipe);
}

TEST(ClassCodes, FollowFromTypeAndDuties) {
  // Twelve zeros fill the code up to 20 characters. EDRA and EPHE with the same duties, 7 and 9,
  // differ in the second digit alone, 1 against 2.
  const struct {
    const char* type;
    Int tubes, shell;
    const char* code;
  } cases[] = {
      {"EFLA", 3, 2, "01111020"}, {"EDRA", 7, 9, "01121011"}, {"EDRH", 5, 6, "01124012"}, {"ESPF", 8, 10, "01121013"},
      {"ECAS", 1, 2, "01211024"}, {"CSH@", 3, 1, "11231040"}, {"XPHE", 3, 3, "02301005"}, {"EPHE", 7, 9, "02121011"},
      {"CWKE", 1, 3, "04231036"}, {"EMQP", 2, 3, "04121015"},
  };
  for (const auto& c : cases)
    EXPECT_EQ(derive_class_code(c.type, c.tubes, c.shell).str(), c.code + std::string(12, '0')) << c.type;
  EXPECT_TRUE(derive_class_code(std::string(4, '\0'), 3, 2).blank());
}

}  // namespace
