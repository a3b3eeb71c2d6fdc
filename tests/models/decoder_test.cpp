/*
 * Tests how a compressor given as family, model and refrigerant text becomes a type code, a port,
 * a list of choices and a model code. A CompressorQuery carries both question and answer:
 * decode_compressor returns a status and writes its findings into the same object. It also writes
 * the inertia of the stage into the global records, so the fixture resets them before a test and
 * the last test does so again for each case. One test walks the whole model table and asks for the
 * drive speeds of each model as well.
 */
#include "models/decoder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "models/drive_speeds.h"
#include "models/model_code.h"
#include "models/type_codes.h"
#include "records/exchanger_data.h"
#include "records/instances.h"

namespace {

using models::CompressorQuery;
using records::Stage;

// Splits a model such as 108S into number 108 and size S; a short one such as 4G stays whole in
// the number. The length is tested first because substr(3) throws on a text shorter than three
// characters.
CompressorQuery query(std::string_view family, std::string_view model, std::string_view refrigerant = "717") {
  CompressorQuery query;
  query.family_code = family;
  query.model_number = model.substr(0, 3);
  query.size_letter = model.size() > 3 ? model.substr(3) : std::string_view();
  query.refrigerant = refrigerant;
  return query;
}

// Exactly one match is asked for, so an entry listed twice fails as well as a missing one.
bool lists(const CompressorQuery& query, std::string_view entry) {
  return std::ranges::count(query.list, Text<6>(entry)) == 1;
}

class Decoder : public testing::Test {
 protected:
  void SetUp() override { records::reset_records(); }
};

}  // namespace

TEST_F(Decoder, tells_type_port_and_refrigerant) {
  struct Case {
    const char* about;
    const char *family, *model, *refrigerant;
    Stage stage;
    Int port;
    Real ratio;
    Status status;
    Int type, found_port;
    Real found_ratio;
  };
  // A refused refrigerant (status 4) still leaves the type known, while an unknown model (2) gives
  // type -1. A port number that doesn't exist is no error: it becomes port 0 with ratio 999. A
  // ratio that fits no port gives status 3 and stays as asked.
  const Case cases[] = {
      {"reciprocating", "KRD", "108S", "717", Stage::high, 0, 0, 0, 3, 0, 0},
      {"high compression", "KRD", "112E", "717", Stage::high, 0, 0, 0, 18, 0, 0},
      {"small letters of the refrigerant", "DWU", "4", "134a", Stage::high, 0, 0, 0, 0, 0, 0},
      {"a blend by another source of its properties", "BITZ", "4G", "404N", Stage::high, 0, 0, 0, 31, 0, 0},
      {"not on R22", "KRD", "112E", "22", Stage::high, 0, 0, 4, 18, 0, 0},
      {"unknown refrigerant", "KRD", "108S", "999", Stage::high, 0, 0, 4, 3, 0, 0},
      {"two stages in one machine can't be a low stage", "TKRD", "108S", "717", Stage::low, 0, 0, 4, 4, 0, 0},
      {"screw port by number", "KRA", "436B", "717", Stage::high, 3, 0, 0, 6, 3, 4.8f},
      {"screw port by volume ratio", "KRA", "436B", "717", Stage::high, 0, 3.0f, 0, 6, 2, 3.0f},
      {"one port in the low stage", "KRA", "436B", "717", Stage::low, 2, 0, 0, 6, 0, 999},
      {"no such port", "LK", "13", "717", Stage::high, 5, 0, 0, 21, 0, 999},
      {"no port has this ratio", "LK", "13", "717", Stage::high, 0, 3.3f, 3, 21, 0, 3.3f},
      {"free volume ratio", "NRV", "163H", "717", Stage::high, 0, 0, 0, 35, 0, 0},
      {"no such size", "KRD", "108X", "717", Stage::high, 0, 0, 2, -1, 0, 0},
      {"no such family", "XYZ", "108S", "717", Stage::high, 0, 0, 2, -1, 0, 0},
      {"several stored compressors", "MULT", "", "717", Stage::high, 0, 0, 0, 901, 0, 0},
  };
  for (const auto& c : cases) {
    auto asked = query(c.family, c.model, c.refrigerant);
    asked.stage = c.stage;
    // Number and ratio are two ways to name a port, and the decoder fills in the other: for 436B
    // port 3 gives 4.8, and ratio 3.0 gives port 2.
    asked.port_number = c.port;
    asked.fixed_volume_ratio = c.ratio;
    EXPECT_EQ(models::decode_compressor(asked), c.status) << c.about;
    EXPECT_EQ(asked.type_code, c.type) << c.about;
    EXPECT_EQ(asked.port_number, c.found_port) << c.about;
    EXPECT_EQ(asked.fixed_volume_ratio, c.found_ratio) << c.about;
  }
}

