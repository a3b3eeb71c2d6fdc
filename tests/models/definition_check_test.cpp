/*
 * Checks whether the compressor defined for a stage is accepted for a refrigerant, and what the
 * check leaves behind: a status, a text, an error flag and the reference refrigerant. The
 * definition comes from the global records, so it is written there before each call, and all cases
 * run for both stages.
 */
#include "models/definition_check.h"

#include <gtest/gtest.h>

#include "records/instances.h"

using records::Stage;

TEST(CompressorDefinition, is_checked_against_the_refrigerant) {
  struct Case {
    const char* about;
    const char *family, *model, *size, *refrigerant;
    Status status;
    const char* message;
    Int error;  // of the stage
    Int reference_refrigerant;
  };
  // Reference 0 means that no other refrigerant stands in; any other value goes with reference
  // level 1.
  const Case cases[] = {
      {"ammonia", "KRD", "108", "S", " R 717", 0, "", 0, 0},
      {"by way of R22", "KRD", "108", "S", "R 404A", 0, "", 0, 6},
      {"the variant of a blend counts as the blend", "KRD", "108", "S", "404N", 0, "", 0, 6},
      {"carbon dioxide by way of another family", "GZE", "104", "S", "R 744", 0, "", 0, 20},
      {"unknown model", "KRD", "109", "S", "R717", -1, "compressor definition error", 3, 0},
      {"blank definition", "", "", "", "R717", -1, "compressor definition error", 3, 0},
      {"no limits for the largest machine", "KRD", "188", "", "R 404A", -1,
       "Compressor/refrigerant combination invalid !", 39, 0},
      {"no curves and no replacement", "KRD", "112", "E", "R 134A", -1, "Compressor/refrigerant combination invalid !",
       39, 0},
  };
  for (const Stage which : records::both_stages) {
    const Int slot = records::stage_slot(which);
    // Reset once per stage, not per case. Error flags therefore last from case to case, and the
    // check itself must clear them: after the blank definition has set 3, the next case expects 39
    // alone.
    records::reset_records();
    for (const auto& c : cases) {
      auto& definition = records::component_definitions.compressor[which];
      auto& stage = records::stage_data.stage[which];
      definition.family_code = c.family;
      definition.model_number = c.model;
      definition.length_letter = c.size;
      records::stage_aux_records[which] = {};
      Text<64> message;
      EXPECT_EQ(models::check_compressor_definition(c.refrigerant, which, message), c.status) << c.about;
      EXPECT_EQ(message, c.message) << c.about;
      for (const Int error : {3, 39}) {
        EXPECT_EQ(records::message_is_set(slot, records::MessageKind::error, error), error == c.error) << c.about;
      }
      // The values below are expected for an accepted definition only.
      if (c.status != 0) continue;
      EXPECT_EQ(stage.efficiency_reference_level, c.reference_refrigerant ? 1 : 0) << c.about;
      EXPECT_EQ(records::stage_aux_records[which].refrigerant_code, c.reference_refrigerant) << c.about;
      EXPECT_EQ(stage.volumetric_correction, 1) << c.about;
    }
  }
}
