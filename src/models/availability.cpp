/*
 * Decides whether a model may run on a refrigerant with the efficiency curves of a replacement,
 * and records in the stage which curves hold. The search looks up the model, finds the table row
 * for its type code and fills a replacement only if that row lists the refrigerant. The result is
 * then copied into the stage and its auxiliary record. The last function is the counterpart for a
 * stage that keeps its own curves.
 */
#include "models/availability.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "models/model_code.h"
#include "models/reference_level.h"
#include "models/type_codes.h"
#include "records/medium_codes.h"

namespace models {
namespace {

/// Refrigerants on which models of a type code run with efficiencies of a replacement. The first row that fits a model
/// holds.
struct AvailabilityRow {
  Int type_code;
  std::string_view refrigerants;
  std::string_view models = {};  // blank: all others
};

constexpr std::string_view as_on_r22 = "134A 404A 507 407C 410A 290 1270";

// A row that names models must stand before the blank row of its type, or it is never reached.
// Model 188 of type 3 stops at "407C 290", so on 404A it gets no replacement although the next row
// lists 404A.
constexpr AvailabilityRow rows[] = {
    {1, as_on_r22},                       // VLN
    {2, as_on_r22},                       // TVLN
    {3, "407C 290", "186 188"},           // KRD; on the others the largest may run at no speed
    {3, as_on_r22},                       //
    {4, "290", "188"},                    // TKRD, likewise
    {4, as_on_r22},                       //
    {6, as_on_r22},                       // KRA
    {9, as_on_r22},                       // large KRA
    {12, as_on_r22},                      // NRV 110
    {13, "410A"},                         // GZA
    {14, "410A 744"},                     // GZE
    {15, as_on_r22},                      // NRV 202
    {22, "404A 507 407C 410A 290 1270"},  // NRV 81 to 89 have curves for R134A
    {25, as_on_r22},                      // VLN 34 to 38
    {26, as_on_r22},                      // TVLN 38
};

}  // namespace

bool find_replacement_model(std::string_view refrigerant, std::string_view family_code, std::string_view model_number,
                            std::string_view size_letter, ReplacementModel& replacement) {
  // Reset first, so that after a false answer the caller holds defaults (type code -1, corrections
  // 1) and no earlier result.
  replacement = {};
  // The third edition of the maker's screws is looked up as the present one.
  const std::string_view family = without_padding(family_code) == "NR3" ? "NRV" : family_code;
  const ModelRow* const model = find_model(family, model_number, size_letter);
  if (!model) return false;
  const std::string wanted = base_refrigerant(refrigerant);
  const std::string name = std::string(without_padding(model_number)) + std::string(without_padding(size_letter));
  const auto row = std::ranges::find_if(rows, [&](const AvailabilityRow& row) {
    return row.type_code == model->type_code && (row.models.empty() || holds_word(row.models, name));
  });
  if (row == std::end(rows) || !holds_word(row->refrigerants, wanted)) return false;
  // The one refrigerant that is not served by R22 curves: model, refrigerant code and type code
  // are fixed here, whatever model was asked for. The size letter stays blank from the reset.
  if (wanted == "744") {
    replacement.family_code = "GZA";
    replacement.model_number = "28";
    replacement.refrigerant_code = 20;
    replacement.refrigerant_designation = "744";
    replacement.type_code = type::gza_24;
    return true;
  }
  // Otherwise the model replaces itself: same number, letter and type code, but with its R22
  // curves. A family given as "NR3" is stored as "NRV".
  replacement.family_code = family;
  replacement.model_number = model_number;
  replacement.size_letter = size_letter;
  replacement.refrigerant_code = records::medium::r22;
  replacement.refrigerant_designation = "22";
  replacement.type_code = model->type_code;
  return true;
}

void use_replacement(const ReplacementModel& replacement, records::StageRecord& stage,
                     records::StageAuxRecord& reference) {
  stage.efficiency_reference_level = reference_level::internal;
  stage.volumetric_correction = replacement.volumetric_correction;
  stage.isentropic_correction = replacement.isentropic_correction;
  reference.refrigerant_code = replacement.refrigerant_code;
  reference.refrigerant_designation = replacement.refrigerant_designation;
  // The 29 characters are split into fixed columns: family 1 to 4, number 5 to 7, size letter 8 to
  // 9, model code 10 to 29.
  Text<29>& definition = reference.reference_compressor;
  definition.put_characters(1, 4, replacement.family_code);
  definition.put_characters(5, 7, replacement.model_number);
  definition.put_characters(8, 9, replacement.size_letter);
  definition.put_characters(10, 29,
                            model_code({}, replacement.type_code, replacement.model_number, replacement.size_letter, "",
                                       "2", replacement.refrigerant_code)
                                .padded());
}

void use_own_curves(records::StageRecord& stage) {
  // Must come before the assignments, as a compressor named by the user keeps its corrections as
  // well as its level.
  if (stage.efficiency_reference_level == reference_level::named_by_user) return;
  stage.efficiency_reference_level = reference_level::own_curves;
  // Factors of 1 remove what an earlier replacement may have left in the stage.
  stage.volumetric_correction = 1.0f;
  stage.isentropic_correction = 1.0f;
}

}  // namespace models
