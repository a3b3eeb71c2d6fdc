#pragma once
#include <string_view>

#include "base/text.h"
#include "base/types.h"
#include "records/stage.h"

namespace models {

/// Checks the compressor definition of a stage against a refrigerant ("R 717"), and
/// stores type code, port, volume ratio, model code and moment of inertia of the stage. A refrigerant that the model
/// has no curves for makes the stage use those of a replacement. Status -1: `message` says why, and error 3 or 39 of
/// the stage's message slot is set.
Status check_compressor_definition(std::string_view refrigerant, records::Stage stage, base::TextSpan message);
constexpr auto QH0047 = check_compressor_definition;

}  // namespace models