TEST_F(Decoder, knows_every_model_and_the_speeds_of_its_drive) {
  int count = 0;
  for (const auto& row : models::model_rows()) {
    models::for_each_word(row.models, [&](std::string_view model) {
      const std::string name = std::string(row.family_code) + ' ' + std::string(model);
      models::for_each_word(row.high_stage_refrigerants, [&](std::string_view refrigerant) {
        auto asked = query(row.family_code, model, refrigerant);
        const Status status = models::decode_compressor(asked);
        // The query names neither port nor ratio, so no_port is accepted too; either answer means
        // that model and refrigerant were recognised.
        EXPECT_TRUE(status == models::decoded::valid || status == models::decoded::no_port) << name;
        EXPECT_EQ(asked.type_code, row.type_code) << name << ": two rows hold this model";
        // Compares two conditions: the list must be empty exactly when the compressor is not a
        // screw.
        EXPECT_EQ(asked.list[0].blank(), models::compressor_kind(row.type_code) != records::CompressorKind::screw)
            << name;
      });

      models::SpeedQuery drive;
      drive.family_code = row.family_code;
      drive.model_number = model.substr(0, 3);
      drive.size_letter = model.size() > 3 ? model.substr(3) : std::string_view();
      drive.kind = models::compressor_kind(row.type_code);
      drive.drive_letter = records::transmission::direct;
      // The one model for which finding no speeds, status 1, is the right answer.
      const bool without_speeds = name == "VLN 4";
      EXPECT_EQ(models::find_drive_speeds(drive), without_speeds ? 1 : 0) << name;
      EXPECT_EQ(drive.speeds[0] > 700, !without_speeds) << name;
      ++count;
    });
  }
  // Counts each model once per row, whatever the number of its refrigerants. Adding or removing
  // models in the table means changing this number.
  EXPECT_EQ(count, 178);
}

TEST_F(Decoder, lists_models_and_families) {
  auto family = query("KRD", "ALL", "290");
  // Asking for a list ends in not_found although the list is filled; the status says that no
  // single model was decoded.
  EXPECT_EQ(models::decode_compressor(family), models::decoded::not_found);
  EXPECT_EQ(family.list[0], "104 E") << "sorted, and offered on a refrigerant that a replacement serves";
  EXPECT_TRUE(lists(family, "188"));
  EXPECT_EQ(std::ranges::count_if(family.list, [](const auto& entry) { return !entry.blank(); }), 17);

  // With family and model blank, the families themselves are listed.
  auto families = query("", "");
  EXPECT_EQ(models::decode_compressor(families), models::decoded::not_found);
  EXPECT_EQ(families.list[0], "DWU");
  EXPECT_TRUE(lists(families, "NRV"));

  // The family CODE turns the question round: the type code is the input, and its models are
  // listed.
  auto type = query("CODE", "");
  for (const Int code : {-1, 49, 51}) {
    type.type_code = code;
    EXPECT_EQ(models::decode_compressor(type), models::decoded::refused) << code;
  }
  type.type_code = models::type::gze_104;
  EXPECT_EQ(models::decode_compressor(type), models::decoded::valid);
  EXPECT_TRUE(lists(type, "106 S"));
}

TEST_F(Decoder, writes_model_code_and_inertia_of_the_stage) {
  struct Case {
    const char *family, *model, *drive, *code;
    Real inertia;
  };
  const Case cases[] = {
      {"KRD", "108S", "", "2160000000101000", 0},
      {"NRV", "163H", "M", "2383110011010000", 0.1402f},
      {"NRV", "163H", "R", "2383102011010000", 0.1402f},
      {"NR2", "163H", "F", "2322110100010000", 0.2622f},
  };
  for (const auto& c : cases) {
    // Without this, the inertia of the case before could pass for the result of this one.
    records::reset_records();
    auto& definition = records::component_definitions.compressor.high;
    // The drive letter is no part of the query; it is set in the stage's definition, from which
    // the model code is taken. For 163H the letters M, R and F give three different codes.
    definition.drive_letter = c.drive;
    auto asked = query(c.family, c.model);
    models::decode_compressor(asked);
    EXPECT_EQ(models::stored_model_code(definition), c.code) << c.family << c.model << c.drive;
    EXPECT_EQ(records::stage_data.stage.high.moment_of_inertia, c.inertia) << c.family << c.model << c.drive;
    // The query leaves the stage at its default, so the low stage must remain untouched.
    EXPECT_EQ(records::stage_data.stage.low.moment_of_inertia, 0);
  }
}
