#pragma once
#include <string_view>

#include "base/types.h"
#include "exchanger/common/positions.h"

// Brings one model of the catalogue into the records that the rating engines read.

namespace exchanger {

/// What was missing when a model could not be loaded.
enum class LoadFailure : Int { none = 0, type, model, files, tube_plate, pipe, geometry, position };

/// Loads a model into `exchanger_results.definition`, `.tube`, `.geometry` and `.layout` of `position` and gives its
/// class code. Status 1: not loaded, the records keep what they held and `detail` names the reason.
/// Plates, plate-and-shell exchangers and ice machines have no geometry here: their records carry the names only.
void load_model(Position position, std::string_view type_code, std::string_view model, Text<20>& class_code,
                LoadFailure& detail, Status& status);
constexpr auto QH1345 = load_model;

}  // namespace exchanger
