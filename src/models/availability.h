#pragma once
#include <string_view>

#include "base/types.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

namespace models {

/// The compressor whose efficiency curves stand for a model on a refrigerant that it has no curves for.
struct ReplacementModel {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> size_letter;
  Int refrigerant_code = 0;  // of its curves
  Text<4> refrigerant_designation;
  Real volumetric_correction = 1.0f;
  Real isentropic_correction = 1.0f;
  Int type_code = -1;
};

/// True when the model is offered on this refrigerant by way of a replacement. The refrigerant lacks its "R"; the
/// variants of a blend or hydrocarbon ("404N", "290L") count as the refrigerant itself. Every drive of a model counts.
bool find_replacement_model(std::string_view refrigerant, std::string_view family_code, std::string_view model_number,
                            std::string_view size_letter, ReplacementModel& replacement);
constexpr auto QH0690 = find_replacement_model;

/// Makes the stage take its efficiencies from the replacement.
void use_replacement(const ReplacementModel& replacement, records::StageRecord& stage,
                     records::StageAuxRecord& reference);

/// Makes the stage take the curves of its own model, unless the user has named a reference compressor.
void use_own_curves(records::StageRecord& stage);

}  // namespace models
